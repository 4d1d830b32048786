/*
 * Declares two reward pages, by wins and by rank, and the table component that both of them hold.
 * A page gets an event through SetData and passes the tiers on with a test for reached cutoffs.
 * The table keeps the sorted contents of these tiers, so that a clicked cell can look them up by
 * its row.
 */
#pragma once

#include <vector>

#include "base/FunctionRef.h"
#include "engine/Component.h"
#include "services/features/matches/EventDescription.h"

class EventsLossesWidget;
class UiTable;

// What each tier brings: threshold, packs, gold, gems and all else. The cells of packs and extras open their contents.
class EventsWinRewardsTable : public Component {
    DESCRIBED(EventsWinRewardsTable, Component)

public:
    // Replaces the earlier rows. The test is called before this returns and isn't kept, so it may
    // refer to locals of the caller.
    void SetData(const std::vector<EventDescriptionStruct::RewardTableEntry>& tiers,
                 FunctionRef<bool(int32_t cutoff)> isReached);
    // The reference is good until the next SetData; a row outside the table throws.
    const std::vector<ContentEntry>& GetPackEntries(int row) const { return _rows.at(static_cast<size_t>(row)).Packs; }
    const std::vector<ContentEntry>& GetExtraEntries(int row) const {
        return _rows.at(static_cast<size_t>(row)).Extras;
    }

private:
    struct Row {
        int32_t Gold = 0;
        int32_t Gems = 0;
        std::vector<ContentEntry> Packs;
        std::vector<ContentEntry> Extras;
    };

    static Row Sort(const std::vector<ContentEntry>& contents);
    void OnCellClicked(int row, int column) const;

    Ref<UiTable> _rewardsTable;

    std::vector<Row> _rows;
};

class EventsWinRewardsWin : public Component {
    DESCRIBED(EventsWinRewardsWin, Component)

public:
    void SetData(const EventDescriptionStruct& event);

private:
    Ref<Label> _statusLbl;
    Ref<EventsLossesWidget> _lossesWidget;
    Ref<EventsWinRewardsTable> _rewardsTable;
};

class EventsRankRewardsWin : public Component {
    DESCRIBED(EventsRankRewardsWin, Component)

public:
    void SetData(const EventDescriptionStruct& event);

private:
    Ref<Label> _rankLbl;
    Ref<Label> _winsLbl;
    Ref<Label> _lossesLbl;
    Ref<Label> _runsLbl;
    Ref<EventsWinRewardsTable> _rewardsTable;
};
