#pragma once

#include <vector>

#include "base/Math.h"
#include "cards/CardLooks.h"
#include "engine/Component.h"
#include "match/input/choices/ICustomInputController.h"

class Card3D;
class CustomPickWin;

// A choice among cards that stand large in a row in front of the board.
class CardRowChoice : public Component, public ICustomInputController {
    DESCRIBED(CardRowChoice, Component)

public:
    void Open(const CustomQuestion& question) override;
    Ref<LocalizeScrivenTelvo> Prompt() const override;
    void Cleanup() override;
    void HandlePointer(const RawInput& rawInput, float castDepth) override;
    void HandleButton(GamepadBoardInput::ButtonPress button) override;
    void ChooseMarked() override { HandleConfirm(); }
    std::optional<int32_t> GetCustomChoiceIndex() const override { return _choiceIndex; }

    // From left to right.
    const std::vector<Ref<Card3D>>& Cards() const { return CustomCard3Ds; }

protected:
    virtual void Begin() = 0;
    // Gets as many places of the row as were asked for, in rising order.
    virtual void Confirm(const std::vector<int32_t>& places) = 0;

    // Takes the place of the row before, with nothing selected. `offers` are places among the question's cards.
    void ShowRow(const std::vector<int32_t>& offers, size_t numToChoose);

    CustomQuestion _question;
    Ref<CustomPickWin> _window;
    std::optional<int32_t> _choiceIndex;
    // A second click on a selected card takes it back.
    bool _takesBack = true;
    // Of cards that are not selected. With a gamepad only its focus glows.
    CardGlowState _restingGlow = CardGlowState::None;
    CardVisualLayoutType _layout = CardVisualLayoutType::Inspection;

private:
    void Explain(const Ref<Card3D>& card);
    void ToggleCard(int32_t place);
    void HandleConfirm();
    void ShowGlows(std::optional<int32_t> focus, CardGlowState resting = CardGlowState::None);

    float DisplaySpacing = 7;
    float DisplaySpacingMobile = 7.5f;
    float DisplayPositionY = 16;
    float DisplayPositionZ = -1.6f;
    Vector3 DisplayRotation{-10, 0, 0};
    Vector3 DisplayScale{1.5f, 1.5f, 1.5f};

    std::vector<Ref<Card3D>> CustomCard3Ds;
    Ref<Card3D> _explained;
    // Unknown until the pointer is first read: a press may be older than the row.
    std::optional<bool> _isPressMeantForCards;
    // Oldest first.
    std::vector<int32_t> _selected;
    size_t _numToChoose = 1;
    int32_t _focusCardIndex = 0;
};

// One of the offered cards, or two improvements to assemble.
class CustomCardPickController : public CardRowChoice {
    DESCRIBED(CustomCardPickController, CardRowChoice)

    void Begin() override;
    void Confirm(const std::vector<int32_t>& places) override;
};

// One of three bodies, then one of the three abilities that it can have.
class CustomFabricateController : public CardRowChoice {
    DESCRIBED(CustomFabricateController, CardRowChoice)

    void ChooseMarked() override;
    void Begin() override;
    void Confirm(const std::vector<int32_t>& places) override;

    std::optional<int32_t> SelectedPowerIndex;
};
