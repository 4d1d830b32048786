#include "config/cards/Mechanics.h"

DESCRIBE(LocalizedHangerInformation) {
    FIELD(DisplayTitle);
    FIELD(DisplayText);
}

DESCRIBE(UIGameMechanicEntry) {
    FIELD(MechanicType);
    FIELD(DisplayHanger);
    FIELD(DisplayIcon);
}
