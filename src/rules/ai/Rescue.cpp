/*
 * Works out how far an effect eases the opponent's next blow. `Weigh` copies both fronts from the
 * battle's start, lets `Apply` change the copies for each weight and creature concerned, and
 * scales what `FindRescue` makes of them by `SavedLife`.
 */
#include "rules/ai/Rescue.h"

#include <algorithm>

#include "rules/ai/Battle.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace Rescue {

namespace {

constexpr float SavedLife = 35;

struct Defence {
    Battle::Front Mine;
    Battle::Front Theirs;
    int32_t Healing = 0;
};

void Apply(const AiView& view, CommonAiWeight::CommonWeightType type, int32_t amount, const ServerCard& target,
           Defence& defence) {
    using enum CommonAiWeight::CommonWeightType;
    // An index outside the two lanes counts for the nearer one; a negative one would otherwise
    // become a huge `size_t`.
    const auto lane = static_cast<size_t>(std::clamp(target.CurrentLaneIndex, 0, 1));
    const int32_t health = target.CurrentHealth;
    if (view.IsMine(target)) {
        const bool isGuard = target.MustBeAttackedFirst();
        // A new guard brings all its health to the lane, a buff only its amount, and only if the
        // creature guards already.
        if (type == GiveGuard && !isGuard)
            defence.Mine.Guard[lane] += health;
        else if (type == HealthBuff && isGuard)
            defence.Mine.Guard[lane] += amount;
        return;
    }
    const int32_t power = target.QueryAttribute(AttributeType::Attack).Value;
    // A stopped creature takes its whole power out of the blow. With power 5 and health 3,
    // `Damage` of 3 takes away 5 and `Damage` of 2 nothing, but `SquareDebuff` of 2 takes away 2.
    const bool isStopped = type == DestroyCreature || type == UnsummonCreature || type == Shackle ||
                           type == TransformEnemy || ((type == Damage || type == SquareDebuff) && amount >= health);
    if (isStopped)
        defence.Theirs.Power[lane] -= power;
    else if (type == SquareDebuff)
        defence.Theirs.Power[lane] -= std::min(amount, power);
}

}  // namespace

float Weigh(const AiView& view, const FullAiWeight& weight, ServerCard& source, ServerCard* target,
            const LaneIdentifier& lane) {
    const Battle& battle = *view.Battle;
    Defence defence{battle.Start().Mine, battle.Start().Theirs};
    if (battle.FindRescue(defence.Mine, defence.Theirs, 1) == 0)
        return 0;
    // Without a target, only the opponent's creatures are gathered, so guards and buffs for one's
    // own add nothing.
    CardList targets;
    if (target)
        targets.push_back(target);
    else if (view.Opponent)
        targets = view.GameState.CardCatalog->GatherCardsInZone(view.Opponent->NetId, GameZoneName::CreatureBoard);
    for (const CommonWeightInfo& info : weight.CommonWeights) {
        const int32_t amount = view.AmountOf(info, source, target);
        if (info.WeightType == CommonAiWeight::CommonWeightType::HealPlayer)
            defence.Healing += amount;
        for (const ServerCard* card : targets) {
            if (card->HasSubtype(CardSubtype::Creature) &&
                (target || lane.LaneIndex < 0 || card->CurrentLaneIndex == lane.LaneIndex))
                Apply(view, info.WeightType, amount, *card, defence);
        }
    }
    return SavedLife * battle.FindRescue(defence.Mine, defence.Theirs, defence.Healing);
}

}  // namespace Rescue
