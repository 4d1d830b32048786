#pragma once

#include <cstdint>
#include <string_view>

#include "base/Enum.h"

// The languages that the game's texts and voices exist in. The name is also that of their folders.
ENUM(LocalizedLanguage, int32_t, en_US, de_DE, es_ES, es_MX, fr_FR, it_IT, pl_PL, pt_BR, ru_RU, tr_TR);

struct LanguageRow {
    LocalizedLanguage Language;
    // For dates and the order of words. The first two letters are the code on the device and for the backend.
    std::string_view CultureName;
    // How players find it in the options; empty: it is not offered yet.
    std::string_view OwnName;
};
// Mexican Spanish has the culture of Spain, too.
constexpr LanguageRow LanguageRows[] = {
    {LocalizedLanguage::en_US, "en-US", "English"},      {LocalizedLanguage::de_DE, "de-DE", "Deutsch"},
    {LocalizedLanguage::es_ES, "es-ES", "Español"},      {LocalizedLanguage::es_MX, "es-ES", "Español Mexicano"},
    {LocalizedLanguage::fr_FR, "fr-FR", "Français"},     {LocalizedLanguage::it_IT, "it-IT", "Italiano"},
    {LocalizedLanguage::pl_PL, "pl-PL", "Polski"},       {LocalizedLanguage::pt_BR, "pt-BR", "Português"},
    {LocalizedLanguage::ru_RU, "ru-RU", "Русский язык"}, {LocalizedLanguage::tr_TR, "tr-TR", ""},
};
