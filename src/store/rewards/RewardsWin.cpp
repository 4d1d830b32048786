/*
 * Lays labels, counters and lists over the opened containers and shows a large preview of the card
 * under the pointer. SetContents shows an amount if there is one and otherwise goes through the
 * items; lists of cards and decks become routines in a queue, of which one runs at a time. While a
 * popup is up, previews stay away and the button that leads on is hidden, with _canAdvance
 * remembering whether it may return. DestroyClonedWindows takes all of this back and has to run
 * before the next page.
 */
#include "store/rewards/RewardsWin.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "config/GameManager.h"
#include "config/cards/DeckInfo.h"
#include "config/looks/CardSharedGraphics.h"
#include "config/modes/Goods.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "services/core/ServicesManager.h"
#include "social/profile/PlayerTitleWin.h"
#include "store/OnTheTable.h"
#include "store/rewards/CurrencyCounterWin.h"
#include "store/rewards/RewardContainer.h"
#include "store/rewards/RewardPopups.h"
#include "store/rewards/Rewards3dFactory.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(RewardsWin, _quorrinWindow, _clickAnywhereBtn, _cheatAllBtn, _loadingUi, _openHint, _gemCounterWinTemplate,
         _goldCounterWinTemplate, _bundleCounterWinTemplate, _nameLblWinTemplate, _cardBackLblWinTemplate,
         _titleWinTemplate, _storyWinTemplate, _traitCardsRewardWin, _clonedWinHolder, _previewCard);

// Puzzles are named after this part of their bundle's key.
static constexpr std::pair<std::string_view, const char*> NamesOfPuzzles[] = {
    {"kitchen", "rewards.puzzles.kitchen"}, {"market", "rewards.puzzles.market"}, {"marsh", "rewards.puzzles.marsh"}};

// The first number found wins: a key that contains act_2 gives 2. A key without any of the three
// gives 0.
static int ActOf(std::string_view bundleKey) {
    for (int act : {1, 2, 3}) {
        if (bundleKey.find(Format("act_{0}", act)) != bundleKey.npos)
            return act;
    }
    return 0;
}

void RewardsWin::Created() {
    _clickAnywhereBtn->OnClick.Add(this, [this] { OnClickAnywhere(); });
    _cheatAllBtn->OnClick.Add(this, [this] { OnCheatAll(); });
    ServicesManager::Instance()->HideDebugUiChangedEvent.Add(this, &RewardsWin::UpdateCheatButton);
    // The event only reports changes, so the state at the start has to be read once here.
    UpdateCheatButton();
    SetCanAdvance(false);
}

void RewardsWin::Disabled() {
    DeckCard::HideHangers();
}

void RewardsWin::UpdateCheatButton() {
    _cheatAllBtn->Object().SetActive(!ServicesManager::Instance()->HideDebugUi());
}

// The hint has two uses. With a closed container it tells how to open it; when all are open but
// cards lie fanned out, it tells how to read them. With neither it disappears.
void RewardsWin::UpdateHint(bool isAnyClosed) {
    _openHint->SetActive(isAnyClosed || _hasFans);
    const char* readHint = SettingsManager::Instance()->UseTouchInput() ? "rewards.readHint.touch" : "rewards.readHint";
    _openHint->GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
        ->SetKey(isAnyClosed ? "rewards.openHint" : readHint);
}

void RewardsWin::SetHintHidden(bool isHidden) {
    // Works through the alpha and leaves the active flag to UpdateHint, so the two can't undo each
    // other's work.
    _openHint->GetComponent<CanvasGroup>()->SetAlpha(isHidden ? 0 : 1);
}

// The wish is stored even while a popup keeps the button hidden. ShowPopups reads it again when
// the queue is empty.
void RewardsWin::SetCanAdvance(bool canAdvance) {
    _canAdvance = canAdvance;
    _clickAnywhereBtn->Object().SetActive(canAdvance && !IsPopupWinUp());
}

void RewardsWin::DestroyClonedWindows() {
    _hasFans = false;
    // Stopped before the queue is emptied, so that no popup of the old page can go on or follow.
    _showingPopups.Stop();
    _popups.clear();
    _cardBackWins.clear();
    HidePreview();
    for (const Ref<SceneObject>& clone : _clonedWinHolder->Children())
        SceneObject::Destroy(clone);
    // These two hang directly under this window and not under the holder, so the loop above
    // doesn't reach them. They are destroyed by name.
    DestroyNewDeckRewardsWin();
    DestroyCollectionRewardsWin();
}

void RewardsWin::DestroyNewDeckRewardsWin() {
    WinManager::Instance()->DestroyWindow("NewDeckRewardsWin");
}

void RewardsWin::DestroyCollectionRewardsWin() {
    WinManager::Instance()->DestroyWindow("CollectionRewardsWin");
}

// --- What a container has brought ---

void RewardsWin::SetContents(const RewardContainer& rewardContainer, const AcceptRewardResult& contents) {
    Vector3 place = rewardContainer.Transform().Position();
    // An amount takes the place over the container for itself, so the items are only looked at
    // when there is none.
    if (ShowAmount(contents, place))
        return;
    for (const auto& item : contents.items)
        ShowItem(item, rewardContainer);
    // Entries are counted, not copies: 6 different cards open the window, while 5 entries don't,
    // however many copies each has.
    if (auto cards = Rewards3dFactory::CardItemsOf(contents);
        cards.size() > Rewards3dFactory::CardCountToTriggerCollectionUi)
        ShowCollectionRewardsWin(cards);
}

// Shows one amount, even if the reward brings several.
bool RewardsWin::ShowAmount(const AcceptRewardResult& contents, const Vector3& place) {
    // The order decides what is shown: 10 gems with 50 gold give the gem counter. A bundle count
    // of 1 isn't worth a number and falls through to the amounts below.
    if (contents.bundleCount > 1)
        ShowCounter(*_bundleCounterWinTemplate, place, contents.bundleCount);
    else if (contents.gems > 0)
        ShowCounter(*_gemCounterWinTemplate, place, contents.gems);
    else if (contents.gold > 0)
        ShowCounter(*_goldCounterWinTemplate, place, contents.gold);
    else if (contents.tickets == 1)
        CloneLabel(*_nameLblWinTemplate, place).SetKey("Rewards.ArenaTicket");
    else if (contents.tickets > 1)
        CloneLabel(*_nameLblWinTemplate, place)
            .SetLocalizedText(Localized("campaign.scenario.rewards.ArenaTicketsReward", contents.tickets));
    else
        return false;
    return true;
}

// The branches exclude each other and their order matters. A title is looked for first, whatever
// the type says, and inventory and decks come before the test of the count, so several of them
// never give a plain number.
void RewardsWin::ShowItem(const AcceptRewardResult::ItemType& item, const RewardContainer& container) {
    Vector3 place = container.Transform().Position();
    if (Ptr<TitleData> title = FindTitle(item)) {
        auto window = Clone(*_titleWinTemplate, place).GetComponentInChildren<PlayerTitleWin>(Inactive::Include);
        window->SetData(title);
        window->OverrideDescription(item.description);
    } else if (item.type == "inventory") {
        Ptr<CardBackData> back = GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(item.typeId);
        // A default or unknown card back gets neither a picture nor a label.
        if (back && back->Type != CardBackType::Default)
            ShowCardBack(back, place);
    } else if (item.type == "deck") {
        if (Ptr<DeckInfo> deck = UIDeckUtils::FindDeckInfo(item.typeId))
            AddPopup(ShowList<NewDeckRewardsWin>(*deck));
    } else if (item.count > 1 && item.type != "card") {
        // Cards are kept out of this branch whatever their count, because SetContents lists them
        // itself once there are enough entries.
        ShowCounter(*_bundleCounterWinTemplate, place, item.count);
    } else if (item.type == "campaignact") {
        ShowStory(container.GetBundleKey(), place);
    }
}

// The copy hangs under the holder, where DestroyClonedWindows finds it. The returned reference is
// good only until then.
SceneObject& RewardsWin::Clone(const SceneObject& original, const Vector3& place) {
    SceneObject& clone = *SceneObject::Copy(original, _clonedWinHolder.Get());
    AnimationUtils::PlayStandardInAnimation(clone, {.Delay = 0.5f});
    OnTheTable::AnchorOver(*clone.GetComponent<Rectangle>(), place);
    return clone;
}

void RewardsWin::ShowCounter(const SceneObject& original, const Vector3& place, int32_t count) {
    Clone(original, place).GetComponent<CurrencyCounterWin>()->SetData(count);
}

LocalizeScrivenTelvo& RewardsWin::CloneLabel(const SceneObject& original, const Vector3& place) {
    return *Clone(original, place).GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include);
}

void RewardsWin::ShowCardBack(const Ptr<CardBackData>& back, const Vector3& place) {
    Ref<DeckCard> card = CardFactory::Instance()->CloneDeckCard(_clonedWinHolder.Get());
    card->Transform().SetLocalScale(card->Transform().LocalScale() * 0.75f);
    card->ToggleRootRaycastTarget(false);
    OnTheTable::AnchorOver(card->RectTransform(), place);
    card->ShowRewardCardBack(back);
    // Remembered so that ShowList can hide the card backs while its window is open and bring them
    // back afterwards.
    _cardBackWins.push_back(card);
    CloneLabel(*_cardBackLblWinTemplate, place).SetKey(back->NameTextKey.RawKey);
}

void RewardsWin::ShowStory(const std::string& bundleKey, const Vector3& place) {
    SceneObject& card = Clone(*_storyWinTemplate, place);
    // Relies on the template having its texts in this order: heading, name, act. A puzzle sets
    // only the first two, and its name only if the key contains one of the known words.
    auto texts = card.GetComponentsInChildren<LocalizeScrivenTelvo>(Inactive::Include);
    const CardSetGoods* story = CardSetGoods::FindStory(bundleKey);
    texts[0]->SetKey(story ? "Rewards.Story.Title" : "Rewards.Puzzle.Title");
    card.FindChild("Icon/Frame")->SetActive(story != nullptr);
    if (story) {
        texts[1]->SetKey(Format("story.{0}.name", story->Story.Word));
        texts[2]->SetLocalizedText(Localized("targetedSales.items.single_act", ActOf(bundleKey)));
    } else if (auto puzzle = std::ranges::find_if(
                   NamesOfPuzzles, [&](const auto& row) { return bundleKey.find(row.first) != bundleKey.npos; });
               puzzle != std::end(NamesOfPuzzles)) {
        texts[1]->SetKey(puzzle->second);
    }
    // The sprite can arrive when the label has already been destroyed, so the icon is checked
    // again before it is set.
    auto show = [icon = card.FindChild("Icon")->GetComponent<Image>()](const Asset<Sprite>& sprite) {
        if (icon && sprite)
            icon->SetSprite(sprite);
    };
    UIResourceManager::Instance()->GetRewardIcon(
        story ? story->RewardIcon() : UIResourceManager::RewardDisplayKey_Puzzle, false, show);
}

// --- Popups ---

void RewardsWin::AddPopup(Routine popup) {
    // Queued before the check: a ShowPopups that is already running finds the new entry in its
    // loop, and a second one is never started beside it.
    _popups.push_back(std::move(popup));
    if (!IsPopupWinUp())
        _showingPopups = StartRoutine(ShowPopups());
}

Routine RewardsWin::ShowPopups() {
    _clickAnywhereBtn->Object().SetActive(false);
    HidePreview();
    while (!_popups.empty()) {
        // Taken out of the queue before it is awaited, because other popups may be added while
        // this one is open.
        Routine popup = std::move(_popups.front());
        _popups.pop_front();
        co_await std::move(popup);
    }
    // Reads the current value, so a SetCanAdvance that came during the popups takes effect here.
    _clickAnywhereBtn->Object().SetActive(_canAdvance);
}

// Loads the window named after the class Win and stays until it is closed. The data is taken by
// value because the routine may wait in the queue long after the caller's list has gone.
template <class Win, class Data>
Routine RewardsWin::ShowList(Data data) {
    // In seconds. The player first sees the container open.
    constexpr double LeastWait = 1;
    double start = GameTime::RealSinceStart();
    ShowCardBacks(false);
    auto loaded = WinManager::Instance()->PreloadWin(std::string(Win::StaticClass().Name()));
    co_await loaded;
    // A window that can't be loaded must not leave the card backs hidden or hold up the queue, so
    // the routine restores them and ends.
    if (!loaded.Value())
        co_return ShowCardBacks(true);
    loaded.Value()->SetParent(&Object(), Placement::KeepLocal);
    Ref<Win> window = loaded.Value()->template GetComponent<Win>();
    Answer<> closed;
    // The window may have been used before, and answers from that time must not remain connected.
    window->OnComplete.RemoveAll();
    window->OnComplete.Add(closed);
    window->SetData(data);
    // Only the rest of the time is waited: after 0.3 seconds of loading the delay is 0.7, after
    // 1.4 seconds it is 0.
    window->Show(float(std::max(0.0, LeastWait - (GameTime::RealSinceStart() - start))));
    co_await closed;
    ShowCardBacks(true);
}

void RewardsWin::ShowCollectionRewardsWin(const std::vector<AcceptRewardResult::ItemType>& cardList) {
    AddPopup(ShowList<CollectionRewardsWin>(cardList));
}

void RewardsWin::ShowCardBacks(bool areShown) {
    for (const Ref<DeckCard>& card : _cardBackWins) {
        if (card)
            card->ToggleDisplay(areShown);
    }
}

void RewardsWin::HandleOnCardGroupClick(RewardContainerType containerType, const std::vector<Ref<Card3D>>& cards) {
    // Set for every group of cards, so that UpdateHint offers the reading hint. A window of its
    // own opens only for books with a trait.
    _hasFans = true;
    if (!TraitOfBook(containerType).empty())
        AddPopup(ShowTraitCardsRewardWin(containerType, cards));
}

Routine RewardsWin::ShowTraitCardsRewardWin(RewardContainerType containerType, std::vector<Ref<Card3D>> cards) {
    Answer<> closed;
    // This window is a lasting part of this one and serves again for each book, so the previous
    // answer is disconnected first.
    _traitCardsRewardWin->OnClose.RemoveAll();
    _traitCardsRewardWin->OnClose.Add(closed);
    AnimationUtils::PlayStandardInAnimation(_traitCardsRewardWin->Object());
    _traitCardsRewardWin->SetData(containerType, cards);
    co_await closed;
}

// --- The large card ---

void RewardsWin::HandleOnCardEnter(Card3D& card, int componentCardIndex) {
    // A popup covers the table, and a preview would lie over it.
    if (IsPopupWinUp())
        return;
    ShowPreview(card, componentCardIndex);
    _previewCard->ShowHangers();
}

void RewardsWin::HandleOnCardSelected(Card3D& card, int componentCardIndex) {
    if (!IsPopupWinUp())
        ShowPreview(card, componentCardIndex);
}

void RewardsWin::HandleOnCardInspectRequestChanged(int componentCardIndex, bool wantInspect) {
    // The hangers are attached to the preview card, so one of the enter or select handlers must
    // have shown it before an inspection begins. Ending an inspection has no such condition.
    if (wantInspect && !_previewCard->Object().IsActive())
        return Log::Error(
            "RewardsWin.HandleOnCardInspectRequestChanged() how did we get an inspect request before with inactive "
            "_previewCard, that's the anchor for the hangers to show on?");
    wantInspect ? _previewCard->InspectComponentCard(componentCardIndex, true) : _previewCard->StopInspection();
}

void RewardsWin::ShowPreview(Card3D& card, int componentCardIndex) {
    Ptr<Card> shown = card.ClientCard->BaseCard;
    // The cast turns a negative index into a huge number, so -1 shows the whole card. For a card
    // with two halves, 0 and 1 pick one of them.
    if (auto halves = UIDeckUtils::HalvesOf(*shown); size_t(componentCardIndex) < halves.size())
        shown = halves[componentCardIndex];
    _previewCard->ToggleDisplay(true);
    _previewCard->ToggleInteractability(false);
    DeckCardContextHandler::SetContext(*_previewCard, shown);
    // The preview only serves to be looked at. Without collider and interaction it doesn't take
    // the pointer away from the card on the table.
    _previewCard->SetColliderActive(false);
    _previewCard->SetPackOpenGlowState(true);
    _previewCard->RectTransform().SetAnchoredPosition({});
    OnTheTable::AnchorOver(_previewCard->RectTransform(), card.Transform().Position());
}

void RewardsWin::HidePreview() {
    // Callers needn't know whether a preview is up; without one nothing happens, and the hangers
    // are left alone too.
    if (!_previewCard->Object().IsActiveSelf())
        return;
    _previewCard->SetPackOpenGlowState(false);
    _previewCard->ToggleDisplay(false);
    DeckCard::HideHangers();
}
