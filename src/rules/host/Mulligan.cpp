/*
 * Collects what each player answers about the opening hand and later carries the answers out. Ask
 * opens a player's entry, Report or DecideFor fills it, and TimeOut closes those that are still
 * open. Once AreAllDecisionsMade holds, Execute swaps the cards. The answers are kept by player id
 * in _responses, so Ask has to come before the others for a player.
 */
#include "rules/host/Mulligan.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/ai/ComputerPlayer.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/triggers/TriggerGameState.h"

void Mulligan::Ask(const PlayerState& player) {
    // The index operator creates the entry on the first call, and Report accepts answers only for
    // players who have one.
    MulliganResponse& response = _responses[player.NetId.Id];
    // Marks that were not committed can't be seen any more.
    if (response.Action == MulliganAction::Mulligan)
        response.MulliganCardNetworkUids.clear();
    // Committed cards stay in the entry, but the player counts as undecided and may report again.
    response.Action = MulliganAction::None;
}

void Mulligan::Report(const PlayerState& player, MulliganResponse response) {
    auto stored = _responses.find(player.NetId.Id);
    if (stored == _responses.end())
        return Log::Warning(player.Name + " answered a mulligan that has not begun");
    // An answer that is not yet a commit can be replaced as often as the player likes.
    if (stored->second.Action != MulliganAction::Commit)
        stored->second = std::move(response);
}

void Mulligan::DecideFor(const PlayerState& player, const ServerCardCatalog& catalog) {
    // The empty list means that the whole hand is kept.
    MulliganResponse response{MulliganAction::Commit, {}};
    if (!player.IsHuman && !player.AiNoMulligan) {
        const CardList hand = catalog.GatherCardsInZone(player.NetId, GameZoneName::Hand);
        for (const ServerCard* card : ComputerPlayer::ChooseMulligan(hand))
            response.MulliganCardNetworkUids.push_back(card->NetUid.Id);
    }
    Report(player, std::move(response));
}

void Mulligan::TimeOut() {
    for (auto& [player, response] : _responses) {
        // Only the action changes. The marked cards stay in the entry, so Execute still gives them
        // back.
        if (response.Action != MulliganAction::Commit)
            response.Action = MulliganAction::Timeout;
    }
}

MulliganAction Mulligan::ActionOf(const PlayerState& player) const {
    auto stored = _responses.find(player.NetId.Id);
    return stored == _responses.end() ? MulliganAction::None : stored->second.Action;
}

bool Mulligan::HasCommitted(const PlayerState& player) const {
    return ActionOf(player) == MulliganAction::Commit;
}

bool Mulligan::AreAllDecisionsMade(PlayerSpan players) const {
    return std::ranges::all_of(players, [&](const PlayerState* player) {
        return HasCommitted(*player) || ActionOf(*player) == MulliganAction::Timeout;
    });
}

static void ReturnToDeck(const TriggerGameState& gameState, const PlayerState& player, const CardList& cards) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_DISCARD_FOR_MULLIGAN, player.NetId,
                       ServerCard::FindOverrideOrDefaultAssetHash(nullptr, CardFxAction::ReturnToDeck));
    // Needs at least one card; Execute calls this only when some are returned.
    item->set_actor_card_net_uid(cards.front()->NetUid.Id);
    for (ServerCard* card : cards) {
        catalog.MoveCard(gameState, *card, {player.NetId, GameZoneType::Deck});
        AddFullCard(*item, *card, catalog);
    }
    HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
}

void Mulligan::Execute(const TriggerGameState& gameState, PlayerState& player) const {
    // Throws for a player who was never asked, as the map is const here and can't add an entry.
    const std::vector<int32_t>& uids = _responses.at(player.NetId.Id).MulliganCardNetworkUids;
    // The client names the cards, so only those are taken that really are in the player's hand.
    const CardList returned = gameState.CardCatalog->GatherCardsInZone(
        [&](const ServerCard& card) { return std::ranges::find(uids, card.NetUid.Id) != uids.end(); }, player.NetId,
        GameZoneName::Hand);
    // The cards are recorded before they move, because their places in the hand are read from
    // these records below.
    std::vector<CcgRpc::HistoryCard> shown;
    for (const ServerCard* card : returned)
        shown.push_back(card->HistoryCreate_FullStateCard(*gameState.CardCatalog));
    gameState.Log->StartEvent(
        {.Type = CcgRpc::EVENT_MULLIGAN_RESPONSE, .ActingPlayer = player.NetId, .AffectedCards = shown});
    if (!returned.empty()) {
        std::vector<int32_t> places;
        for (const CcgRpc::HistoryCard& card : shown)
            places.push_back(card.current_position().position_index());
        // The old cards leave first, then the replacements are drawn into the same places, and
        // only then is the deck shuffled.
        ReturnToDeck(gameState, player, returned);
        player.MulliganState = PlayerMulliganState::Mulligan_Redraw;
        PlayerActions::DrawCards::DrawReplacements(gameState, player, places);
        gameState.CardCatalog->ShuffleCardsInZone(GameZoneName::Deck, player.NetId);
    }
    // Reached without any exchange too, so keeping the whole hand also completes the mulligan.
    player.MulliganState = PlayerMulliganState::Mulligan_Complete;
    gameState.Log->EndEvent();
}
