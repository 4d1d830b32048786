/*
 * Runs the window where the player picks solo, versus or a repeat of the last mode, and passes the
 * choice on through the window's own events. Three panels share the window: the tiles, the solo
 * landing and the versus landing. Created wires buttons and landings once, and the Show methods
 * then decide which panel is visible. HandleOnBack reads the current place from which landing is
 * active, so no separate state records it. The quick play tile is filled anew whenever the tiles
 * are shown through ShowPlayModeSelect.
 */
#include "modes/play/PlayFlowWin.h"

#include "assets/UIResourceManager.h"
#include "base/Lists.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "menu/BarBackButton.h"
#include "menu/DemoMode.h"
#include "menu/hints/BreadCrumbWidget.h"
#include "modes/events/EventUtils.h"
#include "modes/landing/Puzzles.h"
#include "modes/landing/SoloLandingWin.h"
#include "modes/landing/VersusLandingWin.h"
#include "modes/play/QuickPlay.h"
#include "services/features/progress/CampaignService.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/RankedPlayWidget.h"

using AnimationUtils::PlayStandardInAnimation;
using AnimationUtils::PlayStandardOutAnimation;

// What each mode's own tile says below its name.
using HelpKey = std::pair<PlayModeType, const char*>;
// ShowQuickPlay searches this table by mode. A mode without a row gets the general quick play
// title instead, so a new mode works without an entry here.
static constexpr HelpKey HelpKeys[] = {
    {PlayModeType::Story, "menu.nav.Solo_Story.help"},       {PlayModeType::Puzzle, "menu.nav.Solo_Puzzle.help"},
    {PlayModeType::Practice, "menu.nav.Solo_Practice.help"}, {PlayModeType::SoloArena, "menu.nav.Solo_Arena.help"},
    {PlayModeType::VersusArena, "menu.nav.Vs_Arena.help"},   {PlayModeType::RankedPlay, "menu.nav.Vs_Ranked.help"},
    {PlayModeType::CasualPlay, "menu.nav.Vs_Casual.help"},   {PlayModeType::Event, "menu.nav.Events.help"},
};

DESCRIBE(PlayFlowWin, _backBtn, _bkdBtn, _modeSelectPanel, _soloModeItem, _versusModeItem, _quickplayItem,
         _quickPlayLbl, _quickPlayHelp, _soloLandingWin, _versusLandingWin, _modeSelectRankedPlayWidget,
         _quickplayBreadCrumbWidget, _quickplayImage, _quickplayRankedPlayWidget);

void PlayFlowWin::Created() {
    // Must be read before ShowQuickPlay below, which replaces the sprite. Later it is the picture
    // to fall back on.
    _quickplayDefaultSprite = _quickplayImage->Sprite();
    _backBtn->OnClick.Add(this, &PlayFlowWin::HandleOnBack);
    _bkdBtn->OnClick.Add(this, [this] { OnClose(); });
    _soloModeItem->OnPressed.Add(this, [this] {
        PlayStandardOutAnimation(*_modeSelectPanel);
        _soloLandingWin->SetModeSelectActive(true);
    });
    _versusModeItem->OnPressed.Add(this, [this] {
        PlayStandardOutAnimation(*_modeSelectPanel);
        _versusLandingWin->Show(true);
    });
    _quickplayItem->OnPressed.Add(this, [this] { OnQuickplayPressed(); });
    ListenToLandings();
    // The main menu may open the window without choosing a panel.
    ShowQuickPlay();
}

void PlayFlowWin::ListenToLandings() {
    // The inner handler keeps a reference to the target event, not a copy. That holds because each
    // target is a member of this window, which is also the owner of the subscription.
    auto forward = [this](auto& from, const auto& to) { from.Add(this, [&to](auto... values) { to(values...); }); };
    SoloLandingWin& solo = *_soloLandingWin;
    solo.OnPractice.Add(&solo, &SoloLandingWin::SetDifficultySelectActive);
    solo.OnStories.Add(this, [this] {
        if (!RefusesInDemo())
            _soloLandingWin->SetStoryPickerActive();
    });
    solo.OnPuzzles.Add(this, &PlayFlowWin::HandleOnPuzzles);
    forward(solo.OnPracticeDifficultySelected, OnPracticeDifficultyPressed);
    forward(solo.OnSoloArena, OnSoloArenaPressed);
    forward(solo.OnEnterArena, OnSoloArenaPressed);
    forward(solo.OnStoryPicked, OnStoryPressed);
    forward(solo.OnPuzzlePicked, OnPuzzlePressed);
    forward(_versusLandingWin->OnCasual, OnCasualPressed);
    forward(_versusLandingWin->OnRanked, OnRankedPressed);
    forward(_versusLandingWin->OnVersusArena, OnVersusArenaPressed);
}

// --- Panels ---

void PlayFlowWin::ShowPlayModeSelect() {
    Object().SetActive(true);
    ShowQuickPlay();
    // Only a landing that is active is hidden, so one that is already away is left alone.
    if (_soloLandingWin->Object().IsActiveSelf())
        _soloLandingWin->Hide();
    if (_versusLandingWin->Object().IsActiveSelf())
        _versusLandingWin->Hide();
    PlayStandardInAnimation(*_modeSelectPanel);
}

// Puts all three panels away at once, without the usual animation, so that the caller can bring in
// the single panel it wants. The tiles are not seen on the way.
void PlayFlowWin::ShowWithoutPanels() {
    Object().SetActive(true);
    for (SceneObject* panel : {_modeSelectPanel.Get(), &_soloLandingWin->Object(), &_versusLandingWin->Object()})
        PlayStandardOutAnimation(*panel, {.Immediate = true});
}

void PlayFlowWin::ShowVersusModeSelect() {
    ShowWithoutPanels();
    _versusLandingWin->Show(true);
}

void PlayFlowWin::ShowStorySelect() {
    ShowWithoutPanels();
    _soloLandingWin->SetStoryPickerActive();
}

void PlayFlowWin::ShowPuzzleSelect(const Ptr<IUserCampaignData>& puzzles) {
    ShowWithoutPanels();
    _soloLandingWin->SetPuzzlePickerActive(puzzles);
}

void PlayFlowWin::ShowPracticeSelect() {
    ShowWithoutPanels();
    _soloLandingWin->SetDifficultySelectActive();
}

void PlayFlowWin::HandleOnAnySoloPickerWinHidden() {
    _soloLandingWin->SetModeSelectActive(true);
}

void PlayFlowWin::HandleOnPuzzles() {
    const int32_t id = Puzzles::FindCampaignToOpen("PlayFlowWin");
    // An id of 0 means that there is nothing to open, and the player stays where they are.
    if (id == 0)
        return;
    // With user data the picker opens inside this window. Without it the choice goes straight to
    // the listener, with act 0.
    if (Ptr<IUserCampaignData> puzzles = CampaignService::GetUserCampaignData(id))
        _soloLandingWin->SetPuzzlePickerActive(puzzles);
    else
        OnPuzzlePressed(id, 0);
}

// With no landing active the tiles are showing, so back closes the window. From versus it returns
// to the tiles. From solo the landing is asked first: if its OnBack returns true it has dealt with
// the step itself, and only on false do the tiles return.
void PlayFlowWin::HandleOnBack() {
    const bool isSolo = _soloLandingWin->Object().IsActiveSelf();
    if (!isSolo && !_versusLandingWin->Object().IsActiveSelf())
        OnClose();
    else if (!isSolo || !_soloLandingWin->OnBack())
        ShowPlayModeSelect();
}

bool PlayFlowWin::HandleEscape() {
    HandleOnBack();
    return true;
}

// --- Quick play ---

void PlayFlowWin::ShowQuickPlay() {
    const QuickPlay last = QuickPlay::Find("PlayFlowWin.ShowPlayModeSelect");
    last.ShowCaption(*_quickPlayLbl);
    const auto* help = Lists::Find(HelpKeys, last.Mode, &HelpKey::first);
    _quickPlayHelp->SetKey(help ? help->second : "landing.quickplay.title");
    ShowQuickPlayPicture(last);
    _quickplayBreadCrumbWidget->SetLocation(last.BreadCrumb);
    // The rank is asked for only if the mode has a ladder, and the widget stays hidden if
    // ShowOwnRank returns false.
    _quickplayRankedPlayWidget->Object().SetActive(last.Ladder &&
                                                   _quickplayRankedPlayWidget->ShowOwnRank(*last.Ladder));
    _modeSelectRankedPlayWidget->ShowOwnRank(RankLadders::RankedLadder);
}

void PlayFlowWin::ShowQuickPlayPicture(const QuickPlay& last) {
    // The image is captured by value because the loading routines call this after the method has
    // returned. A missing sprite changes nothing, so the picture already there stays. The ratio is
    // width by height: 400 by 200 gives 2.
    auto show = [image = _quickplayImage](const Asset<Sprite>& sprite) {
        if (!sprite)
            return;
        image->SetSprite(sprite);
        image->GetComponent<AspectFitter>()->SetRatio(sprite->Size().x / sprite->Size().y);
    };
    // Stops an earlier load first, or its late picture could replace the one chosen now. The
    // default then fills the gap until a load ends, and remains if it brings no sprite.
    _pictureLoad.Stop();
    show(_quickplayDefaultSprite);
    // The order of the cases matters: an event ignores PicturePath, while a path wins over the
    // panel pictures of practice and the other modes. If no event is found, the default stays.
    if (last.Mode == PlayModeType::Event) {
        if (Ptr<EventDescriptionStruct> event = EventUtils::FindEvent())
            _pictureLoad = StartRoutine(EventUtils::RequestEventThumbnailImage(event->imageKey, show));
    } else if (!last.PicturePath.empty()) {
        _pictureLoad = StartRoutine(UIResourceManager::RequestImageSprite(last.PicturePath, show));
    } else if (last.Mode == PlayModeType::Practice) {
        show(_soloLandingWin->GetDifficultyPanelSprite(last.Difficulty));
    } else if (last.Mode == PlayModeType::SoloArena) {
        show(_soloLandingWin->GetPlayModePanelSprite(last.Mode));
    } else {
        show(_versusLandingWin->GetPlayModePanelSprite(last.Mode));
    }
}
