#pragma once

#include <optional>
#include <string>

#include "config/looks/AudioGameData.h"
#include "config/modes/ArenaVOData.h"
#include "engine/Answer.h"
#include "menu/State.h"
#include "menu/StateLoading.h"
#include "services/features/matches/Arena.h"
#include "store/rewards/RewardsState.h"

class ArenaClassSelectWin;
class ArenaDraftWin;
class ArenaEndWin;
class ArenaOpponentsWin;
class ArenaPlayerCoin;
class ArenaPurchaseWin;
class ArenaRankCoin;
struct ClientMatchRequestResult;

// Leads through a run in either arena: the fee, the class, the draft, the matches and the end. Where the run stands is
// for the backend to say.
class ArenaState : public State {
    DESCRIBED(ArenaState, State)

public:
    void OnResignSucceeded();

    ScreenLook Look() const override;
    Routine StartExiting(std::string newState) override;
    // While the coins go out, a press on Back does nothing.
    bool OnBack() override { return IsExiting; }

protected:
    struct Kind {
        ArenaType Type;
        AudioBgMusicTriggerType Music;
        ::MatchType MatchType;
        ::MatchMode MatchMode;
        Presence::UserPresence Drafting;
        RewardsState::RewardDisplayMode Rewards;
        RewardsStateOrigin Origin;
    };
    using Run = Ptr<ArenaClientInstance>;

    virtual const Kind& OwnKind() const = 0;
    // Shows the player's rank beside the purchase window.
    virtual void ShowRankCoin() = 0;
    // Called when a screen has been chosen for the run. Without a run it is the purchase window.
    virtual void HandleScreenChosen(const Run&) {}
    // Shows the table between two matches of the run.
    virtual void UpdateReadyForMatchUi(const Run& run) = 0;
    virtual void HandlePlayButtonPressed() = 0;
    virtual void HandleMatchRequested() = 0;
    // Runs while the state is locked.
    virtual Routine PlayEndSequence(Run run, RoutineWait profileNews) = 0;
    // Called when the state is left, and when the run is over.
    virtual void ClearTable() = 0;
    virtual void Announce(ArenaAudioTriggerType line);

    void Created() override;

    Run FindRun() const;
    // Answers the player's run. Without one, it tells the player and answers none.
    Run RequireRun(std::string_view handler) const;
    void RequestMatch(int32_t orderIndex);
    void ShowTokens();
    // Empty until the profile is known.
    static std::string OwnAvatarImage();
    Routine PlayEnterAnimation();
    void ShowOpponentsWin(const Run& run, bool isMatchSeeking);
    // What the announcer says after a match in this arena; none when it was asked for already.
    std::optional<ArenaAudioTriggerType> TakeReturnFromMatchLine(const Run& run);
    static ArenaAudioTriggerType EndLineFor(const Run& run, int32_t maxWins, ArenaAudioTriggerType maxWinsLine);

    Ref<SceneObject> _matchTokens;
    Ref<SceneObject> _endWinBackgroundToken;
    Ref<Animator> _tokenAnimator;
    Ref<ArenaPlayerCoin> _playerAvatarCoin;
    Ref<ArenaRankCoin> _playerRankToken;
    Ref<ArenaOpponentsWin> _arenaOpponentsWin;
    Ref<ArenaEndWin> _arenaEndWin;
    float _timeUntilEndWindowVisible = 1;
    float _timeUntilWinsCountVisible = 1;

private:
    void Enabled() override { EnterScreen(); }
    void Disabled() override;

    void EnterScreen();
    void HideWindows();
    Routine WaitForFreshArenaData(bool waitForFreshRewards);
    void OnFreshArenaDataReady();
    void LeaveForMainMenu() { ChangeState("MainMenu"); }

    Routine ShowPurchaseWin();
    void HidePurchaseWin();
    void HandleArenaPurchaseAttempt(Arena::ArenaPurchaseCurrencyType currencyType);
    Routine Purchase(Arena::ArenaPurchaseCurrencyType currencyType);
    void HideForPurchasePicker() override;
    void OnPurchasePickerSuccess();
    void ShowAfterPurchasePicker() override;
    void HandleTicketsArrived(int32_t tickets);

    Routine SelectClass(int32_t arenaClassTypeHash);
    void HandleMatchAnswer(const ClientMatchRequestResult& answer);
    Routine EndRun(Run run);
    Routine PlayExitAnimation(bool toMatch);
    // All coins stay in view on any screen, also beside the deck.
    void PlaceTable(bool isDeckOpen);

    Ref<SceneObject> _3dUiRoot;
    Ref<SceneObject> _ground;
    // Holds the windows, and moves onto the canvas.
    Ref<SceneObject> _windows;
    Ref<ArenaClassSelectWin> _arenaClassSelectWin;
    Ref<ArenaDraftWin> _arenaDraftWinMobile;
    Ref<ArenaDraftWin> _arenaDraftWinDesktop;

    Ref<ArenaDraftWin> _arenaDraftWin;
    Ref<ArenaPurchaseWin> _arenaPurchaseWin;
    RoutineHandle _purchase;
    // Lasts while a request for a match is on its way.
    std::optional<StateLoading> _matchRequestScreen;
    bool _hasAlreadyPlayedReturnFromMatchAudio = false;
    bool _isTicketPurchaseSuccess = false;
    // While the end of a run is shown the table keeps its full size, to fit the honours that lie over it.
    bool _isRunOver = false;
    bool _isDeckOpen = false;
};
