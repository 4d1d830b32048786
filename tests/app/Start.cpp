#include <regex>

#include <gtest/gtest.h>

#include "app/InitializationState.h"
#include "app/StateMachine.h"
#include "assets/AssetCatalog.h"
#include "base/Files.h"
#include "engine/Scenes.h"
#include "engine/device/Device.h"
#include "engine/ui/Label.h"
#include "localserver/accounts/Accounts.h"
#include "tests/support/assets/TestBundles.h"
#include "tests/support/localserver/TestBackend.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"

namespace {

using Texts = std::vector<std::string>;

constexpr const char* Question = "_firstTimeSignOnWin";
constexpr const char* Login = "_loginWin";

// A phone with the real screens, and a little content that it has to download.
class StartTest : public testing::Test {
protected:
    StartTest() {
        Device::SetPlatform(PlatformKind::Mobile);
        Device::SetNetwork(NetworkKind::LocalArea);
        content.AddReal("AppBase/Localization/Text/en_US");
        for (std::string name : {"First", "Second", "Later"})
            content.Write("Pack/" + name + "/Words.json", name);
        content.Write("texts/PreloadTable.json", R"({"_entries": [{"assetName": "pack/first/words.json"},
            {"assetName": "pack/second/words.json"}, {"assetName": "appbase/localization/text/en_us/data.json"}]})");
        content.Pack();
        for (const std::string& file : Files::List(content.ServedFolder()))
            client.Http.Answer("GET", "/files/v7" + file.substr(content.ServedFolder().size()),
                               {.File = file, .Delay = 0.05});
        for (const char* path : {"scenes", "templates", "pictures", "materials", "animators", "records", "skins",
                                 "Localization", "sounds/UI", "theme.yaml"})
            content.AddReal(path);
        // The session tells where content is.
        client.Http.Handlers.Add("POST", "/Account/*", [usual = client.Http.Handlers](const ServerRequest& request) {
            ServerReply reply = usual.Answer(request);
            size_t data = reply.Body.find("\"data\":{");
            if (data != std::string::npos)
                reply.Body.insert(data + 8, R"("tesselBundleUrl":"http://any/files/","tesselBundleHash":"v7",)");
            return reply;
        });
    }

    // Runs until the menu is there or the player is asked.
    bool Run() {
        return client.RunUntil([this] {
            NoteProgress();
            return IsInMenu() || OpenDialog() || Open(Question) || Open(Login) || Open("LegalWin");
        });
    }
    void NoteProgress() {
        auto splash = SceneObject::Find("SplashWin");
        std::string text = splash ? splash->FindChild("_tipsLbl")->GetComponent<Label>()->Text() : "";
        if (text.starts_with("Downloading") && (progress.empty() || progress.back() != text))
            progress.push_back(text);
    }
    static Ref<UIPopupWindow> OpenDialog() {
        for (const auto& popup : SceneObject::FindAll<UIPopupWindow>()) {
            if (!popup->IsClosing())
                return popup;
        }
        return nullptr;
    }
    // None when it is hidden, or on its way out.
    static Ref<QuorrinWindow> Open(const char* name) {
        auto window = SceneObject::Find(name);
        auto shown = window ? window->GetComponent<QuorrinWindow>() : nullptr;
        return shown && shown->AnimState() != QuorrinWindow::AnimationState::FadeOut ? shown : nullptr;
    }
    void Click(const char* window, const char* control) {
        client.Run(0.5);
        client.Click(Open(window)->Object().FindChild(control));
    }
    void BeginAsNewPlayer() {
        Click(Question, "_option2Button");
        ASSERT_TRUE(Run());
        AgreeToDocument();
    }
    void AgreeToDocument() {
        for (const char* control : {"Frame/_agreeToggle", "Frame/_buttonsContainer/_confirmlBtn"})
            Click("LegalWin", control);
    }
    void LogIn(const char* username, const char* password) {
        client.Run(0.5);
        client.Type(username);
        client.PressKey(Key::Tab);
        client.Type(password);
        client.PressKey(Key::Return);
        ASSERT_TRUE(Run());
    }
    void Press(const char* button) {
        client.Run(0.5);
        client.Click(OpenDialog()->Object().FindChild("_window/Buttons")->FindChild(button));
    }
    static bool IsInMenu() {
        return !InitializationState::IsIniting() && SettingsManager::Instance() &&
               SettingsManager::Instance()->HasGameLoaded;
    }
    TestBundles content;
    TestBackend client;
    Texts progress;
};

}  // namespace

TEST_F(StartTest, NewPlayerGetsTheFirstThingsFirst) {
    Scenes::Load("MainMenu");
    ASSERT_TRUE(Run());
    EXPECT_FALSE(IsInMenu());
    BeginAsNewPlayer();
    ASSERT_TRUE(Run());
    EXPECT_TRUE(IsInMenu());
    EXPECT_EQ(progress, (Texts{"Downloading 0/3", "Downloading 1/3", "Downloading 2/3", "Downloading 3/3"}));
    EXPECT_TRUE(SceneObject::Find("StartMenu"));
    EXPECT_EQ(client.Calls(EndpointType::Matching, "rejoin").size(), 1u);
    EXPECT_EQ(client.Http.RequestsTo("/files/v7/android/pack/first.bundle").size(), 1u);
    EXPECT_TRUE(client.RunUntil(&AssetCatalog::FullLoadComplete));
    client.TakeErrors();

    // Nothing has to be asked or downloaded again.
    progress.clear();
    ServicesManager::RebootApplication();
    EXPECT_TRUE(client.RunUntil([] { return InitializationState::IsIniting(); }));
    ASSERT_TRUE(Run());
    EXPECT_TRUE(IsInMenu());
    EXPECT_EQ(progress, Texts());
    EXPECT_EQ(client.Http.RequestsTo("/files/v7/android/pack/first.bundle").size(), 1u);
    client.TakeErrors();
}

TEST_F(StartTest, KnownPlayerGetsEverythingOnANewDevice) {
    client.Http.Answer("GET", "/Profile/fetch", {.Body = R"({"profile": {"onboardingProgressFlags": 16}})"});
    Scenes::Load("MainMenu");
    ASSERT_TRUE(Run());
    BeginAsNewPlayer();
    ASSERT_TRUE(Run());
    EXPECT_TRUE(IsInMenu());
    EXPECT_EQ(progress.back(), "Downloading 6/6");
    client.TakeErrors();
}

TEST_F(StartTest, FirstDownloadGoesOnWhereItWasInterrupted) {
    Scenes::Load("MainMenu");
    ASSERT_TRUE(Run());
    BeginAsNewPlayer();
    ASSERT_TRUE(client.RunUntil([this] {
        NoteProgress();
        return !progress.empty() && progress.back() == "Downloading 2/3";
    }));

    progress.clear();
    ServicesManager::RebootApplication();
    ASSERT_TRUE(client.RunUntil([] { return !SceneObject::Find("SplashWin"); }));
    ASSERT_TRUE(Run());
    EXPECT_TRUE(IsInMenu());
    // Only what is still missing of the first things.
    EXPECT_EQ(progress.back(), "Downloading 1/1");
    EXPECT_EQ(client.Http.RequestsTo("/files/v7/android/pack/first.bundle").size(), 1u);
    client.TakeErrors();
}

TEST_F(StartTest, LargeDownloadIsAskedForAndADamagedOneReported) {
    // One file is smaller than the server's list says.
    std::string versions = *Files::Read(Files::Join(content.ServedFolder(), "android/versions.json"));
    std::regex sizeOfFirst(R"re(("pack/first.bundle"[^}]*"FileSize": )\d+)re");
    std::string large = std::regex_replace(versions, sizeOfFirst, "$01209715200");
    client.Http.Answer("GET", "/files/v7/android/versions.json", {.Body = large});
    Device::SetNetwork(NetworkKind::Carrier);
    Scenes::Load("MainMenu");
    ASSERT_TRUE(Run());
    BeginAsNewPlayer();
    ASSERT_TRUE(Run());
    EXPECT_EQ(client.TextOf(OpenDialog(), "_genericBodyText"),
              "The game has to download 200 MB. Your provider may charge you for that.");
    EXPECT_TRUE(SceneObject::Find("_downloadWarning"));

    Press("_buttonConfirm");
    ASSERT_TRUE(Run());
    EXPECT_FALSE(SceneObject::Find("_downloadWarning"));
    EXPECT_TRUE(client.TextOf(OpenDialog(), "_genericBodyText").starts_with("A download failed: "));
    EXPECT_TRUE(client.RunUntil([] { return IsInMenu(); }));
    // The rest would cost money.
    client.Run(1);
    EXPECT_TRUE(client.Http.RequestsTo("/files/v7/android/pack/later.bundle").empty());
    client.TakeErrors();
}

TEST_F(StartTest, KnownPlayerSignsInAndIsAskedAgainAfterLoggingOut) {
    LocalServer::Accounts::Add(client.Backend, "Mia", "Secret12");
    Scenes::Load("MainMenu");
    ASSERT_TRUE(Run());
    Click(Question, "_option1Button");
    ASSERT_TRUE(Run());
    LogIn("mia", "secret12");
    EXPECT_EQ(client.TextOf(OpenDialog(), "_genericTopBodyText"), "This user name and password don't belong together.");
    Press("_buttonConfirm");
    ASSERT_TRUE(Run());
    // Try again.
    Click(Question, "_option2Button");
    ASSERT_TRUE(Run());
    LogIn("mia", "Secret12");
    while (Open("LegalWin")) {
        AgreeToDocument();
        ASSERT_TRUE(Run());
    }
    EXPECT_TRUE(IsInMenu());
    EXPECT_FALSE(client.HasLogged("Secret12"));

    ServicesManager::LogOutOfApplication();
    ASSERT_TRUE(client.RunUntil([] { return static_cast<bool>(Open(Question)); }));
    Click(Question, "_option1Button");
    ASSERT_TRUE(Run());
    Click(Login, "Form/Buttons/_cancelBtn");
    ASSERT_TRUE(Run());
    EXPECT_TRUE(Open(Question));
    client.TakeErrors();
}
