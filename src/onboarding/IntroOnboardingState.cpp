/*
 * Describes IntroOnboardingState with an empty body, so without fields.
 */
#include "onboarding/IntroOnboardingState.h"

DESCRIBE(IntroOnboardingState) {}
