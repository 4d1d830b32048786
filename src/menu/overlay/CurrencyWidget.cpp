/*
 * Writes the three amounts into their labels and marks gold and gems that come near their cap.
 * ShowOwnAmounts takes the numbers from the profile and passes them to UpdateUi, which compares
 * them with those shown last and stops when nothing has changed.
 */
#include "menu/overlay/CurrencyWidget.h"

#include <utility>

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/controls/TooltipTrigger.h"

DESCRIBE(CurrencyWidget, _gemsContainer, _gemsLbl, _gemsTooltipTrigger, _gemsMaxWarningIcon, _goldContainer, _goldLbl,
         _goldTooltipTrigger, _goldMaxWarningIcon, _ticketsContainer, _ticketsLbl);

static void Warn(const Ref<SceneObject>& icon, const Ref<TooltipTrigger>& tooltip, bool isNearCap, const char* usualKey,
                 const char* warningKey) {
    // Icon and tooltip go together: if one is left out, the other is not touched.
    if (!icon || !tooltip)
        return;
    icon->SetActive(isNearCap);
    tooltip->SetLocKeys({isNearCap ? warningKey : usualKey});
}

void CurrencyWidget::UpdateUi(int32_t goldAmount, int32_t gemsAmount, int32_t ticketsAmount) {
    const Amounts amounts{goldAmount, gemsAmount, ticketsAmount};
    // Stores the new amounts and compares the old ones in one step. Nothing is stored at first, so
    // even 0, 0, 0 is drawn once.
    if (std::exchange(_shown, amounts) == amounts)
        return;
    // The order has to be that of `amounts`: gold, gems, tickets.
    const std::array labels{_goldLbl, _gemsLbl, _ticketsLbl};
    for (size_t i = 0; i < labels.size(); i++) {
        if (labels[i])
            labels[i]->SetText(std::to_string(amounts[i]));
    }
    // The limit itself already warns: 95000 does, 94999 does not.
    Warn(_gemsMaxWarningIcon, _gemsTooltipTrigger, gemsAmount >= MaxGemWarningAmount_, "deckBuilder.tooltip.soulgems",
         "globalUI.tooltip.soulGems.capWarning");
    Warn(_goldMaxWarningIcon, _goldTooltipTrigger, goldAmount >= MaxGoldWarningAmount_, "globalUI.tooltip.gold",
         "globalUI.tooltip.gold.capWarning");
}

void CurrencyWidget::ShowOwnAmounts() {
    auto services = ServicesManager::Instance();
    // Nothing is tried again later, so the caller has to ask once more when the profile is ready.
    if (!services || !services->Profile || !services->Profile->IsReady())
        return;
    const ProfileStruct& profile = services->Profile->ProfileDescription();
    UpdateUi(profile.gold, profile.gems, profile.tickets);
}

void CurrencyWidget::SetVisibility(bool isVisible) {
    for (const Ref<SceneObject>& container : {_gemsContainer, _goldContainer, _ticketsContainer}) {
        if (container)
            container->SetActive(isVisible);
    }
}
