#pragma once

#include <string>

#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSizes.h"

// A text in a rectangle, on a canvas or anywhere in the world. TextLayout tells which markup it knows.
class Label : public Graphic, public LayoutSizes {
    DESCRIBED(Label, Graphic)

public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);

    // Shows markup as text. For everything that other players wrote.
    bool IsPlain() const { return _isPlain; }
    void SetPlain(bool plain);
    const std::string& Font() const { return _font; }
    void SetFont(std::string font);
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);
    // The largest size between two limits at which the text fits; 0 = the font size above.
    void SetAutomaticSize(float smallest, float largest);
    bool IsBold() const { return _isBold; }
    void SetBold(bool bold);
    TextAlignment Alignment() const { return _alignment; }
    void SetAlignment(TextAlignment alignment);
    // Left, bottom, right, top.
    const Vector4& Margins() const { return _margins; }
    void SetMargins(const Vector4& margins);
    bool Wraps() const { return _wraps; }
    void SetWraps(bool wraps);

    // Of the text as it is now, at the present width; always up to date.
    float PreferredWidth();
    float PreferredHeight();
    int LineCount();

    // For what places things among the text.
    TextLayout& Layout();

    LayoutSize SizeAlong(Axis axis) override;

protected:
    void Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) override;
    void FieldsWritten() override;

private:
    void Changed();

    std::string _text;
    std::string _font = "Body";
    float _fontSize = 24;
    float _smallestSize = 0;
    float _largestSize = 0;
    bool _isBold = false;
    bool _isItalic = false;
    bool _isPlain = false;
    bool _wraps = true;
    float _lineSpacing = 1;
    TextAlignment _alignment = TextAlignment::TopLeft;
    Vector4 _margins;

    TextLayout _layout;
};
