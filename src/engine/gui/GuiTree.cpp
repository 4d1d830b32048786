/*
 * Gathers the controls of one pass as trees of nodes, then lays them out and keeps them as what is
 * shown. Begin comes before the controls of each component, and Finish once after all of them.
 * Nodes are made anew in each pass, while their GuiMemory lives on under an id worked out from
 * owner, parents, kind and order.
 */
#include "engine/gui/GuiTree.h"

#include "base/ClassWide.h"
#include "engine/draw/Screen.h"
#include "engine/gui/GuiLayout.h"

namespace {

ClassWide<GuiTree> tree;

uint64_t Mix(uint64_t a, uint64_t b) {
    // A fixed odd number and a shift spread the bits of small numbers.
    a = (a ^ b) * 0x9E3779B97F4A7C15u;
    return a ^ (a >> 32);
}

// A parent comes before its children, so a group is drawn beneath what it holds.
void List(GuiNode& node, std::vector<GuiNode*>& all) {
    all.push_back(&node);
    for (auto& child : node.Children)
        List(*child, all);
}

TextFormat FormatOf(const GuiNode& node) {
    const GuiStyle& style = node.Style;
    return {.Font = style.Font,
            .Size = style.FontSize,
            .IsBold = style.IsBold,
            .Colour = Colour::White,
            .Alignment = style.Alignment,
            .Wraps = node.Wraps,
            .IsPlain = true};
}

}  // namespace

GuiTree& GuiTree::Current() {
    return *tree;
}

// Look starts afresh, so scale, tint and skin set by one component do not reach the next. The
// screens gathered so far stay until Finish.
void GuiTree::Begin(int32_t componentId) {
    _owner = static_cast<uint64_t>(componentId);
    _screensOfOwner = 0;
    _open = nullptr;
    _last = nullptr;
    Look = {};
    Look.Skin = GuiSkin::Default();
}

void GuiTree::Finish() {
    // Cleared first, because these pointers lead to nodes that the next line destroys.
    _shown.clear();
    _shownScreens = std::exchange(_screens, {});
    for (auto& screen : _shownScreens)
        List(*screen, _shown);
    for (GuiNode* node : _shown) {
        node->Memory->Text.SetText(node->Text);
        node->Memory->Text.SetFormat(FormatOf(*node));
    }
    for (auto& screen : _shownScreens)
        GuiLayout::Arrange(*screen);
    // Memory that no node of this pass asked for goes. What the shown nodes point to was marked by
    // Make and stays in place, as an unordered_map does not move its entries.
    std::erase_if(_memories, [](const auto& one) { return !one.second.IsInUse; });
    for (auto& [id, memory] : _memories)
        memory.IsInUse = false;
    _open = nullptr;
    _last = nullptr;
}

GuiNode& GuiTree::Make(GuiNode* parent, GuiKind kind) {
    auto& siblings = parent ? parent->Children : _screens;
    auto& node = *siblings.emplace_back(std::make_unique<GuiNode>());
    node.Kind = kind;
    node.Parent = parent;
    // Counted for each kind apart: the third of its kind gets 2. A sibling of another kind put
    // before it leaves its id alone, but one of the same kind shifts it to another memory.
    uint64_t order = parent ? parent->ChildrenOfKind[static_cast<size_t>(kind)]++ : _screensOfOwner++;
    node.Id = Mix(Mix(parent ? parent->Id : _owner, static_cast<uint64_t>(kind)), order);
    node.Memory = &_memories[node.Id];
    node.Memory->IsInUse = true;
    node.Scale = parent ? parent->Scale : Look.Scale;
    return node;
}

// The open group. What lies outside of all groups gets one that covers the screen, and a new one when the scale
// changes.
GuiNode& GuiTree::GroupToFill() {
    // A nested group is kept whatever the scale; only an outermost one is replaced when the scale
    // differs.
    if (_open && (_open->Parent || _open->Scale == Look.Scale))
        return *_open;
    _open = &Make(nullptr, GuiKind::Area);
    // In units of the GUI: 1920 pixels at a scale of 2 are 960 wide.
    _open->FixedPlace = Rect{0, 0, static_cast<float>(Screen::Width()) / Look.Scale.x,
                             static_cast<float>(Screen::Height()) / Look.Scale.y};
    return *_open;
}

GuiNode& GuiTree::Add(GuiKind kind, std::string_view style, const Gui::Options& options) {
    GuiNode& node = Make(&GroupToFill(), kind);
    node.Style = Look.Skin->Style(options.Style.empty() ? style : options.Style);
    node.Tint = Look.Tint;
    node.IsEnabled = Look.IsEnabled;
    node.FixedSize = {options.Width, options.Height};
    node.MinHeight = options.MinHeight;
    node.ExpandsWidth = options.ExpandsWidth;
    _last = &node;
    return node;
}

GuiNode& GuiTree::AddAt(const Rect& place, GuiKind kind, std::string_view style) {
    GuiNode& node = Add(kind, style);
    node.FixedPlace = place;
    return node;
}

// The closed group becomes the last one. Closing an outermost group leaves none open, so the next
// Add makes a new screen; a further Close does nothing.
void GuiTree::Close() {
    if (!_open)
        return;
    _last = _open;
    _open = _open->Parent;
}
