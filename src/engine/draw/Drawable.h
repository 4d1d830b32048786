#pragma once

#include "base/Math.h"

class DrawList;

// Something that cameras see. Each camera asks all shown ones, every frame, for what they look like now.
class Drawable {
public:
    Drawable() = default;
    Drawable(const Drawable&) = delete;
    Drawable& operator=(const Drawable&) = delete;
    virtual ~Drawable();

    // Hands in nothing when `list` does not draw the layer of the object.
    virtual void Draw(DrawList& list) = 0;
    virtual bool CastsShadows() const { return false; }
    // What casts shadows overrides this, too.
    virtual Bounds WorldBounds() const { return {}; }

protected:
    // Usually called from Enabled and Disabled.
    void Show();
    void Hide();

private:
    bool _isShown = false;
};
