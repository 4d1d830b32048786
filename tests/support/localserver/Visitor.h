/*
 * Logs in to a match over TCP and keeps what the tests ask about. Nothing happens by itself: the
 * test must call Play, or HasBegun, again and again. Each call takes what has arrived and passes
 * every history item to See, which notes it and, if it offers this player commands, sends back a
 * decision made by chance.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include <gtest/gtest.h>
#include <sodium.h>

#include "base/JsonValue.h"
#include "match/protocol/CardCommand.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/TcpNetworkClient.h"
#include "tests/support/rules/RandomPlayer.h"

// At the other end of a match connection: plays by chance, or watches.
class Visitor {
public:
    // The seat is as the backend offers it. Spectators log in with their own key, "spectatorId".
    explicit Visitor(const JsonValue& seat, const char* key = "requestId")
        : _connection(seat["ip"].AsText(), static_cast<int>(seat["port"].AsInt()), {seat[key].AsText(), "Visitor"},
                      Decode(seat["encryptionKeyBase64"].AsText())) {}

    // Welcomes are stored before the history is read, because See needs the first one to tell
    // which commands are its own.
    void Play() {
        PlayerInbox inbox;
        _connection.ExtractMessagesFromNetworkStream(inbox);
        std::ranges::move(inbox.InitMessages, std::back_inserter(Welcomes));
        for (const auto& message : inbox.HistoryMessages) {
            for (const CcgRpc::HistoryItem& item : message->queue())
                See(item);
        }
    }

    // Throws until a welcome has been read, so call Play or HasBegun first.
    int32_t Id() const { return Welcomes.at(0)->player_instance_id(); }
    // For a tester.
    void Cheat(CcgCheat::CheatType type, int32_t player, int32_t card = 0) {
        CcgCheat::CheatRequest cheat;
        cheat.set_type(type);
        cheat.set_player_unique_id(player);
        cheat.set_card_id(card);
        _connection.WriteMessage(MatchMessageType::CheatRequest, cheat);
    }
    // Nobody wins when the winner is unknown.
    void EndMatch(int32_t winner) { Cheat(CcgCheat::FORCE_WIN, winner); }

    // Asks the host to remove the spectator of this name; the watcher's own visitor learns of it
    // in IsSentAway.
    void SendAway(const std::string& watcher) {
        CcgRpc::Interrupt interrupt;
        interrupt.set_type(CcgRpc::KICK_SPECTATORS);
        interrupt.add_usernames(watcher);
        _connection.WriteMessage(MatchMessageType::Interrupt, interrupt);
    }

    // All players have come.
    bool HasBegun() {
        // Reads first, so that waiting for the start in a loop also answers what comes meanwhile.
        Play();
        return Intro.match_intro_players_size() > 0;
    }

    Inbox<CcgRpc::InitClient> Welcomes;
    // Plays no cards, and ends no turn while somebody can attack.
    bool OnlyAttacks = false;
    // Stays true once it has been set.
    bool IsSentAway = false;
    // Counts the starts of turns, whoever's they are.
    int TurnCount = 0;
    CcgRpc::HistoryItem Intro;
    // As whoever comes in the middle of a match is told.
    CcgRpc::FullGameState Board;
    // Grows with each mulligan draw that is read; cards with an id of 0 are left out.
    std::vector<int32_t> OpeningHand;

private:
    // Text that is not proper base64, or too long for the key, fails the test.
    static EncryptionKey Decode(const std::string& text) {
        ZAVOEncryption::Key key{};
        EXPECT_EQ(sodium_base642bin(key.data(), key.size(), text.data(), text.size(), nullptr, nullptr, nullptr,
                                    sodium_base64_VARIANT_ORIGINAL),
                  0);
        return key;
    }

    // Notes come first, since the check for commands below leaves early for most kinds of items.
    void See(const CcgRpc::HistoryItem& item) {
        if (item.type() == CcgRpc::ACTION_MATCH_INTRO)
            Intro = item;
        if (item.has_full_game_state())
            Board = item.full_game_state();
        for (const CcgRpc::HistoryCard& card : item.affected_cards_array()) {
            if (item.type() == CcgRpc::ACTION_DRAW_FOR_MULLIGAN && card.card_id() != 0)
                OpeningHand.push_back(card.card_id());
        }
        IsSentAway |= item.type() == CcgRpc::EVENT_KICKED_FROM_GAME;
        TurnCount += item.type() == CcgRpc::EVENT_TURN_START;
        // An item without commands gives an empty list here, not an error.
        const CcgRpc::CardCommandList& list = item.card_command_item().command_list();
        // Answers only its own lists, and each only once: after list 5, another 5 is passed over
        // and 6 is answered. Before the welcome it answers nothing.
        if (Welcomes.empty() || item.acting_player_instance_id() != Welcomes[0]->player_instance_id() ||
            list.valid_commands().empty() || list.list_uid() <= _answeredList)
            return;
        _answeredList = list.list_uid();
        CcgRpc::Decision decision = _chance.Decide(list);
        const bool canAttack = std::ranges::any_of(list.valid_commands(), [](const CcgRpc::CardCommandState& command) {
            return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::Attack) != 0;
        });
        // Draws again until the decision is allowed. With an attack and a card to play on offer,
        // neither the card nor the end of the turn gets through; without an attack, the turn may
        // end.
        while (OnlyAttacks && (decision.type() == CcgRpc::PLAY || (decision.type() == CcgRpc::NO_COMMAND && canAttack)))
            decision = _chance.Decide(list);
        _connection.WriteMessage(MatchMessageType::Decision, decision);
    }

    TcpNetworkClient _connection;
    // The fixed seed lets a test that fails be repeated with the same choices for the same lists.
    RandomPlayer _chance{1};
    int32_t _answeredList = 0;
};
