/*
 * Lists the fields of a computer player's assumed identity.
 */
#include "config/match/AiOpponent.h"

DESCRIBE(AiOpponent, ResourceId, DisplayNameKey, TitleRef, Image, ContentPackIndex);
