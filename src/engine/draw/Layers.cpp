#include "engine/draw/Layers.h"

#include <algorithm>

namespace {

struct Layer {
    std::string_view Name;
    int Number;
};
constexpr Layer Named[] = {
    {"Default", Layers::Default},
    {"UI", Layers::UI},
    {"Orthographic", Layers::Orthographic},
    {"3DUI", Layers::UI3D},
    {"MatchDragging", Layers::MatchDragging},
    {"RuneWaveInput", Layers::RuneWaveInput},
    // Only content names it.
    {"Playmat", 12},
};

}  // namespace

int Layers::Find(std::string_view name) {
    auto found =
        std::find_if(std::begin(Named), std::end(Named), [&](const Layer& layer) { return layer.Name == name; });
    return found == std::end(Named) ? -1 : found->Number;
}

std::string Layers::NameOf(int number) {
    auto found =
        std::find_if(std::begin(Named), std::end(Named), [&](const Layer& layer) { return layer.Number == number; });
    return found == std::end(Named) ? std::string() : std::string(found->Name);
}
