/*
 * Finds the number of a layer by searching a small fixed table for its name.
 */
#include "engine/draw/Layers.h"

#include "base/Lists.h"

namespace {

struct Layer {
    std::string_view Name;
    int Number;
};
// The order is free, but numbers must lie from 0 to 31, because MaskOf shifts a bit by them.
constexpr Layer Named[] = {
    {"Default", Layers::Default},
    {"UI", Layers::UI},
    {"Orthographic", Layers::Orthographic},
    {"3DUI", Layers::UI3D},
    {"MatchDragging", Layers::MatchDragging},
    {"RuneWaveInput", Layers::RuneWaveInput},
    // Only content uses this layer.
    {"Playmat", 12},
};

}  // namespace

int Layers::Find(std::string_view name) {
    const Layer* layer = Lists::Find(Named, name, &Layer::Name);
    return layer ? layer->Number : -1;
}
