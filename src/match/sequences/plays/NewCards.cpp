/*
 * Brings cards into play that were not there before: tokens that an effect creates, and a bearer
 * that an item brings along. In both cases the object gets its model first, is then entered in its
 * lane, and only then does the effect move it, because aiming needs the lane to know the card. A
 * token for a pile has no lane; its object is shown for the effect and then goes back to the pool.
 * Both sequences report the new cards to the board at the end, when the effects are over.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "match/board/BoardState.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"

using namespace SequenceFxUtils;
using namespace SequenceUtils;
using enum VisualDirectorPosition;

// --- Cards that an effect creates ---

static bool IsPile(GameZoneName zone) {
    return zone == GameZoneName::Deck || zone == GameZoneName::Cemetery;
}

// None for one that nobody sees yet: a copied item is shown when its bearer gains it.
static Ref<Card3D> TakeTokenCard(BoardState& board, GameZoneName zone) {
    // For these zones the caller goes on to the next record without building a model or an effect.
    const bool isUnseen = zone == GameZoneName::RemoveFromGame || zone == GameZoneName::ItemBoard;
    return isUnseen ? nullptr : board.MatchCardPool->GetLaneCard(zone);
}

static void TurnToken(Card3D& token, const ClientCard& model, GameZoneName zone) {
    // A card whose identity is not known shows its back and is turned by half a circle. Leaving
    // here keeps the layouts below from turning its face up.
    if (model.CardId == UniqueResourceId::InvalidResourceId_) {
        token.SetLayoutStyle(CardVisualLayoutType::BackShowing);
        token.Transform().SetEulerAngles({0, 0, 180});
        return;
    }
    // Piles, hand and view get the layout with texts, other zones the one for the board.
    bool showsTexts = IsPile(zone) || zone == GameZoneName::Hand || zone == GameZoneName::View;
    token.SetLayoutStyle(showsTexts ? CardVisualLayoutType::Default : CardVisualLayoutType::Board);
}

// Answers its lane; none for one that goes to a pile.
static Ref<IClientGameZone> PlaceToken(BoardState& board, Ref<Card3D> token, const CcgRpc::HistoryCard& created) {
    const GameZoneName zone = ZoneOf(created);
    // Whether there is a lane decides the rest of the token's way: AimToken, KeepTokenAimed and
    // LandToken all go by the answer. The token must already have its model, as Discard is given
    // it. For a deck nothing is recorded here.
    auto lane = board.FindLane(zone, SideOf(created), LaneOf(created));
    if (lane)
        lane->AddCardAnimating(token, created.current_position().position_index());
    else if (zone == GameZoneName::Cemetery)
        board.Piles.Discard(token->ClientCard, SideOf(created));
    return lane;
}

static void AimToken(Ref<BoardState> board, const FxLoadedData& effect, const std::optional<Vector3>& diedAt) {
    VisualDirector& director = *effect.Visual();
    // The target is preferred as the starting point, then the source. Only if neither is on the
    // board do the place of death and the avatar count.
    Ref<Card3D> token = effect.TokenCard, start = effect.TargetCard ? effect.TargetCard : effect.SourceCard;
    GameZoneName zone = ZoneOf(effect.HistoryCard);
    PlayerControllerType owner = SideOf(effect.HistoryCard);
    // What a dead card leaves comes from where it died, and what an action creates from its player.
    if (!start && diedAt)
        token->Transform().SetPosition(*diedAt);
    else if (auto from = start ? start : board->FindAvatar(owner))
        token->Transform().SetPosition(from->Transform().Position());
    // Read back from the token, so it must come after the token has been moved to its start.
    director.SetPosition(ProgrammaticStart, token->Transform().Position());

    // The token flies to its slot in the lane, or else to the place of its pile. With neither
    // there is no real goal, so the effect is given the start card, or the token itself.
    if (auto lane = effect.DestinationLane) {
        director.SetData(board, owner, token, lane->FindCardPosition(token->NetUid().Id), lane);
    } else if (IsPile(zone)) {
        director.SetData(board, owner, token, board->FindLocatorPosition(zone, owner));
    } else {
        Log::Error("Could not find valid destination for client Create Token sequence. Attempting to play defaults");
        director.SetData(board, owner, token, start ? start : token);
    }
}

static void KeepTokenAimed(FxLoadedData& effect) {
    if (effect.SourceCard)
        effect.Visual()->SetPosition(ProgrammaticStart, effect.SourceCard->Transform().Position());
    // Other cards can enter or leave the lane during the flight, so the slot is asked for in each
    // frame. A pile needs no such update.
    if (effect.DestinationLane)
        effect.Visual()->SetPosition(Target,
                                     effect.DestinationLane->FindCardPosition(effect.HistoryCard.card_net_uid()));
}

// Ends the token's way both after an effect and without one. In a lane the object stays and gets
// its status; otherwise it has done its work and returns to the pool.
static void LandToken(Ref<BoardState> board, const FxLoadedData& effect) {
    if (effect.DestinationLane)
        return effect.TokenCard->RefreshStatusVisuals();
    if (ZoneOf(effect.HistoryCard) == GameZoneName::Cemetery)
        board->Piles.UpdateDirtyGraveyardUi();
    // Lies on its pile until the last of its effect has faded.
    if (auto director = effect.Visual())
        director->OnReadyForCleanup.Add(
            board.Get(), [board, token = effect.TokenCard](auto&) { board->MatchCardPool->ReturnCard(token); });
    else
        board->MatchCardPool->ReturnCard(effect.TokenCard);
}

// Handles the created cards in the order of the action. Each is loaded and started in turn, and
// the common end of their effects is awaited after the loop.
MERGED_SEQUENCE(SequenceCreateToken, ACTION_CREATE_TOKEN) {
    const CcgRpc::HistoryItem& action = *data->ActionData;
    const int32_t targetUid = action.target_card_net_uid();
    // Without a header context the uid is 0, which stands for no source.
    const int32_t sourceUid = data->HeaderContext ? data->HeaderContext->actor_card_net_uid() : 0;
    Ref<Card3D> source = board->FindCardByNetUid(sourceUid), target = board->FindCardByNetUid(targetUid);
    // The target counts before the source: with target 12 and source 5 the place of 12 is looked
    // up, with target 0 that of 5. It is found once and shared by the tokens.
    const std::optional<Vector3> diedAt = FindDeadCardPosition(*board, targetUid != 0 ? targetUid : sourceUid);
    FxSeries series(board, FindFxDefinition(*data));

    for (const CcgRpc::HistoryCard& created : action.affected_cards_array()) {
        // Zone, side and lane come from the position, so a record without one cannot be placed.
        // The others are still created.
        if (!created.has_current_position()) {
            Log::Error("Could not determine card owner for create token sequence");
            continue;
        }
        const GameZoneName zone = ZoneOf(created);
        Ref<Card3D> token = TakeTokenCard(*board, zone);
        if (!token)
            continue;
        Ptr<ClientCard> model = CreateClientCard(created);
        TurnToken(*token, *model, zone);
        // Must be finished before PlaceToken, which may discard the model, and before AimToken,
        // which finds the slot by the token's uid.
        co_await token->SetCardAndRefreshVisuals(model, board);

        // The slot is taken before the effect loads, so that the lane already knows the token when
        // AimToken asks for its position.
        auto lane = PlaceToken(*board, token, created);
        auto loaded = series.Load(ModelOf(source), model);
        co_await loaded;
        // Cards that go to the deck or the hand arrive without a summon voice. For others it is
        // played here if the effect has no visual or its definition asks for it.
        bool isHeard = zone != GameZoneName::Deck && zone != GameZoneName::Hand;
        co_await series.PlayLoadedFxIndividual({
            .LoadResult = loaded,
            .HistoryCard = created,
            .SourceCard = source,
            .TargetCard = target,
            .TokenCard = token,
            .DestinationLane = lane,
            .PlaySummonVO = isHeard && (!loaded->Visual || loaded->PlaysSummonVO()),
            .SummonVOCard = token,
            .OnEachPrePlay = [=](FxLoadedData& effect) { AimToken(board, effect, diedAt); },
            .OnEachStartPlay = [](FxLoadedData& effect) { effect.TokenCard->Object().SetActive(true); },
            .OnEachUpdate = &KeepTokenAimed,
            .OnEachComplete = [board](FxLoadedData& effect) { LandToken(board, effect); },
            .OnNonFxExecute =
                [board](FxLoadedData& effect) {
                    // No effect has carried the token, so it is put in its slot before LandToken
                    // finishes it.
                    if (effect.DestinationLane)
                        PutInSlot(*effect.TokenCard, *effect.DestinationLane);
                    LandToken(board, effect);
                },
        });
    }
    // The board is told of new cards and the deck numbers are set only after the last effect has
    // ended.
    co_await series.WaitForAll();
    board->OnNewCardsCreated();
    SetPlayerDeckCardCounts(*data, *board);
}

// --- An item that brings its own bearer ---

// The effect carries the token from the item to its lane.
static Routine BringBearer(Ref<BoardState> board, Ptr<CardFxDefinition> definition, Ref<Card3D> item, Ref<Card3D> token,
                           Ref<IClientGameZone> lane) {
    // The callbacks refer to the parameters of this routine, which stay alive because it waits
    // here for the effect.
    co_await PlayFx(board, {.Definition = definition,
                            .Owner = SideOf(item->OwnerNetId),
                            .Source = item,
                            .Target = token,
                            .OnStart = [&](auto&) { token->Object().SetActive(true); },
                            .EachFrame =
                                [&](VisualDirector& effect) {
                                    // Follows the slot, which can move while the token is on its
                                    // way.
                                    effect.SetPosition(Target, lane->FindCardPosition(token->NetUid().Id));
                                },
                            .OnComplete =
                                [&](const FxDefinitionLoadResult& effect) {
                                    // Only effects that ask for the summon voice have the two
                                    // cards speak, the bearer first and then its item.
                                    if (!effect.PlaysSummonVO())
                                        return;
                                    PlayCardVO(token, CardVOType::Play);
                                    PlayCardVO(item, CardVOType::Play);
                                }});
    // The token is made visible when the effect starts. If it is still hidden here, no effect has
    // run and it is put in its slot directly.
    if (!token->Object().IsActiveSelf())
        PutInSlot(*token, *lane);
}

SEQUENCE(SequenceActionMobilize, ACTION_MOBILIZE) {
    // The first record is the item and the second its bearer, so fewer than two cannot be shown.
    if (!data->ActionData || data->ActionData->affected_cards_array_size() < 2)
        co_return;
    const CcgRpc::HistoryCard &itemRecord = data->ActionData->affected_cards_array(0),
                              &tokenRecord = data->ActionData->affected_cards_array(1);
    // Takes the item off the board. From here on this sequence holds the object and has to return
    // it to the pool, also when it gives up.
    Ref<Card3D> item = board->RemoveAndGetCard(itemRecord.card_net_uid());
    if (!item)
        co_return;
    const CcgRpc::CardPosition& place = tokenRecord.current_position();
    auto lane = board->FindLane(ZoneOf(tokenRecord), SideOf(tokenRecord), LaneOf(tokenRecord));
    if (!lane) {
        Log::Error(Format("Unhandled lane index passed to play card: {0}", place.lane_index()));
        board->MatchCardPool->ReturnCard(item);
        co_return;
    }

    Ptr<ClientCard> itemModel = CreateBestClientCard(itemRecord, item, nullptr);
    // Only an opponent's item has its layout set; the local player's keeps the one it has.
    if (SideOf(item->OwnerNetId) == PlayerControllerType::Opponent)
        item->SetLayoutStyle(CardVisualLayoutType::Default);
    co_await item->SetCardAndRefreshVisuals(itemModel, board);

    Ref<Card3D> token = board->MatchCardPool->GetLaneCard(GameZoneName::CreatureBoard);
    token->SetLayoutStyle(CardVisualLayoutType::Board);
    co_await token->SetCardAndRefreshVisuals(CreateClientCard(tokenRecord), board);
    // AddCardAnimating enters the token in the lane and answers its slot. BringBearer relies on
    // that entry when it asks the lane for the token's position.
    token->Transform().SetPosition(lane->AddCardAnimating(token, place.position_index()));

    co_await BringBearer(board, FindFxDefinition(*data), item, token, lane);
    // The item's object is still needed for this and, before it, as the source of the effect, so
    // it goes back to the pool only afterwards.
    board->Piles.UpdateItemOwner(item, token);
    board->MatchCardPool->ReturnCard(item);
    board->OnNewCardsCreated();
}
