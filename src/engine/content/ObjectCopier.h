#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/SceneObject.h"

// Copies a tree of objects with the current values of all described fields. References to what lies inside the tree
// lead into the copy; all others, and assets, are shared.
class ObjectCopier {
public:
    // The copy sleeps until Lifecycle::Enter.
    static SceneObject& Copy(const SceneObject& original);

private:
    struct ClassPlan;

    static const ClassPlan& PlanOf(const ClassInfo& info);
    SceneObject& CopyObject(const SceneObject& original, SceneObject* parent);
    void CopyFields(const Component& from, Component& to);
    Record* CopyOf(Record* original);
    // A value was copied as it is: references and records in it are replaced by their copies.
    void Redirect(const FieldType& type, void* value);
    void RedirectFields(const ClassInfo& info, void* object);

    std::unordered_map<const Referable*, Referable*> _copies;
    std::unordered_map<const Record*, Ptr<Record>> _recordCopies;
    std::vector<std::pair<const Component*, Component*>> _components;
};
