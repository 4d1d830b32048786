/*
 * Merges what the enabled LayoutSizes components of an object say into one size. Minimum,
 * preferred and flexible are chosen separately, so they may come from different components.
 */
#include "engine/ui/LayoutSizes.h"

#include <algorithm>
#include <limits>

#include "engine/SceneObject.h"

LayoutSize LayoutSizes::Of(const SceneObject& object, Axis axis) {
    static constexpr float LayoutSize::* Values[] = {&LayoutSize::Minimum, &LayoutSize::Preferred,
                                                     &LayoutSize::Flexible};
    LayoutSize sum;
    // Starts at the lowest int so that the first value of 0 or more is taken at any priority.
    int priorities[] = {std::numeric_limits<int>::min(), std::numeric_limits<int>::min(),
                        std::numeric_limits<int>::min()};
    object.ForEachEnabled<LayoutSizes>([&](LayoutSizes& source) {
        LayoutSize size = source.SizeAlong(axis);
        for (size_t i = 0; i < std::size(Values); i++) {
            float value = size.*Values[i];
            // A negative value must not raise the priority, or it would shut out lower sources
            // that do say something.
            if (value < 0 || source.LayoutPriority() < priorities[i])
                continue;
            float& best = sum.*Values[i];
            best = source.LayoutPriority() == priorities[i] ? std::max(best, value) : value;
            priorities[i] = source.LayoutPriority();
        }
    });
    return sum;
}
