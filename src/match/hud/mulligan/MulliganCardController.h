#pragma once

#include <string>
#include <vector>

#include "base/Enum.h"
#include "config/match/MatchIds.h"
#include "engine/SceneObject.h"

class BoardState;
class Card3D;

// Named like the triggers of the stage's animator.
ENUM(MulliganVisualState, int32_t, Default, Intro, Minimize, Minimize_Mobile, Maximize, Maximize_Mobile, Redraw_0,
     Redraw_1, Redraw_2, CountOf);

// The stage on which the opening hand is shown. Its animator moves the slots, each on a layer of its own.
class MulliganCardController : public Component {
    DESCRIBED(MulliganCardController, Component)

public:
    void SetCards(BoardState& board, const std::vector<Ref<Card3D>>& cards);
    void ClearAllCards();
    // -1 for a card in no slot.
    int32_t GetCardIndex(CardNetUid card) const;

    // The mark of a card that shall go back.
    void SetSlashActive(CardNetUid card, bool isActive);
    void SetAllSlashActive(bool isActive);
    // Also the lower half of a double card, or none.
    void SetFocusCard(const Ref<Card3D>& focusCard);
    void SetAllCardsAnimating(bool isAnimating);

    // Lies over the cards while something is to be read before them.
    void SetVeil(bool isOn);

    void TriggerState(MulliganVisualState state);
    // All slots are at rest.
    bool IsInDefaultState() const;
    void DiscardCards(const std::vector<CardNetUid>& cards);
    void RemoveCard(const Ref<Card3D>& card);
    void RedrawCard(const Ref<Card3D>& card, int32_t index);
    // Leaves the cards where they are, to the hand.
    void DetachCards();

private:
    void Created() override;
    // A marked card goes back to the deck: it leaves the light, and gets a seal.
    void Mark(size_t slot, bool isMarked);
    void Place(Card3D& card, size_t slot);
    void ShowGlow(size_t slot);
    void Trigger(const std::string& name);
    // Called by the animator: "front,1" shows the face of the card in slot 1, and "back,1" its back.
    void AnimatorSetCardLayout(const std::string& specialCommand);

    Ref<SceneObject> _veil;

    Ref<Animator> AnimatorController;
    std::vector<Ref<SceneObject>> CardHolders;
    std::vector<Ref<SceneObject>> CardSlashes;
    // Sounds that belong to the stage.
    std::vector<Asset<ObjectTemplate>> AudioPrefabs;

    Ref<BoardState> _board;
    std::optional<size_t> _focusedSlot;
    // By slot.
    std::vector<Ref<Card3D>> _cards;
    // The frame in which the animator was last told something.
    int64_t _lastTrigger = -1;
};
