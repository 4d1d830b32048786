#pragma once

#include "engine/SceneObject.h"

class StoryMap3dUI;
class StoryMapWin;
struct StoryPlace;

// What a gamepad selects on the map of a chapter: a coin there, or the window that lies over it.
class StoryMapSelection {
public:
    StoryMapSelection(const Ref<StoryMap3dUI>& map, const Ref<StoryMapWin>& window) : _map(map), _window(window) {}

    void SetDefault(const Selectable& coin);
    // Takes the first event from there on that is not complete, or else the first one whose coin lies on the map.
    void UpdateDefaultEventCoinSelection(const StoryPlace& chapter, size_t startEventIndex);
    // Takes the selection off the coins, before a dialogue or a film takes over.
    void TrySelectQuorrinWin() const;

    void SelectDefaultOnceCoinsRest() const;
    // Leads from the lowest coin down to the films that can be seen again, and back.
    void Connect3dAnd2dSelectables() const;

private:
    void TrySelectDefaultEventCoin() const;

    Ref<StoryMap3dUI> _map;
    Ref<StoryMapWin> _window;
    Ref<SceneObject> _defaultSelectedEventCoin;
};
