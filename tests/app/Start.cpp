/*
 * Starts the whole game under conditions that a device can meet, such as a new phone, a match left
 * behind, failing downloads, a full disk or a silent server, and checks what the player is asked
 * and told. Tests script the answer for a path, let the start run into it, then press the dialog's
 * button and see how the game goes on. StartTest creates its game only in Start, so that a test
 * can change backend, answers and network beforehand. Its own Until also records the download
 * messages, from which the file counts are read.
 */
#include <csignal>
#include <regex>

#include <gtest/gtest.h>
#include <sys/resource.h>

#include "app/InitializationState.h"
#include "assets/AssetCatalog.h"
#include "base/Files.h"
#include "base/Preferences.h"
#include "engine/Scenes.h"
#include "engine/content/BundleCache.h"
#include "engine/device/Device.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "localserver/accounts/Accounts.h"
#include "match/protocol/CheatService.pb.h"
#include "match/session/GameNetworkManager.h"
#include "services/features/progress/Profile.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/app/Town.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

namespace {

using Texts = std::vector<std::string>;

// The first bundle is fetched before a new player's game has started, the later one belongs to the
// rest. Tests count the requests to exactly these paths.
constexpr const char* FirstBundle = "/content/android/common000/avatars.bundle";
constexpr const char* LaterBundle = "/content/android/contentpack011/images/popupwindow.bundle";

// A phone on which nobody has played yet.
class StartTest : public testing::Test {
protected:
    // Has to be called before any other helper, since game is empty until then. What prepare
    // changes is in place when the start asks for it.
    void Start(std::function<void(TestGame&)> prepare = {}) {
        game.emplace(GameOptions{.IsNew = true, .IsPhone = true, .Prepare = std::move(prepare)});
    }
    void BeginAsNewPlayer() {
        game->Press("_firstTimeSignOnWin/_option2Button");
        AgreeToDocument();
    }
    void AgreeToDocument() {
        game->Press("LegalWin/_agreeToggle");
        game->Press("LegalWin/_confirmlBtn");
        game->Until([] { return !TestGame::Find("LegalWin"); });
    }
    // Tab leads from the name to the password and Return sends both. A failed ASSERT leaves only
    // this helper, and the test goes on after it.
    void LogIn(const char* username, const char* password) {
        ASSERT_TRUE(game->See("_loginWin"));
        game->Run(0.5);
        game->Type(username);
        game->PressKey(Key::Tab);
        game->Type(password);
        game->PressKey(Key::Return);
    }

    // Notes what the splash screen tells of downloads meanwhile.
    bool Until(const std::function<bool()>& isSo) {
        return game->Until([&] {
            auto tips = TestGame::Find("SplashWin/_tipsLbl");
            std::string text = tips ? tips->GetComponent<Label>()->Text() : "";
            if (text.starts_with(Localized("preloading.message")) && (progress.empty() || progress.back() != text))
                progress.push_back(text);
            // Asked after the text is noted, so the message on screen at the moment the condition
            // comes true is still recorded.
            return isSo();
        });
    }
    static bool HasStarted() {
        // The manager may not exist yet early in the start, so it is tested before its flag is
        // read.
        return !InitializationState::IsIniting() && SettingsManager::Instance() &&
               SettingsManager::Instance()->HasGameLoaded;
    }
    // 3 of "Downloading 3/12".
    int FilesDone() const {
        return progress.empty() ? 0 : std::stoi(progress.back().substr(progress.back().find_first_of("0123456789")));
    }
    // 12 of "Downloading 3/12". Unlike FilesDone, it needs at least one message in progress.
    int FilesToLoad() const { return std::stoi(progress.back().substr(progress.back().find('/') + 1)); }
    size_t TimesFetched(const char* path) { return game->Http.RequestsTo(path).size(); }

    std::optional<TestGame> game;
    Texts progress;
};

class FirstQuestions : public EverySize {};

}  // namespace

TEST_P(FirstQuestions, FitOnTheTitlePicture) {
    GameOptions options = GetParam().Options();
    options.IsNew = true;
    TestGame game(options);
    // The tips have to be gone before the first picture; when they are back, further down, the
    // loading has begun.
    EXPECT_TRUE(game.Until([] { return !TestGame::Find("SplashWin/_tipsLbl"); }));
    game.Look(std::string("Question") + GetParam().Name);
    game.Press("_firstTimeSignOnWin/_option2Button");
    game.Press("LegalWin/_agreeToggle");
    game.Look(std::string("Licence") + GetParam().Name);
    game.Press("LegalWin/_confirmlBtn");
    ASSERT_TRUE(game.See("SplashWin/_tipsLbl"));
    game.TakePicture(std::string("Loading") + GetParam().Name);
}
ON_EVERY_SIZE(FirstQuestions);

TEST_F(StartTest, NewPlayerGetsTheFirstThingsFirst) {
    Start();
    BeginAsNewPlayer();
    // Goes through the fixture's Until, not the game's, because the checks below need the recorded
    // messages.
    ASSERT_TRUE(Until(&HasStarted));
    ASSERT_FALSE(progress.empty());
    // The last message has to have counted to the end, as 12/12 would.
    EXPECT_EQ(FilesDone(), FilesToLoad());
    EXPECT_EQ(game->Http.RequestsTo("/Matching/rejoin").size(), 1u);
    EXPECT_EQ(TimesFetched(FirstBundle), 1u);
    // The game is already playable while the rest is still loading; the next line gives that rest
    // up to 300 seconds.
    EXPECT_FALSE(AssetCatalog::FullLoadComplete());
    EXPECT_TRUE(game->Until(&AssetCatalog::FullLoadComplete, 300));

    // Nothing has to be asked or downloaded again.
    progress.clear();
    ServicesManager::RebootApplication();
    // The new start has to be seen beginning. Otherwise HasStarted could still be true from the
    // start before, and the next wait would end at once.
    EXPECT_TRUE(game->Until(&InitializationState::IsIniting));
    ASSERT_TRUE(Until(&HasStarted));
    EXPECT_EQ(progress, Texts());
    EXPECT_EQ(TimesFetched(FirstBundle), 1u);
}

TEST(Start, KnownPlayerGetsEverythingOnANewDevice) {
    TestGame game({.IsPhone = true});
    // Unlike a new player, a known one has the later bundle too by the time the game is ready.
    EXPECT_EQ(game.Http.RequestsTo(LaterBundle).size(), 1u);
    game.Look("Menu");
}

TEST(Start, GivesNoMatchUpOfWhichTheBackendSaysNothing) {
    Town game;
    ASSERT_TRUE(game.StartMatch());
    // A copy of all handlers, because Answer changes the set and each round has to put the usual
    // one back.
    const HttpHandlers usual = game.Http.Handlers;
    for (int status : {0, 500}) {
        game.Http.Answer("GET", "/Matching/rejoin", {.Status = status});
        ServicesManager::RebootApplication();
        // The call leaves again for half a minute.
        ASSERT_TRUE(game.See("_genericBodyText", 40));
        EXPECT_TRUE(game.Reads("_genericBodyText", "error.generic.checkInternet", ""));
        // Has to come before the press, so that the repeated call gets a real answer and leads
        // back into the match that still runs.
        game.Http.Handlers = usual;
        game.Answer("_buttonConfirm");
        EXPECT_TRUE(game.Until([] { return Scenes::Active() == GameNetworkManager::MatchScene; }, 60));
    }
}

TEST(Start, TellsNothingOfAMatchThatThePlayerHasEndedElsewhere) {
    Town game;
    ASSERT_TRUE(game.StartMatch() && game.See("_endTurn"));
    ServicesManager::RebootApplication();
    // A second rejoin for the same account gives this visitor the player's own place in the match,
    // as if on another device, while the game is still starting.
    Visitor there(game.CallAs(game.Ouid, EndpointType::Matching, "rejoin", {})["gameReadyPlayerClient"]);
    ASSERT_TRUE(game.Until([&] {
        // The visitor only moves on when it is given a turn, so each check of the wait plays one.
        there.Play();
        return !there.Welcomes.empty();
    }));
    there.EndMatch(there.Id());
    // Waits for either outcome, so that a wrong dialog ends the wait at once and is then caught by
    // the check below.
    EXPECT_TRUE(game.Until([&] {
        there.Play();
        return Journey::HasDialog() || game.CurrentState() == "MainMenu";
    }));
    EXPECT_FALSE(Journey::HasDialog());
}

TEST(Start, TellsWhatBecameOfTheLastMatch) {
    Town game;
    game.AnswerOnce("/Matching/rejoin", {.Body = R"({"hasMissedEnd": true})"});
    ServicesManager::RebootApplication();
    EXPECT_TRUE(game.Reads("_genericTopBodyText", "matchError.decided"));
    game.Answer("_buttonConfirm");

    // It went with its backend, once after the connection was lost, and once after the client was closed.
    for (bool isClosed : {false, true}) {
        ASSERT_TRUE(game.Reach("MainMenu") && game.StartMatch());
        // An empty object tells of no match at all, unlike hasMissedEnd above, and so leads to
        // another text. It has to be set before the start or the interruption that sets off the
        // call.
        game.AnswerOnce("/Matching/rejoin", {.Body = "{}"});
        if (isClosed) {
            ServicesManager::RebootApplication();
        } else {
            GameNetworkManager::Instance()->InterruptMatch();
            // This confirms the dialog about the interruption; the one about the lost match comes
            // after it.
            game.Answer("_buttonConfirm");
        }
        EXPECT_TRUE(game.Reads("_genericTopBodyText", "matchError.message"));
        game.Answer("_buttonConfirm");
    }
    EXPECT_TRUE(game.Reach("MainMenu"));
}

TEST(Start, WhoClosedTheGameDuringTheLastBlowLearnsTheResultAndGetsTheReward) {
    Town game({.IsTester = true});
    ASSERT_TRUE(game.StartMatch() && game.See("_endTurn"));
    // Taken before the blow, as the reward is measured against it.
    const int32_t experience = game.Services().Profile->ProfileDescription().xp;
    CcgCheat::CheatRequest blow;
    blow.set_type(CcgCheat::FORCE_LOSE);
    blow.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(blow);
    // The game may restart only after the backend has booked the loss; before that, rejoin could
    // still find the match running.
    ASSERT_TRUE(game.Until([&] { return game.Backend.AccountOf(game.Ouid).stats.contains("losses"); }));
    ServicesManager::RebootApplication();
    EXPECT_TRUE(game.Reads("_genericTopBodyText", "matchError.lost"));
    game.Answer("_buttonConfirm");
    ASSERT_TRUE(game.Reach("MainMenu"));
    // The new profile may arrive after the menu has opened, so the experience is waited for.
    EXPECT_TRUE(game.Until([&] { return game.Services().Profile->ProfileDescription().xp > experience; }));
}

TEST_F(StartTest, NoGameBeginsWithoutItsListsAndRules) {
    Start();
    const HttpHandlers usual = game->Http.Handlers;
    for (const char* path : {"versions.json", "android", "appbase/localization/text/en_us.bundle",
                             "appbase/gameconfiguration/bin.bundle", "common000/cards.bundle"}) {
        // Files kept from the round before would hide the failure, so each round has to download
        // anew.
        BundleCache::RemoveAll();
        game->Http.Answer("GET", std::string("/content/android/") + path, {.Status = 503});
        // The first question is put only to a round that finds it open. The others go on from the
        // retry pressed at the end of the round before.
        if (TestGame::Find("_firstTimeSignOnWin"))
            BeginAsNewPlayer();
        auto mayRetry = [] {
            auto button = TestGame::Find("_buttonConfirm");
            auto caption = button ? button->GetComponentInChildren<Label>() : nullptr;
            // The text has to match exactly: while the button counts down it carries a number, as
            // in "(3)", and takes no press yet.
            return caption && caption->Text() == Localized("options.buttons.retry");
        };
        // A bundle that can't be downloaded has a dialog of its own before.
        if (std::string_view(path).ends_with(".bundle"))
            game->Press("_buttonConfirm");
        ASSERT_TRUE(game->Until(mayRetry, 300)) << path;
        game->Look("StartWithout_" + Files::NameOf(path));
        game->Run(30);
        EXPECT_TRUE(mayRetry()) << "nothing goes on behind it";
        game->TakeErrors();
        // The usual answers return before the retry is pressed, so only the path of this round can
        // stop the start.
        game->Http.Handlers = usual;
        game->Press("_buttonConfirm");
        EXPECT_TRUE(game->Until([&] { return !mayRetry(); }));
    }
    EXPECT_TRUE(Until(&HasStarted));
}

TEST_F(StartTest, AFullPhoneIsNotSentToItsConnection) {
    Start();
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // A write beyond the limit raises this signal, which would end the process by default.
    // Ignored, it lets the write fail with an error that the game can report.
    std::signal(SIGXFSZ, SIG_IGN);
    // No file may have more bytes: enough for settings, not for the list of bundles.
    const rlimit full{10'000, before.rlim_max};
    // Only the soft limit is lowered. The hard one stays as it was, so the process may raise the
    // soft one again.
    setrlimit(RLIMIT_FSIZE, &full);
    BeginAsNewPlayer();
    const bool isTold = game->See("_genericBodyText", 90);
    const std::string told = game->TextOf("_genericBodyText");
    // Restored before the ASSERT, which could leave the test with the limit still in force for the
    // whole process.
    setrlimit(RLIMIT_FSIZE, &before);
    ASSERT_TRUE(isTold);
    EXPECT_EQ(told, Localized("error.generic.diskFull", ""));
    game->TakeErrors();
}

TEST_F(StartTest, SilenceIsToldAndWaitedFor) {
    Start();
    constexpr double Never = 1e9;
    // Only the first request is left hanging, so the client's own timeout has to end it, and the
    // press below meets the usual answer.
    game->AnswerOnce("/content/android/android", {.Delay = Never});
    BeginAsNewPlayer();
    ASSERT_TRUE(game->See("_genericBodyText", 90));
    EXPECT_EQ(game->TextOf("_genericBodyText"), Localized("error.generic.checkInternet", "Timeout"));
    game->Press("_buttonConfirm");
    EXPECT_TRUE(Until(&HasStarted));
    game->TakeErrors();
}

TEST_F(StartTest, LargeDownloadIsAskedForAndADamagedOneReported) {
    Start([](TestGame& game) {
        // The list says 200 MB of one file: enough to ask about, and more than there is of it.
        std::string versions = *Files::Read(Files::Join(Files::ContentFolder(), "bundles/android/versions.json"));
        // Not "$1", as digits follow.
        const std::string kept = "$01", bytes = "209715200";
        // The group runs from the bundle's name to its size and can't pass a closing brace, so
        // only the digits of this one entry are replaced.
        std::regex size(R"re(("common000/story.bundle"[^}]*"FileSize": )\d+)re");
        game.Http.Answer("GET", "/content/android/versions.json",
                         {.Body = std::regex_replace(versions, size, kept + bytes)});
        Device::SetNetwork(NetworkKind::Carrier);
    });
    BeginAsNewPlayer();
    std::smatch megabytes;
    const std::string question = game->TextOf("_genericBodyText");
    // 209715200 bytes are 200 times 1024 times 1024. Other files add to that, so any number from
    // 200 to 299 is taken and then put into the expected sentence.
    ASSERT_TRUE(std::regex_search(question, megabytes, std::regex(R"(\b2\d\d\b)"))) << question;
    EXPECT_EQ(question, FormatLocalized(Localized("carrierData.download.body"), megabytes.str()));
    EXPECT_TRUE(TestGame::Find("_downloadWarning"));

    game->Press("_buttonConfirm");
    // The question and the error use the same label, so the first has to be gone before the second
    // is read.
    ASSERT_TRUE(game->Until([] { return !TestGame::Find("_genericBodyText"); }));
    const std::string error = Localized("assetBundles.downloadError");
    // The text has a place for a detail at {0}, so only the part before it is compared.
    EXPECT_TRUE(game->TextOf("_genericBodyText").starts_with(error.substr(0, error.find("{0}"))));
    EXPECT_FALSE(TestGame::Find("_downloadWarning"));
    EXPECT_TRUE(Until(&HasStarted));
    // The rest would cost money.
    game->Run(1);
    EXPECT_EQ(TimesFetched(LaterBundle), 0u);
    for (const std::string& logged : game->TakeErrors())
        EXPECT_NE(logged.find("story.bundle"), std::string::npos) << logged;
}

TEST_F(StartTest, KnownPlayerSignsInAndIsAskedAgainAfterLoggingOut) {
    Start([](TestGame& game) { game.AddPlayer("Mia"); });
    game->Press("_firstTimeSignOnWin/_option1Button");
    LogIn("mia", "secret12");
    EXPECT_EQ(game->TextOf("_genericTopBodyText"), Localized("Error.Accounts.InvalidLoginOrPassword"));
    game->Press("_buttonConfirm");
    // Try again.
    game->Press("_firstTimeSignOnWin/_option2Button");
    // The name is found in small letters too, but the password has to match in case: "secret12"
    // was refused above.
    LogIn("mia", "Secret12");
    EXPECT_TRUE(game->Reach("MainMenu"));
    EXPECT_FALSE(game->HasLogged("Secret12"));

    ServicesManager::LogOutOfApplication();
    game->Press("_firstTimeSignOnWin/_option1Button");
    EXPECT_FALSE(TestGame::Find("_loginWin/_cancelBtn"));
    LogIn("mia", "secret12");
    game->Press("_buttonConfirm");
    // After a failed login the second button tries again, while this one gives up and leads back
    // to the first question.
    game->Press("_firstTimeSignOnWin/_option1Button");
    EXPECT_TRUE(game->Until([] { return !TestGame::Find("_loginWin") && TestGame::Find("_firstTimeSignOnWin"); }));
}

TEST(Start, FailedDownloadBringsTheOldLanguageBack) {
    TestGame game({.IsPhone = true});
    const LocalizedLanguage before = LocalizationManager::CurrentLanguage();
    std::string served = Files::Join(Files::ContentFolder(), "bundles");
    for (const std::string& file : Files::List(served)) {
        // Cuts off the local folder, so that "bundles/android/x" is refused as
        // "/content/android/x".
        if (file.find("ru_ru") != std::string::npos)
            game.Http.Answer("GET", "/content" + file.substr(served.size()), {.Status = 404});
    }
    // Copies that are already on the device would let the change succeed without a download.
    for (const std::string& file : Files::List(Files::PersistentFolder())) {
        if (file.find("ru_ru") != std::string::npos)
            Files::Delete(file);
    }
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Until([] { return !SceneObject::FindAll<Dropdown>().empty(); }));
    auto languages = SceneObject::FindAll<Dropdown>()[0];
    languages->SetValue(static_cast<int>(LocalizedLanguage::ru_RU));
    game.Press("_buttonConfirm");
    // The question about the change has to close first, as the error appears in the same label.
    ASSERT_TRUE(game.Until([] { return !TestGame::Find("_genericBodyText"); }));
    EXPECT_TRUE(game.See("_genericBodyText"));
    EXPECT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
    // Nothing starts anew.
    game.Run(1);
    EXPECT_TRUE(TestGame::Find("_genericBodyText"));
    EXPECT_EQ(LocalizationManager::CurrentLanguage(), before);
    // The stored choice has to be the old one too, or the next start would try the missing
    // language. The default of -1 would reveal that nothing was stored.
    EXPECT_EQ(Preferences::GetInt("CurrentLanguage", -1), static_cast<int>(before));
    for (const std::string& error : game.TakeErrors())
        EXPECT_TRUE(std::regex_search(error, std::regex("ru_ru|404", std::regex::icase))) << error;
}
