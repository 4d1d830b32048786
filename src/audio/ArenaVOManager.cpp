/*
 * Turns an arena event into at most one spoken line. The event becomes a trigger type and a
 * Subject, FindVOData looks for a content entry that suits both, GetAudioName draws one of its
 * lines by weight, and PlayAudio stops the previous line and starts this one. The class-wide voice
 * state remembers which name to stop and whether a line counts as playing.
 */
#include "audio/ArenaVOManager.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "audio/AudioPlaybackManager.h"
#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Random.h"
#include "config/GameManager.h"

namespace {

using enum ArenaAudioTriggerType;

struct VoiceState {
    std::string LastAudioEventNamePlayed;
    bool IsAudioPlaying = false;
    // Counts the lines: the end of one that was stopped says nothing about the next, even if that is the same line.
    uint32_t LinesPlayed = 0;
};
ClassWide<VoiceState> voice;

// What an event is about. What is left out matches any entry.
struct Subject {
    int32_t ArenaClass = UniqueResourceId::InvalidResourceId_;
    int32_t Scenario = UniqueResourceId::InvalidResourceId_;
    int32_t Rank = 0;
    CardLaneType LaneType = CardLaneType::None;

    bool Fits(const ArenaVOData& entry) const {
        // A given value of zero matches every entry: Rank 3 fits only entries with RankValue 3,
        // while Rank 0 fits all ranks.
        auto fits = [](auto given, auto own) { return given == decltype(given)() || given == own; };
        return fits(ArenaClass, entry.ArenaClass.resourceId) && fits(Scenario, entry.Scenario.resourceId) &&
               fits(Rank, entry.RankValue) && fits(LaneType, entry.LaneType);
    }
};

struct Requirement {
    ArenaAudioTriggerType Trigger;
    const char* What;
};
// These triggers need a detail to choose an entry, so OnEventTriggered refuses them and names what
// is lacking. A new trigger with a function of its own belongs here too.
constexpr std::array Requirements{
    Requirement{InspectClassChoice, "ArenaClass"},
    Requirement{MatchBegin_FirstMatchRank_VersusOnly, "RankValue"},
    Requirement{RankUpgrade, "RankValue"},
    Requirement{MatchIntroSpecialLane_SoloOnly, "LaneType"},
    Requirement{MatchIntroSpecialScenario_SoloOnly, "Scenario"},
    Requirement{MatchIntroBoss_SoloOnly, "Scenario"},
};

Ptr<ArenaVOData> FindVOData(ArenaAudioTriggerType triggerType, const Subject& subject) {
    Ptr<GameConfiguration> config = GameManager::Instance().Config;
    if (!config || !config->SoloArenaData)
        return nullptr;
    const auto& entries = config->SoloArenaData->VOData;
    return Lists::FindIf(entries, [&](const Ptr<ArenaVOData>& entry) {
        // Entries without lines are skipped here, because GetAudioName takes the front of the list
        // and must not get an empty one.
        return entry->TriggerType == triggerType && !entry->WeightedAudio.empty() && subject.Fits(*entry);
    });
}

std::string GetAudioName(const std::vector<ArenaWeightedVOAudio>& lines) {
    if (lines.size() == 1)
        return lines.front().AudioName;
    int sum =
        std::accumulate(lines.begin(), lines.end(), 0, [](int sum, const auto& line) { return sum + line.Weight; });
    // With weights 1 and 3 the sum is 4: a draw of 0 falls to -1 at the first line and takes it,
    // while a draw of 1 leaves 0 there, falls to -3 at the second and takes that.
    int left = Random::Below(sum);
    for (const ArenaWeightedVOAudio& line : lines) {
        left -= line.Weight;
        if (left < 0)
            return line.AudioName;
    }
    return lines.front().AudioName;
}

void PlayAudio(const Ptr<ArenaVOData>& voData, const std::string& audioName) {
    // Must come before the new name is stored, since stopping goes by the stored name.
    ArenaVOManager::StopCurrentAudio();
    Log::Info(Format("ArenaVOManager.PlayAudio: voData: {0}, \"{1}\"", voData->ResourceId.UniqueName, audioName));
    // Name, flag and number are set before playback starts, because PlayArenaVOAudio can call
    // whenDone at once if it cannot play, and that has to clear this very line.
    voice->LastAudioEventNamePlayed = audioName;
    voice->IsAudioPlaying = true;
    auto whenDone = [line = ++voice->LinesPlayed] {
        if (line != voice->LinesPlayed)
            return;
        voice->LastAudioEventNamePlayed.clear();
        voice->IsAudioPlaying = false;
    };
    AudioPlaybackManager::PlayArenaVOAudio(voData, audioName, whenDone);
}

void Comment(ArenaAudioTriggerType triggerType, const Subject& subject) {
    if (auto voData = FindVOData(triggerType, subject))
        PlayAudio(voData, GetAudioName(voData->WeightedAudio));
}

}  // namespace

void ArenaVOManager::OnEventTriggered(ArenaAudioTriggerType triggerType) {
    auto requirement = std::ranges::find(Requirements, triggerType, &Requirement::Trigger);
    if (requirement == Requirements.end())
        Comment(triggerType, {});
    else
        Log::Warning(Format("ArenaVOManager.OnEventTriggered() triggerType({0}) requires {1} data", triggerType,
                            requirement->What));
}

void ArenaVOManager::OnArenaClassInspected(int32_t arenaClassHash) {
    Comment(InspectClassChoice, {.ArenaClass = arenaClassHash});
}
void ArenaVOManager::OnFirstMatchBeginVersusRank(int32_t rankValue) {
    Comment(MatchBegin_FirstMatchRank_VersusOnly, {.Rank = rankValue});
}
void ArenaVOManager::OnArenaRankUpgrade(int32_t newRankValue) {
    Comment(RankUpgrade, {.Rank = newRankValue});
}
void ArenaVOManager::OnMatchIntroSpecialLane(CardLaneType laneType) {
    Comment(MatchIntroSpecialLane_SoloOnly, {.LaneType = laneType});
}
void ArenaVOManager::OnMatchIntroSpecialScenario(int32_t scenarioHash) {
    Comment(MatchIntroSpecialScenario_SoloOnly, {.Scenario = scenarioHash});
}
void ArenaVOManager::OnMatchIntroBoss(int32_t bossScenarioHash) {
    Comment(MatchIntroBoss_SoloOnly, {.Scenario = bossScenarioHash});
}

bool ArenaVOManager::AudioDataExistsForSpecialScenario(int32_t scenarioHash) {
    // The same search as for the comment itself, so true means that an entry with lines was found,
    // not that its sound is loaded.
    return FindVOData(MatchIntroSpecialScenario_SoloOnly, {.Scenario = scenarioHash}) != nullptr;
}
bool ArenaVOManager::AudioDataExistsForBossScenario(int32_t scenarioHash) {
    return FindVOData(MatchIntroBoss_SoloOnly, {.Scenario = scenarioHash}) != nullptr;
}
bool ArenaVOManager::AudioDataExistsForLaneType(CardLaneType laneType) {
    return FindVOData(MatchIntroSpecialLane_SoloOnly, {.LaneType = laneType}) != nullptr;
}

bool ArenaVOManager::IsAudioPlaying() {
    return voice->IsAudioPlaying;
}

void ArenaVOManager::StopCurrentAudio() {
    // The name is stored from the request on, so this also reaches a line that is still loading.
    if (!voice->LastAudioEventNamePlayed.empty())
        AudioPlaybackManager::StopArenaVOAudio(voice->LastAudioEventNamePlayed);
    voice->IsAudioPlaying = false;
}
