/*
 * Turns an authored file into a sleeping tree that serves as a model for copies. The loader
 * assembles the nodes and asks for their assets first; the maker it returns builds the objects
 * once those assets are there.
 */
#include "engine/content/ObjectTemplate.h"

#include "engine/content/ObjectAssembler.h"
#include "engine/content/ObjectBuilder.h"

DESCRIBE(ObjectTemplate) {}

static const AssetLoader loadsTemplates(
    ObjectTemplate::StaticClass, ObjectAssembler::TemplateFolder, {ObjectAssembler::Extension},
    [](AssetFile& file) -> AssetMaker {
        ContentNode roots = ObjectAssembler(file.Source, file.Errors).Assemble(file.Read(), file.Name);
        // The maker takes the front of what is built, so there must be a root.
        if (roots.Entries.empty())
            return {};
        if (roots.Entries.size() > 1) {
            file.Errors.push_back(roots.Entries[1].Fault(roots.Entries[1].Key, "a template has one root object only"));
            roots.Entries.resize(1);
        }
        ObjectBuilder::RequireAssets(file, roots);
        return [roots = std::move(roots)](const NeededAssets& assets) {
            return Make<ObjectTemplate>(*ObjectBuilder::BuildAndLog(roots, assets).front());
        };
    });

ObjectTemplate::ObjectTemplate(SceneObject& root) : _root(&root) {}

ObjectTemplate::~ObjectTemplate() {
    // The template owns its tree, which ends with it.
    SceneObject::DestroyNow(_root);
}
