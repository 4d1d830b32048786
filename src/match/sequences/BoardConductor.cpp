/*
 * Sets up the board when a match begins and then plays the match's steps one after another.
 * ReceiveNewActionSequence appends steps to the queue in BoardState; the PlayQueue routine, which
 * runs from Created on, takes them from the front and awaits Play for each. Play runs the
 * animation, and ProcessStateUpdates then applies the end state of the step and of the state
 * updates linked to it. MakeRoomInHand and IsPlayToCome look ahead in the same queue, so they
 * depend on the moment at which a step is taken off it.
 */
#include "match/sequences/BoardConductor.h"

#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "cards/effects/FXFactory.h"
#include "cards/effects/SequenceDataLookup.h"
#include "cards/face/CardElementScale.h"
#include "config/GameConfiguration.h"
#include "engine/Guarded.h"
#include "engine/device/Device.h"
#include "engine/input/Collider.h"
#include "match/board/BoardDecks.h"
#include "match/board/BoardState.h"
#include "match/board/effects/FxLoading.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/log/GameHistoryLog.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/combat/AttackEffects.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/neighbours/DeveloperTools.h"

DESCRIBE(BoardConductor, MatchUI_PC, MatchUI_Mobile, BoardState, GameHistoryLog, MobileLeftPlacement,
         MobileRightPlacement, MobileMulliganInspectionPlacement);

ClassWide<bool> BoardConductor::VerboseSequences;

static constexpr float InspectionCardScale_ = 1.5f;
static constexpr float MobileInspectionCardScale_ = 3;

static void Trace(const char* moment, const AnimationSequence& sequence) {
    if (*BoardConductor::VerboseSequences)
        Log::Warning(Format("{0} {1} {2}", GameTime::FrameNumber(), moment, StoredClassName(sequence.GetClass())));
}

// ---- Setting up ----

void BoardConductor::Created() {
    BoardState->MatchCardPool = Make<MatchCardPool>();
    // Read before FirstFrame keeps the screen awake, so that Destroyed can put the old value back.
    _screenTimeout = Device::SleepTimeout();
    StartRoutine(PlayQueue());
}

void BoardConductor::FirstFrame() {
    DeveloperTools::Get().SetBoardState(*BoardState);
    MakeInspectionCard();
    BoardState->Decks->SetDecksEnabled(false);
    ChooseHud();
    StartRoutine(FillCardPool());
    GameHistoryLog->Initialize(*BoardState);
    Device::SetSleepTimeout(Device::NeverSleep);
    StartRoutine(PreloadAttacks());
}

void BoardConductor::Destroyed() {
    Device::SetSleepTimeout(_screenTimeout);
}

void BoardConductor::MakeInspectionCard() {
    auto object = FXFactory::Instance()->GetCardInstance(CardPrefabType::Default, &BoardState->UIPlane3D->Object());
    // Setting up goes on without it, and BoardState->InspectionCard is then not set here.
    if (!object)
        return Log::Error("There is no template for the enlarged card, so cards have no preview.");
    ::Transform& transform = object->Transform();
    transform.SetLocalPosition(Vector3::Zero);
    transform.SetLocalEulerAngles({-90, 0, 0});
    // Multiplies the template's own scale: a scale of 2 becomes 3, or 6 in the mobile layout.
    transform.SetLocalScale(transform.LocalScale() *
                            (PlatformUtils::IsMobileLayout() ? MobileInspectionCardScale_ : InspectionCardScale_));

    auto card = object->GetComponent<Card3D>();
    card->SetFacingCamera(BoardState->OrthoInputCamera);
    card->GetCollider()->SetEnabled(false);
    if (card->CardUI->ScaleController)
        card->CardUI->ScaleController->SetIgnoreSquareAspectForMobileUiSizer(true);
    AnimationUtils::SetOrtho(*object, true);
    object->SetActive(false);
    BoardState->InspectionCard = object;
}

void BoardConductor::ChooseHud() {
    // Both HUDs are switched off, and only the chosen one is initialized and listened to.
    // BoardState refers to it before Initialize receives the BoardState.
    Ref<MatchUI> hud = PlatformUtils::IsMobileLayout() ? MatchUI_Mobile : MatchUI_PC;
    BoardState->MatchUI = hud;
    MatchUI_PC->Object().SetActive(false);
    MatchUI_Mobile->Object().SetActive(false);
    hud->Initialize(*BoardState);
    ListenTo(*hud);
}

// Building the board takes a long frame as it is, and no card is needed before the mat is there.
Routine BoardConductor::FillCardPool() {
    co_await NextFrame();
    BoardState->MatchCardPool->Initialize(BoardState->InputCamera);
}

// Loads the effects of attacks ahead. The first attacker would hang over its lane until its strike is loaded.
Routine BoardConductor::PreloadAttacks() {
    using namespace SequenceDataLookup;
    for (const char* effect : {AttackEffects::WindUp, AttackEffects::Strike, AttackEffects::WayHome})
        co_await PreloadDefinitionAssetAsync(FindFxDefinitionByName(effect), true);
}

// ---- The sequence player ----

void BoardConductor::ReceiveNewActionSequence(Ptr<ActionSequenceInstance> instance) {
    // Set on arrival, because PlayQueue may not look at the queue before the next frame.
    _hasSequenceInProgress = true;
    BoardState->ActionSequenceQueue.push_back(std::move(instance));
}

// Makes room for all cards that the queue brings into the player's hand. When they come, the player already reaches for
// another one, which must not move. A card that is played before them leaves them its place; that of the first step is
// as good as gone.
static void MakeRoomInHand(const BoardState& board) {
    using namespace SequenceUtils;
    const auto hand = board.FindLane<CardHandController>(GameZoneName::Hand, PlayerControllerType::Player);
    if (!hand || !board.IsLocalPlayersTurn())
        return;
    auto isHeld = [&](const CcgRpc::HistoryCard& card) { return hand->ContainsCard(card.card_net_uid()); };
    auto comes = [&](const CcgRpc::HistoryCard& card) {
        // A card that is already held needs no new place, so moving it to the hand again does not
        // count.
        return ZoneOf(card) == GameZoneName::Hand && SideOf(card) == PlayerControllerType::Player && !isHeld(card);
    };
    // `growth` is the running balance and `count` its peak, never below 0. If one card comes, a
    // later step plays a held one and then two come, growth goes 1, 0, 2 and count goes 1, 1, 2,
    // so the hand makes room for two.
    int growth = 0, count = 0;
    for (const Ptr<ActionSequenceInstance>& next : board.ActionSequenceQueue) {
        if (!next || !next->SequenceTemplate)
            continue;
        const CcgRpc::HistoryType type = next->SequenceTemplate->GetHistoryType();
        // Cards that come after the end of this turn need no room yet.
        if (type == CcgRpc::EVENT_TURN_END)
            break;
        const auto& action = next->MatchLogData->ActionData;
        if (!action)
            continue;
        if (type == CcgRpc::ACTION_MOVE_CARDS || type == CcgRpc::ACTION_CREATE_TOKEN)
            growth += static_cast<int>(std::ranges::count_if(action->affected_cards_array(), comes));
        else if (type == CcgRpc::ACTION_PLAY_TO_BOARD && next != board.ActionSequenceQueue.front())
            growth -= static_cast<int>(std::ranges::count_if(action->affected_cards_array(), isHeld));
        count = std::max(count, growth);
    }
    hand->AwaitCards(count);
}

Routine BoardConductor::PlayQueue() {
    auto& queue = BoardState->ActionSequenceQueue;
    // Stays set for the rest of the routine, while hasEnded covers one emptying of the queue. As a
    // repeated end of the game is skipped below, StopMatch is called only once from here.
    bool isGameOver = false;
    while (true) {
        // Also keeps the outer loop from spinning within one frame while the queue is empty.
        co_await NextFrame();
        bool hasEnded = false;
        while (!queue.empty()) {
            _hasSequenceInProgress = true;
            // Must come before the step is taken off, because MakeRoomInHand takes the front of
            // the queue for the step that is about to play.
            MakeRoomInHand(*BoardState);
            Ptr<ActionSequenceInstance> instance = std::move(queue.front());
            queue.pop_front();
            // A step without a template shows nothing and changes no state; it only takes up a
            // frame.
            if (!instance || !instance->SequenceTemplate) {
                BoardState->SetAreSequencesRunning(true);
                co_await NextFrame();
                continue;
            }
            const CcgRpc::HistoryType type = instance->SequenceTemplate->GetHistoryType();
            const bool endsGame = type == CcgRpc::EVENT_GAME_END;
            // A client that reconnects while the end is shown is told the state and the end again. Played, they would
            // bring the beaten avatar back.
            if (isGameOver && (endsGame || type == CcgRpc::FULL_GAME_STATE))
                continue;
            hasEnded |= endsGame;
            isGameOver |= endsGame;
            Trace("Start", *instance->SequenceTemplate);
            // Once the player concedes, the remaining steps are dropped together with their state
            // updates, and only the end of the game is still played.
            if (endsGame || !GameNetworkManager::Instance()->IsConcedingMatch())
                co_await Play(instance);
            Trace("End", *instance->SequenceTemplate);
            // Each change of this flag has the glows worked out anew: after the first step, and when the queue is
            // empty.
            BoardState->SetAreSequencesRunning(true);
        }
        // Nothing is awaited between finding the queue empty and this line, so the routine does
        // not give way to a new step in between.
        _hasSequenceInProgress = false;
        Guarded(Name(), [this] { GameHistoryLog->FlushLogDataQueue(); });
        BoardState->SetAreSequencesRunning(false);
        // Waits for the queue to run empty, so that steps queued behind the end of the game get
        // their turn first.
        if (hasEnded)
            GameNetworkManager::Instance()->StopMatch();
    }
}

// A step that fails is logged, and the match goes on.
Routine BoardConductor::Play(Ptr<ActionSequenceInstance> instance) {
    Ref<AnimationSequence> sequence = instance->SequenceTemplate;
    try {
        // Inside the try block, so that a failure while waiting or looking up the player is
        // handled like one in the animation.
        if (instance->MatchLogData->AiDelay && IsComputersMove(*instance->MatchLogData))
            co_await WaitSeconds(_aiDelayTime);
        if (sequence->RequiresCoroutine(*instance->MatchLogData))
            co_await sequence->Execute(instance->MatchLogData, BoardState);
    } catch (...) {
        Log::CurrentException(sequence->GetClass().Name());
    }
    // Reached after a failure too, so that the step's end state is applied even when its animation
    // broke off. Steps that need no coroutine come straight here.
    ProcessStateUpdates(*instance);
}

bool BoardConductor::IsComputersMove(const MatchLogAnimationData& data) const {
    // Without a header nobody is known to act, which counts as 0 and so never as the computer's
    // move.
    const int32_t acting = data.HeaderContext ? data.HeaderContext->acting_player_instance_id() : 0;
    if (acting == 0 || SequenceUtils::SideOf(acting) == PlayerControllerType::Player)
        return false;
    auto opponent = BoardState->FindMatchPlayerData(PlayerControllerType::Opponent);
    return opponent && opponent->isAIPlayer;
}

// Whether the card's play itself is still to come: its event begins with other steps, such as paying for it.
static bool IsPlayToCome(const MatchLogAnimationData& played, const BoardState& board) {
    // Relies on PlayQueue having taken the current step off the queue. While a card is being paid
    // for, its play is still found here and the payment is not handed to the log; when the play
    // itself is processed, it is no longer in the queue and can be logged.
    return std::ranges::any_of(board.ActionSequenceQueue, [&](const Ptr<ActionSequenceInstance>& next) {
        const Ptr<MatchLogAnimationData> data = next ? next->MatchLogData : nullptr;
        return data && data->ActionData && data->HeaderContext == played.HeaderContext &&
               (data->ActionData->type() == CcgRpc::ACTION_PLAY_TO_BOARD ||
                data->ActionData->type() == CcgRpc::ACTION_MOBILIZE);
    });
}

void BoardConductor::ProcessStateUpdates(const ActionSequenceInstance& first) {
    // Walks from the played step through its chain of linked state updates, in order. The linked
    // ones are not executed, so this is where they take effect.
    for (const auto* instance = &first; instance; instance = instance->LinkedStateUpdateSequence.Get()) {
        Guarded(Name(), [&] {
            // The state changes first, so that the deck counts and the log come after it. If this
            // throws, both are skipped for this link.
            instance->SequenceTemplate->UpdateState(*instance->MatchLogData, *BoardState);
            SequenceUtils::SetPlayerDeckCardCounts(*instance->MatchLogData, *BoardState);
            if (!IsPlayToCome(*instance->MatchLogData, *BoardState))
                GameHistoryLog->DisplayLogForSequence(*instance);
        });
    }
}
