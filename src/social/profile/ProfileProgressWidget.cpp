#include "social/profile/ProfileProgressWidget.h"

DESCRIBE(ProfileProgressWidget) {}
