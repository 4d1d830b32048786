#pragma once

#include <string>
#include <vector>

#include "engine/Asset.h"
#include "engine/Event.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/input/QuorrinEvents.h"
#include "ui/settings/PlayModeType.h"
#include "ui/settings/SettingsData.h"
#include "ui/windows/EscapableWindow.h"

class DeckPickerWin;
class LocalizeScrivenTelvo;
class PlayWinDebugPanel;
struct UniqueResourceId;

// The choice of a deck for a mode. Play asks for the match; for an event it only tells which deck was chosen.
class PlayWin : public EscapableWindow, public IAdvanceHandler {
    DESCRIBED(PlayWin, EscapableWindow)

public:
    Event<> OnOpen;
    // Raised by a button for testers. The menus don't listen to it.
    Event<> OnCreateMatch;
    Event<int64_t> OnEditDeck;
    Event<> OnCreateDeck;
    // Raised when the request for a match has left. The text is the id of the friend who is challenged. The window
    // closes without `OnClose`.
    Event<MatchType, MatchMode, const std::string&> OnMatchSeek;
    Event<> OnBack;
    // True when it is closed to enter the deck editor.
    Event<bool> OnClose;
    // The player has dismissed the dialog of a refused request.
    Event<> OnMatchRequestError;
    // The backend has answered the choice of an event's deck.
    Event<> OnEventDeckAnswered;

    void ShowForPracticeMode(SettingsData::PracticeMode difficulty);
    void ShowForRankedPlay() { ShowForVersus(SettingsData::VersusMode::Ranked); }
    void ShowForCasualPlay() { ShowForVersus(SettingsData::VersusMode::Casual); }
    // For the challenge and the event that are current.
    void ShowForChallenge() { ShowFor(SettingsData::PlayMode::Challenge); }
    void ShowForEvent() { ShowFor(SettingsData::PlayMode::Event); }
    void ShowForCampaign(const MatchCampaignDesc& chapterEvent, const UniqueResourceId& scenarioId,
                         IUserCampaignChoice introChoice) {
        SetCampaign(chapterEvent, scenarioId, introChoice);
        Show();
    }
    // Asks for the match at once, with the deck that was chosen last, if any, and without showing the window.
    void LaunchCampaign(const MatchCampaignDesc& chapterEvent, const UniqueResourceId& scenarioId,
                        IUserCampaignChoice introChoice) {
        SetCampaign(chapterEvent, scenarioId, introChoice);
        RequestMatch();
    }
    void CloseWindow(bool isClosedToEnterDeckEditorState = false);

    // False as soon as the window begins to close.
    bool IsOpen() const { return _isOpen; }
    SettingsData::PlayMode GetPlayMode() const { return _currentPlayMode; }
    // The mode to open again after a match; none for stories and events, whose screens come back by themselves.
    PlayModeType ModeToReopen() const;

    bool HandleEscape() override;
    void OnAdvance(UiEvent& event) override;

    struct ModePicture {
        DESCRIBED(ModePicture)
        std::string TitleKey;
        Asset<::Sprite> Sprite;
    };

private:
    void Created() override;
    void Disabled() override { _isOpen = false; }
    void PrepareForGamepad();

    void Reset(SettingsData::PlayMode mode);
    void SetCampaign(const MatchCampaignDesc& chapterEvent, const UniqueResourceId& scenarioId,
                     IUserCampaignChoice introChoice);
    void ShowFor(SettingsData::PlayMode mode);
    void ShowForVersus(SettingsData::VersusMode mode);
    void Show();
    void ShowMode();
    Routine WaitForDecks();

    void HandleOnDeckSelected(int64_t deckId);
    void SelectEventDeck(int32_t deckTypeHash);
    void HandleOnNewDeckSelected();
    Routine ReselectDeck();
    void SetGamepadPlayLabel(const char* key);

    void HandleOnPlay();
    void SendEventDeck();
    ClientMatchRequest MakeRequest() const;
    void RequestMatch();
    void ShowStart();
    void HandleAnswer(const ClientMatchRequest& request, const ClientMatchRequestResult& answer);

    void HandleOnBack();
    void HandleOnClose();

    Ref<Button> _backgroundBtn;
    Ref<Button> _editDeckBtn;
    Ref<Button> _playBtn;
    Ref<Button> _backBtn;
    Ref<LocalizeScrivenTelvo> _modeText;
    // Hangs behind the name of the mode. None on phones.
    Ref<SceneObject> _cloth;
    Ref<Image> _modePicture;
    // The picture of events has no title.
    std::vector<ModePicture> _modePictures;
    Ref<DeckPickerWin> _deckPickerWin;
    Ref<PlayWinDebugPanel> _debugPanel;

    // Where the window belongs. For a challenge it lies in front of all others instead.
    Ref<SceneObject> _ownParent;
    SettingsData::PlayMode _currentPlayMode = SettingsData::PlayMode::None;
    // True from `Show` until the window begins to close.
    bool _isOpen = false;
    int64_t _selectedDeckId = 0;
    int32_t _selectedEventDeckHash = 0;
    ICampaignMatchDesc _campaignDesc;
};
