/*
 * Keeps the key of the chosen menu background in the preferences and tells every handler when it
 * is saved. Handlers share one event whatever type they name, so only the id matters for removal.
 */
#include "menu/world/GenericInventoryStub.h"

#include "base/ClassWide.h"
#include "base/Preferences.h"
#include "engine/Event.h"

static constexpr std::string_view PreferenceKey = "GenericInventoryStub_MenuBg";

// The tokens of this event are the ids of the handlers.
static ClassWide<Event<const std::string&, const std::string&>> changed;

std::string GenericInventoryStub::GetMenuBackgroundItemKey() {
    return Preferences::GetText(PreferenceKey, "MenuBg_default");
}

void GenericInventoryStub::SaveMenuBackground(const std::string& itemKey) {
    // Stored before the handlers run, because they read the key back.
    Preferences::SetText(PreferenceKey, itemKey);
    (*changed)("generic_inventory_refresh", "{category:\"MenuBackground\"}");
}

int32_t GenericInventoryStub::AddBgChangedHandler(const std::string&, Callback callback) {
    return static_cast<int32_t>(changed->Add(std::move(callback)));
}

void GenericInventoryStub::RemoveBgHandler(const std::string&, int32_t id) {
    changed->Remove(static_cast<EventToken>(id));
}
