#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "config/modes/TitleData.h"

struct GenericInventoryCategory;

// Which titles are listed, and in which order.
namespace Titles {

inline constexpr const char* TitleCategoryName_ = "title";

// None for an unknown key, and before the content is loaded.
Ptr<TitleData> Find(const std::string& key);
// The callback also runs after a failure, which is logged, but not once another title has been chosen.
void Select(const std::string& key, std::function<void()> onAnswered);

struct Listed {
    // From 0 to 1; -1 for a title whose quest is missing, done, or done in one step.
    float Progress() const;

    Ptr<TitleData> Data;
    std::string Name;
    std::string Description;
    bool IsLocked = false;
    // How far the player is with the quest that grants the title.
    int32_t NumAchieved = 0;
    int32_t NumRequired = 0;
    // Shown in place of the other, but not searched. Empty for most.
    std::string OverrideDescription;
};

enum class Order : uint8_t { Default, NameAscending, NameDescending, ProgressAscending, ProgressDescending };

struct Filter {
    // When both are set, only the owned ones pass.
    bool OnlyOwned = false;
    bool OnlyLocked = false;
    // None = all.
    std::set<CardRarity> Rarities = {};
    std::string Search = {};
};

// Owned ones, then locked ones that are not hidden. `unknownKey` is the warning about a title that the content lacks.
std::vector<Listed> ListAll(const GenericInventoryCategory& category, std::string_view unknownKey);
bool Passes(const Listed& title, const Filter& filter);
void Sort(std::vector<Listed>& titles, Order order);

}  // namespace Titles
