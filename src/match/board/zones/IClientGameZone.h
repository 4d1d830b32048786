#pragma once

#include <vector>

#include "config/looks/CardVisuals.h"
#include "config/match/CardLaneType.h"
#include "config/match/GameZoneName.h"
#include "match/board/zones/BoundsDefinition.h"
#include "match/protocol/Messages.h"
#include "match/session/PlayerControllerType.h"

class BoardState;
class Card3D;
class ClientCard;

// Base of all places on the board where cards lie: lanes, hands, the view, an avatar's seat. A zone owns its cards
// until it hands them out or gives them to the pool. What it does not hold is answered with none, false, -1 or zero.
class IClientGameZone : public Component {
    DESCRIBED(IClientGameZone, Component)

public:
    using ClientCards = std::vector<Ptr<ClientCard>>;

    struct Refill {
        bool IsDuringMulligan = false;
        bool IsFullStateUpdate = false;
    };

    // ---- Which zone it is ----

    const Ref<BoardState>& Board() const { return _boardStateRef; }
    void SetBoard(const Ref<BoardState>& board) { _boardStateRef = board; }
    ::GameZoneName GameZoneName() const { return _inspectorGameZoneName; }
    ::PlayerControllerType PlayerControllerType() const { return _playerControllerType; }
    void SetPlayerControllerType(::PlayerControllerType side) { _playerControllerType = side; }
    // Tells the two creature lanes of a player apart.
    ::ClientGameZonePosition ClientGameZonePosition() const { return _clientGameZonePosition; }
    void SetClientGameZonePosition(::ClientGameZonePosition position) { _clientGameZonePosition = position; }
    // The rules of a creature lane; some have two.
    CardLaneType LaneType() const { return _laneType; }
    void SetLaneType(CardLaneType type) { _laneType = type; }
    CardLaneType ExtraLaneType() const { return _extraLaneType; }
    void SetExtraLaneType(CardLaneType type) { _extraLaneType = type; }

    // None for a zone without area.
    Ref<::BoundsDefinition> BoundsDefinition() const;
    virtual bool ContainsPoint(const Vector3& point) const;
    virtual void SetPositionAndExtents(const Vector3& /*position*/, const Vector3& /*extents*/) {}

    // ---- Its cards ----

    // A copy without empty places, which may be walked while the zone changes.
    virtual std::vector<Ref<Card3D>> AllCards() const;
    int GetCardCount() const;
    virtual int GetPositionCount() const { return static_cast<int>(_cards.size()); }
    bool ContainsCard(int32_t cardNetUid) const { return FindIndexForCard(cardNetUid) >= 0; }
    Ref<Card3D> FindCard(int32_t cardNetUid) const { return FindCardAtPosition(FindIndexForCard(cardNetUid)); }
    int FindIndexForCard(int32_t cardNetUid) const;
    Ref<Card3D> FindCardAtPosition(int positionIndex) const;
    Ref<Card3D> FindCardAtPosition(const CcgRpc::CardPosition& position) const;
    // Where in the world a card comes to rest.
    Vector3 FindCardPosition(int32_t cardNetUid) const;
    virtual Vector3 FindCardPositionAtIndex(int positionIndex) const;
    // Where a card that is dropped at the point would enter.
    virtual int FindIndexAtPosition(const Vector3& /*point*/) const { return 0; }

    // Shows the card on an object from the pool. None when the zone cannot take it.
    virtual Ref<Card3D> AddCard(BoardState& board, const Ptr<ClientCard>& clientCard, int positionIndex);
    // Answers where the card will rest.
    virtual Vector3 AddCard(const Ref<Card3D>& card, int positionIndex) = 0;
    // The caller moves the card there, and then clears its `Animating`.
    Vector3 AddCardAnimating(const Ref<Card3D>& card, int positionIndex);

    // The caller owns the card from now on.
    Ref<Card3D> RemoveAndGetCard(int32_t cardNetUid);
    bool RemoveAndRecycleCard(BoardState& board, int32_t cardNetUid);
    bool RemoveAndRecycleCardAt(BoardState& board, int positionIndex);

    virtual void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) = 0;
    // A hand keeps its cards during the mulligan.
    virtual void ClearAllCards(BoardState& board, Refill refill);

    // ---- A held card ----

    // Lit while a card is held over the zone, else dim.
    void SetLaneSelectionGlowActive(bool isLit);
    // Shown while the held card could be dropped here.
    void SetViableLaneActive(bool isViable);

protected:
    enum class Leaving { ToCaller, ToPool };

    // Every removal goes through here, with an index of `_cards`. None when the zone keeps the card.
    virtual Ref<Card3D> TakeCardAt(int positionIndex, Leaving leaving) = 0;

    // The layout of cards that the zone makes itself.
    virtual CardVisualLayoutType LayoutFor(const ClientCard&) const { return CardVisualLayoutType::Default; }

    bool HasPosition(int positionIndex) const { return positionIndex >= 0 && positionIndex < std::ssize(_cards); }
    // From the pool, active and bound to the client card.
    Ref<Card3D> MakeCard(BoardState& board, const Ptr<ClientCard>& clientCard);
    // -1, like every index beyond the last card, appends. Answers the index that the card got.
    int InsertCard(const Ref<Card3D>& card, int positionIndex);
    Ref<Card3D> EraseCard(int positionIndex);

    // By position index; zones with fixed places have empty entries.
    std::vector<Ref<Card3D>> _cards;
    // Where a row's cards rest. May be longer than the row: a place that was just left can still be asked for.
    std::vector<Vector3> _cardPositions;

    // None where no card can be dropped.
    Ref<SceneObject> LaneSelectionPreview;
    Ref<MeshRenderer> LaneGlowMeshRenderer;

private:
    Ref<BoardState> _boardStateRef;
    // From the template.
    ::GameZoneName _inspectorGameZoneName = ::GameZoneName::None;
    ::PlayerControllerType _playerControllerType = ::PlayerControllerType::Player;
    ::ClientGameZonePosition _clientGameZonePosition = ::ClientGameZonePosition::Left;
    CardLaneType _laneType = CardLaneType::None;
    CardLaneType _extraLaneType = CardLaneType::None;
};

namespace ClientGameZoneUtils {

// A card that is so near its place moves no more.
inline constexpr float CloseEnough = 0.01f;

void SharedLaneGlowEnable(const Ref<MeshRenderer>& glow, bool isLit);
// Moves and turns a card by the part `step` of what is left.
void Approach(Transform& card, const Vector3& position, const Quaternion& rotation, float step);

}  // namespace ClientGameZoneUtils
