/*
 * Shows the cards of a custom question in a row and turns the player's picks into one answer
 * index. Open stores the question and calls Begin, where each kind of question sets its texts and
 * calls ShowRow. Pointer and gamepad both pick through ToggleCard, and HandleConfirm passes the
 * picked places to the kind's own Confirm. Once that has set `_choiceIndex`, further picks and
 * confirmations are ignored. While the row is empty, the next input calls Begin again.
 */
#include "match/input/choices/CardRowChoices.h"

#include <numeric>

#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "config/effects/Fabrication.h"
#include "engine/draw/Camera.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/CustomPickWin.h"
#include "match/input/pointer/RawInput.h"
#include "match/sequences/SequenceUtils.h"
#include "ui/PlatformUtils.h"

constexpr const char* ChooseKey = "enum.brisel.match.SelectionLabels.Step2Confirm";

// CustomCardPickController offers only the types listed here; for others it logs an error and
// shows no row.
constexpr std::pair<CustomCardUiType, const char*> PromptKeys[] = {
    {CustomCardUiType::Assemble, "com.gorsefendigital.brisel.selection.prompts.AssemblePrompt"},
    {CustomCardUiType::DrawOne, "704be8a6-6856-43db-87dc-b73fc959355a.Prompt1"},
    {CustomCardUiType::PickFromHand, "com.gorsefendigital.brisel.selection.prompts.selectInHand"},
    {CustomCardUiType::DrawOneOpponent, "selection.prompts.chooseGiveOpponent"},
    {CustomCardUiType::AspectOfVaskor, "com.gorsefendigital.brisel.selection.prompts.chooseAspect"},
    {CustomCardUiType::ChooseBlessing, "com.gorsefendigital.brisel.selection.prompts.chooseBlessing"},
    {CustomCardUiType::SelectOneToKeep, "com.gorsefendigital.brisel.selection.prompts.selectToKeep"},
    {CustomCardUiType::Drubble, "com.gorsefendigital.brisel.selection.prompts.ArchetypeSelectionPrompt"},
};

using Fabrication::NumEnchantsToChoose;
using Fabrication::NumPowersToChoose;
// Each body is followed by its abilities.
constexpr int32_t OffersPerBody = 1 + NumEnchantsToChoose;

// ---- The row ----

DESCRIBE(CardRowChoice, DisplaySpacing, DisplaySpacingMobile, DisplayPositionY, DisplayPositionZ, DisplayRotation,
         DisplayScale);

void CardRowChoice::Open(const CustomQuestion& question) {
    _question = question;
    _window = GetComponent<CustomPickWin>();
    _window->OnConfirmPressed.Add(this, &CardRowChoice::HandleConfirm);
    // The cards are objects from the card pool, so they are hidden along with the window one by
    // one. They stay in the list and reappear when it is opened again.
    _window->OnMinimizeChange.Add(this, [this](bool isMinimized) {
        for (const Ref<Card3D>& card : CustomCard3Ds)
            card->Object().SetActive(!isMinimized);
    });
    // Set before Begin, which may replace it, as an Assemble question does.
    _window->SetConfirmKey(ChooseKey);
    Begin();
}

Ref<LocalizeScrivenTelvo> CardRowChoice::Prompt() const {
    return _window->Prompt();
}

void CardRowChoice::Cleanup() {
    // The boxes have to go before the cards do, or they would go on explaining a card that is back
    // in the pool.
    Explain(nullptr);
    for (const Ref<Card3D>& card : std::exchange(CustomCard3Ds, {}))
        _question.Board->MatchCardPool->ReturnCard(card);
}

void CardRowChoice::ShowRow(const std::vector<int32_t>& offers, size_t numToChoose) {
    // The second step of a question shows its row through here as well, so the old cards, the old
    // picks and the enabled confirm button must all go first.
    Cleanup();
    _selected.clear();
    _numToChoose = numToChoose;
    _window->UpdateUi(false);

    // A whole hand is offered smaller, so that it fits the screen.
    const Camera& camera = *_question.Board->InputCamera;
    const Vector3 middle{0, DisplayPositionY, DisplayPositionZ};
    // The row is centred on x 0, so its room is twice the x found near the right edge of the view,
    // at the depth where the cards lie.
    const float room = 2 * camera.ViewToWorld({0.98f, 0.5f, camera.WorldToView(middle).z}).x;
    const float spacing = PlatformUtils::IsMobileLayout() ? DisplaySpacingMobile : DisplaySpacing;
    const auto count = static_cast<float>(offers.size());
    // The row shrinks only when it is too wide. With room for 20 and a spacing of 4, five cards
    // keep scale 1, while eight would need 32 and get 0.625.
    const float scale = std::min(1.f, room / (spacing * count));

    for (int32_t offer : offers) {
        Ref<Card3D> card = _question.Board->MatchCardPool->GetLaneCard(GameZoneName::Hand);
        Ptr<ClientCard> model = SequenceUtils::CreateClientCard(_question.Command->display_cards(offer));
        model->GameZoneName = GameZoneName::None;
        card->Object().SetActive(true);
        card->SetLayoutStyle(_layout);
        card->SetCardAndRefreshVisuals(model, _question.Board);
        card->SetGlowState(_restingGlow);
        const auto place = static_cast<float>(CustomCard3Ds.size());
        // `place` is counted before the card is added, so it equals the card's index. Three cards
        // stand at -1, 0 and 1 spacings from the middle, two at -0.5 and 0.5.
        card->Transform().SetPosition(middle + Vector3::Right * (spacing * scale * (place - (count - 1) / 2)));
        card->Transform().SetEulerAngles(DisplayRotation);
        card->Transform().SetLocalScale(DisplayScale * scale);
        // The index in this list is the place that `_selected` and Confirm work with. It is not
        // always the index of the offer.
        CustomCard3Ds.push_back(card);
    }
}

void CardRowChoice::HandlePointer(const RawInput& rawInput, float castDepth) {
    // What can't be offered is told each time.
    if (CustomCard3Ds.empty())
        Begin();
    const bool leadsToCards = _window->LeadsToCards(rawInput.screenPosition);
    // The press that closes a window in front of the cards ends above them.
    if (rawInput.IsNewPress() || !_isPressMeantForCards)
        _isPressMeantForCards = leadsToCards;
    const Ref<Card3D> card =
        leadsToCards ? CardCast(*_question.Board, rawInput.screenPosition, castDepth).FindCard(CustomCard3Ds) : nullptr;
    // On a touch screen the boxes show while the finger is down, with a mouse while it hovers.
    // Otherwise none is passed, which hides them.
    Explain(rawInput.IsHeld() || rawInput.IsHovering() ? card : nullptr);
    // A pick needs a quick release on a card and a press that was meant for the cards. The star
    // reads the value inside the optional, which the lines above have filled by the first call.
    if (card && *_isPressMeantForCards && rawInput.touchEvent == TouchEventType::Up_Fast)
        ToggleCard(static_cast<int32_t>(std::ranges::find(CustomCard3Ds, card) - CustomCard3Ds.begin()));
    // The pointer has no focused place, so apart from the picked cards all show the resting glow.
    ShowGlows(std::nullopt, _restingGlow);
}

// Explains the card in boxes, while the pointer stays on it.
void CardRowChoice::Explain(const Ref<Card3D>& card) {
    // Stores the new card and goes on only if it differs from the last, so the boxes are not built
    // anew each frame.
    if (std::exchange(_explained, card) == card)
        return;
    MatchUI& hud = *_question.Board->MatchUI;
    if (!card)
        return hud.HideCardHangers();
    hud.ShowCardHangers(*card, *_question.Board, 0);
}

void CardRowChoice::HandleButton(GamepadBoardInput::ButtonPress button) {
    using GamepadBoardInput::ButtonPress;
    const auto count = static_cast<int32_t>(CustomCard3Ds.size());
    // Returns before the modulo below, which would divide by zero for an empty row.
    if (count == 0)
        return Begin();
    // Adding `count` keeps the sum from going negative. With three cards, Left from 0 gives (0 + 3
    // - 1) % 3 = 2, and Right from 2 gives 0.
    if (button == ButtonPress::Left || button == ButtonPress::Right)
        _focusCardIndex = (_focusCardIndex + count + (button == ButtonPress::Left ? -1 : 1)) % count;
    else if (button == ButtonPress::Confirm)
        ToggleCard(_focusCardIndex);
    else if (button == ButtonPress::Advance)
        HandleConfirm();
    ShowGlows(_focusCardIndex);
}

void CardRowChoice::ToggleCard(int32_t place) {
    const bool isSelected = std::ranges::count(_selected, place) > 0;
    // A picked card can be put back only where `_takesBack` allows it.
    if (_choiceIndex || (isSelected && !_takesBack))
        return;
    if (isSelected)
        std::erase(_selected, place);
    else
        _selected.push_back(place);
    // One pick too many pushes out the oldest. Where one card is wanted, a new pick simply
    // replaces the last; where two are wanted, 0 and 3 followed by 1 leave 3 and 1.
    if (_selected.size() > _numToChoose)
        _selected.erase(_selected.begin());
    AudioPlaybackManager::PlayGenericEvent("MouseClickBtn");
    _window->UpdateUi(_selected.size() == _numToChoose);
}

void CardRowChoice::HandleConfirm() {
    if (_choiceIndex || _selected.size() != _numToChoose)
        return;
    // A sorted copy, because Confirm counts pairs with the smaller place first, while `_selected`
    // has to keep the order of picking for ToggleCard.
    std::vector<int32_t> places = _selected;
    std::ranges::sort(places);
    Confirm(places);
}

void CardRowChoice::ShowGlows(std::optional<int32_t> focus, CardGlowState resting) {
    for (int32_t place = 0; const Ref<Card3D>& card : CustomCard3Ds) {
        const bool isSelected = std::ranges::count(_selected, place) > 0;
        // The increment sits in the condition so that it happens for every card. With no focus the
        // comparison is false throughout.
        if (place++ == focus)
            card->SetGlowState(isSelected ? CardGlowState::MulliganHover : CardGlowState::Targetable);
        else
            card->SetGlowState(isSelected ? CardGlowState::TargetableHover : resting);
    }
}

// ---- Picking cards ----

DESCRIBE(CustomCardPickController) {}

void CustomCardPickController::Begin() {
    const auto prompt =
        std::ranges::find(PromptKeys, _question.Type(), &std::pair<CustomCardUiType, const char*>::first);
    if (prompt == std::end(PromptKeys))
        return Log::Error("Unknown custom UI " + std::to_string(_question.Command->custom_card_ui_enum()));

    const int32_t count = _question.Command->display_cards_size();
    // Only an Assemble question can ask for two cards. With 4 cards on offer, 6 answers mean a
    // pair is wanted, and 4 answers a single card.
    const bool assembles = _question.Type() == CustomCardUiType::Assemble;
    // When two improvements are to be chosen, the host has one answer for each pair.
    const bool takesTwo = assembles && _question.Command->num_action_choices() == count * (count - 1) / 2;
    _window->SetHeaderKey(assembles ? "Assemble.title" : "");
    _window->SetPromptKey(takesTwo ? "com.gorsefendigital.brisel.selection.prompts.AssemblePrompt2" : prompt->second);
    if (assembles)
        _window->SetConfirmKey("Assemble.title");

    // The offers are 0, 1, 2 and so on, so a place in the row is also the index of the display
    // card, and for a single pick the answer itself.
    std::vector<int32_t> offers(static_cast<size_t>(count));
    std::iota(offers.begin(), offers.end(), 0);
    ShowRow(offers, takesTwo ? 2 : 1);
}

// Relies on the sorted places from HandleConfirm. Places 1 and 3 give 3 * 2 / 2 + 1 = 4, the fifth
// pair in the count below.
void CustomCardPickController::Confirm(const std::vector<int32_t>& places) {
    // Pairs count 0-1, 0-2, 1-2, 0-3, 1-3, 2-3.
    _choiceIndex = places.size() == 1 ? places[0] : places[1] * (places[1] - 1) / 2 + places[0];
}

// ---- Building a creature ----

DESCRIBE(CustomFabricateController) {}

void CustomFabricateController::Begin() {
    // The steps that follow reach the cards by arithmetic on the body's place, so any other number
    // of cards would give wrong cards or run past the end.
    if (const int32_t count = _question.Command->display_cards_size(); count != NumPowersToChoose * OffersPerBody)
        return Log::Error("A creature cannot be built from " + std::to_string(count) + " cards; nothing is offered");
    _window->SetHeaderKey("c7dfbdb1-d119-4f23-8300-8c306129091f-title");
    _window->SetPromptKey("fabricate.select.stats.prompt");
    // The picked card can now only be exchanged for another, not put back.
    _takesBack = false;
    _restingGlow = CardGlowState::UsableInHand;
    _layout = CardVisualLayoutType::Default;
    // Shows the bodies alone, skipping the abilities that follow each of them in the display
    // cards.
    ShowRow({0, OffersPerBody, 2 * OffersPerBody}, 1);
}

// A body without an ability would be no answer, and the host would build another one.
void CustomFabricateController::ChooseMarked() {
    // Once a body is settled and there is still no answer, the first ability is taken, so that the
    // question ends with a whole creature.
    CardRowChoice::ChooseMarked();
    if (SelectedPowerIndex && !_choiceIndex)
        Confirm({0});
}

void CustomFabricateController::Confirm(const std::vector<int32_t>& places) {
    // Runs twice for one question. The first call stores the body and leaves `_choiceIndex` empty,
    // so a second confirmation is still accepted; the second call, for the ability, gives the
    // answer.
    if (SelectedPowerIndex) {
        // Answers count the abilities body by body. With three abilities each, body 2 and ability
        // 1 give 2 * 3 + 1 = 7.
        _choiceIndex = *SelectedPowerIndex * NumEnchantsToChoose + places[0];
        return;
    }
    SelectedPowerIndex = places[0];
    // The body's own card sits at this index and its abilities right after it. With three
    // abilities each, body 2 starts at 8 and the new row shows 9, 10 and 11.
    const int32_t body = places[0] * OffersPerBody;
    _window->SetPromptKey("fabricate.select.ability.prompt");
    ShowRow({body + 1, body + 2, body + 3}, 1);
}
