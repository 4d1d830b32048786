#include "social/profile/PlayerProfileState.h"

DESCRIBE(PlayerProfileState) {}
