/*
 * Finds a legal document as a text file, trying the accepted languages in the order in which they
 * are listed, and returns an empty text when none has it.
 */
#include "localserver/documents/LegalTexts.h"

#include "base/Files.h"
#include "base/Text.h"

namespace LocalServer {

std::string LegalTexts::Get(const std::string& acceptedLanguages, std::string_view type) {
    for (const std::string& accepted : Text::Split(acceptedLanguages + ",en", ',')) {
        // "pt-BR" gives "pt" and "de;q=0.8" gives "de": weights are cut off and do not change the
        // order.
        const std::string file = Text::ToLower(Text::Trim(accepted).substr(0, 2)) + "/" + std::string(type) + ".txt";
        // Both parts of the path come from the caller, so one that leads out of the folder is
        // skipped.
        if (!Files::IsPathInside(file))
            continue;
        if (auto text = Files::Read(Files::Join(Files::ContentFolder(), "documents/" + file)))
            return *text;
    }
    return "";
}

}  // namespace LocalServer
