#pragma once

#include <memory>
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
    SceneFile(std::shared_ptr<const ContentNode> roots, NeededAssets assets)
        : _roots(std::move(roots)), _assets(std::move(assets)) {}

    // The topmost objects of the scene, asleep.
    std::vector<SceneObject*> Build() const;

private:
    std::shared_ptr<const ContentNode> _roots = std::make_shared<ContentNode>();
    // Kept loaded, so that building never waits.
    NeededAssets _assets;
};
