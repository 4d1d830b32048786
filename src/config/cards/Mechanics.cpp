#include "config/cards/Mechanics.h"

DESCRIBE(LocalizedHangerInformation) {
    FIELDS(DisplayTitle, DisplayText);
}

DESCRIBE(UIGameMechanicEntry) {
    FIELDS(MechanicType, DisplayHanger, DisplayIcon);
}
