#include "social/friends/FriendsWin.h"

DESCRIBE(FriendsWin) {}
