/*
 * Builds the reward tables of an event, one by wins and one by rank. Each page hands its tiers to
 * its table together with a test that says which cutoffs the player has reached. The table sorts
 * the contents of a tier into gold, gems, packs and extras, keeps that row for later clicks, and
 * turns it into functions that fill the cells. A click on packs or extras finds the kept row by
 * its index and opens a popup with its entries.
 */
#include "modes/events/EventRewardPages.h"

#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/events/EventUtils.h"
#include "modes/events/EventsLandingWin.h"
#include "store/sales/RewardContentsPopup.h"
#include "store/sales/TargetedSaleEntry.h"
#include "ui/controls/UiTable.h"

namespace {

// These follow the order in which SetData lists a row's cells: threshold 0, packs 1, gold 2, gems
// 3, extras 4.
constexpr int PacksColumn = 1;
constexpr int ExtrasColumn = 4;

// The backend names currencies by their kind or by the hash of their name.
ContentEntryType KindOf(ContentEntryType type) {
    using enum ContentEntryType;
    return type == gold ? Gold : type == gems ? SoulGem : type == event_tickets ? EventTicket : type;
}

void Write(const SceneObject& where, int32_t number) {
    where.GetComponentInChildren<Label>(Inactive::Include)->SetText(std::to_string(number));
}

UiTable::FillCell Threshold(int32_t cutoff, bool isReached) {
    return [=](SceneObject& cell, int) {
        cell.FindChild("Reached")->SetActive(isReached);
        Write(cell, cutoff);
    };
}

UiTable::FillCell Amount(int32_t amount) {
    return [=](SceneObject& cell, int) { Write(cell, amount); };
}

void ShowPile(const SceneObject& pile, const ContentEntry& entry) {
    const int32_t count = entry.Count;
    pile.GetComponent<TargetedSaleEntry>()->SetData(entry);
    // A count of 2 shows First and Second with the number 2; a count of 5 shows all three and the
    // number 5.
    for (int32_t i = 0; const char* thing : {"First", "Second", "Third"})
        pile.FindChild(thing)->SetActive(i++ < count);
    pile.FindChild("Text")->SetActive(count > 1);
    Write(*pile.FindChild("Text"), count);
}

void ShowSign(const SceneObject& slot, const SceneObject& cell, const ContentEntry& entry) {
    auto sign = slot.GetComponent<TargetedSaleEntry>();
    // A card that is previewed stands beside all signs.
    sign->SetHoverTransform(&Rectangle::Of(cell.Transform()));
    sign->SetData(entry);
    Ref<SceneObject> amount = slot.FindChild("Reward_Amount");
    if (!amount)
        return Log::Error("EventsWinRewardsTable is expecting a child named Reward_Amount.");
    amount->SetActive(entry.Count > 1);
    Write(*amount, entry.Count);
}

// A cell shows a sign for each entry, or its own picture when there are more entries than signs. A single entry of the
// pictured type is drawn as a pile.
UiTable::FillCell Things(std::vector<ContentEntry> entries, ContentEntryType pictured) {
    return [=](SceneObject& cell, int) {
        const Ref<SceneObject> things = cell.FindChild("Things"), pile = things->FindChild("Pile");
        // One entry of the pictured type with a count of 5 makes a pile, while two entries make
        // two signs if there is room.
        const bool isPile = entries.size() == 1 && entries[0].ContentType == pictured;
        // The first child is the pile; all others are signs.
        const bool hasRoom = std::ssize(entries) < things->ChildCount();
        // With four children there are three signs, so three entries fit and a fourth brings back
        // the cell's own picture, which is otherwise transparent.
        cell.GetComponent<Image>()->SetAlpha(hasRoom ? 0 : 1);
        cell.GetComponent<Button>()->SetInteractable(!entries.empty());
        pile->SetActive(isPile);
        if (isPile)
            ShowPile(*pile, entries[0]);
        for (int32_t i = 0; i + 1 < things->ChildCount(); i++) {
            SceneObject& slot = *things->Child(i + 1);
            slot.SetActive(hasRoom && !isPile && i < std::ssize(entries));
            // An active slot implies that i is below the number of entries, which keeps the index
            // in range.
            if (slot.IsActiveSelf())
                ShowSign(slot, cell, entries[static_cast<size_t>(i)]);
        }
    };
}

}  // namespace

DESCRIBE(EventsWinRewardsTable, _rewardsTable);

EventsWinRewardsTable::Row EventsWinRewardsTable::Sort(const std::vector<ContentEntry>& contents) {
    Row row;
    // Each entry is a copy, so its type can be unified here while the tier stays as it came.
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

void EventsWinRewardsTable::SetData(const std::vector<EventDescriptionStruct::RewardTableEntry>& tiers,
                                    FunctionRef<bool(int32_t cutoff)> isReached) {
    // Rows and cells grow in step, so the row number of a click is also the index into _rows.
    _rows.clear();
    std::vector<std::vector<UiTable::FillCell>> cells;
    for (const auto& tier : tiers) {
        // The reference holds until the next emplace_back; the cells below copy what they need
        // from it.
        const Row& row = _rows.emplace_back(Sort(tier.rewardContents));
        cells.push_back({Threshold(tier.cutoff, isReached(tier.cutoff)),
                         Things(row.Packs, ContentEntryType::CardPack_Core), Amount(row.Gold), Amount(row.Gems),
                         Things(row.Extras, ContentEntryType::EventTicket)});
    }
    _rewardsTable->SetData(std::move(cells), [this](int row, int column) { OnCellClicked(row, column); });
}

void EventsWinRewardsTable::OnCellClicked(int row, int column) const {
    if (column == PacksColumn || column == ExtrasColumn)
        RewardContentsPopup::Create(column == PacksColumn ? GetPackEntries(row) : GetExtraEntries(row));
}

DESCRIBE(EventsWinRewardsWin, _statusLbl, _lossesWidget, _rewardsTable);

void EventsWinRewardsWin::SetData(const EventDescriptionStruct& event) {
    auto tiers = event.rewardTableWins;
    // Works on a copy. Cutoffs 3, 7 and 5 are listed as 7, 5 and 3, and five wins then reach the
    // last two.
    std::ranges::stable_sort(tiers, std::greater(), &EventDescriptionStruct::RewardTableEntry::cutoff);
    const int32_t wins = EventUtils::GetCurrentRun(event).wins;
    _rewardsTable->SetData(tiers, [wins](int32_t cutoff) { return wins >= cutoff; });
    _statusLbl->SetText(EventUtils::GetWinsText(event));
    _lossesWidget->SetData(event);
}

DESCRIBE(EventsRankRewardsWin, _rankLbl, _winsLbl, _lossesLbl, _runsLbl, _rewardsTable);

void EventsRankRewardsWin::SetData(const EventDescriptionStruct& event) {
    // A ranking of 0 reaches no tier. Rank 8 reaches the cutoff 10 but not 5, because a smaller
    // rank is better here.
    _rewardsTable->SetData(event.rewardTableRanks,
                           [&event](int32_t cutoff) { return event.ranking > 0 && event.ranking <= cutoff; });
    _rankLbl->SetText(std::to_string(event.ranking));
    _winsLbl->SetText(std::to_string(event.totalWins));
    _lossesLbl->SetText(std::to_string(event.totalLosses));
    _runsLbl->SetText(std::to_string(event.totalRuns));
}
