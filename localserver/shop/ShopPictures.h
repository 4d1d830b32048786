#pragma once

#include <string_view>

namespace LocalServer {

// Where clients find the pictures of the offers, below the backend's address.
namespace ShopPictures {

// By an offer's key.
inline constexpr std::string_view Single = "/Shop/pictures/";
// Each platform has a bundle for each offer there, and one that lists them.
inline constexpr std::string_view Bundles = "/Shop/bundles/";

}  // namespace ShopPictures

}  // namespace LocalServer
