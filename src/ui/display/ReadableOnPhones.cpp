/*
 * Raises the letter size of the label beside it once, on creation, and only in the mobile layout.
 */
#include "ui/display/ReadableOnPhones.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/PlatformUtils.h"

DESCRIBE(ReadableOnPhones, _size);

void ReadableOnPhones::Created() {
    auto label = GetComponent<Label>();
    if (!label || !PlatformUtils::IsMobileLayout())
        return;
    TextFormat format = label->Format();
    // Where a largest size is set, that limit is raised instead of the plain size.
    float& size = format.LargestSize > 0 ? format.LargestSize : format.Size;
    // A size of 30 becomes 38 by default, while 45 stays.
    size = std::max(size, _size);
    // A line is higher than its letters.
    constexpr float Spare = 6;
    if (format.LargestSize > 0 && format.Margins == Vector4())
        format.Margins = Vector4(0, -Spare, 0, -Spare);
    label->SetFormat(format);
}
