/*
 * Declares the card actions that change a card's health, take it out of play or shield and hamper
 * it. The fields of an action are the settings of one effect, and Execute, which comes with
 * CARD_ACTION, runs it on the targets of the arguments. Most actions also have static functions
 * that take the settings as plain parameters, so that other rules can cause the same effect
 * without building an action. Where there is a pair, StaticExecute takes a span of cards and
 * StaticExecuteSingleTarget takes one card by reference, which therefore has to exist.
 */
#pragma once

#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/moves/InsertPosition.h"
#include "rules/state/EnchantmentUtilities.h"

namespace CardActions {

struct Heal : ICardAction {
    CARD_ACTION(Heal, Heal)

    ActionValueData HealthGain;
    bool FullHeal = false;
    // Raises the health to `HealthGain`.
    bool HealToAVDValue = false;
    std::vector<Ptr<ICardConditionalExpression>> DrainFxSelector;

    // The settings of Heal for callers that have already worked out the amount: a plain number
    // stands here where the action holds an ActionValueData. Left as it is, it asks for a gain of
    // 0 with both flags off.
    struct Healing {
        int32_t HealthGain = 0;
        bool FullHeal = false;
        bool HealToAbsoluteValue = false;
        int32_t AssetHash = -1;
        // Shown as the one who is drained; may be none.
        const ServerCard* DrainFxCard = nullptr;
    };
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              const Healing& healing);
    // Some cards are healed by a multiple.
    static int32_t ScaleFor(const ServerCard& target, int32_t healing);
};

struct Destroy : ICardAction {
    CARD_ACTION(Destroy, Invalid)

    bool Sacrifice = false;

    // Says at the call which kind of death is meant, where a bare bool like the action's own field
    // would not.
    enum class Death { Destroyed, Sacrificed };
    static void StaticExecute(const TriggerGameState& gameState, CardSpan targets, ServerCard* actingCard,
                              int32_t assetHash, Death death);
    // The target comes before the acting card here, the reverse of Freeze, Silence, Ward and
    // Cover. One is a reference and the other a pointer, so a mix-up does not compile.
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard,
                                          ServerCard* actingCard, int32_t assetHash, Death death);
};

// Destroys the targets and gives their keywords to dragons in hand.
struct Devour : ICardAction {
    CARD_ACTION(Devour, CopyKeywords)

    // One of those that gain most of the keywords. When none gains anything, all are alike.
    static ServerCard* ChooseHeir(const CardList& dragons, const std::vector<AttributeType>& keywords,
                                  RandomIntegerGenerator& generator);
};

struct Banish : ICardAction {
    CARD_ACTION(Banish, Banish)

    bool VisualizeHiddenCards = false;
    bool SkipClientMoveFx = false;
    bool IgnoreInClientLog = false;

    // Repeats the three display fields of the action, so that callers name the flags that they set
    // instead of passing three bools in a row.
    struct Display {
        bool VisualizeHiddenCards = false;
        bool SkipClientMoveFx = false;
        bool IgnoreInClientLog = false;
    };
    // The history type is the caller's choice, so a removal can be logged under another type than
    // that of a plain banish.
    static void StaticExecute(const ActionArguments& arguments, CardSpan validTargets, CcgRpc::HistoryType historyType,
                              const Display& display);
};

struct Consume : ICardAction {
    CARD_ACTION(Consume, Consume)
};

struct Freeze : ICardAction {
    CARD_ACTION(Freeze, Freeze)

    bool PermanentFreeze = false;
    FreezeType Type = FreezeType::Normal;

    // The asset hash comes before the flag, while Cover has the flag first. Number and bool
    // convert into each other without an error, so check the order when copying a call.
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              FreezeType freezeType, int32_t assetHash, bool isPermanent);
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                          ServerCard& targetCard, FreezeType freezeType, int32_t assetHash,
                                          bool isPermanent);
    // Depends on whether the freeze is permanent but not on its type, and leaves the card as it
    // is.
    static bool CanFreeze(const ServerCard& targetCard, bool isPermanent);
};

struct Silence : ICardAction {
    CARD_ACTION(Silence, Silence)

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              PlayerState* currentPlayer, int32_t assetHash);
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                          ServerCard& targetCard, PlayerState* currentPlayer, int32_t assetHash);
};

struct Ward : ICardAction {
    CARD_ACTION(Ward, Ward)

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets);
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                          ServerCard& targetCard);
};

struct Cover : ICardAction {
    CARD_ACTION(Cover, Cover)

    bool MultipleTurns = false;

    // Cover that expires ends at the start of the owner's next turn.
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              bool expireAtStartOfTurn, int32_t assetHash);
    // Shows nothing for a card that can't be covered.
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                          ServerCard& targetCard, bool expireAtStartOfTurn, int32_t assetHash);
};

// Unlike Cover, its static functions need neither an acting card nor an asset hash.
struct RemoveCover : ICardAction {
    CARD_ACTION(RemoveCover, RemoveCover)

    static void StaticExecute(const TriggerGameState& gameState, CardSpan targets);
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard);
};

}  // namespace CardActions
