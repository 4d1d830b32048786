#include "menu/overlay/CurrencyWidget.h"

#include <cmath>
#include <utility>

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"

DESCRIBE(CurrencyWidget, _gemsContainer, _gemsLbl, _gemsTooltipTrigger, _gemsMaxWarningIcon, _goldContainer, _goldLbl,
         _goldTooltipTrigger, _goldMaxWarningIcon, _ticketsContainer, _ticketsLbl, _counts);

static void Warn(const Ref<SceneObject>& icon, const Ref<TooltipTrigger>& tooltip, bool isNearCap, const char* usualKey,
                 const char* warningKey) {
    if (!icon || !tooltip)
        return;
    icon->SetActive(isNearCap);
    tooltip->SetLocKeys({isNearCap ? warningKey : usualKey});
}

void CurrencyWidget::UpdateUi(int32_t goldAmount, int32_t gemsAmount, int32_t ticketsAmount) {
    const Amounts amounts{goldAmount, gemsAmount, ticketsAmount};
    const auto before = std::exchange(_shown, amounts);
    if (before == amounts)
        return;
    Count(_counts && before && IsActiveAndEnabled() ? *before : amounts, amounts);
    Warn(_gemsMaxWarningIcon, _gemsTooltipTrigger, gemsAmount >= MaxGemWarningAmount_, "deckBuilder.tooltip.soulgems",
         "globalUI.tooltip.soulGems.capWarning");
    Warn(_goldMaxWarningIcon, _goldTooltipTrigger, goldAmount >= MaxGoldWarningAmount_, "globalUI.tooltip.gold",
         "globalUI.tooltip.gold.capWarning");
}

void CurrencyWidget::Count(const Amounts& from, const Amounts& to) {
    constexpr float Seconds = 0.8f;
    const std::array labels{_goldLbl, _gemsLbl, _ticketsLbl};
    const std::array containers{_goldContainer, _gemsContainer, _ticketsContainer};
    auto show = [labels, from, to](float, float part) {
        for (size_t i = 0; i < labels.size(); i++) {
            if (labels[i])
                labels[i]->SetText(std::to_string(from[i] + std::lround(part * static_cast<float>(to[i] - from[i]))));
        }
    };
    _running.Stop();
    if (from == to)
        return show(1, 1);
    _running = StartRoutine(AnimationUtils::TweenValue(0, 1, Seconds, {.easeInOut = true}, show));
    for (size_t i = 0; i < containers.size(); i++) {
        if (containers[i] && to[i] > from[i])
            Tween::Scale(containers[i]->Transform(), Vector3::One,
                         {.From = Vector3::One * 1.25f, .Seconds = Seconds, .Curve = Curve::EaseIn});
    }
}

void CurrencyWidget::ShowOwnAmounts() {
    auto services = ServicesManager::Instance();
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
