#pragma once

#include <string>

#include "engine/SceneObject.h"

class Afterglow;
class ProgressBar;
class SoundSource;

// Tells the player to wait: a glowing lamp with a text, and perhaps a bar. LoadingScreenManager shows it.
class LoadingWin : public Component {
    DESCRIBED(LoadingWin, Component)

public:
    // In the player's language.
    void SetLabelText(const std::string& text);
    // What lies behind the window, or the lamp and its text, can be left out.
    void SetClearBg(bool isClear) { SetBackgroundAlpha(isClear ? 0 : 1); }
    void SetClearFg(bool isClear);
    void SetBackgroundAlpha(float alpha);
    // At 1 nothing behind it can be seen.
    float Opacity() const;
    bool HidesAll() const { return Opacity() >= 1; }
    // The bar stays until the window goes.
    void SetProgressBar(float min, float max, float current);

    // Out of the last picture of a match comes what lies behind the window, while that fades.
    void OpenAfterglow();
    void CloseAfterglow();
    void ForgetAfterglow();
    // Leads the view through the inn's door, into a match.
    void LeadIn();
    // The lamp lights up from dark after so many seconds, and goes out without delay.
    void PlayGlyphInAnimation(float delay);
    void PlayGlyphOutAnimation();
    // One that still burns goes on from there, without the delay.
    void RelightLamp(float delay);

private:
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    Ref<Label> _label;
    // May be none.
    Ref<Image> _backgroundImage;
    Ref<ProgressBar> _progressBar;
    Ref<SceneObject> _inn;
    Ref<SoundSource> _night;
    Ref<Afterglow> _afterglow;
    Ref<SceneObject> _foreground;
    Ref<CanvasGroup> _lamp;
};
