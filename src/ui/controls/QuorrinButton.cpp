/*
 * Turns pointer, selection and toggle events into two fading highlights, colour changes on extra
 * graphics, and sounds. Created finds the control on the same object, makes glows if asked and
 * sets the starting looks. The handlers then keep _isHovered and _isDown and bring highlights and
 * colours in line with them. EachFrame catches what comes without an event: a toggle switched by
 * code, and a control that is locked or unlocked. A toggle that is on keeps its selected highlight
 * through release, leaving and disabling.
 */
#include "ui/controls/QuorrinButton.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "ui/controls/HighlightFade.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/EngineBugBypass.h"

DESCRIBE(QuorrinButton::OutlineCreationSettings, Type, Image, InflateAmount);
DESCRIBE(QuorrinButton::ColorTransition, TargetGraphic, Colors);
DESCRIBE(QuorrinButton, mouseOverGraphic, selectedGraphic, extraColorTransitions, _createSpriteOutlineGlows,
         _mouseoverOutline, _selectedOutline, _playClickSound, _playHoverSound, _playtoggleOnSound, _playtoggleOffSound,
         _playNonInteractableSound, _clickAudioName, _hoverAudioName, _toggleOnAudioName, _toggleOffAudioName,
         _nonInteractableAudioName);

namespace {

constexpr Colour DefaultMouseOverColor_{250 / 255.f, 98 / 255.f, 15 / 255.f, 1};
constexpr Colour DefaultSelectedColor_{250 / 255.f, 194 / 255.f, 15 / 255.f, 1};

void Play(bool isWanted, const std::string& audioName) {
    if (isWanted)
        AudioPlaybackManager::PlayGenericEvent(audioName);
}

// The glow starts inactive and gets a CanvasGroup, by which it is shown and faded.
// SpriteOutlineGlow::Create answers nothing without an image, so callers check the image first.
Ref<CanvasGroup> CreateGlow(const QuorrinButton::OutlineCreationSettings& outline, const Colour& colour) {
    return SpriteOutlineGlow::Create(outline.Image, colour, outline.InflateAmount, outline.Type, true)
        ->AddComponent<CanvasGroup>();
}

// Sets the starting state at once, without a fade. Either highlight may be absent.
void PrepareHighlight(const Ref<CanvasGroup>& graphic, bool isShown) {
    if (!graphic)
        return;
    graphic->Object().SetActive(isShown);
    // A highlight that has a material of its own is drawn by that, without the picture of its template.
    if (auto image = graphic->GetComponent<Image>(); image && !image->HasDefaultMaterial())
        EngineBugBypass::Image_SetSprite(*image, nullptr);
}

}  // namespace

void QuorrinButton::Created() {
    _button = GetComponent<Button>();
    _toggle = GetComponent<Toggle>();
    if (!_button && !_toggle)
        _otherSelectable = GetComponent<Selectable>();
    if (_button)
        _button->OnClick.Add(this, [this] { Play(_playClickSound, _clickAudioName); });
    if (_toggle) {
        // Taken over before the first event, so that a toggle which starts on shows its highlight
        // without a sound.
        _isSelected = _toggle->IsOn();
        _toggle->OnValueChanged.Add(this, &QuorrinButton::HandleToggleChanged);
    }
    // Must come before the two calls below, since a new glow replaces the graphic that they
    // prepare.
    if (_createSpriteOutlineGlows)
        CreateOutlineGlows();
    PrepareHighlight(mouseOverGraphic, _isHighlighted);
    PrepareHighlight(selectedGraphic, _isSelected);
}

void QuorrinButton::CreateOutlineGlows() {
    if (_mouseoverOutline.Image)
        mouseOverGraphic = CreateGlow(_mouseoverOutline, DefaultMouseOverColor_);
    if (_selectedOutline.Image)
        selectedGraphic = CreateGlow(_selectedOutline, DefaultSelectedColor_);
}

// --- What the control is ---

bool QuorrinButton::IsInteractable() const {
    if ((_button && _button->IsInteractable()) || (_toggle && _toggle->IsInteractable()))
        return true;
    return _otherSelectable && _otherSelectable->IsInteractable();
}

bool QuorrinButton::IsToggledOn() const {
    return _toggle && _toggle->IsOn();
}

void QuorrinButton::Enabled() {
    ShowColours(&ColourSet::Normal, HighlightFade::Speed::AtOnce);
    // The selection may have come to this control while it was disabled, so it is handled as if it
    // came now.
    if (UiEvent event; Selection::Current() == &Object())
        OnSelect(event);
}

void QuorrinButton::Disabled() {
    Highlight_Off();
    // A disabled control doesn't hear the release of a press any more.
    _isDown = false;
    if (!IsToggledOn())
        SetSelectedActive(false, HighlightFade::Speed::AtOnce);
}

// A press lights the selected highlight before the toggle has changed, so the comparison rests
// while _isDown. Otherwise the next frame would put that highlight out again.
void QuorrinButton::EachFrame() {
    // A screen may switch the toggle without an event.
    if (_toggle && !_isDown && _isSelected != IsToggledOn())
        SetSelectedActive(IsToggledOn());
    if (extraColorTransitions.empty())
        return;
    bool isInteractable = IsInteractable();
    // Compares with the last frame and stores the new answer in one step, so colours fade only on
    // a change. The stored answer starts as false, so a usable control is coloured once more at
    // the first check.
    if (isInteractable != std::exchange(_lastInteractable, isInteractable))
        ShowColours(_isDown ? &ColourSet::Pressed : _isHovered ? &ColourSet::Highlighted : &ColourSet::Normal);
}

// --- What the player does ---

void QuorrinButton::OnPointerEnter(PointerEvent&) {
    Highlight_On();
    Play(_playHoverSound, _hoverAudioName);
}

void QuorrinButton::OnSelect(UiEvent&) {
    if (!SettingsManager::UseGamepad())
        return;
    Highlight_On();
    Play(_playHoverSound, _hoverAudioName);
}

// A button that was pressed with the mouse loses the selection at once, and the pointer is still over it.
void QuorrinButton::OnDeselect(UiEvent&) {
    if (Selection::IsByKeyboard())
        Highlight_Off();
}

// Every mouse button gives the pressed colours, but only the left one lights the selected
// highlight and counts as a press. For a locked control ShowColours picks the disabled colours,
// and the press ends at the sound.
void QuorrinButton::OnPointerDown(PointerEvent& event) {
    ShowColours(&ColourSet::Pressed);
    if (!IsInteractable()) {
        Play(_playNonInteractableSound, _nonInteractableAudioName);
        return;
    }
    if (event.Button != MouseButton::Left)
        return;
    SetSelectedActive(true);
    _isDown = true;
    // A button plays the sound when it is clicked.
    if (!_button)
        Play(_playClickSound, _clickAudioName);
}

void QuorrinButton::OnPointerUp(PointerEvent& event) {
    ShowColours(_isHovered ? &ColourSet::Highlighted : &ColourSet::Normal);
    if (event.Button != MouseButton::Left)
        return;
    _isDown = false;
    // The hover highlight goes although the pointer is still there, and comes back when it enters again.
    SetHighlightActive(false);
    if (!IsToggledOn())
        SetSelectedActive(false);
}

// The off sound needs _isSelected still true, so the sounds come before SetSelectedActive. A
// toggle that goes off while its highlight is already out stays silent.
void QuorrinButton::HandleToggleChanged() {
    if (IsToggledOn())
        Play(_playtoggleOnSound, _toggleOnAudioName);
    else if (_isSelected)
        Play(_playtoggleOffSound, _toggleOffAudioName);
    SetSelectedActive(IsToggledOn());
}

// --- Looks ---

void QuorrinButton::Highlight_On() {
    // The hover is noted even on a locked control, so that EachFrame can choose the highlighted
    // colours once it is usable. A second call while hovered does nothing.
    if (std::exchange(_isHovered, true) || !IsInteractable())
        return;
    SetHighlightActive(true);
    ShowColours(_isDown ? &ColourSet::Pressed : &ColourSet::Highlighted);
}

void QuorrinButton::Highlight_Off() {
    if (!std::exchange(_isHovered, false))
        return;
    SetHighlightActive(false);
    // A press dragged off the control loses the selected highlight, but _isDown stays until the
    // release.
    if (_isDown && !IsToggledOn())
        SetSelectedActive(false);
    ShowColours(&ColourSet::Normal);
}

void QuorrinButton::SetHighlightActive(bool isActive) {
    HighlightFade::Set(mouseOverGraphic, _isHighlighted, isActive);
}

void QuorrinButton::SetSelectedActive(bool isActive, HighlightFade::Speed speed) {
    HighlightFade::Set(selectedGraphic, _isSelected, isActive, speed);
}

void QuorrinButton::ShowColours(Colour ColourSet::* ofState, HighlightFade::Speed speed) const {
    Colour ColourSet::* state = IsInteractable() ? ofState : &ColourSet::Disabled;
    for (const ColorTransition& transition : extraColorTransitions) {
        if (!transition.TargetGraphic)
            continue;
        const ColourSet& colours = transition.Colors;
        Colour colour = colours.*state;
        // A multiplier of 2 turns a channel of 0.25 into 0.5, alpha included.
        float strength = colours.Multiplier;
        transition.TargetGraphic->CrossFadeColour(
            {colour.r * strength, colour.g * strength, colour.b * strength, colour.a * strength},
            speed == HighlightFade::Speed::AtOnce ? 0 : colours.FadeSeconds);
    }
}
