/*
 * Turns each call into a node of the current GuiTree and answers it from what GuiInput has
 * gathered. Groups open their node when constructed, and the destructor closes whichever was
 * opened last, so they must end in the reverse order of their making, as scoped variables do.
 * Values stay with the caller: a control is given the present one and returns the new one, to be
 * handed in again next frame.
 */
#include "engine/gui/Gui.h"

#include <algorithm>

#include "engine/gui/GuiInput.h"
#include "engine/gui/GuiTree.h"

static GuiTree& Tree() {
    return GuiTree::Current();
}

// The click is looked up by the node's Id, so the text may change from frame to frame without
// losing it.
static bool Press(GuiNode& control, std::string_view text) {
    control.Text = text;
    return GuiInput::Current().WasClicked(control);
}

// The node comes first, because Edit tells by its Id whether it has the focus, and keeps the value
// in its memory.
static std::string Write(std::string_view text, std::string_view style, const Gui::Options& options,
                         const TextEditor& rules) {
    GuiNode& field = Tree().Add(GuiKind::Field, style, options);
    field.Wraps = rules.IsMultiLine;
    return GuiInput::Current().Edit(field, std::string(text), rules);
}

// --- State ---

void Gui::SetScale(Vector2 scale) {
    // GuiInput divides ways on the screen by a node's scale, so neither axis may be 0 or less.
    Tree().Look.Scale = {std::max(scale.x, 1e-3f), std::max(scale.y, 1e-3f)};
}
void Gui::SetSkin(Asset<GuiSkin> skin) {
    Tree().Look.Skin = skin ? std::move(skin) : GuiSkin::Default();
}
void Gui::SetEnabled(bool enabled) {
    Tree().Look.IsEnabled = enabled;
}
Colour Gui::BackgroundTint() {
    return Tree().Look.Tint;
}
void Gui::SetBackgroundTint(const Colour& tint) {
    Tree().Look.Tint = tint;
}

// --- Arrangement ---

Gui::Group::~Group() {
    Tree().Close();
}

Gui::Area::Area(const Rect& place, std::string_view style) {
    Tree().Open(Tree().AddAt(place, GuiKind::Area, style));
}

Gui::Row::Row(const Options& options) {
    Tree().Open(Tree().Add(GuiKind::Row, {}, options));
}

Gui::Column::Column(const Options& options) {
    Tree().Open(Tree().Add(GuiKind::Column, {}, options));
}

Gui::Scroll::Scroll(Vector2& offset, const Options& options) {
    GuiNode& list = Tree().Add(GuiKind::Scroll, "scroll", options);
    GuiMemory& seen = *list.Memory;
    // Wheel and drags add up here until the list is asked for again; taking the sum out makes each
    // count once.
    offset += std::exchange(seen.ScrolledBy, {});
    // What was never seen has no limits yet.
    if (seen.View.y > 0) {
        // Content 500 high in a view of 200 scrolls 300 at most, so 340 becomes 300. Content
        // smaller than the view gives a negative number, which must become 0, since std::clamp
        // needs its limits in order.
        Vector2 most = seen.Content - seen.View;
        offset = {std::clamp(offset.x, 0.f, std::max(0.f, most.x)), std::clamp(offset.y, 0.f, std::max(0.f, most.y))};
    }
    list.Offset = offset;
    Tree().Open(list);
}

void Gui::Space(float length) {
    Tree().Add(GuiKind::Space, {}).Length = length;
}
void Gui::FlexibleSpace() {
    Tree().Add(GuiKind::FlexibleSpace, {});
}

Rect Gui::LastRectangle() {
    return Tree().Last() ? Tree().Last()->Memory->Place : Rect();
}

// --- Controls ---

void Gui::Label(std::string_view text, const Options& options) {
    Tree().Add(GuiKind::Label, "label", options).Text = text;
}
void Gui::Label(const Asset<Texture>& picture, const Options& options) {
    Tree().Add(GuiKind::Label, "label", options).Picture = picture;
}
void Gui::Box(std::string_view text, const Options& options) {
    Tree().Add(GuiKind::Label, "box", options).Text = text;
}
void Gui::Box(const Rect& place, std::string_view text, std::string_view style) {
    Tree().AddAt(place, GuiKind::Label, style.empty() ? "box" : style).Text = text;
}

bool Gui::Button(std::string_view text, const Options& options) {
    return Press(Tree().Add(GuiKind::Button, "button", options), text);
}
bool Gui::Button(const Rect& place, std::string_view text, std::string_view style) {
    return Press(Tree().AddAt(place, GuiKind::Button, style.empty() ? "button" : style), text);
}

bool Gui::Toggle(bool isOn, std::string_view text, const Options& options) {
    GuiNode& toggle = Tree().Add(GuiKind::Toggle, "toggle", options);
    // A click turns the value over, no click leaves it. The node gets the new value, not the one
    // handed in.
    return toggle.IsOn = isOn != Press(toggle, text);
}

std::string Gui::TextField(std::string_view text, const Options& options, int mostCharacters) {
    TextEditor rules;
    rules.CharacterLimit = mostCharacters;
    return Write(text, "textField", options, rules);
}
std::string Gui::SecretField(std::string_view text, const Options& options) {
    TextEditor rules;
    rules.IsSecret = true;
    return Write(text, "textField", options, rules);
}
std::string Gui::TextArea(std::string_view text, const Options& options) {
    TextEditor rules;
    rules.IsMultiLine = true;
    return Write(text, "textArea", options, rules);
}

// Five texts in three columns make a row of three, then one of two with an empty label. Without a
// click, `selected` comes back as it was, even when it is no place in the list.
int Gui::SelectionGrid(int selected, const std::vector<std::string>& texts, int columns, const Options& options) {
    columns = std::max(columns, 1);
    const int count = static_cast<int>(texts.size());
    int chosen = selected;
    // The style belongs to the cells, the sizes to the column around them.
    Options cells{.Style = options.Style.empty() ? "button" : options.Style}, outside = options;
    outside.Style = {};
    Column grid(outside);
    for (int first = 0; first < count; first += columns) {
        Row row;
        Tree().CurrentGroup().IsEven = true;
        for (int i = first; i < first + columns; i++) {
            if (i >= count) {
                // Keeps the last cells as wide as all others.
                Label("");
                continue;
            }
            GuiNode& cell = Tree().Add(GuiKind::Button, {}, cells);
            // Marks the old choice; a new one is marked once the caller hands it in.
            cell.IsOn = i == selected;
            if (Press(cell, texts[static_cast<size_t>(i)]))
                chosen = i;
        }
    }
    return chosen;
}
