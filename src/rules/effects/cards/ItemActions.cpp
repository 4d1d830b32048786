/*
 * Puts items on creatures: items that exist already, newly made ones, copies and stolen ones. An
 * item points to its bearer through ItemTarget. Once an item has its place, its target is set, the
 * creature's enchantments are recalculated, the history is written, and triggers and quests hear
 * of it last. Single equips end in Equip::StaticExecute, whether the item was moved or made.
 * CopyItems goes through the steps itself, so that many items share one recalculation per creature
 * and one pair of history entries.
 */
#include "rules/effects/cards/ItemActions.h"

#include <algorithm>

#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/References.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace CardActions {

DESCRIBE(Equip) {}
// The names after an action are the fields that its struct declares in the header, one for one, so
// the two have to be kept in step. Equip has no fields.
DESCRIBE(EquipItem, TargetForItem, MakeCopy);
DESCRIBE(EquipItemToSelectedCreature, EquipToCreatureSelectors);
DESCRIBE(EquipNewItem, ItemReference, EvalPerTarget, RareAttributes, OverrideItemStats, OverridePower, OverrideHealth);
DESCRIBE(CopyItems, RemoveOnCopy, CopyFromSelectors);
DESCRIBE(UpdateItemEnchants, SanitizeRule);

namespace {

// Call it when the item has its target and the creature is recalculated, since effects that answer
// the trigger look at the creature as it is then. The quest counts one for each call, and so for
// each item.
void AnnounceEquipped(const TriggerGameState& gameState, ServerCard& item, ServerCard& bearer) {
    ServerEffectUtilities::TriggerEffectEvent(
        gameState, {EffectTriggerType::WhenCardIsEquipped, &item, &bearer, gameState.Players});
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::EquipCount, gameState, &item, &bearer, 1);
}

// Moves the item to the board of the creature's player. True when it lies there.
bool BringToBoardOf(const TriggerGameState& gameState, ServerCard& item, const ServerCard& creature) {
    // An item that already lies on the right board is not moved at all. The owner is compared too,
    // because an item on the other player's board still has to change sides. When MoveCard fails
    // the answer is false, and callers must not equip the item.
    return (item.OwnerNetId == creature.OwnerNetId && item.CurrentGameZoneType == GameZoneType::Board) ||
           gameState.CardCatalog->MoveCard(gameState, item, {creature.OwnerNetId, GameZoneType::Board});
}

// The lambda turns no card away, so the zone and the selectors alone decide which creatures are
// left.
CardList SelectCreatures(const CardSelectorList& selectors, const ActionArguments& arguments) {
    return CardConditionals::EvaluateSelectorsOnServerCardList(
        selectors,
        arguments.TriggerGameState.CardCatalog->GatherCardsInZone([](const ServerCard&) { return true; },
                                                                  GameZoneName::CreatureBoard),
        arguments);
}

// In order of creation.
CardList GatherItemsOf(const CardList& creatures, const ServerCardCatalog& catalog) {
    CardList items;
    for (const ServerCard* creature : creatures)
        std::ranges::copy(catalog.GatherItemsOf(*creature), std::back_inserter(items));
    // Sorted over all creatures together, not creature by creature: if one bears items 7 and 3 and
    // another bears 5, the result is 3, 5, 7.
    std::ranges::sort(items, {}, [](const ServerCard* item) { return item->InstanceId.Id; });
    return items;
}

}  // namespace

// ---- Equip, EquipItem ----

void Equip::Execute(const CardActionArguments& actionArguments) const {
    // Here the acting card is the item and the target is the creature. One item can have one
    // bearer, so the first target is taken and the list must not be empty.
    if (ServerCard* self = actionArguments.CardArguments.SelfCard)
        StaticExecute(actionArguments.TriggerGameState, *self, *actionArguments.ValidTargetList.front(),
                      actionArguments.AssetHash);
}

// Neither moves the item nor frees it from an earlier bearer. Callers with an item that lies
// elsewhere or is borne by another creature do both first, as EquipItem does.
void Equip::StaticExecute(const TriggerGameState& gameState, ServerCard& itemCard, ServerCard& target,
                          int32_t assetHash) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    itemCard.SetItemTarget(target, catalog);
    // Has to follow SetItemTarget, so that the recalculation already finds the new item on the
    // creature.
    target.RecalculateEnchantmentsWithTriggers(gameState, &itemCard);
    if (gameState.Log) {
        HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_EQUIP_CARD, &itemCard, assetHash);
        // Both uid fields name the creature. The item is the card that the entry was made with.
        item->set_target_card_net_uid(target.NetUid.Id);
        item->set_equip_card_net_uid(target.NetUid.Id);
        AddFullCard(*item, itemCard, catalog);
        AddFullCard(*item, target, catalog);
        HistoryLoggingUtilities::AddWithDeckCounts(gameState, std::move(item));
    }
    AnnounceEquipped(gameState, itemCard, target);
}

// The roles are the other way round than in Equip: the valid targets are the items, and the
// creature is the card that plays the role TargetForItem in the event. Without such a card, or
// when it is no creature, nothing happens.
void EquipItem::Execute(const CardActionArguments& actionArguments) const {
    ServerCard* creature = actionArguments.CardArguments.GetEventRoleCard(TargetForItem);
    if (creature && creature->HasSubtype(CardSubtype::Creature))
        StaticExecute(actionArguments, *creature, actionArguments.AssetHash, MakeCopy);
}

// All items of the target list go to the same creature. One that is no item is logged and skipped,
// and the rest are still handled.
void EquipItem::StaticExecute(const CardActionArguments& actionArguments, ServerCard& creatureTarget, int32_t assetHash,
                              bool makeCopy) {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    for (ServerCard* item : actionArguments.ValidTargetList) {
        if (!item->HasSubtype(CardSubtype::Item)) {
            Log::Error("Non-Item targeted in EquipItem action (id: " + std::to_string(item->CardId) + ")");
        } else if (makeCopy) {
            // The original stays with its bearer. The copy starts from the card's definition and
            // takes along the permanent enchantments, and it appears at the bearer of the
            // original. The assetHash parameter plays no part here, as the effect shown is the
            // acting card's one for creating a token.
            EquipNewItem::StaticExecute(
                gameState,
                {.Creator = self,
                 .TokenCard = GameManager::Instance().GetCard(item->CardId).Get(),
                 .IsPremium = item->Premium,
                 .PermanentEnchantments = EnchantmentUtilities::GetPermanentEnchantmentsCopy(item),
                 .AssetHash = ServerCard::FindOverrideOrDefaultAssetHash(self, CardFxAction::CreateToken),
                 .CreateAtCard = gameState.CardCatalog->FindDynamicCard(item->ItemTarget)},
                creatureTarget);
        } else {
            // The old bearer has to let go before the item changes boards and gets its new target.
            // An item that can't be brought to the board is not equipped.
            item->RemoveItemTarget(gameState, self);
            if (BringToBoardOf(gameState, *item, creatureTarget))
                Equip::StaticExecute(gameState, *item, creatureTarget, assetHash);
        }
    }
}

// The creature is drawn once, before any item is handled, so several items end up on the same one.
// When the selectors leave no creature, the items stay where they are.
void EquipItemToSelectedCreature::Execute(const CardActionArguments& actionArguments) const {
    const CardList creatures = SelectCreatures(EquipToCreatureSelectors, actionArguments);
    if (!creatures.empty())
        EquipItem::StaticExecute(actionArguments,
                                 *DrawOne(creatures, *actionArguments.TriggerGameState.RandomGenerator),
                                 actionArguments.AssetHash, false);
}

// ---- EquipNewItem ----

void EquipNewItem::Execute(const CardActionArguments& actionArguments) const {
    using enum EnchantmentAttributeModificationType;
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* self = actionArguments.CardArguments.SelfCard;
    // Kept across the targets: without EvalPerTarget the reference is looked up for the first
    // target and its card serves all the others.
    const Card* itemCard = nullptr;
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Built anew for each target, so that enchantments added for one don't pile up on the item
        // of the next.
        TokenCreation creation{
            .Creator = self, .IsPremium = self && self->Premium, .AssetHash = actionArguments.AssetHash};
        if (!itemCard || EvalPerTarget) {
            itemCard = EvaluateReference(ItemReference, actionArguments, gameState.CustomUiCards);
            // Ends the whole action, not just this target. Creatures that were served before keep
            // their items.
            if (!itemCard)
                return;
            if (!itemCard->HasSubtype(CardSubtype::Item))
                return Log::Error("Trying to create and equip a non-item: " + itemCard->Name);
            // Unless it is looked up again, the next target gets the item as it is printed.
            if (const ServerCard* source = GetReferenceServerCard(ItemReference, actionArguments, nullptr)) {
                // A reference to a card in the game, not just to a definition, also hands on that
                // card's permanent enchantments, and the new item appears at its bearer.
                creation.PermanentEnchantments = source->PermanentEnchantments;
                creation.CreateAtCard = gameState.CardCatalog->FindDynamicCard(source->ItemTarget);
            }
        }
        if (OverrideItemStats) {
            // Both values are evaluated for every target, even when the item is looked up once.
            // The enchantment goes behind those taken from the source, so the source's own changes
            // come before it in the list.
            auto stats = Make<Enchantment>();
            stats->AttributeModifications = {
                {Set, AttributeType::Attack, EvaluateValue(OverridePower, actionArguments)},
                {Set, AttributeType::MaxHealth, EvaluateValue(OverrideHealth, actionArguments)}};
            creation.PermanentEnchantments.push_back(Make<EnchantmentInstance>(stats, 1, 0, nullptr));
        }
        creation.TokenCard = itemCard;
        // The rare attributes need the finished card, so they are set once it is made and
        // equipped. There is no card when the creation failed.
        if (ServerCard* created = StaticExecute(gameState, creation, *target))
            created->SetRareAttributes(RareAttributes);
    }
}

// Shown to both players before it goes to the creature.
ServerCard* EquipNewItem::StaticExecute(const TriggerGameState& gameState, TokenCreation creation, ServerCard& bearer) {
    // These four settings overwrite whatever the caller filled in. As creation is passed by value,
    // the caller's own copy doesn't change.
    creation.GameZoneType = GameZoneType::View;
    creation.InsertionPosition = {0, 0};
    // The item belongs to the bearer's player, also when the creator belongs to the other one.
    creation.NewOwnerNetId = bearer.OwnerNetId;
    creation.SanitizeRule = SanitizeRule::ShowHiddenInfoToAll;
    const CardList created = PlayerActions::CreateToken::StaticExecuteWithBuffs(gameState, creation);
    // Anything but a single card counts as failure, and then nothing is equipped.
    if (created.size() != 1)
        return nullptr;
    ServerCard& item = *created.front();
    gameState.CardCatalog->MoveCard(gameState, item, {bearer.OwnerNetId, GameZoneType::Board}, {0, 0});
    // The equip effect is taken from the bearer. The asset hash in creation was for the making of
    // the item.
    Equip::StaticExecute(gameState, item, bearer, bearer.FindOverrideOrDefaultAssetHash(CardFxAction::Equip));
    return &item;
}

// ---- CopyItems ----

// Answers the items that changed hands.
static CardList StealItems(const CardActionArguments& arguments, const CardList& items, ServerCard& target,
                           CcgRpc::HistoryItem& copyItem, CcgRpc::HistoryItem& gainItem) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    ServerCard* self = arguments.CardArguments.SelfCard;
    CardList stolen, robbed;
    for (ServerCard* item : items) {
        // An item that the target already bears is neither taken nor announced again.
        if (item->ItemTarget == target.InstanceId)
            continue;
        // Looked up before the item is released, because afterwards ItemTarget no longer leads to
        // the old bearer.
        ServerCard* bearer = catalog.FindDynamicCard(item->ItemTarget);
        item->RemoveItemTarget(gameState, self);
        // A creature that loses two items is still listed once.
        if (bearer && std::ranges::find(robbed, bearer) == robbed.end())
            robbed.push_back(bearer);
        if (!BringToBoardOf(gameState, *item, target))
            continue;
        item->SetItemTarget(target, catalog);
        stolen.push_back(item);
    }
    // Done once, when all stolen items have their target, so triggers don't see the creature with
    // half of them.
    target.RecalculateEnchantmentsWithTriggers(gameState, self);
    if (gameState.Log) {
        // The items come before the creature that gains them, the same order as in CopyItemsTo.
        for (const ServerCard* item : stolen)
            AddFullCard(gainItem, *item, catalog);
        AddFullCard(gainItem, target, catalog);
        for (const ServerCard* bearer : robbed)
            AddFullCard(copyItem, *bearer, catalog);
    }
    return stolen;
}

// Answers the copies.
static CardList CopyItemsTo(const CardActionArguments& arguments, const CardList& items, ServerCard& target,
                            CcgRpc::HistoryItem& gainItem) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    ServerCard* inciter = arguments.CardArguments.InciterCard;
    CardList copies;
    for (const ServerCard* item : items) {
        TokenCreation copy = TokenCreation::CopyOf(*item);
        copy.Creator = arguments.CardArguments.SelfCard;
        copy.IsPremium = item->Premium;
        // Searched for again with each item, so that the copies already made for this creature are
        // taken into account.
        copy.InsertionPosition =
            catalog.FindInsertionPosition(target.OwnerNetId, GameZoneName::ItemBoard, 0, CardInsertionType::Bottom);
        // A copy of the opponent's item belongs to the player of the creature that gets it.
        copy.NewOwnerNetId = target.OwnerNetId;
        copy.AssetHash = arguments.AssetHash;
        // -1 means that the action chose no effect. The card that incited the action then provides
        // one, if there is such a card.
        if (copy.AssetHash == -1 && inciter)
            copy.AssetHash = inciter->FindOverrideOrDefaultAssetHash(CardFxAction::CreateToken);
        copy.CreateAtCard = catalog.FindDynamicCard(item->ItemTarget);
        for (ServerCard* created : PlayerActions::CreateToken::StaticExecuteWithBuffs(gameState, copy)) {
            created->SetItemTarget(target, catalog);
            copies.push_back(created);
            // Clients give each item to the next creature of the list.
            if (gameState.Log)
                AddFullCard(gainItem, *created, catalog);
        }
    }
    // One recalculation covers all copies for this creature.
    target.RecalculateEnchantmentsWithTriggers(gameState, arguments.CardArguments.SelfCard);
    // The creature closes its group. With items A and B and two targets, the entry lists the
    // copies of A and B, the first target, the copies of A and B again, and then the second
    // target.
    if (gameState.Log)
        AddFullCard(gainItem, target, catalog);
    return copies;
}

// Copying leaves the bearers as they are, so a minimal card is enough to show them. StealItems
// adds them in full, because they have lost something.
static void ShowBearers(const CardList& items, const ServerCardCatalog& catalog, CcgRpc::HistoryItem& copyItem) {
    CardList shown;
    for (const ServerCard* item : items) {
        ServerCard* bearer = catalog.FindDynamicCard(item->ItemTarget);
        if (!bearer || std::ranges::find(shown, bearer) != shown.end())
            continue;
        shown.push_back(bearer);
        AddMinimalCard(copyItem, *bearer, catalog);
    }
}

void CopyItems::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    const ServerCard* self = actionArguments.CardArguments.SelfCard;
    // Fixed before any copy is made. Otherwise a target that is also a source would pass on the
    // copies that it has just received.
    const CardList items = GatherItemsOf(SelectCreatures(CopyFromSelectors, actionArguments), catalog);
    if (items.empty())
        return;

    // The entries are filled along the way, also without a log, which is why the helpers can take
    // them by reference.
    HistoryItemPtr copyItem = NewHistoryItem(RemoveOnCopy ? CcgRpc::ACTION_STEAL_ITEMS : CcgRpc::ACTION_COPY_ITEMS,
                                             self, actionArguments.AssetHash);
    HistoryItemPtr gainItem = NewHistoryItem(CcgRpc::ACTION_GAIN_ITEMS, self,
                                             self ? self->FindOverrideOrDefaultAssetHash(CardFxAction::GainItem) : -1);
    // Each creature with the items that it gains.
    std::vector<std::pair<ServerCard*, CardList>> equipped;
    if (RemoveOnCopy) {
        // An item can't be handed to several creatures, so stealing serves the first target and
        // leaves out the rest. Copying serves them all.
        ServerCard* thief = actionArguments.ValidTargetList.front();
        equipped.emplace_back(thief, StealItems(actionArguments, items, *thief, *copyItem, *gainItem));
    } else {
        if (gameState.Log)
            ShowBearers(items, catalog, *copyItem);
        for (ServerCard* target : actionArguments.ValidTargetList)
            equipped.emplace_back(target, CopyItemsTo(actionArguments, items, *target, *gainItem));
    }
    if (gameState.Log) {
        gameState.Log->AddInstant(std::move(copyItem));
        gameState.Log->AddInstant(std::move(gainItem));
    }
    // Held back until all items are handed out and logged, so that effects that answer see the
    // final board and log their own entries afterwards. Two creatures that get three copies each
    // make six announcements.
    for (const auto& [creature, gained] : equipped) {
        for (ServerCard* item : gained)
            AnnounceEquipped(gameState, *item, *creature);
    }
}

// ---- UpdateItemEnchants ----

void UpdateItemEnchants::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const TriggerConditionalArguments& trigger = actionArguments.TriggerArguments;
    CardList bearers;
    bool anyChanged = false;
    for (ServerCard* item : actionArguments.ValidTargetList) {
        ServerCard* bearer = gameState.CardCatalog->FindDynamicCard(item->ItemTarget);
        // An item without a bearer has nobody to update.
        if (!bearer)
            continue;
        bearers.push_back(bearer);
        // The operator |= refreshes each item even after one has changed. With || the first change
        // would keep the rest from being refreshed.
        anyChanged |= item->RefreshItemTarget(gameState, trigger.TriggerAttribute, trigger.TriggerValue);
    }
    // One entry covers all bearers that were found, including those whose item did not change.
    // When nothing changed, nothing is logged.
    if (anyChanged)
        Buff::LogToHistory(gameState, bearers,
                           {.ActingPlayerState = actionArguments.PlayerArguments.InciterPlayerState,
                            .AssetHash = actionArguments.AssetHash,
                            .OnlyFxForVisualZones = actionArguments.UsingDefaultFx,
                            .SanitizeRule = SanitizeRule});
}

}  // namespace CardActions
