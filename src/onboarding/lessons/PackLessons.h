#pragma once

#include "menu/hints/MenuHints.h"
#include "onboarding/lessons/TutorialProgress.h"

class StateMachine;

// Teaches how to buy the first pack and how to open it, with all but the way there locked.
class PackLessons : public Singleton<PackLessons> {
    DESCRIBED(PackLessons, Component)

public:
    bool CanStartShopTutorial(bool showLogs) const;
    // False when there is nothing to teach.
    bool TryStartShopTutorial();
    bool TryStartPackOpenTutorial();

private:
    using Moment = MenuHints::Moment;
    using Target = MenuHints::Target;

    void OnRegistration() override;
    void FirstFrame() override { StartRoutine(SkipWhatIsLearnt()); }
    Routine SkipWhatIsLearnt();

    void TeachShop(Moment moment, const Target& target);
    void OnEnterShopState(const Target& storeWin);
    void OnPurchasePickerOpen();
    void OnPurchasePickerClose();
    void OnShopPackPurchaseComplete();
    Routine LeaveShopTutorial();

    void TeachOpening(Moment moment, const Target& target);
    void OnEnterPackOpenState();
    void OnUnopenedPackShown(const Target& pack);
    void OnPackOpened();
    void OnPackRevealed();
    void ShowWayBack();
    void TellWayBack();
    void RepeatWayBack(Moment moment);

    Ref<StateMachine> MenuStateMachine;

    Ref<MenuHints> _hints;
    ShopTutorialProgress _shopTutorialProgress;
    PackOpenTutorialProgress _packOpenTutorialProgress;
    Target _offeredPack;
    // Since the player came to the packs.
    bool _isWayBackTold = false;
};
