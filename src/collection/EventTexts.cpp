/*
 * Picks an event's texts by the current language code; FindOrWarn builds on Find and turns a miss
 * into a warning and empty texts.
 */
#include "collection/EventTexts.h"

#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "ui/localisation/LocalizationManager.h"

std::optional<EventDescriptionStruct::LanguageText> EventTexts::Find(const EventDescriptionStruct& event) {
    const std::string language = LocalizationManager::CurrentLanguageCode();
    for (const auto& texts : event.languages) {
        // Only the event's code is lowered, so "EN" matches a current "en". The first match wins.
        if (Text::ToLower(texts.languageCode) == language)
            return texts;
    }
    return std::nullopt;
}

EventDescriptionStruct::LanguageText EventTexts::FindOrWarn(const EventDescriptionStruct& event, const char* caller) {
    if (auto texts = Find(event))
        return *texts;
    Log::Warning(Format("{0}() event:{1}, text data not found for current language ({2})", caller, event.eventId,
                        LocalizationManager::CurrentLanguageCode()));
    return {};
}
