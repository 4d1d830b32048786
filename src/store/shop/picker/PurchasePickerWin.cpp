/*
 * Draws the shop catalog a page at a time and moves the player between pages, filters and
 * sections. A request supplies the items and filters; UpdateUi settles the page number at once,
 * fades the old page out and lets Draw fill tiles, arrows, tabs and title when that fade ends.
 * Tabs, arrows, the wheel and shop updates lead to UpdateUi, so a page is drawn in one place.
 * _isWaitingForDraw joins changes made during one fade into a single draw, and _isHiding keeps new
 * requests out until the window is gone. Created must run first, since the page size is the number
 * of tiles it makes.
 */
#include "store/shop/picker/PurchasePickerWin.h"

#include <algorithm>
#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/input/Mouse.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "menu/overlay/CurrencyWidget.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/picker/PurchaseHeroes.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/SimplePointerEnterExitHandler.h"
#include "ui/controls/StillHands.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(PurchasePickerWin, _quorrinWindow, _title, _titleBackground, _elementTemplate, _exitBtn, _pageLeftBtn,
         _pageRightBtn, _layoutGroup, _shelves, _highShelf, _secondNiche, _thirdNiche, _keeper, _currencyWidget,
         _heroes, _panelPurchases, _purchaseItemsPointerStatus, _stillHands, _filterParent);

void PurchasePickerWin::Created() {
    // Hidden tabs are needed too, because ShowTabs works from this list when it switches tabs on
    // and off.
    _filterTabs = _filterParent->GetComponentsInChildren<Toggle>(Inactive::Include);
    for (const Ref<Toggle>& tab : _filterTabs) {
        tab->OnValueChanged.Add(this, [this, filter = tab->Name()](bool isOn) {
            // The tab's object name is its filter. Its index is looked up at each press, since the
            // filters change with the request.
            const int index = Lists::IndexOf(_request.Filters, filter);
            // ShowTabs turns on the tab of the selected filter itself; should that raise this
            // event, it ends here instead of starting another draw.
            if (!isOn || index < 0 || index == _selectedFilter)
                return;
            AudioPlaybackManager::PlayFxSfxAudio("shop_drawer", 0);
            // Compared before SelectFilter overwrites _selectedFilter: going from filter 1 to 3
            // brings the offers in from the right, from 3 to 1 from the left.
            _slidesFromRight = index > _selectedFilter;
            SelectFilter(index, 0);
        });
    }

    // The number of tiles made here stays the page size, because ItemsPerPage() counts
    // _elementList and doesn't ask for the layout again.
    const int itemsPerPage = PlatformUtils::IsMobileLayout() ? _ITEMS_PER_PAGE_MOBILE : _ITEMS_PER_PAGE_PC;
    for (int i = 0; i < itemsPerPage; i++) {
        auto element = SceneObject::Copy(_elementTemplate->Object(), &_layoutGroup->Object())
                           ->GetComponent<PurchasePickerElement>();
        element->Object().SetName("Offer");
        element->OnPurchasePicked.Add(this, &PurchasePickerWin::HandleOnPurchasePicked);
        // Draw looks at this key only after the tiles are filled, so clearing it up to then keeps
        // the purchase view from opening.
        element->OnItemInvalidated.Add(this, [this](auto&) { _request.SelectedItemKey.clear(); });
        _elementList.push_back(element);
    }

    _exitBtn->OnClick.Add(this, [this] { OnPurchaseCancel(); });
    _pageLeftBtn->OnClick.Add(this, [this] { TurnPage(-1); });
    _pageRightBtn->OnClick.Add(this, [this] { TurnPage(1); });
    _heroes->OnPurchaseConfirmed.Add(
        this, [this](auto& itemKey, int32_t count, CurrencyType pays) { OnPurchaseConfirmed(itemKey, count, pays); });
}

void PurchasePickerWin::Enabled() {
    // Nothing of the last visit shows until the first page is drawn.
    _panelPurchases->SetActive(false);
    _titleBackground->SetActive(false);
    _heroes->HideAtOnce();
    // TellTutorial may have made the view unclosable on the last visit.
    _heroes->SetClosable(true);
    _purchaseItemsPointerStatus->SetPointerOverElement(false);
}

// Redraws when the shop's counter differs from the one that UpdateUi recorded. While the channel
// catalog is missing nothing is recorded, so the test is simply made again on the next frame.
void PurchasePickerWin::EachFrame() {
    Ref<Shop> shop = ShopAccess::Service();
    if (!shop || _isHiding)
        return;
    // What was bought meanwhile stays in its place, marked as owned.
    if (_lastShopUpdateCounter != shop->ShopUpdateCounter() && shop->ChannelCatalog()) {
        // Taken before _items is replaced. Only a change in the list that is being paged through
        // counts; one under another tab moves nothing here.
        const std::vector<Ptr<CatalogItem>> before = GetFilteredItems();
        _items = shop->GetFilteredCatalogItems(_request.Tags);
        if (GetFilteredItems() != before)
            _stillHands->SetEnabled(true);
        // The filters are not trimmed again here, so they are compared with themselves, and only a
        // new language or an empty list is logged as a change.
        LogFilters(_request.Filters);
        UpdateUi();
    }
    _currencyWidget->ShowOwnAmounts();

    // Wheel up goes back, wheel down goes on, but only where the matching arrow is active, so
    // whatever hides an arrow also stops the wheel. Turns during a pending draw are dropped, so
    // one spin doesn't run past pages that were never seen.
    const float wheel = Mouse::Wheel().y;
    if (wheel != 0 && _purchaseItemsPointerStatus->IsPointerOverElement() && !_isWaitingForDraw &&
        (wheel > 0 ? _pageLeftBtn : _pageRightBtn)->Object().IsActive())
        TurnPage(wheel > 0 ? -1 : 1);
}

// --- Opening and closing ---

void PurchasePickerWin::ProcessOpenRequest(StoreOpenRequest request, Action completed) {
    // The request may have waited for a dialog, and come just when the picker closes.
    if (_isHiding)
        return;
    const std::vector<std::string> before = std::exchange(_request, std::move(request)).Filters;
    _items = _request.UnownedItems();
    _stillHands->SetEnabled(false);
    // Filters without items are dropped, so paging doesn't stop at an empty tab. If only A and C
    // of {A, B, C} have items, {A, C} is left, and _selectedFilter counts in that shorter list, so
    // it has to be chosen afterwards.
    std::erase_if(_request.Filters, [this](const std::string& filter) {
        return std::ranges::none_of(_items, [&](const Ptr<CatalogItem>& item) { return item->HasTag(filter); });
    });
    LogFilters(before);
    // Paging back into a section begins at its last filter: index 2 of three. Without filters, max
    // keeps the index at 0 instead of -1.
    _selectedFilter = _request.StartFarPage ? std::max(0, static_cast<int>(_request.Filters.size()) - 1) : 0;
    _page = _request.StartFarPage ? FarPage : 0;
    if (!std::exchange(_isVisible, true)) {
        // It is seen once its first page is drawn.
        Object().SetActive(true);
        GetComponent<CanvasGroup>()->SetAlpha(0);
    }
    UpdateUi(std::move(completed));
}

// Besides the filters themselves, a new language or an empty list before counts as a change.
// Comparing the sizes first keeps before[i] in range in the loop, which ends at the first
// difference.
void PurchasePickerWin::LogFilters(const std::vector<std::string>& before) {
    const std::vector<std::string>& filters = _request.Filters;
    const std::string language = LocalizationManager::CurrentLanguageCode();
    bool areChanged =
        std::exchange(_lastLanguageCode, language) != language || before.empty() || before.size() != filters.size();
    for (size_t i = 0; i < filters.size() && !areChanged; i++) {
        Log::Info(Format("Filter test: {0} {1}", before[i], filters[i]));
        areChanged = before[i] != filters[i];
    }
    Log::Info(Format("filters changed: {0}", areChanged));
}

void PurchasePickerWin::Hide(Action onComplete) {
    _isHiding = true;
    // A Draw that is still due from UpdateUi then returns at its first check. Callbacks that were
    // waiting for it are dropped without being run.
    StopWaitingForDraw();
    _afterDraw.clear();
    auto hidden = [this, onComplete] {
        // Both flags fall before onComplete runs, so it may open the picker again; while _isHiding
        // is set, ProcessOpenRequest would ignore the request.
        _isVisible = _isHiding = false;
        onComplete();
    };
    AnimationUtils::PlayFadeOutAnimation(Object(), {.CompleteCallback = Bound(this, hidden)});
}

void PurchasePickerWin::HideFilterTabs() {
    _request.Filters.clear();
    for (const Ref<Toggle>& tab : _filterTabs)
        tab->Object().SetActive(false);
}

void PurchasePickerWin::SetCurrencyWidgetVisibility(bool isVisible) {
    _currencyWidget->SetVisibility(isVisible);
}

bool PurchasePickerWin::HandleEscape() {
    if (!ShopAccess::IsTutorialDue())
        OnPurchaseCancel();
    return true;
}

void PurchasePickerWin::ShowThanks() {
    if (_isVisible && !_isHiding)
        _heroes->ShowThanks();
}

// --- Drawing ---

void PurchasePickerWin::UpdateUi(Action completed) {
    // Recorded before the fade, so a shop update that comes during it is still noticed by
    // EachFrame.
    _lastShopUpdateCounter = ShopAccess::UpdateCounter();
    if (completed)
        _afterDraw.push_back(std::move(completed));
    // The next press may come before this page is drawn.
    ChoosePage(GetFilteredItems());
    // A pending draw reads the state afresh, so it shows this change too. Two quick presses on the
    // right arrow at page 0 of 3 lead to page 2 with a single draw.
    if (std::exchange(_isWaitingForDraw, true))
        return;
    _loadingScreen.emplace("PurchasePickerWin",
                           LoadingScreenOptions{.IsImmediate = true, .EndsImmediately = true, .HasClearBg = true});
    AnimationUtils::PlayFadeOutAnimation(*_panelPurchases, {.CompleteCallback = Bound(this, &PurchasePickerWin::Draw)});
}

void PurchasePickerWin::StopWaitingForDraw() {
    _isWaitingForDraw = false;
    _loadingScreen.reset();
}

void PurchasePickerWin::Draw() {
    // The picker may have been hidden before this page could be drawn.
    if (!_isWaitingForDraw)
        return;
    // Undoes the alpha of 0 that ProcessOpenRequest gives to a window it has just activated.
    AnimationUtils::PlayFadeInAnimation(Object(), {.Immediate = true});
    AnimationUtils::PlayFadeInAnimation(*_panelPurchases);

    // Worked out again, because HideFilterTabs may have cleared the filters during the fade
    // without calling UpdateUi.
    const std::vector<Ptr<CatalogItem>> items = GetFilteredItems();
    ChoosePage(items);
    ShowElements(items);
    ShowArrows();
    ShowTabs();
    UpdateTitleUi();
    // Has to follow ShowArrows, which would otherwise switch the arrows back on that this may
    // hide.
    TellTutorial(items);
    LinkElements();

    // Ends the wait before the callbacks run, so one that asks for another page starts a new fade
    // instead of joining a draw that is already over.
    StopWaitingForDraw();
    // The key is used up here. If it stayed, ChoosePage would pull every later page back to that
    // item.
    if (!_request.SelectedItemKey.empty())
        HandleOnPurchasePicked(std::exchange(_request.SelectedItemKey, {}));
    for (const Action& completed : std::exchange(_afterDraw, {}))
        completed();
}

// The key is remembered even when no item has it; the purchase view is then left as it is. The
// search covers all filters, not just the selected one.
void PurchasePickerWin::HandleOnPurchasePicked(const std::string& itemKey) {
    _selectedPurchaseId = itemKey;
    const int index = Lists::IndexOf(_items, itemKey, &CatalogItem::itemKey);
    if (index >= 0)
        _heroes->Show(_items[index]);
}

// Without filters all items are returned. Otherwise _selectedFilter must be a valid index, which
// the tab handler, ProcessOpenRequest and TurnPage see to.
std::vector<Ptr<CatalogItem>> PurchasePickerWin::GetFilteredItems() const {
    std::vector<Ptr<CatalogItem>> items = _items;
    if (!_request.Filters.empty())
        std::erase_if(items, [this](const auto& item) { return !item->HasTag(_request.Filters[_selectedFilter]); });
    return items;
}

void PurchasePickerWin::ChoosePage(const std::vector<Ptr<CatalogItem>>& items) {
    // Rounds up: 13 items at 6 a page give (13 + 5) / 6 = 3 pages, and FarPage comes down to page
    // 2. Without items there are 0 pages, and the page is 0.
    _totalPages = (static_cast<int>(items.size()) + ItemsPerPage() - 1) / ItemsPerPage();
    _page = std::max(0, std::min(_page, _totalPages - 1));
    // A selected item overrides the page that was asked for: index 8 at 6 a page is on page 1.
    if (int index = Lists::IndexOf(items, _request.SelectedItemKey, &CatalogItem::itemKey); index >= 0)
        _page = index / ItemsPerPage();
}

void PurchasePickerWin::ShowElements(const std::vector<Ptr<CatalogItem>>& items) {
    // The last page may be short: with 13 items at 6 a page, page 2 has 13 - 12 = 1 offer, so both
    // niches are shown.
    const int shown = std::min(ItemsPerPage(), static_cast<int>(items.size()) - _page * ItemsPerPage());
    // A single row has a shelf of its own, with larger wares.
    const bool isSingleRow = shown <= _layoutGroup->ConstraintCount();
    _layoutGroup->SetCellSize({_layoutGroup->CellSize().x, isSingleRow ? 502.f : 374.f});
    _shelves->SetActive(!isSingleRow);
    _highShelf->SetActive(isSingleRow);
    _secondNiche->SetActive(shown < 2);
    _thirdNiche->SetActive(shown < 3);

    constexpr float Between = 0.04f;
    int index = _page * ItemsPerPage();
    for (const Ref<PurchasePickerElement>& element : _elementList) {
        element->Wares().SetRoom(isSingleRow ? Vector2(430, 350) : Vector2(440, 250));
        // Tiles past the last item get no data, so they don't keep offers of a fuller page.
        element->SetData(index < std::ssize(items) ? items[index] : nullptr);
        element->UpdateUi();
        // The remainder is the place on the page, so the third tile gets 2 * 0.04 = 0.08 on every
        // page.
        element->Wares().SlideIn(_slidesFromRight, Between * static_cast<float>(index % ItemsPerPage()));
        index++;
    }
}

void PurchasePickerWin::ShowArrows() {
    // Within a section the arrows stay even at its first and last page, because TurnPage goes on
    // to other filters and sections from there.
    const bool leadsOn = _request.Category != ShopCategory::None;
    _pageLeftBtn->Object().SetActive(_request.ShowArrows && (leadsOn || _page > 0));
    _pageRightBtn->Object().SetActive(_request.ShowArrows && (leadsOn || _page + 1 < _totalPages));
}

void PurchasePickerWin::ShowTabs() {
    _keeper->SetActive(_request.Filters.empty());
    for (const Ref<Toggle>& tab : _filterTabs)
        tab->Object().SetActive(Lists::IndexOf(_request.Filters, tab->Name()) >= 0);
    for (const std::string& filter : _request.Filters) {
        Ref<SceneObject> tab = _filterParent->FindChild(filter);
        // A filter without a tab can still be reached by paging.
        if (!tab) {
            Log::Error("Could not find a filter button for the store category:" + filter);
            continue;
        }
        // Moving each tab to the end in turn puts the tabs in the order of the request, behind
        // those that are not in it.
        tab->SetAsLastSibling();
        if (filter == _request.Filters[_selectedFilter])
            tab->GetComponent<Toggle>()->SetOn(true);
    }
    // A hidden one that stayed on would be the one that a gamepad steps on from.
    for (const Ref<Toggle>& tab : _filterTabs) {
        if (!tab->Object().IsActiveSelf())
            tab->SetOn(false);
    }
}

void PurchasePickerWin::TellTutorial(const std::vector<Ptr<CatalogItem>>& items) {
    // With 6 items a page, index 8 is tile 2 of page 1, and the hint is told only while that page
    // is drawn. An index that was found also means that items.front() exists.
    const int index = Lists::IndexOf(items, NewPlayer::ShopIndividualPackItemKey_, &CatalogItem::itemKey);
    if (index < 0 || index / ItemsPerPage() != _page || !items.front()->HasTag("Pack") ||
        Lists::IndexOf(_request.Filters, StoreOpenRequest::FILTER_CORE) < 0)
        return;
    // Holds the player on this page: hidden arrows also stop the wheel and the page events.
    // Enabled makes the view closable again.
    if (ShopAccess::IsTutorialDue()) {
        _heroes->SetClosable(false);
        _pageLeftBtn->Object().SetActive(false);
        _pageRightBtn->Object().SetActive(false);
    }
    MenuHints::Tell(MenuHints::OnShopPackOptionsShown, &_elementList[index % ItemsPerPage()]->Transform());
}

void PurchasePickerWin::UpdateTitleUi() {
    // Indexed by the value of ShopCategory, so the order must follow that enum. None returns
    // before the lookup.
    constexpr const char* TitlesOfSections[] = {"store.Packs", "store.Offers", "store.Stories", "store.ArenaTickets"};
    _titleBackground->SetActive(_request.Category != ShopCategory::None);
    if (_request.Category == ShopCategory::None)
        return;
    _title->SetText(Localized(_request.Filters.empty()
                                  ? TitlesOfSections[static_cast<int>(_request.Category)]
                                  : StoreOpenRequest::GetLocKeyForFilter(_request.Filters[_selectedFilter])));
}

void PurchasePickerWin::LinkElements() {
    std::vector<Ref<Selectable>> shown;
    for (const Ref<PurchasePickerElement>& element : _elementList) {
        if (element->Object().IsActive())
            shown.push_back(element->GetSelectable());
    }
    if (_layoutGroup->Constraint() != GridConstraint::FixedColumnCount)
        Log::Warning(
            "PurchasePickerWin.UpdateUi() grid constraint is not FixedColumnCount, navigation will be broken.");
    else if (_layoutGroup->StartAxis() != Axis::Horizontal)
        Log::Warning("PurchasePickerWin.UpdateUi() grid startAxis is not Horizontal, navigation will be broken.");
    UiSelectableUtils::NavigateInGrid(shown, *_layoutGroup);
    // On an empty page the window keeps its former default.
    if (!shown.empty())
        _quorrinWindow->UpdateDefaultSelectable(&shown.front()->Object(), !_heroes->IsShown());
}

// --- Paging ---

void PurchasePickerWin::OnPageLeft(UiEvent&) {
    if (!_heroes->IsShown() && _pageLeftBtn->Object().IsActive())
        _pageLeftBtn->Click();
}

void PurchasePickerWin::OnPageRight(UiEvent&) {
    if (!_heroes->IsShown() && _pageRightBtn->Object().IsActive())
        _pageRightBtn->Click();
}

void PurchasePickerWin::TurnPage(int step) {
    _slidesFromRight = step > 0;
    // With 3 pages in filter 0, a step on from page 2 gives page 3, which is out of range, so
    // filter 1 opens at page 0. A step back from there gives page -1, so filter 0 opens at
    // FarPage, which becomes page 2 again.
    const int page = _page + step, filter = _selectedFilter + step;
    if (page >= 0 && page < _totalPages)
        SelectFilter(_selectedFilter, page);
    else if (filter >= 0 && filter < std::ssize(_request.Filters))
        SelectFilter(filter, step < 0 ? FarPage : 0);
    else
        TurnToSection(step);
}

void PurchasePickerWin::SelectFilter(int index, int page) {
    _selectedFilter = index;
    _page = page;
    _stillHands->SetEnabled(false);
    UpdateUi();
}

void PurchasePickerWin::TurnToSection(int step) {
    constexpr int Sections = static_cast<int>(ShopCategory::Count);
    int section = static_cast<int>(_request.Category);
    for (int tries = 0; tries < Sections; tries++) {
        // Adding Sections keeps the remainder from going negative: with four sections, a step back
        // from 0 gives (0 - 1 + 4) % 4 = 3. Sections that SetCategory refuses are passed over, for
        // one full round at most.
        section = (section + step + Sections) % Sections;
        if (SetCategory(static_cast<ShopCategory>(section), step < 0))
            return;
    }
}

bool PurchasePickerWin::SetCategory(ShopCategory category, bool startFarPage) {
    StoreOpenRequest request = StoreOpenRequest::OfCategory(category);
    request.StartFarPage = startFarPage;
    // Checked before anything changes, so a refused section leaves the open page as it is.
    if (!StoreOpenRequest::IsValidOpenRequest(request))
        return false;
    ProcessOpenRequest(std::move(request));
    return true;
}
