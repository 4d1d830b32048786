/*
 * Puts a card, its changes in attack and health, its death and a separator into one step of a
 * match list, and text with an optional background into a line of it.
 */
#include "match/hud/log/MatchLogStep.h"

#include "base/Text.h"
#include "cards/Card3D.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

DESCRIBE(MatchLogStep, _cardPreview, _separatorText, _attackChangeText, _healthChangeText, _deathMarker);
DESCRIBE(MatchLogText, _text, _background);

// Switches on the label's parent along with the text. Nothing here hides it again, and a gain gets
// no plus sign: 2 is shown as "2".
static void ShowChange(Label& text, int32_t change) {
    text.Object().Parent()->SetActive(true);
    text.SetText(std::to_string(change));
}

void MatchLogStep::SetCardData(Ptr<ClientCard> card) {
    _cardPreview->SetCardAndRefreshVisuals(std::move(card), nullptr);
}

void MatchLogStep::SetSeparatorText(const std::string& text) {
    // Works on whole characters, not bytes, so a letter of several bytes isn't torn apart. "ab"
    // becomes "a\nb\n".
    std::u32string lines;
    for (char32_t letter : Text::ToCharacters(text))
        lines.append({letter, U'\n'});
    _separatorText->SetText(Text::FromCharacters(lines));
}

void MatchLogStep::SetAttackChangeValue(int32_t change) {
    ShowChange(*_attackChangeText, change);
}

void MatchLogStep::SetHealthChangeValue(int32_t change) {
    ShowChange(*_healthChangeText, change);
}

void MatchLogStep::SetDeath() {
    _deathMarker->SetActive(true);
}

void MatchLogText::SetText(const std::string& text) {
    _text->SetText(text);
}

void MatchLogText::ToggleBackground(bool isShown) {
    _background->SetEnabled(isShown);
}
