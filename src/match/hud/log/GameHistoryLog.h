#pragma once

#include <deque>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "match/hud/log/GameHistoryLogData.h"

class BoardState;
class GameHistoryLogDetail;
class GameHistoryLogItem;
struct ActionSequenceInstance;

// The strip of small pictures that tells what happened last. It shows nothing before the board has played it.
class GameHistoryLog : public Component {
    DESCRIBED(GameHistoryLog, Component)

public:
    void Initialize(BoardState& boardState);

    // The entry is shown when its sequence plays.
    void AddLogEntry(Ptr<GameHistoryLogData> entry) { _logDataQueued.push_back(std::move(entry)); }
    // The entry of what was just played, and all that wait before it.
    void DisplayLogForSequence(const ActionSequenceInstance& sequence);
    void FlushLogDataQueue() { ShowQueued(_logDataQueued.size()); }
    // Removes all entries, also those that still wait.
    void Clear();

    // --- For gamepads; the oldest item comes first ---
    int32_t GetLogCount() const { return static_cast<int32_t>(_items.size()); }
    // None, or -1, for what is not there.
    Ref<GameHistoryLogItem> GetLog(int32_t index) const;
    int32_t FindLogIndex(const Ref<GameHistoryLogItem>& item) const;
    void ShowDetailViewForLog(int32_t index);
    void HideDetailView();
    // -1 = none.
    void SetGamepadSelection(int32_t index);
    void ClearGamepadSelection(int32_t index = -1) { SetGamepadSelection(index); }

    // Whether it has the templates of its items and their details.
    bool LoadsComplete() const;

private:
    void Created() override;
    void EachFrame() override;
    void ShowQueued(size_t count);
    void CreateLogEntry(Ptr<GameHistoryLogData> entry);
    void RemoveOldest();
    void HandleOnShowDetail(GameHistoryLogItem& item);
    void HandleOnHideDetail(GameHistoryLogItem& item);
    float SlotX(size_t index) const { return static_cast<float>(index) * (_itemWidth + _spacing); }

    int32_t _maxItems = 7;
    int32_t _maxItemsMobile = 4;
    float _itemWidth = 60;
    float _itemWidthMobile = 96;
    float _slideSpeed = 5;
    float _spacing = 2;
    Ref<SceneObject> _itemHolder;
    Asset<ObjectTemplate> _itemPrefab;
    Ref<GameHistoryLogDetail> _detailView;
    Ref<GameHistoryLogDetail> _detailViewMobile;
    // Shown as long as there are items.
    Ref<SceneObject> _actionIconHolder;

    Ref<BoardState> _boardState;
    std::deque<Ptr<GameHistoryLogData>> _logDataQueued;
    std::deque<Ref<GameHistoryLogItem>> _items;
    // The item whose details are open.
    Ref<GameHistoryLogItem> _openItem;
};
