#pragma once

#include <vector>

#include "modes/landing/PlayWinModeSelectItem.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/CampaignProgress.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/settings/SettingsData.h"

class ArenaPurchaseWin;
class PuzzlePickerWin;
class StoryPickerWin;

// The tiles of the ways to play against the computer, and the panels behind them. Inside the play flow window it is
// driven by calls; alone, the navigation brings its panels.
class SoloLandingWin : public Component {
    DESCRIBED(SoloLandingWin, Component)

public:
    Event<> OnStories;
    Event<> OnPractice;
    Event<> OnPuzzles;
    Event<> OnSoloArena;
    Event<SettingsData::PracticeMode> OnPracticeDifficultySelected;
    // The numbers are the ids of the campaign and of its act.
    Event<int32_t> OnStoryPicked;
    Event<int32_t, int32_t> OnPuzzlePicked;
    Event<Arena::ArenaPurchaseCurrencyType> OnArenaPurchase;
    Event<> OnEnterArena;
    // A picker could not show anything, and the tiles are back.
    Event<> OnAnyPickerWinHidden;

    void SetModeSelectActive(bool wantActive, bool wantAnimate = true);
    void SetDifficultySelectActive();
    void SetStoryPickerActive();
    void SetPuzzlePickerActive(const Ptr<IUserCampaignData>& puzzles);
    void SetArenaActive();
    // These two fill a panel that the navigation brings.
    void UpdateArenaWin();
    void UpdatePuzzlePicker(const Ptr<IUserCampaignData>& puzzles);
    // True when it has led from a panel back to the tiles.
    bool OnBack();
    void Hide() { AnimationUtils::PlayStandardOutAnimation(Object()); }

    // None where there is no such tile.
    Asset<Sprite> GetPlayModePanelSprite(PlayModeType mode) const {
        return PlayModeItems::FindSprite(_playModeItems, mode);
    }
    Asset<Sprite> GetDifficultyPanelSprite(SettingsData::PracticeMode difficulty) const;

private:
    void Created() override;
    void HandleOnModePressed(PlayModeType mode);
    void ShowOnly(SceneObject& panel);
    void HidePickers();
    Ref<PlayWinModeSelectItem> FindTile(SettingsData::PracticeMode difficulty) const;

    Ref<PlayWinModeSelectItem> _difficultyItemNovice;
    Ref<PlayWinModeSelectItem> _difficultyItemAdept;
    Ref<PlayWinModeSelectItem> _difficultyItemExpert;
    Ref<SceneObject> _modeSelectContainer;
    Ref<SceneObject> _difficultySelectContainer;
    Ref<StoryPickerWin> _storyPickerWin;
    Ref<PuzzlePickerWin> _puzzlePickerWin;
    Ref<ArenaPurchaseWin> _arenaPurchaseWin;
    std::vector<PlayModeItem> _playModeItems;
};
