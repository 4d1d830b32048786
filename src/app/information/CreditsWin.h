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
    void Disabled() override;
    void FirstFrame() override;

    Routine ShowCredits();
    void AddLine(const LineDisplayData& line);
    void Roll();
    void RollTo(float place);
    void AskForLoadingScreen(bool isWanted);

    // In seconds for the height of a line.
    float ScrollSpeed = 10;
    Ref<Button> _hideBtn;
    Ref<ScrollView> _scrollRect;

    Ref<Animator> _company;
    Ref<SceneObject> _paper;

    Ref<SceneObject> _groupTemplate;
    Ref<SceneObject> _titleTemplate;
    Ref<SceneObject> _nameTemplate;
    bool _hasBowed = false;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
