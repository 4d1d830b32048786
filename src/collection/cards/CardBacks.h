#pragma once

#include <string>
#include <vector>

// The card backs that the player has, or may still get. Each goes by its item key.
namespace CardBacks {

inline constexpr char CardBackCategoryName_[] = "cardback";

struct Entry {
    std::string Key;
    bool IsSelected = false;
    bool IsLocked = false;
};

// The selected one, then the other owned ones, then the locked ones; each group in the configuration's order.
std::vector<Entry> List();
std::string Selected();
bool IsAvailable(const std::string& key);

}  // namespace CardBacks
