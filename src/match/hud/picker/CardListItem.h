#pragma once

#include "engine/Asset.h"
#include "match/hud/picker/CardListPicker.h"

class CardTileComponentVisuals;
class RectTransformPositionSwapper;

// One row of the list of cards.
class CardListItem : public Component {
    DESCRIBED(CardListItem, Component)

public:
    Event<CardListItem&> OnPress;
    // With the id of the card, or of its half, that the pointer is over.
    Event<CardListItem&, int32_t> OnHover;
    Event<> OnHoverExit;

    void SetData(CardListPicker::CardItemData data);
    const CardListPicker::CardItemData& Data() const { return _data; }
    void SetSelectedState(bool selected);
    // For gamepads.
    void SetFocused(bool isFocused);

private:
    void Created() override;

    // The second is for the lower half of a double card.
    std::vector<Ref<CardTileComponentVisuals>> _componentVisuals;
    Ref<Button> _button;
    Ref<SceneObject> _countContainer;
    Ref<Label> _count;
    Ref<SceneObject> _selectionImage;
    Ref<RectTransformPositionSwapper> _doubleCardPremium;
    Ref<SceneObject> _doubleCardUniqueGem;
    Ref<Image> _frameImage;
    Asset<Sprite> _regularFrameSprite;
    Asset<Sprite> _premiumFrameSprite;

    CardListPicker::CardItemData _data;
};
