#pragma once

#include <optional>
#include <set>

#include "match/protocol/Messages.h"
#include "match/session/PlayerControllerType.h"
#include "menu/hints/DoinkerManager.h"

class BoardConductor;
class BoardState;
class Card3D;
struct Scenario;
struct TriggeredEffect;

// The teacher in a match: shows the hints that the scenario and the host ask for, and refuses what the scenario does
// not allow yet. Idle without a scenario.
class ScenarioOnboardingState : public DoinkerManager {
    DESCRIBED(ScenarioOnboardingState, DoinkerManager)

public:
    // None outside of a match.
    static Ref<ScenarioOnboardingState> Instance() { return _instance; }

    // ---- ScenarioOnboardingState.cpp ----

    void Init(const BoardState& board);
    // A message counts once in a match.
    void ReceiveDoinkerData(UniqueResourceReference show, UniqueResourceReference hide);
    // A hint that the player has to confirm is up, or waits behind an open window.
    bool HasConfirmBoxVisible() const;
    // Each rule fires once.
    void HandleOnClientEvent(DoinkerClientEventType event);
    // The player has begun something and left it: the hint for it gives way to the one before, and may come again.
    void TakeBackClientEvent(DoinkerClientEventType event);
    // The player has done what the hints of the event ask for. The host tells so only after the animations.
    void FinishClientEvent(DoinkerClientEventType event);
    void EndAllHints() {
        DeactivateAll([](const auto&) { return true; });
    }

    // The first turns of both players have the count 1, their second ones 2.
    void OnTurnStart(PlayerControllerType player);
    // Tells, after a return to the match, how many turns each player has begun.
    void SetLocalPlayerTurnCount(int32_t turnCount, int32_t opponentsTurnCount, bool isLocalPlayerTurn);

    // ---- ScenarioOnboardingStateRestrictions.cpp: a refusal explains itself ----

    bool TryEndTurnButtonPress(const CcgRpc::CardCommandList& commands);
    bool TryBoardStartTargetingDrag(const CcgRpc::CardCommandList& commands);
    bool TryAttackCard(const CcgRpc::CardCommandList& commands, Ref<Card3D> attacker, Ref<Card3D> target);

private:
    struct Attempt {
        DoinkerClientEventType Event;
        const CcgRpc::CardCommandList& Commands;
        Ref<Card3D> Attacker = {};
        Ref<Card3D> Target = {};
    };

    void Created() override { _instance = this; }
    BoardState& Board() const;
    bool IsDue(int32_t turnCount) const { return turnCount < 1 || turnCount == _turnCount; }
    void AddRecords(const DoinkerClientEventData& rule, int32_t id);
    void KeepWhatEffectHides(const TriggeredEffect& effect);
    Routine LoadVoices();
    bool MayTeach(const char* hint) const;
    void TeachRing();
    void TeachProphecy();
    void OnActivated(const DoinkerStateData& state) const override;
    void OnEnded(DoinkerStateData& state) override;

    // ---- ScenarioOnboardingStateTargets.cpp ----
    bool MayAppear() const override;
    void ShowArrows(DoinkerStateData& state) override;
    void ShowInspection(DoinkerStateData& state);
    void EachFrame() override;
    void OnShown(DoinkerStateData& state, const Ref<TutorialTextBox>& box) override;

    // ---- ScenarioOnboardingStateRestrictions.cpp ----
    bool Allows(const Attempt& attempt);
    bool AreRestrictionRequirementsMet(ClientRestrictionRequirement requirement, const Attempt& attempt) const;
    void Explain(const DoinkerData& doinker);
    Routine HideExplanation(Ref<TutorialTextBox> box);

    inline static Ref<ScenarioOnboardingState> _instance;

    Ref<BoardConductor> _boardConductor;

    Ptr<Scenario> _scenario;
    RoutineHandle _loadingVoices;
    // Ids of the hints to show and to hide.
    std::set<std::pair<int32_t, int32_t>> _receivedMessages;
    int32_t _turnCount = 0;
    std::optional<PlayerControllerType> _firstPlayerType;
    // The player whose present turn is counted already.
    std::optional<PlayerControllerType> _lastManualSetTurnCountPlayerType;
    StateData _ringHint;
};
