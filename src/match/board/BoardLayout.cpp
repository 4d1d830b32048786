/*
 * Builds the zones of the board and shows the types of its lanes. `InitializeBoard` loads the
 * prefabs, creates the creature lanes of both players, sets their types, and then adds the other
 * zones and the avatars. Zones are made by `CreateClientGameZone`, which enters them in
 * `ClientGameZones`. The order matters: the functions for lane types at the end look up lanes that
 * must have been created before.
 */
#include <algorithm>

#include "base/Log.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/motion/Animator.h"
#include "match/board/BoardState.h"
#include "match/board/mat/BoardFxObjects.h"
#include "match/board/mat/BoardStateLanevisuals.h"
#include "match/board/zones/CardHandController.h"
#include "match/board/zones/GameBoardLane.h"
#include "match/board/zones/SupportLane.h"
#include "match/board/zones/ViewGameZone.h"
#include "match/hud/MatchUI.h"
#include "match/hud/players/Board3DUI.h"
#include "match/hud/players/MagicaRing.h"
#include "match/hud/players/PlayerInfoController.h"
#include "match/protocol/PlayerService.pb.h"
#include "ui/PlatformUtils.h"

namespace {

const AnimatorNeeds needs("board/MobileCamera", {"Mobile_Camera_Intro", "Mobile_Camera_Final"});

Asset<ObjectTemplate> TemplateOf(const Ptr<AssetBundleObject>& prefab) {
    // A missing prefab becomes a null template, which `CreateClientGameZone` logs and turns into a
    // null zone.
    return prefab ? prefab->GetAsset<ObjectTemplate>() : nullptr;
}

// The phone's where it has one of its own.
const BoardState::Locator& ForThisLayout(const BoardState::Locator& desktop, const BoardState::Locator& mobile) {
    return PlatformUtils::IsMobileLayout() && mobile ? mobile : desktop;
}

ClientGameZonePosition PositionOf(const CcgRpc::MessageDynamicCardLane& lane) {
    // Index 0 is the left lane, and any index above it the right one.
    return lane.lane_index() > 0 ? ClientGameZonePosition::Right : ClientGameZonePosition::Left;
}

}  // namespace

Routine BoardState::InitializeBoard(std::vector<CcgRpc::MessageDynamicCardLane> dynamicCardLanes, Entrance entrance) {
    // `TemplateOf` doesn't wait, so the prefabs have to be loaded before the first zone is made.
    // The avatar's is not in the list because it is passed on as a template directly.
    co_await AssetBundleObject::Load({_boardLanePrefab, _supportLanePrefab, _cardHandPrefab, _prophecyGameZonePrefab,
                                      _viewGameZonePrefab, _betrayGameZonePrefab});

    // Only creature lanes may stay: the width of the play area is divided among the entries, and
    // each of them becomes a lane.
    std::erase_if(dynamicCardLanes, [](const auto& lane) {
        return lane.zone_name() != static_cast<int32_t>(GameZoneName::CreatureBoard);
    });
    // Both players' lanes come before `ShowLaneTypes`, which writes the types into the lanes it
    // finds and would skip those still to come.
    for (PlayerControllerType side : BothPlayers)
        CreateCreatureLanes(dynamicCardLanes, side);
    ShowLaneTypes(dynamicCardLanes, entrance);
    for (PlayerControllerType side : BothPlayers) {
        CreateOtherZones(side);
        CreateAvatarZone(side, entrance);
    }

    // `GetLaneType` counts the finished lanes, so this can't move up before their creation.
    if (entrance == Entrance::Rejoin && FxObjects)
        FxObjects->PlayStart(GetLaneType());
    if (entrance == Entrance::Rejoin && PlatformUtils::IsMobileLayout() && MobileCameraAnimator)
        MobileCameraAnimator->Play("Mobile_Camera_Final");
    // Set at the very end. The routine can pause while the prefabs load, so its start alone
    // doesn't mean that the zones are there.
    RejoinState.DidBoardLayoutInit = true;
}

template <class T>
Ref<T> BoardState::CreateClientGameZone(const Asset<ObjectTemplate>& original, PlayerControllerType side,
                                        const Locator& place, ClientGameZonePosition position) {
    if (!original) {
        Log::Error("Cannot create client game zone. Template is null. " + T::StaticClass().Name());
        return nullptr;
    }
    Ref<SceneObject> object = SceneObject::Copy(original, &Object());
    Ref<T> zone = object->GetComponent<T>();
    // A copy without the wanted component is removed again, so that no stray object stays on the
    // board and no null gets into `ClientGameZones`. Callers must expect a null result.
    if (!zone) {
        SceneObject::Destroy(object);
        return nullptr;
    }
    zone->SetBoard(this);
    zone->SetPlayerControllerType(side);
    zone->SetClientGameZonePosition(position);
    // Creature lanes come without a place, since `LayoutCreatureBoardLanes` positions them later.
    // The others take the locator's position and its local scale.
    if (place) {
        zone->Transform().SetPosition(place->Position());
        zone->Transform().SetLocalScale(place->LocalScale());
    }
    // Entered last, when the zone already knows its board, side and position.
    ClientGameZones.push_back(zone);
    return zone;
}

void BoardState::CreateCreatureLanes(const std::vector<CcgRpc::MessageDynamicCardLane>& descriptions,
                                     PlayerControllerType side) {
    std::vector<Ref<GameBoardLane>> lanes;
    for (const auto& description : descriptions) {
        auto lane =
            CreateClientGameZone<GameBoardLane>(TemplateOf(_boardLanePrefab), side, nullptr, PositionOf(description));
        // A lane that could not be made is left out of the layout, and the others share the full
        // width.
        if (!lane)
            continue;
        // A negative size counts as 0, so a lane can't add to the spare width below.
        lane->MaxItemCount = std::max(description.lane_size(), 0);
        lane->Object().SetParent(&PlayAreaBounds->Object(), Placement::KeepLocal);
        lanes.push_back(lane);
    }
    LayoutCreatureBoardLanes(lanes, side);
}

// Side by side across the player's half of the play area; what their slots leave over is shared evenly.
void BoardState::LayoutCreatureBoardLanes(const std::vector<Ref<GameBoardLane>>& lanes, PlayerControllerType side) {
    const Vector3 centre = PlayAreaBounds->Transform().Position();
    const Vector3 extents = PlayAreaBounds->Definition.Extents;
    auto slotsWidth = [](const GameBoardLane& lane) { return static_cast<float>(lane.MaxItemCount) * lane.SlotWidth; };
    // Extents are half sizes. With `extents.x` 10, a slot width of 2 and lanes of 6 and 2 slots,
    // 20 - 12 - 4 leaves 4 to spare, so each lane gets 2 more and they are 14 and 6 wide. If the
    // slots need more than the area has, the spare is negative and the lanes shrink to fit.
    float spare = 2 * extents.x;
    for (const auto& lane : lanes)
        spare -= slotsWidth(*lane);

    // The middle of one player's half. With `extents.z` 8, the player's lanes are centred 4 below
    // the centre of the area and the opponent's 4 above it.
    float offsetZ = extents.z / (side == PlayerControllerType::Player ? -2.f : 2.f);
    float left = centre.x - extents.x;
    for (const auto& lane : lanes) {
        float width = slotsWidth(*lane) + (spare / static_cast<float>(lanes.size()));
        // `left` is the lane's left edge, while the lane wants its centre. With the area centred
        // on x = 0, the lanes of 14 and 6 start at -10 and 4, so their centres are at -3 and 7.
        lane->SetPositionAndExtents({left + (width / 2), 0.1f, centre.z + offsetZ}, {width / 2, 0.5f, offsetZ});
        left += width;
    }
}

// A single lane lends its types to the right sign, so that its weather covers the whole board.
void BoardState::ShowLaneTypes(const std::vector<CcgRpc::MessageDynamicCardLane>& descriptions, Entrance entrance) {
    // Only a rejoin asks for the lasting effects at once.
    auto show = [&](const CcgRpc::MessageDynamicCardLane& lane, ClientGameZonePosition position) {
        SetCardLaneTypeIcon(static_cast<CardLaneType>(lane.lane_type()),
                            static_cast<CardLaneType>(lane.extra_lane_type()), position, entrance == Entrance::Rejoin);
    };
    for (const auto& lane : descriptions)
        show(lane, PositionOf(lane));
    // Runs only if no description is for the right side. There is no right lane to write to then,
    // so the call changes the right sign alone.
    if (!descriptions.empty() && std::ranges::count(descriptions, ClientGameZonePosition::Right, PositionOf) == 0)
        show(descriptions.back(), ClientGameZonePosition::Right);
}

void BoardState::CreateOtherZones(PlayerControllerType side) {
    CreateClientGameZone<ViewGameZone>(TemplateOf(_viewGameZonePrefab), side,
                                       ForThisLayout(ViewZoneLocations[side], MobileViewZoneLocations[side]));
    CreateClientGameZone<SupportLane>(TemplateOf(_supportLanePrefab), side,
                                      ForThisLayout(SupportLocations[side], MobileSupportLocations[side]));
    auto hand = CreateClientGameZone<CardHandController>(TemplateOf(_cardHandPrefab), side,
                                                         ForThisLayout(HandLocations[side], MobileHandLocations[side]));
    CreateClientGameZone<CardHandController>(TemplateOf(_prophecyGameZonePrefab), side,
                                             ForThisLayout(ProphecyLocations[side], MobileProphecyLocations[side]));
    CreateClientGameZone<CardHandController>(TemplateOf(_betrayGameZonePrefab), side,
                                             ForThisLayout(BetrayLocations[side], MobileBetrayLocations[side]));
    // Prophecy and betrayal zones use the same controller, but only the hand gets the bounds of
    // the deck display. Each bound falls back to the desktop's by itself if the phone has none.
    if (hand) {
        const DeckBounds &desktop = DeckDisplayBoundaries[side], &mobile = MobileDeckDisplayBoundaries[side];
        hand->DeckDisplayBounds = {ForThisLayout(desktop.leftBound, mobile.leftBound),
                                   ForThisLayout(desktop.rightBound, mobile.rightBound)};
    }
    if (PlatformUtils::IsMobileLayout() && Board3DUI && Board3DUI->MagicaRings[side])
        Board3DUI->MagicaRings[side]->Object().Parent()->Transform().SetPosition(MobileRingLocations[side]);
}

void BoardState::CreateAvatarZone(PlayerControllerType side, Entrance entrance) {
    auto avatar = CreateClientGameZone<PlayerInfoController>(_playerInfoPrefab, side, PlayerInfoLocations[side]);
    if (!avatar)
        return;
    // On a rejoin the avatar is visible at once; otherwise it starts out inactive.
    avatar->Object().SetActive(entrance == Entrance::Rejoin);
    // Without a `MatchUI` the avatar still stands on the board, only without its action point
    // displays.
    if (!MatchUI)
        return;
    avatar->APText = MatchUI->APTexts[side];
    avatar->APCounter = MatchUI->APCounters[side];
    avatar->ApFx = MatchUI->APGainFx[side];
}

// ---- The lanes' types ----

BoardLaneType BoardState::GetLaneType() const {
    auto lanes = FindAllLanes<GameBoardLane>(GameZoneName::CreatureBoard, PlayerControllerType::Player);
    auto hasSize = [&](int size) {
        return std::ranges::any_of(lanes, [&](const auto& lane) { return lane->MaxItemCount == size; });
    };
    // Looks at the player's lanes only. A lone lane is `Single` whatever its size, and pairs other
    // than 6 with 2 or 4 with 2 end up as `Double`.
    if (lanes.size() == 1)
        return BoardLaneType::Single;
    if (hasSize(6) && hasSize(2))
        return BoardLaneType::SixAndTwo;
    return hasSize(4) && hasSize(2) ? BoardLaneType::FourAndTwo : BoardLaneType::Double;
}

BoardStateLanevisuals& BoardState::VisualsOf(ClientGameZonePosition position) const {
    return position == ClientGameZonePosition::Left ? *LeftLaneVisuals : *RightLaneVisuals;
}

void BoardState::SetCardLaneTypeIcon(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position,
                                     bool playPersistentFxImmediate) {
    // Both players' lanes at this position get the same types. The sign is set even if neither
    // lane exists, which `ShowLaneTypes` uses for the half without a lane.
    for (PlayerControllerType side : BothPlayers) {
        if (auto lane = FindLane(GameZoneName::CreatureBoard, side, position)) {
            lane->SetLaneType(type);
            lane->SetExtraLaneType(extraType);
        }
    }
    VisualsOf(position).SetData(type, extraType, position, playPersistentFxImmediate);
}

void BoardState::SetCardLaneTooltips() const {
    // Reads the types back from the lanes, so it has to run after they were set. Without a left
    // lane nothing happens; a missing right one is passed on as `None`.
    auto left = FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, ClientGameZonePosition::Left);
    auto right = FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, ClientGameZonePosition::Right);
    if (left && MatchUI) {
        MatchUI->SetCardLaneTooltips(left->LaneType(), left->ExtraLaneType(),
                                     right ? right->LaneType() : CardLaneType::None,
                                     right ? right->ExtraLaneType() : CardLaneType::None);
    }
}

Vector3 BoardState::FindLaneTypeIconPosition(ClientGameZonePosition position, CardLaneType type) const {
    auto lane = FindLane(GameZoneName::CreatureBoard, PlayerControllerType::Player, position);
    // A type that the lane doesn't have gives zero, as does a missing lane, so the result is a
    // position only when the type matches.
    if (!lane || (type != lane->LaneType() && type != lane->ExtraLaneType()))
        return Vector3::Zero;
    return VisualsOf(position).GetLaneIconPosition(type == lane->LaneType() ? IconPositionType::Default
                                                                            : IconPositionType::Extra);
}

Vector3 BoardState::GetLaneSignPosition(ClientGameZonePosition position, IconPositionType icon) const {
    // Asks the visuals directly and needs no lane, so it also answers for the empty half of a
    // board with a single lane.
    return VisualsOf(position).GetLaneIconPosition(icon);
}

void BoardState::PlayLanePersistentFx(ClientGameZonePosition position, IconPositionType icon) {
    VisualsOf(position).PlayPersistentFxEnter(icon);
}

void BoardState::PlayLaneCardPlaceFx(ClientGameZonePosition position) {
    VisualsOf(position).PlayCardPlaceFx();
}
