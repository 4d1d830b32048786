#pragma once

#include "assets/CardImageAssetManager.h"

class Button;
class Image;
class Label;

// A card on its own, as it was designed, until the widgets of the collection can show it.
class CardPreview : public Component {
    DESCRIBED(CardPreview, Component)

public:
    Event<> OnPress;

    // None: an empty frame.
    void Show(const Ptr<Card>& card);
    bool IsLongDescriptionShown() const;
    // What lies below it follows the card.
    SceneObject& VisualsHolder() const { return *_visuals; }
    Ref<Button> GetDefaultSelectable() const { return GetComponent<Button>(); }

private:
    void Created() override;
    void Destroyed() override;
    Routine ShowPicture(Ptr<Card> card);

    Ref<SceneObject> _visuals;
    Ref<Image> _picture;
    Ref<Label> _name;
    Ref<Label> _shortDescription;
    Ref<Label> _longDescription;
    Ref<Label> _cost;
    Ref<Label> _power;
    Ref<Label> _health;

    CardImageAssetManager::Receipt _receipt;
};
