/*
 * Plays the effects of one action and lets each affected card take its new state when its own
 * effect ends. `PlayCardFx` lists one entry per affected card, waits until all are loaded, drops
 * those without a director and hands the rest to `PlayLoadedFx`, which runs each as a routine of
 * its own on the board. `FxSeries` runs the same routine for entries that arrive one by one. The
 * list of updated cards is shared with the completion callbacks, so that cards without an effect
 * can be brought up to date at the end.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "config/match/LaneSides.h"
#include "match/board/BoardState.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

namespace SequenceFxUtils {

namespace {

void Call(const FxLoadedData::Callback& callback, FxLoadedData& effect) {
    if (callback)
        callback(effect);
}

void LetTargetSpeak(const FxLoadedData& effect, CardVOType line) {
    if (!effect.TargetCard)
        return;
    // The object still has its old model while the effect runs, so the line comes from a model
    // made from the record. The object only lends its place.
    if (effect.IsChangeCard && effect.HistoryCard.is_full_state()) {
        SequenceUtils::PlayCardVO(Make<ClientCard>(effect.HistoryCard), line, nullptr, &effect.TargetCard->Transform());
    } else {
        SequenceUtils::PlayCardVO(effect.TargetCard, line);
    }
}

void PlaySummonLine(const FxLoadedData& effect) {
    if (!effect.PlaySummonVO)
        return;
    if (effect.SummonVOCard)
        SequenceUtils::PlayCardVO(effect.SummonVOCard, CardVOType::Play);
    else
        LetTargetSpeak(effect, CardVOType::Play);
}

// Takes the entry by value: the callbacks get a reference to this routine's own copy, which lives
// until the last of them has returned.
Routine PlayEntry(Ref<BoardState> board, FxLoadedData effect) {
    Ref<VisualDirector> director = effect.Visual();
    if (!director) {
        // Afterwards its card may be back in the pool.
        PlaySummonLine(effect);
        Call(effect.OnNonFxExecute, effect);
        co_return;
    }
    // A given callback does all of the aiming, since `SetData` is not called beside it. Either way
    // the director has its data before `Play`.
    if (effect.OnEachPrePlay)
        effect.OnEachPrePlay(effect);
    else
        director->SetData(board, SequenceUtils::SideOf(effect.HistoryCard), effect.SourceCard, effect.TargetCard);
    director->Play();
    Call(effect.OnEachStartPlay, effect);
    PlaySummonLine(effect);
    // Also ends when the director itself has gone in the meantime.
    while (director && !director->IsTimelineComplete()) {
        Call(effect.OnEachUpdate, effect);
        co_await NextFrame();
    }
    // Before the completion callback, which may send the card back to the pool.
    if (effect.PlayDamageVO)
        LetTargetSpeak(effect, CardVOType::Hit);
    Call(effect.OnEachComplete, effect);
}

// Where the effects of one action come from.
struct Origin {
    PlayerControllerType Owner;
    int32_t NetUid;
    Ref<Card3D> Card;
};

void Aim(BoardState& board, const CcgRpc::HistoryItem& action, const Origin& origin, const FxLoadedData& effect) {
    VisualDirector& director = *effect.Visual();
    Ref<Card3D> target = effect.TargetCard;
    bool usesDeadCard = effect.LoadResult->Definition->UseDeadCardPosition;
    auto avatarPosition = [&](PlayerControllerType side) {
        auto avatar = board.FindAvatar(side);
        return avatar ? std::optional(avatar->Transform().Position()) : std::nullopt;
    };

    // An acting lane goes before everything else, even when both source and target have an object.
    if (action.use_acting_lane()) {
        SequenceUtils::SetLaneTriggerFxData(board, director, target, origin.Owner,
                                            LaneSides::PositionOf(action.acting_lane_index()),
                                            CardLaneType(action.acting_lane_type()));
    } else if (origin.Card && target) {
        director.SetData(&board, origin.Owner, origin.Card, target);
    } else if (target) {
        // The source has no card object any more. The effect starts where it died, or at its player, because a played
        // action doesn't die on the board.
        auto from = usesDeadCard ? FindDeadCardPosition(board, origin.NetUid) : std::nullopt;
        director.SetData(&board, origin.Owner,
                         from.value_or(avatarPosition(origin.Owner).value_or(target->Transform().Position())), target);
    } else if (!origin.Card) {
        Log::Warning(Format("No source and target information to play fx: {0}", director.Name()));
    } else if (usesDeadCard) {
        // Start and goal are the same point, so the effect plays on the spot: where the affected
        // card died, or else at the source.
        Vector3 at = FindDeadCardPosition(board, effect.HistoryCard.card_net_uid())
                         .value_or(origin.Card->Transform().Position());
        director.SetData(&board, origin.Owner, at, at);
    } else if (auto to = avatarPosition(origin.Owner == PlayerControllerType::Player ? PlayerControllerType::Opponent
                                                                                     : PlayerControllerType::Player)) {
        director.SetData(&board, origin.Owner, origin.Card->Transform().Position(), *to);
    }
}

// A drain runs from the drained card to the one that gains.
Origin FindOrigin(const BoardState& board, const MatchLogAnimationData& data, bool isDrain) {
    const CcgRpc::HistoryItem &header = *data.HeaderContext, &action = *data.ActionData;
    // An actor of 0 in the action means that the header names it. A drain has no such second
    // choice.
    int32_t netUid = isDrain ? action.target_card_net_uid() : action.actor_card_net_uid();
    if (!isDrain && netUid == 0)
        netUid = header.actor_card_net_uid();
    return {SequenceUtils::SideOf(header.acting_player_instance_id()), netUid, FindCardOrBearer(board, netUid)};
}

bool SurvivesDamage(const CcgRpc::HistoryCard& card) {
    // A record that brings only attributes tells nothing about health, so it counts as no survival
    // and the card stays silent.
    return (card.is_full_state() || card.use_current_health()) && card.current_health() > 0;
}

// One for each affected card. Those that have played add their card to `updated`.
std::vector<FxLoadedData> ListEffects(const Ref<BoardState>& board, const Ptr<MatchLogAnimationData>& data,
                                      const Ptr<CardFxDefinition>& definition,
                                      const std::shared_ptr<std::vector<int32_t>>& updated) {
    const CcgRpc::HistoryItem& action = *data->ActionData;
    const int32_t drainUid = action.drain_target_card_net_uid();
    // It counts as a drain only while the gaining card has an object. Then every entry aims at
    // that card, and the origin is the action's target; otherwise the effects run from the actor
    // to the affected cards.
    const Ref<Card3D> drainTarget = drainUid != 0 ? board->FindCardByNetUid(drainUid) : nullptr;
    const Origin origin = FindOrigin(*board, *data, drainTarget != nullptr);
    auto sourceModel = origin.Card ? origin.Card->ClientCard : board->Piles.FindNonVisualClientCard(origin.NetUid);

    auto repeats = NewRepeatHandle();
    std::vector<FxLoadedData> effects;
    for (const CcgRpc::HistoryCard& card : action.affected_cards_array()) {
        Ref<Card3D> target = drainTarget ? drainTarget : board->FindCardByNetUid(card.card_net_uid());
        // Has to come before loading, because the target's model helps to choose the variant, and
        // a hidden card would give the wrong one.
        UpdateCardFromHistoryCard(target, card, *board);
        effects.push_back(
            {.LoadResult = LoadCardFx(board, definition, sourceModel, ModelOf(target), {}, repeats),
             .HistoryCard = card,
             .SourceCard = origin.Card,
             .TargetCard = target,
             .PlayDamageVO = action.type() == CcgRpc::ACTION_DAMAGE && SurvivesDamage(card),
             .IsChangeCard = action.type() == CcgRpc::ACTION_CHANGE_CARD,
             .OnEachPrePlay = [=](FxLoadedData& effect) { Aim(*board, *data->ActionData, origin, effect); },
             .OnEachComplete =
                 [=](FxLoadedData& effect) {
                     // The state changes first, then the card is noted as done, which keeps
                     // `PlayCardFx` from updating it a second time.
                     UpdateModifiedAttributes(*board, *data, effect.TargetCard, effect.HistoryCard);
                     updated->push_back(effect.HistoryCard.card_net_uid());
                 }});
    }
    return effects;
}

}  // namespace

Routine PlayLoadedFx(Ref<BoardState> board, std::vector<FxLoadedData> effects) {
    auto first = effects.empty() ? nullptr : effects.front().LoadResult;
    // The first entry decides for the whole group, whatever the later ones say.
    bool areSeparate = first && first->Definition && first->Definition->SeparateIfGrouped;
    std::vector<RoutineHandle> playing;
    for (FxLoadedData& effect : effects) {
        Ref<VisualDirector> director = effect.Visual();
        bool isLater = !playing.empty();
        // Separate effects wait for the end of the one before. In a repeatable chain only the
        // start is delayed: with a hold time of 0.2, three effects start at about 0, 0.2 and 0.4
        // seconds. All others start without a wait between them.
        if (isLater && areSeparate)
            co_await playing.back();
        else if (isLater && director && director->IsPartOfRepeatableDef && director->RepeatableHoldTime > 0)
            co_await WaitSeconds(director->RepeatableHoldTime);
        // The board may have gone during the wait, and then nothing more can be started.
        if (!board)
            co_return;
        playing.push_back(board->StartRoutine(PlayEntry(board, std::move(effect))));
    }
    for (const RoutineHandle& effect : playing)
        co_await effect;
}

Ptr<FxDefinitionLoadResult> FxSeries::Load(Ptr<ClientCard> source, Ptr<ClientCard> target) const {
    // All loads of a series share one handle, which links them as repeats of one effect.
    return LoadCardFx(_board, _definition, std::move(source), std::move(target), {}, _repeats);
}

Routine FxSeries::PlayLoadedFxIndividual(FxLoadedData effect) {
    // Both directors are taken before the entry is moved into its routine below.
    Ref<VisualDirector> previous = std::exchange(_previous, effect.Visual());
    float holdTime = effect.Visual() ? effect.Visual()->RepeatableHoldTime : 0;
    // The hold time is that of the new effect and runs from this call, so time spent on loading
    // before the call comes on top of it.
    if (previous && previous->IsPartOfRepeatableDef && holdTime > 0)
        co_await WaitSeconds(holdTime);
    else
        co_await VisualDirector::WaitForComplete(previous);
    _playing.push_back(_board->StartRoutine(PlayEntry(_board, std::move(effect))));
}

// Call it after the last `PlayLoadedFxIndividual` has been awaited: an effect added during this
// loop could move the list under it.
Routine FxSeries::WaitForAll() {
    for (const RoutineHandle& effect : _playing)
        co_await effect;
}

Routine PlayCardFx(Ref<BoardState> board, Ptr<MatchLogAnimationData> data, Ptr<CardFxDefinition> definition) {
    if (!data->HeaderContext || !data->ActionData) {
        const auto& given = data->HeaderContext ? data->HeaderContext : data->ActionData;
        const std::string type = given ? HistoryUtilities::NameOf(given->type()) : "none";
        if (!data->HeaderContext)
            Log::Warning(Format("Match log header context is null. From history type: {0}", type));
        if (!data->ActionData)
            Log::Warning(Format("Match log action data is null. From history type: {0}", type));
        co_return;
    }
    auto updated = std::make_shared<std::vector<int32_t>>();
    std::vector<FxLoadedData> effects =
        ListEffects(board, data, definition ? definition : FindFxDefinition(*data), updated);
    // As all loads are already running, waiting for them in turn takes about as long as the
    // slowest. `PlaysSummonVO` can be asked only of a finished result.
    for (FxLoadedData& effect : effects) {
        co_await effect.LoadResult;
        effect.PlaySummonVO = effect.LoadResult->PlaysSummonVO();
    }
    // These entries have no callback for the case without an effect. Their cards are not in
    // `updated`, so the last line takes care of them: of cards 7, 8 and 9, when only 8 has an
    // effect, 7 and 9 change there.
    std::erase_if(effects, [](const FxLoadedData& effect) { return !effect.Visual(); });
    co_await PlayLoadedFx(board, std::move(effects));
    UpdateModifiedAttributesMultiple(*board, *data, *updated);
}

}  // namespace SequenceFxUtils
