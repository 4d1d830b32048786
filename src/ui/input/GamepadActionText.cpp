/*
 * Keeps a label's tagged source text and writes one of two versions of it into the label: with
 * button sprites, or with the tags removed. _defaultText is the source for both, so the label can
 * change back and forth without losing tags. A set _spriteAsset marks the sprite version as
 * current; SetSpriteAsset and RestoreDefault change that state, and SetText follows it. Both
 * versions come from ReplaceTags, with different replacements.
 */
#include "ui/input/GamepadActionText.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/ui/Label.h"
#include "ui/PlatformUtils.h"
#include "ui/input/AddWhileAsleep.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(GamepadActionText, _text, _defaultText);

namespace {

constexpr std::string_view SearchActionTagStart = "<gamepadAction=";
constexpr std::string_view SearchTagEnd = ">";
constexpr std::string_view GamepadButtonSpriteTagFormat = "<sprite name=\"gamepadButton_{0}\">";

using enum GamepadInput::ActionType;
// Only these actions may be named in a tag. TooltipMode and MuteEmotes are not among them, so a
// tag with either name is logged as an error and replaced by nothing.
constexpr GamepadInput::ActionType ActionsWithTags[] = {Confirm, Cancel,  Advance,    Inspect,      Options,
                                                        Friends, TabLeft, TabRight,   PageLeft,     PageRight,
                                                        UseRing, History, MyCemetery, OtherCemetery};

// False at a tag that has no end.
template <class Replacement>
bool ReplaceTags(std::string& text, Replacement replacementFor) {
    // The search goes on from the same position, because the replacement now stands there. A
    // replacement must therefore never contain a gamepadAction tag itself, or the loop would not
    // end.
    for (size_t start = text.find(SearchActionTagStart); start != std::string::npos;
         start = text.find(SearchActionTagStart, start)) {
        size_t nameStart = start + SearchActionTagStart.size(), end = text.find(SearchTagEnd, start);
        if (end == std::string::npos)
            return false;
        // With the Confirm tag at position 0, the name starts at 15 and the bracket is at 22: the
        // tag is 23 characters long and the name 7.
        std::string tag = text.substr(start, end + SearchTagEnd.size() - start);
        text = Text::Replace(text, tag, replacementFor(text.substr(nameStart, end - nameStart)));
    }
    return true;
}

}  // namespace

std::string GamepadActionText::ReplaceGamepadActionsWithGamepadSprites(std::string text) {
    auto spriteOf = [&](const std::string& name) {
        // Confirm maps to South, so its tag becomes the sprite gamepadButton_South. The sprite
        // asset must use the same naming.
        if (auto action = Lists::Find(ActionsWithTags, name, [](auto one) { return ToString(one); }))
            return Format(GamepadButtonSpriteTagFormat, GamepadInputManager::GetButtonTypeMappedToAction(*action));
        Log::Error(
            Format("GamepadActionText.ReplaceGamepadActionsWithGamepadSprites() failed to find Gamepad ActionType with "
                   "actionName:\"{0}\", full text:\"{1}\"",
                   name, text));
        return std::string();
    };
    // Tags before the unfinished one are already replaced at this point; the rest of the text is
    // returned as it was.
    if (!ReplaceTags(text, spriteOf))
        Log::Error(
            Format("GamepadActionText.ReplaceGamepadActionsWithGamepadSprites() malformed text, no closing bracket: "
                   "\"{0}\" exit early",
                   text));
    return text;
}

std::string GamepadActionText::StripAllGamepadActionTags(std::string text) {
    ReplaceTags(text, [](const std::string&) { return ""; });
    return text;
}

void GamepadActionText::Created() {
    if (!_text)
        _text = GetComponent<Label>();
    // A text that is already known wins. The label's own text is taken only when there is none or
    // it is empty.
    if (_text && _defaultText.value_or("").empty())
        _defaultText = _text->Text();
}

void GamepadActionText::SetText(const std::string& newText) {
    _defaultText = newText;
    // An inactive label shows the text as soon as it is registered again.
    if (!_text || !_text->Object().IsActive())
        return;
    if (_spriteAsset)
        ParseGamepadActionTags();
    else
        RestoreDefault();
}

void GamepadActionText::RestoreDefault() {
    // Cleared even if there is no label to write to, so that a later SetText also writes the
    // version without tags.
    _spriteAsset = nullptr;
    if (_text && _defaultText)
        _text->SetText(StripAllGamepadActionTags(*_defaultText));
}

void GamepadActionText::SetSpriteAsset(const Asset<ScrivenSpriteAsset>& spriteAsset) {
    _spriteAsset = spriteAsset;
    // The sprites are made known before the label gets a text that names them.
    if (spriteAsset)
        spriteAsset->UseInTexts();
    ParseGamepadActionTags();
}

void GamepadActionText::ParseGamepadActionTags() {
    if (!_text)
        Log::Error("GamepadActionText.ParseGamepadActionTags() _defaultText is null, AND _text is null");
    else if (!_defaultText)
        Log::Error(Format("GamepadActionText.ParseGamepadActionTags() _defaultText is null, _text.text:\"{0}\"",
                          _text->Text()));
    else
        _text->SetText(ReplaceGamepadActionsWithGamepadSprites(*_defaultText));
}

void GamepadActionText::DEBUG_AddAndInitializeComponent(const Ref<Label>& text) {
    SceneObject& object = text->Object();
    if (!PlatformUtils::IsGamepadAllowed() || object.GetComponent<GamepadActionText>())
        return;
    AddWhileAsleep<GamepadActionText>(object, [&](GamepadActionText& added) {
        added._text = text;
        added._defaultText = text->Text();
    });
}
