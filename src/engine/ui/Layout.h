#pragma once

#include "engine/ui/Rectangle.h"

// Arranges the UI once a frame, after destructions and before drawing, where something has changed.
namespace Layout {

// Sizes of `rectangle` and all below it are right on return, texts included.
void RebuildNow(Rectangle& rectangle);
// Does now what would be done at the end of the frame.
void Settle();
// To be called when an object wants another size, or when a group arranges its children in another way.
void MarkDirty(const SceneObject& object);
// To be called when a rectangle has got another size.
void Resized(const Rectangle& rectangle);

// Trees arranged anew since the client's start.
int64_t RebuildCount();

}  // namespace Layout

// Base of components that the layout goes by: it looks again when they come, go or get other settings.
class LayoutComponent : public Component {
protected:
    void Enabled() override { Layout::MarkDirty(Object()); }
    void Disabled() override { Layout::MarkDirty(Object()); }
    void FieldsWritten() override { Layout::MarkDirty(Object()); }

    template <class T>
    void Set(T& setting, const T& value) {
        if (setting == value)
            return;
        setting = value;
        Layout::MarkDirty(Object());
    }
};

// On components that set the size of their own object or arrange its children. In each frame with a change, and in
// Layout::RebuildNow, widths are measured, then set; then the same with heights. Children are measured before and
// arranged after their parents.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void Measure([[maybe_unused]] Axis axis) {}
    virtual void Arrange(Axis axis) = 0;
    // Controllers that set their own size are called before those that arrange children.
    virtual bool SetsOwnSize() const { return false; }
};
