#pragma once

#include <optional>
#include <string>

#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

class Button;
class Label;
class ScrollView;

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
    void Enabled() override;
    void Disabled() override;
    void FirstFrame() override;

    Routine ShowCredits();
    void AddLine(const LineDisplayData& line);
    void Roll();
    void AskForLoadingScreen(bool isWanted);

    // In seconds for the height of a line.
    float ScrollSpeed = 10;
    Ref<Button> _hideBtn;
    Ref<ScrollView> _scrollRect;

    Ref<Label> _groupTemplate;
    Ref<Label> _titleTemplate;
    Ref<Label> _nameTemplate;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
