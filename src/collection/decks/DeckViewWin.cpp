/*
 * Shows a deck with its cards and lets the player type a name and step through the configured art,
 * with a tile as preview. Typed names and new art are reported by events at once; nothing is
 * written to the deck here. Two flags tell what the player has changed since the view was opened,
 * and a repeated Show for the same deck respects them. Hide reports chosen art once more before it
 * closes the view.
 */
#include "collection/decks/DeckViewWin.h"

#include "base/Lists.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(DeckViewWin, DeckCardsOverview, _buttonPrevImage, _buttonNextImage, _closeButton, _deckNameInput, _deckImage,
         _deckTile);

static const std::vector<Ptr<DeckArtData>>& AllArt() {
    return GameManager::Instance().Config->DeckArt;
}

void DeckViewWin::Created() {
    _buttonPrevImage->OnClick.Add(this, [this] { StepArt(-1); });
    _buttonNextImage->OnClick.Add(this, [this] { StepArt(1); });
    _closeButton->OnClick.Add(this, [this] { Hide(); });
    _deckTile->AddDeckButtonPressedCallback([this](int64_t) { Hide(); });
    _deckNameInput->SetCharacterLimit(Inventory::MaxDeckNameLength_);
    // A pasted name may have lines.
    _deckNameInput->SetFilter([](const std::string&, int, char32_t typed) { return typed == U'\n' ? 0 : typed; });
    // Only typing should get here: ShowNameAndArt sets the field silently, so that the deck's own
    // name does not count as typed.
    _deckNameInput->OnValueChanged.Add(this, [this](const std::string& name) {
        _isNameTyped = true;
        _deckTile->SetDeckName(name);
        OnNameTyped(name);
    });
    if (PlatformUtils::IsGamepadAllowed())
        AddGamepadComponents();
}

void DeckViewWin::AddGamepadComponents() {
    auto window = Object().AddComponent<QuorrinWindow>();
    window->SelectAsDefault(&_buttonPrevImage->Object());
    window->CancelHandler = [this](UiEvent& event) {
        event.Use();
        Hide();
    };
}

void DeckViewWin::Show(const Ptr<InventoryDeck>& deck, float cardListTooltipWidth) {
    // Has to be found out before the object is activated, since afterwards the view always counts
    // as shown.
    const bool isRefresh = IsShown() && _deckId == deck->id;
    if (!isRefresh)
        _isNameTyped = _isArtChosen = false;
    Object().SetActive(true);
    DeckCardsOverview->SetData(
        deck, deck->MinimumRequiredCards(),
        {.AllowCardDrag = true, .AllowCardPress = true, .IgnoreGhosting = UIDeckUtils::AllowDeckUnownedCards(deck)});
    ShowNameAndArt(*deck);
    if (isRefresh)
        return;
    // A gamepad could neither write the name nor leave the field.
    const bool hasKeyboard = !PlatformUtils::IsMobilePlatform() && !SettingsManager::UseGamepad();
    // The exchange stands first so that the new id is stored even without a keyboard. Opening the
    // same deck again leaves the focus alone.
    if (std::exchange(_deckId, deck->id) != deck->id && hasKeyboard)
        _deckNameInput->Focus();
    DeckCardsOverview->SetTooltipDeckCardWidth(cardListTooltipWidth);
}

// With its cards, the deck may have got another name and other art. What the player has chosen here stays.
void DeckViewWin::ShowNameAndArt(InventoryDeck& deck) {
    // Puts the deck's own name and art on the tile, so it must come before the typed name and the
    // chosen art.
    _deckTile->SetData(deck);
    if (_isNameTyped)
        _deckTile->SetDeckName(_deckNameInput->Text());
    else
        _deckNameInput->SetTextSilently(deck.DisplayName());
    if (!_isArtChosen)
        _deckArtIndex = Lists::IndexOf(AllArt(), UIDeckUtils::FindDeckArt(deck.artTypeHash));
    if (_deckArtIndex < 0)
        StepArt(0);
    else
        ShowArt();
}

void DeckViewWin::Hide() {
    // Keeps a second call from raising OnHidden again.
    if (!IsShown())
        return;
    // Takes the place of art that has come with other cards meanwhile.
    if (_isArtChosen)
        OnArtChosen(AllArt()[_deckArtIndex]->ResourceId.Id);
    Object().SetActive(false);
    OnHidden();
}

void DeckViewWin::StepArt(int step) {
    int count = int(AllArt().size());
    if (count == 0)
        return;
    // Without a step, it only takes the place of art that is missing.
    _isArtChosen = step != 0;
    // Wraps around at both ends. With five pictures, a step of -1 from 0 gives 4, and a step of 1
    // from 4 gives 0. Missing art, with index -1 and step 0, also gives 4.
    _deckArtIndex = _deckArtIndex + step < 0 ? count - 1 : (_deckArtIndex + step) % count;
    ShowArt();
    OnArtChosen(AllArt()[_deckArtIndex]->ResourceId.Id);
}

void DeckViewWin::ShowArt() {
    // The index is still negative here only if there is no art to choose from; the empty path then
    // shows the substitute picture.
    Ptr<DeckArtData> art = _deckArtIndex < 0 ? nullptr : AllArt()[_deckArtIndex];
    const std::string picture = art ? art->CroppedImagePath : "";
    _deckImage->Show(picture);
    _deckTile->SetDeckImage(picture);
}
