#include "engine/ui/TextFieldMarks.h"

#include <cmath>

#include "engine/GameTime.h"

DESCRIBE(TextFieldMarks) {}

void TextFieldMarks::Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) {
    if (!Field || !Field->_hasFocus || !Field->_label)
        return;
    auto add = [&](const Rect& area, const ::Colour& colour) {
        const Matrix4& place = Field->_label->Rectangle().WorldMatrix();
        Vector2 low = area.Min(), high = area.Max();
        list.Add({{place.TransformPoint({low.x, low.y}), place.TransformPoint({low.x, high.y}),
                   place.TransformPoint({high.x, high.y}), place.TransformPoint({high.x, low.y})},
                  {0, 0, 1, 1},
                  colour.WithAlpha(colour.a * tint.a)},
                 style);
    };
    constexpr float Thin = 2;
    const EditedText& edited = Field->_edited;
    TextLayout& layout = Field->_label->UpToDate();
    int caret = edited.Caret(), composed = static_cast<int>(Field->_composed.size());
    for (const Rect& part : layout.Selection(edited.Anchor(), caret))
        add(part, Field->_selectionColour);
    for (const Rect& part : layout.Selection(caret, caret + composed))
        add({part.x, part.y, part.width, Thin}, Field->_caretColour);

    bool isLit = std::fmod(GameTime::RealSinceStart() - Field->_lastAction, 1.0) < 0.5;
    if (!isLit || Field->_isReadOnly)
        return;
    Rect place = layout.CaretAt(caret + composed);
    add({place.x - Thin / 2, place.y, Thin, place.height}, Field->_caretColour);
}
