#pragma once

#include <deque>
#include <vector>

#include "audio/ArenaVOState.h"
#include "cards/CardSurroundings.h"
#include "config/looks/PlaymatType.h"
#include "engine/Asset.h"
#include "match/board/BoardContext.h"
#include "match/board/BoardHighlights.h"
#include "match/board/BoardLaneTypes.h"
#include "match/board/BoardPiles.h"
#include "match/board/CommandOffer.h"
#include "match/board/InputVisualizationCard.h"
#include "match/board/PerPlayer.h"
#include "match/board/zones/IClientGameZone.h"
#include "match/protocol/Messages.h"

class Board3DUI;
class BoardDecks;
class BoardFxObjects;
class BoardPlaces;
class BoardStateLanevisuals;
class MatchCardPool;
class MatchFxTracker;
class MatchUI;
class PlayerInfoController;
class RuneWaveInputController;
class TargetingInputController;
struct ActionSequenceInstance;
struct MatchIntroSettings;
struct MatchPlayerData;

// The board of a match as this client shows it: its zones, the places of its scene, and what is known of the players
// and the turn. It does nothing by itself; sequences and the player's input work on it.
class BoardState : public Component, public CardSurroundings {
    DESCRIBED(BoardState, Component)

public:
    enum class Entrance { MatchIntro, Rejoin };

    BoardState();
    ~BoardState() override;

    // ---- The scene ----

    Ref<BoardPlaces> Places;
    Ref<BoardDecks> Decks;
    Ref<::Board3DUI> Board3DUI;
    Ref<BoardFxObjects> FxObjects;
    Ref<::Transform> UIPlane3D;
    Ref<TargetingInputController> TargetController;
    Ref<::RuneWaveInputController> RuneWaveInputController;
    Ref<BoundsDefinition> PlayAreaBounds;
    Ref<Animator> MobileCameraAnimator;
    Ref<Camera> InputCamera, OrthoInputCamera, UICamera;
    Ref<BoardStateLanevisuals> LeftLaneVisuals, RightLaneVisuals;
    // By CustomCardUiType.
    std::vector<Asset<ObjectTemplate>> CustomCommandPrefabs;

    // ---- What sequences, the HUD and input share during a match ----

    Ref<::MatchUI> MatchUI;
    ::CommandOffer CommandOffer;
    BoardPiles Piles;
    BoardHighlights Highlights;
    BoardLaneTypes LaneTypes;
    Ptr<::MatchCardPool> MatchCardPool;
    Ptr<::MatchFxTracker> MatchFxTracker;
    Ptr<MatchIntroSettings> IntroSettings;
    ::ArenaVOState ArenaVOState;
    std::deque<Ptr<ActionSequenceInstance>> ActionSequenceQueue;
    std::vector<DeadCardReference> DeadCardCache;
    // The cards that were last chosen from a list.
    std::vector<Ptr<ClientCard>> CardListSelections;
    PerPlayer<InputVisualizationCard> ActiveInputVisualizations;
    // The mat that was asked for; it also chooses the music.
    struct {
        PlaymatType Type = PlaymatType::Original;
    } PlaymatState;
    struct {
        bool DidBoardLayoutInit = false;
    } RejoinState;
    bool IntroPlayed = false;
    bool MulliganIntroPlayed = false;
    // The player chooses whom to discard from a full lane.
    bool IsDiscardUI = false;
    // The HUD asks something where the hand lies.
    bool IsQuestionOverHand = false;

    Ref<SceneObject> InspectionCard;
    int32_t LastInspectionID = 0;
    bool IsInspectionLocked = false;

    // ---- Building the board: BoardStateLayout.cpp ----

    Event<PlayerInfoController&> OnAvatarZoneCreated;

    // To be awaited once in a match. An intro still has to bring the avatars and the weathers: they begin hidden.
    Routine InitializeBoard(std::vector<CcgRpc::MessageDynamicCardLane> dynamicCardLanes, Entrance entrance);

    // ---- Zones and their cards: BoardState.cpp ----

    // In the order in which they are searched; empty until the board is built.
    std::vector<Ref<IClientGameZone>> ClientGameZones;

    Ref<IClientGameZone> FindLane(GameZoneName name, PlayerControllerType side,
                                  ClientGameZonePosition position = ClientGameZonePosition::Left) const;
    template <class T>
    Ref<T> FindLane(GameZoneName name, PlayerControllerType side,
                    ClientGameZonePosition position = ClientGameZonePosition::Left) const {
        return FindLane(name, side, position).template As<T>();
    }
    template <class T>
    std::vector<Ref<T>> FindAllLanes(GameZoneName name, PlayerControllerType side) const {
        std::vector<Ref<T>> found;
        for (const auto& zone : ClientGameZones)
            if (zone->GameZoneName() == name && zone->PlayerControllerType() == side && zone.template As<T>())
                found.push_back(zone.template As<T>());
        return found;
    }
    Ref<IClientGameZone> FindGameZoneWithCard(int32_t cardNetUid) const;
    Ref<IClientGameZone> FindGameZoneWithCard(const Ref<Card3D>& card) const;
    template <class T>
    Ref<T> FindGameZoneWithCard(int32_t cardNetUid) const {
        return FindGameZoneWithCard(cardNetUid).template As<T>();
    }
    Ref<Card3D> FindCardByNetUid(int32_t cardNetUid) const;
    // Both are none until the board is built.
    Ref<PlayerInfoController> FindAvatarZone(PlayerControllerType side) const;
    Ref<Card3D> FindAvatar(PlayerControllerType side) const;
    std::vector<Ref<Card3D>> GatherAllCards() const;
    // While a sequence plays, cards that attack or move fast are left out.
    std::vector<Ref<Card3D>> GatherAllTargetableCards(bool hasSequenceInProgress) const;
    bool IsAwayFromPlace(const Card3D& card) const;
    BoardContext QueryBoardContext(const Vector3& point) const;
    // Where a deck or a discard pile lies.
    Vector3 FindLocatorPosition(GameZoneName name, PlayerControllerType side) const;

    // Answers where the card will rest.
    Vector3 AddExistingCardToZone(const Ref<Card3D>& card, int positionIndex, GameZoneName name,
                                  PlayerControllerType side, ClientGameZonePosition position);
    Ref<Card3D> AddNewCardToZone(const Ptr<ClientCard>& clientCard, int positionIndex, GameZoneName name,
                                 PlayerControllerType side, ClientGameZonePosition position);
    // The caller owns the card from now on.
    Ref<Card3D> RemoveAndGetCard(int32_t cardNetUid);
    bool RemoveAndRecycleCard(int32_t cardNetUid);

    // ---- What cards ask: BoardStatePlayers.cpp ----

    bool BelongsToLocalPlayer(const ClientCard& card) const override;
    Ref<Card3D> FindEnlargedCard() const override;
    Cards FindItemsOf(const ClientCard& bearer) const override;
    Ptr<ClientPlayerState> FindOwnerPlayerState(const ClientCard& card) const override;
    Ptr<CardBackData> FindOwnersCardBack(const ClientCard& card) const override;
    Cards FindOwnersCards(const ClientCard& card, ::GameZoneName zone) const override;

    // ---- Players and the turn: BoardStatePlayers.cpp ----

    Ptr<MatchPlayerData> FindMatchPlayerData(PlayerControllerType side) const;
    void AssignMatchPlayerData(const Ptr<MatchPlayerData>& playerData, PlayerControllerType side);
    void UpdateCardBackVisuals();

    bool IsLocalPlayersTurn() const { return _isLocalPlayersTurn; }
    void SetIsLocalPlayersTurn(bool isLocal);
    void SetAreSequencesRunning(bool areRunning);
    int32_t ScenarioId() const { return _scenarioId; }
    void SetScenarioId(int32_t scenarioId);
    // Whether another player decides once the queue has played, or the computer does in it.
    bool IsTurnControlChangeQueued() const;
    void OnTurnControlChange() { Highlights.MarkHighlightsDirty(); }
    void OnNewCardsCreated() { Highlights.MarkHighlightsDirty(); }

    // The window of the choice that is open now, if any.
    Ref<SceneObject> CurrentCustomUI;
    // What shows that the opponent is choosing.
    Routine StartOpponentCustomUI(Ref<Animator> customAnim);
    Routine StopOpponentCustomUI();
    void EndInputVisualization(PlayerControllerType side);

private:
    PerPlayer<Ptr<MatchPlayerData>> _playerData;
    Ref<Animator> _opponentCustomAnim;
    bool _isLocalPlayersTurn = false;
    bool _areSequencesRunning = false;
    int32_t _scenarioId = 0;
};
