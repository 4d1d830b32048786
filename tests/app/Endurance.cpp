/*
 * Moves a player through the client by chance, for minutes or hours, and checks that no errors are
 * logged, that the menu still works at the end and that the client does not hold more and more.
 * The seed goes to the visitor, to the moves and, in one test, to the backend that spoils calls.
 * The fixture begins the visit, plays minute by minute while taking stock, and ends at the home
 * screen. Growth is measured from the second hour or the second match on, so that what is loaded
 * once does not count.
 */
#include <malloc.h>

#include <cstdlib>

#include "base/JsonValue.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "engine/Lifecycle.h"
#include "engine/Routines.h"
#include "engine/Scenes.h"
#include "engine/draw/FileTexture.h"
#include "engine/video/VideoPlayer.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/LongRuns.h"
#include "tests/support/app/RestlessPlayer.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

using namespace Journey;

namespace {

// The same with something wrong at one place: a field missing, of another type, or far too large.
JsonValue Alter(const JsonValue& value, std::mt19937& chance) {
    // At a value with members, three draws in four go one level down and the fourth replaces the
    // value itself. An empty value is replaced at once, so the descent ends at the latest where
    // nothing lies below.
    constexpr unsigned OneIn = 4;
    const bool goesDeeper = value.Size() > 0 && chance() % OneIn != 0;
    const size_t place = goesDeeper ? chance() % value.Size() : 0;
    if (goesDeeper && value.IsList()) {
        JsonValue::List items = value.Items();
        items[place] = Alter(items[place], chance);
        return items;
    }
    if (goesDeeper) {
        // Objects are built anew, member by member. The member at the chosen place is left out in
        // one case of four and otherwise altered in its turn; with three members and place 1, the
        // first and third are taken over as they are.
        JsonValue altered{JsonValue::Object()};
        size_t at = 0;
        for (const auto& [name, member] : value.Members()) {
            if (at++ != place)
                altered.Set(name, member);
            else if (chance() % OneIn != 0)
                altered.Set(name, Alter(member, chance));
        }
        return altered;
    }
    // The list repeats the value itself, so a single object can turn into a list of two of them.
    const JsonValue others[] = {nullptr,
                                true,
                                -1,
                                INT64_MAX,
                                1e300,
                                "",
                                "<b>",
                                std::string(100'000, 'x'),
                                JsonValue::List(),
                                JsonValue::List{value, value},
                                JsonValue::Object()};
    return others[chance() % std::size(others)];
}

// Text that is no JSON comes back unchanged, so a call picked for alteration may still get its
// true answer.
std::string AlterText(const std::string& text, std::mt19937& chance) {
    try {
        return Alter(JsonValue::Parse(text), chance).Write();
    } catch (const Json::Error&) {
        return text;
    }
}

// Spoils one call in ten while it lives. The game's own content comes from another server.
class BadBackend {
public:
    // The good handlers are copied before the two catch-all ones are added. If the copy held those
    // as well, Answer could end up calling itself.
    BadBackend(HttpHandlers& handlers, unsigned seed) : _handlers(handlers), _good(handlers), _chance(seed) {
        for (const char* method : {"GET", "POST"})
            handlers.Add(method, "*", [this](const ServerRequest& request) { return Answer(request); });
    }
    // The added handlers hold a pointer to this object, so they have to be gone before it is.
    ~BadBackend() { _handlers = _good; }

private:
    ServerReply Answer(const ServerRequest& request) {
        constexpr double Never = 1e9;
        // A status of 200 stands for "keep what the good handlers said"; another one replaces the
        // whole reply. IsCarriedOut decides whether the backend acts on the call at all, so a lost
        // answer leaves the server changed and the client unaware.
        static constexpr struct {
            const char* Name;
            bool IsCarriedOut;
            int Status;
            double Delay;
            bool IsAltered = false;
        } Mishaps[] = {
            {"fails", false, 500, 0},           {"is cut off", false, 0, 1},
            {"is late", true, 200, 3},          {"is very late", true, 200, 12},
            {"never arrives", false, 0, Never}, {"loses its answer", true, 0, Never},
            {"is altered", true, 200, 0, true},
        };
        // Content is let through before chance is asked, so such a request uses up no draw and
        // does not shift the mishaps that follow.
        if (request.Path.starts_with("/content/") || _chance() % FromOutside("ONE_IN", 10) != 0)
            return _good.Answer(request);
        const auto& mishap = Mishaps[_chance() % std::size(Mishaps)];
        if (std::getenv("TRACE"))
            std::cout << "    " << request.Path << ' ' << mishap.Name << std::endl;
        // For "loses its answer" the good handlers run first, then their reply gives way to one
        // with status 0 and a delay of 1e9. For "is late" the reply stays whole and comes after 3.
        ServerReply reply = mishap.IsCarriedOut ? _good.Answer(request) : ServerReply();
        if (mishap.Status != 200)
            reply = {.Status = mishap.Status};
        reply.Delay = mishap.Delay;
        // With wrong addresses there would be no way on.
        if (mishap.IsAltered && request.Path != "/config.json")
            reply.Body = AlterText(reply.Body, _chance);
        return reply;
    }

    HttpHandlers& _handlers;
    const HttpHandlers _good;
    std::mt19937 _chance;
};

// Seed 1 gives a greeted visitor with quests and no phone, seed 2 neither of these, seed 3 a phone
// with quests and greeting. Seed 6 is a phone without them.
GameOptions VisitorOf(unsigned seed) {
    GameOptions options{.IsPhone = seed % 3 == 0};
    options.HasQuests = options.IsGreeted = seed % 2 == 1;
    return options;
}

// Counts the object itself and all below it, so one without children gives 1.
int64_t CountObjects(const SceneObject& object) {
    int64_t count = 1;
    for (const Ref<SceneObject>& child : object.Children())
        count += CountObjects(*child);
    return count;
}

// The address sanitizer brings its own allocator, of which mallinfo2 knows nothing, so it has to
// be asked itself. Without it, blocks that malloc took straight from mmap are counted apart in
// hblkhd and must be added.
int64_t BytesInUse() {
#if __has_feature(address_sanitizer)
    return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
#else
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
#endif
}

// The pixels of pictures from bundles, which have names in small letters, go as soon as a screen shows them.
int64_t BytesThatWaitForAScreen() {
    // A path with a capital letter differs from its lowered form and is not counted here, so its
    // pixels stay in the sum that TakeStock reports.
    int64_t bytes = 0;
    for (const FileTexture* picture : FileTexture::All()) {
        if (picture->Path() == Text::ToLower(picture->Path()))
            bytes += picture->BytesInMemory();
    }
    return bytes;
}

// Waiting pixels are taken off before the division, which drops fractions of a kilobyte. Objects
// are counted from both kinds of roots, as those kept across scenes can grow too.
Holdings TakeStock() {
    Holdings stock{{"routines", Routines::RunningCount()},
                   {"pictures", Texture::AllLoaded().size()},
                   {"kilobytes", (BytesInUse() - BytesThatWaitForAScreen()) / 1024}};
    for (const auto* roots : {&Lifecycle::SceneRoots(), &Lifecycle::KeptRoots()}) {
        for (const SceneObject* root : *roots)
            stock["objects"] += CountObjects(*root);
    }
    return stock;
}

// Both stocks come as copies, because the allowance is added to the earlier one. With 40 pictures
// before and 42 after, 2048 kilobytes are added to it. Then a tenth more is allowed, but at least
// one: 500 objects may become 550, and 5 routines may become 6.
void ExpectNoGrowth(Holdings before, Holdings after) {
    // Without a screen the pixels of a picture wait in memory, up to a megabyte each.
    before["kilobytes"] += 1024 * std::max<int64_t>(after["pictures"] - before["pictures"], 0);
    // The first page shows more while there is an event, and the backend has read one language or another.
    for (const auto& [what, count] : before)
        EXPECT_LE(after[what], count + std::max<int64_t>(count / 10, 1)) << what;
}

class Endurance : public testing::TestWithParam<unsigned> {
protected:
    // Some begin in a match, which chance alone is slow to reach.
    void BeginVisit() {
        // Seeds 2, 6, 10 and so on begin in a match. A failed assertion here leaves only this
        // method; Play and ExpectMenuThatWorks then stop by asking HasFailure.
        if (GetParam() % 4 != 2)
            return;
        ASSERT_TRUE(Game.StartMatch(static_cast<int32_t>(GetParam())));
        // Testers get tools that stop the clock, as soon as the client starts anew.
        Game.Operator("grant", JsonValue().Set("ouid", Game.Ouid).Set("tester", false));
    }

    void Play() {
        const int minutes = FromOutside("MINUTES", 2);
        // The end of a minute is reckoned from this one start, so a move that takes too long
        // shortens the next minute instead of delaying the rest.
        const double start = GameTime::RealSinceStart();
        std::vector<Holdings> peaks, rests;
        for (int minute = 1; minute <= minutes; minute++) {
            while (GameTime::RealSinceStart() < start + 60 * minute && !HasFailure()) {
                Player.Move();
                ExpectNoErrors();
            }
            if (HasFailure())
                return;
            // The log of requests grows with play and would be taken for memory that the client
            // holds.
            Game.Http.Requests.clear();
            // Minute 60 still belongs to the first hour, 59 / 60 + 1 = 1, and minute 61 opens the
            // second.
            peaks.resize((minute - 1) / 60 + 1);
            // A film takes as much as all else while it lasts.
            const bool isFilmShown = std::ranges::any_of(
                SceneObject::FindAll<VideoPlayer>(), [](const Ref<VideoPlayer>& film) { return film->IsPrepared(); });
            for (const auto& [what, count] : isFilmShown ? Holdings() : TakeStock())
                peaks.back()[what] = std::max(peaks.back()[what], count);
            if (minute % 60 == 0)
                rests.push_back(TakeStockInNewScene());
        }
        // Fewer than 180 minutes give fewer than three stocks, so a run of 2 minutes checks errors
        // but not growth. From three on, the stock after the second hour is compared with the
        // last.
        if (rests.size() < 3)
            return;
        std::cout << "Peaks of each hour: " << testing::PrintToString(peaks)
                  << "\nHeld after each: " << testing::PrintToString(rests) << '\n';
        ExpectNoGrowth(rests[1], rests.back());
    }

    // Windows stay loaded until the scene ends; before, chance decides how much is held.
    Holdings TakeStockInNewScene() {
        // Plain expectations, since an assertion that returns cannot stand in a function with a
        // result. The way home is sought again after the load, because the new scene may greet
        // with windows of its own.
        EXPECT_TRUE(Player.FindWayHome()) << Player.LastMoves();
        Scenes::Load("MainMenu");
        EXPECT_TRUE(Player.FindWayHome()) << Player.LastMoves();
        Game.Http.Requests.clear();
        return TakeStock();
    }

    void ExpectNoErrors() {
        std::vector<std::string> errors = Game.TakeErrors();
        // Failed calls are forgiven only where the test spoils them itself; other errors count
        // there too.
        if (MayReportFailedCalls)
            std::erase_if(errors, TellsOfFailedCall);
        if (!errors.empty())
            ADD_FAILURE() << "The client logged: " << Text::Join(errors, "\n") << "\nafter\n" << Player.LastMoves();
    }

    void ExpectMenuThatWorks() {
        // After an earlier failure the state of the client says nothing more, so the menu is not
        // tried.
        ASSERT_FALSE(HasFailure());
        ASSERT_TRUE(Player.FindWayHome()) << Player.LastMoves();
        Game.Press("_controls/_playBtn");
        EXPECT_TRUE(Game.See("_soloModeItem"));
        Escape(Game);
        EXPECT_TRUE(IsHome(Game));
        ExpectNoErrors();
    }

    // Runs after a failed test too, so the places visited are printed for that seed as well.
    void TearDown() override {
        std::cout << "Moves of seed " << GetParam() << ":";
        for (const auto& [place, moves] : Player.Visits())
            std::cout << ' ' << place << ' ' << moves;
        std::cout << '\n';
    }

    bool MayReportFailedCalls = false;
    // Members are built in this order: the game needs the sameness set up before it starts, and
    // the player needs the game.
    SameEachTime Same{GetParam()};
    TestGame Game{VisitorOf(GetParam())};
    RestlessPlayer Player{Game, GetParam()};
};

}  // namespace

TEST_P(Endurance, ARestlessPlayerBreaksNothingAndFindsHome) {
    BeginVisit();
    Play();
    ExpectMenuThatWorks();
}

TEST_P(Endurance, ABadBackendLocksNothingAndTheClientCatchesUp) {
    BeginVisit();
    MayReportFailedCalls = true;
    {
        // The inner block ends the mishaps before the menu is checked; the destructor puts the
        // good handlers back.
        const BadBackend trouble(Game.Http.Handlers, GetParam());
        Play();
    }
    // An altered answer that can be read looks like a true one until the next.
    Game.Backend.Push(Game.Ouid, "packages", "{}");
    // Calls that are still on their way may end with a dialog.
    Game.Run(HttpCall().Timeout);
    // Without the wrapper a fatal failure in the method would not end this test.
    ASSERT_NO_FATAL_FAILURE(ExpectMenuThatWorks());
    // The wait gives the client up to 5 seconds to catch up; the expectation after it compares
    // once more to print both sides if they differ.
    Game.Until([&] { return ShownByClient(Game) == HeldByBackend(Game); }, 5);
    EXPECT_EQ(ShownByClient(Game), HeldByBackend(Game));
}

INSTANTIATE_TEST_SUITE_P(Seeds, Endurance, SeedsFromOutside({1, 2, 3}), testing::PrintToStringParamName());

TEST(EnduranceOfAnEvening, MatchesLeaveNothingBehind) {
    const SameEachTime same(1);
    TestGame game;
    RestlessPlayer wanderer(game, 1);
    // Three matches are the fewest that tell something, as with two the second stock would be
    // compared with itself. If MATCHES is set, matches are not cut short; otherwise the question
    // whether to go on is answered yes six times and then no.
    const int matches = FromOutside("MATCHES", 3);
    const int movesInEach = std::getenv("MATCHES") ? INT32_MAX : 6;
    Holdings second, last;
    for (int match = 1; match <= matches; match++) {
        // The screens are visited before each match, so what they load is part of the second stock
        // already and does not look like growth later.
        for (const char* screen : {"_collectionBtn", "_storeBtn", "_profileBtn", "_questsBtn"}) {
            game.Press(screen);
            ASSERT_TRUE(wanderer.FindWayHome()) << wanderer.LastMoves();
        }
        PressAll(game,
                 {"_controls/_playBtn", "_soloModeItem", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"});
        ASSERT_TRUE(game.Reach(GameNetworkManager::MatchScene));
        BoardPlayer(game, match).PlayToEnd([&, moves = 0]() mutable { return moves++ < movesInEach; });
        ASSERT_TRUE(wanderer.FindWayHome()) << wanderer.LastMoves();

        game.Http.Requests.clear();
        last = TakeStock();
        if (match == 2)
            second = last;
        std::cout << "After match " << match << ": " << testing::PrintToString(last) << std::endl;
    }
    EXPECT_FALSE(game.HasLogged("outdated receipt"));
    ExpectNoGrowth(second, last);
}
