#pragma once

#include "config/cards/Deck.h"
#include "config/effects/TriggeredEffect.h"
#include "config/match/GameZone.h"
#include "rules/effects/ActionArguments.h"

// End the match, change who a player is, and show things to the players.
namespace PlayerActions {

// A new creature for the owner of the acting card, drawn from all of that cost and subtype. None when there is none, or
// no room for it. It may be shown to come from a card.
ServerCard* SummonOfCost(const ActionArguments& arguments, int32_t manaCost, CardSubtype subtype,
                         GameZone::Position position, ServerCard* createAtCard);

struct WinGame : IPlayerAction {
    DESCRIBED(WinGame, IPlayerAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::SpecialGameEnd; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct LoseGame : IPlayerAction {
    DESCRIBED(LoseGame, IPlayerAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::SpecialGameEnd; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct ChangePlayerInfo : IPlayerAction {
    DESCRIBED(ChangePlayerInfo, IPlayerAction)

    UniqueResourceReference AvatarInfoId;
    UniqueResourceReference NewDeckId;
    DeckDifficulty Difficulty = DeckDifficulty::Normal;
    bool SetNewHp = false;
    ActionValueData NewHp;

    CardFxAction GetFxActionType() const override { return CardFxAction::ChangePlayerInfo; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct RandomizePlayerAvatar : IPlayerAction {
    DESCRIBED(RandomizePlayerAvatar, IPlayerAction)

    std::vector<UniqueResourceReference> Avatars;

    CardFxAction GetFxActionType() const override { return CardFxAction::ChangePlayerInfo; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

// Summons random creatures for a budget of magica.
struct RaiseHorde : IPlayerAction {
    DESCRIBED(RaiseHorde, IPlayerAction)

    int32_t ManaSpend = 10;

    CardFxAction GetFxActionType() const override { return CardFxAction::CreateToken; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

// Lets the creatures of both lanes change places.
struct VizozIrov : IPlayerAction {
    DESCRIBED(VizozIrov, IPlayerAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct PlayCustomFx : IPlayerAction {
    DESCRIBED(PlayCustomFx, IPlayerAction)

    bool UseSelectorAsSource = false;
    bool IgnoreWhenOnlyEvent = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    std::vector<Ptr<ICardConditionalExpression>> SourceSelector;
    std::vector<Ptr<ICardConditionalExpression>> TargetSelector;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

// Shows and hides tutorial pointers.
struct ToggleDoinkers : IPlayerAction {
    DESCRIBED(ToggleDoinkers, IPlayerAction)

    UniqueResourceReference DoinkerIdShow;
    UniqueResourceReference DoinkerIdHide;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct ShowDialogue : IPlayerAction {
    DESCRIBED(ShowDialogue, IPlayerAction)

    UniqueResourceReference DialogueId;
    bool AllowDuplicate = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

}  // namespace PlayerActions
