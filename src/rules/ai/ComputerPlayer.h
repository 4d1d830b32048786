#pragma once

#include "config/match/RandomIntegerGenerator.h"
#include "match/protocol/Messages.h"
#include "rules/ai/AiAttention.h"
#include "rules/triggers/TriggerGameState.h"
#include "rules/triggers/TriggerQueues.h"

struct AiView;

// Chooses for a player who is no human. It gets the same lists as a human and knows no more than that player sees.
class ComputerPlayer {
public:
    // The seed is for amounts that content leaves to chance; it has nothing to do with that of the match.
    ComputerPlayer(const AiAttention& attention, int32_t seed) : _attention(attention), _guesses(seed) {}

    // Always answers the list. The context is that of an effect that asks for a choice, else none.
    CcgRpc::Decision Decide(const TriggerGameState& gameState, PlayerState& player,
                            const CcgRpc::CardCommandList& commandList, const TriggerContext* effectContext,
                            bool mayAttack);
    // The cards of the opening hand that come too late to help.
    static CardList ChooseMulligan(const CardList& hand);

private:
    static CcgRpc::Decision DecideMainPhase(const AiView& view, bool mayAttack);
    CcgRpc::Decision ChooseOffer(const AiView& view, const CcgRpc::CardCommandState& offer,
                                 const TriggerContext& asking);
    // The best of the effects that a text lets its player choose from.
    std::optional<int32_t> FindBestEffect(const AiView& view, const TriggerContext& asking) const;

    AiAttention _attention;
    RandomIntegerGenerator _guesses;
    int32_t _movesThisTurn = 0;
    // A choice that a text offers is for the creature at which its card was aimed.
    CardNetUid _lastTarget;
};
