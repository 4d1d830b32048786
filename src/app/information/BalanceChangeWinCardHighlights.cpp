/*
 * Switches highlight objects on by area name: Created collects them in an array and hides them,
 * and SetHighlights then finds each by its enum value.
 */
#include "app/information/BalanceChangeWinCardHighlights.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"

DESCRIBE(BalanceChangeWinCardHighlights, Cost, Power, Health, Name, ShortDescription, LongDescription, Wholecard);

void BalanceChangeWinCardHighlights::Created() {
    // The order must follow BalanceChangeHighlightArea, where WHOLECARD is 5 and LONG_DESCRIPTION
    // is 6; it differs from the order of the fields.
    _highlightAreas = {Cost, Power, Health, Name, ShortDescription, Wholecard, LongDescription};
    for (const Ref<SceneObject>& area : _highlightAreas)
        area->SetActive(false);
}

void BalanceChangeWinCardHighlights::SetHighlights(const std::vector<std::string>& highlightAreaNames) {
    const auto& areas = DescribeEnum(BalanceChangeHighlightArea()).Members();
    for (const std::string& name : highlightAreaNames) {
        // Only the enum's names are put in lower case, so the given names must already be:
        // "long_description" finds entry 6, "Cost" finds nothing and is logged.
        auto area = std::ranges::find(areas, name, [](const auto& member) { return Text::ToLower(member.Name); });
        if (area == areas.end())
            Log::Error("Could not find highlight area named " + name);
        else
            _highlightAreas[static_cast<size_t>(area->Value)]->SetActive(true);
    }
}

void BalanceChangeWinCardHighlights::TryToggleActiveDescriptionHighlight(bool useLong) {
    // With neither lit, the description hasn't been marked as changed, and nothing may light up.
    // Otherwise exactly one is lit afterwards.
    if (!LongDescription->IsActiveSelf() && !ShortDescription->IsActiveSelf())
        return;
    LongDescription->SetActive(useLong);
    ShortDescription->SetActive(!useLong);
}
