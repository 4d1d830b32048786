#pragma once

#include "store/shop/picker/PurchasePickerElement.h"

class MoveEvent;
class QuorrinWindow;

// Sells several of one item at once.
class MultiPurchaseWin : public Component {
    DESCRIBED(MultiPurchaseWin, Component)

public:
    PurchaseEvent OnPurchaseConfirm;

    // Only for items that cost gold.
    void SetData(const Ptr<CatalogItem>& item);
    // For the store's lesson to point at.
    ::Transform& GetGoldButtonTransform() const;
    Button& CloseButton() const { return *_closeButton; }
    // The picture of the packs that are for sale; none for other wares.
    const Asset<Sprite>& Wrapper() const { return _wrapper; }
    const OfferWares& Wares() const { return *_wares; }
    int32_t Count() const { return _purchaseCount; }

private:
    void Created() override;
    void ListenToKeys();
    void SetPackPurchaseCount(int32_t value);
    void UpdatePackPurchaseText(const std::string& text);
    void UpdateUi();
    void ShowWrappers();
    void HandleMove(MoveEvent& event);

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<Label> _titleLbl;
    Ref<Label> _descriptionLbl;
    Ref<Button> _goldButton;
    Ref<Button> _closeButton;
    Ref<Label> _goldFeeText;
    Ref<Label> _packCountText;
    Ref<Label> _totalCostText;
    Ref<Button> _moreButton;
    Ref<Button> _lessButton;
    Ref<TextField> _countText;
    // One is shown for each pack that the player orders, from the front one on.
    std::vector<Ref<SceneObject>> _wrappers;
    // Shows wares other than packs.
    Ref<OfferWares> _wares;

    Ptr<CatalogItem> _item;
    int32_t _purchaseCount = 1;
    RoutineHandle _pictureLoad;
    Asset<Sprite> _wrapper;
};
