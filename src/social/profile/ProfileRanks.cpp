/*
 * Shows a player's ladder and arena ranks, either the current or the best ones. Show and ShowOwn
 * only settle whose profile it is; UpdateRankedUi then picks one of its two rating lists and hands
 * it to the widgets, and it runs again at each turn of the switch. ShowOwn holds for good: from
 * then on, every update made while the profile service is ready replaces the stored profile with
 * the player's own.
 */
#include "social/profile/ProfileRanks.h"

#include "assets/UIResourceManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/ranks/RankedResultWin.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ArenaRankItem, RankIcon, RankValueText, RankNameText, TooltipTrigger);
DESCRIBE(ProfileRanks, _bestRankToggle, _rankedPlayWidget, _soloArenaRankItem, _arenaRankDisplayLbl,
         _vsArenaRankedWidget, _versusArenaRankItem, _rankedPlayBtn, _vsArenaRankedBtn);

constexpr const char* ArenaRankLocKeys[] = {
    "profile.arenaranks.name.GrandChampion", "profile.arenaranks.name.Champion", "profile.arenaranks.name.Hero",
    "profile.arenaranks.name.Gladiator",     "profile.arenaranks.name.Warrior",  "profile.arenaranks.name.FireKeeper",
    "profile.arenaranks.name.OnionCutter",   "profile.arenaranks.name.Brawler",  "profile.arenaranks.name.PotWasher"};

// A mode without a rating counts as the lowest rank.
static int32_t ArenaRankOf(std::span<const ProfileRating> ratings, const char* ratingMode) {
    const ProfileRating* rating = Ranks::FindRating(ratings, ratingMode);
    return rating ? rating->rank : ArenaRankItem::DefaultArenaRank_;
}

static void ShowLadder(const RankLadders::Ladder& ladder) {
    // Holds its own copy of the ladder, so it does not depend on how long the caller's reference
    // lasts.
    auto show = [ladder](SceneObject& window) {
        window.GetComponent<RankedResultWin>()->ShowWindow(RankedResultWin::DisplayMode::PROFILE, ladder);
    };
    WinManager::Instance()->ShowWindow("RankedResultWin", show, {.FadeInOnly = true, .IsFront = true});
}

std::string ArenaRankItem::GetArenaRankLocKey(int32_t rankValue) {
    // Ranks count from 1 and the table from 0, so rank 1 reads the first entry. A rank such as 0
    // or 12 is replaced by the lowest before the 1 is taken off, which keeps the index inside the
    // table.
    return ArenaRankLocKeys[(rankValue >= 1 && rankValue <= DefaultArenaRank_ ? rankValue : DefaultArenaRank_) - 1];
}

void ArenaRankItem::UpdateUi(int32_t rankValue) {
    RankIcon->SetSprite(UIResourceManager::Instance()->GetArenaRankIcon(rankValue));
    RankValueText->SetText(std::to_string(rankValue));
    if (RankNameText)
        RankNameText->SetKey(GetArenaRankLocKey(rankValue));
    TooltipTrigger->SetLocKeys({GetArenaRankLocKey(rankValue)});
}

void ProfileRanks::Created() {
    _bestRankToggle->OnValueChanged.Add(this, &ProfileRanks::UpdateRankedUi);
    if (_rankedPlayBtn)
        _rankedPlayBtn->OnClick.Add([] { ShowLadder(RankLadders::RankedLadder); });
    if (_vsArenaRankedBtn)
        _vsArenaRankedBtn->OnClick.Add([] { ShowLadder(RankLadders::ArenaLadder); });
    // If no profile has been given yet, this sets only the tooltip of the switch.
    UpdateRankedUi();
}

void ProfileRanks::Enabled() {
    // Each time the component is enabled, it starts with the current ranks again.
    _bestRankToggle->SetOn(false);
}

void ProfileRanks::Show(const ProfileStruct& profile) {
    _profile = profile;
    UpdateRankedUi();
}

void ProfileRanks::ShowOwn() {
    _isOwn = true;
    UpdateRankedUi();
}

void ProfileRanks::UpdateRankedUi() {
    const bool showsBest = _bestRankToggle->IsOn();
    // The key is that of the view not shown now, the one a click leads to. It is set before the
    // early return below, so it is right even without a profile.
    _bestRankToggle->GetComponent<TooltipTrigger>()->SetLocKeys(
        {showsBest ? "profile.changestatedisplay.current.tooltip" : "profile.changestatedisplay.best.tooltip"});
    // Fetched at each update instead of once in ShowOwn, so newer ratings appear. Until the
    // service is ready, a profile stored before stays.
    if (_isOwn && Services().Profile->IsReady())
        _profile = Services().Profile->ProfileDescription();
    if (!_profile)
        return;
    const std::vector<ProfileRating>& ratings = showsBest ? _profile->maxRatings : _profile->ratings;
    _rankedPlayWidget->UpdateUi(ratings, showsBest, RankLadders::RankedLadder);
    if (_vsArenaRankedWidget)
        _vsArenaRankedWidget->UpdateUi(ratings, showsBest, RankLadders::ArenaLadder);
    _soloArenaRankItem->UpdateUi(ArenaRankOf(ratings, ArenaRanks::Solo));
    if (_versusArenaRankItem)
        _versusArenaRankItem->UpdateUi(ArenaRankOf(ratings, ArenaRanks::Versus));
    _arenaRankDisplayLbl->SetKey(showsBest ? "profile.arena.bestArena.title" : "profile.arena.title");
}
