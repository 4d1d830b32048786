/*
 * Lists the fields of the hanger text and of the mechanic entry.
 */
#include "config/cards/Mechanics.h"

DESCRIBE(LocalizedHangerInformation, DisplayTitle, DisplayText);
DESCRIBE(UIGameMechanicEntry, MechanicType, DisplayHanger, DisplayIcon);
