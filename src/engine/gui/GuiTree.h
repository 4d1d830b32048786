#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/gui/Gui.h"
#include "engine/gui/GuiNode.h"

// All that components ask for in one pass, and what was seen of the last one.
class GuiTree {
public:
    static GuiTree& Current();

    // What follows is asked for by this component.
    void Begin(int32_t componentId);
    // Arranges everything; from here on it is what is seen.
    void Finish();

    // Into the group that is open. `style` unless the options name another.
    GuiNode& Add(GuiKind kind, std::string_view style, const Gui::Options& options = {});
    GuiNode& AddAt(const Rect& place, GuiKind kind, std::string_view style);
    void Open(GuiNode& group) { _open = &group; }
    void Close();
    GuiNode& CurrentGroup() { return *_open; }
    // The control or group that Gui::LastRectangle tells of; none at first.
    const GuiNode* Last() const { return _last; }

    // In the order in which they are drawn.
    const std::vector<GuiNode*>& Shown() const { return _shown; }

    struct Look {
        Vector2 Scale{1, 1};
        Asset<GuiSkin> Skin;
        bool IsEnabled = true;
        Colour Tint;
    };
    struct Look Look;

private:
    GuiNode& GroupToFill();
    GuiNode& Make(GuiNode* parent, GuiKind kind);

    uint64_t _owner = 0;
    uint64_t _screensOfOwner = 0;
    GuiNode* _open = nullptr;
    const GuiNode* _last = nullptr;
    // The outermost groups, each as large as the screen.
    std::vector<std::unique_ptr<GuiNode>> _screens;
    std::unordered_map<uint64_t, GuiMemory> _memories;

    std::vector<std::unique_ptr<GuiNode>> _shownScreens;
    std::vector<GuiNode*> _shown;
};
