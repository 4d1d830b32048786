/*
 * Plays a guest who registers an account or links an existing one, by clicks and typed keys
 * against a local backend, and checks the windows, the calls that went out and the backend's
 * account. The fixture signs on and opens the window before each test. From there a test fills the
 * form, goes on to the terms and confirms, or takes the Link tab, logs in and may meet the
 * conflict window. Helpers look parts up again on each call, so they follow what the window shows
 * at that moment. Nearly every press is followed by client.Run, which gives the window time to
 * react before the next look.
 */
#include "localserver/accounts/Accounts.h"

#include <gtest/gtest.h>

#include "app/prompts/AccountLinkingConflictWin.h"
#include "app/prompts/AccountRegistrationPrompts.h"
#include "app/prompts/AccountRegistrationWin.h"
#include "engine/Scenes.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "localserver/accounts/Sessions.h"
#include "services/core/PubSub.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/display/LongScroll.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/ServiceDialogs.h"

namespace {

// Paths below _createAccountForm. Write puts that prefix in front, and Part adds the way down to
// the Create panel.
constexpr const char* Username = "Names/Username/_createUsernameInput";
constexpr const char* Email = "Names/Email/_createEmailInput";
constexpr const char* Password = "Secrets/Password/_createPwdInput";
constexpr const char* SecretAnswer = "Question/Answer/_createSecurityAnswerInput";

// A guest with the registration window.
class AccountsTest : public TestWindows<ClientWithBackend> {
protected:
    // Sign-on comes before the window, since what is registered here is the account of a guest who
    // is already signed on. The ProfileChoice handler has to be set before a login to a used
    // account, as PlayerChoosesWhichProgressStays expects its conflict window.
    AccountsTest() {
        client.SignOn();
        auto& handlers = *ServicesManager::Handlers;
        handlers.ProfileChoice = &AccountLinkingConflictWin::ProfileChoiceHandler;
        AccountRegistrationWin::Create([](AccountRegistrationWin& window) { window.Show(); });
        // The window arrives through a callback, so half a second passes before a test looks for
        // its parts.
        client.Run(0.5);
    }
    // Empty once the window is closed, which tests use as their check. Part goes through the
    // result without asking, so it needs an open window.
    static Ref<SceneObject> Window() { return Manager().GetWindow("AccountRegistrationWin"); }
    static Ref<SceneObject> Part(const std::string& path) {
        return Window()->FindChild("_sizingTransform/Panels/Create/" + path);
    }
    // The click gives the field the focus, and Return ends the writing. Without Return the next
    // button would stay disabled, as GuestRegisters shows, and CanGoOn would say nothing about the
    // text.
    void Write(const char* field, const char* text) {
        auto input = Part(std::string("_createAccountForm/") + field);
        client.Click(input);
        // Emptied first, so that a second Write to the same field replaces the text:
        // FormTellsWhatIsWrong writes "tom" and then "Mia" into one field.
        input->GetComponent<TextField>()->SetText("");
        client.Type(text);
        client.PressKey(Key::Return);
        client.Run(0.2);
    }
    // These values pass all checks of the form, some just barely: "Mia" has the least 3
    // characters, "Secret12" the least 8 and doesn't contain the name, "Rex!" has the least 4.
    void FillForm() {
        for (auto [field, text] :
             {std::pair(Username, "Mia"), {Email, "a@b.de"}, {Password, "Secret12"}, {SecretAnswer, "Rex!"}})
            Write(field, text);
    }
    static bool CanGoOn() {
        return Part("_createAccountForm/Buttons/_createNextButton")->GetComponent<::Button>()->IsInteractable();
    }
    // Takes a path below the Create panel and leaves half a second for the page to change. Where
    // two presses have to follow each other without a pause, tests call client.Click themselves.
    void Click(const std::string& path) {
        client.Click(Part(path));
        client.Run(0.5);
    }
    // Types without clicking a field, so it relies on the name field having the focus once the tab
    // is open. Tab leads on to the password and Return sends the login.
    void LinkTo(const char* username, const char* password) {
        client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Link"));
        client.Run(0.5);
        client.Type(username);
        client.PressKey(Key::Tab);
        client.Type(password);
        client.PressKey(Key::Return);
        client.Run(1);
    }
    // Whichever popup is found first, or nothing. Tests with this helper therefore expect at most
    // one dialog at a time.
    static Ref<UIPopupWindow> Dialog() {
        auto dialogs = SceneObject::FindAll<UIPopupWindow>();
        return dialogs.empty() ? nullptr : dialogs.front();
    }
    // Asks for the ouid that is signed on now. After a link to another account this is that
    // account and no longer the guest's.
    const LocalServer::Account& Account() {
        return client.Backend.AccountOf(ServicesManager::Instance()->AuthData()->ouid);
    }
};

}  // namespace

TEST_F(AccountsTest, GuestRegisters) {
    FillForm();
    // Puts the focus back into a field that is filled in correctly, so that the open writing alone
    // keeps the button disabled.
    client.Click(Part(std::string("_createAccountForm/") + SecretAnswer));
    client.Run(0.2);
    EXPECT_FALSE(CanGoOn()) << "while a field is written in";
    client.PressKey(Key::Return);
    client.Run(0.1);
    Click("_createAccountForm/Buttons/_createNextButton");
    const std::string create = "_createAccountTermsConfirm/Buttons/_createConfirmCreateAcctButton";
    Click(create);
    // Also when the press gets past the disabled button.
    Part(create)->GetComponent<::Button>()->OnClick();
    client.Run(0.5);
    // Neither the click nor the direct OnClick has sent anything: the agreement is asked for when
    // the press is handled, not just shown by the disabled button.
    EXPECT_EQ(client.Calls(EndpointType::Account, "orvoUpgradeAccount").size(), 0u);
    Click("_createAccountTermsConfirm/Agreement/_createConfirmTermsToggle");
    // Two presses with no time between them. The count of exactly 1 below shows that the second
    // one doesn't register again while the first is under way.
    client.Click(Part(create));
    client.Click(Part(create));
    client.Run(1);

    ASSERT_EQ(client.Calls(EndpointType::Account, "orvoUpgradeAccount").size(), 1u);
    JsonValue sent = client.Calls(EndpointType::Account, "orvoUpgradeAccount").front();
    // FillForm touches neither the country nor the question, so these are the values the form
    // begins with.
    EXPECT_EQ(sent["country"].AsText(), "US");
    EXPECT_EQ(sent["secret1Question"].AsInt(), 1);
    // The single toggle stands for all four documents, and each one's id has to go along.
    EXPECT_EQ(sent["legalDocumentIds"].Size(), 4u);
    EXPECT_EQ(Account().username, "Mia");
    EXPECT_EQ(client.TextOf(Dialog(), "_genericBodyText"),
              "Your account is ready. Your name and password bring you back to it.");
    EXPECT_FALSE(Window());
    // The password was typed and sent in this test, so this is the place to see that it doesn't
    // end up in the log.
    EXPECT_FALSE(client.HasLogged("Secret12"));
}

TEST_F(AccountsTest, ClosingAsksFirstOnBothTabs) {
    // Cancel has to come first: the second round needs the window to be still there. Only after
    // Confirm may both the dialog and the window be gone.
    for (const char* answer : {"_buttonCancel", "_buttonConfirm"}) {
        client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Link"));
        client.Run(0.5);
        client.Click(SceneObject::Find("_closeButton"));
        client.Run(0.5);
        ASSERT_TRUE(Dialog() && Window()) << answer;
        client.Click(SceneObject::Find(answer));
        client.Run(1);
    }
    EXPECT_FALSE(Dialog() || Window());
}

TEST_F(AccountsTest, FormTellsWhatIsWrong) {
    // Added before the form is filled in, so that the name is taken when "tom" is tried. The
    // different case shows that names are compared without regard to it.
    LocalServer::Accounts::Add(client.Backend, "Tom", "Secret12");
    FillForm();
    // One mistake: Wrong goes into Field, the part named Error appears with a message that starts
    // with Text, and Right makes the form complete again for the next case.
    struct Case {
        const char* Field;
        const char* Wrong;
        const char* Error;
        const char* Text;
        const char* Right;
    };
    // Each case breaks one rule. "m" is shorter than 3, "ab.de" has no @, and "XMia12345" is long
    // enough with 9 characters but contains "Mia". The name "Secret" is fine in itself, yet
    // "Secret12" contains it, so the error shows at the password although the name was changed.
    // "Rex" is one character short.
    for (const Case& c : {Case{Username, "tom", "_createUsernameErr", "Somebody has this name already.", "Mia"},
                          {Username, "m", "_createUsernameErr", "Use 3 to 20 letters and digits.", "Mia"},
                          {Email, "ab.de", "_createEmailErr", "This isn't an e-mail address.", "a@b.de"},
                          {Password, "XMia12345", "_createPwdErr", "8 characters or more", "Secret12"},
                          // The password must not contain the name.
                          {Username, "Secret", "_createPwdErr", "8 characters or more", "Mia"},
                          {SecretAnswer, "Rex", "_createSecurityAnswerErr", "Use at least 4 characters.", "Rex!"}}) {
        SCOPED_TRACE(c.Wrong);
        Write(c.Field, c.Wrong);
        EXPECT_FALSE(CanGoOn());
        EXPECT_TRUE(SceneObject::Find(c.Error));
        EXPECT_TRUE(client.TextOf(Window()->GetComponent<AccountRegistrationWin>(), c.Error).starts_with(c.Text));
        Write(c.Field, c.Right);
        EXPECT_TRUE(CanGoOn());
        // The error part must be gone and not just empty. This also keeps an old message from
        // satisfying the next case, as several cases share one error part.
        EXPECT_FALSE(SceneObject::Find(c.Error));
    }
}

TEST_F(AccountsTest, ARefusedRegistrationClosesTheForm) {
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    Click("_createAccountTermsConfirm/Agreement/_createConfirmTermsToggle");
    // The name is taken only after the form has accepted it, so the form can't notice and the
    // refusal comes from the backend's answer to the registration.
    LocalServer::Accounts::Add(client.Backend, "Mia", "Secret12");
    Click("_createAccountTermsConfirm/Buttons/_createConfirmCreateAcctButton");
    client.Run(1);
    EXPECT_EQ(client.Player.Seen.back(), "error UpgradeAccountUsernameTaken");
    EXPECT_FALSE(Window() || Dialog());
}

TEST_F(AccountsTest, MissingTermsAreToldAlsoToWhoHasGoneBack) {
    // Set before the terms page is opened. The answer takes 2 seconds, while the two clicks below
    // take about one, so the failure arrives when the player is back at the form.
    client.Http.Answer("POST", "/Account/orvoGetAllLegalDocuments", {.Status = 500, .Delay = 2});
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    Click("_createAccountTermsConfirm/Buttons/_createConfirmBackButton");
    EXPECT_FALSE(Dialog());
    // Goes past the 2 seconds of delay, so that the failed answer is in.
    client.Run(3);
    EXPECT_TRUE(Dialog());
    EXPECT_EQ(client.TakeErrors().size(), 1u);
    EXPECT_FALSE(Part("_createAccountTermsConfirm/Page/_loadingUi")->IsActiveSelf()) << "once nothing loads any more";
}

TEST_F(AccountsTest, TheTermsBeginWithTheLicenceAgainOnceTheWindowIsBack) {
    // Reads the toggle anew each time, because the window is switched off and on between the
    // presses.
    auto isOn = [](const char* tab) {
        return Part(std::string("_createAccountTermsConfirm/_termsTabNav/") + tab)->GetComponent<Toggle>()->IsOn();
    };
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    Click("_createAccountTermsConfirm/_termsTabNav/Privacy");
    client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Link"));
    client.Run(0.5);
    // As for a login that is refused after a while.
    Window()->SetActive(false);
    // Off and on again without closing: the same window has to start its terms afresh, though
    // Privacy was chosen before.
    Window()->SetActive(true);
    client.Run(0.5);
    client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Create"));
    client.Run(0.5);
    // Written in full again, so the test doesn't depend on whether the texts outlast the switch.
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    EXPECT_TRUE(isOn("Licence"));
    EXPECT_FALSE(isOn("Privacy"));
}

// As password managers write: everything at once.
TEST_F(AccountsTest, QuickKeysReachTheFieldBehindTheTab) {
    client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Link"));
    client.Run(0.5);
    // All four events wait in the queue before any time passes. The focus has to move at the Tab
    // within the batch; if it moved later, "Secret12" would land in the name field behind "Mia".
    InputEvents::Add({.Kind = InputKind::Written, .Text = "Mia"});
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = Key::Tab});
    InputEvents::Add({.Kind = InputKind::KeyUp, .Key = Key::Tab});
    InputEvents::Add({.Kind = InputKind::Written, .Text = "Secret12"});
    client.Run(0.1);
    EXPECT_EQ(SceneObject::Find("_unameInput")->GetComponent<TextField>()->Text(), "Mia");
    EXPECT_EQ(SceneObject::Find("_pwdInput")->GetComponent<TextField>()->Text(), "Secret12");
}

TEST_F(AccountsTest, TheEyeShowsThePasswordWhileItIsWritten) {
    client.Click(Window()->FindChild("_sizingTransform/_registrationTabNav/Link"));
    client.Run(0.5);
    client.PressKey(Key::Tab);
    client.Type("Secret12");
    auto password = SceneObject::Find("_pwdInput")->GetComponent<TextField>();
    const Ref<SceneObject> eye = password->Object().FindChild("Eye");
    // The press on the eye must leave the focus and the caret where they were: the "3" typed next
    // has to follow "Secret12".
    client.Click(eye);
    EXPECT_FALSE(password->IsSecret());
    client.Type("3");
    EXPECT_EQ(password->Text(), "Secret123");
    client.Click(eye);
    EXPECT_TRUE(password->IsSecret());
}

TEST_F(AccountsTest, OtherCountryNeedsAnotherAgreement) {
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    // Kept across the change of pages, since the same toggle is looked at again after the way back
    // and forth.
    auto agreement = Part("_createAccountTermsConfirm/Agreement/_createConfirmTermsToggle")->GetComponent<Toggle>();
    client.Click(agreement);
    Click("_createAccountTermsConfirm/Buttons/_createConfirmBackButton");
    // Another entry than the one the form begins with. The agreement was given to the first
    // country's documents, so it must not count for these.
    Part("_createAccountForm/Secrets/Country/_createCountryDropdown")->GetComponent<Dropdown>()->SetValue(3);

    Click("_createAccountForm/Buttons/_createNextButton");
    EXPECT_FALSE(agreement->IsOn());
}

TEST_F(AccountsTest, NothingLoadsForACountryWithoutALicenceAgreement) {
    // The only document is of type PP, with no licence among them. The page must show its text
    // area without waiting for a licence that doesn't come.
    client.Http.Answer("POST", "/Account/orvoGetAllLegalDocuments",
                       {.Body = R"({"items": [{"doctype": "PP", "id": 7, "url": "http://any/documents/PP"}]})"});
    FillForm();
    Click("_createAccountForm/Buttons/_createNextButton");
    EXPECT_TRUE(SceneObject::Find("_termsLongScroll"));
    EXPECT_FALSE(SceneObject::Find("_loadingUi"));
}

TEST_F(AccountsTest, PlayerChoosesWhichProgressStays) {
    std::string mia = LocalServer::Accounts::Add(client.Backend, "Mia", "Secret12");
    LocalServer::Account& account = client.Backend.ChangeAccount(mia);
    // There is only a choice when the account was used before.
    account.sessions.emplace_back();
    account.selected["avatar"] = "hillfolk_smith";
    for (ServiceEnum service : {ServiceEnum::Profile, ServiceEnum::GenericInventory})
        ServicesManager::Instance()->RefreshService(service);
    // A refused login comes first. The loop below then types without clicking, so it also shows
    // that the login form is ready for another try.
    LinkTo("mia", "wrong");
    EXPECT_EQ(client.Player.Seen.back(), "error OrvoAuthInvalidLoginCredentials");

    // Cancels in the first round and confirms in the second, so cancelling has to lead back to a
    // login that works. The name is written "mia" though the account is "Mia".
    for (bool cancels : {true, false}) {
        client.Run(0.5);
        client.Type("mia");
        client.PressKey(Key::Tab);
        client.Type("Secret12");
        client.PressKey(Key::Return);
        client.Run(1);
        auto conflict = Manager().GetWindow("AccountLinkingConflictWin");
        ASSERT_TRUE(conflict);
        EXPECT_EQ(client.TextOf(conflict->FindChild("Frame/_tabGroup/_choice2_Widget")->GetComponent<Toggle>(),
                                "_profileNameLbl"),
                  "Mia");
        auto confirm = conflict->FindChild("Frame/Buttons/_confirmBtn")->GetComponent<::Button>();
        // Nothing is chosen yet, and the player must not confirm by accident. The press on
        // _choice1_Widget enables the button.
        EXPECT_FALSE(confirm->IsInteractable());
        // _choice2_Widget carries the name Mia, the account logged in to, so this picks the other
        // side and makes a transfer necessary.
        client.Click(conflict->FindChild("Frame/_tabGroup/_choice1_Widget"));
        client.Click(conflict->FindChild(cancels ? "Frame/Buttons/_cancelBtn" : "Frame/Buttons/_confirmBtn"));
        client.Run(1);
        EXPECT_EQ(client.Calls(EndpointType::Account, "orvoTransfer_Phase1").size(), cancels ? 0u : 1u);
    }
    EXPECT_EQ(Account().username, "Mia");
    EXPECT_FALSE(Window());
}

TEST_F(AccountsTest, WarningCanBeSwitchedOff) {
    using enum AccountRegistrationPrompts::RegistrationPromptType;
    // Copied straight from its template onto the canvas, so the prompts are tested without going
    // through the registration window.
    auto prompts = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("AccountRegistrationPrompts"),
                                     Manager().GetCanvasTransform().Get())
                       ->GetComponent<AccountRegistrationPrompts>();
    int goesOn = 0;
    // Waits before the press as well, because each prompt has only just been shown.
    auto press = [&](const char* path) {
        client.Run(0.5);
        client.Click(prompts->Object().FindChild(path));
        client.Run(0.5);
    };
    prompts->Show(Warning, [&] { goesOn++; });
    press("_warningWin/_dontShowAgainToggle");
    press("_warningWin/Buttons/_warningSignUpLaterButton");
    EXPECT_EQ(goesOn, 1);
    EXPECT_FALSE(prompts->Object().IsActive());
    EXPECT_TRUE(SettingsManager::Instance()->GetSettings()._dontShowRegistrationWarningPrompt);

    int signsUp = 0;
    // Signing up has its own event. The callback given to Show is for going on without it, so
    // goesOn stays at 1 below while signsUp becomes 1.
    prompts->OnSignUpNowPressed.Add([&] { signsUp++; });
    prompts->Show(Incentives, [&] { goesOn++; });
    press("_incentivesWin/Buttons/_incentivesSignUpNowButton");
    EXPECT_EQ(goesOn, 1);
    EXPECT_EQ(signsUp, 1);
}
