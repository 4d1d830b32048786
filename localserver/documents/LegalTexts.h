#pragma once

#include <string>
#include <string_view>

namespace LocalServer {

// The legal documents, which stand in `content/documents/`: "de/EULA.txt".
namespace LegalTexts {

// In the first language that there is, or else in English: "pt-BR,de;q=0.8".
std::string Get(const std::string& acceptedLanguages, std::string_view type);

}  // namespace LegalTexts

}  // namespace LocalServer
