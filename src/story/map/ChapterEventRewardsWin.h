#pragma once

#include <functional>
#include <variant>
#include <vector>

#include "engine/Component.h"
#include "services/features/progress/Rewards.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/windows/EscapableWindow.h"

class DeckCard;
struct CardBackData;

// What an event of a chapter has brought: cards and card backs by threes, or else gold and gems.
class ChapterEventRewardsWin : public EscapableWindow, public IPageLeftHandler, public IPageRightHandler {
    DESCRIBED(ChapterEventRewardsWin, EscapableWindow)

public:
    // With nothing to show, it calls back at once and stays hidden.
    void Show(const std::vector<AcceptRewardResult>& rewards, std::function<void()> onHideCallback);
    void Hide();
    // Hides the window without calling back.
    void Dismiss();
    bool IsShown() const { return _onHiddenCallback != nullptr; }

    void OnPageLeft(UiEvent& event) override;
    void OnPageRight(UiEvent& event) override;
    bool HandleEscape() override;

private:
    // The id of a card, or a back.
    using Entry = std::variant<int32_t, Ptr<CardBackData>>;

    void Created() override;

    static std::vector<Entry> ListEntries(const std::vector<AcceptRewardResult>& rewards);
    static bool Fill(DeckCard& slot, const Entry& entry);
    void ShowPage(size_t page);

    Ref<Button> _background;
    Ref<SceneObject> _gemRewardContainer;
    Ref<Label> _gemRewardAmt;
    Ref<SceneObject> _goldRewardContainer;
    Ref<Label> _goldRewardAmt;
    Ref<Button> _okButton;
    Ref<Button> _nextBtn;
    Ref<Button> _prevBtn;
    // The slots of a page.
    std::vector<Ref<DeckCard>> _cardRewardsUi;

    std::vector<Entry> _entries;
    size_t _paginationIndex = 0;
    std::function<void()> _onHiddenCallback;
};
