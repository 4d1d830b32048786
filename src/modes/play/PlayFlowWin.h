#pragma once

#include "engine/Asset.h"
#include "engine/Event.h"
#include "services/features/progress/CampaignProgress.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/EscapableWindow.h"

class BarBackButton;
class BreadCrumbWidget;
class LocalizeScrivenTelvo;
class PlayWinModeSelectItem;
class RankedPlayWidget;
class SoloLandingWin;
class VersusLandingWin;
struct QuickPlay;

// What the Play button opens: solo, versus, or the same as last time. It starts nothing itself.
class PlayFlowWin : public EscapableWindow {
    DESCRIBED(PlayFlowWin, EscapableWindow)

public:
    Event<> OnClose;
    Event<SettingsData::PracticeMode> OnPracticeDifficultyPressed;
    // The numbers are the ids of the campaign and of its act. The act is 0 for puzzles that the player doesn't own.
    Event<int32_t> OnStoryPressed;
    Event<int32_t, int32_t> OnPuzzlePressed;
    Event<> OnSoloArenaPressed;
    Event<> OnCasualPressed;
    Event<> OnRankedPressed;
    Event<> OnVersusArenaPressed;
    Event<> OnQuickplayPressed;

    void ShowPlayModeSelect();
    void ShowVersusModeSelect();
    void ShowStorySelect();
    void ShowPuzzleSelect(const Ptr<IUserCampaignData>& puzzles);
    void ShowPracticeSelect();
    // Leads from a picker of the solo modes back to their tiles.
    void HandleOnAnySoloPickerWinHidden();

    bool HandleEscape() override;

private:
    void Created() override;
    void ListenToLandings();
    void ShowQuickPlay();
    void ShowQuickPlayPicture(const QuickPlay& last);
    void ShowWithoutPanels();
    void HandleOnBack();
    void HandleOnPuzzles();

    Ref<BarBackButton> _backBtn;
    Ref<Button> _bkdBtn;
    Ref<SceneObject> _modeSelectPanel;
    Ref<PlayWinModeSelectItem> _soloModeItem;
    Ref<PlayWinModeSelectItem> _versusModeItem;
    Ref<PlayWinModeSelectItem> _quickplayItem;
    Ref<LocalizeScrivenTelvo> _quickPlayLbl;
    Ref<LocalizeScrivenTelvo> _quickPlayHelp;
    Ref<SoloLandingWin> _soloLandingWin;
    Ref<VersusLandingWin> _versusLandingWin;
    Ref<RankedPlayWidget> _modeSelectRankedPlayWidget;
    Ref<BreadCrumbWidget> _quickplayBreadCrumbWidget;
    Ref<Image> _quickplayImage;
    Ref<RankedPlayWidget> _quickplayRankedPlayWidget;

    Asset<Sprite> _quickplayDefaultSprite;
    RoutineHandle _pictureLoad;
};
