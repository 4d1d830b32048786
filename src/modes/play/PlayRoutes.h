#pragma once

#include <cstdint>
#include <functional>

#include "ui/settings/SettingsData.h"

class PlayFlowWin;

// All ways to a match, from the main menu's page and its choice of modes, from the tabs, and after the last match.
namespace PlayRoutes {

bool IsInMainMenu();
// The choice of a mode or of a deck lies over the screen, or the wait for an opponent.
bool IsUnderWay();

// --- From the landing page ---

// Opens the choice of a mode.
void HandleOnPlay();
// These lead to tabs: practice, casual matches, events, and the rewards of an event.
void HandleOnSoloPlay();
void HandleOnVersusPlay();
void HandleOnEventsWidget();
void HandleOnEventsWidgetReward();

// --- The choice of a mode ---

using PlayFlowAction = std::function<void(PlayFlowWin& window)>;
enum class PlayFlowEntrance : uint8_t { AtOnce, ThroughBlack };
// Opens the window over the current screen. Without an action it shows what it showed last.
void ShowPlayFlowWin(PlayFlowAction onComplete = {}, PlayFlowEntrance entrance = PlayFlowEntrance::AtOnce);
void HidePlayFlowWin();
// Also true while the screen goes black before the window shows.
bool IsPlayFlowOpen();
// Leads to what the player has played last.
void HandleOnQuickPlay();

// --- Practice, casual and ranked ---

// These three open the play window, where a deck is chosen. Beginners are warned before ranked and casual matches.
void HandleOnPracticeDifficultySelected(SettingsData::PracticeMode difficulty);
void HandleOnRankedPlay();
void HandleOnCasualPlayPressed();
// Warns a player who has little experience, once at most, and then goes on.
void ShowVersusWarning(std::function<void()> onLetsGo);
// Opens the play window again that led to the last match.
void AttemptLastModeRestore();

// --- Arenas ---

// True, after telling the player what opens the arena, while it is closed.
bool RefusesSoloArena();
// These two enter an arena, or tell what opens it.
void HandleOnSoloArena();
void HandleOnVsArena();
// Asks which of the two, in English only. No button of the present menus leads here.
void HandleOnArena();

// --- Quests that lead somewhere ---

// The callback learns whether the quest has led somewhere.
void HandleOnOverlayQuestListEntry(int32_t questHash, const std::function<void(bool isHandled)>& callback);

}  // namespace PlayRoutes
