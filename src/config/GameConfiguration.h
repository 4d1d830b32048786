#pragma once

#include <memory>
#include <unordered_map>

#include "base/OrderedMap.h"
#include "config/cards/CardSet.h"
#include "config/cards/CustomDeck.h"
#include "config/cards/DeckInfo.h"
#include "config/looks/AudioGameData.h"
#include "config/looks/AvatarCollection.h"
#include "config/looks/BoardVisuals.h"
#include "config/looks/CardSharedGraphics.h"
#include "config/looks/MenuBackgroundData.h"
#include "config/match/AiOpponent.h"
#include "config/match/Lanes.h"
#include "config/match/MatchDialogueData.h"
#include "config/match/Scenario.h"
#include "config/modes/Campaign.h"
#include "config/modes/CinematicData.h"
#include "config/modes/Quest.h"
#include "config/modes/SoloArenaData.h"
#include "config/modes/TitleData.h"

class GameConfigurationLoad;

// All static content of the game.
//
// Lists and texts that a stored form leaves out are empty here, and nested records keep their defaults: no reader tells
// these from none. Where none has a meaning of its own, the field is a `Ptr` and says so.
struct GameConfiguration : Record {
    DESCRIBED(GameConfiguration, Record)

    Ptr<GameProperties> Properties = Make<GameProperties>();
    Ptr<::CardSharedGraphics> CardSharedGraphics = Make<::CardSharedGraphics>();
    std::vector<Ptr<GameZone>> Zones;
    std::vector<Ptr<PlayerDefinition>> PlayerDefinitions;
    std::vector<Ptr<CardDefinition>> CardDefinitions;
    std::vector<Ptr<CardSet>> CardCollection;
    std::vector<CardFxRelationData> CardFxDefaults;
    std::vector<Ptr<CardFxDefinition>> CardFxDefinitions;
    // From the key that a match names to the name of the effect.
    OrderedMap<int32_t, std::string> CardFxDefinitionLookups;
    std::vector<Ptr<Campaign>> Campaigns;
    std::vector<Ptr<Scenario>> Scenarios;
    std::vector<Ptr<DoinkerData>> Doinkers;
    std::vector<Ptr<MatchDialogueData>> MatchDialogues;
    std::vector<Ptr<Quest>> Quests;
    std::vector<Ptr<CinematicData>> Cinematics;
    std::vector<Ptr<CustomDeck>> CustomDecks;
    std::vector<Ptr<AiOpponent>> AiOpponents;
    std::vector<Ptr<CommonAiWeight>> CommonAiWeights;
    std::vector<Ptr<MenuBackgroundData>> MenuBackgrounds;
    std::vector<Ptr<DeckArtData>> DeckArt;
    std::vector<Ptr<::DeckInfo>> DeckInfo;
    std::vector<Ptr<TitleData>> Titles;
    std::vector<Ptr<LaneDisplayData>> LaneDisplays;
    // By lane type, an entry may be none. Only the source form has them: content without them leaves the list empty.
    std::vector<Ptr<LaneTrigger>> LaneTriggers = EmptyLaneTriggers();
    Ptr<::SoloArenaData> SoloArenaData = Make<::SoloArenaData>();
    Ptr<::AvatarCollection> AvatarCollection = Make<::AvatarCollection>();
    Ptr<::BoardVisuals> BoardVisuals = Make<::BoardVisuals>();
    Ptr<AudioGameData> AudioPlaybackData = Make<AudioGameData>();
    std::vector<ContentPack> ContentPackData;

    // The load has ended, whatever came of it.
    bool initialized = false;

    // The source form lies below the content folder, and so does what is made of it.
    static constexpr std::string_view RootAssetPath = "GameConfiguration/";
    static constexpr std::string_view DerivedAssetPath = "AppBase/GameConfiguration/";
    static constexpr std::string_view BinaryAssetPath = "AppBase/GameConfiguration/bin/";
    static constexpr std::string_view LittleEndian_GameConfiguration_ = "little_endian_game_configuration";
    static std::string RootPath();
    static std::string DerivedPath();
    static std::string BinaryDataPath();

    // Brings the shipped form into this configuration. The caller drives it to its end.
    std::unique_ptr<GameConfigurationLoad> LoadGameConfigurationAtRuntime();
    // Read the source form on the spot. A missing or broken file leaves its section as it was, but a
    // section that is a folder begins empty.
    void LoadGameConfiguration(const std::string& path = RootPath());
    void LoadSourceGameConfiguration();
    // The shipped form has no rules of cards; a match on this device needs them.
    void EnsureFullConfigurationLoad();

    // Each answers the first match in list order, or none. No id is special.
    Ptr<Card> FindCardById(int32_t id) const;
    Ptr<Card> FindCardByName(std::string_view name) const;
    Ptr<Card> FindCardByUniqueName(std::string_view uniqueName) const;
    Ptr<CardDefinition> FindCardDefinition(std::string_view name) const;
    // None, with a log line, when no deck of that difficulty is for practice.
    Ptr<CustomDeck> PickRandomPracticeDeck(DeckDifficulty deckDifficulty,
                                           RandomIntegerGenerator& randomGenerator) const;

    // Makes look-ups by id fast. Every load ends with it; cards added by hand afterwards are not found until the next.
    void IndexCards();

private:
    static std::vector<Ptr<LaneTrigger>> EmptyLaneTriggers();
    template <class Matches>
    Ptr<Card> FindCard(Matches matches) const;

    bool _loadedFromJson = false;
    std::unordered_map<int32_t, Ptr<Card>> _cardsById;
};

// The name under which the binary form stores a class.
std::string StoredClassName(const ClassInfo& info);
