/*
 * Makes the copies of the log that go out to clients and takes out what each recipient must not
 * know. CopyHistory is the common path: it skips items or whole events, copies the rest into a
 * queue and cleans each copy there, so the log itself keeps the full truth. Cleaning goes from the
 * item to its cards, commands and game state, and a card is judged by its zone, its owner and the
 * item's rule. Live sending, replays and the catch-up of a returning client differ in the range
 * they copy and in how they treat full game states.
 */
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/history/HistoryLog.h"

namespace {

using FullGameStateSendRule = HistoryLog::FullGameStateSendRule;

struct Recipient : HistoryReader {
    explicit Recipient(const PlayerServiceClient& client)
        : HistoryReader{PlayerUniqueId(client.GetPlayerUid()), client.IsDualObserver()},
          IsObserver(client.IsObserver()) {}

    bool IsObserver;
};

// Null when no configured zone has this name. The callers check for that and then apply no zone
// rule.
const GameZone* FindZoneConfiguration(int32_t name) {
    for (const Ptr<GameZone>& zone : GameManager::Instance().Config->Zones) {
        if (static_cast<int32_t>(zone->Name) == name)
            return zone.Get();
    }
    return nullptr;
}

// Decides on the item as a whole. For a header the answer covers the entire event, because
// CopyHistory then jumps to its footer.
bool IsLeftOut(const CcgRpc::HistoryItem& item, const Recipient& recipient) {
    bool isActor = recipient.Player.Id == item.acting_player_instance_id();
    // The acting player does not get their own input back, but an observer with the same player id
    // does.
    if (item.type() == CcgRpc::EVENT_INPUT_VISUALIZATION && isActor && !recipient.IsObserver)
        return true;
    // The opening hand has a clock of its own, whose times would start the other player's turn timer.
    if (item.card_command_item().command_list().is_mulligan_phase() && !isActor)
        return true;
    // Only the removing rules are handled here. Rules that show or hide single cards end in the
    // default case and are applied later by SanitizeItem. A dual observer is spared by the two
    // one-sided rules but not by REMOVE_ALL.
    switch (item.sanitize_rule()) {
        case CcgRpc::REMOVE_ALL:
            return true;
        case CcgRpc::REMOVE_FRIENDLY:
            return isActor && !recipient.IsDualObserver;
        case CcgRpc::REMOVE_OPPONENT:
            return !isActor && !recipient.IsDualObserver;
        default:
            return false;
    }
}

// Fills an empty item. The long list of what the other player may do is not copied only to be taken out again.
void CopyItem(CcgRpc::HistoryItem& copy, CcgRpc::HistoryItem& item, const Recipient& recipient) {
    // Holds only for a recipient who is not the actor and does not see both sides. A dual observer
    // needs the list, since SanitizeCardCommandItem builds the opponent's list from it.
    const bool isHidden = item.card_command_item().has_command_list() && !recipient.IsDualObserver &&
                          recipient.Player.Id != item.acting_player_instance_id();
    // Releasing hands over the pointer without a copy. The item in the log lacks its list until
    // the end of this method, which is why the item is not const.
    std::unique_ptr<CcgRpc::CardCommandList> hidden(isHidden ? item.mutable_card_command_item()->release_command_list()
                                                             : nullptr);
    copy.MergeFrom(item);
    // Puts the list back and gives up ownership again. Without this the log would lose it, and the
    // acting player's own copy could come out without commands.
    if (hidden)
        item.mutable_card_command_item()->set_allocated_command_list(hidden.release());
}

// A state marked as never to be excluded is sent under either rule.
bool IsExcluded(const CcgRpc::FullGameState& state, FullGameStateSendRule rule) {
    return rule == FullGameStateSendRule::Exclude && !state.never_exclude();
}

void SanitizeItem(CcgRpc::HistoryItem& item, const Recipient& recipient, FullGameStateSendRule fullGameStateSendRule) {
    PlayerUniqueId actor(item.acting_player_instance_id());
    // A reveal is meant for both players, so its own rule is overridden, as it is for someone who
    // sees both sides.
    bool showAll = item.type() == CcgRpc::ACTION_REVEAL_CARD || recipient.IsDualObserver;
    auto rule = showAll ? SanitizeRule::ShowHiddenInfoToAll : static_cast<SanitizeRule>(item.sanitize_rule());

    HistoryLog::SanitizeCardList(*item.mutable_affected_cards_array(), recipient, actor, rule);
    // The check matters because the method asks for a mutable command item, which would create an
    // empty one in items that have none.
    if (item.has_card_command_item())
        HistoryLog::SanitizeCardCommandItem(recipient.Player != actor, item, recipient.IsDualObserver);
    // This card is not in the list of affected cards, so the call above does not reach it.
    if (item.has_input_visualization() && item.input_visualization().has_card())
        HistoryLog::SanitizeCard(*item.mutable_input_visualization()->mutable_card(), recipient, actor, rule);
    if (!item.has_full_game_state())
        return;
    if (IsExcluded(item.full_game_state(), fullGameStateSendRule))
        item.clear_full_game_state();
    else
        HistoryLog::SanitizeFullGameState(*item.mutable_full_game_state(), recipient);
}

// Who and where a card is, and nothing else.
CcgRpc::HistoryCard WithoutSecrets(const CcgRpc::HistoryCard& card) {
    // Starts from an empty record and copies only what may be known, so a field added to the
    // message later stays hidden until it is listed here. The flag for full state is kept because
    // LeaveOutHiddenCards looks for it together with an id of 0.
    CcgRpc::HistoryCard stub;
    stub.set_card_net_uid(card.card_net_uid());
    *stub.mutable_current_position() = card.current_position();
    stub.set_previous_game_zone_type(card.previous_game_zone_type());
    stub.set_is_full_state(card.is_full_state());
    return stub;
}

bool ChangesCardsWhereTheyLie(CcgRpc::HistoryType type) {
    using namespace CcgRpc;
    constexpr HistoryType Types[] = {ACTION_BUFF,          ACTION_BUFF_SIMULTANEOUS,          ACTION_DEBUFF,
                                     ACTION_GAIN_KEYWORDS, ACTION_GAIN_KEYWORDS_SIMULTANEOUS, ACTION_CHANGE_PREMIUM};
    return std::ranges::find(Types, type) != std::end(Types);
}

// An effect that is shown on a hidden card tells what kind of card it is. False when the recipient sees none of them.
bool LeaveOutHiddenCards(CcgRpc::HistoryItem& item) {
    // Must run after SanitizeItem, which strips the id from hidden cards. A record that claims
    // full state but has no id is one of those.
    auto& cards = *item.mutable_affected_cards_array();
    const int countBefore = cards.size();
    auto isHidden = [](const CcgRpc::HistoryCard& card) { return card.is_full_state() && card.card_id() == 0; };
    cards.erase(std::remove_if(cards.begin(), cards.end(), isHidden), cards.end());
    // Three cards of which one is hidden leave two, so the item stays; if all three are hidden it
    // goes. An item that had no cards to begin with stays too.
    return !cards.empty() || countBefore == 0;
}

// The flags are per side, so the reader is first matched with the link's owner. A dual observer
// misses a link only if it is hidden from both sides.
bool IsLinkHidden(const CcgRpc::CardLink& link, const HistoryReader& reader) {
    if (reader.IsDualObserver)
        return link.hidden_from_owner() && link.hidden_from_oppponent();
    return reader.Player.Id == link.link_owner_net_id() ? link.hidden_from_owner() : link.hidden_from_oppponent();
}

template <class Zones>
void SanitizeZones(Zones& zones, const HistoryReader& reader) {
    // Hidden zones are removed whole, so not even the number of their cards is told. This applies
    // to dual observers too. A zone without a configuration is kept.
    auto isHidden = [](const auto& zone) {
        const GameZone* configuration = FindZoneConfiguration(zone.zone_name());
        return configuration && configuration->Visibility == GameZone::VisibilityRule::Hidden;
    };
    zones.erase(std::remove_if(zones.begin(), zones.end(), isHidden), zones.end());
    auto rule = reader.IsDualObserver ? SanitizeRule::ShowHiddenInfoToAll : SanitizeRule::Default;
    for (auto& zone : zones) {
        // No actor belongs to a full state, hence the invalid id. It has no effect, since neither
        // of the two rules chosen above looks at the actor.
        for (auto& lane : *zone.mutable_lanes())
            HistoryLog::SanitizeCardList(*lane.mutable_cards(), reader, PlayerUniqueId::GetInvalid(), rule);
    }
}

}  // namespace

CcgRpc::HistoryQueue HistoryLog::GenerateHistoryQueue(int32_t firstIndex, int32_t lastIndex,
                                                      const PlayerServiceClient& client,
                                                      FullGameStateSendRule fullGameStateSendRule) const {
    CcgRpc::HistoryQueue queue;
    CopyHistory(queue, firstIndex, lastIndex, client, fullGameStateSendRule);
    return queue;
}

void HistoryLog::CopyHistory(CcgRpc::HistoryQueue& queue, int32_t firstIndex, int32_t lastIndex,
                             const PlayerServiceClient& client, FullGameStateSendRule fullGameStateSendRule) const {
    Recipient recipient(client);
    // Both ends are included, so 5 to 9 makes room for 5 items. This is an upper limit, as some
    // may be skipped.
    queue.mutable_queue()->Reserve(lastIndex - firstIndex + 1);
    for (int32_t i = firstIndex; i <= lastIndex; ++i) {
        CcgRpc::HistoryItem& item = *_messageLog[static_cast<size_t>(i)];
        if (IsLeftOut(item, recipient)) {
            // Continues after the footer: with a header at 4 and its footer at 9, the loop goes on
            // at 10. Otherwise the contents would arrive without the header they belong to.
            if (HistoryUtilities::IsHeader(item.type()))
                i = FindEventFooterIndex(_messageLog, i);
            continue;
        }
        // Skips an item that is nothing but a full state. A state carried by an item of another
        // type is cleared in SanitizeItem, and the rest of that item is still sent.
        if (item.type() == CcgRpc::FULL_GAME_STATE && IsExcluded(item.full_game_state(), fullGameStateSendRule))
            continue;
        CcgRpc::HistoryItem& copy = *queue.add_queue();
        CopyItem(copy, item, recipient);
        SanitizeItem(copy, recipient, fullGameStateSendRule);
        // The copy has to be made and cleaned before it is known whether a visible card is left,
        // so it is taken back from the end of the queue.
        if (ChangesCardsWhereTheyLie(copy.type()) && !LeaveOutHiddenCards(copy))
            queue.mutable_queue()->RemoveLast();
    }
}

void HistoryLog::SendUnsentMessages(std::span<PlayerServiceClient* const> clients,
                                    std::span<PlayerServiceClient* const> observerClients,
                                    FullGameStateSendRule fullGameStateSendRule) {
    int32_t first = _lastMessageSentIndex + 1;
    if (first > LastIndex())
        return;
    auto send = [&](PlayerServiceClient& client) {
        // Other clients get no queue, but the items still count as sent at the end.
        if (!client.IsTrueNetworkConnection())
            return;
        std::shared_ptr<CcgRpc::HistoryQueue> queue = HistoryUtilities::NewQueue();
        // Each client gets a queue of its own, because the copies differ by recipient. If
        // everything was left out, no message is sent.
        CopyHistory(*queue, first, LastIndex(), client, fullGameStateSendRule);
        if (queue->queue_size() > 0)
            client.SendHistoryQueueMessage(std::move(queue));
    };
    for (PlayerServiceClient* client : clients)
        send(*client);
    // Observers must also be connected and not kicked; for the players' clients these two things
    // are not checked here.
    for (PlayerServiceClient* client : observerClients) {
        if (client->GetConnectionStatus() == PlayerServiceClient::ConnectionStatus::Connected &&
            !client->ClientWasKicked)
            send(*client);
    }
    // Moves on even if nobody received anything. From here on these items can no longer be merged
    // or removed.
    _lastMessageSentIndex = LastIndex();
}

CcgRpc::HistoryQueue HistoryLog::GenerateFullReplayForPlayer(const PlayerServiceClient& client,
                                                             FullGameStateSendRule fullGameStateSendRule) const {
    if (_messageLog.size() == 1)
        return {};
    // An empty log gives an empty queue too, because the range from 0 to -1 holds nothing.
    return GenerateHistoryQueue(0, LastIndex(), client, fullGameStateSendRule);
}

CcgRpc::HistoryQueue HistoryLog::GetCompleteHistoryQueue(const PlayerServiceClient& client) const {
    return GenerateHistoryQueue(0, LastIndex(), client, FullGameStateSendRule::Exclude);
}

void HistoryLog::AddPastHistoryToFullState(CcgRpc::FullGameState& fullGameState,
                                           const PlayerServiceClient& client) const {
    if (_recoveryPoints.empty())
        return;
    // Goes back 20 points, or to the first if there are fewer. With 30 points this is 10, and
    // rounding down to a multiple of 20 gives 0, a position at which the match was described. More
    // events are then told than needed, but they follow a known state.
    size_t oldest = _recoveryPoints.size() - std::min(_recoveryPoints.size(), RecoveryPoints);
    if (DescribeMatch)
        oldest -= oldest % RecoveryPoints;
    const RecoveryPoint& first = _recoveryPoints[oldest];
    CcgRpc::HistoryQueue& past = *fullGameState.mutable_history_queue();
    past.Clear();
    // Empty if the match could not be described when the point was made. The state is copied
    // before it is cleaned, so the stored one can serve other clients.
    if (first.StateBefore) {
        CcgRpc::HistoryItem& before = *past.add_queue() = *first.StateBefore;
        SanitizeItem(before, Recipient(client), FullGameStateSendRule::Exclude);
    }
    // Stops at the last item sent. What is still unsent is left to SendUnsentMessages, so the
    // client does not hear it twice.
    CopyHistory(past, first.HeaderIndex, _lastMessageSentIndex, client, FullGameStateSendRule::Exclude);
}

bool HistoryLog::IsCardVisibleToMessageRecipient(const CcgRpc::HistoryCard& card, const GameZone& zoneConfig,
                                                 PlayerUniqueId recipientId, PlayerUniqueId actorId,
                                                 SanitizeRule sanitizeRule) {
    // Friendly and opponent are measured by who owns the card, not by who acted; only
    // ShowHiddenInfoToActor looks at the actor.
    bool isOwner = recipientId.Id == card.current_position().owning_player_uid();
    bool isShown = sanitizeRule == SanitizeRule::ShowHiddenInfoToAll ||
                   (sanitizeRule == SanitizeRule::ShowHiddenInfoToFriendly && isOwner) ||
                   (sanitizeRule == SanitizeRule::ShowHiddenInfoToOpponent && !isOwner) ||
                   (sanitizeRule == SanitizeRule::ShowHiddenInfoToActor && recipientId == actorId);
    // Under the default rule an unrevealed card is visible to both in a public zone, to its owner
    // in a private one, and to nobody in a hidden one.
    return isShown || card.isrevealed() || zoneConfig.Visibility == GameZone::VisibilityRule::Public ||
           (zoneConfig.Visibility == GameZone::VisibilityRule::Private && isOwner);
}

void HistoryLog::SanitizeCard(CcgRpc::HistoryCard& card, const HistoryReader& reader, PlayerUniqueId actorId,
                              SanitizeRule sanitizeRule) {
    int32_t zoneName = card.current_position().game_zone_name();
    if (zoneName == static_cast<int32_t>(GameZoneName::None))
        return Log::Error("SanitizeCard failed: HistoryCard has an invalid CurrentPosition. NetUId: " +
                          std::to_string(card.card_net_uid()));
    const GameZone* zone = FindZoneConfiguration(zoneName);
    if (!zone)
        return;

    if (!IsCardVisibleToMessageRecipient(card, *zone, reader.Player, actorId, sanitizeRule))
        card = WithoutSecrets(card);
    // Applies even to a card that the reader may see, because its position would tell the order of
    // the hidden zone.
    if (zone->Visibility == GameZone::VisibilityRule::Hidden) {
        card.mutable_current_position()->set_lane_index(0);
        card.mutable_current_position()->set_position_index(0);
    }
    // Links have flags of their own and are filtered even when the card is visible. A card reduced
    // above has none left.
    auto& links = *card.mutable_links();
    auto isHidden = [&](const CcgRpc::CardLink& link) { return IsLinkHidden(link, reader); };
    links.erase(std::remove_if(links.begin(), links.end(), isHidden), links.end());
}

void HistoryLog::SanitizeCardList(google::protobuf::RepeatedPtrField<CcgRpc::HistoryCard>& cards,
                                  const HistoryReader& reader, PlayerUniqueId actorId, SanitizeRule sanitizeRule) {
    for (CcgRpc::HistoryCard& card : cards) {
        // Without a position there is no zone to judge by, so such a record is passed over
        // unchanged.
        if (!card.has_current_position())
            continue;
        SanitizeCard(card, reader, actorId, sanitizeRule);
        // Set after SanitizeCard, so that the flag does not influence the visibility check of this
        // pass.
        if (reader.IsDualObserver)
            card.set_isrevealed(true);
    }
}

void HistoryLog::SanitizeFullGameState(CcgRpc::FullGameState& gameState, const HistoryReader& reader) {
    for (CcgRpc::FullPlayerState& player : *gameState.mutable_player_states()) {
        SanitizeZones(*player.mutable_static_game_zones(), reader);
        SanitizeZones(*player.mutable_dynamic_game_zones(), reader);
    }
}

void HistoryLog::SanitizeCardCommandItem(bool ownedByOpponent, CcgRpc::HistoryItem& itemToSanitize,
                                         bool isDualSpectator) {
    CcgRpc::CardCommandItem& commands = *itemToSanitize.mutable_card_command_item();
    // The acting side keeps its own commands and loses only the list made for the opponent.
    if (!ownedByOpponent)
        return commands.clear_opponent_command_list();
    // A dual observer gets the valid commands and the list id in the opponent's form. This must
    // happen before the original list is cleared below, as it is copied from there.
    if (isDualSpectator && commands.has_command_list()) {
        CcgRpc::OpponentCardCommandList list;
        *list.mutable_valid_commands() = commands.command_list().valid_commands();
        list.set_list_uid(commands.command_list().list_uid());
        *commands.mutable_opponent_command_list() = std::move(list);
    }
    commands.clear_command_list();
}
