/*
 * Works out where a gamepad cursor goes, from a table that ties the bands of the screen to the
 * zones of the board. A press becomes a direction; vertical moves walk through the bands in the
 * order of the InputZone values, and sideways moves stay within one. GatherCards collects a band's
 * cards that pass the caller's filter, with their places on the screen, so that cards of
 * differently laid out zones can be compared. FindIdleSelection instead puts a cursor back on a
 * card after the board has changed. Nothing here alters the board.
 */
#include "match/input/gamepad/CursorSearch.h"

#include <ranges>

#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "match/board/BoardState.h"

namespace GamepadBoardInput {

namespace {

using Side = ClientGameZonePosition;
using Bit = BoardLaneMask::Bit;
using enum PlayerControllerType;

// Zones without lanes keep the defaults, so Describe finds them just when they report Left as
// their position.
struct BandZone {
    InputZone Band;
    GameZoneName Name;
    PlayerControllerType Owner;
    Side Position = Side::Left;
    Bit Lane = Bit::None;
};

// Within a band in the order in which its cards are gathered.
constexpr BandZone BandZones[] = {
    {InputZone::OtherHand, GameZoneName::Hand, Opponent},
    {InputZone::OtherAvatarSupport, GameZoneName::AvatarBoard, Opponent},
    {InputZone::OtherAvatarSupport, GameZoneName::SupportBoard, Opponent},
    {InputZone::OtherBoard, GameZoneName::CreatureBoard, Opponent, Side::Left, Bit::OtherLeft},
    {InputZone::OtherBoard, GameZoneName::CreatureBoard, Opponent, Side::Right, Bit::OtherRight},
    {InputZone::MyBoard, GameZoneName::CreatureBoard, Player, Side::Left, Bit::MyLeft},
    {InputZone::MyBoard, GameZoneName::CreatureBoard, Player, Side::Right, Bit::MyRight},
    {InputZone::MyAvatarSupport, GameZoneName::AvatarBoard, Player},
    {InputZone::MyAvatarSupport, GameZoneName::SupportBoard, Player},
    {InputZone::MyHand, GameZoneName::Hand, Player},
};

// A miss gives a row of None values instead of a null, so callers read its fields without a test.
template <class Fits>
BandZone FindBandZone(Fits fits) {
    const auto found = std::ranges::find_if(BandZones, fits);
    return found != std::end(BandZones) ? *found : BandZone{InputZone::None, GameZoneName::None, Player};
}

BandZone Describe(const IClientGameZone& zone) {
    return FindBandZone([&](const BandZone& row) {
        return row.Name == zone.GameZoneName() && row.Owner == zone.PlayerControllerType() &&
               row.Position == zone.ClientGameZonePosition();
    });
}

BandZone Describe(Bit lane) {
    // Without the test for None, no lane would match the first row that has no lane, the
    // opponent's hand.
    return FindBandZone([&](const BandZone& row) { return lane != Bit::None && row.Lane == lane; });
}

struct Direction {
    ButtonPress Button;
    int Right;
    int Down;
};

constexpr Direction Directions[] = {
    {ButtonPress::Left, -1, 0},     {ButtonPress::Right, 1, 0},     {ButtonPress::Up, 0, -1},
    {ButtonPress::Down, 0, 1},      {ButtonPress::UpLeft, -1, -1},  {ButtonPress::UpRight, 1, -1},
    {ButtonPress::DownLeft, -1, 1}, {ButtonPress::DownRight, 1, 1},
};

// A card that is nearer than this lies straight above or below.
constexpr float DiagonalMargin = 0.025f;

}  // namespace

Bit ConvertClientGameZoneToBoardLaneMaskBit(const IClientGameZone& zone) {
    return Describe(zone).Lane;
}

Ref<IClientGameZone> FindCreatureLane(const BoardState& board, Bit lane) {
    const BandZone zone = Describe(lane);
    return board.FindLane(zone.Name, zone.Owner, zone.Position);
}

Cursor CursorOn(Bit lane) {
    const BandZone zone = Describe(lane);
    return {zone.Band, zone.Position};
}

Bit LaneOf(InputZone band, Side side) {
    return FindBandZone([&](const BandZone& row) { return row.Band == band && row.Position == side; }).Lane;
}

// ---- Where the cursor may stand ----

CursorSearch::Cards CursorSearch::GatherCards(InputZone band) const {
    Cards cards;
    for (const BandZone& row : BandZones) {
        const Ref<IClientGameZone> zone =
            row.Band == band ? _board.FindLane(row.Name, row.Owner, row.Position) : nullptr;
        // The condition also covers a missing zone. Slots may be empty, so the count is one of
        // places, not of cards.
        for (int index = 0; zone && index < zone->GetPositionCount(); index++) {
            const Ref<Card3D> card = zone->FindCardAtPosition(index);
            // The filter comes last because callers' filters read ClientCard without a test.
            if (card && card->ClientCard && _isValid(*card))
                cards.push_back(
                    {{band, row.Position, card->NetUid(), index}, ScreenXOf(zone->FindCardPositionAtIndex(index))});
        }
    }
    return cards;
}

float CursorSearch::ScreenXOf(const Vector3& position) const {
    // Scaling by the aspect gives equal lengths across and down: at an aspect of 1.6, a view x of
    // 0.5 becomes 0.8.
    return _board.InputCamera->WorldToView(position).x * _board.InputCamera->Aspect();
}

bool CursorSearch::IsValidLane(InputZone band, Side side) const {
    return BoardLaneMaskUtilities::IsLaneSet(_validLanes, LaneOf(band, side));
}

// ---- Neighbours ----

Cursor CursorSearch::ButtonPressToNextCursorPosition(const Cursor& cursor, ButtonPress button) const {
    const auto direction = std::ranges::find(Directions, button, &Direction::Button);
    const Ref<IClientGameZone> zone = cursor.Card.IsValid()
                                          ? _board.FindGameZoneWithCard(cursor.Card.Id)
                                          : FindCreatureLane(_board, LaneOf(cursor.Zone, cursor.Lane));
    if (direction == std::end(Directions) || !zone)
        return {};
    const Vector3 position =
        cursor.Card.IsValid() ? zone->FindCardPosition(cursor.Card.Id) : zone->Transform().Position();
    // The band is taken from the zone, not from the cursor, so callers may pass a cursor that
    // holds just a card.
    const Start start{Describe(*zone).Band, zone->ClientGameZonePosition(), cursor.Card, ScreenXOf(position)};

    const Cursor found = direction->Down != 0 ? SearchVertically(start, direction->Down, direction->Right) : Cursor();
    // A diagonal that finds nothing above or below becomes a sideways step; a plain up or down
    // ends nowhere.
    return found.Zone == InputZone::None && direction->Right != 0 ? SearchSideways(start, direction->Right) : found;
}

Cursor CursorSearch::SearchVertically(const Start& start, int down, int right) const {
    // Empty bands are skipped. The walk stops before 0 and before Count, so it doesn't wrap round.
    for (int next = static_cast<int>(start.Band) + down; next > 0 && next < static_cast<int>(InputZone::Count);
         next += down) {
        const auto band = static_cast<InputZone>(next);
        // Lanes win over the cards in them.
        const Side wanted = right == 0 ? start.Side : right < 0 ? Side::Left : Side::Right;
        for (Side side : {wanted, Side::Left, Side::Right}) {
            if (IsValidLane(band, side))
                return {band, side};
        }
        const Cards cards = GatherCards(band);
        // From x 0.50 with cards at 0.48, 0.51 and 0.70, up and right goes to 0.70, because 0.51
        // is within the margin; plain up goes to 0.51.
        if (const PermissibleCard* aside =
                right != 0 ? FindNearest(cards, start.ScreenX, right, DiagonalMargin) : nullptr)
            return aside->Place;
        if (!cards.empty())
            return std::ranges::min(cards, {}, [&](const auto& card) { return std::abs(card.ScreenX - start.ScreenX); })
                .Place;
    }
    return {};
}

// Searches both lanes of a player as if they were one row.
Cursor CursorSearch::SearchSideways(const Start& start, int right) const {
    Cards cards = GatherCards(start.Band);
    std::erase_if(cards, [&](const PermissibleCard& card) { return card.Place.Card == start.Card; });
    if (const PermissibleCard* next = FindNearest(cards, start.ScreenX, right, 0))
        return next->Place;
    // Here lanes come after cards. The move must change the side, or it would return the lane it
    // started from.
    const Side side = right < 0 ? Side::Left : Side::Right;
    return side != start.Side && IsValidLane(start.Band, side) ? Cursor{start.Band, side} : Cursor();
}

const CursorSearch::PermissibleCard* CursorSearch::FindNearest(const Cards& cards, float fromX, int right,
                                                               float margin) {
    // Positive in the wanted direction: from 0.5 leftwards, a card at 0.3 is 0.2 away and one at
    // 0.7 is -0.2. The result points into the given cards and must not outlive them.
    auto distanceTo = [&](const PermissibleCard& card) { return (card.ScreenX - fromX) * static_cast<float>(right); };
    const PermissibleCard* nearest = nullptr;
    for (const PermissibleCard& card : cards) {
        if (distanceTo(card) > margin && (!nearest || distanceTo(card) < distanceTo(*nearest)))
            nearest = &card;
    }
    return nearest;
}

// ---- When the cursor's card has left ----

Cursor CursorSearch::FindIdleSelection(const Cursor& cursor, const CursorMemory& memory) const {
    auto findCardOrSlot = [&](const Cards& cards, const Cursor& slot) {
        const auto same =
            std::ranges::find(cards, cursor.Card, [](const PermissibleCard& card) { return card.Place.Card; });
        return same != cards.end() ? same->Place : FindClosestToSlot(cards, slot);
    };
    // A band that still has cards keeps the cursor, even when its own card has gone.
    if (const Cards cards = GatherCards(cursor.Zone); !cards.empty())
        return findCardOrSlot(cards, cursor);

    for (InputZone band : {InputZone::MyHand, InputZone::MyAvatarSupport, InputZone::MyBoard, InputZone::OtherBoard,
                           InputZone::OtherAvatarSupport}) {
        const Cards cards = GatherCards(band);
        if (cards.empty())
            continue;
        // The cursor stands as far along the new band as it last did in the one that it leaves.
        const auto remembered = memory.find(cursor.Zone);
        return remembered != memory.end() ? findCardOrSlot(cards, remembered->second) : cards.front().Place;
    }
    return {};
}

// The card that is now in the slot, or else the last one before it.
Cursor CursorSearch::FindClosestToSlot(const Cards& cards, const Cursor& slot) {
    // Relies on the order of GatherCards, rising by lane and then by slot. If the left lane holds
    // slots 0 and 1 and the right lane slot 0, a lost left slot 2 leads to left slot 1.
    for (const PermissibleCard& card : std::views::reverse(cards)) {
        if (std::tie(card.Place.Lane, card.Place.PositionIndex) <= std::tie(slot.Lane, slot.PositionIndex))
            return card.Place;
    }
    // The lost slot lay before all cards; the list must not be empty.
    return cards.front().Place;
}

}  // namespace GamepadBoardInput
