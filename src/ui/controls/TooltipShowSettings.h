#pragma once

#include <string>
#include <vector>

#include "engine/draw/MeshRenderer.h"
#include "engine/ui/Rectangle.h"

// What a tooltip says, where and when.
struct TooltipShowSettings {
    DESCRIBED(TooltipShowSettings)

    // Each key gives a text, in a box of its own.
    std::vector<std::string> locKeys;
    // The width of the boxes; 0 = as wide as their texts.
    float fixedWidth = 0;
    float delaySeconds = 0;
    // What it stands beside: a part of the UI or else a thing of the world.
    Ref<Rectangle> anchorRectTransform;
    Ref<MeshRenderer> anchorMeshRenderer;
    // The sides that meet, and where along them, from 0 to 1.
    RectangleEdge anchorEdge = RectangleEdge::Left;
    RectangleEdge tooltipEdge = RectangleEdge::Left;
    float anchorEdgeOffset = 0;
    float tooltipEdgeOffset = 0;
    // In pixels of the screen.
    float distanceFromAnchor = 0;
    // Texts that need no translation. They count only without keys.
    std::vector<std::string> messages;

    void SetLocKeys(const std::vector<std::string>& keys);
    void SetLocalizedMessages(const std::vector<std::string>& localizedMsgs);
    void ClearLocalizedMessages() { messages.clear(); }
    // Empty when there is none at that place.
    std::string GetLocalizedMessage(int index) const;
    int GetLocalizedMessageCount() const { return static_cast<int>(messages.size()); }
    bool HasText() const { return !locKeys.empty() || !messages.empty(); }
};
