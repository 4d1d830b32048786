/*
 * Fills in one title's name, description and rarity banner. An overriding description has to come
 * after SetData, which writes the title's own text again.
 */
#include "social/profile/PlayerTitleWin.h"

#include "config/modes/TitleData.h"
#include "engine/SceneObject.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(PlayerTitleWin, _titleName, _titleDesc, _titleBanners);

void PlayerTitleWin::SetData(const Ptr<TitleData>& titleData) {
    _titleName->SetKey(titleData->Title.RawKey);
    _titleDesc->SetKey(titleData->Description.RawKey);
    // At most one banner is on, the one whose index equals the rarity's number.
    for (size_t rarity = 0; rarity < _titleBanners.size(); ++rarity)
        _titleBanners[rarity]->SetActive(rarity == size_t(titleData->Rarity));
}

void PlayerTitleWin::OverrideDescription(const std::string& localizedDescription) {
    if (!localizedDescription.empty())
        _titleDesc->SetLocalizedText(localizedDescription);
}
