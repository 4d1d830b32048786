#pragma once

#include <cstdint>
#include <string>

#include "assets/AssetCatalog.h"

// Which language is spoken is known further up. Whoever knows it puts its functions here before the client starts.
struct SpokenLines {
    // The language is changing: new lines wait.
    inline static bool (*IsLoading)() = [] { return false; };

    // Each begins to load what brings in the line; none for an unknown one.
    using Load = AssetCatalog::LoadOperation (*)(const std::string& asset, uint32_t contentPackIndex);
    inline static Load GetAudio = [](const std::string&, uint32_t) { return AssetCatalog::LoadOperation(); };
    inline static Load GetArenaVOAudio = [](const std::string&, uint32_t) { return AssetCatalog::LoadOperation(); };
};
