/*
 * Starts the animation that draws the mat's markings, chosen by lane layout, and can switch all
 * the marking objects off directly.
 */
#include "match/board/mat/BoardFxObjects.h"

#include "engine/motion/Animator.h"

static const AnimatorNeeds needs("board/Markings", {"default"}, {"Start Match", "StartOne", "StartSixAndTwo"});

DESCRIBE(BoardFxObjects, Animator, laneIcons, startDisks, centerLine, borderLines);

void BoardFxObjects::PlayStart(BoardLaneType lanes) {
    if (!Animator)
        return;
    // Lane types other than Single and SixAndTwo, including ones added later, fall through to
    // "Start Match".
    Animator->SetTrigger(lanes == BoardLaneType::Single      ? "StartOne"
                         : lanes == BoardLaneType::SixAndTwo ? "StartSixAndTwo"
                                                             : "Start Match");
}

void BoardFxObjects::HideAll() {
    for (const auto* marks : {&laneIcons, &startDisks}) {
        for (const Ref<SceneObject>& mark : *marks)
            mark->SetActive(false);
    }
    centerLine->SetActive(false);
    borderLines->SetActive(false);
}
