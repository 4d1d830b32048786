/*
 * Gathers the titles a player has or could get, filters and sorts them, and sends the chosen one
 * to the inventory. ListAll joins each key with its content, its localised texts and the numbers
 * of its quest, so that Passes and Sort need only the resulting entries and the current language.
 * Sort walks through a chain of comparisons, where a later one counts only if all before it found
 * the two equal.
 */
#include "social/profile/Titles.h"

#include <algorithm>
#include <array>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "base/TextSearch.h"
#include "config/GameManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Quests.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

using Titles::Listed;

// Below 0: the first comes first.
using Comparison = int (*)(const Listed& a, const Listed& b);

int Ownership(const Listed& a, const Listed& b) {
    // Owned against locked is 0 - 1 = -1, so owned titles come first.
    return a.IsLocked - b.IsLocked;
}

int Rarity(const Listed& a, const Listed& b) {
    return static_cast<int>(a.Data->Rarity) - static_cast<int>(b.Data->Rarity);
}

int Name(const Listed& a, const Listed& b) {
    return Text::Compare(a.Name, b.Name, LocalizationManager::CurrentLanguageCode());
}

int CompareProgress(const Listed& a, const Listed& b) {
    // The title that is further along comes first: 3 of 4 before 1 of 2. Those without progress
    // have -1 and so come last.
    if (a.Progress() != b.Progress())
        return a.Progress() > b.Progress() ? -1 : 1;
    // 1 of 2 and 2 of 4 are equally far, and the one with fewer steps goes first.
    return a.NumRequired - b.NumRequired;
}

template <Comparison Compare>
int Reversed(const Listed& a, const Listed& b) {
    return Compare(b, a);
}

// By Titles::Order.
constexpr std::array<Comparison, 4> Chains[] = {{Ownership, Rarity, CompareProgress, Name},
                                                {Name, Ownership, Rarity, CompareProgress},
                                                {Reversed<Name>, Ownership, Rarity, CompareProgress},
                                                {Ownership, Reversed<CompareProgress>, Rarity, Name},
                                                {Reversed<Ownership>, CompareProgress, Rarity, Name}};

}  // namespace

Ptr<TitleData> Titles::Find(const std::string& key) {
    const auto config = GameManager::Instance().Config;
    if (!config)
        return nullptr;
    return Lists::FindIf(config->Titles, [&](const auto& data) { return data->ResourceId.UniqueName == key; });
}

void Titles::Select(const std::string& key, std::function<void()> onAnswered) {
    // While a newer choice is on its way, an older one would show as chosen again.
    static int64_t choices = 0;
    // The number is fixed when the choice is made. If A is chosen and then B, they get 1 and 2;
    // when the answer for A arrives, choices is already 2, so only B's answer runs its callback.
    auto answered = [key, onAnswered, choice = ++choices](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            Log::Error(
                Format("PlayerProfileState.HandleOnTitleItemSelected() failed to set selected title. "
                       "categoryName:{0}, itemKey:{1}",
                       TitleCategoryName_, key));
        if (choice == choices)
            onAnswered();
    };
    ServicesManager::Instance()->GenericInventory->SetSelected(TitleCategoryName_, key, answered);
}

float Titles::Listed::Progress() const {
    // The lower bound of 2 also keeps a missing quest, with its 0 required, from dividing by zero.
    // 3 of 10 gives 0.3.
    return NumRequired >= 2 && NumAchieved < NumRequired
               ? static_cast<float>(NumAchieved) / static_cast<float>(NumRequired)
               : -1;
}

std::vector<Listed> Titles::ListAll(const GenericInventoryCategory& category, std::string_view unknownKey) {
    const auto& quests = ServicesManager::Instance()->Quests->TitleToQuestLookup();
    std::vector<Listed> titles;
    auto add = [&](const std::string& key, bool isLocked, const std::string& description) {
        Ptr<TitleData> data = Find(key);
        // A key without content is logged and left out. Before the content is loaded, that applies
        // to every key.
        if (!data)
            return Log::Warning(Format(unknownKey, key));
        // Only locked titles can be left out as hidden; an owned one is listed even so.
        if (isLocked && data->Hidden)
            return;
        titles.push_back({data, Localized(data->Title.RawKey), Localized(data->Description.RawKey), isLocked});
        titles.back().OverrideDescription = description;
        if (auto quest = quests.find(key); quest != quests.end()) {
            titles.back().NumAchieved = quest->second->numAchieved;
            titles.back().NumRequired = quest->second->numRequired;
        }
    };
    // Descriptions belong to the available titles by index. Their list may be shorter, and the
    // titles beyond its end get an empty override.
    for (size_t i = 0; i < category.available.size(); i++)
        add(category.available[i], false, i < category.descriptions.size() ? category.descriptions[i] : "");
    for (const std::string& key : category.locked)
        add(key, true, "");
    return titles;
}

bool Titles::Passes(const Listed& title, const Filter& filter) {
    // Reads as OnlyOwned ? IsLocked : (OnlyLocked && !IsLocked), so OnlyLocked is not looked at
    // while OnlyOwned is set.
    if (filter.OnlyOwned ? title.IsLocked : filter.OnlyLocked && !title.IsLocked)
        return false;
    if (!filter.Rarities.empty() && !filter.Rarities.contains(title.Data->Rarity))
        return false;
    const std::string language = LocalizationManager::CurrentLanguageCode();
    // The title's texts and the search go through the same conversion, so that they can be
    // compared letter by letter.
    const std::string name = TextSearch::ToTyped(title.Name, language);
    const std::string description = TextSearch::ToTyped(title.Description, language);
    // A word may also be longer than the name: "owlet" finds "Owl".
    auto holds = [](const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; };
    // Every word has to match, but each may do so in a different text: "red fox" passes if the
    // name has "red" and the description "fox". An empty word is found in any text, so it excludes
    // nothing.
    return std::ranges::all_of(
        Text::Split(TextSearch::ToTyped(filter.Search, language), ' '),
        [&](const std::string& word) { return holds(name, word) || holds(word, name) || holds(description, word); });
}

void Titles::Sort(std::vector<Listed>& titles, Order order) {
    StableSort(titles, [order](const Listed& a, const Listed& b) {
        // The order's number picks the row, so Chains and the values of Order must be kept in the
        // same sequence.
        for (Comparison compare : Chains[static_cast<size_t>(order)]) {
            if (int result = compare(a, b))
                return result < 0;
        }
        // Titles equal in everything must not count as before one another, or the comparison would
        // contradict itself. The stable sort then leaves them in the order they came in.
        return false;
    });
}
