#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Keeps the player's choice of the picture behind the menus on this device. Everybody owns all of them.
namespace GenericInventoryStub {

std::string GetMenuBackgroundItemKey();
inline bool IsMenuBackgroundOwned(const std::string&) {
    return true;
}
// Tells all handlers, whatever type they asked for. Their payload is no JSON.
void SaveMenuBackground(const std::string& itemKey);

using Callback = std::function<void(const std::string& type, const std::string& payload)>;
// Answers an id, from 1 on.
int32_t AddBgChangedHandler(const std::string& type, Callback callback);
void RemoveBgHandler(const std::string& type, int32_t id);

}  // namespace GenericInventoryStub
