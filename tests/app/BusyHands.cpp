/*
 * Goes to a control that spends gold, drafts a card or deletes a deck, presses it as an unsteady
 * or hasty player would, and counts what came of it. Each row of the table runs through both
 * tests: Begin follows the row's way until the deciding control is there, then the test compares
 * the row's count from before and after its presses. One test presses too early and expects no
 * change, the other presses after a long look and expects exactly one.
 */
#include <memory>

#include "localserver/collection/Possessions.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "tests/support/app/Journey.h"

namespace {

// A control that costs or decides something, and the press that leads to it.
struct Step {
    const char* Name;
    std::initializer_list<std::string_view> Way;
    const char* Decides;
    // Compared just for being the same or not, so it may fall or rise.
    int64_t (*Count)(TestGame& game);
};

int64_t Gold(TestGame& game) {
    return LocalServer::Possessions(game.Backend, game.Ouid).Amount(LocalServer::Currency::gold);
}
// No run counts like a run without cards, so the first card drafted is a change from 0 to 1.
int64_t Drafted(TestGame& game) {
    auto run = game.Services().Arena->FindRun(ArenaType::Solo);
    return run ? std::ssize(run->cardTypeHashes) : 0;
}
int64_t Decks(TestGame& game) {
    return std::ssize(game.Services().Inventory->InventoryDescription()->decks);
}

// The way of NextDraft ends with the very control that decides, so there the second card is tested
// and Begin has to tell the new choice from the old one.
const Step Steps[] = {
    {"Packs", {"_storeBtn", "_packsBtn", "Offer"}, "_multiHeroElement/_goldButton", &Gold},
    {"SoloArena", {"_soloBtn", "SoloArena"}, "_goldFeeButton", &Gold},
    {"VersusArena", {"_controls/_playBtn", "_versusModeItem", "VersusArena"}, "_goldFeeButton", &Gold},
    {"Event", {"_eventsWidget/_mainBtn"}, "_enterGoldBtn", &Gold},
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

class BusyHands : public testing::TestWithParam<Step> {
protected:
    static Ref<SceneObject> Control() { return TestGame::Find(GetParam().Decides); }
    int64_t Count() { return GetParam().Count(Game); }

    // Until the control is there.
    void Begin() {
        const Step& step = GetParam();
        Journey::PressAll(Game, step.Way);
        const int64_t before = Count();
        // The press that led here may still be carried out.
        const Ref<SceneObject> last = TestGame::Find(step.Way.end()[-1]);
        // If the way ends with another control, it is enough that the deciding one exists. In
        // NextDraft both have the same name, so either a new object or a changed count must show
        // that the last press is done.
        ASSERT_TRUE(Game.Until([&] { return Control() && (Control() != last || Count() != before); }));
    }

    // After the first change 2 more seconds pass, so that a second purchase or card from the same
    // press would show.
    void ExpectToCountOnce(const std::function<void()>& press) {
        const int64_t before = Count();
        press();
        EXPECT_TRUE(Game.Until([&] { return Count() != before; }, 5));
        const int64_t after = Count();
        Game.Run(2);
        EXPECT_EQ(Count(), after);
    }

    TestGame Game;
};
// The empty prefix leaves names such as BusyHands.DecideNothingUnseen/Packs, so the Name of each
// row must be unique.
INSTANTIATE_TEST_SUITE_P(, BusyHands, testing::ValuesIn(Steps), [](const auto& info) { return info.param.Name; });

// The hand trembles, a key is held for talking, and all of it happens in one long frame.
void PressInLongFrame(TestGame& game, Vector2 at) {
    // The pointer gets a frame of its own to arrive before the button goes down.
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = at});
    game.Step();
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = true});
    InputEvents::Add({.Kind = InputKind::MouseDown, .Position = at});
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = at + Vector2(1, 0)});
    InputEvents::Add({.Kind = InputKind::MouseUp, .Position = at + Vector2(1, 0)});
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = true});
    // Press, shift, release and both key repeats are left to this one step of half a second.
    game.Step(0.5);
}

TEST_P(BusyHands, DecideNothingUnseen) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    const int64_t before = Count();
    for (int press = 0; press < 2; press++) {
        // The control may have gone after the first press.
        if (Control())
            Game.PressAt(Control());
        Game.Run(0.25);
    }
    Game.Run(2);
    EXPECT_EQ(Count(), before);
    // Once it has been seen the same press is meant.
    ExpectToCountOnce([this] { Game.Press(GetParam().Decides); });
}

TEST_P(BusyHands, DecideOnceThoughAKeyIsHeldAndTheFrameIsLong) {
    constexpr double SecondsToLook = 5;
    ASSERT_NO_FATAL_FAILURE(Begin());
    Game.Run(SecondsToLook);
    ASSERT_TRUE(Game.See(GetParam().Decides));
    // About 25 key events in a second, the first a fresh press and the others repeats. No KeyUp
    // follows, so the key is still down when the mouse is pressed.
    for (double seconds = 0; seconds < 1; seconds += 0.04) {
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::V, .IsRepeat = seconds > 0});
        Game.Run(0.04);
    }
    ExpectToCountOnce([this] { PressInLongFrame(Game, TestClient::Place(Control()).Position); });
}

}  // namespace
