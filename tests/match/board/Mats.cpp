/*
 * Runs the game through a TestTable or a bare TestGame and checks what surrounds the cards: mats
 * with their props, runes and water, the weather of a lane, its sounds, and the haze. The tests
 * act by mouse, by key or by calling a component, then let time pass with Run, Step or Until
 * before they look, because many effects start or end some frames after their cause. Scene objects
 * are found by name, so renaming one in a prefab can break a test here.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/ContentReader.h"
#include "engine/motion/Animator.h"
#include "engine/sound/SoundGroup.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/mat/PostProcessAnimator.h"
#include "match/board/mat/RuneWaves.h"
#include "tests/support/app/TestTable.h"

namespace {

// The cast drops the depth, which mouse positions have no use for.
Vector2 OnScreen(const Vector3& point) {
    return static_cast<Vector2>(TestTable::Board().InputCamera->WorldToScreen(point));
}

// The change takes several frames, so this runs the game until the selector reports the mat as
// ready. False means that it never did in the time Until allows.
bool ShowMat(TestTable& table, PlaymatType type) {
    TestTable::Board().GetComponent<PlaymatSelector>()->ChangePlaymat(type, &TestTable::Board());
    return table.Until(PlaymatSelector::IsPlaymatReady);
}

// With what a scene would give it.
Ref<PlaymatSelector> AddSelector(const std::string& fields) {
    // Parsing and reading share this list, so a slip in the text of a test shows up here and not
    // as a puzzling failure later.
    std::vector<std::string> errors;
    auto selector = SceneObject::Make("Selector")->AddComponent<PlaymatSelector>();
    ContentReader(errors).Read(*ContentNode::Parse(fields, "test", errors), *selector, "test");
    EXPECT_EQ(errors, std::vector<std::string>());
    return selector;
}

}  // namespace

TEST(Mats, EighthTurnOnEachMat) {
    TestTable table;
    // Both play by chance; with this seed the match lasts long enough.
    ASSERT_TRUE(table.Begin({.Seed = 4, .IsOpponentHuman = true}));
    // Turn 8 has to be the local player's. Should it be the opponent's, the loop runs on to a
    // later turn, and should the match end early, it stops before; the assertion on the count
    // catches both.
    while (table.UntilAsked() && (table.TurnCount() < 8 || !table.Board().IsLocalPlayersTurn()))
        table.DecideByChance();
    ASSERT_EQ(table.TurnCount(), 8);
    // Invalid closes the enum, so a type added before it is tested without a change here.
    for (int i = 0; i < static_cast<int>(PlaymatType::Invalid); i++) {
        const auto type = static_cast<PlaymatType>(i);
        ASSERT_TRUE(ShowMat(table, type));
        // Two would mean that the mat shown before was not removed.
        EXPECT_EQ(table.FindAll("Field").size(), 1);
        EXPECT_TRUE(table.Find(ToString(type)));
        table.Look("Mat" + ToString(type));
    }
}

TEST(Mats, MatThatCannotBeLoadedNeverKeepsTheMatchWaiting) {
    TestGame game;
    auto selector = AddSelector(R"(playmatPrefabs:
      - {playmatType: Original, prefab: {_type: GameObject, _assetPath: Common000/Playmats/Original/Original.prefab}}
      - {playmatType: Quellin, prefab: {_type: GameObject, _assetPath: Common000/Playmats/Lost.prefab}})");
    // The prefab's path leads nowhere, so the selector has to log the error, fall back to Original
    // and still become ready.
    selector->ChangePlaymat(PlaymatType::Quellin, nullptr);
    EXPECT_TRUE(game.Until(PlaymatSelector::IsPlaymatReady));
    EXPECT_TRUE(game.Find("Original"));
    EXPECT_TRUE(game.HasLogged("Playmat type Quellin has no prefab set up for it."));
    // Empties the log, so that the count at the end covers only what the second selector reports.
    game.TakeErrors();

    // Without the original, the mat that is there stays.
    selector = AddSelector(R"(playmatPrefabs:
      - {playmatType: Quellin, prefab: {_type: GameObject, _assetPath: Common000/Playmats/Quellin/Quellin.prefab}})");
    selector->ChangePlaymat(PlaymatType::Quellin, nullptr);
    ASSERT_TRUE(game.Until([&] { return static_cast<bool>(game.Find("Quellin")); }));
    // The mat is in the scene one frame before the selector calls itself ready. Code that needs
    // the finished mat has to wait for IsPlaymatReady, not for the object.
    EXPECT_FALSE(PlaymatSelector::IsPlaymatReady());
    game.Run(game.FrameTime);
    EXPECT_TRUE(PlaymatSelector::IsPlaymatReady());
    // There is no entry for Sorvane and no Original to fall back on. The selector stays ready,
    // keeps Quellin and logs a single error.
    selector->ChangePlaymat(PlaymatType::Sorvane, nullptr);
    EXPECT_TRUE(PlaymatSelector::IsPlaymatReady());
    EXPECT_TRUE(game.Find("Quellin"));
    EXPECT_EQ(game.TakeErrors().size(), 1);
}

TEST(Mats, PropsAnswerATapUnlessAWindowLiesOverThem) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // Any state but Rest counts as moving, so a prop must have come to rest before a tap on it can
    // prove anything.
    auto isMoving = [&](const char* prop) {
        return !table.Find(prop)->GetComponentInChildren<Animator>()->IsIn("Rest");
    };
    auto tap = [&](const char* prop) {
        Vector2 place = OnScreen(table.Find(prop)->GetComponent<Collider>()->WorldBounds().Centre);
        table.MoveMouse(place);
        table.PressAt(place);
        // Gives the animator a few frames to leave Rest.
        table.Run(0.1);
    };
    // The press began on it, wherever it ends.
    const Vector2 large = OnScreen(table.Find("playmatParent/Large")->GetComponent<Collider>()->WorldBounds().Centre);
    table.MoveMouse(large);
    table.PressMouse(large);
    table.MoveMouse(OnScreen({0, 0, 0}));
    table.ReleaseMouse(OnScreen({0, 0, 0}));
    table.Run(0.1);
    EXPECT_TRUE(isMoving("playmatParent/Large"));
    // Without this wait, the tap on the same prop below would pass on the motion left over from
    // the drag.
    ASSERT_TRUE(table.Until([&] { return !isMoving("playmatParent/Large"); }));

    const char* props[] = {"playmatParent/Large", "playmatParent/Small", "playmatParent/Three"};
    for (const char* prop : props) {
        tap(prop);
        EXPECT_TRUE(isMoving(prop)) << prop;
    }
    table.TakeStrip("Props", 0.5);

    table.PressKey(Key::Escape);
    // Lets the window open. The small prop must be back at rest by then as well, or its earlier
    // motion would be taken for an answer to the next tap.
    table.Run(1.5);
    tap(props[1]);
    EXPECT_FALSE(isMoving(props[1]));
}

TEST(Mats, HeldPressLightsRunesAndRipplesTheWater) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    auto camera = table.Find("RuneCamera")->GetComponent<Camera>();
    EXPECT_FALSE(camera->IsEnabled());

    table.MoveMouse(OnScreen({-14, 0, -4}));
    table.PressMouse(OnScreen({-14, 0, -4}));
    // Drags in 40 small moves, since a single jump would give the trail only its two ends. Steps
    // of 0.25 are exact in a float, so the count doesn't drift.
    for (float x = -14; x < -4; x += 0.25f)
        table.MoveMouse(OnScreen({x, 0, -4}));
    EXPECT_TRUE(camera->IsEnabled());
    EXPECT_TRUE(table.Find("Water/Firefly"));
    EXPECT_GE(table.FindAll("Rings").size(), 2);
    table.TakePicture("Runes");

    // The last runes fade for some 20 frames.
    table.ReleaseMouse(OnScreen({-4, 0, -4}));
    // Looks on both sides of the end of the fade: after 15 frames the camera must still draw,
    // after 15 + 8 = 23 it must be off.
    table.Run(15 * table.FrameTime);
    EXPECT_TRUE(camera->IsEnabled());
    table.Run(8 * table.FrameTime);
    EXPECT_FALSE(camera->IsEnabled());
    EXPECT_FALSE(table.Find("Water/Firefly"));
    EXPECT_TRUE(table.Until([&] { return !table.Find("Rings"); }));
}

TEST(Mats, WavesLightTheRunesUntilTheLastHasEnded) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    auto camera = table.Find("RuneCamera")->GetComponent<Camera>();
    // The first wave ends while a later one lives. The type between them has none.
    for (RuneWavesType type : {RuneWavesType::Golden, RuneWavesType::CountOf, RuneWavesType::Default}) {
        // CountOf is no real wave, yet the call has to report success and leave the waves already
        // running alone.
        EXPECT_TRUE(RuneWavesControlTrack::PlayRuneWave(type, {9, 0, 3}));
        table.Run(0.2);
    }
    EXPECT_TRUE(camera->IsEnabled());
    table.TakePicture("RuneWaves");
    EXPECT_TRUE(table.Until([&] { return !camera->IsEnabled(); }));
}

TEST(Mats, OldWeatherGoesBeforeTheNewSignsCome) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1) && table.See("Right/Mist"));
    BoardState& board = table.Board();
    // The only icon stands in the middle of its lane. Taken before the change, this is the point
    // from which the two new icons must stand 1 to either side.
    const float middle =
        board.LaneTypes.FindLaneTypeIconPosition(ClientGameZonePosition::Right, CardLaneType::Stealth).x;

    board.LaneTypes.SetCardLaneTypeIcon(CardLaneType::Campfire, CardLaneType::Windy, ClientGameZonePosition::Right,
                                        WeatherStart::AtOnce);
    table.Run(0.5);
    // Halfway through the change the old weather is still leaving and the new one must not have
    // begun, so the two never overlap.
    EXPECT_TRUE(table.Find("Right/Mist"));
    EXPECT_FALSE(table.Find("Right/Embers"));
    EXPECT_TRUE(table.See("Right/Embers") && table.See("Right/Streaks"));
    EXPECT_FALSE(table.Find("Right/Mist"));
    EXPECT_NEAR(board.LaneTypes.FindLaneTypeIconPosition(ClientGameZonePosition::Right, CardLaneType::Campfire).x,
                middle - 1, 0.01);
    EXPECT_NEAR(board.LaneTypes.FindLaneTypeIconPosition(ClientGameZonePosition::Right, CardLaneType::Windy).x,
                middle + 1, 0.01);
    table.Run(2);
    board.LaneTypes.PlayLaneCardPlaceFx(ClientGameZonePosition::Right);
    EXPECT_TRUE(table.See("Right/Buff"));
    table.TakeStrip("Weathers", 1);
}

TEST(Mats, WeathersThatChangeQuicklyGoAndComeLikeAllOthers) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    auto change = [&](CardLaneType type) {
        table.Board().LaneTypes.SetCardLaneTypeIcon(type, CardLaneType::None, ClientGameZonePosition::Right,
                                                    WeatherStart::AtOnce);
    };
    change(CardLaneType::Campfire);
    ASSERT_TRUE(table.Until([&] { return static_cast<bool>(table.Find("Right/Embers")); }));
    // Changes the weather as soon as the embers exist, while they are still coming up. They have
    // to fade out like any others.
    change(CardLaneType::Armory);
    table.Run(0.5);
    EXPECT_TRUE(table.Find("Right/Embers")) << "went at once";

    table.Run(4);
    change(CardLaneType::Windy);
    ASSERT_TRUE(table.Until([&] { return !table.Find("Right/Steel"); }));
    // These changes fall into the gap after the steel has gone, with the wind still due. Campfire
    // is replaced after one frame, so the lane must settle on Windy with one sound for them all.
    change(CardLaneType::Campfire);
    table.Step();
    change(CardLaneType::Windy);
    // A voice plays for many frames and may be used again. Pairing it with its start time counts
    // each playing once, however often the loop meets it.
    std::set<std::pair<const SoundVoice*, double>> heard;
    for (double time = 0; time < 3; time += TestClient::FrameTime) {
        table.Step();
        for (const Ptr<SoundVoice>& voice : SoundGroup::PlayingVoices()) {
            if (voice->GroupName() == "lane_changed")
                heard.emplace(&*voice, voice->LastPlayed());
        }
    }
    EXPECT_EQ(heard.size(), 1u);
}

TEST(Mats, FirstCreatureOnANewLaneIsHeard) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    BoardLaneTypes& lanes = table.Board().LaneTypes;
    lanes.SetCardLaneTypeIcon(CardLaneType::Armory, CardLaneType::None, ClientGameZonePosition::Right,
                              WeatherStart::AtOnce);
    // Called in the same frame as the change, before the new weather has had any time to appear.
    // The sound must not be lost for that.
    lanes.PlayLaneCardPlaceFx(ClientGameZonePosition::Right);
    EXPECT_TRUE(table.Until([] {
        return std::ranges::any_of(SoundGroup::PlayingVoices(),
                                   [](const auto& voice) { return voice->GroupName() == "card_equipped"; });
    }));
}

TEST(Mats, HazeOutlastsAFadeOutThatWasCutShort) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = "old_graveyard"}) && table.PlayToTurn(1));
    auto haze = SceneObject::Find("Camera_Main")->GetComponent<PostProcessAnimator>();
    ASSERT_TRUE(haze->IsActive());
    table.Look("Haze");

    haze->FadeOut();
    table.Run(0.5);
    haze->FadeIn();
    // Longer than a whole fade-out, which the end of this test allows 2. If the one cut short
    // still switched the haze off at its end, that would have happened by now.
    table.Run(3);
    EXPECT_TRUE(haze->IsActive());
    haze->FadeOut();
    EXPECT_TRUE(table.Until([&] { return !haze->IsActive(); }, 2));
    EXPECT_EQ(haze->GetComponent<PostProcessing>()->Values().Vignette, 0);
}
