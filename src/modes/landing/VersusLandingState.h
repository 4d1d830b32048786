/*
 * Declares the landing page for casual, ranked and arena play against others.
 */
#pragma once

#include "modes/landing/LandingState.h"
#include "ui/settings/PlayModeType.h"

class VersusLandingWin;

// The ways to play against other players.
class VersusLandingState : public LandingState {
    DESCRIBED(VersusLandingState, LandingState)

public:
    // Shows the warning first, just as a press on the casual tile does.
    void ShowVersusCasualPlayUi() { WarnAndShowPlayWin(PlayModeType::CasualPlay); }

private:
    std::string GetWinName() const override { return "VersusLandingWin"; }
    void HandleOnWindowLoaded(SceneObject& window) override;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;
    void WarnAndShowPlayWin(PlayModeType mode);
    void ShowPlayWin(PlayModeType mode);

    // Stays empty if the loaded window lacks the component.
    Ref<VersusLandingWin> _landingWin;
};
