/*
 * Hands uses and usability on to the ring of the given side, and turns a press on the player's own
 * ring into OnRingPressed. Both rings start hidden, and only the player's is listened to.
 */
#include "match/board/players/Board3DUI.h"

#include "engine/SceneObject.h"
#include "match/board/players/MagicaRing.h"

DESCRIBE(Board3DUI, MagicaRings);

void Board3DUI::Created() {
    MagicaRings[PlayerControllerType::Player]->OnPressed.Add(this, &Board3DUI::HandleRingButtonPressed);
    for (PlayerControllerType side : BothPlayers)
        ResetRing(side);
}

void Board3DUI::ResetRing(PlayerControllerType controllerType) {
    MagicaRings[controllerType]->Object().SetActive(false);
}

void Board3DUI::ShowRingUsesLeft(PlayerControllerType controllerType, int32_t value) {
    MagicaRing& ring = *MagicaRings[controllerType];
    if (value > 0)
        ring.Object().SetActive(true);
    ring.UpdateRemainingUses(value);
}

void Board3DUI::SetRingCanUseState(PlayerControllerType controllerType, bool canUse) {
    // The flag follows the latest call, so one for the opponent leaves it false. An opponent's
    // ring may be usable, but never glows.
    _canUseRing = canUse && controllerType == PlayerControllerType::Player;
    MagicaRings[controllerType]->ToggleUsable(canUse, _canUseRing);
}

void Board3DUI::HandleRingButtonPressed() {
    if (_canUseRing)
        OnRingPressed();
}
