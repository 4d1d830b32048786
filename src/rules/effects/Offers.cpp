/*
 * Builds the list of cards offered in a choice. An effect gets the list through Find, which can
 * return null, and then appends to it. AddPreview only replaces the net uid and leaves the rest to
 * Add, so both number their offers alike.
 */
#include "rules/effects/Offers.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"

std::vector<CustomDisplayCard>* Offers::Find(const ActionArguments& arguments, const char* action) {
    if (!arguments.TriggerGameState.CustomUiCards)
        Log::Error(std::string("No customUICards array for ") + action + " to fill");
    return arguments.TriggerGameState.CustomUiCards;
}

bool Offers::HasCard(const std::vector<CustomDisplayCard>& offers, int32_t cardId) {
    return std::ranges::any_of(offers,
                               [&](const CustomDisplayCard& offer) { return offer.HistoryCard->card_id() == cardId; });
}

CustomDisplayCard& Offers::Add(std::vector<CustomDisplayCard>& offers, CcgRpc::HistoryCard card,
                               CardInstanceId behind) {
    // The order of a deck stays secret.
    if (card.current_position().game_zone_type() == static_cast<int32_t>(GameZoneType::Deck))
        card.mutable_current_position()->set_position_index(0);
    // Taken before the append, so the place equals the offer's index: 0 for the first, 2 for the
    // third. Removing or reordering offers afterwards would break that match.
    auto place = static_cast<int32_t>(offers.size());
    return offers.emplace_back(std::make_shared<CcgRpc::HistoryCard>(std::move(card)), place, behind);
}

CustomDisplayCard& Offers::AddPreview(std::vector<CustomDisplayCard>& offers, ServerCardCatalog& catalog,
                                      CcgRpc::HistoryCard card, CardInstanceId behind) {
    card.set_card_net_uid(catalog.GenerateNewCardNetUid().Id);
    return Add(offers, std::move(card), behind);
}
