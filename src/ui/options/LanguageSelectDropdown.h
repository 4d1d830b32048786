#pragma once

#include <functional>

#include "engine/SceneObject.h"
#include "ui/localisation/LocalizationManager.h"

class Dropdown;

// Lets the player choose a language, each under its own name.
class LanguageSelectDropdown : public Component {
    DESCRIBED(LanguageSelectDropdown, Component)

public:
    void HandleLanguageOnValueChanged(int value);
    // Until all texts are there. After a failed download everything is as before.
    Routine UpdateLanguage(LocalizedLanguage newLanguage);

private:
    void Created() override;
    void Enabled() override;

    void AskAboutUnsavedDeck(int value);
    void Ask(const char* messageKey, bool isDownload, std::function<void()> confirm);
    void BeginUpdate(int value);
    void ReportDownloadError(const std::string& error) const;
    void RestoreLastLanguage();

    Ref<Dropdown> _langaugeDropdown;
    int _lastDropdownValue = 0;
    LocalizedLanguage _lastLoadedLanguage = LocalizedLanguage::en_US;
};
