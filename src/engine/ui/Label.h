#pragma once

#include <string>

#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSizes.h"

// A text in a rectangle, on a canvas or anywhere in the world. TextLayout tells which markup it knows. The pointer goes
// through it to what lies behind, unless it is made a pointer target.
class Label : public Graphic, public LayoutSizes {
    DESCRIBED(Label, Graphic)

public:
    Label() { SetPointerTarget(false); }

    const std::string& Text() const { return _text; }
    void SetText(std::string text);

    // Everything but the colour, which is that of the graphic.
    const TextFormat& Format() const { return _format; }
    void SetFormat(const TextFormat& format);
    // Shows markup as text. For everything that other players wrote.
    void SetPlain(bool plain) { Set(&TextFormat::IsPlain, plain); }
    void SetFontSize(float size) { Set(&TextFormat::Size, size); }
    void SetBold(bool bold) { Set(&TextFormat::IsBold, bold); }

    // Of the text as it is now, at the present width.
    float PreferredWidth() { return UpToDate().PreferredWidth(); }
    float PreferredHeight() { return UpToDate().PreferredHeight(); }
    int LineCount() { return UpToDate().LineCount(); }
    // Where a long text may run far out of the rectangle, as in a text field.
    void SetRunsOut(bool runsOut) { _runsOut = runsOut; }
    // The laid-out text, for a caret or a picture that stands in it. Its places are in the label's own space.
    TextLayout& UpToDate();

    LayoutSize SizeAlong(Axis axis) override;

protected:
    std::array<Vector3, 4> PaintedCorners() override;
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;
    void FieldsWritten() override;

private:
    template <class T>
    void Set(T TextFormat::* field, const T& value) {
        TextFormat format = _format;
        format.*field = value;
        SetFormat(format);
    }

    std::string _text;
    TextFormat _format;
    TextLayout _layout;
    bool _runsOut = false;
};
