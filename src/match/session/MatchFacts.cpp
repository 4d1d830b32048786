/*
 * Turns the host's welcome into what the menus remember after the match and into the presence that
 * friends see. Both look the match mode up in one table through Find. Remember first resets what
 * the settings hold, then stores the request and the quick-play choice for a player; a spectator
 * leaves behind just the arena type and the match mode. RememberRequest has to run before
 * RememberQuickplay, which reads the campaign description that the former stores.
 */
#include "match/session/MatchFacts.h"

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "services/features/progress/CampaignService.h"
#include "ui/settings/SettingsManager.h"

using PlayMode = SettingsData::PlayMode;
using ArenaMode = SettingsData::ArenaMode;
using VersusMode = SettingsData::VersusMode;

namespace {

using enum Presence::UserPresence;

// A row of the table. The defaults let a row end early: the campaign row names no arena or versus
// mode, so both stay None.
struct ModeFacts {
    MatchMode Mode;
    Presence::UserPresence Playing;
    Presence::UserPresence Watching;
    ::ArenaType ArenaType = ArenaType::Unknown;
    // What the quick-play button starts next time.
    PlayMode Quickplay = PlayMode::None;
    ArenaMode Arena = ArenaMode::None;
    VersusMode Versus = VersusMode::None;
};
// The first one stands for modes that are not listed. Practice also depends on who plays.
constexpr ModeFacts modes[] = {
    {MatchMode::None, practicing, observingamatch},
    {MatchMode::Campaign, battlinginastorymatch, observingastorymatch, ArenaType::Unknown, PlayMode::Campaign},
    {MatchMode::SoloArena, battling_soloarena, observingaarenamatch, ArenaType::Solo, PlayMode::Arena, ArenaMode::Solo},
    {MatchMode::VersusArena, battling_versusarena, observingapvparenamatch, ArenaType::Versus, PlayMode::Arena,
     ArenaMode::Versus},
    {MatchMode::PracticeBattle, practicing, observingapracticematch},
    {MatchMode::VersusBattle, vsmatch, observingaversusmatch, ArenaType::Unknown, PlayMode::Versus, ArenaMode::None,
     VersusMode::Ranked},
    {MatchMode::EventBattle, battling_event, observingevent, ArenaType::Unknown, PlayMode::Event},
};

// The result refers to the constant table and stays valid. For an unlisted mode it is the first
// row, so its Mode is None and not the number that the host sent.
const ModeFacts& Find(const CcgRpc::RetryInfo& match) {
    const auto* facts = std::ranges::find(modes, static_cast<MatchMode>(match.match_mode()), &ModeFacts::Mode);
    return facts == std::end(modes) ? modes[0] : *facts;
}

bool Is(const CcgRpc::RetryInfo& match, MatchType type) {
    return match.match_type() == static_cast<int32_t>(type);
}

// Replaces the whole request, so LastRetryMatchRequestData must exist by now. The match mode is
// left to Remember, which sets it for spectators as well.
void RememberRequest(const CcgRpc::RetryInfo& match) {
    SettingsManager& settings = *SettingsManager::Instance();
    ClientMatchRequest& request = settings.LastRetryMatchRequestData->Request;
    request = {.deckId = match.player_deck_id(),
               .matchType = static_cast<MatchType>(match.match_type()),
               .aiDifficulty = static_cast<IAiDifficulty>(match.ai_difficulty()),
               .region = match.region(),
               .matchSeed = match.match_seed(),
               .arenaMatchOrderIndex = match.arena_match_order_index(),
               .friendOuid = match.friend_ouid()};
    // Without campaign info the request keeps empty campaign data, and the description stays as
    // Remember cleared it.
    if (!match.has_campaign_match_info())
        return;
    const CcgRpc::CampaignMatchInfo& story = match.campaign_match_info();
    request.campaignData = {.chapterEventId = story.chapter_event_id(),
                            .isMastery = story.is_mastery(),
                            .scenarioName = story.scenario_name(),
                            .introChoice = static_cast<IUserCampaignChoice>(story.intro_choice())};
    settings.LastMatchCampaignDesc =
        CampaignService::GetMatchCampaignDesc(story.chapter_event_id(), story.is_mastery());
}

void RememberQuickplay(const CcgRpc::RetryInfo& match) {
    SettingsManager& settings = *SettingsManager::Instance();
    const ModeFacts& facts = Find(match);
    // Outside of practice the row alone decides. A versus arena match gives PlayMode::Arena with
    // ArenaMode::Versus and zero for both campaign ids; an unlisted mode gives PlayMode::None.
    if (facts.Mode != MatchMode::PracticeBattle) {
        bool isStory = facts.Mode == MatchMode::Campaign;
        const MatchCampaignDesc& story = settings.LastMatchCampaignDesc;
        return settings.SetQuickplayData(facts.Quickplay, {}, facts.Versus, facts.Arena, isStory ? story.CampaignId : 0,
                                         isStory ? story.ActId : 0);
    }
    if (Is(match, MatchType::Solo)) {
        int32_t difficulty = match.ai_difficulty();
        // Keeps difficulties from 1 to Count - 1 and turns the rest into 0. If Count were 4, then
        // 3 would be kept, while 4 and -1 would become 0.
        bool isKnown = difficulty > 0 && difficulty < static_cast<int32_t>(SettingsData::PracticeMode::Count);
        settings.SetQuickplayData(PlayMode::Practice, static_cast<SettingsData::PracticeMode>(isKnown ? difficulty : 0),
                                  {}, {}, 0, 0);
    } else if (Is(match, MatchType::Multi)) {
        settings.SetQuickplayData(PlayMode::Versus, {}, VersusMode::Casual, {}, 0, 0);
    } else {
        settings.SetQuickplayData(Is(match, MatchType::Challenge) ? PlayMode::Challenge : PlayMode::None, {}, {}, {}, 0,
                                  0);
    }
}

}  // namespace

void MatchFacts::Remember(const CcgRpc::InitClient& welcome) {
    SettingsManager& settings = *SettingsManager::Instance();
    // A new object, so no field of the previous match's request survives, whatever the welcome
    // contains.
    settings.LastRetryMatchRequestData = Make<RetryMatchRequestData>();
    // The menu would lead a watcher into the story of the match before.
    settings.LastMatchCampaignDesc.Clear();
    // Protobuf hands out a default message when there is no retry info. The lookup can therefore
    // come before the check, and the previous arena type is replaced in either case.
    settings.LastArenaType = Find(welcome.retry_info()).ArenaType;
    if (!welcome.has_retry_info())
        return;
    const CcgRpc::RetryInfo& match = welcome.retry_info();
    if (!welcome.is_spectating()) {
        RememberRequest(match);
        RememberQuickplay(match);
    }
    // Comes after RememberRequest, which would wipe the mode by replacing the request. For a
    // spectator this is the one field that gets filled.
    settings.LastRetryMatchRequestData->Request.matchMode = static_cast<MatchMode>(match.match_mode());
}

Presence::UserPresence MatchFacts::FindPresence(const CcgRpc::InitClient& welcome) {
    const CcgRpc::RetryInfo& match = welcome.retry_info();
    bool isWatching = welcome.is_spectating();
    // A challenge is known by its match type and goes before the table, whatever its mode says.
    // The check for retry info keeps the type of a default message from being taken for a real
    // one.
    if (welcome.has_retry_info() && Is(match, MatchType::Challenge))
        return isWatching ? observingamatch : battling_friend;
    const ModeFacts& facts = Find(match);
    // Practice against another person is shown as a casual match. Practice of another type uses
    // its row: practicing, or observingapracticematch for a spectator.
    if (facts.Mode == MatchMode::PracticeBattle && Is(match, MatchType::Multi))
        return isWatching ? observingacasualmatch : casualmatch;
    return isWatching ? facts.Watching : facts.Playing;
}
