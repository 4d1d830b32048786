#include <gtest/gtest.h>

#include "localserver/documents/LegalTexts.h"

TEST(LegalTexts, ComeInTheFirstLanguageThatThereIs) {
    for (auto [accepted, beginning] : {std::pair("de", "<b>LIZENZVERTRAG"),
                                       {"xx-XX, PT-br;q=0.8, de", "<b>CONTRATO"},
                                       {"../en", "<b>LICENCE"},
                                       {"", "<b>LICENCE"}})
        EXPECT_TRUE(LocalServer::LegalTexts::Get(accepted, "EULA").starts_with(beginning)) << accepted;
    for (const char* language : {"en", "de", "es", "fr", "it", "pl", "pt", "ru", "tr"}) {
        for (const char* type : {"EULA", "ToS", "PP", "CoC"})
            EXPECT_TRUE(language == std::string_view("en") ||
                        LocalServer::LegalTexts::Get(language, type) != LocalServer::LegalTexts::Get("en", type))
                << language << " " << type;
    }
}
