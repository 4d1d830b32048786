#include "rules/ai/Foresight.h"

#include <algorithm>
#include <optional>
#include <typeindex>
#include <unordered_map>
#include <utility>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/effects/TriggeredEffect.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/effects/cards/KeywordActions.h"
#include "rules/effects/cards/MoveActions.h"
#include "rules/effects/cards/PresentationActions.h"
#include "rules/effects/cards/StatActions.h"
#include "rules/effects/cards/TriggerAndLinkActions.h"
#include "rules/effects/players/CreationActions.h"
#include "rules/effects/players/DrawActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace Foresight {

namespace {

struct Scene {
    const AiView& View;
    Battle& Battle;
    ActionArguments Arguments;
    Battle::Position& Position;
    // Where the source is, or comes to be.
    int32_t OwnLane = 0;
    // Something happens that the model can't show.
    bool HidesSomething = false;

    int32_t Evaluate(const ActionValueData& amount) const {
        return EvaluateValue(amount, Arguments.CardArguments, Arguments.PlayerArguments, Arguments.TriggerArguments,
                             View.Guesses);
    }
};

using CardStep = void (*)(Scene&, const ICardAction&, size_t fighter);
using PlayerStep = void (*)(Scene&, const IPlayerAction&, const PlayerState& player);

template <class Action, class Interface>
const Action& As(const Interface& action) {
    return static_cast<const Action&>(action);
}

void ShowNothing(Scene&, const ICardAction&, size_t) {}

void Enchant(Scene& scene, size_t fighter, const Enchantment& enchantment, int32_t stacks) {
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

void Remove(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.Remove(scene.Position, fighter);
}

template <Battle::Trait trait>
void Give(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.Give(scene.Position, fighter, trait);
}

// Its owner may play it again.
void Return(Scene& scene, const ICardAction&, size_t fighter) {
    scene.Battle.AddToHand(scene.Position, scene.Battle.IsMine(fighter), 1);
    scene.Battle.Remove(scene.Position, fighter);
}

void CreateToken(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    const auto& creation = As<PlayerActions::CreateToken>(action);
    const int32_t count = scene.Evaluate(creation.NumTokens);
    if (creation.CreateInZoneType == GameZoneType::Hand) {
        scene.Battle.AddToHand(scene.Position, &player == &scene.View.Me, count);
        return;
    }
    const Ptr<Card> token = GameManager::Instance().GetCard(creation.CardReference.CardIdReference);
    if (!token || creation.CreateInZoneType != GameZoneType::Board || &player != &scene.View.Me) {
        scene.HidesSomething = true;
        return;
    }
    const CardConditionalArguments& cards = scene.Arguments.CardArguments;
    const InsertPosition& place = creation.InsertPosition;
    const int32_t chosen = cards.LaneDecision.IsValid() ? cards.LaneDecision.LaneIndex : scene.OwnLane;
    const int32_t lane = place.Type == InsertPosition::LaneChoiceType::Constant ? static_cast<int32_t>(place.Lane)
                         : place.Comparison == InsertPosition::PositionComparison::OtherLane ? 1 - chosen
                                                                                             : chosen;
    const int32_t room = scene.Battle.FindRoom(scene.Position, lane);
    for (int32_t i = 0; i < (creation.FillLane ? room : std::min(count, room)); i++)
        scene.Battle.SummonToken(scene.Position, *token, lane);
}

void DrawCards(Scene& scene, const IPlayerAction& action, const PlayerState& player) {
    const auto& draw = As<PlayerActions::DrawCards>(action);
    const bool isOwnDeck = draw.DrawFrom == PlayerActions::DrawCards::DrawDeck::Self;
    const PlayerState* owner = isOwnDeck ? &player : scene.View.GameState.FindOtherPlayer(player.NetId);
    const bool isMine = &player == &scene.View.Me;
    const size_t avatar = isMine ? scene.Battle.MyAvatar() : scene.Battle.OpponentsAvatar();
    const int32_t wanted = scene.Evaluate(draw.NumCards);
    const int32_t left = owner ? scene.View.GameState.CardCatalog->FindCardCount(GameZoneName::Deck, owner->NetId) : 0;
    scene.Battle.AddToHand(scene.Position, isMine, std::min(wanted, left));
    for (int32_t i = left; i < wanted && !draw.IgnoreDeckingRule && avatar != Battle::Nobody; i++)
        scene.Battle.Exhaust(scene.Position, avatar);
}

const std::unordered_map<std::type_index, CardStep> CardSteps = {
    {typeid(CardActions::Damage),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         scene.Battle.Damage(scene.Position, fighter, scene.Evaluate(As<CardActions::Damage>(action).HealthLoss));
     }},
    {typeid(CardActions::Heal),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         scene.Battle.Heal(scene.Position, fighter, scene.Evaluate(As<CardActions::Heal>(action).HealthGain));
     }},
    {typeid(CardActions::Fight),
     [](Scene& scene, const ICardAction&, size_t fighter) {
         const size_t self = scene.Battle.Find(scene.Arguments.CardArguments.SelfCard);
         if (self != Battle::Nobody)
             scene.Battle.Fight(scene.Position, self, fighter);
     }},
    {typeid(CardActions::Silence),
     [](Scene& scene, const ICardAction&, size_t fighter) { scene.Battle.Silence(scene.Position, fighter); }},
    {typeid(CardActions::Freeze), Give<Battle::IsHeld>},
    {typeid(CardActions::Ward), Give<Battle::Wards>},
    {typeid(CardActions::Cover), Give<Battle::Hides>},
    {typeid(CardActions::GiveKeyword),
     [](Scene& scene, const ICardAction& action, size_t fighter) {
         const uint16_t trait = Battle::TraitOf(As<CardActions::GiveKeyword>(action).KeywordAttrib);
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
    {typeid(CardActions::Destroy), Remove},
    {typeid(CardActions::Banish), Remove},
    {typeid(CardActions::ReturnToDeck), Remove},
    {typeid(CardActions::ReturnToHand), Return},
    {typeid(CardActions::Consume), ShowNothing},
    {typeid(CardActions::PlayCustomFx), ShowNothing},
    {typeid(CardActions::SetLogMessageSourceCard), ShowNothing},
};

const std::unordered_map<std::type_index, PlayerStep> PlayerSteps = {
    {typeid(PlayerActions::DrawCards), DrawCards},
    {typeid(PlayerActions::DamageAvatarOfPlayer),
     [](Scene& scene, const IPlayerAction& action, const PlayerState& player) {
         const size_t avatar = &player == &scene.View.Me ? scene.Battle.MyAvatar() : scene.Battle.OpponentsAvatar();
         if (avatar != Battle::Nobody)
             scene.Battle.Damage(scene.Position, avatar,
                                 scene.Evaluate(As<PlayerActions::DamageAvatarOfPlayer>(action).Amount));
     }},
    {typeid(PlayerActions::CreateToken), CreateToken},
    {typeid(PlayerActions::IncrementShoutLevel), [](Scene&, const IPlayerAction&, const PlayerState&) {}},
};

// None for an action that the model can't show.
template <class Step, class Action>
Step FindStep(const std::unordered_map<std::type_index, Step>& steps, const Action& action) {
    return Lists::ValueAt(steps, typeid(action));
}

// Chance may find anybody.
bool IsKnown(const CardEffectAction& action) {
    return !action.Action ||
           (FindStep(CardSteps, *action.Action) && action.SelectorSort.NumToReturn.ConstantValue == 0);
}

bool IsKnown(const Effect& effect) {
    return std::ranges::all_of(effect.CardActions, [](const CardEffectAction& action) { return IsKnown(action); }) &&
           std::ranges::all_of(effect.PlayerActions, [](const PlayerEffectAction& action) {
               return !action.Action || FindStep(PlayerSteps, *action.Action);
           });
}

bool Holds(const Scene& scene, const Effect& effect, const LaneConditionalArguments& lanes) {
    const ActionArguments& arguments = scene.Arguments;
    return ServerEffectUtilities::TestConditions(arguments.TriggerGameState,
                                                 {effect.ExecuteValueRequirements, effect.ExecuteCardRequirements,
                                                  effect.ExecutePlayerRequirements, effect.ExecuteLaneRequirements},
                                                 arguments.TriggerArguments, arguments.CardArguments,
                                                 arguments.PlayerArguments, lanes);
}

void RunCardAction(Scene& scene, const CardEffectAction& action) {
    const CardStep step = FindStep(CardSteps, *action.Action);
    if (step == &ShowNothing)
        return;
    auto select = [&](const CardList& cards) {
        return CardConditionals::EvaluateSelectorsOnServerCardList(action.Selectors, cards, scene.Arguments);
    };
    CardList fighting;
    for (size_t i = 0; i < scene.Battle.FighterCount(); i++) {
        if (scene.Position.Stances[i].Health > 0 && scene.Battle.CardOf(i))
            fighting.push_back(scene.Battle.CardOf(i));
    }
    const CardList found = select(fighting);
    for (const ServerCard* card : found)
        step(scene, *action.Action, scene.Battle.Find(card));
    if (!found.empty())
        return;
    // Its own cards elsewhere, such as those in the hand. The computer doesn't look at its opponent's.
    auto isElsewhere = [&](const ServerCard& card) {
        return scene.View.IsMine(card) && scene.Battle.Find(&card) == Battle::Nobody;
    };
    scene.HidesSomething |= !select(scene.View.GameState.CardCatalog->GatherCardList(isElsewhere)).empty();
}

void RunPlayerAction(Scene& scene, const PlayerEffectAction& action) {
    const PlayerStep step = FindStep(PlayerSteps, *action.Action);
    for (const PlayerState* player : PlayerConditionals::SelectFromMatch(action.Selectors, scene.Arguments))
        step(scene, *action.Action, *player);
}

// Tests ask the source itself where it is. As long as its text runs, a creature is where it comes to be.
class Arrival {
public:
    Arrival(ServerCard& creature, int32_t lane)
        : _creature(creature),
          _zoneType(std::exchange(creature.CurrentGameZoneType, GameZoneType::Board)),
          _zoneName(std::exchange(creature.CurrentGameZoneName, GameZoneName::CreatureBoard)),
          _lane(std::exchange(creature.CurrentLaneIndex, lane)) {}
    ~Arrival() {
        _creature.CurrentGameZoneType = _zoneType;
        _creature.CurrentGameZoneName = _zoneName;
        _creature.CurrentLaneIndex = _lane;
    }
    Arrival(const Arrival&) = delete;

private:
    ServerCard& _creature;
    GameZoneType _zoneType;
    GameZoneName _zoneName;
    int32_t _lane;
};

}  // namespace

bool Run(const AiView& view, const std::vector<Ptr<Effect>>& effects, ServerCard& source, ServerCard* target,
         const LaneIdentifier& lane, Battle::Position& position) {
    if (!std::ranges::all_of(effects, [](const Ptr<Effect>& effect) { return IsKnown(*effect); }))
        return false;
    const Battle::Position before = position;
    Scene scene{view, *view.Battle, view.MakeArguments(source, target, lane), position};
    scene.HidesSomething = effects.empty();
    std::optional<Arrival> arrival;
    if (const size_t self = view.Battle->Find(&source); self != Battle::Nobody) {
        scene.OwnLane = position.Stances[self].Traits & Battle::IsInRightLane ? 1 : 0;
        if (source.CurrentGameZoneType != GameZoneType::Board)
            arrival.emplace(source, scene.OwnLane);
    }
    const LaneIdentifier own{source.CurrentGameZoneName, source.OwnerNetId, source.CurrentLaneIndex};
    for (const Ptr<Effect>& effect : effects) {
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
    const bool isChanged = position.Extra != before.Extra || position.Stances != before.Stances;
    view.Battle->Judge(position);
    return isChanged || !scene.HidesSomething;
}

}  // namespace Foresight
