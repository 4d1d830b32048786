/*
 * Names the fields of the tutorial structs for `DESCRIBE`: the hint itself, the menu elements it
 * switches, the events that show or hide it, and the input restrictions.
 */
#include "config/modes/Doinkers.h"

DESCRIBE(TutorialVisualElementData, ElementName, Mode);
DESCRIBE(DoinkerData, ResourceId, ArrowTargetType, ArrowDirection, TextBoxStyle, TextBoxXLocation, TextBoxYLocation,
         HasMobileLocation, MobileTextBoxXLocation, MobileTextBoxYLocation, TextBoxContentsKey, AudioReference,
         ContentPackIndex, IntValue1, VisualElementData);
DESCRIBE(DoinkerClientEventData, EventType, TurnCount, DoinkerToShow, DoinkerToHide);
DESCRIBE(ClientRestrictionData, EventType, RequirementType, TurnCount, DoinkerToShow);
