/*
 * Looks up text keys in LocalizationManager against small JSON tables written for each language. A
 * language has two tables: Initialize brings the one for the sign-on, SetLanguage asks for both,
 * and the main one is searched first. Start makes both calls and one step, which is enough while
 * the tables are loose files. With packed content, the catalog has to be started before Start, and
 * the test steps until IsLoading turns false. TakeErrors empties the client's errors, so a check
 * sees just what came since the last one.
 */
#include "ui/localisation/LocalizationManager.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/GameManager.h"
#include "engine/Scenes.h"
#include "engine/device/Device.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "tests/support/assets/TestBundles.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using Errors = std::vector<std::string>;

namespace {

// Answers for one scene name and builds no objects, so that a change of language that restarts the
// client has a scene to end in.
class RebootScene : public SceneSource {
    bool Has(std::string_view name) override { return name == "RebootScene"; }
    Ptr<AsyncOperation> Prepare(std::string_view) override { return nullptr; }
    std::vector<SceneObject*> Build(std::string_view) override { return {}; }
} rebootScene;

class TextsTest : public testing::Test {
protected:
    TextsTest() {
        // The word for "both" differs between the tables, so the answer tells which one gave it;
        // "login" stands only in the first and "end" only in the second.
        WriteTexts("en_US", R"({"login": "Sign in", "both": "Hello there"})", R"({"both": "Hello", "end": "End"})");
        WriteTexts("de_DE", R"({"login": "Anmelden"})", R"({"both": "Hallo", "end": "Ende"})");
        WriteTexts("es_ES", "{}", R"({"both": "Hola", "end": "Fin"})");
        WriteTexts("es_MX", "{}", R"({"both": "Qué onda", "end": "Fin"})");
    }

    void WriteTexts(const std::string& language, std::string_view login, std::string_view main) {
        content.Write("Localization/Text/" + language + "/data.json", login);
        content.Write("AppBase/Localization/Text/" + language + "/data.json", main);
    }
    void Start(LocalizedLanguage language) {
        LocalizationManager::Initialize(language);
        LocalizationManager::SetLanguage(language);
        client.Step();
    }
    Ref<LocalizeScrivenTelvo> AddLabel(const std::string& key) {
        auto label = client.Add<Label>();
        auto text = label->Object().AddComponent<LocalizeScrivenTelvo>();
        text->SetKey(key);
        return text;
    }

    // Declared before client, so the content exists before the client is made and until after it
    // is destroyed.
    TestBundles content;
    TestClient client;
};

}  // namespace

TEST_F(TextsTest, MainTableGoesBeforeThatOfTheSignOn) {
    EXPECT_EQ(LocalizationManager::GetText("login"), "login");
    EXPECT_EQ(client.TakeErrors(), Errors{"No localization data loaded."});
    EXPECT_FALSE(LocalizationManager::IsLoginTextDataLoadAttemptCompleted());

    LocalizationManager::Initialize(LocalizedLanguage::en_US);
    EXPECT_TRUE(LocalizationManager::IsLoginTextDataLoadAttemptCompleted());
    EXPECT_TRUE(LocalizationManager::IsLoading());
    // The sign-on table is there without a step while the main one is still out, so "both" gives
    // "Hello there" and "end", which only the main table has, falls back to the key.
    EXPECT_EQ(LocalizationManager::GetText("both"), "Hello there");
    EXPECT_EQ(LocalizationManager::GetText("end"), "end");
    EXPECT_EQ(client.TakeErrors(), Errors{"Key not found: end"});

    Start(LocalizedLanguage::en_US);
    EXPECT_FALSE(LocalizationManager::IsLoading());
    EXPECT_EQ(LocalizationManager::GetText("both"), "Hello");
    EXPECT_EQ(LocalizationManager::GetText("login"), "Sign in");
    EXPECT_EQ(LocalizationManager::GetText(""), "");
    // Starts out filled to show that a failed TryGetText empties the text instead of leaving it.
    std::string text = "before";
    EXPECT_FALSE(LocalizationManager::TryGetText("nowhere", text));
    EXPECT_EQ(text, "");
}

TEST_F(TextsTest, VisibleTextsFollowTheLanguage) {
    Start(LocalizedLanguage::en_US);
    auto greeting = AddLabel("both");
    auto name = AddLabel("end");
    // A text set by hand is cut off from its key: it survives the change to German, until SetKey
    // ties the label to the table again.
    name->SetLocalizedText("Zoë");
    client.Step();
    EXPECT_EQ(greeting->GetLocalizedText(), "Hello");

    LocalizationManager::ChooseLanguage(LocalizedLanguage::de_DE);
    client.Step();
    EXPECT_EQ(greeting->GetLocalizedText(), "Hallo");
    EXPECT_EQ(name->GetLocalizedText(), "Zoë");
    EXPECT_EQ(LocalizationManager::GetText("login"), "Anmelden");

    name->SetKey("end");
    EXPECT_EQ(name->GetLocalizedText(), "Ende");
}

TEST_F(TextsTest, ALabelThatAppearsHasItsTextAtOnce) {
    Start(LocalizedLanguage::en_US);
    auto label = client.Add<Label>();
    label->Object().SetActive(false);
    auto text = label->Object().AddComponent<LocalizeScrivenTelvo>();
    text->SetKey("both");
    label->Object().SetActive(true);
    EXPECT_EQ(text->GetLocalizedText(), "Hello");
}

TEST_F(TextsTest, TemplatesNameTheKeysOfTheirTexts) {
    for (const char* part : {"templates", "pictures", "theme.yaml"})
        content.AddReal(part);
    content.Write("templates/Farewell.yaml",
                  "Farewell: {use: Window, titleKey: both, children: {End: {use: Button, key: end}}}");
    Start(LocalizedLanguage::en_US);
    // Copied while English is spoken and read after the change to German, so the copy must have
    // kept its keys, not just the words of that moment.
    auto window = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Farewell"), client.Canvas());
    client.Step();
    LocalizationManager::ChooseLanguage(LocalizedLanguage::de_DE);
    client.Step();
    EXPECT_EQ(client.TextOf(window->GetComponent<Component>(), "Title"), "Hallo");
    EXPECT_EQ(client.TextOf(window->GetComponent<Component>(), "End"), "Ende");
}

TEST_F(TextsTest, TheBackendsLanguageChangesWithARestart) {
    auto services = client.Add<ServicesManager>();
    Start(LocalizedLanguage::es_ES);
    EXPECT_EQ(services->CurrentLanguage(), LanguageCode::es);
    auto greeting = AddLabel("both");
    client.Step();

    // The backend has one Spanish only.
    LocalizationManager::ChooseLanguage(LocalizedLanguage::es_MX);
    client.Step();
    EXPECT_EQ(greeting->GetLocalizedText(), "Qué onda");
    EXPECT_EQ(services->LocalizedLanguage(), "es_MX");

    // Both kinds of Spanish are es to the backend, so the label could change in place. German is
    // another code and leads to RebootScene; the label is kept over that change to show that its
    // text was left as it was.
    greeting->Object().KeepOverSceneChanges();
    LocalizationManager::ChooseLanguage(LocalizedLanguage::de_DE);
    client.Run(1);
    EXPECT_EQ(Scenes::Active(), "RebootScene");
    EXPECT_EQ(greeting->GetLocalizedText(), "Qué onda");
}

TEST_F(TextsTest, BundlesBringTheTextsOfTheLastLanguageAskedFor) {
    content.Pack();
    // Written after Pack, so it is only a loose file; "End" below proves that the text came from
    // the bundle.
    WriteTexts("en_US", "{}", R"({"end": "Not packed"})");
    content.StartCatalog(client);
    Start(LocalizedLanguage::en_US);
    ASSERT_TRUE(client.RunUntil([] { return !LocalizationManager::IsLoading(); }));
    EXPECT_EQ(LocalizationManager::GetText("end"), "End");

    auto greeting = AddLabel("both");
    LocalizationManager::ChooseLanguage(LocalizedLanguage::de_DE);
    client.Step();
    // German is still loading when Spanish is asked for, so its result must be dropped: "Hallo"
    // may not show in any frame of the loop.
    LocalizationManager::ChooseLanguage(LocalizedLanguage::es_ES);
    while (LocalizationManager::IsLoading()) {
        EXPECT_NE(greeting->GetLocalizedText(), "Hallo");
        client.Step();
    }
    client.Run(1);
    EXPECT_EQ(greeting->GetLocalizedText(), "Hola");
}

TEST_F(TextsTest, CardsSpeakTheLanguageOfThePlayerOrStaySilent) {
    GameManager::Instance().Config = Make<GameConfiguration>();
    // Pack index 0 leads to the directory Common000, where the path goes on with the language and
    // the card's name. Beast has no such asset, which gives null and no error.
    GameManager::Instance().Config->ContentPackData = {{.directory = "Common000", .packIndex = 0}};
    content.Write("templates/Common000/Cards/Audio/Prefabs/de_DE/Guard Audio Loader [de_DE].yaml", "Guard: {}");
    content.Pack();
    content.StartCatalog(client);
    Start(LocalizedLanguage::de_DE);
    constexpr uint32_t FirstPack = 0;
    EXPECT_TRUE(LocalizationManager::GetAudio("Guard", FirstPack));
    EXPECT_FALSE(LocalizationManager::GetAudio("Beast", FirstPack));
    EXPECT_TRUE(client.TakeErrors().empty());
    // GameManager outlives the test, so the configuration is taken out again.
    GameManager::Instance().Config = nullptr;
}

TEST_F(TextsTest, ABrokenTableLeavesTheOldOne) {
    Start(LocalizedLanguage::en_US);
    // One table breaks off in the middle, the other is valid JSON but a list instead of an object.
    // Each gives one error, and the English words stay in use.
    WriteTexts("fr_FR", "{", "[1]");
    LocalizationManager::SetLanguage(LocalizedLanguage::fr_FR);
    client.Step();
    EXPECT_EQ(client.TakeErrors().size(), 2u);
    EXPECT_FALSE(LocalizationManager::IsLoading());
    EXPECT_EQ(LocalizationManager::GetText("end"), "End");
}

TEST_F(TextsTest, AMissingTableLeavesTheOldOne) {
    Start(LocalizedLanguage::en_US);
    LocalizationManager::SetLanguage(LocalizedLanguage::pl_PL);
    client.Run(1);
    EXPECT_EQ(client.TakeErrors(), Errors{"Could not load login text from Resources: Localization/Text/pl_PL/data"});
    // Without a catalog the main table is neither found nor given up, so loading goes on. Once
    // there is a catalog, a single step settles it as a failure and the English words remain.
    EXPECT_TRUE(LocalizationManager::IsLoading());

    client.Add<AssetCatalog>("AssetCatalog");
    client.Step();
    EXPECT_EQ(client.TakeErrors(),
              (Errors{"ASSETLOADING: Bundle hash for appbase/localization/text/pl_pl/data.json is not in the asset map",
                      "Could not load asset bundle data: AppBase/Localization/Text/pl_PL/data"}));
    EXPECT_FALSE(LocalizationManager::IsLoading());
    EXPECT_EQ(LocalizationManager::GetText("end"), "End");
}

TEST_F(TextsTest, TheDeviceChoosesTheFirstLanguage) {
    // A language without a region gets one, as "es" gives es_ES, while "tr", "ja" and an empty
    // answer fall back to en_US.
    constexpr std::pair<const char*, LocalizedLanguage> rows[] = {
        {"es", LocalizedLanguage::es_ES}, {"pt-BR", LocalizedLanguage::pt_BR}, {"tr", LocalizedLanguage::en_US},
        {"ja", LocalizedLanguage::en_US}, {"ru-RU", LocalizedLanguage::ru_RU}, {"", LocalizedLanguage::en_US}};
    for (auto [device, language] : rows) {
        Device::SetLanguage(device);
        EXPECT_EQ(LocalizationManager::GetSystemDefaultLanguage(), language) << device;
    }
    EXPECT_EQ(LocalizationManager::FindLocalizedLanguageForOrvoLauncher("es-419"), LocalizedLanguage::es_MX);
    EXPECT_EQ(LocalizationManager::GetCultureName(LocalizedLanguage::es_MX), "es-ES");
}
