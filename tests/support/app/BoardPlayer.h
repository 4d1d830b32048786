#pragma once

#include <memory>
#include <vector>

#include "match/input/BoardInput.h"
#include "match/input/BoardInputController.h"
#include "tests/support/app/TestGame.h"
#include "tests/support/rules/RandomPlayer.h"

class BoardHands;

// Plays the match that is on the screen as a person does, with nothing but the mouse, a finger or a gamepad:
//
//     TestGame game;
//     game.StartMatch();
//     BoardPlayer player(game);
//     player.PlayToEnd();
//
// A move that cannot be made on the screen, or that the host refuses, fails the test.
class BoardPlayer {
public:
    // The pointer is the mouse, or a finger on a phone.
    enum class Device { Pointer, Gamepad };

    explicit BoardPlayer(TestGame& game, int32_t seed = 1);
    BoardPlayer(TestGame& game, Device device, int32_t seed = 1);
    ~BoardPlayer();

    // None outside of a match.
    static Ref<BoardInputController> Controller();
    static BoardInput& Input() { return Controller()->Input(); }
    // A point of the screen at which the pointer hits the card, and one in the middle of a lane.
    static Vector2 PointOn(const Ref<Card3D>& card);
    static Vector2 PointOn(CcgRpc::BoardLaneTarget lane);

    // Until the board is at rest and the player may decide; dialogs are confirmed. False once the match is over.
    bool UntilAsked();

    // --- Moves: each waits until the player is asked, and ends when the decision has left ---

    void Mulligan(const std::vector<Ref<Card3D>>& marked = {});
    // A creature, an item or an ability, at a lane. Into a full lane it takes the first card's place that can go.
    void Play(const Ref<Card3D>& card, CcgRpc::BoardLaneTarget lane = CcgRpc::MY_LEFT_LANE);
    // Plays the card at a target, attacks it, or aims the card's ability at it.
    void Aim(const Ref<Card3D>& card, const Ref<Card3D>& target);
    // Answers a question for a target or a sacrifice.
    void Pick(const Ref<Card3D>& target);
    // Answers the open window with what the host knows by this number.
    void Choose(int32_t index);
    // A prophecy.
    void TakeToHand(const Ref<Card3D>& card);
    void Decline();
    void EndTurn();
    // Makes the move for a decision of any kind.
    void CarryOut(const CcgRpc::Decision& decision);

    // Any of the offered moves.
    void MoveByChance();
    // By chance, until the match's scene has gone. `whenAsked` may stop it.
    bool PlayToEnd(const std::function<bool()>& whenAsked = {});

private:
    void Answer(const std::string& what, const std::function<void()>& move);

    TestGame& _game;
    std::unique_ptr<BoardHands> _hands;
    RandomPlayer _chance;
    // A mulligan's list stays after its answer.
    bool _hasAnsweredMulligan = false;
};
