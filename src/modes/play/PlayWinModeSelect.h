/*
 * Declares a page that turns presses on its tiles into events, one for each kind of play, and
 * leaves the reaction to its listeners. It can open at the modes or directly at the practice
 * difficulties.
 */
#pragma once

#include <vector>

#include "menu/State.h"
#include "modes/landing/PlayWinModeSelectItem.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/EscapableWindow.h"

// All ways to play on one page, for menus without tabs. It starts nothing itself.
class PlayWinModeSelect : public EscapableWindow {
    DESCRIBED(PlayWinModeSelect, EscapableWindow)

public:
    Event<> OnCancel;
    Event<> OnStoryPressed;
    Event<> OnPuzzlesPressed;
    // Carries the difficulty. Pressing Practice itself raises no event and only leads to the
    // second panel.
    Event<SettingsData::PracticeMode> OnPracticeDifficultyPressed;
    Event<> OnSoloArenaPressed;
    Event<> OnVersusArenaPressed;
    Event<> OnTournamentsPressed;
    Event<> OnRankedPlayPressed;
    Event<> OnCasualPlayPressed;

    void Show();
    void ShowPracticeDifficultySelect();
    // Raises no event, so a listener can close the page after a choice without it counting as a
    // cancel.
    void CloseWindow() { AnimationUtils::PlayStandardOutAnimation(Object()); }

    bool HandleEscape() override;

private:
    void Created() override;
    void ShowModes() { ShowPanel(*_modeSelectContainer, *_difficultySelectContainer); }
    void ShowDifficulties() { ShowPanel(*_difficultySelectContainer, *_modeSelectContainer); }
    void ShowPanel(SceneObject& panel, SceneObject& other);
    void RestoreSelection();
    void HandleOnModePressed(PlayModeType mode);
    void Cancel();

    Ref<Button> _background;
    std::vector<PlayModeItem> _playModeItems;
    Ref<PlayWinModeSelectItem> _difficultyItemNovice;
    Ref<PlayWinModeSelectItem> _difficultyItemAdept;
    Ref<PlayWinModeSelectItem> _difficultyItemExpert;
    Ref<SceneObject> _modeSelectContainer;
    Ref<SceneObject> _difficultySelectContainer;
    Ref<Button> _difficultyBackBtn;

    // Kept after closing, so that the next opening can select the same tile again.
    PlayModeType _lastChosenPlayMode = PlayModeType::None;
};

// The state for such a menu. No route of the present one leads there.
class PlayState : public State {
    DESCRIBED(PlayState, State)
};
