/*
 * Shows what share of each rarity's cards a player owns, one card set at a time.
 * `CollectionProgress` holds the numbers and the chosen set and hands both to the items below it,
 * which pick out their own rarity. Numbers given to `Show` are kept as they are, whereas after
 * `ShowOwn` a refresh reads them from the profile again if that is ready. `ChooseSet` only stores
 * the index, so a refresh has to follow it.
 */
#include "social/profile/CollectionProgress.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/modes/Goods.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(CollectionProgressItem, Rarity, PercentText, PercentProgressBar);
DESCRIBE(CollectionProgress, _collectionTypeLbl, _collectionNextBtn, _collectionPrevBtn, _setCount);
DESCRIBE(PlayerProfileCollectionWin, _collectionProgress, _setTabGroup);

int CollectionProgressItem::Percentage(int32_t owned, int32_t all) {
    // In the default rounding mode 1 of 8, or 12.5, gives 12, and 3 of 8, or 37.5, gives 38.
    return all <= 0 ? 0 : static_cast<int>(std::nearbyint(static_cast<float>(owned) / static_cast<float>(all) * 100));
}

void CollectionProgressItem::Show(std::span<const CollectionStat> collectionStats,
                                  std::string_view collectionTypeName) {
    // The first match counts, so the order of the numbers matters if a rarity occurs twice.
    auto stat = std::ranges::find_if(collectionStats, [&](const CollectionStat& candidate) {
        return candidate.collectionTypeName == collectionTypeName && candidate.rarity == ToString(Rarity);
    });
    const bool hasCards = stat != collectionStats.end() && stat->numTypes > 0;
    PercentText->SetText(Format("{0}%", hasCards ? Percentage(stat->numTypesOwned, stat->numTypes) : 0));
    // The bar takes the share unrounded: 1 of 8 fills 0.125 of it, while the text says 12%.
    PercentProgressBar->SetFillAmount(
        hasCards ? static_cast<float>(stat->numTypesOwned) / static_cast<float>(stat->numTypes) : 0);
}

void CollectionProgress::Created() {
    // Without these buttons the set is chosen from outside, as the tabs of
    // `PlayerProfileCollectionWin` do.
    if (!_collectionNextBtn)
        return;
    auto page = [this](int step) {
        // Wraps at both ends: with 9 sets, a step back from 0 gives (0 - 1 + 9) % 9 = 8, and a
        // step on from 8 gives 0.
        ChooseSet((_selectedCollectionIndex + step + _setCount) % _setCount);
        UpdateUi();
    };
    _collectionNextBtn->OnClick.Add(this, [page] { page(1); });
    _collectionPrevBtn->OnClick.Add(this, [page] { page(-1); });
}

void CollectionProgress::Show(const std::vector<CollectionStat>& collectionStats) {
    _collectionStats = collectionStats;
    UpdateUi();
}

void CollectionProgress::ShowOwn(const std::string& loggedAs) {
    _loggedAs = loggedAs;
    UpdateUi();
}

void CollectionProgress::ChooseSet(int index) {
    _selectedCollectionIndex = index >= 0 && index < std::ssize(CardSetGoods::All()) ? index : 0;
}

void CollectionProgress::UpdateUi() {
    if (!_loggedAs.empty() && Services().Profile->IsReady()) {
        // Of several numbers for one rarity the last one counts here, in another player's profile the first one.
        const auto& stats = Services().Profile->ProfileDescription().collectionStats;
        // Reversed because the items search from the front and so meet the last number first.
        _collectionStats.assign(stats.rbegin(), stats.rend());
    }
    const CardSetGoods& set = CardSetGoods::All()[static_cast<size_t>(_selectedCollectionIndex)];
    _collectionTypeLbl->SetKey(Format("profile.set.{0}.name", set.Number));
    if (!_loggedAs.empty() && !Lists::Contains(_collectionStats, set.Name, &CollectionStat::collectionTypeName))
        Log::Info(Format("{0} failed to find any user collection data, zeroing stats. curTypeName:\"{1}\"", _loggedAs,
                         set.Name));
    // Includes inactive items, so that their numbers are current when they appear.
    for (const auto& item : Object().GetComponentsInChildren<CollectionProgressItem>(Inactive::Include))
        item->Show(_collectionStats, set.Name);
}

void PlayerProfileCollectionWin::FirstFrame() {
    _setTabGroup->OnTabSelected.Add(this, &PlayerProfileCollectionWin::HandleOnSetTabSelected);
    // Comes after the handler is added, so that the handler can hear of the tab this selects.
    _setTabGroup->Object().GetComponentInChildren<Toggle>(Inactive::Include)->SetOn(true);
}

void PlayerProfileCollectionWin::HandleOnSetTabSelected(int index) {
    _collectionProgress->ChooseSet(index);
    UpdateUi();
}

void PlayerProfileCollectionWin::UpdateUi() {
    // Until the profile is ready the display stays as it is, but the set chosen by a tab is kept
    // for the next call.
    if (ServicesManager::Instance()->Profile->IsReady())
        _collectionProgress->ShowOwn("PlayerProfileCollectionWin.UpdateUi()");
}
