/*
 * Shows a level and how far the XP has come towards the next one. The level is taken from the
 * profile, while the XP within it is calculated from the total, so the two may disagree; that is
 * logged, and the profile's level is shown.
 */
#include "social/profile/ProfileProgressWidget.h"

#include <algorithm>

#include "base/Format.h"
#include "config/modes/ProfileUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(ProfileProgressWidget, _currentLevelText, _xpProgressText, _xpProgressBar, _currentLevelContainer,
         _nextLevelValueText, _nextLevelLabelText);

void ProfileProgressWidget::UpdateUi() {
    if (const Profile& service = *ServicesManager::Instance()->Profile; service.IsReady())
        Show(service.ProfileDescription());
}

void ProfileProgressWidget::Show(const ProfileStruct& profile) {
    constexpr const char* XpTextFormat_ = "{0} / {1} {2}";
    const ProfileUtils::CalculatedXpData xp = ProfileUtils::CalculateXpData(profile.xp);
    // A level of 0 or less shows as 1.
    const int32_t level = std::max(profile.level, 1);
    if (level != xp.Lvl)
        Log::Warning(
            Format("Calculated level does not equal level passed from the backend. This can currently happen if "
                   "rewards are not claimed. calculated: {0}, actual: {1}",
                   xp.Lvl, level));
    const bool isHighest = level >= ProfileUtils::MaxLevel;
    _currentLevelText->SetText(std::to_string(level));
    _xpProgressText->SetText(Format(XpTextFormat_, xp.RelativeXp, xp.XpToLevel, Localized("profile.xp")));
    _xpProgressText->Object().SetActive(!isHighest);
    // With 150 of 600 XP the bar is a quarter full. The casts matter, as whole numbers would
    // divide to 0. A level that needs 0 XP counts as full, which also avoids a division by zero.
    _xpProgressBar->SetFillAmount(
        isHighest || xp.XpToLevel == 0 ? 1 : static_cast<float>(xp.RelativeXp) / static_cast<float>(xp.XpToLevel));
    if (!_currentLevelContainer || !_nextLevelValueText || !_nextLevelLabelText)
        return;
    _currentLevelContainer->SetActive(!isHighest);
    // Level 7 has an 8 here, while the highest level shows its own number.
    _nextLevelValueText->SetText(std::to_string(isHighest ? level : level + 1));
    _nextLevelLabelText->SetKey(isHighest ? "profileProgress.max" : "profileProgress.next");
}
