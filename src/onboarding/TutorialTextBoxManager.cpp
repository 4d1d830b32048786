/*
 * Describes the component to the engine without listing any fields.
 */
#include "onboarding/TutorialTextBoxManager.h"

DESCRIBE(TutorialTextBoxManager) {}
