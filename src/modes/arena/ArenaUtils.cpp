/*
 * Answers what arena screens ask about a match, and gives them a common error notice and two waits
 * with a time limit. Pictures and decks are looked up in the game's configuration by ids from the
 * match, trying the featured match before the plain scenario. The waits are routines that end on
 * their condition or on the limit, so a caller cannot take the condition for granted afterwards.
 */
#include "modes/arena/ArenaUtils.h"

#include "audio/ArenaVOManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"

namespace {

constexpr float MaxAudioWaitTime_ = 10;
// For the tickets. The log calls it so.
constexpr float MaxWaitSecs_ = 10;

const GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

// None for a slot without one: the backend sends 0 or the id of "Default" there.
Ptr<Scenario> FindScenario(int32_t id) {
    const bool isNone = id == 0 || id == UniqueResourceId::FromName("Default").Id;
    return isNone ? nullptr : GameManager::Instance().FindScenario(id);
}

int32_t OpponentOf(const Ptr<Scenario>& scenario) {
    return scenario ? scenario->AiOpponent.resourceId : 0;
}

int32_t Tickets() {
    return Services().Profile->ProfileDescription().tickets;
}

// Without arena data there is no price to wait for.
int32_t CostTickets() {
    const auto& arena = Services().Arena->ArenaClientData();
    return arena ? arena->costTickets : 0;
}

}  // namespace

std::string ArenaUtils::GetTitleKey(ArenaType type) {
    if (type == ArenaType::Versus)
        return "adventure.map.title.conquest";
    return type == ArenaType::Solo ? "adventure.map.title.quest" : std::string(ToString(type));
}

std::string ArenaUtils::GetAvatarImage(const ArenaClientMatch& match) {
    // Here "Default" is a scenario like others, which has an opponent of its own.
    const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(match.scenarioTypeHash);
    // The order is the rank: the featured match's opponent, then the avatar given by the match,
    // then the scenario's opponent. An opponent without a picture is passed over like an unknown
    // one.
    for (int32_t id :
         {OpponentOf(FindScenario(match.featuredMatchTypeHash)), match.avatarTypeHash, OpponentOf(scenario)}) {
        if (Ptr<AiOpponent> opponent = FindById(Config().AiOpponents, id); opponent && !opponent->Image.empty())
            return opponent->Image;
    }
    Log::Warning(
        Format("GetAvatarImage() ailed to find data for avatar image. avatarTypeHash:{0}, scenarioTypeHash:{1}",
               match.avatarTypeHash, match.scenarioTypeHash));
    // As a last resort, any opponent will do whose picture has "Arena" in its path; the first in
    // the list wins.
    for (const Ptr<AiOpponent>& opponent : Config().AiOpponents) {
        if (opponent->Image.find("Arena") != std::string::npos)
            return opponent->Image;
    }
    return {};
}

Ptr<CustomDeck> ArenaUtils::GetMatchDataDeck(const ArenaClientMatch& match) {
    for (const Ptr<Scenario>& scenario :
         {FindScenario(match.featuredMatchTypeHash), FindScenario(match.scenarioTypeHash)}) {
        if (!scenario)
            continue;
        for (const auto& given : scenario->DeckOverrides) {
            // An override that also covers a human slot is skipped, since the deck sought is the
            // opponent's. So is one whose deck the content lacks.
            const bool isForHuman = ShareSlots(given.SlotMask, PlayerSlotMask::Human);
            if (Ptr<CustomDeck> deck = FindById(Config().CustomDecks, given.Override.resourceId); deck && !isForHuman)
                return deck;
        }
    }
    // Reached when neither scenario gives a fitting deck.
    return FindById(Config().CustomDecks, match.deckTypeHash);
}

void ArenaUtils::ShowError(const std::string& bodyKey, std::function<void()> onConfirmed) {
    Notices::InsistOnFailure({.TitleText = Localized("error.generic.title"),
                              .BodyText = Localized(bodyKey),
                              .ConfirmCallback = std::move(onConfirmed)});
}

Routine ArenaUtils::WaitForAudioToFinish() {
    // A fixed moment, not a duration: started at 42, the wait ends at 52 at the latest.
    const float limit = GameTime::Now() + MaxAudioWaitTime_;
    co_await WaitUntil([limit] { return !ArenaVOManager::IsAudioPlaying() || GameTime::Now() >= limit; });
    if (GameTime::Now() >= limit)
        Log::Info(
            Format("ArenaUtils.WaitForAudioToFinish() hit MaxAudioWaitTime_({0}) moving along", MaxAudioWaitTime_));
    // One more frame passes even if no audio was playing.
    co_await NextFrame();
}

Routine ArenaUtils::WaitTicketPurchaseProfileRefresh(std::string requester,
                                                     std::function<void(int32_t)> onDoneWaiting) {
    const float start = GameTime::Now();
    Log::Info(Format("ArenaUtils.WaitTicketPurchaseProfileRefresh() MaxWaitSecs_:{0} startWaitTime:{1}", MaxWaitSecs_,
                     start));
    {
        LoadingScreenRequest loadingScreen(requester, {.HasClearBg = true});
        // With a price of 3 and 1 ticket, this waits until the profile shows 3 or more than 10
        // seconds have passed. Without arena data the price is 0, so any count from 0 up ends it
        // at once.
        co_await WaitUntil([start] { return Tickets() >= CostTickets() || GameTime::Now() - start > MaxWaitSecs_; });
    }
    Log::Info(
        Format("ArenaUtils.WaitTicketPurchaseProfileRefresh() profile tickets:{0}, costTickets:{1}, totalWaitTime:{2}",
               Tickets(), CostTickets(), GameTime::Now() - start));
    // Called after a timeout as well, with whatever the profile shows then, so the receiver must
    // compare with the price itself.
    onDoneWaiting(Tickets());
}
