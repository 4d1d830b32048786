/*
 * Fills one row of a list from a card and shows its picture, colours and states. UpdateUi is the
 * entry: it sets texts and markers at once, puts a placeholder into the strip and starts LoadArt,
 * whose routine swaps in the picture later. Routines are started only while the object is active,
 * and disabling it stops them, so a row that was filled while inactive needs LoadArt once it is
 * active.
 */
#include "cards/CardTileComponentVisuals.h"

#include "assets/HeldLoad.h"
#include "assets/LoadingUtilities.h"
#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "cards/text/CardTextTags.h"
#include "ui/PlatformUtils.h"

DESCRIBE(CardColorGradient, Root, Images);
DESCRIBE(CardTileComponentVisuals, Art, End, EndColours, CardImage, CostContainer, CostText, CardNameText,
         SingleColorGradient, DoubleColorGradient, TripleColorGradient, UniqueGem, PremiumLeft, PremiumRightSingle,
         PremiumRightDouble, ManaCostBackgroundImage, ManaCostBackgroundImageGhosted, UsableUiElements,
         NameFontSizeDesktopMin, NameFontSizeDesktopMax, NameFontSizeMobileMin, NameFontSizeMobileMax,
         _nameIndentOfHalves);

static constexpr Colour GhostedTint{147 / 255.f, 155 / 255.f, 249 / 255.f};
static constexpr Colour UnusableTint{0.5f, 0.5f, 0.5f};

void CardTileComponentVisuals::UpdateUi(const Ptr<Card>& card, const CardTileLook& look) {
    _cardId = card->ResourceId.Id;
    // A row can be filled again, so this also undoes the smaller sizes that ShrinkNameIfTooHigh
    // may have set for an earlier name.
    if (PlatformUtils::IsMobileLayout())
        SetNameSizes(NameFontSizeMobileMin, NameFontSizeMobileMax);
    else
        SetNameSizes(NameFontSizeDesktopMin, NameFontSizeDesktopMax);
    TextFormat format = CardNameText->Format();
    format.Margins.x = look.IsDouble ? _nameIndentOfHalves : 0;
    CardNameText->SetFormat(format);
    UpdateNameText(*card, look.OverrideNameColorHex);
    ShowGhosted(look.IsGhosted);
    UpdateCostText(card->GetIntegerAttribute(AttributeType::ManaCost));
    UniqueGem->SetActive(card->Unique && !look.IsDouble);
    PremiumLeft->SetActive(look.IsPremium);
    PremiumRightSingle->SetActive(look.IsPremium && !look.IsDouble);
    PremiumRightDouble->SetActive(look.IsPremium && look.IsDouble);
    // Takes the previous card's picture away at once, and stays if the load brings none.
    CardImage->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    LoadArt(card);
    ShowGradient(*card);
}

void CardTileComponentVisuals::UpdateNameText(const Card& card, const std::string& overrideNameColorHex) {
    std::string name = DynamicTextUtilities::GetCardName(card);
    CardNameText->SetText(overrideNameColorHex.empty() ? name
                                                       : Format("<color={0}>{1}</color>", overrideNameColorHex, name));
    if (Object().IsActive())
        StartRoutine(ShrinkNameIfTooHigh());
}

void CardTileComponentVisuals::UpdateCostText(int32_t costValue) {
    CostText->SetText(std::to_string(costValue));
}

void CardTileComponentVisuals::UpdateUsableUi(bool isUsable) {
    for (const Ref<Graphic>& element : UsableUiElements)
        element->SetColour(isUsable ? Colour::White : UnusableTint);
}

void CardTileComponentVisuals::SetRoomAtEnd(bool hasRoom) {
    End->Object().SetActive(hasRoom);
    // With an End 40 wide the picture moves 40 to the left; without room it goes back to 0.
    Art->SetAnchoredPosition({hasRoom ? -End->SizeDelta().x : 0, 0});
}

void CardTileComponentVisuals::LoadArt(const Ptr<Card>& card) {
    // A load for an earlier card could otherwise finish later and put its picture over the new
    // one.
    _loadingArt.Stop();
    if (Object().IsActive())
        _loadingArt = StartRoutine(LoadAndDisplayImage(card));
}

void CardTileComponentVisuals::SetCallbacks(std::function<void(int32_t)> onPointerEnter,
                                            std::function<void()> onPointerExit) {
    _onPointerEnterCallback = std::move(onPointerEnter);
    _onPointerExitCallback = std::move(onPointerExit);
}

void CardTileComponentVisuals::OnPointerEnter(PointerEvent&) {
    // Calling an empty std::function throws, so a row without callbacks ignores the pointer.
    if (_onPointerEnterCallback)
        _onPointerEnterCallback(_cardId);
}

void CardTileComponentVisuals::OnPointerExit(PointerEvent&) {
    if (_onPointerExitCallback)
        _onPointerExitCallback();
}

void CardTileComponentVisuals::ShowGhosted(bool isGhosted) {
    // Without both cost backgrounds there is no ghosted look at all: the name and the picture keep
    // their colours, too.
    if (!ManaCostBackgroundImage || !ManaCostBackgroundImageGhosted)
        return;
    Colour tint = isGhosted ? GhostedTint : Colour::White;
    ManaCostBackgroundImage->Object().SetActive(!isGhosted);
    ManaCostBackgroundImageGhosted->Object().SetActive(isGhosted);
    ManaCostBackgroundImageGhosted->SetColour(GhostedTint);
    CardNameText->SetColour(tint);
    CardNameText->SetBold(isGhosted);
    CardImage->SetColour(tint);
}

void CardTileComponentVisuals::ShowGradient(const Card& card) {
    std::vector<CardSubtype> colours;
    // Counts through the enum, so the colours must stay next to each other from Strength to
    // Neutral. Their order there also decides which image gets which colour.
    for (auto colour = int(CardSubtype::Strength); colour <= int(CardSubtype::Neutral); colour++) {
        if (card.HasSubtype(CardSubtype(colour)))
            colours.push_back(CardSubtype(colour));
    }
    using enum UIResourceManager::AttributeGradientSize;
    for (auto [gradient, size] : {std::pair{&SingleColorGradient, Large}, std::pair{&DoubleColorGradient, Medium},
                                  std::pair{&TripleColorGradient, Small}}) {
        // A group shows only if it has exactly one image for each colour: two colours fill a group
        // of two images and hide groups of one or three. The same test keeps the index below
        // within Images.
        bool fits = gradient->Images.size() == colours.size();
        gradient->ToggleVisibility(fits);
        for (size_t i = 0; fits && i < colours.size(); i++)
            gradient->Images[i]->SetSprite(UIResourceManager::Instance()->GetAttributeGradient(colours[i], size));
    }
    for (size_t i = 0; i < EndColours.size(); i++) {
        // Here the count need not match: spare images are hidden, and colours beyond the last
        // image are left out.
        EndColours[i]->Object().SetActive(i < colours.size());
        if (i < colours.size())
            EndColours[i]->SetSprite(UIResourceManager::Instance()->GetAttributeGradient(colours[i], Large));
    }
}

void CardTileComponentVisuals::SetNameSizes(float smallest, float largest) {
    TextFormat format = CardNameText->Format();
    format.SmallestSize = smallest;
    format.LargestSize = largest;
    CardNameText->SetFormat(format);
}

Routine CardTileComponentVisuals::ShrinkNameIfTooHigh() {
    co_await EndOfFrame();
    if (CardNameText->PreferredHeight() > CardNameText->Rectangle().Height()) {
        // With the default sizes a mobile name drops from 24 to 25 down to 14 to 16, while a
        // desktop name keeps its sizes.
        SetNameSizes(std::min(NameFontSizeDesktopMin, NameFontSizeMobileMin),
                     std::min(NameFontSizeDesktopMax, NameFontSizeMobileMax));
    }
}

Routine CardTileComponentVisuals::LoadAndDisplayImage(Ptr<Card> card) {
    HeldLoad load(LoadingUtilities::LoadCardImageAsync<Sprite>(card->Image));
    if (!load.Operation)
        co_return;
    co_await load.Operation;
    Asset<Sprite> picture = load.Operation->GetAsset<Sprite>();
    if (!picture)
        co_return;
    // The strip has its size once the row is laid out.
    co_await EndOfFrame();
    Rectangle& strip = CardImage->Rectangle();
    // Saved once, before the first change. Measured anew for each card, a strip 200 wide with
    // scale 1.5 would grow to 300 and then to 450.
    if (!_defaultStrip)
        _defaultStrip = {strip.SizeDelta(), strip.AnchoredPosition(), strip.Width()};
    // Width 200 and scale 1.5 add 100 to the width; the height stays. The offsets are shares of
    // the new size, so the size must be set first: an offset of 0.1 then moves the strip by 30.
    strip.SetSizeDelta(_defaultStrip->SizeDelta + Vector2{_defaultStrip->Width * (card->ListImageScale - 1), 0});
    strip.SetAnchoredPosition(_defaultStrip->Position +
                              strip.Size().ScaledBy({card->ListImageOffsetX, card->ListImageOffsetY}));
    CardImage->SetSprite(picture);
    CardImage->SetPreservesAspect(true);
}
