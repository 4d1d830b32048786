#pragma once

#include <deque>
#include <vector>

#include "engine/SceneObject.h"
#include "services/features/progress/Rewards.h"
#include "store/rewards/RewardCardGrid.h"

class DeckCard;
class LocalizeScrivenTelvo;
class QuorrinWindow;
class RewardContainer;
class TraitCardsRewardWin;
struct CardBackData;

// Lies over the table of rewards, tells what each opened one has brought, and leads on.
class RewardsWin : public Component, public IRewardCardGridEventHandler {
    DESCRIBED(RewardsWin, Component)

public:
    Event<> OnClickAnywhere;
    // For testers.
    Event<> OnCheatAll;

    QuorrinWindow& QuorrinWin() const { return *_quorrinWindow; }
    const Ref<Button>& GetContinueButton() const { return _clickAnywhereBtn; }

    void SetLoadingActive(bool isLoading) { _loadingUi->SetActive(isLoading); }
    // Tells how to open a container while one is closed, and then how to read the cards, if there are any.
    void UpdateHint(bool isAnyClosed);
    // Shows the button that leads on, but not while a popup is up.
    void SetCanAdvance(bool canAdvance);
    void SetContents(const RewardContainer& rewardContainer, const AcceptRewardResult& contents);
    // Hides the hint while another one needs its place.
    void SetHintHidden(bool isHidden);
    bool IsPopupWinUp() const { return _showingPopups.IsRunning(); }
    // The popup for more cards than a fan can show.
    void ShowCollectionRewardsWin(const std::vector<AcceptRewardResult::ItemType>& cardList);
    void DestroyNewDeckRewardsWin();
    void DestroyCollectionRewardsWin();
    // Ends all that belongs to the page: labels, popups and the large card.
    void DestroyClonedWindows();

    void HandleOnCardGroupClick(RewardContainerType containerType, const std::vector<Ref<Card3D>>& cards) override;
    void HandleOnCardEnter(Card3D& card, int componentCardIndex) override;
    void HandleOnCardExit(Card3D&) override { HidePreview(); }
    void HandleOnCardSelected(Card3D& card, int componentCardIndex) override;
    void HandleOnCardInspectRequestChanged(int componentCardIndex, bool wantInspect) override;

private:
    void Created() override;
    void Disabled() override;
    void UpdateCheatButton();

    SceneObject& Clone(const SceneObject& original, const Vector3& place);
    // False when there is no currency and no bundle.
    bool ShowAmount(const AcceptRewardResult& contents, const Vector3& place);
    void ShowCounter(const SceneObject& original, const Vector3& place, int32_t count);
    LocalizeScrivenTelvo& CloneLabel(const SceneObject& original, const Vector3& place);
    void ShowItem(const AcceptRewardResult::ItemType& item, const RewardContainer& container);
    void ShowCardBack(const Ptr<CardBackData>& back, const Vector3& place);
    void ShowStory(const std::string& bundleKey, const Vector3& place);

    // Popups come one after another. Each routine ends when its popup has closed.
    void AddPopup(Routine popup);
    Routine ShowPopups();
    template <class Win, class Data>
    Routine ShowList(Data data);
    // A list of cards has the screen to itself.
    void ShowCardBacks(bool areShown);
    Routine ShowTraitCardsRewardWin(RewardContainerType containerType, std::vector<Ref<Card3D>> cards);

    void ShowPreview(Card3D& card, int componentCardIndex);
    void HidePreview();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<Button> _clickAnywhereBtn;
    Ref<Button> _cheatAllBtn;
    Ref<SceneObject> _loadingUi;
    Ref<SceneObject> _openHint;
    Ref<SceneObject> _gemCounterWinTemplate;
    Ref<SceneObject> _goldCounterWinTemplate;
    Ref<SceneObject> _bundleCounterWinTemplate;
    Ref<SceneObject> _nameLblWinTemplate;
    Ref<SceneObject> _cardBackLblWinTemplate;
    Ref<SceneObject> _titleWinTemplate;
    // The first three texts of this template are heading, name and act.
    Ref<SceneObject> _storyWinTemplate;
    Ref<TraitCardsRewardWin> _traitCardsRewardWin;
    Ref<SceneObject> _clonedWinHolder;
    Ref<DeckCard> _previewCard;

    bool _canAdvance = false;
    bool _hasFans = false;
    std::vector<Ref<DeckCard>> _cardBackWins;
    std::deque<Routine> _popups;
    RoutineHandle _showingPopups;
};
