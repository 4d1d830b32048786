#pragma once

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "services/features/shop/ShopCatalog.h"

// What an offer holds, as it stands on a shelf: packs in a fan, in a crate or under glass, a card back on its stand, a
// deck behind its picture. Each is a child with the name of the offers that it shows.
class OfferWares : public Component {
    DESCRIBED(OfferWares, Component)

public:
    // The picture is the offer's own; what stands there several times shows it several times. Without one, those of the
    // templates stay.
    void Show(const CatalogItem& item, const Asset<Sprite>& picture);
    // The wares grow or shrink until they fill this room.
    void SetRoom(Vector2 room);

    // Lets the wares slide along the board to their place.
    void SlideIn(bool isFromRight, float delay);
    const Asset<Sprite>& Picture() const { return _picture; }

private:
    Ref<SceneObject> FindHeap(const CatalogItem& item) const;
    void Fit();

    Vector2 _room{440, 250};

    Ref<SceneObject> _shown;
    Asset<Sprite> _picture;
};
