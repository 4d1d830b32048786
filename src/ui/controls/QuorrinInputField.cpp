#include "ui/controls/QuorrinInputField.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/TextField.h"
#include "ui/controls/HighlightFade.h"

DESCRIBE(QuorrinInputField, mouseOverGraphic, selectedGraphic, _playClickSound, _playHoverSound, _clickAudioName,
         _hoverAudioName);

void QuorrinInputField::Created() {
    _input = GetComponent<TextField>();
}

// After Return the field is still selected but takes no letters, so the highlight goes by its focus.
void QuorrinInputField::EachFrame() {
    HighlightFade::Show(selectedGraphic, _isSelected, _input->HasFocus());
}

void QuorrinInputField::Disabled() {
    HighlightFade::Show(mouseOverGraphic, _isHighlighted, false);
}

void QuorrinInputField::OnSelect(UiEvent&) {
    if (!_input->IsInteractable())
        return;
    HighlightFade::Show(selectedGraphic, _isSelected, true);
    HighlightFade::Show(mouseOverGraphic, _isHighlighted, false);
    if (_playClickSound)
        AudioPlaybackManager::PlayGenericEvent(_clickAudioName);
}

// Highlights go also when the field was locked meanwhile.
void QuorrinInputField::OnDeselect(UiEvent&) {
    HighlightFade::Show(selectedGraphic, _isSelected, false);
    HighlightFade::Show(mouseOverGraphic, _isHighlighted, false);
}

void QuorrinInputField::OnPointerEnter(PointerEvent& event) {
    if (!_input->IsInteractable())
        return;
    HighlightFade::Show(mouseOverGraphic, _isHighlighted, true);
    if (_playHoverSound && event.IsHover())
        AudioPlaybackManager::PlayGenericEvent(_hoverAudioName);
}

void QuorrinInputField::OnPointerExit(PointerEvent&) {
    HighlightFade::Show(mouseOverGraphic, _isHighlighted, false);
    if (!_input->HasFocus())
        HighlightFade::Show(selectedGraphic, _isSelected, false);
}
