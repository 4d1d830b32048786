/*
 * Loads authored scenes and builds their objects on demand. The loader assembles the nodes and
 * asks for the assets they name; the asset made from this keeps both, and each Build makes a new
 * set of objects from them. The scene source at the end answers by name through the asset cache.
 */
#include "engine/content/SceneFile.h"

#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectAssembler.h"
#include "engine/content/ObjectBuilder.h"

DESCRIBE(SceneFile) {}

static const AssetLoader loadsScenes(SceneFile::StaticClass, ObjectAssembler::SceneFolder, {ObjectAssembler::Extension},
                                     [](AssetFile& file) {
                                         ContentNode roots =
                                             ObjectAssembler(file.Source, file.Errors).Assemble(file.Read(), file.Name);
                                         ObjectBuilder::RequireAssets(file, roots);
                                         // Shared, so that copies of the maker and the scene made
                                         // by it use one tree of nodes instead of copying it.
                                         auto kept = std::make_shared<const ContentNode>(std::move(roots));
                                         return [kept](const NeededAssets& assets) {
                                             return Make<SceneFile>(kept, assets);
                                         };
                                     });

std::vector<SceneObject*> SceneFile::Build() const {
    return ObjectBuilder::BuildAndLog(*_roots, _assets);
}

static class : public SceneSource {
    bool Has(std::string_view name) override { return AssetCache::Has<SceneFile>(name); }
    Ptr<AsyncOperation> Prepare(std::string_view name) override { return AssetCache::Begin<SceneFile>(name); }
    std::vector<SceneObject*> Build(std::string_view name) override {
        auto scene = AssetCache::Load<SceneFile>(name);
        // A scene that does not load gives no objects.
        return scene ? scene->Build() : std::vector<SceneObject*>();
    }
} scenesOfContent;
