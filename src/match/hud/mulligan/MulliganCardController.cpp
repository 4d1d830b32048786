/*
 * Keeps the opening hand in numbered slots, where holders, seals and cards belong together by
 * index. SetCards fills the slots, marks and focus then change light, tilt and glow, and
 * DiscardCards and RedrawCard start the animator's move for a slot. A card that leaves through
 * RemoveCard puts a null in its slot, so the other numbers hold until a new card arrives.
 * IsInDefaultState tells a caller when the moves are over, and DetachCards finally releases the
 * cards where they are.
 */
#include "match/hud/mulligan/MulliganCardController.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Animator.h"
#include "match/board/BoardState.h"
#include "ui/PlatformUtils.h"

// Several of these names are put together from a slot number further down, such as "Redraw_1".
// They are listed for slots 0 to 2, so a further slot needs its own.
static const AnimatorNeeds needs("board/MulliganStage", {"Card_0_Idle", "Card_1_Idle", "Card_2_Idle"},
                                 {"Default", "Intro", "Minimize", "Minimize_Mobile", "Maximize", "Maximize_Mobile",
                                  "Redraw_0", "Redraw_1", "Redraw_2", "Discard_0", "Discard_1", "Discard_2"});

DESCRIBE(MulliganCardController) {
    FIELDS(AnimatorController, CardHolders, CardSlashes, AudioPrefabs, _veil);
    OPERATION(AnimatorSetCardLayout);
}

// Between the cards there is room for what explains one. Fingers get larger cards instead, which stand closer: the
// boxes come beside an enlarged one there. On phones the picture, and so the seal, sits higher.
void MulliganCardController::Created() {
    for (const Asset<ObjectTemplate>& sound : AudioPrefabs)
        SceneObject::Copy(sound, &Object());
    // Closer shrinks only the x of a slot's place: a slot at x = 2 goes to 1.52. Lower and Higher
    // are added on phones alone.
    constexpr Vector3 Closer{0.76f, 1, 1}, Lower{0, 0, -0.28f}, Higher{0, 0, 0.26f};
    if (!PlatformUtils::HasLargeControls())
        return;
    const bool isPhone = PlatformUtils::IsMobileLayout();
    for (const Ref<SceneObject>& seal : CardSlashes) {
        ::Transform &slot = seal->Parent()->Transform(), &sign = seal->Transform();
        slot.SetLocalPosition(slot.LocalPosition().ScaledBy(Closer) + (isPhone ? Lower : Vector3()));
        slot.SetLocalScale(Vector3::One * (isPhone ? 1.1f : 1.25f));
        if (isPhone)
            sign.SetLocalPosition(sign.LocalPosition() + Higher);
    }
}

// ---- The slots ----

void MulliganCardController::SetCards(BoardState& board, const std::vector<Ref<Card3D>>& cards) {
    // A wrong number is only logged. The resize below then drops surplus cards, or fills the
    // remaining slots with null.
    if (cards.size() != CardHolders.size()) {
        Log::Warning(Format("Incorrect number of cards passed to MulliganCardController. Got {0} expected {1}",
                            cards.size(), CardHolders.size()));
    }
    _board = &board;
    // Comes before _cards is replaced, so that the cards of a former hand get back their full
    // light and lose their tilt.
    SetAllSlashActive(false);
    _cards = cards;
    _cards.resize(CardHolders.size());
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        if (_cards[slot])
            Place(*_cards[slot], slot);
    }
    // Gives each new card its first glow. It reads the seals, which therefore have to be cleared
    // by now.
    SetFocusCard(nullptr);
}

void MulliganCardController::Place(Card3D& card, size_t slot) {
    // With its local place and turn set to zero, the card sits exactly on the holder and follows
    // it when the animator moves it.
    card.Object().SetParent(CardHolders[slot].Get(), Placement::KeepLocal);
    card.Transform().SetLocalPosition({});
    card.Transform().SetLocalRotation(Quaternion::Identity);
    card.ResetScale();
    card.Object().SetActive(true);
}

void MulliganCardController::ClearAllCards() {
    _cards.clear();
    SetAllSlashActive(false);
}

int32_t MulliganCardController::GetCardIndex(CardNetUid card) const {
    auto found = std::ranges::find_if(_cards, [&](const Ref<Card3D>& held) { return held && held->NetUid() == card; });
    return found == _cards.end() ? -1 : static_cast<int32_t>(found - _cards.begin());
}

void MulliganCardController::RemoveCard(const Ref<Card3D>& card) {
    // The entry is emptied, not erased: erasing slot 0 would turn slot 1 into slot 0, and seals
    // and triggers would no longer fit. RedrawCard also needs the empty entry.
    std::ranges::replace(_cards, card, Ref<Card3D>());
    card->Object().SetParent(nullptr, Placement::KeepWorld);
}

void MulliganCardController::RedrawCard(const Ref<Card3D>& card, int32_t index) {
    // An index of -1 becomes a huge number here, so the one comparison below turns away negative
    // and too large ones alike.
    const auto slot = static_cast<size_t>(index);
    if (slot >= _cards.size())
        return;
    // The old card has to leave through RemoveCard first. Otherwise the new one is refused, and no
    // trigger is set.
    if (_cards[slot])
        return Log::Error("Non-null entry in mulligan cards array");
    _cards[slot] = card;
    Place(*card, slot);
    Trigger(Format("Redraw_{0}", slot));
}

void MulliganCardController::DetachCards() {
    // The list is emptied before the loop, so the slots are free even where a card is skipped.
    for (const Ref<Card3D>& card : std::exchange(_cards, {})) {
        // A card that a full state of the match has given back to the pool meanwhile isn't on the stage any more.
        if (!card || !card->ClientCard || !card->Object().IsOrLiesUnder(Object()))
            continue;
        card->Object().SetParent(nullptr, Placement::KeepWorld);
        card->SetAnimating(false);
        card->SetLayoutStyle(CardVisualLayoutType::Default);
        card->RefreshAllVisuals(_board);
    }
    SetAllSlashActive(false);
    TriggerState(MulliganVisualState::Default);
}

// ---- Marks and glows ----

void MulliganCardController::Mark(size_t slot, bool isMarked) {
    constexpr float OutOfTheLight = 0.5f, Tilt = 2.2f;
    // The seal follows the mark even if the slot is empty; light and tilt need a card.
    CardSlashes[slot]->SetActive(isMarked);
    if (slot >= _cards.size() || !_cards[slot])
        return;
    _cards[slot]->SetLight(isMarked ? OutOfTheLight : 1);
    _cards[slot]->Transform().SetLocalRotation(Quaternion::Euler({0, isMarked ? Tilt : 0, 0}));
}

// The card must lie in a slot, because its index isn't checked here. ToggleMulliganCard asks
// GetCardIndex beforehand.
void MulliganCardController::SetSlashActive(CardNetUid card, bool isActive) {
    Mark(static_cast<size_t>(GetCardIndex(card)), isActive);
    AudioPlaybackManager::PlayGenericEvent(isActive ? "ui_mulliganselect" : "card_drop_1");
}

void MulliganCardController::SetAllSlashActive(bool isActive) {
    for (size_t slot = 0; slot < CardSlashes.size(); slot++)
        Mark(slot, isActive);
}

void MulliganCardController::SetFocusCard(const Ref<Card3D>& focusCard) {
    _focusedSlot.reset();
    for (size_t slot = 0; slot < _cards.size(); slot++) {
        const Ref<Card3D>& card = _cards[slot];
        if (!card)
            continue;
        // Without the test for null, a card that has no bottom card would count as focused
        // whenever the focus is taken away.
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
    // The seal's own switch is the record of the mark. Mark doesn't refresh the glow, so the focus
    // has to be set again after a toggle, as ToggleMulliganCard does. The slot must hold a card.
    const bool isMarked = CardSlashes[slot]->IsActiveSelf();
    const CardGlowState glow = _focusedSlot == slot ? (isMarked ? MulliganRejectedHover : MulliganHover)
                                                    : (isMarked ? TargetableHoverInvalid : UsableInHand);
    _cards[slot]->SetGlowState(glow);
}

void MulliganCardController::SetVeil(bool isOn) {
    // MakeRoomFor of the controller calls this in each frame, so seals are coloured only when the
    // veil changes.
    if (_veil->IsActiveSelf() == isOn)
        return;
    _veil->SetActive(isOn);
    // The seals are drawn over the veil, so they are darkened by themselves.
    for (const Ref<SceneObject>& seal : CardSlashes)
        seal->GetComponent<SpriteRenderer>()->SetColour(isOn ? Colour(0.15f, 0.15f, 0.15f) : Colour::White);
}

void MulliganCardController::SetAllCardsAnimating(bool isAnimating) {
    for (const Ref<Card3D>& card : _cards) {
        if (card)
            card->SetAnimating(isAnimating);
    }
}

// ---- The animator ----

void MulliganCardController::TriggerState(MulliganVisualState state) {
    // Withdraws triggers the animator hasn't looked at yet, so that Minimize and Maximize set in
    // the same frame don't both count. Redraw_0 to Redraw_2 belong to the enum and are withdrawn
    // too; the Discard triggers are not.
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
    // Each slot has its own layer, such as "Card_1" with the state "Card_1_Idle". One slot still
    // moving is enough for false.
    for (size_t slot = 0; slot < CardHolders.size(); slot++) {
        const std::string layer = Format("Card_{0}", slot);
        if (!AnimatorController->IsIn(layer + "_Idle", AnimatorController->FindLayer(layer)))
            return false;
    }
    return true;
}

void MulliganCardController::DiscardCards(const std::vector<CardNetUid>& cards) {
    for (CardNetUid card : cards) {
        // A card in no slot is passed over. The others stay in _cards while they fly off, and
        // OnMulliganResponseReceived removes them two seconds later.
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
        // The comma belongs to the comparison: "front,11" ends with "1" but not with ",1", so it
        // doesn't touch slot 1.
        if (!_cards[slot] || !specialCommand.ends_with(Format(",{0}", slot)))
            continue;
        // Whatever doesn't begin with "front," shows the back.
        const bool isFront = specialCommand.starts_with("front,");
        _cards[slot]->SetLayoutStyle(isFront ? CardVisualLayoutType::Default : CardVisualLayoutType::BackShowing);
        _cards[slot]->RefreshAllVisuals(_board);
    }
}
