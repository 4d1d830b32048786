#pragma once

#include <bitset>
#include <set>
#include <string>
#include <vector>

#include "engine/gui/GuiNode.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/TextEditor.h"

// What the player does with the GUI, judged by what was seen last.
class GuiInput {
public:
    static GuiInput& Current();

    // The engine calls it in each frame: keeps what is meant for the GUI from all others.
    void TakeEvents();
    // After a pass: a text field that is gone has no focus.
    void Finish();
    // The mouse (Pointer::Mouse) or a finger points at it.
    bool IsUnder(int finger) const;

    bool WasClicked(const GuiNode& control) const;
    bool IsHovered(const GuiNode& node) const { return node.Id == _hovered; }
    bool IsPressed(const GuiNode& node) const { return IsHeld() && node.Id == _pressed && node.Id == _hovered; }

    // Answers the text after what the player has written, and leaves in the node what is shown.
    std::string Edit(GuiNode& field, std::string text, const TextEditor& rules);
    // None unless the field has focus.
    const TextEditor* EditorOf(const GuiNode& field) const { return field.Id == _focus ? &_editor : nullptr; }

private:
    bool IsHeld() const { return _buttonsHere.any() || !_fingers.empty(); }
    GuiNode* NodeAt(Vector2 screen) const;
    GuiNode* Find(uint64_t id) const;

    bool Takes(const InputEvent& event);
    bool TakesMouse(const InputEvent& event);
    bool TakesTouch(const InputEvent& event);
    bool TakesWheel(Vector2 notches);

    void Press(GuiNode* node, Vector2 screen);
    void Drag(Vector2 screen);
    void Release(const GuiNode* node);

    void Focus(uint64_t field);
    void KeepCaretVisible(const GuiNode& field);

    uint64_t _hovered = 0;
    uint64_t _pressed = 0;
    std::vector<uint64_t> _clicked;
    Vector2 _pressedAt;
    Vector2 _lastDrag;
    int _pressCount = 0;
    double _lastPress = -1;

    // Buttons and fingers that were pressed on the GUI, and buttons that were pressed elsewhere: each press belongs to
    // one side until its release.
    std::bitset<8> _buttonsHere;
    std::bitset<8> _buttonsElsewhere;
    std::set<int> _fingers;
    // All others were told that the mouse has left the window.
    bool _hidesMouse = false;

    uint64_t _focus = 0;
    bool _focusesNext = false;
    TextEditor _editor;
    std::vector<InputEvent> _written;
};
