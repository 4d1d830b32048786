#pragma once

#include "engine/SceneObject.h"
#include "ui/localisation/LocalizationManager.h"

// Lets the player choose a language, each under its own name.
class LanguageSelectDropdown : public Component {
    DESCRIBED(LanguageSelectDropdown, Component)

public:
    void HandleLanguageOnValueChanged(int value);
    // Ends when all texts are there. After a failed download everything is as before. The dropdown may be none.
    static Routine UpdateLanguage(LocalizedLanguage newLanguage, Ref<Dropdown> dropdown);

private:
    void Created() override;

    Ref<Dropdown> _langaugeDropdown;
};
