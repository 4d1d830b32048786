/*
 * Keeps one label in step with a key or with a ready-made text. Creation finds the label and fills
 * it, and the first frame registers the component for language changes. UpdateValue picks the text
 * and SetText draws it, or does nothing while there is no label.
 */
#include "ui/localisation/LocalizeScrivenTelvo.h"

#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/ExtensionMethods.h"
#include "ui/PlatformUtils.h"

DESCRIBE(LocalizeScrivenTelvo, _ignoreKey, _key, _keyOverrideText);
DESCRIBE(LocalizeScriven) {}
DESCRIBE(LocalizeTextTelvo) {}

void LocalizeScrivenTelvo::AssignTextReference() {
    _text = GetComponent<Label>();
    // A label that appears in the middle of a frame would else be drawn without its text.
    UpdateValue();
}

void LocalizeScrivenTelvo::FirstFrame() {
    RegisterObject();
    UpdateValue();
}

void LocalizeScrivenTelvo::SetKey(const std::string& key) {
    _ignoreKey = false;
    _keyOverrideText.clear();
    bool isNew = key != _key;
    _key = key;
    // Without a label the key is only stored; AssignTextReference shows it later.
    if (isNew && !key.empty() && _text)
        UpdateValue();
}

void LocalizeScrivenTelvo::SetLocalizedText(const std::string& alreadyLocalizedText) {
    _ignoreKey = true;
    // With the key emptied, the next SetKey counts as a change even for the key used before.
    _key.clear();
    _keyOverrideText = alreadyLocalizedText;
    SetText(alreadyLocalizedText);
}

std::string LocalizeScrivenTelvo::GetLocalizedText() const {
    return _text ? _text->Text() : "";
}

void LocalizeScrivenTelvo::UpdateValue() {
    std::string forFingers;
    // TryGetText, because a key without a touch text is normal and GetText would log it.
    if (!_ignoreKey && PlatformUtils::IsMobilePlatform() &&
        LocalizationManager::TryGetText(_key + ".touch", forFingers))
        SetText(forFingers);
    else if (!_ignoreKey)
        SetText(Localized(_key));
    else if (!_keyOverrideText.empty())
        SetText(_keyOverrideText);
}

void LocalizeScrivenTelvo::SetText(const std::string& text) {
    if (_text)
        ExtensionMethods::SetTextParseGamepadActions(*_text, text);
}
