/*
 * Takes one dropped pack from its delivery to the last revealed card. OpenPack requests the
 * delivery, and HandleDelivery either goes on to ANIMATING_CARDS or returns to the packs with an
 * error popup. ExplodeCards fills the cards while the pack's animation plays, then pauses their
 * flight once they are fanned out, so that they can be clicked. When the last reveal effect has
 * finished, the intro of the packs begins again. The cards stay on the cloth until
 * ResetOpenedCards resumes the paused flight.
 */
#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/CardMomentum.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "config/GameManager.h"
#include "config/match/ListShuffle.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"
#include "engine/motion/Tween.h"
#include "menu/StateLoading.h"
#include "menu/hints/MenuHints.h"
#include "services/core/ServicesManager.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpen3d.h"
#include "store/packs/PackOpenCardButton.h"
#include "store/packs/PackOpenState.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"

using enum PackOpenMode;

namespace {

constexpr size_t MAX_CARDS_PER_PACK = 6;
// The second of the flight's animation at which all cards lie on the cloth.
constexpr float FannedOut = 1;

PackOpenCardButton& ButtonOf(const Card3D& card) {
    return *card.GetComponent<PackOpenCardButton>();
}

// The first one of the kind that may be opened.
const PackageDescription* FindDescription(const std::string& key) {
    // The key of a pack on the table has been through GetValidKey, so the package's own key must
    // be too before the two are compared.
    for (const PackageDescription& package : ServicesManager::Instance()->Packages->PackageDescriptions()) {
        if (package.CanBeOpened() && PackAssetData::GetValidKey(package.bundleKey) == key)
            return &package;
    }
    Log::Warning("Could not find a Package Description matching the key " + key);
    return nullptr;
}

// Empty unless all of it can be shown. A bundle that the client doesn't know lies there as a pack with another key.
std::vector<Ptr<ClientCard>> AcceptCards(const std::string& key, const std::string& bundleKey,
                                         const DeliverResponse& answer) {
    if (answer.resultCode != ResultCode::Ok || !answer.delivered || answer.delivered->items.empty()) {
        Log::Warning(Format("Delivery of this item has failed {0}", bundleKey));
        return {};
    }
    std::vector<Ptr<ClientCard>> cards;
    // One bad item spoils the whole delivery; the loop goes on only to log the other problems.
    // With seven good cards, the seventh finds six already accepted and the result is empty.
    bool isValid = true;
    auto refuse = [&isValid](const std::string& reason) {
        Log::Warning(reason);
        isValid = false;
    };
    for (const auto& item : answer.delivered->items) {
        if (item.type != "card")
            refuse("Found an unexpected type in the card pack named " + key);
        else if (cards.size() == MAX_CARDS_PER_PACK)
            refuse("Found unexpected number of cards in the the card pack named " + key);
        else if (Ptr<Card> card = GameManager::Instance().GetCard(item.typeHash))
            cards.emplace_back(Make<ClientCard>(card))->Premium = item.isPremium || card->IsPremiumOnly;
        else
            refuse(Format("Couldn't find the card with the hash {0} in the ClientCardDataLookup", item.typeHash));
    }
    return isValid ? cards : std::vector<Ptr<ClientCard>>();
}

}  // namespace

// The result points into _packGroups, so it must not be kept once that vector is rebuilt or
// resized.
CardPackGroup* PackOpenState::FindGroup(const std::string& key) {
    auto group = std::ranges::find(_packGroups, key, &CardPackGroup::Key);
    if (group != _packGroups.end())
        return &*group;
    Log::Warning("Could not find a PackGroup matching the key " + key);
    return nullptr;
}

void PackOpenState::OpenPack() {
    const std::string key = _dragPack->BundleKey;
    for (const Ref<Card3D>& card : _packOpen3d->Cards) {
        card->GetCollider()->SetEnabled(false);
        card->CardUI->ClearGlowStates();
    }
    CardPackGroup* group = FindGroup(key);
    if (!group)
        return SetPackOpenMode(INTRO_ANIMATION);
    const PackageDescription* package = FindDescription(key);
    if (!package) {
        Log::Warning("Couldn't find a package description for bundleKey: " + key);
        return SetPackOpenMode(INTRO_ANIMATION);
    }
    // Both lookups come before this, so the count drops only when a delivery is really requested.
    group->Count--;
    // The keys are copied into the callback because the answer may come after this call has ended.
    // They can differ: one belongs to the pack on the table, the other to the package itself.
    auto answered = [this, key, bundleKey = package->bundleKey](const DeliverResponse& answer) {
        HandleDelivery(key, bundleKey, answer);
    };
    ServicesManager::Instance()->Packages->DeliverPackage(package->packageId, _visit->WhileThere(answered));
}

// Shows the lamp, but only when the backend takes longer than usual.
Routine PackOpenState::ShowLongWait() {
    constexpr float UsualAnswer = 1;
    // If the mode ends during this second, the lamp is never made.
    co_await WaitSeconds(UsualAnswer);
    const StateLoading lamp(*this, {.EndsImmediately = true, .HasClearBg = true, .FgDelay = 0});
    // The mode ends it, and with it the lamp.
    co_await WaitUntil([] { return false; });
}

void PackOpenState::HandleDelivery(const std::string& key, const std::string& bundleKey, DeliverResponse answer) {
    // Shuffled before the check, so DeliveredCards is in shuffled order. PrepareCards fills the
    // cards by index, which makes this the order on the cloth too.
    if (answer.delivered)
        ListShuffle::Shuffle(answer.delivered->items, *_randomIntegerGenerator);
    _visit->DeliveredCards = AcceptCards(key, bundleKey, answer);
    if (!_visit->DeliveredCards.empty())
        return SetPackOpenMode(ANIMATING_CARDS);
    SetPackOpenMode(INTRO_ANIMATION);
    ShowServerErrorPopup();
}

void PackOpenState::ShowServerErrorPopup() {
    Notices::InsistOnFailure("commerce.error.title", Localized("preloading.error.message"));
}

Routine PackOpenState::ExplodeCards() {
    constexpr float PackSpeed = 20;
    Log::Info("ExplodingCards");
    _dropTarget->GetCollider().SetEnabled(false);
    _dragPack->Momentum().ClearTarget();
    OnSubStateChanged(std::string(ToString(CARD_SELECT_IDLE)));
    SetIsLocked(true);

    // The pack keeps its own y and moves at a steady average speed: a distance of 10 takes 0.5
    // seconds. A distance of 1 would take 0.05, which is raised to 0.1.
    Vector3 from = _dragPack->Transform().Position(), to = _dropTarget->Transform().Position();
    to.y = from.y;
    Tween::Position(_dragPack->Transform(), to,
                    {.Seconds = std::max(Distance(from, to) / PackSpeed, 0.1f), .Curve = Curve::EaseOut});
    _dragPack->PlayOpenAnimation();

    // The slide and the opening animation go on while the cards are filled. Whichever takes
    // longer, the filling or the animation, decides when the cards burst out.
    co_await PrepareCards();
    co_await WaitUntil([this] { return !_dragPack->IsAnimating; });

    // Counts the reveals that haven't finished, whereas CardsToOpen holds the cards that haven't
    // been clicked. A click shortens the list at once, but the count drops only when the card's
    // effect ends.
    _visit->CardsToOpenCount = _visit->CardsToOpen.size();
    _dropTarget->StartExplodeAnimation();
    std::exchange(_dragPack, nullptr)->Object().SetActive(false);
    FanOut();
    co_await WaitUntil([this] { return _activeDirector->Time() >= FannedOut || !_activeDirector->IsPlaying(); });
    // After a very long frame the animation is over already. It can only be set to a moment while it plays.
    _activeDirector->Play();
    // Takes back what the last frame overshot: a flight found at 1.03 is set to 1, so the cards
    // come to rest in the same pose each time.
    _activeDirector->SetTime(FannedOut);
    co_await EndOfFrame();
    _activeDirector->Pause();
    SetPackOpenMode(CARD_SELECT_IDLE);
    UpdateSelectableNavigation(true, true);
}

// Fills the cards that will come out of the pack, face down and still too small to be seen.
Routine PackOpenState::PrepareCards() {
    // The cards of the last pack may still be flying off.
    co_await WaitUntil([this] { return !AreCardsVisible(); });
    // A reference held across the waits below, so DeliveredCards must not be replaced while this
    // routine runs.
    const std::vector<Ptr<ClientCard>>& delivered = _visit->DeliveredCards;
    _visit->CardsToOpen.clear();
    for (size_t i = 0; i < _packOpen3d->Cards.size(); ++i) {
        Ref<Card3D> card = _packOpen3d->Cards[i];
        // Cards beyond the delivered number are switched off. With one card delivered, only index
        // 0 stays active.
        card->Object().SetActive(i < delivered.size());
        if (i >= delivered.size())
            continue;
        // The parent is shrunk, not the card, because TurnFaceDown sets the card's own scale back
        // to one.
        card->Object().Parent()->Transform().SetLocalScale(Vector3::Zero);
        co_await card->SetCardAndRefreshVisuals(delivered[i], nullptr);
        TurnFaceDown(*card);
        _visit->CardsToOpen.push_back(card);
        // One face a frame keeps the pack's animation smooth.
        co_await NextFrame();
    }
}

void PackOpenState::FanOut() {
    // A single card has a flight of its own; two to six cards share the other one.
    _activeDirector = _visit->DeliveredCards.size() == 1 ? _cardBurstDirector_1 : _cardBurstDirector_6;
    for (const Ref<Card3D>& card : _visit->CardsToOpen) {
        ButtonOf(*card).SetStartingPosition(Vector3::Zero);
        ButtonOf(*card).Reset();
    }
    _activeDirector->Play();
    _activeDirector->SetTime(0);
}

void PackOpenState::HandleOnCardClick(Card3D& card) {
    // The erase is also the test: it finds nothing for a card that was clicked before or isn't
    // part of this pack, so a second click has no effect.
    if (_mode != CARD_SELECT_IDLE || std::erase(_visit->CardsToOpen, Ref(&card)) == 0)
        return;
    StartRoutine(DelayedCardFlip(&card));
    ButtonOf(card).SetIsPlayingRevealFx(true);
    auto finished = [this, &card] {
        ButtonOf(card).SetIsPlayingRevealFx(false);
        // The mode is tested before the count is lowered, so an effect that ends in another mode
        // changes nothing. With three cards the count goes 2, 1, 0, and the effect that ends last
        // finishes the burst, whatever the order of the clicks.
        if (_mode == CARD_SELECT_IDLE && --_visit->CardsToOpenCount == 0)
            FinishCardBurst();
    };
    CardFactory::Instance()->PlayPackOpenRevealFx(&card, Bound(this, finished), false);
}

Routine PackOpenState::DelayedCardFlip(Ref<Card3D> card) {
    // The reveal effect is started right after this routine, so it has a head start of 0.4 seconds
    // before the face appears.
    co_await WaitSeconds(0.4f);
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    card->RefreshAllVisuals(nullptr);
    card->PlayHintFx(false);
    card->PlayRevealFx(true);
    if (card->ClientCard->GetRarity() == CardRarity::Legendary)
        LetNeighboursCheer();

    // A gamepad goes on to the next card that still shows its back.
    const std::vector<Ref<Card3D>>& cards = _packOpen3d->Cards;
    // The search begins behind this card and wraps round: from index 4 of six it tries 5, 0, 1, 2
    // and 3. If no card shows its back, the selection stays as it is.
    size_t index = std::ranges::find(cards, card) - cards.begin();
    for (size_t step = 1; step < cards.size(); ++step) {
        const Ref<Card3D>& next = cards[(index + step) % cards.size()];
        if (next->IsFlipped() && next->Object().IsActive())
            co_return _packOpenWin->QuorrinWin().SetSelectedGameObject(&next->Object());
    }
}

void PackOpenState::TurnFaceDown(Card3D& card) {
    card.Transform().SetLocalRotation(Quaternion::Identity);
    card.Transform().SetLocalScale(Vector3::One);
    card.CardUI->ClearGlowStates();
    card.SetLayoutStyle(CardVisualLayoutType::BackShowing);
}

void PackOpenState::FinishCardBurst() {
    // Undoes the lock and the substate that ExplodeCards set when the pack burst.
    SetIsLocked(false);
    OnSubStateChanged("");
    SetPackOpenMode(INTRO_ANIMATION);
    MenuHints::Tell(MenuHints::OnPackRevealed);
}

void PackOpenState::LetNeighboursCheer() {
    for (const Ref<Animator>& neighbour : _neighbours->GetComponentsInChildren<Animator>())
        neighbour->SetTrigger("OnCheer");
}

// The cards' flight is paused while they lie on the cloth. Its time is 0 before it begins, and again once it has ended.
bool PackOpenState::AreCardsVisible() const {
    // No flight is chosen before the first FanOut, so until then the answer is false.
    return _activeDirector && _activeDirector->Time() != 0;
}

void PackOpenState::ResetOpenedCards(bool shouldUpdateSelectableNavigation) {
    // With no cards out there is nothing to send away, so callers needn't check first.
    if (!AreCardsVisible())
        return;
    DeckCard::HideHangers();
    for (const Ref<Card3D>& card : _packOpen3d->Cards) {
        card->GetCollider()->SetEnabled(false);
        if (card->Object().IsActive())
            TurnFaceDown(*card);
    }
    // Lets the flight run on from the moment at which ExplodeCards paused it. PrepareCards waits
    // for its time to return to 0 before it fills the same cards again.
    _activeDirector->Resume();
    AudioPlaybackManager::PlayFxSfxAudio("Pack_cardsflyaway", 0);
    if (shouldUpdateSelectableNavigation)
        UpdateSelectableNavigation(false, false);
}
