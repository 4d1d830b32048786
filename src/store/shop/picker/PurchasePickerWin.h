#pragma once

#include <functional>
#include <optional>

#include "store/shop/picker/PurchasePickerElement.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

class CurrencyWidget;
class PurchaseHeroes;
class QuorrinWindow;
class SimplePointerEnterExitHandler;
class StillHands;

// The catalog, a page at a time. Paging runs on into the next filter, then into the next section. An item that is
// picked opens its purchase view, the hero. Only the PurchaseController opens and closes it.
class PurchasePickerWin : public Component,
                          public IPageLeftHandler,
                          public IPageRightHandler,
                          public UiInputController::EscHandler {
    DESCRIBED(PurchasePickerWin, Component)

public:
    using Action = std::function<void()>;

    PurchaseEvent OnPurchaseConfirmed;
    // Raised when the exit button was pressed.
    Event<> OnPurchaseCancel;

    // `completed` runs when the first page is drawn.
    void ProcessOpenRequest(StoreOpenRequest request, Action completed = {});
    // Shows a whole section. False when the player owns everything in it.
    bool SetCategory(ShopCategory category, bool startFarPage);
    // The section that is open; none for a few offers of their own.
    ShopCategory Category() const { return _request.Category; }
    void Hide(Action onComplete);
    bool IsVisible() const { return _isVisible; }
    void HideFilterTabs();
    // The item that was picked last.
    const std::string& GetSelectedPurchaseId() const { return _selectedPurchaseId; }
    void SetSelectedPurchaseId(const std::string& itemKey) { _selectedPurchaseId = itemKey; }
    void SetCurrencyWidgetVisibility(bool isVisible);
    // Lets the keeper thank the player, for as long as the banner of a purchase is shown.
    void ShowThanks();

    void OnPageLeft(UiEvent&) override;
    void OnPageRight(UiEvent&) override;
    bool HandleEscape() override;

private:
    static constexpr int _ITEMS_PER_PAGE_PC = 6;
    static constexpr int _ITEMS_PER_PAGE_MOBILE = 3;
    // Greater than any page number; drawing turns it into the last page.
    static constexpr int FarPage = 1000;

    void Created() override;
    void Enabled() override;
    void EachFrame() override;

    // Tells whether the tabs differ from those before.
    void LogFilters(const std::vector<std::string>& before);

    // --- Drawing ---
    void UpdateUi(Action completed = {});
    void StopWaitingForDraw();
    void Draw();
    std::vector<Ptr<CatalogItem>> GetFilteredItems() const;
    void ChoosePage(const std::vector<Ptr<CatalogItem>>& items);
    void ShowElements(const std::vector<Ptr<CatalogItem>>& items);
    void ShowArrows();
    void ShowTabs();
    void TellTutorial(const std::vector<Ptr<CatalogItem>>& items);
    void UpdateTitleUi();
    void LinkElements();
    int ItemsPerPage() const { return static_cast<int>(_elementList.size()); }

    // --- Paging; a step is 1 or -1 ---
    void TurnPage(int step);
    void SelectFilter(int index, int page);
    void TurnToSection(int step);

    void HandleOnPurchasePicked(const std::string& itemKey);

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<Label> _title;
    Ref<SceneObject> _titleBackground;
    Ref<PurchasePickerElement> _elementTemplate;
    Ref<Button> _exitBtn;
    Ref<Button> _pageLeftBtn;
    Ref<Button> _pageRightBtn;
    Ref<Grid> _layoutGroup;
    Ref<SceneObject> _shelves;
    Ref<SceneObject> _highShelf;
    // What stands on the high shelf where the page has no second or third offer.
    Ref<SceneObject> _secondNiche;
    Ref<SceneObject> _thirdNiche;
    // The shopkeeper, who stands where the drawers of the card sets would be.
    Ref<SceneObject> _keeper;
    Ref<CurrencyWidget> _currencyWidget;
    Ref<PurchaseHeroes> _heroes;
    Ref<SceneObject> _panelPurchases;
    Ref<SimplePointerEnterExitHandler> _purchaseItemsPointerStatus;
    // Enabled when offers have moved without the player's doing, so that a quick press doesn't hit another one.
    Ref<StillHands> _stillHands;
    Ref<SceneObject> _filterParent;

    std::vector<Ref<Toggle>> _filterTabs;
    std::vector<Ref<PurchasePickerElement>> _elementList;

    // The request as it is shown now: only filters that have items, and a selected item until its view opens.
    StoreOpenRequest _request;
    std::vector<Ptr<CatalogItem>> _items;
    std::string _selectedPurchaseId;
    std::string _lastLanguageCode;
    int _selectedFilter = 0;
    int _page = 0;
    int _totalPages = 0;
    // The last page was left to the right, so new offers slide in from there.
    bool _slidesFromRight = true;
    int32_t _lastShopUpdateCounter = 0;
    bool _isVisible = false;
    bool _isHiding = false;
    // The old page fades out; the new one is drawn after that.
    bool _isWaitingForDraw = false;
    std::optional<LoadingScreenRequest> _loadingScreen;
    std::vector<Action> _afterDraw;
};
