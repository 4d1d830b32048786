#pragma once

#include "engine/Component.h"

// Fades a part of the UI, or takes it from the player. Counts for its object and all below it, together with the groups
// above.
class CanvasGroup : public Component {
    DESCRIBED(CanvasGroup, Component)

public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    bool IsInteractable() const { return _isInteractable && !_isPausing; }
    void SetInteractable(bool interactable) { _isInteractable = interactable; }
    // Nothing can be used for a moment, but controls look as if it could: while a window comes or goes.
    void SetPausing(bool isPausing) { _isPausing = isPausing; }
    // When not, the pointer reaches what lies behind.
    bool BlocksPointer() const { return _blocksPointer; }
    void SetBlocksPointer(bool blocks) { _blocksPointer = blocks; }

    // What several groups, one below the other, come to.
    struct Sum {
        float Alpha = 1;
        bool IsInteractable = true;
        bool LooksInteractable = true;
        bool BlocksPointer = true;
    };
    Sum Below(const Sum& above) const;
    // All that count for an object.
    static Sum Over(const SceneObject& object);

private:
    float _alpha = 1;
    bool _isInteractable = true;
    bool _blocksPointer = true;
    bool _isPausing = false;
};
