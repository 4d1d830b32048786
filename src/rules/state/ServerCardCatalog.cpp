/*
 * Looks up the zones and cards of a match, counts them, and stops runaway effects.
 * CreatePlayerGameZones has to run for a player first, because lookups by owner find nothing until
 * it has filled that player's entry in _zonesPerPlayer. Most queries then go from owner and zone
 * name through FindGameZone to a zone, whose lanes hold only card ids; WalkZone turns these into
 * cards through FindServerCard. The queries hand out raw pointers to cards and zones that the
 * catalog keeps owning. Separately, two depth counters, driven by EffectDepth and AuraDepth, throw
 * when effects or aura recalculations nest too deeply.
 */
#include "rules/state/ServerCardCatalog.h"

#include <algorithm>
#include <stdexcept>

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"

// Depths 4 to 6 are only logged, so that the log shows the chain of cards that led up to the throw
// at MaxEffectDepth.
static constexpr int32_t LoggedEffectDepth = 4;
// The first depth that is refused, not the last that is allowed: six effects may nest, and the
// seventh throws.
static constexpr int32_t MaxEffectDepth = 7;
// Also the first refused depth, so nine aura recalculations may nest. Nothing is logged before the
// tenth.
static constexpr int32_t MaxAuraDepth = 10;

static constexpr auto AcceptAll = [](const ServerCard&) { return true; };
// Zone types are used as bits here, so two of them are joined as integers and cast back. The
// result is a mask for IsTypeInMask, not the type of a zone.
static const GameZoneTypeMask InPlay = {static_cast<GameZoneType>(static_cast<int32_t>(GameZoneType::Board) |
                                                                  static_cast<int32_t>(GameZoneType::Deathrattle))};

// Only a reference to the generator is kept, so it must outlive the catalog. The configuration is
// fetched once, here.
ServerCardCatalog::ServerCardCatalog(RandomIntegerGenerator& randomGenerator)
    : _randomGenerator(randomGenerator), _content(GameManager::Instance().Config) {}

ServerCardCatalog::~ServerCardCatalog() {}

// ---- Zones ----

static Ptr<GameZone> CreateEmptyZone(const GameZone& definition) {
    // The class of the definition decides the class of the zone, which later decides whether
    // FindDynamicZone and FindCardInDynamicZone accept it. A definition of neither class gives
    // null, and the caller leaves that zone out.
    if (dynamic_cast<const StaticGameZone*>(&definition))
        return Make<StaticGameZone>();
    if (dynamic_cast<const DynamicGameZone*>(&definition))
        return Make<DynamicGameZone>();
    return nullptr;
}

static const GameZoneOverride* FindOverride(const GameZoneOverrideList* overrides, GameZoneName zoneName) {
    // The SupportBoard keeps its configured lanes even when the list holds an override for it.
    if (!overrides || zoneName == GameZoneName::SupportBoard)
        return nullptr;
    return Lists::Find(overrides->ZoneList, zoneName, &GameZoneOverride::ZoneToOverride);
}

static void ReplaceLanes(GameZone& zone, const GameZoneOverride& replacement) {
    // An override replaces the whole lane list and is not merged with it: three configured lanes
    // and an override with two leave two. An override whose entries have no lane leaves the zone
    // without lanes.
    zone.LaneList.clear();
    for (const LaneOverride& lane : replacement.LaneOverrides) {
        // Skipped entries leave no gap, so the lanes after them move down: if the first of three
        // has no lane, the second becomes lane 0.
        if (!lane.Lane)
            continue;
        // A new lane of the same class is made and filled from the definition, so that the match
        // changes its own lane and not the one in the override.
        zone.LaneList.push_back(lane.Lane->GetClass().CreateRecord().As<ICardLane>());
        zone.LaneList.back()->InitializeFromDefinition(lane.Lane.Get());
    }
}

void ServerCardCatalog::CreatePlayerGameZones(PlayerUniqueId ownerNetworkId,
                                              const std::vector<Ptr<GameZone>>& zoneConfigurationList,
                                              const GameZoneOverrideList* overrides) {
    // Adding a player may move the elements of the vector, so a pointer from FindZones must not be
    // kept across this call. Pointers to zones of other players stay good, since the zones live
    // behind Ptr.
    auto existing = std::ranges::find(_zonesPerPlayer, ownerNetworkId, &PlayerZones::Owner);
    PlayerZones& player = existing == _zonesPerPlayer.end() ? _zonesPerPlayer.emplace_back() : *existing;
    // A second call for the same owner starts afresh: Zones becomes empty and the ByName slots
    // null. Zone pointers fetched for this player before the call must not be used after it.
    player = {.Owner = ownerNetworkId};
    for (const Ptr<GameZone>& definition : zoneConfigurationList) {
        Ptr<GameZone> zone = CreateEmptyZone(*definition);
        // The name serves as index into ByName. A negative value becomes a huge one in this cast,
        // so the single comparison below refuses names on both sides of the range.
        auto name = static_cast<size_t>(definition->Name);
        if (!zone || name >= player.ByName.size())
            continue;
        // Without this check the second zone would take over the ByName slot while the first
        // stayed in Zones, and lookups by name would disagree with walks over the zones.
        if (player.ByName[name]) {
            Log::Error("Zone " + ToString(definition->Name) + " is configured twice; the first one counts");
            continue;
        }
        zone->InitializeFromDefinition(*definition);
        // Has to follow the initialization, which would otherwise put the configured lanes in
        // after the replacement.
        if (const GameZoneOverride* replacement = FindOverride(overrides, definition->Name))
            ReplaceLanes(*zone, *replacement);
        // Taken before the move below, which leaves `zone` empty. ByName does not own the zone;
        // Zones does.
        player.ByName[name] = zone.Get();
        player.Zones.push_back(std::move(zone));
    }
}

const ServerCardCatalog::PlayerZones* ServerCardCatalog::FindZones(PlayerUniqueId ownerNetworkId) const {
    return Lists::Find(_zonesPerPlayer, ownerNetworkId, &PlayerZones::Owner);
}

GameZone* ServerCardCatalog::FindGameZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
    const PlayerZones* player = FindZones(ownerNetworkId);
    auto name = static_cast<size_t>(zoneName);
    return player && name < player->ByName.size() ? player->ByName[name] : nullptr;
}

const ClassInfo* ServerCardCatalog::FindZoneType(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = FindGameZone(ownerNetworkId, zoneName);
    return zone ? &zone->GetClass() : nullptr;
}

// A static zone gives null just as a missing one does, so a caller can't tell the two apart.
GameZone* ServerCardCatalog::FindDynamicZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
    return dynamic_cast<DynamicGameZone*>(FindGameZone(ownerNetworkId, zoneName));
}

GameZone* ServerCardCatalog::RequireGameZone(const char* operation, PlayerUniqueId ownerNetworkId,
                                             GameZoneName zoneName) const {
    GameZone* zone = FindGameZone(ownerNetworkId, zoneName);
    if (!zone)
        Log::Error(std::string("ServerCardCatalog.") + operation +
                   ": could not find specified zone: " + ToString(zoneName));
    return zone;
}

GameZone* ServerCardCatalog::FindGameZoneThatContainsCardInstance(const ServerCard& card) const {
    // The zone noted on the card is tried first but not relied upon: it counts only if it really
    // holds the card. Otherwise the owner's zones are searched one by one.
    GameZone* likely = FindGameZone(card.OwnerNetId, card.CurrentGameZoneName);
    if (likely && likely->IsCardInZone(card.InstanceId))
        return likely;
    // Only zones of the noted owner are searched. A card that lies in another player's zone while
    // OwnerNetId still names the old owner is not found.
    const PlayerZones* player = FindZones(card.OwnerNetId);
    if (!player)
        return nullptr;
    auto found = std::ranges::find_if(player->Zones,
                                      [&](const Ptr<GameZone>& zone) { return zone->IsCardInZone(card.InstanceId); });
    return found == player->Zones.end() ? nullptr : found->Get();
}

GameZoneName ServerCardCatalog::FindNameOfZoneThatContainsCardInstance(const ServerCard& card) const {
    const GameZone* zone = FindGameZoneThatContainsCardInstance(card);
    return zone ? zone->Name : GameZoneName::None;
}

// Because of its fallback, a card that lies in no zone also counts as out of the game for
// GameZoneTypeIsOutOfGame.
GameZoneType ServerCardCatalog::FindZoneTypeThatContainsCardInstance(const ServerCard& card) const {
    const GameZone* zone = FindGameZoneThatContainsCardInstance(card);
    return zone ? zone->ZoneType : GameZoneType::Purgatory;
}

bool ServerCardCatalog::GameZoneTypeIsOutOfGame(GameZoneType gameZoneType) {
    constexpr int32_t OutOfGame =
        static_cast<int32_t>(GameZoneType::Purgatory) | static_cast<int32_t>(GameZoneType::Deathrattle);
    // Tests for a shared bit, not for equality, so a combined value is out of the game as soon as
    // one of its bits is.
    return (static_cast<int32_t>(gameZoneType) & OutOfGame) != 0;
}

bool ServerCardCatalog::IsCemeteryZone(GameZoneName zoneName) {
    return zoneName == GameZoneName::Cemetery || zoneName == GameZoneName::AvatarCemetery;
}

// ---- Cards ----

ServerCard* ServerCardCatalog::FindServerCard(CardInstanceId id) const {
    // Ids start at 1 and the vector at 0: with three cards, id 3 gives _cards[2], while 0 and 4
    // give null. This works only as long as no card is removed from the vector or reordered.
    return id.Id > 0 && id.Id <= std::ssize(_cards) ? _cards[id.Id - 1].get() : nullptr;
}

ServerCard* ServerCardCatalog::FindServerCard(CardNetUid netUid) const {
    ServerCard* card = FindCardByFormerNetUid(netUid);
    // The table still knows uids that a card has given up, so the current one is compared. If a
    // card took uid 5 and later 9, asking for 5 finds it in the table but answers null here.
    return card && card->NetUid == netUid ? card : nullptr;
}

ServerCard* ServerCardCatalog::FindCardByFormerNetUid(CardNetUid netUid) const {
    // Indexed by the uid itself, so slot 0 is no card's and the upper bound is strict, unlike in
    // the lookup by instance id. A slot may be null, as uids are also given to cards that are only
    // shown.
    return netUid.Id > 0 && netUid.Id < std::ssize(_cardsByNetUid) ? _cardsByNetUid[netUid.Id] : nullptr;
}

ServerCard* ServerCardCatalog::FindStaticCard(CardInstanceId id) const {
    ServerCard* card = FindServerCard(id);
    return card && !card->IsInDynamicZone ? card : nullptr;
}

ServerCard* ServerCardCatalog::FindDynamicCard(CardInstanceId id) const {
    ServerCard* card = FindServerCard(id);
    return card && card->IsInDynamicZone ? card : nullptr;
}

ServerCard* ServerCardCatalog::FindDynamicCard(CardNetUid netUid) const {
    ServerCard* card = FindServerCard(netUid);
    return card && card->IsInDynamicZone ? card : nullptr;
}

// Goes lane by lane, from the first position up, and skips ids that have no card. The length is
// read anew at each step, but `stops` should not move cards between positions, or some could be
// passed over or met twice. To move cards, gather them first: the list is independent of the
// lanes.
ServerCard* ServerCardCatalog::WalkZone(const GameZone& zone, FunctionRef<bool(ServerCard& card)> stops) const {
    for (const Ptr<ICardLane>& lane : zone.LaneList) {
        for (int32_t i = 0; i < lane->GetCurrentLength(); i++) {
            ServerCard* card = FindServerCard(lane->GetCard(i));
            if (card && stops(*card))
                return card;
        }
    }
    return nullptr;
}

CardList ServerCardCatalog::GatherCardsInZone(Predicate predicate, PlayerUniqueId ownerNetworkId,
                                              GameZoneName zoneName) const {
    CardList cards;
    if (const GameZone* zone = FindGameZone(ownerNetworkId, zoneName)) {
        WalkZone(*zone, [&](ServerCard& card) {
            if (predicate(card))
                cards.push_back(&card);
            // Answering false keeps the walk going to the end of the zone; the matches are
            // collected on the side.
            return false;
        });
    }
    return cards;
}

CardList ServerCardCatalog::GatherCardsInZone(Predicate predicate, GameZoneName zoneName) const {
    CardList cards;
    // Players come in the order in which their zones were first created, which is the order of the
    // vector.
    for (const PlayerZones& player : _zonesPerPlayer) {
        CardList more = GatherCardsInZone(predicate, player.Owner, zoneName);
        cards.insert(cards.end(), more.begin(), more.end());
    }
    return cards;
}

CardList ServerCardCatalog::GatherCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
    return GatherCardsInZone(AcceptAll, ownerNetworkId, zoneName);
}

CardList ServerCardCatalog::GatherCardList(Predicate predicate) const {
    CardList cards;
    // Covers cards wherever they are, also those out of the game, so the predicate has to sort
    // them out.
    for (const std::unique_ptr<ServerCard>& card : _cards) {
        if (predicate(*card))
            cards.push_back(card.get());
    }
    return cards;
}

CardList ServerCardCatalog::GatherCardList() const {
    return GatherCardList(AcceptAll);
}

CardList ServerCardCatalog::GatherDynamicCardList() const {
    return GatherCardList([](const ServerCard& card) { return card.IsInDynamicZone; });
}

CardList ServerCardCatalog::GatherInPlayCardList() const {
    return GatherCardsInZones(InPlay);
}

bool ServerCardCatalog::ExistsOnBoard(Predicate predicate) const {
    return std::ranges::any_of(_zonesPerPlayer, [&](const PlayerZones& player) {
        return std::ranges::any_of(player.Zones, [&](const Ptr<GameZone>& zone) {
            // WalkZone stops at the first match, and any_of then ends the search through the other
            // zones and players.
            return zone->ZoneType == GameZoneType::Board && WalkZone(*zone, predicate);
        });
    });
}

CardList ServerCardCatalog::GatherCardsInZones(GameZoneTypeMask types) const {
    CardList cards;
    for (const PlayerZones& player : _zonesPerPlayer) {
        for (const Ptr<GameZone>& zone : player.Zones) {
            if (GameZone::IsTypeInMask(zone->ZoneType, types)) {
                WalkZone(*zone, [&](ServerCard& card) {
                    cards.push_back(&card);
                    return false;
                });
            }
        }
    }
    // Puts the cards in order of creation, whatever player or zone they came from: ids found as 7,
    // 3, 5 come out as 3, 5, 7.
    std::ranges::sort(cards, {}, [](const ServerCard* card) { return card->InstanceId.Id; });
    return cards;
}

ServerCard* ServerCardCatalog::GetFirstMatchingCard(Predicate predicate, PlayerUniqueId ownerNetworkId,
                                                    GameZoneName zoneName) const {
    const GameZone* zone = FindGameZone(ownerNetworkId, zoneName);
    return zone ? WalkZone(*zone, predicate) : nullptr;
}

bool ServerCardCatalog::ExistsInZone(Predicate predicate, const ServerCard& serverCard, GameZoneType zoneType) const {
    // The card only supplies the owner and the name of its zone of that type; it need not lie
    // there. It is not left out of the search, so a predicate that means other cards must exclude
    // it.
    return GetFirstMatchingCard(predicate, serverCard.OwnerNetId, serverCard.FindGameZoneName(zoneType));
}

bool ServerCardCatalog::ExistsInDynamicZone(Predicate predicate, const ServerCard& dynamicCard,
                                            GameZoneType zoneType) const {
    return FindCardInDynamicZone(predicate, dynamicCard.OwnerNetId, dynamicCard.FindGameZoneName(zoneType));
}

CardList ServerCardCatalog::GatherDiscardableCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                                         int32_t laneIndex) const {
    auto isDiscardable = [&](const ServerCard& card) {
        // The lane is the one noted on the card, not the one the walk found it in, so
        // CurrentLaneIndex has to be up to date.
        return card.CurrentLaneIndex == laneIndex && !card.Has(AttributeType::Indestructible);
    };
    return GatherCardsInZone(isDiscardable, ownerNetworkId, zoneName);
}

ServerCard* ServerCardCatalog::FindAvatar(PlayerUniqueId ownerNetworkId) const {
    auto isAvatar = [](const ServerCard& card) { return card.HasSubtype(CardSubtype::Avatar); };
    return FindCardInDynamicZone(isAvatar, ownerNetworkId, GameZoneName::AvatarBoard);
}

ServerCard* ServerCardCatalog::FindItemBearer(const ServerCard& item) const {
    // The link is stored on the item alone, as the id of its creature. Only the CreatureBoard of
    // the item's owner is searched, so a bearer on the other side is not found.
    auto isBearer = [&](const ServerCard& card) { return card.InstanceId == item.ItemTarget; };
    return GetFirstMatchingCard(isBearer, item.OwnerNetId, GameZoneName::CreatureBoard);
}

CardList ServerCardCatalog::GatherItemsOf(const ServerCard& creature) const {
    // The same link read backwards: items on the ItemBoard of the creature's owner that name this
    // creature.
    auto isCarried = [&](const ServerCard& card) { return card.ItemTarget == creature.InstanceId; };
    return GatherCardsInZone(isCarried, creature.OwnerNetId, GameZoneName::ItemBoard);
}

// ---- Counts ----

int32_t ServerCardCatalog::FindCardCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = RequireGameZone("FindCardCount", ownerNetworkId, zoneName);
    return zone ? zone->FindCardCount() : 0;
}

int32_t ServerCardCatalog::FindCardCountInDeck(PlayerUniqueId ownerNetworkId) const {
    int32_t count = 0;
    // With 20 cards in the Deck and 3 in View the answer is 23. A missing zone adds nothing and,
    // unlike in FindCardCount, is not logged.
    for (GameZoneName name : {GameZoneName::Deck, GameZoneName::View}) {
        if (const GameZone* zone = FindGameZone(ownerNetworkId, name))
            count += zone->FindCardCount();
    }
    return count;
}

int32_t ServerCardCatalog::FindCardCountInLane(GameZoneName zoneName, CardLaneType laneType,
                                               PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = RequireGameZone("FindCardCount", ownerNetworkId, zoneName);
    return zone ? zone->FindCardCountInLane(laneType) : 0;
}

bool ServerCardCatalog::IsLaneFull(GameZoneName zoneName, int32_t laneIndex, PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = RequireGameZone("IsLaneFull", ownerNetworkId, zoneName);
    // Calling a missing zone full keeps a caller from trying to put a card there.
    return !zone || zone->IsFull(laneIndex);
}

int32_t ServerCardCatalog::GetEmptySlotsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = RequireGameZone("GetEmptySlotsInZone", ownerNetworkId, zoneName);
    int32_t empty = 0;
    if (zone) {
        // Adds up the room over the lanes: two lanes of capacity 4 that hold 3 and 1 cards have 1
        // + 3 = 4 empty slots.
        for (const Ptr<ICardLane>& lane : zone->LaneList)
            empty += lane->GetCapacity() - lane->FindCardCount();
    }
    return empty;
}

int32_t ServerCardCatalog::FindLaneCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const {
    const GameZone* zone = RequireGameZone("FindLaneCount", ownerNetworkId, zoneName);
    return zone ? static_cast<int32_t>(zone->LaneList.size()) : 0;
}

bool ServerCardCatalog::IsZoneAtLimit(const GameZone* zone) {
    return !zone || zone->IsFull();
}

// ---- Places ----

GameZone::Position ServerCardCatalog::FindCardPosition(const ServerCard& card) const {
    const GameZone* zone = FindGameZoneThatContainsCardInstance(card);
    return zone ? zone->FindCardPosition(card.InstanceId) : GameZone::Position();
}

GameZone::Position ServerCardCatalog::FindInsertionPosition(PlayerUniqueId ownerNetworkId, GameZoneName gameZoneName,
                                                            int32_t laneIndex, CardInsertionType insertionType) const {
    const GameZone* zone = FindGameZone(ownerNetworkId, gameZoneName);
    // The generator is passed on for insertion types that need chance. It is the one that
    // ShuffleCardsInZone uses, too.
    return zone ? zone->FindInsertionPosition(laneIndex, insertionType, _randomGenerator) : GameZone::Position();
}

CardAdjacencyType ServerCardCatalog::FindCardAdjacencyInZone(const ServerCard& anchorCard, const ServerCard& searchCard,
                                                             int32_t distanceThreshold) const {
    // The search takes place in the zone of the anchor card, so swapping the two cards may change
    // which zone is asked.
    const GameZone* zone = FindGameZoneThatContainsCardInstance(anchorCard);
    return zone ? zone->FindCardAdjacency(anchorCard.InstanceId, searchCard.InstanceId, distanceThreshold)
                : CardAdjacencyType::None;
}

void ServerCardCatalog::ShuffleCardsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) {
    if (GameZone* zone = FindGameZone(ownerNetworkId, zoneName))
        zone->Shuffle(_randomGenerator);
}

// ---- Lanes ----

static BoardLaneMask GatherLanes(const GameZone* zone, FunctionRef<bool(const ICardLane& lane)> isWanted) {
    BoardLaneMask mask;
    // The null check sits in the loop condition, so a missing zone gives an empty mask. If lanes 0
    // and 2 of three are wanted, the mask gets the indexes 0 and 2.
    for (int32_t i = 0; zone && i < std::ssize(zone->LaneList); i++) {
        if (isWanted(*zone->LaneList[i]))
            BoardLaneMaskUtilities::AddLaneIndexToMask(mask, i);
    }
    return mask;
}

BoardLaneMask ServerCardCatalog::GatherAllBoardLanesMask(PlayerUniqueId ownerNetworkId,
                                                         GameZoneName gameZoneName) const {
    return GatherLanes(FindGameZone(ownerNetworkId, gameZoneName), [](const ICardLane&) { return true; });
}

BoardLaneMask ServerCardCatalog::GatherFilledBoardLanesMask(PlayerUniqueId ownerNetworkId,
                                                            GameZoneName gameZoneName) const {
    return GatherLanes(FindGameZone(ownerNetworkId, gameZoneName),
                       [](const ICardLane& lane) { return lane.IsLaneFull(); });
}

BoardLaneMask ServerCardCatalog::GatherOpenCreatureBoardLanesMask(PlayerUniqueId ownerNetworkId) const {
    return GatherLanes(FindGameZone(ownerNetworkId, GameZoneName::CreatureBoard),
                       [](const ICardLane& lane) { return !lane.IsLaneFull(); });
}

ICardLane* ServerCardCatalog::FindCreatureLane(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const {
    const GameZone* board = FindGameZone(ownerNetworkId, GameZoneName::CreatureBoard);
    // Indexes out of range are expected, such as the -1 that stands for no lane in a Position, and
    // give null.
    return board && laneIndex >= 0 && laneIndex < std::ssize(board->LaneList) ? board->LaneList[laneIndex].Get()
                                                                              : nullptr;
}

CardLaneType ServerCardCatalog::QueryCreatureBoardLaneType(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const {
    const ICardLane* lane = FindCreatureLane(ownerNetworkId, laneIndex);
    // A missing lane looks like an ordinary one of type Default, whereas the query for the extra
    // type below answers None.
    return lane ? lane->LaneType : CardLaneType::Default;
}

CardLaneType ServerCardCatalog::QueryCreatureBoardExtraLaneType(PlayerUniqueId ownerNetworkId,
                                                                int32_t laneIndex) const {
    const ICardLane* lane = FindCreatureLane(ownerNetworkId, laneIndex);
    return lane ? lane->ExtraLaneType : CardLaneType::None;
}

// ---- Guards against endless effects ----

void ServerCardCatalog::DebugIncEffectStack(const ServerCard* actingCard, EffectTriggerType triggerType) {
    // The new depth stays local until the check has passed. A throw from here leaves the
    // EffectDepth constructor, so its destructor won't run and nothing would take the count back.
    // With six effects running, the seventh throws at a count of 6, and the six outer guards bring
    // it down to 0.
    int32_t depth = _totalEffectStackDepth + 1;
    if (depth >= LoggedEffectDepth)
        Log::Info("EffectStackDebug " + std::to_string(depth) + " " +
                  (actingCard ? actingCard->GetCardName() : "nothing") + " " + ToString(triggerType));
    if (depth >= MaxEffectDepth)
        throw std::runtime_error("Effect stack recursion");
    _totalEffectStackDepth = depth;
}

void ServerCardCatalog::DebugIncAuraStack(CardSpan affectedCards) {
    int32_t depth = _totalAuraStackDepth + 1;
    // Logs the affected cards and the whole board before throwing, since the state that caused the
    // loop may be gone once the exception is caught.
    if (depth >= MaxAuraDepth) {
        std::string affected = "Affected ";
        for (const ServerCard* card : affectedCards)
            affected += card->GetCardName() + ", ";
        Log::Info("AuraStackDebug " + std::to_string(depth) + " " + affected);
        Log::Info(DescribeBoard());
        throw std::runtime_error("Aura stack recursion");
    }
    // Stored only after the check, for the same reason as the effect depth.
    _totalAuraStackDepth = depth;
}

std::string ServerCardCatalog::DescribeBoard() const {
    std::string text = "Info: ";
    for (const PlayerZones& player : _zonesPerPlayer) {
        for (const Ptr<GameZone>& zone : player.Zones) {
            if (zone->ZoneType != GameZoneType::Board)
                continue;
            for (const Ptr<ICardLane>& lane : zone->LaneList) {
                text += ToString(lane->LaneType) + " " + ToString(lane->ExtraLaneType) + ", ";
                // None for a lane without a limit, which holds no creatures.
                for (int32_t i = 0; i < lane->GetCapacity(); i++) {
                    // The loop runs over the capacity and not the current length, so it also meets
                    // positions without a card; these give null and are left out, as are cards not
                    // marked as being in a dynamic zone.
                    if (const ServerCard* card = FindDynamicCard(lane->GetCard(i)))
                        text += card->GetCardName() + ", ";
                }
            }
        }
    }
    return text;
}

EffectDepth::EffectDepth(ServerCardCatalog& catalog, const ServerCard* actingCard, EffectTriggerType triggerType)
    : _catalog(catalog) {
    // If this throws, the guard was never constructed and does not count down, which matches a
    // counter that was not raised. The guard has to be a named local variable: a temporary would
    // count down at the end of its statement.
    catalog.DebugIncEffectStack(actingCard, triggerType);
}

AuraDepth::AuraDepth(ServerCardCatalog& catalog, CardSpan affectedCards) : _catalog(catalog) {
    // Pairs with the count down in the destructor, so the catalog must outlive the guard.
    catalog.DebugIncAuraStack(affectedCards);
}
