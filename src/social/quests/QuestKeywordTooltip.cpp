#include "social/quests/QuestKeywordTooltip.h"

#include "config/GameManager.h"
#include "engine/ui/Rectangle.h"
#include "social/quests/QuestEntry.h"
#include "ui/controls/TooltipManager.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(QuestKeywordTooltip, _keywords);

void QuestKeywordTooltip::OnPointerEnter(PointerEvent&) {
    Ptr<Quest> quest = FindById(GameManager::Instance().Config->Quests, GetComponent<QuestEntry>()->TypeNameHash());
    auto keyword = quest ? _keywords.find(quest->ResourceId.UniqueName) : _keywords.end();
    if (keyword == _keywords.end())
        return;
    TooltipShowSettings settings;
    settings.SetLocalizedMessages({"<b>" + Localized(LocalizationKeys::GetMechanicTitle(keyword->second)) + "</b>\n" +
                                   Localized(LocalizationKeys::GetMechanicText(keyword->second))});
    settings.delaySeconds = 0.75f;
    // The explanation lies below the whole list, so that it covers no quest. It is as wide as the directions there,
    // which grow with the board.
    const SceneObject& list = *Object().Parent();
    settings.fixedWidth = 1030 * list.Parent()->Transform().LocalScale().x;
    settings.anchorRectTransform = &Rectangle::Of(list.Transform());
    settings.anchorEdge = RectangleEdge::Bottom;
    settings.tooltipEdge = RectangleEdge::Top;
    settings.anchorEdgeOffset = settings.tooltipEdgeOffset = 0.5f;
    settings.distanceFromAnchor = 6;
    TooltipManager::Instance()->ShowTooltip(settings, &Object());
}

void QuestKeywordTooltip::OnPointerExit(PointerEvent&) {
    // A finger is gone before anybody can read: its next press hides the explanation.
    if (!SettingsManager::Instance()->UseTouchInput())
        TooltipManager::Instance()->HideTooltip();
}
