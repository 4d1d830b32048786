#pragma once

#include <deque>
#include <vector>

#include "config/match/UserEmoteType.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/animation/AnimationUtils.h"

class LocalizeScrivenTelvo;

// What the player may say, beside the own avatar; and the way to silence the opponent, beside theirs.
class UserEmotesWin : public Component {
    DESCRIBED(UserEmotesWin, Component)

public:
    // Not raised when the player has said too much lately.
    Event<UserEmoteType> OnUserEmotePressed;
    Event<bool> OnMuteOpponentPressed;

    bool EmoteUi_IsShowing() const;
    bool MuteUi_IsShowing() const;
    void EmoteUi_Show(bool show);
    void MuteUi_Show(bool show);

    // For gamepads.
    void EmoteUi_SelectEmote(UserEmoteType emoteType);
    void MuteToggle_PressProgrammatically();

private:
    void Created() override;
    void ShowChoice(SceneObject& choice, bool show, const AnimationUtils::Options& entry);
    void Close();
    void Leave(AnimationUtils::Options exit);
    void Emote_TryToSend(UserEmoteType emoteType);
    void HandleMuteToggled(bool isOn);

    Ref<SceneObject> Content;
    Ref<SceneObject> PlayerEmoteChoices;
    Ref<SceneObject> OpponentMuteChoice;
    Ref<Button> HideAnywhereButton;
    Ref<Toggle> OpponentMuteToggle;
    Ref<LocalizeScrivenTelvo> OpponentMuteText;
    // In the order of UserEmoteType.
    std::vector<Ref<Button>> EmoteButtons;
    float _timeoutSeconds = 10;
    int32_t _rateLimitCount = 2;

    bool _isClosing = false;
    // When the emotes were sent that still count towards the limit, oldest first.
    std::deque<float> _sendTimes;
};
