/*
 * Plays made-up subtitles in a copy of the CinematicPlayer template and reads what its speaker and
 * dialogue containers show as the client's time moves on. The first test takes its cases from a
 * table and reads once a second; the others try one very long frame and a controller that is
 * switched off midway.
 */
#include <gtest/gtest.h>

#include "cinematics/SubtitlesController.h"
#include "engine/ui/Label.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestTexts.h"

namespace {

struct Row {
    const char* Name;
    std::vector<SubtitleEvent> Lines;
    // Expected length in seconds. Lines that overlap are added up: 0 to 3 and 2 to 4 make 3 + 2 =
    // 5, not 4.
    float Duration;
    // What is read after 0.5 s, 1.5 s and so on; speakers stand before a colon.
    std::vector<std::string> Seen;
    bool IsOutOfOrder = false;
};

// A container that is switched off counts as empty, whatever text its label still holds.
std::string TextBelow(const Ref<SceneObject>& container) {
    return container->IsActive() ? container->GetComponentInChildren<Label>()->Text() : "";
}

}  // namespace

TEST(Subtitles, LinesComeAtTheirTimes) {
    LocalizedStringKey oda{"speaker.old_oda"}, nobody, skip{"film.skip"}, again{"film.again"};
    const Row rows[] = {
        {"none", {}, 0, {"", ""}},
        {"with gaps", {{1, 1, oda, skip}, {3, 1, nobody, again}}, 4, {"", "Old Oda: Skip", "", "Play Again", ""}},
        {"back to back", {{0, 1, oda, skip}, {1, 1, oda, again}}, 2, {"Old Oda: Skip", "Old Oda: Play Again", ""}},
        // The second line is left out, but its time counts.
        {"overlapping",
         {{0, 3, oda, skip}, {2, 2, oda, again}},
         5,
         {"Old Oda: Skip", "Old Oda: Skip", "Old Oda: Skip", "", ""},
         true},
        {"sums that are rounded",
         {{0.1f, 0.7f, nobody, again}, {0.8f, 1, nobody, skip}},
         1.8f,
         {"Play Again", "Skip", ""}},
    };
    for (const Row& row : rows) {
        SCOPED_TRACE(row.Name);
        TestClient client;
        LoadTexts();
        auto data = Make<CinematicData>();
        data->SubtitleEvents = row.Lines;
        EXPECT_FLOAT_EQ(SubtitlesController::GetCinematicDuration(*data), row.Duration);

        auto window = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"), client.Canvas());
        auto subtitles = window->GetComponentInChildren<SubtitlesController>(Inactive::Include);
        subtitles->StartSubtitles(data);
        // Reading starts half a second in, so that with lines changing on whole seconds no reading
        // falls on a change: a line from 1 to 2 is read at 1.5.
        client.Run(0.5);
        for (const std::string& seen : row.Seen) {
            std::string speaker = TextBelow(subtitles->Object().FindChild("_speakerContainer"));
            std::string line = TextBelow(subtitles->Object().FindChild("_dialogueContainer"));
            EXPECT_EQ(speaker.empty() ? line : speaker + ": " + line, seen);
            client.Run(1);
        }
        // Checked both ways, so rows in good order must not log the complaint.
        EXPECT_EQ(client.HasLogged("Subtitle's out of order for CinematicData "), row.IsOutOfOrder);
    }
}

TEST(Subtitles, CatchUpAfterALongFrame) {
    TestClient client;
    LoadTexts();
    auto data = Make<CinematicData>();
    // The lines last from 1 to 2, 3 to 4 and 6 to 7 s, with no speaker.
    data->SubtitleEvents = {{1, 1, {}, {"film.skip"}}, {3, 1, {}, {"film.skip"}}, {6, 1, {}, {"film.again"}}};
    auto window = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"), client.Canvas());
    auto subtitles = window->GetComponentInChildren<SubtitlesController>(Inactive::Include);
    subtitles->StartSubtitles(data);
    // At 1.5 s the first line is up; the single step of 3 s then leads to 4.5 s and jumps over the
    // whole second line.
    client.Run(1.5);
    // From the first line into the pause before the third.
    client.Step(3);
    const Ref<SceneObject> line = subtitles->Object().FindChild("_dialogueContainer");
    client.Run(1);
    EXPECT_EQ(TextBelow(line), "") << "the second line is over";
    // Now it is 6.5 s: the third line must come at its own time, not later because of the long
    // frame.
    client.Run(1);
    EXPECT_EQ(TextBelow(line), "Play Again");
}

TEST(Subtitles, EndWhenSwitchedOff) {
    TestClient client;
    LoadTexts();
    auto data = Make<CinematicData>();
    data->SubtitleEvents = {{0, 1, {}, {"film.skip"}}, {2, 1, {}, {"film.again"}}};
    auto window = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"), client.Canvas());
    auto subtitles = window->GetComponentInChildren<SubtitlesController>(Inactive::Include);
    subtitles->StartSubtitles(data);
    client.Run(0.5);
    // Switching off ends the subtitles for good. At 2.5 s the second line would be due, yet
    // nothing may be shown after switching on again.
    subtitles->SetEnabled(false);
    subtitles->SetEnabled(true);
    client.Run(2);
    EXPECT_EQ(TextBelow(subtitles->Object().FindChild("_dialogueContainer")), "");
}
