/*
 * Makes authored scenes available by name. The loader assembles a file into nodes, asks for the
 * assets they name and returns a maker that puts nodes and assets into one asset. The scene source
 * looks that asset up in the cache and builds new objects from it at each call, so the nodes must
 * stay unchanged between calls.
 */
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectAssembler.h"
#include "engine/content/ObjectBuilder.h"

namespace {

// An authored scene from `content/scenes/`, and all assets that its objects need.
class SceneFile final : public LoadedAsset {
    DESCRIBED(SceneFile, LoadedAsset)

public:
    ContentNode Roots;
    // Held together with the nodes, as building needs both.
    NeededAssets Assets;
};

DESCRIBE(SceneFile) {}

}  // namespace

static const AssetLoader loadsScenes(SceneFile::StaticClass, ObjectAssembler::SceneFolder, {ObjectAssembler::Extension},
                                     [](AssetFile& file) {
                                         ContentNode roots =
                                             ObjectAssembler(file.Source, file.Errors).Assemble(file.Bytes, file.Name);
                                         ObjectBuilder::RequireAssets(file, roots);
                                         return [roots = std::move(roots)](const NeededAssets& assets) {
                                             auto scene = Make<SceneFile>();
                                             // Copied, not moved: what the maker has captured is
                                             // constant, so it can be called again.
                                             scene->Roots = roots;
                                             scene->Assets = assets;
                                             return scene;
                                         };
                                     });

static class : public SceneSource {
    bool Has(std::string_view name) override { return AssetCache::Has<SceneFile>(name); }
    Ptr<AsyncOperation> Prepare(std::string_view name) override { return AssetCache::Begin<SceneFile>(name); }
    std::vector<SceneObject*> Build(std::string_view name) override {
        auto scene = AssetCache::Load<SceneFile>(name);
        // Without a loaded scene the list is empty.
        return scene ? ObjectBuilder::BuildAndLog(scene->Roots, scene->Assets) : std::vector<SceneObject*>();
    }
} scenesOfContent;
