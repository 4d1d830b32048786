#pragma once

#include <string>
#include <vector>

#include "engine/SceneObject.h"

// Shows a very long text, such as the terms of use. The text is cut into blocks with a label each, of which only those
// near the visible part are filled.
class LongScroll : public Component {
    DESCRIBED(LongScroll, Component)

public:
    // Ends when the text is there, or when another one has taken its place. One label is made in each frame; until then
    // nothing is seen.
    Routine SetText(std::string longText);

private:
    // A part of the text. Start and end are places from the top (0) to the bottom (1) of the whole.
    struct Block {
        Ref<::Label> Label;
        std::string Text;
        float Start = 0;
        float End = 0;
    };

    void Created() override;
    void Enabled() override { RemoveLabels(); }
    void Disabled() override;
    void RemoveLabels();
    Routine LayOut(std::string longText);
    Routine AddBlock(std::string text);
    Routine ShowVisibleBlocks();
    void MeasureBlocks();

    Ref<ScrollView> _scrollRect;
    Ref<Rectangle> _lblPoolParent;
    Ref<Label> _lblTempate;

    Ref<CanvasGroup> _canvasGroup;
    std::vector<Block> _lblPool;
    std::string _longText;
    RoutineHandle _layingOut;
    RoutineHandle _showing;
};
