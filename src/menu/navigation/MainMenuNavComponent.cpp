/*
 * Answers for one navigation entry from its own fields and from a list of its children, which
 * RefreshSubNavList takes as a snapshot. Children that are switched on later count only after the
 * next refresh.
 */
#include "menu/navigation/MainMenuNavComponent.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/SceneObject.h"

DESCRIBE(MainMenuNavComponent, _id, _tileLocKey, _helpTextLocKey, _iconSprite);

std::vector<std::string> MainMenuNavComponent::GetSubModeLocKeys() const {
    std::vector<std::string> keys;
    if (_navigableList) {
        for (const auto& entry : _navigableList->Entries)
            keys.push_back(entry->GetTitleLocKey());
    }
    return keys;
}

void MainMenuNavComponent::SetSubMode(MainMenuNavData::Id navId) {
    if (!_navigableList)
        return Log::Error(Format("Trying to set submode: {0} on a MainMenuNavComponent with no sub modes.", navId));
    // An id that no entry has changes nothing and logs nothing.
    for (const auto& entry : _navigableList->Entries) {
        if (entry->GetId() == navId)
            entry->SetNavigableActive(true);
    }
}

// Only logs it: an entry does not keep whether it is the current one.
void MainMenuNavComponent::SetNavigableActive(bool) {
    Log::Warning(Format("Setting {0} Active", _id));
}

void MainMenuNavComponent::RefreshSubNavList(bool includeInactive) {
    // Replaces the list object instead of changing it, as others may still hold the old one.
    _navigableList = MainMenuNavData::GetChildNavigableList(Object(), includeInactive);
}
