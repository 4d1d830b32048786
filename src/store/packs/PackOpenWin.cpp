/*
 * Runs the controls around the packs: the page arrows, the buttons for buying and mass opening,
 * and a count label for each slot. SetData stores the groups, the visible packs and the mode, and
 * UpdateUi works out from them and the page what is shown and what can be pressed. Clicks are
 * reported through callbacks such as OnBuyPacks and OnPageChange. While the mass opening popup is
 * active, cancel and the page keys are passed to it instead.
 */
#include "store/packs/PackOpenWin.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "store/OnTheTable.h"
#include "store/packs/MassOpenPopup.h"
#include "store/packs/Pack3D.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(PackOpenWin, _quorrinWindow, _packControls, _emptyNote, _buyPacksBtn, _pageLeftBtn, _pageRightBtn, _openAllBtn,
         _massOpenInputBlocker, _massOpenPopup, countLbls, _massOpenIndividualBtns, _massOpenIndividualLbls);

// Gives null for a hidden or disabled button, so that callers can test and use the result in one
// step.
static Ref<Button> IfUsable(const Ref<Button>& button) {
    return button->Object().IsActive() && button->IsInteractableSelf() ? button : nullptr;
}

static bool AreMany(int32_t count) {
    return count >= ServicesManager::Instance()->Packages->MassOpenMinCount();
}

void PackOpenWin::Created() {
    _buyPacksBtn->OnClick.Add(this, [this] { OnBuyPacks(); });
    _openAllBtn->OnClick.Add(this, [this] { OnOpenAllClicked(); });
    _pageLeftBtn->OnClick.Add(this, [this] { TurnPage(-1); });
    _pageRightBtn->OnClick.Add(this, [this] { TurnPage(1); });
    // Navigation leaves the arrows out; PressPageButton is the way to click them from a key.
    UiSelectableUtils::DisableNavigation(*_pageLeftBtn);
    UiSelectableUtils::DisableNavigation(*_pageRightBtn);
    for (size_t slot = 0; slot < _massOpenIndividualBtns.size(); ++slot) {
        _massOpenIndividualBtns[slot]->OnClick.Add(this, [this, slot] {
            // A button belongs to a slot, not to a pack, so the pack is looked up at the moment of
            // the click. There may be fewer visible packs than buttons.
            if (slot < _visiblePacks.size())
                OnMassOpenIndividualClicked(_visiblePacks[slot]->BundleKey);
        });
    }
}

void PackOpenWin::Disabled() {
    // Hiding the popup also lifts the input blocker, so the buttons aren't left disabled.
    if (_massOpenPopup)
        HideMassOpenWin();
}

void PackOpenWin::SetData(const std::vector<CardPackGroup>& packs, const std::vector<Ref<Pack3D>>& visiblePacks,
                          PackOpenMode mode) {
    _packs = packs;
    _visiblePacks = visiblePacks;
    _mode = mode;
    // The page can lie beyond the end when there are fewer packs than before. If it was 2 and the
    // last is now 1, it becomes 1 and OnPageEmpty reports the change.
    if (_page > CalculateMaxPageIndex()) {
        _page = CalculateMaxPageIndex();
        OnPageEmpty();
    }
    UpdateUi();
}

void PackOpenWin::SetInteractive(bool isInteractive) {
    // A call that repeats the current state returns here, so the fade isn't started again.
    if (std::exchange(_isInteractive, isInteractive) == isInteractive)
        return;
    isInteractive ? AnimationUtils::PlayFadeInAnimation(Object()) : AnimationUtils::PlayFadeOutAnimation(Object());
}

// --- Pages ---

void PackOpenWin::TurnPage(int step) {
    // On page 0 a step of -1 stays at 0, but OnPageChange is still called.
    _page = std::clamp(_page + step, 0, CalculateMaxPageIndex());
    OnPageChange();
}

void PackOpenWin::PressPageButton(int step) {
    // The arrow is clicked rather than calling TurnPage directly, so a key can't turn the page
    // while the arrow is hidden or disabled.
    if (_massOpenPopup->Object().IsActive())
        _massOpenPopup->PressPageButton(step);
    else if (Ref<Button> arrow = IfUsable(step < 0 ? _pageLeftBtn : _pageRightBtn))
        arrow->Click();
}

void PackOpenWin::OnCancel(UiEvent& event) {
    if (!_massOpenPopup->Object().IsActive())
        return;
    // Marked as used only while the popup is active; otherwise the event is left for other
    // handlers.
    event.Use();
    _massOpenPopup->PressOk();
}

// While many packs are being opened, the keys that change tabs do nothing, because the tabs are covered.
void PackOpenWin::HoldBackTab(UiEvent& event) const {
    if (_massOpenPopup->Object().IsActive())
        event.Use();
}

// --- What it shows ---

void PackOpenWin::UpdateUi() {
    // Locked groups add to neither number. Unlocked groups of 3 and 4 beside a locked one of 9
    // give 2 kinds and a total of 7.
    int32_t kinds = 0, total = 0;
    for (const CardPackGroup& group : _packs) {
        kinds += !group.IsLocked;
        total += group.IsLocked ? 0 : group.Count;
    }
    // The note needs a table without any groups, while the buy button also appears when only
    // locked ones are left.
    _emptyNote->SetActive(_packs.empty());
    _buyPacksBtn->Object().SetActive(kinds == 0);
    // For a single kind of packs, the button beside the pack opens all of them.
    _openAllBtn->Object().SetActive(!_hasMassOpened && kinds > 1 && AreMany(total));
    _pageLeftBtn->Object().Parent()->SetActive(CalculateMaxPageIndex() > 0);
    _pageLeftBtn->SetInteractable(_page > 0);
    _pageRightBtn->SetInteractable(_page < CalculateMaxPageIndex());
    _packControls->SetActive(_mode == PackOpenMode::INTRO_ANIMATION || _mode == PackOpenMode::PACK_SELECT_IDLE);
    for (size_t slot = 0; slot < countLbls.size(); ++slot)
        UpdateSlot(slot);
}

SceneObject& PackOpenWin::GetCountLabelParent(size_t slot) const {
    // Relies on the layout of the scene: each label must sit two levels below the panel that is
    // faded and moved.
    return *countLbls[slot]->Object().Parent()->Parent();
}

void PackOpenWin::UpdateSlot(size_t slot) {
    constexpr int32_t MostShown = 9999;
    SceneObject& panel = GetCountLabelParent(slot);
    // The labels wait for PACK_SELECT_IDLE, although the other pack controls are already active
    // during INTRO_ANIMATION.
    if (slot >= _visiblePacks.size() || _mode != PackOpenMode::PACK_SELECT_IDLE)
        return AnimationUtils::PlayFadeOutAnimation(panel, {.Immediate = true});
    const Pack3D& pack = *_visiblePacks[slot];
    // A count of 9999 is still written out; 10000 becomes "9999+".
    countLbls[slot]->SetText(pack.GetCount() > MostShown ? Format("{0}+", MostShown) : std::to_string(pack.GetCount()));
    _massOpenIndividualLbls[slot]->SetText(Localized("packs.openKind", pack.GetCount()));
    _massOpenIndividualBtns[slot]->Object().SetActive(AreMany(pack.GetCount()) && !pack.IsLocked());
    AnimationUtils::PlayStandardInAnimation(panel, {.Delay = 0.5f, .DisableInteract = false});
    OnTheTable::AnchorOver(*panel.GetComponent<Rectangle>(), pack.Transform().Position());
}

void PackOpenWin::FadeLabels(bool isActive, int optionalIndex) {
    // Default arguments are lost when a function is called through a pointer, hence the explicit
    // empty options below. A negative index fades the labels of all slots.
    const auto fade = isActive ? AnimationUtils::PlayFadeInAnimation : AnimationUtils::PlayFadeOutAnimation;
    for (int slot = 0; slot < std::ssize(countLbls); ++slot) {
        if (optionalIndex < 0 || slot == optionalIndex)
            fade(GetCountLabelParent(slot), {});
    }
}

Ref<Button> PackOpenWin::GetInteractableBuyPacksBtn() const {
    return IfUsable(_buyPacksBtn);
}

Ref<Button> PackOpenWin::GetInteractableMassOpenButton(size_t slot) const {
    return slot < _massOpenIndividualBtns.size() ? IfUsable(_massOpenIndividualBtns[slot]) : nullptr;
}

// --- Many packs at once ---

void PackOpenWin::SetMassOpenInputBlockerActive(bool isActive) {
    _massOpenInputBlocker->SetActive(isActive);
    _openAllBtn->SetInteractable(!isActive);
    SetMassOpenButtonsInteractive(!isActive);
}

void PackOpenWin::SetMassOpenButtonsInteractive(bool isInteractive) {
    for (const Ref<Button>& button : _massOpenIndividualBtns)
        button->SetInteractable(isInteractive);
}

void PackOpenWin::BeginMassOpen() {
    // While this is set, UpdateUi keeps the button for opening all packs hidden, even if enough
    // are left.
    _hasMassOpened = true;
    _openAllBtn->Object().SetActive(false);
    _massOpenPopup->BeginMassOpen();
}

void PackOpenWin::HideMassOpenWin() {
    _massOpenPopup->HideMassOpenWin();
    // Takes back what was blocked when the player was asked, so this has to run however the
    // opening ends.
    SetMassOpenInputBlockerActive(false);
    _quorrinWindow->UpdateDefaultSelectable(&_buyPacksBtn->Object());
}
