/*
 * Finds entries of a navigation list by id or by position, and builds such a list from the
 * children of a scene object. The look-ups by id accept a missing list, whereas GetIdFromIndex
 * needs one that exists once the index is 0 or more.
 */
#include "menu/navigation/MainMenuNavData.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "engine/SceneObject.h"

int MainMenuNavData::GetIndexFromId(Id id, const Ptr<NavigableList>& navigableList) {
    if (!navigableList)
        return -1;
    const auto& entries = navigableList->Entries;
    return Lists::IndexOf(entries, id, [](const auto& entry) { return entry->GetId(); });
}

MainMenuNavData::Id MainMenuNavData::GetIdFromIndex(int index, const Ptr<NavigableList>& navigableList) {
    if (index >= 0 && index < std::ssize(navigableList->Entries))
        return navigableList->Entries[static_cast<size_t>(index)]->GetId();
    Log::Error(Format("Index: {0} Out of bounds for navigableList", index));
    return Id::Invalid;
}

Ref<MainMenuNavigable> MainMenuNavData::GetNavigableFromId(Id id, const Ptr<NavigableList>& navigableList) {
    int index = GetIndexFromId(id, navigableList);
    if (index >= 0)
        return navigableList->Entries[static_cast<size_t>(index)];
    // A missing list gives the index -1 as well, so the pointer is checked before its entries are
    // counted.
    Log::Error(Format("GetNavigableFromId() calculated invalid index:{0} navigableList.Count:{1} id:{2}", index,
                      navigableList ? navigableList->Entries.size() : 0, id));
    return nullptr;
}

bool MainMenuNavData::HasEntries(const Ptr<NavigableList>& navigableList) {
    return navigableList && !navigableList->Entries.empty();
}

Ptr<MainMenuNavData::NavigableList> MainMenuNavData::GetChildNavigableList(const SceneObject& object,
                                                                           bool includeInactive) {
    // The result is never none: without fitting children it is an empty list.
    auto list = Make<NavigableList>();
    for (const Ref<SceneObject>& child : object.Children()) {
        auto entry = child->GetComponent<MainMenuNavigable>();
        // Children that are no entries are skipped, so a position in the list can differ from the
        // one among the children.
        if (entry && (includeInactive || child->IsActiveSelf()))
            list->Entries.push_back(entry);
    }
    return list;
}
