/*
 * Opens and closes a panel with two choices, the player's emotes and the muting of the opponent,
 * and reports presses through events. Both choices open through ShowChoice, and each close runs
 * through Leave, whose callback hides them when the exit ends. Until then _isClosing is true and
 * the choice still counts as showing. A pressed emote must pass a rate limit before it is
 * reported.
 */
#include "match/hud/speech/UserEmotesWin.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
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
    // Quick hands need not wait for the animation.
    ShowChoice(*PlayerEmoteChoices, show, {.DisableInteract = false});
}

void UserEmotesWin::MuteUi_Show(bool show) {
    ShowChoice(*OpponentMuteChoice, show, {});
}

void UserEmotesWin::ShowChoice(SceneObject& choice, bool show, const AnimationUtils::Options& entry) {
    if (choice.IsActive() == show)
        return;
    if (!show)
        return Close();
    // Ends the animation that is under way: a replaced one would leave the panel without presses, or with a choice that
    // was closed.
    if (_isClosing)
        Leave({.Immediate = true});
    else if (Content->IsActive())
        AnimationUtils::PlayStandardInAnimation(*Content, {.Immediate = true});
    Object().SetActive(true);
    // Has to follow Leave, whose callback switches both choices off.
    choice.SetActive(true);
    AudioPlaybackManager::PlayFxSfxAudio(EmoteOpenSound_, 0);
    AnimationUtils::PlayStandardInAnimation(*Content, entry);
}

void UserEmotesWin::Close() {
    AudioPlaybackManager::PlayFxSfxAudio(EmoteCloseSound_, 0);
    Leave({});
}

void UserEmotesWin::Leave(AnimationUtils::Options exit) {
    _isClosing = true;
    exit.CompleteCallback = [this] {
        _isClosing = false;
        PlayerEmoteChoices->SetActive(false);
        OpponentMuteChoice->SetActive(false);
    };
    AnimationUtils::PlayStandardOutAnimation(*Content, exit);
}

void UserEmotesWin::EmoteUi_SelectEmote(UserEmoteType emoteType) {
    if (auto index = static_cast<size_t>(emoteType); index < EmoteButtons.size())
        EmoteButtons[index]->Select();
}

void UserEmotesWin::Emote_TryToSend(UserEmoteType emoteType) {
    Close();
    float now = GameTime::Now();
    // A sliding window: with a limit of 2 in 10 seconds, emotes sent at 0 and 4 block one at 9,
    // but at 10 the first has expired and the next goes out.
    std::erase_if(_sendTimes, [&](float sent) { return now - sent >= _timeoutSeconds; });
    if (std::ssize(_sendTimes) >= _rateLimitCount)
        return;
    // Refused presses are not noted, so pressing on does not prolong the block.
    _sendTimes.push_back(now);
    OnUserEmotePressed(emoteType);
}

void UserEmotesWin::MuteToggle_PressProgrammatically() {
    OpponentMuteToggle->SetOn(!OpponentMuteToggle->IsOn());
}

void UserEmotesWin::HandleMuteToggled(bool isOn) {
    // On means muted, so the text then offers the opposite, to unblock.
    OpponentMuteText->SetKey(isOn ? "Emotes.unblock" : "Emotes.block");
    OnMuteOpponentPressed(isOn);
    Close();
}
