/*
 * Shows what a gesture is doing, through previews, highlights, carried cards, the targeting
 * reticle, lane glows and prompts. The methods that start a drag, an aiming, a betrayal or a
 * discard replace _inputState as a whole and only then set up the visuals, since those read the
 * source card back from it. The move methods ask Gestures what letting go now would do, and that
 * answer picks the glows and the reticle. Prompt buttons only hand a command to
 * OnButtonActionClicked, which keeps it for the next frame.
 */
#include "audio/AudioPlaybackManager.h"
#include "cards/CardMomentum.h"
#include "config/match/LaneSides.h"
#include "engine/GameTime.h"
#include "match/hud/MatchUI.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/pointer/PointerInput.h"
#include "rules/commands/BoardLaneMask.h"
#include "ui/input/CursorVisuals.h"
#include "ui/neighbours/Tutorial.h"

using enum PlayerControllerType;
using Highlight = BoardHighlights::HighlightType;

namespace {

bool IsCreatureLane(const IClientGameZone& zone) {
    return zone.GameZoneName() == GameZoneName::CreatureBoard;
}

bool IsOwnHand(const IClientGameZone& zone) {
    return zone.GameZoneName() == GameZoneName::Hand && zone.PlayerControllerType() == Player;
}

bool IsLeft(const IClientGameZone& zone) {
    return zone.ClientGameZonePosition() == ClientGameZonePosition::Left;
}

// Whatever is not the player's counts as the opponent's, and whatever is not left counts as right.
// The result therefore means something only for creature lanes, which callers check first.
CcgRpc::BoardLaneTarget AsTarget(const IClientGameZone& lane) {
    if (lane.PlayerControllerType() == Player)
        return IsLeft(lane) ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE;
    return IsLeft(lane) ? CcgRpc::OTHER_LEFT_LANE : CcgRpc::OTHER_RIGHT_LANE;
}

// Tells whether the zone should glow as the place where the card would land. The side alone is
// compared first: with the pointer at LaneIndex 0, the left lanes of both players pass and the
// right ones fail.
bool WouldGoTo(const IClientGameZone& zone, const CcgRpc::CardCommandState& state, const BoardContext& pointer) {
    const bool isOnPointersSide =
        IsCreatureLane(zone) && pointer.overAnyLane && IsLeft(zone) == (SlotUnderPointer(pointer).LaneIndex == 0);
    if (!state.lane_targets().empty()) {
        const CcgRpc::BoardLaneTarget pointedAt = GetCurrentLaneTarget(pointer);
        // A card that hits a whole side lights both halves of it, even though the pointer is over
        // just one. Otherwise only the lane pointed at lights up.
        const bool hitsBothHalves = TargetsLane(state, IsLeft(zone) ? CcgRpc::ALL_LEFT_LANES : CcgRpc::ALL_RIGHT_LANES);
        return isOnPointersSide && TargetsLane(state, pointedAt) && (AsTarget(zone) == pointedAt || hitsBothHalves);
    }
    // The hand is asked before the lanes, so over the hand no lane glows for a card that can be
    // kept there.
    if (Has(state, CardCommand::PlayToHand) && pointer.overMyHand)
        return IsOwnHand(zone);
    // The owner of the zone is checked, not the half under the pointer: over the opponent's half
    // of a side, it is still the player's own lane that glows.
    return Has(state, CardCommand::PlayToPosition) && isOnPointersSide && zone.PlayerControllerType() == Player;
}

// Only sets where the card should go; its CardMomentum does the moving. A card without that
// component stays where it is.
void Carry(const Card3D& card, const Vector3& to) {
    if (auto momentum = card.GetComponent<CardMomentum>())
        momentum->SetTarget(to);
}

}  // namespace

// ---- Looking at cards ----

void PointerInput::FocusOn(InputStateType state, CardNetUid card) {
    // Replaces the whole state, so an active preview and the command context are gone afterwards.
    // The time is kept as the start of the focus.
    _inputState = {.State = state, .FocusContext = {card, GameTime::UnscaledNow()}};
}

// Records what is shown in _inputState, so it must come after FocusOn, which would wipe the
// record.
void PointerInput::ShowPreview(const CardPreviewRequest& request) {
    _input.Conductor().ReceiveCardPreviewRequest(request);
    _inputState.ActivePreview = request.SourceCard;
    _inputState.ActivePreviewHalf = request.SourceDoubleCardHalf;
}

void PointerInput::HandFocus_Card() {
    const Ref<Card3D>& card = _rawInput.cardUnderPointer;
    // The card that was enlarged before must not stay.
    if (card && card->Animating())
        return ClearState();
    // IsUsable is filled in by PreviewOf and later picks the cursor; the half comes from this
    // frame's pointer.
    CardPreviewRequest request = _input.PreviewOf(card);
    request.SourceDoubleCardHalf = _rawInput.doubleCardHalfUnderPointer;
    _input.EndDragVisuals();
    _input.Board().Highlights.HighlightUsableCards();
    FocusOn(InputStateType::HandFocus, _rawInput.cardUnderPointerId);
    ShowPreview(request);
    if (request.IsUsable)
        CursorVisuals::Instance()->SetOpenHand();
    else
        CursorVisuals::Instance()->SetDefault();
}

void PointerInput::BoardFocus_Card() {
    // Cleared before the new focus is set, or the clearing would take the new focus with it.
    ClearState();
    if (BoardInput::BelongsToLocalPlayer(*_rawInput.cardUnderPointer))
        _input.Board().Highlights.HighlightUsableHover(_rawInput.cardUnderPointerId);
    FocusOn(InputStateType::BoardFocus, _rawInput.cardUnderPointerId);
}

void PointerInput::Mulligan_FocusCard() {
    const Ref<Card3D>& half = _rawInput.doubleCardHalfUnderPointer;
    // On a double card the half under the pointer gets the focus instead of the whole card.
    _input.Hud().MulliganController->MulliganFocusCard(half ? half : _rawInput.cardUnderPointer);
    CursorVisuals::Instance()->SetOpenHand();
    FocusOn(InputStateType::MulliganFocus, _rawInput.cardUnderPointerId);
}

void PointerInput::Mulligan_ShowPreview() {
    if (Read().IsPreviewDue(_rawInput.cardUnderPointer))
        ShowPreview({_rawInput.cardUnderPointer, _rawInput.doubleCardHalfUnderPointer});
}

void PointerInput::Mulligan_Toggle() {
    _input.Hud().MulliganController->ToggleMulliganCard(_rawInput.cardUnderPointer);
    _input.Conductor().ClearCardPreview();
    // With an empty state the same card has to be focused anew, which also restarts the focus
    // time.
    _inputState = {};
}

// ---- Dragging ----

void PointerInput::Drag_Start() {
    // Copied out first, because the assignment below empties the focus context.
    const CardNetUid source = _inputState.FocusContext.FocusCardId;
    const Ref<Card3D> card = _input.FindCard(source);
    const CcgRpc::CardCommandState& state = _input.StateOf(source);
    _inputState = {.State = InputStateType::Dragging,
                   .CommandContext = {source},
                   .IsOutsideReturnToHandBounds = !IsPointerInsideReturnToHandBounds(_rawInput, _input.Board())};

    if (Has(state, CardCommand::Attack | CardCommand::ActiveAbility))
        _input.PlayAttackVoice(card);
    // Needs the new state, as it highlights for Source(). When it refuses, the drag that was just
    // begun is taken back.
    if (!HighlightDragTargets(state))
        return ClearState();

    // A carried card follows the pointer itself. Any other card stays in place and a reticle runs
    // from it to the pointer.
    if (IsCarried(state)) {
        card->RefreshAllVisuals(&_input.Board());
        _input.Conductor().SetDragCard(card);
        Carry(*card, _rawInput.dragCardPosition);
        card->SetGlowState(CardGlowState::UsableDragging);
    } else {
        if (card->IsInHand())
            AudioPlaybackManager::PlayFxSfxAudio("ui_button_1", 0);
        _input.Conductor().ShowTargetingReticle(card, _rawInput.screenPosition,
                                                DecideTargetingContextForInputCommandType(Read().EndOfDrag()));
        card->UseHalfHandPreview = BoardInput::ZoneOf(card) == GameZoneName::Hand;
        // An aiming card counts as leaving for the whole drag. For a carried card Drag_Move
        // decides this anew from where the pointer is.
        _input.Conductor().SetIsLeaving(card, true);
    }
    // Cleared last, because the carried card begins where its preview is.
    _input.Conductor().ClearCardPreview();
}

// False when the tutorial allows no attack yet.
bool PointerInput::HighlightDragTargets(const CcgRpc::CardCommandState& state) {
    // Such a card is put somewhere instead of aimed at another card, so it gets the closed hand
    // and no card targets. For the rest the first list with entries wins, in the order play,
    // attack, ability, equip.
    const bool isPlaced = IsCarried(state) || (Has(state, CardCommand::PlayToLane) && state.equip_targets().empty());
    Highlight targets = Highlight::None;
    if (isPlaced)
        CursorVisuals::Instance()->SetClosedHand();
    else if (!state.play_targets().empty())
        targets = Highlight::PlayTargets;
    else if (!state.attack_targets().empty())
        targets = Highlight::AttackTargets;
    else if (!state.active_ability_targets().empty())
        targets = Highlight::AbilityTargets;
    else if (!state.equip_targets().empty())
        targets = Highlight::EquipTargets;

    if (targets == Highlight::AttackTargets && !Tutorial::Get().TryBoardStartTargetingDrag(*_input.List()))
        return false;
    // Lane targets override the choice made above. A card with both equip and lane targets ends
    // with EquipAndLaneTargets, one with only lane targets with LaneTargets, even if it was None
    // before.
    if (!state.lane_targets().empty())
        targets = state.equip_targets().empty() ? Highlight::LaneTargets : Highlight::EquipAndLaneTargets;
    _input.Board().Highlights.ChangeHighlightState(targets, Source());
    return true;
}

void PointerInput::Drag_Move() {
    // Brought up to date before Read(), which hands the state to Gestures.
    _inputState.IsOutsideReturnToHandBounds = !IsPointerInsideReturnToHandBounds(_rawInput, _input.Board());
    const Ref<Card3D> card = _input.FindCard(Source());
    const InputCommandType end = Read().EndOfDrag();
    const bool isCarried = IsCarried(_input.StateOf(Source()));
    Move_UpdateHighlights(card, end, !isCarried);
    // If letting go now would only clear the state, the card is going back and must not be shown
    // as leaving.
    if (isCarried)
        _input.Conductor().SetIsLeaving(card, end != InputCommandType::ClearState);
}

// ---- Questions ----

void PointerInput::Targeting_Force() {
    // Needs a shown question with at least one entry; the first one is asked.
    const CcgRpc::CardCommandState& question = _input.Offer().Shown()->at(0);
    ClearState();
    _inputState = {.State = InputStateType::Targeting, .CommandContext = {ShownSourceOf(question)}};
    BeginAiming(question, question.lane_targets().empty() ? Highlight::AbilityTargets : Highlight::LaneTargets);
}

void PointerInput::Targeting_Start() {
    // Keeps where the card was dropped, because the pointer is about to leave that place to look
    // for a target.
    const LaneSlot slot = SlotUnderPointer(_input.Board().QueryBoardContext(_rawInput.worldPosition));
    // The new value is built in full before it is assigned, so Source() in it still names the
    // dragged card.
    _inputState = {.State = InputStateType::Targeting,
                   .CommandContext = {Source(), _rawInput.cardUnderPointerId, slot.LaneIndex, slot.PositionIndex}};
    const CcgRpc::CardCommandState& state = _input.StateOf(Source());
    BeginAiming(state, Highlight::PlayTargets);
    // Comes after BeginAiming, which ends the drag visuals.
    _input.Conductor().SetIsLeaving(_input.FindCard(Source()), true);
    // Only a card without equip targets is shown ahead of time in the slot where it was dropped.
    if (state.equip_targets().empty())
        _input.PredictPlay(*_input.FindCard(Source()), slot.LaneIndex, slot.PositionIndex);
}

// Expects _inputState to hold the source card already. The prompt's callback keeps this object's
// address, so it must not be called after the object is gone.
void PointerInput::BeginAiming(const CcgRpc::CardCommandState& state, Highlight targets) {
    _input.EndDragVisuals();
    CursorVisuals::Instance()->SetDefault();
    _input.ShowTargetPrompt(state, Source(), [this] { OnButtonActionClicked(InputCommandType::Action_DeclineToPlay); });
    _input.Board().Highlights.ChangeHighlightState(targets, Source());
    _input.Conductor().SetHandHalfPreviewActive(true);
}

void PointerInput::Targeting_Move() {
    Ref<Card3D> card = _input.FindCard(Source());
    // Worked out before the avatar may take the card's place below. Without a card the prompt goes
    // to the left.
    const CardRelativeEdgePosition edge =
        card ? _input.SideForPrompt(_input.StateOf(Source())) : CardRelativeEdgePosition::Left;
    // A card that has left the board aims from its player.
    if (!card)
        card = _input.Board().FindAvatar(Player);
    Move_UpdateHighlights(card, Read().EndOfTargeting(), true);
    DragTarget_ShowPreview();
    _input.Conductor().UpdateSmallDeclineToPlayPosition(card, edge);
}

void PointerInput::Betray_Start() {
    const CcgRpc::CardCommandState& question = _input.Offer().Shown()->at(0);
    ClearState();
    _inputState = {.State = InputStateType::Betraying,
                   .CommandContext = {.SourceCardId = CardNetUid(question.card_net_uid()), .LaneIndex = -1}};
    // Source() is the card of the question here, because the state was set just before.
    _input.Board().Highlights.HighlightAbilityTargets(Source());
    _input.ShowBetrayPrompt(question, [this] { OnButtonActionClicked(InputCommandType::Action_DeclineToBetray); });
}

// The action waits like a card of the hand, so its prompt comes back after each gesture.
void PointerInput::OfferToDeclineBetrayPlay() {
    if (!_input.IsValidCardCommand(CardCommand::BetrayPlay) || !_input.CanLocalPlayerTakeAction())
        return;
    // Takes the first command of the list as the play that waits.
    const CcgRpc::CardCommandState& play = _input.List()->valid_commands(0);
    // During a gesture that answers, the prompt is hidden. Afterwards it is shown again, but only
    // if none is up, so it is not rebuilt on each call.
    if (IsAnswering())
        _input.Conductor().HideDeclineToPlayWin();
    else if (!_input.Hud().CancelActionWin->IsShowing())
        _input.ShowTargetPrompt(play, ShownSourceOf(play),
                                [this] { OnButtonActionClicked(InputCommandType::Action_DeclineToPlay); });
}

void PointerInput::Discard_Start() {
    const bool isCreature = Has(_input.StateOf(Source()), CardCommand::PlayToPosition);
    // A card that isn't played to a position has no lane under the pointer that matters, and lane
    // 0 stands in for it.
    const int32_t lane =
        isCreature ? SlotUnderPointer(_input.Board().QueryBoardContext(_rawInput.worldPosition)).LaneIndex : 0;
    _inputState = {.State = InputStateType::Discarding,
                   .CommandContext = {.SourceCardId = Source(), .LaneIndex = lane}};
    _input.StartDiscard(_input.FindCard(Source()), LaneSides::PositionOf(lane));
}

void PointerInput::Discard_Toggle() {
    // The card chosen here is what Action_PlayCardWithDiscard later reads through SelectedCard.
    _input.Hud().DiscardController->ToggleDiscardCard(_rawInput.cardUnderPointer);
}

// ---- While the pointer moves ----

void PointerInput::Move_UpdateHighlights(const Ref<Card3D>& card, InputCommandType ifMoveEnded, bool isReticle) {
    const CcgRpc::CardCommandState& state = _input.StateOf(Source());
    const TargetingContext context = DecideTargetingContextForInputCommandType(ifMoveEnded);
    // A card that only goes to lanes skips this block, since it has no single card to hover. One
    // that can also equip goes through it.
    if (Has(state, CardCommand::PlayToEquip) || state.lane_targets().empty()) {
        // Over a mere position no card is hit, so the highlight stays as it was.
        if (context != TargetingContext::Position) {
            _input.Board().Highlights.ChangeHighlightState(
                context == TargetingContext::Invalid ? Highlight::TargetHoverInvalid : Highlight::TargetHover, Source(),
                _rawInput.cardUnderPointerId);
        }
        // Called with false as well, so the glow goes out once the pointer leaves a valid target.
        card->ToggleCardGlowAttacking((context == TargetingContext::Attack || context == TargetingContext::Spell) &&
                                      !card->IsInHand());
    }
    // New glows of cards dim all lanes, so they come first.
    _input.Board().Highlights.UpdateHighlightedCards();
    // Set after UpdateHighlightedCards, so that the carried card's own glow has the last word.
    if (!isReticle)
        card->SetGlowState(CardGlowState::UsableDragging);
    ShowViableLanes(state);
    // A creature that aims already stands in its lane.
    LightLaneUnderPointer(
        state, context != TargetingContext::Invalid && ifMoveEnded != InputCommandType::Action_PlayCardWithTarget);

    if (!isReticle)
        Carry(*card, _rawInput.dragCardPosition);
    else if (_rawInput.IsHeld() || !(_rawInput.isTouch || _rawInput.isOverUi))
        _input.Conductor().ShowTargetingReticle(card, _rawInput.screenPosition, context);
    else
        _input.Conductor().HideTargetingReticle();
}

void PointerInput::ShowViableLanes(const CcgRpc::CardCommandState& state) const {
    // Lanes are offered for a position only when the card has no play targets to choose.
    const bool seeksLane = Has(state, CardCommand::PlayToPosition) && state.play_targets().empty();
    for (const Ref<IClientGameZone>& zone : _input.Board().ClientGameZones) {
        if (IsOwnHand(*zone)) {
            zone->SetViableLaneActive(Has(state, CardCommand::PlayToHand));
        } else if (IsCreatureLane(*zone)) {
            // The mask is indexed by the zone's position, not by the LaneIndex of a slot.
            const bool isOpen = BoardLaneMaskUtilities::IsLaneSet(BoardLaneMask{state.valid_board_lanes()},
                                                                  static_cast<int32_t>(zone->ClientGameZonePosition()));
            // Lane targets may light lanes of either player, a play to a position only the
            // player's own. Each lane is set to on or off, so lights of an earlier card don't
            // linger.
            zone->SetViableLaneActive(TargetsLane(state, AsTarget(*zone)) ||
                                      (seeksLane && isOpen && zone->PlayerControllerType() == Player));
        }
    }
}

void PointerInput::LightLaneUnderPointer(const CcgRpc::CardCommandState& state, bool canEndHere) {
    const BoardContext pointer = _input.Board().QueryBoardContext(_rawInput.worldPosition);
    for (const Ref<IClientGameZone>& zone : _input.Board().ClientGameZones)
        zone->SetLaneSelectionGlowActive(canEndHere && WouldGoTo(*zone, state, pointer));

    // Set only while a card that seeks a position is dragged over a lane where it can't end.
    std::optional<int32_t> refusing;
    if (State() == InputStateType::Dragging && !canEndHere && pointer.overAnyLane &&
        Has(state, CardCommand::PlayToPosition))
        refusing = SlotUnderPointer(pointer).LaneIndex;
    // The exchange stores the new lane and gives back the old one, so a refusal shows once on
    // entering. Going from none to lane 0 shows it, staying on 0 does not, moving on to 1 shows
    // lane 1, and leaving shows nothing. Coming back shows it again.
    if (std::exchange(_inputState.RefusingLane, refusing) != refusing && refusing)
        _input.Board().LaneTypes.ShowLaneRefusal(LaneSides::PositionOf(*refusing));
}

// The wait runs from when the pointer came onto any card. Another card starts it anew only once it has run out.
void PointerInput::DragTarget_ShowPreview() {
    // With no pointer to speak of, such as after a finger is lifted, a shown preview stays as it
    // is.
    if (!_rawInput.IsHeld() && !_rawInput.IsHovering())
        return;
    const Ref<Card3D>& card = _rawInput.cardUnderPointer;
    const double now = GameTime::UnscaledNow();
    const bool hasWaited = _initialDragPreviewTime > 0 && now - _initialDragPreviewTime >= RestInspectionTimeThreshold_;
    // Also remembers a card whose wait is still running. If the pointer reaches one card at 10 s
    // and another before the threshold, the start stays at 10 s and the second card is previewed
    // at 10 s plus the threshold.
    const bool hasChanged = card && std::exchange(_inputState.ActivePreview, card) != card;
    if (!card || (hasWaited && hasChanged)) {
        // After a change the time is 0 for this frame; the next frame on the card enters the last
        // branch and starts the new wait.
        _initialDragPreviewTime = 0;
        _input.Conductor().ClearCardPreview();
    } else if (hasWaited) {
        ShowPreview({.SourceCard = card, .IsHandCard = BoardInput::ZoneOf(card) == GameZoneName::Hand});
    } else if (_initialDragPreviewTime == 0) {
        _initialDragPreviewTime = now;
        _input.Conductor().ClearCardPreview();
    }
}
