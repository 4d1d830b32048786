#include "localserver/documents/LegalTexts.h"

#include "base/Text.h"

namespace LocalServer {

static std::map<std::string, LegalTexts::Texts, std::less<>>& Languages() {
    static std::map<std::string, LegalTexts::Texts, std::less<>> languages;
    return languages;
}

LegalTexts::LegalTexts(std::string_view language, Texts texts) {
    Languages().emplace(language, std::move(texts));
}

std::string LegalTexts::Get(const std::string& acceptedLanguages, std::string_view type) {
    for (const std::string& accepted : Text::Split(acceptedLanguages + ",en", ',')) {
        auto texts = Languages().find(Text::Trim(accepted).substr(0, 2));
        if (texts != Languages().end())
            return std::string(texts->second.at(type));
    }
    return "";
}

}  // namespace LocalServer
