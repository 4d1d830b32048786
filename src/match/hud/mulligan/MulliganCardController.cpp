#include "match/hud/mulligan/MulliganCardController.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Animator.h"
#include "match/board/BoardState.h"
#include "ui/PlatformUtils.h"

static const AnimatorNeeds needs("board/MulliganStage", {"Card_0_Idle", "Card_1_Idle", "Card_2_Idle"},
                                 {"Default", "Intro", "Minimize", "Minimize_Mobile", "Maximize", "Maximize_Mobile",
                                  "Redraw_0", "Redraw_1", "Redraw_2", "Discard_0", "Discard_1", "Discard_2"});

DESCRIBE(MulliganCardController) {
    FIELDS(AnimatorController, CardHolders, CardSlashes, _veil);
    OPERATION(AnimatorSetCardLayout);
}

// Small screens leave more of their room to the cards. On those of phones the picture, and so the seal, sits higher.
void MulliganCardController::Created() {
    constexpr Vector3 Lower{0, 0, -0.28f}, Higher{0, 0, 0.26f};
    const bool isPhone = PlatformUtils::IsMobileLayout();
    const float scale = isPhone ? 1.1f : PlatformUtils::HasLargeControls() ? 1.25f : 1;
    for (const Ref<SceneObject>& seal : CardSlashes) {
        ::Transform &slot = seal->Parent()->Transform(), &sign = seal->Transform();
        if (isPhone) {
            slot.SetLocalPosition(slot.LocalPosition() + Lower);
            sign.SetLocalPosition(sign.LocalPosition() + Higher);
        }
        _usualPlaces.push_back({slot.LocalPosition().x, scale});
    }
}

// ---- The slots ----

void MulliganCardController::SetCards(BoardState& board, const std::vector<Ref<Card3D>>& cards) {
    if (cards.size() != CardHolders.size()) {
        Log::Warning(Format("Incorrect number of cards passed to MulliganCardController. Got {0} expected {1}",
                            cards.size(), CardHolders.size()));
    }
    _board = &board;
    ClearSlashes();
    _cards = cards;
    _cards.resize(CardHolders.size());
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        if (_cards[slot])
            Place(*_cards[slot], slot);
    }
    SetFocusCard(nullptr);
}

void MulliganCardController::Place(Card3D& card, size_t slot) {
    card.Object().SetParent(CardHolders[slot].Get(), Placement::KeepLocal);
    card.Transform().SetLocalPosition({});
    card.Transform().SetLocalRotation(Quaternion::Identity);
    card.ResetScale();
    card.HasNeighbours = true;
    card.Object().SetActive(true);
}

void MulliganCardController::ClearAllCards() {
    _cards.clear();
    ClearSlashes();
}

int32_t MulliganCardController::GetCardIndex(CardNetUid card) const {
    auto found = std::ranges::find_if(_cards, [&](const Ref<Card3D>& held) { return held && held->NetUid() == card; });
    return found == _cards.end() ? -1 : static_cast<int32_t>(found - _cards.begin());
}

void MulliganCardController::RemoveCard(const Ref<Card3D>& card) {
    std::ranges::replace(_cards, card, Ref<Card3D>());
    card->HasNeighbours = false;
    card->Object().SetParent(nullptr, Placement::KeepWorld);
}

void MulliganCardController::RedrawCard(const Ref<Card3D>& card, int32_t index) {
    const auto slot = static_cast<size_t>(index);
    if (slot >= _cards.size())
        return;
    if (_cards[slot])
        return Log::Error("Non-null entry in mulligan cards array");
    _cards[slot] = card;
    Place(*card, slot);
    Trigger(Format("Redraw_{0}", slot));
}

void MulliganCardController::DetachCards() {
    for (const Ref<Card3D>& card : std::exchange(_cards, {})) {
        // A card that a full state of the match has given back to the pool meanwhile isn't on the stage any more.
        if (!card || !card->ClientCard || !card->Object().IsOrLiesUnder(Object()))
            continue;
        card->Object().SetParent(nullptr, Placement::KeepWorld);
        card->HasNeighbours = false;
        card->SetAnimating(false);
        card->SetLayoutStyle(CardVisualLayoutType::Default);
        card->RefreshAllVisuals(_board);
    }
    ClearSlashes();
    TriggerState(MulliganVisualState::Default);
}

// ---- Marks and glows ----

void MulliganCardController::Mark(size_t slot, bool isMarked) {
    constexpr float OutOfTheLight = 0.5f, Tilt = 2.2f;
    CardSlashes[slot]->SetActive(isMarked);
    if (slot >= _cards.size() || !_cards[slot])
        return;
    _cards[slot]->SetLight(isMarked ? OutOfTheLight : 1);
    _cards[slot]->Transform().SetLocalRotation(Quaternion::Euler({0, isMarked ? Tilt : 0, 0}));
}

void MulliganCardController::SetSlashActive(CardNetUid card, bool isActive) {
    Mark(static_cast<size_t>(GetCardIndex(card)), isActive);
    AudioPlaybackManager::PlayGenericEvent(isActive ? "ui_mulliganselect" : "card_drop_1");
}

void MulliganCardController::ClearSlashes() {
    for (size_t slot = 0; slot < CardSlashes.size(); slot++)
        Mark(slot, false);
}

void MulliganCardController::SetFocusCard(const Ref<Card3D>& focusCard) {
    _focusedSlot.reset();
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        const Ref<Card3D>& card = _cards[slot];
        if (!card)
            continue;
        const bool isBottom = focusCard && focusCard == card->GetDoubleCardBottomCard();
        if (card == focusCard || isBottom)
            _focusedSlot = slot;
        ShowGlow(slot);
        card->SetFocusBottomCard(isBottom);
        if (!isBottom)
            card->SetFocusTopCard(card == focusCard);
    }
}

void MulliganCardController::ShowGlow(size_t slot) {
    using enum CardGlowState;
    const bool isMarked = CardSlashes[slot]->IsActiveSelf();
    const CardGlowState glow = _focusedSlot == slot ? (isMarked ? MulliganRejectedHover : MulliganHover)
                                                    : (isMarked ? TargetableHoverInvalid : UsableInHand);
    _cards[slot]->SetGlowState(_veil->IsActiveSelf() ? None : glow);
}

void MulliganCardController::SetVeil(bool isOn) {
    if (_veil->IsActiveSelf() == isOn)
        return;
    _veil->SetActive(isOn);
    // The seals are drawn over the veil, so they are darkened by themselves.
    for (const Ref<SceneObject>& seal : CardSlashes)
        seal->GetComponent<SpriteRenderer>()->SetColour(isOn ? Colour(0.15f, 0.15f, 0.15f) : Colour::White);
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        if (_cards[slot])
            ShowGlow(slot);
    }
}

void MulliganCardController::SetAllCardsAnimating(bool isAnimating) {
    for (const Ref<Card3D>& card : _cards) {
        if (card)
            card->SetAnimating(isAnimating);
    }
}

// ---- Room for the boxes beside a card ----

void MulliganCardController::MakeRoomFor(std::optional<Rect> area, const Camera& camera) {
    constexpr float Speed = 14;
    const std::vector<SlotPlace> places = area && _focusedSlot ? PlacesBeside(*area, camera) : _usualPlaces;
    const float step = std::min(1.f, GameTime::Delta() * Speed);
    for (size_t slot = 0; slot < CardHolders.size(); slot++) {
        ::Transform& slotRoot = CardHolders[slot]->Parent()->Transform();
        const Vector3 now = slotRoot.LocalPosition();
        slotRoot.SetLocalPosition({std::lerp(now.x, places[slot].X, step), now.y, now.z});
        slotRoot.SetLocalScale(Vector3::One * std::lerp(slotRoot.LocalScale().x, places[slot].Scale, step));
    }
}

// The cards keep their size if they can. The outermost one ends where the screen does, even if the boxes then lie over
// the edge of another.
std::vector<MulliganCardController::SlotPlace> MulliganCardController::PlacesBeside(const Rect& area,
                                                                                    const Camera& camera) const {
    constexpr float SmallestScale = 0.87f, Gap = 0.3f, Overhang = 0.25f;
    const float depth = camera.WorldToView(CardHolders[0]->Transform().Position()).z;
    auto toStage = [&](float x) {
        return camera.ViewToWorld({x / static_cast<float>(Screen::Width()), 0.5f, depth}).x;
    };
    const float focusedX = _usualPlaces[*_focusedSlot].X;
    // All ways are measured towards the side on which the boxes stand.
    const float side = toStage(area.Centre().x) > focusedX ? 1 : -1;
    const float from = side * toStage(side > 0 ? area.Max().x : area.x);
    const float edge = side * toStage(side > 0 ? static_cast<float>(Screen::Width()) : 0) - Overhang;

    std::vector<SlotPlace> places = _usualPlaces;
    auto isBehind = [&](const SlotPlace& place) { return side * place.X > side * focusedX; };
    const auto count = static_cast<float>(std::ranges::count_if(_usualPlaces, isBehind));
    const float room = (edge - from) / std::max(count, 1.f) - Gap;
    const float scale = std::clamp(room / Card3D::Width, SmallestScale, 1.f);
    const float width = Card3D::Width * scale + Gap;
    float next = std::min(from + Gap / 2, edge - count * width) + width / 2;
    for (size_t i = 0; i < places.size(); i++) {
        SlotPlace& place = places[side > 0 ? i : places.size() - 1 - i];
        if (!isBehind(place))
            continue;
        place = {side * next, scale};
        next += width;
    }
    return places;
}

// ---- The animator ----

void MulliganCardController::TriggerState(MulliganVisualState state) {
    for (int32_t other = 0; other < static_cast<int32_t>(MulliganVisualState::CountOf); other++)
        AnimatorController->ResetTrigger(ToString(static_cast<MulliganVisualState>(other)));
    Trigger(ToString(state));
}

void MulliganCardController::Trigger(const std::string& name) {
    AnimatorController->SetTrigger(name);
    _lastTrigger = GameTime::FramesBegun();
}

bool MulliganCardController::IsInDefaultState() const {
    // The animator only looks at a trigger in the next frame, and seems to be at rest until then.
    if (_lastTrigger == GameTime::FramesBegun())
        return false;
    for (size_t slot = 0; slot < CardHolders.size(); slot++) {
        const std::string layer = Format("Card_{0}", slot);
        if (!AnimatorController->IsIn(layer + "_Idle", AnimatorController->FindLayer(layer)))
            return false;
    }
    return true;
}

void MulliganCardController::DiscardCards(const std::vector<CardNetUid>& cards) {
    for (CardNetUid card : cards) {
        const int32_t slot = GetCardIndex(card);
        if (slot < 0)
            continue;
        // The card's glow would shine through the stage.
        _cards[static_cast<size_t>(slot)]->SetGlowState(CardGlowState::None);
        Trigger(Format("Discard_{0}", slot));
    }
}

void MulliganCardController::AnimatorSetCardLayout(const std::string& specialCommand) {
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        if (!_cards[slot] || !specialCommand.ends_with(Format(",{0}", slot)))
            continue;
        const bool isFront = specialCommand.starts_with("front,");
        _cards[slot]->SetLayoutStyle(isFront ? CardVisualLayoutType::Default : CardVisualLayoutType::BackShowing);
        _cards[slot]->RefreshAllVisuals(_board);
    }
}
