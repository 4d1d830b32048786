/*
 * Carries out the effects that heal, destroy, banish, freeze, silence, ward and cover cards. The
 * Execute methods unpack the arguments of an effect and pass them to static functions, which take
 * plain cards and values so that they can also be called without an effect object. Those functions
 * change the game state first and write history items only when the game state has a log, so the
 * rules run the same with or without one. Destroying works in two steps: the victims are killed
 * one by one, then discarded together. Devour hands on keywords before it ends in Destroy, and
 * Consume is a banishing with its own history type and triggers.
 */
#include "rules/effects/cards/HealthAndRemovalActions.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/KeywordActions.h"
#include "rules/effects/conditions/CardRelationTests.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace CardActions {

DESCRIBE(Heal, HealthGain, FullHeal, HealToAVDValue, DrainFxSelector);
DESCRIBE(Destroy, Sacrifice);
DESCRIBE(Devour) {}
DESCRIBE(Banish, VisualizeHiddenCards, SkipClientMoveFx, IgnoreInClientLog);
DESCRIBE(Consume) {}
DESCRIBE(Freeze, PermanentFreeze, Type);
DESCRIBE(Silence) {}
DESCRIBE(Ward) {}
DESCRIBE(Cover, MultipleTurns);
DESCRIBE(RemoveCover) {}

// Changes each card that `change` accepts, then shows those cards as they are now.
template <class Change>
static void ChangeAndShow(const TriggerGameState& gameState, CardSpan targets, CcgRpc::HistoryType type,
                          int32_t assetHash, Change change) {
    // The item is built even without a log, but it then stays empty, so the size test below also
    // keeps the null log from being used.
    HistoryItemPtr item = NewHistoryItem(type, assetHash);
    for (ServerCard* target : targets) {
        // The change has to come first in this condition: with the log tested first, nothing would
        // be changed in a game without a log.
        if (change(*target) && gameState.Log)
            AddFullCard(*item, *target, *gameState.CardCatalog);
    }
    if (item->affected_cards_array_size() > 0)
        gameState.Log->AddInstant(std::move(item));
}

// ---- Heal ----

void Heal::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // A negative value becomes 0 here, so a heal can't turn into damage.
    const int32_t amount = std::max(0, EvaluateValue(HealthGain, actionArguments));
    // Without a selector nobody is drained; an empty list would find every card.
    ServerCard* drainFxCard = DrainFxSelector.empty()
                                  ? nullptr
                                  : CardConditionals::FindFirstSelected(
                                        DrainFxSelector, gameState.CardCatalog->GatherCardList(), actionArguments);
    StaticExecute(gameState, actionArguments.CardArguments.SelfCard, actionArguments.ValidTargetList,
                  {.HealthGain = amount,
                   .FullHeal = FullHeal,
                   .HealToAbsoluteValue = HealToAVDValue,
                   .AssetHash = actionArguments.AssetHash,
                   .DrainFxCard = drainFxCard});
}

// Answers how much to add before doubling, and may be negative; the caller raises that to 0.
// Healing to a value of 5 gives 2 for a card at 3 health, and -2, thus nothing, for a card at 7.
static int32_t FindMissingHealth(const ServerCard& target, const Heal::Healing& healing) {
    if (!healing.FullHeal)
        return healing.HealthGain - (healing.HealToAbsoluteValue ? target.CurrentHealth : 0);
    // The whole maximum may be added: health never goes beyond it.
    if (CardAttributeQueryResult maxHealth = target.QueryAttribute(AttributeType::MaxHealth); maxHealth.HasAttribute)
        return maxHealth.Value;
    // Without a maximum the starting health is the goal: a start of 6 and a current health of 4
    // give 2. A card that has neither attribute gets the plain HealthGain, even though a full heal
    // was asked for.
    CardAttributeQueryResult startingHealth = target.QueryAttribute(AttributeType::StartingHealth);
    return startingHealth.HasAttribute ? startingHealth.Value - target.CurrentHealth : healing.HealthGain;
}

// Each card is healed, logged and announced before the next one is touched, so what the trigger of
// the first card causes can already affect the healing of the second.
void Heal::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                         const Healing& healing) {
    for (ServerCard* target : targets) {
        const int32_t amount = ScaleFor(*target, std::max(0, FindMissingHealth(*target, healing)));
        // The answer is what was really gained, which can be less than the amount. A full heal of
        // a card at 5 with a maximum of 8 asks for 8 and gains 3, and the trigger below carries
        // the 3.
        const int32_t increase = target->ModifyCurrentHealth(amount, actingCard, gameState);
        // A card that gained nothing leaves no history item and sets off no trigger.
        if (increase < 1)
            continue;
        if (gameState.Log) {
            HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_HEAL, healing.AssetHash);
            ShowHealth(*item, *target, *gameState.CardCatalog);
            // With a drained card the item shows health flowing from it to the healed one: the
            // drained card goes into the target field, the healed card into the drain target
            // field.
            if (healing.DrainFxCard) {
                item->set_target_card_net_uid(healing.DrainFxCard->NetUid.Id);
                item->set_drain_target_card_net_uid(target->NetUid.Id);
            }
            // Logged before the trigger fires, so that the heal stands in the history ahead of its
            // consequences.
            gameState.Log->AddInstant(std::move(item));
        }
        ServerEffectUtilities::TriggerEffectEvent(
            gameState, {EffectTriggerType::WhenCardIsHealed, actingCard, target, gameState.Players, increase});
    }
}

// Each point of DoubleHealing doubles once more: 3 healing with a value of 2 becomes 12. The lower
// bound of 0 matters too, since a shift by a negative count is undefined.
int32_t Heal::ScaleFor(const ServerCard& target, int32_t healing) {
    // Ten doublings of anything are more than any card can hold.
    return healing << std::clamp(target.QueryAttribute(AttributeType::DoubleHealing).Value, 0, 10);
}

// ---- Destroy ----

void Destroy::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const CardList& targets = actionArguments.ValidTargetList;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    // A card that was made to destroy itself is the victim of the one that did this to it.
    ServerCard* giver = self && std::ranges::find(targets, self) != targets.end()
                            ? FindGiver(*self, *this, *gameState.CardCatalog)
                            : nullptr;
    // Without a giver the card itself stays the acting one. It may also be null, when no card is
    // behind the effect.
    StaticExecute(gameState, targets, giver ? giver : self, actionArguments.AssetHash,
                  Sacrifice ? Death::Sacrificed : Death::Destroyed);
}

// False when the card does not die. Otherwise it and its items are to be discarded.
static bool KillCard(const TriggerGameState& gameState, ServerCard& target, ServerCard* actingCard,
                     Destroy::Death death, CardList& discards) {
    // A card that refuses to die keeps its Sacrificed mark as it was, causes no slay and stays out
    // of the discards, together with its items.
    if (!target.Kill(gameState, actingCard))
        return false;
    // Set before the slay trigger, so that whatever reacts to it can already tell a sacrifice from
    // a destruction.
    target.Sacrificed = death == Destroy::Death::Sacrificed;
    // Only a death on the board counts as a slay. The zone can be tested here because the card is
    // not moved until the discard, after the killing is done.
    if (target.CurrentGameZoneType == GameZoneType::Board)
        ServerEffectUtilities::TriggerSlay(gameState, actingCard, target);
    discards.push_back(&target);
    // The items follow their bearer in the list, so they are discarded in the same batch and get
    // their own finished trigger.
    std::ranges::copy(gameState.CardCatalog->GatherItemsOf(target), std::back_inserter(discards));
    return true;
}

// Moves the dead cards away in one batch and only then announces each of them, so the first
// WhenDestroyIsFinished already finds the whole batch discarded. An empty list does nothing, which
// also makes the use of its first card below valid.
static void DiscardDestroyed(const TriggerGameState& gameState, const CardList& discards, ServerCard* actingCard,
                             int32_t assetHash) {
    if (discards.empty())
        return;
    const std::string& name = discards.front()->GetCardName();
    try {
        DiscardUtilities::DiscardCards(gameState, discards, assetHash);
        for (ServerCard* card : discards)
            ServerEffectUtilities::TriggerEffectEvent(
                gameState, {EffectTriggerType::WhenDestroyIsFinished, actingCard, card, gameState.Players});
    } catch (...) {
        // The first card stands for the whole batch in this line. The error is only noted here and
        // thrown on, so the caller still has to deal with it.
        Log::Error(actingCard ? Format("CardAction.Destroy Discard failed with Self {0} Target {1}",
                                       actingCard->GetCardName(), name)
                              : Format("CardAction.Destroy Discard failed with Lane, Target {0}", name));
        throw;
    }
}

// A zone that can't be found counts as hidden.
static bool IsPublic(const ServerCard& card, const ServerCardCatalog& catalog) {
    const GameZone* zone = catalog.FindGameZone(card.OwnerNetId, card.CurrentGameZoneName);
    return zone && zone->Visibility == GameZone::VisibilityRule::Public;
}

// Kills all targets before the first one is discarded, so cards that die together are still in
// their places while the others are being killed. The history item about the deaths is added
// between the two steps and thus precedes the moves.
void Destroy::StaticExecute(const TriggerGameState& gameState, CardSpan targets, ServerCard* actingCard,
                            int32_t assetHash, Death death) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    // An item acts by the hand of its bearer.
    const ServerCard* bearer = actingCard ? catalog.FindDynamicCard(actingCard->ItemTarget) : nullptr;
    // The bearer is shown as the acting card, but the effect asset is still looked up on the item
    // itself.
    HistoryItemPtr item =
        NewHistoryItem(CcgRpc::ACTION_PRE_DESTROY, bearer ? bearer : actingCard,
                       ServerCard::FindOverrideOrDefaultAssetHash(actingCard, CardFxAction::PreDestroy));

    CardList discards;
    for (ServerCard* target : targets) {
        // KillCard must stand before the log test, or no card would die in a game without a log.
        if (!KillCard(gameState, *target, actingCard, death, discards) || !gameState.Log)
            continue;
        if (IsPublic(*target, catalog)) {
            AddMinimalCard(*item, *target, catalog);
        } else {
            // A card from a hidden zone is written in full, and the rule below lets all players
            // see it. The rule belongs to the item, so one such card sets it for the whole group.
            AddFullCard(*item, *target, catalog);
            item->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
        }
    }
    if (item->affected_cards_array_size() > 0)
        gameState.Log->AddInstant(std::move(item));
    DiscardDestroyed(gameState, discards, actingCard, assetHash);
}

// Does the same killing and discarding for one card, but adds no ACTION_PRE_DESTROY item. If the
// card does not die, the list stays empty and nothing is discarded.
void Destroy::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard,
                                        ServerCard* actingCard, int32_t assetHash, Death death) {
    CardList discards;
    KillCard(gameState, targetCard, actingCard, death, discards);
    DiscardDestroyed(gameState, discards, actingCard, assetHash);
}

// ---- Devour ----

ServerCard* Devour::ChooseHeir(const CardList& dragons, const std::vector<AttributeType>& keywords,
                               RandomIntegerGenerator& generator) {
    // Holds the dragons that share the highest gain so far. With gains of 1, 2 and 2 the first one
    // enters, the second clears the list and enters, the third joins it, and the draw is between
    // the last two. If no dragon gains anything, all of them stay in the draw.
    CardList best;
    size_t most = 0;
    for (ServerCard* dragon : dragons) {
        size_t gain = EnchantmentUtilities::GetPossibleNewKeywordsFromList(*dragon, keywords).size();
        if (gain > most)
            best.clear();
        if (gain >= most)
            best.push_back(dragon);
        most = std::max(most, gain);
    }
    return DrawOne(best, generator);
}

// Each victim leaves its keywords to one dragon in the hand of the acting card's owner. This
// happens before the destruction, while the victims still have their keywords. Without an acting
// card there are no dragons, but the victims are destroyed all the same.
void Devour::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    auto isDragon = [](const ServerCard& card) { return card.HasSubtype(CardSubtype::Dragon); };
    CardList dragons =
        self ? gameState.CardCatalog->GatherCardsInZone(isDragon, self->OwnerNetId, GameZoneName::Hand) : CardList();
    // This selector tells CopyKeyword where the keywords come from. It works by role, so the
    // victim has to be entered as DecisionTargetCard below.
    auto isVictim = Make<CardConditionals::CardRoleType>();
    isVictim->Role = CardRole::DecisionTarget;

    for (ServerCard* victim : actionArguments.ValidTargetList) {
        std::vector<AttributeType> keywords = EnchantmentUtilities::GetKeywordsOnCard(*victim);
        // Skips only the bequest; the victim is still destroyed after the loop. It also keeps
        // ChooseHeir from drawing from an empty list.
        if (dragons.empty() || keywords.empty())
            continue;
        // A copy for each victim, so that the changed target and roles don't reach the original
        // arguments, whose target list is still being walked and is needed for the destruction.
        CardActionArguments bequest = actionArguments;
        // The heir is chosen anew for each victim, so two victims may enrich different dragons.
        bequest.ValidTargetList = {ChooseHeir(dragons, keywords, *gameState.RandomGenerator)};
        bequest.CardArguments = {.CardCatalog = gameState.CardCatalog,
                                 .SelfCard = self,
                                 .InciterCard = self,
                                 .EventTargetCard = victim,
                                 .DecisionTargetCard = victim};
        CopyKeyword::StaticExecute(keywords, bequest, {isVictim}, {}, {});
    }
    // All victims go in one call after the last bequest, so that they die as one group.
    Destroy::StaticExecute(gameState, actionArguments.ValidTargetList, self, -1, Destroy::Death::Destroyed);
}

// ---- Banish ----

void Banish::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments, actionArguments.ValidTargetList, CcgRpc::ACTION_BANISH,
                  {.VisualizeHiddenCards = VisualizeHiddenCards,
                   .SkipClientMoveFx = SkipClientMoveFx,
                   .IgnoreInClientLog = IgnoreInClientLog});
}

// False, with a log line, when the card stays.
static bool MoveToBanishedZone(const TriggerGameState& gameState, ServerCard& target, const ServerCard* self) {
    // The card goes to the Purgatory of its own owner, whoever banished it.
    if (gameState.CardCatalog->MoveCard(gameState, target, {target.OwnerNetId, GameZoneType::Purgatory}))
        return true;
    Log::Error(Format("{0} failed to banish target {1}", self ? self->GetCardName() : "lane", target.GetCardName()));
    return false;
}

// Fires the trigger and counts 1 towards the quest for one card at a time, so the quest progress
// for a card comes after its trigger and before the next card.
static void AnnounceConsumed(const TriggerGameState& gameState, ServerCard* consumer, const CardList& consumed) {
    for (ServerCard* card : consumed) {
        ServerEffectUtilities::TriggerEffectEvent(
            gameState, {EffectTriggerType::WhenCardConsumes, consumer, card, gameState.Players});
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::ConsumeCount, gameState, consumer, card, 1);
    }
}

// Fills two history items side by side: one tells of the banishing itself, the other of the card
// moves that follow from it. Both are added only if at least one card really moved.
void Banish::StaticExecute(const ActionArguments& arguments, CardSpan validTargets, CcgRpc::HistoryType historyType,
                           const Display& display) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    ServerCard* self = arguments.CardArguments.SelfCard;
    HistoryItemPtr banishItem = NewHistoryItem(historyType, self, arguments.AssetHash);
    // Without an acting card, or when the move effect is to be skipped, -1 stands in for the
    // asset.
    HistoryItemPtr moveItem = NewHistoryItem(
        CcgRpc::ACTION_MOVE_CARDS, self,
        self && !display.SkipClientMoveFx ? self->FindOverrideOrDefaultAssetHash(CardFxAction::ActionMoveCard) : -1);
    banishItem->set_ignored_by_client_log(display.IgnoreInClientLog);
    moveItem->set_ignored_by_client_log(display.IgnoreInClientLog);
    if (display.VisualizeHiddenCards)
        banishItem->set_sanitize_rule(CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
    if (const PlayerState* player = arguments.PlayerArguments.SelfPlayerState)
        banishItem->set_acting_player_instance_id(player->NetId.Id);

    CardList banished;
    for (ServerCard* target : validTargets) {
        // A card that could not be moved is left out of everything that follows: its items stay,
        // it is not logged, and it does not count as consumed.
        if (!MoveToBanishedZone(gameState, *target, self))
            continue;
        banished.push_back(target);
        if (gameState.Log) {
            CcgRpc::HistoryCard& card =
                (display.VisualizeHiddenCards ? AddFullCard : AddMinimalCard)(*banishItem, *target, catalog);
            // Set before the copy on the next line, so that both history items carry the id.
            card.set_card_id(target->CardId);
            *moveItem->add_affected_cards_array() = card;
        }
        // Items don't follow their bearer into Purgatory; they are moved to the deathrattle zone
        // instead. They appear only among the moves, since they were not banished themselves.
        for (ServerCard* item : catalog.GatherItemsOf(*target)) {
            catalog.MoveToDeathrattle(gameState, item);
            if (gameState.Log)
                AddFullCard(*moveItem, *item, catalog);
        }
    }
    if (gameState.Log && !banished.empty()) {
        // The deck counts are compared after all moves and must be written before the item is
        // handed over to the log below.
        gameState.Log->PlayerDiffLogger.DiffDeckCountsAndAddToHistoryItem(gameState.Players, catalog, *moveItem);
        gameState.Log->AddInstant(std::move(banishItem));
        gameState.Log->AddInstant(std::move(moveItem));
    }
    // The consume triggers wait until the history items are in the log, so that their effects are
    // recorded after the consuming. They need only the banished list, so they fire without a log
    // as well.
    if (historyType == CcgRpc::ACTION_CONSUME)
        AnnounceConsumed(gameState, self, banished);
}

void Consume::Execute(const CardActionArguments& actionArguments) const {
    Banish::StaticExecute(actionArguments, actionArguments.ValidTargetList, CcgRpc::ACTION_CONSUME,
                          {.VisualizeHiddenCards = true});
}

// ---- Freeze, Silence ----

void Freeze::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                  actionArguments.ValidTargetList, Type, actionArguments.AssetHash, PermanentFreeze);
}

// Cards that CanFreeze turns down are neither changed nor shown. If it turns down all of them, no
// history item is added.
void Freeze::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                           FreezeType freezeType, int32_t assetHash, bool isPermanent) {
    ChangeAndShow(gameState, targets, CcgRpc::ACTION_FREEZE, assetHash, [&](ServerCard& target) {
        if (!CanFreeze(target, isPermanent))
            return false;
        target.Freeze(isPermanent, gameState, actingCard, freezeType);
        return true;
    });
}

void Freeze::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                       ServerCard& targetCard, FreezeType freezeType, int32_t assetHash,
                                       bool isPermanent) {
    // Going through the list version keeps the same test and the same logging for a single card.
    StaticExecute(gameState, actingCard, OneCard(&targetCard), freezeType, assetHash, isPermanent);
}

// A frozen card can't be frozen again for a limited time, but a permanent freeze may still be laid
// over the present one. Immunity stops both kinds.
bool Freeze::CanFreeze(const ServerCard& targetCard, bool isPermanent) {
    return !targetCard.Has(AttributeType::ImmuneToFreeze) && (isPermanent || !targetCard.Has(AttributeType::Freeze));
}

void Silence::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                  actionArguments.ValidTargetList, actionArguments.PlayerArguments.SelfPlayerState,
                  actionArguments.AssetHash);
}

// The history item shows the cards right after the silencing, before the auras are recalculated.
void Silence::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                            PlayerState* currentPlayer, int32_t assetHash) {
    ChangeAndShow(gameState, targets, CcgRpc::ACTION_SILENCE, assetHash, [&](ServerCard& target) {
        if (target.Has(AttributeType::ImmuneToSilence))
            return false;
        target.Silence(gameState, actingCard);
        return true;
    });
    // Done once after all targets, because a silenced card may have been the source of an aura
    // that others still carry. It also runs when no target was silenced.
    EnchantmentUtilities::RecalculateAuras(gameState, currentPlayer);
}

void Silence::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                        ServerCard& targetCard, PlayerState* currentPlayer, int32_t assetHash) {
    StaticExecute(gameState, actingCard, OneCard(&targetCard), currentPlayer, assetHash);
}

// ---- Ward, Cover ----

void Ward::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                  actionArguments.ValidTargetList);
}

// One refresh after the loop shows all targets with their new state, instead of an entry for each
// ward.
void Ward::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets) {
    for (ServerCard* target : targets)
        target->AddWard(gameState, actingCard);
    HistoryLoggingUtilities::LogFullCardRefresh(gameState, targets, ClientLog::Tells);
}

void Ward::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                     ServerCard& targetCard) {
    StaticExecute(gameState, actingCard, OneCard(&targetCard));
}

void Cover::Execute(const CardActionArguments& actionArguments) const {
    // The flag is turned round here: a cover that is not meant for multiple turns expires at the
    // start of a turn.
    StaticExecute(actionArguments.TriggerGameState, actionArguments.CardArguments.SelfCard,
                  actionArguments.ValidTargetList, !MultipleTurns, actionArguments.AssetHash);
}

void Cover::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                          bool expireAtStartOfTurn, int32_t assetHash) {
    // The cover is added before the log is looked at, so the early return below skips only the
    // history.
    for (ServerCard* target : targets)
        target->AddCover(gameState, actingCard, {.ExpiresAtStartOfTurn = expireAtStartOfTurn});
    if (!gameState.Log || targets.empty())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_COVER, assetHash);
    for (const ServerCard* target : targets) {
        // Asked after AddCover, so a card that is not protected in spite of it is not shown as
        // covered.
        if (target->ProtectedByCover())
            AddMinimalCard(*item, *target, *gameState.CardCatalog);
    }
    gameState.Log->AddInstant(std::move(item));
}

void Cover::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard,
                                      bool expireAtStartOfTurn, int32_t assetHash) {
    targetCard.AddCover(gameState, actingCard, {.ExpiresAtStartOfTurn = expireAtStartOfTurn});
    // The cover has been added by now; only the history item depends on the log and on the card
    // being protected.
    if (!gameState.Log || !targetCard.ProtectedByCover())
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_COVER, assetHash);
    AddMinimalCard(*item, targetCard, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

void RemoveCover::Execute(const CardActionArguments& actionArguments) const {
    StaticExecute(actionArguments.TriggerGameState, actionArguments.ValidTargetList);
}

// The cover is taken from all targets first, then one refresh shows them without it.
void RemoveCover::StaticExecute(const TriggerGameState& gameState, CardSpan targets) {
    for (ServerCard* target : targets)
        target->RemoveCover(gameState);
    HistoryLoggingUtilities::LogFullCardRefresh(gameState, targets, ClientLog::Tells);
}

void RemoveCover::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard) {
    StaticExecute(gameState, OneCard(&targetCard));
}

}  // namespace CardActions
