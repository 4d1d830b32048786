#pragma once

#include "match/protocol/Messages.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/CustomDisplayCard.h"

// The cards that an effect offers in a choice.
namespace Offers {

// The list to which an effect adds its offers. None, with a log line, where no choice can follow.
std::vector<CustomDisplayCard>* Find(const ActionArguments& arguments, const char* action);
bool HasCard(const std::vector<CustomDisplayCard>& offers, int32_t cardId);
// Appends an offer. The player's answer is its place in the list. `behind` is the card of the match that it stands for,
// if any.
CustomDisplayCard& Add(std::vector<CustomDisplayCard>& offers, CcgRpc::HistoryCard card, CardInstanceId behind = {});
// Appends an offer with a net uid of its own, so that clients keep it apart from the card that it shows.
CustomDisplayCard& AddPreview(std::vector<CustomDisplayCard>& offers, ServerCardCatalog& catalog,
                              CcgRpc::HistoryCard card, CardInstanceId behind = {});

}  // namespace Offers
