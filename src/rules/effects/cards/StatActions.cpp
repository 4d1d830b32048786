/*
 * Changes the attributes of cards, mostly by giving them enchantments, and records the outcome for
 * the clients. The buffs take an enchantment from their content or build one from an amount or
 * from the target's stats, and pass it to Buff::StaticExecute, which attaches it, recalculates the
 * card, reports quest progress and logs. Debuffs and stacks attach theirs by themselves and share
 * Buff::LogToHistory. Stats that serve as input have to be read before the enchantment takes
 * effect, because recalculation changes them. ModifyRareAttribute uses no enchantment and writes
 * to the card directly.
 */
#include "rules/effects/cards/StatActions.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

using enum EnchantmentAttributeModificationType;

namespace CardActions {

DESCRIBE(Buff, Enchantment, IgnoreInClientLog, SanitizeRule, SimultaneousFx);
DESCRIBE(SetOnBoardStats, Enchantment, IgnoreInClientLog, SanitizeRule, SimultaneousFx);
DESCRIBE(BuffAttributeToValue, AttributeName, ModificationType, Value, EvalPerTarget, Permanent, UseItemWielderAsSelf,
         DisplayTitle, DisplayText, IgnoreInClientLog);
DESCRIBE(BuffTriggerAttributeToValue, ModificationType, Value, EvalPerTarget, Permanent, UseItemWielderAsSelf,
         DisplayTitle, DisplayText, IgnoreInClientLog, SanitizeRule, MergeFx);
DESCRIBE(BuffAttributeByAttack, ToAttributeName, ModificationType, FromAttributeName, Permanent, UseItemWielderAsSelf,
         DisplayTitle, DisplayText, IgnoreInClientLog);
DESCRIBE(BuffAttributeByHealth, ToAttributeName, ModificationType, Permanent, UseItemWielderAsSelf, DisplayTitle,
         DisplayText, IgnoreInClientLog);
DESCRIBE(BuffStatsToEqual, Direction, Permanent, DisplayTitle, DisplayText, IgnoreInClientLog);
DESCRIBE(SwapCombatStats) {}
DESCRIBE(Debuff, Enchantment, SkipLogging, SanitizeRule);
DESCRIBE(StackingBuff, Enchantment, StackCount, SanitizeRule);
DESCRIBE(StackingDebuff, Enchantment, StackCount, SanitizeRule);
DESCRIBE(DrustaneBuff, Enchantment, SanitizeRule);
DESCRIBE(ModifyRareAttribute, ModificationType, AttributeName, Value, NoLogForClient);

namespace {

using Modification = EnchantmentAttributeModification;

// Gathers what Buff::LogToHistory needs from the running effect. The acting player is the one who
// incited the effect, which need not be the owner of the self card. Under the default effect,
// targets outside the visual zones are merely refreshed.
Buff::Display MakeDisplay(const CardActionArguments& arguments, SanitizeRule sanitizeRule = SanitizeRule::Default,
                          CcgRpc::HistoryType type = CcgRpc::ACTION_BUFF, bool ignoreClientLog = false) {
    return {.ActingPlayerState = arguments.PlayerArguments.InciterPlayerState,
            .AssetHash = arguments.AssetHash,
            .OnlyFxForVisualZones = arguments.UsingDefaultFx,
            .IgnoreClientLog = ignoreClientLog,
            .SanitizeRule = sanitizeRule,
            .HistoryType = type};
}

CcgRpc::HistoryType BuffType(bool simultaneous) {
    return simultaneous ? CcgRpc::ACTION_BUFF_SIMULTANEOUS : CcgRpc::ACTION_BUFF;
}

// For actions whose content holds only the texts of an enchantment: they work out what it modifies.
template <class Action>
void ApplyBuff(const Action& action, const CardActionArguments& arguments, CardSpan targets,
               std::vector<Modification> modifications, const Buff::Display& display) {
    // All targets of one call share this enchantment, so callers whose values differ from target
    // to target must call once for each. Permanent puts it on the permanent list alone, not on
    // both lists.
    auto enchantment = Make<Enchantment>();
    enchantment->DisplayTitle = action.DisplayTitle;
    enchantment->DisplayText = action.DisplayText;
    enchantment->AttributeModifications = std::move(modifications);
    Buff::StaticExecute(arguments.TriggerGameState, arguments.CardArguments.SelfCard, targets, enchantment,
                        action.Permanent ? Buff::EnchantmentType::Permanent : Buff::EnchantmentType::Normal, display);
}

// The creature that carries an item may take the item's place in the amount.
template <class Action>
int32_t EvaluateAmount(const Action& action, const CardActionArguments& arguments) {
    // A copy, because the change of the self card holds for the amount alone: the buff still names
    // the original card as the acting one.
    CardConditionalArguments cards = arguments.CardArguments;
    // An item without a valid ItemTarget isn't carried and stays the self card.
    if (action.UseItemWielderAsSelf && cards.SelfCard && cards.SelfCard->ItemTarget.IsValid())
        cards.SelfCard = arguments.TriggerGameState.CardCatalog->FindItemBearer(*cards.SelfCard);
    return EvaluateValue(action.Value, cards, arguments.PlayerArguments, arguments.TriggerArguments,
                         *arguments.TriggerGameState.RandomGenerator);
}

template <class Action>
void BuffByAmount(const Action& action, const CardActionArguments& arguments, AttributeType attribute,
                  const Buff::Display& display) {
    // The amount is worked out and the log written once per call. With three targets,
    // EvalPerTarget gives three amounts and three log items; without it, one amount and one item
    // with three cards. The target isn't passed to the amount, so amounts differ when the value is
    // random or reads something that the buff before it has changed.
    auto apply = [&](CardSpan targets) {
        ApplyBuff(action, arguments, targets, {{action.ModificationType, attribute, EvaluateAmount(action, arguments)}},
                  display);
    };
    if (!action.EvalPerTarget)
        return apply(arguments.ValidTargetList);
    for (ServerCard* const& target : arguments.ValidTargetList)
        apply(OneCard(target));
}

// The text of an enchantment may name a card that is known only when the enchantment is given.
Ptr<const Enchantment> WithNames(const Ptr<Enchantment>& enchantment, const CardActionArguments& arguments) {
    // With no names to fill in, the content's own enchantment is shared instead of copied.
    if (enchantment->TagReferences.empty())
        return enchantment;
    // The enchantment belongs to the action, which can run again with other cards, so the names
    // found now go into a copy.
    auto named = Make<Enchantment>(*enchantment);
    for (DynamicTagReference& tag : named->TagReferences) {
        // A reference that finds no card is set to id 0, so the copy holds no reference that still
        // has to be evaluated.
        const Card* card = EvaluateReference(tag.ResourceReference, arguments, nullptr);
        tag.ResourceReference.SetToSpecificCard(card ? card->ResourceId.Id : 0);
    }
    return named;
}

}  // namespace

// ---- Buff ----

void Buff::Execute(const CardActionArguments& actionArguments) const {
    // The names are resolved once, before the first target, so all targets get the same text.
    StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                  actionArguments.ValidTargetList, WithNames(Enchantment, actionArguments), EnchantmentType::Normal,
                  MakeDisplay(actionArguments, SanitizeRule, BuffType(SimultaneousFx), IgnoreInClientLog));
}

// Copies the enchantment, since the caller still needs the text for the permanent list. Title and
// modifications stay.
static Ptr<const Enchantment> WithoutText(const Enchantment& enchantment) {
    auto silent = Make<Enchantment>(enchantment);
    silent->DisplayText = {};
    return silent;
}

// Finishes each target before the next: measure, attach, recalculate, report to quests. Triggers
// set off by one target may therefore already have run when the next one gets its enchantment. The
// log is written once, after the last target, and shows the cards as they are then.
void Buff::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                         const Ptr<const ::Enchantment>& enchantment, EnchantmentType enchantmentType,
                         const Display& display) {
    // Clients count equal texts, so a card that gets the enchantment on both lists has its text on one only.
    const Ptr<const ::Enchantment> normalEnchantment =
        enchantmentType == EnchantmentType::Both ? WithoutText(*enchantment) : enchantment;
    bool anyRevealed = false;
    for (ServerCard* target : targets) {
        const BuffQuestData before = GatherBuffQuestData(*target);
        // Normal skips this branch, Permanent skips the next one, and Both takes the two of them,
        // which gives the card two separate instances. The one on the permanent list is the one
        // that keeps the text.
        if (enchantmentType != EnchantmentType::Normal)
            target->PermanentEnchantments.push_back(Make<EnchantmentInstance>(enchantment, 1, actingCard, target));
        if (enchantmentType != EnchantmentType::Permanent) {
            // Held in a variable because the bonus buffs are worked out from the very instance
            // that was attached.
            auto instance = Make<EnchantmentInstance>(normalEnchantment, 1, actingCard, target);
            target->AddEnchantment(gameState, instance, actingCard);
            target->HandleBonusBuffs(*instance, *gameState.CardCatalog);
        }
        // The targets share log items that carry a single sanitize rule, so this is gathered over
        // the whole list.
        anyRevealed |= target->IsRevealed;
        // A buff on the permanent list alone is recalculated without the game state and the
        // triggers. For Both, one recalculation takes in the two instances, since they are
        // attached by now.
        if (enchantmentType == EnchantmentType::Permanent)
            target->RecalculateEnchantments();
        else
            target->RecalculateEnchantmentsWithTriggers(gameState, actingCard);
        // The second measurement has to follow the recalculation, or it would equal the first and
        // no quest would advance.
        ExecuteQuestEvents(before, GatherBuffQuestData(*target), gameState, actingCard, *target);
    }
    // Skips the history alone; the buffs and quest events above have taken place.
    if (display.SkipLogging)
        return;
    Display shown = display;
    // The opponent knows the card, so that there is nothing to hide.
    if (anyRevealed && shown.SanitizeRule == ::SanitizeRule::RemoveOpponent)
        shown.SanitizeRule = ::SanitizeRule::Default;
    LogToHistory(gameState, targets, shown);
}

static bool IsVisualZone(GameZoneName zone) {
    using enum GameZoneName;
    // Zones in which a buff effect can be shown. ItemBoard isn't among them, so a buffed item
    // there is refreshed without an effect when OnlyFxForVisualZones is set.
    constexpr GameZoneName VisualZones[] = {AvatarBoard, CreatureBoard, SupportBoard, Hand,
                                            View,        Prophecy,      Deathrattle};
    return std::ranges::find(VisualZones, zone) != std::end(VisualZones);
}

// Sorts the targets into two items: one that plays the buff effect and one that just brings the
// client's card data up to date.
void Buff::LogToHistory(const TriggerGameState& gameState, CardSpan targets, const Display& display) {
    if (!gameState.Log)
        return;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    HistoryItemPtr buffItem = NewHistoryItem(display.HistoryType.value_or(CcgRpc::ACTION_BUFF), display.AssetHash);
    HistoryItemPtr refreshItem = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH, display.AssetHash);
    // The list copies the pointers, not the items, so the settings reach both items. They must
    // agree in acting player, sanitize rule and log flag, as either one may end up holding all the
    // targets.
    for (const HistoryItemPtr& item : {buffItem, refreshItem}) {
        if (display.ActingPlayerState)
            item->set_acting_player_instance_id(display.ActingPlayerState->NetId.Id);
        item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(display.SanitizeRule));
        item->set_ignored_by_client_log(display.IgnoreClientLog);
    }
    for (const ServerCard* target : targets) {
        if (!display.OnlyFxForVisualZones || IsVisualZone(target->CurrentGameZoneName)) {
            AddFullCard(*buffItem, *target, catalog);
            continue;
        }
        AddFullCard(*refreshItem, *target, catalog);
        // The creature that carries a buffed item is refreshed along with it. With the default
        // effect, one carried item as the target gives a refresh item with two cards and leaves
        // the buff item empty.
        bool isCarried = target->CurrentGameZoneName == GameZoneName::ItemBoard && target->ItemTarget.IsValid();
        if (const ServerCard* bearer = isCarried ? catalog.FindItemBearer(*target) : nullptr)
            AddFullCard(*refreshItem, *bearer, catalog);
    }
    // The refresh goes first, so the card data is up to date when the effect plays. Empty items
    // are dropped: a call writes none, one or two, and none for an empty target list.
    for (const HistoryItemPtr& item : {refreshItem, buffItem}) {
        if (item->affected_cards_array_size() > 0)
            gameState.Log->AddInstant(item);
    }
}

// Both values are read for each card; ExecuteQuestEvents later picks the one that matters for its
// kind.
Buff::BuffQuestData Buff::GatherBuffQuestData(const ServerCard& target) {
    return {.MaxManaValue = target.QueryAttribute(AttributeType::MaxMana).Value,
            .ManaCostValue = target.QueryAttribute(AttributeType::ManaCost).Value};
}

void Buff::ExecuteQuestEvents(const BuffQuestData& beforeBuff, const BuffQuestData& afterBuff,
                              const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard) {
    // An avatar counts when its maximum mana rises, another card when its cost falls. The size of
    // the change doesn't matter: a cost that goes from 5 to 2 counts 1, and one that goes up
    // counts nothing.
    if (targetCard.HasSubtype(CardSubtype::Avatar)) {
        if (beforeBuff.MaxManaValue < afterBuff.MaxManaValue)
            ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::MaxMagicaBuffCount, gameState, actingCard,
                                                        &targetCard, 1);
    } else if (afterBuff.ManaCostValue < beforeBuff.ManaCostValue) {
        // With no acting card, the target stands in for it. The avatar branch passes the missing
        // card on as it is.
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::ReduceMagicaCostCount, gameState,
                                                    actingCard ? actingCard : &targetCard, &targetCard, 1);
    }
}

void SetOnBoardStats::Execute(const CardActionArguments& actionArguments) const {
    // Goes on both lists, so the card holds a permanent instance with the text and a normal one
    // without it.
    Buff::StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                        actionArguments.ValidTargetList, Enchantment, Buff::EnchantmentType::Both,
                        MakeDisplay(actionArguments, SanitizeRule, BuffType(SimultaneousFx), IgnoreInClientLog));
}

// ---- Buffs by an amount ----

void BuffAttributeToValue::Execute(const CardActionArguments& actionArguments) const {
    BuffByAmount(*this, actionArguments, AttributeName,
                 MakeDisplay(actionArguments, SanitizeRule::Default, CcgRpc::ACTION_BUFF, IgnoreInClientLog));
}

void BuffTriggerAttributeToValue::Execute(const CardActionArguments& actionArguments) const {
    // The content names no attribute: it comes from the trigger that set this off, so the action
    // works only under a trigger that supplies one.
    AttributeType attribute = actionArguments.TriggerArguments.TriggerAttribute;
    if (attribute == AttributeType::None) {
        const ServerCard* self = actionArguments.CardArguments.SelfCard;
        Log::Error("BuffTriggerAttributeToValue has no trigger attribute (self card) " +
                   (self ? self->GetCardName() : "lane?"));
        return;
    }
    CcgRpc::HistoryType type = BuffType(MergeFx);
    // Keywords are announced under history types of their own. MergeFx picks the simultaneous
    // variant in either family, so there are four possible types.
    if (EnchantmentUtilities::IsKeywordEnchantment(attribute))
        type = MergeFx ? CcgRpc::ACTION_GAIN_KEYWORDS_SIMULTANEOUS : CcgRpc::ACTION_GAIN_KEYWORDS;
    BuffByAmount(*this, actionArguments, attribute,
                 MakeDisplay(actionArguments, SanitizeRule, type, IgnoreInClientLog));
}

// ---- Buffs by the target's own stats ----

void BuffAttributeByAttack::Execute(const CardActionArguments& actionArguments) const {
    // Each target gets an enchantment with its own attack as a fixed number, so later changes of
    // attack don't alter it. Targets with attack 2 and 5 get the values 2 and 5 and are logged as
    // two items.
    for (ServerCard* const& target : actionArguments.ValidTargetList)
        ApplyBuff(*this, actionArguments, OneCard(target),
                  {{ModificationType, ToAttributeName, target->QueryAttribute(AttributeType::Attack).Value}},
                  MakeDisplay(actionArguments, SanitizeRule::Default, CcgRpc::ACTION_BUFF, IgnoreInClientLog));
}

void BuffAttributeByHealth::Execute(const CardActionArguments& actionArguments) const {
    // Current health is used, so damage counts: a creature with a maximum of 6 and 4 left gives 4.
    for (ServerCard* const& target : actionArguments.ValidTargetList)
        ApplyBuff(*this, actionArguments, OneCard(target), {{ModificationType, ToAttributeName, target->CurrentHealth}},
                  MakeDisplay(actionArguments, SanitizeRule::Default, CcgRpc::ACTION_BUFF, IgnoreInClientLog));
}

static std::vector<Modification> MakeStatsEqual(const ServerCard& target, BuffStatsToEqual::BuffDirection direction) {
    int32_t attack = target.QueryAttribute(AttributeType::Attack).Value;
    int32_t health = target.CurrentHealth;
    // A buff that changes nothing is shown all the same.
    if (attack == health)
        return {};
    // Health follows attack when attack is the wanted one of the two, else attack follows health.
    // For attack 5 and health 3, Highest sets the maximum health to 5 and Lowest sets attack to 3.
    // For attack 2 and health 6, Highest sets attack to 6 and Lowest sets the maximum health to 2.
    bool followsAttack = (attack > health) == (direction == BuffStatsToEqual::BuffDirection::Highest);
    return {followsAttack ? Modification(Set, AttributeType::MaxHealth, attack)
                          : Modification(Set, AttributeType::Attack, health)};
}

void BuffStatsToEqual::Execute(const CardActionArguments& actionArguments) const {
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    for (ServerCard* const& target : actionArguments.ValidTargetList) {
        const int32_t attack = target->QueryAttribute(AttributeType::Attack).Value;
        // With attack 5, health 3 and a maximum of 7, Highest heals to 5. With a maximum of 4,
        // healing can't reach 5, so a buff sets the maximum instead. Lowest takes the buff in all
        // cases.
        const bool isHealed = Direction == BuffDirection::Highest && target->CurrentHealth < attack &&
                              attack <= target->QueryAttribute(AttributeType::MaxHealth).Value;
        // The creature only lacks health, and its maximum allows as much as is wanted: the maximum stays.
        if (isHealed)
            Heal::StaticExecute(actionArguments.TriggerGameState, self, OneCard(target),
                                {.HealthGain = attack,
                                 .HealToAbsoluteValue = true,
                                 .AssetHash = ServerCard::FindOverrideOrDefaultAssetHash(self, CardFxAction::Heal)});
        else
            ApplyBuff(*this, actionArguments, OneCard(target), MakeStatsEqual(*target, Direction),
                      MakeDisplay(actionArguments, SanitizeRule::Default, CcgRpc::ACTION_BUFF, IgnoreInClientLog));
    }
}

void SwapCombatStats::Execute(const CardActionArguments& actionArguments) const {
    for (ServerCard* const& target : actionArguments.ValidTargetList) {
        auto swap = Make<Enchantment>();
        // The swap goes on both lists below, and this flag keeps the permanent instance from
        // outlasting the creature's stay on the board.
        swap->PermanentExpiresOnLeavingBoard = true;
        swap->ResetWoundedState = true;
        // Both numbers are read before the enchantment is attached; read afterwards, the second
        // would see the attack that was just swapped in. A creature with attack 2 and 5 health
        // left out of 7 gets attack 5 and a maximum health of 2.
        swap->AttributeModifications = {
            {Set, AttributeType::Attack, target->CurrentHealth},
            {Set, AttributeType::MaxHealth, target->QueryAttribute(AttributeType::Attack).Value}};
        Buff::StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard, OneCard(target),
                            swap, Buff::EnchantmentType::Both, MakeDisplay(actionArguments));
    }
}

// ---- Debuff ----

static bool Lowers(const Enchantment& enchantment, AttributeType attribute, int32_t current) {
    // A Set lowers when its value is below the current one, any other type when its value is
    // negative. With a current value of 3, Set 1 and Add -1 lower, while Set 3 and Add 2 don't.
    // One such modification is enough.
    return std::ranges::any_of(enchantment.AttributeModifications, [&](const Modification& modification) {
        return modification.AttributeName == attribute &&
               modification.Value < (modification.ModificationType == Set ? current : 0);
    });
}

// What the acting player's avatar adds to each curse; none when it adds nothing.
static Ptr<Enchantment> AmplifyCurse(const Enchantment& curse, int32_t attack, int32_t health,
                                     const CardActionArguments& arguments) {
    // The bonus comes from the avatar of the effect's own player, not of the target's owner.
    // Without a player or an avatar it is 0.
    const PlayerState* player = arguments.PlayerArguments.SelfPlayerState;
    const ServerCard* avatar = player ? arguments.TriggerGameState.CardCatalog->FindAvatar(player->NetId) : nullptr;
    int32_t bonus = avatar ? avatar->QueryAttribute(AttributeType::CurseAmplificationTracker).Value : 0;
    if (bonus <= 0)
        return nullptr;
    auto extra = Make<Enchantment>();
    // The extra part has to end under the same conditions as the curse, or it would outlast it.
    EnchantmentUtilities::CopyExpirationFlags(curse, *extra);
    // Each stat is judged by itself, so the bonus deepens just what the curse lowers. With a bonus
    // of 2, a curse of -1 maximum health alone gains another -2 maximum health and leaves attack
    // as it is.
    if (Lowers(curse, AttributeType::MaxHealth, health))
        extra->AttributeModifications.emplace_back(Add, AttributeType::MaxHealth, -bonus);
    if (Lowers(curse, AttributeType::Attack, attack))
        extra->AttributeModifications.emplace_back(Add, AttributeType::Attack, -bonus);
    // A curse that lowers neither stat, such as one that takes away something else, gets no extra
    // enchantment.
    return extra->AttributeModifications.empty() ? nullptr : extra;
}

void Debuff::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Worked out for each target from its stats before the curse takes effect. Afterwards, a
        // curse that sets attack to 1 would be compared with an attack of 1 and no longer count as
        // lowering.
        Ptr<::Enchantment> extra = AmplifyCurse(*Enchantment, target->QueryAttribute(AttributeType::Attack).Value,
                                                target->CurrentHealth, actionArguments);
        auto instance = Make<EnchantmentInstance>(Enchantment, 1, self, target);
        target->AddEnchantment(gameState, instance, self);
        // A second enchantment with one stack, tied to the curse by the SourceId of its instance.
        // That is why the curse's instance is created first and kept.
        if (extra)
            target->AddEnchantment(
                gameState, Make<EnchantmentInstance>(extra, 1, EnchantmentSource(0, instance->SourceId), target), self);
        // Comes after both parts are attached, so this recalculation and its triggers take in the
        // curse together with its extra.
        target->RecalculateEnchantmentsWithTriggers(gameState, self);
    }
    if (!SkipLogging)
        Buff::LogToHistory(gameState, actionArguments.ValidTargetList, MakeDisplay(actionArguments, SanitizeRule));
}

// ---- Stacks ----

void StackingBuff::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Evaluated once, so all targets get the same number of stacks. A count below 1 ends the
    // action without a log entry.
    int32_t stacks = EvaluateValue(StackCount, actionArguments);
    if (stacks < 1)
        return;
    for (ServerCard* target : actionArguments.ValidTargetList)
        StaticExecuteSingleTarget(gameState, actionArguments.CardArguments.SelfCard, *target, Enchantment, stacks);
    Buff::LogToHistory(gameState, actionArguments.ValidTargetList, MakeDisplay(actionArguments, SanitizeRule));
}

void StackingBuff::StaticExecuteSingleTarget(const TriggerGameState& triggerGameState, ServerCard* actingCard,
                                             ServerCard& validTarget, const Ptr<const ::Enchantment>& enchantment,
                                             int32_t stackCount) {
    // Follows the steps of Buff::StaticExecute for the normal list, with a stack count, and leaves
    // the logging to the caller, who can then put all targets in one item. The stack count isn't
    // checked here; both callers in this file pass at least 1.
    const Buff::BuffQuestData before = Buff::GatherBuffQuestData(validTarget);
    // The instance gets the acting card's CardId as its source, or 0 when there is no acting card.
    auto instance =
        Make<EnchantmentInstance>(enchantment, stackCount, actingCard ? actingCard->CardId : 0, &validTarget);
    validTarget.AddEnchantment(triggerGameState, instance, actingCard);
    validTarget.HandleBonusBuffs(*instance, *triggerGameState.CardCatalog);
    validTarget.RecalculateEnchantmentsWithTriggers(triggerGameState, actingCard);
    Buff::ExecuteQuestEvents(before, Buff::GatherBuffQuestData(validTarget), triggerGameState, actingCard, validTarget);
}

void StackingDebuff::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    int32_t stacks = EvaluateValue(StackCount, actionArguments);
    if (stacks < 1)
        return;
    // Unlike a curse, this is never amplified.
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Bonus buffs and quest events belong to the buffs and have no part here.
        target->AddEnchantment(gameState, Make<EnchantmentInstance>(Enchantment, stacks, self, target), self);
        target->RecalculateEnchantmentsWithTriggers(gameState, self);
    }
    Buff::LogToHistory(gameState, actionArguments.ValidTargetList, MakeDisplay(actionArguments, SanitizeRule));
}

void DrustaneBuff::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Collects the cards that really got stacks, so targets without keywords don't appear in the
    // log.
    CardList buffed;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Counted before the buff, so a keyword that the enchantment itself may bring isn't
        // included. A card with two keywords gets one instance with two stacks.
        auto keywords = static_cast<int32_t>(EnchantmentUtilities::GetKeywordsOnCard(*target).size());
        if (keywords == 0)
            continue;
        buffed.push_back(target);
        StackingBuff::StaticExecuteSingleTarget(gameState, actionArguments.CardArguments.SelfCard, *target, Enchantment,
                                                keywords);
    }
    // If no target had a keyword, the list is empty and nothing is logged.
    Buff::LogToHistory(gameState, buffed, MakeDisplay(actionArguments, SanitizeRule));
}

// ---- ModifyRareAttribute ----

void ModifyRareAttribute::Execute(const CardActionArguments& actionArguments) const {
    // The operand is evaluated once for all targets, while the result is worked out from each
    // target's own current value.
    int32_t value = EvaluateValue(Value, actionArguments);
    // Written straight to the card: there is no enchantment that could expire, and no
    // recalculation or trigger follows here.
    for (ServerCard* target : actionArguments.ValidTargetList)
        target->SetRareAttribute(AttributeName,
                                 ModifyCounter(target->QueryAttribute(AttributeName).Value, ModificationType, value));
    // The refresh brings the new value to the clients but is kept out of their visible log. With
    // the flag set, not even the refresh is sent.
    if (!NoLogForClient)
        HistoryLoggingUtilities::LogFullCardRefresh(actionArguments.TriggerGameState, actionArguments.ValidTargetList,
                                                    ClientLog::Ignores);
}

}  // namespace CardActions
