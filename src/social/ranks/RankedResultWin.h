#pragma once

#include <vector>

#include "social/ranks/RankedConstellation.h"
#include "ui/windows/EscapableWindow.h"

class DeckCard;
class DeckCardSmall;
class LocalizeScrivenTelvo;

// The player's rank as a constellation, and how it has changed since the player last saw it. Closing tells the backend
// that it was seen, and destroys the window.
class RankedResultWin : public EscapableWindow {
    DESCRIBED(RankedResultWin, EscapableWindow)

public:
    // Opened from the profile, the window also tells of the season.
    NESTED_ENUM(DisplayMode, int32_t, END_GAME, PROFILE);

    // Ends when the player has closed the window.
    static Routine ShowAfterMatch(bool isArena);
    void ShowWindow(DisplayMode mode, const RankLadders::Ladder& ladder);
    // True from the moment when the window begins to close.
    bool IsFinished() const { return _isFinished; }

    bool HandleEscape() override;

private:
    enum class SerpentMode { Big, Little, None };

    void Created() override;
    void LateFrame() override;

    void ShowSeason(const SeasonRollOverStruct& season);
    Routine CountDown(SeasonRollOverStruct season);
    void ShowTooltipCard(bool instantHangers);
    void HideTooltipCard();
    Routine PreviewReward();

    Routine AnimateRank();
    Routine LeaveSeenRank();
    void ShowConstellation(int32_t rank);
    void SetSerpentMode(SerpentMode mode, bool isImmediate);
    void Celebrate();
    void Flash(const char* sound);
    void HandleOnCloseBtn();

    // Its animator celebrates a new rank.
    Ref<SceneObject> _page;
    Ref<SceneObject> _profileUi;
    Ref<SceneObject> _endGameUi;
    Ref<Button> continueBtn;
    Ref<Button> closeBtn;
    Ref<LocalizeScrivenTelvo> _constellationLbl;
    Ref<LocalizeScrivenTelvo> _legendRankLbl;
    Ref<Label> _timeRemainingLbl;
    Ref<Label> _questionMarkLbl;
    Ref<Button> _rewardBtn;
    Ref<DeckCardSmall> _rewardCardSmall;
    Ref<DeckCard> _tooltipDeckCard;
    Ref<SceneObject> _flashFx;
    // By rank.
    std::vector<Ref<RankedConstellation>> _rankedConstellations;
    Ref<RankedConstellation> _theSerpent;
    Ref<SceneObject> _starParent;
    RankedConstellation::Stars _starPool;
    Ranks::Tints _pvpColors;
    Ranks::Tints _vsArenaColors;
    // For whoever works on the window: what it shows in place of the player's rating. -1 = the rating's own.
    int32_t _debugRank = -1;
    int32_t _debugRankSeen = -1;
    int32_t _debugRankStars = -1;
    int32_t _debugRankStarsSeen = -1;

    // A copy: each fetch of the profile replaces the original.
    ProfileRating _rating;
    RankLadders::Ladder _ladder = RankLadders::RankedLadder;
    int32_t _pendingCardCount = 0;
    SerpentMode _serpentMode = SerpentMode::None;
    Ref<RankedConstellation> _activeConstellation;
    RoutineHandle _preview;
    bool _isFinished = false;
};
