/*
 * Keeps keys and ready texts apart: setting one kind clears the other, so neither setter leaves
 * both filled.
 */
#include "ui/controls/TooltipShowSettings.h"

DESCRIBE(TooltipShowSettings, locKeys, fixedWidth, delaySeconds, anchorRectTransform, anchorMeshRenderer, anchorEdge,
         tooltipEdge, anchorEdgeOffset, tooltipEdgeOffset, distanceFromAnchor, messages);

void TooltipShowSettings::SetLocKeys(const std::vector<std::string>& keys) {
    messages.clear();
    locKeys = keys;
}

void TooltipShowSettings::SetLocalizedMessages(const std::vector<std::string>& localizedMsgs) {
    locKeys.clear();
    messages = localizedMsgs;
}

// With two messages, index 1 gives the second, while -1 and 2 give an empty string.
std::string TooltipShowSettings::GetLocalizedMessage(int index) const {
    return index >= 0 && index < GetLocalizedMessageCount() ? messages[static_cast<size_t>(index)] : "";
}
