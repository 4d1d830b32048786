#include "match/hud/speech/UserEmotesWin.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

static constexpr const char* EmoteOpenSound_ = "ui_emoteopen";
static constexpr const char* EmoteCloseSound_ = "ui_emoteplayer";

DESCRIBE(UserEmotesWin, Content, PlayerEmoteChoices, OpponentMuteChoice, HideAnywhereButton, OpponentMuteToggle,
         OpponentMuteText, EmoteButtons, _timeoutSeconds, _rateLimitCount);

void UserEmotesWin::Created() {
    HideAnywhereButton->OnClick.Add(this, &UserEmotesWin::Close);
    OpponentMuteToggle->OnValueChanged.Add(this, &UserEmotesWin::HandleMuteToggled);
    for (size_t i = 0; i < EmoteButtons.size(); i++)
        EmoteButtons[i]->OnClick.Add(this, [this, i] { Emote_TryToSend(static_cast<UserEmoteType>(i)); });
}

bool UserEmotesWin::EmoteUi_IsShowing() const {
    return PlayerEmoteChoices->IsActive();
}

bool UserEmotesWin::MuteUi_IsShowing() const {
    return OpponentMuteChoice->IsActive();
}

void UserEmotesWin::EmoteUi_Show(bool show) {
    ShowChoice(*PlayerEmoteChoices, show);
}

void UserEmotesWin::MuteUi_Show(bool show) {
    ShowChoice(*OpponentMuteChoice, show);
}

void UserEmotesWin::ShowChoice(SceneObject& choice, bool show) {
    if (choice.IsActive() == show)
        return;
    if (!show)
        return Close();
    Object().SetActive(true);
    PlayerEmoteChoices->SetActive(&choice == PlayerEmoteChoices.Get());
    OpponentMuteChoice->SetActive(&choice == OpponentMuteChoice.Get());
    AudioPlaybackManager::PlayFxSfxAudio(EmoteOpenSound_, 0);
    AnimationUtils::PlayStandardInAnimation(*Content);
}

void UserEmotesWin::Close() {
    AudioPlaybackManager::PlayFxSfxAudio(EmoteCloseSound_, 0);
    AnimationUtils::PlayStandardOutAnimation(*Content);
}

void UserEmotesWin::EmoteUi_SelectEmote(UserEmoteType emoteType) {
    if (auto index = static_cast<size_t>(emoteType); index < EmoteButtons.size())
        EmoteButtons[index]->Select();
}

void UserEmotesWin::Emote_TryToSend(UserEmoteType emoteType) {
    Close();
    float now = GameTime::Now();
    std::erase_if(_sendTimes, [&](float sent) { return now - sent >= _timeoutSeconds; });
    if (std::ssize(_sendTimes) >= _rateLimitCount)
        return;
    _sendTimes.push_back(now);
    OnUserEmotePressed(emoteType);
}

void UserEmotesWin::MuteToggle_PressProgrammatically() {
    OpponentMuteToggle->SetOn(!OpponentMuteToggle->IsOn());
}

void UserEmotesWin::HandleMuteToggled(bool isOn) {
    OpponentMuteText->SetKey(isOn ? "Emotes.unblock" : "Emotes.block");
    OnMuteOpponentPressed(isOn);
    Close();
}
