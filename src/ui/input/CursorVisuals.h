#pragma once

#include "engine/Singleton.h"
#include "engine/draw/Texture.h"

// The mouse becomes a hand over things that can be taken.
class CursorVisuals : public Singleton<CursorVisuals> {
    DESCRIBED(CursorVisuals, Component)

public:
    void SetDefault();
    void SetOpenHand();
    void SetClosedHand();

private:
    void OnRegistration() override { SetDefault(); }

    Asset<Texture> _openHandTexture;
    Asset<Texture> _closedHandTexture;

    bool _isDefault = false;
};
