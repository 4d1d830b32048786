/*
 * Reads the nodes that the current GuiTree shows, as texts or as a place on the screen.
 */
#include "tests/support/engine/TestGui.h"

#include <gtest/gtest.h>

#include "engine/gui/GuiPlane.h"
#include "engine/gui/GuiTree.h"

std::vector<std::string> TestGui::Texts() {
    std::vector<std::string> texts;
    for (const GuiNode* node : GuiTree::Current().Shown()) {
        if (node->Kind == GuiKind::Button)
            texts.push_back(node->IsEnabled ? "[" + node->Text + "]" : "(" + node->Text + ")");
        else if (!node->Text.empty())
            texts.push_back(node->Text);
    }
    return texts;
}

// Compares with the bare text, without the brackets that Texts adds. If no node has it, the test
// fails but runs on.
Vector2 TestGui::PlaceOf(std::string_view text) {
    for (const GuiNode* node : GuiTree::Current().Shown()) {
        if (node->Text == text)
            return GuiPlane::ToScreen(*node, node->Place).Centre();
    }
    ADD_FAILURE() << "The GUI shows no " << text;
    return {};
}
