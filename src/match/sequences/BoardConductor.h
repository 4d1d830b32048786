#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/ClassWide.h"
#include "base/Math.h"
#include "config/match/MatchIds.h"
#include "config/match/UserEmoteType.h"
#include "match/sequences/AnimationSequence.h"
#include "match/session/PlayerControllerType.h"

class Card3D;
class ClientCard;
class GameHistoryLog;
class MatchUI;
struct UserEmoteData;
enum class CardListPickerType : int32_t;
enum class CardRelativeEdgePosition : int32_t;
enum class TargetingContext : int32_t;

struct CardPreviewRequest {
    Ref<Card3D> SourceCard;
    // The lower half of a double card, when the pointer is on that.
    Ref<Card3D> SourceDoubleCardHalf;
    bool IsHandCard = false;
    bool IsProphecyCard = false;
    bool IsUsable = false;
    bool IsStrongHint = false;
    // The preview then stays until it is cleared with the override.
    bool IsPreviewLocked = false;
};

// Plays the steps of a match one after another, and is the door through which input reaches the board and the HUD.
class BoardConductor : public Component {
    DESCRIBED(BoardConductor, Component)

public:
    Event<> OnEndTurnPressed;
    Event<> OnCloseCardPickerList;
    Event<UserEmoteType> OnUserEmote;
    Event<PlayerControllerType> OnDisplayGraveyardContents;
    Event<PlayerControllerType> OnDeckIconPressed;

    Ref<MatchUI> MatchUI_PC;
    Ref<MatchUI> MatchUI_Mobile;
    Ref<::BoardState> BoardState;
    Ref<::GameHistoryLog> GameHistoryLog;

    // ---- The sequence player: BoardConductor.cpp ----

    // Logs the start and the end of each sequence.
    static ClassWide<bool> VerboseSequences;

    void ReceiveNewActionSequence(Ptr<ActionSequenceInstance> instance);
    // From the moment one is queued until the queue is found empty.
    bool HasSequenceInProgress() const { return _hasSequenceInProgress; }
    void SetAiDelayTime(float seconds) { _aiDelayTime = seconds; }

    // ---- The other player's pointer and emotes: BoardConductorRemoteInput.cpp ----

    void ReceiveInstantInputVisualization(PlayerControllerType side, CcgRpc::HistoryType type,
                                          const CcgRpc::HistoryInputVisualization& input);
    void SetDragCardHeight(float cardHeight) { _dragCardVPlaneHeight = cardHeight / 2; }
    // A person's emote gets the words and the voice of their avatar.
    void ShowUserEmote(UserEmoteData emote);

    // ---- The card that is pointed at: BoardConductorPreview.cpp ----

    // `isDoinkerInspection`: the tutorial's pointer asks.
    void ReceiveCardPreviewRequest(const CardPreviewRequest& request, bool isDoinkerInspection = false);
    void ClearCardPreview(bool overrideLockedPreview = false);
    void SetHandHalfPreviewActive(bool isActive);

    // ---- For input: BoardConductorInput.cpp ----

    // A discard pile that is shown already is closed; it never replaces a card's own choice.
    void ToggleGenericCardPicker(const std::vector<Ptr<ClientCard>>& cards, CardListPickerType type);
    void HideGenericCardPicker();

    void SetDragCard(Ref<Card3D> card);
    // The dragged card is played; with `ClearDragCard` it goes back.
    void DetachDragCard(PlayerControllerType side);
    void ClearDragCard(PlayerControllerType side);
    // Whether a held card of a hand would be played if it were let go now.
    void SetIsLeaving(Ref<Card3D> card, bool isLeaving);
    void RemoveCardFromHand(CardNetUid card);

    void HideAllLanePreviews();
    bool IsTargetingReticleActive() const;
    void ShowTargetingReticle(Ref<Card3D> from, Vector2 screenPosition, TargetingContext context);
    void HideTargetingReticle();
    void UpdateRuneWaveInputController(Vector2 screenPosition);
    void UpdateLinks(CardNetUid pointedAt, const std::vector<Ref<Card3D>>& cards);
    static int LineOrientation(Vector2 a, Vector2 b, Vector2 c);
    // False for segments on one line, also where they overlap.
    static bool DoLinesIntersect(Vector2 a1, Vector2 b1, Vector2 a2, Vector2 b2);

    void ShowFullDeclineToPlayWin(const std::string& textKey, bool showCancel, std::function<void()> onCancel);
    void ShowFullBetrayWin(const std::string& text, bool showCancel, std::function<void()> onCancel);
    // Beside the card, which may be none.
    void ShowSmallDeclineToPlayWin(const std::string& textKey, Ref<Card3D> card, CardRelativeEdgePosition edge,
                                   bool showCancel, std::function<void()> onCancel);
    // Only while it is shown.
    void UpdateSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge, const Vector3& offset = {});
    // In the HUD, for a point at the card's edge; the offset is one on the board. Zero for no card.
    Vector3 DetermineSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge,
                                                const Vector3& offset) const;
    void HideDeclineToPlayWin();

private:
    // ---- BoardConductor.cpp ----

    void Created() override;
    void FirstFrame() override;
    void Destroyed() override;
    void MakeInspectionCard();
    void ChooseHud();
    Routine FillCardPool();
    static Routine PreloadAttacks();
    Routine PlayQueue();
    Routine Play(Ptr<ActionSequenceInstance> instance);
    bool IsComputersMove(const MatchLogAnimationData& data) const;
    void ProcessStateUpdates(const ActionSequenceInstance& first);

    // ---- BoardConductorRemoteInput.cpp ----

    void ShowInstantDrag(PlayerControllerType side, const CcgRpc::HistoryInputVisualization& input);
    void ShowInstantHover(PlayerControllerType side, Ref<Card3D> card);
    bool IsHoverShown(PlayerControllerType side, Ref<Card3D> card) const;

    // ---- BoardConductorPreview.cpp ----

    void ClearZonePreviews(bool withHands);
    void ShowPreview(const CardPreviewRequest& request, bool isDoinkerInspection);
    Ref<Card3D> PreviewInZone(const CardPreviewRequest& request, Ref<Card3D> inspection);
    void ApplyDefaultInspectionCardPlacement(Card3D& inspection, Card3D& source, bool isDoinkerInspection) const;

    // ---- BoardConductorInput.cpp ----

    void ListenTo(MatchUI& hud);
    void SetSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge, const Vector3& offset = {});

    // Where the enlarged card stands on phones, and for the tutorial.
    Vector3 MobileLeftPlacement{-10, 0, 0};
    Vector3 MobileRightPlacement{10, 0, 0};
    Vector3 MobileMulliganInspectionPlacement{18, 0, 0};

    float _dragCardVPlaneHeight = 0;
    float _aiDelayTime = 1;
    bool _hasSequenceInProgress = false;
    // As it was before the match.
    int _screenTimeout = -1;
};
