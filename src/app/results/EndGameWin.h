#pragma once

#include <functional>

#include "base/Math.h"
#include "config/modes/ProfileUtils.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/settings/SettingsData.h"

class BattleVictoriesWin;
class LocalizeScrivenTelvo;

// Victory or defeat, and the experience that the match has brought. A new level takes a second press to leave.
class EndGameWin : public Component {
    DESCRIBED(EndGameWin, Component)

public:
    Event<> OnEndGameWinComplete;

    void Show(SettingsData::EndGameType result);
    // The player cannot leave the window while it loads.
    void SetLoadingActive(bool isLoading);
    // Claims the rewards that need no opening, and lets the level bar fill.
    void UpdateXpUi();

private:
    enum class Phase { Loading, Shown, Dissolving };

    // How a result is drawn, lit and titled.
    struct Look {
        // The state of `_places` that shows the drawing and hangs the words where it has room for them.
        const char* Place;
        // Where the light begins, as a part of the backdrop from its left lower corner.
        Vector2 Lamp;
        Asset<Sprite> Backdrop;
        Asset<Sprite> Ribbon;
        Colour Glow;
        Colour TitleTint;
        const char* TitleKey;
        float Delay = 0.1f;
    };
    struct Gain {
        int32_t Experience = 0;
        int32_t Gold = 0;
    };

    void Created() override;
    void Present(const Look& look);
    // Grows and shrinks the circle that is lit. Around it lies the same picture by night.
    void OpenCircle(float delay);
    void CloseCircle(std::function<void()> onEnd);
    void ShowVictories();
    Gain ClaimGain();
    // Shows the gold on its own plate, or as one line below the counted victories.
    void ShowGold(SceneObject& plate, const std::string& line);
    Routine FillLevelBar(ProfileUtils::CalculatedXpData before, ProfileUtils::CalculatedXpData after);
    Routine FillBar(int32_t from, int32_t to, int32_t full);
    Routine SwapLevel(int32_t level);
    void ShowBar(float value, int32_t full);
    void HandleClickAnywhere();
    void ShowLevelUp();

    Ref<Animator> _places;
    // The lit backdrop, active only while its circle opens or closes.
    Ref<Image> _bgImg;
    // The same picture, so that no dissolve ends in black.
    Ref<Image> _behindImg;
    Ref<Image> _veil;
    Ref<Image> _titleImage;
    Ref<LocalizeScrivenTelvo> _titleLbl;
    Asset<Sprite> _victorySprite;
    Asset<Sprite> _defeatSprite;
    Asset<Sprite> _levelUpSprite;
    Asset<Sprite> _victoryRibbon;
    Asset<Sprite> _defeatRibbon;
    Ref<SceneObject> _loadingUi;
    Ref<BattleVictoriesWin> _battleVictoriesWin;
    Ref<SceneObject> _levelSection;
    Ref<Label> _lvlLbl;
    Ref<Label> _xpGainedLbl;
    Ref<SceneObject> _goldSection;
    Ref<Label> _goldGainedLbl;
    Ref<SceneObject> _goldEarnedSection;
    Ref<Image> _progressBar;
    Ref<Label> _progessBarLbl;
    // The next two are the numbers in the lamp that is drawn for a new level.
    Ref<Label> _oldLevelLbl;
    Ref<Label> _levelUpLbl;
    Ref<Button> _clickAnywhereBtn;
    Ref<LocalizeScrivenTelvo> _clickAnywhereLbl;
    Colour _victoryColor;
    Colour _defeatColor;
    Colour _victoryTitleColor;
    Colour _defeatTitleColor;
    float _disolveTime = 1;

    SettingsData::EndGameType _endGameType = SettingsData::EndGameType::None;
    Phase _phase = Phase::Loading;
    bool _showLevelUp = false;
};
