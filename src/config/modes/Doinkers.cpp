#include "config/modes/Doinkers.h"

DESCRIBE(TutorialVisualElementData) {
    FIELD(ElementName);
    FIELD(Mode);
}

DESCRIBE(DoinkerData) {
    FIELD(ResourceId);
    FIELD(ArrowTargetType);
    FIELD(ArrowDirection);
    FIELD(TextBoxStyle);
    FIELD(TextBoxXLocation);
    FIELD(TextBoxYLocation);
    FIELD(HasMobileLocation);
    FIELD(MobileTextBoxXLocation);
    FIELD(MobileTextBoxYLocation);
    FIELD(TextBoxContentsKey);
    FIELD(AudioReference);
    FIELD(ContentPackIndex);
    FIELD(IntValue1);
    FIELD(VisualElementData);
}

DESCRIBE(DoinkerClientEventData) {
    FIELD(EventType);
    FIELD(TurnCount);
    FIELD(DoinkerToShow);
    FIELD(DoinkerToHide);
}

DESCRIBE(ClientRestrictionData) {
    FIELD(EventType);
    FIELD(RequirementType);
    FIELD(TurnCount);
    FIELD(DoinkerToShow);
}
