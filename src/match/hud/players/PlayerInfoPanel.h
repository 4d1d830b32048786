#pragma once

#include "config/looks/CardFxDefinition.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "match/session/PlayerControllerType.h"

class PlayerNameplate;
class RankedPlayWidget;
class TooltipTrigger;
struct MatchPlayerData;

// A ring that burns down in the last seconds of a decision, and is heard.
class EndTurnTimer : public Component {
    DESCRIBED(EndTurnTimer, Component)

public:
    // The ring is shown while `percent` lies between 0 and 1, and hidden at both ends.
    void SetTimerPercent(float percent, float secondsRemaining);

private:
    void Destroyed() override;

    Ref<Image> _timerImage;
    Ref<SceneObject> _timerFx;
    Ref<Label> _secondsText;

    int32_t lastSecondBellAudioPlayed = -1;
};

// What the HUD shows of one player.
class PlayerInfoPanel : public Component {
    DESCRIBED(PlayerInfoPanel, Component)

public:
    Event<> OnDeckButtonPressed;

    void Initialize();
    void SetData(const MatchPlayerData& data);
    void SetTurnCount(PlayerControllerType ownerType, int32_t count);
    void SetEndTurnTimerPercent(float percent, float secondsRemaining);
    bool IsEndTurnTimerShown() const;
    void SetReconnectVisibility(bool isVisible);
    void SetPlayerDeckIconInteract(bool canInteract);

    void PlayDeckCountChangeFx();
    void PlayDeckCountWarnFx();
    // Points at the deck or at the discard pile; other types do nothing.
    void SetNeedActionFx(MatchUiFxType type, bool isOn);

private:
    Ref<PlayerNameplate> _nameplate;
    Ref<EndTurnTimer> _endTurnTimer;
    Ref<Button> _deckBtn;
    Ref<SceneObject> _deckBtnFxChange;
    Ref<SceneObject> _deckBtnFxWarn;
    Ref<SceneObject> _deckBtnFxNeedAction;
    Ref<SceneObject> _discardBtnFxNeedAction;
    Ref<TooltipTrigger> _deckAttributesTooltipTrigger;
    Ref<TooltipTrigger> _magicaAttributesTooltipTrigger;
    Ref<RankedPlayWidget> _rankedPlayWidget;
    Ref<SceneObject> _reconnectUi;
    Ref<Label> _reconnectText;
};
