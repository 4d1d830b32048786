#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "cards/Card3D.h"
#include "match/board/BoardState.h"
#include "match/sequences/BoardConductor.h"
#include "match/sequences/SequenceUtils.h"
#include "match/session/GameNetworkManager.h"

class BoardMessageTranslator;
class CustomCommandController;

// What the pointer and the gamepad share: the list of commands that the host offers, the one way to answer it, and the
// way back to a board at rest.
class BoardInput {
public:
    struct IdleOptions {
        // All glows are worked out anew, also when the board takes them to be right.
        bool RenewsGlows = false;
        bool KeepsPreview = false;
    };

    BoardInput(BoardConductor& conductor, CustomCommandController& choices, BoardMessageTranslator& translator);

    BoardConductor& Conductor() const { return *_conductor; }
    BoardState& Board() const { return *_conductor->BoardState; }
    MatchUI& Hud() const;
    CustomCommandController& Choices() const { return *_choices; }
    Ref<Card3D> FindCard(CardNetUid card) const;

    // ---- The list ----

    const CommandOffer& Offer() const { return Board().CommandOffer; }
    const CcgRpc::CardCommandList* List() const { return Offer().CommandList(); }

    // Null for a card that can do nothing. `StateOf` then answers a state without commands.
    const CcgRpc::CardCommandState* FindState(CardNetUid card) const;
    const CcgRpc::CardCommandState& StateOf(CardNetUid card) const;
    bool IsValidCardCommand(CardCommand commands) const;
    bool IsWaitingOnMulliganDecision() const { return List() && List()->is_mulligan_phase(); }
    bool CanLocalPlayerTakeAction() const;

    void InvalidateCommandList();

    // Answers the list with an operation of the session and gives it up, so that no second answer can follow.
    template <class... Parameters, class... Arguments>
    void Decide(void (GameNetworkManager::*answer)(int32_t, Parameters...), Arguments... arguments) {
        if (!List())
            return;
        (*GameNetworkManager::Instance().*answer)(List()->list_uid(), arguments...);
        InvalidateCommandList();
    }
    // The card speaks as it acts.
    void ActivateAbilityNoTarget(const Ref<Card3D>& card);
    // Unless the tutorial wants another attack.
    void AttackCard(CardNetUid attacker, CardNetUid target);
    // With what was chosen in the open window; nothing while there is no choice.
    void AnswerCustomChoice();
    // False when the tutorial wants something else first.
    bool TryEndTurnButtonPress() const;
    void Action_EndTurn();

    // ---- What both kinds of input show ----

    void SetUiToIdleState(IdleOptions options);
    void SetUiToIdleState() { SetUiToIdleState({}); }
    // Takes away the arc, the dragged card and the lanes' glows.
    void EndDragVisuals() const;
    void PlayAttackVoice(const Ref<Card3D>& card) const;
    void ToggleGraveyardList(PlayerControllerType side) const;
    // Not against the computer, which says nothing that could be muted.
    void ToggleMuteChoice() const;
    // Describes the card, which may be none, as the offered commands have it.
    CardPreviewRequest PreviewOf(const Ref<Card3D>& card) const;

    // On which side of the asking card the question leaves its targets free.
    CardRelativeEdgePosition SideForPrompt(const CcgRpc::CardCommandState& state) const;
    // Spectators read who chooses, and get no button.
    void ShowTargetPrompt(const CcgRpc::CardCommandState& state, CardNetUid source,
                          std::function<void()> onDecline) const;
    void ShowBetrayPrompt(const CcgRpc::CardCommandState& state, std::function<void()> onDecline) const;
    void StartDiscard(const Ref<Card3D>& card, ClientGameZonePosition lane) const;

    // A creature that still needs its target enters the lane at once. It goes back unless it is played.
    void PredictPlay(const Card3D& card, int32_t laneIndex, int32_t positionIndex);
    void ForgetPredictedPlay() { _predictedPlay.reset(); }

    // ---- Which cards can be pointed at ----

    static bool IsSpectating() { return GameNetworkManager::Instance()->IsSpectating(); }
    static bool BelongsToLocalPlayer(const Card3D& card);
    // `None` for no card.
    static GameZoneName ZoneOf(const Ref<Card3D>& card);
    static bool IsHandTypeZone(GameZoneName zone);
    static bool HandFocus_IsValidFocusCard(const Ref<Card3D>& card);
    static bool BoardFocus_IsValidFocusCard(const Ref<Card3D>& card, bool ownedByLocalPlayer);
    static bool SupportFocus_IsValidFocusCard(const Ref<Card3D>& card, bool ownedByLocalPlayer);

private:
    struct PredictedPlay {
        CardNetUid Card;
        GameZoneName FromZone;
        int32_t FromIndex;
    };

    static Routine TakeBack(Ref<BoardConductor> conductor, PredictedPlay play);

    Ref<BoardConductor> _conductor;
    Ref<CustomCommandController> _choices;
    Ref<BoardMessageTranslator> _translator;

    std::optional<PredictedPlay> _predictedPlay;
    SequenceUtils::ExclusiveVO ExclusiveAttackVOList = std::make_shared<std::vector<CardNetUid>>();
};
