#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Component.h"
#include "engine/gui/GuiSkin.h"
#include "engine/input/Keyboard.h"
#include "ui/loading/LoadingScreenRequest.h"

// Lets testers call each service of the backend by hand, and see what it keeps.
class BackendTestPanel : public Component {
    DESCRIBED(BackendTestPanel, Component)

public:
    BackendTestPanel();
    ~BackendTestPanel() override;

    bool ShowTestPanel = false;
    // A command of DebugCheatManager opens it, in place of its own chord.
    bool UseDebugCheatManager = false;

    // --- For its tabs ---

    // Shows the deck in place of all tabs, until the editing is over.
    void EditDeck(int64_t deckId);
    // False when the editing is over.
    bool DrawEditDeck(int64_t deckId);
    // As typed into the tab "Matching".
    int32_t MatchSeed() const;

private:
    struct Tabs;

    void EachFrame() override;
    void GuiPass() override;
    void DrawTabs();

    Asset<GuiSkin> guiSkin;
    std::vector<Key> debugKeyCodes{Key::LeftControl, Key::W};

    std::unique_ptr<Tabs> _tabs;
    int _selectedTab = 0;
    int64_t _editDeck = 0;
    double _lastChangeTime = 0;
};

// Lets a command open the panel, with the loading screen behind it.
class BackendTestPanelDebugCheatRegistration : public Component {
    DESCRIBED(BackendTestPanelDebugCheatRegistration, Component)

private:
    void FirstFrame() override;
    void Destroyed() override;
    void HandleOnDebugActiveChange();

    Ref<BackendTestPanel> _backendTestPanel;

    int32_t _cheatCommandHandle = 0;
    std::optional<LoadingScreenRequest> _backdrop;
};
