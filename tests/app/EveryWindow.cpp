#include <filesystem>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/content/ObjectBuilder.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

namespace {

std::vector<std::string> NamesOfTemplates() {
    std::vector<std::string> names;
    for (const std::string& file : Files::List(Files::Join(Files::ContentFolder(), "templates/UI"))) {
        if (file.find("/parts/") == std::string::npos)
            names.push_back(std::filesystem::path(file).stem());
    }
    return names;
}

class EveryWindow : public EverySize {};

void ExpectAllBound(std::span<const LogEntry> lines) {
    for (const LogEntry& line : lines)
        EXPECT_FALSE(line.Text.ends_with(ObjectBuilder::IsUnbound)) << line.Text;
}

}  // namespace

// As it is authored, before anybody has given it something to show.
TEST_P(EveryWindow, OpensAndFitsTheScreen) {
    TestGame game(GetParam().Options());
    ExpectAllBound(game.LogLines());
    for (const std::string& name : NamesOfTemplates()) {
        bool isForPhones = name.ends_with("Mobile"), isForDesktops = name.ends_with("Desktop") || name.ends_with("_PC");
        if (game.IsPhone() ? isForDesktops : isForPhones)
            continue;
        size_t linesBefore = game.LogLines().size();
        auto original = AssetCache::Load<ObjectTemplate>(name);
        ASSERT_TRUE(original) << name;
        auto closed = SceneObject::Make("Closed", WinManager::Instance()->GetDynamicUiRoot().Get());
        closed->SetActive(false);
        Ref<SceneObject> window = SceneObject::Copy(original, closed.Get());
        if (window->GetComponent<QuorrinWindow>()) {
            std::vector<LogEntry> lines = game.LogLines();
            ExpectAllBound(std::span(lines).subspan(linesBefore));
            window->SetParent(closed->Parent().Get(), Placement::KeepLocal);
            window->SetActive(true);
            // Some come from outside.
            game.Until([] { return FindLayoutFaults().empty(); }, 2);
            for (const auto& faults : {FindLayoutFaults(), FindSmallTexts()}) {
                for (const std::string& fault : faults)
                    ADD_FAILURE() << name << ": " << fault;
            }
        }
        SceneObject::Destroy(window);
        SceneObject::Destroy(closed);
        game.Step();
        for (const std::string& error : game.TakeErrors())
            ADD_FAILURE() << name << ": " << error;
    }
}

ON_EVERY_SIZE(EveryWindow);
