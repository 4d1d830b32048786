/*
 * Turns rating records into what a badge shows: a valid rank, a position, a title or number, and a
 * coloured material. Rank and position come from separate records, and ShowsPosition decides
 * whether the position takes the place of the title or number. Nothing is kept between calls.
 */
#include "ui/ranks/Ranks.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// Rank 12 gives "ranked.title.constellation12"; the top tier has a key of its own.
static std::string TitleKey(int32_t rank) {
    return rank == RankLadders::TopTier ? "Legend.title" : Format("ranked.title.constellation{0}", rank);
}

ProfileRating Ranks::GetDefaultRating(const std::string& ratingMode) {
    ProfileRating rating;
    rating.ratingMode = ratingMode;
    // Numbers fall as ranks rise, so Lowest is the largest valid number.
    rating.rank = rating.rankSeen = RankLadders::Lowest;
    return rating;
}

const ProfileRating* Ranks::FindRating(std::span<const ProfileRating> ratings, const std::string& ratingMode) {
    return Lists::Find(ratings, ratingMode, &ProfileRating::ratingMode);
}

ProfileRating Ranks::RatingOrDefault(std::span<const ProfileRating> ratings, const std::string& ratingMode) {
    const ProfileRating* known = FindRating(ratings, ratingMode);
    ProfileRating rating = known ? *known : GetDefaultRating(ratingMode);
    // Both ranks are corrected in the copy, and the caller's list stays as it is. The exchange
    // hands back the number as it came, so a difference means that it was out of range.
    for (int32_t* rank : {&rating.rank, &rating.rankSeen}) {
        const int32_t sent = std::exchange(*rank, std::clamp(*rank, RankLadders::TopTier, RankLadders::Lowest));
        if (sent != *rank)
            Log::Warning(Format("There is no rank {0} in {1}; rank {2} is shown.", sent, ratingMode, *rank));
    }
    return rating;
}

int32_t Ranks::FindPosition(std::span<const ProfileRating> ratings, const std::string& legendMode) {
    const ProfileRating* top = FindRating(ratings, legendMode);
    // In this record the rank field holds the position, so it is not clamped to the ranks of the
    // ladder.
    return top ? top->rank : RankLadders::NoPosition;
}

Asset<Material> Ranks::Tinted(const Material& material, const Tints& tints) {
    constexpr const char* Properties[] = {"_Tex1_Color", "_Tex2_Color", "_Tex3_Color"};
    Asset<Material> copy = material.Copy();
    // Properties must have a name for each colour in Tints.
    for (size_t i = 0; i < tints.size(); i++)
        copy->SetColour(Properties[i], tints[i]);
    return copy;
}

bool Ranks::ShowsPosition(int32_t rank, int32_t legendRank) {
    return rank == RankLadders::TopTier && legendRank != RankLadders::NoPosition;
}

std::string Ranks::GetRankLabelText(int32_t rank, int32_t legendRank) {
    if (!ShowsPosition(rank, legendRank))
        return TitleKey(rank);
    // A position of 0 that gets this far is written as a dash, 57 as "57".
    return Localized("profile.ranked.legendrank", legendRank == 0 ? "-" : std::to_string(legendRank));
}

std::string Ranks::GetRankNumberText(int32_t rank, int32_t legendRank) {
    if (ShowsPosition(rank, legendRank))
        return Localized("ranked.legend.nowords", legendRank);
    // The top tier without a position gets a blank instead of its number.
    return rank == RankLadders::TopTier ? " " : std::to_string(rank);
}

void Ranks::SetRankLabel(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank) {
    // Finished text and keys enter the label by different calls, so the two cases must stay apart.
    if (ShowsPosition(rank, legendRank))
        label.SetLocalizedText(GetRankLabelText(rank, legendRank));
    else
        SetRankLabelTitleOnly(label, rank);
}

void Ranks::SetRankLabelNoWords(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank) {
    label.SetLocalizedText(GetRankNumberText(rank, legendRank));
}

void Ranks::SetRankLabelTitleOnly(LocalizeScrivenTelvo& label, int32_t rank) {
    label.SetKey(TitleKey(rank));
}
