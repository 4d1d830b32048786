#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/SceneObject.h"
#include "engine/content/AssetReader.h"

// Makes sleeping objects of those that an ObjectAssembler put together. Main thread only.
class ObjectBuilder final : public AssetReader {
public:
    using AssetReader::AssetReader;

    // On a worker: asks for all assets that the objects name.
    static void RequireAssets(AssetFile& file, const ContentNode& roots);

    std::vector<SceneObject*> Build(const ContentNode& roots);
    // Mistakes become lines in the log.
    static std::vector<SceneObject*> BuildAndLog(const ContentNode& roots, const NeededAssets& assets);

    // How the warning about an object named like a field ends. No error: a part is bound only where it is used.
    static constexpr const char* IsUnbound = " is named like a field, but nothing binds it";

private:
    struct Part {
        Component* Made;
        const ContentNode* Fields;
        std::vector<std::string_view> BoundByName = {};
    };
    struct Object {
        SceneObject* Made;
        const ContentNode* Authored;
        Object* Above;
        ContentPath Path;
        std::vector<Part> Parts = {};
    };

    void MakeObject(const ContentNode& authored, Object* above);
    void AddPart(Object& object, const ClassInfo* componentClass, const ContentNode& fields);
    // What has no layer of its own is on that of the object above it.
    void ReadLayer(const Object& object);
    void ReadKeys(const Object& object);
    void ReadFieldsOf(const Object& object);
    void BindByName(const Object& object);
    void WarnOfUnbound() const;

    std::string ReadOpen(const ContentNode& node, const FieldType& type, void* value) override;
    SceneObject* FindObject(std::string_view path) const;

    std::deque<Object> _objects;
    std::vector<SceneObject*> _roots;
    std::unordered_set<const SceneObject*> _referredTo;
    // The one whose fields are being read.
    const Object* _current = nullptr;
};
