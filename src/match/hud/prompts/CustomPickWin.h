#pragma once

#include <string>

#include "base/Math.h"
#include "engine/SceneObject.h"

class LocalizeScrivenTelvo;
class MinimizeToggle;

// The frame of a choice among cards or costs: title, prompt and the button that confirms. It dims the board and keeps
// the pointer from it, unless it is put aside.
class CustomPickWin : public Component {
    DESCRIBED(CustomPickWin, Component)

public:
    Event<> OnConfirmPressed;
    Event<bool> OnMinimizeChange;

    // Empty = no title.
    void SetHeaderKey(const std::string& key);
    void SetPromptKey(const std::string& key);
    Ref<LocalizeScrivenTelvo> Prompt() const { return WindowText; }
    void SetConfirmKey(const std::string& key);
    void UpdateUi(bool validChoice);
    bool IsMinimized() const;
    // Whether a press there is for the offered cards, which stand behind the window.
    bool LeadsToCards(Vector2 press) const;

private:
    void Created() override;
    void Destroyed() override;
    void HandleOnMinimize(bool isMinimized);

    Ref<SceneObject> Contents;
    Ref<SceneObject> HeaderTextParent;
    Ref<LocalizeScrivenTelvo> HeaderText;
    Ref<LocalizeScrivenTelvo> WindowText;
    Ref<LocalizeScrivenTelvo> ConfirmText;
    Ref<Button> ConfirmButton;
    Ref<::MinimizeToggle> MinimizeToggle;
    // Lies in the world, between the board and the offered cards: the UI is drawn over both.
    Asset<ObjectTemplate> ShadePrefab;

    Ref<SceneObject> _shade;
};
