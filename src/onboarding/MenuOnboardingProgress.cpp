#include "onboarding/MenuOnboardingProgress.h"

DESCRIBE(MenuOnboardingProgress) {}
