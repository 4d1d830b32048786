/*
 * Finds, gathers, adds and removes cards across the zones of the board. ClientGameZones is the
 * shared state: searches walk it in order and take the first fit, and the add and remove calls
 * pick their zone this way and leave the actual work to it. While that list is empty, searches
 * give null, gathers give empty lists and adding places nothing. QueryBoardContext turns a point
 * into flags and lane indexes from the same zones.
 */
#include "match/board/BoardState.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "cards/MatchCardPool.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "match/board/ActionSequenceInstance.h"
#include "match/board/BoardDecks.h"
#include "match/board/BoardPlaces.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/effects/MatchFxTracker.h"
#include "match/board/mat/BoardFxObjects.h"
#include "match/board/mat/BoardStateLanevisuals.h"
#include "match/board/mat/RuneWaves.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/targeting/TargetingInputController.h"

DESCRIBE(BoardState, Places, Decks, Board3DUI, FxObjects, UIPlane3D, TargetController, RuneWaveInputController,
         PlayAreaBounds, MobileCameraAnimator, InputCamera, OrthoInputCamera, UICamera, LeftLaneVisuals,
         RightLaneVisuals, CustomCommandPrefabs);

// Highlights and LaneTypes receive the board while it is still under construction. Members
// declared after them, ClientGameZones among them, do not exist yet, so their constructors may
// keep the reference but must not touch those members.
BoardState::BoardState()
    : Highlights(*this),
      LaneTypes(*this),
      MatchCardPool(Make<::MatchCardPool>()),
      MatchFxTracker(Make<::MatchFxTracker>()),
      IntroSettings(Make<MatchIntroSettings>()) {}

// Defaulted here, where the includes complete types that the header only forward-declares.
BoardState::~BoardState() = default;

// ---- Finding ----

template <class Fits>
static Ref<IClientGameZone> FirstOf(const std::vector<Ref<IClientGameZone>>& zones, Fits fits) {
    return Lists::FindIf(zones, [&](const auto& zone) { return zone && fits(*zone); });
}

// Zones without a left and right half must report Left to be found by default, since the header
// fills in Left when no position is given.
Ref<IClientGameZone> BoardState::FindLane(GameZoneName name, PlayerControllerType side,
                                          ClientGameZonePosition position) const {
    return FirstOf(ClientGameZones, [&](const IClientGameZone& zone) {
        return zone.GameZoneName() == name && zone.PlayerControllerType() == side &&
               zone.ClientGameZonePosition() == position;
    });
}

Ref<IClientGameZone> BoardState::FindGameZoneWithCard(int32_t cardNetUid) const {
    return FirstOf(ClientGameZones, [&](const IClientGameZone& zone) { return zone.ContainsCard(cardNetUid); });
}

Ref<IClientGameZone> BoardState::FindGameZoneWithCard(const Ref<Card3D>& card) const {
    return FirstOf(ClientGameZones,
                   [&](const IClientGameZone& zone) { return std::ranges::count(zone.AllCards(), card) > 0; });
}

Ref<Card3D> BoardState::FindCardByNetUid(int32_t cardNetUid) const {
    auto zone = FindGameZoneWithCard(cardNetUid);
    return zone ? zone->FindCard(cardNetUid) : nullptr;
}

Ref<PlayerInfoController> BoardState::FindAvatarZone(PlayerControllerType side) const {
    return FindLane<PlayerInfoController>(GameZoneName::AvatarBoard, side);
}

Ref<Card3D> BoardState::FindAvatar(PlayerControllerType side) const {
    auto zone = FindAvatarZone(side);
    return zone ? zone->FindCardAtPosition(0) : nullptr;
}

std::vector<Ref<Card3D>> BoardState::GatherAllCards() const {
    std::vector<Ref<Card3D>> cards;
    for (const auto& zone : ClientGameZones)
        std::ranges::copy(zone->AllCards(), std::back_inserter(cards));
    return cards;
}

std::vector<Ref<Card3D>> BoardState::GatherAllTargetableCards(bool hasSequenceInProgress) const {
    std::vector<Ref<Card3D>> cards = GatherAllCards();
    if (hasSequenceInProgress) {
        // A fast card is still offered while it is near its place; an attacking one is dropped
        // wherever it is.
        std::erase_if(cards, [&](const auto& card) {
            return card->Attacking || (card->IsTooFastForTargeting() && IsAwayFromPlace(*card));
        });
    }
    return cards;
}

bool BoardState::IsAwayFromPlace(const Card3D& card) const {
    // A blow pushes its target so far. It can be aimed at again all the same.
    constexpr float LongestPush = 2;
    // A card in no zone has no place to be away from, so the answer is false. One that is 1.5 or
    // exactly 2 off still counts as in place, one that is 2.5 off as away.
    const Ref<IClientGameZone> zone = FindGameZoneWithCard(card.NetUid().Id);
    return zone && Distance(card.Transform().Position(), zone->FindCardPosition(card.NetUid().Id)) > LongestPush;
}

BoardContext BoardState::QueryBoardContext(const Vector3& point) const {
    using enum PlayerControllerType;
    using enum ClientGameZonePosition;
    auto isOver = [&](const Ref<IClientGameZone>& zone) { return zone && zone->ContainsPoint(point); };
    auto myLeft = FindLane(GameZoneName::CreatureBoard, Player, Left);
    auto myRight = FindLane(GameZoneName::CreatureBoard, Player, Right);

    // The play area test looks at z alone: if the left lane's lowest z is -3, a point at z -1
    // passes for any x and one at -4 fails. The indexes are computed even if the point is not over
    // the lane, and a missing lane gives 0, so they mean something only together with the lane
    // flags.
    BoardContext context{
        .overMyLaneLeft = isOver(myLeft),
        .overMyLaneRight = isOver(myRight),
        .overOpponentLaneLeft = isOver(FindLane(GameZoneName::CreatureBoard, Opponent, Left)),
        .overOpponentLaneRight = isOver(FindLane(GameZoneName::CreatureBoard, Opponent, Right)),
        .overMyHand = isOver(FindLane(GameZoneName::Hand, Player)),
        .overMyPositionlessPlayArea = myLeft && point.z >= myLeft->BoundsDefinition()->Definition.Min().z,
        .positionIndexMyLaneLeft = myLeft ? myLeft->FindIndexAtPosition(point) : 0,
        .positionIndexMyLaneRight = myRight ? myRight->FindIndexAtPosition(point) : 0,
    };
    // Set afterwards because it is built from the four lane flags; the hand and the play area do
    // not count.
    context.overAnyLane = context.overMyLaneLeft || context.overMyLaneRight || context.overOpponentLaneLeft ||
                          context.overOpponentLaneRight;
    return context;
}

Vector3 BoardState::FindLocatorPosition(GameZoneName name, PlayerControllerType side) const {
    // Places knows more zones, but only these two are answered here. A missing place also yields
    // zero, though without a warning, so zero does not prove that a locator lies at the origin.
    if (name != GameZoneName::Cemetery && name != GameZoneName::Deck) {
        Log::Warning(Format("Could not find locator for GameZoneName: {0}", ToString(name)));
        return Vector3::Zero;
    }
    const Ref<::Transform> place = Places->Of(name, side);
    return place ? place->Position() : Vector3::Zero;
}

// ---- Placing ----

Vector3 BoardState::AddExistingCardToZone(const Ref<Card3D>& card, int positionIndex, GameZoneName name,
                                          PlayerControllerType side, ClientGameZonePosition position) {
    auto zone = FindLane(name, side, position);
    // Zero may also mean that no zone fitted and the card was not added. Highlights are not marked
    // dirty here, as they are for a new card.
    return zone ? zone->AddCard(card, positionIndex) : Vector3::Zero;
}

Ref<Card3D> BoardState::AddNewCardToZone(const Ptr<ClientCard>& clientCard, int positionIndex, GameZoneName name,
                                         PlayerControllerType side, ClientGameZonePosition position) {
    auto zone = FindLane(name, side, position);
    Ref<Card3D> card = zone ? zone->AddCard(*this, clientCard, positionIndex) : nullptr;
    if (card)
        Highlights.MarkHighlightsDirty();
    return card;
}

Ref<Card3D> BoardState::RemoveAndGetCard(int32_t cardNetUid) {
    auto zone = FindGameZoneWithCard(cardNetUid);
    return zone ? zone->RemoveAndGetCard(cardNetUid) : nullptr;
}

bool BoardState::RemoveAndRecycleCard(int32_t cardNetUid) {
    auto zone = FindGameZoneWithCard(cardNetUid);
    if (!zone)
        Log::Warning("Card removal attempt failed.");
    // Without a zone the answer is false; otherwise the zone's own answer is passed on, and a
    // refusal by the zone logs nothing here.
    return zone && zone->RemoveAndRecycleCard(*this, cardNetUid);
}
