/*
 * Plays the effects of a card on a Position of the battle model, to learn what they would do
 * before they happen in the match. Run first refuses effects with an action that the two tables of
 * steps don't know, then sets up a Scene and takes the effects in order. Conditions and selectors
 * are put to the rules and the real cards, while the outcome is written to the Position. Steps
 * share the Scene, where they also note whatever the model can't show. Run's answer tells whether
 * the judged Position says enough to be used.
 */
#include "rules/ai/Foresight.h"

#include <algorithm>
#include <forward_list>
#include <typeindex>
#include <unordered_map>
#include <utility>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/effects/TriggeredEffect.h"
#include "rules/ai/Arrival.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/cards/ItemActions.h"
#include "rules/effects/cards/KeywordActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/cards/TriggerAndLinkActions.h"
#include "rules/effects/players/CardMoveActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/MatchFlowActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace Foresight {

namespace {

// What one call of Run hands from step to step. Position is a reference to the caller's own, so a
// step changes it at once and later actions find the result.
struct Scene {
    const AiView& View;
    Battle& Battle;
    ActionArguments Arguments;
    Battle::Position& Position;
    // Where the source is, or comes to be.
    int32_t OwnLane = 0;
    // Something happens that the model can't show.
    bool HidesSomething = false;
    // How many cards the action found, and which of them it comes to now.
    size_t FoundCount = 0;
    // Goes up after each fighter and is read, like the count, by the step that spreads damage.
    size_t FoundIndex = 0;

    // Amounts that are left to chance come from the view's guesses, not from the match. Evaluating
    // twice may therefore give two different numbers, which is why loops take the amount once
    // beforehand.
    int32_t Evaluate(const ActionValueData& amount) const {
        return EvaluateValue(amount, Arguments.CardArguments, Arguments.PlayerArguments, Arguments.TriggerArguments,
                             View.Guesses);
    }
};

using CardStep = void (*)(Scene&, const ICardAction&, size_t fighter);
using PlayerStep = void (*)(Scene&, const IPlayerAction&, const PlayerState& player);

// The cast isn't checked. It holds because a step is looked up by the exact type of its action, so
// the type named here must be the one under which the step stands in its table.
template <class Action, class Interface>
const Action& As(const Interface& action) {
    return static_cast<const Action&>(action);
}

// A named function, since RunCardAction recognises it by its address. Its actions count as known
// but change nothing on the board.
void ShowNothing(Scene&, const ICardAction&, size_t) {}

void Enchant(Scene& scene, size_t fighter, const Enchantment& enchantment, int32_t stacks) {
    // One change that the model can show is enough to leave the flag alone: attack together with
    // an unknown attribute doesn't set it, the unknown attribute by itself does. An enchantment
    // without any changes sets it too.
    scene.HidesSomething |= std::ranges::none_of(enchantment.AttributeModifications, [](const auto& change) {
        return change.AttributeName == AttributeType::Attack || change.AttributeName == AttributeType::MaxHealth ||
               Battle::TraitOf(change.AttributeName) != 0;
    });
    scene.Battle.Enchant(scene.Position, fighter, enchantment, stacks);
}

template <class Action>
void EnchantOnce(Scene& scene, const ICardAction& action, size_t fighter) {
    Enchant(scene, fighter, *As<Action>(action).Enchantment, 1);
}

template <class Action>
void EnchantOften(Scene& scene, const ICardAction& action, size_t fighter) {
    const auto& stacking = As<Action>(action);
    Enchant(scene, fighter, *stacking.Enchantment, scene.Evaluate(stacking.StackCount));
}

// For actions that work out by themselves how much they add to an attribute.
void Grow(Scene& scene, size_t fighter, AttributeType attribute, EnchantmentAttributeModificationType type,
          int32_t amount) {
    // The enchantment lives just for this call. That is enough, because a Position holds numbers
    // and traits and no pointer to what caused them.
    Enchantment growth;
    growth.AttributeModifications.push_back({type, attribute, amount});
    Enchant(scene, fighter, growth, 1);
}

// Takes both numbers by value, so callers may read them straight from the stance that is about to
// change.
void SetBody(Scene& scene, size_t fighter, int32_t power, int32_t health) {
    using enum EnchantmentAttributeModificationType;
    Enchantment both;
    both.AttributeModifications = {{Set, AttributeType::Attack, power}, {Set, AttributeType::MaxHealth, health}};
    Enchant(scene, fighter, both, 1);
}

// Where chance picks the item, a usual one stands for it.
void EquipNew(Scene& scene, const ICardAction& action, size_t fighter) {
    const Ptr<Card> item =
        GameManager::Instance().GetCard(As<CardActions::EquipNewItem>(action).ItemReference.CardIdReference);
    constexpr int32_t UsualPower = 2;
    constexpr int32_t UsualHealth = 1;
    using enum EnchantmentAttributeModificationType;
    Grow(scene, fighter, AttributeType::Attack, Add,
         item ? item->GetIntegerAttribute(AttributeType::Attack) : UsualPower);
    Grow(scene, fighter, AttributeType::MaxHealth, Add,
         item ? item->GetIntegerAttribute(AttributeType::MaxHealth) : UsualHealth);
}

void Destroy(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.Destroy(scene.Position, fighter);
}

void Remove(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.Remove(scene.Position, fighter);
}

// The trait is a template argument so that each variant is a plain function without state, as the
// table of steps requires.
template <Battle::Trait trait>
void Give(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.Give(scene.Position, fighter, trait);
}

// The card goes back to the hand, where its owner may play it again.
void Return(Scene& scene, const ICardAction&, size_t fighter) {
    // The card counts for the side that the creature fights on, whoever caused the return. Sending
    // back an opponent's creature thus gives the opponent a card.
    scene.Battle.AddToHand(scene.Position, scene.Battle.IsMine(fighter), 1);
    scene.Battle.Remove(scene.Position, fighter);
}

void CreateToken(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    const auto& creation = As<PlayerActions::CreateToken>(action);
    const int32_t count = scene.Evaluate(creation.NumTokens);
    // Cards made in a hand are merely counted, for either player, so the token itself needn't be
    // known.
    if (creation.CreateInZoneType == GameZoneType::Hand) {
        scene.Battle.AddToHand(scene.Position, &player == &scene.View.Me, count);
        return;
    }
    const Ptr<Card> token = GameManager::Instance().GetCard(creation.CardReference.CardIdReference);
    // The model can add tokens to the computer's side of the board alone. Anything else is noted
    // as hidden, and the remaining actions still run.
    if (!token || creation.CreateInZoneType != GameZoneType::Board || &player != &scene.View.Me) {
        scene.HidesSomething = true;
        return;
    }
    const CardConditionalArguments& cards = scene.Arguments.CardArguments;
    const InsertPosition& place = creation.InsertPosition;
    // The lane that was aimed at goes before the lane of the source. If lane 0 was chosen and the
    // text says the other lane, the token comes to 1; a constant lane ignores both.
    const int32_t chosen = cards.LaneDecision.IsValid() ? cards.LaneDecision.LaneIndex : scene.OwnLane;
    const int32_t lane = place.Type == InsertPosition::LaneChoiceType::Constant ? static_cast<int32_t>(place.Lane)
                         : place.Comparison == InsertPosition::PositionComparison::OtherLane ? 1 - chosen
                                                                                             : chosen;
    // Measured once, before the first token takes a place. Asking again in the loop would stop too
    // early: with room for 4, two tokens would leave room for 2 just as i reaches 2. Without
    // FillLane, 3 tokens and room for 2 make 2.
    const int32_t room = scene.Battle.FindRoom(scene.Position, lane);
    for (int32_t i = 0; i < (creation.FillLane ? room : std::min(count, room)); i++)
        scene.Battle.SummonToken(scene.Position, *token, lane);
}

void CreateTokenBeside(Scene& scene, const ICardAction& action, size_t fighter) {
    const auto& creation = As<CardActions::CreateTokenRelativeToCardOnCreatureBoard>(action);
    const Ptr<Card> token = GameManager::Instance().GetCard(creation.CardReference.CardIdReference);
    if (!token || !scene.Battle.IsMine(fighter)) {
        scene.HidesSomething = true;
        return;
    }
    const int32_t side = scene.Position.Stances[fighter].Traits & Battle::IsInRightLane ? 1 : 0;
    const int32_t lane = creation.Lane == InsertPosition::PositionComparison::OtherLane ? 1 - side : side;
    // A full lane isn't marked as hidden: that no token comes is the true outcome.
    if (scene.Battle.FindRoom(scene.Position, lane) > 0)
        scene.Battle.SummonToken(scene.Position, *token, lane);
}

void DrawCards(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    const auto& draw = As<PlayerActions::DrawCards>(action);
    const bool isOwnDeck = draw.DrawFrom == PlayerActions::DrawCards::DrawDeck::Self;
    // The deck may be the other player's, but the cards and any broken runes still go to the
    // player who draws.
    const PlayerState* owner = isOwnDeck ? &player : scene.View.GameState.FindOtherPlayer(player.NetId);
    const bool isMine = &player == &scene.View.Me;
    const size_t avatar = isMine ? scene.Battle.MyAvatar() : scene.Battle.OpponentsAvatar();
    const int32_t wanted = scene.Evaluate(draw.NumCards);
    const int32_t left = owner ? scene.View.GameState.CardCatalog->FindCardCount(GameZoneName::Deck, owner->NetId) : 0;
    scene.Battle.AddToHand(scene.Position, isMine, std::min(wanted, left));
    // Draws that the deck can't serve break runes instead. For 3 wanted cards and 1 left, one card
    // is added and i runs over 1 and 2, so two runes break.
    for (int32_t i = left; i < wanted && !draw.IgnoreDeckingRule && avatar != Battle::Nobody; i++)
        scene.Battle.BreakNextRune(scene.Position, avatar);
}

void RefreshHand(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    PlayerActions::DrawCards draw;
    const int32_t wanted = As<PlayerActions::RefreshHand>(action).NumDrawOverride;
    // Becomes an ordinary draw of what the hand lacks, so that an empty deck is dealt with in one
    // place.
    CardList held = scene.View.GameState.CardCatalog->GatherCardsInZone(player.NetId, GameZoneName::Hand);
    // It will have left the hand.
    std::erase(held, scene.Arguments.CardArguments.SelfCard);
    // An override of 3 with three held cards, one of them the card being played, leaves 2 and
    // draws 1. A hand that already holds more draws nothing, as the difference is cut off at 0.
    draw.NumCards.ConstantValue =
        std::max(0, (wanted > 0 ? wanted : player.FindHandSize()) - static_cast<int32_t>(held.size()));
    DrawCards(scene, draw, player);
}

// The cards on the model of the board that the selectors find.
CardList FindFighting(const Scene& scene, const std::vector<Ptr<ICardConditionalExpression>>& selectors) {
    CardList fighting;
    // Fighters that died earlier in the same run are left out here, and so are tokens, which have
    // no card to test. The selectors then look at the cards themselves and not at their stances.
    for (size_t i = 0; i < scene.Battle.FighterCount(); i++) {
        if (scene.Position.Stances[i].Health > 0 && scene.Battle.CardOf(i))
            fighting.push_back(scene.Battle.CardOf(i));
    }
    return CardConditionals::EvaluateSelectorsOnServerCardList(selectors, fighting, scene.Arguments);
}

// Leaving an action out of this table makes Run refuse any list of effects that contains it. An
// action that may be ignored has to be entered with ShowNothing.
const std::unordered_map<std::type_index, CardStep> CardSteps = {
    {typeid(CardActions::Damage),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         scene.Battle.Damage(scene.Position, fighter, scene.Evaluate(As<CardActions::Damage>(action).HealthLoss));
     }},
    {typeid(CardActions::Heal),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         scene.Battle.Heal(scene.Position, fighter, scene.Evaluate(As<CardActions::Heal>(action).HealthGain));
     }},
    {typeid(CardActions::DistributeDamageRandomly),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         const int32_t total = scene.Evaluate(As<CardActions::DistributeDamageRandomly>(action).TotalDamage);
         const auto count = static_cast<int32_t>(scene.FoundCount);
         // Chance is replaced by an even spread, with the remainder going to the first ones found:
         // 7 damage on 3 creatures gives 3, 2 and 2. The count can't be 0, as the step runs only
         // for a fighter that was found.
         const bool getsMore = static_cast<int32_t>(scene.FoundIndex) < total % count;
         scene.Battle.Damage(scene.Position, fighter, total / count + (getsMore ? 1 : 0));
     }},
    {typeid(CardActions::Fight),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         // The first creature that the inciter selectors find does the fighting, and the fighter
         // of this step is its target. Without an inciter nothing happens.
         const CardList fighting = FindFighting(scene, As<CardActions::Fight>(action).InciterSelectors);
         if (!fighting.empty())
             scene.Battle.Fight(scene.Position, scene.Battle.Find(fighting.front()), fighter);
     }},
    {typeid(CardActions::BuffAttributeByAttack),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         const auto& growth = As<CardActions::BuffAttributeByAttack>(action);
         // Reads the power from the position, so what earlier actions of the same run added is
         // included.
         Grow(scene, fighter, growth.ToAttributeName, growth.ModificationType, scene.Position.Stances[fighter].Power);
     }},
    {typeid(CardActions::BuffAttributeByHealth),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         const auto& growth = As<CardActions::BuffAttributeByHealth>(action);
         Grow(scene, fighter, growth.ToAttributeName, growth.ModificationType, scene.Position.Stances[fighter].Health);
     }},
    {typeid(CardActions::SwapCombatStats),
     [](Scene& scene, const ICardAction&, size_t fighter) {
         const Battle::Stance& stance = scene.Position.Stances[fighter];
         // Health goes in as power and power as health: 2/5 becomes 5/2. Both are copied before
         // either is set.
         SetBody(scene, fighter, stance.Health, stance.Power);
     }},
    {typeid(CardActions::BuffStatsToEqual),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         using enum CardActions::BuffStatsToEqual::BuffDirection;
         // The list form of minmax returns copies, so nothing here refers to the stance once
         // SetBody changes it. A 2/5 creature becomes 5/5 for Highest and 2/2 otherwise.
         const auto [lower, higher] =
             std::minmax<int32_t>({scene.Position.Stances[fighter].Power, scene.Position.Stances[fighter].Health});
         const int32_t both = As<CardActions::BuffStatsToEqual>(action).Direction == Highest ? higher : lower;
         SetBody(scene, fighter, both, both);
     }},
    {typeid(CardActions::CreateTokenRelativeToCardOnCreatureBoard), CreateTokenBeside},
    {typeid(CardActions::EquipNewItem), EquipNew},
    {typeid(CardActions::Silence),
     [](Scene& scene, const ICardAction&, size_t fighter) { scene.Battle.Silence(scene.Position, fighter); }},
    {typeid(CardActions::Freeze), Give<Battle::IsHeld>},
    {typeid(CardActions::Ward), Give<Battle::Wards>},
    {typeid(CardActions::Cover), Give<Battle::Hides>},
    {typeid(CardActions::GiveKeyword),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         const uint16_t trait = Battle::TraitOf(As<CardActions::GiveKeyword>(action).KeywordAttrib);
         // An attribute without a trait makes no difference in the model, so it is noted as
         // hidden.
         scene.HidesSomething |= trait == 0;
         scene.Battle.Give(scene.Position, fighter, trait);
     }},
    {typeid(CardActions::ChangeLane),
     [](Scene& scene, const ICardAction&, size_t fighter) { scene.Battle.ChangeLane(scene.Position, fighter); }},
    {typeid(CardActions::Buff), EnchantOnce<CardActions::Buff>},
    {typeid(CardActions::Debuff), EnchantOnce<CardActions::Debuff>},
    {typeid(CardActions::SetOnBoardStats), EnchantOnce<CardActions::SetOnBoardStats>},
    {typeid(CardActions::StackingBuff), EnchantOften<CardActions::StackingBuff>},
    {typeid(CardActions::StackingDebuff), EnchantOften<CardActions::StackingDebuff>},
    {typeid(CardActions::Destroy), Destroy},
    {typeid(CardActions::Banish), Remove},
    {typeid(CardActions::ReturnToDeck), Remove},
    {typeid(CardActions::ReturnToHand), Return},
    {typeid(CardActions::AddHanger), ShowNothing},
    {typeid(CardActions::Consume), ShowNothing},
    {typeid(CardActions::CreateLink), ShowNothing},
    {typeid(CardActions::PlayCustomFx), ShowNothing},
    {typeid(CardActions::SetLogMessageSourceCard), ShowNothing},
};

// Nobody can lose more cards than are in the hand.
void MoveCards(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    const auto& move = As<PlayerActions::MoveCards>(action);
    // The model knows hands as a number of cards; moves from other zones can't be shown.
    if (move.FromZoneName != GameZoneName::Hand) {
        scene.HidesSomething = true;
        return;
    }
    const int32_t held = scene.View.GameState.CardCatalog->FindCardCount(GameZoneName::Hand, player.NetId);
    // The loss is a negative count. Moving 3 cards out of a hand of 2 costs 2.
    scene.Battle.AddToHand(scene.Position, &player == &scene.View.Me, -std::min(held, scene.Evaluate(move.NumCards)));
}

// Works like the table for cards, with a step that runs once per selected player. An entry with an
// empty body stands for something that may be passed over without being marked as hidden.
const std::unordered_map<std::type_index, PlayerStep> PlayerSteps = {
    {typeid(PlayerActions::DrawCards), DrawCards},
    {typeid(PlayerActions::RefreshHand), RefreshHand},
    {typeid(PlayerActions::BreakRunesOfPlayer),
     [](Scene& scene, const IPlayerAction& action, const PlayerState& player) {
         const size_t avatar = &player == &scene.View.Me ? scene.Battle.MyAvatar() : scene.Battle.OpponentsAvatar();
         const int32_t count = scene.Evaluate(As<PlayerActions::BreakRunesOfPlayer>(action).NumRunes);
         for (int32_t i = 0; i < count && avatar != Battle::Nobody; i++)
             scene.Battle.BreakNextRune(scene.Position, avatar);
     }},
    {typeid(PlayerActions::DamageAvatarOfPlayer),
     [](Scene& scene, const IPlayerAction& action, const PlayerState& player) {
         const size_t avatar = &player == &scene.View.Me ? scene.Battle.MyAvatar() : scene.Battle.OpponentsAvatar();
         if (avatar != Battle::Nobody)
             scene.Battle.Damage(scene.Position, avatar,
                                 scene.Evaluate(As<PlayerActions::DamageAvatarOfPlayer>(action).Amount));
     }},
    {typeid(PlayerActions::CreateToken), CreateToken},
    {typeid(PlayerActions::MoveCards), MoveCards},
    {typeid(PlayerActions::RaiseHorde),
     [](Scene& scene, const IPlayerAction&, const PlayerState&) {
         // Chance fills the lane as far as there is room.
         constexpr float EachPlace = 4;
         const LaneIdentifier& lane = scene.Arguments.CardArguments.LaneDecision;
         // Only the worth is raised, by 12 for three free places. No creatures are placed, so
         // later effects in the run can't find them.
         scene.Position.Extra += EachPlace * static_cast<float>(scene.Battle.FindRoom(scene.Position, lane.LaneIndex));
     }},
    {typeid(PlayerActions::IncrementShoutLevel), [](Scene&, const IPlayerAction&, const PlayerState&) {}},
};

// None for an action that the model can't show.
template <class Step, class Action>
Step FindStep(const std::unordered_map<std::type_index, Step>& steps, const Action& action) {
    // For a polymorphic object typeid gives the dynamic type, and the keys must match it exactly:
    // a class derived from a listed one isn't found.
    return Lists::ValueAt(steps, typeid(action));
}

// Whether chance takes one of the cards that the selectors find.
bool IsLottery(const CardEffectAction& action) {
    return action.SelectorSort.Method == CardListSort::SortMethod::Random &&
           action.SelectorSort.NumToReturn.ConstantValue == 1;
}

// RunCardAction applies its step to whatever the selectors find and can otherwise handle just one
// random pick. Any other limit, such as two of four, is therefore refused. An entry without an
// action is fine, as Run skips it.
bool IsKnown(const CardEffectAction& action) {
    return !action.Action || (FindStep(CardSteps, *action.Action) &&
                              (action.SelectorSort.NumToReturn.ConstantValue == 0 || IsLottery(action)));
}

bool IsKnown(const Effect& effect) {
    return std::ranges::all_of(effect.CardActions, [](const CardEffectAction& action) { return IsKnown(action); }) &&
           std::ranges::all_of(effect.PlayerActions, [](const PlayerEffectAction& action) {
               return !action.Action || FindStep(PlayerSteps, *action.Action);
           });
}

bool Holds(const Scene& scene, const Effect& effect, const LaneConditionalArguments& lanes) {
    const ActionArguments& arguments = scene.Arguments;
    // Tests the match and not the Position, so a condition doesn't see what earlier effects did in
    // the model.
    return ServerEffectUtilities::TestConditions(arguments.TriggerGameState,
                                                 {effect.ExecuteValueRequirements, effect.ExecuteCardRequirements,
                                                  effect.ExecutePlayerRequirements, effect.ExecuteLaneRequirements},
                                                 arguments.TriggerArguments, arguments.CardArguments,
                                                 arguments.PlayerArguments, lanes);
}

// Goes on as if chance had taken the first card, but reckons with the average of all.
void RunLottery(Scene& scene, const CardEffectAction& action, CardStep step, const CardList& found) {
    // Each trial must start from the same position, or the results would pile up on one another.
    const Battle::Position before = scene.Position;
    Battle::Position first;
    float sum = 0;
    for (const ServerCard* card : found) {
        scene.Position = before;
        step(scene, *action.Action, scene.Battle.Find(card));
        scene.Battle.Judge(scene.Position);
        sum += scene.Position.Worth;
        if (card == found.front())
            first = scene.Position;
    }
    scene.Position = first;
    // If three cards lead to worths of 10, 4 and 7, the position goes on as the first with 10, and
    // Extra takes up the difference to the average of 7, which is -3. The caller makes sure that
    // something was found, so the division holds.
    scene.Position.Extra += sum / static_cast<float>(found.size()) - first.Worth;
}

void RunCardAction(Scene& scene, const CardEffectAction& action) {
    const CardStep step = FindStep(CardSteps, *action.Action);
    // Leaves before the selectors are asked. Otherwise a mere presentation that points at a card
    // in the hand would be marked as hidden.
    if (step == &ShowNothing)
        return;
    const CardList found = FindFighting(scene, action.Selectors);
    scene.FoundCount = found.size();
    scene.FoundIndex = 0;
    if (found.size() > 1 && IsLottery(action))
        return RunLottery(scene, action, step, found);
    // The list is settled before the first step, so what one step does to the board doesn't change
    // whom the next ones reach.
    for (const ServerCard* card : found) {
        step(scene, *action.Action, scene.Battle.Find(card));
        scene.FoundIndex++;
    }
    if (!found.empty())
        return;
    // The computer's own cards elsewhere, such as those in its hand. It doesn't look at its opponent's.
    auto isElsewhere = [&](const ServerCard& card) {
        return scene.View.IsMine(card) && scene.Battle.Find(&card) == Battle::Nobody;
    };
    // Nothing on the board was found. If the selectors do fit a card elsewhere, the effect does
    // something that the model misses; if they fit none, the action truly does nothing and the
    // flag keeps its value.
    scene.HidesSomething |=
        !CardConditionals::EvaluateSelectorsOnServerCardList(
             action.Selectors, scene.View.GameState.CardCatalog->GatherCardList(isElsewhere), scene.Arguments)
             .empty();
}

void RunPlayerAction(Scene& scene, const PlayerEffectAction& action) {
    const PlayerStep step = FindStep(PlayerSteps, *action.Action);
    for (const PlayerState* player : PlayerConditionals::SelectFromMatch(action.Selectors, scene.Arguments))
        step(scene, *action.Action, *player);
}

}  // namespace

bool Run(const AiView& view, const std::vector<Ptr<Effect>>& effects, ServerCard& source, ServerCard* target,
         const LaneIdentifier& lane, Battle::Position& position) {
    // Checked for the whole list before anything is touched, so a refusal here leaves the position
    // as it was. An empty list is refused as well.
    if (effects.empty() || !std::ranges::all_of(effects, [](const Ptr<Effect>& effect) { return IsKnown(*effect); }))
        return false;
    const Battle::Position before = position;
    Scene scene{view, *view.Battle, view.MakeArguments(source, target, lane), position};
    // Cards that aren't on the board yet get an Arrival that must last while the effects run.
    // Adding to a forward list never moves the elements already in it.
    std::forward_list<Arrival> arrivals;
    for (size_t i = 0; i < view.Battle->FighterCount(); i++) {
        ServerCard* card = view.Battle->CardOf(i);
        // The source is kept even without health, because its lane is needed for OwnLane. If it
        // isn't among the fighters, that stays 0.
        const bool isThere = position.Stances[i].Health > 0 || card == &source;
        if (!card || !isThere)
            continue;
        const int32_t laneIndex = position.Stances[i].Traits & Battle::IsInRightLane ? 1 : 0;
        if (card == &source)
            scene.OwnLane = laneIndex;
        if (card->CurrentGameZoneType != GameZoneType::Board)
            arrivals.emplace_front(*card, *view.GameState.CardCatalog, laneIndex);
    }
    // Read after the arrivals are set up, and so with the zone and lane that the card shows by
    // then.
    const LaneIdentifier own{source.CurrentGameZoneName, source.OwnerNetId, source.CurrentLaneIndex};
    for (const Ptr<Effect>& effect : effects) {
        // Asked before each effect: once an avatar is dead, the rest counts for nothing. Within an
        // effect, actions on cards come before those on players.
        if (view.Battle->IsOver(position))
            break;
        if (!Holds(scene, *effect, {view.GameState.CardCatalog, own, lane}))
            continue;
        for (const CardEffectAction& action : effect->CardActions) {
            if (action.Action)
                RunCardAction(scene, action);
        }
        for (const PlayerEffectAction& action : effect->PlayerActions) {
            if (action.Action)
                RunPlayerAction(scene, action);
        }
    }
    // Compares the causes and not Worth, which Judge is yet to bring up to date.
    const bool isChanged = position.Extra != before.Extra || position.Stances != before.Stances;
    view.Battle->Judge(position);
    // Damage that shows is enough for true even if something else is hidden. An effect that does
    // nothing and hides nothing is also true, since its outcome is known. Only a hidden effect
    // without a visible trace gives false, and the position has been judged by then all the same.
    return isChanged || !scene.HidesSomething;
}

}  // namespace Foresight
