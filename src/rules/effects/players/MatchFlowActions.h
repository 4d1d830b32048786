#pragma once

#include "config/cards/Deck.h"
#include "config/effects/TriggeredEffect.h"
#include "config/match/GameZone.h"
#include "rules/effects/ActionArguments.h"

// End the match, change who a player is, and show things to the players.
namespace PlayerActions {

// Summons a random creature of that cost and subtype for the owner of the acting card; none when there is none, or no
// room for it. It is shown to come from `createAtCard`, if given.
ServerCard* SummonOfCost(const ActionArguments& arguments, int32_t manaCost, CardSubtype subtype,
                         GameZone::Position position, ServerCard* createAtCard);

struct WinGame : IPlayerAction {
    PLAYER_ACTION(WinGame, SpecialGameEnd)
};

struct LoseGame : IPlayerAction {
    PLAYER_ACTION(LoseGame, SpecialGameEnd)
};

struct ChangePlayerInfo : IPlayerAction {
    PLAYER_ACTION(ChangePlayerInfo, ChangePlayerInfo)

    UniqueResourceReference AvatarInfoId;
    UniqueResourceReference NewDeckId;
    DeckDifficulty Difficulty = DeckDifficulty::Normal;
    bool SetNewHp = false;
    ActionValueData NewHp;
};

struct RandomizePlayerAvatar : IPlayerAction {
    PLAYER_ACTION(RandomizePlayerAvatar, ChangePlayerInfo)

    std::vector<UniqueResourceReference> Avatars;
};

// Summons random creatures for a budget of magica.
struct RaiseHorde : IPlayerAction {
    PLAYER_ACTION(RaiseHorde, CreateToken)

    int32_t ManaSpend = 10;
};

// Lets the creatures of both lanes change places.
struct VizozIrov : IPlayerAction {
    PLAYER_ACTION(VizozIrov, ActionMoveCard)
};

struct PlayCustomFx : IPlayerAction {
    PLAYER_ACTION(PlayCustomFx, Invalid)

    bool UseSelectorAsSource = false;
    bool IgnoreWhenOnlyEvent = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    std::vector<Ptr<ICardConditionalExpression>> SourceSelector;
    std::vector<Ptr<ICardConditionalExpression>> TargetSelector;
};

// Shows and hides tutorial pointers.
struct ToggleDoinkers : IPlayerAction {
    PLAYER_ACTION(ToggleDoinkers, Invalid)

    UniqueResourceReference DoinkerIdShow;
    UniqueResourceReference DoinkerIdHide;
};

struct ShowDialogue : IPlayerAction {
    PLAYER_ACTION(ShowDialogue, Invalid)

    UniqueResourceReference DialogueId;
    bool AllowDuplicate = false;
};

}  // namespace PlayerActions
