/*
 * Fills one row of a card list from its data record and passes presses and hovers on as events
 * that carry the row itself. Created connects the button and the tiles once, and SetData then
 * writes the record into the visuals and keeps it for Data(). The selection mark and the focus
 * highlight are set from outside, through setters of their own.
 */
#include "match/hud/picker/CardListItem.h"

#include "cards/CardTileComponentVisuals.h"
#include "cards/ClientCard.h"
#include "config/cards/DoubleCards.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/display/RectTransformSwapper.h"

DESCRIBE(CardListItem, _componentVisuals, _button, _countContainer, _count, _selectionImage, _doubleCardPremium,
         _doubleCardUniqueGem, _frameImage, _regularFrameSprite, _premiumFrameSprite);

void CardListItem::Created() {
    _button->OnClick.Add(this, [this] { OnPress(*this); });
    for (const Ref<CardTileComponentVisuals>& tile : _componentVisuals)
        tile->SetCallbacks([this](int32_t cardId) { OnHover(*this, cardId); }, [this] { OnHoverExit(); });
}

void CardListItem::SetData(CardListPicker::CardItemData data) {
    _data = std::move(data);
    // Read from _data, because the parameter has just been moved from. The pointer is not tested,
    // so a row needs a card.
    const ClientCard& card = *_data.ClientCard;
    _count->SetText(std::to_string(_data.Count));
    _countContainer->SetActive(_data.Count > 1);
    _button->SetInteractable(_data.Usable);
    _button->GetComponent<QuorrinButton>()->SetEnabled(_data.Usable);
    _frameImage->SetSprite(card.Premium ? _premiumFrameSprite : _regularFrameSprite);

    std::vector<Ptr<Card>> halves = DoubleCards::HalvesOf(*card.ShownCard());
    bool isDouble = !halves.empty();
    _doubleCardUniqueGem->SetActive(isDouble && card.ShownCard()->Unique);
    _doubleCardPremium->Object().SetActive(isDouble && card.Premium);
    if (_data.Count > 1)
        _doubleCardPremium->SetToAlternatePosition();
    // A plain card has no halves, so only tile 0 shows, with the whole card. With two halves,
    // tiles 0 and 1 show one each.
    for (size_t i = 0; i < _componentVisuals.size(); i++) {
        CardTileComponentVisuals& tile = *_componentVisuals[i];
        tile.Object().SetActive(i == 0 || i < halves.size());
        if (!tile.Object().IsActiveSelf())
            continue;
        tile.UpdateUi(
            isDouble ? halves[i] : card.ShownCard(),
            {.IsPremium = card.Premium, .IsDouble = isDouble, .OverrideNameColorHex = _data.OverrideNameColorHex});
        tile.UpdateUsableUi(_data.Usable);
        tile.SetRoomAtEnd(_data.Count > 1);
        // A plain card shows the cost this very copy has now, which may differ from its
        // definition's.
        if (!isDouble)
            tile.UpdateCostText(card.GetAttributeValue(AttributeType::ManaCost));
    }
}

void CardListItem::SetSelectedState(bool selected) {
    _selectionImage->SetActive(selected);
}

void CardListItem::SetFocused(bool isFocused) {
    QuorrinButton& highlight = *_button->GetComponent<QuorrinButton>();
    if (isFocused)
        highlight.Highlight_On();
    else
        highlight.Highlight_Off();
}
