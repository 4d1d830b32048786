/*
 * Describes the component with no fields listed; its events are in the header.
 */
#include "match/session/MatchNetworkClient.h"

DESCRIBE(MatchNetworkClient) {}
