/*
 * Checks the dialogs that services raise over the running game: errors, retries, logging out and a
 * session that ends. The tests cause each case by a direct call or a scripted HTTP answer, then
 * read and press the dialogs as a player would. Errors that a test provokes are taken at its end
 * with TakeErrors.
 */
#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/ServicesManager.h"
#include "services/core/dialogs/DefaultDisconnectHandler.h"
#include "services/features/collection/Inventory.h"
#include "tests/support/app/Journey.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using namespace Journey;

TEST(ServicePrompts, AreTheGamesOwnOnTheBoardToo) {
    TestGame game;
    Scenes::Load("QRGameBoard");
    ASSERT_TRUE(game.Until([] { return Scenes::Active() == "QRGameBoard"; }));
    ShowError(ResultCode::InternalError, "anywhere");
    EXPECT_TRUE(game.See("_genericTopBodyText"));
    EXPECT_EQ(game.TextOf("_genericTopBodyText"), "InternalError");
}

TEST(ServicePrompts, ARetryCountsDownBeforeItTakesAPress) {
    TestGame game;
    const std::string retry = Localized("options.buttons.retry");
    int tries = 0;
    AskToRetry(ResultCode::HTTPError, "anywhere", [&] { tries++; });
    // Half a second puts each reading between two changes: (3) is read at 0.5 seconds, (2) at 1.5,
    // (1) at 2.5, and at 3.5 the number is gone.
    game.Run(0.5);
    for (const char* seconds : {" (3)", " (2)", " (1)"}) {
        EXPECT_EQ(game.TextOf("_buttonConfirm"), retry + seconds);
        game.PressKey(Key::Return);
        game.Run(1);
    }
    EXPECT_EQ(game.TextOf("_buttonConfirm"), retry);
    EXPECT_EQ(tries, 0);
    game.PressKey(Key::Return);
    game.Run(1);
    EXPECT_EQ(tries, 1);
}

TEST(ServicePrompts, ALogOutShowsThatItWaits) {
    TestGame game;
    // The delay keeps the log out waiting long enough to see the loading screen; the failure then
    // brings a dialog instead of a new session.
    game.AnswerOnce("/Account/deleteDeviceIdMap", {.Status = 500, .Delay = 5});
    PressAll(game, {"_optionsBtn", "Logout", "_buttonConfirm"});
    EXPECT_TRUE(game.Until([] { return LoadingScreenManager::Instance()->IsShown(); }));
    EXPECT_GT(LoadingScreenManager::Instance()->Object().SiblingIndex(), game.Find("OptionsWin")->SiblingIndex());
    EXPECT_TRUE(game.Until(&HasDialog));
    game.Press("_buttonConfirm");
    // The options have stayed open behind it.
    EXPECT_TRUE(game.Press("Logout") && game.Until(&HasDialog));
}

TEST(ServicePrompts, ALateCallOfTheLastSessionEndsNoNewOne) {
    TestGame game;
    for (const auto& [card, type] : game.Services().Inventory->CardTypeLookup())
        type->MarkSeen(false);
    // With a delay of 1e9 seconds the call is still open when its session ends.
    game.AnswerOnce("/Inventory/setSeens", {.Status = 0, .Delay = 1e9});
    ServicesManager::LogOutOfApplication();
    game.Run(6);
    // Proves that the call was really sent; without it, the lack of a dialog would say nothing.
    EXPECT_FALSE(game.Http.RequestsTo("/Inventory/setSeens").empty());
    EXPECT_FALSE(DefaultDisconnectHandler::IsActive() || HasDialog());
    game.TakeErrors();
}

TEST(ServicePrompts, ALogOutIsOfferedToAccountsWhileTheirSessionLasts) {
    using enum OptionsData::Option;
    // Asks for the set at each call, because it changes with the account. The set must have at
    // least three options.
    auto endOfOptions = [] {
        const auto options = OptionsData::GetOptionSet(OptionsData::OptionSet::MAIN_MENU_OPTIONS);
        return OptionsData::Options(options.end() - 3, options.end());
    };
    TestGame game;
    EXPECT_EQ(endOfOptions(), (OptionsData::Options{Divider, Logout, EmptyDivider}));
    const Ptr<AuthData> account = game.Services().AuthData();
    account->isAnonymousAccount = true;
    EXPECT_EQ(std::ranges::count(endOfOptions(), Logout), 0);
    account->isAnonymousAccount = false;

    game.Press("_optionsBtn");
    ASSERT_TRUE(game.See("Logout"));
    game.Services().HandleDuplicateLogin();
    game.Run(1);
    // The first Escape closes the options that were opened during the session. The second opens
    // them anew, now without Logout.
    Escape(game);
    EXPECT_TRUE(IsGone(game, "OptionsWin"));
    Escape(game);
    EXPECT_TRUE(game.See("OptionsWin") && !game.Find("Logout"));
}

TEST(ServicePrompts, AFailureIsToldBesideWhatItsScreenSays) {
    TestGame game;
    ShowError(ResultCode::InternalError, "anywhere");
    TestGame::Services().AvailabilityManager.ReportFailedService(ServiceEnum::Rewards);
    // ShowError writes to the top label, so the service that was reported later is met first and
    // the error after it.
    for (const char* label : {"_genericBodyText", "_genericTopBodyText"}) {
        EXPECT_TRUE(game.See(label));
        game.Press("_buttonConfirm");
        game.Run(1);
    }
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 0);
    game.TakeErrors();
}
