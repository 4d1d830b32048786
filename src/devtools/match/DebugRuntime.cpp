/*
 * Draws the debug window of a match and keeps what the board reports for it. `DebugManager`
 * creates the window where the services allow it, and `DebugRuntimeInterface` passes calls on to
 * it, or drops them when there is none. `FirstFrame` loads the skin and registers the shortcut;
 * from then on `GuiPass` draws either the panel or the button that opens it. Match cheats go out
 * through `CheatUtilities`, while speed, logging and playmats change directly in the client.
 */
#include "devtools/match/DebugRuntime.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Preferences.h"
#include "cards/Card3D.h"
#include "cards/ClientCard.h"
#include "devtools/ToolControls.h"
#include "devtools/match/CheatUtilities.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/content/AssetCache.h"
#include "engine/draw/Texture.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/mat/PlaymatSelector.h"
#include "match/hud/MatchUI.h"
#include "match/input/BoardInputController.h"
#include "match/sequences/BoardConductor.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "ui/PlatformUtils.h"
#include "ui/input/DebugCheatManager.h"

DESCRIBE(DebugManager) {}
DESCRIBE(DebugRuntime) {}

using namespace DebugFields;
using namespace ToolControls;

namespace {

// Stays empty where the tools are not allowed, so each function of the interface checks it first.
Ref<DebugRuntime> debugRuntime;

// The choices for one step of speed; `speedIncrement` is an index into them.
constexpr float SpeedIncrements[] = {1, 0.01f, 0.1f, 0.5f};
constexpr float HighestSpeed = 100;

// Fits cheats without arguments; those that need a player are written out where they are drawn.
void CheatButton(std::string_view text, void (*send)()) {
    if (Gui::Button(text))
        send();
}

void OnGenerateTextureReport() {
    constexpr int64_t SmallestKb = 50;
    std::vector<Asset<Texture>> textures = Texture::AllLoaded();
    // The limit is 50 * 1024 = 51200 bytes. A texture of exactly that size stays in the report.
    std::erase_if(textures, [](const Asset<Texture>& texture) { return texture->BytesInMemory() < SmallestKb * 1024; });
    // Largest first; textures of equal size keep the order in which they were listed.
    std::ranges::stable_sort(textures, std::greater(), [](const auto& texture) { return texture->BytesInMemory(); });
    Log::Info(Format("**** TEXTURE LISTING ( > {0} kb) ****", SmallestKb));
    for (const Asset<Texture>& texture : textures) {
        // Assets have no id, so the report shows their address.
        Log::Info(Format("{0,40}: {1,5}x{2,5}, {3,10:N2} kb, {4}, InstanceID: {5}", texture->Name(), texture->Width(),
                         texture->Height(), static_cast<double>(texture->BytesInMemory()) / 1024, texture->FormatName(),
                         reinterpret_cast<uintptr_t>(texture.Get())));
    }
}

}  // namespace

// In time for the board, which tells of itself in its first frame.
void DebugManager::Created() {
    if (ServicesManager::AllowTP())
        DebugRuntimeInterface::SetDebugRuntime(Object().AddComponent<DebugRuntime>());
}

void DebugRuntimeInterface::SetDebugRuntime(const Ref<DebugRuntime>& window) {
    debugRuntime = window;
}

void DebugRuntimeInterface::SetBoardState(BoardState& board) {
    if (debugRuntime)
        debugRuntime->UpdateBoardStateRef(board);
}

void DebugRuntimeInterface::SetTurnTimeLength(bool isPlayer, float time, float initialTimeAllowed) {
    if (debugRuntime)
        debugRuntime->SetTurnTimeLength(isPlayer, time, initialTimeAllowed);
}

void DebugRuntimeInterface::NotifyUpdatePlayerStates(const CcgRpc::FullGameState& state) {
    if (debugRuntime)
        debugRuntime->UpdatePlayerStates(state);
}

void DebugRuntimeInterface::DebugCardClick(CardNetUid card) {
    if (debugRuntime)
        debugRuntime->DebugCardClick(card);
}

// --- What it is told ---

void DebugRuntime::UpdateBoardStateRef(BoardState& board) {
    // Until this call there is no board, so whatever needs one checks `_boardState` before use.
    _boardState = &board;
}

void DebugRuntime::SetTurnTimeLength(bool isPlayer, float time, float initialTimeAllowed) {
    // Kept as received; the time that runs down is asked of the match's UI when drawn.
    _turnTimer = {isPlayer, time, initialTimeAllowed};
}

void DebugRuntime::DebugCardClick(CardNetUid card) {
    // Kill mode takes the click before any lookup, so it needs no board and leaves the selected
    // card as it was.
    if (_killCards)
        return CheatUtilities::SendKillCardMessage(card);
    // A click that finds no card, or one without its data, keeps the earlier selection.
    if (Ref<Card3D> found = _boardState ? _boardState->FindCardByNetUid(card.Id) : nullptr; found && found->ClientCard)
        _selectedCard = found->ClientCard;
}

// --- The window ---

void DebugRuntime::FirstFrame() {
    auto commands = DebugCheatManager::Instance();
    // Leaving here means that no skin is loaded, and without one `GuiPass` draws nothing.
    if (!GameNetworkManager::Instance() || !commands)
        return Log::Warning("GameNetworkManager not initialized. Debug functionality will not run");
    _debugSkin = AssetCache::Load<GuiSkin>("DebugUI/DebugRuntimeSkin");
    // The handle is kept so that `Destroyed` can take the command back, whose callback writes to
    // this window.
    _command = commands->AddCheatCommand(
        {.swipeDirection = DebugCheatManagerSwipeDirection::RIGHT,
         .KeyCodes = {Key::LeftControl, Key::Q},
         .OnCheatChange = Bound(this, [this](bool isActive) { _displayState.mainWindow = isActive; })});
}

void DebugRuntime::Destroyed() {
    // Back to the usual speed, which the menus could not set.
    GameTime::SetScale(1);
    // The manager may be gone by now, and its commands with it.
    if (auto commands = DebugCheatManager::Instance())
        commands->RemoveCheatCommand(_command);
}

void DebugRuntime::GuiPass() {
    // Asked at every pass, so hiding or forbidding the tools takes effect while the window is
    // open.
    if (!_debugSkin || !DebugCheatManager::AreToolsAllowed() || ServicesManager::Instance()->HideDebugUi())
        return;
    // Nothing in the client reads it.
    if (constexpr const char* EnabledKey = "DebugGameEnabled"; Preferences::GetInt(EnabledKey) != 1)
        Preferences::SetInt(EnabledKey, 1);
    // All sizes below are in units of a 1024 by 768 screen: the panel's 256 are a quarter of the
    // width, at full height.
    FitToScreen(1024, 768);
    Gui::SetSkin(_debugSkin);
    // Just one of the two is drawn in a pass. A press on the narrow button sets the flag, and the
    // panel appears with the next pass.
    if (_displayState.mainWindow)
        DrawPanel();
    else
        _displayState.mainWindow =
            Gui::Button({0, PlatformUtils::IsMobileLayout() ? 250.f : 100.f, 30, 150}, "D\nE\nB\nU\nG");
}

void DebugRuntime::DrawPanel() {
    Gui::Area area({0, 0, 256, 768}, "window");
    Gui::Box("Ctrl+Q also toggles the debug window.");
    Gui::Box("Ctrl+D toggles hiding debug ui.");
    // A press makes this false, yet the rest of the panel is still drawn in this pass.
    _displayState.mainWindow = !Gui::Button("Hide Debug Window");
    if (Gui::Button("Reload Game Config"))
        CheatUtilities::ReloadGameConfig();
    // Each section has a column of its own, so unfolding one does not shift the controls of the
    // next.
    for (auto section : {&DebugRuntime::DrawBasicCheats, &DebugRuntime::DrawSpeedCheats}) {
        Gui::Column place;
        (this->*section)();
    }
    DrawSplitter();
    // The button answers true for a press, which flips the flag; false leaves it as it is.
    _killCards ^= DrawSwitchButton(_killCards, "Killing Cards", "Press To Kill");
    DrawSplitter();
    // Lasts to the end of the function, so the tools scroll too, while everything above stays in
    // place.
    Gui::Scroll scroll(_mainScrollPosition);
    for (auto section : {&DebugRuntime::DrawPlayerAttributesSection, &DebugRuntime::DrawCardAttributeSection}) {
        Gui::Column place;
        (this->*section)();
    }
    DrawTools();
}

void DebugRuntime::DrawBasicCheats() {
    if (!DrawFoldoutButton("Basic Cheats", _displayState.basicSection))
        return;
    GameNetworkManager& session = *GameNetworkManager::Instance();
    Gui::Column box(Boxed);
    // Stands in a column of its own, as its lines come and go.
    DrawTurnTimer();
    _drawCardInstanceIDs ^= Gui::Button(_drawCardInstanceIDs ? "Hide Card Net IDs" : "Show Card Net IDs");
    CheatButton("Send Full State Message", &CheatUtilities::SendSendFullStateMessage);
    // Flips the session's own flag, with no request to the host. The label names what the next
    // press will do.
    session.ForceClientDisconnect ^=
        Gui::Button(session.ForceClientDisconnect ? "Connect Client" : "Disconnect Client");
    // Both win and lose name the local player, so the outcome is meant from this client's side.
    if (Gui::Button("Force Win"))
        CheatUtilities::SendForceWinMessage(session.GetLocalPlayerNetId());
    if (Gui::Button("Force Lose"))
        CheatUtilities::SendForceLoseMessage(session.GetLocalPlayerNetId());
    CheatButton("Toggle AI", &CheatUtilities::SendToggleAIMessage);
    CheatButton("Toggle AI Combat", &CheatUtilities::SendToggleAIAttackingMessage);
    CheatButton("AI Decides", &CheatUtilities::SendAIDecidesMessage);
    CheatButton("Switch Sides", &CheatUtilities::SendSwitchSidesMessage);
    // Acts on this client's session directly, unlike the cheats around it.
    if (Gui::Button("Test Heartbeat Failure"))
        session.InterruptMatch();
    CheatButton("Toggle Show All", &CheatUtilities::SendToggleShowAll);
    // The button comes first in the condition, so it is drawn even without a board and then has no
    // effect.
    if (Gui::Button("Toggle Input Debug") && _boardState) {
        if (auto input = _boardState->GetComponent<BoardInputController>())
            input->DrawDebugInfo = !input->DrawDebugInfo;
    }
    *VisualDirector::LogDirectors = Gui::Toggle(*VisualDirector::LogDirectors, "Log FX Prefabs");
    *BoardConductor::VerboseSequences = Gui::Toggle(*BoardConductor::VerboseSequences, "Log Sequences");
}

void DebugRuntime::DrawTurnTimer() const {
    Gui::Column place;
    // Shows nothing until a turn with a positive length has been reported and a board is known.
    if (_turnTimer.originalTime <= 0 || !_boardState)
        return;
    Line("Timer ({0})", _turnTimer.localPlayer ? "local" : "opponent");
    Line("Time Left {0:0.00}",
         _boardState->MatchUI->GetTurnTimingRemaining(_turnTimer.localPlayer ? PlayerControllerType::Player
                                                                             : PlayerControllerType::Opponent));
    Line("Orig Time {0}", _turnTimer.originalTime);
    Line("Time On Recv {0}", _turnTimer.timeLeft);
}

void DebugRuntime::DrawSpeedCheats() {
    if (!DrawFoldoutButton("Speed Cheats", _displayState.speedSection))
        return;
    Gui::Column box(Boxed);
    Line("TimeScale: {0}", GameTime::Scale());
    Gui::Label("ScaleIncrement:");
    {
        Gui::Row row;
        for (size_t i = 0; i < std::size(SpeedIncrements); i++) {
            // Works as a choice of one: pressing the active toggle answers false and changes
            // nothing, so a step is always selected.
            if (Gui::Toggle(_displayState.speedIncrement == i, Format("{0}", SpeedIncrements[i])))
                _displayState.speedIncrement = i;
        }
    }
    float step = SpeedIncrements[_displayState.speedIncrement];
    // Held at the highest speed: 99.5 and a step of 1 give 100.
    if (Gui::Button("+ Speed"))
        GameTime::SetScale(std::min(GameTime::Scale() + step, HighestSpeed));
    // Never falls below 0: a scale of 0.5 less a step of 1 gives 0.
    if (Gui::Button("- Speed"))
        GameTime::SetScale(std::max(GameTime::Scale() - step, 0.f));
    if (Gui::Button("Reset Speed"))
        GameTime::SetScale(1);
    if (DrawSwitchButton(_displayState.turnPaused, "-> Resume Turn", "|| Pause Turn")) {
        // Flipped before the request is chosen, so true sends the pause. The flag does not wait
        // for the host, and tells only what this window last asked for.
        _displayState.turnPaused = !_displayState.turnPaused;
        _displayState.turnPaused ? CheatUtilities::SendPause() : CheatUtilities::SendUnpause();
    }
}

void DebugRuntime::DrawTools() const {
    // This button does nothing: the table is written by hand.
    Gui::Button("Write Preload Table");
    if (Gui::Button("Texture Report"))
        OnGenerateTextureReport();
    // One button for each playmat type, so a new member of the enumeration gets its button by
    // itself.
    for (PlaymatType type : MembersOf<PlaymatType>()) {
        std::string name = type == PlaymatType::Original ? "original" : ToString(type);
        // The order counts: the invalid type is left out before its button is drawn, while the
        // board is checked last, so the other buttons show without one.
        if (type == PlaymatType::Invalid || !Gui::Button(Format("Load {0} playmat", name)) || !_boardState)
            continue;
        // Looks among the board's children, and does nothing when no selector is there.
        if (auto mats = _boardState->Object().GetComponentInChildren<PlaymatSelector>())
            mats->ChangePlaymat(type, _boardState);
    }
    DrawSplitter();
    CheatButton("Crash Simulation", &CheatUtilities::SendCrashMessage);
}
