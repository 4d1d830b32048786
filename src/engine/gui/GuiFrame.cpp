/*
 * Finishes the tree before the input, which looks up its focused field there, and at the start
 * registers the tree's painting as overlay.
 */
#include "engine/FrameSystem.h"
#include "engine/draw/Drawing.h"
#include "engine/gui/GuiInput.h"
#include "engine/gui/GuiPainter.h"
#include "engine/gui/GuiTree.h"

static const FrameSystem arrangesGui(FrameStep::GuiPass, [] {
    GuiTree::Current().Finish();
    GuiInput::Current().Finish();
});

static const FrameSystem showsGui(FrameStep::Start, [] {
    Drawing::SetOverlay([](DrawList& list) { PaintGui(GuiTree::Current().Shown(), list); });
});
