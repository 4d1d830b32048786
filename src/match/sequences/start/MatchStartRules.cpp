/*
 * Tells the player before a match what is special about it, in a dialog and through the arena's
 * announcer. The special lanes of the intro message are collected first and merged with the rules
 * written for the scenario; if that gives no rules, no dialog opens. While the dialog is open, a
 * spoken line about the boss, the scenario or a lane may play once other speech has ended. The
 * greeting of the players is separate and depends on the arena and on the progress of the player's
 * run.
 */
#include "audio/ArenaVOManager.h"
#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/match/AiOpponent.h"
#include "config/modes/ArenaRanks.h"
#include "match/board/BoardState.h"
#include "match/hud/intro/MatchIntroModalController.h"
#include "match/sequences/start/MatchStart.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Profile.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

using MatchStart::SpecialLane;

namespace {

// Both lists belong to the solo arena's configuration, but they are consulted for matches of other
// kinds too.
bool IsSpecialLaneType(CardLaneType type) {
    const SoloArenaData& arena = *GameManager::Instance().Config->SoloArenaData;
    return std::ranges::count(arena.PossibleLanes, type) > 0 || std::ranges::count(arena.DoubleLanes, type) > 0;
}

std::optional<MatchIntroModalSectionData> Explain(const SpecialLane& lane) {
    for (const auto& display : GameManager::Instance().Config->LaneDisplays) {
        if (display->LaneType == lane.LaneType)
            return {{.TextKey = display->TextKey, .Image = display->Image, .IsImageOnLeft = lane.IsOnLeftSide}};
    }
    // A lane type without a display entry gets no section in the dialog, even if it counts as
    // special.
    return std::nullopt;
}

bool HasOverview(const MatchIntroModalData& rules) {
    return !rules.OverviewSection.TextKey.RawKey.empty();
}

bool Tells(const MatchIntroModalData& rules, const MatchIntroModalSectionData& section) {
    // Sections are the same if image and side agree. The text is not compared, so a scenario may
    // explain a lane in its own words without the general text appearing next to it.
    auto isSame = [&](const MatchIntroModalSectionData& other) {
        return other.IsImageOnLeft == section.IsImageOnLeft && other.Image == section.Image;
    };
    return isSame(rules.OverviewSection) || std::ranges::any_of(rules.RulesSections, isSame);
}

// The overview shows the scenario's own opponent, also where somebody else plays it.
std::string SpeakerName(int32_t scenarioId) {
    const GameManager& game = GameManager::Instance();
    const Ptr<Scenario> scenario = game.FindScenario(scenarioId);
    // An unknown scenario or opponent leads to an empty name, not to an error.
    Ptr<AiOpponent> speaker = scenario ? FindById(game.Config->AiOpponents, scenario->AiOpponent.resourceId) : nullptr;
    return speaker ? Localized(speaker->DisplayNameKey.RawKey) : "";
}

// ---- The announcer ----

// None when he has nothing to say about the rules.
std::function<void()> FindRulesAnnouncement(const BoardState& board, const CcgRpc::HistoryItem& intro,
                                            const std::vector<SpecialLane>& lanes) {
    if (SettingsManager::Instance()->LastArenaType != ArenaType::Solo)
        return nullptr;
    // Asked about no scenario or no lane, the announcer would find a line about any.
    if (const int32_t scenario = board.ScenarioId()) {
        // The order is a ranking: a boss line wins over a line for the scenario, and either wins
        // over lines about lanes.
        if (ArenaVOManager::AudioDataExistsForBossScenario(scenario))
            return [scenario] { ArenaVOManager::OnMatchIntroBoss(scenario); };
        if (ArenaVOManager::AudioDataExistsForSpecialScenario(scenario))
            return [scenario] { ArenaVOManager::OnMatchIntroSpecialScenario(scenario); };
    }

    // Special lanes come before the main types of the intro's lanes, so a special one is
    // preferred. Types that appear twice do no harm, as only the first match is used.
    std::vector<CardLaneType> types;
    for (const SpecialLane& lane : lanes)
        types.push_back(lane.LaneType);
    for (const CcgRpc::MessageDynamicCardLane& lane : intro.match_intro_lanes())
        types.push_back(static_cast<CardLaneType>(lane.lane_type()));
    auto known = std::ranges::find_if(types, [](CardLaneType type) {
        return type != CardLaneType::None && ArenaVOManager::AudioDataExistsForLaneType(type);
    });
    if (known == types.end())
        return nullptr;
    // The lane type is copied into the function, because the list it comes from is gone when the
    // announcer speaks.
    return [lane = *known] { ArenaVOManager::OnMatchIntroSpecialLane(lane); };
}

ArenaAudioTriggerType GreetingOfSoloRun(const ArenaClientInstance& run) {
    using enum ArenaAudioTriggerType;
    const int32_t order = SettingsManager::Instance()->LastRetryMatchRequestData->Request.arenaMatchOrderIndex;
    // The order index starts at 0: in a run of 7 matches, index 6 is the last and gets the boss
    // line. This is tested before the losses, so a repeated boss match gets it as well.
    if (std::ssize(run.matches) == order + 1)
        return ClickPlayBoss_SoloOnly;
    // Searched by the order index, not by the position in the list, so the list need not be
    // sorted.
    auto match = std::ranges::find(run.matches, order, &ArenaClientMatch::orderIndex);
    if (match == run.matches.end())
        return PlayerMatchFound;
    // A hash of 0 and the hash of "Default" both stand for an ordinary match. A featured match
    // keeps its own line even after a loss.
    if (match->featuredMatchTypeHash != 0 && match->featuredMatchTypeHash != UniqueResourceId::FromName("Default").Id)
        return ClickPlayFeatureMatch_SoloOnly;
    return match->losses > 0 ? Rematch_SoloOnly : PlayerMatchFound;
}

int32_t VersusRank(const Profile& profile) {
    const auto& ratings = profile.ProfileDescription().ratings;
    auto rating = std::ranges::find(ratings, ArenaRanks::Versus, &ProfileRating::ratingMode);
    // The rating is read only when the profile is ready and has an entry for this mode; otherwise
    // the lowest rank is used.
    return profile.IsReady() && rating != ratings.end() ? rating->rank : ArenaRanks::Lowest;
}

}  // namespace

void MatchStart::AnnouncePlayers() {
    const ArenaType arena = SettingsManager::Instance()->LastArenaType;
    if (arena != ArenaType::Solo && arena != ArenaType::Versus)
        return;
    const ServicesManager& services = *ServicesManager::Instance();
    // The run here is that of whoever watches, not of the player.
    const bool isWatching = GameNetworkManager::Instance()->IsSpectating();
    // While watching, the run stays null. A solo match is then not greeted at all, and a versus
    // match gets the general greeting.
    const Ptr<ArenaClientInstance> run = isWatching ? nullptr : services.Arena->FindRun(arena);
    auto wasPlayed = [](const ArenaClientMatch& match) { return match.wins > 0 || match.losses > 0; };
    if (arena == ArenaType::Solo) {
        if (run)
            ArenaVOManager::OnEventTriggered(GreetingOfSoloRun(*run));
    } else if (run && std::ranges::none_of(run->matches, wasPlayed)) {
        ArenaVOManager::OnFirstMatchBeginVersusRank(VersusRank(*services.Profile));
    } else {
        ArenaVOManager::OnEventTriggered(ArenaAudioTriggerType::PlayerMatchFound);
    }
}

std::vector<SpecialLane> MatchStart::FindSpecialLanes(const CcgRpc::HistoryItem& intro) {
    std::vector<SpecialLane> lanes;
    // At most two lanes are read: the first is the left one, the second the right one.
    for (int i = 0; i < std::min(intro.match_intro_lanes_size(), 2); i++) {
        for (int32_t type : {intro.match_intro_lanes(i).lane_type(), intro.match_intro_lanes(i).extra_lane_type()}) {
            // Main and extra type are tested separately, so one lane can give two entries for the
            // same side. If both types of the first lane are special, both entries are marked as
            // left.
            if (IsSpecialLaneType(static_cast<CardLaneType>(type)))
                lanes.push_back({static_cast<CardLaneType>(type), i == 0});
        }
    }
    return lanes;
}

Ptr<MatchIntroModalData> MatchStart::FindRules(const BoardState& board, const std::vector<SpecialLane>& lanes) {
    auto scenario = GameManager::Instance().FindScenario(board.ScenarioId());
    // Works on a copy, because the sections added below must not end up in the scenario's
    // configuration.
    auto rules = scenario ? Make<MatchIntroModalData>(*scenario->IntroModalData) : Make<MatchIntroModalData>();
    const bool isAuthored = HasOverview(*rules) || !rules->RulesSections.empty();
    // Outside the arenas, a scenario explains its lanes itself.
    if (isAuthored && SettingsManager::Instance()->LastArenaType == ArenaType::Unknown)
        return rules;
    for (const SpecialLane& lane : lanes) {
        // The comparison also sees sections added in earlier rounds. Without authored rules it is
        // skipped, and the section of each explained lane is added.
        if (auto section = Explain(lane); section && !(isAuthored && Tells(*rules, *section)))
            rules->RulesSections.push_back(*section);
    }
    return isAuthored || !rules->RulesSections.empty() ? rules : nullptr;
}

Routine MatchStart::ExplainRules(Ref<BoardState> board, CcgRpc::HistoryItem intro) {
    const std::vector<SpecialLane> lanes = FindSpecialLanes(intro);
    const Ptr<MatchIntroModalData> rules = FindRules(*board, lanes);
    // A player who is already conceding should not have to confirm a dialog first.
    if (!rules || GameNetworkManager::Instance()->IsConcedingMatch())
        co_return;
    auto window = WinManager::Instance()->ShowWindow("MatchIntroModal");
    co_await window;
    auto content = window.Value() ? window.Value()->GetComponent<MatchIntroModalController>() : nullptr;
    const Ref<UIPopupWindow> popup = content ? WinManager::Instance()->Popup() : nullptr;
    // Without the window or its controller nobody could confirm, so the routine ends instead of
    // waiting for an answer.
    if (!popup)
        co_return;

    // Shared with the dialog's callback, which may be kept longer than this routine runs.
    auto isConfirmed = std::make_shared<bool>(false);
    auto confirm = [isConfirmed] { *isConfirmed = true; };
    content->SetSpeakerName(SpeakerName(board->ScenarioId()));
    if (HasOverview(*rules))
        content->Show(*popup, *rules, confirm);
    else
        content->ShowRulesOnly(*popup, *rules, confirm);
    // The window may also close without an answer, together with all others. Behind another dialog it waits on.
    auto isOver = [=] {
        return *isConfirmed || !popup || popup->IsClosing() ||
               !Lists::Contains(WinManager::Instance()->OpenPopups(), popup);
    };

    if (auto announce = FindRulesAnnouncement(*board, intro, lanes)) {
        // Lets speech that is still playing, such as the greeting, finish first. Closing the
        // dialog ends this wait too.
        co_await WaitUntil([&] { return isOver() || !ArenaVOManager::IsAudioPlaying(); });
        // Asked again because the wait has two ways to end; after the dialog has closed, the line
        // would come too late.
        if (!isOver())
            announce();
    }
    co_await WaitUntil(isOver);
}
