/*
 * Fills one selectable profile panel and opens the full profile on request. SetData keeps a copy
 * of the response and sets the avatar, the name and the summary from it. A later press of the view
 * button hands that same copy to the friends panel, so SetData has to run before the button is of
 * use.
 */
#include "app/prompts/AccountLinkingConflictWinChoiceWidget.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "social/AvatarImage.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/PlayerProfileUtilities.h"
#include "ui/neighbours/FriendsPanel.h"

DESCRIBE(AccountLinkingConflictWinChoiceWidget, _mainToggle, _viewProfileBtn, _profileNameLbl, _profileSummaryLbl,
         _avatarImage);

void AccountLinkingConflictWinChoiceWidget::Created() {
    _viewProfileBtn->OnClick.Add(this, &AccountLinkingConflictWinChoiceWidget::HandleViewProfile);
}

void AccountLinkingConflictWinChoiceWidget::SetData(const ProfileForOuidResponse& profileData, Options options) {
    // Stored first, because ShowAvatar takes no argument and reads the member.
    _profileData = profileData;
    ShowAvatar();
    const ProfileStruct& profile = profileData.profile;
    // The guest is whoever plays on this device, so the name goes by the avatar that is chosen here.
    auto inventory = Services().GenericInventory;
    _profileNameLbl->SetText(options.IsGuestAccount ? PlayerProfileUtilities::FindGuestUsername(
                                                          inventory ? inventory->GetSelected("avatar") : "")
                                                    : profile.nickname);
    _profileSummaryLbl->SetText(Localized("accountLinkingProfile.summary", profile.level, profile.gold));
}

void AccountLinkingConflictWinChoiceWidget::ShowAvatar() {
    // Takes the first entry whose category is "avatar". Without one the image keeps what it showed
    // before, and only an error is logged.
    auto avatar = std::ranges::find(_profileData.categories, "avatar", &SelectedItem::category);
    if (avatar != _profileData.categories.end())
        _avatarImage->SetData(avatar->selected);
    else
        Log::Error("Could not find avatar information for the profile " + _profileData.profile.nickname);
}

void AccountLinkingConflictWinChoiceWidget::HandleViewProfile() {
    // Looking at a profile also selects it, so the choice matches the profile that was opened
    // last.
    _mainToggle->SetOn(true);
    FriendsPanel::Get().ShowProfile(_profileData);
}
