#include "engine/ui/LayoutElement.h"

#include "engine/SceneObject.h"
#include "engine/ui/Layout.h"

DESCRIBE(LayoutElement) {
    PROPERTIES(_minimumWidth, _minimumHeight, _preferredWidth, _preferredHeight, _flexibleWidth, _flexibleHeight,
               _ignoresLayout);
}

void LayoutElement::SetIgnoresLayout(bool ignores) {
    if (_ignoresLayout == ignores)
        return;
    _ignoresLayout = ignores;
    Layout::MarkDirty(Object());
}

void LayoutElement::Set(float& value, float newValue) {
    if (value == newValue)
        return;
    value = newValue;
    Layout::MarkDirty(Object());
}

LayoutSize LayoutElement::SizeAlong(Axis axis) {
    if (axis == Axis::Horizontal)
        return {_minimumWidth, _preferredWidth, _flexibleWidth};
    return {_minimumHeight, _preferredHeight, _flexibleHeight};
}

void LayoutElement::Enabled() {
    Layout::MarkDirty(Object());
}

void LayoutElement::Disabled() {
    Layout::MarkDirty(Object());
}

void LayoutElement::FieldsWritten() {
    Layout::MarkDirty(Object());
}
