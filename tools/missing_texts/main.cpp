/*
 * Compares the text tables of the languages with the English ones and prints the entries they
 * lack. For both table folders, the English table is read once, then the table of each chosen
 * language is held against it key by key. The counts add up to the exit status, so a script can
 * tell whether something is missing.
 */
#include <cstdio>
#include <map>

#include "base/Files.h"
#include "base/Json.h"
#include "services/core/LocalizedLanguage.h"

namespace {

using Texts = std::map<std::string, std::string>;

// A language without a file gets an empty table, so every English text counts as missing there.
Texts Read(const std::string& folder, LocalizedLanguage language) {
    auto text = Files::Read(Files::Join(folder, ToString(language) + "/data.json"));
    return text ? Json::Read<Texts>(*text) : Texts();
}

// Answers how many are missing.
int PrintMissing(const std::string& folder, LocalizedLanguage language, const Texts& english) {
    Texts texts = Read(folder, language);
    int missing = 0;
    for (const auto& [key, text] : english) {
        if (texts.contains(key))
            continue;
        std::printf("  %s: %s\n", Json::Quote(key).c_str(), Json::Quote(text).c_str());
        missing++;
    }
    return missing;
}

}  // namespace

// Lists the English texts that a language lacks, or that any language lacks, ready to be copied into its table.
int main(int argc, char** argv) {
    auto only = argc == 2 ? ParseEnum<LocalizedLanguage>(argv[1]) : std::nullopt;
    // `only` is empty both without an argument and for an unknown language; the count of arguments
    // tells them apart.
    if (argc > 2 || (argc == 2 && !only)) {
        std::fputs("Options: [LANGUAGE], such as de_DE\n", stderr);
        return 2;
    }
    int missing = 0;
    for (const char* table : {"Localization/Text", "AppBase/Localization/Text"}) {
        std::string folder = Files::Join(Files::ContentFolder(), table);
        Texts english = Read(folder, LocalizedLanguage::en_US);
        for (const EnumInfo::Member& member : DescribeEnum(LocalizedLanguage()).Members()) {
            auto language = static_cast<LocalizedLanguage>(member.Value);
            if (only && language != *only)
                continue;
            std::printf("%s/%s\n", table, ToString(language).c_str());
            int count = PrintMissing(folder, language, english);
            std::printf("  %d of %zu are missing\n", count, english.size());
            missing += count;
        }
    }
    // Ends with 1 if something is missing and 0 if not; 2 stands for wrong options.
    return missing > 0;
}
