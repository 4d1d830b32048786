/*
 * Connects the deck and discard pile controls of the HUD with the rest of a match. Presses and
 * hovers go out as MatchUI's own events, while counts, pile contents and effects come in through
 * the update methods. When a pile changes on the board, its effect lights up, and the card list is
 * refilled if it is open on that very pile. _currentPickerType and the active state of the list
 * object decide this together, and _lastDeckCount carries the deck's size over to the tooltips.
 * ListenToPiles reads the board, so _boardState has to be set before it runs.
 */
#include "audio/AudioPlaybackManager.h"
#include "cards/hangers/CardHangers.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Director.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "match/board/BoardDecks.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/players/PlayerInfoPanel.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/controls/TooltipTrigger3D.h"
#include "ui/localisation/LocalizationManager.h"

using enum PlayerControllerType;

// The player is warned when the deck has fewer cards.
static constexpr int32_t LowDeckCount = 6;

// Serves both the tooltip on a pile and the heading of the open list, so the two agree. A list
// that is not a discard pile gets the general title, for a watcher as well.
static std::string TitleOf(const BoardState& board, CardListPickerType type) {
    if (type != CardListPickerType::MyGraveyard && type != CardListPickerType::OtherGraveyard)
        return Localized("hud.list.title");
    const PlayerControllerType side = type == CardListPickerType::MyGraveyard ? Player : Opponent;
    if (GameNetworkManager::Instance()->IsSpectating())
        return WatcherTexts::About(board, side, "hud.playersPile");
    return Localized(side == Player ? "hud.ownPile" : "hud.opponentsPile");
}

void MatchUI::ListenToPiles() {
    GraveyardButtons[Player]->OnClick.Add(this, [this] { OnPlayerGraveyardPressed(); });
    GraveyardButtons[Opponent]->OnClick.Add(this, [this] { OnOpponentGraveyardPressed(); });
    _myInfoPanel->OnDeckButtonPressed.Add(this, [this] { OnPlayerDeckIconPressed(); });
    _urInfoPanel->OnDeckButtonPressed.Add(this, [this] { OnOpponentDeckIconPressed(); });

    // From here on the board itself reports changed piles, and ShowGraveyard fetches the cards of
    // the side that it names.
    _boardState->Piles.OnGraveyardChanged.Add(this, &MatchUI::ShowGraveyard);

    for (PlayerControllerType side : BothPlayers) {
        FindPlayerInfoPanel(side)->Initialize();
        const Ref<TooltipTrigger> onPile = GraveyardButtons[side]->GetComponent<TooltipTrigger>();
        const CardListPickerType pile =
            side == Player ? CardListPickerType::MyGraveyard : CardListPickerType::OtherGraveyard;
        // The title is worked out each time the tooltip shows, not once here. The handler outlives
        // this loop, so it captures copies instead of references to the loop's locals.
        onPile->OnTooltipShow = [onPile, pile, board = _boardState] {
            onPile->SetLocalizedMessages({TitleOf(*board, pile)});
        };
        // One handler serves the HUD's tooltip and the one on the board's deck. It only raises the
        // event; the text of both is written by UpdateHandCount.
        auto askForCounts = [hud = Ref<MatchUI>(this), side] {
            if (hud)
                hud->OnDeckTooltipShow(side);
        };
        _deckCountTooltips2d[side]->OnTooltipShow = askForCounts;
        _deckCountTooltips3d[side] = _boardState->Decks->DeckMeshRenderer[side]->GetComponent<TooltipTrigger3D>();
        // The deck's mesh may carry no tooltip. The empty reference is stored all the same, and
        // UpdateHandCount tests it again before use.
        if (Ref<TooltipTrigger3D> onDeck = _deckCountTooltips3d[side]) {
            onDeck->SetIsDynamicTooltipText(true);
            onDeck->OnTooltipShow = askForCounts;
        }
    }

    CardListPicker& picker = *_cardListPicker;
    picker.Initialize(this, _boardState);
    // The events pass the picker itself along, so a listener can question it without reaching into
    // the HUD.
    picker.OnUserClose.Add(this, [this] { OnCardPickerClose(*_cardListPicker); });
    picker.OnUserCancel.Add(this, [this] { OnCardPickerCancel(*_cardListPicker); });
    picker.OnUserSelect.Add(this, [this](const auto& rows) { OnCardPickerSelect(*_cardListPicker, rows); });
}

// --- Decks ---

void MatchUI::UpdateDeckCount(PlayerControllerType ownerType, int32_t deckCount, int32_t handCount) {
    // The new count has to be stored before UpdateHandCount runs, because that reads it back for
    // the tooltip. Going from 7 to 6 plays the plain change effect, from 6 to 5 the warning. A
    // repeated count plays neither, yet the texts are written again. The stored count starts at 0,
    // so a first count of 30 is a change.
    bool hasChanged = std::exchange(_lastDeckCount[ownerType], deckCount) != deckCount;
    _deckCountTexts[ownerType]->SetText(std::to_string(deckCount));
    UpdateHandCount(ownerType, handCount);
    if (hasChanged && deckCount < LowDeckCount)
        FindPlayerInfoPanel(ownerType)->PlayDeckCountWarnFx();
    else if (hasChanged)
        FindPlayerInfoPanel(ownerType)->PlayDeckCountChangeFx();
}

// The hand's size is not kept, so the caller passes it each time, while the deck's size is the one
// that UpdateDeckCount stored last. Before that it reads as 0.
void MatchUI::UpdateHandCount(PlayerControllerType ownerType, int32_t handCount) {
    const int32_t deckCount = _lastDeckCount[ownerType];
    const char* key = ownerType == Player ? "match.tooltip.playerDeckAndHand" : "match.tooltip.opponentDeckAndHand";
    const std::string text = GameNetworkManager::Instance()->IsSpectating()
                                 ? WatcherTexts::WhoseDeckAndHand(*_boardState, ownerType, deckCount, handCount)
                                 : Localized(key, deckCount, handCount);
    _deckCountTooltips2d[ownerType]->SetLocalizedMessages({text});
    if (_deckCountTooltips3d[ownerType])
        _deckCountTooltips3d[ownerType]->SetLocalizedMessages({text});
}

void MatchUI::SetPlayerDeckIconInteract(bool canInteract) {
    _myInfoPanel->SetPlayerDeckIconInteract(canInteract);
}

void MatchUI::SetOpponentDeckIconInteract(bool canInteract) {
    // The panel's method has the same name for both sides; the panel it is called on decides whose
    // icon is meant.
    _urInfoPanel->SetPlayerDeckIconInteract(canInteract);
}

// --- Discard piles ---

void MatchUI::TriggerPlayerGraveyardUIAndList(const Cards& currentCardList) {
    GraveyardFx[Player]->SetActive(true);
    RefillOpenGraveyard(CardListPickerType::MyGraveyard, currentCardList);
}

void MatchUI::TriggerOpponentGraveyardUIAndList(const Cards& currentCardList) {
    GraveyardFx[Opponent]->SetActive(true);
    RefillOpenGraveyard(CardListPickerType::OtherGraveyard, currentCardList);
}

void MatchUI::ShowGraveyard(PlayerControllerType side) {
    if (side == Player)
        TriggerPlayerGraveyardUIAndList(_boardState->Piles.PlayerGraveyard);
    else
        TriggerOpponentGraveyardUIAndList(_boardState->Piles.OpponentGraveyard);
}

// Unlike the two Trigger methods, this lights no effect. At most one of the calls refills the
// list, since _currentPickerType can match only one pile.
void MatchUI::UpdateGraveyards(const Cards& playerGraveyard, const Cards& opponentGraveyard) {
    RefillOpenGraveyard(CardListPickerType::MyGraveyard, playerGraveyard);
    RefillOpenGraveyard(CardListPickerType::OtherGraveyard, opponentGraveyard);
}

void MatchUI::RefillOpenGraveyard(CardListPickerType type, const Cards& cards) {
    // Both tests are needed: hiding the list leaves _currentPickerType as it was, so the type
    // alone does not tell that the pile is on view. The refill passes no options, which keeps the
    // list one that is only looked at.
    if (_currentPickerType == type && GetCardListPickerActive())
        SetCardListPickerData(cards, type);
}

// --- Effects ---

void MatchUI::PlayFx(MatchUiFxType type, PlayerControllerType ownerType, const std::string& fxAudioName) {
    // The two banish effects are started with Play. The other types are switched on at the side's
    // panel, and StopFx is the call that switches them off.
    if (type == MatchUiFxType::BanishDeck)
        DeckBanishVisuals[ownerType]->Play();
    else if (type == MatchUiFxType::BanishCemetery)
        GraveyardBanishVisuals[ownerType]->Play();
    else
        FindPlayerInfoPanel(ownerType)->SetNeedActionFx(type, true);
    // An empty name means an effect without sound.
    if (!fxAudioName.empty())
        AudioPlaybackManager::PlayFxSfxAudio(fxAudioName, 0);
}

void MatchUI::StopFx(MatchUiFxType type, PlayerControllerType ownerType) {
    FindPlayerInfoPanel(ownerType)->SetNeedActionFx(type, false);
}

// --- The list of cards ---

void MatchUI::SetCardListPickerData(Cards clientCards, CardListPickerType pickerType, CardListPicker::Options options) {
    // Fills the list but does not open it; that is left to SetCardListPickerActive. The type is
    // remembered for RefillOpenGraveyard.
    _currentPickerType = pickerType;
    _cardListPicker->SetTitle(TitleOf(*_boardState, pickerType));
    _cardListPicker->SetData(std::move(clientCards), std::move(options));
}

void MatchUI::SetCardListPickerActive(bool active) {
    _cardListPicker->Object().SetAsLastSibling();
    _cardListPicker->Object().SetActive(active);
    // The boxes about a card of the list have come to the front, and must not hide what is announced later.
    if (const Ref<ErrorMessageController>& line = ErrorMessageController::Instance(); line && !active)
        _cardHangers->StandBehind(line->Object());
    // On a phone the open list covers the piles that these effects point at.
    if (active && PlatformUtils::IsMobileLayout()) {
        StopFx(MatchUiFxType::DeckNeedAction, Player);
        StopFx(MatchUiFxType::DiscardNeedAction, Player);
    }
}

bool MatchUI::GetCardListPickerActive() const {
    return _cardListPicker->Object().IsActive();
}

void MatchUI::HideAndCleanupCardListPicker() {
    // Goes through SetCardListPickerActive instead of hiding the object directly, so that the
    // boxes about a card are also put back behind the message line.
    _cardListPicker->CloseWindow();
    SetCardListPickerActive(false);
}
