#pragma once

#include <string>
#include <vector>

struct QualityLevel {
    std::string Name;
    bool HasShadows;
    // Samples a pixel: 1, 2, 4 or 8.
    int AntiAliasing;
};

// Very Low, Low, Medium, High, Mobile Medium, Mobile High.
namespace QualityLevels {

const std::vector<QualityLevel>& All();
int Current();
const QualityLevel& CurrentLevel();
// An index out of range changes nothing.
void Set(int index);

}  // namespace QualityLevels
