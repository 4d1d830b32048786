/*
 * Shows the popup with the words and picture of each kind of question, and checks that a phone
 * with an outdated build is sent to its store and still has a button afterwards. The first test
 * goes through a table above the main menu: it turns the keys of a row into texts, shows the
 * popup, takes a look and hides it before the next row. The second raises the error directly at
 * the handler and follows the button.
 */
#include <gtest/gtest.h>

#include "engine/device/Browser.h"
#include "tests/support/app/TestGame.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// Their words fit below each picture, and on paper.
TEST(Dialogs, HaveAPictureForEachKindOfQuestion) {
    using enum UIPopupWindow::GenericImageType;
    TestGame game;
    ASSERT_TRUE(game.Reach("MainMenu"));
    // Rows that end early, such as FinishDeck, ask with yes and no. A nullptr for Cancel, as in
    // Usual, becomes an empty label.
    const struct {
        const char* Name;
        UIPopupWindow::GenericImageType Image;
        const char *Title, *TopBody, *Body;
        const char *Confirm = "common.dialog.yes", *Cancel = "common.dialog.no", *Value = "";
    } rows[] = {
        {"Concede", Concede, "concedeMatch.confirm.title", "", "concedeMatch.confirm.message",
         "options.buttons.concede", "common.dialog.cancel"},
        {"DeleteDeck", DeleteDeck, "deckbuilder.ui.deleteDeck.header", "", "deckbuilder.ui.deleteDeck.body",
         "common.dialog.yes", "common.dialog.no", "Kettle Charge"},
        {"FinishDeck", FinishDeck, "deckbuilder.finishdeckprompt.header", "", "deckbuilder.finishdeckprompt.body"},
        {"InvalidDeck", InvalidDeck, "deckbuilder.ui.saveDeck.invalid.header", "",
         "com.gorsefendigital.deck.core.3ColorDeckFail"},
        {"ReplaceQuest", ReplaceQuest, "quests.dismiss.confirm.title", "quests.dismiss.confirm.message", ""},
        {"ResignFromArena", ResignFromArena, "adventure.resign.confirm.title", "adventure.resign.confirm.message", ""},
        {"ExitGame", ExitGame, "exitApplication.confirm.title", "exitApplication.confirm.message", "",
         "common.dialog.ok", "common.dialog.cancel"},
        {"DownloadRequired", DownloadRequired, "carrierData.download.title", "carrierData.download.topBody",
         "carrierData.download.body", "carrierData.downloadAccept", nullptr, "340"},
        {"SomethingWentWrong", SomethingWentWrong, nullptr, "error.generic.checkServerStatus", "",
         "options.buttons.retry", "common.dialog.reboot"},
        {"Reward", RewardAvailable, "brisel.adventure.rewards.title", "entitlementsAwarded.notification", "",
         "loginReward.claimButton", nullptr},
        {"Pelloran", Pelloran, "brisel.adventure.rewards.title", "entitlementsAwarded.notification", "",
         "loginReward.claimButton", nullptr},
        {"Usual", Default, "quests.dismiss.error.title", "", "quests.dismiss.error.message", "common.dialog.ok",
         nullptr},
        {"Countdown", NoImage, "display.settings.title", "display.settings.doyouwant.text",
         "display.settings.revert.text", "display.settings.keepchanges", "display.settings.revert"},
        {"Paper", NoImage, "retryMatch.confirm.title", "retryMatch.confirm.message", "", "common.dialog.ok",
         "common.dialog.cancel"},
    };
    // A null key and an empty one both give an empty text, without a lookup.
    auto text = [](const char* key) { return key && *key ? Localized(key) : ""; };
    for (const auto& row : rows) {
        Ref<UIPopupWindow> dialog = WinManager::Instance()->Popup();
        // The body is also formatted with the Value of the row, which gives DeleteDeck the name of
        // a deck to put in; rows without one pass an empty string.
        dialog->Show({.TitleText = text(row.Title),
                      .TopBodyText = text(row.TopBody),
                      .BodyText = FormatLocalized(text(row.Body), std::string(row.Value)),
                      .ImageType = row.Image,
                      .ConfirmBtnText = text(row.Confirm),
                      .CancelBtnText = text(row.Cancel)});
        // The string_view makes this a comparison of the letters, where two plain pointers would
        // be compared by address. Only this row has a progress running, and nothing happens at its
        // end.
        if (row.Name == std::string_view("Countdown"))
            dialog->StartProgressQuorrin(10, [] {});
        // Time for the dialog to come before the look; the 0.4 seconds below let it go before the
        // next row uses the popup.
        game.Run(0.6);
        // The name of the row becomes part of the name of the look, such as DialogConcede, so two
        // rows must not share one.
        game.Look(std::string("Dialog") + row.Name);
        dialog->Hide();
        game.Run(0.4);
    }
}

TEST(Dialogs, AnOutdatedPhoneIsLedToItsStore) {
    TestGame game({.IsPhone = true});
    ASSERT_TRUE(game.Reach("MainMenu"));
    // Handed straight to the error handler, so no call to the backend has to fail for it.
    ServicesManager::Handlers->Error(ResultCode::InvalidBuildComponent, "", 0, false, [] {});
    game.Press("_buttonConfirm");
    EXPECT_EQ(Browser::LastAddress(), "market://details?id=client.cards");
    game.Run(1);
    // The button was pressed a second ago. Whoever comes back from the store without an update
    // must find it again.
    EXPECT_TRUE(game.Find("_buttonConfirm")) << "there is no way on";
}
