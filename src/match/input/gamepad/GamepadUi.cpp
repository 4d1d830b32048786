#include "match/input/gamepad/GamepadUi.h"

using GamepadBoardInput::InputZone;

DESCRIBE(GamepadUi, MyHand, MySupport, MyBoard, OtherBoard, OtherSupport);

void GamepadUi::SetInputZone(InputZone zone) {
    MyHand->SetActive(zone == InputZone::MyHand);
    MySupport->SetActive(zone == InputZone::MyAvatarSupport);
    MyBoard->SetActive(zone == InputZone::MyBoard);
    OtherBoard->SetActive(zone == InputZone::OtherBoard);
    OtherSupport->SetActive(zone == InputZone::OtherAvatarSupport);
}
