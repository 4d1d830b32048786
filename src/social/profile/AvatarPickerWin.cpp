#include "social/profile/AvatarPickerWin.h"

#include <algorithm>

#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(AvatarPickerWin) {
    FIELD(_quorrinWindow);
    FIELD(_avatarImages);
    FIELD(_avatarToggles);
    FIELD(_doneBtn);
    FIELD(_nextRaceBtn);
    FIELD(_prevRaceBtn);
    FIELD(_raceTitle);
    FIELD(_raceDescription);
    FIELD(_raceBonus);
    FIELD(_onboardingElements);
}

static const AvatarCollection& Avatars() {
    return *GameManager::Instance().Config->AvatarCollection;
}

void AvatarPickerWin::Created() {
    _pictures.resize(_avatarImages.size());
    _doneBtn->OnClick.Add(this, &AvatarPickerWin::HandleOnDone);
    _nextRaceBtn->OnClick.Add(this, [this] { UpdateVisibleRaceIndex(_visibleRaceIndex + 1); });
    _prevRaceBtn->OnClick.Add(this, [this] { UpdateVisibleRaceIndex(_visibleRaceIndex - 1); });
    auto toggle = [this](size_t slot) { return slot < _avatarToggles.size() ? _avatarToggles[slot] : nullptr; };
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        toggle(slot)->OnValueChanged.Add(this, [this, slot](bool isOn) { HandleOnToggle(slot, isOn); });
        toggle(slot)->SetNavigation(
            {.Mode = NavigationMode::Explicit, .Left = toggle(slot - 1), .Right = toggle(slot + 1)});
        // After the toggle's own handler, which has chosen the avatar.
        toggle(slot)->Object().AddComponent<SubmitEventTrigger>()->Handler = [this](UiEvent& event) {
            if (!SettingsManager::UseGamepad())
                return;
            event.Use();
            _doneBtn->Click();
        };
    }
}

void AvatarPickerWin::Enabled() {
    const ServicesManager& services = *ServicesManager::Instance();
    if (!services.Profile->IsReady())
        return Log::Warning(
            "AvatarPickerWin.OnEnable() Profile service is not ready, we can't show the user's selected avatar!");
    Analytics::Report(Analytics::EventType::AvatarPrompt);
    for (const Ref<SceneObject>& element : _onboardingElements)
        element->SetActive(!NewPlayer::CheckProgress_HasSelectedAvatar());

    const auto& races = Avatars().Races;
    auto race = races.begin();
    if (Ptr<AvatarData> avatar = Avatars().FindAvatar(services.GenericInventory->GetSelected("avatar"))) {
        _selectedAvatarName = avatar->ResourceId.UniqueName;
        race = std::ranges::find(races, Avatars().FindRace(*avatar));
    }
    UpdateVisibleRaceIndex(static_cast<int>(race - races.begin()));
}

void AvatarPickerWin::UpdateVisibleRaceIndex(int visibleIndex) {
    const int count = static_cast<int>(Avatars().Races.size());
    _visibleRaceIndex = (visibleIndex + count) % count;
    const Ptr<AvatarRaceData>& race = Avatars().Races[static_cast<size_t>(_visibleRaceIndex)];
    _raceTitle->SetKey(race->Name.RawKey);
    _raceDescription->SetKey(race->Description.RawKey);
    _raceBonus->SetKey(race->Bonus.RawKey);

    _visibleAvatars.clear();
    std::ranges::copy_if(Avatars().Avatars, std::back_inserter(_visibleAvatars),
                         [&](const auto& avatar) { return Avatars().FindRace(*avatar) == race; });
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        _avatarToggles[slot]->Object().SetActive(slot < _visibleAvatars.size());
        if (slot < _visibleAvatars.size())
            _pictures[slot].Show(_avatarImages[slot], _visibleAvatars[slot]->Image);
    }
    _quorrinWindow->UpdateDefaultSelectable(&_avatarToggles[0]->Object(), true);
    UpdateToggles();
}

void AvatarPickerWin::UpdateToggles() {
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        const bool isChosen =
            slot < _visibleAvatars.size() && _visibleAvatars[slot]->ResourceId.UniqueName == _selectedAvatarName;
        _avatarToggles[slot]->SetOnSilently(isChosen);
        if (isChosen)
            _quorrinWindow->UpdateDefaultSelectable(&_avatarToggles[slot]->Object(), true);
    }
}

// The chosen one cannot be turned off.
void AvatarPickerWin::HandleOnToggle(size_t slot, bool isOn) {
    if (isOn && slot < _visibleAvatars.size())
        _selectedAvatarName = _visibleAvatars[slot]->ResourceId.UniqueName;
    UpdateToggles();
}

void AvatarPickerWin::HandleOnDone() {
    if (!OnDone)
        return;
    Analytics::Report(Analytics::EventType::AvatarChosen);
    OnDone(_selectedAvatarName);
}

void AvatarPickerWin::OnPageLeft(UiEvent& event) {
    event.Use();
    _prevRaceBtn->Click();
}

void AvatarPickerWin::OnPageRight(UiEvent& event) {
    event.Use();
    _nextRaceBtn->Click();
}
