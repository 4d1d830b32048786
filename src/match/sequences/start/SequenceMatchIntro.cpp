/*
 * Opens the match on the board: playmat, lanes, players, then either the clash of the coins or a
 * quick restart. Execute prepares players and lanes in both cases, and IntroPlayed decides between
 * TossCoins, with the rules, music and camera after it, and StartAnew. The HUD is switched off at
 * the beginning and fades in again on either path. FirstFrame has to park the coins and stop the
 * animator beforehand, since TossCoins is what sets them going. IntroducePlayers fills the banner
 * and dresses the coins, so it comes before the toss.
 */
#include "assets/HeldLoad.h"
#include "audio/AudioPlaybackManager.h"
#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "match/board/BoardDecks.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/mat/BoardFxObjects.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/board/zones/CardHandController.h"
#include "match/hud/MatchUI.h"
#include "match/hud/intro/MatchIntroWin.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/players/PlayerSequences.h"
#include "match/sequences/start/MatchStart.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"

using namespace SequenceUtils;

// Sets the players and the lanes up. Their coins clash in the middle of the board and become their avatars.
class SequenceMatchIntro : public AnimationSequence {
    SEQUENCE_MEMBERS(SequenceMatchIntro, ACTION_MATCH_INTRO)

private:
    void FirstFrame() override;
    Ref<MatchIntroCoinUi> CoinOf(PlayerControllerType side) const {
        return side == PlayerControllerType::Player ? myCoinUi : urCoinUi;
    }
    Routine IntroducePlayers(Ptr<MatchLogAnimationData> data, Ref<BoardState> board);
    Routine TossCoins(Ptr<MatchLogAnimationData> data, Ref<BoardState> board);

    Ref<MatchIntroCoinUi> myCoinUi;
    Ref<MatchIntroCoinUi> urCoinUi;
    // With these defaults TossCoins lasts 3.2 + 0.3 + 3.5 = 7 seconds from the trigger to its end.
    float clashDuration = 3.2f;
    float exitDuration = 0.3f;
    float finalHoldDuration = 3.5f;
};

DESCRIBE(SequenceMatchIntro, myCoinUi, urCoinUi, clashDuration, exitDuration, finalHoldDuration);

namespace {

constexpr const char* ClashTrigger = "Sequence_MatchStart_Avatars";
constexpr Vector3 OutOfView{100, 100, 0};
constexpr float MobileCameraSeconds = 1;

const AnimatorNeeds needs("match/IntroClash", {}, {ClashTrigger});

// The portrait is set before anything is loaded, so it doesn't depend on the card back. Without a
// texture the image is switched off. If there is no card back, no path or no renderer, or the load
// yields no material, the coin keeps the backs it has.
Routine DressCoin(Ref<MatchIntroCoinUi> coin, Ptr<MatchPlayerData> player) {
    coin->avatarImage->SetEnabled(static_cast<bool>(player->Tex));
    if (player->Tex)
        coin->avatarImage->OwnMaterial()->SetTexture("_MainTex", player->Tex);
    if (!player->CardBackData || player->CardBackData->VisualAsset.empty() || coin->CardBacks.empty())
        co_return;
    HeldLoad load(AssetCatalog::Instance()->LoadAssetFromPathAsync(player->CardBackData->VisualAsset,
                                                                   Material::StaticClass(), "mat"));
    if (!load.Operation)
        co_return;
    co_await load.Operation;
    const Asset<Material> back = load.Operation->GetAsset<Material>();
    for (const auto& renderer : coin->CardBacks) {
        if (renderer && back)
            renderer->SetSharedMaterial(back);
    }
}

void ShowAvatars(BoardState& board, bool areShown) {
    for (PlayerControllerType side : BothPlayers) {
        if (auto zone = board.FindAvatarZone(side))
            zone->Object().SetActive(areShown);
    }
}

// False where the camera stands still.
bool MoveMobileCamera(BoardState& board, const char* state) {
    // The caller waits for the camera only on true, so a layout without a moving camera loses no
    // time.
    if (!PlatformUtils::IsMobileLayout() || !board.MobileCameraAnimator)
        return false;
    board.MobileCameraAnimator->Play(state);
    return true;
}

Routine WaitAndPlayPersistentLaneFx(Ref<BoardState> board) {
    const Ref<Animator> animator = board->FxObjects->Animator;
    // Both conditions are needed: the time of the default state says nothing about the start
    // effect, and a normalised time of 1 means that the state has played through once.
    co_await WaitUntil([animator] { return !animator->IsIn("default") && animator->Current().NormalisedTime >= 1; });
    for (ClientGameZonePosition lane : {ClientGameZonePosition::Left, ClientGameZonePosition::Right}) {
        board->LaneTypes.PlayLanePersistentFx(lane, IconPositionType::Default);
        board->LaneTypes.PlayLanePersistentFx(lane, IconPositionType::Extra);
    }
}

// After a lost connection the host tells the start again, and deals the same hands.
Routine StartAnew(Ref<BoardState> board) {
    co_await MatchStart::WaitForMulliganController(board);
    // The next draw appends to CardsForMulligan without emptying it. Left as it is, a hand of
    // three that is dealt again would be listed as six.
    board->IntroSettings->CardsForMulligan.clear();
    board->IntroSettings->CardsForRedraw.clear();
    if (board->MatchUI->MulliganController)
        board->MatchUI->MulliganController->ClearMulliganCards();
    // Goes over all zones, so both players' hands are emptied, not only the local one.
    for (const auto& zone : board->ClientGameZones) {
        if (auto hand = zone.As<CardHandController>()) {
            hand->ClearAllCards(*board, {});
            hand->ClearMulliganCards();
        }
    }
    // Counterpart to the SetActive(false) in Execute, as TossCoins, which otherwise fades the HUD
    // in, is skipped on this path.
    AnimationUtils::PlayFadeInAnimation(board->MatchUI->Object());
    MoveMobileCamera(*board, "Mobile_Camera_Final");
}

void StartMusic(PlaymatType playmat) {
    // The intro track comes first; the callback names what follows it, the playmat's own music if
    // the configuration has some and the general match music if not.
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MatchStartIntro, [playmat] {
        if (auto music = GameManager::Instance().Config->AudioPlaybackData->FindBgMusicByPlaymat(playmat))
            AudioPlaybackManager::TriggerBgMusicChange(music);
        else
            AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MatchOngoing);
    });
}

}  // namespace

void SequenceMatchIntro::FirstFrame() {
    // Off until TossCoins needs it, so that the animator doesn't move the parked coins.
    GetComponent<Animator>()->SetEnabled(false);
    for (PlayerControllerType side : BothPlayers) {
        // Has to be read before the move, or it would hold OutOfView.
        CoinOf(side)->LoadPosition = CoinOf(side)->Transform().Position();
        CoinOf(side)->Transform().SetPosition(OutOfView);
    }
}

Routine SequenceMatchIntro::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const CcgRpc::HistoryItem& intro = *data->ActionData;
    board->MatchUI->Object().SetActive(false);
    // Whoever comes back is told the start again, and skips the intro: the time for the opening hand is running.
    board->IntroPlayed |= data->HeaderContext->asset_hash() == HistoryUtilities::StartWithoutIntro;
    // On a restart it is enough here that the playmat is ready; it is shown further down, after
    // the players are set up.
    if (board->IntroPlayed)
        co_await WaitUntil(&PlaymatSelector::IsPlaymatReady);
    else
        co_await MatchStart::ShowPlaymat();
    // A board whose layout is already there keeps it, and the music is then left alone too.
    if (!board->RejoinState.DidBoardLayoutInit) {
        using enum BoardState::Entrance;
        co_await board->InitializeBoard({intro.match_intro_lanes().begin(), intro.match_intro_lanes().end()},
                                        board->IntroPlayed ? Rejoin : MatchIntro);
        if (board->IntroPlayed)
            AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::MatchOngoing);
    }
    MatchStart::FadeMemoryHaze(*board, true);
    // Also notes who goes first, which the mulligan reads later from IntroSettings.
    co_await IntroducePlayers(data, board);
    for (const CcgRpc::MessageDynamicCardLane& lane : intro.match_intro_lanes())
        board->LaneTypes.SetCardLaneTypeIcon(lane, WeatherStart::OnDemand);
    board->MatchUI->SetCardLaneTooltips();
    board->MatchUI->DisableLaneTooltips();

    if (board->IntroPlayed) {
        // Without coins the portraits are seen at once, so they have to be there.
        co_await MatchStart::ShowPlaymat();
        co_await StartAnew(board);
    } else {
        co_await TossCoins(data, board);
        co_await MatchStart::ExplainRules(board, intro);
        StartMusic(board->PlaymatState.Type);
        if (MoveMobileCamera(*board, "Mobile_Camera_Intro"))
            co_await WaitSeconds(MobileCameraSeconds);
    }
    // A mulligan turns them off again for its time; without one nobody else would turn them on.
    board->MatchUI->EnableLaneTooltips();
    // Set last, because the branches above read it. From now on another start on this board takes
    // the short path, even if its header doesn't ask for that.
    board->IntroPlayed = true;
    board->Decks->SetDecksEnabled(true);
}

Routine SequenceMatchIntro::IntroducePlayers(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const auto& players = data->ActionData->match_intro_players();
    // Without players, the banner, the avatars and IsPlayerFirst stay as they were.
    if (players.empty())
        co_return;
    for (const CcgRpc::HistoryPlayerDescription& player : players) {
        const PlayerControllerType side = SideOf(player.player_instance_id());
        const bool isLocal = side == PlayerControllerType::Player;
        Log::Info(Format("Intro Player: {0}, isMyPlayer: {1}", player.player_instance_id(), isLocal));
        co_await PlayerSequences::BuildMatchPlayerData(player, board, PlayerSequences::ScenarioAvatar::Allowed);

        // Looked up only after BuildMatchPlayerData has finished for this player. The result is
        // dereferenced unchecked, so the data must exist by then.
        const Ptr<MatchPlayerData> shown = board->FindMatchPlayerData(side);
        MatchIntroWin& banner = *board->MatchUI->MatchIntroWin;
        (isLocal ? banner.MyInfoPanel : banner.UrInfoPanel)->Show(*shown);
        if (auto zone = board->FindAvatarZone(side)) {
            zone->SetHealth(player.health(), PlayerInfoController::HealFx::Show);
            zone->SetRuneVisuals(player.numstartingrunes(), player.numstartingrunes());
        }
        // Compares addresses, not contents: with two players the mark is on for the first in the
        // list and off for the second, even if their descriptions were alike. This needs the loop
        // to go by reference.
        CoinOf(side)->FirstUi->SetActive(&player == &players[0]);
        co_await DressCoin(CoinOf(side), shown);
    }
    board->IntroSettings->IsPlayerFirst = PlayerSequences::IsLocalPlayerFirst(*data->ActionData);
    PlayerSequences::ShowPlayerData(*board);
}

Routine SequenceMatchIntro::TossCoins(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) {
    const CcgRpc::HistoryItem& intro = *data->ActionData;
    // An arena bonus counts only if it is the local player's own; the opponent's alone doesn't
    // light the sign. The item's own bonus flag needs no such test.
    const bool hasArenaBonus = std::ranges::any_of(intro.match_intro_players(), [](const auto& player) {
        return player.arena_bonus_match() && SideOf(player.player_instance_id()) == PlayerControllerType::Player;
    });
    ShowAvatars(*board, false);
    const Ref<MatchUI> hud = board->MatchUI;
    hud->MatchIntroWin->Show();
    hud->MatchIntroWin->BonusMatchUi->SetActive(intro.is_bonus_match() || hasArenaBonus);
    const Ref<Animator> clash = GetComponent<Animator>();
    // The animator has been off since FirstFrame, so it is switched on before it gets its trigger.
    clash->SetEnabled(true);
    clash->SetTrigger(ClashTrigger);
    MatchStart::AnnouncePlayers();
    co_await WaitSeconds(clashDuration);

    // Off before the tweens start, or animator and tweens would both be moving the coins.
    clash->SetEnabled(false);
    board->FxObjects->PlayStart(board->LaneTypes.GetLaneType());
    // Not awaited: the lane effects wait for the board's start animation while the coins go on to
    // their avatars.
    StartRoutine(WaitAndPlayPersistentLaneFx(board));
    for (PlayerControllerType side : BothPlayers) {
        MatchIntroCoinUi& coin = *CoinOf(side);
        // Without an avatar zone the coin still flies, to whatever Origin it already holds.
        if (auto zone = board->FindAvatarZone(side))
            coin.Origin = zone->PlayerAvatar->Transform().Position();
        Tween::Position(coin.Transform(), coin.Origin, {.Seconds = exitDuration, .Curve = Curve::EaseInOut});
        Tween::Scale(coin.Transform(), Vector3::One, {.Seconds = exitDuration, .Curve = Curve::EaseInOut});
    }
    co_await WaitSeconds(exitDuration);

    // Coins off and avatars on without a wait between them, so each portrait appears just where
    // its coin has landed.
    for (PlayerControllerType side : BothPlayers)
        CoinOf(side)->Object().SetActive(false);
    ShowAvatars(*board, true);
    AnimationUtils::PlayFadeInAnimation(hud->Object());
    co_await WaitSeconds(finalHoldDuration);
}
