/*
 * Fills a nameplate from a player's match data: the name, the title on a banner that suits its
 * rarity, and the deck's colours. SetColourIcon has to follow Show, which may set the same icons
 * again.
 */
#include "match/hud/players/PlayerNameplate.h"

#include "assets/UIResourceManager.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/board/players/MatchPlayerData.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(PlayerNameplate, _nameLbl, _titleLbl, _titleBanner, _iconImages, _finestBanner);

void PlayerNameplate::Show(const MatchPlayerData& data) {
    const UIResourceManager& pictures = *UIResourceManager::Instance();
    // Set before the text, so that markup in a player's name is not interpreted.
    _nameLbl->SetPlain(true);
    _nameLbl->SetText(data.Name);

    const auto& titles = GameManager::Instance().Config->Titles;
    // A title that the configuration does not list leaves the label empty and the banner hidden.
    auto title = std::ranges::find(titles, data.Title, [](const auto& each) { return each->ResourceId.UniqueName; });
    bool hasTitle = title != titles.end();
    _titleLbl->SetText(hasTitle ? Localized((*title)->Title.RawKey) : "");
    _titleBanner->Object().SetActive(hasTitle);
    if (hasTitle)
        _titleBanner->SetSprite(pictures.GetTitleBannerSprite(std::min((*title)->Rarity, _finestBanner)));

    for (size_t i = 0; i < _iconImages.size(); i++) {
        // With 3 icons and 2 colours, the third is hidden. A subtype that is no colour keeps the
        // sprite its icon already has.
        bool isUsed = i < data.DeckColorTypes.size();
        _iconImages[i]->Object().SetActive(isUsed);
        if (isUsed && SubtypeUtils::IsColorSubtype(data.DeckColorTypes[i]))
            _iconImages[i]->SetSprite(
                pictures.GetAttributeIcon(data.DeckColorTypes[i], UIResourceManager::AttributeIconSize::Large));
    }
}

void PlayerNameplate::SetColourIcon(size_t index, const Asset<Sprite>& icon) {
    // Indexes past the last icon are ignored, so callers may pass more colours than there is room
    // for.
    if (index < _iconImages.size())
        _iconImages[index]->SetSprite(icon);
}
