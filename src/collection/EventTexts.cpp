#include "collection/EventTexts.h"

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "ui/localisation/LocalizationManager.h"

EventDescriptionStruct::LanguageText EventTexts::Find(const EventDescriptionStruct& event, const char* caller) {
    const std::string language = LocalizationManager::CurrentLanguageCode();
    for (const auto& texts : event.languages) {
        if (Text::ToLower(texts.languageCode) == language)
            return texts;
    }
    Log::Warning(
        Format("{0}() event:{1}, text data not found for current language ({2})", caller, event.eventId, language));
    return {};
}
