/*
 * Plays the subtitle lines of the configured films one at a time, in each language of
 * LanguageRows, on a phone screen of 1334 by 750, and reports the layout faults and small texts it
 * finds together with the name of the language. The player is copied once, and a single
 * CinematicData is refilled for each line.
 */
#include <gtest/gtest.h>

#include "cinematics/SubtitlesController.h"
#include "config/GameManager.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/app/TestGame.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

TEST(Films, EachLineFitsASmallPhoneInAllLanguages) {
    TestGame game({.IsPhone = true, .Size = std::pair(1334, 750)});
    auto player = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CinematicPlayer"),
                                    WinManager::Instance()->GetDynamicUiRoot().Get());
    const auto subtitles = player->GetComponentInChildren<SubtitlesController>(true);
    const Ptr now(new CinematicData);
    for (const LanguageRow& row : LanguageRows) {
        LocalizationManager::SetLanguage(row.Language, false);
        ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
        for (const Ptr<CinematicData>& film : GameManager::Instance().Config->Cinematics) {
            for (const SubtitleEvent& line : film->SubtitleEvents) {
                // The line stands alone and starts at 0, so it shows at once instead of at its own
                // time in the film.
                now->SubtitleEvents = {line};
                now->SubtitleEvents.front().StartTime = 0;
                subtitles->StartSubtitles(now);
                ASSERT_TRUE(game.See("_dialogueText"));
                for (const auto& faults : {FindLayoutFaults(), FindSmallTexts()}) {
                    for (const std::string& fault : faults)
                        ADD_FAILURE() << row.OwnName << ": " << fault;
                }
            }
        }
    }
}
