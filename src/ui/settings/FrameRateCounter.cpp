/*
 * Counts its passes over stretches of at least half a second and draws the average as a label.
 */
#include "ui/settings/FrameRateCounter.h"

#include <cmath>

#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "engine/gui/Gui.h"
#include "services/core/ServicesManager.h"

DESCRIBE(FrameRateCounter) {}

void FrameRateCounter::GuiPass() {
    if (*IsHidden || !ServicesManager::AllowTP())
        return;
    _frames++;
    double elapsed = GameTime::RealSinceStart() - _countsSince;
    if (elapsed >= 0.5) {
        // For example, 31 passes in 0.5 seconds give 62.
        _framesPerSecond = static_cast<int>(std::lround(_frames / elapsed));
        // Moves the start to the moment just measured, so no time falls between two stretches.
        _countsSince += elapsed;
        _frames = 0;
    }
    Gui::Area area({8, static_cast<float>(Screen::Height()) - 28, 120, 28});
    Gui::Label(std::to_string(_framesPerSecond) + " fps");
}
