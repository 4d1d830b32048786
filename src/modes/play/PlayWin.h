#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/matches/MatchRecords.h"
#include "ui/settings/SettingsData.h"

// The choice of a deck for a mode.
// STAND-IN
class PlayWin : public Component {
    DESCRIBED(PlayWin, Component)

public:
    Event<> OnCreateMatch;
    Event<> OnEditDeck;
    Event<> OnCreateDeck;
    Event<MatchType, MatchMode, const std::string&> OnMatchSeek;
    Event<> OnBack;
    // True when it is closed to enter the deck editor.
    Event<bool> OnClose;

    void ShowForPracticeMode(SettingsData::PracticeMode) { CloseWindow(false); }
    void ShowForRankedPlay() { CloseWindow(false); }
    void ShowForCasualPlay() { CloseWindow(false); }
    void CloseWindow(bool isClosedToEnterDeckEditorState) { OnClose(isClosedToEnterDeckEditorState); }
    SettingsData::PlayMode GetPlayMode() const { return SettingsData::PlayMode::None; }
};
