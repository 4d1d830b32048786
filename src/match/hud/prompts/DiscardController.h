#pragma once

#include <vector>

#include "base/Enum.h"
#include "engine/Component.h"
#include "match/protocol/Messages.h"

class Card3D;
class DiscardWin;
class IClientGameZone;

// The choice of which card leaves a full lane for the one that is played. The HUD adds one to its own object.
class DiscardController : public Component {
    DESCRIBED(DiscardController, Component)

public:
    NESTED_ENUM(DiscardChoice, int32_t, None, Discard, Cancel);

    void Initialize(Ref<DiscardWin> window);

    void OnDiscardStart(Ref<Card3D> replaceCard, Ref<IClientGameZone> lane, Ref<IClientGameZone> fromZone);
    // Each frame of the choice: opens the window when the lane's cards have come to rest.
    void Update(const CcgRpc::CardCommandList& list, const Camera& camera);
    void ToggleDiscardCard(Ref<Card3D> card);
    void UpdateHighlights();
    void OnDiscardConfirmed();
    void OnDiscardRejected();

    // The player is being asked. Until then the played card waits for the lane's cards to come to rest.
    bool IsOpen() const { return _showing; }
    // `Cancel` outside of a discard.
    DiscardChoice Choice() const { return _choice; }
    // Stays after the confirmation, for the decision.
    Ref<Card3D> SelectedCard() const { return _selectedCard; }
    const std::vector<Ref<Card3D>>& PossibleDiscardCards() const { return _possibleDiscardCards; }

private:
    bool IsLaneReady(const CcgRpc::CardCommandList& list) const;
    void Open();
    void Close(DiscardChoice choice);
    void ApplyDiscardCardPlacement(const Camera& camera);

    Ref<DiscardWin> _window;
    Ref<Card3D> _newReplaceCard;
    Ref<IClientGameZone> _discardLane;
    Ref<IClientGameZone> _fromZone;

    std::vector<Ref<Card3D>> _possibleDiscardCards;
    Ref<Card3D> _selectedCard;
    DiscardChoice _choice = DiscardChoice::Cancel;
    int32_t _laneCardCount = -1;
    bool _showing = false;
};
