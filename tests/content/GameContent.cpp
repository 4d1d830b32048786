/*
 * Checks that the authored game data fits together: that pictures, materials, templates and
 * timelines named in the configuration exist, and that cards, keywords, decks, scenarios and lanes
 * keep the rules that the screens rely on. The fixture loads the configuration from its source
 * files before each test, and the tests then follow its references into the content folder and the
 * asset cache. One test reads the card files as plain JSON instead, to search effects at any
 * depth. Several tests demand a least number of items, so that empty lists do not pass.
 */
#include <gtest/gtest.h>

#include <set>

#include "audio/timeline/PlayableDirectorStateMachine.h"
#include "base/Files.h"
#include "base/JsonValue.h"
#include "base/Lists.h"
#include "config/GameConfiguration.h"
#include "config/cards/Keywords.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Material.h"
#include "engine/motion/Animator.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/Director.h"
#include "match/board/effects/VisualDirector.h"
#include "tests/support/engine/TestClient.h"

namespace {

// Paths in the data carry no extension, so up to six files are tried: three extensions, directly
// under the content folder and then under pictures/.
bool HasPicture(const std::string& path) {
    // Pictures that only the catalog finds lie in the folders of the game.
    for (const char* folder : {"", "pictures/"}) {
        for (const char* extension : {".png", ".jpg", ".tga"}) {
            if (Files::Exists(Files::Join(Files::ContentFolder(), folder + path + extension)))
                return true;
        }
    }
    return false;
}

// The kinds of events that an authored card answers without a sign that it acts.
void FindSilentAnswers(const JsonValue& authored, const std::set<std::string>& shown, std::set<std::string>& silent) {
    const std::string trigger = authored["TriggerType"].AsText();
    // An object counts as silent when it has a trigger and an EffectGroup, does not ask for the
    // generic icon, and its trigger is not among the shown ones. If one of these fails, nothing is
    // added.
    if (authored.Has("EffectGroup") && !authored["UseGenericIcon"].AsBool() && !trigger.empty() &&
        !shown.contains(trigger))
        silent.insert(trigger);
    // The search goes on into lists and members even after a hit, because an effect can hold
    // further triggers inside.
    for (const JsonValue& item : authored.Items())
        FindSilentAnswers(item, shown, silent);
    for (const auto& [key, member] : authored.Members())
        FindSilentAnswers(member, shown, silent);
}

// The client is declared before the configuration, so it is set up first and torn down last.
class GameContent : public testing::Test {
protected:
    GameContent() { _content.LoadSourceGameConfiguration(); }

    TestClient _client;
    GameConfiguration _content;
};

}  // namespace

TEST_F(GameContent, EveryCardHasAPicture) {
    for (const auto& set : _content.CardCollection) {
        for (const auto& card : set->Cards)
            EXPECT_TRUE(HasPicture(card->Image)) << card->Image;
    }
}

TEST_F(GameContent, NamesPicturesThatAreThere) {
    // The paths are gathered from all sections first, so that one count and one check cover them.
    std::vector<std::string> paths;
    for (const auto& style : _content.CardSharedGraphics->SubtypeColorStyles)
        paths.insert(paths.end(), {style.ImageIcon, style.IconUILarge, style.IconUISmall});
    for (const auto& style : _content.CardSharedGraphics->MechanicKeywordStyles)
        paths.push_back(style.IconAsset);
    for (const auto& lane : _content.BoardVisuals->LaneTypeVisuals)
        paths.push_back(lane.GameHistorySmallImage);
    for (const auto& art : _content.DeckArt)
        paths.insert(paths.end(), {art->LargeImagePath, art->CroppedImagePath});
    for (const auto& background : _content.MenuBackgrounds)
        paths.push_back(background->ImagePath);
    EXPECT_GT(paths.size(), 100u);
    for (const std::string& path : paths)
        EXPECT_TRUE(HasPicture(path)) << path;
}

TEST_F(GameContent, NamesMaterialsThatAreThere) {
    for (const auto& back : _content.CardSharedGraphics->CardBackDataList)
        EXPECT_TRUE(AssetCache::Has<Material>(back->VisualAsset)) << back->VisualAsset;
    for (const auto& lane : _content.BoardVisuals->LaneTypeVisuals)
        EXPECT_TRUE(AssetCache::Has<Material>(lane.AssetReference)) << lane.AssetReference;
}

TEST_F(GameContent, NamesCardTemplatesThatAreThere) {
    const CardSharedGraphics& graphics = *_content.CardSharedGraphics;
    // Starts with the single mechanic prefab; the loops below append the card, status, glow and
    // keyword templates to it.
    std::vector<ListString> paths{{graphics.MechanicVisualPrefab}};
    auto add = [&](const std::vector<ListString>& more) { paths.insert(paths.end(), more.begin(), more.end()); };
    for (const auto& card : graphics.CardPrefabAssets)
        paths.push_back({card.Asset});
    for (const auto& looks : graphics.CardVisualElementAssets) {
        for (const auto& status : looks.StatusFxAssets)
            add(status.Assets);
        for (const auto& glow : looks.MouseOverFxAssets)
            add(glow.Assets);
    }
    for (const auto& mechanic : graphics.MechanicKeywordStyles)
        add(mechanic.PersistentFx);
    for (const ListString& path : paths)
        EXPECT_TRUE(AssetCache::Has<ObjectTemplate>(path.Value)) << path.Value;
}

// The shop shows the last card large, and has no row for it.
TEST_F(GameContent, ListsPresetDecksFromCheapToDearAndThenASingleCard) {
    for (const auto& deck : _content.DeckInfo) {
        // Leaves out the last card and needs a deck with at least one, since end() - 1 of an empty
        // list is not valid.
        const std::span rows(deck->Cards.begin(), deck->Cards.end() - 1);
        // Equal costs may follow each other: 1, 2, 2, 5 passes, and the single card after them may
        // cost anything.
        EXPECT_TRUE(std::ranges::is_sorted(rows, {}, [&](const DeckInfo::CardInfo& line) {
            return _content.FindCardById(line.Id)->GetIntegerAttribute(AttributeType::ManaCost);
        })) << deck->TypeName;
        EXPECT_EQ(deck->Cards.back().Count, 1) << deck->TypeName;
    }
}

// Offers read the one, tiles and rewards the other.
TEST_F(GameContent, NamesPresetDecksAlikeEverywhere) {
    for (const auto& deck : _content.DeckInfo)
        EXPECT_EQ(deck->DisplayName, deck->DisplayNameLocKey) << deck->TypeName;
}

TEST_F(GameContent, ShowsEveryKeyword) {
    const CardSharedGraphics& graphics = *_content.CardSharedGraphics;
    const auto animator = AssetCache::Load<AnimatorController>("cards/Statuses");
    constexpr bool GetMoreIcon = false;
    for (const Keyword& keyword : Keywords) {
        // Invalid and CountOf stand for "none" in the table of keywords. A keyword of the Standard
        // kind must have an icon or a status, while other kinds may have neither.
        const bool hasIcon = keyword.Icon != UIGameMechanicTypes::Invalid;
        const bool hasStatus = keyword.Status != CardVisualStatusType::CountOf;
        EXPECT_TRUE(hasIcon || hasStatus || keyword.Kind != KeywordKind::Standard) << ToString(keyword.Attr);
        if (hasIcon)
            EXPECT_TRUE(graphics.FindMechanicKeywordStyle(keyword.Icon, GetMoreIcon)) << ToString(keyword.Icon);
        if (hasStatus) {
            const auto* looks = graphics.FindCardVisualElementAssetsData(CardPrefabType::Default);
            EXPECT_TRUE(looks->FindStatusFxAsset(keyword.Status)) << ToString(keyword.Status);
            // The status is shown by a layer of the animator with the same name, so renaming one
            // without the other breaks the link. FindLayer must not give a negative index.
            EXPECT_GE(animator->FindLayer(ToString(keyword.Status)), 0) << ToString(keyword.Status);
        }
    }
}

// An effect without its director is never played, and a track whose object is missing shows nothing without a word.
TEST_F(GameContent, EffectsHaveDirectorsWhoseTracksFindTheirObjects) {
    // A set, since definitions may name the same effect more than once and it need be loaded only
    // once.
    std::set<std::string> paths;
    for (const auto& definition : _content.CardFxDefinitions) {
        for (const std::string& path : definition->GetAllPrefabReferences())
            paths.insert(path);
        paths.insert(definition->RevealedOpponentAsset);
    }
    // References that were left empty all end up as one empty entry, which is no path to load.
    paths.erase("");
    EXPECT_GT(paths.size(), 20u);
    for (const std::string& path : paths) {
        auto effect = AssetCache::Load<ObjectTemplate>(path);
        ASSERT_TRUE(effect) << path;
        const SceneObject& root = effect->Root();
        // Either component will do to play the effect; the tracks below are checked only where
        // there is a Director as well.
        EXPECT_TRUE(root.GetComponent<VisualDirector>() || root.GetComponent<Animator>()) << path;
        auto director = root.GetComponent<Director>();
        // Without a Director the loop runs over an empty list. A track with an empty object path
        // names no object and needs no binding.
        for (const auto& track : director ? director->Timeline()->Tracks() : std::vector<Ptr<TimelineTrack>>())
            EXPECT_TRUE(track->ObjectPath().empty() || director->BindingOf(*track))
                << path << ": " << track->ObjectPath();
    }
}

// Else a card is drawn or a wound appears, and nobody sees why.
TEST_F(GameContent, EveryCardShowsThatItAnswersAnEvent) {
    // A card that dies has a look of its own; who aims a card sees it act.
    std::set<std::string> shownForAll{"LastGaspTrigger", "WhenPlayerTargetsCard"};
    // The defaults hold for all cards, so triggers with a default for TriggeredEffect are removed
    // from the search once, before the cards are read.
    for (const CardFxRelationData& relation : _content.CardFxDefaults) {
        if (relation.FXAction == CardFxAction::TriggeredEffect)
            shownForAll.insert(ToString(relation.EffectTriggerType));
    }
    size_t cards = 0;
    for (const std::string& file : Files::List(GameConfiguration::RootPath() + "CardCollection", "*.json")) {
        const JsonValue set = JsonValue::Parse(Files::Read(file).value());
        for (const JsonValue& card : set["Cards"].Items()) {
            cards++;
            // Each card starts from a fresh copy of the common triggers, so that what one card
            // shows does not excuse the next.
            std::set<std::string> shown = shownForAll, silent;
            for (const JsonValue& relation : card["CardFxRelations"].Items())
                shown.insert(relation["EffectTriggerType"].AsText());
            // Must come after the card's own relations are added, or triggers that the card does
            // show would be reported.
            FindSilentAnswers(card, shown, silent);
            for (const std::string& trigger : silent)
                ADD_FAILURE() << card["Name"].AsText() << " shows nothing when it answers " << trigger
                              << ": see UseGenericIcon and card_fx_defaults.json";
        }
    }
    // Catches a wrong folder or key, with which no card would be read and the test would pass.
    EXPECT_GT(cards, 100u);
}

TEST_F(GameContent, EffectsOfLanesHaveTimelines) {
    for (const auto& lane : _content.BoardVisuals->LaneTypeVisuals) {
        // A lane need not have an effect, but one that is named must load and have a Director.
        if (lane.PlayCardFxAsset.empty())
            continue;
        auto effect = AssetCache::Load<ObjectTemplate>(lane.PlayCardFxAsset);
        ASSERT_TRUE(effect) << lane.PlayCardFxAsset;
        EXPECT_TRUE(effect->Root().GetComponent<Director>()) << lane.PlayCardFxAsset;
    }
}

TEST_F(GameContent, WeatherComesAndGoesWithTheRuleOfALane) {
    for (const auto& lane : _content.BoardVisuals->LaneTypeVisuals) {
        // The two sides have their own templates, and either may be left empty. A template that is
        // named needs the state machine on its root object.
        for (const std::string& path : {lane.PersistentFxAssetLeft, lane.PersistentFxAssetRight}) {
            if (path.empty())
                continue;
            auto weather = AssetCache::Load<ObjectTemplate>(path);
            ASSERT_TRUE(weather) << path;
            EXPECT_TRUE(weather->Root().GetComponent<PlayableDirectorStateMachine>()) << path;
        }
    }
}

TEST_F(GameContent, ScenariosExplainEachLaneOnItsSide) {
    size_t explained = 0;
    for (const auto& scenario : _content.Scenarios) {
        for (const auto& section : scenario->IntroModalData->RulesSections) {
            // Each rules section is checked against each set of zone overrides, so a scenario with
            // 2 sections and 2 sets adds 4 to the count.
            for (const auto& list : scenario->GameZoneOverrides) {
                const auto* zone =
                    Lists::Find(list.ZoneList, GameZoneName::CreatureBoard, &GameZoneOverride::ZoneToOverride);
                ASSERT_TRUE(zone) << scenario->DisplayName;
                // The side of the picture selects the lane: left is lane 0, right is lane 1. A
                // scenario that explains a side without overriding that lane throws in at().
                const ICardLane& lane = *zone->LaneOverrides.at(section.IsImageOnLeft ? 0 : 1).Lane;
                // One display entry must match both the picture and the lane, whose type may stand
                // in LaneType or in ExtraLaneType. A picture that exists but belongs to another
                // lane type fails.
                EXPECT_TRUE(std::ranges::any_of(_content.LaneDisplays,
                                                [&](const Ptr<LaneDisplayData>& display) {
                                                    return display->Image == section.Image &&
                                                           (display->LaneType == lane.LaneType ||
                                                            display->LaneType == lane.ExtraLaneType);
                                                }))
                    << scenario->DisplayName << ": " << section.Image;
                explained++;
            }
        }
    }
    EXPECT_GT(explained, 20u);
}

// The screens find the art of a drafted deck by its class, and that of a new deck as the first without one.
TEST_F(GameContent, EveryArenaClassHasItsArt) {
    // Position matters here: the first art must have class id 0, so sorting the list or putting a
    // class's art in front breaks new decks.
    EXPECT_EQ(_content.DeckArt.at(0)->ArenaClassId.resourceId, 0);
    for (const auto& arenaClass : _content.SoloArenaData->ArenaClasses) {
        EXPECT_TRUE(std::ranges::any_of(_content.DeckArt, [&](const Ptr<DeckArtData>& art) {
            return art->ArenaClassId.resourceId == arenaClass->ResourceId.Id;
        })) << arenaClass->ResourceId.UniqueName;
    }
}
