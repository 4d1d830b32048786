/*
 * Shows how many people watch the match and lets a player remove them, while a spectator gets a
 * way to leave instead. SetSpectators replaces the list and Refresh derives the counts, icons and
 * tooltip from it. The same button opens the kick menu for players and the question about leaving
 * for spectators. Each entry in the menu passes its kick on to the SpectatorUi above it.
 */
#include "match/hud/spectators/SpectatorUi.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Toggle.h"
#include "match/session/GameNetworkManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/controls/UiListEntry.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"

namespace {

bool IsWatcher() {
    return GameNetworkManager::Instance()->IsSpectating();
}

// With 5 watchers of whom 2 see both hands, the caller passes 3 and 2 and gets the text with both
// numbers. When one group is empty, the text names only the other.
std::string DescribeWatchers(size_t single, size_t dual) {
    if (dual == 0)
        return Localized("spectator.button.observers.tooltip", single);
    if (single == 0)
        return Localized("spectator.button.dualobservers.tooltip", dual);
    return Localized("spectator.button.allobservers.tooltip", single, dual);
}

void OfferToLeave() {
    Notices::Offer({.TitleText = Localized("spectator.exit.header"),
                    .BodyText = Localized("spectator.exit.text"),
                    .ConfirmBtnText = Localized(LocalizationKeys::Common_Dialog_Ok),
                    .CancelBtnText = Localized(LocalizationKeys::Common_Dialog_Cancel),
                    .ConfirmCallback = [] { GameNetworkManager::Instance()->StopMatch(); }});
}

void Fade(SceneObject& object, bool isShown) {
    if (isShown)
        AnimationUtils::PlayFadeInAnimation(object);
    else
        AnimationUtils::PlayFadeOutAnimation(object);
}

}  // namespace

DESCRIBE(SpectatorEntry, _spectatorName, _kickBtn, _dualSpectatorIndicator);

// The parent is looked up at the press, and the name is read then too, so an entry that was given
// new data kicks the person it now shows.
void SpectatorEntry::Created() {
    _kickBtn->OnClick.Add(
        this, [this] { Object().GetComponentInParents<SpectatorUi>()->HandleOnKickPlayer(_info.nickname); });
}

void SpectatorEntry::SetData(const SpectatorInfo& info) {
    _info = info;
    _spectatorName->SetPlain(true);
    _spectatorName->SetText(info.nickname);
    _dualSpectatorIndicator->SetActive(info.isDualSpectating);
}

DESCRIBE(SpectatorUi, _control, _spectatorToggle, _spectatorCount, _spectatorIcon, _dualSpectatorIcon,
         _spectatorCountLabel, _kickSpectators, _kickAllButton, _kickList, _kickPlayerParent, _spectatorEntryTemplate);

void SpectatorUi::Created() {
    _spectatorToggle->OnValueChanged.Add(this, &SpectatorUi::HandleButtonPressed);
    _kickAllButton->OnClick.Add(this, &SpectatorUi::KickAll);
    Refresh();
}

void SpectatorUi::SetSpectators(std::vector<SpectatorInfo> spectators) {
    _spectators = std::move(spectators);
    Refresh();
}

void SpectatorUi::Refresh() {
    // A spectator keeps the control even with an empty list, since it is the way out; a player
    // sees it only while somebody watches.
    SetShown(IsWatcher() || HasSpectators());
    if (!_isShown)
        return;
    auto dual = static_cast<size_t>(std::ranges::count(_spectators, true, &SpectatorInfo::isDualSpectating));
    _spectatorToggle->GetComponent<TooltipTrigger>()->SetLocalizedMessages(
        {IsWatcher() ? Localized("spectator.button.leave.tooltip")
                     : DescribeWatchers(_spectators.size() - dual, dual)});
    _spectatorCount->SetActive(HasSpectators());
    _spectatorCountLabel->SetText(std::to_string(_spectators.size()));
    // One of the two icons is shown: a single dual spectator is enough to switch to the dual one.
    _dualSpectatorIcon->SetActive(dual > 0);
    _spectatorIcon->SetActive(dual == 0);
}

void SpectatorUi::SetShown(bool isShown) {
    // The fade runs only on a change, so a Refresh with the same result doesn't replay it. The
    // kick menu is closed on every call that hides, as it must not outlast the control.
    if (std::exchange(_isShown, isShown) != isShown)
        Fade(*_control, isShown);
    if (!isShown)
        HideKickMenu();
}

// The toggle's own value isn't used; the role and the menu's state decide, so the menu may also be
// closed from elsewhere.
void SpectatorUi::HandleButtonPressed() {
    if (IsWatcher())
        OfferToLeave();
    else if (_isKickMenuActive)
        HideKickMenu();
    else
        ShowKickMenu();
}

void SpectatorUi::ShowKickMenu() {
    _isKickMenuActive = true;
    UiListEntry::Refresh(_spectators, *_spectatorEntryTemplate, *_kickPlayerParent);
    // The list covers no more than the lane.
    constexpr size_t MostRows = 3;
    // With 5 spectators and rows 40 high, the list is 3 * 40 = 120 high; with 2 it is 80.
    const auto rows = static_cast<float>(std::min(_spectators.size(), MostRows));
    _kickList->SetPreferredHeight(rows * Rectangle::Of(*_spectatorEntryTemplate).Height());
    Fade(*_kickSpectators, true);
}

void SpectatorUi::HideKickMenu() {
    // Without an open menu nothing happens, so callers needn't check first.
    if (std::exchange(_isKickMenuActive, false))
        Fade(*_kickSpectators, false);
}

void SpectatorUi::HandleOnKickPlayer(const std::string& spectator) {
    GameNetworkManager::Instance()->KickSpectators({spectator}, "kickPlayerBtn");
    // The whole control goes at once, and the menu with it. The next Refresh brings it back if
    // somebody still watches.
    SetShown(false);
}

void SpectatorUi::KickAll() {
    // The names come from the current list, not from the rows in the menu, which were filled when
    // it was opened.
    std::vector<std::string> names;
    for (const SpectatorInfo& spectator : _spectators)
        names.push_back(spectator.nickname);
    GameNetworkManager::Instance()->KickSpectators(names, "kickAllBtn");
    HideKickMenu();
}
