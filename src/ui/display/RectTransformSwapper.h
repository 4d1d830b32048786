#pragma once

#include "engine/ui/Rectangle.h"

// Gives a rectangle one of two layouts: by the proportions of the screen, or on request.
class RectTransformSwapper : public Component {
    DESCRIBED(RectTransformSwapper, Component)

protected:
    void Created() override;
    void EachFrame() override;
    // What the rectangle has now becomes the default, unless content names one.
    virtual void TakeDefault() = 0;
    virtual void SetToDefault() = 0;
    virtual void SetToAlternate() = 0;

    Ref<Rectangle> RectTrans;

private:
    bool UseAspectRatioRangeForAlt = false;
    // Width by height, both ends included.
    float MinAspectRatio = 0;
    float MaxAspectRatio = 0;

    int _lastScreenWidth = 0;
    int _lastScreenHeight = 0;
};

class RectTransformPositionSwapper : public RectTransformSwapper {
    DESCRIBED(RectTransformPositionSwapper, RectTransformSwapper)

public:
    void SetToDefaultPosition() { SetToDefault(); }
    void SetToAlternatePosition() { SetToAlternate(); }
    Vector2 AlternatePosition() const { return static_cast<Vector2>(AlternateAnchoredPosition); }

private:
    void TakeDefault() override;
    void SetToDefault() override { RectTrans->SetAnchoredPosition(static_cast<Vector2>(DefaultAnchoredPosition)); }
    void SetToAlternate() override { RectTrans->SetAnchoredPosition(AlternatePosition()); }

    Vector3 DefaultAnchoredPosition;
    Vector3 AlternateAnchoredPosition;
};

// In reserve.
class RectTransformSizeSwapper : public RectTransformSwapper {
    DESCRIBED(RectTransformSizeSwapper, RectTransformSwapper)

public:
    void SetToDefaultSize() { SetToDefault(); }
    void SetToAlternateSize() { SetToAlternate(); }

private:
    void TakeDefault() override;
    void SetToDefault() override { RectTrans->SetSizeDelta(DefaultSizeDelta); }
    void SetToAlternate() override { RectTrans->SetSizeDelta(AlternateSizeDelta); }

    Vector2 DefaultSizeDelta;
    Vector2 AlternateSizeDelta;
};
