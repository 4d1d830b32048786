#pragma once

#include "ui/localisation/LocalizationManager.h"

// Gives a test the real texts of a language, as after the start of the client.
inline void LoadTexts(LocalizedLanguage language = LocalizedLanguage::en_US) {
    LocalizationManager::Initialize(language);
    LocalizationManager::SetLanguage(language);
}
