#include "menu/navigation/MainMenuNavComponent.h"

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

void MainMenuNavComponent::RefreshSubNavList(bool includeInactive) {
    _navigableList = MainMenuNavData::GetChildNavigableList(Object(), includeInactive);
}
