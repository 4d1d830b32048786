/*
 * Works out which enchantments the auras of cards and lanes grant at the moment, and adds, shrinks
 * or removes instances on the cards until nothing changes. Each round takes a snapshot of the aura
 * instances that cards have, lets the grants strike their own from it or add what is missing, and
 * drops what is left over. The snapshot and the list of touched cards travel through these steps
 * in one AuraChanges. Lane grants come before card grants. Touched cards are then recalculated
 * under one log event, which may switch further auras, so RecalculateAuras repeats the round.
 */
#include <algorithm>

#include "base/Log.h"
#include "base/StableSort.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/NamedRequirements.h"
#include "rules/effects/Selectors.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace EnchantmentUtilities {

namespace {

// Auras that need more rounds to settle switch each other on and off for ever.
constexpr int MostRounds = 20;

// An enchantment that an aura grants now.
struct Grant {
    const AuraEnchantment* Enchantment;
    bool IsExclusive = false;
    // None for lanes.
    ServerCard* Source = nullptr;
    PlayerConditionalArguments PlayerArguments;
    TriggerConditionalArguments TriggerArguments;

    CardConditionalArguments CardArguments(ServerCardCatalog* catalog) const {
        return {.CardCatalog = catalog, .SelfCard = Source};
    }
};

bool IsOutOfGame(const ServerCard& card) {
    return ServerCardCatalog::GameZoneTypeIsOutOfGame(card.CurrentGameZoneType);
}

template <class T>
void NoteOnce(std::vector<T>& list, const std::type_identity_t<T>& entry) {
    if (std::ranges::find(list, entry) == list.end())
        list.push_back(entry);
}

// Counts the stacks that the card has of it already, which then stay. Those beyond `stacks` go.
int32_t RenewStacks(ServerCard& card, const Enchantment* enchantment, CardInstanceId source, int32_t stacks,
                    AuraChanges& changes) {
    auto old = changes.AuraEnchantmentsToRemove.find(card.InstanceId);
    if (old == changes.AuraEnchantmentsToRemove.end())
        return 0;
    int32_t renewed = 0;
    // Taking an instance off the old list saves it from DropEndedAuras, and keeps a second grant
    // of the same enchantment and source from counting it again. With 3 stacks wanted and old
    // instances of 2 and 2, the first stays whole, the second is cut to 1, and 3 is returned. A
    // further instance finds `renewed` equal to `stacks` and stays on the list to be dropped. The
    // card shares these instances, so the cut shows there at once.
    std::erase_if(old->second, [&](const Ptr<EnchantmentInstance>& instance) {
        if (instance->Enchantment.Get() != enchantment || instance->SourceId != source || renewed == stacks)
            return false;
        if (instance->Stacks > stacks - renewed) {
            instance->Stacks = stacks - renewed;
            NoteOnce(changes.AffectedCards, &card);
        }
        renewed += instance->Stacks;
        return true;
    });
    return renewed;
}

// The same enchantment from another source, which was renewed or added in this round.
bool HasFromOther(const ServerCard& card, const Enchantment* enchantment, CardInstanceId source,
                  const AuraChanges& changes) {
    auto old = changes.AuraEnchantmentsToRemove.find(card.InstanceId);
    return std::ranges::any_of(card.AuraEnchantments, [&](const Ptr<EnchantmentInstance>& instance) {
        // An instance that is still on the old list may yet be dropped, so it does not hold off an
        // exclusive aura. The first source in the order of grants thus wins, even if the card had
        // the enchantment from a later one.
        bool isOld = old != changes.AuraEnchantmentsToRemove.end() &&
                     std::ranges::find(old->second, instance) != old->second.end();
        return instance->Enchantment.Get() == enchantment && instance->SourceId != source && !isOld;
    });
}

// Such an enchantment would vanish at once, and come back with every recalculation.
bool IsBlockedFreeze(const ServerCard& card, const Enchantment& enchantment) {
    return card.Has(AttributeType::ImmuneToFreeze) && Gives(enchantment, AttributeType::Freeze);
}

void GrantTo(ServerCard& card, const TriggerGameState& gameState, const Grant& grant, int32_t stacks,
             AuraChanges& changes) {
    const AuraEnchantment& aura = *grant.Enchantment;
    CardInstanceId sourceId = grant.Source ? grant.Source->InstanceId : CardInstanceId::GetInvalid();
    // Must come before RenewStacks: an old instance that is refused here stays on the old list,
    // and DropEndedAuras takes it away.
    if (IsBlockedFreeze(card, *aura.Enchantment) ||
        (grant.IsExclusive && HasFromOther(card, aura.Enchantment.Get(), sourceId, changes)))
        return;
    // With 3 stacks due and 2 renewed, a new instance of 1 stack is added beside the old one.
    int32_t missing = stacks - RenewStacks(card, aura.Enchantment.Get(), sourceId, stacks, changes);
    if (missing <= 0)
        return;

    auto instance = Make<EnchantmentInstance>(aura.Enchantment, missing, grant.Source, &card);
    // RememberAuras and DropEndedAuras look only at the cards on this list.
    NoteOnce(gameState.CardCatalog->CardsUnderAuras, &card);
    card.AuraEnchantments.push_back(instance);
    card.AddEnchantment(gameState, instance, grant.Source);
    NoteOnce(changes.AffectedCards, &card);
    if (aura.UseBuffFx)
        NoteOnce(changes.BuffList, card.InstanceId);
    else if (aura.UseDebuffFx)
        NoteOnce(changes.DebuffList, card.InstanceId);
}

void GrantToSelected(const TriggerGameState& gameState, const Grant& grant, CardSpan selected, AuraChanges& changes) {
    if (selected.empty())
        return;
    // Worked out once for the whole selection, so that all its cards get the same number of
    // stacks.
    int32_t stacks = EvaluateValue(grant.Enchantment->StackCount, grant.CardArguments(gameState.CardCatalog),
                                   grant.PlayerArguments, grant.TriggerArguments, *gameState.RandomGenerator);
    for (ServerCard* card : selected) {
        if (!IsOutOfGame(*card))
            GrantTo(*card, gameState, grant, stacks, changes);
    }
}

// Away from the board, an aura has to say that it works there.
bool WorksWhereItIs(const Aura& aura, const ServerCard& source) {
    // Asks only whether a zone requirement on the card itself exists; whether the zone matches is
    // left to TestConditions in GatherFromCard.
    auto namesZone = [](const Ptr<ICardRequirement>& requirement) {
        return requirement->LhsCard() == CardRole::Self &&
               dynamic_cast<const CardRequirements::ZoneRequirement*>(requirement.Get());
    };
    return source.CurrentGameZoneType == GameZoneType::Board || std::ranges::any_of(aura.CardRequirements, namesZone);
}

void GatherFromCard(const TriggerGameState& gameState, ServerCard& source, std::vector<Grant>& grants) {
    PlayerConditionalArguments players = ServerEffectUtilities::MakePlayerArguments(gameState, &source);
    for (const Aura* aura : source.Auras) {
        // One test serves all enchantments of the aura. It runs before any card aura of the round
        // is applied, so a condition that such a grant changes is seen in the next round.
        bool works = WorksWhereItIs(*aura, source) &&
                     ServerEffectUtilities::TestConditions(
                         gameState, {{}, aura->CardRequirements, aura->PlayerRequirements, {}}, {},
                         {.CardCatalog = gameState.CardCatalog, .SelfCard = &source}, players, {});
        for (const AuraEnchantment& enchantment : aura->EnchantmentsToApply) {
            if (works)
                grants.push_back({&enchantment, aura->ExclusiveAura, &source, players, {}});
        }
    }
}

// In the order in which they are applied.
std::vector<Grant> GatherCardAuras(const TriggerGameState& gameState) {
    // The tests are no news for the players.
    TriggerGameState silent = gameState;
    // Only the copy loses its log; the caller's game state still records the changes themselves.
    silent.Log = nullptr;
    std::vector<Grant> grants;
    for (ServerCard* source : gameState.CardCatalog->GatherCardsWithAuras())
        GatherFromCard(silent, *source, grants);
    auto orderOf = [](const Grant& grant) {
        const Enchantment& enchantment = *grant.Enchantment->Enchantment;
        return enchantment.DeferApplicationLast ? 2 : enchantment.DeferApplication ? 1 : 0;
    };
    // Must be stable, because within a rank the order of gathering decides which exclusive source
    // comes first. Ranks 2, 0, 1, 0 become 0, 0, 1, 2, with the two of rank 0 in their old order.
    StableSort(grants, [&](const Grant& a, const Grant& b) { return orderOf(a) < orderOf(b); });
    return grants;
}

AuraChanges RememberAuras(ServerCardCatalog& catalog) {
    std::erase_if(catalog.CardsUnderAuras, [](const ServerCard* card) { return card->AuraEnchantments.empty(); });
    AuraChanges changes;
    for (const ServerCard* card : catalog.CardsUnderAuras) {
        // A dying card keeps what it had, for its last effects.
        if (!IsOutOfGame(*card))
            changes.AuraEnchantmentsToRemove[card->InstanceId] = card->AuraEnchantments;
    }
    return changes;
}

void DropEndedAuras(const ServerCardCatalog& catalog, AuraChanges& changes) {
    for (ServerCard* card : catalog.CardsUnderAuras) {
        auto ended = changes.AuraEnchantmentsToRemove.find(card->InstanceId);
        // Cards that were put on the list in this round, and those out of game, have no entry and
        // keep all they have.
        if (ended == changes.AuraEnchantmentsToRemove.end() || ended->second.empty())
            continue;
        auto hasEnded = [&](const Ptr<EnchantmentInstance>& instance) {
            return std::ranges::find(ended->second, instance) != ended->second.end();
        };
        // Instances are matched by pointer, not by content. The card's attributes may still count
        // them until ApplyChanges recalculates the card.
        std::erase_if(card->AuraEnchantments, hasEnded);
        std::erase_if(card->Enchantments, hasEnded);
        NoteOnce(changes.AffectedCards, card);
    }
}

// Shows what changed as one event, with everything that this sets off.
void ApplyChanges(const TriggerGameState& gameState, const AuraChanges& changes, const PlayerState* currentPlayer) {
    AuraDepth depth(*gameState.CardCatalog, changes.AffectedCards);
    HistoryItemPtr buff = NewHistoryItem(CcgRpc::ACTION_BUFF);
    HistoryItemPtr debuff = NewHistoryItem(CcgRpc::ACTION_DEBUFF);
    HistoryItemPtr refresh = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH);
    refresh->set_ignored_by_client_log(true);
    if (gameState.Log) {
        gameState.Log->StartEvent(
            {.Type = CcgRpc::EVENT_AURA_RECALCULATE,
             .ActingPlayer = currentPlayer ? currentPlayer->NetId : PlayerUniqueId::GetInvalid()});
        // The items are logged before the cards are recalculated and filled afterwards, so that
        // they show the new values. Those that stay empty are taken out again at the end.
        for (const HistoryItemPtr& item : {buff, debuff, refresh})
            gameState.Log->AddInstant(item);
    }
    for (ServerCard* card : changes.AffectedCards)
        card->RecalculateEnchantmentsWithTriggers(gameState, nullptr);
    if (!gameState.Log)
        return;

    auto isIn = [](const std::vector<CardInstanceId>& list, const ServerCard* card) {
        return std::ranges::find(list, card->InstanceId) != list.end();
    };
    for (const ServerCard* card : changes.AffectedCards) {
        bool isBuffed = isIn(changes.BuffList, card), isDebuffed = isIn(changes.DebuffList, card);
        if (isBuffed)
            AddFullCard(*buff, *card, *gameState.CardCatalog);
        if (isDebuffed)
            AddFullCard(*debuff, *card, *gameState.CardCatalog);
        // Cards that lost an aura or some of its stacks, or got one without an effect flag, come
        // here. A card that is both buffed and debuffed is in the other two items.
        if (!isBuffed && !isDebuffed)
            AddFullCard(*refresh, *card, *gameState.CardCatalog);
    }
    for (const HistoryItemPtr& item : {buff, debuff, refresh}) {
        if (item->affected_cards_array().empty())
            gameState.Log->RemoveInstant(item);
    }
    gameState.Log->EndEvent();
}

// False when every card has what it should.
bool UpdateAuras(const TriggerGameState& gameState, PlayerState* currentPlayer) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    // Must come before the first grant; RenewStacks would otherwise find nothing old, and
    // everything would be added a second time.
    AuraChanges changes = RememberAuras(catalog);
    for (PlayerState* player : gameState.Players) {
        for (int32_t lane = 0; lane < catalog.FindLaneCount(GameZoneName::CreatureBoard, player->NetId); ++lane) {
            // A lane can have two types at once; a type of None is skipped by TestLaneAuras.
            for (CardLaneType type : {catalog.QueryCreatureBoardLaneType(player->NetId, lane),
                                      catalog.QueryCreatureBoardExtraLaneType(player->NetId, lane)})
                TestLaneAuras(gameState, type, lane, *player, {}, changes);
        }
    }
    for (const Grant& grant : GatherCardAuras(gameState)) {
        CardList selected = CardConditionals::SelectFromMatch(
            grant.Enchantment->Selectors, grant.CardArguments(&catalog), grant.PlayerArguments, grant.TriggerArguments);
        GrantToSelected(gameState, grant, selected, changes);
    }
    DropEndedAuras(catalog, changes);

    if (changes.AffectedCards.empty())
        return false;
    ApplyChanges(gameState, changes, currentPlayer);
    return true;
}

}  // namespace

// Only renews and adds. The caller must have taken the snapshot in `changes` and must drop what is
// left on it afterwards, as UpdateAuras does. With an empty snapshot, an enchantment that a card
// has already would be added again.
void TestLaneAuras(const TriggerGameState& triggerGameState, CardLaneType laneType, int32_t laneIndex,
                   PlayerState& player, const TriggerConditionalArguments& triggerArguments, AuraChanges& changes) {
    const auto& lanes = GameManager::Instance().Config->LaneTriggers;
    auto type = static_cast<size_t>(laneType);
    if (laneType == CardLaneType::None || type >= lanes.size() || !lanes[type] || lanes[type]->AuraEnchantments.empty())
        return;
    CardList candidates = triggerGameState.CardCatalog->GatherCardsInZone(
        [&](const ServerCard& card) { return card.CurrentLaneIndex == laneIndex; }, player.NetId,
        GameZoneName::CreatureBoard);
    Grant grant{.PlayerArguments = {.CardCatalog = triggerGameState.CardCatalog,
                                    .SelfPlayerState = &player,
                                    .OpponentPlayerState = triggerGameState.FindOtherPlayer(player.NetId)},
                .TriggerArguments = triggerArguments};
    for (const AuraEnchantment& enchantment : lanes[type]->AuraEnchantments) {
        grant.Enchantment = &enchantment;
        CardList selected = CardConditionals::EvaluateSelectorsOnServerCardList(
            enchantment.Selectors, candidates, grant.CardArguments(triggerGameState.CardCatalog), grant.PlayerArguments,
            triggerArguments);
        GrantToSelected(triggerGameState, grant, selected, changes);
    }
}

void RecalculateAuras(const TriggerGameState& triggerGameState, PlayerState* currentPlayer) {
    int rounds = 0;
    // Each round that changes something is followed by another, since a granted enchantment may
    // itself bring auras or alter what conditions test. If A's aura gives B an aura that affects
    // C, two rounds make changes, the third finds none, and `rounds` ends at 2.
    while (rounds < MostRounds && UpdateAuras(triggerGameState, currentPlayer))
        ++rounds;
    if (rounds == MostRounds)
        Log::Error("Auras did not settle after " + std::to_string(MostRounds) + " rounds; they stay as they are");
    // Sent once for all rounds together, and not at all if the first found nothing to change.
    if (rounds > 0)
        ServerEffectUtilities::TriggerEffectEvent(triggerGameState,
                                                  {EffectTriggerType::WhenAuraRecalculationEnds, currentPlayer});
}

}  // namespace EnchantmentUtilities
