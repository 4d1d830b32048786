/*
 * Turns decisions into input on the running match and checks that the input had an effect. Most
 * moves go through Answer, which waits in UntilAsked, notes the revision of the offered list, lets
 * the BoardHands act and then waits for that revision to change. The mulligan goes its own way and
 * leaves a flag that UntilAsked reads. CarryOut maps a decision to one of these moves, and
 * PlayToEnd repeats chance decisions until the match is gone or a check fails. Input() goes
 * through Controller(), so it may be used only while a match is on the screen.
 */
#include "tests/support/app/BoardPlayer.h"

#include <gtest/gtest.h>

#include "config/effects/Fabrication.h"
#include "engine/Scenes.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Pointer.h"
#include "match/board/BoardState.h"
#include "match/hud/MatchUI.h"
#include "match/hud/intro/MatchIntroModalController.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/picker/CardListItem.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/choices/CardRowChoices.h"
#include "match/input/choices/PileChoices.h"
#include "match/input/pointer/PointerInput.h"
#include "tests/support/app/BoardHands.h"

namespace {

// A long turn of the computer, or the closing lines of a story.
constexpr double LongestWait = 240;
// Cards slide to their places, and the host's questions open.
constexpr double SecondsToSettle = 0.3;

// The scene alone is not enough: Input() dereferences the controller, which has to be there too.
bool IsInMatch() {
    return Scenes::Active() == GameNetworkManager::MatchScene && BoardPlayer::Controller();
}

Ref<Card3D> CardOf(int32_t uid) {
    return BoardPlayer::Input().FindCard(CardNetUid(uid));
}

Vector2 OnScreen(const Vector3& world) {
    return Vector2(BoardPlayer::Input().Board().InputCamera->WorldToScreen(world));
}

// Equal cards share a row, which stands for the first of them.
Ref<CardListItem> FindRowOf(int32_t offer) {
    // Stays empty when no row has an index of zero or more.
    Ref<CardListItem> nearest;
    for (const Ref<CardListItem>& row : SceneObject::FindAll<CardListItem>()) {
        const int32_t own = row->Data().OriginalIndex;
        // Rows with a negative index stand for no offer and are passed over. On a tie the row
        // found first stays. With rows at 0 and 4, offer 1 is 1 away from the first and 3 from the
        // second, so row 0 is taken.
        if (own >= 0 && (!nearest || std::abs(own - offer) < std::abs(nearest->Data().OriginalIndex - offer)))
            nearest = row;
    }
    return nearest;
}

}  // namespace

BoardPlayer::BoardPlayer(TestGame& game, int32_t seed) : BoardPlayer(game, Device::Pointer, seed) {}

BoardPlayer::BoardPlayer(TestGame& game, Device device, int32_t seed)
    : _game(game),
      _hands(device == Device::Gamepad ? BoardHands::OnGamepad(game) : BoardHands::OnPointer(game, game.IsPhone())),
      _chance(seed) {}

// Defined here because the header only declares BoardHands, and the unique_ptr needs the whole
// type to delete it.
BoardPlayer::~BoardPlayer() = default;

// The result is kept between calls, as the search goes through all objects. It is static, so all
// players share it, and the search runs again whenever the kept reference is empty.
Ref<BoardInputController> BoardPlayer::Controller() {
    static Ref<BoardInputController> found;
    if (!found) {
        const auto all = SceneObject::FindAll<BoardInputController>();
        found = all.empty() ? nullptr : all.front();
    }
    return found;
}

// ---- Where things are ----

// Cards overlap in the hand, and windows lie over the board.
Vector2 BoardPlayer::PointOn(const Ref<Card3D>& card) {
    // Tries the middle first and then 17 points around it, offset by shares of the card's size. A
    // point counts only if no window object is hit there and the card cast finds this very card
    // rather than a neighbour that overlaps it.
    const BoardState& board = Input().Board();
    const Vector3 middle = card->Transform().Position(), size = card->GetCardBounds();
    for (float up : {0.f, 0.3f, -0.3f}) {
        for (float right : {0.f, -0.2f, 0.2f, -0.35f, 0.35f, -0.45f}) {
            const Vector2 point = OnScreen(middle + size.ScaledBy({right, 0, up}));
            if (!Pointer::HitAt(point).Object && CardCast(board, point, 100).FindCard(board.GatherAllCards()) == card)
                return point;
        }
    }
    const Ref<SceneObject> cover = Pointer::HitAt(OnScreen(middle)).Object;
    ADD_FAILURE() << "The pointer cannot reach card " << card->NetUid().Id << " in "
                  << ToString(BoardInput::ZoneOf(card)) << (cover ? " below " + cover->Name() : "");
    // The test has failed by now, but the caller still gets a point to go on with.
    return OnScreen(middle);
}

// Whatever is not one of the named lanes falls through to the opponent's right lane, NONE
// included, so callers have to pass a real lane.
Vector2 BoardPlayer::PointOn(CcgRpc::BoardLaneTarget lane) {
    const bool isMine = lane == CcgRpc::MY_LEFT_LANE || lane == CcgRpc::MY_RIGHT_LANE;
    const bool isLeft = lane == CcgRpc::MY_LEFT_LANE || lane == CcgRpc::OTHER_LEFT_LANE;
    const Ref<IClientGameZone> zone = Input().Board().FindLane(
        GameZoneName::CreatureBoard, isMine ? PlayerControllerType::Player : PlayerControllerType::Opponent,
        isLeft ? ClientGameZonePosition::Left : ClientGameZonePosition::Right);
    return OnScreen(zone->Transform().Position());
}

// ---- Waiting ----

bool BoardPlayer::UntilAsked() {
    // Has to run inside a match. A list alone does not suffice: sequences must be over and the
    // local player must be allowed to act.
    auto isAsked = [this] {
        const BoardInput& input = Input();
        if (!input.List() || input.Conductor().HasSequenceInProgress() || !input.CanLocalPlayerTakeAction())
            return false;
        // The flag lasts only as long as the mulligan does. After the answer it is true and the
        // host still waits, so the player does not count as asked; once the waiting ends it drops
        // to false, ready for another mulligan.
        _hasAnsweredMulligan &= input.IsWaitingOnMulliganDecision();
        return !input.IsWaitingOnMulliganDecision() ||
               (!_hasAnsweredMulligan && !input.Hud().MulliganController->AreMulliganAnimationsRunning());
    };
    // Seconds without a break in which the player was asked. One frame that says otherwise sets it
    // back to 0, so a short gap between two sequences does not pass for rest.
    double askedFor = 0;
    const bool hasEnded = _game.Until(
        [&] {
            // Comes before every use of Input() in this step, since the scene may go away during
            // the wait. The wait then ends without a failure, and the result is false.
            if (!IsInMatch())
                return true;
            // Not in each frame, for it looks through all objects.
            if (Input().Conductor().HasSequenceInProgress() && GameTime::FrameNumber() % 30 == 0) {
                for (const auto& rules : SceneObject::FindAll<MatchIntroModalController>()) {
                    // The inner wait lets the dialog close before the search goes on; it may be
                    // hidden or destroyed, and both count.
                    if (_game.Press("_buttonConfirm"))
                        _game.Until([&] { return !rules || !rules->Object().IsActive(); });
                }
            }
            askedFor = isAsked() ? askedFor + TestClient::FrameTime : 0;
            return askedFor >= SecondsToSettle;
        },
        LongestWait);
    if (!hasEnded) {
        ADD_FAILURE() << "The player is not asked; the board "
                      << (Input().Conductor().HasSequenceInProgress() ? "hangs" : "waits");
        _game.TakePicture("NotAsked");
    }
    return hasEnded && IsInMatch();
}

// If the match ends before the player is asked, the move is dropped without a failure. Otherwise a
// new revision within 3 seconds, or the end of the match, shows that the move has taken effect.
void BoardPlayer::Answer(const std::string& what, const std::function<void()>& move) {
    if (!UntilAsked())
        return;
    // Read after the wait and before the move, or a change that the move did not cause could count
    // as its effect.
    const uint32_t list = Input().Offer().Revision();
    move();
    if (!_game.Until([&] { return !IsInMatch() || Input().Offer().Revision() != list; }, 3)) {
        ADD_FAILURE() << "No decision left for: " << what << "; the pointer is in state "
                      << ToString(Controller()->Pointer().State());
        _game.TakePicture("NoDecision");
    }
}

// ---- Moves ----

void BoardPlayer::Mulligan(const std::vector<Ref<Card3D>>& marked) {
    // Does not use Answer, which would wait for a new list. The flag keeps the next UntilAsked
    // from taking the same mulligan for a new question.
    if (!UntilAsked())
        return;
    _hands->Mulligan(marked);
    _hasAnsweredMulligan = true;
}

// While the player waits, another object may come to show a card, so cards are found anew.
void BoardPlayer::Play(const Ref<Card3D>& played, CcgRpc::BoardLaneTarget lane) {
    Answer("a play", [&, uid = played->NetUid().Id] {
        const Ref<Card3D> card = CardOf(uid);
        // Copied before the card is used, because its lanes and targets are needed further down,
        // when the offered list may be another.
        const CcgRpc::CardCommandState state = Input().StateOf(card->NetUid());
        const bool needsLane = Has(state, CardCommand::PlayToPosition) || !state.lane_targets().empty();
        _hands->Use(card, {.Lane = needsLane ? lane : CcgRpc::NONE});
        if (Input().Board().IsDiscardUI) {
            const auto& candidates = Input().Hud().DiscardController->PossibleDiscardCards();
            // The candidates are held by reference, so this wait sees them arrive after the window
            // has opened.
            ASSERT_TRUE(_game.Until([&] { return !candidates.empty(); }, 3)) << "Nobody can be discarded";
            _hands->Discard(Ref(candidates.front()));
        } else if (Controller()->Pointer().State() == InputStateType::Targeting && Input().List() &&
                   !state.play_targets().empty()) {
            // Some cards ask for a target only once they are played. The first one offered is
            // taken: with targets 7 and 9 it is 7.
            UntilAsked();
            _hands->Pick({CardOf(state.play_targets(0))});
        }
    });
}

void BoardPlayer::Aim(const Ref<Card3D>& card, const Ref<Card3D>& target) {
    Answer("an aim",
           [&, from = card->NetUid().Id, to = target->NetUid().Id] { _hands->Use(CardOf(from), {CardOf(to)}); });
}

void BoardPlayer::Pick(const Ref<Card3D>& target) {
    Answer("a target", [&, uid = target->NetUid().Id] { _hands->Pick({CardOf(uid)}); });
}

void BoardPlayer::Choose(int32_t index) {
    Answer("a choice", [&] {
        // An open window belongs to the first command in the list, which tells its type and its
        // offers.
        const CcgRpc::CardCommandState& question = Input().List()->valid_commands(0);
        const auto type = static_cast<CustomCardUiType>(question.custom_card_ui_enum());
        const Ref<SceneObject> window = Input().Board().CurrentCustomUI;
        ASSERT_TRUE(window) << ToString(type);
        const int32_t offers = question.display_cards_size();
        if (type == CustomCardUiType::Fabricate) {
            // The number packs two picks, the first as the quotient and the second as the
            // remainder. If there were 3 to choose from, 5 would mean place 1 and then place 2.
            // The pause between them lets the second row come to rest.
            _hands->PickFromRow({index / Fabrication::NumEnchantsToChoose});
            _game.Run(SecondsToSettle);
            _hands->PickFromRow({index % Fabrication::NumEnchantsToChoose});
        } else if (type == CustomCardUiType::Assemble && question.num_action_choices() == offers * (offers - 1) / 2) {
            // The number stands for a pair when there are as many choices as pairs, such as 6 for
            // 4 cards. Pairs are ordered by their higher place, so the first three entries also
            // serve 3 cards; number 3 is places 0 and 3.
            const std::vector<int32_t> pairs[] = {{0, 1}, {0, 2}, {1, 2}, {0, 3}, {1, 3}, {2, 3}};
            _hands->PickFromRow(pairs[index]);
        } else if (window->GetComponent<CardRowChoice>()) {
            // A number beyond the last card means the last card: with 3 offers, 5 becomes place 2.
            _hands->PickFromRow({std::min(index, offers - 1)});
        } else if (window->GetComponent<PileChoice>()) {
            _hands->PickFromList(*FindRowOf(index));
        } else if (type == CustomCardUiType::ChooseManaValue) {
            _hands->PickCost(index);
        } else {
            // In a question of yes or no, 0 is yes and any other number is no.
            _hands->SayYes(index == 0);
        }
    });
}

void BoardPlayer::TakeToHand(const Ref<Card3D>& card) {
    Answer("a card to the hand", [&, uid = card->NetUid().Id] { _hands->TakeToHand(CardOf(uid)); });
}

void BoardPlayer::Decline() {
    Answer("declining", [&] { _hands->Decline(); });
}

void BoardPlayer::EndTurn() {
    Answer("the end of the turn", [&] { _hands->EndTurn(); });
}

// Reads the current offer before any waiting, so the player should already have been asked, as
// MoveByChance sees to.
void BoardPlayer::CarryOut(const CcgRpc::Decision& decision) {
    SCOPED_TRACE(decision.ShortDebugString());
    const Ref<Card3D> card = CardOf(decision.actor_card_net_uid());
    const Ref<Card3D> target = CardOf(decision.target_card_net_uid());
    const Ref<Card3D> bearer = CardOf(decision.equip_card_net_uid());
    std::vector<Ref<Card3D>> givenUp;
    for (int32_t uid : decision.discard_card_net_uids())
        givenUp.push_back(CardOf(uid));
    // An open question for a target comes before the decision's type, as the same card or lane
    // answers it whatever the type says. Only NO_COMMAND goes on, to decline.
    if (Input().IsValidCardCommand(CardCommand::ChooseTarget) && decision.type() != CcgRpc::NO_COMMAND)
        return Answer("a target", [&] { _hands->Pick({target, decision.lane_target()}); });

    switch (decision.type()) {
        case CcgRpc::MULLIGAN_COMMIT:
            return Mulligan(givenUp);
        case CcgRpc::NO_COMMAND:
            // One decision has two meanings: it ends the turn where that is offered and otherwise
            // turns the question down.
            return Input().IsValidCardCommand(CardCommand::EndTurn) ? EndTurn() : Decline();
        case CcgRpc::USE_RING:
            return Answer("the ring", [&] { _hands->UseRing(); });
        case CcgRpc::TO_HAND:
            return TakeToHand(card);
        case CcgRpc::CUSTOM_CHOICE:
            return Choose(decision.custom_choice());
        case CcgRpc::BETRAY:
            return givenUp.empty() ? Decline() : Pick(givenUp.front());
        default:
            break;
    }
    // The remaining types play or use a card, so the actor must be on the board. A card that is
    // placed goes by lane_index; otherwise a bearer goes before a target, and without either the
    // lane_target decides.
    if (Has(Input().StateOf(card->NetUid()), CardCommand::PlayToPosition))
        Play(card, decision.lane_index() == 0 ? CcgRpc::MY_LEFT_LANE : CcgRpc::MY_RIGHT_LANE);
    else if (bearer || target)
        Aim(card, bearer ? bearer : target);
    else
        Play(card, decision.lane_target());
}

void BoardPlayer::MoveByChance() {
    if (!UntilAsked())
        return;
    // Whom to discard is found out on the screen.
    CcgRpc::CardCommandList list = *Input().List();
    for (CcgRpc::CardCommandState& state : *list.mutable_valid_commands())
        state.clear_full_board_lanes();
    // The choice is made from the copy, so the client's own list keeps its full lanes.
    CarryOut(_chance.Decide(list));
}

// Stops at the first failure in the running test, even one from before this call. True means that
// the match was left; a stop by `whenAsked` or by a failure within the match gives false.
bool BoardPlayer::PlayToEnd(const std::function<bool()>& whenAsked) {
    while (!testing::Test::HasFailure() && UntilAsked()) {
        if (whenAsked && !whenAsked())
            return false;
        MoveByChance();
    }
    // The log is read only after the loop, so such a line fails the test but does not cut the
    // match short.
    for (const LogEntry& line : _game.LogLines())
        EXPECT_FALSE(line.Text.find("does not offer") != std::string::npos) << line.Text;
    return !IsInMatch();
}
