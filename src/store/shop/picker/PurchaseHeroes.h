#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "store/shop/picker/PurchasePickerElement.h"

class CollectionPurchaseWin;
class DeckPurchaseWin;
class MultiPurchaseWin;

// The purchase view of the offer that was picked, over the grid: one of four, by what the offer holds.
class PurchaseHeroes : public Component {
    DESCRIBED(PurchaseHeroes, Component)

public:
    PurchaseEvent OnPurchaseConfirmed;

    void Show(const Ptr<CatalogItem>& item);
    bool IsShown() const { return _activeHeroElement && _activeHeroElement->IsActive(); }
    // Hides the view without an animation.
    void HideAtOnce();
    // The tutorial takes the close buttons away until its pack is bought.
    void SetClosable(bool areClosable);
    // Shows the thanks of the keeper, and carries off what was bought.
    void ShowThanks();

private:
    void Created() override;
    Routine ShowDeck(Ptr<CatalogItem> item);
    ::Transform& ShowOther(const Ptr<CatalogItem>& item);
    void FadeIn(SceneObject& hero, Button& closeButton);
    void FadeOut();
    void HandleOnCloseClick();
    std::vector<Ref<SceneObject>> LayOutBoughtWares();
    Routine CarryOff(std::vector<Ref<SceneObject>> wares, Ref<::Transform> counter);
    void HandleOnPurchaseConfirm(const std::string& itemKey, int32_t count, CurrencyType currency);

    Ref<PurchasePickerElement> _heroElement;
    Ref<CollectionPurchaseWin> _collectionHeroElement;
    Ref<MultiPurchaseWin> _multiHeroElement;
    Ref<Button> _heroCloseButton;
    Ref<Button> _collectionHeroCloseButton;
    Ref<SceneObject> _thanks;
    Ref<SceneObject> _boughtPacks;
    // Shows bought wares other than packs.
    Ref<OfferWares> _boughtWares;

    // Loaded when the first deck is picked.
    Ref<DeckPurchaseWin> _deckHeroElement;
    Ref<SceneObject> _activeHeroElement;
    Ptr<CatalogItem> _item;
    std::vector<Vector3> _packPlaces;
    Vector3 _waresPlace;
};
