#pragma once

#include "menu/navigation/MainMenuNavData.h"
#include "modes/landing/LandingState.h"
#include "services/features/matches/Arena.h"
#include "ui/settings/SettingsData.h"

class SoloLandingWin;

// The ways to play against the computer, as tiles. A press on one leads to its tab, with the other three beside it.
class SoloLandingState : public LandingState {
    DESCRIBED(SoloLandingState, LandingState)

public:
    Routine StartExiting(std::string newState) override;

private:
    using NavId = MainMenuNavData::Id;

    void Created() override;
    std::string GetWinName() const override { return "SoloLandingWin"; }
    void HandleOnWindowLoaded(SceneObject& window) override;
    void HandleOnPlayWinClosed() override;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;
    Routine ShowPuzzlesAnew();

    void HandleOnNavExitMinor(NavId navId);
    void HandleOnNavEnterMinor(NavId navId);
    void ShowTiles();

    void ShowPlayWinDifficultySelect(SettingsData::PracticeMode difficulty);
    void HandleOnLandingWinPuzzles();
    // True when nothing can be opened now: the tiles are shown again.
    bool ReturnUnlessReady(const char* handler);
    void HandleOnStoryPicked(int32_t campaignId);
    void HandleOnPuzzlePicked(int32_t campaignId, int32_t actId);
    Routine PurchaseArena(Arena::ArenaPurchaseCurrencyType currency);

    Ref<SoloLandingWin> _landingWin;
    RoutineHandle _purchase;
};
