#include "config/modes/Doinkers.h"

DESCRIBE(TutorialVisualElementData) {
    FIELDS(ElementName, Mode);
}

DESCRIBE(DoinkerData) {
    FIELDS(ResourceId, ArrowTargetType, ArrowDirection, TextBoxStyle, TextBoxXLocation, TextBoxYLocation,
           HasMobileLocation, MobileTextBoxXLocation, MobileTextBoxYLocation, TextBoxContentsKey, AudioReference,
           ContentPackIndex, IntValue1, VisualElementData);
}

DESCRIBE(DoinkerClientEventData) {
    FIELDS(EventType, TurnCount, DoinkerToShow, DoinkerToHide);
}

DESCRIBE(ClientRestrictionData) {
    FIELDS(EventType, RequirementType, TurnCount, DoinkerToShow);
}
