/*
 * Builds a small game configuration from tables in the code, so that tests depend on no content
 * files. The cards are plain rows, while kinds, player attributes, the scenario and lanes are JSON
 * text that goes through the same reader. MakeTestConfiguration fills an empty configuration from
 * these tables and sends each card row through AddTestCard, which tests may also call later for
 * cards of their own. Ids follow from the order of adding, and the card index is renewed after
 * each card, so a configuration can be searched as soon as either function returns.
 */
#include "tests/support/rules/TestCards.h"

#include "base/Json.h"
#include "base/Text.h"

// The order of the rows decides the ids: Hero gets 1, Rival 2, Rat 3, and Shrine, the last, 20. A
// row put in the middle shifts the ids of those below it. Columns left out take the defaults of
// TestCard, so Hero has no keywords and "{}" as its JSON.
static const TestCard Cards[] = {
    {"Hero", "Avatar", 0, 0, 30},
    {"Rival", "Avatar", 0, 0, 30},

    {"Rat", "Creature", 0, 1, 1, "", R"({"Subtypes": ["Neutral", "Beast"]})"},
    {"Wolf", "Creature", 2, 3, 2, "", R"({"Subtypes": ["Strength", "Wolf"]})"},
    {"Bear", "Creature", 4, 4, 5, "", R"({"Subtypes": ["Strength", "Beast"]})"},
    {"Sentry", "Creature", 2, 1, 4, "Taunt", R"({"Subtypes": ["Willpower", "Imperial"]})"},
    {"Lancer", "Creature", 3, 3, 1, "Charge", R"({"Subtypes": ["Strength", "Imperial"]})"},
    {"Acolyte", "Creature", 2, 2, 2, "Ward", R"({"Subtypes": ["Intelligence", "High_Elf"]})"},
    {"Viper", "Creature", 1, 1, 1, "Deathtouch", R"({"Subtypes": ["Agility", "Reptile"]})"},
    {"Mammoth", "Creature", 6, 6, 6, "Breakthrough", R"({"Subtypes": ["Strength", "Endurance", "Mammoth"]})"},
    {"Leech", "Creature", 3, 2, 3, "Drain", R"({"Subtypes": ["Endurance", "Vampire"]})"},
    {"Troll", "Creature", 5, 3, 7, "Regenerate", R"({"Subtypes": ["Endurance", "Troll"]})"},

    {"Spark", "Action", 1, 0, 0, "", R"({"Subtypes": ["Intelligence"]})"},
    {"Mend", "Action", 1, 0, 0, "", R"({"Subtypes": ["Willpower"]})"},
    {"Study", "Action", 3, 0, 0, "", R"({"Subtypes": ["Intelligence"]})"},
    {"Ambush", "Action", 2, 0, 0, "Prophecy", R"({"Subtypes": ["Agility"]})"},

    {"Sword", "Item", 1, 2, 0, "", R"({"Subtypes": ["Strength"]})"},
    {"Shield", "Item", 2, 0, 3, "Taunt", R"({"Subtypes": ["Neutral"]})"},

    {"Banner", "Support", 2, 0, 0, "", R"({"Subtypes": ["Strength"]})"},
    {"Shrine", "Support", 3, 0, 0, "", R"({"Subtypes": ["Willpower"]})"},
};

// The names match the Kind column of the cards. Each zone named here needs a row in Zones below,
// or its cards would have nowhere to go. An Avatar names no hand.
static constexpr const char* Kinds = R"([
    {"Name": "Creature", "Subtypes": ["Creature"], "ZoneLookupBoard": "CreatureBoard", "ZoneLookupDeck": "Deck",
     "ZoneLookupCemetery": "Cemetery", "ZoneLookupHand": "Hand"},
    {"Name": "Action", "Subtypes": ["Spell"], "ZoneLookupBoard": "Board", "ZoneLookupDeck": "Deck",
     "ZoneLookupCemetery": "Cemetery", "ZoneLookupHand": "Hand"},
    {"Name": "Item", "Subtypes": ["Item"], "ZoneLookupBoard": "ItemBoard", "ZoneLookupDeck": "Deck",
     "ZoneLookupCemetery": "Cemetery", "ZoneLookupHand": "Hand"},
    {"Name": "Support", "Subtypes": ["Support"], "ZoneLookupBoard": "SupportBoard", "ZoneLookupDeck": "Deck",
     "ZoneLookupCemetery": "Cemetery", "ZoneLookupHand": "Hand"},
    {"Name": "Avatar", "Subtypes": ["Avatar"], "ZoneLookupBoard": "AvatarBoard", "ZoneLookupDeck": "AvatarDeck",
     "ZoneLookupCemetery": "AvatarCemetery"}
])";

// A single definition serves both sides: TestMatch copies its attributes to each of its two
// players.
static constexpr const char* Players = R"([{"EntityAttributes": [
    {"$type": "IntAttribute", "Name": "HandSize", "Value": 10},
    {"$type": "IntAttribute", "Name": "NumStartingRunes", "Value": 5},
    {"$type": "IntAttribute", "Name": "NumRunes", "Value": 5},
    {"$type": "IntAttribute", "Name": "RuneHealth", "Value": 5}]}])";

// Without time limits or loss conditions: whose hero dies has lost.
static constexpr const char* Scenarios = R"([{"ResourceId": {"Id": 1, "UniqueName": "Duel"}, "GameProperties":
    {"NumPlayers": 2, "MinDeckSize": 1, "MaxDeckSize": 100, "AiDelayBetweenActions": 0}}])";

// Rows without a fourth column get one lane without a limit. The creature board has two lanes of
// four places each, and the support board one lane of four slots.
static const struct {
    GameZoneName Name;
    GameZoneType Type;
    GameZone::VisibilityRule Visibility;
    const char* Lanes = R"([{"$type": "InfiniteCardLane", "LaneType": "Default"}])";
} Zones[] = {
    {GameZoneName::CreatureBoard, GameZoneType::Board, GameZone::VisibilityRule::Public,
     R"([{"$type": "SizedCardLane", "LaneType": "Default", "Capacity": 4},
         {"$type": "SizedCardLane", "LaneType": "Stealth", "Capacity": 4}])"},
    {GameZoneName::AvatarBoard, GameZoneType::Board, GameZone::VisibilityRule::Public},
    {GameZoneName::Deck, GameZoneType::Deck, GameZone::VisibilityRule::Hidden},
    {GameZoneName::Hand, GameZoneType::Hand, GameZone::VisibilityRule::Private},
    {GameZoneName::Board, GameZoneType::Board, GameZone::VisibilityRule::Public},
    {GameZoneName::Cemetery, GameZoneType::Cemetery, GameZone::VisibilityRule::Public},
    {GameZoneName::RemoveFromGame, GameZoneType::Purgatory, GameZone::VisibilityRule::Hidden},
    {GameZoneName::AvatarDeck, GameZoneType::Deck, GameZone::VisibilityRule::Public},
    {GameZoneName::AvatarCemetery, GameZoneType::Cemetery, GameZone::VisibilityRule::Public},
    {GameZoneName::SupportBoard, GameZoneType::Board, GameZone::VisibilityRule::Public,
     R"([{"$type": "SlottedCardLane", "LaneType": "Default", "Length": 4}])"},
    {GameZoneName::ItemBoard, GameZoneType::Board, GameZone::VisibilityRule::Public},
    {GameZoneName::View, GameZoneType::View, GameZone::VisibilityRule::Private},
    {GameZoneName::Prophecy, GameZoneType::Prophecy, GameZone::VisibilityRule::Private},
    {GameZoneName::Deathrattle, GameZoneType::Deathrattle, GameZone::VisibilityRule::Public},
    {GameZoneName::Betray, GameZoneType::Betray, GameZone::VisibilityRule::Public},
};

// Turns "Taunt, Rally 2" into attributes. The comma splits it into "Taunt" and " Rally 2"; trimmed
// and split at the space, the first has one part and becomes true, the second has two and becomes
// the integer 2.
static void AddKeywords(Card& card, std::string_view keywords) {
    for (const std::string& entry : Text::Split(keywords, ',')) {
        std::vector<std::string> parts = Text::Split(Text::Trim(entry), ' ');
        // Skips an entry without a name, as between two commas. Reading parts[0] relies on Split
        // giving at least one part even for empty text.
        if (parts[0].empty())
            continue;
        // The word has to name an AttributeType. There is no fallback for one that doesn't parse.
        AttributeType name = ParseEnum<AttributeType>(parts[0]).value();
        // The second part must be a number, since std::stoi throws on anything else. Further parts
        // are ignored.
        if (parts.size() > 1)
            card.SetIntegerAttribute(name, std::stoi(parts[1]));
        else
            card.SetBoolAttribute(name, true);
    }
}

// The card goes into the first set of the collection, which must exist already. The reference
// returned is to the card that the configuration holds, so a test can go on changing it, for
// example by adding triggered effects.
Card& AddTestCard(GameConfiguration& configuration, const TestCard& row) {
    std::vector<Ptr<Card>>& cards = configuration.CardCollection.front()->Cards;
    auto card = Make<Card>();
    // Counted before the card is added, so the first gets 0 + 1 = 1, and the first that a test
    // adds to the twenty above gets 21. Ids stay distinct as long as no card is taken out of the
    // set.
    card->ResourceId = {.Id = static_cast<int32_t>(cards.size()) + 1, .UniqueName = row.Name};
    card->Name = row.Name;
    card->Definition = row.Kind;
    card->SetIntegerAttribute(AttributeType::ManaCost, row.Cost);
    // A zero leaves the attribute unset instead of storing 0: Sword gets Attack 2 but no
    // MaxHealth, Shield MaxHealth 3 but no Attack. The cost is stored even when it is 0.
    if (row.Attack > 0)
        card->SetIntegerAttribute(AttributeType::Attack, row.Attack);
    if (row.Health > 0)
        card->SetIntegerAttribute(AttributeType::MaxHealth, row.Health);
    if (card->Definition == "Creature")
        card->SetIntegerAttribute(AttributeType::NumAttacksPerTurn, 1);
    AddKeywords(*card, row.Keywords);
    // Read after the columns, into a card that already has its name, kind, cost and keywords.
    Json::ReadInto(*card, row.More);
    cards.push_back(card);
    // Has to come after push_back, so that the new card is among those indexed.
    configuration.IndexCards();
    return *card;
}

// Each call makes new objects, so a test may change its configuration without touching that of
// another.
Ptr<GameConfiguration> MakeTestConfiguration() {
    auto configuration = Make<GameConfiguration>();
    // AddTestCard takes the front of this list, so the empty set has to be there before the first
    // row is added.
    configuration->CardCollection = {Make<CardSet>()};
    configuration->CardDefinitions = Json::Read<std::vector<Ptr<CardDefinition>>>(Kinds);
    configuration->PlayerDefinitions = Json::Read<std::vector<Ptr<PlayerDefinition>>>(Players);
    configuration->Scenarios = Json::Read<std::vector<Ptr<Scenario>>>(Scenarios);
    for (const TestCard& row : Cards)
        AddTestCard(*configuration, row);
    for (const auto& row : Zones) {
        auto zone = Make<DynamicGameZone>();
        zone->Name = row.Name;
        zone->ZoneType = row.Type;
        zone->Visibility = row.Visibility;
        Json::ReadInto(zone->LaneList, row.Lanes);
        configuration->Zones.push_back(zone);
    }
    return configuration;
}
