#pragma once

#include "base/Math.h"
#include "config/modes/ProfileUtils.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/settings/SettingsData.h"

class BattleVictoriesWin;
class Button;
class Image;
class Label;
class LocalizeScrivenTelvo;
class Sprite;

// Victory or defeat, and the experience that the match has brought. A new level takes a second press to leave.
class EndGameWin : public Component {
    DESCRIBED(EndGameWin, Component)

public:
    Event<> OnEndGameWinComplete;

    void Show(SettingsData::EndGameType result);
    // Meanwhile it cannot be dismissed.
    void SetLoadingActive(bool isLoading);
    // Claims what needs no opening, and lets the bar fill.
    void UpdateXpUi();

private:
    enum class Phase { Loading, Shown, Dissolving };

    void Created() override;
    void Present(const Asset<Sprite>& backdrop, const Colour& glow, const Colour& titleTint, const char* titleKey,
                 float delay);
    void ShowVictories();
    int32_t ClaimExperience();
    Routine FillLevelBar(ProfileUtils::CalculatedXpData before, ProfileUtils::CalculatedXpData after);
    Routine FillBar(int32_t from, int32_t to, int32_t full);
    Routine SwapLevel(int32_t level);
    void ShowBar(float value, int32_t full);
    void HandleClickAnywhere();
    void ShowLevelUp();

    Ref<Image> _bgImg;
    Ref<Image> _titleImage;
    Ref<LocalizeScrivenTelvo> _titleLbl;
    Asset<Sprite> _victorySprite;
    Asset<Sprite> _defeatSprite;
    Asset<Sprite> _levelUpSprite;
    Ref<SceneObject> _loadingUi;
    Ref<BattleVictoriesWin> _battleVictoriesWin;
    Ref<SceneObject> _levelSection;
    Ref<Label> _lvlLbl;
    Ref<Label> _xpGainedLbl;
    Ref<Image> _progressBar;
    Ref<Label> _progessBarLbl;
    // The number of the new level.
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
