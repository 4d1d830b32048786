#include "rules/effects/players/MatchFlowActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(WinGame) {}

DESCRIBE(LoseGame) {}

DESCRIBE(ChangePlayerInfo) {
    FIELD(AvatarInfoId);
    FIELD(NewDeckId);
    FIELD(Difficulty);
    FIELD(SetNewHp);
    FIELD(NewHp);
}

DESCRIBE(RandomizePlayerAvatar) {
    FIELD(Avatars);
}

DESCRIBE(ForcesOfDestruction) {
    FIELD(ManaSpend);
}

DESCRIBE(VizozIrov) {}

DESCRIBE(PlayCustomFx) {
    FIELD(UseSelectorAsSource);
    FIELD(IgnoreWhenOnlyEvent);
    FIELD(SanitizeRule);
    FIELD(SourceSelector);
    FIELD(TargetSelector);
}

DESCRIBE(ToggleDoinkers) {
    FIELD(DoinkerIdShow);
    FIELD(DoinkerIdHide);
}

DESCRIBE(ShowDialogue) {
    FIELD(DialogueId);
    FIELD(AllowDuplicate);
}

void WinGame::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.WinGame.Execute");
}

void LoseGame::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.LoseGame.Execute");
}

void ChangePlayerInfo::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ChangePlayerInfo.Execute");
}

void RandomizePlayerAvatar::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.RandomizePlayerAvatar.Execute");
}

void ForcesOfDestruction::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ForcesOfDestruction.Execute");
}

void VizozIrov::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.VizozIrov.Execute");
}

void PlayCustomFx::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.PlayCustomFx.Execute");
}

void ToggleDoinkers::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ToggleDoinkers.Execute");
}

void ShowDialogue::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ShowDialogue.Execute");
}

}  // namespace PlayerActions
