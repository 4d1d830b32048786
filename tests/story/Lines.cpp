/*
 * Shows the spoken lines of films and of story dialogues one by one on a small phone and reports
 * what does not fit. The fixture owns the game, changes the language and gathers the faults, while
 * each test supplies a function that shows its lines. That function runs once for each language,
 * after the texts have loaded.
 */
#include <gtest/gtest.h>

#include "cinematics/SubtitlesController.h"
#include "config/GameManager.h"
#include "story/dialogue/StoryMapModalController.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

// What is said in films and dialogues fits a small phone in all languages.
class Lines : public testing::Test {
protected:
    void ShowInAllLanguages(const std::function<void()>& show) {
        for (const LanguageRow& row : LanguageRows) {
            // Adds the name of the language to the failures that show() reports, so ExpectNoFaults
            // does not need to know it.
            SCOPED_TRACE(row.OwnName);
            LocalizationManager::SetLanguage(row.Language);
            ASSERT_TRUE(Game.Until([] { return !LocalizationManager::IsLoading(); }));
            show();
        }
    }

    void ExpectNoFaults() {
        for (const auto& faults : {FindLayoutFaults(), FindSmallTexts()}) {
            for (const std::string& fault : faults)
                ADD_FAILURE() << fault;
        }
    }

    TestGame Game{SizeNamed("SmallPhone").Options()};
};

TEST_F(Lines, OfFilmsFitInAllLanguages) {
    auto player = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"),
                                    WinManager::Instance()->GetDynamicUiRoot().Get());
    const auto subtitles = player->GetComponentInChildren<SubtitlesController>(Inactive::Include);
    const Ptr now(new CinematicData);
    ShowInAllLanguages([&] {
        for (const Ptr<CinematicData>& film : GameManager::Instance().Config->Cinematics) {
            for (const SubtitleEvent& line : film->SubtitleEvents) {
                // One line at a time, moved to the start, so that it need not wait for its own
                // time in the film.
                now->SubtitleEvents = {line};
                now->SubtitleEvents.front().StartTime = 0;
                subtitles->StartSubtitles(now);
                ASSERT_TRUE(Game.See("_dialogueText"));
                ExpectNoFaults();
            }
        }
    });
}

TEST_F(Lines, OfDialoguesFitInAllLanguages) {
    Ref<StoryMapModalController> window;
    // The window may come some frames later. The callback stores it in the variable outside, and
    // the test waits until that is filled.
    WinManager::Instance()->PreloadWin(StoryMapModalController::WindowName, [&](SceneObject& object) {
        window = object.GetComponent<StoryMapModalController>();
    });
    ASSERT_TRUE(Game.Until([&] { return window != nullptr; }));
    const Ptr now(new StoryDialogueModal);
    auto showAll = [&](const Campaign& campaign, const StoryDialogueModal& dialogue) {
        // The title is kept with each line, because it takes up room in the same window.
        now->PopupTitleKey = dialogue.PopupTitleKey;
        for (const Ptr<StoryDialogueData>& line : dialogue.DialogueDataEvents) {
            now->DialogueDataEvents = {line};
            window->Show({.Place = {.CampaignId = campaign.ResourceId.Id}, .Modal = now});
            // Gives the window a moment to lay out the new line before it is measured.
            Game.Run(0.3);
            ExpectNoFaults();
        }
    };
    ShowInAllLanguages([&] {
        for (const Ptr<Campaign>& campaign : GameManager::Instance().Config->Campaigns) {
            for (const Ptr<Act>& act : campaign->Acts) {
                for (const Ptr<Chapter>& chapter : act->Chapters) {
                    showAll(*campaign, *chapter->IntroModal);
                    showAll(*campaign, *chapter->EndingModal);
                    for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents) {
                        showAll(*campaign, *event->IntroModal);
                        showAll(*campaign, *event->EndingModal);
                    }
                }
            }
        }
    });
}
