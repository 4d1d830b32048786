/*
 * Turns the stored settings of the last quick play into one record of mode, caption, picture and
 * ladder for the buttons that continue it. `Find` first takes the valid play mode, then the finer
 * setting that belongs to it. Practice, versus and arena pick a row of a fixed table, a campaign
 * is looked up in the game's configuration, and an event is always the same record. `ShowCaption`
 * later puts the words of such a record on a label.
 */
#include "modes/play/QuickPlay.h"

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"

namespace {

using enum BreadCrumbData::Location;
using enum SettingsData::PracticeMode;

// Each in the order of its enumeration, which begins with None.
const QuickPlay Practices[] = {
    {.Mode = PlayModeType::Practice, .CaptionKey = "landing.quickplay.continueSoloEasy", .Difficulty = Novice},
    {.Mode = PlayModeType::Practice, .CaptionKey = "landing.quickplay.continueSoloMedium", .Difficulty = Adept},
    {.Mode = PlayModeType::Practice, .CaptionKey = "landing.quickplay.continueSoloHard", .Difficulty = Expert},
};
// Only the ranked row has a ladder. Casual play keeps the null default, so whoever reads `Ladder`
// has to check it.
const QuickPlay Duels[] = {
    {.Mode = PlayModeType::CasualPlay,
     .CaptionKey = "landing.quickplay.continueVersusCasual",
     .BreadCrumb = PLAY_FLOW_CASUAL},
    {.Mode = PlayModeType::RankedPlay,
     .CaptionKey = "landing.quickplay.continueVersusRanked",
     .BreadCrumb = PLAY_FLOW_RANKED,
     .Ladder = &RankLadders::RankedLadder},
};
const QuickPlay Arenas[] = {
    {.Mode = PlayModeType::SoloArena,
     .CaptionKey = "landing.quickplay.continueSoloArena",
     .BreadCrumb = PLAY_FLOW_SOLO_ARENA},
    {.Mode = PlayModeType::VersusArena,
     .CaptionKey = "landing.quickplay.continueVersusArena",
     .Ladder = &RankLadders::ArenaLadder},
};

// An id that no campaign has gives the empty record.
QuickPlay OfCampaign(int32_t campaignId, int32_t actId) {
    Ptr<Campaign> campaign = FindById(GameManager::Instance().Config->Campaigns, campaignId);
    if (!campaign)
        return {};
    // Begins with the caption that fits puzzles in general. It stays if the act isn't found, and
    // then there is no name or picture either.
    QuickPlay found{.Mode = campaign->IsPuzzle ? PlayModeType::Puzzle : PlayModeType::Story,
                    .CaptionKey = "story.puzzles.name",
                    .BreadCrumb = BreadCrumbData::GetLocationFromCampaign(*campaign)};
    auto name = [&](const auto& content) {
        found.CaptionKey = "landing.quickplay.continueGeneric";
        found.NameKey = content.DisplayNameKey.RawKey;
        found.PicturePath = content.DisplayIcon;
    };
    // A story goes by its own name, but a campaign of puzzles by the name of the act.
    if (!campaign->IsPuzzle)
        name(*campaign);
    else if (Ptr<Act> act = FindById(campaign->Acts, actId))
        name(*act);
    return found;
}

}  // namespace

QuickPlay QuickPlay::Find(const char* caller, const char* modeName) {
    auto choose = [&](std::span<const QuickPlay> rows, const char* setting, auto value) -> QuickPlay {
        // The tables leave out None, so value 1 is row 0. A value of 0 wraps round to the largest
        // `size_t` and fails the same check as one past the end.
        if (size_t index = static_cast<size_t>(value) - 1; index < rows.size())
            return rows[index];
        Log::Error(Format("{0}() unsupported {1}:{2}", caller, setting, value));
        return {};
    };
    const SettingsData::PlayMode mode = SettingsManager::Instance()->GetValidQuickPlayMode();
    const SettingsData last = SettingsManager::Instance()->GetSettings();
    switch (mode) {
        case SettingsData::PlayMode::Practice:
            return choose(Practices, "_quickplayPracticeMode", last._quickplayPracticeMode);
        case SettingsData::PlayMode::Versus:
            return choose(Duels, "_quickplayVersusMode", last._quickplayVersusMode);
        case SettingsData::PlayMode::Arena:
            return choose(Arenas, "_quickplayArenaMode", last._quickplayArenaMode);
        case SettingsData::PlayMode::Campaign:
            return OfCampaign(last._quickplayCampaignId, last._quickplayCampaignActId);
        case SettingsData::PlayMode::Event:
            return {.Mode = PlayModeType::Event, .CaptionKey = "landing.quickplay.continueEvent"};
        default:
            // With no rows every value fails the check, so this only logs the mode and gives the
            // empty record.
            return choose({}, modeName, mode);
    }
}

// A name is translated first and then put into the translated caption.
void QuickPlay::ShowCaption(LocalizeScrivenTelvo& label) const {
    if (!NameKey.empty())
        label.SetLocalizedText(Localized(CaptionKey, Localized(NameKey)));
    else if (!CaptionKey.empty())
        label.SetKey(CaptionKey);
}
