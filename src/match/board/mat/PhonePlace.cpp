/*
 * Moves and scales its object once, on creation and only in the mobile layout, and hides it there
 * if it needs a wider screen.
 */
#include "match/board/mat/PhonePlace.h"

#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "ui/PlatformUtils.h"

DESCRIBE(PhonePlace, _position, _scale, _needsWideScreen);

void PhonePlace::Created() {
    if (!PlatformUtils::IsMobileLayout())
        return;
    constexpr float Wide = 2;
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
    Transform().SetLocalPosition(_position);
    Transform().SetLocalScale(_scale);
    // A screen of 1920 by 1080 has 1.78 and hides it; 2400 by 1080 has 2.22 and keeps it.
    if (_needsWideScreen && aspect < Wide)
        Object().SetActive(false);
}
