#include "menu/overlay/CurrencyWidget.h"

#include <cmath>
#include <utility>

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"

DESCRIBE(CurrencyWidget, _gemsContainer, _gemsLbl, _gemsTooltipTrigger, _gemsMaxWarningIcon, _goldContainer, _goldLbl,
         _goldTooltipTrigger, _goldMaxWarningIcon, _ticketsContainer, _ticketsLbl, _runsDown);

static void Warn(const Ref<SceneObject>& icon, const Ref<TooltipTrigger>& tooltip, bool isNearCap, const char* usualKey,
                 const char* warningKey) {
    if (!icon || !tooltip)
        return;
    icon->SetActive(isNearCap);
    tooltip->SetLocKeys({isNearCap ? warningKey : usualKey});
}

void CurrencyWidget::UpdateUi(int32_t goldAmount, int32_t gemsAmount, int32_t ticketsAmount) {
    const std::array amounts{goldAmount, gemsAmount, ticketsAmount};
    const auto before = std::exchange(_shown, amounts);
    if (before == amounts)
        return;
    if (_goldLbl)
        ShowGold(before ? before->front() : goldAmount, goldAmount);
    for (const auto& [label, amount] : {std::pair(_gemsLbl, gemsAmount), {_ticketsLbl, ticketsAmount}}) {
        if (label)
            label->SetText(std::to_string(amount));
    }
    Warn(_gemsMaxWarningIcon, _gemsTooltipTrigger, gemsAmount >= MaxGemWarningAmount_, "deckBuilder.tooltip.soulgems",
         "globalUI.tooltip.soulGems.capWarning");
    Warn(_goldMaxWarningIcon, _goldTooltipTrigger, goldAmount >= MaxGoldWarningAmount_, "globalUI.tooltip.gold",
         "globalUI.tooltip.gold.capWarning");
}

void CurrencyWidget::ShowGold(int32_t before, int32_t amount) {
    constexpr float Seconds = 0.8f;
    _running.Stop();
    if (!_runsDown || amount >= before || !IsActiveAndEnabled())
        return _goldLbl->SetText(std::to_string(amount));
    auto show = [this](float gold, float) { _goldLbl->SetText(std::to_string(std::lround(gold))); };
    _running = StartRoutine(
        AnimationUtils::TweenValue(static_cast<float>(before), static_cast<float>(amount), Seconds, true, show));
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

DESCRIBE(CurrencyCounterWin, _countLabel);

void CurrencyCounterWin::SetData(int32_t count) {
    _count = count;
    StopAllRoutines();
    StartRoutine(CountUp());
}

void CurrencyCounterWin::Enabled() {
    if (_count != 0)
        _countLabel->SetText(std::to_string(_count));
}

Routine CurrencyCounterWin::CountUp() {
    constexpr int32_t MostSteps = 30;
    _countLabel->SetText("0");
    co_await WaitSeconds(0.7f);
    for (int32_t shown = std::max(_count - MostSteps, 0); shown < _count;) {
        co_await WaitSeconds(0.02f);
        _countLabel->SetText(std::to_string(++shown));
    }
}
