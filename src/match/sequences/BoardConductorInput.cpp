/*
 * Carries input to the board and the HUD, and the HUD's events back out through the conductor's
 * own. `ListenTo` passes button presses on unchanged and handles only the hand count and the
 * picker's selection itself, leaving the selection in `BoardState->CardListSelections`. Dragging
 * and aiming are handed to the zone that holds the card or to the targeting controller. The three
 * prompts share `AskPlayer`, which opens the window first, so that text and position are applied
 * to a window that is already shown.
 */
#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "cards/text/CardTextTags.h"
#include "engine/draw/Camera.h"
#include "match/board/BoardState.h"
#include "match/board/mat/RuneWaves.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/CancelActionWin.h"
#include "match/sequences/BoardConductor.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

constexpr const char* CardClickSound_ = "ui_button_1";

// A held card may sit in any of these three zones, so the action runs on each one that the side
// has. Zones that are missing are skipped, and the action must therefore be harmless for a hand
// that holds no dragged card.
void ForEachHandOf(const BoardState& board, PlayerControllerType side, void (CardHandController::*act)()) {
    for (GameZoneName name : {GameZoneName::Hand, GameZoneName::Prophecy, GameZoneName::Betray}) {
        if (auto zone = board.FindLane<CardHandController>(name, side))
            (*zone.*act)();
    }
}

// Common start of the three prompts: opens the window, blocks the end of the turn while the
// question stands, and returns the window for the caller to fill in.
CancelActionWin& AskPlayer(MatchUI& hud, CancelActionWin::CancelLayout layout, bool showCancel,
                           std::function<void()> onCancel) {
    hud.ShowCancelActionWin(layout, showCancel, std::move(onCancel));
    hud.SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
    return *hud.CancelActionWin;
}

// The window is anchored by the edge that faces the card: one that stands at the card's `Right`
// edge is held by its own `Left`. `Center` is not in the table and so stays `Center`.
CardRelativeEdgePosition OppositeOf(CardRelativeEdgePosition edge) {
    using enum CardRelativeEdgePosition;
    constexpr std::pair<CardRelativeEdgePosition, CardRelativeEdgePosition> Opposites[] = {
        {Top, Bottom}, {Bottom, Top}, {Left, Right}, {Right, Left}};
    for (auto [one, other] : Opposites) {
        if (one == edge)
            return other;
    }
    return Center;
}

}  // namespace

// ---- The HUD ----

void BoardConductor::ListenTo(MatchUI& hud) {
    using enum PlayerControllerType;
    hud.OnEndTurnPressed.Add(this, [this] { OnEndTurnPressed(); });
    hud.OnUserEmote.Add(this, [this](UserEmoteType type) { OnUserEmote(type); });
    hud.OnPlayerGraveyardPressed.Add(this, [this] { OnDisplayGraveyardContents(Player); });
    hud.OnOpponentGraveyardPressed.Add(this, [this] { OnDisplayGraveyardContents(Opponent); });
    hud.OnPlayerDeckIconPressed.Add(this, [this] { OnDeckIconPressed(Player); });
    hud.OnOpponentDeckIconPressed.Add(this, [this] { OnDeckIconPressed(Opponent); });
    hud.OnCardPickerClose.Add(this, [this](CardListPicker&) { OnCloseCardPickerList(); });
    // The count is read from the zone at the moment the tooltip opens. Without a hand zone the
    // number shown before is left alone.
    hud.OnDeckTooltipShow.Add(this, [this](PlayerControllerType side) {
        if (auto hand = BoardState->FindLane(GameZoneName::Hand, side))
            BoardState->MatchUI->UpdateHandCount(side, hand->GetCardCount());
    });
    // The list is emptied first, so it holds this selection alone. A row without a client card
    // still adds an empty entry, which keeps the list as long as the selection; only the logged
    // names leave such rows out. The picker is closed last, when the result is already stored.
    hud.OnCardPickerSelect.Add(this, [this](CardListPicker&, const std::vector<CardListPicker::CardItemData>& rows) {
        std::string names;
        BoardState->CardListSelections.clear();
        for (const CardListPicker::CardItemData& row : rows) {
            BoardState->CardListSelections.push_back(row.ClientCard);
            if (row.ClientCard && row.ClientCard->BaseCard)
                names += row.ClientCard->BaseCard->Name + ", ";
        }
        Log::Info(Format("User selected: {0}", names));
        HideGenericCardPicker();
    });
}

// With a picker open, a request of the same type closes it, one of another type replaces it, and
// neither touches an open `CustomUI` picker. A `CustomUI` request skips these checks: it replaces
// whatever is open, even another `CustomUI` list, and never closes it.
void BoardConductor::ToggleGenericCardPicker(const std::vector<Ptr<ClientCard>>& cards, CardListPickerType type) {
    MatchUI& hud = *BoardState->MatchUI;
    if (hud.GetCardListPickerActive() && type != CardListPickerType::CustomUI) {
        if (hud.GetCardListPickerType() == type)
            return HideGenericCardPicker();
        if (hud.GetCardListPickerType() == CardListPickerType::CustomUI)
            return;
    }
    hud.SetCardListPickerData(cards, type);
    hud.SetCardListPickerActive(true);
}

void BoardConductor::HideGenericCardPicker() {
    BoardState->MatchUI->SetCardListPickerActive(false);
}

// ---- Dragging ----

void BoardConductor::SetDragCard(Ref<Card3D> card) {
    // No card means no click sound either. A card that no hand holds still clicks, but nothing is
    // dragged.
    if (!card)
        return;
    AudioPlaybackManager::PlayFxSfxAudio(CardClickSound_, 0);
    if (auto zone = BoardState->FindGameZoneWithCard<CardHandController>(card->NetUid().Id))
        zone->SetDragCard(*BoardState, card);
}

void BoardConductor::DetachDragCard(PlayerControllerType side) {
    ForEachHandOf(*BoardState, side, &CardHandController::DetachDragCard);
}

void BoardConductor::ClearDragCard(PlayerControllerType side) {
    ForEachHandOf(*BoardState, side, &CardHandController::ClearDragCard);
}

// The card must exist, also when the mark is taken away, because its id finds the hand. Passing
// false clears the mark of that hand, whichever card had it.
void BoardConductor::SetIsLeaving(Ref<Card3D> card, bool isLeaving) {
    if (auto hand = BoardState->FindGameZoneWithCard<CardHandController>(card->NetUid().Id))
        hand->SetLeavingCard(isLeaving ? card : nullptr);
}

void BoardConductor::RemoveCardFromHand(CardNetUid card) {
    if (auto hand = BoardState->FindLane(GameZoneName::Hand, PlayerControllerType::Player))
        hand->RemoveAndRecycleCard(*BoardState, card.Id);
}

// ---- Aiming ----

void BoardConductor::HideAllLanePreviews() {
    for (const auto& zone : BoardState->ClientGameZones) {
        zone->SetViableLaneActive(false);
        zone->SetLaneSelectionGlowActive(false);
    }
}

bool BoardConductor::IsTargetingReticleActive() const {
    return BoardState->TargetController->IsActive();
}

// The context is set even without a source card; the reticle is then not moved.
void BoardConductor::ShowTargetingReticle(Ref<Card3D> from, Vector2 screenPosition, TargetingContext context) {
    BoardState->TargetController->SetTargetingContext(context);
    if (from)
        BoardState->TargetController->DragMoveScreenPosition(*BoardState, *from, screenPosition);
}

void BoardConductor::HideTargetingReticle() {
    BoardState->TargetController->DragEnd();
}

void BoardConductor::UpdateRuneWaveInputController(Vector2 screenPosition) {
    if (BoardState->RuneWaveInputController)
        BoardState->RuneWaveInputController->AddScreenPosition(screenPosition);
}

// Every card in the list hears which card is pointed at, so each can decide for itself whether it
// is linked. Empty entries are allowed.
void BoardConductor::UpdateLinks(CardNetUid pointedAt, const std::vector<Ref<Card3D>>& cards) {
    for (const auto& card : cards) {
        if (card)
            card->UpdateLinks(pointedAt);
    }
}

// The sign of the turn from a over b to c. With y pointing up, 1 is clockwise, -1 counterclockwise
// and 0 straight: for (0,0), (1,0), (1,1) the value is 0 * 0 - 1 * 1 = -1.
int BoardConductor::LineOrientation(Vector2 a, Vector2 b, Vector2 c) {
    const float turn = (b.y - a.y) * (c.x - b.x) - (b.x - a.x) * (c.y - b.y);
    return (turn > 0) - (turn < 0);
}

// Two segments cross when the ends of each lie on different sides of the other. For (0,0)-(2,2)
// and (0,2)-(2,0) the pairs are -1 and 1, then 1 and -1, so they cross. An end that just touches
// the other segment gives 0 against 1 or -1 and counts as crossing. On one line all four are 0,
// hence false.
bool BoardConductor::DoLinesIntersect(Vector2 a1, Vector2 b1, Vector2 a2, Vector2 b2) {
    return LineOrientation(a1, b1, a2) != LineOrientation(a1, b1, b2) &&
           LineOrientation(a2, b2, a1) != LineOrientation(a2, b2, b1);
}

// ---- What the host asks for ----

void BoardConductor::ShowFullDeclineToPlayWin(const std::string& textKey, bool showCancel,
                                              std::function<void()> onCancel) {
    auto& window =
        AskPlayer(*BoardState->MatchUI, CancelActionWin::CancelLayout::Full, showCancel, std::move(onCancel));
    // An empty key leaves the text that the window already has.
    if (!textKey.empty())
        window.SetTextKey(textKey);
}

void BoardConductor::ShowFullBetrayWin(const std::string& text, bool showCancel, std::function<void()> onCancel) {
    auto& window =
        AskPlayer(*BoardState->MatchUI, CancelActionWin::CancelLayout::Full, showCancel, std::move(onCancel));
    // Unlike the key of the window above, this is finished text and is not looked up.
    if (!text.empty())
        window.SetText(text);
}

void BoardConductor::ShowSmallDeclineToPlayWin(const std::string& textKey, Ref<Card3D> card,
                                               CardRelativeEdgePosition edge, bool showCancel,
                                               std::function<void()> onCancel) {
    auto& window =
        AskPlayer(*BoardState->MatchUI, CancelActionWin::CancelLayout::Small, showCancel, std::move(onCancel));
    // Here an empty key blanks the text instead of keeping it. With a card that has a model, the
    // localised text is parsed first, so that its tags are filled from that card and the board;
    // otherwise the plain key is enough.
    if (textKey.empty())
        window.SetText("");
    else if (!card || !card->ClientCard)
        window.SetTextKey(textKey);
    else
        window.SetText(DynamicTextUtilities::ParseStringDynamicTags_FindPlayerStateFromBoardState(
            Localized(textKey), {.ClientCard = card->ClientCard.Get(),
                                 .Card = card->ClientCard->ShownCard().Get(),
                                 .Surroundings = BoardState.Get()}));
    SetSmallDeclineToPlayPosition(card, edge);
}

void BoardConductor::UpdateSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge,
                                                      const Vector3& offset) {
    if (BoardState->MatchUI->CancelActionWin->IsShowing())
        SetSmallDeclineToPlayPosition(card, edge, offset);
}

void BoardConductor::SetSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge,
                                                   const Vector3& offset) {
    BoardState->MatchUI->CancelActionWin->SetSmallPosition(DetermineSmallDeclineToPlayPosition(card, edge, offset),
                                                           OppositeOf(edge));
}

Vector3 BoardConductor::DetermineSmallDeclineToPlayPosition(Ref<Card3D> card, CardRelativeEdgePosition edge,
                                                            const Vector3& offset) const {
    if (!card)
        return Vector3::Zero;
    // The board and the HUD are seen by different cameras, so the point goes through screen
    // coordinates, which both share. The offset is added before that step and is therefore
    // measured on the board.
    const Vector3 seen = BoardState->InputCamera->WorldToScreen(card->GetRelativePosition(edge) + offset);
    return BoardState->UICamera->ScreenToWorld(seen);
}

void BoardConductor::HideDeclineToPlayWin() {
    BoardState->MatchUI->HideCancelActionWin();
}
