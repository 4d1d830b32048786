#pragma once

#include <optional>
#include <string>

#include "config/modes/ArenaRanks.h"
#include "engine/Component.h"
#include "services/core/ProfileRecords.h"

class LocalizeScrivenTelvo;
class RankedPlayWidget;
class TooltipTrigger;

// A rank of an arena, from 9 up to 1. Its tooltip has the rank's name.
class ArenaRankItem : public Component {
    DESCRIBED(ArenaRankItem, Component)

public:
    static constexpr int32_t DefaultArenaRank_ = ArenaRanks::Lowest;
    // For a rank that does not exist, the key of the lowest one.
    static std::string GetArenaRankLocKey(int32_t rankValue);

    void UpdateUi(int32_t rankValue);

private:
    Ref<Image> RankIcon;
    Ref<Label> RankValueText;
    // May be missing.
    Ref<LocalizeScrivenTelvo> RankNameText;
    Ref<::TooltipTrigger> TooltipTrigger;
};

// Where a player stands on the ladders and in the arenas, now or at best.
class ProfileRanks : public Component {
    DESCRIBED(ProfileRanks, Component)

public:
    // Of another player.
    void Show(const ProfileStruct& profile);
    // The player's own, as they are known at each turn of the switch.
    void ShowOwn();

private:
    void Created() override;
    void Enabled() override;
    void UpdateRankedUi();

    Ref<Toggle> _bestRankToggle;
    Ref<RankedPlayWidget> _rankedPlayWidget;
    Ref<ArenaRankItem> _soloArenaRankItem;
    Ref<LocalizeScrivenTelvo> _arenaRankDisplayLbl;
    // Each may be missing. The buttons show the ladders of the player, so other players' profiles have none.
    Ref<RankedPlayWidget> _vsArenaRankedWidget;
    Ref<ArenaRankItem> _versusArenaRankItem;
    Ref<Button> _rankedPlayBtn;
    Ref<Button> _vsArenaRankedBtn;

    // None before any is shown.
    std::optional<ProfileStruct> _profile;
    bool _isOwn = false;
};
