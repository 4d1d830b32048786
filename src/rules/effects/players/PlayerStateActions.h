#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/PlayerState.h"

// Magica, attributes, runes and the avatar's health.
namespace PlayerActions {

struct ModifyMana : IPlayerAction {
    PLAYER_ACTION(ModifyMana, Invalid)

    ActionValueData Amount;

    static void StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t amount);
};

struct SetMana : IPlayerAction {
    PLAYER_ACTION(SetMana, Invalid)

    ActionValueData Value;

    static void StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t value);
};

struct SetAttribute : IPlayerAction {
    PLAYER_ACTION(SetAttribute, Invalid)

    AttributeType AttributeName = AttributeType::None;
    int32_t Value = 0;

    static void StaticExecute(HistoryLog* log, PlayerState& targetPlayer, AttributeType attributeName, int32_t value);
};

struct ModifyRareAttribute : IPlayerAction {
    PLAYER_ACTION(ModifyRareAttribute, Invalid)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    RareAttributeType AttributeName = RareAttributeType::None;
    ActionValueData Value;
    bool NoLogForClient = false;
};

struct ModifyMatchStat : IPlayerAction {
    PLAYER_ACTION(ModifyMatchStat, Invalid)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    PlayerMatchStatType StatType = PlayerMatchStatType::ArrowsFired;
    ActionValueData Value;
};

struct IncrementShoutLevel : IPlayerAction {
    PLAYER_ACTION(IncrementShoutLevel, IncrementShoutLevel)

    EditorCardReference CardReference;
};

// On the boards of both players.
struct ChangeLaneType : IPlayerAction {
    PLAYER_ACTION(ChangeLaneType, Invalid)

    CardLaneType OldLaneType = CardLaneType::Default;
    CardLaneType NewLaneType = CardLaneType::Default;

    static void StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                              CardLaneType oldLaneType, CardLaneType newLaneType);
};

struct UseRing : IPlayerAction {
    PLAYER_ACTION(UseRing, Invalid)

    // False when the player may not use it now.
    static bool StaticExecute(const TriggerGameState& gameState, PlayerState& player);
};

struct DamageAvatarOfPlayer : IPlayerAction {
    PLAYER_ACTION(DamageAvatarOfPlayer, Invalid)

    ActionValueData Amount;
    int32_t AssetHash = 0;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, PlayerState& targetPlayer,
                              int32_t amount, int32_t assetHash);
};

struct BreakRunesOfPlayer : IPlayerAction {
    PLAYER_ACTION(BreakRunesOfPlayer, Invalid)

    ActionValueData NumRunes;
    int32_t AssetHash = 0;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, PlayerState& targetPlayer,
                              int32_t numRunes, int32_t assetHash);
};

struct HealRunes : IPlayerAction {
    PLAYER_ACTION(HealRunes, Invalid)

    ActionValueData HealthGain;
    // Sets the number of runes to `HealthGain`.
    bool SetToAVDValue = false;

    static void StaticExecute(const TriggerGameState& gameState, PlayerSpan targets, int32_t healthGain,
                              bool setRunesToAbsoluteValue);
};

// What holds when a rune of the player breaks. Content may give it to the player, or to the avatar by an aura.
int32_t FindRuneRule(const PlayerState& player, const ServerCard& avatar, AttributeType name);

// Lets everything answer a broken rune, however it broke: effects, enchantments that end with it, and healing.
void AnnounceBrokenRune(const TriggerGameState& gameState, const PlayerState& player, ServerCard& avatar);

}  // namespace PlayerActions
