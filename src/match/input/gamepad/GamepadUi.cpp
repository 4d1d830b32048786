/*
 * Switches on the mark whose band equals the given zone and switches off the other marks that are
 * set, so None and OtherHand, which have no mark of their own, leave every mark dark.
 */
#include "match/input/gamepad/GamepadUi.h"

using GamepadBoardInput::InputZone;

DESCRIBE(GamepadUi, MyHand, MySupport, MyBoard, OtherBoard, OtherSupport);

void GamepadUi::SetInputZone(InputZone zone) {
    const std::pair<Ref<SceneObject>, InputZone> marks[] = {{MyHand, InputZone::MyHand},
                                                            {MySupport, InputZone::MyAvatarSupport},
                                                            {MyBoard, InputZone::MyBoard},
                                                            {OtherBoard, InputZone::OtherBoard},
                                                            {OtherSupport, InputZone::OtherAvatarSupport}};
    for (const auto& [mark, band] : marks) {
        if (mark)
            mark->SetActive(zone == band);
    }
}
