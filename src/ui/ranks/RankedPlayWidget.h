#pragma once

#include <span>

#include "base/Math.h"
#include "config/match/MatchMode.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "services/core/ProfileRecords.h"
#include "ui/ranks/Ranks.h"

class LocalizeScrivenTelvo;
class RankSky;
class TooltipTrigger;

// The badge of a rank: its constellation in the colours of its ladder, or in a sky. What is missing is not shown. The
// template `RankBadge` has the emblem and the number.
class RankedPlayWidget : public Component {
    DESCRIBED(RankedPlayWidget, Component)

public:
    void UpdateUi(std::span<const ProfileRating> displayRatings, bool isShowingBestRank,
                  const RankLadders::Ladder& ladder);
    // Shows the player's current rank. False, with nothing changed, until the profile is known.
    bool ShowOwnRank(const RankLadders::Ladder& ladder);
    // For a player of whom no more is known.
    void UpdateUiRankOnly(int32_t rank, int32_t legendRank, MatchMode matchMode);

private:
    // The colours of the sky, the rim and the stars.
    using Tints = Ranks::Tints;

    void ShowEmblem(int32_t rank, bool isArena);

    Ref<Image> image;
    Ref<RankSky> _sky;
    // By rank.
    std::vector<Asset<Sprite>> _rankEmblems;
    Tints _pvpColors;
    Tints _vsArenaColors;
    Tints _topTierColors;
    Ref<LocalizeScrivenTelvo> titleLbl;
    Ref<LocalizeScrivenTelvo> rankDisplayLbl;
    Ref<Label> rankNumLbl;
    Ref<SceneObject> totalWinsContainer;
    Ref<Label> totalWinsLbl;
    Ref<TooltipTrigger> _tooltipTrigger;
};
