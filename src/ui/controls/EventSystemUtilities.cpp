/*
 * Asks about the first finger only when touch input is on and at least one touch exists, otherwise
 * about the mouse.
 */
#include "ui/controls/EventSystemUtilities.h"

#include "engine/input/Touches.h"
#include "engine/ui/Pointer.h"
#include "ui/settings/SettingsManager.h"

bool EventSystemUtilities::IsPointerOverUi() {
    auto settings = SettingsManager::Instance();
    bool isTouched = settings && settings->UseTouchInput() && Touches::Count() > 0;
    return Pointer::IsOverUi(isTouched ? Touches::All().front().Finger : Pointer::Mouse);
}
