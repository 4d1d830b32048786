#pragma once

#include <string>

#include "engine/Component.h"
#include "ui/localisation/LocalizationManager.h"

// Lets the label on its object show the text of a key, also when the language changes. On phones and tablets a key with
// ".touch" behind it goes first.
class LocalizeScrivenTelvo : public Component, public ILocalizeTarget {
    DESCRIBED(LocalizeScrivenTelvo, Component)

public:
    const std::string& GetKey() const { return _key; }
    void SetKey(const std::string& key) override;
    // A text that needs no translation, such as a name. It stays when the language changes.
    void SetLocalizedText(const std::string& alreadyLocalizedText);
    // What the label shows now.
    std::string GetLocalizedText() const;

    void UpdateValue() override;
    void RegisterObject() override { LocalizationManager::RegisterObject(this); }
    void UnRegisterObject() override { LocalizationManager::UnRegisterObject(this); }
    // To be called when the label on the object was replaced.
    void AssignTextReference();

private:
    void Created() override { AssignTextReference(); }
    void FirstFrame() override;
    void Destroyed() override { UnRegisterObject(); }
    void SetText(const std::string& text);

    Ref<Label> _text;
    // If set without an override text, the label keeps the text that it has.
    bool _ignoreKey = false;
    std::string _key;
    std::string _keyOverrideText;
};

// The same under another name, which content uses for labels in the world.
class LocalizeScriven : public LocalizeScrivenTelvo {
    DESCRIBED(LocalizeScriven, LocalizeScrivenTelvo)
};
// The same for plain labels. In reserve.
class LocalizeTextTelvo : public LocalizeScrivenTelvo {
    DESCRIBED(LocalizeTextTelvo, LocalizeScrivenTelvo)
};
