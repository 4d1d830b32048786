/*
 * Frames a choice with a title, a prompt and a confirm button, and lets the player put it aside.
 * The owner sets the texts, calls UpdateUi when the choice becomes valid or invalid, and listens
 * to the two events. The contents fade when the toggle changes, while the shade, a separate object
 * that this window creates and destroys, switches at once.
 */
#include "match/hud/prompts/CustomPickWin.h"

#include "engine/Bound.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "match/hud/prompts/MinimizeToggle.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(CustomPickWin, Contents, HeaderTextParent, HeaderText, WindowText, ConfirmText, ConfirmButton, MinimizeToggle,
         ShadePrefab);

void CustomPickWin::Created() {
    ConfirmButton->OnClick.Add(this, [this] { OnConfirmPressed(); });
    MinimizeToggle->OnMinimizeChange.Add(this, &CustomPickWin::HandleOnMinimize);
    _shade = SceneObject::Copy(ShadePrefab);
    // Confirm starts hidden, until the owner reports a valid choice.
    UpdateUi(false);
    AnimationUtils::PlayFadeInAnimation(*Contents, {.DisableInteract = false});
}

void CustomPickWin::Destroyed() {
    SceneObject::Destroy(_shade);
}

void CustomPickWin::SetHeaderKey(const std::string& key) {
    HeaderTextParent->SetActive(!key.empty());
    HeaderText->SetKey(key);
}

void CustomPickWin::SetPromptKey(const std::string& key) {
    WindowText->SetKey(key);
}

void CustomPickWin::SetConfirmKey(const std::string& key) {
    ConfirmText->SetKey(key);
}

void CustomPickWin::UpdateUi(bool validChoice) {
    ConfirmButton->Object().SetActive(validChoice);
}

bool CustomPickWin::IsMinimized() const {
    return MinimizeToggle->IsMinimized();
}

// True only when the topmost hit is the contents object itself; a press on a button within it
// gives another object and so false.
bool CustomPickWin::LeadsToCards(Vector2 press) const {
    return Pointer::HitAt(press).Object == Contents;
}

void CustomPickWin::HandleOnMinimize(bool isMinimized) {
    // The toggle is locked until the fade completes, so that a quick second press can't start the
    // opposite fade over a running one.
    MinimizeToggle->SetInteractable(false);
    const AnimationUtils::Options fade{.CompleteCallback =
                                           Bound(this, [this] { MinimizeToggle->SetInteractable(true); })};
    if (isMinimized)
        AnimationUtils::PlayFadeOutAnimation(*Contents, fade);
    else
        AnimationUtils::PlayFadeInAnimation(*Contents, fade);
    _shade->SetActive(!isMinimized);
    OnMinimizeChange(isMinimized);
}
