#pragma once

#include <string>

namespace LocalServer {

// What players read, from the tables that the client ships.
namespace Texts {

// The text in a language such as "en" or "en_US"; in English when that lacks it.
std::string Get(const std::string& language, const std::string& key);

}  // namespace Texts

}  // namespace LocalServer
