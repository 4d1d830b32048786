#include "ui/settings/FrameRateCounter.h"

#include <cmath>

#include "engine/GameTime.h"
#include "engine/gui/Gui.h"

DESCRIBE(FrameRateCounter) {}

void FrameRateCounter::GuiPass() {
    _frames++;
    double elapsed = GameTime::RealSinceStart() - _countsSince;
    if (elapsed >= 0.5) {
        _framesPerSecond = static_cast<int>(std::lround(_frames / elapsed));
        _countsSince += elapsed;
        _frames = 0;
    }
    Gui::Area area({8, 8, 120, 40});
    Gui::Label(std::to_string(_framesPerSecond) + " fps");
}
