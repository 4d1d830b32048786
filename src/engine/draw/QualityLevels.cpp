/*
 * Holds the fixed list of quality levels and the index of the chosen one.
 */
#include "engine/draw/QualityLevels.h"

#include "base/ClassWide.h"

// An index into the list in `All`, counted from 0, so it must follow when the order there changes.
static constexpr int High = 3;
static ClassWide<int> current([] { return High; });

const std::vector<QualityLevel>& QualityLevels::All() {
    static const std::vector<QualityLevel> levels{{"Very Low", false, 1},      {"Low", false, 1},
                                                  {"Medium", true, 2},         {"High", true, 4},
                                                  {"Mobile Medium", false, 2}, {"Mobile High", true, 4}};
    return levels;
}

int QualityLevels::Current() {
    return *current;
}

// Needs no check of its own: the index starts within the list, and `Set` refuses others.
const QualityLevel& QualityLevels::CurrentLevel() {
    return All()[static_cast<size_t>(*current)];
}

void QualityLevels::Set(int index) {
    if (index >= 0 && index < static_cast<int>(All().size()))
        *current = index;
}
