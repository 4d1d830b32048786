/*
 * Plays through the options list, the settings window and the dialogs with clicks, keys and
 * waiting time, then reads windows, preferences, sound and screen to see what came of it.
 * OpenOptions has to come before OpenSettings, which clicks an entry of the list; Pick and Control
 * then reach into the settings, and Press answers whatever popup is open. Settings such as the
 * volume take effect at once and are taken back by cancelling, while a change of the picture waits
 * for the confirm button and then for a second answer. Several tests use an OptionsController
 * directly and so need no start menu.
 */
#include "engine/content/ContentSource.h"
#include "engine/device/Browser.h"
#include "engine/device/Device.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/social/Presence.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Profile.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/ui/TestWindows.h"
#include "ui/WebPages.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/options/OptionsController.h"
#include "ui/settings/SettingsManager.h"

namespace {

using enum OptionsData::Option;
using OptionsData::Options;

// The language dropdown and the stored preference both hold a language as the number of its enum
// value.
constexpr int German = static_cast<int>(LocalizedLanguage::de_DE);

class OptionsTest : public TestWindows<> {
protected:
    static SettingsManager& Settings() { return *SettingsManager::Instance(); }
    static Ref<SceneObject> Window(const char* name) { return Manager().GetWindow(name); }
    static Ref<SceneObject> List() { return Window("OptionsWin")->FindChild("Frame/_layoutGroup"); }

    void OpenOptions() {
        client.Click(Find("Screen/StartMenu/_optionsButton"));
        // A failed ASSERT leaves this helper only; the test that called it goes on.
        ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWin"); }));
        client.Run(0.5);
    }
    // Goes by the exact caption in the current language and gives the first match, or null if
    // there is none. Entries without a caption are passed over.
    static Ref<SceneObject> FindOption(std::string_view text) {
        for (const Ref<SceneObject>& option : List()->Children()) {
            auto caption = option->FindChild("Caption");
            if (caption && caption->GetComponent<Label>()->Text() == text)
                return option;
        }
        return nullptr;
    }
    void OpenSettings() {
        client.Click(List()->FindChild("Settings"));
        ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("SettingsWin"); }));
        client.Run(0.5);
    }
    void Pick(const char* tab) { client.Click(Window("SettingsWin")->FindChild("_tabNavigation")->FindChild(tab)); }
    // Takes a path below Panels, such as "Audio/_masterVolumeSlider", and gives the first T at or
    // under that object. Inactive ones are included, so a control is found even while another tab
    // is showing.
    template <class T>
    Ref<T> Control(const char* path) {
        return Window("SettingsWin")
            ->FindChild("Panels")
            ->FindChild(path)
            ->GetComponentInChildren<T>(Inactive::Include);
    }
    // Presses a button of the dialog on top.
    void Press(const char* button) {
        for (const auto& popup : SceneObject::FindAll<UIPopupWindow>())
            client.Click(Button(popup, button));
        client.Run(0.5);
    }
    // Open settings count as a dialog too, so 1 can mean the settings themselves and 0 means that
    // they have closed as well.
    static size_t Dialogs() { return SceneObject::FindAll<UIPopupWindow>().size(); }
};

TEST_F(OptionsTest, VolumeIsHeardAtOnceAndCancelTakesItBack) {
    OpenOptions();
    OpenSettings();
    Pick("Audio");
    auto volume = Control<Slider>("Audio/_masterVolumeSlider");
    client.Drag(volume->Object().FindChild("Room/handle"), volume->Object().FindChild("Track"));
    volume->SetValue(0.9f);
    EXPECT_FLOAT_EQ(Sounds::Master().Volume, 0.9f);
    Press("_buttonCancel");
    EXPECT_FLOAT_EQ(Sounds::Master().Volume, 0.5f);
    EXPECT_TRUE(Manager().IsWindowVisible("OptionsWin"));

    OpenSettings();
    // The slider found before the window closed is still the one in use after it opens again, and
    // it shows the value that was restored.
    EXPECT_FLOAT_EQ(volume->Value(), 0.5f);
}

TEST_F(OptionsTest, ReturnSavesTheSettings) {
    OpenOptions();
    OpenSettings();
    Pick("Audio");
    client.Run(0.5);
    auto volume = Control<Slider>("Audio/_masterVolumeSlider");
    // A plain click on the handle must not move it: the volume is expected to be 0.5 still after
    // saving.
    client.Click(volume->Object().FindChild("Room/handle"));
    client.Click(Control<Toggle>("Audio/_muteMusicToggle"));
    client.PressKey(Key::Return);
    client.Run(0.5);
    EXPECT_EQ(Dialogs(), 0u);
    // Writing the preferences out and reading them back makes sure that the values come from what
    // was stored, not from what the manager still holds in memory.
    Preferences::SaveNow();
    Preferences::Reload();
    Settings().LoadSettings();
    EXPECT_TRUE(Settings().GetSettings().IsMusicMuted);
    EXPECT_FLOAT_EQ(Settings().GetSettings().MasterVolume, 0.5f);
}

TEST_F(OptionsTest, ReturnIsOnlyForTheListThatIsSelected) {
    OpenOptions();
    OpenSettings();
    // The first Return opens the selected dropdown and the second closes it. The settings stay
    // open both times, so neither press counted as their confirm button.
    for (const bool isOpen : {true, false}) {
        client.PressKey(Key::Return);
        client.Run(0.5);
        EXPECT_EQ(Control<Dropdown>("Video/_resolutionDropdownContainer")->IsOpen(), isOpen);
        EXPECT_EQ(Dialogs(), 1u);
    }
}

TEST_F(OptionsTest, TabLeadsToNothingBehindTheSettings) {
    // Stands beside the settings as something Tab could stray to; the names expected below would
    // then give way to "Behind".
    client.Add<::Button>("Behind", Find("Screen").Get())->Transform().SetLocalPosition({900, 0});
    OpenOptions();
    OpenSettings();
    Pick("Audio");
    client.Run(0.5);
    client.Click(Control<Slider>("Audio/_masterVolumeSlider")->Object().FindChild("Room/handle"));
    for (const char* next : {"_muteMasterVolumeToggle", "Slider", "_muteMusicToggle"}) {
        client.PressKey(Key::Tab);
        ASSERT_TRUE(Selection::Current()) << next;
        EXPECT_EQ(Selection::Current()->Name(), next);
    }
}

TEST_F(OptionsTest, NewPictureGoesUnlessThePlayerKeepsIt) {
    OpenOptions();
    // The round without an answer comes first because it ends in full screen again, which is where
    // the second round has to begin.
    for (bool keeps : {false, true}) {
        OpenSettings();
        client.Click(Control<Toggle>("Video/_runWindowedToggle"));
        // Changed along with the picture to show that the question covers the picture alone: this
        // one is stored in both rounds.
        Settings().SetIsMusicMuted(true);
        EXPECT_TRUE(Screen::IsFullScreen());
        Press("_buttonConfirm");
        EXPECT_FALSE(Screen::IsFullScreen());
        EXPECT_EQ(Dialogs(), 1u);
        // There are ten seconds to answer.
        client.Run(8);
        EXPECT_FALSE(Screen::IsFullScreen());
        // Press has let 0.5 seconds pass and the wait above 8, so 8.5 of the ten are gone and the
        // new picture still stands. Another 2.5 make 11, which is past the limit, and the old
        // picture comes back.
        if (keeps)
            Press("_buttonConfirm");
        else
            client.Run(2.5);
        EXPECT_EQ(Dialogs(), 0u);
        EXPECT_EQ(Screen::IsFullScreen(), !keeps);
        EXPECT_EQ(Preferences::GetInt("Screenmanager Is Fullscreen mode", 1), !keeps);
        EXPECT_EQ(Preferences::GetInt("IsMusicMuted", 0), 1) << "No part of the picture.";
    }
}

TEST_F(OptionsTest, AWindowThatFillsTheScreenKeepsItsSize) {
    Screen::SetResolution(1500, 800);
    OpenOptions();
    OpenSettings();
    client.Click(Control<Toggle>("Video/_runWindowedToggle"));
    Press("_buttonConfirm");
    // The same toggle that leads out of full screen in NewPictureGoesUnlessThePlayerKeepsIt is
    // expected to end in full screen here, with the width still at 1500.
    EXPECT_TRUE(Screen::IsFullScreen());
    EXPECT_EQ(Screen::Width(), 1500);
}

TEST_F(OptionsTest, SettingsLeaveTheDialogThatUsesTheirFrameAlone) {
    OpenOptions();
    OpenSettings();
    // The settings are shown and closed before the dialog is made, the order in which a frame can
    // pass from one to the other.
    Press("_buttonCancel");
    bool isAnswered = false;
    Ref<UIPopupWindow> dialog = Manager().Popup();
    dialog->SetConfirmCallback([&] { isAnswered = true; });
    dialog->Show({.Object = SceneObject::Make("Coins"), .ShowConfirmBtn = true});
    client.Run(0.5);
    // The options go, and come again in front of the dialog.
    for (int i = 0; i < 2; i++) {
        client.PressKey(Key::Escape);
        client.Run(0.5);
    }
    OpenSettings();
    Press("_buttonConfirm");
    // Confirming the settings closes them alone; the one popup left is the dialog with the coins.
    EXPECT_EQ(Dialogs(), 1u);
    // Puts away the options in front, so that the next press reaches the dialog and its callback.
    client.PressKey(Key::Escape);
    client.Run(0.5);
    Press("_buttonConfirm");
    EXPECT_TRUE(isAnswered);
}

TEST_F(OptionsTest, ArrowsLeadBackFromTheLastSetting) {
    struct Row {
        const char *Tab, *Last, *Above;
    };
    OpenOptions();
    OpenSettings();
    for (const Row& row : {Row{"_videoButton", "Video/_runWindowedToggle", "_qualityDropdown"},
                           {"Audio", "Audio/_playSoundInBackgroundToggle", "_muteMusicToggle"},
                           {"Preferences", "Preferences/_subtitlesToggle", "_useTouchInputToggle"}}) {
        Pick(row.Tab);
        client.Run(0.5);
        // Selecting moves the selection without a click, so the toggle keeps its value and only
        // the way up from it is tested.
        Control<Toggle>(row.Last)->Select();
        client.PressKey(Key::Up);
        ASSERT_TRUE(Selection::Current()) << row.Last;
        EXPECT_EQ(Selection::Current()->Name(), row.Above);
    }
}

TEST_F(OptionsTest, TypingGoesOnWhenADialogComesAfterTheSettings) {
    OpenOptions();
    OpenSettings();
    Press("_buttonCancel");
    auto field = client.Add<TextField>("Chat", Find("_dynamicUiRoot").Get());
    // The field takes the focus after the settings have closed. A dialog that opens later must not
    // take it away, or what the player types would be lost.
    field->Focus();
    Manager().Popup()->Show({.ConfirmBtnText = "Yes"});
    client.Run(0.5);
    EXPECT_TRUE(field->HasFocus());
}

// As when a match begins or ends.
TEST_F(OptionsTest, WhatWasChangedCountsWhenTheSceneEnds) {
    OpenOptions();
    OpenSettings();
    // Remembered because the two changes end differently: the volume stays at 0.1, while the
    // quality belongs to the picture, was not confirmed, and goes back to this value.
    const SettingsData::VideoQuality seen = Settings().GetSettings().Quality;
    Settings().SetMasterVolume(0.1f);
    Settings().SetQuality(SettingsData::VideoQuality::Low);
    LoadScene();
    Preferences::SaveNow();
    Preferences::Reload();
    Settings().LoadSettings();
    EXPECT_FLOAT_EQ(Settings().GetSettings().MasterVolume, 0.1f);
    EXPECT_EQ(Settings().GetSettings().Quality, seen);
}

TEST_F(OptionsTest, ResizedWindowNeedsNoAnswer) {
    Screen::SetResolution(1500, 800);
    OpenOptions();
    OpenSettings();
    EXPECT_EQ(client.TextOf(Control<Dropdown>("Video/_resolutionDropdownContainer"), "caption"), "1500 x 800");
    // A size that came about outside the settings shows in the dropdown but is not stored yet.
    // Confirming stores it and asks nothing, since the picture does not change.
    EXPECT_EQ(Preferences::GetInt("Screenmanager Resolution Width", 0), 0);
    Press("_buttonConfirm");
    EXPECT_EQ(Dialogs(), 0u);
    EXPECT_EQ(Preferences::GetInt("Screenmanager Resolution Width", 0), 1500);
    OpenSettings();
    // As when somebody drags the window's corner.
    Screen::SetSize(1600, 900);
    Press("_buttonCancel");
    // Cancelling takes back what was changed in the settings, not the size the window got
    // meanwhile; going back to 1500 would undo the player's dragging.
    EXPECT_EQ(Screen::Width(), 1600);
}

TEST_F(OptionsTest, TheSecondPageHasLegalTextsAndAShortDeviceId) {
    OpenOptions();
    client.MoveMouse(List()->FindChild("_foot/_infoBtn"));
    client.Run(1);
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "UITooltip(Clone)"), "About the Game");
    // Being the last child of the canvas puts the tooltips after the windows, whichever of them
    // were added.
    EXPECT_EQ(Find("Tooltips")->SiblingIndex(), Manager().GetCanvasTransform()->ChildCount() - 1);
    client.Click(List()->FindChild("_foot/_infoBtn"));
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_layoutGroup"), "Licence Agreement");
    std::string id = List()->GetComponentInChildren<TextField>()->Text();
    // Compares what follows the last colon with the first eight characters of the id. Without a
    // colon, rfind gives npos, and adding 1 wraps round to 0, so the whole text would be compared.
    EXPECT_EQ(id.substr(id.rfind(':') + 1), OrvoAuthUtilities::GetDeviceId().substr(0, 8));
}

TEST_F(OptionsTest, EscapeLeavesOnePageAtATime) {
    client.Click(Find("Screen/StartMenu/_optionsButton"));
    // Comes right after the click, before the window is up, and must not keep the options from
    // appearing.
    client.PressKey(Key::Escape);
    ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWin"); }));
    client.Run(0.5);
    client.Click(List()->FindChild("_foot/_infoBtn"));
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_layoutGroup"), "Licence Agreement");
    client.PressKey(Key::Escape);
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_layoutGroup"), "Settings");
    client.Run(0.5);

    OpenSettings();
    client.PressKey(Key::Escape);
    client.Run(0.5);
    // One dialog is still up after this Escape, and it takes the cancel button to get back to the
    // options. There the next Escape closes the list and another one opens it again.
    EXPECT_EQ(Dialogs(), 1u);
    Press("_buttonCancel");
    EXPECT_TRUE(Manager().IsWindowVisible("OptionsWin"));
    client.PressKey(Key::Escape);
    client.Run(0.5);
    EXPECT_FALSE(Manager().IsWindowVisible("OptionsWin"));
    client.PressKey(Key::Escape);
    client.Run(0.5);
    EXPECT_TRUE(Manager().IsWindowVisible("OptionsWin"));
}

TEST_F(OptionsTest, LanguageChangesEveryTextAndStays) {
    OpenOptions();
    auto languages = List()->GetComponentInChildren<Dropdown>();
    languages->SetValue(German);
    // No question is asked on this platform, so the language changes straight from the dropdown.
    // On a mobile device a dialog comes first, as the next test shows.
    EXPECT_EQ(Dialogs(), 0u);
    ASSERT_TRUE(client.RunUntil([] { return !LocalizationManager::IsLoading(); }));
    client.Step();
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_layoutGroup"), "Einstellungen");
    // This button belongs to the start menu behind the list, so the change reaches texts outside
    // the options window too.
    EXPECT_EQ(client.TextOf(Ref(&Manager()), "_optionsButton"), "Optionen");
    EXPECT_EQ(Preferences::GetInt("CurrentLanguage"), German);
    EXPECT_EQ(Preferences::GetInt("UserHasSetLanguage"), 1);
    EXPECT_EQ(OptionsController::GenerateCountryCodeBasedOnCurrentLanguageSetting(), "DE");
}

TEST_F(OptionsTest, YesChangesTheLanguageAlthoughTheOptionsHaveClosed) {
    Device::SetPlatform(PlatformKind::Mobile);
    OpenOptions();
    List()->GetComponentInChildren<Dropdown>()->SetValue(German);
    client.Run(0.5);
    // The window that asked is gone before the answer comes, so the callback must not depend on it
    // being active.
    Window("OptionsWin")->SetActive(false);
    Press("_buttonConfirm");
    EXPECT_EQ(LocalizationManager::CurrentLanguage(), LocalizedLanguage::de_DE);
}

TEST_F(OptionsTest, CancelLetsSpectatorsInAgain) {
    auto services = client.Add<ServicesManager>();
    // The backup has to be taken before the change, as it is what RevertSettings goes back to. The
    // setting and the flag for others are opposites: allowing false means disallowing true.
    Settings().BackupSettings();
    Settings().SetAllowSpectate(false);
    EXPECT_TRUE(services->Presence->GetState().DisallowSpectators);
    Settings().RevertSettings();
    EXPECT_FALSE(services->Presence->GetState().DisallowSpectators);
}

TEST_F(OptionsTest, PagesOfThePublisherOpenInTheBrowser) {
    // The cached asset is the one the options read, and it is filled before they open because an
    // entry without an address is left out of the list.
    auto pages = AssetCache::Load<WebPages>("WebPages");
    pages->Site = "https://www.example.com";
    pages->Forum = "https://forum.example.com";
    pages->Twitter = "https://twitter.example.com";
    pages->ShortPrivacy = "https://legal.example.com";
    OpenOptions();
    client.Click(FindOption("Forum"));
    EXPECT_EQ(Browser::LastAddress(), "https://forum.example.com");
    client.Click(List()->FindChild("Socials/_twitterBtn"));
    EXPECT_EQ(Browser::LastAddress(), "https://twitter.example.com");
    client.Click(List()->FindChild("_foot/_infoBtn"));
    client.Run(0.5);
    client.Click(List()->FindChild("ShortPrivacy"));
    // The privacy page gets a path added to its address, while the forum and the social page are
    // opened just as they were entered.
    EXPECT_EQ(Browser::LastAddress(), "https://legal.example.com/data/static/mobile-combined-pp.txt");
}

TEST_F(OptionsTest, LongListsHaveLowBoardsAndNoHighGaps) {
    AssetCache::Load<WebPages>("WebPages")->Forum = "https://forum.example.com";
    OptionsController controller;
    controller.ShowWindow({SoloArenaResign, Divider, Retry, Forum, Glossary, Language, Exit, Logout});
    client.Run(0.5);
    auto resign = FindOption("End This Run");
    ASSERT_TRUE(resign);
    // The divider has no caption to look for, so it is taken as the entry after the resignation,
    // the same order as in the call above.
    auto divider = List()->Children()[static_cast<size_t>(resign->SiblingIndex() + 1)];
    EXPECT_GT(resign->GetComponent<Rectangle>()->Height(), 40);
    EXPECT_LT(divider->GetComponent<Rectangle>()->Height(), 10);
}

TEST_F(OptionsTest, ALongListStaysOnAScreenThatBecomesLower) {
    Screen::SetSize(1000, 1000);
    client.Step();
    OptionsController controller;
    controller.ShowWindow({SoloArenaResign, Divider, Glossary, Credits, Language, Exit, Logout});
    client.Run(1);
    // The height grows from 1000 to 1080 pixels, but measured against the width it falls from 1 to
    // 0.5625, which is what makes the screen lower for the list.
    Screen::SetSize(1920, 1080);
    client.Run(0.1);
    auto bottomOf = [](const SceneObject& object) { return object.GetComponent<Rectangle>()->WorldCorners()[0].y; };
    EXPECT_GE(bottomOf(*List()->FindChild("_foot")), bottomOf(*Manager().GetCanvasTransform()));
}

TEST_F(OptionsTest, PhonesHaveNoPictureTab) {
    Device::SetPlatform(PlatformKind::Mobile);
    OpenOptions();
    OpenSettings();
    // Picking a tab that is already on must leave it on, although a toggle could be switched off
    // by a second click; hence Audio twice in a row.
    for (const char* again : {"Audio", "Audio", "Preferences", "Audio"})
        Pick(again);
    auto tabs = Window("SettingsWin")->FindChild("_tabNavigation");
    EXPECT_FALSE(tabs->FindChild("_videoButton")->IsActive());
    EXPECT_TRUE(tabs->FindChild("Audio")->GetComponent<Toggle>()->IsOn());
    EXPECT_TRUE(Control<Slider>("Audio/_masterVolumeSlider")->Object().IsActive());
}

TEST_F(OptionsTest, AForumWithoutAnAddressIsNotOffered) {
    OpenOptions();
    EXPECT_FALSE(FindOption("Forum"));
}

TEST_F(OptionsTest, ThePlayerLearnsWhetherHerDataWasErased) {
    OpenOptions();
    client.Add<HTTPUtils>();
    FakeHttp http;
    http.Answer("POST", "/profile/requestOptIn", {.Body = R"({"resultCode":0})"});
    http.Answer("POST", "/profile/requestOptOut", {.Body = R"({"resultCode":1})"});
    auto services = client.Add<ServicesManager>();
    services->Profile = client.Add<Profile>();
    services->Profile->SetEndpoints("http://any/profile", Make<AuthData>());

    OptionsController controller;
    // Confirm asks for the data to be used again and is answered with code 0, a success. Cancel
    // asks for the erasure and is answered with code 1, a failure, so both outcomes are seen.
    constexpr struct {
        const char* Button;
        const char* Result;
    } rows[] = {{"_buttonConfirm", "options.privacy.reenable.success"},
                {"_buttonCancel", "options.privacy.erasure.failure"}};
    for (const auto& row : rows) {
        const size_t asked = http.Requests.size();
        controller.HandleOnOption(GDPRErasure);
        Press(row.Button);
        // The dialog has only just opened, so the press is ignored and no request goes out. After
        // the 0.5 seconds in Press and 1.3 more, the same button counts.
        EXPECT_EQ(http.Requests.size(), asked) << "A press that follows so soon was for an option.";
        client.Run(1.3);
        Press(row.Button);
        ASSERT_EQ(Dialogs(), 1u);
        EXPECT_EQ(client.TextOf(SceneObject::FindAll<UIPopupWindow>()[0], "_genericBodyText"),
                  LocalizationManager::GetText(row.Result));
        client.Run(0.5);
        Press("_buttonConfirm");
    }
}

TEST_F(OptionsTest, NobodyResignsWhereNobodyHearsOfIt) {
    client.Add<ServicesManager>()->Arena = client.Add<Arena>();
    OptionsController controller;
    controller.HandleOnOption(SoloArenaResign);
    EXPECT_EQ(Dialogs(), 0u);
    // With a listener in place the same option opens its question; without one there is nobody to
    // act on the answer, and nothing is asked.
    controller.OnArenaResign.Add([](bool) {});
    controller.HandleOnOption(SoloArenaResign);
    EXPECT_EQ(Dialogs(), 1u);
}

TEST_F(OptionsTest, ASecondResignationIsRefusedWhileTheFirstIsUnderWay) {
    client.Add<HTTPUtils>();
    FakeHttp http;
    http.Answer("POST", "/arena/resignArena", {.Body = R"({"resultCode":0})", .Delay = 5});
    auto services = client.Add<ServicesManager>();
    services->Arena = client.Add<Arena>();
    auto session = Make<AuthData>();
    session->token = "signed on";
    services->Arena->SetEndpoints("http://any/arena", session);
    OptionsController controller;
    std::vector<bool> heard;
    controller.OnArenaResign.Add([&](bool hasResigned) { heard.push_back(hasResigned); });
    for (int i = 0; i < 2; i++) {
        controller.HandleOnOption(SoloArenaResign);
        client.Run(1.5);
        Press("_buttonConfirm");
    }
    // The first request went out 2.5 seconds ago and takes 5, so just the refusal of the second
    // has been heard. The success of the first follows later, which puts false before true.
    EXPECT_EQ(heard, std::vector<bool>{false});
    client.Run(5);
    EXPECT_EQ(heard, (std::vector<bool>{false, true}));
}

TEST_F(OptionsTest, EscapeAndCancelLeadBackFromTheQuestionWhetherToConcede) {
    OptionsController controller;
    // Each way out is paired with whether the options come back. Escape and cancel return to them,
    // while the close button in the corner leaves everything closed.
    const std::pair<std::function<void()>, bool> ways[] = {
        {[&] { client.PressKey(Key::Escape); }, true},
        {[&] { Press("_buttonCancel"); }, true},
        {[&] { client.Click(SceneObject::FindAll<UIPopupWindow>()[0]->Object().FindChild("_window/_buttonClose")); },
         false}};
    for (OptionsData::Option option : {Concede, Retry}) {
        for (const auto& [leave, leadsBack] : ways) {
            controller.ShowWindow({Concede, Retry, Divider});
            ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWin"); }));
            client.Run(0.5);
            controller.HandleOnOption(option);
            client.Run(0.5);
            ASSERT_EQ(Dialogs(), 1u);
            // The options give way while the question is open, so finding them visible afterwards
            // means that they were opened again.
            EXPECT_FALSE(Manager().IsWindowVisible("OptionsWin"));
            leave();
            client.Run(0.8);
            EXPECT_EQ(Dialogs(), 0u);
            EXPECT_EQ(Manager().IsWindowVisible("OptionsWin"), leadsBack);
        }
    }
}

TEST_F(OptionsTest, AQuickSecondPressGivesNeitherAMatchNorARunUp) {
    client.Add<ServicesManager>()->Arena = client.Add<Arena>();
    OptionsController controller;
    // Without a listener the resignation would ask nothing, and there would be no dialog to press
    // on.
    controller.OnArenaResign.Add([](bool) {});
    for (OptionsData::Option option : {Concede, Retry, SoloArenaResign}) {
        controller.ShowWindow({option});
        ASSERT_TRUE(client.RunUntil([] { return Manager().IsWindowVisible("OptionsWin"); }));
        controller.HandleOnOption(option);
        client.Run(0.4);
        // At 0.4 seconds the key is too early and the question stays. With 1.1 more, 1.5 in all,
        // the confirm button works and closes it.
        client.PressKey(Key::Return);
        client.Run(1.1);
        ASSERT_EQ(Dialogs(), 1u) << ToString(option);
        Press("_buttonConfirm");
        EXPECT_EQ(Dialogs(), 0u) << ToString(option);
    }
}

TEST(OptionsData, SetsDependOnPlaceDeviceAndAccount) {
    TestClient client;
    using enum OptionsData::OptionSet;
    EXPECT_EQ(OptionsData::GetOptionSet(MATCH_RETRY_OPTIONS),
              (Options{Retry, Concede, Divider, Settings, Forum, Glossary}));
    EXPECT_EQ(OptionsData::GetOptionSet(MAIN_MENU_OPTIONS),
              (Options{Settings, Forum, Glossary, Socials, Language, Divider, Exit, EmptyDivider}));

    // From here on the lists are those of a phone, which have no Exit.
    Device::SetPlatform(PlatformKind::Mobile);
    auto services = client.Add<ServicesManager>();
    // Without the backend's addresses nobody can log out.
    services->SetAuthData(Make<AuthData>());
    EXPECT_EQ(OptionsData::GetOptionSet(SOLO_ARENA_OPTIONS),
              (Options{SoloArenaResign, Divider, Settings, Forum, Glossary, Language, EmptyDivider}));
    EXPECT_EQ(OptionsData::GetOptionSet(MATCH_OPTIONS), (Options{Concede, Divider, Settings, Forum, Glossary}));
    // A number that is none of the known sets still gives a usable list: the language and the
    // empty divider, with nothing that depends on the place.
    EXPECT_EQ(OptionsData::GetOptionSet(static_cast<OptionsData::OptionSet>(9)), (Options{Language, EmptyDivider}));
}

}  // namespace
