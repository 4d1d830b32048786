/*
 * Builds the description of a player that clients get, and answers the calls of the profile
 * endpoint. Describe gathers account fields, possessions, ranks and collection into one value,
 * which goes unchanged to the player and with some values set to zero to others. Onboarding steps
 * arrive as numbers, become bits, and pass through AddOnboardingFlags, which also moves on the
 * shop lesson, the personal sale and the quests. Reset puts an account back to its start but keeps
 * its identity and sessions.
 */
#include <utility>

#include "localserver/Content.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/collection/GenericInventory.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/MatchResults.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/progress/Profiles.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/shop/PersonalSale.h"

namespace LocalServer {

// Who players are to each other, and the first steps of new ones.

namespace {

// How much of each set a player owns, by rarity. One copy is enough.
JsonValue DescribeCollection(const Possessions& owned) {
    JsonValue stats{JsonValue::List()};
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const EnumInfo::Member& rarity : DescribeEnum(CardRarity()).Members()) {
            int types = 0;
            int typesOwned = 0;
            for (const Ptr<Card>& card : set->Cards) {
                // Cards that are out of production or don't have the normal source count neither
                // as owned nor as available, so they can't keep a set from being complete.
                if (!card->Production || card->Source != CardSource::Normal || ToString(card->Rarity) != rarity.Name)
                    continue;
                types++;
                // The comparison adds 0 or 1, so three copies of a card still count as one type.
                typesOwned += owned.CopiesOf(card->ResourceId.Id).Total() > 0;
            }
            // A rarity that the set has no countable cards of is left out. With 10 such cards, 4
            // of them owned, the entry says 4 of 10.
            if (types > 0)
                stats.Append(JsonValue()
                                 .Set("collectionTypeName", set->Name)
                                 .Set("rarity", std::string(rarity.Name))
                                 .Set("numTypesOwned", typesOwned)
                                 .Set("numTypes", types));
        }
    }
    return stats;
}

JsonValue DescribeOther(LocalBackend& backend, const Action& action) {
    std::string ouid = action.Body["ouid"].AsText();
    // The id comes from the request, so it is looked up before anything is read from the account.
    if (!backend.State().accounts.contains(ouid))
        return LocalBackend::Failure(ResultCode::BadParameters);
    // Starts from the full description and overwrites values with zero, so that the answer has the
    // same fields as the player's own.
    JsonValue profile = Profiles::Describe(backend, ouid);
    // These values concern only the player.
    for (const char* secret : {"gold", "gems", "tickets", "onboardingProgressFlags"})
        profile.Set(secret, 0);
    return JsonValue().Set("profile", profile).Set("categories", Profiles::DescribeSelection(backend, ouid));
}

JsonValue SetOnboardingProgress(LocalBackend& backend, const Action& action) {
    // A missing number falls back to -1, which the range check turns down.
    const int64_t step = action.Body["progressType"].AsInt(-1);
    // Checked before the cast: only 0 up to one less than Count stand for a step and may become a
    // bit.
    if (step < 0 || step >= static_cast<int64_t>(OnboardingProgressType::Count))
        return LocalBackend::Failure(ResultCode::BadParameters);
    Profiles::AddOnboardingFlags(backend, action.Ouid, BitOf(static_cast<OnboardingProgressType>(step)));
    return JsonValue();
}

// The account stays, and who is signed on to it; all else begins anew.
JsonValue Reset(LocalBackend& backend, const Action& action) {
    Account& account = backend.ChangeAccount(action.Ouid);
    // The new value is built completely from the old fields before it is assigned, so the account
    // can be read and replaced in one statement. Fields not named here, such as rewards, quests
    // and match history, return to their defaults; a new field that must survive a reset has to be
    // listed.
    account = {.username = account.username,
               .nickname = account.nickname,
               .password = account.password,
               .email = account.email,
               .country = account.country,
               .allowTP = account.allowTP,
               .device = account.device,
               .sessions = account.sessions};
    // The starting goods and decks come after the clearing, which would otherwise remove what is
    // stored in the account.
    Possessions(backend, action.Ouid).GiveStart();
    PlayerDecks(backend, action.Ouid).GiveStart();
    return JsonValue();
}

const BackendPart profiles([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Profile, "fetch", [](LocalBackend& server, const Action& action) {
        return JsonValue().Set("profile", Profiles::Describe(server, action.Ouid));
    });
    backend.ForPlayers(EndpointType::Profile, "getProfileForOuid", &DescribeOther);
    backend.ForPlayers(EndpointType::Profile, "setOnboardingProgress", &SetOnboardingProgress);
    // Marks both the rank standings and the arena ranks as seen, the two sources that Describe
    // combines in its ratings.
    backend.ForPlayers(EndpointType::Profile, "setSeen", [](LocalBackend& server, const Action& action) {
        RankStandings(server, action.Ouid).SetSeen();
        ArenaRuns::SetRanksSeen(server, action.Ouid);
        return JsonValue();
    });
    backend.ForPlayers(EndpointType::Profile, "doSeasonRollover", [](LocalBackend& server, const Action& action) {
        RankStandings(server, action.Ouid).BeginSeason();
        return JsonValue();
    });
    backend.ForPlayers(EndpointType::Profile, "doE3Reset", &Reset);
    backend.ForPlayers(EndpointType::Profile, "requestOptOut", [](LocalBackend& server, const Action& action) {
        Accounts::Erase(server, action.Ouid);
        return JsonValue();
    });
    // These calls are answered, but this backend makes no use of them.
    for (const char* name : {"logMatchStart", "requestOptIn"})
        backend.ForPlayers(EndpointType::Profile, name, [](const Action&) { return JsonValue(); });
});

}  // namespace

JsonValue Profiles::Describe(LocalBackend& backend, const std::string& ouid) {
    const Account& account = backend.AccountOf(ouid);
    Possessions owned(backend, ouid);
    RankStandings ranks(backend, ouid);
    // Current and best standings take the same way through WithRanks, so a change there affects
    // both ratings and maxRatings.
    return JsonValue()
        .Set("nickname", account.nickname)
        .Set("level", owned.Level())
        .Set("gold", owned.Amount(Currency::gold))
        .Set("gems", owned.Amount(Currency::gems))
        .Set("xp", owned.Amount(Currency::xp))
        .Set("tickets", owned.Amount(Currency::tickets))
        .Set("onboardingProgressFlags", account.onboardingProgressFlags)
        .Set("dailyGold", MatchResults::GoldOfToday(backend, ouid))
        .Set("ratings", ArenaRuns::WithRanks(backend, ouid, ranks.Describe()))
        .Set("maxRatings", ArenaRuns::WithRanks(backend, ouid, ranks.DescribeBest()))
        .Set("collectionStats", DescribeCollection(owned))
        .Set("seasonRollovers", ranks.DescribeSeasons());
}

// Bits are only added here, never cleared, so reporting a step again leaves the flags as they are.
void Profiles::AddOnboardingFlags(LocalBackend& backend, const std::string& ouid, int64_t added) {
    int64_t& flags = backend.ChangeAccount(ouid).onboardingProgressFlags;
    // Keeps the old flags to tell which bits are new. With flags 0101 and added 0110, the flags
    // become 0111 and only 0010 is new.
    const int64_t before = std::exchange(flags, flags | added);
    // True only in the call that first sets this bit, so a repeated report doesn't end the lesson
    // again.
    if (added & ~before & BitOf(OnboardingProgressType::IsShopTutorialComplete))
        Possessions(backend, ouid).EndShopLesson();
    PersonalSale::Begin(backend, ouid);
    // Has to follow the change of the flags, because the quest log reads them: daily quests are
    // offered only once HasUnlockedMenu is set.
    QuestLog::GoOn(backend, ouid);
}

JsonValue Profiles::DescribeSelection(const LocalBackend& backend, const std::string& ouid) {
    JsonValue categories{JsonValue::List()};
    // Gives one entry for each category that SelectedBy returns; with none, the answer is still a
    // list, but an empty one.
    for (const auto& [category, selected] : GenericInventory::SelectedBy(backend.AccountOf(ouid)))
        categories.Append(JsonValue().Set("category", category).Set("selected", selected));
    return categories;
}

}  // namespace LocalServer
