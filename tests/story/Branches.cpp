/*
 * Walks the story content as a branching tree and tests that its parts fit together. Reader starts
 * a campaign with one empty Way and carries a list of ways from chapter to chapter, where an open
 * event splits a way into one copy per answer. Each way gathers the people it has met or heard of,
 * while Reader gathers, across the ways, which gates were tried, which were opened and which
 * answers something asked for. Those last collections are judged after the final chapter. A second
 * test compares quests with the campaigns directly, without Reader.
 */
#include <map>
#include <set>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"
#include "config/GameConfiguration.h"
#include "tests/support/engine/TestClient.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/TextTable.h"

namespace {

using Names = std::set<std::string>;

// One way through a story.
struct Way {
    // By the event that is done: its answer, counted from 0.
    std::map<int32_t, int32_t> Answers;
    // Grows in Tell, by the names in a text, and in Meet, by the opponent of a match.
    Names People;
};

// Goes each way through a story, and reports what does not fit the way that leads there.
class Reader {
public:
    // The content is held by reference and must outlive the reader. The texts are an own copy,
    // because looking up a missing key in Tell inserts an empty text.
    Reader(const GameConfiguration& content, std::map<std::string, std::string> texts)
        : _content(content), _texts(std::move(texts)) {}

    void Read(const Campaign& campaign) {
        std::vector<Way> ways{Way()};
        for (const Ptr<Act>& act : campaign.Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters)
                ways = Read(*chapter, ways);
        }
        // Gates are recorded when a way comes to them and passed when one is chosen, so the sets
        // can be compared only after the whole campaign is walked.
        EXPECT_EQ(_passed, _gates) << "Some films or matches of " << campaign.ResourceId.UniqueName
                                   << " are on no way through it";
        // This needs a second round: an answer may first be asked for many chapters after its
        // event.
        for (const Ptr<Act>& act : campaign.Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters)
                std::ranges::for_each(chapter->ChapterEvents,
                                      [this](const auto& event) { ExpectConsequences(*event); });
        }
    }

private:
    // An empty list holds on every way. An event that the way has not done fails, whatever answer
    // is asked for; without a modal type, any answer will do.
    bool Holds(const Way& way, const std::vector<ChapterEventOutcome>& outcomes) {
        return std::ranges::all_of(outcomes, [&](const ChapterEventOutcome& outcome) {
            const int32_t id = outcome.ChapterEvent.resourceId;
            // Noted before the way is tested, so an answer counts as having a consequence even if
            // this way gave another one. As all_of stops at the first failure, later outcomes in
            // the list are noted only by ways that meet the earlier ones.
            if (outcome.ModalType != DialogueModalType::None)
                _consequences[id].insert(outcome.ModalChoiceIndex);
            auto event = way.Answers.find(id);
            return event != way.Answers.end() &&
                   (outcome.ModalType == DialogueModalType::None || event->second == outcome.ModalChoiceIndex);
        });
    }

    // One answer may open nothing of its own, because what needs no answer follows from it.
    void ExpectConsequences(const ChapterEvent& event) {
        const bool isRewarded = !event.IntroFirstChoiceRewardsBundleKey.empty();
        // With three answers, two different ones must be asked for somewhere: 2 + 1 >= 3. With a
        // single answer, 0 + 1 >= 1 holds without any consequence. A reward for the first choice
        // is consequence enough, so the bound drops to 0.
        EXPECT_GE(std::ssize(_consequences[event.ResourceId.Id]) + 1, isRewarded ? 0 : CountAnswers(event))
            << "Nothing follows from an answer in " << event.ResourceId.UniqueName;
    }

    std::vector<Way> Read(const Chapter& chapter, std::vector<Way> ways) {
        SCOPED_TRACE(chapter.ResourceId.UniqueName);
        // The names of the intro films from all ways together, not just from the way that is being
        // played. Play falls back on them for matches without a telling dialogue.
        Names film;
        for (Way& way : ways) {
            EXPECT_TRUE(Holds(way, chapter.RequiredOutcomes));
            film.merge(Watch(way, chapter.GatedIntroCinematics));
        }
        for (const Ptr<ChapterEvent>& event : chapter.ChapterEvents)
            ways = Play(*event, IsNeeded(chapter, *event), ways, film);
        // The names returned here are not needed, but the calls still check the texts and add to
        // the people that the next chapter starts with.
        for (Way& way : ways) {
            Hear(way, *chapter.EndingModal);
            Watch(way, chapter.GatedEndingCinematics);
        }
        return ways;
    }

    // Returns the ways after the event. A way that may skip it stays as it is, beside one copy per
    // answer: an optional event with two answers turns one way into three, a needed one into two.
    std::vector<Way> Play(const ChapterEvent& event, bool isNeeded, const std::vector<Way>& ways, const Names& film) {
        SCOPED_TRACE(event.ResourceId.UniqueName);
        std::vector<Way> after;
        for (const Way& way : ways) {
            const bool isOpen = Holds(way, event.RequiredOutcomes);
            EXPECT_TRUE(isOpen || !isNeeded);
            // A way that is shut out of a needed event has just been reported; it is still kept,
            // so that the walk can go on.
            if (!isNeeded || !isOpen)
                after.push_back(way);
            for (int32_t answer = 0; isOpen && answer < CountAnswers(event); answer++) {
                Way next = way;
                // Set before the dialogue is heard, because lines and matches of the same event
                // may depend on this answer.
                next.Answers[event.ResourceId.Id] = answer;
                // The scene of a match is its own dialogue, or else the film before it.
                const Names dialogue = Hear(next, *event.IntroModal);
                Meet(next, event.GatedScenarios, dialogue.empty() ? film : dialogue);
                Hear(next, *event.EndingModal);
                after.push_back(next);
            }
        }
        return after;
    }

    // Needed means listed for the chapter's completion, or required by an event of the same
    // chapter. What later chapters require is not looked at here.
    static bool IsNeeded(const Chapter& chapter, const ChapterEvent& event) {
        auto isIt = [&](const UniqueResourceReference& other) { return other.resourceId == event.ResourceId.Id; };
        return std::ranges::any_of(chapter.ChapterEventsToComplete, isIt) ||
               std::ranges::any_of(chapter.ChapterEvents, [&](const Ptr<ChapterEvent>& other) {
                   return std::ranges::any_of(other->RequiredOutcomes, isIt, &ChapterEventOutcome::ChapterEvent);
               });
    }

    static int32_t CountAnswers(const ChapterEvent& event) {
        int32_t count = 1;
        // The line with the most options decides. Option1 is the 1, so a line that also has
        // Option2 gives 2, and a dialogue without lines still has one answer.
        for (const Ptr<StoryDialogueData>& line : event.IntroModal->DialogueDataEvents)
            count = std::max(count, 1 + !!line->Option2 + !!line->Option3);
        return count;
    }

    template <class Gate>
    const Gate* Choose(const Way& way, const std::vector<Gate>& gates) {
        // All gates are recorded, but only the first open one is passed. If the first of two has
        // no conditions, the second is never reached and shows up as a difference in Read.
        for (const Gate& gate : gates)
            _gates.insert(&gate);
        auto open = std::ranges::find_if(gates, [&](const Gate& gate) { return Holds(way, gate.RequiredOutcomes); });
        if (open == gates.end())
            return nullptr;
        _passed.insert(&*open);
        return &*open;
    }

    void Meet(Way& way, const std::vector<GatedScenario>& matches, const Names& scene) {
        const GatedScenario* match = Choose(way, matches);
        if (!match)
            return;
        const Ptr<Scenario> scenario = FindById(_content.Scenarios, match->Scenario.resourceId);
        const Ptr<AiOpponent> opponent = FindById(_content.AiOpponents, scenario->AiOpponent.resourceId);
        ASSERT_TRUE(opponent);
        const std::string name = NameOf(*opponent);
        // A scene that names nobody fits any opponent. The name is added to the way only
        // afterwards, so later texts may speak of the opponent as known.
        EXPECT_TRUE(scene.empty() || scene.contains(name)) << "The scene tells of others than " << name;
        way.People.insert(name);
    }

    Names Watch(Way& way, const std::vector<GatedCinematic>& films) {
        Names told;
        const GatedCinematic* chosen = Choose(way, films);
        if (Ptr<CinematicData> film = chosen ? FindById(_content.Cinematics, chosen->Cinematic.resourceId) : nullptr) {
            for (const SubtitleEvent& line : film->SubtitleEvents)
                told.merge(Tell(way, line.SubtitleTextKey.RawKey));
        }
        return told;
    }

    Names Hear(Way& way, const StoryDialogueModal& dialogue) {
        Names told;
        for (const Ptr<StoryDialogueData>& line : dialogue.DialogueDataEvents) {
            // The conditions of a line are those of its first option.
            if (Holds(way, line->Option1->RequiredOutcomes))
                told.merge(Tell(way, line->DialogueTextKey.RawKey));
        }
        return told;
    }

    // A text serves all ways that lead to it: it cannot speak of somebody whom only some of them know.
    Names Tell(Way& way, const std::string& key) {
        Names told;
        for (const Ptr<AiOpponent>& person : _content.AiOpponents) {
            const std::string name = NameOf(*person);
            if (_texts[key].find(name) == std::string::npos)
                continue;
            const bool isKnown = way.People.contains(name);
            // The first way to reach the text settles whether the name is known there; emplace
            // leaves that entry alone, and later ways are compared with it.
            const bool wasKnown = _known.emplace(key + name, isKnown).first->second;
            EXPECT_EQ(isKnown, wasKnown) << key << " tells of " << name;
            told.insert(name);
        }
        // Added only after the loop: two opponents whose names end alike share one entry, and the
        // second would otherwise look known because of the first.
        way.People.insert(told.begin(), told.end());
        return told;
    }

    // "Oda" for "old_oda"
    static std::string NameOf(const AiOpponent& person) {
        std::string name = Text::Split(person.ResourceId.UniqueName, '_').back();
        name[0] = static_cast<char>(std::toupper(name[0]));
        return name;
    }

    const GameConfiguration& _content;
    std::map<std::string, std::string> _texts;
    std::map<std::string, bool> _known;
    // Addresses of gates inside the content, untyped because films and matches share the sets.
    std::set<const void*> _gates, _passed;
    // By the event: the answers that something follows from.
    std::map<int32_t, std::set<int32_t>> _consequences;
};

class Branches : public testing::Test {
protected:
    Branches() { _content.LoadSourceGameConfiguration(); }

    TestClient _client;
    GameConfiguration _content;
};

}  // namespace

TEST_F(Branches, LeadOnlyToFilmsAndOpponentsThatFitThem) {
    const std::string table = TextTables::MainTablePath(LocalizedLanguage::en_US) + ".json";
    // A missing file reads as an empty table and fails the assertion below, instead of stopping in
    // the parser.
    const auto texts = Json::Read<std::map<std::string, std::string>>(
        Files::Read(Files::Join(Files::ContentFolder(), table)).value_or("{}"));
    ASSERT_FALSE(_content.Campaigns.empty() || texts.empty());
    // A new reader for each campaign, so people, gates and answers of one story do not count in
    // another.
    for (const Ptr<Campaign>& campaign : _content.Campaigns)
        Reader(_content, texts).Read(*campaign);
}

TEST_F(Branches, MatchesThatQuestsCountBelongToOneStory) {
    // By the scenario: the campaigns that play it. A scenario used twice in one campaign still
    // counts once.
    std::map<int32_t, std::set<int32_t>> stories;
    for (const Ptr<Campaign>& campaign : _content.Campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
                    for (const GatedScenario& match : event->GatedScenarios)
                        stories[match.Scenario.resourceId].insert(campaign->ResourceId.Id);
                }
            }
        }
    }
    for (const Ptr<Quest>& quest : _content.Quests) {
        // Looking up a scenario that no campaign plays gives an empty set, so 0 fails just as 2
        // does.
        for (const UniqueResourceReference& scenario : quest->Goal.ValidScenarios)
            EXPECT_EQ(stories[scenario.resourceId].size(), 1u) << quest->ResourceId.UniqueName;
    }
}
