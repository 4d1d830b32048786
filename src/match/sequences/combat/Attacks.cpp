/*
 * Plays the attack items of the match log as movement: each sequence looks up attacker and target
 * through a Blow, loads a visual effect and plays it on them. The Attacking flag outlives the
 * single sequence: the wind-up sets it, and the strike, its flight home or a cancel clears it. The
 * strike sequence ends while the flight still runs as a routine of its own, so later items can
 * overlap with it.
 */
#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/combat/AttackEffects.h"
#include "match/sequences/effects/SequenceFxUtils.h"

// These sequences only move the cards: damage and deaths are items of their own. From the wind-up until it is home
// again, an attacker is `Attacking`, and its lane leaves it alone.

using namespace SequenceFxUtils;
using namespace SequenceUtils;

namespace {

struct Blow {
    // The owner comes from the header even when the cards come from another item, as in
    // SequenceCardFight. Either card may be null.
    Blow(const MatchLogAnimationData& data, const CcgRpc::HistoryItem& cards, const BoardState& board)
        : Owner(SideOf(data.HeaderContext->acting_player_instance_id())),
          Attacker(board.FindCardByNetUid(cards.actor_card_net_uid())),
          Target(board.FindCardByNetUid(cards.target_card_net_uid())) {}
    Blow(const MatchLogAnimationData& data, const BoardState& board) : Blow(data, *data.HeaderContext, board) {}

    bool HasBothCards() const { return Attacker && Target; }
    CardFx ShownBy(Ptr<CardFxDefinition> definition) const {
        return {.Definition = std::move(definition), .Owner = Owner, .Source = Attacker, .Target = Target};
    }
    // Needs a non-null Attacker, which callers check first.
    void CallOff() const {
        Attacker->Attacking = false;
        Attacker->SetAnimating(false);
    }

    PlayerControllerType Owner;
    Ref<Card3D> Attacker;
    Ref<Card3D> Target;
};

// The next sequences play meanwhile, and may kill the attacker or move its place.
Routine FlyHome(Ref<VisualDirector> effect, Ref<Card3D> attacker, Ref<IClientGameZone> lane) {
    // Kept by value: by the end the object may be gone or stand for another card, and then its
    // flag must stay untouched.
    CardNetUid netUid = attacker->NetUid();
    Vector3 from = attacker->Transform().Position();
    effect->SetData(attacker);
    effect->SetPosition(VisualDirectorPosition::Source, from);
    effect->Play();
    while (effect && effect->CurrentlyPlaying()) {
        // The target point follows the slot each frame. Once the card has left the lane, the last
        // point stays.
        if (lane && lane->ContainsCard(netUid.Id))
            effect->SetPosition(VisualDirectorPosition::Target, lane->FindCardPosition(netUid.Id));
        co_await NextFrame();
    }
    if (attacker && attacker->NetUid() == netUid)
        attacker->Attacking = false;
}

}  // namespace

SEQUENCE(SequenceCardPrepAttack, ACTION_PREP_ATTACK) {
    Blow blow(*data, *board);
    // An attacker still on its way back from an earlier attack is waited for; a missing one ends
    // the wait at once.
    co_await WaitUntil([blow] { return !blow.Attacker || !blow.Attacker->ReturningFromAttack; });
    // Set even when the target is missing and nothing will play, so a later strike or cancel item
    // has to clear it.
    if (blow.Attacker)
        blow.Attacker->Attacking = true;
    if (blow.HasBothCards()) {
        auto windUp = LoadCardFx(board, FindFxDefinition(AttackEffects::WindUp), blow.Attacker->ClientCard,
                                 blow.Target->ClientCard);
        co_await windUp;
        if (windUp->Visual) {
            windUp->Visual->SetData(board, blow.Owner, blow.Attacker, nullptr);
            blow.Attacker->CardUI->PlayDefaultAnimation();
            windUp->Visual->Play();
        }
        // The player's own creature has spoken when it was aimed.
        if (blow.Owner == PlayerControllerType::Opponent)
            PlayCardVO(blow.Attacker, CardVOType::Attack);
        co_await VisualDirector::WaitForComplete(windUp->Visual);
    }
    co_await NextFrame();
}

SEQUENCE(SequenceCardAttack, ACTION_DO_ATTACK) {
    Blow blow(*data, *board);
    if (!blow.HasBothCards()) {
        if (blow.Attacker)
            blow.CallOff();
        co_return;
    }
    // Together, so that the attacker does not hang over its target.
    const auto load = [&](const char* name) {
        return LoadCardFx(board, FindFxDefinition(name), blow.Attacker->ClientCard, blow.Target->ClientCard);
    };
    const auto wayHome = load(AttackEffects::WayHome), strike = load(AttackEffects::Strike);
    co_await wayHome;
    co_await strike;
    // Noted before the wait, since the visual may be gone once it has played.
    const bool hasStruck = static_cast<bool>(strike->Visual);
    if (hasStruck) {
        strike->Visual->SetData(board, blow.Owner, blow.Attacker, blow.Target);
        strike->Visual->Play();
        co_await VisualDirector::WaitForComplete(strike->Visual);
    }

    auto lane = board->FindGameZoneWithCard(blow.Attacker);
    if (hasStruck && lane && wayHome->Visual) {
        // Not awaited, so the sequence ends here and FlyHome clears the flag when the flight is
        // over.
        StartRoutine(FlyHome(wayHome->Visual, blow.Attacker, lane));
        co_return;
    }
    // Without a flight nothing else would clear the flag, and the way-home visual, loaded but
    // unplayed, has to be discarded.
    blow.Attacker->Attacking = false;
    if (wayHome->Visual)
        wayHome->Visual->Discard();
}

// A finishing blow, not the way home, which content calls "card_finish_attack".
SEQUENCE(SequenceCardFinishAttack, ACTION_END_ATTACK) {
    if (Blow blow(*data, *board); blow.HasBothCards())
        co_await PlayFx(board, blow.ShownBy(FindFxDefinition(AttackEffects::Strike)));
}

SEQUENCE(SequenceCardCancelAttack, ACTION_CANCEL_ATTACK) {
    if (Blow blow(*data, *board); blow.Attacker) {
        blow.CallOff();
        co_await NextFrame();
    }
}

// A fight that an effect orders.
SEQUENCE(SequenceCardFight, ACTION_FIGHT) {
    if (Blow blow(*data, *data->ActionData, *board); blow.HasBothCards())
        co_await PlayFx(board, blow.ShownBy(FindFxDefinition(*data)));
}
