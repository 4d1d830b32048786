/*
 * Makes a player's moves with button presses alone, steering by what the game itself reports as
 * selected. Steer compares that selection with the goal, presses one direction and looks again,
 * until both agree; then a button confirms. The windows of choices are not steered: there the
 * presses are counted from the place where the cursor starts.
 */
#include <gtest/gtest.h>

#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/picker/CardListItem.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/gamepad/CursorSearch.h"
#include "match/input/gamepad/Updater.h"
#include "tests/support/app/BoardHands.h"
#include "tests/support/ui/TestGamepad.h"

using namespace GamepadBoardInput;

namespace {

constexpr auto Confirm = SDL_CONTROLLER_BUTTON_A, Cancel = SDL_CONTROLLER_BUTTON_B, Advance = SDL_CONTROLLER_BUTTON_Y;
constexpr auto Left = SDL_CONTROLLER_BUTTON_DPAD_LEFT, Right = SDL_CONTROLLER_BUTTON_DPAD_RIGHT;
constexpr auto Up = SDL_CONTROLLER_BUTTON_DPAD_UP, Down = SDL_CONTROLLER_BUTTON_DPAD_DOWN;

class GamepadHands : public BoardHands {
public:
    // The first press only wakes the gamepad.
    explicit GamepadHands(TestGame& game) : _game(game), _gamepad(game) { _gamepad.Press(SDL_CONTROLLER_BUTTON_X); }

    // Confirm marks the card under the cursor, and Advance sends the answer once, after all marks.
    // With no marked cards only Advance is pressed.
    void Mulligan(const std::vector<Ref<Card3D>>& marked) override {
        for (const Ref<Card3D>& card : marked) {
            Steer([] { return At(Choice().Cursor.Card); }, {card});
            _gamepad.Press(Confirm);
        }
        _gamepad.Press(Advance);
    }

    void Use(const Ref<Card3D>& card, const Goal& goal) override {
        // In a forced choice the game has already settled on the card, so only its goal is left to
        // find.
        if (!Choice().Forced) {
            // Before a card is taken up, the cursor of the whole selection counts; the mulligan
            // and Pick read the context's instead.
            Steer([] { return At(BoardPlayer::Controller()->Gamepad().Selected().Cursor.Card); }, {card});
            _gamepad.Press(Confirm);
        }
        if (goal.Card || goal.Lane != CcgRpc::NONE)
            Pick(goal);
        else if (Choice().Type == ContextType::Play)
            _gamepad.Press(Confirm);
    }

    void Pick(const Goal& goal) override {
        Steer(
            [] {
                const ActionPayload& chosen = Choice().Payload;
                // The payload holds either a target or a lane as a mask bit. A valid target goes
                // first, and the lane is turned back into the form that goals use.
                return chosen.Target.IsValid()
                           ? At(chosen.Target)
                           : Goal{.Lane = BoardLaneMaskUtilities::ConvertBitToLaneTarget(chosen.Lane)};
            },
            goal);
        _gamepad.Press(Confirm);
    }

    void Discard(const Ref<Card3D>& card) override { Pick({card}); }
    // The card is not needed, since the button answers the open question. It is the same button
    // that declines.
    void TakeToHand(const Ref<Card3D>&) override { _gamepad.Press(Cancel); }
    void Decline() override { _gamepad.Press(Cancel); }
    void UseRing() override { _gamepad.Press(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER); }
    void EndTurn() override { _gamepad.Press(Advance); }

    void PickFromRow(const std::vector<int32_t>& places) override {
        // Places count from the start of the row, so the cursor goes back after each pick. For 0
        // and 2 this is Confirm, two steps right, Confirm and two steps left; without the way
        // back, later places would be counted from the last pick.
        for (int32_t place : places) {
            Press(Right, place);
            _gamepad.Press(Confirm);
            Press(Left, place);
        }
        _gamepad.Press(Advance);
    }

    void PickCost(int32_t cost) override {
        // Relies on the cursor starting at cost 0, so that cost 3 takes three steps.
        Press(Right, cost);
        _gamepad.Press(Advance);
    }

    void PickFromList(CardListItem& row) override {
        // The row's place among its siblings is the number of steps from the top, so the cursor
        // must still be on the first row.
        Press(Down, row.Object().SiblingIndex());
        _gamepad.Press(Confirm);
        _gamepad.Press(Advance);
    }

    void SayYes(bool isYes) override { _gamepad.Press(isYes ? Confirm : Cancel); }

private:
    static const SelectionContext& Choice() { return BoardPlayer::Controller()->Gamepad().Selected().Context; }
    static Goal At(CardNetUid card) { return {BoardPlayer::Input().FindCard(card)}; }

    // From the top of the screen down, and from left to right.
    static std::pair<int, float> PlaceOf(const Goal& goal) {
        const BoardState& board = BoardPlayer::Input().Board();
        // A goal without a card must name a real lane, whose number becomes a mask bit: lane 3
        // gives 1 << 2, which is 4.
        const Ref<IClientGameZone> zone =
            goal.Card ? board.FindGameZoneWithCard(goal.Card)
                      : FindCreatureLane(board, static_cast<BoardLaneMask::Bit>(1 << (goal.Lane - 1)));
        const GameZoneName name = zone->GameZoneName();
        // Bands grow downwards: the opponent's hand is -3, other zones -2 and lanes -1, then come
        // the player's lanes at 1, other zones at 2 and the hand at 3.
        const int fromMiddle = name == GameZoneName::CreatureBoard ? 1 : name == GameZoneName::Hand ? 3 : 2;
        return {zone->PlayerControllerType() == PlayerControllerType::Player ? fromMiddle : -fromMiddle,
                (goal.Card ? zone->FindCardPosition(goal.Card->NetUid().Id) : zone->Transform().Position()).x};
    }

    // Settles the band first and then the side. From the player's hand at 3 to an opposing lane at
    // -1 it presses Up until the bands match, and then Left or Right by x. The place is read anew
    // after each press, as a press may skip bands or land at another x.
    void Steer(const std::function<Goal()>& current, const Goal& goal) {
        constexpr int MostPresses = 30;
        for (int i = 0; i < MostPresses; i++) {
            const Goal now = current();
            ASSERT_TRUE(now.Card || now.Lane != CcgRpc::NONE) << "Nothing is selected in " << ToString(Choice().Type);
            // With a card as the goal its lane is ignored. Lanes are compared only when neither
            // side has a card.
            if (now.Card == goal.Card && (goal.Card || now.Lane == goal.Lane))
                return;
            const auto [band, x] = PlaceOf(now);
            const auto [goalBand, goalX] = PlaceOf(goal);
            _gamepad.Press(band != goalBand ? (goalBand < band ? Up : Down) : (goalX < x ? Left : Right));
        }
        // The limit ends a search that goes back and forth between two places.
        ADD_FAILURE() << "The cursor cannot get there in " << ToString(Choice().Type);
        _game.TakePicture("CannotSteer");
    }

    void Press(SDL_GameControllerButton button, int32_t times) {
        for (int32_t i = 0; i < times; i++)
            _gamepad.Press(button);
    }

    TestGame& _game;
    TestGamepad _gamepad;
};

}  // namespace

std::unique_ptr<BoardHands> BoardHands::OnGamepad(TestGame& game) {
    return std::make_unique<GamepadHands>(game);
}
