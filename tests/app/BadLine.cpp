/*
 * Plays a new player's first match and evening over a line that delays, refuses and loses calls by
 * a seeded chance, and checks that each thing she did happened exactly once. BadLine sits in front
 * of the local backend's handlers, and Beside steps around it for whatever the test itself does
 * there. Do repeats a step until the client shows it, and looks before each new try whether the
 * last one worked after all. Expected starts as a copy of what the backend holds and is then
 * changed by hand after each step. At the end both the client's view and the backend have to match
 * it.
 */
#include <random>

#include "assets/AssetCatalog.h"
#include "base/Files.h"
#include "base/Text.h"
#include "cards/effects/FXFactory.h"
#include "cards/face/SharedCardArt.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/Scenes.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"
#include "localserver/Today.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/shop/ShopOffers.h"
#include "localserver/social/Relations.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/social/Friends.h"
#include "services/features/matches/Arena.h"
#include "services/features/shop/Packages.h"
#include "tests/collection/Library.h"
#include "tests/store/Shopper.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/LongRuns.h"
#include "tests/support/app/PackTable.h"
#include "tests/support/app/RestlessPlayer.h"
#include "ui/windows/UIPopupWindow.h"

using namespace Journey;
using LocalServer::Relations;

namespace {

// What a phone has on a train: all takes its time, some calls are refused, break or stay without an answer, and now and
// then nothing gets through for a while.
class BadLine {
public:
    // The copy in _good has to be taken before the new handlers are added, or Answer would end up
    // calling itself. The handlers hold this object's address, so it must stay in place until the
    // destructor has removed them.
    BadLine(HttpHandlers& handlers, unsigned seed) : _handlers(handlers), _good(handlers), _chance(seed) {
        for (const char* method : {"GET", "POST"})
            handlers.Add(method, "*", [this](const ServerRequest& request) { return Answer(request); });
    }
    ~BadLine() { _handlers = _good; }

    // Both count what came through the bad line. Calls made inside Beside are in neither.
    int Calls = 0;
    int LostCalls = 0;

    // For what others do at the backend.
    template <class Work>
    auto Beside(Work work) {
        // Swaps the good handlers in for as long as the work takes and puts the bad ones back. The
        // result is kept in a variable meanwhile, so the work has to return something, even where
        // the caller ignores it.
        const HttpHandlers bad = std::exchange(_handlers, _good);
        auto result = work();
        _handlers = bad;
        return result;
    }

private:
    // All chances are drawn from the one generator, so the same calls in the same order meet the
    // same failures for a given seed.
    double Between(double least, double most) { return std::uniform_real_distribution(least, most)(_chance); }

    // First decides whether the line is down, then draws one of 20 lots: three of them lose the
    // call and the other 17 pass it to the real handler with a delay.
    ServerReply Answer(const ServerRequest& request) {
        // Never is a delay in seconds that no run lives to see. At this speed a file of 3,000,000
        // bytes adds 3 seconds to the reply.
        constexpr double Never = 1e9, BytesPerSecond = 1e6;
        const double now = GameTime::RealSinceStart();
        // Plans the next hole once the last is over. At 100 s, draws of 50 and 10 give a hole from
        // 150 to 160. The first call after 160 plans the next one, counted from that call. Both
        // times begin at 0, so the first hole is planned as soon as the clock has moved.
        if (now > _holeEnds) {
            _holeBegins = now + Between(20, 90);
            _holeEnds = _holeBegins + Between(3, 40);
        }
        Calls++;
        // Counted as lost in advance and taken back on the one good path below, so that the early
        // returns need no counting of their own.
        LostCalls++;
        // The end needs no check here: after the planning above, now is not past _holeEnds.
        if (now > _holeBegins)
            return {.Status = 0};
        switch (_chance() % 20) {
            case 0:
                return {.Status = 503};
            case 1:
                return {.Status = 0, .Delay = Between(0, 5)};
            case 2:
                // It was carried out all the same.
                _good.Answer(request);
                // The hardest case for the client: the backend has done the work, but the reply is
                // a failure after one second or doesn't come at all. Repeating a purchase blindly
                // would now pay twice, which is what Do has to avoid.
                return {.Status = 0, .Delay = _chance() % 2 == 0 ? 1 : Never};
        }
        LostCalls--;
        ServerReply reply = _good.Answer(request);
        // A reply carries either a file or a body. A file whose length can't be read counts as 0
        // bytes and gets the basic delay alone.
        const auto bytes = reply.File.empty() ? reply.Body.size() : Files::Length(reply.File).value_or(0);
        reply.Delay = Between(0.05, 1.5) + static_cast<double>(bytes) / BytesPerSecond;
        return reply;
    }

    // The game's own handlers, changed in place. They have to outlive this object, as the
    // destructor writes to them.
    HttpHandlers& _handlers;
    const HttpHandlers _good;
    std::mt19937 _chance;
    // Both are in seconds of GameTime::RealSinceStart.
    double _holeBegins = 0;
    double _holeEnds = 0;
};

// A new player on such a line, on a phone or a desktop. What has failed is tried again, after a look whether it has.
class OnABadLine : public testing::TestWithParam<std::tuple<unsigned, bool>> {
protected:
    // The members are built before this body runs, so the line is already bad when the application
    // starts anew here.
    OnABadLine() { ServicesManager::RebootApplication(); }

    static unsigned Seed() { return std::get<0>(GetParam()); }
    static bool IsPhone() { return std::get<1>(GetParam()); }
    static ServicesManager& Services() { return TestGame::Services(); }

    // Names the seed and the device, so that a run that went wrong can be started again with the
    // same chances.
    void Tell(const std::string& what) const {
        std::cout << "Seed " << Seed() << (IsPhone() ? ", phone: " : ", desktop: ") << what << " after "
                  << int(GameTime::RealSinceStart() - Start) << " s, " << Line.LostCalls << " of " << Line.Calls
                  << " calls lost" << std::endl;
    }

    // Presses what leads a new player on, and answers dialogs.
    bool GoOnUntil(const std::function<bool()>& isThere) {
        constexpr double LongestWay = 1800;
        const double end = GameTime::RealSinceStart() + LongestWay;
        // Waits up to a second for the goal, then makes at most one press, because a press may
        // change the screen and make the other names outdated.
        while (!Game.Until(isThere, 1) && GameTime::RealSinceStart() < end) {
            // The order is the priority. The confirm button of LegalWin stands before its toggle:
            // while it is disabled it is skipped and the toggle is pressed, and in the next turn
            // it is free. The other way round the toggle would be pressed again each turn.
            for (const char* name : {"_buttonConfirm", "_firstTimeSignOnWin/_option2Button", "LegalWin/_confirmlBtn",
                                     "LegalWin/_agreeToggle", "_skipButton", "_videoContainerButton", "_doneBtn",
                                     "Slots/First", "_scroll"}) {
                const Ref<SceneObject> object = TestGame::Find(name);
                const Ref<Selectable> control = object ? object->GetComponent<Selectable>() : nullptr;
                // An object without a Selectable is pressed as it is. One with a disabled
                // Selectable is passed over for the next name.
                if (!object || (control && !control->IsInteractable()))
                    continue;
                Game.PressAt(object);
                break;
            }
        }
        // Asked once more, since the loop may also have ended because the time was up.
        return isThere();
    }

    // Gives the first match up, and gets a name and the whole menu.
    void ComeHome() {
        // Remembered before the restart, since the work at the backend below needs it.
        Mia = Services().AuthData()->ouid;
        Line.Beside([&] {
            Game.CallAs(Mia, EndpointType::Matching, "rejoindeny", {});
            LocalServer::Accounts::SetCredentials(Game.Backend, Mia, "Mia", "Secret12");
            Game.Operator("grant", JsonValue().Set("ouid", Mia).Set("unlocked", true));
            LocalServer::Account& account = Game.Backend.ChangeAccount(Mia);
            account.accepted = {{"1", true}, {"2", true}, {"3", true}, {"4", true}};
            // The day brings nothing but what she does.
            account.quests = {.day = LocalServer::Today()};
            account.dailyRewards = {.lastDay = LocalServer::Today(), .delivered = 1};
            return Ben = Game.AddPlayer("Ben");
        });
        // The account was changed behind the client's back. The restart makes it load the new
        // state, this time over the bad line again.
        ServicesManager::RebootApplication();
        ASSERT_TRUE(GoOnUntil([] { return TestGame::CurrentState() == "MainMenu"; }));
        ASSERT_TRUE(Player.FindWayHome()) << Player.LastMoves();
        // Taken from the backend and not from the client, which may not have heard of everything
        // yet. From here on each step adds its own change.
        Expected = Line.Beside([this] { return HeldByBackend(Game); });
    }

    // What failed while the player was new has come with the next start.
    static void ExpectAllBundles() {
        if (!IsPhone())
            return;
        BundleVersionInfo::Entries missing;
        // Fills missing with the bundles that the disk lacks for the current language. Each one is
        // reported by name, so a single run shows them all.
        BundleVersionInfo::ReconcileBundlesOnDisk((*AssetCatalog::_remoteBundleVersionInfo)->_entries, missing,
                                                  static_cast<int32_t>(LocalizationManager::CurrentLanguage()));
        for (const auto& bundle : missing)
            ADD_FAILURE() << bundle->BundleName << " is missing";
    }

    // --- Pressing ---

    using Way = std::function<Ref<SceneObject>()>;
    // A Way is looked up at the moment of the press, because the object often doesn't exist until
    // the press before it has worked. The name is held as a view, so it has to outlive the Way, as
    // literals do.
    static Way To(std::string_view name) {
        return [name] { return TestGame::Find(name); };
    }

    // False when one of them cannot be pressed for a minute, or a dialog tells of a failure.
    bool Press(const std::vector<Way>& ways) {
        constexpr double Patience = 60;
        // Stops at the first way that fails, so nothing further along is pressed on a screen that
        // didn't open.
        return std::ranges::all_of(ways, [this](const Way& way) {
            // Where the object was at the last look. It is pressed only when two looks in a row
            // find it in about the same place, so not while it slides in.
            Vector2 before;
            const bool isFree = Game.Until(
                [&] {
                    const Ref<SceneObject> object = way();
                    // A failure dialog also ends the waiting, or each failed call would cost the
                    // whole minute. That is why HasFailed is asked again below before pressing.
                    return HasFailed() || (object && IsFree(object, std::exchange(before, PlaceOf(object))));
                },
                Patience);
            if (!isFree || HasFailed())
                return false;
            Game.PressAt(way());
            return true;
        });
    }
    static Vector2 PlaceOf(const Ref<SceneObject>& object) { return TestClient::Place(object).Position; }
    // Free means that it rests, that the pointer takes presses there, that its control is enabled,
    // and that the topmost object at its centre is itself or one of its children. A dialog lying
    // over it fails the last test.
    static bool IsFree(const Ref<SceneObject>& object, Vector2 placeBefore) {
        const Vector2 place = PlaceOf(object);
        const auto control = object->GetComponent<Selectable>();
        const Ref<SceneObject> hit = Pointer::HitAt(place).Object;
        return Distance(Vector3(place), Vector3(placeBefore)) < 1 && Pointer::AcceptsPressAt(place) &&
               Pointer::AcceptsPressAt(place, 0) && (!control || control->IsInteractable()) && hit &&
               hit->IsOrLiesUnder(*object);
    }

    static std::vector<std::string> TextsOf(const Ref<UIPopupWindow>& dialog) {
        std::vector<std::string> texts;
        // Inactive labels are fetched too and then sorted by their own switch, so a label counts
        // even while something above it is switched off.
        for (const Ref<Label>& label : dialog->Object().GetComponentsInChildren<Label>(Inactive::Include)) {
            const bool isBody = label->Name() == "_genericTopBodyText" || label->Name() == "_genericBodyText";
            if (isBody && label->Object().IsActiveSelf())
                texts.push_back(label->Text());
        }
        return texts;
    }
    // These texts say that nothing was heard, which leaves open whether the call was carried out.
    // The second one is compared by its beginning, as more may follow it.
    static bool IsOfLine(const std::string& text) {
        return text == Localized("error.generic.checkInternet", "") ||
               text.starts_with(Localized("error.generic.checkServerStatus"));
    }
    // Each failed call is told in one of these texts, whatever else a screen says of it.
    static bool HasFailed() {
        return std::ranges::any_of(WinManager::Instance()->OpenPopups(), [](const Ref<UIPopupWindow>& dialog) {
            return std::ranges::any_of(TextsOf(dialog), [](const std::string& text) {
                return IsOfLine(text) || text == Localized("social.errors.actionFailed", "");
            });
        });
    }
    // Empty when the dialogs only say that nothing is heard.
    static std::string FailureClaimed() {
        // Collects the dialogs that say more than that the line is bad. With just the text for
        // checkInternet the result is empty; with just the one for actionFailed it is that text,
        // and Do then checks whether the claim is true.
        std::string claims;
        for (const Ref<UIPopupWindow>& dialog : WinManager::Instance()->OpenPopups()) {
            const std::vector<std::string> texts = TextsOf(dialog);
            if (HasFailed() && std::ranges::none_of(texts, &IsOfLine))
                claims += Text::Join(texts, " ");
        }
        return claims;
    }

    // --- What she does in the evening ---

    void Do(const std::string& what, const std::function<bool()>& isSeen, const std::function<void()>& act) {
        // Each try goes home, looks at the backend, acts, and waits until the step is seen, a
        // failure is told or 60 seconds are over. If the step is seen already, act isn't called at
        // all.
        constexpr int MostTries = 15;
        constexpr double LongestCall = 60, LongestPause = 130;
        // Nothing is seen while the client begins anew.
        const auto isDone = [&] {
            // The readiness checks stand before isSeen, because the conditions given by the
            // callers read these services.
            return TestGame::CurrentState() != "InitializationState" && Services().Inventory->IsReady() &&
                   Services().Packages->IsReady() && isSeen();
        };
        for (int tries = 0; tries < MostTries && !isDone(); tries++) {
            ASSERT_TRUE(Player.FindWayHome()) << what << Player.LastMoves();
            // After a failed try the client gets up to 130 seconds to learn that the step worked
            // after all. Without this wait a purchase whose answer was lost would be made a second
            // time.
            if (tries > 0 && Game.Until(isDone, LongestPause))
                break;
            const Holdings before = Line.Beside([this] { return HeldByBackend(Game); });
            act();
            Game.Until([&] { return isDone() || HasFailed(); }, LongestCall);
            const std::string claim = FailureClaimed();
            // The player was told that it failed, yet the backend holds something else than before
            // the press. She would do it again and have it twice, so this counts as a failure even
            // when the step succeeds later.
            if (!claim.empty() && Line.Beside([this] { return HeldByBackend(Game); }) != before)
                ADD_FAILURE() << what << ", but the player reads: " << claim;
        }
        ASSERT_TRUE(isDone()) << what;
        Tell(what);
    }

    void BuyPack() {
        // Read before the first try and copied into the condition. Each further try still aims at
        // the same number, one more than at the start.
        const int32_t packs = Services().Packages->TotalPackagesRemaining();
        Do(
            "a pack is bought", [=] { return Services().Packages->TotalPackagesRemaining() == packs + 1; },
            [this] {
                Press({To("_storeBtn"), To("_packsBtn"), To("_filterParent/Core"),
                       [] { return Shopper::Offer("packs_core_1"); }, To("_goldButton")});
            });
        // One price and one pack, however many tries it took. A second purchase would show in the
        // comparison at the end.
        Expected["gold"] -= LocalServer::PackPrice;
        Expected["packages"]++;
    }
    void OpenPack() {
        const int32_t packs = Services().Packages->TotalPackagesRemaining();
        Do(
            "a pack is opened", [=] { return Services().Packages->TotalPackagesRemaining() == packs - 1; },
            [this] {
                auto pack = [] { return PackTable::PackOf("cardpack_core"); };
                // Opening the screen isn't enough: the pack itself has to be there before it can
                // be pressed. If it isn't, this try is given up and Do starts the next one.
                if (!Press({To("_packsContainer")}) || !Game.Until([&] { return bool(pack()); }, 60))
                    return;
                Game.Run(2);
                Game.PressAt(pack());
                Game.Run(0.5);
                Game.PressAt(PackTable::Target());
            });
        // One pack less and six cards more, so a pack opened twice would show in both numbers.
        Expected["packages"]--;
        constexpr int CardsInPack = 6;
        Expected["cards"] += CardsInPack;
    }

    static Ptr<InventoryDeck> DeckOf(int32_t cards) {
        const auto deck = std::ranges::find_if(Library::Decks(), [=](const Ptr<InventoryDeck>& each) {
            // Decks are told apart by their size, which works as long as no other deck has the
            // number asked for. A deck with unsaved changes is left out, so an edit doesn't count
            // as done before it is saved.
            return !each->isDirty && each->TotalCardsOwned() == cards;
        });
        return deck == Library::Decks().end() ? nullptr : *deck;
    }
    // Closes it as it is, though cards are missing.
    void EditDeck(const std::vector<Way>& ways) {
        // Each part runs only if the one before it worked. Anything else leaves the try to Do,
        // which begins again from home.
        if (Press({To("_collectionBtn")}) && Game.Reach("DeckEditorState", 60) && Press(ways))
            Press({To("DeckBuilderDoneButton"), To("_buttonCancel"), To("_buttonConfirm")});
    }
    void MakeChangeAndDeleteDecks() {
        const std::string changed = Library::KettleCharge(), deleted = Localized("deck.bottled_weather.name");
        // The ids are needed for Expected, and the deleted deck can't be looked up by name
        // afterwards.
        const int64_t changedId = Library::DeckNamed(changed)->id, deletedId = Library::DeckNamed(deleted)->id;
        Do(
            "a deck is made", [] { return DeckOf(1) != nullptr; },
            [this] {
                // It may be there already, when only the answer was lost.
                const Ptr<InventoryDeck> begun = DeckOf(0);
                EditDeck({[=] { return begun ? Library::Tile(begun->DisplayName()) : TestGame::Find("ButtonNewDeck"); },
                          [] {
                              // Yields nothing until the deck's own pane is open, so Press waits
                              // instead of pressing a card in the collection behind it.
                              const bool isOpen = bool(TestGame::Find("DeckCardsPane"));
                              return isOpen ? Ref(&Library::Page().front()->Object()) : nullptr;
                          }});
            });
        // It had 50 cards.
        Do(
            "a deck is changed", [] { return DeckOf(49) != nullptr; },
            [&] { EditDeck({[&] { return Library::Tile(changed); }, [] { return Library::Row("coal_scrapper"); }}); });
        Do(
            "a deck is deleted", [&] { return !Library::DeckNamed(deleted); },
            [&] {
                if (Press({To("_collectionBtn")}) && Game.Reach("DeckEditorState", 60))
                    Press({To("DeleteDeckToggle"), [&] { return Library::Tile(deleted); }, To("_buttonConfirm")});
            });
        // An ASSERT inside Do leaves only Do. Without this stop, DeckOf(1) below could be null and
        // would be used all the same.
        ASSERT_FALSE(HasFatalFailure());
        // The new deck gets its id when it is made, so it is looked up now. The changed deck had
        // 50 cards and lost one.
        Expected["deck " + std::to_string(DeckOf(1)->id)] = 1;
        Expected["deck " + std::to_string(changedId)] = 49;
        Expected.erase("deck " + std::to_string(deletedId));
    }

    void FindFriend() {
        // Seen at the backend and not in the client, as Relations is asked directly for the
        // request from Mia to Ben.
        Do(
            "a friend is asked", [this] { return Relations(Game.Backend).Has(Relations::Kind::Request, Mia, Ben); },
            [this] {
                if (!Press({To("_friendsBtn"), To("_addFriend")}))
                    return;
                Game.Run(1);
                Game.Type("Ben");
                Game.PressKey(Key::Return);
                Press({To("Result"), To("_acceptBtn")});
            });
        // Ben has a good line, so his answer goes through Beside. Mia's client then has to find
        // out by itself, without any press, within two minutes.
        Line.Beside([this] {
            return Game.CallAs(Ben, EndpointType::Beam, "social/v3/friends/requests/accept",
                               JsonValue().Set("ouids", JsonValue::List{Mia}));
        });
        EXPECT_TRUE(Game.Until([this] { return Services().Friends->Find(Ben) != nullptr; }, 120));
    }

    static Ptr<ArenaClientInstance> Run() { return Services().Arena->FindRun(ArenaType::Solo); }
    void BeginArena() {
        Do(
            "an arena is bought", [] { return Run() != nullptr; },
            [this] { Press({To("_soloBtn"), To("SoloArena"), To("_goldFeeButton")}); });
        Expected["gold"] -= LocalServer::TicketPrice;
        Do(
            "a class is chosen", [] { return !Run()->cardSelectionTypeHashes.empty(); },
            [this] {
                Press({To("_soloBtn"), To("SoloArena"), To("_enterArenaButton"), To("_arenaClassSelectWin/Middle"),
                       To("_buttonConfirm")});
            });
        // The condition asks for exactly this many cards. A pick sent twice would give one too
        // many, and the step would never count as done.
        for (size_t picks = 1; picks <= 3; picks++) {
            Do(
                "a card is picked", [=] { return Run()->cardTypeHashes.size() == picks; },
                [this] {
                    Press({To("_soloBtn"), To("SoloArena"), To("_enterArenaButton"), [] {
                               // Nothing is returned until the choices are on the screen, which
                               // keeps Press waiting for them.
                               const auto cards = TestGame::FindAll("_cardChoiceContainer/Face");
                               return cards.empty() ? nullptr : cards.back();
                           }});
                });
        }
    }

    // The order matters: Line takes the game's handlers and Player takes the game, so Game stands
    // before both. They go in reverse order, and Line gives the handlers back while the game still
    // exists.
    const SameEachTime Same{Seed()};
    TestGame Game{{.IsNew = true, .IsPhone = IsPhone()}};
    BadLine Line{Game.Http.Handlers, Seed()};
    const double Start = GameTime::RealSinceStart();
    RestlessPlayer Player{Game, Seed()};
    std::string Mia, Ben;
    // What she owns by what she has done.
    Holdings Expected;
};

}  // namespace

TEST_P(OnABadLine, TheFirstMatchHasAllThatItNeedsAndTheEveningLosesNothing) {
    ASSERT_TRUE(GoOnUntil([] { return Scenes::Active() == GameNetworkManager::MatchScene; }));
    Tell("in the first match");
    // An entry without an asset has nothing to load and passes. For the others the effect must
    // have arrived by the time the match is on.
    for (const CardPrefabAsset& card : GameManager::Instance().Config->CardSharedGraphics->CardPrefabAssets)
        EXPECT_TRUE(card.Asset.empty() || FXFactory::Instance()->FindCardPrefabAsset(card.Type)) << card.Asset;
    EXPECT_TRUE(Game.Until([] { return !SharedCardArt::Instance().IsLoading(); }));
    for (const auto& [type, texture] : SharedCardArt::Instance().SubtypeTextures)
        EXPECT_TRUE(texture) << ToString(type);

    // Desktops have it all from the beginning.
    ASSERT_TRUE(!IsPhone() || Game.Until(&AssetCatalog::FullLoadComplete, 1800));
    Tell("all there");

    // The helpers stop themselves with ASSERT, which ends just the helper. This macro ends the
    // test too, so no step builds on one that failed.
    ASSERT_NO_FATAL_FAILURE(ComeHome());
    ExpectAllBundles();
    ASSERT_NO_FATAL_FAILURE(BuyPack());
    ASSERT_NO_FATAL_FAILURE(BuyPack());
    ASSERT_NO_FATAL_FAILURE(OpenPack());
    ASSERT_NO_FATAL_FAILURE(MakeChangeAndDeleteDecks());
    ASSERT_NO_FATAL_FAILURE(FindFriend());
    ASSERT_NO_FATAL_FAILURE(BeginArena());

    ASSERT_TRUE(Player.FindWayHome()) << Player.LastMoves();
    // Gives the client two minutes to catch up. The result is ignored, because the comparisons
    // below print both sides when they differ.
    Game.Until([this] { return ShownByClient(Game) == Expected; }, 120);
    EXPECT_EQ(ShownByClient(Game), Expected);
    EXPECT_EQ(HeldByBackend(Game), Expected);
    Tell("all is as it was done");
    std::vector<std::string> errors = Game.TakeErrors();
    // Lost calls are expected to leave errors behind on this line. Any other error counts against
    // the test.
    std::erase_if(errors, TellsOfFailedCall);
    EXPECT_EQ(errors, std::vector<std::string>());
}

// Every seed is played twice, once as a desktop and once as a phone, so the seed 1 alone makes two
// runs.
INSTANTIATE_TEST_SUITE_P(Seeds, OnABadLine, testing::Combine(SeedsFromOutside({1}), testing::Bool()));
