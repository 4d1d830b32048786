/*
 * Decides whether an attempt to end the turn, to start a targeting drag or to attack goes through
 * in a match with a scenario. The three Try methods pack their arguments into an Attempt and hand
 * it to Allows, which walks the scenario's restrictions and refuses at the first one that is due
 * and not met. A refusal puts up the text box and the voice of the restriction's hint, and a
 * routine hides that box after a short wait. The helpers at the top only read the board and the
 * command list.
 */
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/protocol/CardCommand.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/match/ScenarioOnboardingState.h"

namespace {

using enum PlayerControllerType;

constexpr float DefaultRestrictionDoinkerDuration_ = 2;

// Compares printed costs with what the player can pay; whether there is a place for the card doesn't matter.
bool CanAffordACard(const BoardState& board) {
    // A missing avatar or hand counts as nothing to pay for, so HandExhausted then lets the turn
    // end. With 3 AP, cards that cost 4 and 5 give false, while one card of cost 3 gives true.
    auto avatar = board.FindLane<PlayerInfoController>(GameZoneName::AvatarBoard, Player);
    auto hand = board.FindLane(GameZoneName::Hand, Player);
    return avatar && hand && std::ranges::any_of(hand->AllCards(), [&](const Ref<Card3D>& card) {
               return card->ClientCard->GetBaseAttributeValue(AttributeType::ManaCost) <= avatar->GetAP();
           });
}

bool CanAttack(const CcgRpc::CardCommandList& commands) {
    return std::ranges::any_of(commands.valid_commands(), [](const CcgRpc::CardCommandState& command) {
        return CardCommandStateUtilities::LogicalAnd(&command, CardCommand::Attack) != 0;
    });
}

bool FacesOpenCreature(const BoardState& board, const Ref<Card3D>& attacker) {
    auto own = board.FindGameZoneWithCard(attacker);
    // An attacker outside the creature lanes faces nobody, so OnlyAttackCreature doesn't hold it
    // back.
    if (!own || own->GameZoneName() != GameZoneName::CreatureBoard)
        return false;
    auto facing = board.FindLane(GameZoneName::CreatureBoard, Opponent, own->ClientGameZonePosition());
    return facing && std::ranges::any_of(facing->AllCards(), [](const Ref<Card3D>& card) {
               // Either attribute at 1 or more takes the creature out of the count. A lane that
               // holds only such creatures leaves the player free to choose another target.
               return card->ClientCard->GetAttributeValue(AttributeType::Cover) < 1 &&
                      card->ClientCard->GetAttributeValue(AttributeType::CannotBeAttacked) < 1;
           });
}

}  // namespace

bool ScenarioOnboardingState::TryEndTurnButtonPress(const CcgRpc::CardCommandList& commands) {
    return Allows({DoinkerClientEventType::AttemptEndTurnButtonPress, commands});
}

bool ScenarioOnboardingState::TryBoardStartTargetingDrag(const CcgRpc::CardCommandList& commands) {
    return Allows({DoinkerClientEventType::AttemptBoardStartTargetingDrag, commands});
}

bool ScenarioOnboardingState::TryAttackCard(const CcgRpc::CardCommandList& commands, Ref<Card3D> attacker,
                                            Ref<Card3D> target) {
    return Allows({DoinkerClientEventType::AttemptAttackCard, commands, attacker, target});
}

bool ScenarioOnboardingState::Allows(const Attempt& attempt) {
    if (!_scenario)
        return true;
    for (const ClientRestrictionData& restriction : _scenario->ClientRestrictions) {
        // A restriction with a turn count below 1 holds in every turn; one with 2 holds only while
        // _turnCount is 2.
        if (restriction.EventType != attempt.Event || !IsDue(restriction.TurnCount) ||
            AreRestrictionRequirementsMet(restriction.RequirementType, attempt))
            continue;
        // The refusal stands even if the hint isn't found; only the explanation is missing then.
        if (Ptr<DoinkerData> doinker = FindDoinker(restriction.DoinkerToShow))
            Explain(*doinker);
        return false;
    }
    return true;
}

bool ScenarioOnboardingState::AreRestrictionRequirementsMet(ClientRestrictionRequirement requirement,
                                                            const Attempt& attempt) const {
    // An attempt without a target passes as well aimed.
    auto isAimedAt = [&](CardSubtype kind) {
        return !attempt.Target || attempt.Target->ClientCard->HasCardSubtype(kind);
    };
    switch (requirement) {
        case ClientRestrictionRequirement::HandExhausted:
            return !CanAffordACard(Board());
        case ClientRestrictionRequirement::BoardAttacksExhausted:
            return !CanAttack(attempt.Commands);
        case ClientRestrictionRequirement::OnlyAttackCreature:
            // Refuses only if the attacker is known, the target isn't a creature and an open
            // creature stands opposite.
            return !attempt.Attacker || isAimedAt(CardSubtype::Creature) ||
                   !FacesOpenCreature(Board(), attempt.Attacker);
        case ClientRestrictionRequirement::OnlyAttackAvatar:
            return isAimedAt(CardSubtype::Avatar);
        default:
            // A requirement that isn't handled here lets the attempt pass, so it can't block the
            // player for the whole match.
            Log::Warning(Format("AreRestrictionRequirementsMet() restrictionData has unsupported RequirementType:{0}",
                                requirement));
            return true;
    }
}

void ScenarioOnboardingState::Explain(const DoinkerData& doinker) {
    if (Ref<TutorialTextBox> box = ShowTextBox(doinker))
        StartRoutine(HideExplanation(box));
    PlayVoice(doinker);
}

Routine ScenarioOnboardingState::HideExplanation(Ref<TutorialTextBox> box) {
    co_await WaitSeconds(DefaultRestrictionDoinkerDuration_);
    // The box may be gone after the wait. Hiding it by its id leaves another box that has come up
    // meanwhile alone.
    if (box)
        TutorialTextBoxManager::Instance()->HideTextBoxByInstanceId(box->Object().Id());
}
