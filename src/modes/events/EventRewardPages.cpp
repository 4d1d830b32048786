#include "modes/events/EventRewardPages.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/events/EventUtils.h"
#include "modes/events/EventsLandingWin.h"
#include "store/sales/RewardContentsPopup.h"
#include "store/sales/TargetedSaleEntry.h"
#include "ui/controls/UiTable.h"

namespace {

constexpr int PacksColumn = 1;
constexpr int ExtrasColumn = 4;

// Currencies come by their kind, or by the hash of their name.
ContentEntryType KindOf(ContentEntryType type) {
    using enum ContentEntryType;
    return type == gold ? Gold : type == gems ? SoulGem : type == event_tickets ? EventTicket : type;
}

UiTable::FillCell Number(int32_t number) {
    return [=](SceneObject& cell, int) { cell.GetComponentInChildren<Label>(true)->SetText(std::to_string(number)); };
}

// For more than the slots take, the cell shows a picture of its own.
UiTable::FillCell Slots(std::vector<ContentEntry> entries) {
    return [=](SceneObject& cell, int) {
        const bool fit = std::ssize(entries) <= cell.ChildCount();
        cell.GetComponent<Image>()->SetAlpha(fit ? 0 : 1);
        cell.GetComponent<Button>()->SetInteractable(!entries.empty());
        for (size_t i = 0; const Ref<SceneObject>& slot : cell.Children()) {
            slot->SetActive(fit && i < entries.size());
            if (!slot->IsActiveSelf())
                continue;
            const ContentEntry& entry = entries[i++];
            slot->GetComponent<TargetedSaleEntry>()->SetData(entry);
            Ref<SceneObject> amount = slot->FindChild("Reward_Amount");
            amount->SetActive(entry.Count > 1);
            amount->GetComponentInChildren<Label>(true)->SetText(std::to_string(entry.Count));
        }
    };
}

}  // namespace

DESCRIBE(EventsWinRewardsTable) {
    FIELD(_rewardsTable);
}

EventsWinRewardsTable::Row EventsWinRewardsTable::Sort(const std::vector<ContentEntry>& contents) {
    Row row;
    for (ContentEntry entry : contents) {
        entry.ContentType = KindOf(entry.ContentType);
        if (entry.ContentType == ContentEntryType::Gold)
            row.Gold += entry.Count;
        else if (entry.ContentType == ContentEntryType::SoulGem)
            row.Gems += entry.Count;
        else
            (TargetedSaleEntry::IsPack(entry.ContentType) ? row.Packs : row.Extras).push_back(entry);
    }
    return row;
}

void EventsWinRewardsTable::SetData(const std::vector<EventDescriptionStruct::RewardTableEntry>& tiers) {
    _rows.clear();
    std::vector<std::vector<UiTable::FillCell>> cells;
    for (const auto& tier : tiers) {
        const Row& row = _rows.emplace_back(Sort(tier.rewardContents));
        cells.push_back({Number(tier.cutoff), Slots(row.Packs), Number(row.Gold), Number(row.Gems), Slots(row.Extras)});
    }
    _rewardsTable->SetData(std::move(cells), [this](int row, int column) { OnCellClicked(row, column); });
}

void EventsWinRewardsTable::OnCellClicked(int row, int column) const {
    const Row& contents = _rows.at(static_cast<size_t>(row));
    if (column == PacksColumn || column == ExtrasColumn)
        RewardContentsPopup::Create(column == PacksColumn ? contents.Packs : contents.Extras);
}

DESCRIBE(EventsWinRewardsWin) {
    FIELD(_statusLbl);
    FIELD(_lossesWidget);
    FIELD(_rewardsTable);
}

void EventsWinRewardsWin::SetData(const EventDescriptionStruct& event) {
    auto tiers = event.rewardTableWins;
    std::ranges::stable_sort(tiers, std::greater(), &EventDescriptionStruct::RewardTableEntry::cutoff);
    _rewardsTable->SetData(tiers);
    _statusLbl->SetText(EventUtils::GetWinsText(event));
    _lossesWidget->SetData(event);
}

DESCRIBE(EventsRankRewardsWin) {
    FIELD(_rankLbl);
    FIELD(_winsLbl);
    FIELD(_lossesLbl);
    FIELD(_runsLbl);
    FIELD(_rewardsTable);
}

void EventsRankRewardsWin::SetData(const EventDescriptionStruct& event) {
    _rewardsTable->SetData(event.rewardTableRanks);
    _rankLbl->SetText(EventUtils::GetRankText(event));
    _winsLbl->SetText(std::to_string(event.totalWins));
    _lossesLbl->SetText(std::to_string(event.totalLosses));
    _runsLbl->SetText(std::to_string(event.totalRuns));
}
