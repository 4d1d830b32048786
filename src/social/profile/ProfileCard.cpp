/*
 * Fills a card with a player's name, level, avatar and title. ShowOwn goes through the same Show
 * as any other profile, but first remembers the name and avatar it is showing. From then on
 * EachFrame compares these with the services and shows the card again when one has changed.
 * Whether _ownName is set also decides what becomes of missing data: the player's own card keeps
 * what it had, another's falls back to a default.
 */
#include "social/profile/ProfileCard.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "base/Lists.h"
#include "config/GameManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"
#include "social/ForeignText.h"
#include "social/profile/ProfileProgressWidget.h"
#include "social/profile/Titles.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/localisation/PlayerProfileUtilities.h"

DESCRIBE(ProfileCard, _avatarImage, _showsRoundPicture, _playerNameText, _playerTitleText, _playerTitleBanner,
         _profileProgressWidget);

static std::string OwnName(const ServicesManager& services) {
    const Ptr<AuthData>& account = services.AuthData();
    // Without an account record the player does not count as a guest, and the nickname is used.
    const bool isGuest = account && (account->isAnonymousAccount || account->isLimitedAccount);
    return isGuest ? PlayerProfileUtilities::FindGuestUsername(services.GenericInventory->GetSelected("avatar"))
                   : services.Profile->ProfileDescription().nickname;
}

void ProfileCard::ShowOwn() {
    const ServicesManager& services = *ServicesManager::Instance();
    if (!services.Profile->IsReady())
        return;
    // Has to be set before Show, because ShowAvatar and ShowTitle tell the player's own card by
    // it.
    _ownName = OwnName(services);
    _ownAvatar = services.GenericInventory->GetSelected("avatar");
    Show(services.Profile->ProfileDescription(), services.GenericInventory->GetSelectedCategories());
    // Show has just written the profile's nickname, which is not the name wanted for a guest, so
    // the name is written once more.
    ForeignText::Show(*_playerNameText, *_ownName);
}

void ProfileCard::EachFrame() {
    if (!_ownName)
        return;
    const ServicesManager& services = *ServicesManager::Instance();
    const std::string avatar = services.GenericInventory->GetSelected("avatar");
    // An empty avatar does not count as a change. If the profile is not ready, ShowOwn leaves both
    // remembered values alone, and the next frame tries again.
    if (*_ownName != OwnName(services) || (!avatar.empty() && avatar != _ownAvatar))
        ShowOwn();
}

void ProfileCard::Show(const ProfileStruct& profile, const std::vector<SelectedItem>& categories) {
    auto selected = [&](std::string_view category) {
        auto item = std::ranges::find(categories, category, &SelectedItem::category);
        return item == categories.end() ? std::string() : item->selected;
    };
    ForeignText::Show(*_playerNameText, profile.nickname);
    _profileProgressWidget->Show(profile);
    ShowAvatar(selected("avatar"));
    // The player's own stays until it is known again.
    if (!_ownName || Lists::Contains(categories, Titles::TitleCategoryName_, &SelectedItem::category))
        ShowTitle(selected(Titles::TitleCategoryName_));
}

void ProfileCard::ShowAvatar(const std::string& avatarName) {
    const auto config = GameManager::Instance().Config;
    Ptr<AvatarData> avatar = config ? config->AvatarCollection->FindAvatar(avatarName) : nullptr;
    if (!_ownName) {
        // The picture of whoever was shown before must not stay.
        _avatar.Stop();
        _avatarImage->SetSprite(nullptr);
        if (!avatar && config && !config->AvatarCollection->Avatars.empty())
            avatar = config->AvatarCollection->Avatars.front();
    }
    // With no avatar found, a picture that is already there stays, and an image that has none is
    // turned off.
    if (avatar)
        _avatar.Show(_avatarImage, _showsRoundPicture ? avatar->CircularImage : avatar->Image);
    else if (!_avatarImage->Sprite())
        _avatarImage->SetEnabled(false);
}

// An unknown or empty key gives an empty text on the common banner, so that the title shown before
// does not remain.
void ProfileCard::ShowTitle(const std::string& titleKey) {
    Ptr<TitleData> title = Titles::Find(titleKey);
    if (title)
        _playerTitleText->SetKey(title->Title.RawKey);
    else
        _playerTitleText->SetLocalizedText("");
    _playerTitleBanner->SetSprite(
        UIResourceManager::Instance()->GetTitleBannerSprite(title ? title->Rarity : CardRarity::Common));
}
