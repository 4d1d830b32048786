#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

// Lies over a card and lights up the parts of it that are new.
class BalanceChangeWinCardHighlights : public Component {
    DESCRIBED(BalanceChangeWinCardHighlights, Component)

public:
    NESTED_ENUM(BalanceChangeHighlightArea, int32_t, COST, POWER, HEALTH, NAME, DESCRIPTION, WHOLECARD,
                LONG_DESCRIPTION);

    // As the news of a change name them: "cost", "name", "long_description".
    void SetHighlights(const std::vector<std::string>& highlightAreaNames);
    // The card shows its description in one of two places: the light moves there, if there is one.
    void TryToggleActiveDescriptionHighlight(bool useLong);

private:
    void Created() override;

    Ref<SceneObject> Cost;
    Ref<SceneObject> Power;
    Ref<SceneObject> Health;
    Ref<SceneObject> Name;
    Ref<SceneObject> ShortDescription;
    Ref<SceneObject> LongDescription;
    Ref<SceneObject> Wholecard;

    // The index is a BalanceChangeHighlightArea.
    std::array<Ref<SceneObject>, 7> _highlightAreas;
};
