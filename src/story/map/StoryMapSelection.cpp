/*
 * Chooses the coin on which a gamepad starts, and links the coins with the replay buttons of the
 * window. The choice is stored, and handed to the window only while the map is still.
 * SelectDefaultOnceCoinsRest keeps the order: links among the coins, the link to the window, then
 * the selection.
 */
#include "story/map/StoryMapSelection.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/ui/Selectable.h"
#include "services/features/progress/StoryPlace.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapWin.h"
#include "ui/controls/UiSelectableUtils.h"

void StoryMapSelection::SetDefault(const Selectable& coin) {
    _defaultSelectedEventCoin = &coin.Object();
}

void StoryMapSelection::UpdateDefaultEventCoinSelection(const StoryPlace& chapter, size_t startEventIndex) {
    const auto& events = chapter.FindChapter()->ChapterEvents;
    Ref<Selectable> chosen;
    // Goes around the list once: with 5 events and a start of 3, the order is 3, 4, 0, 1, 2.
    for (size_t i = 0; i < events.size(); i++) {
        const ChapterEvent& event = *events[(startEventIndex + i) % events.size()];
        Ref<Selectable> coin = _map->GetSelectableEventCoin(event.ResourceId.Id);
        const bool isOpen = coin && !chapter.IsComplete(event);
        // The first coin found is kept to fall back on, until an open event replaces it and ends
        // the search.
        if (!chosen || isOpen)
            chosen = coin;
        if (isOpen)
            break;
    }
    if (chosen)
        _defaultSelectedEventCoin = &chosen->Object();
    else
        Log::Warning(
            Format("StoryState.UpdateDefaultEventCoinSelection() failed to find a ChapterEventCoin to select by "
                   "default, startEventIndex:{0}, chapterContent.ChapterEvents.Count:{1}",
                   startEventIndex, events.size()));
    TrySelectDefaultEventCoin();
}

void StoryMapSelection::TrySelectDefaultEventCoin() const {
    // While coins move or the chosen one is inactive, nothing is selected, but the choice stays
    // for a later call.
    if (!_map->IsAnimating() && _defaultSelectedEventCoin && _defaultSelectedEventCoin->IsActive())
        _window->QuorrinWin()->SelectAsDefault(_defaultSelectedEventCoin);
}

void StoryMapSelection::TrySelectQuorrinWin() const {
    _window->QuorrinWin()->SetSelectedGameObject(&_window->Object());
}

void StoryMapSelection::Connect3dAnd2dSelectables() const {
    Ref<Selectable> coin = _map->GetSouthernMostSelectableEventCoin();
    Ref<Selectable> replay = _window->GetFirstReplayWidgetSelectable();
    if (!coin || !replay)
        return;
    UiSelectableUtils::UpdateSelectableNavigationDown(*coin, replay);
    _window->UpdateReplayWidgetTo3dNavigation(coin);
}

void StoryMapSelection::SelectDefaultOnceCoinsRest() const {
    if (_map->IsAnimating())
        return;
    _map->UpdateCoinNavigation();
    Connect3dAnd2dSelectables();
    TrySelectDefaultEventCoin();
}
