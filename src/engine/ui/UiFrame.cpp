#include "engine/FrameSystem.h"
#include "engine/gui/GuiInput.h"
#include "engine/input/InputEvents.h"
#include "engine/input/MouseOnColliders.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"

// Each stands on what the one before it found out.
static const FrameSystem handlesInput(FrameStep::Input, [] {
    InputEvents::Take();
    GuiInput::Current().TakeEvents();
    // The screen may have changed, and callbacks of this frame ask for sizes.
    for (Canvas* canvas : Canvas::All())
        canvas->Fit();
    Pointer::SendEvents();
    Selection::SendEvents();
    MouseOnColliders::SendEvents();
});
