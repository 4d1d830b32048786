#include "match/hud/log/GameHistoryLog.h"

#include "base/Lists.h"
#include "engine/GameTime.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Rectangle.h"
#include "match/board/ActionSequenceInstance.h"
#include "match/board/BoardState.h"
#include "match/hud/log/GameHistoryLogDetail.h"
#include "match/hud/log/GameHistoryLogItem.h"
#include "ui/PlatformUtils.h"

DESCRIBE(GameHistoryLog, _maxItems, _maxItemsMobile, _itemWidth, _itemWidthMobile, _slideSpeed, _spacing, _itemHolder,
         _itemPrefab, _detailView, _detailViewMobile, _actionIconHolder);

void GameHistoryLog::Created() {
    if (!_itemPrefab)
        Log::Error("Item prefab is null. Will assert");
    if (PlatformUtils::IsMobileLayout()) {
        _maxItems = _maxItemsMobile;
        _itemWidth = _itemWidthMobile;
        _detailView = _detailViewMobile;
    }
    // The rail is as long as all slots.
    float length = SlotX(static_cast<size_t>(_maxItems)) - _spacing;
    Rectangle& rail = Rectangle::Of(_itemHolder->Parent()->Transform());
    rail.SetSize({length, _itemWidth});
    // On phones the lanes lie higher, and the strip beside them, too.
    if (PlatformUtils::IsMobileLayout())
        rail.SetAnchoredPosition({82, 118});
    if (!_detailView->LoadsComplete())
        Log::Error("Detail item prefab is null. Will assert");
    _actionIconHolder->SetActive(false);
}

void GameHistoryLog::Initialize(BoardState& boardState) {
    _boardState = &boardState;
}

// --- Entries ---

void GameHistoryLog::DisplayLogForSequence(const ActionSequenceInstance& sequence) {
    // A sequence without an entry of its own shows nothing: IndexOf answers -1.
    int played = Lists::IndexOf(_logDataQueued, sequence.MatchLogData->HeaderContext.get(),
                                [](const auto& entry) { return entry->Data.get(); });
    ShowQueued(static_cast<size_t>(played + 1));
}

void GameHistoryLog::ShowQueued(size_t count) {
    for (; count > 0; count--) {
        // When a whole match waits, entries that others would push out at once are left out.
        if (count <= static_cast<size_t>(_maxItems))
            CreateLogEntry(_logDataQueued.front());
        _logDataQueued.pop_front();
    }
}

void GameHistoryLog::CreateLogEntry(Ptr<GameHistoryLogData> entry) {
    if (GetLogCount() == _maxItems)
        RemoveOldest();
    const Ref<SceneObject> object = SceneObject::Copy(_itemPrefab, _itemHolder.Get());
    const Ref<GameHistoryLogItem> item = object->GetComponent<GameHistoryLogItem>();
    if (!item) {
        Log::Error("Loaded history log item prefab does not have MatchHistoryLogItem component.");
        return SceneObject::Destroy(object);
    }
    _items.push_back(item);
    Rectangle& rectangle = Rectangle::Of(*item);
    rectangle.SetSize({_itemWidth, _itemWidth});
    // The item begins one slot too far to the side, and slides in from there.
    rectangle.SetAnchoredPosition({SlotX(_items.size()), 0});
    item->SetData(std::move(entry));
    item->OnUserShowDetail.Add(this, &GameHistoryLog::HandleOnShowDetail);
    item->OnUserHideDetail.Add(this, &GameHistoryLog::HandleOnHideDetail);
    _actionIconHolder->SetActive(true);
}

void GameHistoryLog::RemoveOldest() {
    HandleOnHideDetail(*_items.front());
    SceneObject::Destroy(&_items.front()->Object());
    _items.pop_front();
}

void GameHistoryLog::Clear() {
    _logDataQueued.clear();
    while (!_items.empty())
        RemoveOldest();
    _actionIconHolder->SetActive(false);
}

void GameHistoryLog::EachFrame() {
    constexpr float Unseen = 0.1f;
    float step = std::min(GameTime::Delta() * _slideSpeed, 1.0f);
    for (size_t i = 0; i < _items.size(); i++) {
        Rectangle& item = Rectangle::Of(*_items[i]);
        float x = item.AnchoredPosition().x;
        if (x != SlotX(i) && !_items[i]->IsLoading())
            item.SetAnchoredPosition({std::abs(x - SlotX(i)) < Unseen ? SlotX(i) : std::lerp(x, SlotX(i), step), 0});
    }
}

// --- Details ---

void GameHistoryLog::HandleOnShowDetail(GameHistoryLogItem& item) {
    _openItem = &item;
    _detailView->Show(*item.LogData(), *_boardState);
}

void GameHistoryLog::HandleOnHideDetail(GameHistoryLogItem& item) {
    if (_openItem.Get() == &item)
        HideDetailView();
}

void GameHistoryLog::ShowDetailViewForLog(int32_t index) {
    if (Ref<GameHistoryLogItem> item = GetLog(index))
        HandleOnShowDetail(*item);
}

void GameHistoryLog::HideDetailView() {
    _openItem = nullptr;
    _detailView->Hide();
}

Ref<GameHistoryLogItem> GameHistoryLog::GetLog(int32_t index) const {
    return index >= 0 && index < GetLogCount() ? _items[static_cast<size_t>(index)] : nullptr;
}

int32_t GameHistoryLog::FindLogIndex(const Ref<GameHistoryLogItem>& item) const {
    return Lists::IndexOf(_items, item);
}

void GameHistoryLog::SetGamepadSelection(int32_t index) {
    for (const Ref<GameHistoryLogItem>& item : _items)
        item->SetGamepadSelected(item == GetLog(index));
}

bool GameHistoryLog::LoadsComplete() const {
    return _itemPrefab && _detailView->LoadsComplete();
}
