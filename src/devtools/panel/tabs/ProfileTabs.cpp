/*
 * Shows the player's profile and statistics as the services hold them, in boxes set side by side.
 * The profile view draws its columns only when the service is ready, while the lookup of a profile
 * by ouid stays available below them. Helpers take the service itself where they have buttons, and
 * just the data where they only read. Completing a step, rolling over a season and marking ranks
 * as seen go to the service with the answer ignored.
 */
#include "devtools/panel/tabs/ProfileTabs.h"

#include "base/Log.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Stats.h"

namespace PanelTabs {

namespace {

void DrawPurse(const ProfileStruct& profile) {
    Gui::Column box(Boxed);
    Line("Name: {0}", profile.nickname);
    Line("Level: {0}", profile.level);
    Line("XP: {0}", profile.xp);
    Line("Gold: {0}", profile.gold);
    Line("Gems: {0}", profile.gems);
    Line("Tickets: {0}", profile.tickets);
}

void DrawFlags(Profile& service) {
    Gui::Column box(Boxed);
    // Walks the enumeration itself, so a new step appears without a change here. The button can
    // only set a step; for a completed one it is disabled.
    for (auto step : MembersOf<Profile::OnboardingProgressType>()) {
        Gui::Row row;
        bool isDone = service.HasOnboardingProgress(step);
        if (ButtonIf(!isDone, isDone ? "Completed" : "Set Completed", 100))
            service.SetOnboardingProgress(step, Ignored);
        Gui::Label(ToString(step));
    }
}

void DrawRollovers(Profile& service) {
    Gui::Column box(Boxed);
    // A copy with an absent list turned into an empty one, so both show the same label, and a
    // press below cannot change the list being walked.
    const auto rollovers = service.ProfileDescription().seasonRollovers.value_or(std::vector<SeasonRollOverStruct>());
    if (rollovers.empty())
        Gui::Label("No season rollover data", Wide(150));
    for (const SeasonRollOverStruct& season : rollovers) {
        // Only seasons with status Ready can be rolled over; the call itself names no season.
        if (ButtonIf(season.status == RolloverStatus::Ready, "Do Season Rollover", 200))
            service.DoSeasonRollover(Ignored);
        Line("Ladder: {0}", season.ratingMode);
        Line("Status: {0}", season.status);
        Line("Pending Gold: {0}", season.pendingGold);
        Line("Pending Gems: {0}", season.pendingGems);
        Line("Pending Tickets: {0}", season.pendingTickets);
        Line("Pending Card Type Hash: {0}", season.pendingCardTypeHash);
        Line("Pending Card Count: {0}", season.pendingCardCount);
        Line("Pending Rank: {0}", season.pendingRank);
        Line("Pending Rank Stars: {0}", season.pendingRankStars);
        Line("Season End Unix Timestamp UTC: {0}", season.seasonEndUnixTimeUTC);
        Line("Preview Start Unix Timestamp UTC: {0}", season.monthlyPreviewUnixTimeUTC);
        Line("Seconds Until Season Preview: {0}", season.SecondsUntilSeasonPreview());
        Line("Seconds Until Season End: {0}", season.SecondsUntilSeasonEnd());
    }
}

void DrawRanks(const std::vector<ProfileRating>& ratings) {
    for (const ProfileRating& rating : ratings) {
        Line("{0} Rank: {1} ({2} seen)", rating.ratingMode, rating.rank, rating.rankSeen);
        Line("{0} Rank Stars: {1} ({2} seen)", rating.ratingMode, rating.rankStars, rating.rankStarsSeen);
    }
}

void DrawRatings(Profile& service) {
    Gui::Column box(Boxed);
    // Without current ratings the Set Seen button and the maximum ratings are left out as well.
    if (service.ProfileDescription().ratings.empty())
        return Gui::Label("No ratings yet", Wide(150));
    DrawRanks(service.ProfileDescription().ratings);
    if (Gui::Button("Set Seen", Wide(100)))
        service.SetSeen(Ignored);
    Gui::Label("Max Ratings");
    DrawRanks(service.ProfileDescription().maxRatings);
}

void DrawCollections(const ProfileStruct& profile, Vector2& scrollPosition) {
    Gui::Column box({.Width = 180, .Style = "box"});
    Gui::Label("Collections");
    Gui::Scroll scroll(scrollPosition, {.MinHeight = 300});
    std::string_view collection;
    for (const CollectionStat& owned : profile.collectionStats) {
        // Exchange stores this row's name and returns the previous one, so a heading is drawn when
        // the name changes: rows A, A, B give headings A and B. Stats of one collection must be
        // adjacent, or its heading is repeated.
        if (std::exchange(collection, owned.collectionTypeName) != owned.collectionTypeName)
            Gui::Label(collection);
        Line("  {0}: {1} / {2}", owned.rarity, owned.numTypesOwned, owned.numTypes);
    }
}

}  // namespace

void ProfileTabs::DrawGUIProfile() {
    Profile& service = *Services().Profile;
    Gui::Space(30);
    RefreshButton("Refresh Profile", Services().Profile);
    if (service.IsReady()) {
        Gui::Scroll scroll(_onboardingFlagsScrollPos);
        Gui::Row columns;
        {
            // The inner braces close each column in turn, so that the next one stands beside it in
            // the row.
            Gui::Column column(Wide(400));
            DrawPurse(service.ProfileDescription());
            DrawFlags(service);
        }
        Gui::Space(5);
        {
            Gui::Column column(Wide(325));
            DrawRollovers(service);
            DrawRatings(service);
        }
        Gui::Space(5);
        DrawCollections(service.ProfileDescription(), _collectionsScrollPos);
    }
    Gui::Label("Get Profile:");
    _getProfileOuid = Gui::TextField(_getProfileOuid, Wide(300));
    if (Gui::Button("Get Profile", Wide(200))) {
        // A missing answer or an empty nickname logs nothing. The lambda captures nothing, so it
        // does not depend on the tab still being there.
        service.GetProfile(_getProfileOuid, [](const std::optional<ProfileForOuidResponse>& answer) {
            if (answer && !answer->profile.nickname.empty())
                Log::Info("Get Profile Result: " + answer->profile.nickname);
        });
    }
}

void ProfileTabs::DrawGUIStats() {
    const Stats& stats = *Services().Stats;
    Gui::Space(30);
    Line("Status: {0}", stats.Status());
    RefreshButton("Refresh Stats", Services().Stats);
    // Stays open to the end of the method, so the history box lands beside the stats box and not
    // below it.
    Gui::Row columns;
    {
        Gui::Column box({.Width = 300, .Style = "box"});
        Gui::Label("Stats");
        Gui::Scroll scroll(_statsScrollPos, {.MinHeight = 400});
        for (const auto& [category, value] : stats.StatsLookup())
            Line("{0}: {1}", category, value);
    }
    Gui::Column box(Boxed);
    Gui::Label("Match History");
    for (const auto& match : stats.MatchHistory()) {
        Line("{0}  {1}  {2}  {3}  {4}", match.matchType, match.matchMode, match.aiDifficulty, match.opponentNickname,
             match.result);
    }
}

}  // namespace PanelTabs
