/*
 * Shows or hides the marker on a button according to the player's quests. Being enabled, getting a
 * new location and the "quests_refreshed" message all lead to UpdateUi, which asks ShouldBeVisible
 * and then fades the marker in or removes it at once. The tooltip uses the same FindQuest, so it
 * names the quest that decided about the marker.
 */
#include "menu/hints/BreadCrumbWidget.h"

#include "base/Lists.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Quests.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipManager.h"

DESCRIBE(BreadCrumbWidget, _visuals, _location);

void BreadCrumbWidget::Created() {
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "quests_refreshed", Bound(this, &BreadCrumbWidget::UpdateUi));
}

void BreadCrumbWidget::SetLocation(BreadCrumbData::Location location) {
    _location = location;
    UpdateUi();
}

void BreadCrumbWidget::UpdateUi() {
    // Nothing is lost by skipping a refresh while disabled, because Enabled calls UpdateUi again.
    if (!IsActiveAndEnabled() || !_visuals)
        return;
    if (ShouldBeVisible())
        PlayShowAnimation();
    else
        AnimationUtils::PlayFadeOutAnimation(*_visuals, {.Immediate = true});
}

void BreadCrumbWidget::PlayShowAnimation() {
    // On phones, the part that makes the button larger for fingers would lie over the marker.
    Object().SetAsLastSibling();
    AnimationUtils::PlayFadeInAnimation(*_visuals);
}

bool BreadCrumbWidget::ShouldBeVisible() {
    auto services = ServicesManager::Instance();
    if (!services || !services->Quests)
        return false;
    // Any group other than "No" sees markers. A call before the services exist returns above and
    // leaves this unset, to be asked later.
    if (!_isAbTestingEnabled)
        _isAbTestingEnabled = services->Analytics->GetABTestingGroup("ShowOnboardingBreadcrumbs") != "No";
    if (!*_isAbTestingEnabled)
        return false;
    Ptr<QuestDescription> quest = FindQuest();
    // At 2 of 3 the marker shows, at 3 of 3 it doesn't. A finished quest hides it even when a
    // later quest of the same list is still open, since FindQuest doesn't look at progress.
    return quest && quest->numAchieved < quest->numRequired;
}

Ptr<QuestDescription> BreadCrumbWidget::FindQuest() const {
    const auto& quests = ServicesManager::Instance()->Quests->QuestDescriptions();
    // The outer loop runs over the location's list, so that its order decides and not the order of
    // the player's quests.
    for (int32_t hash : BreadCrumbData::QuestsOf(_location)) {
        if (Ptr<QuestDescription> quest = Lists::Find(quests, hash, &QuestDescription::typeNameHash))
            return quest;
    }
    return nullptr;
}

void BreadCrumbWidget::OnPointerEnter(PointerEvent&) {
    Ptr<QuestDescription> quest = FindQuest();
    Ptr<Quest> content = quest ? FindById(GameManager::Instance().Config->Quests, quest->typeNameHash) : nullptr;
    if (!content)
        return;
    TooltipShowSettings settings;
    settings.SetLocKeys({content->Ui.TitleText.RawKey, content->Ui.GameText.RawKey});
    settings.anchorRectTransform = &Rectangle::Of(*this);
    settings.anchorEdge = RectangleEdge::Top;
    settings.tooltipEdge = RectangleEdge::Bottom;
    TooltipManager::Instance()->ShowTooltip(settings, &Object());
}

void BreadCrumbWidget::OnPointerExit(PointerEvent&) {
    TooltipManager::Instance()->HideTooltip();
}
