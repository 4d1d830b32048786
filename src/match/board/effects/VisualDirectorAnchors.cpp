/*
 * Works out where an effect's named anchors belong on the current board and writes them through
 * SetPosition, which also reaches chained effects. PlaceBoardAnchors runs the steps: lanes, fixed
 * locators, avatars, the meeting point of two cards, and last the zones that hold those cards.
 * Lanes must come before zones, because the zone step reads the row and column anchors back. A
 * missing lane, avatar or zone leaves its anchors as they were, while a missing locator sends its
 * anchor to the origin.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "match/board/BoardPlaces.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "ui/PlatformUtils.h"

using enum VisualDirectorPosition;
using Side = PlayerControllerType;

namespace {

// How many repeat positions each player has.
constexpr size_t RepeatablePositionMaxIndex_ = 3;

void PlaceOnLanes(VisualDirector& effect, const BoardState& board, Side owner, Side other, const Vector3& centre) {
    using enum ClientGameZonePosition;
    // Invalid stands where a row has no such anchor to set. It equals CountOf, one past the last
    // slot, so SetPosition has to accept it. Both lanes of a side lie in one row, so the left lane
    // alone sets the middle; without it, the middle stays unset even if the right lane exists.
    const struct {
        Side Of;
        ClientGameZonePosition Position;
        // The lane itself, the middle of its row, and the middle of its column.
        VisualDirectorPosition Lane, Middle, Vertical;
    } lanes[] = {
        {Side::Opponent, Left, StaticTopLeft, StaticTopMiddle, StaticLeftVertical},
        {Side::Opponent, Right, StaticTopRight, Invalid, StaticRightVertical},
        {Side::Player, Left, StaticBottomLeft, StaticBottomMiddle, Invalid},
        {Side::Player, Right, StaticBottomRight, Invalid, Invalid},
        {owner, Left, OwnerLeft, OwnerMiddle, OwnerLeftVertical},
        {owner, Right, OwnerRight, Invalid, OwnerRightVertical},
        {other, Left, OpponentLeft, OpponentMiddle, OpponentLeftVertical},
        {other, Right, OpponentRight, Invalid, OpponentRightVertical},
    };
    for (const auto& slots : lanes) {
        auto lane = board.FindLane(GameZoneName::CreatureBoard, slots.Of, slots.Position);
        if (!lane)
            continue;
        Vector3 position = lane->Transform().Position();
        effect.SetPosition(slots.Lane, position);
        effect.SetPosition(slots.Middle, {centre.x, 0, position.z});
        effect.SetPosition(slots.Vertical, {position.x, 0, centre.z});
    }
}

void PlaceOnRepeatLocators(VisualDirector& effect, VisualDirectorPosition first, const char* side,
                           const std::vector<Ref<Transform>>& locators) {
    // Relies on a side's repeat values being neighbours in the enum: from PlayerRepeatPosition0, i
    // = 2 gives PlayerRepeatPosition2. Slots beyond the end of a short list go to the origin
    // silently; only a null entry is logged.
    for (size_t i = 0; i < RepeatablePositionMaxIndex_; i++) {
        bool isListed = i < locators.size();
        if (isListed && !locators[i]) {
            Log::Error(
                Format("Setting {0} repeatable fx position, but boardstate has null transform at index {1}", side, i));
        }
        effect.SetPosition(VisualDirectorPosition(size_t(first) + i),
                           isListed && locators[i] ? locators[i]->Position() : Vector3::Zero);
    }
}

void PlaceOnLocators(VisualDirector& effect, const BoardPlaces& places) {
    auto place = [&](VisualDirectorPosition position, const Ref<Transform>& locator) {
        effect.SetPosition(position, locator ? locator->Position() : Vector3::Zero);
    };
    place(PlayerPreview, places.Preview(Side::Player));
    place(OpponentPreview, places.Preview(Side::Opponent));
    place(PlayerPreviewRight, places.PreviewRight(Side::Player));
    place(OpponentPreviewRight, places.PreviewRight(Side::Opponent));
    place(PlayerDeck, places.Of(GameZoneName::Deck, Side::Player));
    place(OpponentDeck, places.Of(GameZoneName::Deck, Side::Opponent));
    PlaceOnRepeatLocators(effect, PlayerRepeatPosition0, "player", places.Repeatable(Side::Player));
    PlaceOnRepeatLocators(effect, OpponentRepeatPosition0, "opponent", places.Repeatable(Side::Opponent));
}

}  // namespace

void VisualDirector::PlaceBoardAnchors(const BoardState& board, Side owner, Ref<Card3D> source, Ref<Card3D> target) {
    Side other = owner == Side::Player ? Side::Opponent : Side::Player;
    Vector3 centre = board.PlayAreaBounds ? board.PlayAreaBounds->Definition.Centre : Vector3::Zero;
    PlaceOnLanes(*this, board, owner, other, centre);
    PlaceOnLocators(*this, *board.Places);
    if (auto avatar = board.FindAvatar(owner))
        SetPosition(OwnerAvatar, avatar->Transform().Position());
    if (auto avatar = board.FindAvatar(other))
        SetPosition(OpponentAvatar, avatar->Transform().Position());

    if (source && target) {
        // Halfway between the cards in x only, while z is that of the board's centre: cards at x =
        // -4 and x = 10 meet at x = 3.
        Vector3 battle{(source->Transform().Position().x + target->Transform().Position().x) / 2,
                       PlatformUtils::IsMobileLayout() ? MobileBattleHeight : BattleHeight, centre.z};
        // The two meet in one point.
        SetPosition(OwnerBattle, battle);
        SetPosition(OpponentBattle, battle);
    }

    // The zone's side of the centre picks the row and column, and a zone exactly on it counts as
    // bottom and left. With the centre at the origin, a zone at x = 5, z = -3 takes
    // StaticBottomMiddle and StaticRightVertical. If the effect lacks that anchor, GetPosition
    // yields the effect's own position.
    auto placeOnZoneOf = [&](Ref<Card3D> card, auto lane, auto horizontal, auto vertical) {
        auto zone = card ? board.FindGameZoneWithCard(card->NetUid().Id) : nullptr;
        if (!zone)
            return;
        Vector3 position = zone->Transform().Position();
        SetPosition(lane, position);
        SetPosition(horizontal, GetPosition(position.z > centre.z ? StaticTopMiddle : StaticBottomMiddle));
        SetPosition(vertical, GetPosition(position.x > centre.x ? StaticRightVertical : StaticLeftVertical));
    };
    placeOnZoneOf(source, SourceLane, SourceLaneHorizontal, SourceLaneVertical);
    placeOnZoneOf(target, TargetLane, TargetLaneHorizonal, TargetLaneVertical);
}
