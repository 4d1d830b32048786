/*
 * Shows one line of text for a short time, with the reason for a refused action or a notice from
 * the server. Both kinds end in Show, which sets the text, the current type and the time to clear
 * it; EachFrame fades it out when that time has come. The current type doubles as the sign that
 * something is shown, with IET_None for nothing. While a message is up, KeepClearOf moves it away
 * from large cards and below a question at the top.
 */
#include "match/hud/prompts/ErrorMessageController.h"

#include "cards/ScreenRects.h"
#include "engine/GameTime.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"

using enum InputErrorType;

// The most telling reasons come first.
constexpr std::pair<InputErrorType, const char*> ErrorKeys[] = {
    {IET_CannotAttackCover, "brisel.tutorial.failfeedback.cannotAttackCover"},
    {IET_Frozen, "brisel.tutorial.failfeedback.cannotAttackShackled"},
    {IET_CannotAttackAvatar, "brisel.tutorial.failfeedback.CantAttackOpponent"},
    {IET_CannotAttackOtherLane, "brisel.tutorial.failfeedback.CantAttackOtherLane"},
    {IET_MustAttackTaunts, "brisel.tutorial.failfeedback.mustAttackProtector"},
    {IET_MustAttackTauntOtherLane, "brisel.tutorial.failfeedback.MustAttackMarwen"},
    {IET_ZeroAttack, "brisel.tutorial.failfeedback.noStrength"},
    {IET_FirstTurnNoAttack, "brisel.tutorial.failfeedback.cannotAttackNew"},
    {IET_OutOfAttacks, "brisel.tutorial.failfeedback.CantAttackAgain"},
    {IET_CannotAttackImmune, "brisel.tutorial.failfeedback.cannotAttackImmune"},
    {IET_CannotAttackThis, "brisel.tutorial.failfeedback.cannotBeAttacked"},
    {IET_CannotAttackSpecial, "brisel.tutorial.failfeedback.CantAttackSpecial"},
    {IET_NotEnoughMana, "brisel.tutorial.failfeedback.notEnoughPower"},
    {IET_NoAbilityUses, "brisel.tutorial.failfeedback.oneActivateTurn"},
    {IET_NotValidTarget, "brisel.tutorial.failfeedback.invalidUnit"},
    {IET_NoMorePlaysAllowed, "ErrorMessageController.InputErrorType.IET_NoMorePlaysAllowed"},
    {IET_AmuletOfOrrithFog, "ErrorMessageController.InputErrorType.IET_AmuletOfOrrithFog"},
    {IET_GenericCannotPlayCard, "brisel.tutorial.failfeedback.cannotPlay"},
};

// A server message that isn't listed here shows nothing.
constexpr std::pair<ServerUserMessage, const char*> ServerMessageKeys[] = {
    {ServerUserMessage::Discard_Hand_Full, "match.failfeedback.handisfull"},
    {ServerUserMessage::Discard_Hand_Full_Opponent, "match.failfeedback.opponenthandisfull"},
    {ServerUserMessage::Deck_Empty, "match.failfeedback.deckisempty"},
    {ServerUserMessage::Deck_Empty_Opponent, "match.failfeedback.opponentdeckisempty"},
};

DESCRIBE(ErrorMessageController, TextHolder, errorText, ErrorDisplayTime);

// Several bits may be set, and the order of the table decides, not the bit values. For
// IET_CannotAttackImmune (65536) with IET_CannotAttackThis (512) the mask is 66048, and the immune
// text is chosen because its row comes first.
std::string ErrorMessageController::GetErrorKey(InputErrorType error) {
    for (auto [bit, key] : ErrorKeys) {
        if (static_cast<int32_t>(error) & static_cast<int32_t>(bit))
            return key;
    }
    return {};
}

void ErrorMessageController::DisplayErrorMessage(InputErrorType error) {
    if (error != IET_None)
        Show(error, Localized(GetErrorKey(error)));
}

void ErrorMessageController::DisplayServerMessage(ServerUserMessage message) {
    for (auto [known, key] : ServerMessageKeys) {
        if (known == message)
            DisplayNotice(Localized(key));
    }
}

// A new message replaces the current one and starts the time again. With 2.5 seconds, one shown at
// 10 would go at 12.5, but another at 11 keeps the line up until 13.5.
void ErrorMessageController::Show(InputErrorType error, const std::string& localizedText) {
    AnimationUtils::PlayFadeInAnimation(*TextHolder);
    errorText->SetText(localizedText);
    _currentErrorType = error;
    _clearTime = GameTime::Now() + ErrorDisplayTime;
}

void ErrorMessageController::KeepClearOf(const std::vector<Rect>& cards, const Ref<SceneObject>& question) {
    if (_currentErrorType == IET_None)
        return;
    constexpr float Gap = 40, DistanceFromEdge = 10;
    const float pixels = Canvas::Of(Object())->ScaleFactor();
    Rectangle& line = Rectangle::Of(*this);
    Rect usual = ScreenRects::Of(Rectangle::Of(TextHolder->Transform()));
    // The shift from an earlier call is taken off, so cards are tested against the usual place.
    // Otherwise the line would seem clear once it had moved, go back, and move again on the next
    // call.
    usual.x -= line.AnchoredPosition().x * pixels;
    float x = usual.x;
    for (const Rect& card : cards) {
        if (!ScreenRects::Overlap(card, usual))
            continue;
        const bool isOnTheRight = card.Centre().x > usual.Centre().x;
        x = isOnTheRight
                ? std::max(DistanceFromEdge * pixels, card.x - (Gap * pixels) - usual.width)
                : std::min(Screen::Width() - (DistanceFromEdge * pixels) - usual.width, card.Max().x + (Gap * pixels));
    }
    // An anchor of 1 means that the question hangs from the top edge, so the line goes to its
    // lower edge.
    const bool isQuestionAbove = question && Rectangle::Of(question->Transform()).AnchorMin().y == 1;
    const float top = isQuestionAbove ? ScreenRects::Of(Rectangle::Of(question->Transform())).y : Screen::Height();
    // Positions are in canvas units, hence the division. On a screen 1080 high at scale 2, a
    // question that reaches down to 980 gives y = (980 - 1080) / 2 = -50; without one, y is 0.
    line.SetAnchoredPosition({(x - usual.x) / pixels, (top - Screen::Height()) / pixels});
}

void ErrorMessageController::EachFrame() {
    if (_currentErrorType == IET_None || GameTime::Now() < _clearTime)
        return;
    // Resetting the type makes the fade-out start once and not on each later frame.
    _currentErrorType = IET_None;
    AnimationUtils::PlayFadeOutAnimation(*TextHolder);
}
