/*
 * Strolls through the app by chance, once as a player with an account and once as a newcomer. The
 * seed is the parameter of each test and decides the device, the beginning and the random numbers,
 * so a failed walk can be repeated by its number. Doors takes walks of random length, with
 * messages and challenges coming in between, and goes home after each. FirstDoors strolls too, but
 * after each walk waits for the onboarding to move on, until the pack tutorial is complete. Both
 * fail as soon as no control is seen, or if errors were gathered by the end.
 */
#include "base/Random.h"
#include "devtools/match/CheatUtilities.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/RankStandings.h"
#include "match/session/ChallengeFlow.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServerMessages.h"
#include "services/features/progress/Profile.h"
#include "tests/onboarding/Newcomer.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/PackTable.h"
#include "tests/support/app/RestlessPlayer.h"
#include "tests/support/app/Town.h"
#include "tests/support/localserver/Outcome.h"

// Somebody walks through the menus by chance, and after each press there is a way on, and one home. SEEDS=1-500 walks
// that many ways, STEPS=100 longer ones; TRACE=1 tells each press.

namespace {

// Holds for getting past the greetings as well as for each way home.
constexpr int MostPressesHome = 10;

// Chance alone is slow to come so far.
const std::vector<std::string_view> Beginnings[] = {
    {},
    {"_profileBtn", "_rankedPlayWidget"},
    {"_controls/_playBtn", "_soloModeItem"},
    {"_eventsWidget/_mainBtn"},
    {"_controls/_playBtn", "_soloModeItem", "SoloArena"},
    {"_soloBtn", "_modeSelectContainer/Story"},
    {"_soloBtn", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"},
};

// By the seed: who it is, on which day, and with which device.
GameOptions WalkerOf(unsigned seed) {
    // Chosen by the remainder: seed 3 gets the 1st, seed 7 the 30th and seed 5 the 14th.
    constexpr int Days[] = {1, 30, 14};
    // Halved first, so that wealth does not hang on the same bit as the device: seeds 6 and 7 both
    // come to 3 % 3 = 0, one with a phone and one without.
    const unsigned wealth = seed / 2 % 3;
    // Seed 65, for example, has no phone, has quests, is not greeted, begins on the 14th and has
    // wealth 32 % 3 = 2. Prepare keeps a copy of the wealth, because it is called after this
    // function has returned.
    return {.IsPhone = seed % 2 == 0,
            .HasQuests = seed % 5 == 0,
            .IsGreeted = seed % 11 == 0,
            .Begin = DateTime::FromDate(2027, 1, Days[seed % 3], 12),
            .Prepare = [wealth](TestGame& game) {
                // The poorest keep the account as it is. Wealth 1 adds gold and a won ranked
                // match, and wealth 2 has everything from 1 and the grant too.
                if (wealth == 0)
                    return;
                LocalServer::Possessions(game.Backend, game.Ouid).Add(LocalServer::Currency::gold, 3000);
                LocalServer::RankStandings(game.Backend, game.Ouid).AddMatch("rankedPvP", LocalServer::Outcome::Won);
                if (wealth == 2)
                    game.Operator("grant", JsonValue().Set("ouid", game.Ouid).Set("unlocked", true));
            }};
}

class Doors : public testing::TestWithParam<unsigned> {
protected:
    // The members below are built before this body runs, so the seed is set when the game already
    // stands.
    Doors() { Random::SeedForTest(GetParam()); }

    void Begin() {
        // Seven beginnings: seed 43 leaves 1 and starts at the ranked widget, while seed 7 leaves
        // 0, the empty way, and meets the greetings on its walk.
        const std::vector<std::string_view>& way = Beginnings[GetParam() % std::size(Beginnings)];
        // Past what greets the player.
        ASSERT_TRUE(way.empty() || Player.IsHomeWithin(MostPressesHome));
        for (std::string_view step : way)
            ASSERT_TRUE(Game.Press(step));
    }

    // What comes without being asked for.
    void Interrupt() {
        switch (_chance() % 4) {
            case 0:
                return Game.RequestChallenge(_friend, Game.Ouid);
            case 1:
                return Game.Say(_friend, "Are you there?");
            case 2:
                Game.Operator("message", JsonValue().Set("messageType", "popup").Set("message", "Tea at five."));
                // Asks for the message at once, so that it comes up in the middle of the walk.
                return Game.Services().ServerMessages->Refresh();
            default:
                return Game.Backend.Push(Game.Ouid, "quests_refresh", "{}");
        }
    }

    // She comes to the match that was agreed on, and gives up.
    void MeetFriend() {
        const auto challenge = ChallengeFlow::Instance();
        auto isExpected = [this] {
            // Asked in the friend's name: once her answer has this field, there is a match for her
            // to join.
            return Game.CallAs(_friend, EndpointType::Matching, "rejoin", {}).Has("gameReadyPlayerClient");
        };
        // Waits only if a challenge has been sent; otherwise this returns at once. If no match
        // comes of it, the walk goes on without her.
        if (challenge && challenge->CurrentPhase() == ChallengeFlow::Phase::Sent && Game.Until(isExpected))
            Journey::ComeAndConcede(Game, _friend);
    }

    // Decides the visitors and the length of the walks.
    std::mt19937 _chance{GetParam()};
    // Must stay above Player and _friend, which are built from it.
    Town Game{WalkerOf(GetParam())};
    RestlessPlayer Player{Game, GetParam()};
    const std::string _friend = Game.AddFriend("Ada");
};

// Whoever plays for the first time has no home yet, but always a next step.
class FirstDoors : public testing::TestWithParam<unsigned> {
protected:
    FirstDoors() {
        Random::SeedForTest(GetParam());
        // A copy taken before the new handler is added. Asking Game.Http.Handlers from inside that
        // handler would lead back to itself without end.
        const HttpHandlers usual = Game.Http.Handlers;
        Game.Http.Handlers.Add("POST", "/Matching/add", [this, usual](const ServerRequest& request) {
            // The host lets them cheat, of which the client does not know.
            bool& mayCheat = Game.Backend.ChangeAccount(Game.Services().AuthData()->ouid).allowTP;
            // Raised only while the usual handler answers, and lowered before the reply goes out.
            mayCheat = true;
            ServerReply reply = usual.Answer(request);
            mayCheat = false;
            return reply;
        });
    }

    // What no press does: lessons are won, and packs put where they open.
    void DoWhatIsAsked() {
        // An end-turn button means that a lesson is being played. The client's own flag is up just
        // for the sending of the cheat.
        if (TestGame::Find("_endTurn")) {
            Game.Services().AuthData()->allowTP = true;
            CheatUtilities::SendForceWinMessage(GameNetworkManager::Instance()->GetLocalPlayerNetId());
            Game.Services().AuthData()->allowTP = false;
        }
        // Packs are looked for only in the state where they are opened. Without a pack nothing is
        // carried, so this can be called again and again.
        const bool isAtPacks = Game.CurrentState() == "PackOpenState";
        if (const Ref<SceneObject> pack = isAtPacks ? PackTable::PackOf("cardpack_core") : nullptr) {
            const Vector2 target = TestGame::Place(PackTable::Target()).Position;
            Newcomer::Carry(Game, TestGame::Place(pack).Position, target);
            Newcomer::Drop(Game, target);
        }
    }

    std::mt19937 _chance{GetParam()};
    TestGame Game{{.IsNew = true, .IsPhone = GetParam() % 2 == 0}};
    RestlessPlayer Player{Game, GetParam()};
};

}  // namespace

TEST_P(Doors, EveryRoomHasOne) {
    constexpr unsigned StepsBetweenVisitors = 9, StepsToLongestWalk = 12;
    const int steps = FromOutside("STEPS", 25);
    ASSERT_NO_FATAL_FAILURE(Begin());
    // The steps are counted inside the walk, and a walk is not cut short: with 25 steps the last
    // one may begin at step 24 and end at 36.
    for (int step = 0; step < steps;) {
        for (unsigned walk = 1 + _chance() % StepsToLongestWalk; walk > 0; walk--, step++) {
            // On average one stroll in nine has a visitor.
            if (_chance() % StepsBetweenVisitors == 0)
                Interrupt();
            Player.Stroll();
            // After each stroll, as any press may have led to a challenge being sent.
            MeetFriend();
            ASSERT_TRUE(Player.SeesAnyControl()) << Player.LastMoves();
        }
        // The next walk sets out from home again.
        ASSERT_TRUE(Player.IsHomeWithin(MostPressesHome)) << Player.LastMoves();
    }
    EXPECT_EQ(Game.TakeErrors(), std::vector<std::string>()) << Player.LastMoves();
}

// The last ones have found rooms without a door.
INSTANTIATE_TEST_SUITE_P(Seeds, Doors, SeedsFromOutside({3, 5, 6, 7, 43, 65, 151}), testing::PrintToStringParamName());

TEST_P(FirstDoors, EachLeadsToTheNext) {
    constexpr unsigned StepsToLongestWalk = 12;
    auto progress = [this] { return Game.Services().Profile->ProfileDescription().onboardingProgressFlags; };
    Journey::PressAll(Game, {"_firstTimeSignOnWin/_option2Button", "LegalWin/_agreeToggle", "LegalWin/_confirmlBtn"});
    ASSERT_TRUE(Game.See("_scroll", 120));
    // Each round has to change the progress flags, so a tutorial that stands still ends the test
    // instead of the loop.
    while (!Newcomer::Has(NewPlayer::Flag::IsPackOpenTutorialComplete)) {
        for (unsigned walk = 1 + _chance() % StepsToLongestWalk; walk > 0; walk--) {
            Player.Stroll();
            ASSERT_TRUE(Player.SeesAnyControl()) << Player.LastMoves();
        }
        // Taken after the stroll: what was reached on the way does not count, the player must be
        // led on from here.
        const int64_t before = progress();
        // Does more than ask: each time it first wins the lesson or moves the pack, if there is
        // one.
        auto hasMovedOn = [&] {
            DoWhatIsAsked();
            return progress() != before;
        };
        ASSERT_TRUE(Player.IsLedOn(hasMovedOn)) << Player.LastMoves();
    }
    // Only now is there a home to find.
    EXPECT_TRUE(Player.IsHomeWithin(MostPressesHome)) << Player.LastMoves();
    EXPECT_EQ(Game.TakeErrors(), std::vector<std::string>()) << Player.LastMoves();
}

// An even seed, so this newcomer holds a phone.
INSTANTIATE_TEST_SUITE_P(Seeds, FirstDoors, SeedsFromOutside({2}), testing::PrintToStringParamName());
