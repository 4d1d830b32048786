/*
 * Implements a zone as an ordered list of lanes, where a position is a lane index plus a slot in
 * that lane. Lookups by position go through FindLane, which turns a bad lane index into null, and
 * lookups by card go through FindCardPosition, which asks the lanes in order. Inserting, removing
 * and shuffling are left to the lanes; the zone picks the lane and combines the answers. The field
 * descriptions at the top give the serialized form of the zone and of its type mask.
 */
#include "config/match/GameZone.h"

#include <algorithm>
#include <cstdlib>

#include "base/Log.h"

// The one member is described twice. JSON sees it as "List", a set of zone type names laid over
// the storage of Bits, while the binary form takes the raw Bits. The two flags keep either form
// from carrying both.
DESCRIBE(GameZoneTypeMask) {
    static constexpr FieldType List = [] {
        FieldType type = FieldTypeOf<GameZoneType>::Value;
        type.IsSet = true;
        return type;
    }();
    fields.Add("List", offsetof(ThisClass, Bits), List, NotBinary);
    FIELD(Bits, NotJson);
}

DESCRIBE(GameZone, Name, Visibility, ZoneType, ZoneLimitType, LaneList);
DESCRIBE(StaticGameZone) {}
DESCRIBE(DynamicGameZone) {}

// The pointer is borrowed from LaneList, so it must not outlive the lane. std::ssize is signed,
// which keeps the comparison with a signed index exact.
ICardLane* GameZone::FindLane(int32_t laneIndex) const {
    return laneIndex >= 0 && laneIndex < std::ssize(LaneList) ? LaneList[laneIndex].Get() : nullptr;
}

// Each lane is created from the class of its model, so the concrete lane type carries over. The
// definition must be another zone, because appending to the list being walked would invalidate the
// loop.
void GameZone::InitializeFromDefinition(const GameZone& definition) {
    Name = definition.Name;
    Visibility = definition.Visibility;
    ZoneLimitType = definition.ZoneLimitType;
    ZoneType = definition.ZoneType;
    for (const Ptr<ICardLane>& model : definition.LaneList) {
        Ptr<ICardLane> lane = model->GetClass().CreateRecord().As<ICardLane>();
        lane->InitializeFromDefinition(model.Get());
        LaneList.push_back(std::move(lane));
    }
}

CardInstanceId GameZone::GetCard(Position position) const {
    ICardLane* lane = FindLane(position.LaneIndex);
    return lane ? lane->GetCard(position.CardIndex) : CardInstanceId::GetInvalid();
}

// Index 0 is the top and count - 1 the bottom. Top and Bottom leave the generator untouched, which
// matters to every later draw of the match.
CardInstanceId GameZone::GetCard(int32_t laneIndex, CardInsertionType relativePosition,
                                 RandomIntegerGenerator& generator) const {
    ICardLane* lane = FindLane(laneIndex);
    int32_t count = lane ? lane->FindCardCount() : 0;
    // Without this check an empty lane would ask for index 0 or -1 below, and a missing lane would
    // be dereferenced.
    if (count == 0)
        return CardInstanceId::GetInvalid();
    switch (relativePosition) {
        case CardInsertionType::Bottom:
            return lane->GetCard(count - 1);
        case CardInsertionType::Top:
            return lane->GetCard(0);
        case CardInsertionType::Random:
            return lane->GetCard(generator.GenerateInRange(0, count - 1));
        case CardInsertionType::RandomTop5:
            // With 3 cards the range is 0 to 2, with 8 cards it is 0 to 4.
            return lane->GetCard(generator.GenerateInRange(0, std::min(count - 1, 4)));
    }
    return CardInstanceId::GetInvalid();
}

std::vector<CardInstanceId> GameZone::GetCards() const {
    std::vector<CardInstanceId> all;
    for (const Ptr<ICardLane>& lane : LaneList) {
        std::vector<CardInstanceId> cards = lane->GetCards();
        all.insert(all.end(), cards.begin(), cards.end());
    }
    return all;
}

// A lane matches by either of its two types. The search stops at the first match, so further lanes
// of that type are not added.
int32_t GameZone::FindCardCountInLane(CardLaneType laneType) const {
    auto found = std::ranges::find_if(LaneList, [&](const Ptr<ICardLane>& lane) {
        return lane->LaneType == laneType || lane->ExtraLaneType == laneType;
    });
    return found == LaneList.end() ? 0 : (*found)->FindCardCount();
}

int32_t GameZone::FindCardCount() const {
    int32_t count = 0;
    for (const Ptr<ICardLane>& lane : LaneList)
        count += lane->FindCardCount();
    return count;
}

bool GameZone::IsFull() const {
    return std::ranges::all_of(LaneList, &ICardLane::IsLaneFull);
}

// A lane that does not exist counts as full, so a caller that asks before inserting is turned
// away.
bool GameZone::IsFull(int32_t laneIndex) const {
    ICardLane* lane = FindLane(laneIndex);
    return !lane || lane->IsLaneFull();
}

GameZone::Position GameZone::FindCardPosition(CardInstanceId id) const {
    for (int32_t i = 0; i < std::ssize(LaneList); i++) {
        int32_t cardIndex = LaneList[i]->FindCardIndex(id);
        if (cardIndex >= 0)
            return {i, cardIndex};
    }
    // The default position, -1 and -1, is the answer for a card that is in no lane; callers
    // compare with Position() to detect it.
    return {};
}

// Looks for the second card in the anchor's lane alone. With the anchor at index 3 and a threshold
// of 1, a card at 2 is Left, one at 4 is Right and one at 5 is None. The anchor is not adjacent to
// itself.
CardAdjacencyType GameZone::FindCardAdjacency(CardInstanceId anchorId, CardInstanceId searchId,
                                              int32_t distanceThreshold) const {
    Position anchor = FindCardPosition(anchorId);
    if (anchor == Position())
        return CardAdjacencyType::None;
    int32_t index = LaneList[anchor.LaneIndex]->FindCardIndex(searchId);
    if (index < 0 || index == anchor.CardIndex || std::abs(index - anchor.CardIndex) > distanceThreshold)
        return CardAdjacencyType::None;
    return index < anchor.CardIndex ? CardAdjacencyType::Left : CardAdjacencyType::Right;
}

GameZone::Position GameZone::FindInsertionPosition(int32_t laneIndex, CardInsertionType insertionType,
                                                   RandomIntegerGenerator& generator) const {
    // A negative lane is logged and treated as lane 0, whereas an index past the end quietly gives
    // no position.
    if (laneIndex < 0) {
        Log::Error("Invalid lane passed to FindInsertionPosition");
        laneIndex = 0;
    }
    ICardLane* lane = FindLane(laneIndex);
    int32_t slot = lane ? lane->FindEmptySlot(insertionType, generator) : -1;
    return slot == -1 ? Position() : Position{laneIndex, slot};
}

bool GameZone::IsPositionFree(Position position) const {
    ICardLane* lane = FindLane(position.LaneIndex);
    return lane && lane->IsSlotFree(position.CardIndex);
}

// The lanes share one generator and are shuffled in list order, so that order decides which draws
// each lane gets.
void GameZone::Shuffle(RandomIntegerGenerator& generator) {
    for (const Ptr<ICardLane>& lane : LaneList)
        lane->Shuffle(generator);
}

bool GameZone::InsertCard(CardInstanceId id, Position position) {
    ICardLane* lane = FindLane(position.LaneIndex);
    return lane && lane->InsertCard(id, position.CardIndex);
}

bool GameZone::RemoveCard(CardInstanceId id) {
    // The predicate does the removal itself, and any_of stops at the first lane that reports
    // success.
    return std::ranges::any_of(LaneList, [&](const Ptr<ICardLane>& lane) { return lane->RemoveCard(id); });
}

bool GameZone::RepositionCard(CardInstanceId id, Position position) {
    Position current = FindCardPosition(id);
    if (current == Position())
        return false;
    // Within one lane the move is left to the lane, which knows its own slots.
    if (current.LaneIndex == position.LaneIndex)
        return LaneList[current.LaneIndex]->RepositionCard(id, position.CardIndex);
    // The order matters: the target slot is checked while the card is still in its old lane, so a
    // taken slot refuses the move without losing the card.
    return IsPositionFree(position) && RemoveCard(id) && InsertCard(id, position);
}

bool GameZone::IsTypeInMask(GameZoneType type, GameZoneTypeMask mask) {
    // One shared bit is enough. A mask of Board and Hand is 1 + 8 = 9, so Hand gives 8 and
    // matches, while Deck gives 0.
    return (static_cast<int32_t>(type) & static_cast<int32_t>(mask.Bits)) > 0;
}
