/*
 * Picks the computer player's next move by playing the offered moves on copies of a battle
 * position and comparing what the position is worth before and after. FindNext gathers a few good
 * uses of each offered command; FindUses builds them by lane, bearer and target, runs each through
 * Play and drops those that gain nothing. FindBestPlan combines them into plans that the mana can
 * pay for, IsRingWorthIt asks whether one more mana would pay off, and FindFirst decides which
 * move of the plan comes first. What the model can't show goes into the Extra points of the
 * position. The start and its worth are taken once, at construction, so a changed match needs a
 * new planner.
 */
#include "rules/ai/MovePlanner.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/effects/TriggeredEffect.h"
#include "match/protocol/CardCommand.h"
#include "rules/ai/AiWeighting.h"
#include "rules/ai/AttackPlanner.h"
#include "rules/ai/Foresight.h"
#include "rules/ai/ServerAiUtils.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

using CardCommandStateUtilities::FindLanesToAimAt;
using ServerAiUtils::CostOf;

namespace {

// In points of worth. Computers that played each other found these the best.
constexpr float SpentAction = 1.7f;
// A plan with the ring must beat the best one without it by more than this: against a plan worth
// 5, it needs more than 6.4.
constexpr float UseOfRing = 1.4f;
// A creature that waits may still find what its text needs.
constexpr float WastedText = 1.5f;
// A creature whose text will soon find what it needs waits, unless it does this much now besides being there.
constexpr float HastyText = 8;
// Attacks by all of the opponent's creatures. Whoever would survive fewer can't wait.
constexpr int32_t BlowsToSurvive = 2;
// For a creature that Summon puts into a lane without a guard while the other lane has one.
constexpr float FreeLane = 1;
// Taken of the summed creature weights when the text has no valid lane. Creatures worth 2 and 3
// then count 4 instead of 5.
constexpr float UnaimedShare = 0.8f;
// Another order of the same moves must gain more than this.
constexpr float WorthOfOrder = 0.5f;

// Later than all cards of which content says nothing.
constexpr float LastOfAll = 100;

// Bounds the search: each round of FindBestPlan after the first extends at most this many plans.
constexpr size_t MostPlansKept = 6;
// Counted for each command, so that one card with many targets can't crowd the search.
constexpr size_t MostUsesKept = 3;

// ---- What the model can't show ----

// Whether the text reaches the creature without a target. Texts on the board are taken to reach everybody in the lane.
bool IsMeant(const AiView& view, const AiText& text, ServerCard& creature, const LaneIdentifier& lane) {
    // Without a valid lane each creature counts, wherever it stands.
    if (text.Source.CurrentGameZoneType == GameZoneType::Board)
        return !lane.IsValid() || creature.CurrentLaneIndex == lane.LaneIndex;
    // One selector that finds the creature is enough, whichever effect or action it belongs to.
    return std::ranges::any_of(text.Effects, [&](const Ptr<Effect>& effect) {
        return std::ranges::any_of(effect->CardActions, [&](const CardEffectAction& action) {
            return view.Finds(action.Selectors, text.Source, creature, lane);
        });
    });
}

// Effects that find their own targets are weighed as if they were aimed at each creature that they find.
float WeighCreatures(const AiView& view, const AiText& text, const LaneIdentifier& lane) {
    // Creatures of both players go into one sum, so what a text does to one side can offset what
    // it does to the other.
    float points = 0;
    for (const PlayerState* player : view.GameState.Players) {
        for (ServerCard* creature :
             view.GameState.CardCatalog->GatherCardsInZone(player->NetId, GameZoneName::CreatureBoard)) {
            // Weighed first, because a creature of no weight can't change the sum and needs no
            // search through the selectors.
            const float worth = view.WeighTarget(text.Weight, text.Source, creature);
            if (worth != 0 && IsMeant(view, text, *creature, lane))
                points += worth;
        }
    }
    return points;
}

// What content says that the text is worth.
float WeighByContent(const AiView& view, const AiText& text, ServerCard* target, const LaneIdentifier& lane) {
    // Without a target, and with neither common nor local weights, content has nothing to say, and
    // the creatures aren't searched.
    if (!target && text.Weight.CommonWeights.empty() && text.Weight.LocalWeights.empty())
        return 0;
    // With a target this is the answer, even if it is 0. Without one, only a 0 leads on to the sum
    // over the creatures; other points already speak for the text as a whole and would be counted
    // twice.
    const float points = view.WeighTarget(text.Weight, text.Source, target, lane);
    if (target || points != 0)
        return points;
    return (lane.IsValid() ? 1 : UnaimedShare) * WeighCreatures(view, text, lane);
}

// Betray plays an action once more that was in the hand before.
bool IsSpentAlready(const ServerCard& action) {
    return action.CurrentGameZoneType == GameZoneType::Cemetery || action.CurrentGameZoneType == GameZoneType::Betray;
}

// Whom to give up for a place in a full lane.
ServerCard* FindCheapest(const AiView& view, GameZoneName zone, int32_t lane) {
    // Stays null when no card in this lane can be given up; FindPlaces then drops the lane. Of
    // cards worth the same, the first one listed is taken.
    ServerCard* cheapest = nullptr;
    for (int32_t uid : view.Commands.full_lane_card_uids()) {
        ServerCard* card = view.Find(uid);
        if (!card || card->CurrentGameZoneName != zone || card->CurrentLaneIndex != lane ||
            card->Has(AttributeType::Indestructible))
            continue;
        if (!cheapest || view.Worth(*card) < view.Worth(*cheapest))
            cheapest = card;
    }
    return cheapest;
}

// Lower goes earlier. Two results have a special meaning in FindFirst: a move with exactly 0 is
// played at once, without trying other orders, and one with LastOfAll or more is never tried ahead
// of a move that sorts before it.
float FindOrder(const ServerCard& card, const FullAiWeight& weight) {
    // A card that answers the cards played after it goes first.
    if (Lists::Find(card.TriggeredEffects, EffectTriggerType::WhenCardIsPlayed, &TriggeredEffect::TriggerType))
        return 0;
    // A card with Plot wants another card to come before it, one with Empower an attack.
    if (Lists::Find(card.TriggeredEffects, EffectTriggerType::Plot, &TriggeredEffect::TriggerType) ||
        card.Has(AttributeType::HasEmpower))
        return LastOfAll;
    // Only a positive number overrides the order; 0 or less leaves it to the weights.
    const int32_t fixed = card.QueryAttribute(RareAttributeType::PlayOrderOverride).Value;
    if (fixed > 0)
        return static_cast<float>(fixed);
    // The card and its text each suggest a place, and the earlier one wins.
    return std::min(AiWeighting::CalculatePlayOrder(card.GetCard()->PlayWeight),
                    AiWeighting::CalculatePlayOrder(weight));
}

// A card without a play ability still gets a text, with no effects, no weights and no limits on
// targets, so callers needn't check for one.
AiText FindText(const AiView& view, ServerCard& card) {
    // Static, so that a text made from these stays valid after the return, whether or not it
    // copies them.
    static const std::vector<Ptr<Effect>> NoEffects;
    static const FullAiWeight Nothing;
    static const AiTargetRules Anybody;
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, view.Me);
    return ability ? AiText{card, ability->EffectGroup.Effects, ability->ActionTargetWeight, ability->AiTargetRules}
                   : AiText{card, NoEffects, Nothing, Anybody};
}

// The chosen card comes to the hand.
bool BringsCard(CustomCardUiType choice) {
    using enum CustomCardUiType;
    return choice == DrawOne || choice == Fabricate || choice == SelectOneToKeep;
}

// RunPlayText and Revive both rely on this to treat such a text apart from one that aims at the
// board.
bool ChoosesFromDiscardPile(const PlayCardAbility& ability) {
    return ability.CustomUiType == CustomCardUiType::TargetCemetery ||
           ability.CustomUiType == CustomCardUiType::TargetOpponentCemetery;
}

// Whether a discard pile holds what the text lets its player choose.
bool HasChoice(const AiView& view, const AiText& text) {
    // Both discard piles are searched. For a card that isn't on the board yet, the selectors of
    // its text decide which of the dead count.
    return std::ranges::any_of(view.GameState.Players, [&](const PlayerState* player) {
        return std::ranges::any_of(
            view.GameState.CardCatalog->GatherCardsInZone(player->NetId, GameZoneName::Cemetery),
            [&](ServerCard* card) { return IsMeant(view, text, *card, LaneIdentifier::GetInvalid()); });
    });
}

// Where creatures face each other, one soon falls into the discard pile.
bool CanWaitForChoice(const AiView& view) {
    // Waiting needs a foreseen answer, a known avatar, an opponent with power on the board, a
    // creature of one's own there and enough health. With powers of 2 and 3 in the lanes a blow is
    // 5, so the avatar needs more than 10: 11 will do, 10 won't.
    const Battle::Position& now = view.Battle->Now();
    const size_t avatar = view.Battle->MyAvatar();
    const int32_t blow = now.Theirs.Power[0] + now.Theirs.Power[1];
    return view.Attention.ForeseesAnswer && avatar != Battle::Nobody && blow > 0 &&
           now.Stances[avatar].Health > BlowsToSurvive * blow &&
           view.GameState.CardCatalog->FindCardCount(GameZoneName::CreatureBoard, view.Me.NetId) > 0;
}

// The ways to aim that the list offers and content allows.
std::vector<AiMove> Aim(const AiView& view, const AiText& text, const AiMove& move,
                        const google::protobuf::RepeatedField<int32_t>& cardUids,
                        const google::protobuf::RepeatedField<int>& lanes) {
    // Stays empty when nothing may be aimed at, and then a move that must have a target
    // disappears.
    std::vector<AiMove> aimed;
    for (int32_t uid : cardUids) {
        const ServerCard* card = view.Find(uid);
        // A card given up for this very move is gone before the text runs, so it can't be the
        // target.
        if (!card || !view.IsAllowed(text.Rules, *card) || Lists::Contains(move.Decision.discard_card_net_uids(), uid))
            continue;
        aimed.push_back(move);
        aimed.back().Decision.set_target_card_net_uid(uid);
    }
    // Lanes are taken as offered; the target rules of the content are only asked about cards.
    for (int lane : lanes) {
        aimed.push_back(move);
        aimed.back().Decision.set_lane_target(static_cast<CcgRpc::BoardLaneTarget>(lane));
    }
    return aimed;
}

}  // namespace

MovePlanner::MovePlanner(const AiView& view) : MovePlanner(view, view.Battle->Now()) {}

// Judge reads _view, so the class has to declare _view before _worthNow: members are initialised
// in the order of their declaration, not in the order of this list.
MovePlanner::MovePlanner(const AiView& view, const Battle::Position& start)
    : _view(view), _start(start), _worthNow(Judge(start)) {}

// The measure for all comparisons between positions here. Worths from the two ways of judging
// aren't meant to be mixed: _worthNow and the worth after a move both come from this method.
float MovePlanner::Judge(const Battle::Position& position) const {
    return _view.Attention.PlansAttacks ? AttackPlanner::FindBest(_view, position).Worth
                                        : _view.Battle->JudgeAnswer(position);
}

// ---- A move on the model of the board ----

bool MovePlanner::RunText(const AiText& text, ServerCard* target, const LaneIdentifier& lane,
                          Battle::Position& position) const {
    // Tried on a copy, because a run that ends with false may have changed part of the position.
    // The copy is then dropped and only the points from content are added.
    Battle::Position after = position;
    if (!Foresight::Run(_view, text.Effects, text.Source, target, lane, after)) {
        position.Extra += WeighByContent(_view, text, target, lane);
        return true;
    }
    // Only Extra and the stances decide whether the text did anything. Any other change is still
    // kept in the position, but the caller is told that nothing happened.
    const bool isChanged = after.Extra != position.Extra || after.Stances != position.Stances;
    position = after;
    return isChanged;
}

// A text that changes nothing costs WastedText. One that the model can't show never does, since
// RunText returns true for it even if content gives it 0 points.
void MovePlanner::RunSummonText(const AiText& text, ServerCard* target, const LaneIdentifier& lane,
                                Battle::Position& position) const {
    if (!RunText(text, target, lane, position))
        position.Extra -= WastedText;
}

// Three cases, in this order: a text that brings a card is shown as one more card in the hand, a
// text without a choice from a discard pile runs like a summon text, and the rest depends on
// whether a pile holds something to choose.
void MovePlanner::RunPlayText(ServerCard& creature, ServerCard* target, const LaneIdentifier& lane,
                              Battle::Position& position) const {
    const AiText text = FindText(_view, creature);
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(creature, _view.Me);
    if (ability && BringsCard(ability->CustomUiType))
        return _view.Battle->AddToHand(position, true, 1);
    if (!ability || !ChoosesFromDiscardPile(*ability))
        return RunSummonText(text, target, lane, position);
    // The effects for the chosen card are in the first custom group, so those are run. With
    // nothing to choose, a creature worth 6 loses 6 + 8 = 14 points if it can wait, which takes
    // back its own worth and asks for 8 more, but only 1.5 if it can't.
    if (HasChoice(_view, text))
        RunText({creature, ability->CustomUiEffectGroups.front().Effects, text.Weight, text.Rules}, target, lane,
                position);
    else
        position.Extra -= CanWaitForChoice(_view) ? _view.Worth(creature) + HastyText : WastedText;
}

// Must follow the summoning, since the triggers of the lane may act on the creature that has just
// come in.
void MovePlanner::EnterLane(ServerCard& creature, int32_t lane, Battle::Position& position) const {
    const ServerCardCatalog& catalog = *_view.GameState.CardCatalog;
    // A lane can have a second type besides its own; both are applied in the same way.
    for (CardLaneType type : {catalog.QueryCreatureBoardLaneType(_view.Me.NetId, lane),
                              catalog.QueryCreatureBoardExtraLaneType(_view.Me.NetId, lane)}) {
        const Ptr<LaneTrigger> rules = GameManager::Instance().GetLane(type);
        // The model covers creatures by itself.
        if (!rules || type == CardLaneType::Stealth)
            continue;
        // Counted for each creature that enters, on top of what the triggers below do to the
        // model. Whether the model can show a trigger isn't checked, so nothing is added in place
        // of one that it can't.
        position.Extra += static_cast<float>(rules->LaneWeight);
        for (const LaneTriggerItem& item : rules->Triggers) {
            if (item.Trigger->TriggerType == EffectTriggerType::WhenCardEntersBoard)
                Foresight::Run(_view, item.Trigger->EffectGroup.Effects, creature, nullptr,
                               LaneIdentifier::GetInvalid(), position);
        }
    }
}

// Sacrifices leave first, so that a full lane has room when the new creature enters. Then come the
// lane's own rules, and last the texts that run by themselves.
void MovePlanner::Summon(ServerCard& card, const CcgRpc::Decision& decision, Battle::Position& position) const {
    const bool isCreature = card.FindGameZoneName(GameZoneType::Board) == GameZoneName::CreatureBoard;
    for (int32_t uid : decision.discard_card_net_uids()) {
        const size_t sacrifice = _view.Battle->Find(_view.Find(uid));
        // One that is hardly better is no reason to give up another.
        position.Extra -= 1;
        // A creature on the model is taken off it, so its loss shows when the position is judged.
        // A card that the model doesn't hold can only be charged at its worth.
        if (sacrifice != Battle::Nobody)
            _view.Battle->Remove(position, sacrifice);
        else if (const ServerCard* other = _view.Find(uid))
            position.Extra -= _view.Worth(*other);
    }
    // The model has no place for such a card, so its worth is added as points. Its text is run
    // afterwards by Play.
    if (!isCreature) {
        position.Extra += _view.Worth(card);
        return;
    }
    // Has to be 0 or 1 here, as 1 - lane stands for the other lane below. FindPlaces replaces the
    // -1 that FindPlays sets at first.
    const int32_t lane = decision.lane_index();
    _view.Battle->Summon(position, card, lane);
    EnterLane(card, lane, position);
    // A creature before a guard would have to fight it; in the free lane it can hurt the opponent.
    if (_view.Battle->FindGuard(position, static_cast<size_t>(lane)) == Battle::Nobody &&
        _view.Battle->FindGuard(position, static_cast<size_t>(1 - lane)) != Battle::Nobody)
        position.Extra += FreeLane;
    // Read from the match, not from the plan: cards that the same plan plays earlier don't count.
    const bool isPlot = _view.Me.NumCardsPlayedThisTurn > 0;
    for (const TriggeredEffect* text : card.TriggeredEffects) {
        const bool runs =
            text->TriggerType == EffectTriggerType::Summon || (isPlot && text->TriggerType == EffectTriggerType::Plot);
        // A target is asked for later.
        if (runs && text->ClientTargetingType == PlayTargetingType::NoTarget &&
            text->CustomUiType == CustomCardUiType::None)
            RunSummonText({card, text->EffectGroup.Effects, text->EffectTargetWeight, text->AiTargetRules}, nullptr,
                          LaneIdentifier::GetInvalid(), position);
        // The player chooses later. All choices are worth about as much as the first one.
        if (text->TriggerType == EffectTriggerType::Assemble && !text->CustomUiEffectGroups.empty())
            RunText({card, text->CustomUiEffectGroups.front().Effects, text->EffectTargetWeight, text->AiTargetRules},
                    nullptr, LaneIdentifier::GetInvalid(), position);
    }
}

// The best creature that a text can bring back from the discard pile. False when that isn't what the text does.
bool MovePlanner::Revive(ServerCard& card, const LaneIdentifier& lane, Battle::Position& position) const {
    // With false, Play runs the text in the usual way; with true, the text has been dealt with.
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, _view.Me);
    if (!ability || !lane.IsValid() || !ChoosesFromDiscardPile(*ability))
        return false;
    const AiText text = FindText(_view, card);
    ServerCard* best = nullptr;
    for (ServerCard* dead : _view.GameState.CardCatalog->GatherCardsInZone(_view.Me.NetId, GameZoneName::Cemetery)) {
        // Cost decides which one is best; of those that cost the same, the first one found stays.
        if (IsMeant(_view, text, *dead, LaneIdentifier::GetInvalid()) && (!best || CostOf(*dead) > CostOf(*best)))
            best = dead;
    }
    if (best)
        _view.Battle->Summon(position, *best, lane.LaneIndex);
    // Also true when nothing was found to bring back, so that Play doesn't run the text as well.
    return true;
}

// The item brings its own bearer.
void MovePlanner::Recruit(const ServerCard& item, int32_t lane, Battle::Position& position) const {
    // If there is no such card, or the model can't place the token, the item counts by its worth
    // alone instead of being equipped.
    const Ptr<Card> recruit = GameManager::Instance().GetCard(item.GetCard()->MobilizeRecruitId.GetSpecificCardId());
    const size_t bearer = recruit ? _view.Battle->SummonToken(position, *recruit, lane) : Battle::Nobody;
    if (bearer == Battle::Nobody)
        position.Extra += _view.Worth(item);
    else
        _view.Battle->Equip(position, bearer, item);
}

// The acting card must exist, for it is used without a check; FindUses makes moves only for cards
// that it has found. The position is changed in place, so callers pass a copy, and several calls
// in a row show several moves.
void MovePlanner::Play(const AiMove& move, Battle::Position& position) const {
    const CcgRpc::Decision& decision = move.Decision;
    ServerCard& card = *_view.Find(decision.actor_card_net_uid());
    ServerCard* target = _view.Find(decision.target_card_net_uid());
    const LaneIdentifier lane =
        CardCommandUtilities::FindTargetedLane(decision.lane_target(), &_view.Me, _view.Opponent);
    // Only commands that offer the active ability become such moves, which is why the ability is
    // used without a check.
    if (decision.type() == CcgRpc::ACTIVATE) {
        const ActivatedAbility& ability = *card.ActivatedAbility;
        RunText({card, ability.GatherAllEffects(), ability.AbilityWeight, ability.AiTargetRules}, target, lane,
                position);
    } else {
        // Counts for any card played, whatever its kind, and without a target. The text is weighed
        // separately.
        position.Extra += _view.WeighTarget(card.GetCard()->PlayWeight, card, nullptr);
        // The target of an item's text is asked for later.
        const size_t bearer = _view.Battle->Find(_view.Find(decision.equip_card_net_uid()));
        if (bearer != Battle::Nobody) {
            _view.Battle->Equip(position, bearer, card);
        } else {
            // An action is used up, so it must bring more than 1.7 points to be worth playing. One
            // played again from the discard pile or by Betray costs nothing more.
            if (card.HasSubtype(CardSubtype::Spell))
                position.Extra -= IsSpentAlready(card) ? 0 : SpentAction;
            else if (card.HasSubtype(CardSubtype::Item))
                Recruit(card, decision.lane_index(), position);
            else
                Summon(card, decision, position);
            // Runs after Summon, so that the text finds the creature on the model.
            if (card.HasSubtype(CardSubtype::Creature))
                RunPlayText(card, target, lane, position);
            else if (!Revive(card, lane, position))
                RunText(FindText(_view, card), target, lane, position);
        }
    }
    _view.Battle->Judge(position);
}

// ---- Single moves ----

std::optional<AiMove> MovePlanner::FindBestTarget(const AiText& text, const CcgRpc::CardCommandState& offer) const {
    // Unlike FindUses this keeps the best target even if it does harm, since a choice has been
    // asked for. It is empty only if there is nothing allowed to aim at.
    std::optional<AiMove> best;
    for (AiMove& move : Aim(_view, text, {}, offer.active_ability_targets(), FindLanesToAimAt(offer))) {
        Battle::Position after = _start;
        RunText(text, _view.Find(move.Decision.target_card_net_uid()),
                CardCommandUtilities::FindTargetedLane(move.Decision.lane_target(), &_view.Me, _view.Opponent), after);
        // Play does this by itself; after RunText alone it has to be called before the position is
        // compared.
        _view.Battle->Judge(after);
        move.Worth = Judge(after) - _worthNow;
        if (!best || move.Worth > best->Worth)
            best = move;
    }
    return best;
}

// Gives no answer if the model sees no difference, as with worths of 3, 3 and 3, or if there are
// fewer than two choices. With 3, 3 and 5 the answer is 2, the index of the last one.
std::optional<int32_t> MovePlanner::FindBestChoice(const AiText& text, const std::vector<EffectGroup>& choices,
                                                   ServerCard* target) const {
    int32_t best = 0;
    float highest = 0;
    bool differ = false;
    for (size_t i = 0; i < choices.size(); i++) {
        Battle::Position after = _start;
        RunText({text.Source, choices[i].Effects, text.Weight, text.Rules}, target, LaneIdentifier::GetInvalid(),
                after);
        _view.Battle->Judge(after);
        const float worth = Judge(after);
        // Compared before highest is updated, or a new best choice would be compared with itself.
        // The first choice has nothing to differ from.
        differ |= i > 0 && worth != highest;
        if (i == 0 || worth > highest) {
            highest = worth;
            best = static_cast<int32_t>(i);
        }
    }
    return differ ? std::optional(best) : std::nullopt;
}

// The same move for each lane, or each bearer, that the card can go to.
std::vector<AiMove> MovePlanner::FindPlaces(ServerCard& card, const CcgRpc::CardCommandState& command,
                                            const AiMove& move) const {
    // Empty when the card can go nowhere, which leaves it out of the plans.
    std::vector<AiMove> placed;
    if (card.HasSubtype(CardSubtype::Spell))
        return {move};
    if (card.HasSubtype(CardSubtype::Item)) {
        for (int32_t uid : command.equip_targets()) {
            placed.push_back(move);
            placed.back().Decision.set_equip_card_net_uid(uid);
        }
        // Here the item has no bearer, and Recruit brings one. It reads the lane index, so the
        // index has to be set along with the target: 1 for the right lane, 0 for any other.
        for (int target : command.lane_targets()) {
            placed.push_back(move);
            placed.back().Decision.set_lane_target(static_cast<CcgRpc::BoardLaneTarget>(target));
            placed.back().Decision.set_lane_index(target == CcgRpc::MY_RIGHT_LANE ? 1 : 0);
        }
        return placed;
    }
    const GameZoneName zone = card.FindGameZoneName(GameZoneType::Board);
    for (int32_t lane = 0; lane < _view.GameState.CardCatalog->FindLaneCount(zone, _view.Me.NetId); lane++) {
        // The lanes that the computer ignores matter for creatures only; other cards may go
        // wherever the command allows.
        const bool isUsed = zone != GameZoneName::CreatureBoard ||
                            (lane > 0 ? _view.Attention.UsesRightLane : _view.Attention.UsesLeftLane);
        if (!isUsed || !BoardLaneMaskUtilities::IsLaneSet({command.valid_board_lanes()}, lane))
            continue;
        // A full lane is still a place if a card in it can be given up; otherwise the lane is
        // skipped.
        const bool isFull = BoardLaneMaskUtilities::IsLaneSet({command.full_board_lanes()}, lane);
        const ServerCard* sacrifice = isFull ? FindCheapest(_view, zone, lane) : nullptr;
        if (isFull && !sacrifice)
            continue;
        placed.push_back(move);
        placed.back().Decision.set_lane_index(lane);
        if (!sacrifice)
            continue;
        placed.back().Decision.add_discard_card_net_uids(sacrifice->NetUid.Id);
        // It may attack before.
        placed.back().Order = LastOfAll;
    }
    // Of places that are worth the same, the first one is taken: where the opponent is further ahead.
    std::ranges::stable_sort(placed, std::greater(), [&](const AiMove& place) {
        // With 5 against 2 in the left lane the difference is 3, with 1 against 4 in the right it
        // is -3, so the left one comes first.
        const auto lane = static_cast<size_t>(place.Decision.lane_index());
        return _start.Theirs.Power[lane] - _start.Mine.Power[lane];
    });
    return placed;
}

// Each place is combined with each target: 2 lanes and 3 targets give 6 moves, or 8 if the target
// is optional.
std::vector<AiMove> MovePlanner::FindPlays(ServerCard& card, const CcgRpc::CardCommandState& command) const {
    const PlayCardAbility* ability = CardCommandUtilities::FindPlayAbility(card, _view.Me);
    const AiText text = FindText(_view, card);
    AiMove move{.Cost = CostOf(card), .Order = FindOrder(card, text.Weight)};
    move.Decision.set_type(CcgRpc::PLAY);
    move.Decision.set_actor_card_net_uid(card.NetUid.Id);
    // Spells keep this, as they go to no lane.
    move.Decision.set_lane_index(-1);
    move.Decision.set_position_index(-1);
    std::vector<AiMove> placed = FindPlaces(card, command, move);
    // An item comes back without a target even if its text wants one, because that is asked for
    // after it is equipped.
    if (!ability || ability->PlayTargetingType == PlayTargetingType::NoTarget || card.HasSubtype(CardSubtype::Item))
        return placed;
    std::vector<AiMove> aimed;
    for (const AiMove& place : placed) {
        std::vector<AiMove> more = Aim(_view, text, place, command.play_targets(), FindLanesToAimAt(command));
        aimed.insert(aimed.end(), more.begin(), more.end());
        // Keeps the card playable when nothing allowed is in reach. With a required target it
        // would yield no move at all.
        if (ability->PlayTargetingType == PlayTargetingType::OptionalTarget)
            aimed.push_back(place);
    }
    return aimed;
}

// All that do some good, the best first.
std::vector<AiMove> MovePlanner::FindUses(const CcgRpc::CardCommandState& command) const {
    ServerCard* card = _view.Find(command.card_net_uid());
    if (!card || !card->GetCard())
        return {};
    std::vector<AiMove> moves;
    // The ability comes first: a command that offers both yields only activations, no plays.
    if (CardCommandStateUtilities::LogicalAnd(&command, CardCommand::ActiveAbility)) {
        const ActivatedAbility& ability = *card->ActivatedAbility;
        AiMove move{.Order = FindOrder(*card, ability.AbilityWeight)};
        move.Decision.set_type(CcgRpc::ACTIVATE);
        move.Decision.set_actor_card_net_uid(card->NetUid.Id);
        const std::vector<Ptr<Effect>> effects = ability.GatherAllEffects();
        if (ability.TargetingType == PlayTargetingType::NoTarget)
            moves.push_back(move);
        else
            moves = Aim(_view, {*card, effects, ability.AbilityWeight, ability.AiTargetRules}, move,
                        command.active_ability_targets(), FindLanesToAimAt(command));
    } else if (CardCommandStateUtilities::LogicalAnd(&command, CardCommand::AiMainPhasePlay)) {
        moves = FindPlays(*card, command);
    }
    // Each move is tried alone from the same start, so its worth is the gain over doing nothing,
    // not over the moves before it.
    for (AiMove& move : moves) {
        Battle::Position after = _start;
        Play(move, after);
        move.Worth = Judge(after) - _worthNow;
    }
    // A gain of 0 goes too: a move that changes nothing for the better isn't made.
    std::erase_if(moves, [](const AiMove& move) { return move.Worth <= 0; });
    std::ranges::sort(moves, std::greater(), &AiMove::Worth);
    return moves;
}

std::optional<AiMove> MovePlanner::FindBestUse(const CcgRpc::CardCommandState& command) const {
    const std::vector<AiMove> moves = FindUses(command);
    return moves.empty() ? std::nullopt : std::optional(moves.front());
}

void MovePlanner::AddBestUses(std::vector<AiMove>& moves, const CcgRpc::CardCommandState& command) const {
    std::vector<AiMove> uses = FindUses(command);
    // The minimum keeps a shorter list from being filled up with empty moves.
    uses.resize(std::min(uses.size(), MostUsesKept));
    moves.insert(moves.end(), uses.begin(), uses.end());
}

// ---- The whole turn ----

MovePlanner::Plan MovePlanner::FindBestPlan(const std::vector<AiMove>& moves, int32_t mana) const {
    // A search in rounds, each adding one move to the plans kept so far. Plans point into the list
    // of moves, so the list must neither change nor go away while a plan is in use. Doing nothing
    // is the first plan, and the one returned if no other is worth more.
    const Plan start{.Position = _start, .Worth = _worthNow, .Mana = mana};
    Plan best = start;
    std::vector<Plan> plans = {start};
    // Ends by itself: a plan uses each card once, so at some point no plan can grow and the next
    // round has none left.
    while (!plans.empty()) {
        std::vector<Plan> longer;
        for (const Plan& plan : plans) {
            for (const AiMove& move : moves) {
                // Compared by card, not by move, since the list holds the same card with several
                // targets or lanes. The test below also keeps to the order of the list: A then B
                // is tried, B then A isn't. FindFirst sees to the real order later.
                const bool isUsed = std::ranges::any_of(plan.Moves, [&](const AiMove* other) {
                    return other->Decision.actor_card_net_uid() == move.Decision.actor_card_net_uid();
                });
                // Each set of moves is thought of once.
                if (isUsed || move.Cost > plan.Mana || (!plan.Moves.empty() && &move < plan.Moves.back()))
                    continue;
                Plan more = plan;
                more.Moves.push_back(&move);
                more.Mana -= move.Cost;
                // The gain of a single move is known from FindUses: a start worth 2 and a gain of
                // 3 make 5, with no second judgement. Later moves have to be judged together,
                // because gains don't simply add up when, for example, two moves remove the same
                // creature.
                if (plan.Moves.empty()) {
                    more.Worth += move.Worth;
                    Play(move, more.Position);
                } else {
                    Play(move, more.Position);
                    more.Worth = Judge(more.Position);
                }
                longer.push_back(std::move(more));
            }
        }
        std::ranges::sort(longer, std::greater(), &Plan::Worth);
        // Only a plan worth strictly more replaces the best, so on a tie the one with fewer moves
        // stays.
        if (!longer.empty() && longer.front().Worth > best.Worth)
            best = longer.front();
        // Without planning ahead, the best single move is all there is.
        if (!_view.Attention.PlansTurn)
            break;
        // Cut only after the best has been noted. A weak start that would pay off later can be
        // lost here, in exchange for a bounded search.
        if (longer.size() > MostPlansKept)
            longer.resize(MostPlansKept);
        plans = std::move(longer);
    }
    return best;
}

// The ring adds what is missing for one more card, or for a better one.
bool MovePlanner::IsRingWorthIt(const std::vector<AiMove>& moves, int32_t mana, float worthWithout) const {
    const auto& commands = _view.Commands.valid_commands();
    if (!_view.Attention.UsesRing || std::ranges::none_of(commands, [](const CcgRpc::CardCommandState& command) {
            return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::UseRing) != 0;
        }))
        return false;
    // The known moves stay in, because the extra mana may also fit two of them together: with 3
    // mana two cards of cost 2 are too much, with 4 they aren't.
    std::vector<AiMove> more = moves;
    for (ServerCard* card : _view.GameState.CardCatalog->GatherCardsInZone(_view.Me.NetId, GameZoneName::Hand)) {
        // Only cards exactly one short matter. With 3 mana that means cost 4: cheaper ones need no
        // ring, dearer ones stay out of reach even with it.
        if (CostOf(*card) != mana + 1)
            continue;
        CcgRpc::CardCommandState play;
        play.set_card_net_uid(card->NetUid.Id);
        // The card may ask for more than its price.
        _view.Me.SetAttribute(AttributeType::Mana, mana + 1);
        _view.GameState.CardCatalog->FillPlayCardCommandState(play, *card, _view.Me, _view.GameState.Players);
        // The raised mana was only for filling the command. It has to be put back at once, since
        // the player's state is shared with everything else that reads the view.
        _view.Me.SetAttribute(AttributeType::Mana, mana);
        AddBestUses(more, play);
    }
    const float best = FindBestPlan(more, mana + 1).Worth;
    return best > worthWithout + UseOfRing;
}

// Gives one move, not the plan, or nothing if no plan is worth more than the present position. The
// ring goes before any card, since the better plan depends on its mana.
std::optional<AiMove> MovePlanner::FindNext() const {
    std::vector<AiMove> moves;
    for (const CcgRpc::CardCommandState& command : _view.Commands.valid_commands())
        AddBestUses(moves, command);
    const int32_t mana = _view.Me.QueryAttribute(AttributeType::Mana).Value;
    const Plan plan = FindBestPlan(moves, mana);
    if (IsRingWorthIt(moves, mana, plan.Worth)) {
        AiMove ring;
        ring.Decision.set_type(CcgRpc::USE_RING);
        return ring;
    }
    // Returned as a copy, because the plan points into the local list of moves.
    return plan.Moves.empty() ? std::nullopt : std::optional(*FindFirst(plan));
}

// The plan must hold at least one move. Order decides first, and the higher worth goes ahead where
// orders are equal.
const AiMove* MovePlanner::FindFirst(const Plan& plan) const {
    std::vector<const AiMove*> moves = plan.Moves;
    std::ranges::stable_sort(moves, [](const AiMove* a, const AiMove* b) {
        return a->Order != b->Order ? a->Order < b->Order : a->Worth > b->Worth;
    });
    if (moves.size() < 2 || moves.front()->Order == 0 || !_view.Attention.PlansTurn)
        return moves.front();
    // Plays the whole plan with one move drawn to the front and the rest in content's order. The
    // worth is the one the model holds after the last Play, without another search for attacks.
    auto judge = [&](size_t first) {
        Battle::Position position = _start;
        Play(*moves[first], position);
        for (size_t i = 0; i < moves.size(); i++) {
            if (i != first)
                Play(*moves[i], position);
        }
        return position.Worth;
    };
    // Content knows best where the model sees no difference.
    size_t best = 0;
    // Only content's own choice gets this head start. If it is judged 4, the bar is 4.5: 4.3
    // fails, 4.8 passes, and the next one then has to beat 4.8.
    float highest = judge(0) + WorthOfOrder;
    // The moves are sorted, so the first one with LastOfAll ends the loop. Those that want to come
    // last are still played in each trial, but aren't moved to the front.
    for (size_t i = 1; i < moves.size() && moves[i]->Order < LastOfAll; i++) {
        const float worth = judge(i);
        if (worth > highest) {
            highest = worth;
            best = i;
        }
    }
    return moves[best];
}
