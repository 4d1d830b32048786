#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/PlayerState.h"

// Magica, attributes, runes and the avatar's health.
namespace PlayerActions {

struct ModifyMana : IPlayerAction {
    DESCRIBED(ModifyMana, IPlayerAction)

    ActionValueData Amount;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t amount);
};

struct SetMana : IPlayerAction {
    DESCRIBED(SetMana, IPlayerAction)

    ActionValueData Value;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t value);
};

struct SetAttribute : IPlayerAction {
    DESCRIBED(SetAttribute, IPlayerAction)

    AttributeType AttributeName = AttributeType::None;
    int32_t Value = 0;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(HistoryLog* log, PlayerState& targetPlayer, AttributeType attributeName, int32_t value);
};

struct ModifyRareAttribute : IPlayerAction {
    DESCRIBED(ModifyRareAttribute, IPlayerAction)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    RareAttributeType AttributeName = RareAttributeType::None;
    ActionValueData Value;
    bool NoLogForClient = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct ModifyMatchStat : IPlayerAction {
    DESCRIBED(ModifyMatchStat, IPlayerAction)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    PlayerMatchStatType StatType = PlayerMatchStatType::ArrowsFired;
    ActionValueData Value;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct IncrementShoutLevel : IPlayerAction {
    DESCRIBED(IncrementShoutLevel, IPlayerAction)

    EditorCardReference CardReference;

    CardFxAction GetFxActionType() const override { return CardFxAction::IncrementShoutLevel; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

// On the boards of both players.
struct ChangeLaneType : IPlayerAction {
    DESCRIBED(ChangeLaneType, IPlayerAction)

    CardLaneType OldLaneType = CardLaneType::Default;
    CardLaneType NewLaneType = CardLaneType::Default;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                              CardLaneType oldLaneType, CardLaneType newLaneType);
};

struct UseRing : IPlayerAction {
    DESCRIBED(UseRing, IPlayerAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    // False when the player may not use it now.
    static bool StaticExecute(const TriggerGameState& gameState, PlayerState& player);
};

struct DamageAvatarOfPlayer : IPlayerAction {
    DESCRIBED(DamageAvatarOfPlayer, IPlayerAction)

    ActionValueData Amount;
    int32_t AssetHash = 0;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, PlayerState& targetPlayer,
                              int32_t amount, int32_t assetHash);
};

struct BreakRunesOfPlayer : IPlayerAction {
    DESCRIBED(BreakRunesOfPlayer, IPlayerAction)

    ActionValueData NumRunes;
    int32_t AssetHash = 0;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, PlayerState& targetPlayer,
                              int32_t amount, int32_t assetHash);
};

struct HealRunes : IPlayerAction {
    DESCRIBED(HealRunes, IPlayerAction)

    ActionValueData HealthGain;
    // Sets the number of runes to `HealthGain`.
    bool SetToAVDValue = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, PlayerSpan targets, int32_t healthGain,
                              bool setRunesToAbsoluteValue);
};

}  // namespace PlayerActions
