#include "social/profile/AvatarPickerState.h"

DESCRIBE(AvatarPickerState) {}
