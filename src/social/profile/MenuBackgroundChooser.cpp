/*
 * Fills a dropdown with the menu backgrounds that the player owns and saves the one picked. The
 * list is built anew whenever the component is enabled or the inventory stub reports a change, and
 * the handler registered for that is removed on destruction. _backgrounds runs parallel to the
 * options, so an option's index finds its key.
 */
#include "social/profile/MenuBackgroundChooser.h"

#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/ui/Dropdown.h"
#include "menu/world/GenericInventoryStub.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(MenuBackgroundChooser, _customMenuBgDropdown);

static constexpr const char* InventoryRefresh = "generic_inventory_refresh";

void MenuBackgroundChooser::Created() {
    // The id is kept because Destroyed needs it, with the same name, to remove the handler.
    _genericInventoryHandlerId = GenericInventoryStub::AddBgChangedHandler(
        InventoryRefresh, Bound(this, &MenuBackgroundChooser::FillBackgrounds));
    _customMenuBgDropdown->OnValueChanged.Add(this, [this](int index) {
        // A copy, because saving fills the list anew.
        GenericInventoryStub::SaveMenuBackground(std::string(_backgrounds.at(static_cast<size_t>(index))));
    });
}

void MenuBackgroundChooser::Destroyed() {
    GenericInventoryStub::RemoveBgHandler(InventoryRefresh, _genericInventoryHandlerId);
}

void MenuBackgroundChooser::FillBackgrounds() {
    std::vector<std::string> names;
    int current = 0;
    _backgrounds.clear();
    for (const Ptr<MenuBackgroundData>& background : GameManager::Instance().Config->MenuBackgrounds) {
        const std::string& key = background->ResourceId.UniqueName;
        if (!GenericInventoryStub::IsMenuBackgroundOwned(key))
            continue;
        // The size before the push is the index this option will get: with two names already in,
        // it is 2. If no owned background is the current one, the first option is shown.
        if (key == GenericInventoryStub::GetMenuBackgroundItemKey())
            current = static_cast<int>(names.size());
        const std::string& nameKey = background->DisplayNameKey.RawKey;
        names.push_back(nameKey.empty() ? key : Localized(nameKey));
        _backgrounds.push_back(key);
    }
    _customMenuBgDropdown->ClearOptions();
    _customMenuBgDropdown->AddOptions(names);
    // Set silently, because a raised event would save the background again, and saving refills
    // this list.
    _customMenuBgDropdown->SetValueSilently(current);
    _customMenuBgDropdown->RefreshShownValue();
}
