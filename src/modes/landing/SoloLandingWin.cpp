/*
 * Shows one of five panels: the tiles, the difficulties, the story picker, the puzzle picker or
 * the arena purchase. Presses inside them are only passed on as events; the owner decides and
 * calls back to switch panels. Each switch goes through `HidePickers`, which also refreshes the
 * tiles, and the choice of panel is kept nowhere but in the active flags of the scene objects,
 * which `OnBack` reads.
 */
#include "modes/landing/SoloLandingWin.h"

#include "modes/arena/windows/ArenaPurchaseWin.h"
#include "story/PuzzlePickerWin.h"
#include "story/StoryPickerWin.h"

using AnimationUtils::PlayStandardInAnimation;
using AnimationUtils::PlayStandardOutAnimation;
using PracticeMode = SettingsData::PracticeMode;

DESCRIBE(SoloLandingWin, _difficultyItemNovice, _difficultyItemAdept, _difficultyItemExpert, _modeSelectContainer,
         _difficultySelectContainer, _storyPickerWin, _puzzlePickerWin, _arenaPurchaseWin, _playModeItems);

void SoloLandingWin::Created() {
    // The mode is copied into the handler, since the loop variable is gone by the time of a press.
    for (const PlayModeItem& item : _playModeItems)
        item.ItemElement->OnPressed.Add(this, [this, mode = item.ModeType] { HandleOnModePressed(mode); });
    PlayModeItems::KeepCancel(_playModeItems);
    for (PracticeMode difficulty : {PracticeMode::Novice, PracticeMode::Adept, PracticeMode::Expert})
        FindTile(difficulty)->OnPressed.Add(this, [this, difficulty] { OnPracticeDifficultySelected(difficulty); });

    // Puzzles have a picker of their own.
    _storyPickerWin->SetDisplayMode(StoryPickerWin::DisplayMode::ShowAllButPuzzles);
    _storyPickerWin->OnStoryPicked.Add(this, [this](int32_t campaign) { OnStoryPicked(campaign); });
    _puzzlePickerWin->OnPuzzlePicked.Add(this,
                                         [this](int32_t campaign, int32_t act) { OnPuzzlePicked(campaign, act); });
    // The story picker may give up again when its notice is confirmed.
    auto leavePicker = [this] {
        // The first time, `OnBack` hides the picker and the event is raised. A second call finds
        // no panel open, gets false and raises nothing.
        if (OnBack())
            OnAnyPickerWinHidden();
    };
    _storyPickerWin->OnExit.Add(this, leavePicker);
    _puzzlePickerWin->OnPuzzleCancel.Add(this, leavePicker);
    _arenaPurchaseWin->OnArenaPurchase.Add(this, [this](auto currency) { OnArenaPurchase(currency); });
    _arenaPurchaseWin->OnEnterArena.Add(this, [this] { OnEnterArena(); });
}

void SoloLandingWin::HandleOnModePressed(PlayModeType mode) {
    // The pairs hold references, so the members themselves are raised and not copies without
    // listeners. A mode that is not in the table raises nothing.
    const std::pair<PlayModeType, const Event<>&> events[] = {{PlayModeType::Story, OnStories},
                                                              {PlayModeType::Puzzle, OnPuzzles},
                                                              {PlayModeType::Practice, OnPractice},
                                                              {PlayModeType::SoloArena, OnSoloArena}};
    for (const auto& [of, event] : events) {
        if (of == mode)
            event();
    }
}

// --- Panels ---

void SoloLandingWin::HidePickers() {
    _storyPickerWin->Object().SetActive(false);
    _puzzlePickerWin->Object().SetActive(false);
    PlayModeItems::UpdateUi(_playModeItems);
}

// Brings the tiles in or sends them out, and closes the other panels either way. With `wantActive`
// false the window itself stays active, so that the panel of a tab can appear in it. The call
// (true, false) puts the tiles there at once, while (false) lets them slide out.
void SoloLandingWin::SetModeSelectActive(bool wantActive, bool wantAnimate) {
    const AnimationUtils::Options pace{.Immediate = !wantAnimate};
    if (wantActive && wantAnimate)
        PlayStandardInAnimation(Object());
    Object().SetActive(true);
    (wantActive ? PlayStandardInAnimation : PlayStandardOutAnimation)(*_modeSelectContainer, pace);
    // An animation out is played only for a panel that is on show.
    if (_difficultySelectContainer->IsActiveSelf())
        PlayStandardOutAnimation(*_difficultySelectContainer, pace);
    _arenaPurchaseWin->Object().SetActive(false);
    HidePickers();
}

// Unlike `ShowOnly`, this lets the tiles animate out while the difficulties come in.
void SoloLandingWin::SetDifficultySelectActive() {
    PlayStandardInAnimation(Object());
    PlayStandardInAnimation(*_difficultySelectContainer);
    if (_modeSelectContainer->IsActiveSelf())
        PlayStandardOutAnimation(*_modeSelectContainer);
    HidePickers();
}

// Switches everything off at once and then animates the one panel in. The panel may itself be
// among those switched off, so its animation has to come last.
void SoloLandingWin::ShowOnly(SceneObject& panel) {
    _modeSelectContainer->SetActive(false);
    _difficultySelectContainer->SetActive(false);
    _arenaPurchaseWin->Object().SetActive(false);
    HidePickers();
    PlayStandardInAnimation(Object());
    PlayStandardInAnimation(panel);
}

void SoloLandingWin::SetStoryPickerActive() {
    ShowOnly(_storyPickerWin->Object());
}

void SoloLandingWin::SetPuzzlePickerActive(const Ptr<IUserCampaignData>& puzzles) {
    ShowOnly(_puzzlePickerWin->Object());
    UpdatePuzzlePicker(puzzles);
}

void SoloLandingWin::SetArenaActive() {
    ShowOnly(_arenaPurchaseWin->Object());
}

// Fills the panel without hiding the others; `SetArenaActive` does the switching where no
// navigation does it.
void SoloLandingWin::UpdateArenaWin() {
    _arenaPurchaseWin->Show(ArenaType::Solo);
}

void SoloLandingWin::UpdatePuzzlePicker(const Ptr<IUserCampaignData>& puzzles) {
    _puzzlePickerWin->Show(puzzles);
}

// The arena purchase does not count as a panel here: with only that open, the answer is false and
// nothing changes.
bool SoloLandingWin::OnBack() {
    if (!_difficultySelectContainer->IsActiveSelf() && !_storyPickerWin->Object().IsActiveSelf() &&
        !_puzzlePickerWin->Object().IsActiveSelf())
        return false;
    SetModeSelectActive(true);
    return true;
}

// --- Pictures ---

Ref<PlayWinModeSelectItem> SoloLandingWin::FindTile(PracticeMode difficulty) const {
    switch (difficulty) {
        case PracticeMode::Novice:
            return _difficultyItemNovice;
        case PracticeMode::Adept:
            return _difficultyItemAdept;
        case PracticeMode::Expert:
            return _difficultyItemExpert;
        // Callers that may pass another difficulty have to expect null, as
        // `GetDifficultyPanelSprite` does.
        default:
            return nullptr;
    }
}

Asset<Sprite> SoloLandingWin::GetDifficultyPanelSprite(PracticeMode difficulty) const {
    Ref<PlayWinModeSelectItem> tile = FindTile(difficulty);
    return tile ? tile->GetBgImageSprite() : nullptr;
}
