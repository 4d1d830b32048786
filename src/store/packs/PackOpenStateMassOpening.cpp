/*
 * Opens many packs in one go, either those of one kind or, with an empty key, those of all
 * unlocked kinds. The player is asked first; agreeing stores the key and sets one of two waiting
 * modes. MassOpenPacks then reads the stored key to count the packs, prepare the table and start
 * the service, whose progress and result come back through callbacks bound to the visit. Both a
 * refused opening and the player's OK end in EndMassOpening, which returns to INTRO_ANIMATION.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "menu/hints/MenuHints.h"
#include "services/core/ServicesManager.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpenState.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

using enum PackOpenMode;

// Locked groups add nothing, even when asked for by key. With unlocked groups of 3 and 5 and a
// locked one of 2, an empty key gives 8 and the locked group's own key gives 0.
int32_t PackOpenState::CountOpenable(const std::string& bundleKey) const {
    int32_t total = 0;
    for (const CardPackGroup& group : _packGroups) {
        if (!group.IsLocked && (bundleKey.empty() || group.Key == bundleKey))
            total += group.Count;
    }
    return total;
}

void PackOpenState::AskToMassOpen(const std::string& bundleKey) {
    SetPackCollidersEnabled(false);
    _packOpenWin->SetMassOpenInputBlockerActive(true);
    auto confirm = [this, bundleKey] {
        // Has to be stored, because MassOpenPacks takes its key from this member and not from a
        // parameter.
        _massOpenBundleKey = bundleKey;
        ResetOpenedCards(true);
        SetPackOpenMode(bundleKey.empty() ? WAIT_FOR_MULTIPLE_CONTENTS : WAIT_FOR_INDIVIDUAL_MASS_CONTENTS);
    };
    auto decline = [this] {
        // The mode is read when the answer comes, so the packs can be touched again only if one
        // may be picked at that moment.
        SetPackCollidersEnabled(_mode == PACK_SELECT_IDLE);
        _packOpenWin->SetMassOpenInputBlockerActive(false);
    };
    Notices::Ask({.BodyText = Localized("commerce.packs.openAllPacks.confirm.message", CountOpenable(bundleKey)),
                  .ImageType = UIPopupWindow::GenericImageType::RewardAvailable,
                  .ConfirmCallback = _visit->WhileThere(confirm),
                  .CancelCallback = _visit->WhileThere(decline)});
}

// The other kind keeps its place and its count until the cards are there.
void PackOpenState::PutAway(const std::string& bundleKey) {
    HideHighlights();
    for (int slot = 0; slot < std::ssize(_visiblePacks); ++slot) {
        if (_visiblePacks[slot]->BundleKey != bundleKey)
            continue;
        _visiblePacks[slot]->Object().SetActive(false);
        _packOpenWin->FadeLabels(false, slot);
    }
}

void PackOpenState::MassOpenPacks() {
    constexpr int32_t SecondsForEachCall = 1;
    if (!_massOpenBundleKey.empty())
        Log::Info(Format("Will mass open bundle {0}", _massOpenBundleKey));
    int32_t total = CountOpenable(_massOpenBundleKey);
    if (_massOpenBundleKey.empty())
        UpdateUi();
    else
        PutAway(_massOpenBundleKey);
    _packOpenWin->SetInteractive(true);
    _packOpenWin->BeginMassOpen();
    MenuHints::Tell(MenuHints::OnPackOpened);

    auto progress = [this](int32_t opened, int32_t all) {
        // A report of -1 out of 20 is shown as 0 out of 20, and one with a total of 0 is dropped.
        if (all > 0)
            _packOpenWin->MassOpen().UpdateMassOpenProgress(std::max(opened, 0), all);
    };
    auto complete = [this](const MassOpenPopup::Items& items) { MassOpenComplete(items); };
    ServicesManager::Instance()->Packages->StartMassPackOpening(
        SecondsForEachCall, _massOpenBundleKey, total, _visit->WhileThere(progress), _visit->WhileThere(complete));
}

void PackOpenState::MassOpenComplete(const MassOpenPopup::Items& items) {
    _massOpenBundleKey.clear();
    // One item with a regular or premium count above zero is enough for success. A list holding
    // only zeros ends the opening quietly, while an empty list also brings up the error popup.
    if (std::ranges::any_of(items, [](const auto& item) { return item.numRegular > 0 || item.numPremium > 0; })) {
        UpdateUi();
        return _packOpenWin->MassOpen().ReceiveMassOpenData(items);
    }
    // Told first, because the first hint comes back with the packs.
    MenuHints::Tell(MenuHints::OnPackOpeningRefused);
    EndMassOpening();
    if (items.empty()) {
        Log::Warning("Mass pack opening received no data");
        ShowServerErrorPopup();
    }
}

void PackOpenState::HandleOnMassOpenOk() {
    EndMassOpening();
    MenuHints::Tell(MenuHints::OnPackRevealed);
}

void PackOpenState::EndMassOpening() {
    _packOpenWin->HideMassOpenWin();
    SetPackOpenMode(INTRO_ANIMATION);
}
