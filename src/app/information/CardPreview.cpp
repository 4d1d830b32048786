/*
 * Fills a simple card frame with name, description, numbers and picture. Show sets the texts and
 * numbers at once, while the picture follows in a routine that waits for its assets. The receipt
 * stands for the loaded picture: it is handed back before the next load and when the preview is
 * destroyed.
 */
#include "app/information/CardPreview.h"

#include "assets/CardAssetManager.h"
#include "base/Text.h"
#include "config/cards/Card.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/board/cards/text/CardKeywords.h"
#include "match/board/cards/text/CardTextTags.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(CardPreview) {
    FIELD(_visuals);
    FIELD(_picture);
    FIELD(_name);
    FIELD(_shortDescription);
    FIELD(_longDescription);
    FIELD(_cost);
    FIELD(_power);
    FIELD(_health);
}

namespace {

// Longer ones get smaller letters and more room.
constexpr size_t MostCharactersOfShortDescription = 90;

std::string DescriptionOf(const Card& card) {
    using namespace DynamicTextUtilities;
    // Keywords come before the text. The line break after them is asked for only when text
    // follows, so a card with keywords alone has no empty last line.
    std::string text = ParseStringDynamicTags(GetFixedUpCardDescription(card), {.Card = &card});
    return CardKeywords::GenerateKeywordStringForCard(card, {.TrailingNewLine = !text.empty()}) + text;
}

void ShowNumber(const Ref<Label>& label, const Ptr<Card>& card, AttributeType attribute) {
    bool hasNumber = card && card->HasAttribute(attribute);
    // Hides the label's parent, so whatever else sits under it goes too. An attribute the card
    // lacks is hidden, not shown as 0.
    label->Object().Parent()->SetActive(hasNumber);
    if (hasNumber)
        label->SetText(std::to_string(card->GetIntegerAttribute(attribute)));
}

}  // namespace

void CardPreview::Created() {
    GetDefaultSelectable()->OnClick.Add(this, [this] { OnPress(); });
}

void CardPreview::Destroyed() {
    // The manager may already be gone when the preview is destroyed.
    if (auto assets = CardAssetManager::Instance())
        assets->CardImageManager->UnloadAsset(_receipt);
}

void CardPreview::Show(const Ptr<Card>& card) {
    _name->SetText(card ? LocalizationManager::GetText(card->NameKey.RawKey) : "");
    std::string description = card ? DescriptionOf(*card) : "";
    // Keywords count towards the length. Exactly 90 characters still use the short label, 91 the
    // long one.
    bool isLong = Text::Length(description) > MostCharactersOfShortDescription;
    _shortDescription->SetText(description);
    _longDescription->SetText(description);
    _shortDescription->Object().SetActive(!isLong);
    _longDescription->Object().SetActive(isLong);
    ShowNumber(_cost, card, AttributeType::ManaCost);
    ShowNumber(_power, card, AttributeType::Attack);
    ShowNumber(_health, card, AttributeType::MaxHealth);
    // An inactive preview gets its texts but starts no loading of the picture.
    if (card && Object().IsActive())
        StartRoutine(ShowPicture(card));
}

Routine CardPreview::ShowPicture(Ptr<Card> card) {
    auto assets = CardAssetManager::Instance();
    if (!assets)
        co_return;
    Ref<CardImageAssetManager> pictures = assets->CardImageManager;
    // The old receipt must be handed back before it is overwritten, or nothing could unload its
    // picture any more.
    pictures->UnloadAsset(_receipt);
    _receipt = pictures->LoadCardAssets(*card);
    // Reads the member and not a copy. If Show is called again during the wait, both routines wait
    // for the newer receipt and set the newer picture.
    co_await WaitUntil([=, this] { return pictures->IsFinishedLoading(_receipt); });
    Asset<Sprite> picture = pictures->GetCardSprite(_receipt);
    _picture->SetSprite(picture);
    // Without a sprite the image is hidden altogether.
    _picture->Object().SetActive(picture != nullptr);
}

bool CardPreview::IsLongDescriptionShown() const {
    return _longDescription->Object().IsActive();
}
