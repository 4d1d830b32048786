/*
 * Brings rewards to the table page by page and shows what the containers held. SetData flattens
 * the rewards into waiting passes, DropPageOfRewards takes as many as belong on one page, and Drop
 * fetches their containers and reveals them one after another. A click plays the opening
 * animation, after which OnRewardOpened is raised; SetContents then attaches a model or a fan of
 * cards and counts the container. When _unopenedOnPage reaches zero, OnPageComplete is raised.
 * Contents load over several frames, so the routines that add controls rebuild the selectable
 * navigation afterwards.
 */
#include "store/rewards/Rewards3d.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "collection/cards/CardFactory.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/motion/Director.h"
#include "engine/motion/Tween.h"
#include "store/OnTheTable.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpenCardButton.h"
#include "store/rewards/RewardCardGrid.h"
#include "store/rewards/RewardContainer.h"
#include "store/rewards/Rewards3dFactory.h"
#include "ui/display/GridLayout3d.h"
#include "ui/windows/PassingNotices.h"

DESCRIBE(Rewards3d, _grid, _oneRow, _twoRows, _guests, _deckBoxCardBurstPlayableDirector, _fanScale, _loneFanPosition,
         _loneFanScale);

static const char* BannerKey(RewardSource source) {
    // The index is a RewardSource.
    constexpr const char* Keys[] = {
        "arena.rewardsbutton.label",     "RewardsStinger.GameRewards", "RewardsStinger.LevelUpRewards",
        "rewards.stinger.episode.title", "RewardsStinger.QuestReward", "adventure.rewards.header",
        "adventure.rewards.header",      "bundle.title.twitch2018",    "rewards.stinger.ranked",
        "reward.banner.refund",          "reward.banner.eventwins",    "reward.banner.eventrank"};
    // A value past the twelve keys falls back to the first one, and so does a negative one, which
    // size_t turns into a huge number.
    return Keys[size_t(source) < std::size(Keys) ? size_t(source) : 0];
}

// A neighbour is entered at the control nearest to this container: the one on the left at its
// last, the one on the right at its first, those above and below at their middle. Everything in
// the grid must carry a RewardContainer, as the component is used without a test.
static Navigation NeighboursOf(const RewardContainer& container, const GridLayout3d& grid) {
    const Transform& place = container.Transform();
    Navigation around;
    if (auto above = grid.GetUpNeighbor(place))
        around.Up = above->GetComponent<RewardContainer>()->GetMiddleSelectable();
    if (auto below = grid.GetDownNeighbor(place))
        around.Down = below->GetComponent<RewardContainer>()->GetMiddleSelectable();
    if (auto left = grid.GetLeftNeighbor(place))
        around.Left = left->GetComponent<RewardContainer>()->GetLastSelectable();
    if (auto right = grid.GetRightNeighbor(place))
        around.Right = right->GetComponent<RewardContainer>()->GetFirstSelectable();
    return around;
}

void Rewards3d::Created() {
    _grid->OnUiUpdated.Add(this, &Rewards3d::UpdateGridItemSelectableNavigation);
}

void Rewards3d::SetData(const std::vector<RewardDescription>& rewardDescriptions) {
    _waiting.clear();
    for (const RewardDescription& reward : rewardDescriptions) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            // Passes without a container are left out here, so they never count towards a page.
            if (pass.rewardContainerType != RewardContainerType::None)
                _waiting.push_back({pass, reward.rewardId, reward.source});
        }
    }
    // Story passes move to the front and the order within both groups is kept: A, S1, B, S2
    // becomes S1, S2, A, B. DropPageOfRewards relies on this, as it looks at the first pass alone.
    std::ranges::stable_partition(_waiting, &Pass::IsStory);
    DropPageOfRewards();
}

void Rewards3d::Clear() {
    // Stopped first, so that a fetch still under way cannot add a container to the list after it
    // has been emptied.
    StopAllRoutines();
    _grid->Clear();
    for (const Ref<RewardContainer>& container : std::exchange(_rewardContainers, {}))
        SceneObject::Destroy(&container->Object());
}

void Rewards3d::DropPageOfRewards() {
    Clear();
    int count = 0;
    // A story pass gets a page to itself, because the loop ends at 1 when the front is one. S1,
    // S2, A, B make the pages S1, then S2, then A with B if the grid has room.
    while (count < std::ssize(_waiting) && !_grid->IsFull(count) && (count == 0 || !_waiting.front().IsStory()))
        count++;
    std::vector<Pass> page(_waiting.begin(), _waiting.begin() + count);
    _waiting.erase(_waiting.begin(), _waiting.begin() + count);
    // Set before Drop starts, since a failed fetch already counts down from it.
    _unopenedOnPage = count;
    _isStoryPage = count > 0 && page.front().IsStory();
    if (count > 0)
        HangSwing(count, _isStoryPage);
    StartRoutine(Drop(std::move(page)));
}

// Hangs up the swing for the page's gifts.
void Rewards3d::HangSwing(int count, bool isStory) {
    const bool isOneRow = count <= 3;
    _guests->SetActive(true);
    _oneRow->SetActive(isOneRow);
    _twoRows->SetActive(!isOneRow);
    // One gift is enlarged by 1.7, two or three by 1.25; story pages and pages with two rows keep
    // the normal size.
    _enlargement = isStory || !isOneRow ? 1 : count == 1 ? 1.7f : 1.25f;
    if (!isStory)
        _grid->SetCenter({0, _grid->GetCenter().y, isOneRow ? -0.8f : 0.19f});
}

Routine Rewards3d::Drop(std::vector<Pass> page) {
    std::vector<RoutineHandle> arrivals;
    // All fetches are started before the first is awaited, so the page takes about as long as its
    // slowest container, not the sum of them all.
    for (const Pass& pass : page)
        arrivals.push_back(StartRoutine(Fetch(pass)));
    for (const RoutineHandle& arrival : arrivals)
        co_await arrival;
    _grid->UpdateUi();
    // Runs over a copy, because the loop is suspended between containers and a change to the
    // member would invalidate its iterators.
    for (Ref<RewardContainer> container : std::vector(_rewardContainers)) {
        // The exchange stores the new source and compares the old one with it, so the banner
        // appears when the source changes. Sources X, X, Y bring two banners, or one if the page
        // before ended with X. Story pages leave _activeSource as it was.
        if (!page.front().IsStory() && std::exchange(_activeSource, container->GetSource()) != container->GetSource()) {
            PassingNotices::Instance()->ShowStinger(BannerKey(_activeSource));
            co_await WaitSeconds(2);
        }
        container->Object().SetActive(true);
        UpdateGridItemSelectableNavigation();
        co_await WaitSeconds(0.6f);
    }
}

Routine Rewards3d::Fetch(Pass pass) {
    Answer<Ref<RewardContainer>> container;
    co_await Rewards3dFactory::GetRewardContainer(pass.Description.rewardContainerType, pass.Description.rarity,
                                                  &Object(), container);
    // A container that could not be fetched can never be clicked, so it counts as opened;
    // otherwise the page would never be complete.
    container.Value() ? Add(*container.Value(), pass) : CountAsOpened();
}

void Rewards3d::Add(RewardContainer& container, const Pass& pass) {
    // Stays inactive until its turn comes in Drop.
    container.Object().SetActive(false);
    container.SetData(pass.Description, pass.RewardId, pass.Source);
    container.RandomizeRotation();
    container.Enlarge(_enlargement);
    container.onClick.Add(this, &Rewards3d::HandleContainerClick);
    container.onOpened.Add(this, [this](RewardContainer& opened) { OnRewardOpened(opened); });
    if (!pass.IsStory())
        _grid->AddObject(container.Object());
    _rewardContainers.push_back(&container);
}

void Rewards3d::CountAsOpened() {
    // A container must be counted once, either by Fetch or by SetContents. With three on the page
    // and one failed fetch, the second call of SetContents brings the number to zero.
    if (--_unopenedOnPage > 0)
        return;
    // Must come before the event: a listener that drops the next page at once makes the guests
    // active again, and hiding them afterwards would undo that.
    _guests->SetActive(false);
    OnPageComplete();
}

void Rewards3d::UpdateUi() {
    _grid->UpdateUi();
}

// --- Opening ---

void Rewards3d::HandleContainerClick(RewardContainer& container) {
    // IsOpened is already true here, so the navigation update below passes over this container
    // when it looks for the first closed one.
    container.PlayOpenAnimation();
    if (container.GetContainerType() == RewardContainerType::Box)
        StartRoutine(PlayDeckBoxCardBurstAnimation(container.Transform().Position()));
    // The sound of the touch comes with the animation, as with all scrolls.
    if (container.GetContainerType() == RewardContainerType::StoryScroll)
        AudioPlaybackManager::PlayFxSfxAudio("Onboarding_Scroll_Explode", 0);
    else
        UpdateGridItemSelectableNavigation();
}

Routine Rewards3d::PlayDeckBoxCardBurstAnimation(Vector3 place) {
    co_await WaitSeconds(0.8f);
    _deckBoxCardBurstPlayableDirector->Transform().SetPosition(place);
    _deckBoxCardBurstPlayableDirector->Play();
    AudioPlaybackManager::PlayFxSfxAudio("Pack_cardsflyaway", 0);
}

void Rewards3d::SetContents(RewardContainer& container, const AcceptRewardResult* result,
                            Ref<IRewardCardGridEventHandler> cardGridEventHandler) {
    if (result) {
        // Resets the rotation and scale of a container that disappears, so it has to run before
        // anything is hung below it.
        container.SetContents(*result);
        auto cards = Rewards3dFactory::CardItemsOf(*result);
        // A model takes precedence over cards. A result with more cards than the limit shows
        // nothing here, but is counted all the same.
        if (std::string path = Rewards3dFactory::GetRewardPrefabPath(*result); !path.empty())
            StartRoutine(ShowModel(&container, path));
        else if (!cards.empty() && cards.size() <= Rewards3dFactory::CardCountToTriggerCollectionUi)
            StartRoutine(ShowCards(&container, cards, cardGridEventHandler));
    }
    // Does not wait for the routines above, so the page can be complete while a model or the cards
    // are still loading.
    CountAsOpened();
}

Routine Rewards3d::ShowModel(Ref<RewardContainer> container, std::string path) {
    Answer<Ref<SceneObject>> model;
    co_await OnTheTable::Load(path, &container->Object(), model,
                              "Could not load prefab with name {0} in RewardsContainer");
    if (!model.Value())
        co_return;
    // Gives the model the same turn as the container it came from.
    model.Value()->Transform().RotateAboutWorldAxis(Vector3::Up, container->GetRandomizedRotation());
    if (auto pack = model.Value()->GetComponent<Pack3D>()) {
        pack->OnPackClick.Add(this, [this] { OnCardPackClicked(); });
        pack->OnPackMouseOver.Add(container.Get(),
                                  [container](Pack3D&, bool isOver) { container->SetFocusVisualsActive(isOver); });
        UpdateGridItemSelectableNavigation();
    }
}

Routine Rewards3d::ShowCards(Ref<RewardContainer> container, std::vector<AcceptRewardResult::ItemType> items,
                             Ref<IRewardCardGridEventHandler> handler) {
    constexpr float LongestWait = 5;
    CardFactory::Instance()->SetEnabled(true);
    co_await WaitUntil([] { return CardFactory::Instance()->IsReady(); });
    // A fan is alone when the page has a single container; it then gets a position and scale of
    // its own.
    const bool isAlone = _rewardContainers.size() == 1;
    Ref<SceneObject> fan = SceneObject::Make("RewardCardGrid", &container->Object());
    if (isAlone)
        fan->Transform().SetLocalPosition(_loneFanPosition);
    std::vector<Ref<Card3D>> cards = Rewards3dFactory::CloneCards(items);
    fan->AddComponent<RewardCardGrid>()->SetData(cards, container->GetContainerType(), handler);

    const Vector3 scale = Vector3::One * (isAlone ? _loneFanScale : _fanScale);
    Tween::Scale(fan->Transform(), scale, {.From = scale * 0.2f, .Seconds = 0.35f, .Curve = Curve::EaseOutBack});
    // The button is added by RewardCardGrid::SetData, so this test may not run before that call.
    auto isReady = [](const Ref<Card3D>& card) { return card->GetComponent<PackOpenCardButton>()->IsReady(); };
    // The end is worked out once, when the wait begins. A card that never gets ready thus delays
    // the navigation by five seconds at most.
    co_await WaitUntil([&, end = GameTime::Now() + LongestWait] {
        return std::ranges::all_of(cards, isReady) || GameTime::Now() >= end;
    });
    UpdateGridItemSelectableNavigation();
}

void Rewards3d::UpdateGridItemSelectableNavigation() {
    Ref<Selectable> firstClosed, middle;
    std::vector<Ref<Selectable>> bottomRow;
    for (const Ref<RewardContainer>& container : _rewardContainers) {
        Navigation around = NeighboursOf(*container, *_grid);
        container->UpdateInternalSelectableNavigation(around);
        if (!firstClosed && !container->IsOpened())
            firstClosed = container->GetMiddleSelectable();
        // Containers with a neighbour below are not in the bottom row.
        if (around.Down)
            continue;
        std::ranges::copy(container->GetAllSelectables(), std::back_inserter(bottomRow));
        // A container with neighbours on both sides is preferred, and one with just a left
        // neighbour serves if none was found before. For A, B, C this picks B, for A, B it picks
        // B, and for a single container it stays empty.
        if (around.Left && (around.Right || !middle))
            middle = container->GetMiddleSelectable();
    }
    // Puts the middle control first and keeps the order of the rest: a, b, c becomes b, a, c.
    // Without a middle nothing moves.
    std::ranges::stable_partition(bottomRow, [&](const Ref<Selectable>& selectable) { return selectable == middle; });
    OnSelectableNavigationUpdated(firstClosed, bottomRow);
}
