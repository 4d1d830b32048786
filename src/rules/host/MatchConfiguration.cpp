/*
 * Turns lists of lane types, sizes and cards into start settings that override the creature board
 * of both seats. AddCustomLanesToStartInfo looks up the configured creature board and builds new
 * lanes for each seat, with the configured lanes as models by index. Creature cards go into the
 * seat's own lane, while support and hand cards go into one list for the whole match. GameManager
 * must have its Config before the call, and unknown names or cards are logged and passed over.
 */
#include "rules/host/MatchConfiguration.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"

namespace MatchConfiguration {

static constexpr int32_t UsualLaneSize = 4;

static CardLaneType ParseLaneType(const std::string& name) {
    std::optional<CardLaneType> type = ParseEnum<CardLaneType>(name);
    // An empty name is a normal way to ask for no special type, so it gives None without a
    // warning.
    if (!type && !name.empty())
        Log::Warning(Format("Failed to parse lane {0}", name));
    return type.value_or(CardLaneType::None);
}

static Ptr<ICardLane> CreateUsualLane() {
    auto lane = Make<SizedCardLane>();
    lane->LaneType = CardLaneType::Default;
    lane->Capacity = UsualLaneSize;
    return lane;
}

// A lane like `model`, with this size and also of this type.
static Ptr<ICardLane> CreateLane(const ICardLane& model, CardLaneType type, int32_t size) {
    Ptr<ICardLane> lane = model.GetClass().CreateRecord().As<ICardLane>();
    lane->InitializeFromDefinition(&model);
    // There are lanes for 2, 4 and 6 creatures. Any other size means the usual one.
    if (auto sized = lane.As<SizedCardLane>())
        sized->Capacity = size == 2 || size == 6 ? size : UsualLaneSize;
    bool isSpecial = lane->LaneType != CardLaneType::None && lane->LaneType != CardLaneType::Default;
    // A plain model takes the wanted type as its LaneType. A model that is already special keeps
    // its own and gets the wanted one as ExtraLaneType. None, Default or the type it has already
    // change nothing.
    if (type != CardLaneType::None && type != CardLaneType::Default && type != lane->LaneType)
        (isSpecial ? lane->ExtraLaneType : lane->LaneType) = type;
    return lane;
}

static ExtraZoneCards& FindExtraCards(StartInfo& startInfo, GameZoneName zoneName) {
    std::vector<ExtraZoneCards>& extra = startInfo.OptionalExtraCards;
    auto found = std::ranges::find(extra, zoneName, &ExtraZoneCards::ZoneName);
    // The reference points into the vector and holds only until the next entry is added, so use it
    // at once.
    return found == extra.end() ? extra.emplace_back(ExtraZoneCards{zoneName, {}}) : *found;
}

static void AddStartingCards(const std::vector<DeckCardInfo>& cards, bool isFirstSeat, LaneOverride& lane,
                             StartInfo& startInfo) {
    for (const DeckCardInfo& entry : cards) {
        Ptr<Card> card = GameManager::Instance().GetCard(entry.Id);
        if (!card) {
            Log::Warning(Format("Failed to find card {0}", entry.Id));
            continue;
        }
        GameZoneName zone = card->FindGameZoneName(GameZoneType::Board);
        if (zone == GameZoneName::CreatureBoard)
            lane.StartingCards.push_back(entry);
        else if (zone != GameZoneName::SupportBoard)
            Log::Warning(Format("Unable to add card {0} to start of match", card->Name));
        else if (isFirstSeat)  // Both players get the extra cards, so that one entry is enough.
            FindExtraCards(startInfo, zone).CardsToAdd.push_back(entry);
    }
}

void AddCustomLanesToStartInfo(const std::vector<std::string>& laneTypeOverrides,
                               const std::optional<std::vector<int32_t>>& laneSizes,
                               const std::vector<std::vector<DeckCardInfo>>& laneCards,
                               const std::vector<DeckCardInfo>& handCards, StartInfo& startInfo) {
    const std::vector<Ptr<GameZone>>& zones = GameManager::Instance().Config->Zones;
    auto board = std::ranges::find(zones, GameZoneName::CreatureBoard, &GameZone::Name);
    if (board == zones.end()) {
        Log::Warning(Format("Failed to find zone in game config: {0}", GameZoneName::CreatureBoard));
        return;
    }
    if (!handCards.empty())
        startInfo.OptionalExtraCards.push_back({GameZoneName::Hand, handCards});

    const std::vector<Ptr<ICardLane>>& models = (*board)->LaneList;
    for (size_t seat = 0; seat < startInfo.OptionalCreatureBoardOverride.size(); seat++) {
        // Any override the seat had before is replaced, even when the list of lanes is empty.
        GameZoneOverride& lanes = startInfo.OptionalCreatureBoardOverride[seat].emplace();
        lanes.ZoneToOverride = GameZoneName::CreatureBoard;
        for (size_t i = 0; i < laneTypeOverrides.size(); i++) {
            // The index counts skipped lanes too, so that types, sizes, models and cards stay in
            // step. With sizes {4, 0, 2}, the second lane is left out and the third still uses
            // models[2] and laneCards[2]. Without any sizes, 0 reaches CreateLane, which makes it
            // 4.
            int32_t size = laneSizes && i < laneSizes->size() ? (*laneSizes)[i] : 0;
            if (size == 0 && laneSizes)
                continue;
            LaneOverride& lane = lanes.LaneOverrides.emplace_back();
            CardLaneType type = ParseLaneType(laneTypeOverrides[i]);
            lane.Lane = i < models.size() ? CreateLane(*models[i], type, size) : CreateUsualLane();
            if (i < laneCards.size())
                AddStartingCards(laneCards[i], seat == 0, lane, startInfo);
        }
    }
}

}  // namespace MatchConfiguration
