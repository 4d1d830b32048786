#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <vector>

#include "base/Math.h"
#include "config/match/CardLaneType.h"
#include "config/match/MatchIds.h"
#include "match/sequences/AnimationSequence.h"
#include "match/session/PlayerControllerType.h"

class Card3D;
class ClientCard;
class VisualDirector;

ENUM(CardVOType, int32_t, Play, Attack, Death, Hit, Success, Failure);
ENUM(PropertyAnimateType, int32_t, Position, Rotation, Scale);
ENUM(AnimateTimingType, int32_t, DurationBased, SpeedBased);

struct TransformAnimateArgs {
    void SetMask(std::initializer_list<PropertyAnimateType> properties);
    bool Animates(PropertyAnimateType property) const;

    int32_t propertyMask = 0;
    AnimateTimingType timingType = AnimateTimingType::DurationBased;
    float duration = 0;
    // Units a second; for the rotation, degrees.
    float speed = 0;
    // Only while the rotation is not animated.
    bool lookAtTarget = false;
    // Position and rotation in the world, the scale local.
    Vector3 startPosition, startRotation, startScale;
    Vector3 endPosition, endRotation, endScale;
    Curve positionCurve, rotationCurve, scaleCurve;
};

// What many sequences do. Routines with unusable input log an error and end at once.
namespace SequenceUtils {

// ---- Cards of the history: shared/SequenceUtilsClientCards.cpp ----

// `Player` for the local player; `Opponent` for anybody else, and for an id that is nobody's.
PlayerControllerType SideOf(PlayerUniqueId player);
PlayerControllerType SideOf(int32_t playerUid);
PlayerControllerType SideOf(const CcgRpc::HistoryCard& card);
// `None` and `Left` for a card without a position.
GameZoneName ZoneOf(const CcgRpc::HistoryCard& card);
ClientGameZonePosition LaneOf(const CcgRpc::HistoryCard& card);
// The deck or the discard pile, where the card came from one of them; else `None`.
GameZoneName PileLeftBy(const CcgRpc::HistoryCard& card);

Ptr<ClientCard> CreateClientCard(const CcgRpc::HistoryCard& historyCard);
// A new one from a full record; else the one that the client has, moved to the record's place.
Ptr<ClientCard> CreateBestClientCard(const CcgRpc::HistoryCard& historyCard, Ref<Card3D> oldCard,
                                     Ptr<ClientCard> cemeteryClientCard);
// As a whole card; face down when the player may not see it.
RoutineHandle ShowInHand(Card3D& card, Ptr<ClientCard> model, BoardState& board);
// As `RecycleCard` does, but never an avatar.
void RecycleCard3D(BoardState& board, Ref<Card3D> card);
void UpdateDeckAndHandCount(BoardState& board, const CcgRpc::HistoryPlayer& player, PlayerControllerType side);
void SetPlayerDeckCardCounts(const MatchLogAnimationData& data, BoardState& board);
// The player's hand keeps a place for the card that their next turn brings.
void MakeRoomForDraw(const BoardState& board);
void FullCardRefresh(const MatchLogAnimationData& data, BoardState& board);
void FullCardRefreshSingle(BoardState& board, const CcgRpc::HistoryCard& historyCard);
Routine AttributeModificationAnimation(Ptr<MatchLogAnimationData> data, Ref<BoardState> board);

// ---- Playing a card: shared/SequenceUtilsCardPlays.cpp ----

struct PreviewOptions {
    bool IsRevealed = false;
    // Only the opponent's cards speak here.
    bool UsePlayVo = false;
    ClientGameZonePosition DestinationPosition = {};
    bool DontRefreshStatus = false;
    // The zone that the card is played from, when its model tells the new one already.
    std::optional<GameZoneName> FromZone = {};
};

// Shows the card large. It stays where the effect leaves it.
Routine ShowCardPreview(Ref<Card3D> animateCard, Ref<BoardState> board, PreviewOptions options);
Routine PlaySpell(Ptr<MatchLogAnimationData> data, CcgRpc::HistoryCard affectedCard, Ref<BoardState> board);
Routine PlayItem(Ptr<MatchLogAnimationData> data, CcgRpc::HistoryCard itemHistoryCard, Ref<Card3D> targetCard,
                 Ref<BoardState> board);
// `affectedCard` is the bearer. The item's object ends in the pool.
Routine PlayNewItem(Ptr<MatchLogAnimationData> data, Ref<Card3D> itemCard, CcgRpc::HistoryCard affectedCard,
                    Ref<BoardState> board);

// The cards that are speaking. Callers who share one list get one line at a time from each card.
using ExclusiveVO = std::shared_ptr<std::vector<CardNetUid>>;
void PlayCardVO(Ref<Card3D> card, CardVOType type, const ExclusiveVO& exclusive = nullptr);
void PlayCardVO(const Ptr<ClientCard>& card, CardVOType type, const ExclusiveVO& exclusive, Ref<Transform> follow);

// Aims an effect from the icon of a lane's type at the card, which may be none.
void SetLaneTriggerFxData(BoardState& board, VisualDirector& director, Ref<Card3D> target, PlayerControllerType owner,
                          ClientGameZonePosition lanePosition, CardLaneType laneType);

// ---- Keywords: shared/SequenceUtilsKeywords.cpp ----

// Keywords that come with a buff have the usual effect of keywords, and the buff brings the cards up to date.
enum class KeywordGain { WithBuff, Alone };
// Card after card, keyword after keyword.
Routine PlayGainKeywords(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, KeywordGain kind);
// Keyword after keyword, on all cards at once.
Routine PlayGainKeywordsSimultaneous(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, KeywordGain kind);

// ---- shared/SequenceUtilsAnimate.cpp ----

Routine Animate(Ref<Transform> animateTransform, TransformAnimateArgs args);

}  // namespace SequenceUtils
