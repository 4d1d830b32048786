#pragma once

#include "match/board/BoardState.h"

// The lines and lane signs that are drawn onto the mat when a match begins.
class BoardFxObjects : public Component {
    DESCRIBED(BoardFxObjects, Component)

public:
    // Rests in its state "default", with all of them hidden, until the start.
    Ref<::Animator> Animator;

    void PlayStart(BoardLaneType lanes);
    void HideAll();

private:
    std::vector<Ref<SceneObject>> laneIcons;
    std::vector<Ref<SceneObject>> startDisks;
    Ref<SceneObject> centerLine;
    Ref<SceneObject> borderLines;
};
