#pragma once

#include <vector>

#include "base/Ptr.h"
#include "cards/ClientCard.h"
#include "config/match/MatchIds.h"
#include "engine/Event.h"
#include "match/board/PerPlayer.h"
#include "match/protocol/Messages.h"

class Card3D;

// Where a card stood when it died; its last effects start from there.
struct DeadCardReference {
    int32_t CardNetUid = 0;
    Vector3 FinalPosition;
};

// The cards of a match that have no object on the board.
class BoardPiles {
public:
    using Cards = std::vector<Ptr<ClientCard>>;

    // A discard pile is to be shown anew.
    Event<PlayerControllerType> OnGraveyardChanged;
    // Names the creature that bore the item.
    Event<CardNetUid> OnItemLost;

    Cards PlayerGraveyard, OpponentGraveyard;
    // Actions that were played, and items that are borne.
    Cards ActionBoard, ItemBoard;

    Cards& Graveyard(PlayerControllerType side);
    // The pile is shown anew with the next `UpdateDirtyGraveyardUi`.
    void Discard(Ptr<ClientCard> card, PlayerControllerType side);
    Ptr<ClientCard> FindNonVisualClientCard(int32_t cardNetUid) const;
    Ptr<ClientCard> RemoveNonVisualClientCard(int32_t cardNetUid);
    void SetGraveyardUiDirty(PlayerControllerType side) { _graveyardDirty[side] = true; }
    void UpdateDirtyGraveyardUi();
    std::vector<int32_t> GatherValidTargetCemeteryCards(const CcgRpc::CardCommandState& commandState,
                                                        PlayerControllerType side);

    // Without an owner the item is forgotten.
    void UpdateItemOwner(const Ref<Card3D>& itemCard, const Ref<Card3D>& ownerCard);
    void UpdateItemOwner(const CcgRpc::HistoryCard& itemCard, CardNetUid ownerCard);
    CardNetUid GetItemOwner(CardNetUid itemNetUid) const;
    void ClearItemOwners() { ItemBoard.clear(); }

private:
    PerPlayer<bool> _graveyardDirty{};
};
