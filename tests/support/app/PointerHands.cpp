/*
 * Carries out a player's decisions in a match with a mouse or a finger. Cards, lanes and goals are
 * turned into points on the screen, and Tap and Drag act on these through Down, Move and Up, which
 * alone choose between touch and mouse. Buttons of dialogs are pressed by name or object through
 * the game. Points are looked up shortly before they are used, since cards move while others are
 * handled.
 */
#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "match/board/BoardState.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MagicaRing.h"
#include "match/hud/MatchUI.h"
#include "match/hud/picker/CardListItem.h"
#include "match/input/choices/CardRowChoices.h"
#include "match/input/pointer/PointerInput.h"
#include "tests/support/app/BoardHands.h"

namespace {

class PointerHands : public BoardHands {
public:
    PointerHands(TestGame& game, bool isFinger) : _game(game), _isFinger(isFinger) {}

    void Mulligan(const std::vector<Ref<Card3D>>& marked) override {
        for (const Ref<Card3D>& card : marked) {
            // The others make room for what explains the card under the mouse.
            if (!_isFinger) {
                // Takes the mouse into the corner and waits half a second, so that the cards are
                // back in place before the next point is read.
                _game.MoveMouse(Vector2());
                _game.Run(0.5);
            }
            Tap(BoardPlayer::PointOn(card));
        }
        // Without marked cards the whole hand is kept, which is the cancel button.
        _game.Press(marked.empty() ? "MulliganWin/CancelButton" : "MulliganWin/ConfirmButton");
    }

    void Use(const Ref<Card3D>& card, const Goal& goal) override {
        // A card on the board without a goal is only tapped. One from the hand is dragged even
        // then, and PointOf sends it to the left lane.
        const bool isOnBoard = !BoardInput::IsHandTypeZone(BoardInput::ZoneOf(card));
        if (isOnBoard && !goal.Card && goal.Lane == CcgRpc::NONE)
            return Tap(BoardPlayer::PointOn(card));
        Drag(card, [&] { return PointOf(goal); });
    }

    void Pick(const Goal& goal) override { Tap(PointOf(goal)); }

    void Discard(const Ref<Card3D>& card) override {
        Tap(BoardPlayer::PointOn(card));
        _game.Press("DiscardWin/ConfirmButton");
    }

    void TakeToHand(const Ref<Card3D>& card) override {
        Drag(card, [] { return OnScreen(*Board().FindLane(GameZoneName::Hand, PlayerControllerType::Player)); });
    }

    void Decline() override {
        if (Board().MatchUI->GetCardListPickerActive())
            _game.Press("CardListPicker/_cancelButton");
        else
            _game.Press(TestGame::Find("_cancelButtonFull") ? "_cancelButtonFull" : "_cancelButtonSmall");
    }

    void UseRing() override { Tap(OnScreen(*Board().Board3DUI->MagicaRings[PlayerControllerType::Player])); }
    void EndTurn() override { _game.Press(&Board().MatchUI->EndTurnButton->Object()); }

    void PickFromRow(const std::vector<int32_t>& places) override {
        // The row is looked up anew for each place, and a place beyond its end throws.
        for (int32_t place : places)
            Tap(OnScreen(*Board().CurrentCustomUI->GetComponent<CardRowChoice>()->Cards().at(size_t(place))));
        _game.Press("Contents/ConfirmButton");
    }

    void PickCost(int32_t cost) override {
        _game.Press("Cost" + std::to_string(cost));
        _game.Press("Contents/ConfirmButton");
    }

    void PickFromList(CardListItem& row) override {
        // A row outside the visible part of the list could not be hit by the press.
        ScrollTo(row.Object());
        _game.Press(&row.Object());
        _game.Press("CardListPicker/_confirmButton");
    }

    void SayYes(bool isYes) override {
        _game.Press(isYes ? "KeepOrDiscardWin/ConfirmButton" : "KeepOrDiscardWin/CancelButton");
    }

private:
    static BoardState& Board() { return BoardPlayer::Input().Board(); }
    static InputStateType State() { return BoardPlayer::Controller()->Pointer().State(); }
    static Vector2 OnScreen(const Component& thing) {
        return Vector2(Board().InputCamera->WorldToScreen(thing.Transform().Position()));
    }
    static Vector2 PointOf(const Goal& goal) {
        // A card goes before a lane, and with neither the left lane is meant.
        return goal.Card ? BoardPlayer::PointOn(goal.Card)
                         : BoardPlayer::PointOn(goal.Lane != CcgRpc::NONE ? goal.Lane : CcgRpc::MY_LEFT_LANE);
    }

    // The mouse first leaves one card and then comes onto the next, a frame each.
    void Down(Vector2 at) {
        if (_isFinger) {
            _game.Touch(at, TouchPhase::Began);
        } else {
            _game.MoveMouse(at);
            _game.Step();
            _game.PressMouse(at);
        }
        _game.Step();
    }
    void Move(Vector2 to) { _isFinger ? _game.Touch(to, TouchPhase::Moved) : _game.MoveMouse(to); }
    void Up(Vector2 at) {
        _isFinger ? _game.Touch(at, TouchPhase::Ended) : _game.ReleaseMouse(at);
        _game.Step();
    }
    void Tap(Vector2 at) {
        Down(at);
        Up(at);
    }

    // Where it leads is asked once the card is out of the way.
    void Drag(const Ref<Card3D>& card, const std::function<Vector2()>& goal) {
        constexpr int Moves = 14;
        Vector2 from = BoardPlayer::PointOn(card);
        Down(from);
        // Lifts the card by a thirtieth of the screen's height at a time until the game takes it
        // for a drag. On a height of 720 that is 24 pixels a move and 336 at most.
        for (int i = 0; i < Moves && State() != InputStateType::Dragging; i++)
            Move(from += {0, static_cast<float>(Screen::Height()) / 30});
        const Vector2 to = goal();
        // Starts from where the lifting ended; the last step, 14 / 14, lies exactly on the goal.
        for (int i = 1; i <= Moves; i++)
            Move(Lerp(from, to, static_cast<float>(i) / Moves));
        Up(to);
    }

    void ScrollTo(SceneObject& row) {
        const Ref<ScrollView> list = row.GetComponentInParents<ScrollView>();
        const Vector2 middle = TestClient::Place(list).Position;
        constexpr int MostNotches = 60;
        // Turns the wheel a notch at a time until the row is within an eighth of the screen's
        // height of the list's middle, 90 pixels on 720. The first and last rows may never get
        // that near, so the number of notches is limited.
        for (int i = 0; i < MostNotches; i++) {
            const float above = TestClient::Place(Ref(&row)).Position.y - middle.y;
            if (std::abs(above) < static_cast<float>(Screen::Height()) / 8)
                return;
            _game.Turn(middle, {0, above > 0 ? 1.f : -1.f});
        }
    }

    // Only referred to, so the game must outlive these hands.
    TestGame& _game;
    bool _isFinger;
};

}  // namespace

std::unique_ptr<BoardHands> BoardHands::OnPointer(TestGame& game, bool isFinger) {
    return std::make_unique<PointerHands>(game, isFinger);
}
