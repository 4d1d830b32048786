#pragma once

#include <array>
#include <optional>

#include "engine/Component.h"

class TooltipTrigger;

// Gold, gems and tickets, with a warning where the player can soon hold no more. Every part may be left out.
class CurrencyWidget : public Component {
    DESCRIBED(CurrencyWidget, Component)

public:
    static constexpr int32_t MaxGoldWarningAmount_ = 95000;
    static constexpr int32_t MaxGemWarningAmount_ = 95000;

    // Cheap enough for every frame.
    void UpdateUi(int32_t goldAmount, int32_t gemsAmount, int32_t ticketsAmount);
    // What the player owns, once the profile is there.
    void ShowOwnAmounts();
    void SetVisibility(bool isVisible);

private:
    using Amounts = std::array<int32_t, 3>;

    Ref<SceneObject> _gemsContainer;
    Ref<Label> _gemsLbl;
    Ref<TooltipTrigger> _gemsTooltipTrigger;
    Ref<SceneObject> _gemsMaxWarningIcon;
    Ref<SceneObject> _goldContainer;
    Ref<Label> _goldLbl;
    Ref<TooltipTrigger> _goldTooltipTrigger;
    Ref<SceneObject> _goldMaxWarningIcon;
    Ref<SceneObject> _ticketsContainer;
    Ref<Label> _ticketsLbl;

    std::optional<Amounts> _shown;
};
