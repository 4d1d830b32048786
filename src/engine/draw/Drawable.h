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
    // What throws a shadow tells where it is.
    virtual bool CastsShadows() const { return false; }
    virtual Bounds WorldBounds() const { return {}; }

protected:
    // Usually called from Enabled and Disabled.
    void Show();
    void Hide();

private:
    bool _isShown = false;
};
