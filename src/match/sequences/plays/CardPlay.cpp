/*
 * Shows a card being played, from the object in the hand to its slot in a lane. The sequence first
 * sorts out items with a bearer and cards bound for other zones, which go to PlayItem and
 * PlaySpell, and skips a card that already lies where the host wants it. The rest are removed from
 * their zone and passed to PlayCardToBoard, which then has to either place the object in the lane
 * or return it to the pool. An opponent's card gets a large preview on the way.
 */
#include "audio/ArenaVOManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "engine/content/AssetCache.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "ui/settings/SettingsManager.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;
using namespace SequenceUtils;

// The status is left out here on purpose: PlayCardToBoard refreshes it once the card has arrived.
// The caller has to await the handle, or the card would move on before its picture is ready.
static RoutineHandle ShowForBoard(Card3D& card, const Ptr<ClientCard>& model, Ref<BoardState> board) {
    card.ResetScale();
    card.SetLayoutStyle(CardVisualLayoutType::Board);
    return card.SetCardAndRefreshVisuals(model, board, {.DontRefreshStatus = true});
}

// What the opponent plays is shown large before it enters its lane.
static Routine ShowOpponentsPlay(Ref<Card3D> card, HistoryCard played, Ref<BoardState> board) {
    // This and the zone are read before the card receives the model of the played record, which
    // may no longer tell where the card came from.
    const bool isRevealed = card->IsRevealed();
    const GameZoneName fromZone = card->ClientCard->GameZoneName;
    co_await ShowForBoard(*card, CreateBestClientCard(played, card, nullptr), board);
    // A card from Betray takes on its new look without the large preview.
    if (fromZone != GameZoneName::Betray) {
        co_await ShowCardPreview(card, board,
                                 {.IsRevealed = isRevealed,
                                  .UsePlayVo = true,
                                  .DestinationPosition = LaneOf(played),
                                  .DontRefreshStatus = true,
                                  .FromZone = fromZone});
    }
}

// Speaks only in an arena and only for creatures. The limit is included: an attack of 7 stays
// silent, one of 8 is announced. It makes no difference which side played the card.
static void AnnounceGiant(const ClientCard& card) {
    constexpr int32_t GiantsPower = 8;
    if (SettingsManager::Instance()->LastArenaType != ArenaType::Unknown && card.BaseCard &&
        card.BaseCard->HasSubtype(CardSubtype::Creature) &&
        card.GetAttributeValue(AttributeType::Attack) >= GiantsPower)
        ArenaVOManager::OnEventTriggered(
            ArenaAudioTriggerType::MatchPlayerOrOpponentEvent_PlayCreaturewWithAttack8Plus);
}

static Routine PlayCardToBoard(Ptr<MatchLogAnimationData> data, Ref<Card3D> fromHand, Ref<BoardState> board) {
    const CcgRpc::HistoryCard& played = data->ActionData->affected_cards_array(0);
    const CcgRpc::CardPosition& place = played.current_position();
    bool isOpponents = SideOf(played) == PlayerControllerType::Opponent;
    auto lane = board->FindLane(ZoneOf(played), SideOf(played), LaneOf(played));
    if (!lane) {
        Log::Error(Format("Unhandled lane index passed to play card: {0}", place.lane_index()));
        // The caller has already taken the card out of its zone, so leaving without returning it
        // would lose the object.
        co_return board->MatchCardPool->ReturnCard(fromHand);
    }
    if (isOpponents)
        co_await ShowOpponentsPlay(fromHand, played, board);
    // Built after the preview, because ShowOpponentsPlay gives the card a new model and this one
    // should start from that state.
    Ptr<ClientCard> model = CreateBestClientCard(played, fromHand, nullptr);

    // An object is made for one kind of zone. If that of the hand is of the lane's kind it is used
    // again, otherwise one from the pool takes its place.
    const bool fitsLane = fromHand->GetVisualZoneType() == lane->GameZoneName();
    const Ref<Card3D> card = fitsLane ? fromHand : board->MatchCardPool->GetLaneCard(lane->GameZoneName());
    if (!card) {
        Log::Error("Cannot get pooled card for targeted game zone");
        co_return board->MatchCardPool->ReturnCard(fromHand);
    }
    co_await ShowForBoard(*card, model, board);
    // The object of the hand stays in sight until that for the lane has its picture.
    if (!fitsLane) {
        // The new object takes over the place and rotation of the old one before that is returned,
        // so that the change is not seen as a jump.
        card->Transform().SetPosition(fromHand->Transform().Position());
        card->Transform().SetRotation(fromHand->Transform().Rotation());
        board->MatchCardPool->ReturnCard(fromHand);
    }
    card->Object().SetActive(true);
    AnnounceGiant(*model);

    // Enters the card in the lane before the effect starts, so that the lane can answer its
    // position while it flies.
    Vector3 slot = lane->AddCardAnimating(card, place.position_index());
    auto actingSide = SideOf(data->HeaderContext->acting_player_instance_id());
    bool hasFlown = false;
    // The callbacks refer to local variables. That holds because the routine waits here until the
    // effect is done.
    co_await PlayFx(board, {.Definition = FindFxDefinition(*data),
                            .Source = card,
                            .SourceSpeaks = !isOpponents,
                            .Aim = [&](VisualDirector& effect) { effect.SetData(board, actingSide, card, slot, lane); },
                            .EachFrame =
                                [&](VisualDirector& effect) {
                                    // The lane can rearrange itself during the flight, so the
                                    // target is asked for again in each frame.
                                    effect.SetPosition(VisualDirectorPosition::Target,
                                                       lane->FindCardPosition(played.card_net_uid()));
                                },
                            .OnComplete = [&](auto&) { hasFlown = true; }});
    // Without a completed effect nothing has carried the card to its slot, so it is put there
    // directly.
    if (!hasFlown)
        PutInSlot(*card, *lane);

    board->LaneTypes.PlayLaneCardPlaceFx(LaneOf(played));
    // Makes up for the status that ShowForBoard left out.
    card->RefreshStatusVisuals();
    board->OnNewCardsCreated();
}

// A card that a player plays. The input plays it too, ahead of the host, while a target is still to be chosen.
SEQUENCE(SequenceCardPlay, ACTION_PLAY_TO_BOARD) {
    if (!data->ActionData) {
        Log::Error("Card play sequence has null action data");
        co_return;
    }
    if (SettingsManager::IsDeviceLikelyToOutOfMemoryCrash())
        AssetCache::UnloadUnused();
    if (data->ActionData->affected_cards_array().empty())
        co_return;
    // Only the first record is played, which is why an empty list has to leave above.
    const CcgRpc::HistoryCard& played = data->ActionData->affected_cards_array(0);

    // Uid 0 means that no bearer is named. A bearer that is not on the board is treated alike, and
    // the card goes on to the checks below.
    int32_t bearerUid = data->ActionData->equip_card_net_uid();
    if (auto bearer = bearerUid != 0 ? board->FindCardByNetUid(bearerUid) : nullptr) {
        co_await PlayItem(data, played, bearer, board);
        co_return;
    }
    if (ZoneOf(played) == GameZoneName::ItemBoard || ZoneOf(played) == GameZoneName::Board) {
        co_await PlaySpell(data, played, board);
        co_return;
    }

    auto zone = board->FindGameZoneWithCard(played.card_net_uid());
    if (!zone || !played.has_current_position())
        co_return;
    // Zone, lane and index must all agree. If the input has already put the card at index 2 and
    // the host says 2, nothing is played again; if the host says 0, the card is taken out and
    // played to its proper place.
    bool isInPlace = zone->GameZoneName() == ZoneOf(played) && zone->ClientGameZonePosition() == LaneOf(played) &&
                     zone->FindIndexForCard(played.card_net_uid()) == played.current_position().position_index();
    if (auto card = isInPlace ? nullptr : zone->RemoveAndGetCard(played.card_net_uid()))
        co_await PlayCardToBoard(data, card, board);
}
