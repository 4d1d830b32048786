/*
 * Lets the player page through the races and choose an avatar. `_visibleRaceIndex` is the open
 * page and `_selectedAvatarName` the choice, and the two are independent: turning the page keeps
 * the choice. `UpdateVisibleRaceIndex` fills the slots for a race and ends in `UpdateToggles`,
 * which marks the chosen avatar by its name, and a press on a toggle ends there too. Nothing is
 * saved here; the done button hands the name to `OnDone`.
 */
#include "social/profile/AvatarPickerWin.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "config/GameManager.h"
#include "engine/draw/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"
#include "ui/PlatformUtils.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(AvatarPickerWin, _quorrinWindow, _avatarImages, _avatarToggles, _doneBtn, _chosen, _chosenImage, _homeKeys,
         _homePictures, _homeSounds, _home, _lastHome, _nextRaceBtn, _prevRaceBtn, _raceTitle, _raceDescription,
         _raceBonus, _onboardingElements);

static const AvatarCollection& Avatars() {
    return *GameManager::Instance().Config->AvatarCollection;
}

void AvatarPickerWin::Created() {
    // One entry for each image, made here because filling a page accesses them by slot and doesn't
    // add any.
    _pictures.resize(_avatarImages.size());
    _doneBtn->OnClick.Add(this, &AvatarPickerWin::HandleOnDone);
    _nextRaceBtn->OnClick.Add(this, [this] { Turn(1); });
    _prevRaceBtn->OnClick.Add(this, [this] { Turn(-1); });
    // None beyond either end: before slot 0 comes the largest number.
    auto toggle = [this](size_t slot) { return slot < _avatarToggles.size() ? _avatarToggles[slot] : nullptr; };
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        toggle(slot)->OnValueChanged.Add(this, [this, slot](bool isOn) { HandleOnToggle(slot, isOn); });
        toggle(slot)->SetNavigation(
            {.Mode = NavigationMode::Explicit, .Left = toggle(slot - 1), .Right = toggle(slot + 1)});
        // Runs after the toggle's own handler, which has chosen the avatar: the same press confirms it.
        toggle(slot)->Object().AddComponent<SubmitEventTrigger>()->Handler = [this](UiEvent& event) {
            // Without a gamepad a submit only chooses, and the done button has to be pressed
            // separately.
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
    if (PlatformUtils::IsGamepadAllowed())
        _doneBtn->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetLocalizedText(Localized("avatarPicker.done") + " <gamepadAction=Confirm>");
    for (const Ref<SceneObject>& element : _onboardingElements)
        element->SetActive(!NewPlayer::CheckProgress_HasSelectedAvatar());

    const auto& races = Avatars().Races;
    auto race = races.begin();
    // If the config doesn't know the saved avatar, `race` stays at the first one and page 0 opens.
    if (Ptr<AvatarData> avatar = Avatars().FindAvatar(services.GenericInventory->GetSelected("avatar"))) {
        _selectedAvatarName = avatar->ResourceId.UniqueName;
        // A race that isn't in the list gives the end, whose index equals the count. With 5 races
        // that is 5, which `UpdateVisibleRaceIndex` wraps to page 0.
        race = std::ranges::find(races, Avatars().FindRace(*avatar));
    }
    UpdateVisibleRaceIndex(static_cast<int>(race - races.begin()));
    // The backend has not told the player's avatar yet.
    if (_selectedAvatarName.empty())
        ChooseFirstInSight();
}

// The page must have been filled before, with at least one avatar, because the choice is taken
// from the front of `_visibleAvatars`.
void AvatarPickerWin::ChooseFirstInSight() {
    _selectedAvatarName = _visibleAvatars.front()->ResourceId.UniqueName;
    UpdateToggles();
}

void AvatarPickerWin::UpdateVisibleRaceIndex(int visibleIndex) {
    const int count = static_cast<int>(Avatars().Races.size());
    // Adding the count keeps the remainder from being negative on a step back. With 5 races, -1
    // becomes 4 and 5 becomes 0. There must be at least one race, and the index may not be lower
    // than minus the count.
    _visibleRaceIndex = (visibleIndex + count) % count;
    const Ptr<AvatarRaceData>& race = Avatars().Races[static_cast<size_t>(_visibleRaceIndex)];
    ShowHome(race->ResourceId.UniqueName);
    _raceTitle->SetKey(race->Name.RawKey);
    _raceDescription->SetKey(race->Description.RawKey);
    _raceBonus->SetKey(race->Bonus.RawKey);

    _visibleAvatars.clear();
    // Keeps the order of the config. From here until the next page, a slot number is also an index
    // into this list.
    std::ranges::copy_if(Avatars().Avatars, std::back_inserter(_visibleAvatars),
                         [&](const auto& avatar) { return Avatars().FindRace(*avatar) == race; });
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        // With 3 avatars and 5 toggles, slots 3 and 4 are hidden. Avatars beyond the last toggle
        // get no slot.
        _avatarToggles[slot]->Object().SetActive(slot < _visibleAvatars.size());
        if (slot < _visibleAvatars.size())
            _pictures[slot].Show(_avatarImages[slot], _visibleAvatars[slot]->Image);
    }
    // Only a first proposal: `UpdateToggles` replaces it when the chosen avatar is on this page,
    // so it has to come before that call.
    _quorrinWindow->SelectAsDefault(&_avatarToggles[0]->Object());
    UpdateToggles();
}

// The next people come from the side to which the player turns.
void AvatarPickerWin::Turn(int direction) {
    constexpr float Shift = 420;
    // The old figures must leave before the page is refilled, because the copies are taken from
    // what the images show now. For direction 1 they move by -420, and the next ones come in from
    // +420.
    for (const Ref<Image>& image : _avatarImages) {
        if (image->Object().IsActive() && image->IsEnabled())
            SlideAway(*image, -Shift * static_cast<float>(direction));
        image->SetEnabled(false);
    }
    UpdateVisibleRaceIndex(_visibleRaceIndex + direction);
    // Comes after the update, in which `ShowHome` has picked the sound of the new race.
    AudioPlaybackManager::PlayFxSfxAudio(_homeSound, 0);
    Rectangle& people = Rectangle::Of(_avatarToggles[0]->Object().Parent()->Transform());
    const float height = people.AnchoredPosition().y;
    // Ends at 0 and not at the position found, so that turning again during a slide doesn't leave
    // the page displaced.
    Tween::AnchoredPosition(
        people, {0, height},
        {.From = Vector2{Shift * static_cast<float>(direction), height}, .Seconds = 0.3f, .Curve = Curve::EaseOut});
}

// Moves a copy of the figure away, because its place already belongs to the next one.
void AvatarPickerWin::SlideAway(const Image& image, float shift) {
    constexpr float Seconds = 0.2f;
    Ref<SceneObject> leaving = SceneObject::Copy(*image.Object().Parent(), _chosen->Parent().Get());
    leaving->SetName("Leaving");
    leaving->SetAsFirstSibling();
    // The copy has another parent, so it is put where the original stands before its anchored
    // position is read as the start of the slide.
    leaving->Transform().SetPosition(image.Object().Parent()->Transform().Position());
    auto& figure = Rectangle::Of(leaving->Transform());
    Tween::AnchoredPosition(figure, figure.AnchoredPosition() + Vector2(shift, 0),
                            {.Seconds = Seconds, .Curve = Curve::EaseIn});
    // Fades for as long as the slide lasts, and then removes the copy.
    Tween::Colour(*leaving->GetComponentInChildren<Image>(Inactive::Include), {1, 1, 1, 0},
                  {.Seconds = Seconds, .OnEnd = [leaving] { SceneObject::Destroy(leaving.Get()); }});
}

// The three lists of homes run in parallel: the index of the key also picks the picture and the
// sound, so each list needs an entry for each key. A race without a key leaves the present home
// and its sound as they are.
void AvatarPickerWin::ShowHome(const std::string& raceKey) {
    const auto key = std::ranges::find(_homeKeys, raceKey);
    if (key == _homeKeys.end())
        return;
    // Must be taken before `_home` changes, so that the old picture is still there while the new
    // one fades in.
    _lastHome->SetSprite(_home->Sprite());
    const auto index = static_cast<size_t>(key - _homeKeys.begin());
    _home->SetSprite(_homePictures.at(index));
    _homeSound = _homeSounds.at(index);
    Tween::Colour(*_home, Colour::White, {.From = Colour{1, 1, 1, 0}, .Seconds = 0.3f});
}

void AvatarPickerWin::UpdateToggles() {
    constexpr float Seconds = 0.25f;
    constexpr float SizeOfOthers = 0.8f;
    for (size_t slot = 0; slot < _avatarToggles.size(); slot++) {
        const bool isChosen =
            slot < _visibleAvatars.size() && _visibleAvatars[slot]->ResourceId.UniqueName == _selectedAvatarName;
        // Silently, because a reported change would call `HandleOnToggle`, which calls this method
        // again.
        _avatarToggles[slot]->SetOnSilently(isChosen);
        Tween::Scale(_avatarImages[slot]->Transform(), Vector3::One * (isChosen ? 1 : SizeOfOthers),
                     {.Seconds = Seconds, .Curve = isChosen ? Curve::EaseOutBack : Curve::EaseOut});
        Tween::Colour(*_avatarImages[slot], isChosen ? Colour::White : Colour{0.78f, 0.74f, 0.76f, 1},
                      {.Seconds = Seconds});
        if (isChosen)
            _quorrinWindow->SelectAsDefault(&_avatarToggles[slot]->Object());
    }
    auto chosen = std::ranges::find(Avatars().Avatars, _selectedAvatarName,
                                    [](const auto& avatar) { return avatar->ResourceId.UniqueName; });
    // Active only if the chosen avatar is in the config but not on the open page. The check
    // against the end has to come first, as `*chosen` may not be read there.
    _chosen->SetActive(chosen != Avatars().Avatars.end() &&
                       std::ranges::find(_visibleAvatars, *chosen) == _visibleAvatars.end());
    // Being active implies that `chosen` was found, so it can be read here.
    if (_chosen->IsActiveSelf())
        _chosenPicture.Show(_chosenImage, (*chosen)->CircularImage);
}

// Pressing the chosen avatar again doesn't switch it off.
void AvatarPickerWin::HandleOnToggle(size_t slot, bool isOn) {
    if (isOn && slot < _visibleAvatars.size()) {
        _selectedAvatarName = _visibleAvatars[slot]->ResourceId.UniqueName;
        AudioPlaybackManager::PlayFxSfxAudio("arena_hero_lands", 0);
        AudioPlaybackManager::PlayFxSfxAudio(_homeSound, 0);
    }
    // Also needed when a toggle goes off: the name hasn't changed, so the chosen toggle is
    // switched on again.
    UpdateToggles();
}

// Without a listener the press is not reported to the analytics either.
void AvatarPickerWin::HandleOnDone() {
    if (!OnDone)
        return;
    Analytics::Report(Analytics::EventType::AvatarChosen);
    OnDone(_selectedAvatarName);
}

// Clicks the button instead of calling `Turn`, so that both ways of paging run through the same
// handler.
void AvatarPickerWin::OnPageLeft(UiEvent& event) {
    event.Use();
    _prevRaceBtn->Click();
}

void AvatarPickerWin::OnPageRight(UiEvent& event) {
    event.Use();
    _nextRaceBtn->Click();
}
