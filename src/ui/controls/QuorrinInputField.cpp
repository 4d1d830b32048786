/*
 * Shows one highlight while the pointer is over a text field and another while the field takes
 * letters, with sounds for hovering and selecting. Selection and pointer events switch them, and
 * EachFrame corrects the second one by the field's focus. A locked field gets no new highlight
 * from events, but those it has can still go.
 */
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
    HighlightFade::Set(selectedGraphic, _isSelected, _input->HasFocus());
}

void QuorrinInputField::Disabled() {
    HighlightFade::Hide(mouseOverGraphic, _isHighlighted);
}

void QuorrinInputField::OnSelect(UiEvent&) {
    if (!_input->IsInteractable())
        return;
    HighlightFade::Show(selectedGraphic, _isSelected);
    // The hover highlight gives way, so that the two don't lie over each other.
    HighlightFade::Hide(mouseOverGraphic, _isHighlighted);
    if (_playClickSound)
        AudioPlaybackManager::PlayGenericEvent(_clickAudioName);
}

// Highlights go also when the field was locked meanwhile.
void QuorrinInputField::OnDeselect(UiEvent&) {
    HighlightFade::Hide(selectedGraphic, _isSelected);
    HighlightFade::Hide(mouseOverGraphic, _isHighlighted);
}

void QuorrinInputField::OnPointerEnter(PointerEvent&) {
    if (!_input->IsInteractable())
        return;
    HighlightFade::Show(mouseOverGraphic, _isHighlighted);
    if (_playHoverSound)
        AudioPlaybackManager::PlayGenericEvent(_hoverAudioName);
}

void QuorrinInputField::OnPointerExit(PointerEvent&) {
    HighlightFade::Hide(mouseOverGraphic, _isHighlighted);
    // Leaving the field with the pointer while typing must keep the selected highlight.
    if (!_input->HasFocus())
        HighlightFade::Hide(selectedGraphic, _isSelected);
}
