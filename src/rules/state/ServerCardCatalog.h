#pragma once

#include <array>
#include <memory>

#include "base/FunctionRef.h"
#include "config/GameConfiguration.h"
#include "config/match/GameZone.h"
#include "match/protocol/Messages.h"
#include "rules/commands/BoardLaneMask.h"
#include "rules/state/ServerCard.h"

struct CustomDisplayCard;
struct GameZoneOverrideList;
struct PlayCardAbility;
struct TargetRules;
struct TriggerContext;
struct TriggerGameState;

ENUM(GameZoneOperationResult, int32_t, Failed, Rejected, Succeeded);

// A card to be made.
struct CardCreation {
    int32_t CardId = 0;
    PlayerUniqueId Owner;
    bool IsPremium = false;
    // Whose effect makes it; may be none.
    const ServerCard* Creator = nullptr;
    EnchantmentList PermanentEnchantments;
    // Seen in its place unless invalid.
    UniqueResourceId ShownCard;
    // Takes the place of another card, so that it is neither drawn nor summoned.
    bool IsTransformed = false;
};

// All cards and zones of a match. Whatever has to find, count, make or move a card goes through it.
//
// Cards never leave it, so walking all of them gets slower as a match goes on: ask for a zone where that is enough.
class ServerCardCatalog {
public:
    // Why a card moves.
    NESTED_ENUM(MoveOperationType, int32_t, Untyped, DefaultDraw, TransformCard, DoubleCardSplit, DeathrattleClean);
    // For moves that no other card hears of.
    static constexpr MoveOperationType Unnoticed = MoveOperationType::DoubleCardSplit;

    using Predicate = FunctionRef<bool(const ServerCard& card)>;

    // Each player's place for cards that are out of the game.
    static constexpr GameZoneName PurgatoryZoneName_ = GameZoneName::RemoveFromGame;

    explicit ServerCardCatalog(RandomIntegerGenerator& randomGenerator);
    ~ServerCardCatalog();
    ServerCardCatalog(const ServerCardCatalog&) = delete;

    // The overrides may be none.
    void CreatePlayerGameZones(PlayerUniqueId ownerNetworkId, const std::vector<Ptr<GameZone>>& zoneConfigurationList,
                               const GameZoneOverrideList* overrides);

    // ---- Finding: ServerCardCatalog.cpp. What is missing is none, 0 or empty ----

    ServerCard* FindServerCard(CardInstanceId id) const;
    ServerCard* FindServerCard(CardNetUid netUid) const;
    // Finds a card also by a uid that it had before it changed its zone.
    ServerCard* FindCardByFormerNetUid(CardNetUid netUid) const;
    ServerCard* FindStaticCard(CardInstanceId id) const;
    // In a dynamic zone. The zones of cards that are out of the game are dynamic, too.
    ServerCard* FindDynamicCard(CardInstanceId id) const;
    ServerCard* FindDynamicCard(CardNetUid netUid) const;

    GameZone* FindGameZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    // Whether it is a static or a dynamic zone.
    const ClassInfo* FindZoneType(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const;
    GameZone* FindGameZoneThatContainsCardInstance(const ServerCard& card) const;
    GameZoneName FindNameOfZoneThatContainsCardInstance(const ServerCard& card) const;
    // `Purgatory` when no zone holds the card.
    GameZoneType FindZoneTypeThatContainsCardInstance(const ServerCard& card) const;
    static bool GameZoneTypeIsOutOfGame(GameZoneType gameZoneType);
    static bool IsCemeteryZone(GameZoneName zoneName);

    // In zone order. Without an owner: of all players, one after the other.
    CardList GatherCardsInZone(Predicate predicate, PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    CardList GatherCardsInZone(Predicate predicate, GameZoneName zoneName) const;
    CardList GatherCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    // In order of creation.
    CardList GatherCardList(Predicate predicate) const;
    CardList GatherCardList() const;
    CardList GatherDynamicCardList() const;
    // The cards in dynamic zones that have an effect for such events.
    CardList GatherCardsThatAnswer(EffectTriggerType type) const { return _triggerListeners.For(type); }
    // The first of them that was made after the card `previous`, or none.
    ServerCard* FindNextThatAnswers(EffectTriggerType type, CardInstanceId previous) const {
        return _triggerListeners.FindNext(type, previous);
    }
    CardInstanceId NewestCard() const { return CardInstanceId(static_cast<int32_t>(_cards.size())); }
    CardList GatherCardsWithAuras() const { return _triggerListeners.WithAuras(); }
    // On a board, or dying.
    CardList GatherInPlayCardList() const;
    bool ExistsOnBoard(Predicate predicate) const;
    CardList GatherCardsInZones(GameZoneTypeMask types) const;
    ServerCard* GetFirstMatchingCard(Predicate predicate, PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    // Only if it is a zone of that class.
    template <class Zone>
    ServerCard* FindCardInZone(Predicate predicate, PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
        const GameZone* zone = dynamic_cast<const Zone*>(FindGameZone(ownerNetworkId, zoneName));
        return zone ? WalkZone(*zone, predicate) : nullptr;
    }
    ServerCard* FindCardInDynamicZone(Predicate predicate, PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const {
        return FindCardInZone<DynamicGameZone>(predicate, ownerNetworkId, zoneName);
    }
    // In the zone that `serverCard` would lie in.
    bool ExistsInZone(Predicate predicate, const ServerCard& serverCard, GameZoneType zoneType) const;
    bool ExistsInDynamicZone(Predicate predicate, const ServerCard& dynamicCard, GameZoneType zoneType) const;
    CardList GatherDiscardableCardsInZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                          int32_t laneIndex) const;
    // The card that carries the player's health.
    ServerCard* FindAvatar(PlayerUniqueId ownerNetworkId) const;
    // The creature that carries the item.
    ServerCard* FindItemBearer(const ServerCard& item) const;
    CardList GatherItemsOf(const ServerCard& creature) const;

    int32_t FindCardCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const;
    // Counts also the cards that the player is looking at.
    int32_t FindCardCountInDeck(PlayerUniqueId ownerNetworkId) const;
    int32_t FindCardCountInLane(GameZoneName zoneName, CardLaneType laneType, PlayerUniqueId ownerNetworkId) const;
    // A missing zone is full.
    bool IsLaneFull(GameZoneName zoneName, int32_t laneIndex, PlayerUniqueId ownerNetworkId) const;
    int32_t GetEmptySlotsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const;
    int32_t FindLaneCount(GameZoneName zoneName, PlayerUniqueId ownerNetworkId) const;
    static bool IsZoneAtLimit(const GameZone* zone);

    GameZone::Position FindCardPosition(const ServerCard& card) const;
    GameZone::Position FindInsertionPosition(PlayerUniqueId ownerNetworkId, GameZoneName gameZoneName,
                                             int32_t laneIndex, CardInsertionType insertionType) const;
    CardAdjacencyType FindCardAdjacencyInZone(const ServerCard& anchorCard, const ServerCard& searchCard,
                                              int32_t distanceThreshold) const;
    void ShuffleCardsInZone(GameZoneName zoneName, PlayerUniqueId ownerNetworkId);

    BoardLaneMask GatherAllBoardLanesMask(PlayerUniqueId ownerNetworkId, GameZoneName gameZoneName) const;
    BoardLaneMask GatherFilledBoardLanesMask(PlayerUniqueId ownerNetworkId, GameZoneName gameZoneName) const;
    BoardLaneMask GatherOpenCreatureBoardLanesMask(PlayerUniqueId ownerNetworkId) const;
    CardLaneType QueryCreatureBoardLaneType(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const;
    CardLaneType QueryCreatureBoardExtraLaneType(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const;

    // Also for cards that are only shown in a choice.
    CardNetUid GenerateNewCardNetUid() { return CardNetUid(++_cardOrderOfPlayCounter); }

    // Throw, and count nothing, when effects or auras call each other without end. Use `EffectDepth` and `AuraDepth`,
    // which count down on every way out.
    void DebugIncEffectStack(const ServerCard* actingCard, EffectTriggerType triggerType);
    void DebugDecEffectStack() { _totalEffectStackDepth--; }
    void DebugIncAuraStack(CardSpan affectedCards);
    void DebugDecAuraStack() { _totalAuraStackDepth--; }

    // Kept by the recalculation of auras, which would have to search all cards without it.
    CardList CardsUnderAuras;
    // Never drawn at random.
    std::vector<int32_t> ExcludeCardIds;
    // Drawn in place of every random card; set by a cheat.
    int32_t DebugRandomCardId = UniqueResourceId::InvalidResourceId_;

    // ---- Making cards: ServerCardCatalogCreation.cpp. None for an unknown card or zone ----
    //
    // A card that finds no room in the zone is made all the same, and stays out of the game.

    // A card that exists only as a premium one is made so, whatever `creation` says.
    ServerCard* CreateCard(const TriggerGameState& gameState, const CardCreation& creation, GameZoneName zoneName,
                           int32_t laneIndex = 0, CardInsertionType insertionType = CardInsertionType::Bottom);
    ServerCard* CreateCardAtPosition(const TriggerGameState& gameState, const CardCreation& creation,
                                     GameZoneName zoneName, GameZone::Position insertionPosition);
    // Both do what CreateCard and CreateCardAtPosition do, for cards that effects make.
    ServerCard* CreateToken(const TriggerGameState& gameState, const CardCreation& creation, GameZoneName zoneName,
                            int32_t laneIndex, CardInsertionType insertionType) {
        return CreateCard(gameState, creation, zoneName, laneIndex, insertionType);
    }
    ServerCard* CreateTokenAtPosition(const TriggerGameState& gameState, const CardCreation& creation,
                                      GameZoneName zoneName, GameZone::Position insertionPosition) {
        return CreateCardAtPosition(gameState, creation, zoneName, insertionPosition);
    }
    // As many as are asked for, with a null where one can't be made.
    CardList CreateCardList(const TriggerGameState& gameState, std::span<const CardCreation> creations,
                            GameZoneName zoneName, int32_t laneIndex, CardInsertionType insertionType);
    // One half of a double card, to be shown only: it is in no zone and not in the catalog.
    std::unique_ptr<ServerCard> CreateFakeComponentCard(const ServerCard& doubleCard, int32_t cardId) const;

    // ---- Moving cards: ServerCardCatalogMoves.cpp ----
    //
    // A move raises its events (leaving, drawn, other lane or owner, complete), and items follow a creature that
    // changes sides. What the clients see of it is written by the caller, who also raises `WhenCardEntersBoard`.

    // Where a card was.
    struct Position {
        GameZoneName ZoneName = GameZoneName::None;
        int32_t LaneIndex = -1;
        int32_t PositionIndex = -1;
        GameZoneType ZoneType = GameZoneType();
        CardLaneType LaneType = CardLaneType::None;
        CardLaneType ExtraLaneType = CardLaneType::None;
    };
    struct MoveCardResult {
        ServerCard* Card = nullptr;
        Position PreviousPosition;
    };

    // Moves the card from wherever it is. True when it has come to the zone. If it was an item, and its creature dies
    // without it, the acting card has slain that creature.
    bool MoveCard(const TriggerGameState& gameState, ServerCard& card, GameZoneId toZoneId, GameZone::Position position,
                  MoveOperationType operationType = MoveOperationType::Untyped, ServerCard* actingCard = nullptr);
    // Moves it to an end of a lane. A card that goes to the discard pile is discarded like any other.
    bool MoveCard(const TriggerGameState& gameState, ServerCard& card, GameZoneId toZoneId, int32_t laneIndex = 0,
                  CardInsertionType insertionType = CardInsertionType::Bottom,
                  MoveOperationType operationType = MoveOperationType::Untyped);
    // From a zone of the player to any other, one card after the other. Answers those that moved.
    std::vector<MoveCardResult> MoveCards(const TriggerGameState& gameState, PlayerUniqueId ownerNetworkId,
                                          GameZoneName fromZoneName, CardInsertionType fromPosition, GameZoneId toZone,
                                          CardInsertionType toPosition, int32_t numberToMove);
    GameZoneOperationResult MoveToPurgatory(const TriggerGameState& gameState, ServerCard* dynamicCard,
                                            MoveOperationType operationType = MoveOperationType::Untyped);
    void MoveToCemetery(const TriggerGameState& gameState, ServerCard* dynamicCard, MoveOperationType operationType);
    // The road of every card that is discarded. Answers its copy in the discard pile, or none.
    ServerCard* MoveToDeathrattle(const TriggerGameState& gameState, ServerCard* dynamicCard);
    void FlushDeathrattleZone(const TriggerGameState& gameState);

    // ---- Lanes: ServerCardCatalogLanes.cpp ----

    static GameZoneOperationResult SwapCreatureCardLanes(const TriggerGameState& gameState, PlayerUniqueId playerId);
    static GameZoneOperationResult SwapCreatureCardPositions(const TriggerGameState& gameState, ServerCard& cardA,
                                                             ServerCard& cardB);
    // Both answer the lanes that changed.
    std::vector<CcgRpc::HistoryLane> ChangeCreatureCardLaneTypes(CardLaneType oldLaneType, CardLaneType newLaneType);
    // A `Stealth` lane keeps its type, and takes the new one as its extra type.
    std::vector<CcgRpc::HistoryLane> ChangeCreatureCardLaneType(int32_t laneIndex, CardLaneType newLaneType,
                                                                bool clearExtraLaneType);
    void SetCreatureCardLaneTypes(int32_t laneIndex, CardLaneType laneType, CardLaneType extraLaneType);

    // ---- What a player may do: ServerCardCatalogCommands.cpp ----

    CcgRpc::CardCommandItem GenerateMulliganCardCommandItem(const PlayerState& player);
    CcgRpc::CardCommandItem GenerateCardCommandItem(PlayerState& player, PlayerSpan players);
    CcgRpc::CardCommandItem GenerateProphecyCardCommandItem(PlayerState& player, PlayerSpan players,
                                                            ServerCard& prophecyCard, bool allowPlayToHand);
    CcgRpc::CardCommandItem GenerateBetrayCardCommandItem(PlayerState& player, PlayerSpan players,
                                                          ServerCard& actionCard);
    CcgRpc::CardCommandItem GenerateEffectCommandItem(const TriggerContext& context, PlayerState& player,
                                                      PlayerSpan players,
                                                      const std::vector<CustomDisplayCard>& displayCards);
    // Both leave the state as it is when the card can't be played.
    void FillPlayCardCommandState(CcgRpc::CardCommandState& commandState, ServerCard& card, PlayerState& player,
                                  PlayerSpan players);
    void FillPlayCardCommandStateNoPrerequisites(CcgRpc::CardCommandState& commandState, ServerCard& card,
                                                 PlayerState& player, PlayerSpan players, BoardLaneMask legalLanes);
    void AttachFullLaneCardsToCommandList(const PlayerState& player, CcgRpc::CardCommandList& commandList) const;
    CcgRpc::FloatingCards GenerateFloatingCardList(PlayerState& player, PlayerSpan players);
    static CcgRpc::FloatingCards GenerateFloatingCardList(const CcgRpc::CardCommandList& commandList);

    // ---- What a card may be aimed at: ServerCardCatalogTargets.cpp ----

    struct PlayTargets {
        CardList Cards;
        std::vector<CcgRpc::BoardLaneTarget> Lanes;
        CardList Equip;
    };
    PlayTargets GatherPlayTargets(ServerCard& card, PlayerState& player, PlayerSpan players);
    // The ability may be none.
    static bool AreTargetRequirementsMet(const ServerCard& card, const PlayCardAbility* ability,
                                         const PlayTargets& targets);
    CardList GatherSpellCardTargets(ServerCard& card, const TargetRules& rules, PlayerSpan players);
    // As the player sees the lanes, who may not be the card's owner.
    std::vector<CcgRpc::BoardLaneTarget> GatherSpellLaneTargets(ServerCard& card, const TargetRules& rules,
                                                                PlayerState& player, PlayerSpan players);
    std::vector<CcgRpc::BoardLaneTarget> GatherMobilizeLaneTargets(const ServerCard& card, const PlayerState& player);
    // Whether the action can be aimed once the card has been given up for it.
    bool FindsTargetWithout(const ServerCard& sacrifice, ServerCard& action, const PlayerState& player,
                            PlayerSpan players);
    bool TestBetrayRequirements(ServerCard& card, PlayerState& player, PlayerSpan players);

    // ---- The whole of a player's zones: ServerCardCatalogSnapshots.cpp ----

    std::vector<CcgRpc::NetStaticGameZone> GetNetStaticGameZones(const PlayerState& player) const;
    std::vector<CcgRpc::NetDynamicGameZone> GetNetDynamicGameZones(const PlayerState& player) const;
    CcgRpc::MessageDynamicCardLane GetBasicDynamicLaneInformation(PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                                                  int32_t laneIndex) const;

private:
    struct PlayerZones {
        PlayerUniqueId Owner;
        // In the order of the configuration.
        std::vector<Ptr<GameZone>> Zones;
        std::array<GameZone*, static_cast<size_t>(GameZoneName::CountOf)> ByName{};
    };
    const PlayerZones* FindZones(PlayerUniqueId ownerNetworkId) const;
    // None, with a log line, when it is missing.
    GameZone* RequireGameZone(const char* operation, PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    GameZone* FindDynamicZone(PlayerUniqueId ownerNetworkId, GameZoneName zoneName) const;
    // The first card for which `stops` answers true.
    ServerCard* WalkZone(const GameZone& zone, FunctionRef<bool(ServerCard& card)> stops) const;
    ICardLane* FindCreatureLane(PlayerUniqueId ownerNetworkId, int32_t laneIndex) const;
    std::string DescribeBoard() const;

    ServerCard* CreateCardInPurgatory(int32_t cardId, PlayerUniqueId ownerNetworkId, int32_t creatorCardId,
                                      const EnchantmentList& permanentEnchantments);
    void RememberNetUid(ServerCard& card);
    void PlaceNewCard(const TriggerGameState& gameState, ServerCard& card, GameZone& zone, GameZone::Position position,
                      bool transformed);

    // The zone of that type for cards like this one.
    GameZone* FindGameZone(GameZoneId zoneId, const ServerCard& card) const;
    GameZoneOperationResult MoveOut(const TriggerGameState& gameState, const std::string& operation, ServerCard* card,
                                    GameZoneType zoneType, MoveOperationType operationType);
    struct DiscardResult {
        GameZoneOperationResult Result;
        ServerCard* Copy = nullptr;
    };
    DiscardResult DiscardCard(const TriggerGameState& gameState, ServerCard& card, MoveOperationType operationType);
    ServerCard* CreateCemeteryCopy(const TriggerGameState& gameState, ServerCard& card);

    // ---- ServerCardCatalogTransfer.cpp ----

    // Succeeds when the card has come to the zone, perhaps to another place: an effect that answers may take this one.
    GameZoneOperationResult MoveCardInternal(const TriggerGameState& gameState, ServerCard& card, GameZone* toZone,
                                             PlayerUniqueId ownerNetworkId, GameZone::Position position,
                                             MoveOperationType operationType, ServerCard* actingCard = nullptr);
    GameZone::Position AnnounceLeaving(const TriggerGameState& gameState, ServerCard& card, const GameZone& fromZone,
                                       const GameZone& toZone, GameZone::Position position);
    void TransferCardToZone(const TriggerGameState& gameState, ServerCard& card, GameZone& fromZone, GameZone& toZone,
                            PlayerState& owner, GameZone::Position position, MoveOperationType operationType,
                            ServerCard* actingCard);
    void ReleaseItem(const TriggerGameState& gameState, ServerCard& item, ServerCard* actingCard);

    // ---- ServerCardCatalogCommands.cpp ----

    // With an empty list under a new uid.
    CcgRpc::CardCommandItem CreateCommandItem();

    // ---- ServerCardCatalogLanes.cpp ----

    class ParkingLane;
    void RescueParkedCard(const TriggerGameState& gameState, ServerCard& card, GameZone& zone);
    void ReportChangedLane(const PlayerZones& player, int32_t laneIndex,
                           std::vector<CcgRpc::HistoryLane>& changed) const;

    RandomIntegerGenerator& _randomGenerator;
    // Cards point into it.
    Ptr<GameConfiguration> _content;
    // By instance id, from 1 on.
    std::vector<std::unique_ptr<ServerCard>> _cards;
    TriggerListeners _triggerListeners;
    // Who took each net uid; that card may have another by now.
    std::vector<ServerCard*> _cardsByNetUid;
    std::vector<PlayerZones> _zonesPerPlayer;
    // The latest net uid.
    int32_t _cardOrderOfPlayCounter = 0;
    int32_t _commandListUuid = 0;
    int32_t _totalEffectStackDepth = 0;
    int32_t _totalAuraStackDepth = 0;
};

// Counts nested effects for as long as it lives.
class EffectDepth {
public:
    EffectDepth(ServerCardCatalog& catalog, const ServerCard* actingCard, EffectTriggerType triggerType);
    ~EffectDepth() { _catalog.DebugDecEffectStack(); }
    EffectDepth(const EffectDepth&) = delete;

private:
    ServerCardCatalog& _catalog;
};

// Counts nested recalculations of auras.
class AuraDepth {
public:
    AuraDepth(ServerCardCatalog& catalog, CardSpan affectedCards);
    ~AuraDepth() { _catalog.DebugDecAuraStack(); }
    AuraDepth(const AuraDepth&) = delete;

private:
    ServerCardCatalog& _catalog;
};
