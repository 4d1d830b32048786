/*
 * Looks up texts by language and key, falling back to English and at last to the key itself.
 * Tables are read when first needed and then kept while the program runs.
 */
#include "localserver/Texts.h"

#include <algorithm>
#include <map>

#include "base/Files.h"
#include "base/JsonValue.h"
#include "services/core/LocalizedLanguage.h"

namespace LocalServer {

// "de" and "de_DE" name the same table, which is read only once.
static const JsonValue& TableOf(std::string_view language) {
    static std::map<std::string_view, JsonValue> tables;
    const auto& languages = DescribeEnum(LocalizedLanguage()).Members();
    // Takes the first name that begins with `language`; an unknown language gets the first of all.
    auto known = std::ranges::find_if(languages, [&](const auto& each) { return each.Name.starts_with(language); });
    if (known == languages.end())
        known = languages.begin();
    // The key is the member's name, not `language`, whose characters may be gone after the call.
    auto [table, isNew] = tables.try_emplace(known->Name);
    const std::string path = "AppBase/Localization/Text/" + std::string(known->Name) + "/data.json";
    // A file that can't be read leaves an empty table, and isn't tried again.
    if (auto text = isNew ? Files::Read(Files::Join(Files::ContentFolder(), path)) : std::nullopt)
        table->second = JsonValue::Parse(*text);
    return table->second;
}

std::string Texts::Get(const std::string& language, const std::string& key) {
    // Both tables are loaded before the loop starts. The first reference outlasts the second call
    // because a std::map doesn't move its entries.
    for (const JsonValue* table : {&TableOf(language), &TableOf("en")}) {
        if (table->Has(key))
            return (*table)[key].AsText();
    }
    return key;
}

}  // namespace LocalServer
