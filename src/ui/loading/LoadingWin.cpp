/*
 * Draws the waiting picture and answers how much of the scene it hides. Enabled chooses between
 * the inn and the afterglow, and the afterglow methods act only if the latter was chosen. Opacity
 * also drives the volume of the night sound, and Disabled puts back what one wait may have changed
 * for the next.
 */
#include "ui/loading/LoadingWin.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/sound/SoundSource.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/display/ProgressBar.h"
#include "ui/loading/Afterglow.h"

DESCRIBE(LoadingWin, _label, _backgroundImage, _progressBar, _inn, _night, _afterglow, _foreground, _lamp);

static constexpr float LampFade = 0.5f;

void LoadingWin::SetLabelText(const std::string& text) {
    _label->SetText(text);
}

void LoadingWin::SetClearFg(bool isClear) {
    _foreground->SetActive(!isClear);
}

void LoadingWin::SetBackgroundAlpha(float alpha) {
    if (!_backgroundImage)
        return;
    _backgroundImage->SetAlpha(alpha);
    for (const Ref<SceneObject>& shade : _backgroundImage->Object().Children())
        shade->SetActive(alpha > 0);
}

float LoadingWin::Opacity() const {
    // Both alphas count: 0.5 for the image and 0.8 for the group give 0.4. Without an image, or
    // with a clear one, the window hides nothing however far it has faded in.
    return Object().IsActive() && _backgroundImage ? _backgroundImage->Colour().a * GetComponent<CanvasGroup>()->Alpha()
                                                   : 0;
}

void LoadingWin::SetProgressBar(float min, float max, float current) {
    _progressBar->Object().SetActive(true);
    _progressBar->SetValue(min, max, current);
}

void LoadingWin::Enabled() {
    _inn->SetActive(!Afterglow::IsKept());
    _afterglow->Object().SetActive(Afterglow::IsKept());
}

void LoadingWin::Disabled() {
    // A clear background or a bar from this wait must not show up in the next one.
    SetBackgroundAlpha(1);
    if (_progressBar)
        _progressBar->Object().SetActive(false);
    // The next wait begins unseen, and so unheard.
    if (_night)
        _night->SetVolume(0);
}

void LoadingWin::EachFrame() {
    _night->SetVolume(Opacity());
}

void LoadingWin::OpenAfterglow() {
    if (_afterglow->Object().IsActiveSelf())
        _afterglow->Open();
}

void LoadingWin::CloseAfterglow() {
    if (_afterglow->Object().IsActiveSelf())
        _afterglow->Close();
}

void LoadingWin::ForgetAfterglow() {
    if (_afterglow->Object().IsActiveSelf())
        Afterglow::Forget();
}

void LoadingWin::LeadIn() {
    if (auto animator = GetComponent<Animator>())
        animator->Play("Enter");
}

void LoadingWin::PlayGlyphInAnimation(float delay) {
    _lamp->SetAlpha(0);
    RelightLamp(delay);
}

void LoadingWin::RelightLamp(float delay) {
    // The running fade is stopped first, or it would go on pulling the lamp the other way. A dark
    // lamp with a delay of 1 is fully lit after 1.5 seconds, a burning one after 0.5.
    Tween::StopAll(*_lamp);
    const bool isBurning = _lamp->Alpha() > 0;
    Tween::Alpha(*_lamp, 1, {.Seconds = LampFade, .Delay = isBurning ? 0 : delay, .Curve = Curve::EaseIn});
}

void LoadingWin::PlayGlyphOutAnimation() {
    Tween::StopAll(*_lamp);
    Tween::Alpha(*_lamp, 0, {.Seconds = LampFade, .Curve = Curve::EaseIn});
}
