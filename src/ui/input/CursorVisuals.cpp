/*
 * Sets the picture of the mouse cursor. `_isDefault` begins as false, so the first SetDefault
 * reaches the cursor, and repeated ones are skipped until a hand was shown.
 */
#include "ui/input/CursorVisuals.h"

#include "engine/input/Cursor.h"

DESCRIBE(CursorVisuals, _openHandTexture, _closedHandTexture);

void CursorVisuals::SetDefault() {
    if (!std::exchange(_isDefault, true))
        Cursor::SetPicture(nullptr);
}

void CursorVisuals::SetOpenHand() {
    _isDefault = false;
    Cursor::SetPicture(_openHandTexture);
}

void CursorVisuals::SetClosedHand() {
    _isDefault = false;
    Cursor::SetPicture(_closedHandTexture, _closedHandTexture ? _closedHandTexture->Size() / 2 : Vector2());
}
