#pragma once

#include <optional>
#include <string>

#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

// Rolls the credits once, and goes.
class CreditsWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(CreditsWin, Component)

public:
    NESTED_ENUM(CreditType, int32_t, None, Group, Title, Name);
    struct LineDisplayData {
        CreditType Type = CreditType::None;
        std::string Text;
    };

    void Hide();
    bool HandleEscape() override;

private:
    void Created() override;
    void Disabled() override { _loadingScreen.reset(); }
    void FirstFrame() override { StartRoutine(ShowCredits()); }

    Routine ShowCredits();
    void AddLine(const LineDisplayData& line);
    void Roll();
    void RollTo(float position);

    // How many seconds pass for the height of one line.
    float ScrollSpeed = 10;
    Ref<Button> _hideBtn;
    Ref<ScrollView> _scrollRect;
    // Who takes the bow, and what then rains down on them.
    Ref<Animator> _company;
    Ref<SceneObject> _paper;

    // The first three lines of the view, from which all others are copied.
    Ref<SceneObject> _groupTemplate;
    Ref<SceneObject> _titleTemplate;
    Ref<SceneObject> _nameTemplate;
    bool _hasBowed = false;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
