/*
 * Shows the tiles of all modes, or the three practice difficulties, and reports the player's
 * choice through events. The two panels share one window and take turns: ShowPanel hides one,
 * animates the other in and then restores the selection. Choosing a mode doesn't close the page;
 * within this class only Cancel does.
 */
#include "modes/play/PlayWinModeSelect.h"

#include "engine/ui/Button.h"
#include "modes/play/PlayWindows.h"
#include "ui/input/GamepadActionIcon.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(PlayState) {}
DESCRIBE(PlayWinModeSelect, _background, _playModeItems, _difficultyItemNovice, _difficultyItemAdept,
         _difficultyItemExpert, _modeSelectContainer, _difficultySelectContainer, _difficultyBackBtn);

void PlayWinModeSelect::Created() {
    using enum SettingsData::PracticeMode;
    // The mode is copied into the lambda, since the handler runs long after the loop has ended.
    for (const PlayModeItem& item : _playModeItems)
        item.ItemElement->OnPressed.Add(this, [this, mode = item.ModeType] { HandleOnModePressed(mode); });
    for (auto [tile, difficulty] :
         {std::pair(_difficultyItemNovice, Novice), {_difficultyItemAdept, Adept}, {_difficultyItemExpert, Expert}})
        tile->OnPressed.Add(this, [this, difficulty] { OnPracticeDifficultyPressed(difficulty); });
    _background->OnClick.Add(this, &PlayWinModeSelect::Cancel);
    _difficultyBackBtn->OnClick.Add(this, &PlayWinModeSelect::ShowModes);
    GamepadActionIcon::DEBUG_AddAndInitializeComponent(_difficultyBackBtn, GamepadInput::ActionType::Cancel);
}

void PlayWinModeSelect::Show() {
    AnimationUtils::PlayStandardInAnimation(Object());
    ShowModes();
}

void PlayWinModeSelect::ShowPracticeDifficultySelect() {
    AnimationUtils::PlayStandardInAnimation(Object());
    ShowDifficulties();
}

// RestoreSelection looks at which container is active, so the panels have to be switched before it
// is called.
void PlayWinModeSelect::ShowPanel(SceneObject& panel, SceneObject& other) {
    other.SetActive(false);
    AnimationUtils::PlayStandardInAnimation(panel);
    PlayModeItems::UpdateUi(_playModeItems);
    RestoreSelection();
}

void PlayWinModeSelect::RestoreSelection() {
    QuorrinWindow& window = *GetComponent<QuorrinWindow>();
    if (_difficultySelectContainer->IsActiveSelf())
        return window.SetSelectedGameObject(&_difficultyItemAdept->GetSelectable()->Object());
    // Prefers the mode pressed last on this page, then the one that PlayWindows reports as left
    // open. After a return from the difficulties this is Practice, whose press was remembered. A
    // mode without a tile is passed over.
    for (PlayModeType mode : {_lastChosenPlayMode, PlayWindows::LeftOpen()}) {
        if (auto item = std::ranges::find(_playModeItems, mode, &PlayModeItem::ModeType); item != _playModeItems.end())
            return window.SetSelectedGameObject(&item->ItemElement->GetSelectable()->Object());
    }
    window.SelectDefault();
}

void PlayWinModeSelect::HandleOnModePressed(PlayModeType mode) {
    // Stored before the branch, so that Practice is remembered too.
    _lastChosenPlayMode = mode;
    if (mode == PlayModeType::Practice)
        return ShowDifficulties();
    // Practice has no row because it raises its event only once a difficulty is chosen. A mode
    // missing from this table is remembered but raises nothing.
    const std::pair<PlayModeType, const Event<>&> events[] = {{PlayModeType::Story, OnStoryPressed},
                                                              {PlayModeType::Puzzle, OnPuzzlesPressed},
                                                              {PlayModeType::SoloArena, OnSoloArenaPressed},
                                                              {PlayModeType::VersusArena, OnVersusArenaPressed},
                                                              {PlayModeType::Tournament, OnTournamentsPressed},
                                                              {PlayModeType::RankedPlay, OnRankedPlayPressed},
                                                              {PlayModeType::CasualPlay, OnCasualPlayPressed}};
    for (const auto& [of, event] : events) {
        if (of == mode)
            event();
    }
}

// Goes back one level: from the difficulties to the modes, even if the page was opened at the
// difficulties, and from the modes out of the page.
bool PlayWinModeSelect::HandleEscape() {
    _difficultySelectContainer->IsActiveSelf() ? ShowModes() : Cancel();
    return true;
}

void PlayWinModeSelect::Cancel() {
    OnCancel();
    CloseWindow();
}
