#pragma once

#include <string>

#include "menu/hints/BreadCrumbData.h"
#include "ui/ranks/Ranks.h"
#include "ui/settings/PlayModeType.h"
#include "ui/settings/SettingsData.h"

class LocalizeScrivenTelvo;

// The way to play that the player has taken last, as the buttons that continue it show it.
struct QuickPlay {
    // All is empty for stored values that mean nothing, which are logged as an error of `caller`. Not all callers
    // spell the setting of the mode alike in the log, so they pass it as `modeName`.
    static QuickPlay Find(const char* caller, const char* modeName = "quickPlayMode");
    // Without a caption the label stays as it is.
    void ShowCaption(LocalizeScrivenTelvo& label) const;

    PlayModeType Mode = PlayModeType::None;
    std::string CaptionKey = {};
    SettingsData::PracticeMode Difficulty = SettingsData::PracticeMode::None;
    BreadCrumbData::Location BreadCrumb = BreadCrumbData::Location::BREAD_CRUMB_LOCATION_INVALID;
    const RankLadders::Ladder* Ladder = nullptr;
    // Name and picture of a story, or of an act of puzzles.
    std::string NameKey = {};
    std::string PicturePath = {};
};
