/*
 * Changes the numbers a player carries through a match, such as magica, attributes, counters,
 * shout levels and runes, and hurts the avatar that stands for the player. Where an action has an
 * amount to evaluate, it does so once before going through its targets, so all of them get the
 * same. The static methods do the work for a single call and also serve each other: using the ring
 * goes through the setting of attributes and the change of magica. Attributes are written first
 * and logged afterwards with the value sent to the client, and a missing log does not stop the
 * change itself.
 */
#include "rules/effects/players/PlayerStateActions.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using HistoryLoggingUtilities::AddToLog;

namespace PlayerActions {

DESCRIBE(ModifyMana, Amount);
DESCRIBE(SetMana, Value);
DESCRIBE(SetAttribute, AttributeName, Value);
DESCRIBE(ModifyRareAttribute, ModificationType, AttributeName, Value, NoLogForClient);
DESCRIBE(ModifyMatchStat, ModificationType, StatType, Value);
DESCRIBE(IncrementShoutLevel, CardReference);
DESCRIBE(ChangeLaneType, OldLaneType, NewLaneType);
DESCRIBE(UseRing) {}
DESCRIBE(DamageAvatarOfPlayer, Amount, AssetHash);
DESCRIBE(BreakRunesOfPlayer, NumRunes, AssetHash);
DESCRIBE(HealRunes, HealthGain, SetToAVDValue);

namespace {

// Without a log this does nothing, so callers can pass the log of the match unchecked.
void LogValue(HistoryLog* log, CcgRpc::HistoryType type, const PlayerState& player, int32_t name, int32_t value) {
    if (!log)
        return;
    HistoryItemPtr item = NewHistoryItem(type, player.NetId);
    item->set_player_attribute_name(name);
    item->set_player_attribute_value(value);
    log->AddInstant(std::move(item));
}

// Call this after the change, since it reads the magica the player has now. If 2 are added and the
// player ends with 5, the item says 5. The event comes last, when state and log already agree.
void AnnounceMana(const TriggerGameState& gameState, CcgRpc::HistoryType type, PlayerState& player) {
    LogValue(gameState.Log, type, player, static_cast<int32_t>(AttributeType::Mana),
             player.QueryAttribute(AttributeType::Mana).Value);
    ServerEffectUtilities::TriggerEffectEvent(gameState, {EffectTriggerType::WhenManaChanges, &player});
}

// None, with a log line, when it is missing.
ServerCard* RequireAvatar(const TriggerGameState& gameState, const PlayerState& player, const char* action) {
    ServerCard* avatar = gameState.CardCatalog->FindAvatar(player.NetId);
    if (!avatar)
        Log::Error(std::string("Found no avatar on the avatar board in ") + action);
    return avatar;
}

// Callers check the avatar first. The item goes into the log before the damage is dealt, so that
// whatever the damage logs follows it.
void DamageAvatar(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& avatar, int32_t amount,
                  int32_t assetHash) {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DAMAGE, actingCard, assetHash);
    // This is the player who is hurt, not the owner of the acting card.
    item->set_acting_player_instance_id(avatar.OwnerNetId.Id);
    // The pointer is copied here rather than moved, because the damage below still needs the item.
    AddToLog(gameState, item);
    CardActions::Damage::StaticExecuteSingleTarget(gameState, actingCard, avatar, amount, item.get(),
                                                   CardActions::Damage::Hit::ByEffectOf(actingCard));
}

}  // namespace

// ---- Magica ----

void ModifyMana::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t amount = EvaluateValue(Amount, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target, amount);
}

// Takes a change, which may be negative, while `SetMana` takes the final value. Both go through
// `AnnounceMana`, so either way effects learn of it.
void ModifyMana::StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t amount) {
    targetPlayer.ModifyAttribute(AttributeType::Mana, amount);
    AnnounceMana(gameState, CcgRpc::ACTION_MODIFY_MANA, targetPlayer);
}

void SetMana::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t value = EvaluateValue(Value, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target, value);
}

void SetMana::StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t value) {
    targetPlayer.SetAttribute(AttributeType::Mana, value);
    AnnounceMana(gameState, CcgRpc::ACTION_SET_MANA, targetPlayer);
}

void UseRing::Execute(const PlayerActionArguments& actionArguments) const {
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, *target);
}

// Trades one use of the ring for 1 magica. Returns false, with nothing changed, when the ring
// cannot be used.
bool UseRing::StaticExecute(const TriggerGameState& gameState, PlayerState& player) {
    const PlayerAttributeQueryResult usesLeft = player.QueryAttribute(AttributeType::RingUsesLeft);
    for (const PlayerAttributeQueryResult& needed : {player.QueryAttribute(AttributeType::CanUseRing), usesLeft}) {
        // Only an attribute that is present can forbid the use; a player without it is not held
        // back by it.
        if (needed.HasAttribute && needed.Value < 1)
            return false;
    }
    // With 3 uses left the player now has 2 and cannot use the ring again until `CanUseRing` is
    // raised. Both are written before the magica is given, because that raises an event, and
    // anything answering it should find the ring already used.
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::CanUseRing, 0);
    SetAttribute::StaticExecute(gameState.Log, player, AttributeType::RingUsesLeft, usesLeft.Value - 1);
    ModifyMana::StaticExecute(gameState, player, 1);
    return true;
}

// ---- Attributes and counters ----

void SetAttribute::Execute(const PlayerActionArguments& actionArguments) const {
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState.Log, *target, AttributeName, Value);
}

// Writes and logs the value but raises no event. Magica set this way would go unnoticed by effects
// that wait for a change of it, which is what `SetMana` is for.
void SetAttribute::StaticExecute(HistoryLog* log, PlayerState& targetPlayer, AttributeType attributeName,
                                 int32_t value) {
    targetPlayer.SetAttribute(attributeName, value);
    LogValue(log, CcgRpc::ACTION_SET_PLAYER_ATTRIBUTE, targetPlayer, static_cast<int32_t>(attributeName), value);
}

void ModifyRareAttribute::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t value = EvaluateValue(Value, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList) {
        // The new value is worked out from each player's own counter, so the same amount can lead
        // to different results.
        int32_t changed = ModifyCounter(target->QueryAttribute(AttributeName).Value, ModificationType, value);
        target->SetRareAttribute(AttributeName, changed);
        // Only the log line is left out; the counter has changed all the same.
        if (!NoLogForClient)
            LogValue(actionArguments.TriggerGameState.Log, CcgRpc::ACTION_SET_PLAYER_RARE_ATTRIBUTE, *target,
                     static_cast<int32_t>(AttributeName), changed);
    }
}

void ModifyMatchStat::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t value = EvaluateValue(Value, actionArguments);
    auto index = static_cast<size_t>(StatType);
    for (PlayerState* target : actionArguments.ValidTargetList) {
        // A stat outside the player's list is passed over in silence. Nothing is logged for match
        // stats.
        if (index < target->MatchStatValues.size())
            target->MatchStatValues[index] = ModifyCounter(target->MatchStatValues[index], ModificationType, value);
    }
}

void IncrementShoutLevel::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const Card* shout = EvaluateReference(CardReference, actionArguments, gameState.CustomUiCards);
    // Only shouts have levels here. For any other card, or none, no level changes and no item is
    // logged.
    if (!shout || !shout->HasSubtype(CardSubtype::Shout))
        return;
    const int32_t cardId = shout->ResourceId.Id;
    // One item serves all targets and gets a record for each of them, so it is logged only after
    // the loop.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SET_PLAYER_ACTION_LEVEL, actionArguments.AssetHash);
    for (PlayerState* target : actionArguments.ValidTargetList) {
        target->IncrementActionLevel(cardId);
        item->set_acting_player_instance_id(target->NetId.Id);
        CcgRpc::HistoryPlayer& record = *item->add_affected_players_array() =
            HistoryPlayerDiffLogger::HistoryCreate_MinimalPlayer(*target);
        // The level is read back after the increment, so the record holds the new one.
        record.add_action_level_card_ids(cardId);
        record.add_action_level_values(target->GetActionLevel(cardId));
    }
    AddToLog(gameState, std::move(item));
}

// ---- Lanes ----

void ChangeLaneType::Execute(const PlayerActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    for (const PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(gameState.Log, *gameState.CardCatalog, *target, OldLaneType, NewLaneType);
}

void ChangeLaneType::StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                                   CardLaneType oldLaneType, CardLaneType newLaneType) {
    // The change takes no player, only the two lane types. The target matters just for the history
    // item, which is left out when no lane has changed.
    const std::vector<CcgRpc::HistoryLane> changed = cardCatalog.ChangeCreatureCardLaneTypes(oldLaneType, newLaneType);
    if (!log || changed.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LANE_TYPE_CHANGE, targetPlayer.NetId);
    item->mutable_affected_lanes_array()->Assign(changed.begin(), changed.end());
    log->AddInstant(std::move(item));
}

// ---- Health and runes ----

void DamageAvatarOfPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t amount = EvaluateValue(Amount, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard, *target, amount,
                      AssetHash);
}

void DamageAvatarOfPlayer::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                         PlayerState& targetPlayer, int32_t amount, int32_t assetHash) {
    // Amounts below 1 end here, before the avatar is looked up, so they cause neither a history
    // item nor an error about a missing avatar.
    if (amount < 1)
        return;
    if (ServerCard* avatar = RequireAvatar(gameState, targetPlayer, "DamageAvatarOfPlayer"))
        DamageAvatar(gameState, actingCard, *avatar, amount, assetHash);
}

void BreakRunesOfPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    int32_t count = EvaluateValue(NumRunes, actionArguments);
    for (PlayerState* target : actionArguments.ValidTargetList)
        StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard, *target, count,
                      AssetHash);
}

void BreakRunesOfPlayer::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                       PlayerState& targetPlayer, int32_t numRunes, int32_t assetHash) {
    // A count below 1 skips the search for the avatar, and with it the error that a missing one
    // would log.
    ServerCard* avatar = numRunes < 1 ? nullptr : RequireAvatar(gameState, targetPlayer, "BreakRunesOfPlayer");
    if (!avatar)
        return;
    // Runes break when the avatar's health falls to certain values, so the avatar is hurt down to the value of the last
    // rune to break.
    int32_t lastRune = std::max(0, targetPlayer.QueryAttribute(AttributeType::NumRunes).Value - numRunes + 1);
    // With 5 runes, 2 to break and 5 health per rune, the last to break is rune 5 - 2 + 1 = 4, so
    // the threshold is 20 and an avatar at 30 takes 10 damage. Asking for more runes than there
    // are gives 0, and the damage is then all the health that is left.
    int32_t threshold = lastRune * targetPlayer.QueryAttribute(AttributeType::RuneHealth).Value;
    // An avatar already below the threshold takes 0 instead of a negative amount.
    DamageAvatar(gameState, actingCard, *avatar, std::max(0, avatar->CurrentHealth - threshold), assetHash);
}

void HealRunes::Execute(const PlayerActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.ValidTargetList,
                  EvaluateValue(HealthGain, actionArguments), SetToAVDValue);
}

// The gain counts runes, not points of health. It is added to the present number up to the
// starting number, or, with `setRunesToAbsoluteValue`, taken as the new number itself.
void HealRunes::StaticExecute(const TriggerGameState& gameState, PlayerSpan targets, int32_t healthGain,
                              bool setRunesToAbsoluteValue) {
    healthGain = std::max(healthGain, 0);
    for (PlayerState* target : targets) {
        const PlayerAttributeQueryResult runes = target->QueryAttribute(AttributeType::NumRunes);
        const PlayerAttributeQueryResult starting = target->QueryAttribute(AttributeType::NumStartingRunes);
        // Both numbers are needed for the sums below, so a player who lacks either attribute is
        // passed over.
        if (!runes.HasAttribute || !starting.HasAttribute)
            continue;
        // With 2 runes of 5 at the start, a gain of 4 is cut to 3 and gives 5, while a gain of 1
        // gives 3. The absolute value is not cut to the starting number.
        int32_t healed =
            setRunesToAbsoluteValue ? healthGain : runes.Value + std::min(starting.Value - runes.Value, healthGain);
        // Healing never takes runes away. A player with 6 runes and 5 at the start would come out
        // at 5, and is left alone instead. An absolute value may lower the number.
        if (!setRunesToAbsoluteValue && healed <= runes.Value)
            continue;
        ServerCard* avatar = gameState.CardCatalog->FindAvatar(target->NetId);
        // Later targets are not healed either.
        if (avatar && avatar->Has(AttributeType::NoHealing))
            return avatar->FireHealingBlockedTrigger(gameState);
        // The number itself is set without a log line; the client is told through the runes lost.
        // With 5 at the start and 3 now, that is 2, and it does not go below 0 when there are more
        // than at the start.
        target->SetAttribute(AttributeType::NumRunes, healed);
        SetAttribute::StaticExecute(gameState.Log, *target, AttributeType::NumRunesLost,
                                    std::max(0, starting.Value - healed));
    }
}

// A rule may sit on the player or on the avatar. The larger value counts and they are not added: 2
// and 3 give 3.
int32_t FindRuneRule(const PlayerState& player, const ServerCard& avatar, AttributeType name) {
    return std::max(player.QueryAttribute(name).Value, avatar.QueryAttribute(name).Value);
}

// The order is the point here: first the events, then the end of enchantments that last until a
// rune breaks, then the healing. Those enchantments are thus still in place when the events are
// raised.
void AnnounceBrokenRune(const TriggerGameState& gameState, const PlayerState& player, ServerCard& avatar) {
    auto announce = [&](EffectTriggerType type) {
        ServerEffectUtilities::TriggerEffectEvent(gameState, {type, &avatar, &avatar, gameState.Players});
    };
    announce(EffectTriggerType::WhenCardBreaksRune);
    announce(EffectTriggerType::WhenBeastFormChange);
    for (ServerCard* card : gameState.CardCatalog->GatherInPlayCardList())
        card->CullExpiredEnchantments(CullEnchantmentReason::AfterRuneBreak, gameState);
    // Read after the culling, so a rule that has just expired with its enchantment no longer
    // heals.
    const int32_t healing = FindRuneRule(player, avatar, AttributeType::GainHealthFromRuneBreak);
    if (healing <= 0)
        return;
    // Kept for comparison, since healing may have no effect. The last event is raised only if
    // health has really risen.
    const int32_t before = avatar.CurrentHealth;
    CardActions::Heal::StaticExecute(
        gameState, &avatar, OneCard(&avatar),
        {.HealthGain = healing, .AssetHash = avatar.FindOverrideOrDefaultAssetHash(CardFxAction::Heal)});
    if (avatar.CurrentHealth > before)
        announce(EffectTriggerType::WhenHealthGainedOffRuneBreak);
}

}  // namespace PlayerActions
