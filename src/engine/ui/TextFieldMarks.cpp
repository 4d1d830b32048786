/*
 * Draws caret and selection as flat rectangles while the field has focus. The editor supplies them
 * in the label's space, and the label's matrix carries them into the world, so they follow its
 * shifts.
 */
#include "engine/ui/TextFieldMarks.h"

DESCRIBE(TextFieldMarks) {}

void TextFieldMarks::Paint(DrawList& list, const DrawStyle& style, const ::Colour& tint) {
    if (!Field || !Field->_hasFocus || !Field->_label)
        return;
    const Matrix4& world = Field->_label->Rectangle().WorldMatrix();
    Field->_editor.ForEachMark(Field->_label->UpToDate(), [&](const Rect& area, bool isCaret) {
        Vector2 low = area.Min(), high = area.Max();
        const ::Colour& colour = isCaret ? Field->_caretColour : Field->_selectionColour;
        // Alphas multiply: 0.5 under a tint of 0.5 gives 0.25.
        list.Add({{world.TransformPoint({low.x, low.y}), world.TransformPoint({low.x, high.y}),
                   world.TransformPoint({high.x, high.y}), world.TransformPoint({high.x, low.y})},
                  {0, 0, 1, 1},
                  colour.WithAlpha(colour.a * tint.a)},
                 style);
    });
}
