#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "localserver/records/Account.h"

namespace LocalServer {

// What players dress up with: an "avatar", a "title" and a "cardback".
namespace GenericInventory {

// By category, what the player has chosen, or what everybody has at first.
OrderedMap<std::string, std::string> SelectedBy(const Account& account);

}  // namespace GenericInventory

}  // namespace LocalServer
