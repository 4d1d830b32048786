#include <memory>

#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventRuns.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "tests/support/app/ModeJourneys.h"

namespace {

// A control that costs or decides something, and the press that leads to it.
struct Step {
    const char* Name;
    std::initializer_list<std::string_view> Way;
    const char* Decides;
    int64_t (*Count)(TestGame& game);
    GameOptions Options = {};
};

int64_t Gold(TestGame& game) {
    return LocalServer::Possessions(game.Backend, game.Ouid).Amount(LocalServer::Currency::gold);
}
int64_t Drafted(TestGame& game) {
    auto run = game.Services().Arena->FindRun(ArenaType::Solo);
    return run ? std::ssize(run->cardTypeHashes) : 0;
}
int64_t Decks(TestGame& game) {
    return std::ssize(game.Services().Inventory->InventoryDescription()->decks);
}

const Step Steps[] = {
    {"Packs", {"_storeBtn", "_packsBtn", "Offer"}, "_multiHeroElement/_goldButton", &Gold},
    {"SoloArena", {"_soloBtn", "SoloArena"}, "_goldFeeButton", &Gold},
    {"VersusArena", {"_controls/_playBtn", "_versusModeItem", "VersusArena"}, "_goldFeeButton", &Gold},
    {"Event",
     {"_eventsWidget/_mainBtn"},
     "_enterGoldBtn",
     &Gold,
     {.Begin = DateTime::FromDate(2027, 1, 5, 12),
      .Prepare = [](TestGame& game) { LocalServer::EventRuns::ChooseKind(game.Backend, "table"); }}},
    {"Draft",
     {"_soloBtn", "SoloArena", "_goldFeeButton", "_enterArenaButton", "_arenaClassSelectWin/Middle", "_buttonConfirm"},
     "_cardChoiceContainer/Face",
     &Drafted},
    {"NextDraft",
     {"_soloBtn", "SoloArena", "_goldFeeButton", "_enterArenaButton", "_arenaClassSelectWin/Middle", "_buttonConfirm",
      "_cardChoiceContainer/Face"},
     "_cardChoiceContainer/Face",
     &Drafted},
    {"Deck", {"_collectionBtn", "DeleteDeckToggle", "DeckPane/UIDeckTile"}, "_buttonConfirm", &Decks},
};

class BusyHands : public testing::TestWithParam<Step> {};
INSTANTIATE_TEST_SUITE_P(, BusyHands, testing::ValuesIn(Steps), [](const auto& info) { return info.param.Name; });

// The hand trembles, a key is held for talking, and all of it happens in one long frame.
void PressInLongFrame(TestGame& game, Vector2 at) {
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = at});
    game.Step();
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = true});
    InputEvents::Add({.Kind = InputKind::MouseDown, .Position = at});
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = at + Vector2(1, 0)});
    InputEvents::Add({.Kind = InputKind::MouseUp, .Position = at + Vector2(1, 0)});
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = true});
    game.Step(0.5);
}

TEST_P(BusyHands, DecideNothingUnseenAndAPressThatIsMeantCountsOnce) {
    const Step& step = GetParam();
    TestGame game(step.Options);
    Journey::PressAll(game, step.Way);
    const int64_t before = step.Count(game);
    auto find = [&] { return TestGame::Find(step.Decides); };
    // The press that led here may still be carried out.
    const Ref<SceneObject> last = TestGame::Find(step.Way.end()[-1]);
    ASSERT_TRUE(game.Until([&] { return find() && (find() != last || step.Count(game) != before); }));
    const int64_t seen = step.Count(game);
    for (int press = 0; press < 3; press++) {
        if (find())
            game.PressAt(find());
        game.Run(0.25);
    }
    game.Run(2);
    EXPECT_EQ(step.Count(game), seen);

    ASSERT_TRUE(game.See(step.Decides));
    for (double seconds = 0; seconds < 1; seconds += 0.04) {
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = seconds > 0});
        game.Run(0.04);
    }
    PressInLongFrame(game, TestClient::Place(find()).Position);
    EXPECT_TRUE(game.Until([&] { return step.Count(game) != seen; }, 5));
    const int64_t after = step.Count(game);
    game.Run(2);
    EXPECT_EQ(step.Count(game), after);
}

}  // namespace
