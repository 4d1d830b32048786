/*
 * Opens windows on many screen sizes and languages and looks for controls that are not bound,
 * faulty layouts, small texts and logged errors. The first test takes each template by itself,
 * without content, and picks the form that suits the device. The second walks from the main menu
 * through its buttons and takes pictures in the languages with long words. Both set the language
 * first and wait until its texts are loaded, as the layout depends on them.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/content/ObjectBuilder.h"
#include "localserver/collection/Possessions.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

namespace {

// The name is the file name without folder and ending. Files below a folder named parts are pieces
// of other templates and are not opened alone.
std::vector<std::string> NamesOfTemplates() {
    std::vector<std::string> names;
    for (const std::string& file : Files::List(Files::Join(Files::ContentFolder(), "templates/UI"))) {
        if (file.find("/parts/") == std::string::npos)
            names.push_back(std::filesystem::path(file).stem());
    }
    return names;
}

class EveryWindow : public EverySize {};

// Takes a span so that a caller can pass just the lines that one template has added.
void ExpectAllBound(std::span<const LogEntry> lines) {
    for (const LogEntry& line : lines)
        EXPECT_FALSE(line.Text.ends_with(ObjectBuilder::IsUnbound)) << line.Text;
}

// The player's language, and on phones also those with the longest words.
std::vector<LocalizedLanguage> Languages(const TestGame& game) {
    // The current language comes first, so a phone goes through four. The list is made once,
    // before Speak changes what is current.
    std::vector languages{LocalizationManager::CurrentLanguage()};
    if (game.IsPhone())
        languages.insert(languages.end(),
                         {LocalizedLanguage::fr_FR, LocalizedLanguage::it_IT, LocalizedLanguage::pl_PL});
    return languages;
}

// Texts load over several frames. A failure of the wait returns from here only, and the caller
// goes on.
void Speak(TestGame& game, LocalizedLanguage language) {
    LocalizationManager::SetLanguage(language);
    ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
}

}  // namespace

// As it is authored, before anybody has given it something to show.
TEST_P(EveryWindow, OpensAndFitsTheScreen) {
    TestGame game(GetParam().Options());
    ExpectAllBound(game.LogLines());
    for (LocalizedLanguage language : Languages(game)) {
        Speak(game, language);
        for (const std::string& name : NamesOfTemplates()) {
            bool isForPhones = name.ends_with("Mobile"),
                 isForDesktops = name.ends_with("Desktop") || name.ends_with("_PC");
            // If both "Shop" and "Shop_Mobile" exist, a phone skips the first and opens the
            // second, while a desktop does the reverse. A template with one form for both is
            // opened on both.
            const bool hasPhoneForm =
                PlatformUtils::IsMobileLayout() && AssetCache::Has<ObjectTemplate>(name + "_Mobile");
            if (game.IsPhone() ? isForDesktops || hasPhoneForm : isForPhones)
                continue;
            // Noted before loading and copying, so that the lines checked below belong to this
            // template.
            size_t linesBefore = game.LogLines().size();
            auto original = AssetCache::Load<ObjectTemplate>(name);
            ASSERT_TRUE(original) << name;
            // Under an inactive parent the copy does not come alive while it is made. It is moved
            // out and switched on after its bindings have been checked.
            auto closed = SceneObject::Make("Closed", WinManager::Instance()->GetDynamicUiRoot().Get());
            closed->SetActive(false);
            Ref<SceneObject> window = SceneObject::Copy(original, closed.Get());
            // Templates without a window are only built and destroyed, but errors logged on the
            // way count for them as well.
            if (window->GetComponent<QuorrinWindow>()) {
                // The copy needs a name, as the span below looks into it and must not outlive it.
                std::vector<LogEntry> lines = game.LogLines();
                ExpectAllBound(std::span(lines).subspan(linesBefore));
                window->SetParent(closed->Parent().Get(), Placement::KeepLocal);
                window->SetActive(true);
                // Texts come with the first frame, and some from outside.
                game.Run(0.1);
                // Gives the layout up to 2 seconds to settle. The result is not needed, because
                // faults that remain are reported right after.
                game.Until([] { return FindLayoutFaults().empty(); }, 2);
                for (const auto& faults : {FindLayoutFaults(), FindSmallTexts()}) {
                    for (const std::string& fault : faults)
                        ADD_FAILURE() << name << ", " << ToString(language) << ": " << fault;
                }
            }
            SceneObject::Destroy(window);
            SceneObject::Destroy(closed);
            // One more frame, so that errors from closing the window are blamed on this template
            // and not on the next.
            game.Step();
            for (const std::string& error : game.TakeErrors())
                ADD_FAILURE() << name << ": " << error;
        }
    }
}

ON_EVERY_SIZE(EveryWindow);

class MainScreens : public EverySize {};

TEST_P(MainScreens, CanBeReadInTheLongestWords) {
    GameOptions options = GetParam().Options();
    // With packs in hand the packs button leads to opening them instead of to an offer.
    options.Prepare = [](TestGame& early) {
        LocalServer::Possessions(early.Backend, early.Ouid).AddPackages("cardpack_core", 3);
    };
    TestGame game(options);
    for (LocalizedLanguage language : Languages(game)) {
        SCOPED_TRACE(ToString(language));
        Speak(game, language);
        auto look = [&](std::string_view name) { game.Look(Format("Main{0}-{1}", name, ToString(language))); };
        look("Menu");
        for (std::string_view button :
             {"_controls/_playBtn", "_collectionBtn", "_controls/_storeBtn", "_packsContainer", "_controls/_soloBtn",
              "_versusBtn", "_controls/_eventsBtn", "Dock/_questsBtn", "Dock/_newsBtn", "Dock/_profileBtn",
              "_friendsBtn", "_optionsBtn"}) {
            ASSERT_TRUE(game.Press(button));
            game.Run(1);
            // Drops the folder from the name: "_controls/_playBtn" gives "_playBtn". Without a
            // slash, find returns npos, and npos + 1 is 0, so "_collectionBtn" stays whole.
            look(button.substr(button.find('/') + 1));
            // Some screens take more than one step back, so Escape is repeated until the menu is
            // there.
            do
                Journey::Escape(game);
            while (!game.Reach("MainMenu", 3));
            ASSERT_TRUE(Journey::IsHome(game));
            game.Run(1);
        }
    }
}
// On phones only: other tests look at these screens on all sizes.
INSTANTIATE_TEST_SUITE_P(, MainScreens, testing::Values(SizeNamed("SmallPhone"), SizeNamed("Phone")),
                         [](const auto& info) { return std::string(info.param.Name); });
