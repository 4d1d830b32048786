/*
 * Fills a badge from a player's ratings or from a bare rank. ShowOwnRank passes the profile's
 * ratings to UpdateUi; UpdateUi and UpdateUiRankOnly both draw the picture through ShowEmblem and
 * then write the labels. Optional parts are tested before use, so one widget can serve layouts
 * that lack some of them.
 */
#include "ui/ranks/RankedPlayWidget.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/RankSky.h"
#include "ui/ranks/Ranks.h"

static const char* CaptionKey(bool isArena, bool isBest) {
    if (isBest)
        return isArena ? "profile.arena.bestArena.title" : "profile.ranked.bestRanked.title";
    return isArena ? "profile.arena.title" : "profile.arena.currentRanked.title";
}

DESCRIBE(RankedPlayWidget, image, _sky, _rankEmblems, _pvpColors, _vsArenaColors, _topTierColors, titleLbl,
         rankDisplayLbl, rankNumLbl, totalWinsContainer, totalWinsLbl, _tooltipTrigger);

void RankedPlayWidget::UpdateUi(std::span<const ProfileRating> displayRatings, bool isShowingBestRank,
                                const RankLadders::Ladder& ladder) {
    // The rating comes back with its rank already brought into range. The position has its own
    // record in the same list, under the ladder's LegendMode.
    const ProfileRating rating = Ranks::RatingOrDefault(displayRatings, ladder.RankMode);
    const int32_t position = Ranks::FindPosition(displayRatings, ladder.LegendMode);
    ShowEmblem(rating.rank, ladder.IsArena);
    if (_tooltipTrigger && ladder.IsArena) {
        const std::string label = Ranks::GetRankLabelText(rating.rank, position);
        // GetRankLabelText gives finished text when there is a position and otherwise a key, so
        // only the key may go through Localized.
        _tooltipTrigger->SetLocalizedMessages({Localized("arena.arenaranks.versusheader"),
                                               Ranks::ShowsPosition(rating.rank, position) ? label : Localized(label)});
    } else if (_tooltipTrigger) {
        // Clears what an arena ladder may have left here on an earlier call.
        _tooltipTrigger->SetLocalizedMessages({});
    }
    if (titleLbl)
        Ranks::SetRankLabel(*titleLbl, rating.rank, position);
    if (rankDisplayLbl)
        rankDisplayLbl->SetKey(CaptionKey(ladder.IsArena, isShowingBestRank));
    if (rankNumLbl)
        rankNumLbl->SetText(std::to_string(rating.rank));
    if (totalWinsContainer && totalWinsLbl) {
        totalWinsContainer->SetActive(isShowingBestRank);
        totalWinsLbl->SetText(Localized("profile.ranked.totalwins", rating.wins));
    }
}

bool RankedPlayWidget::ShowOwnRank(const RankLadders::Ladder& ladder) {
    const Profile& profile = *ServicesManager::Instance()->Profile;
    // The caller can try again after false, since nothing has been touched yet.
    if (!profile.IsReady())
        return false;
    UpdateUi(profile.ProfileDescription().ratings, false, ladder);
    return true;
}

void RankedPlayWidget::UpdateUiRankOnly(int32_t rank, int32_t legendRank, MatchMode matchMode) {
    ShowEmblem(rank, matchMode == MatchMode::VersusArena);
    if (titleLbl)
        Ranks::SetRankLabelNoWords(*titleLbl, rank, legendRank);
    // The same caption in arenas, too.
    if (rankDisplayLbl)
        rankDisplayLbl->SetKey(CaptionKey(false, false));
    if (rankNumLbl)
        rankNumLbl->SetText(Ranks::GetRankNumberText(rank, legendRank));
    if (totalWinsContainer)
        totalWinsContainer->SetActive(false);
}

void RankedPlayWidget::ShowEmblem(int32_t rank, bool isArena) {
    // The rank serves as an index below, and UpdateUiRankOnly passes it on as it came.
    // _rankEmblems therefore needs an entry for each rank up to Lowest.
    const int32_t shown = std::clamp(rank, RankLadders::TopTier, RankLadders::Lowest);
    if (_sky)
        _sky->Show(shown);
    if (!image)
        return;
    image->SetSprite(_rankEmblems[static_cast<size_t>(shown)]);
    // The top tier's colours go before those of the ladder, in arenas as well.
    const Tints& tints = rank == RankLadders::TopTier ? _topTierColors : isArena ? _vsArenaColors : _pvpColors;
    // Tinted colours a copy, so whatever else uses the same material keeps its look.
    image->SetMaterial(Ranks::Tinted(*image->Material(), tints));
}
