/*
 * Runs the draft of an arena deck, showing the cards on offer beside the deck so far and sending
 * each pick to the Arena service. GetDraftStateAndUpdateUI redraws from the service's run, both on
 * Show and after an accepted pick, so the window keeps no draft state of its own. Input on a card
 * goes through HandleChoice to the routine Pick, which hides the choices while it waits. The
 * redraw brings them back, or starts Close when nothing is on offer. A toggle slides the cost
 * widget, and a companion component lets the gamepad cross between choices and deck.
 */
#include "modes/arena/windows/ArenaDraftWin.h"

#include <algorithm>
#include <utility>

#include "audio/ArenaVOManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/hangers/MenuCardHangersManager.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardDragging.h"
#include "collection/decks/DeckCardsOverview.h"
#include "collection/decks/DeckMagicaCosts.h"
#include "config/GameManager.h"
#include "engine/Answer.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "menu/hints/MenuHints.h"
#include "modes/arena/ArenaDeck.h"
#include "services/core/LostAnswers.h"
#include "services/core/ServicesManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/FirstLook.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ArenaDraftWin, _quorrinWindow, _picksRemainingTitle, _prizeTitle, _picksRemainingText, _cardChoiceContainer,
         _deckCardTemplate, _cardChoiceHeight, _celebration, _deckCardsOverview, _deckCardListTooltipWidth,
         _magicaCostsWidget, _magicaWidgetToggle, _toggleBkdImage, _magicaWidgetAnimateSeconds);

namespace {

// Seconds for which the finished deck stays in view before Close darkens the screen.
constexpr float LastPickHideDelay_ = 1.25f;
constexpr const char* LegendaryCardShownSound_ = "Pack_reveallegendarycard";
constexpr const char* LegendaryCardShownSound2_ = "draft_crowdgasp_legendarypick_Grp";

// While MenuHints has something visible the line is dropped, not postponed.
void Announce(ArenaAudioTriggerType line) {
    if (!MenuHints::HasAnyVisibleDoinkers())
        ArenaVOManager::OnEventTriggered(line);
}

bool IsLegendary(int32_t cardId) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    // An id without a known card counts as not legendary.
    return card && card->Rarity == CardRarity::Legendary;
}

// The player owns a premium copy that the deck does not hold yet.
bool IsShownPremium(int32_t cardId, const InventoryDeck& deck) {
    Ptr<InventoryCardType> cardType = UIDeckUtils::FindCardType(cardId);
    auto line = std::ranges::find(deck.cards, cardId, &InventoryDeck::DeckCard::typeHash);
    // A card that is not in the deck counts as 0 there. With two premium copies owned and one in
    // the deck, 2 > 1 shows the premium look; once both are in, 2 > 2 fails and the plain one is
    // shown.
    return cardType && cardType->numPremium > (line == deck.cards.end() ? 0 : line->numPremium);
}

}  // namespace

void ArenaDraftWin::Created() {
    // The toggle may be left out. HandleMagicaToggled is reached only through it and therefore
    // does not test for it.
    if (_magicaWidgetToggle)
        _magicaWidgetToggle->OnValueChanged.Add(this, &ArenaDraftWin::HandleMagicaToggled);
}

void ArenaDraftWin::EachFrame() {
    // ShowChoices sets the flag, and it stays set until no choice is loading its art any more.
    // FinishLoad then runs on all choices in the same frame, once for each offer.
    if (!_cardsDirty || std::ranges::any_of(_deckCardDraftChoices, [](auto& card) { return card->IsCardArtLoading(); }))
        return;
    _cardsDirty = false;
    for (const Ref<DeckCard>& choice : _deckCardDraftChoices)
        choice->FinishLoad();
}

void ArenaDraftWin::Show(ArenaType arenaType) {
    _arenaType = arenaType;
    // Forgets the place picked in an earlier draft, so that LinkChoices starts at the first card
    // again.
    _lastDraftedCard = nullptr;
    AnimationUtils::PlayStandardInAnimation(Object());
    CloseMagicaWidgetAtOnce();
    _deckCardsOverview->SetGamepadForceSelection(false);
    GetDraftStateAndUpdateUI(false);
}

float ArenaDraftWin::GetRightPanelWidth() const {
    return _deckCardsOverview ? Rectangle::Of(*_deckCardsOverview).Width() : 0;
}

// --- Drawing ---

void ArenaDraftWin::GetDraftStateAndUpdateUI(bool playNewCardFx) {
    // Cleared first, so that the gamepad input does nothing if this redraw ends early or shows no
    // card. LinkChoices sets it again.
    _rightMostCardChoice = nullptr;
    const Ptr<ArenaClientInstance> run = Services().Arena->FindRun(_arenaType);
    if (!run)
        return ReportMissingRun();
    const std::vector<int32_t>& offered = run->cardSelectionTypeHashes;
    const bool isSolo = _arenaType == ArenaType::Solo;
    const auto prizes = isSolo ? std::ranges::count_if(run->matches, [](auto& match) { return match.wins > 0; }) : 0;
    // Each beaten solo match raises the target by one card, so two of them make it
    // InitialDeckSize_ + 2. In other arenas the count of prizes stays 0.
    const int32_t targetSize = ArenaDeck::InitialDeckSize_ + static_cast<int32_t>(prizes);
    // An offer that comes once a match has been won is taken for a prize. Without an offer, the
    // earlier wins alone do not bring up the prize title.
    const bool isPrizePick = prizes > 0 && !offered.empty();
    _prizeTitle->SetActive(isPrizePick);
    // Prizes come by themselves, after a match.
    _cardChoiceContainer->GetComponent<FirstLook>()->SetAwaitsLonger(isPrizePick);
    _picksRemainingTitle->SetActive(!isPrizePick);
    _picksRemainingText->SetText(Localized("adventure.remainingPicks", targetSize - std::ssize(run->cardTypeHashes)));
    if (isSolo)
        CommentOnPick(run->cardTypeHashes.size(), isPrizePick);

    const Ptr<InventoryDeck> deck = ArenaDeck::Make(*run);
    ShowDeck(*run, deck, targetSize, playNewCardFx);
    ShowChoices(offered, *deck);
    Celebrate(std::ranges::any_of(offered, IsLegendary), isPrizePick);
    // An empty offer means that nothing is left to pick. LinkChoices has to follow ShowChoices,
    // because it goes by which choices are switched on.
    if (offered.empty())
        StartRoutine(Close());
    else
        LinkChoices();
}

void ArenaDraftWin::ReportMissingRun() {
    Notices::Insist({.TitleText = Localized("draftError.title"),
                     .TopBodyText = Localized("soloArena.error.failClientInstance", _arenaType)});
    Log::Warning(Format("ArenaDraftWin failed to find any Arena Instance data for type:{0}", _arenaType));
}

void ArenaDraftWin::CommentOnPick(size_t drafted, bool isPrizePick) {
    // The prize is tested first. Otherwise the number of cards already drafted decides: 0 means
    // that the first pick is on offer, 1 the second.
    if (isPrizePick) {
        MenuHints::Tell(MenuHints::OnSoloArenaDraftPrizePick);
        Announce(ArenaAudioTriggerType::DraftPrizePick);
    } else if (drafted == 0) {
        MenuHints::Tell(MenuHints::OnSoloArenaDraftFirstPick);
    } else if (drafted == 1) {
        MenuHints::Tell(MenuHints::OnSoloArenaDraftSecondPick);
    }
}

void ArenaDraftWin::Celebrate(bool hasLegendary, bool isPrizePick) {
    // A prize pick has already had its own line from CommentOnPick, so the one for a legendary
    // card is left out then.
    if (hasLegendary && !isPrizePick)
        Announce(ArenaAudioTriggerType::DraftChoiceLegendary);
    const bool isCelebrated = hasLegendary || isPrizePick;
    // Off and on again, so that after another rare offer, too, the light comes with its sound.
    _celebration->SetActive(false);
    _celebration->SetActive(isCelebrated);
    if (!isCelebrated)
        return;
    AudioPlaybackManager::PlayFxSfxAudio(LegendaryCardShownSound_, 0);
    AudioPlaybackManager::PlayFxSfxAudio(LegendaryCardShownSound2_, 0);
}

void ArenaDraftWin::ShowDeck(const ArenaClientInstance& run, const Ptr<InventoryDeck>& deck, int32_t targetSize,
                             bool playNewCardFx) {
    _magicaCostsWidget->UpdateUI(*deck);
    _deckCardsOverview->SetData(deck, targetSize, {.PlayNewCardFx = playNewCardFx, .IgnoreGhosting = true});
    _deckCardsOverview->SetDeckSizeText(static_cast<int32_t>(run.cardTypeHashes.size()), targetSize);
    _deckCardsOverview->SetTooltipDeckCardWidth(_deckCardListTooltipWidth);
    DeckTile& tile = *_deckCardsOverview->ActiveDeckTile();
    if (Ptr<ArenaClass> arenaClass = ArenaDeck::FindClass(run.selectedClassTypeHash))
        tile.SetAttributeColors(arenaClass->Colors);
    else
        tile.SetDeckName("No class found");
    tile.SetPressable(false);
    // Set only after an accepted pick, so opening the window plays no card sounds.
    if (playNewCardFx) {
        PlayCardPickupAudio();
        PlayCardDropAudio();
    }
}

void ArenaDraftWin::ShowChoices(const std::vector<int32_t>& offered, const InventoryDeck& deck) {
    _cardChoiceContainer->SetActive(true);
    // The cards drop onto the stage one after another.
    float delay = 0;
    // Runs to the longer of the two lists, to create choices that are lacking and to hide those
    // left from a larger offer. With three cards offered and four choices present, the fourth gets
    // no card and is switched off.
    for (size_t i = 0; i < std::max(offered.size(), _deckCardDraftChoices.size()); i++) {
        DeckCard& choice = ChoiceAt(i);
        Ptr<Card> card = i < offered.size() ? GameManager::Instance().GetCard(offered[i]) : nullptr;
        // Choices are reused, so a tween from the offer before could still be scaling this one.
        Tween::StopAll(choice.Transform());
        choice.ToggleDisplay(card != nullptr);
        if (!card)
            continue;
        DeckCardContextHandler::SetContext(choice, card, IsShownPremium(offered[i], deck), false);
        // With no width and height a choice stays unseen until its turn. The first three cards
        // start after 0, 0.08 and 0.16 seconds, and an offered id without a card takes no turn.
        choice.Transform().SetLocalScale({0, 0, 1});
        Tween::Scale(choice.Transform(), {1, 1, 1},
                     {.From = Vector3(0.05f, 1.1f, 1), .Seconds = 0.24f, .Delay = delay, .Curve = Curve::EaseOut});
        delay += 0.08f;
        _cardsDirty = true;
    }
}

DeckCard& ArenaDraftWin::ChoiceAt(size_t index) {
    // Choices are made on demand and kept for later offers, so each gets its callbacks only once.
    // That works because HandleChoice asks the choice for its card at the moment of the pick.
    while (_deckCardDraftChoices.size() <= index) {
        auto choice = SceneObject::Copy(_deckCardTemplate, _cardChoiceContainer.Get())->GetComponent<DeckCard>();
        choice->SetDesiredHeight(_cardChoiceHeight);
        // A pick is for good, so a finger that stays on a card only looks at it.
        choice->OnTap.Add(this, &ArenaDraftWin::HandleChoice);
        choice->OnPress.Add(this, [this](DeckCard& card, bool isRightClick) {
            if (!SettingsManager::Instance()->UseTouchInput())
                HandleChoice(card, isRightClick);
        });
        _deckCardDraftChoices.push_back(choice);
    }
    return *_deckCardDraftChoices[index];
}

void ArenaDraftWin::LinkChoices() {
    std::vector<Ref<Selectable>> row;
    for (const Ref<DeckCard>& choice : _deckCardDraftChoices) {
        if (!choice->Object().IsActiveSelf())
            continue;
        row.push_back(choice->GetDefaultSelectable());
        // Overwritten on each pass, so the last active choice remains. ProcessInput uses it as the
        // border to the deck.
        _rightMostCardChoice = choice;
    }
    UiSelectableUtils::NavigateInRow(row);
    // The remembered object belongs to a reused choice and so stands for a place in the row, not
    // for a card. After a pick the selection stays at that place if it is still shown, and
    // otherwise goes to the first card.
    if (_lastDraftedCard && _lastDraftedCard->IsActive())
        _quorrinWindow->SelectAsDefault(_lastDraftedCard);
    else if (!row.empty())
        _quorrinWindow->SelectAsDefault(&row.front()->Object());
}

// --- Picking ---

void ArenaDraftWin::HandleChoice(DeckCard& choice, bool isRightClick) {
    // Pick switches the container off before it waits, so input that comes while a pick is under
    // way is turned away here.
    if (isRightClick || !_cardChoiceContainer->IsActive())
        return;
    _lastDraftedCard = &choice.GetDefaultSelectable()->Object();
    StartRoutine(Pick(choice.GetCardId()));
}

Routine ArenaDraftWin::Pick(int32_t cardId) {
    MenuCardHangersManager::Instance()->HideCardHangers();
    _cardChoiceContainer->SetActive(false);
    Answer<bool> picked;
    {
        // The inner block ends the life of the request before the outcome is handled, so the
        // loading screen does not outlast the wait.
        LoadingScreenRequest loadingScreen(Name(), {.HasClearBg = true});
        Services().Arena->SelectCard(Arena::TextOf(_arenaType), cardId, picked);
        co_await loadingScreen.For(picked);
    }
    // There are three outcomes. Without an answer only OnDraftError is raised, a true answer
    // redraws the draft with the new card, and a false one also brings a popup and a log entry.
    // After either failure the choices stay hidden until the next redraw.
    if (!picked.IsGiven())
        co_return OnDraftError();
    if (picked.Value())
        co_return GetDraftStateAndUpdateUI(true);
    // If the last answer was lost on the way, the text speaks of the connection instead of the
    // draft.
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("draftError.title"),
                                           .TopBodyText = LostAnswers::WasLast()
                                                              ? Localized("error.generic.checkInternet", "")
                                                              : Localized("draftError.message.unspecific"),
                                           .ShowCloseBtn = true,
                                           .ClickingBackgroundTriggersHide = true});
    Log::Warning(Format("ArenaDraftWin {0} call to Arena.SelectCard:{1}", _arenaType, cardId));
    OnDraftError();
}

Routine ArenaDraftWin::Close() {
    // ShowChoices has switched the container on even for an empty offer, so it goes off again
    // before the delay.
    _cardChoiceContainer->SetActive(false);
    co_await WaitSeconds(LastPickHideDelay_);
    Answer<> isBlack;
    LoadingScreenManager::Blackout(isBlack);
    // Hide has to wait for full black, or the window would be seen vanishing. The event comes
    // last, so its listeners find the screen dark, and nothing in this routine lifts the blackout.
    co_await isBlack;
    Hide();
    OnDraftComplete();
}

// --- The costs, where they slide ---

void ArenaDraftWin::OnPageRight(UiEvent&) {
    // SetOn raises OnValueChanged, so this button ends up in HandleMagicaToggled just like a click
    // on the toggle.
    if (_magicaWidgetToggle && _magicaWidgetToggle->IsUsable())
        _magicaWidgetToggle->SetOn(!_magicaWidgetToggle->IsOn());
}

void ArenaDraftWin::HandleMagicaToggled(bool isOn) {
    // During a slide the toggle is put back: a press that has just turned it on is reset to off.
    // This is done silently, as the handler would otherwise be called again.
    if (_magicaWidgetTween.IsRunning())
        return _magicaWidgetToggle->SetOnSilently(!isOn);
    _toggleBkdImage->SetActive(!isOn);
    AudioPlaybackManager::PlayGenericEvent(isOn ? "ui_reward_deckopen" : "Db_selectbuilderswitch");
    Rectangle& widget = Rectangle::Of(*_magicaCostsWidget);
    // The widget moves up by its own SizeDelta().y, so one of 200 goes to y = 200 when opened and
    // back to 0 when closed. Its x is kept.
    _magicaWidgetTween = Tween::AnchoredPosition(widget, {widget.AnchoredPosition().x, isOn ? widget.SizeDelta().y : 0},
                                                 {.Seconds = _magicaWidgetAnimateSeconds, .Curve = Curve::EaseOut});
}

void ArenaDraftWin::CloseMagicaWidgetAtOnce() {
    if (!_magicaWidgetToggle)
        return;
    // The tween must stop before the position is set, or it would go on moving the widget. The
    // lines below set by hand what switching off would reach, without its sound and slide.
    _magicaWidgetTween.Stop();
    Rectangle& widget = Rectangle::Of(*_magicaCostsWidget);
    widget.SetAnchoredPosition({widget.AnchoredPosition().x, 0});
    _toggleBkdImage->SetActive(true);
    _magicaWidgetToggle->SetOnSilently(false);
}

// --- The gamepad ---

DESCRIBE(ArenaDraftWinGamepadInput) {}

// The initialiser runs at program start and registers a function that gives the gamepad component
// to windows with an ArenaDraftWin. Its second test prevents a duplicate. The reference exists
// only to give the call a place at namespace scope, hence the attribute.
[[maybe_unused]] static const auto& companion =
    QuorrinWindow::GamepadCompanions().emplace_back([](SceneObject& window) {
        if (window.GetComponent<ArenaDraftWin>() && !window.GetComponent<ArenaDraftWinGamepadInput>())
            window.AddComponent<ArenaDraftWinGamepadInput>();
    });

// LinkChoices joins the choices only to one another, so the step between the last choice and the
// deck is made here by hand.
void ArenaDraftWinGamepadInput::ProcessInput() {
    const ArenaDraftWin& window = *GetComponent<ArenaDraftWin>();
    const Ref<SceneObject> selected = Selection::Current();
    const Ref<DeckCard>& rightMost = window.GetRightMostCardChoice();
    if (!selected || !rightMost)
        return;
    DeckCardsOverview& deck = window.GetDraftedCards();
    using GamepadInput::Direction;
    const Direction direction = GamepadInputManager::Instance().GetDirectionOrRepeat();
    // When this press has already moved the selection to the last card, it must not lead on into the deck, too.
    const bool hasMoved = std::exchange(_previousSelection, selected) != selected;
    // On the second of three cards, Right first moves the selection to the third. In that frame
    // hasMoved is true and nothing more happens; the next Right finds the selection unchanged and
    // enters the deck.
    if (direction == Direction::Right && !hasMoved && selected->IsOrLiesUnder(rightMost->Object())) {
        deck.SetGamepadForceSelection(true);
    } else if (direction == Direction::Left && selected->IsOrLiesUnder(deck.Object())) {
        // Left works from any place inside the deck and leads to the choice next to it. The deck's
        // forced selection is released before the new one is set.
        deck.SetGamepadForceSelection(false);
        GetComponent<QuorrinWindow>()->SetSelectedGameObject(&rightMost->GetDefaultSelectable()->Object());
    }
}
