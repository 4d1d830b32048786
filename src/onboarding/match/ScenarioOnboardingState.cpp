/*
 * Decides which hints come and go during a match. Init turns the rules of the scenario into
 * records that show or hide a hint at a client event in a given turn; HandleOnClientEvent
 * activates those that are due, and ReceiveDoinkerData adds records for messages from the host.
 * The hints about the ring and the prophecy are found by looking at the board instead. The turn
 * count kept by OnTurnStart and SetLocalPlayerTurnCount links these paths, so it has to be right
 * before events of a turn arrive. Spectators get no hints.
 */
#include "onboarding/match/ScenarioOnboardingState.h"

#include <ranges>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "match/board/BoardState.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/sequences/BoardConductor.h"
#include "match/session/GameNetworkManager.h"
#include "menu/hints/NewPlayer.h"
#include "rules/effects/NamedRequirements.h"
#include "rules/effects/players/MatchFlowActions.h"
#include "ui/PlatformUtils.h"

namespace {

// 0 for an effect that belongs to no turn.
int32_t TriggerTurnOf(const TriggeredEffect& effect) {
    // If several requirements name a turn, the last one counts.
    int32_t turn = 0;
    for (const Ptr<IPlayerRequirement>& requirement : effect.TriggerPlayerRequirements) {
        auto value = requirement.As<PlayerRequirements::PlayerAttributeValueRequirement>();
        if (value && value->Conditional.AttributeName == AttributeType::TurnCount)
            turn = value->Conditional.Value;
    }
    return turn;
}

std::vector<Ptr<PlayerActions::ToggleDoinkers>> TogglesOf(const TriggeredEffect& triggered) {
    std::vector<Ptr<PlayerActions::ToggleDoinkers>> toggles;
    for (const Ptr<Effect>& effect : triggered.EffectGroup.Effects) {
        for (const PlayerEffectAction& action : effect->PlayerActions) {
            if (auto toggle = action.Action.As<PlayerActions::ToggleDoinkers>())
                toggles.push_back(toggle);
        }
    }
    return toggles;
}

// Cannot do what a hint asks for, so the hint would stay on the board.
bool IsWatcher() {
    return GameNetworkManager::Instance()->IsSpectating();
}

constexpr const char* RingHint_ = "magica_ring";
constexpr const char* ProphecyHint_ = "prophecy";
// The same hint about a card of the opponent, who may play it before anybody has read that.
constexpr const char* OpponentsProphecy_ = "opponents_prophecy";

bool IsNewTo(const char* hint) {
    // While the player's flags are unknown, nobody counts as new, so no hint comes too early.
    return NewPlayer::IsKnown() && !NewPlayer::IsOnboardingComplete() && !DoinkerManager::IsLearnt(hint);
}

UniqueResourceReference ReferenceTo(const char* hint) {
    return {UniqueResourceId::FromName(hint).Id};
}

bool WouldRingPayForACard(const BoardState& board) {
    const CcgRpc::CardCommandList* list = board.CommandOffer.CommandList();
    auto avatar = board.FindLane<PlayerInfoController>(GameZoneName::AvatarBoard, PlayerControllerType::Player);
    auto hand = board.FindLane(GameZoneName::Hand, PlayerControllerType::Player);
    // Without an offer of commands, during the mulligan or while the player has to wait, the ring
    // is no help.
    const bool mayAct = list && !list->is_mulligan_phase() && board.CommandOffer.CanPlayerTakeAction();
    return mayAct && avatar && hand && std::ranges::any_of(hand->AllCards(), [&](const Ref<Card3D>& card) {
               // The card has to be exactly one short: with 3 AP a card for 4 counts, one for 3
               // needs no help, and one for 5 stays out of reach.
               return card->ClientCard->GetAttributeValue(AttributeType::ManaCost) == avatar->GetAP() + 1;
           });
}

}  // namespace

DESCRIBE(ScenarioOnboardingState, _boardConductor);

BoardState& ScenarioOnboardingState::Board() const {
    return *_boardConductor->BoardState;
}

// --- The scenario ---

void ScenarioOnboardingState::Init(const BoardState& board) {
    _scenario = GameManager::Instance().FindScenario(board.ScenarioId());
    if (!_scenario)
        return;
    // Ends the hints while their records still exist. The ring hint points to one of these
    // records, so it is dropped along with them.
    EndAllHints();
    _doinkerStateDatas.clear();
    _receivedMessages.clear();
    _ringHint = nullptr;
    int32_t id = 0;
    for (const Ptr<DoinkerClientEventData>& rule : _scenario->DoinkerClientEvents)
        AddRecords(*rule, ++id);
    // Needs the records of the rules, so it runs after that loop.
    for (const Ptr<TriggeredEffect>& effect : _scenario->TriggeredEffects)
        KeepWhatEffectHides(*effect);
    // A second Init would otherwise leave two routines loading at once.
    _loadingVoices.Stop();
    _loadingVoices = StartRoutine(LoadVoices());
}

// One rule may give two records with the same id. If rule 1 shows A in turn 2, and rule 2 hides A
// and shows B in turn 2, the record of A is marked to stay until it is hidden, and rule 2 adds a
// record that hides A and then one that shows B.
void ScenarioOnboardingState::AddRecords(const DoinkerClientEventData& rule, int32_t id) {
    Ptr<DoinkerData> show = FindDoinker(rule.DoinkerToShow), hide = FindDoinker(rule.DoinkerToHide);
    if (!show && !hide)
        WarnOfUnknown("ScenarioOnboardingState.Init", rule.DoinkerToShow, rule.DoinkerToHide);
    if (hide) {
        // Reaches only records added so far, so a rule that hides a hint has to come after the one
        // that shows it. Once set, the mark is not cleared by a later rule.
        for (const StateData& state : _doinkerStateDatas)
            state->KeepActiveUntilHideTriggered |= state->DoinkerToShow == hide && state->TurnCount == rule.TurnCount;
        AddStateData(nullptr, hide, rule.EventType, rule.TurnCount)->Id = id;
    }
    if (show)
        AddStateData(show, nullptr, rule.EventType, rule.TurnCount)->Id = id;
}

void ScenarioOnboardingState::KeepWhatEffectHides(const TriggeredEffect& effect) {
    const int32_t turn = TriggerTurnOf(effect);
    for (const auto& toggle : TogglesOf(effect)) {
        Ptr<DoinkerData> hide = FindDoinker(toggle->DoinkerIdHide);
        // Records that hide something have no DoinkerToShow, so without the test of hide an
        // unknown hint would match one of them. Only the first match is marked.
        if (auto shown = Lists::FindIf(_doinkerStateDatas, [&](const StateData& state) {
                return hide && state->DoinkerToShow == hide && state->TurnCount == turn;
            }))
            shown->KeepActiveUntilHideTriggered = true;
    }
}

Routine ScenarioOnboardingState::LoadVoices() {
    // Holds the scenario for as long as the routine runs, since Init may replace _scenario between
    // two loads.
    const Ptr<Scenario> scenario = _scenario;
    for (const Ptr<DoinkerClientEventData>& rule : scenario->DoinkerClientEvents)
        co_await LoadDoinkerAudio(FindDoinker(rule->DoinkerToShow));
    for (const Ptr<TriggeredEffect>& effect : scenario->TriggeredEffects) {
        for (const auto& toggle : TogglesOf(*effect))
            co_await LoadDoinkerAudio(FindDoinker(toggle->DoinkerIdShow));
    }
    for (const ClientRestrictionData& restriction : scenario->ClientRestrictions)
        co_await LoadDoinkerAudio(FindDoinker(restriction.DoinkerToShow));
}

// --- What brings hints ---

void ScenarioOnboardingState::HandleOnClientEvent(DoinkerClientEventType event) {
    // Who watches sees the player's cards move, too.
    if (IsWatcher())
        return;
    // HasBeenActivated makes a record answer its event once, until TakeBackClientEvent clears it.
    for (const StateData& state : _doinkerStateDatas) {
        if (state->ClientEventType == event && IsDue(state->TurnCount) && !state->HasBeenActivated)
            Activate(state);
    }
}

void ScenarioOnboardingState::TakeBackClientEvent(DoinkerClientEventType event) {
    auto isMeant = [&](const StateData& state) { return state->ClientEventType == event && IsDue(state->TurnCount); };
    // If none of the event's hints is still active, there is nothing to take back.
    if (std::ranges::none_of(_doinkerStateDatas, [&](const auto& state) { return isMeant(state) && state->IsActive; }))
        return;
    // Several hints may share an arrow, and all of them end with it.
    for (const StateData& state : _doinkerStateDatas | std::views::filter(isMeant)) {
        Deactivate(*state);
        state->HasBeenActivated = false;
    }
    // A separate pass, so that nothing returns before the hints of the event have ended. If the
    // event hid A and showed B, B ends above and A comes back here. The test of DoinkerToShow
    // keeps a record without one from matching a record that hides nothing.
    for (const StateData& state : _doinkerStateDatas | std::views::filter(isMeant)) {
        if (auto before = Lists::FindIf(_doinkerStateDatas, [&](const StateData& other) {
                return other->DoinkerToShow && other->DoinkerToShow == state->DoinkerToHide;
            }))
            Activate(before);
    }
}

void ScenarioOnboardingState::ReceiveDoinkerData(UniqueResourceReference show, UniqueResourceReference hide) {
    if (IsWatcher())
        return;
    Ptr<DoinkerData> toShow = FindDoinker(show), toHide = FindDoinker(hide);
    if (!toShow && !toHide)
        return WarnOfUnknown("ScenarioOnboardingState.ReceiveDoinkerData", show, hide);
    // The same pair of show and hide is taken once, until Init clears the list.
    if (!_receivedMessages.emplace(show.resourceId, hide.resourceId).second)
        return;
    // Gives both records of a message one id made from its pair: show 5 and hide 9 give 1 ^ 5 ^ 9
    // = 13.
    const int32_t id = 1 ^ show.resourceId ^ hide.resourceId;
    if (toHide) {
        // The old hint is hidden before the new one comes. The record carries no event and takes
        // effect at once.
        StateData state = AddStateData(nullptr, toHide, DoinkerClientEventType::None, _turnCount);
        state->Id = id;
        Activate(state);
    }
    // The host's messages wait for the animations, and a quick player may have ended the turn by then.
    const bool isTooLate = std::ranges::any_of(_doinkerStateDatas, [&](const StateData& end) {
        // If the end of turn 2 was to hide this hint and has already done so, a message that still
        // arrives in turn 2 is dropped, since nothing would remove the hint any more.
        return end->ClientEventType == DoinkerClientEventType::EndTurnButtonPressed && end->DoinkerToHide == toShow &&
               end->HasBeenActivated && IsDue(end->TurnCount);
    });
    if (!toShow || isTooLate)
        return;
    StateData state = AddStateData(toShow, nullptr, DoinkerClientEventType::None, _turnCount);
    state->Id = id;
    // The hint may wait to be hidden only if a record that hides it has yet to fire.
    state->KeepActiveUntilHideTriggered = std::ranges::any_of(_doinkerStateDatas, [&](const StateData& other) {
        return other->DoinkerToHide == toShow && !other->HasBeenActivated;
    });
    Activate(state);
}

bool ScenarioOnboardingState::HasConfirmBoxVisible() const {
    return std::ranges::any_of(_doinkerStateDatas, [](const StateData& state) {
        return state->IsActive && state->TextBoxStyle() == TutorialTextBoxStyle::Confirm;
    });
}

static int32_t IdOf(const Ptr<DoinkerData>& doinker) {
    return doinker ? doinker->ResourceId.Id : UniqueResourceId::InvalidResourceId_;
}

void ScenarioOnboardingState::OnActivated(const DoinkerStateData& state) const {
    Log::Info(Format(
        ">>>DoinkerStateData ACTIVATE! _turnCount:{0}, stateData.Id:{1}, {2}:{3}, keepActiveUntilTriggerd:{4}",
        _turnCount, state.Id, state.DoinkerToShow ? "showDoinkerId" : "hideDoinkerId",
        IdOf(state.DoinkerToShow ? state.DoinkerToShow : state.DoinkerToHide), state.KeepActiveUntilHideTriggered));
}

void ScenarioOnboardingState::OnEnded(DoinkerStateData& state) {
    Log::Info(
        Format(">>>DoinkerStateData DEACTIVATE! _turnCount:{0}, stateData.Id:{1}, showDoinkerId:{2}, hideDoinkerId:{3}",
               _turnCount, state.Id, IdOf(state.DoinkerToShow), IdOf(state.DoinkerToHide)));
    // 0 stands for no card. If the player has inspected another card since, that preview stays
    // open.
    if (state.InspectionCardNetUid != 0 && state.InspectionCardNetUid == Board().LastInspectionID)
        _boardConductor->ClearCardPreview(true);
}

// A rule without an event names a hint that comes in its own time, and only to who is new to it.
bool ScenarioOnboardingState::MayTeach(const char* hint) const {
    auto isNamed = [hint](const Ptr<DoinkerClientEventData>& rule) {
        return rule->EventType == DoinkerClientEventType::None && rule->DoinkerToShow == ReferenceTo(hint);
    };
    return _scenario && std::ranges::any_of(_scenario->DoinkerClientEvents, isNamed) && !IsWatcher() && IsNewTo(hint);
}

// Where it would first pay for a card.
void ScenarioOnboardingState::TeachRing() {
    // A single call may end the hint that is up and then look for a reason to show a new one;
    // _ringHint carries the record from call to call.
    const bool isOwnTurn = Board().IsLocalPlayersTurn();
    const bool canUse = isOwnTurn && Board().Board3DUI->CanUseRing();
    if (_ringHint && !canUse) {
        // The hint ends within the player's own turn only when the ring was used. Otherwise it comes again.
        if (isOwnTurn)
            SetLearnt(RingHint_);
        // The member is emptied before the hint ends, so whatever the ending sets off no longer
        // finds a ring hint.
        Deactivate(*std::exchange(_ringHint, nullptr));
    }
    // Waits for a board without other hints. When the opponent's turn begins, the hint goes
    // without being marked as learnt, so it may pass this test again later.
    if (!canUse || _ringHint || HasAnyVisibleDoinkers() || !WouldRingPayForACard(Board()) || !MayTeach(RingHint_))
        return;
    _ringHint = AddStateData(FindDoinker(ReferenceTo(RingHint_)), nullptr, DoinkerClientEventType::None, _turnCount);
    // On phones it has no place beside the creatures, so it goes with the next press.
    _ringHint->KeepActiveUntilHideTriggered = !PlatformUtils::IsMobileLayout();
    Activate(_ringHint);
}

// Explains the first card that either player may play for free, which would come as a surprise.
void ScenarioOnboardingState::TeachProphecy() {
    auto isOpen = [this](PlayerControllerType side) {
        const Ref<IClientGameZone> drawn = Board().FindLane(GameZoneName::Prophecy, side);
        return drawn && drawn->GetCardCount() > 0;
    };
    // The player's own card goes first if both sides have one.
    const bool isOwn = isOpen(PlayerControllerType::Player);
    if (!(isOwn || isOpen(PlayerControllerType::Opponent)) || HasAnyVisibleDoinkers() || !MayTeach(ProphecyHint_) ||
        !(isOwn || IsNewTo(OpponentsProphecy_)))
        return;
    // Each side has its own mark. A card of the opponent marks only OpponentsProphecy_, so the
    // hint comes once more for the first card of the player's own; after that MayTeach refuses
    // both.
    SetLearnt(isOwn ? ProphecyHint_ : OpponentsProphecy_);
    Activate(AddStateData(FindDoinker(ReferenceTo(ProphecyHint_)), nullptr, DoinkerClientEventType::None, _turnCount));
}

void ScenarioOnboardingState::FinishClientEvent(DoinkerClientEventType event) {
    // Goes by the event alone, whatever the turn, and unlike TakeBackClientEvent it brings back
    // nothing that those hints had hidden.
    DeactivateAll([event](const DoinkerStateData& state) { return state.ClientEventType == event; });
}

// --- Turns ---

void ScenarioOnboardingState::OnTurnStart(PlayerControllerType player) {
    // Unless SetLocalPlayerTurnCount has settled it, whoever starts a turn first counts as the
    // first player.
    if (!_firstPlayerType)
        _firstPlayerType = player;
    // The count rises with the first player's turns, so both players share a number: starts by A,
    // B and A add 1, 0 and 1. A turn that was already included when the count was set by hand is
    // not added again.
    if (player == _firstPlayerType && player != _lastManualSetTurnCountPlayerType)
        _turnCount++;
    _lastManualSetTurnCountPlayerType.reset();
}

// The first player is a turn ahead during their own turns, and level during those of the other.
void ScenarioOnboardingState::SetLocalPlayerTurnCount(int32_t turnCount, int32_t opponentsTurnCount,
                                                      bool isLocalPlayerTurn) {
    using enum PlayerControllerType;
    // Before the first turn there is nothing to derive, and OnTurnStart finds out who is first.
    if (turnCount == 0 && opponentsTurnCount == 0)
        return;
    _turnCount = std::max(turnCount, opponentsTurnCount);
    // With 3 against 2 the local player is first. With 3 against 3 the one whose turn it is comes
    // second, so during the local player's turn the opponent is first.
    const bool isLocalFirst = turnCount == opponentsTurnCount ? !isLocalPlayerTurn : turnCount > opponentsTurnCount;
    _firstPlayerType = isLocalFirst ? Player : Opponent;
    // After counts of 3 and 2 in the local player's turn, a start reported for that same turn
    // leaves 3, the opponent's start leaves it too, and the local player's next one makes it 4.
    _lastManualSetTurnCountPlayerType = isLocalPlayerTurn ? Player : Opponent;
}
