#pragma once

#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "services/features/progress/StoryPlace.h"

class StoryMapEventCoin;
class StoryMapWays;

// The map of a chapter on the table, with a coin for each of its events. It only shows: the story state decides.
class StoryMap3dUI : public Component {
    DESCRIBED(StoryMap3dUI, Component)

public:
    Event<> OnMapShowComplete;
    // Raised when the last coin has come in, and not when none had to.
    Event<> OnEventCoinShowComplete;
    Event<const Ptr<ChapterEvent>&, const Ref<Selectable>&> OnEventCoinPressed;
    Event<> OnEventCoinLandOnMap;

    void SetData(const StoryPlace& place);
    void SetMapVisibility(bool isVisible);
    // Brings in those that the player has unlocked and that are not there yet, or hides all.
    void SetEventCoinsVisibility(bool isVisible, bool playAudio = false);
    // For the caller to run: the coins leave, then the map.
    Routine PlayMapFadeOutAnimation();
    void Hide() { Object().SetActive(false); }
    bool IsAnimating() const;
    // For the caller to run.
    Routine WaitForAnimationToComplete() const;

    // --- Between map and dialogue ---

    void StartEventMapToModalAnimation(const ChapterEvent& chapterEvent);
    void StartEventModalToMapAnimation(const ChapterEvent& chapterEvent);
    void StartChapterCoinToModalAnimation(const StoryDialogueModal& dialogue);
    void StartChapterCoinToOffScreenAnimation();
    void UpdateModalCoinHolderTransform(SceneObject& coinHolder);
    // Changes the coin of that event, or for event 0 that of the chapter.
    void UpdateModalCoin(const StoryDialogueData& dialogueData, SceneObject& coinHolder, int32_t chapterEventId);
    void UpdateCoinCompletedUi(const ChapterEvent& chapterEvent, bool isComplete);

    // --- For gamepads; only coins that lie on the map count ---

    const Ref<SceneObject>& GetEventCoinContainerTransform() const { return _eventCoinContainer; }
    Ref<Selectable> GetSelectableEventCoin(int32_t chapterEventId) const;
    Ref<Selectable> GetSouthernMostSelectableEventCoin() const;
    void UpdateCoinNavigation();

private:
    void Created() override;
    void Enabled() override { TryLoadMapImage(); }

    bool HasRecords() const;
    void ListenTo(size_t coinIndex);
    std::vector<Vector2> PositionsOfEvents() const;
    void TryLoadMapImage();
    Routine LoadMapImage();
    Routine FadeInMap();
    void HandleCoinShown(const StoryMapEventCoin& coin);
    void HandleCoinPressed(size_t coinIndex);
    Ref<StoryMapEventCoin> FindEventCoinFromChapterEventId(int32_t chapterEventId) const;
    std::vector<Ref<Selectable>> SelectablesOnMap() const;

    Ref<MeshRenderer> _mapPlane;
    Ref<Animator> _mapAnimator;
    Ref<StoryMapWays> _ways;
    Ref<StoryMapEventCoin> _chapterCoin;
    Ref<SceneObject> _eventCoinContainer;
    // In the order of the chapter's events. Grows by copies of the first, and never shrinks.
    std::vector<Ref<StoryMapEventCoin>> _eventCoins;

    StoryPlace _place;
    // Where the map lies when it is at rest.
    Bounds _mapPlaneBounds;
    Ref<SceneObject> _coinHolder;
    std::string _pendingMapImageName;
    RoutineHandle _mapImageLoad;
    RoutineHandle _fadeIn;
    // On their way in or out.
    int _movingCoins = 0;
};
