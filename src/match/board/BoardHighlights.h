#pragma once

#include <vector>

#include "config/match/MatchIds.h"
#include "engine/Event.h"
#include "match/protocol/Messages.h"

class BoardState;

// The glows of the cards: what can act, and what a held card can reach.
class BoardHighlights {
public:
    enum class HighlightType {
        Usable,
        PlayTargets,
        AttackTargets,
        AbilityTargets,
        EquipTargets,
        LaneTargets,
        EquipAndLaneTargets,
        CardAndLaneTargets,
        HandTarget,
        UsableHover,
        TargetHover,
        TargetHoverInvalid,
        GamepadSelectedCard,
        // Leaves all glows as they are.
        None,
    };

    explicit BoardHighlights(BoardState& board);

    // Raised in place of the usual glows while a full lane is to lose a card.
    Event<> OnDiscardHighlights;
    // Raised with the commands that the glows show once the player may act. Never for the opening hand.
    Event<const CcgRpc::CardCommandList&> OnCommandsShown;

    void ChangeHighlightState(HighlightType type, CardNetUid source = {}, CardNetUid destination = {});
    // No more changes: the glows stay as they are.
    void DisableCardHighlights() { ChangeHighlightState(HighlightType::None); }
    void HighlightUsableCards() { ChangeHighlightState(HighlightType::Usable); }
    void HighlightPlayTargets(CardNetUid source) { ChangeHighlightState(HighlightType::PlayTargets, source); }
    void HighlightAttackTargets(CardNetUid source) { ChangeHighlightState(HighlightType::AttackTargets, source); }
    void HighlightAbilityTargets(CardNetUid source) { ChangeHighlightState(HighlightType::AbilityTargets, source); }
    void HighlightEquipTargets(CardNetUid source) { ChangeHighlightState(HighlightType::EquipTargets, source); }
    void HighlightLaneTargets(CardNetUid source) { ChangeHighlightState(HighlightType::LaneTargets, source); }
    void HighlightEquipAndLaneTargets(CardNetUid source) {
        ChangeHighlightState(HighlightType::EquipAndLaneTargets, source);
    }
    void HighlightCardAndLaneTargets(CardNetUid source, CardNetUid target) {
        ChangeHighlightState(HighlightType::CardAndLaneTargets, source, target);
    }
    void HighlightUsableHover(CardNetUid source) { ChangeHighlightState(HighlightType::UsableHover, source); }
    void HighlightTargetHover(CardNetUid source, CardNetUid target) {
        ChangeHighlightState(HighlightType::TargetHover, source, target);
    }
    void HighlightTargetHoverInvalid(CardNetUid source, CardNetUid target) {
        ChangeHighlightState(HighlightType::TargetHoverInvalid, source, target);
    }
    void HighlightGamepadSelection(CardNetUid source) {
        ChangeHighlightState(HighlightType::GamepadSelectedCard, source);
    }
    bool AreTargetsShown() const;
    // The player is about to press a card: they point at one of theirs, or aim at a target.
    bool IsPressNear() const { return _highlightState.Type == HighlightType::UsableHover || AreTargetsShown(); }
    // To be called when the offered commands have changed.
    void UpdateCardHighlightData();
    void UpdateFloatingCards(const CcgRpc::FloatingCards& floatingCards);
    void MarkHighlightsDirty() { _highlightState.Dirty = true; }
    // Does nothing while nothing has changed. Else it also dims the glows of all lanes.
    void UpdateHighlightedCards();
    void ClearHalfHandCards();

private:
    // `commands` is none while the player may not act.
    void ShowGlows(const CcgRpc::CardCommandList* commands);

    struct HighlightState {
        HighlightType Type = HighlightType::Usable;
        CardNetUid TargetSource;
        CardNetUid TargetDestination;
        bool Dirty = false;
        bool ForceFloatingTest = false;
        std::vector<int32_t> FloatingCards;
    };

    Ref<BoardState> _board;
    HighlightState _highlightState;
};
