/*
 * Searches texts with or without regard to case, and passes a label's text through its
 * GamepadActionText when there is one.
 */
#include "ui/ExtensionMethods.h"

#include "base/Text.h"
#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/input/GamepadActionText.h"

bool ExtensionMethods::CaseInsensitiveContains(std::string_view text, std::string_view value,
                                               StringComparison stringComparison) {
    if (stringComparison == StringComparison::Ordinal)
        return text.find(value) != std::string_view::npos;
    // Works on lowered copies, so "FIRE" is found in "Campfire". An empty value is found in every
    // text.
    return Text::ToLower(text).find(Text::ToLower(value)) != std::string::npos;
}

void ExtensionMethods::SetTextParseGamepadActions(Label& label, const std::string& text) {
    if (auto actionText = label.GetComponent<GamepadActionText>())
        actionText->SetText(text);
    else
        label.SetText(text);
}
