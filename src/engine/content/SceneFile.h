#pragma once

#include <vector>

#include "base/ContentNode.h"
#include "engine/content/AssetCache.h"
#include "engine/content/AssetLoader.h"

class SceneObject;

// An authored scene from `content/scenes/`. The game loads it with Scenes::Load.
class SceneFile final : public LoadedAsset {
    DESCRIBED(SceneFile, LoadedAsset)

public:
    SceneFile() = default;
    SceneFile(ContentNode roots, NeededAssets assets) : _roots(std::move(roots)), _assets(std::move(assets)) {}

    // The topmost objects of the scene, asleep.
    std::vector<SceneObject*> Build() const;

private:
    ContentNode _roots;
    // Kept loaded, so that building never waits.
    NeededAssets _assets;
};
