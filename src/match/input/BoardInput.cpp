/*
 * Looks up what the host's command list allows, sends the answers and brings the board back to
 * rest. Answers go through Decide, which invalidates the list afterwards, so code that runs after
 * an answer must not count on List(). PredictPlay runs a locally built sequence and notes where
 * the card came from. Unless ForgetPredictedPlay is called first, the next SetUiToIdleState starts
 * TakeBack, which returns the card to that place.
 */
#include "match/input/BoardInput.h"

#include "cards/text/CardTextTags.h"
#include "config/GameManager.h"
#include "config/cards/CardDefinition.h"
#include "engine/ui/Button.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/BoardMessageTranslator.h"
#include "match/input/choices/CustomCommandController.h"
#include "ui/input/CursorVisuals.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/Tutorial.h"

using enum PlayerControllerType;

BoardInput::BoardInput(BoardConductor& conductor, CustomCommandController& choices, BoardMessageTranslator& translator)
    : _conductor(&conductor), _choices(&choices), _translator(&translator) {}

MatchUI& BoardInput::Hud() const {
    return *Board().MatchUI;
}

Ref<Card3D> BoardInput::FindCard(CardNetUid card) const {
    return card.IsValid() ? Board().FindCardByNetUid(card.Id) : nullptr;
}

// ---- The list ----

const CcgRpc::CardCommandState* BoardInput::FindState(CardNetUid card) const {
    return List() ? CardCommandStateUtilities::FindCardCommandState(List()->valid_commands(), card.Id) : nullptr;
}

const CcgRpc::CardCommandState& BoardInput::StateOf(CardNetUid card) const {
    const CcgRpc::CardCommandState* state = FindState(card);
    // Without a list or an entry, callers get the shared empty message and can read it without a
    // test for null.
    return state ? *state : CcgRpc::CardCommandState::default_instance();
}

bool BoardInput::IsValidCardCommand(CardCommand commands) const {
    return List() && AnyHas(List()->valid_commands(), commands);
}

// In their own main phase, players need not wait for animations.
bool BoardInput::CanLocalPlayerTakeAction() const {
    // The offer to end the turn, made in the player's own turn, is what marks the main phase.
    // Other choices wait until no sequence is in progress.
    const bool isMainPhase = Board().IsLocalPlayersTurn() && IsValidCardCommand(CardCommand::EndTurn);
    return Offer().CanPlayerTakeAction() && (isMainPhase || !Conductor().HasSequenceInProgress()) && !IsSpectating();
}

void BoardInput::InvalidateCommandList() {
    // Outside the player's own turn, their timer goes together with the list; within it, the timer
    // runs on from answer to answer until Action_EndTurn. The list is tested here because the
    // offer gives it up below.
    if (List() && !Board().IsLocalPlayersTurn()) {
        Hud().SetTurnTimeLength(Player, 0, 0);
        Hud().ResetTurnTimer(Player);
    }
    Board().IsDiscardUI = false;
    Board().CommandOffer.InvalidateCommandList();
    Hud().HideCancelActionWin();
    Hud().SetPlayerDeckIconInteract(false);
    Hud().SetOpponentDeckIconInteract(false);
    Choices().InvalidateCommandList();
}

void BoardInput::ActivateAbilityNoTarget(const Ref<Card3D>& card) {
    if (!card || !FindState(card->NetUid()))
        return;
    PlayAttackVoice(card);
    Decide(&GameNetworkManager::ActivateAbilityNoTarget, card->NetUid());
}

void BoardInput::AttackCard(CardNetUid attacker, CardNetUid target) {
    if (List() && Tutorial::Get().TryAttackCard(*List(), FindCard(attacker), FindCard(target)))
        Decide(&GameNetworkManager::AttackCard, attacker, target);
}

void BoardInput::AnswerCustomChoice() {
    // The test asks whether there is a choice, not what its number is, so index 0 is sent as well.
    if (std::optional<int32_t> index = Choices().GetCustomChoiceIndex())
        Decide(&GameNetworkManager::CustomChoice, *index);
}

// Sends nothing to the host: it asks the tutorial and tells it of the press, while Action_EndTurn
// gives the answer.
bool BoardInput::TryEndTurnButtonPress() const {
    if (!List() || !Tutorial::Get().TryEndTurnButtonPress(*List()))
        return false;
    Tutorial::Get().OnEndTurnButtonPressed(Board());
    return true;
}

void BoardInput::Action_EndTurn() {
    // Tested before anything changes, as Decide does nothing without a list and the turn would
    // look ended though no answer had gone out.
    if (!List())
        return;
    Hud().ResetTurnTimer(Player);
    // Comes before Decide, so that InvalidateCommandList already finds the turn over and clears
    // the length of the timer, too.
    Board().SetIsLocalPlayersTurn(false);
    Decide(&GameNetworkManager::EndTurn);
    if (auto avatar = Board().FindAvatarZone(Player)) {
        avatar->ToggleCurrentTurn(false);
        avatar->GetPlayerState()->IsMyTurn = false;
    }
    Hud().SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
    SetUiToIdleState({.RenewsGlows = true});
}

// ---- What both kinds of input show ----

void BoardInput::SetUiToIdleState(IdleOptions options) {
    EndDragVisuals();
    Conductor().HideDeclineToPlayWin();
    // IsDiscardUI must be read before it is reset below. InvalidateCommandList resets it as well,
    // so after an answer only RenewsGlows brings new glows, as in Action_EndTurn.
    if (options.RenewsGlows || Board().IsDiscardUI)
        Board().Highlights.MarkHighlightsDirty();
    Board().Highlights.HighlightUsableCards();
    Board().Highlights.ClearHalfHandCards();
    if (!options.KeepsPreview)
        Conductor().ClearCardPreview();
    CursorVisuals::Instance()->SetDefault();
    Hud().DiscardController->OnDiscardRejected();
    Board().IsDiscardUI = false;
    if (Hud().MulliganController)
        Hud().MulliganController->MulliganFocusNone();
    // The exchange empties _predictedPlay at once, so a second call cannot take the same card back
    // twice. TakeBack is static and gets its own copies, so it does not depend on this object
    // while it waits.
    if (_predictedPlay)
        Conductor().StartRoutine(TakeBack(_conductor, *std::exchange(_predictedPlay, std::nullopt)));
}

void BoardInput::EndDragVisuals() const {
    Conductor().HideTargetingReticle();
    Conductor().ClearDragCard(Player);
    Conductor().HideAllLanePreviews();
}

void BoardInput::PlayAttackVoice(const Ref<Card3D>& card) const {
    SequenceUtils::PlayCardVO(card, CardVOType::Attack, ExclusiveAttackVOList);
}

void BoardInput::ToggleGraveyardList(PlayerControllerType side) const {
    Conductor().ToggleGenericCardPicker(Board().Piles.Graveyard(side), side == Player
                                                                           ? CardListPickerType::MyGraveyard
                                                                           : CardListPickerType::OtherGraveyard);
}

void BoardInput::ToggleMuteChoice() const {
    const Ptr<MatchPlayerData> opponent = Board().FindMatchPlayerData(Opponent);
    if (opponent && !opponent->isAIPlayer)
        Hud().ToggleOpponentEmotesWin();
}

CardPreviewRequest BoardInput::PreviewOf(const Ref<Card3D>& card) const {
    const CcgRpc::CardCommandState* state = card ? FindState(card->NetUid()) : nullptr;
    // An entry in the list is enough for IsUsable, whatever its commands are. With no card, the
    // zone is `None` and all flags are false.
    return {.SourceCard = card,
            .IsHandCard = ZoneOf(card) == GameZoneName::Hand,
            .IsProphecyCard = ZoneOf(card) == GameZoneName::Prophecy,
            .IsUsable = state && Offer().CanPlayerTakeAction(),
            .IsStrongHint = state && Has(*state, CardCommand::StrongHint)};
}

CardRelativeEdgePosition BoardInput::SideForPrompt(const CcgRpc::CardCommandState& state) const {
    const Ref<IClientGameZone> hand = Board().FindLane(GameZoneName::Hand, Player);
    auto isInHand = [&](int32_t card) { return hand->ContainsCard(card); };
    // One target in the player's own hand is enough for Top, whether it is a target of the play or
    // of the active ability. Otherwise the prompt goes to the bottom.
    return std::ranges::any_of(state.play_targets(), isInHand) ||
                   std::ranges::any_of(state.active_ability_targets(), isInHand)
               ? CardRelativeEdgePosition::Top
               : CardRelativeEdgePosition::Bottom;
}

void BoardInput::ShowTargetPrompt(const CcgRpc::CardCommandState& state, CardNetUid source,
                                  std::function<void()> onDecline) const {
    const bool mayDecline = Has(state, CardCommand::DeclineToPlay) && !IsSpectating();
    Conductor().ShowSmallDeclineToPlayWin(state.targeting_prompt_loc_key(), FindCard(source), SideForPrompt(state),
                                          mayDecline, mayDecline ? std::move(onDecline) : nullptr);
    // Has to follow the call above, which fills the window with the prompt of the card.
    if (IsSpectating())
        Hud().CancelActionWin->SetText(WatcherTexts::WhoChooses(Board(), Offer().ShownSide()));
}

void BoardInput::ShowBetrayPrompt(const CcgRpc::CardCommandState& state, std::function<void()> onDecline) const {
    if (IsSpectating())
        return Conductor().ShowFullBetrayWin(WatcherTexts::WhoChooses(Board(), Offer().ShownSide()), false, nullptr);
    std::string text = Localized("gameterm.Betray.chooseCreature");
    // The first display card supplies the values for the tags in the text. Without one, the text
    // is shown as it was localised.
    if (!state.display_cards().empty()) {
        Ptr<ClientCard> action = SequenceUtils::CreateClientCard(state.display_cards(0));
        text = DynamicTextUtilities::ParseStringDynamicTags_FindPlayerStateFromBoardState(
            text, {.ClientCard = action.Get(), .Surroundings = &Board()});
    }
    Conductor().ShowFullBetrayWin(text, true, std::move(onDecline));
}

void BoardInput::StartDiscard(const Ref<Card3D>& card, ClientGameZonePosition lane) const {
    // The card and its ClientCard must exist. An unknown definition is allowed and leaves the
    // discard without a lane.
    const Ptr<CardDefinition> kind = GameManager::Instance().LookUpCardDefinition(card->ClientCard->CardId);
    EndDragVisuals();
    Conductor().SetIsLeaving(card, true);
    Conductor().ClearCardPreview();
    CursorVisuals::Instance()->SetDefault();
    Hud().DiscardController->OnDiscardStart(card,
                                            kind ? Board().FindLane(kind->ZoneLookupBoard, Player, lane) : nullptr,
                                            Board().FindGameZoneWithCard(card));
    card->SetAnimating(true);
    // Stays true until SetUiToIdleState or InvalidateCommandList ends the discard.
    Board().IsDiscardUI = true;
    Board().Highlights.MarkHighlightsDirty();
}

// ---- A play that is shown before it is sent ----

void BoardInput::PredictPlay(const Card3D& card, int32_t laneIndex, int32_t positionIndex) {
    const ClientCard& model = *card.ClientCard;
    Ref<IClientGameZone> from = Board().FindGameZoneWithCard(model.NetUid.Id);
    // Noted before the sequence starts, because that moves the card away. The card must lie in a
    // zone, as `from` is used untested.
    _predictedPlay = {model.NetUid, from->GameZoneName(), from->FindIndexForCard(model.NetUid.Id)};

    auto header = std::make_shared<CcgRpc::HistoryItem>();
    header->set_type(CcgRpc::EVENT_PLAY_CARD);
    header->set_acting_player_instance_id(model.OwnerNetId.Id);
    header->set_actor_card_net_uid(model.NetUid.Id);

    // The position in this item is the destination: the given lane and index on the owner's
    // creature board.
    auto action = std::make_shared<CcgRpc::HistoryItem>();
    action->set_type(CcgRpc::ACTION_PLAY_TO_BOARD);
    CcgRpc::HistoryCard& played = *action->add_affected_cards_array();
    played.set_card_id(model.CardId);
    played.set_card_net_uid(model.NetUid.Id);
    CcgRpc::CardPosition& place = *played.mutable_current_position();
    place.set_owning_player_uid(model.OwnerNetId.Id);
    place.set_game_zone_type(static_cast<int32_t>(GameZoneType::Board));
    place.set_game_zone_name(static_cast<int32_t>(GameZoneName::CreatureBoard));
    place.set_lane_index(laneIndex);
    place.set_position_index(positionIndex);

    // The sequence is looked up by the type of the action and played by the conductor; nothing is
    // sent to the host here.
    Conductor().ReceiveNewActionSequence(Make<ActionSequenceInstance>(_translator->FindSequence(action->type()),
                                                                      Make<MatchLogAnimationData>(header, action)));
}

Routine BoardInput::TakeBack(Ref<BoardConductor> conductor, PredictedPlay play) {
    Ref<BoardState> board = conductor->BoardState;
    // Landed means that the card's own record names the creature board, its animation is over and
    // the board really holds it there. Record and zone change in separate steps, so both are
    // asked. ZoneOf comes first and stops a missing card from being dereferenced.
    auto hasLanded = [board, play] {
        Ref<Card3D> card = board->FindCardByNetUid(play.Card.Id);
        return ZoneOf(card) == GameZoneName::CreatureBoard && !card->Animating() &&
               board->FindGameZoneWithCard(card)->GameZoneName() == GameZoneName::CreatureBoard;
    };
    // The second condition ends the wait when the sequences are over and the card never landed.
    // Then there is nothing to take back, and the routine stops below.
    co_await WaitUntil([=] { return hasLanded() || !conductor->HasSequenceInProgress(); });
    if (!hasLanded())
        co_return;
    Ref<Card3D> card = board->RemoveAndGetCard(play.Card.Id);
    card->ClientCard->GameZoneName = play.FromZone;
    card->SetLayoutStyle(CardVisualLayoutType::Default);
    card->RefreshAllVisuals(board);
    // Goes back to the noted index, not to the end: a card played from index 2 of the hand returns
    // to index 2.
    board->FindLane(play.FromZone, Player)->AddCard(card, play.FromIndex);
    board->Highlights.MarkHighlightsDirty();
}

// ---- Which cards can be pointed at ----

bool BoardInput::BelongsToLocalPlayer(const Card3D& card) {
    return SequenceUtils::SideOf(card.OwnerNetId) == Player;
}

GameZoneName BoardInput::ZoneOf(const Ref<Card3D>& card) {
    return card && card->ClientCard ? card->ClientCard->GameZoneName : GameZoneName::None;
}

bool BoardInput::IsHandTypeZone(GameZoneName zone) {
    return zone == GameZoneName::Hand || zone == GameZoneName::Prophecy || zone == GameZoneName::Betray;
}

bool BoardInput::HandFocus_IsValidFocusCard(const Ref<Card3D>& card) {
    // Revealed cards of both sides qualify in whatever zone. A card that is not revealed must
    // belong to the local player and lie in a zone of the hand type.
    return card && (card->IsRevealed() || (IsHandTypeZone(ZoneOf(card)) && BelongsToLocalPlayer(*card)));
}

bool BoardInput::BoardFocus_IsValidFocusCard(const Ref<Card3D>& card, bool ownedByLocalPlayer) {
    // The zone is compared first, since it is `None` for a missing card and so keeps the
    // dereference after it from running.
    return ZoneOf(card) == GameZoneName::CreatureBoard && BelongsToLocalPlayer(*card) == ownedByLocalPlayer;
}

bool BoardInput::SupportFocus_IsValidFocusCard(const Ref<Card3D>& card, bool ownedByLocalPlayer) {
    // Relies on the same order of tests as BoardFocus_IsValidFocusCard.
    return ZoneOf(card) == GameZoneName::SupportBoard && BelongsToLocalPlayer(*card) == ownedByLocalPlayer;
}
