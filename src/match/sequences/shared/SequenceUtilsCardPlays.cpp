/*
 * Shows how a played card leaves its zone, is previewed and takes effect, and speaks its voice
 * lines. A played card is taken off the board, or from the pool if the board has no object for it,
 * then previewed where needed, updated from its record and given to the main effect. After that
 * its object goes back to the pool: a spell lives on as a model in ActionBoard, while an item's
 * new bearer is recorded before its flight. Failed lookups are logged and end the routine.
 */
#include "audio/ArenaVOManager.h"
#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "ui/settings/SettingsManager.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

namespace {

// The field for each CardVOType.
constexpr std::string Card::* VoiceLines[] = {&Card::PlayCardVO, &Card::AttackCardVO,  &Card::DeathCardVO,
                                              &Card::HitCardVO,  &Card::SuccessCardVO, &Card::FailureCardVO};

// The owner is asked first, then the zone, and the lane last. An opponent's card that goes from
// Prophecy to the right lane therefore gets the prophecy effect.
const char* PreviewEffectOf(PlayerControllerType owner, GameZoneName from, ClientGameZonePosition to) {
    if (owner == PlayerControllerType::Player)
        return "card_play_preview_owner";
    if (from == GameZoneName::Prophecy)
        return "card_play_preview_prophecy_opponent";
    return to == ClientGameZonePosition::Right ? "card_play_preview_opponent_right" : "card_play_preview_opponent";
}

struct PlayedCard {
    Ref<Card3D> Card;
    // The card was in no zone of this board, so that it got a new object. Its owner hasn't seen it leave a hand.
    bool IsFromPool = false;
    // The zone in the card's own model if the board had it, otherwise the zone named in the
    // record.
    GameZoneName FromZone = GameZoneName::None;
};

// Takes the card out of its zone, so the caller has to give it back to the pool. Card is null if
// the pool has none either, and callers check for that before they use the rest.
PlayedCard TakePlayedCard(BoardState& board, const HistoryCard& historyCard) {
    if (auto card = board.RemoveAndGetCard(historyCard.card_net_uid()))
        return {card, false, card->ClientCard->GameZoneName};
    auto card = board.MatchCardPool->GetLaneCard(ZoneOf(historyCard));
    if (card)
        card->SetCardAndRefreshVisuals(CreateClientCard(historyCard), &board);
    return {card, true, ZoneOf(historyCard)};
}

void AnnounceCostlySpell(const ClientCard& card) {
    constexpr int32_t LeastCost = 7;
    const ArenaType arena = SettingsManager::Instance()->LastArenaType;
    // Only the two listed arenas count. The cost is the card's current value, not that of its
    // base: 6 stays silent, 7 is announced.
    if ((arena == ArenaType::Solo || arena == ArenaType::Versus) && card.BaseCard &&
        card.BaseCard->HasSubtype(CardSubtype::Spell) && card.GetAttributeValue(AttributeType::ManaCost) >= LeastCost)
        ArenaVOManager::OnEventTriggered(ArenaAudioTriggerType::MatchPlayerEvent_PlayActionCost7Plus);
}

// The last part of playing an item, shared by both ways to play one. It takes over the item's
// object and returns it to the pool when the effect is over.
Routine FlyOntoBearer(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, PlayerControllerType owner,
                      Ref<Card3D> item, Ref<Card3D> bearer) {
    // Done before the effect, so that the data already has the item on its bearer while it flies.
    board->Piles.UpdateItemOwner(item, bearer);
    co_await PlayFx(board, {.Definition = FindFxDefinition(*data),
                            .Owner = owner,
                            .Source = item,
                            .Target = bearer,
                            .SourceSpeaks = true,
                            .OnStart = [item](VisualDirector&) { item->Object().SetActive(true); }});
    board->MatchCardPool->ReturnCard(item);
}

}  // namespace

// Shows the card on its own before its main effect and leaves it with the caller, who still needs
// it. Without a zone in the options, the one in the card's model chooses the effect.
Routine SequenceUtils::ShowCardPreview(Ref<Card3D> animateCard, Ref<BoardState> board, PreviewOptions options) {
    if (!animateCard)
        co_return Log::Error("Cannot show card preview. Null Card3D");
    if (!animateCard->ClientCard)
        co_return Log::Error("Cannot show card preview. Null ClientCard in Card3D");
    const PlayerControllerType owner = SideOf(animateCard->OwnerNetId);
    auto definition = FindFxDefinition(PreviewEffectOf(
        owner, options.FromZone.value_or(animateCard->ClientCard->GameZoneName), options.DestinationPosition));
    if (!definition)
        co_return;

    // The card may come from a hand in another layout, so it is brought into the plain one and
    // redrawn before the effect shows it.
    animateCard->SetLayoutStyle(CardVisualLayoutType::Default);
    animateCard->RefreshAllVisuals(board, {.DontRefreshStatus = options.DontRefreshStatus});
    auto aim = [=](VisualDirector& director) { director.SetData(board, owner, animateCard, Vector3::Zero); };
    // Voice and card start together with the effect, not while it is loading. Only an opponent's
    // card speaks here, and only if the options ask for it.
    auto show = [=](VisualDirector&) {
        if (options.UsePlayVo && owner == PlayerControllerType::Opponent)
            PlayCardVO(animateCard, CardVOType::Play);
        animateCard->Object().SetActive(true);
    };
    co_await PlayFx(board, {.Definition = definition,
                            .Owner = owner,
                            .Source = animateCard,
                            .Overrides = {.ForceRevealed = options.IsRevealed},
                            .Aim = aim,
                            .OnStart = show});
}

Routine SequenceUtils::PlaySpell(Ptr<MatchLogAnimationData> data, HistoryCard affectedCard, Ref<BoardState> board) {
    const PlayerControllerType owner = SideOf(affectedCard);
    const PlayedCard spell = TakePlayedCard(*board, affectedCard);
    if (!spell.Card)
        co_return Log::Error("Cannot play spell. Null Card3D existing card");
    // A betrayed action was shown when it was first played.
    const bool isBetrayed = spell.FromZone == GameZoneName::Betray;
    // A player's own card from the hand needs no preview, as he has just played it. One that came
    // from the pool was not seen before.
    if (spell.IsFromPool && owner == PlayerControllerType::Player && !isBetrayed)
        co_await ShowCardPreview(spell.Card, board, {});

    // Comes before the opponent's preview and before the cost is read, so that both use the
    // record's values.
    UpdateModifiedAttributes(*board, *data, spell.Card, affectedCard);
    if (owner == PlayerControllerType::Opponent && !isBetrayed)
        co_await ShowCardPreview(spell.Card, board, {.FromZone = spell.FromZone});
    else
        AnnounceCostlySpell(*spell.Card->ClientCard);

    co_await PlayFx(
        board, {.Definition = FindFxDefinition(*data), .Owner = owner, .Source = spell.Card, .SourceSpeaks = true});
    board->MatchCardPool->ReturnCard(spell.Card);
    // The object is gone by now, so the pile gets a new model made from the record.
    board->Piles.ActionBoard.push_back(CreateClientCard(affectedCard));
}

// Like PlaySpell up to the preview, except that an opponent's item is previewed from whichever
// zone it comes. The bearer is checked first, before the item is taken out of its zone.
Routine SequenceUtils::PlayItem(Ptr<MatchLogAnimationData> data, HistoryCard itemHistoryCard, Ref<Card3D> targetCard,
                                Ref<BoardState> board) {
    if (!targetCard)
        co_return Log::Error("Cannot play item. Null targetcard");
    const PlayerControllerType owner = SideOf(itemHistoryCard);
    const PlayedCard item = TakePlayedCard(*board, itemHistoryCard);
    if (!item.Card)
        co_return Log::Error("Cannot play item. Null Card3D existing card");
    if (item.IsFromPool && owner == PlayerControllerType::Player)
        co_await ShowCardPreview(item.Card, board, {});

    UpdateModifiedAttributes(*board, *data, item.Card, itemHistoryCard);
    if (owner == PlayerControllerType::Opponent)
        co_await ShowCardPreview(item.Card, board, {.FromZone = item.FromZone});
    co_await FlyOntoBearer(data, board, owner, item.Card, targetCard);
}

// For an item whose object the caller has already made. The record is that of the bearer, not of
// the item. The item goes back to the pool on each path on which there was one.
Routine SequenceUtils::PlayNewItem(Ptr<MatchLogAnimationData> data, Ref<Card3D> itemCard, HistoryCard affectedCard,
                                   Ref<BoardState> board) {
    if (!itemCard)
        co_return Log::Error("Cannot play item. Null Card3D");
    Ref<Card3D> bearer = board->FindCardByNetUid(affectedCard.card_net_uid());
    const bool isBorrowed = !bearer;
    // A bearer that is not on the board gets an object for the length of the effect only.
    if (isBorrowed && (bearer = board->MatchCardPool->GetLaneCard(ZoneOf(affectedCard))))
        bearer->SetCardAndRefreshVisuals(CreateClientCard(affectedCard), board);
    if (!bearer) {
        board->MatchCardPool->ReturnCard(itemCard);
        co_return Log::Error("Cannot play spell/item. Null Card3D existing card");
    }

    co_await FlyOntoBearer(data, board, SideOf(itemCard->OwnerNetId), itemCard, bearer);
    // A borrowed bearer was built from this record and leaves again. One that stays on the board
    // still has to take over the new values.
    if (isBorrowed)
        board->MatchCardPool->ReturnCard(bearer);
    else
        UpdateModifiedAttributes(*board, *data, bearer, affectedCard);
}

// Lets the sound follow the card's object. The other overload does the rest and also checks the
// model.
void SequenceUtils::PlayCardVO(Ref<Card3D> card, CardVOType type, const ExclusiveVO& exclusive) {
    if (card)
        PlayCardVO(card->ClientCard, type, exclusive, &card->Transform());
    else
        Log::Warning(Format("Card is null will not play audio {0}", type));
}

// A voice line is extra, so a missing model or base card is only logged and the caller carries on.
void SequenceUtils::PlayCardVO(const Ptr<ClientCard>& card, CardVOType type, const ExclusiveVO& exclusive,
                               Ref<Transform> follow) {
    if (!card)
        return Log::Warning(Format("ClientCard is null will not play audio {0}", type));
    if (!card->BaseCard)
        return Log::Warning(Format("ClientCard.BaseCard is null will not play audio {0}", type));

    AudioPlaybackManager::WhenDone whenDone;
    // The list holds the cards that are speaking now. With 12 in it, another line of card 12 is
    // dropped, while card 15 is added and speaks. The callback keeps its own handle on the list
    // and takes the card out once its line is done, after which it may speak again.
    if (exclusive) {
        if (std::ranges::count(*exclusive, card->NetUid) > 0)
            return;
        exclusive->push_back(card->NetUid);
        whenDone = [exclusive, speaker = card->NetUid] { std::erase(*exclusive, speaker); };
    }
    // The type's value is the index, so the table has to keep the order of CardVOType: 2 finds
    // DeathCardVO. A value beyond the table is caught by the size check below.
    const auto line = static_cast<size_t>(type);
    AudioPlaybackManager::PlayCardAudio(card->BaseCard,
                                        line < std::size(VoiceLines) ? *card->BaseCard.*VoiceLines[line] : "",
                                        std::move(whenDone), follow);
}

// Aims an effect from a lane's type icon at a card. Without a target the end point is the origin
// of the board's space.
void SequenceUtils::SetLaneTriggerFxData(BoardState& board, VisualDirector& director, Ref<Card3D> target,
                                         PlayerControllerType owner, ClientGameZonePosition lanePosition,
                                         CardLaneType laneType) {
    director.SetData(&board, owner, board.LaneTypes.FindLaneTypeIconPosition(lanePosition, laneType),
                     target ? target->Transform().Position() : Vector3::Zero);
}
