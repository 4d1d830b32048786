/*
 * Checks the steps that turn authored content into what is shipped: working out which events end a
 * chapter, cutting unreleased content, converting lane triggers and effect lookups between their
 * stored and their working form, and handing out export codes. Most inputs are small
 * configurations built in memory. The helpers in front build a campaign whose requirements include
 * repeated, dangling and misplaced references.
 */
#include "config/authoring/ContentPreparation.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "config/loading/SourceSections.h"

namespace {

ChapterEventOutcome After(int act, int chapter, int event) {
    return {.Act = {act}, .Chapter = {chapter}, .ChapterEvent = {event}};
}

Ptr<ChapterEvent> NewEvent(int id, std::vector<ChapterEventOutcome> after = {}) {
    auto event = Make<ChapterEvent>();
    event->ResourceId.Id = id;
    event->RequiredOutcomes = std::move(after);
    return event;
}

Ptr<Chapter> NewChapter(int id, std::vector<Ptr<ChapterEvent>> events, std::vector<ChapterEventOutcome> after = {}) {
    auto chapter = Make<Chapter>();
    chapter->ResourceId.Id = id;
    chapter->ChapterEvents = std::move(events);
    chapter->RequiredOutcomes = std::move(after);
    return chapter;
}

// Act 1 has the chapters 10 (events 100 to 102) and 11 (event 110), act 2 the chapter 20 (events 200 to 202).
Ptr<Campaign> TwoActs() {
    auto first = Make<Act>(), second = Make<Act>();
    first->ResourceId.Id = 1;
    second->ResourceId.Id = 2;
    first->Chapters = {
        NewChapter(10, {NewEvent(100), NewEvent(101, {After(1, 10, 100)}), NewEvent(102)}),
        // The same event twice, one that does not exist, and one of another chapter.
        NewChapter(11, {NewEvent(110)}, {After(1, 10, 101), After(1, 10, 101), After(1, 10, 999), After(2, 10, 102)}),
    };
    second->Chapters = {
        NewChapter(20, {NewEvent(200), NewEvent(201, {After(2, 20, 200)}), NewEvent(202, {After(1, 10, 201)})},
                   {After(1, 11, 110)}),
    };
    auto campaign = Make<Campaign>();
    campaign->Acts = {first, second};
    return campaign;
}

// Keeps the order of the list, so the comparisons below check the order as well as the ids.
std::vector<int> EventsToComplete(const Chapter& chapter) {
    std::vector<int> ids;
    for (const UniqueResourceReference& event : chapter.ChapterEventsToComplete)
        ids.push_back(event.resourceId);
    return ids;
}

}  // namespace

TEST(ContentPreparation, ChapterEndsWithWhatTheNextOneAsksFor) {
    GameConfiguration config;
    config.Campaigns = {TwoActs(), TwoActs()};
    // The same acts once more, so that any difference in the results comes from this flag alone.
    config.Campaigns[1]->IsPuzzle = true;
    // A second run starts anew.
    for (int run = 0; run < 2; run++)
        ContentPreparation::PopulateCampaignChapterEventsToComplete(config);

    const Campaign& story = *config.Campaigns[0];
    // Chapter 11 asks for 101 twice, which counts once. Event 999 does not exist, and the request
    // for 102 names act 2 where chapter 10 is in act 1, so neither is taken.
    EXPECT_EQ(EventsToComplete(*story.Acts[0]->Chapters[0]), (std::vector{101}));
    EXPECT_EQ(EventsToComplete(*story.Acts[0]->Chapters[1]), (std::vector{110}));
    // No chapter asks for anything from the last one, so it ends with the events that none of its
    // own events require. Event 201 requires 200, which rules 200 out. Event 202 names 201 under
    // chapter 10, which is not this chapter's 201, so 201 stays.
    EXPECT_EQ(EventsToComplete(*story.Acts[1]->Chapters[0]), (std::vector{201, 202}));
    // In a puzzle the requests of the next chapter do not count. What remains are the events
    // nothing in the chapter builds on: 100 is required by 101, which leaves 101 and 102.
    EXPECT_EQ(EventsToComplete(*config.Campaigns[1]->Acts[0]->Chapters[0]), (std::vector{101, 102}));
}

TEST(ContentPreparation, LeavesOutWhatIsNotReleased) {
    auto released = Make<Card>();
    released->Production = true;
    auto mixed = Make<CardSet>(), unreleased = Make<CardSet>();
    mixed->Cards = {Make<Card>(), released};
    unreleased->Cards = {Make<Card>()};
    GameConfiguration config;
    config.CardCollection = {unreleased, mixed};
    config.Quests = {Make<Quest>()};
    config.ContentPackData = {{.state = ContentPack::State::FutureRelease}, {.state = ContentPack::State::Production}};
    // All the cards share the id 0, and the index built here leads to the first of them, an
    // unreleased one. Cutting the content must therefore renew the index too, or the lookup below
    // would still return a card that is gone.
    config.IndexCards();

    ContentPreparation::GenerateProductionConfiguration(config);
    // A set left without cards is dropped as a whole, while a mixed one stays and loses just its
    // unreleased cards.
    EXPECT_EQ(config.CardCollection, (std::vector{mixed}));
    EXPECT_EQ(mixed->Cards, (std::vector{released}));
    EXPECT_EQ(config.FindCardById(0), released) << "Nobody finds the others any more.";
    EXPECT_TRUE(config.Quests.empty());
    EXPECT_EQ(config.ContentPackData.size(), 1);
}

TEST(SerializableLaneTriggers, SourceNamesOnlySomeLanes) {
    auto source =
        Json::Read<SerializableLaneTriggers>(R"({"Triggers": {"Stealth": {"LaneWeight": 3}, "Water": null}})");
    // The array has one slot for each lane type, and lanes the source does not name stay null. Two
    // are named here, which gives the Count - 2 empty slots checked below.
    std::vector<Ptr<LaneTrigger>> array = source.ConvertToArray();
    constexpr auto Count = static_cast<size_t>(CardLaneType::Count);
    ASSERT_EQ(array.size(), Count);
    EXPECT_EQ(array[static_cast<size_t>(CardLaneType::Stealth)]->LaneWeight, 3);
    EXPECT_TRUE(array[static_cast<size_t>(CardLaneType::Water)]) << "null names it, too";
    EXPECT_EQ(std::ranges::count(array, nullptr), Count - 2);

    // Slots past the last lane type are ignored on the way back. Empty slots within the range
    // still get an entry, so the size is Count and not 2.
    array.resize(Count + 5);
    EXPECT_EQ(SerializableLaneTriggers::ConvertFromArray(array).Triggers.size(), Count);
}

TEST(CardFxLookupData, NeedsListsOfOneLength) {
    // The lists belong together by index: 4 goes with "four" and 3 with "three". The way back
    // yields 4 before 3 again, so the lookup must keep the order of insertion and not sort by
    // hash.
    CardFxLookupData data{{4, 3}, {"four", "three"}};
    auto lookups = data.ConvertToDictionary();
    EXPECT_EQ(*lookups.Find(3), "three");
    EXPECT_EQ(CardFxLookupData::ConvertFxHashLookups(lookups).Hashes, data.Hashes);
    // A third hash without a text makes the whole result empty; the two complete pairs are not
    // returned either.
    data.Hashes.push_back(5);
    EXPECT_TRUE(data.ConvertToDictionary().empty());
}

TEST(ContentPreparation, CardsKeepTheirExportCodes) {
    auto make = [](const char* code, CardSource source) {
        auto card = Make<Card>();
        card->ExportCode = code;
        card->Source = source;
        return card;
    };
    GameConfiguration config;
    config.CardCollection = {Make<CardSet>()};
    // The third was copied from the second, and nobody owns the fourth.
    std::vector<Ptr<Card>>& cards = config.CardCollection[0]->Cards;
    // The second card keeps "aa" as its first holder. The first card comes earlier in the list but
    // must skip that code and gets "ab", so the codes in use have to be known before new ones are
    // given. The copy gets "ac", and the Created card stays without a code.
    cards = {make("", CardSource::Normal), make("aa", CardSource::Normal), make("aa", CardSource::Reward),
             make("", CardSource::Created)};
    ContentPreparation::GiveExportCodes(config);
    std::string codes;
    for (const Ptr<Card>& card : cards)
        codes += card->ExportCode + ",";
    EXPECT_EQ(codes, "ab,aa,ac,,");
}
