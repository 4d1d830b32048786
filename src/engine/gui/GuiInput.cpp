/*
 * Divides each frame's input events between these controls and everybody else, and keeps clicks,
 * typed keys and scrolled ways until the controls ask for them. TakeEvents looks for targets among
 * the nodes of Shown(); WasClicked, Edit and the ScrolledBy in a list's memory then carry the
 * results to the calls in Gui. Hover, press and focus are held as ids, 0 for none, and looked up
 * again when needed. One editor is shared by all fields and belongs to the one with the focus,
 * which Finish takes away when that field is gone or disabled.
 */
#include "engine/gui/GuiInput.h"

#include <algorithm>
#include <ranges>

#include "base/ClassWide.h"
#include "base/Lists.h"
#include "engine/GameTime.h"
#include "engine/gui/GuiPlane.h"
#include "engine/gui/GuiTree.h"
#include "engine/input/DeviceState.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"

static ClassWide<GuiInput> input;

// A list counts as its own, which lets Drag tell a press on the list itself from one on something
// in it.
static GuiNode* ListAround(GuiNode* node) {
    while (node && node->Kind != GuiKind::Scroll)
        node = node->Parent;
    return node;
}

GuiInput& GuiInput::Current() {
    return *input;
}

// Searches from the end, so of two controls that overlap, the later in Shown() gets the pointer.
GuiNode* GuiInput::NodeAt(Vector2 screen) const {
    return Lists::FindIf(std::views::reverse(GuiTree::Current().Shown()), [&](const GuiNode* node) {
        return node->IsSolid() && node->Visible.Contains(GuiPlane::FromScreen(*node, screen));
    });
}

GuiNode* GuiInput::Find(uint64_t id) const {
    return id == 0 ? nullptr : Lists::Find(GuiTree::Current().Shown(), id, &GuiNode::Id);
}

bool GuiInput::IsUnder(int finger) const {
    if (finger == Pointer::Mouse)
        return NodeAt(Mouse::Position()) != nullptr;
    return std::ranges::any_of(Touches::All(),
                               [&](const Touch& touch) { return touch.Finger == finger && NodeAt(touch.Position); });
}

// --- Events ---

void GuiInput::TakeEvents() {
    _clicked.clear();
    _written.clear();
    auto& events = DeviceState::The->OfFrame;
    // With nothing shown, events must still pass through while a press is held here or the mouse
    // is hidden from the others; else neither would end.
    if (GuiTree::Current().Shown().empty() && _buttonsHere.none() && _fingers.empty() && !_hidesMouse)
        return;
    std::vector<InputEvent> forOthers;
    for (InputEvent& event : events) {
        // Rests on the order of InputKind: whatever comes up to MouseUp counts as the mouse.
        bool isMouse = event.Kind <= InputKind::MouseUp;
        if (!Takes(event)) {
            _hidesMouse &= !isMouse;
            // The first mouse event that is kept here reaches the others as MouseLeft, so that
            // they don't go on believing it over them. Later ones vanish, until one that isn't
            // kept makes the mouse visible again.
            forOthers.push_back(std::move(event));
        } else if (isMouse && !std::exchange(_hidesMouse, true)) {
            forOthers.push_back({.Kind = InputKind::MouseLeft});
        }
    }
    events = std::move(forOthers);
}

bool GuiInput::Takes(const InputEvent& event) {
    switch (event.Kind) {
        case InputKind::MouseMoved:
        case InputKind::MouseDown:
        case InputKind::MouseUp:
            return TakesMouse(event);
        case InputKind::MouseLeft:
            _hovered = 0;
            return false;
        case InputKind::Wheel:
            return TakesWheel(event.Position);
        case InputKind::TouchChanged:
            return TakesTouch(event);
        // Others hear of each release, also of a key that went down before a field got the focus.
        case InputKind::KeyUp:
            return false;
        default:
            if (_focus)
                _written.push_back(event);
            return _focus != 0;
    }
}

bool GuiInput::TakesMouse(const InputEvent& event) {
    GuiNode* node = NodeAt(event.Position);
    auto button = static_cast<size_t>(event.Button);
    // Whoever got the press keeps the mouse until the release: a drag that began on a control
    // stays here beyond its edge, and one that began elsewhere passes over controls without
    // touching them.
    bool isHere = _buttonsHere.any() || (node && _buttonsElsewhere.none());
    _hovered = isHere && node ? node->Id : 0;
    if (event.Kind == InputKind::MouseMoved) {
        Drag(event.Position);
        return isHere;
    }
    if (event.Kind == InputKind::MouseDown) {
        (isHere ? _buttonsHere : _buttonsElsewhere).set(button);
        // A press elsewhere goes on as null, which ends the focus of a field.
        if (event.Button == MouseButton::Left)
            Press(isHere ? node : nullptr, event.Position);
        return isHere;
    }
    bool wasHere = _buttonsHere[button];
    _buttonsHere.reset(button);
    _buttonsElsewhere.reset(button);
    if (wasHere && event.Button == MouseButton::Left)
        Release(event.Phase == TouchPhase::Cancelled ? nullptr : node);
    return wasHere;
}

bool GuiInput::TakesTouch(const InputEvent& event) {
    GuiNode* node = NodeAt(event.Position);
    if (event.Phase == TouchPhase::Began) {
        // Asked before the insertion. Further fingers are held too, but don't start a press of
        // their own.
        bool isFirst = _fingers.empty();
        if (node)
            _fingers.insert(event.Finger);
        if (isFirst)
            Press(node, event.Position);
        _hovered = node ? node->Id : 0;
        return node != nullptr;
    }
    if (!_fingers.contains(event.Finger))
        return false;
    _hovered = node ? node->Id : 0;
    // Must come before the finger is erased, as Drag takes an empty `_fingers` for the mouse.
    Drag(event.Position);
    if (event.Phase == TouchPhase::Ended || event.Phase == TouchPhase::Cancelled) {
        _fingers.erase(event.Finger);
        Release(event.Phase == TouchPhase::Ended ? node : nullptr);
        _hovered = 0;
    }
    return true;
}

bool GuiInput::TakesWheel(Vector2 notches) {
    constexpr float UnitsANotch = 40;
    GuiNode* node = NodeAt(Mouse::Position());
    // A notch of -1 scrolls 40 units down. The wheel is kept from others over any control, even
    // without a list around it.
    if (GuiNode* list = ListAround(node))
        list->Memory->ScrolledBy += Vector2{notches.x, -notches.y} * UnitsANotch;
    return node != nullptr;
}

// --- Presses ---

void GuiInput::Press(GuiNode* node, Vector2 screen) {
    double now = GameTime::RealSinceStart();
    uint64_t before = std::exchange(_pressed, node ? node->Id : 0);
    // Counts on only for the same control within the double-click time; otherwise starts again at
    // 1.
    _pressCount = _pressed == before && now - _lastPress <= Pointer::DoubleClickTime ? _pressCount + 1 : 1;
    _lastPress = now;
    _pressedAt = _lastDrag = screen;
    if (!node || node->Kind != GuiKind::Field || !node->IsEnabled)
        return Focus(0);
    // A field that already has the focus keeps the editor as it is. A new one loads the value that
    // Edit left in its memory.
    if (_focus != node->Id) {
        Focus(node->Id);
        _editor.SetText(node->Memory->Value);
    }
    _editor.Press(node->Memory->Text.PositionAt(GuiPlane::InText(*node, screen)), _pressCount, Keyboard::IsShiftHeld());
}

void GuiInput::Drag(Vector2 screen) {
    // Exchanged before any return, so each way is measured from the previous event.
    Vector2 moved = screen - std::exchange(_lastDrag, screen);
    GuiNode* node = IsHeld() ? Find(_pressed) : nullptr;
    if (!node)
        return;
    if (EditorOf(*node) && _pressCount == 1) {
        _editor.Edited.MoveTo(node->Memory->Text.PositionAt(GuiPlane::InText(*node, screen)), true);
        return;
    }
    GuiNode* list = ListAround(node);
    if (!list)
        return;
    // From pixels upwards to the list's units downwards.
    moved = {moved.x / list->Scale.x, -moved.y / list->Scale.y};
    const GuiMemory& memory = *list->Memory;
    // With content of 600 in a view of 200, 10 units on the scrollbar scroll by 30.
    if (_fingers.empty()) {
        // The mouse moves the scrollbar, so the way is scaled to the whole content.
        if (list == node)
            list->Memory->ScrolledBy +=
                moved.ScaledBy({memory.Content.x / memory.View.x, memory.Content.y / memory.View.y});
    } else if (list == node || (screen - _pressedAt).Length() > Pointer::DragDistance(Pointer::AnyFinger)) {
        // A finger pulls the list itself, and then it no longer presses what is in it.
        _pressed = list->Id;
        // Against the finger's way, so the content follows it. With `_pressed` now the list,
        // Release no longer clicks the control, and further drags skip the test of distance.
        list->Memory->ScrolledBy += -moved;
    }
}

// A click needs press and release on the same control; null, as after a cancelled touch, gives
// none.
void GuiInput::Release(const GuiNode* node) {
    if (node && node->Id == _pressed && node->IsEnabled)
        _clicked.push_back(node->Id);
}

bool GuiInput::WasClicked(const GuiNode& control) const {
    return control.IsEnabled && std::find(_clicked.begin(), _clicked.end(), control.Id) != _clicked.end();
}

// --- Text fields ---

void GuiInput::Focus(uint64_t field) {
    // Changes only who has the focus; the caller has to load the editor's text.
    if (_focus == field)
        return;
    if (_focus)
        InputEvents::EndWriting();
    if (field)
        Selection::Clear();
    _focus = field;
    _editor.WakeCaret();
}

std::string GuiInput::Edit(GuiNode& field, std::string text, const TextEditor& rules) {
    TextEditor& editor = _editor;
    // After Tab, the next enabled field that is asked for takes the focus. Behind the last field
    // the wish stays, and the first one of the next frame gets it.
    bool hasFocus = field.Id == _focus || (_focusesNext && field.IsEnabled);
    field.Memory->Value = text;
    if (!hasFocus) {
        field.Memory->Shift = {};
        // A passing editor with the same rules, needed only for how the text is shown.
        TextEditor resting = rules;
        resting.SetText(text);
        field.Text = resting.Shown();
        return text;
    }
    if (std::exchange(_focusesNext, false)) {
        Focus(field.Id);
        editor.SetText(text);
        editor.Edited.Select(0, editor.Edited.Length());
    }
    editor.CharacterLimit = rules.CharacterLimit;
    editor.IsMultiLine = rules.IsMultiLine;
    editor.IsSecret = rules.IsSecret;
    // The caller's text wins, as when code has emptied the field since.
    if (editor.Text() != text)
        editor.SetText(text);
    // Emptied at once, so a field reached by Tab in this pass doesn't get the same keys again.
    for (const InputEvent& event : std::exchange(_written, {})) {
        if (event.Kind == InputKind::KeyDown && event.Key == Key::Tab) {
            _focusesNext = true;
            continue;
        }
        const auto answer = editor.Take(event, &field.Memory->Text);
        // The next event is answered with this layout, so it must already hold the changed text.
        field.Memory->Text.SetText(editor.Shown());
        if (answer == TextEditor::Answer::Leaves)
            Focus(0);
    }
    field.Text = editor.Shown();
    return field.Memory->Value = editor.Text();
}

void GuiInput::Finish() {
    GuiNode* field = Find(_focus);
    if (!field || !field->IsEnabled)
        return Focus(0);
    KeepCaretVisible(*field);
}

void GuiInput::KeepCaretVisible(const GuiNode& field) {
    TextLayout& text = field.Memory->Text;
    Rect caret = text.CaretAt(_editor.Edited.Caret()), all = text.TextBounds(), view = text.Box();
    constexpr float RoomForCaret = 2;
    // The extra room lets a caret behind the last character be seen as well.
    field.Memory->Shift.x = TextEditor::ShiftToShow(field.Memory->Shift.x, {caret.x, caret.x + RoomForCaret},
                                                    {all.x, all.Max().x + RoomForCaret}, {view.x, view.Max().x});
    Matrix4 plane = GuiPlane::OfText(field);
    // Tells the system where the caret is after all shifting and scaling, anew whenever Finish
    // finds the field in focus.
    Vector2 low(plane.TransformPoint(Vector3(caret.Min()))), high(plane.TransformPoint(Vector3(caret.Max())));
    InputEvents::BeginWriting({low.x, low.y, high.x - low.x, high.y - low.y});
}
