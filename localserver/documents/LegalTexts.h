#pragma once

#include <map>
#include <string>
#include <string_view>

namespace LocalServer {

// The legal documents in one language. Each language is a static object in a file of its own.
class LegalTexts {
public:
    // By type, such as "EULA".
    using Texts = std::map<std::string_view, std::string_view>;
    // The language by its two letters.
    LegalTexts(std::string_view language, Texts texts);

    // In the first language that there is, or else in English: "pt-BR,de;q=0.8".
    static std::string Get(const std::string& acceptedLanguages, std::string_view type);
};

}  // namespace LocalServer
