/*
 * Sizes parts of a card's face on phones, either by the zone the card is in or by the general
 * sizers, with SetBoardScaling choosing which of the two is in force.
 */
#include "cards/face/CardElementScale.h"

#include "engine/SceneObject.h"
#include "ui/PlatformUtils.h"
#include "ui/windows/MobileUiSizer.h"

DESCRIBE(CardElementScaleEntry, ForZone, MobileScale);
DESCRIBE(CardElementScale, Entries);
DESCRIBE(CardElementScaleController) {}

void CardElementScale::UpdateValue(const ClientCard& card) {
    // Remembered before the first write, so that a zone without an entry gives the element its
    // former scale back instead of the last zone's.
    if (!_awakeScale)
        _awakeScale = Transform().LocalScale();
    auto entry = std::ranges::find(Entries, card.GameZoneName, &CardElementScaleEntry::ForZone);
    Transform().SetLocalScale(entry == Entries.end() ? *_awakeScale : entry->MobileScale);
}

void CardElementScaleController::SetBoardScaling(bool enabled) {
    if (std::exchange(_scalesByZone, enabled) == enabled)
        return;
    for (const auto& sizer : Object().GetComponentsInChildren<MobileUiSizer>(Inactive::Include)) {
        sizer->SetEnabled(!enabled);
        // Sizers that are turned off go back to their awake scale, or an element on the same
        // object could remember a sizer's result as its own.
        if (enabled)
            sizer->Transform().SetLocalScale(sizer->AwakeScale());
    }
}

void CardElementScaleController::UpdateScales(const Ptr<ClientCard>& card) {
    if (!_scalesByZone || !card || !PlatformUtils::IsMobileLayout())
        return;
    for (const auto& element : Object().GetComponentsInChildren<CardElementScale>(Inactive::Include))
        element->UpdateValue(*card);
}

void CardElementScaleController::SetIgnoreSquareAspectForMobileUiSizer(bool doIgnore) {
    for (const auto& sizer : Object().GetComponentsInChildren<MobileUiSizer>(Inactive::Include)) {
        sizer->IgnoreSquareAspect = doIgnore;
        if (doIgnore)
            sizer->Transform().SetLocalScale(sizer->AwakeScale());
    }
}
