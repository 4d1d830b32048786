#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Rewards.h"

class GridLayout3d;
class IRewardCardGridEventHandler;
class RewardContainer;

// Drops rewards onto the table, a page at a time: each story scroll alone, then all others in a grid.
class Rewards3d : public Component {
    DESCRIBED(Rewards3d, Component)

public:
    Event<RewardContainer&> OnRewardOpened;
    Event<> OnCardPackClicked;
    // Raised when nothing on the page waits for the player or the backend any more.
    Event<> OnPageComplete;
    // Tells the control of the first closed container, which may be none, and all controls of the bottom row, beginning
    // with the one in its middle.
    Event<const Ref<Selectable>&, const std::vector<Ref<Selectable>>&> OnSelectableNavigationUpdated;

    // Drops the first page.
    void SetData(const std::vector<RewardDescription>& rewardDescriptions);
    void DropPageOfRewards();
    // Counts the container as opened. Without a result it stays empty.
    void SetContents(RewardContainer& container, const AcceptRewardResult* result,
                     Ref<IRewardCardGridEventHandler> cardGridEventHandler);
    void Clear();
    // Lays the page out again.
    void UpdateUi();

    bool IsPageComplete() const { return _unopenedOnPage == 0; }
    bool IsFinished() const { return IsPageComplete() && _waiting.empty(); }
    // Another page follows.
    bool IsFinishedPage() const { return IsPageComplete() && !_waiting.empty(); }
    // The last story scroll is open, or one of several that came without other gifts.
    bool IsStoryOver() const {
        return _isStoryPage && IsPageComplete() &&
               (_waiting.empty() || _waiting.front().IsStory() == _waiting.back().IsStory());
    }

private:
    struct Pass {
        RewardPassDescription Description;
        int64_t RewardId;
        RewardSource Source;

        bool IsStory() const { return Description.rewardContainerType == RewardContainerType::StoryScroll; }
    };

    void Created() override;
    // The page's models load side by side, and take their places in the order in which they arrive.
    Routine Drop(std::vector<Pass> page);
    Routine Fetch(Pass pass);
    void Add(RewardContainer& container, const Pass& pass);
    void CountAsOpened();
    void HandleContainerClick(RewardContainer& container);
    Routine PlayDeckBoxCardBurstAnimation(Vector3 place);
    Routine ShowModel(Ref<RewardContainer> container, std::string path);
    Routine ShowCards(Ref<RewardContainer> container, std::vector<AcceptRewardResult::ItemType> items,
                      Ref<IRewardCardGridEventHandler> handler);
    void UpdateGridItemSelectableNavigation();

    void HangSwing(int count, bool isStory);

    Ref<GridLayout3d> _grid;
    // The swings on which gifts stand.
    Ref<SceneObject> _oneRow;
    Ref<SceneObject> _twoRows;
    // Onlookers, who are hidden when the button that leads on appears in their place.
    Ref<SceneObject> _guests;
    Ref<Director> _deckBoxCardBurstPlayableDirector;
    float _fanScale = 1;
    // The only gift of a page has the whole screen.
    Vector3 _loneFanPosition;
    float _loneFanScale = 1;

    // What later pages will show, in order.
    std::vector<Pass> _waiting;
    bool _isStoryPage = false;
    int _unopenedOnPage = 0;
    // The scale of gifts on a page with room for larger ones.
    float _enlargement = 1;
    std::vector<Ref<RewardContainer>> _rewardContainers;
    // What the last banner announced, also over several visits.
    RewardSource _activeSource = RewardSource::Unknown;
};
