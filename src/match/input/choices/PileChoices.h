/*
 * Lets a player answer a custom question by picking one card of a pile. The base class holds the
 * running choice: the question, the pile record, the place chosen and whether the player declined.
 * The derived classes differ in FindPile alone, which turns the question into that record. The
 * answer is read back through GetCustomChoiceIndex and IsDeclined.
 */
#pragma once

#include <vector>

#include "cards/ClientCard.h"
#include "config/looks/CardFxDefinition.h"
#include "engine/SceneObject.h"
#include "match/input/choices/ICustomInputController.h"

class LocalizeScrivenTelvo;
class MatchUI;

// A choice of one card of a pile, made in the HUD's list. While the list is closed, the pile shows that it waits.
class PileChoice : public Component, public ICustomInputController {
    DESCRIBED(PileChoice, Component)

public:
    void Open(const CustomQuestion& question) override;
    Ref<LocalizeScrivenTelvo> Prompt() const override { return _titleText; }
    void Cleanup() override;
    void HandleButton(GamepadBoardInput::ButtonPress button) override;
    void ChooseMarked() override;
    // Empty until a card is chosen, so test it before use; 0 is a real answer, the first usable
    // card.
    std::optional<int32_t> GetCustomChoiceIndex() const override { return _selected; }
    bool IsDeclined() const override { return _userCancel; }
    void OnCardPickerClose() override;
    void OnCardPickerToggle() override;

protected:
    struct Pile {
        PlayerControllerType Owner;
        MatchUiFxType NeedActionFx;
        // Just the pointer is kept, so the text must outlive the record, as a string literal does.
        const char* DefaultPromptLocKey;
        std::vector<Ptr<ClientCard>> Cards = {};
        // The answer is a place among these.
        std::vector<int32_t> UsableCardIds = {};
        bool AllowsCancel = false;
    };

    virtual Pile FindPile(const CustomQuestion& question) const = 0;
    static Pile DiscardPile(const CustomQuestion& question, PlayerControllerType owner, const char* promptKey);

private:
    MatchUI& Hud() const;
    void ShrinkForSpectator();
    void OnCardPickerOpen();
    void StopListening();

    Ref<LocalizeScrivenTelvo> _titleText;
    // Tells who chooses; only some windows have it.
    Ref<Label> _playerNameText;

    CustomQuestion _question;
    // The braces zero Owner, NeedActionFx and the prompt key, which have no defaults of their own.
    Pile _pile{};
    std::optional<int32_t> _selected;
    bool _userCancel = false;
};

class CustomTargetCemeteryController : public PileChoice {
    DESCRIBED(CustomTargetCemeteryController, PileChoice)
    Pile FindPile(const CustomQuestion& question) const override;
};

class CustomTargetOpponentCemeteryController : public PileChoice {
    DESCRIBED(CustomTargetOpponentCemeteryController, PileChoice)
    Pile FindPile(const CustomQuestion& question) const override;
};

class CustomTargetDeckController : public PileChoice {
    DESCRIBED(CustomTargetDeckController, PileChoice)
    Pile FindPile(const CustomQuestion& question) const override;
};
