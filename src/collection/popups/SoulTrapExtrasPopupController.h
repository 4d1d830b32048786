#pragma once

#include "engine/SceneObject.h"
#include "services/features/collection/Crafting.h"

class TabGroup;
class UIPopupWindow;

// Lets the player choose which spare copies to melt, and counts them and their gems by rarity.
class SoulTrapExtrasPopupController : public Component {
    DESCRIBED(SoulTrapExtrasPopupController, Component)

public:
    struct SoulTrapItem {
        DESCRIBED(SoulTrapItem)

        Ref<Label> CardQtyText;
        Ref<Label> GemProfitText;
        Ref<SceneObject> GemContainer;
    };

    // Tells the choice, and the gems that the player was promised.
    Event<Crafting::SoulTrapPriority, int32_t> OnReadyToSoulTrapExtras;

    void Show(UIPopupWindow& popupWindow);

private:
    void Created() override;
    void Disabled() override;
    void HandleTabSelected(int tab);
    Crafting::SoulTrapExtrasReportStruct CountExtras() const;
    void UpdateUI();
    Routine CountUp();
    void ShowGems(float part);
    void HandleConfirm();
    void Proceed();

    // By rarity.
    std::vector<SoulTrapItem> _soulTrapItems;
    Ref<Label> _totalGemProfitText;
    Ref<Label> _description;
    Ref<Label> _subdescription;
    // A tab's index is its priority.
    Ref<TabGroup> _trapPriority;
    Ref<ParticleSystem> _gemParticles;

    Crafting::SoulTrapPriority _priority = Crafting::SoulTrapPriority::TrapAll;
    Crafting::SoulTrapExtrasReportStruct _report;
    // When the sparks go out that were lit last.
    double _particlesEnd = 0;
    Ref<UIPopupWindow> _popupWin;
};
