#include "match/hud/log/ClientGameState.h"

#include "base/Lists.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

using namespace CcgRpc;
using namespace HistoryUtilities;

static void SetActionLevels(const HistoryPlayer& player, ClientPlayerState& state) {
    int count = std::min(player.action_level_card_ids_size(), player.action_level_values_size());
    for (int i = 0; i < count; i++)
        state.ActionLevels[player.action_level_card_ids(i)] = player.action_level_values(i);
}

const ClientGameState::Entry& ClientGameState::FindEntry(int32_t cardNetUid) const {
    static const Entry unknown;
    for (const auto* cards : {&_clientCards, &_laterCards}) {
        if (auto found = cards->find(cardNetUid); found != cards->end())
            return found->second;
    }
    return unknown;
}

Ptr<ClientPlayerState> ClientGameState::FindPlayer(int32_t playerUid) const {
    return Lists::ValueAt(_players, playerUid);
}

void ClientGameState::Update(const HistoryItem& item) {
    if (item.type() == FULL_GAME_STATE)
        return UpdateFromFullState(item.full_game_state());
    for (const HistoryCard& card : item.affected_cards_array())
        UpdateCard(card);

    int32_t actor = item.acting_player_instance_id();
    int32_t name = item.player_attribute_name();
    switch (item.type()) {
        case EVENT_TURN_START:
            CurrentActivePlayerUid = actor;
            break;
        case ACTION_MATCH_INTRO:
            for (const HistoryPlayerDescription& player : item.match_intro_players())
                CloneEntryForUpdate(player.player_instance_id()).Attributes[AttributeType::NumStartingRunes] =
                    player.numstartingrunes();
            break;
        case ACTION_SET_PLAYER_ATTRIBUTE:
            CloneEntryForUpdate(actor).Attributes[static_cast<AttributeType>(name)] = item.player_attribute_value();
            break;
        case ACTION_SET_PLAYER_RARE_ATTRIBUTE:
            CloneEntryForUpdate(actor).RareAttributes[static_cast<RareAttributeType>(name)] =
                item.player_attribute_value();
            break;
        case ACTION_SET_PLAYER_ACTION_LEVEL:
            for (const HistoryPlayer& player : item.affected_players_array())
                SetActionLevels(player, CloneEntryForUpdate(player.player_uid()));
            break;
        default:
            break;
    }
}

void ClientGameState::UpdateFromFullState(const FullGameState& state) {
    auto updateCards = [this](const auto& zones) {
        for (const auto& zone : zones)
            for (const auto& lane : zone.lanes())
                for (const HistoryCard& card : lane.cards())
                    UpdateCard(card);
    };
    if (state.current_turn_player_id())
        CurrentActivePlayerUid = state.current_turn_player_id();
    for (const FullPlayerState& side : state.player_states()) {
        updateCards(side.static_game_zones());
        updateCards(side.dynamic_game_zones());

        const HistoryPlayer& told = side.player();
        _players.erase(told.player_uid());
        ClientPlayerState& player = CloneEntryForUpdate(told.player_uid());
        ForEachAttribute<AttributeType>(told.attribute_names(), told.attribute_values(),
                                        [&](auto name, int32_t value) { player.Attributes[name] = value; });
        ForEachAttribute<RareAttributeType>(told.rare_attribute_names(), told.rare_attribute_values(),
                                            [&](auto name, int32_t value) { player.RareAttributes[name] = value; });
        SetActionLevels(told, player);
    }
}

void ClientGameState::UpdateCard(const HistoryCard& card) {
    const Ptr<ClientCard> known = FindEntry(card.card_net_uid()).Current;
    Entry& entry = _clientCards[card.card_net_uid()];
    entry.Previous = entry.Current;
    if (card.is_full_state() || !known || !known->BaseCard) {
        entry.Current = Make<ClientCard>(card);
    } else {
        entry.Current = Make<ClientCard>(*known);
        entry.Current->UpdateWithMinimalData(card);
        ForEachAttribute<AttributeType>(card.affected_attribute_name(), card.affected_attribute_value(),
                                        [&](auto name, int32_t value) { entry.Current->SetAttribute(name, value); });
        if (card.use_current_health())
            entry.Current->CurrentHealth = card.current_health();
    }
    entry.Current->IsPlayHistory = true;
}

ClientPlayerState& ClientGameState::CloneEntryForUpdate(int32_t playerUid) {
    Ptr<ClientPlayerState>& player = _players[playerUid];
    player = player ? Make<ClientPlayerState>(*player) : Make<ClientPlayerState>();
    player->IsMyTurn = playerUid == CurrentActivePlayerUid;
    return *player;
}
