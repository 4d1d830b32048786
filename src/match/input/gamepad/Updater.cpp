/*
 * Collects one frame of gamepad input as a list of presses and gives it to one taker: the mute
 * choice, the emote wheel, the held-open history or the board. On the board each press goes
 * through a Commander, which reads the current selection, and the resulting command goes to the
 * Executor, which changes that selection for the next press. The executor follows the command list
 * before any press is taken, so no press meets a choice whose list has gone. The history and the
 * band's mark are brought up to date last, from what the presses left behind.
 */
#include "match/input/gamepad/Updater.h"

#include <numbers>

#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/log/GameHistoryLog.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/speech/UserEmotesWin.h"
#include "match/input/choices/CustomCommandController.h"
#include "match/input/gamepad/Commander.h"
#include "match/input/gamepad/GamepadUi.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/windows/WinManager.h"

namespace GamepadBoardInput {

using GamepadInput::ActionType;

namespace {

// The press for each GamepadInput::Direction.
constexpr ButtonPress DirectionPresses[] = {
    ButtonPress::None,   ButtonPress::Left,    ButtonPress::Right,    ButtonPress::Up,        ButtonPress::Down,
    ButtonPress::UpLeft, ButtonPress::UpRight, ButtonPress::DownLeft, ButtonPress::DownRight,
};

// In the order in which presses of one frame are taken.
constexpr std::pair<ActionType, ButtonPress> ActionPresses[] = {
    {ActionType::Cancel, ButtonPress::Cancel},
    {ActionType::UseRing, ButtonPress::UseRing},
    {ActionType::OtherCemetery, ButtonPress::OtherCemetery},
    {ActionType::MyCemetery, ButtonPress::MyCemetery},
    {ActionType::Confirm, ButtonPress::Confirm},
    {ActionType::Advance, ButtonPress::Advance},
};

// The wheel's eighths, by the stick's angle from -180 degrees on.
constexpr UserEmoteType WheelEmotes[] = {
    UserEmoteType::GoodGame, UserEmoteType::Hello, UserEmoteType::Oops,  UserEmoteType::NicePlay,
    UserEmoteType::ThankYou, UserEmoteType::Sorry, UserEmoteType::Taunt, UserEmoteType::Implore,
};

// Directions come first, repeated as often as the manager counted them, then the actions in table
// order. Right with a count of 2 together with Confirm gives Right, Right, Confirm, so the cursor
// has arrived before the confirmation is taken.
std::vector<ButtonPress> ReadPresses(GamepadInputManager& gamepad) {
    std::vector<ButtonPress> presses;
    const auto [direction, count] = gamepad.GetDirectionEvent_AllowDiagonals(true);
    // The direction's number is the index into the table, so the table must keep the enum's order.
    if (direction != GamepadInput::Direction::None)
        presses.assign(static_cast<size_t>(count), DirectionPresses[static_cast<size_t>(direction)]);
    for (auto [action, press] : ActionPresses) {
        if (gamepad.GetActionThisFrame(action))
            presses.push_back(press);
    }
    return presses;
}

UserEmoteType EmoteAt(Vector2 stick) {
    // The angle in eighths runs from -4 to 4 and is shifted to 0 to 8. A stick straight to the
    // right gives 4, thus index 3, NicePlay; straight up gives 6, thus index 5, Sorry. Exactly
    // -180 degrees would give index -1, which the clamp turns into 0.
    const float eighths = std::atan2(stick.y, stick.x) / (std::numbers::pi_v<float> / 4) + 4;
    return WheelEmotes[std::clamp(static_cast<int>(std::ceil(eighths)) - 1, 0, 7)];
}

// Diagonals count by their sideways part: Right, UpRight, Left gives 1.
int32_t StepsToTheRight(const std::vector<ButtonPress>& presses) {
    using enum ButtonPress;
    int32_t steps = 0;
    for (ButtonPress press : presses) {
        steps += press == Right || press == UpRight || press == DownRight;
        steps -= press == Left || press == UpLeft || press == DownLeft;
    }
    return steps;
}

bool Contains(const std::vector<ButtonPress>& presses, ButtonPress press) {
    return std::ranges::count(presses, press) > 0;
}

void UseMuteChoice(UserEmotesWin& emotes, const std::vector<ButtonPress>& presses) {
    if (Contains(presses, ButtonPress::Confirm))
        emotes.MuteToggle_PressProgrammatically();
    if (Contains(presses, ButtonPress::Cancel))
        emotes.MuteUi_Show(false);
}

void UseEmoteWheel(UserEmotesWin& emotes, const std::vector<ButtonPress>& presses, Vector2 stick) {
    // A centred stick must not get here, as its angle of 0 would select NicePlay.
    if (stick != Vector2())
        emotes.EmoteUi_SelectEmote(EmoteAt(stick));
    if (Contains(presses, ButtonPress::Cancel))
        emotes.EmoteUi_Show(false);
}

}  // namespace

void Updater::Update(bool switchedToGamepad) {
    if (WinManager::Instance()->VisibleQuorrinWinCount() > 0)
        return;
    GamepadInputManager& gamepad = GamepadInputManager::Instance();
    const bool listens = !switchedToGamepad;
    Presses presses = listens ? ReadPresses(gamepad) : Presses();
    // Idle goes last, and is there even when the gamepad has only just woken, so the board is
    // refreshed after the real presses.
    presses.push_back(ButtonPress::Idle);
    _executor.FollowCommandList();

    UserEmotesWin& emotes = *_input.Hud().UserEmotesWin;
    const Vector2 stick = listens ? gamepad.GetSecondaryStick() : Vector2();
    if (listens && gamepad.GetActionThisFrame(ActionType::MuteEmotes))
        _input.ToggleMuteChoice();
    if (stick != Vector2() && !emotes.EmoteUi_IsShowing() && !BoardInput::IsSpectating())
        emotes.EmoteUi_Show(true);

    // This asks for the held button, not for a new press, so the log shows as long as the button
    // is down. The mute choice has precedence.
    const bool showsHistory = listens && gamepad.GetAction(ActionType::History) && !emotes.MuteUi_IsShowing();
    if (emotes.MuteUi_IsShowing()) {
        UseMuteChoice(emotes, presses);
    } else if (emotes.EmoteUi_IsShowing()) {
        UseEmoteWheel(emotes, presses, stick);
        // The history may be open beside the wheel, and stays where it is.
        presses.clear();
    } else if (!showsHistory) {
        PlayOnBoard(presses);
        Inspect();
    }
    // Called in hidden frames too, since the frame after the last shown one has to close the
    // detail view.
    UpdateHistory(showsHistory, presses);

    if (_marks)
        _marks->SetInputZone(MarkedZone());
}

void Updater::PlayOnBoard(const Presses& presses) {
    auto take = [&](ButtonPress press) {
        // The commander is made anew for each press, so it is handed the selection that the press
        // before has left.
        _executor.Execute(Commander(_input, Selected(), _executor.Memory()).Generate(press));
    };
    for (ButtonPress press : presses) {
        const uint32_t list = _input.Offer().Revision();
        take(press);
        // A decision ends its choice before the next press is taken. The cursor stays marked.
        if (_input.Offer().Revision() != list) {
            _executor.FollowCommandList();
            take(ButtonPress::Idle);
        }
    }
}

void Updater::Inspect() const {
    const bool inspects = GamepadInputManager::Instance().GetAction(ActionType::Inspect);
    MatchUI& hud = _input.Hud();
    if (hud.GetCardListPickerActive())
        return inspects ? hud.ListPicker_ShowPreview() : hud.ListPicker_HidePreview();
    if (!inspects || _input.Choices().IsInputControllerActive())
        return _input.Conductor().ClearCardPreview();
    const SelectionContext& choice = Selected().Context;
    // During a choice the preview follows the card that is aimed at, otherwise the cursor.
    const CardNetUid card = choice.Type == ContextType::None ? Selected().Cursor.Card : choice.Payload.Target;
    _input.Conductor().ReceiveCardPreviewRequest(_input.PreviewOf(_input.FindCard(card)));
}

void Updater::UpdateHistory(bool isShown, const Presses& presses) {
    GameHistoryLog& log = *_input.Conductor().GameHistoryLog;
    int32_t index = _history.Index;
    if (isShown) {
        // The selection stays on its item while others join or leave the log.
        const int32_t itemIndex = log.FindLogIndex(_history.Item);
        // If the item has moved from index 2 to 3 and Right is pressed once, the result is 4. An
        // item that is no longer found leaves the old index as the start.
        index = (itemIndex >= 0 ? itemIndex : index) + StepsToTheRight(presses);
    }
    // An empty log gives an upper bound of -1. The outer max comes last and still yields 0.
    index = std::max(0, std::min(index, log.GetLogCount() - 1));

    // The state of the last frame is kept for comparison, so the log is called only when the item
    // changes or the view opens or closes.
    const HistoryState last = std::exchange(_history, {log.GetLog(index), index, isShown});
    if (_history.Item != last.Item)
        log.SetGamepadSelection(index);
    if (isShown && (!last.IsShowing || _history.Item != last.Item)) {
        log.ShowDetailViewForLog(index);
        _input.Conductor().ClearCardPreview();
    } else if (!isShown && last.IsShowing) {
        log.HideDetailView();
    }
}

// None while the opening hand lies over the darkened board.
InputZone Updater::MarkedZone() const {
    const Ref<MulliganController>& openingHand = _input.Hud().MulliganController;
    const bool isHidden = openingHand && openingHand->IsOnStage();
    return isHidden || Selected().Context.Type != ContextType::None ? InputZone::None : Selected().Cursor.Zone;
}

}  // namespace GamepadBoardInput
