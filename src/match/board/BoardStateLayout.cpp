/*
 * Builds the zones of a match board as soon as their templates are loaded. InitializeBoard drives
 * it for both sides: first the creature lanes that the lane messages describe, then the fixed
 * zones and the avatar. One shared helper copies each zone from its template, places it and enters
 * it in the board's ClientGameZones; it gives null on failure, so callers check before they set
 * more. The kind of entrance decides whether things are shown in their final state at once.
 */
#include <algorithm>

#include "base/Log.h"
#include "config/GameConfiguration.h"
#include "config/match/LaneSides.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/board/mat/BoardFxObjects.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MagicaRing.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/zones/CardHandController.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/board/zones/SupportLane.h"
#include "match/board/zones/ViewGameZone.h"
#include "match/protocol/PlayerService.pb.h"
#include "ui/PlatformUtils.h"

namespace {

using Side = PlayerControllerType;
using LaneDescriptions = std::vector<CcgRpc::MessageDynamicCardLane>;

// InitializeBoard plays the second of these states by its name, so the string here and the one
// there have to change together.
const AnimatorNeeds needs("board/MobileCamera", {"Mobile_Camera_Intro", "Mobile_Camera_Final"});

template <class T>
Ref<T> CreateClientGameZone(BoardState& board, GameZoneName name, Side side,
                            ClientGameZonePosition position = ClientGameZonePosition::Left) {
    // Without a template there is an error in the log and no zone. A template whose copy lacks the
    // component T gives null without a message, and the copy is destroyed so that no stray object
    // stays under the board.
    const Asset<ObjectTemplate> original = board.Places->TemplateOf(name);
    if (!original) {
        Log::Error("Cannot create client game zone. Template is null. " + StoredClassName(T::StaticClass()));
        return nullptr;
    }
    Ref<SceneObject> object = SceneObject::Copy(original, &board.Object());
    Ref<T> zone = object->GetComponent<T>();
    if (!zone) {
        SceneObject::Destroy(object);
        return nullptr;
    }
    // Board, side and position are set before the zone enters ClientGameZones, so whoever walks
    // that list finds them filled in.
    zone->SetBoard(&board);
    zone->SetPlayerControllerType(side);
    zone->SetClientGameZonePosition(position);
    // A missing place is no error: the zone then keeps the position and scale it was copied with.
    if (const Ref<Transform> place = board.Places->Of(name, side)) {
        zone->Transform().SetPosition(place->Position());
        zone->Transform().SetLocalScale(place->LocalScale());
    }
    board.ClientGameZones.push_back(zone);
    return zone;
}

// Side by side across the player's half of the play area; what their slots leave over is shared evenly.
void LayoutCreatureBoardLanes(const BoardState& board, const std::vector<Ref<GameBoardLane>>& lanes, Side side) {
    const Vector3 centre = board.PlayAreaBounds->Transform().Position();
    const Vector3 extents = board.PlayAreaBounds->Definition.Extents;
    auto slotsWidth = [](const GameBoardLane& lane) { return static_cast<float>(lane.MaxItemCount) * lane.SlotWidth; };
    // Extents are half sizes, so the full width is twice extents.x. If the slots need more than
    // that, the spare width is negative and each lane gives up an equal part of it.
    float spare = 2 * extents.x;
    for (const auto& lane : lanes)
        spare -= slotsWidth(*lane);

    // Each side takes half of the depth. With extents.z at 6, the player's lanes are centred 3
    // before the middle and reach 3 either way, so they end exactly at the centre line.
    const float halfDepth = extents.z / 2;
    const float z = centre.z + (side == Side::Player ? -halfDepth : halfDepth);
    float left = centre.x - extents.x;
    for (const auto& lane : lanes) {
        // With extents.x at 10 and two lanes of four slots, each slot 2 wide, the spare width is
        // 20 - 16 = 4. Each lane becomes 8 + 2 = 10 wide, and their centres lie 5 to the left and
        // 5 to the right of the middle.
        float width = slotsWidth(*lane) + (spare / static_cast<float>(lanes.size()));
        lane->SetPositionAndExtents({left + (width / 2), 0.1f, z}, {width / 2, 0.5f, halfDepth});
        left += width;
    }
}

// The order of the descriptions decides the order from left to right; the lane index only sets the
// position that the zone is told. A lane that can't be made is left out, and the others share its
// width.
void CreateCreatureLanes(BoardState& board, const LaneDescriptions& descriptions, Side side) {
    std::vector<Ref<GameBoardLane>> lanes;
    for (const auto& description : descriptions) {
        auto lane = CreateClientGameZone<GameBoardLane>(board, GameZoneName::CreatureBoard, side,
                                                        LaneSides::PositionOf(description.lane_index()));
        if (!lane)
            continue;
        // Has to be set before the layout, which works out widths from it. A negative size counts
        // as 0, and such a lane gets only its share of the spare width.
        lane->MaxItemCount = std::max(description.lane_size(), 0);
        lane->Object().SetParent(&board.PlayAreaBounds->Object(), Placement::KeepLocal);
        lanes.push_back(lane);
    }
    LayoutCreatureBoardLanes(board, lanes, side);
}

void CreateOtherZones(BoardState& board, Side side) {
    CreateClientGameZone<ViewGameZone>(board, GameZoneName::View, side);
    CreateClientGameZone<SupportLane>(board, GameZoneName::SupportBoard, side);
    auto hand = CreateClientGameZone<CardHandController>(board, GameZoneName::Hand, side);
    CreateClientGameZone<CardHandController>(board, GameZoneName::Prophecy, side);
    CreateClientGameZone<CardHandController>(board, GameZoneName::Betray, side);
    if (hand) {
        // Only the hand needs more than the helper sets, so the other zones' results are dropped
        // here.
        hand->Place = board.Places->Of(GameZoneName::Hand, side);
        hand->DeckDisplayBounds = board.Places->HandBounds(side);
    }
    // The ring's parent is moved rather than the ring, which keeps its own offset within that
    // parent.
    const std::optional<Vector3> ring = board.Places->Ring(side);
    if (ring && board.Board3DUI && board.Board3DUI->MagicaRings[side])
        board.Board3DUI->MagicaRings[side]->Object().Parent()->Transform().SetPosition(*ring);
}

void CreateAvatarZone(BoardState& board, Side side, BoardState::Entrance entrance) {
    auto avatar = CreateClientGameZone<PlayerInfoController>(board, GameZoneName::AvatarBoard, side);
    if (!avatar)
        return;
    // On a rejoin the avatar is visible at once, otherwise it starts hidden. This is settled
    // before the board is told of the new zone.
    avatar->Object().SetActive(entrance == BoardState::Entrance::Rejoin);
    board.OnAvatarZoneCreated(*avatar);
}

}  // namespace

// The lanes are taken by value because the routine outlives its caller's statement while it waits,
// and because it removes entries from them.
Routine BoardState::InitializeBoard(std::vector<CcgRpc::MessageDynamicCardLane> dynamicCardLanes, Entrance entrance) {
    // Zones are made without waiting, so a template that isn't there by then would cost its zone.
    co_await Places->LoadTemplates();

    // Filtering comes first, so that both the lanes and the icons below deal with creature lanes
    // only.
    std::erase_if(dynamicCardLanes, [](const auto& lane) {
        return lane.zone_name() != static_cast<int32_t>(GameZoneName::CreatureBoard);
    });
    for (Side side : BothPlayers)
        CreateCreatureLanes(*this, dynamicCardLanes, side);
    for (const auto& lane : dynamicCardLanes)
        LaneTypes.SetCardLaneTypeIcon(lane,
                                      entrance == Entrance::Rejoin ? WeatherStart::AtOnce : WeatherStart::OnDemand);
    for (Side side : BothPlayers) {
        CreateOtherZones(*this, side);
        CreateAvatarZone(*this, side, entrance);
    }

    if (entrance == Entrance::Rejoin && FxObjects)
        FxObjects->PlayStart(LaneTypes.GetLaneType());
    if (entrance == Entrance::Rejoin && PlatformUtils::IsMobileLayout() && MobileCameraAnimator)
        MobileCameraAnimator->Play("Mobile_Camera_Final");
    // There is no wait after the templates, so everything down to this flag runs in one go, and
    // nobody sees a half-built board with the flag set.
    RejoinState.DidBoardLayoutInit = true;
}
