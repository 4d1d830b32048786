#pragma once

#include <functional>

#include "engine/Component.h"

class MainMenu;
struct TargetedSale;

// What is due whenever the player arrives in the main menu, one check after another. A check goes on at once, when its
// window has closed, or never: then it leads elsewhere, and the rest is left out. It stands beside `MainMenu`.
class EntryChecks : public Component {
    DESCRIBED(EntryChecks, Component)

public:
    NESTED_ENUM(OnEnablePhase, int32_t, _0_Init, _1_ServerMessages, _2_CheckOnboarding, _3_CheckSeasonRollover,
                _4_SetMainMenuStyle, _5_CheckShopTutorial, _6_CheckPackOpenTutorial, _7_Rewards,
                _8_OnboardingOnEnterMainMenu, _9_CheckDailyQuests, _10_ShowTargetedSaleWin, _11_ShowQuestWin,
                _12_AttemptLastModeRestore, Done);

    // Called when the first run unlocks the menu while the player waits there.
    void OnOnboardingUnlockMainMenu();
    // True when the last checks have led to another screen or a lesson: the menu is then left without a fade.
    bool WasRedirection() const { return _wasRedirection; }
    void CheatForceBundleLoad(bool toggle);

private:
    using Action = std::function<void()>;

    void Created() override;
    void Enabled() override { OnEnable_Start(); }
    void Disabled() override;
    void OnEnable_Start();

    void ProcessOnEnable(OnEnablePhase phase);
    void OnEnable_EarlyOut() { ProcessOnEnable(OnEnablePhase::Done); }
    // Ends the checks, because somebody else leads the player on.
    void FinishRedirected();
    void Redirect(const std::string& state, const std::string& subState = "");
    bool IsStillHere(int visit) const;

    // The checks, in their order. `next` goes on with the following one, unless the menu has been left meanwhile.
    void Init(Action next);
    void ShowServerMessages(Action next);
    void CheckOnboarding(Action next);
    // True when the player is asked. After a yes the client restarts, and downloads everything first.
    bool AskForCarrierDownload() const;
    // Leads back to where the last match belonged.
    bool TryReturnToStoryOrEvent();
    void CheckSeasonRollover(Action next);
    void SetMainMenuStyle(Action next);
    void CheckShopTutorial(Action next);
    void CheckPackOpenTutorial(Action next);
    void CheckRewards(Action next);
    void TellOnboarding(Action next);
    void CheckDailyReward(Action next);
    void CheckTargetedSale(Action next);
    Routine ShowTargetedSaleWin(Ptr<TargetedSale> sale, Action next);
    void CheckQuests(Action next);
    void AttemptLastModeRestore(Action next);
    static void CheatQuickPlay(bool toggle);

    bool _debugTestCarrierDownloadPopup = false;

    Ref<MainMenu> _menu;
    // The number of this visit, so that late answers to an earlier one are recognised.
    int _visit = 0;
    OnEnablePhase _phase = OnEnablePhase::_0_Init;
    bool _wasRedirection = false;
    // Both checks are made once for each return from a match: the scene, and this object with it, is new then.
    bool _hasReturnFromAnyMatchBeenChecked = false;
    bool _hasReturnFromCampaignMatchBeenChecked = false;
    int32_t _cheatQuickPlay = 0;
};
