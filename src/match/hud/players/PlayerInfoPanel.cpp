/*
 * Shows one player's corner of the HUD: nameplate, deck button, tooltips, rank, reconnect notice
 * and the ring of the turn timer. The panel mostly hands values on to its widgets, while the timer
 * compares each call with its last state to decide which sounds to play. Initialize comes first
 * and leaves the deck button disabled; SetData then fills in the player.
 */
#include "match/hud/players/PlayerInfoPanel.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "cards/face/SharedCardArt.h"
#include "config/cards/DeckColours.h"
#include "engine/draw/Markup.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/hud/players/PlayerNameplate.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/ranks/RankedPlayWidget.h"
#include "ui/settings/SettingsManager.h"

static constexpr float TimeToStartWarningBell_ = 5;
static constexpr const char* TickingSound = "PlaymatTimerQuorrin";

// --- The timer ---

DESCRIBE(EndTurnTimer, _timerImage, _timerFx, _secondsText);

void EndTurnTimer::SetTimerPercent(float percent, float secondsRemaining) {
    // Read before SetActive changes it, since the bell below also needs to know whether the ring
    // has just appeared.
    bool wasShown = Object().IsActiveSelf();
    bool isShown = percent > 0 && percent < 1;
    // Sounds start and stop only when the ring appears or disappears, so repeated calls do not
    // restart the ticking.
    if (isShown != wasShown) {
        Object().SetActive(isShown);
        Log::Info(Format("{0} Timer Quorrin Sound. percent:{1}, secondsRemaining:{2}",
                         isShown ? "Playing" : "Disabling", percent, secondsRemaining));
        if (isShown) {
            AudioPlaybackManager::PlayFxSfxAudio(TickingSound, 0);
        } else {
            AudioPlaybackManager::StopEvent(TickingSound);
            AudioPlaybackManager::PlayFxSfxAudio("PlaymatTimerTimeout", 0);
        }
    }
    if (!isShown)
        return;

    _timerImage->SetFillAmount(percent);
    // The effect turns as the ring empties: at 0.75 it stands at 90 degrees, at 0.25 at 270.
    _timerFx->Transform().SetLocalEulerAngles({0, 0, (1 - percent) * 360});
    // The fraction is cut off and 1 added, so 4.3 seconds read as 5 and the last 0.4 as 1, not 0.
    auto second = static_cast<int32_t>(secondsRemaining);
    _secondsText->SetText(std::to_string(second + 1));
    // Rings once when the ring appears, then once for each new second below 5. At 4.9 the second
    // is 4 and it rings, at 4.1 it is still 4 and stays silent, at 3.9 it rings again. Noting the
    // second on appearance as well prevents a double ring within it.
    if (!wasShown || (secondsRemaining < TimeToStartWarningBell_ && second != lastSecondBellAudioPlayed)) {
        AudioPlaybackManager::PlayFxSfxAudio("PlaymatTimerBell", 0);
        lastSecondBellAudioPlayed = second;
    }
}

// A match may end while the time runs out.
void EndTurnTimer::Destroyed() {
    AudioPlaybackManager::StopEvent(TickingSound);
}

// --- The panel ---

DESCRIBE(PlayerInfoPanel, _nameplate, _endTurnTimer, _deckBtn, _deckBtnFxChange, _deckBtnFxWarn, _deckBtnFxNeedAction,
         _discardBtnFxNeedAction, _deckAttributesTooltipTrigger, _magicaAttributesTooltipTrigger, _rankedPlayWidget,
         _reconnectUi, _reconnectText);

void PlayerInfoPanel::Initialize() {
    _nameplate->Show({});
    // Without the button the nameplate still works; only the presses are lost.
    // SetPlayerDeckIconInteract makes the same test.
    if (!_deckBtn)
        return Log::Error("Deck button is not a button");
    _deckBtn->OnClick.Add(this, [this] { OnDeckButtonPressed(); });
    SetPlayerDeckIconInteract(false);
}

void PlayerInfoPanel::SetData(const MatchPlayerData& data) {
    // Show comes first because it sets icons of its own, which the loop then replaces with the
    // shared card art. In the reverse order the replacements would be lost.
    _nameplate->Show(data);
    for (size_t i = 0; i < data.DeckColorTypes.size(); i++)
        _nameplate->SetColourIcon(i, SharedCardArt::Instance().SubtypeIcons[data.DeckColorTypes[i]]);
    // The name is escaped so that markup characters in it are shown as text and do not alter the
    // message.
    _reconnectText->SetText(Localized("hud.reconnecting", Markup::Escape(data.Name)));
    std::string colours = DeckColours::GetPlaymatDeckColorsLabel(data.DeckColorTypes);
    // With no label for the deck's colours the tooltip is switched off, so it does not open empty.
    _deckAttributesTooltipTrigger->SetEnabled(!colours.empty());
    _deckAttributesTooltipTrigger->SetLocKeys({colours});

    // The mode comes from the last match request, not from the player's data, so that request has
    // to exist by now. The rank is filled in only for the two versus modes; otherwise its widget
    // is hidden.
    MatchMode mode = SettingsManager::Instance()->LastRetryMatchRequestData->Request.matchMode;
    bool isRanked = mode == MatchMode::VersusBattle || mode == MatchMode::VersusArena;
    _rankedPlayWidget->Object().SetActive(isRanked);
    if (isRanked)
        _rankedPlayWidget->UpdateUiRankOnly(data.Rank, data.LegendRank, mode);
}

void PlayerInfoPanel::SetTurnCount(PlayerControllerType ownerType, int32_t count) {
    bool isOwn = ownerType == PlayerControllerType::Player;
    // The first line is the turn count for either side; only the second depends on whose panel
    // this is.
    _magicaAttributesTooltipTrigger->SetLocalizedMessages(
        {Localized("match.tooltip.playerTurnCount", count),
         Localized(isOwn ? "match.tooltip.playerPower" : "match.tooltip.opponentPower")});
}

void PlayerInfoPanel::SetEndTurnTimerPercent(float percent, float secondsRemaining) {
    _endTurnTimer->SetTimerPercent(percent, secondsRemaining);
}

bool PlayerInfoPanel::IsEndTurnTimerShown() const {
    // The ring's active flag is the timer's only record of being shown, so this agrees with the
    // last SetTimerPercent.
    return _endTurnTimer->Object().IsActiveSelf();
}

void PlayerInfoPanel::SetReconnectVisibility(bool isVisible) {
    if (isVisible)
        AnimationUtils::PlayFadeInAnimation(*_reconnectUi);
    else
        AnimationUtils::PlayFadeOutAnimation(*_reconnectUi);
}

void PlayerInfoPanel::SetPlayerDeckIconInteract(bool canInteract) {
    if (_deckBtn)
        _deckBtn->SetInteractable(canInteract);
}

void PlayerInfoPanel::PlayDeckCountChangeFx() {
    _deckBtnFxChange->SetActive(true);
}

void PlayerInfoPanel::PlayDeckCountWarnFx() {
    _deckBtnFxWarn->SetActive(true);
}

void PlayerInfoPanel::SetNeedActionFx(MatchUiFxType type, bool isOn) {
    if (type == MatchUiFxType::DeckNeedAction)
        _deckBtnFxNeedAction->SetActive(isOn);
    else if (type == MatchUiFxType::DiscardNeedAction)
        _discardBtnFxNeedAction->SetActive(isOn);
}
