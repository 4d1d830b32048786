/*
 * Moves quests and treasure hunts forward on behalf of card effects. A hunt is a list of steps,
 * each with requirements and a number of successes, and the hunter keeps one counter per step in
 * its HuntState. CheckTreasureHunt raises those counters, fires the find and completion triggers
 * and logs them; a hunt marked HuntComplete is passed over. ProgressRandomTreasureHunt reads the
 * same counters to pick a deck card that an open step wants and moves it to hand. It can also
 * start that card's CartographerTracker, which CompleteHunt advances as the card completes hunts.
 */
#include "rules/effects/cards/TreasureHuntActions.h"

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ActiveQuestUtilities::ExecuteCardQuestEvent;

namespace CardActions {

DESCRIBE(IncrementQuestProgress, QuestType, IncrementAmount, UseQuestTargetSelector, QuestTargetSelector);
DESCRIBE(CheckTreasureHunt, Type, HuntData);
DESCRIBE(ProgressRandomTreasureHunt, DrawFromDeckFailureCase, EligibleForCartographerTitle, StopAtFirstFind);

void IncrementQuestProgress::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // Picked once for the whole action. Without a selector, or when nothing matches it, each
    // target stands as its own quest target in the loop below.
    ServerCard* questTarget =
        UseQuestTargetSelector
            ? CardConditionals::FindFirstSelected(QuestTargetSelector, gameState.CardCatalog->GatherDynamicCardList(),
                                                  actionArguments)
            : nullptr;
    // Evaluated once before the loop, so every target reports the same increment.
    int32_t increment = EvaluateValue(IncrementAmount, actionArguments);
    for (ServerCard* target : actionArguments.ValidTargetList)
        ExecuteCardQuestEvent(QuestType, gameState, target, questTarget ? questTarget : target, increment);
}

// ---- CheckTreasureHunt ----

namespace {

// The quest counts from the third hunt that one drawn card completes. The card's tracker says which hunt is next.
constexpr int32_t HuntsOfCartographer = 3;

// Clients know only the steps that have a counter.
void CountEachStep(HuntState& hunt, const std::vector<HuntData>& steps) {
    // Only grows, so successes already counted are kept and new counters start at 0. A hunt that
    // was not checked before may have no counters: with three steps it goes from 0 to 3 of them.
    // Code that indexes the counters by step has to call this first.
    hunt.HuntSuccesses.resize(std::max(hunt.HuntSuccesses.size(), steps.size()));
}

// Answers how many steps succeeded.
int32_t TakeSteps(HuntState& hunt, const std::vector<HuntData>& steps, const ActionArguments& arguments) {
    CountEachStep(hunt, steps);
    int32_t finds = 0;
    for (size_t i = 0; i < steps.size(); i++) {
        // Asks the requirement about the event as it stands. FindWantedCards instead takes the
        // expression out of the requirement and evaluates it for a card in the deck.
        auto isMet = [&](const Ptr<ICardRequirement>& requirement) {
            return requirement->IsRequirementMet(arguments.CardArguments, arguments.PlayerArguments,
                                                 arguments.TriggerArguments);
        };
        // A full step takes no more successes, and a step without requirements counts as met. A
        // step gains at most one success per check, but one check can advance several steps:
        // counters 0 and 1 for steps that need 1 and 2 become 1 and 2, which makes two finds.
        if (hunt.HuntSuccesses[i] == steps[i].NumSuccesses || !std::ranges::all_of(steps[i].HuntRequirements, isMet))
            continue;
        hunt.HuntSuccesses[i]++;
        finds++;
    }
    return finds;
}

void ShowHunt(const TriggerGameState& gameState, const ServerCard& hunter, CcgRpc::HistoryType type,
              CardFxAction fxAction) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(type, hunter.OwnerNetId, hunter.FindOverrideOrDefaultAssetHash(fxAction));
    item->set_actor_card_net_uid(hunter.NetUid.Id);
    gameState.Log->AddInstant(std::move(item));
    TriggerIconFx::StaticExecute(gameState.Log, &hunter, UIGameMechanicTypes::TreasureHunt);
}

void CompleteHunt(const TriggerGameState& gameState, ServerCard& hunter, ServerCard* inciter, TreasureHuntType type) {
    // Set before the triggers below, so that an effect they run finds this hunt closed if it
    // checks it again, and cannot complete it twice.
    hunter.GetHuntStatus(type).HuntComplete = true;
    // Without an inciter the number is 0, so both branches below can rely on having one. A card
    // that starts at 1 goes to 2 with its first completed hunt and to 3 with its second; the third
    // hunt finds 3 and reports ThreeHuntsOneMapCount.
    const int32_t huntNumber = inciter ? inciter->QueryAttribute(RareAttributeType::CartographerTracker).Value : 0;
    if (huntNumber >= HuntsOfCartographer)
        ExecuteCardQuestEvent(QuestGoalType::ThreeHuntsOneMapCount, gameState, inciter, &hunter, 1);
    else if (huntNumber > 0)
        inciter->SetRareAttribute(RareAttributeType::CartographerTracker, huntNumber + 1);
    ShowHunt(gameState, hunter, CcgRpc::ACTION_TREASURE_HUNT_COMPLETE, CardFxAction::TreasureHunterComplete);

    // Both triggers carry the hunt type as their value, so that effects can tell which hunt has
    // ended.
    auto event = [&](EffectTriggerType trigger) {
        return TriggerEvent(trigger, &hunter, inciter, gameState.Players, static_cast<int32_t>(type));
    };
    ServerEffectUtilities::TriggerEffectEvent(gameState, event(EffectTriggerType::WhenHunterCompletes));
    ServerEffectUtilities::TriggerDirectEffectEvent(gameState, event(EffectTriggerType::HuntComplete));
    ExecuteCardQuestEvent(QuestGoalType::TreasureHuntCount, gameState, inciter, &hunter, 1);
}

}  // namespace

void CheckTreasureHunt::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const CardConditionalArguments& cards = actionArguments.CardArguments;
    CardList progressed;
    for (ServerCard* hunter : actionArguments.ValidTargetList) {
        HuntState& hunt = hunter->GetHuntStatus(Type);
        // A closed hunt gives 0 finds and drops out here, without triggers or log items.
        const int32_t finds = hunt.HuntComplete ? 0 : TakeSteps(hunt, HuntData, actionArguments);
        if (finds == 0)
            continue;
        progressed.push_back(hunter);
        // Reads one counter for each step, which is possible because TakeSteps has made
        // HuntSuccesses at least as long as HuntData. The answer is fixed before any trigger runs,
        // so effects of the finds cannot change it.
        const bool isComplete =
            std::equal(HuntData.begin(), HuntData.end(), hunt.HuntSuccesses.begin(),
                       [](const ::HuntData& step, int32_t successes) { return step.NumSuccesses == successes; });
        // One trigger for each step that succeeded, all of them ahead of the completion triggers.
        for (int32_t i = 0; i < finds; i++)
            ServerEffectUtilities::TriggerEffectEvent(
                gameState, {EffectTriggerType::WhenHunterFindsCard, hunter, cards.SelfCard, gameState.Players,
                            static_cast<int32_t>(Type)});
        // The last find is shown as the end of the hunt.
        for (int32_t i = isComplete; i < finds; i++)
            ShowHunt(gameState, *hunter, CcgRpc::ACTION_TREASURE_HUNT_FIND, CardFxAction::TreasureHunterFindCard);
        // If two finds close the hunt, the loop above started at 1 and showed one of them;
        // CompleteHunt shows the other as the completion.
        if (isComplete)
            CompleteHunt(gameState, *hunter, cards.InciterCard, Type);
    }
    if (!gameState.Log || progressed.empty())
        return;
    // One closing item for the whole action, with the hunters that had at least one find.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_TREASURE_HUNT);
    for (const ServerCard* hunter : progressed)
        AddFullCard(*item, *hunter, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

// ---- ProgressRandomTreasureHunt ----

static std::vector<const CheckTreasureHunt*> FindHunts(const ServerCard& hunter) {
    std::vector<const CheckTreasureHunt*> hunts;
    for (const TriggeredEffect* triggered : hunter.TriggeredEffects) {
        for (const Ptr<Effect>& effect : triggered->EffectGroup.Effects) {
            for (const CardEffectAction& entry : effect->CardActions) {
                // Finds the hunts that stand directly in an effect's list of card actions; the
                // cast gives null for other kinds of action.
                if (auto hunt = dynamic_cast<const CheckTreasureHunt*>(entry.Action.Get()))
                    hunts.push_back(hunt);
            }
        }
    }
    return hunts;
}

// The cards of the deck that an open step of a hunt looks for.
static CardList FindWantedCards(ServerCard& hunter, const CardList& deck, const ActionArguments& arguments) {
    CardList wanted;
    for (const CheckTreasureHunt* action : FindHunts(hunter)) {
        HuntState& hunt = hunter.GetHuntStatus(action->Type);
        if (hunt.HuntComplete)
            continue;
        // This hunt may not have been checked yet, and the loop below indexes its counters.
        CountEachStep(hunt, action->HuntData);
        for (size_t i = 0; i < action->HuntData.size(); i++) {
            const HuntData& step = action->HuntData[i];
            if (hunt.HuntSuccesses[i] >= step.NumSuccesses)
                continue;
            // The list is searched while it is being filled, so a card that fits two open steps,
            // or steps of two hunts, is entered once.
            std::ranges::copy_if(deck, std::back_inserter(wanted), [&](ServerCard* card) {
                return std::ranges::find(wanted, card) == wanted.end() &&
                       std::ranges::all_of(step.HuntRequirements, [&](const Ptr<ICardRequirement>& requirement) {
                           return requirement->GetConditionalExpression().Evaluate(
                               card, arguments.CardArguments, arguments.PlayerArguments, arguments.TriggerArguments);
                       });
            });
        }
    }
    return wanted;
}

void ProgressRandomTreasureHunt::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    PlayerState* player = actionArguments.PlayerArguments.SelfPlayerState;
    if (!player)
        return;
    for (ServerCard* hunter : actionArguments.ValidTargetList) {
        // Gathered anew for each hunter, since an earlier pass may have taken a card out of the
        // deck.
        const CardList wanted = FindWantedCards(
            *hunter, gameState.CardCatalog->GatherCardsInZone(hunter->OwnerNetId, GameZoneName::Deck), actionArguments);
        if (wanted.empty()) {
            if (DrawFromDeckFailureCase)
                PlayerActions::DrawCards::StaticExecute(gameState, *player, 1, {});
            // A plain draw does not count as a find, so the loop goes on to the next hunter even
            // with StopAtFirstFind.
            continue;
        }
        // Needs a list with at least one card, which the branch above ensures.
        ServerCard& card = *DrawOne(wanted, *gameState.RandomGenerator);
        // The value 1 makes the next hunt that this card completes its first. It is set before the
        // move to hand, so that whatever the move sets off already sees it.
        if (EligibleForCartographerTitle)
            card.SetRareAttribute(RareAttributeType::CartographerTracker, 1);
        ReturnToHand::StaticExecute(gameState, actionArguments.CardArguments.SelfCard, card, *player,
                                    {.AssetHash = actionArguments.AssetHash});
        if (StopAtFirstFind)
            return;
    }
}

}  // namespace CardActions
