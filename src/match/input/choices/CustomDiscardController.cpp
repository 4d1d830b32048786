/*
 * Asks a question with two answers beside a card. Open picks the texts by the type of question,
 * places the window at the card and shows it. The window's buttons and the gamepad both end in
 * Choose, which keeps the first answer, 0 for Keep or 1 for Discard.
 */
#include "match/input/choices/CustomDiscardController.h"

#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/draw/Camera.h"
#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/hud/prompts/DiscardWin.h"
#include "match/session/GameNetworkManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

using GamepadBoardInput::ButtonPress;

namespace {

constexpr const char* KeepKey = "com.gorsefendigital.brisel.data.abilities.Set3.units.MountainSeerAbility1.Choice1";
constexpr const char* DiscardKey = "com.gorsefendigital.brisel.data.abilities.Set3.units.MountainSeerAbility1.Choice2";

// For DiscardViewZone the first card of the chooser's view lane is meant. If that lane is missing
// or empty, and for the other types, the card is looked up by the id in the command.
Ref<Card3D> FindCardInQuestion(const CustomQuestion& question) {
    const Ref<IClientGameZone> view = question.Board->FindLane(GameZoneName::View, question.Side);
    if (question.Type() == CustomCardUiType::DiscardViewZone && view && view->GetCardCount() > 0)
        return view->AllCards().front();
    return question.Board->FindCardByNetUid(question.Command->card_net_uid());
}

// The ring gives the one mana that is missing.
bool ExaltNeedsRing(const CustomQuestion& question, const Ref<Card3D>& card) {
    // With 4 AP, a card whose exalt cost is 5 needs the ring; at a cost of 4 or 6 the answer is
    // false. It is also false when the player or the shown card cannot be found.
    auto player = question.Board->FindAvatarZone(question.Side);
    return player && card && card->ClientCard && card->ClientCard->ShownCard() &&
           card->ClientCard->ShownCard()->GetIntegerAttribute(AttributeType::ExaltCost) == player->GetAP() + 1;
}

}  // namespace

DESCRIBE(CustomDiscardController) {}

void CustomDiscardController::Open(const CustomQuestion& question) {
    DiscardWin& window = *GetComponent<DiscardWin>();
    // For Exalt, Keep stands for yes and Discard for no.
    window.OnConfirmPressed.Add(this, [this] { Choose(Keep); });
    window.OnCancelPressed.Add(this, [this] { Choose(Discard); });

    const Ref<Card3D> card = FindCardInQuestion(question);
    switch (question.Type()) {
        case CustomCardUiType::DiscardChoice:
        case CustomCardUiType::DiscardViewZone:
            window.SetTextKeys(KeepKey, KeepKey, DiscardKey);
            break;
        case CustomCardUiType::Exalt:
            window.SetTextKeys("Exalt.description",
                               ExaltNeedsRing(question, card) ? "Exalt.choice.usingRing" : "Exalt.choice.yes",
                               "Exalt.choice.no");
            break;
        // An unexpected type is only logged: the window still opens, without texts set here.
        default:
            Log::Error("Unknown custom UI " + std::to_string(question.Command->custom_card_ui_enum()));
    }
    window.InitializePlacement(card.Get(), question.Board->InputCamera.Get());
    if (GameNetworkManager::Instance()->IsSpectating())
        window.DisableButtons();
    window.ToggleVisible(true);
}

Ref<LocalizeScrivenTelvo> CustomDiscardController::Prompt() const {
    return GetComponent<DiscardWin>()->Prompt();
}

// Both Confirm and Advance mean Keep. Other buttons, Idle among them, leave the question open.
void CustomDiscardController::HandleButton(ButtonPress button) {
    if (button == ButtonPress::Confirm || button == ButtonPress::Advance)
        Choose(Keep);
    else if (button == ButtonPress::Cancel)
        Choose(Discard);
}
