/*
 * Turns credits stored as JSON into a flat list of lines for display. The loading routine fetches
 * three texts, checks that they can be read, and passes the entries to Arrange, which inserts the
 * headings. The result goes into the list shared with the caller, which stays untouched if a step
 * fails, so the caller should pass an empty one.
 */
#include "app/information/CreditsLoader.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/content/AssetCache.h"
#include "engine/content/TextAsset.h"

DESCRIBE(CreditsEntry, Group, Title, Name);

Routine CreditsLoader::LoadCreditsForDisplay(std::shared_ptr<Lines> outCreditsDisplayData) {
    auto entriesLoad = AssetCache::Begin<TextAsset>("Credits/credits_entries");
    auto groupsLoad = AssetCache::Begin<TextAsset>("Credits/credits_groups");
    auto titlesLoad = AssetCache::Begin<TextAsset>("Credits/credits_titles");
    // All three loads have been started before this wait, so they can run side by side.
    co_await WaitUntil([=] { return entriesLoad->IsDone() && groupsLoad->IsDone() && titlesLoad->IsDone(); });
    auto entriesText = entriesLoad->Get<TextAsset>(), groupsText = groupsLoad->Get<TextAsset>(),
         titlesText = titlesLoad->Get<TextAsset>();
    if (!entriesText || !groupsText || !titlesText) {
        // The values are true for what is missing: "entries:" followed by true means that the
        // entries weren't found.
        Log::Warning(
            Format("CreditsLoader.LoadCreditsForDisplay() got a null asset. entries:{0}, groups:{1}, titles:{2}",
                   !entriesText, !groupsText, !titlesText));
        co_return;
    }

    // Groups and titles only have to be whole. What is shown of them stands in the entries.
    auto entries = LoadJSONString<std::vector<CreditsEntry>>(entriesText->Text);
    auto groups = LoadJSONString<std::vector<std::string>>(groupsText->Text);
    auto titles = LoadJSONString<std::vector<std::string>>(titlesText->Text);
    if (!entries || !groups || !titles) {
        Log::Warning(
            Format("CreditsLoader.LoadCreditsForDisplay() failed to deserialize a json. "
                   "entries:{0}, groups:{1}, titles:{2}",
                   !entries, !groups, !titles));
        co_return;
    }
    *outCreditsDisplayData = Arrange(*entries);
}

// Order of the entries matters, as a heading is added just where its text changes. Entries (G, T1,
// a), (G, T1, b), (G, T2, c) become the lines G, T1, a, b, T2, c.
CreditsLoader::Lines CreditsLoader::Arrange(const std::vector<CreditsEntry>& entries) {
    using CreditType = CreditsWin::CreditType;
    Lines lines;
    std::string lastGroup, lastTitle;
    auto addHeading = [&lines](CreditType type, const std::string& text, std::string& last) {
        // An empty text leaves `last` as it is, so the same heading isn't repeated after entries
        // without one.
        if (text.empty() || text == last)
            return;
        lines.push_back({type, text});
        last = text;
    };
    for (const CreditsEntry& entry : entries) {
        // The group goes first, so that its heading stands above the title when both change at
        // once.
        addHeading(CreditType::Group, entry.Group, lastGroup);
        addHeading(CreditType::Title, entry.Title, lastTitle);
        lines.push_back({CreditType::Name, entry.Name});
    }
    return lines;
}
