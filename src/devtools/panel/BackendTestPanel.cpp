/*
 * Shows a window over the screen with either a grid of tabs or the editor of one deck. Each frame
 * the panel looks for its key chord and flips its visibility, and the GUI pass then draws whatever
 * is due. A non-zero deck id, set through EditDeck, replaces the tabs until the editor reports
 * that it is done. The registration component swaps the chord for a command of DebugCheatManager,
 * which flips the same flag and also holds a backdrop.
 */
#include "devtools/panel/BackendTestPanel.h"

#include "base/ClassWide.h"
#include "devtools/panel/tabs/AccountTab.h"
#include "devtools/panel/tabs/CampaignTab.h"
#include "devtools/panel/tabs/CardTabs.h"
#include "devtools/panel/tabs/DeckEditView.h"
#include "devtools/panel/tabs/EventsTab.h"
#include "devtools/panel/tabs/FriendsTabs.h"
#include "devtools/panel/tabs/InventoryTabs.h"
#include "devtools/panel/tabs/MatchingTab.h"
#include "devtools/panel/tabs/ProfileTabs.h"
#include "devtools/panel/tabs/RewardsTabs.h"
#include "devtools/panel/tabs/SessionTabs.h"
#include "devtools/panel/tabs/ShopTabs.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "services/core/dialogs/DefaultDisconnectHandler.h"
#include "services/core/dialogs/DefaultServiceUnavailableHandler.h"
#include "ui/input/DebugCheatManager.h"

DESCRIBE(BackendTestPanel, ShowTestPanel, guiSkin, debugKeyCodes);
DESCRIBE(BackendTestPanelDebugCheatRegistration, _backendTestPanel);

// Panel has to stay the first member: members are initialised in order of declaration, and many of
// the tabs take it in their initialisers.
struct BackendTestPanel::Tabs {
    BackendTestPanel& Panel;

    PanelTabs::EventsTab Events{Panel};
    PanelTabs::SessionTabs Session{};
    PanelTabs::ProfileTabs Profile{};
    PanelTabs::InventoryTabs Inventory{Panel};
    PanelTabs::AccountTab Account{Panel};
    PanelTabs::CardTabs Cards{Panel};
    PanelTabs::MatchingTab Matching{};
    PanelTabs::ShopTabs Shop{Panel};
    PanelTabs::CampaignTab Campaign{};
    PanelTabs::RewardsTabs Rewards{Panel};
    PanelTabs::FriendsTabs Friends{};
    PanelTabs::DeckEditView Deck{Panel};
};

// The tabs receive the panel while it is still being built. Members declared after _tabs, such as
// _editDeck, have no value yet, so a tab's constructor must not read them.
BackendTestPanel::BackendTestPanel() : _tabs(new Tabs{*this}) {}
// Defaulted here because the unique_ptr needs the complete Tabs to delete it, and the header only
// declares that type.
BackendTestPanel::~BackendTestPanel() = default;

// The id must not be 0, which stands for "no deck" and would leave the tabs on screen.
void BackendTestPanel::EditDeck(int64_t deckId) {
    _editDeck = deckId;
    _tabs->Deck.BeginEditing();
}

bool BackendTestPanel::DrawEditDeck(int64_t deckId) {
    return _tabs->Deck.DrawEditDeck(deckId);
}

int32_t BackendTestPanel::MatchSeed() const {
    return _tabs->Matching.Seed();
}

// A chord that stays down must not flip the panel in every frame. After a switch at second 10, the
// next is possible from 10 + ChordSeconds on. Unscaled time keeps this wait the same when the game
// runs slower or faster.
void BackendTestPanel::EachFrame() {
    if (UseDebugCheatManager || GameTime::UnscaledNow() < _lastChangeTime + DebugCheatManager::ChordSeconds ||
        !DebugCheatManager::IsChordHeld(debugKeyCodes))
        return;
    ShowTestPanel = !ShowTestPanel;
    _lastChangeTime = GameTime::UnscaledNow();
}

void BackendTestPanel::GuiPass() {
    // These conditions hide the panel without clearing ShowTestPanel, so it comes back by itself
    // when they pass.
    if (!ShowTestPanel || !ServicesManager::AllowTP() || DefaultServiceUnavailableHandler::IsActive() ||
        DefaultDisconnectHandler::IsActive())
        return;
    constexpr float Width = 921.6f, Height = 691.2f, Margin = 10;
    ToolControls::FitToScreen(Width, Height);
    Gui::SetSkin(guiSkin);
    // The margin is taken off on both sides, which leaves 901.6 by 671.2 for the window.
    Gui::Area area({Margin, Margin, Width - 2 * Margin, Height - 2 * Margin}, "window");
    if (_editDeck == 0)
        DrawTabs();
    else if (!DrawEditDeck(_editDeck))
        _editDeck = 0;
}

void BackendTestPanel::DrawTabs() {
    struct Tab {
        std::string Label;
        void (*Draw)(Tabs&);
    };
    // The position in this table is the index the grid works with. A new tab needs just one entry
    // here, and the 21 present ones fill three rows of six and a fourth of three.
    static const Tab All[] = {
        {"Events", [](Tabs& tabs) { tabs.Events.DrawGUIEvents(); }},
        {"Basics", [](Tabs& tabs) { tabs.Session.DrawGUIBasics(); }},
        {"Profile", [](Tabs& tabs) { tabs.Profile.DrawGUIProfile(); }},
        {"Analytics", [](Tabs& tabs) { tabs.Session.DrawGUIAnalytics(); }},
        {"Generic Inventory", [](Tabs& tabs) { tabs.Inventory.DrawGUIGenericInventory(); }},
        {"ORVO Account", [](Tabs& tabs) { tabs.Account.DrawGUIORVOAccount(); }},
        {"Packages", [](Tabs& tabs) { tabs.Cards.DrawGUIPackages(); }},
        {"Inventory", [](Tabs& tabs) { tabs.Inventory.DrawGUIInventory(); }},
        {"Matching", [](Tabs& tabs) { tabs.Matching.DrawGUIMatching(); }},
        {"Shop", [](Tabs& tabs) { tabs.Shop.DrawGUIShop(); }},
        {"Campaigns", [](Tabs& tabs) { tabs.Campaign.DrawGUICampaign(); }},
        {"Rewards", [](Tabs& tabs) { tabs.Rewards.DrawGUIRewards(); }},
        {"Daily Rewards", [](Tabs& tabs) { tabs.Rewards.DrawGUIDailyRewards(); }},
        {"Stats", [](Tabs& tabs) { tabs.Profile.DrawGUIStats(); }},
        {"Quests", [](Tabs& tabs) { tabs.Rewards.DrawGUIQuests(); }},
        {"Crafting", [](Tabs& tabs) { tabs.Cards.DrawGUICrafting(); }},
        {"Arena", [](Tabs& tabs) { tabs.Shop.DrawGUIArena(); }},
        {"Server Messages", [](Tabs& tabs) { tabs.Session.DrawGUIServerMessages(); }},
        {"Friends", [](Tabs& tabs) { tabs.Friends.DrawGUIFriends(); }},
        {"Presence", [](Tabs& tabs) { tabs.Friends.DrawGUIPresence(); }},
        {"Settings", [](Tabs& tabs) { tabs.Session.DrawGUISettings(); }},
    };
    std::vector<std::string> labels;
    for (const Tab& tab : All)
        labels.push_back(tab.Label);
    constexpr int TabsInARow = 6;
    _selectedTab = Gui::SelectionGrid(_selectedTab, labels, TabsInARow);

    const Tab& tab = All[_selectedTab];
    // Runs in each pass that draws another tab, not just once on leaving. It compares the label,
    // so renaming that tab means changing this text as well.
    if (tab.Label != "Matching")
        _tabs->Matching.ClearGUIMatching();
    tab.Draw(*_tabs);
}

// --- Its command ---

void BackendTestPanelDebugCheatRegistration::FirstFrame() {
    // One command for all panels: several would open them all.
    static ClassWide<Ref<BackendTestPanelDebugCheatRegistration>> registered;
    if (*registered)
        return;
    *registered = this;
    // The panel's default chord has the same keys as the command below. With both active, one
    // press could flip the panel twice.
    _backendTestPanel->UseDebugCheatManager = true;
    _cheatCommandHandle = DebugCheatManager::Instance()->AddCheatCommand(
        {.swipeDirection = DebugCheatManagerSwipeDirection::DOWN,
         .KeyCodes = {Key::LeftControl, Key::W},
         .OnCheatChange = Bound(this, &BackendTestPanelDebugCheatRegistration::HandleOnDebugActiveChange)});
}

void BackendTestPanelDebugCheatRegistration::Destroyed() {
    // The manager can be gone before this component, and then there is nothing to remove the
    // command from.
    if (auto commands = DebugCheatManager::Instance())
        commands->RemoveCheatCommand(_cheatCommandHandle);
}

void BackendTestPanelDebugCheatRegistration::HandleOnDebugActiveChange() {
    // The backdrop request lives exactly as long as this command keeps the panel shown, and
    // resetting the optional ends it.
    _backendTestPanel->ShowTestPanel = !_backendTestPanel->ShowTestPanel;
    if (_backendTestPanel->ShowTestPanel)
        _backdrop.emplace("BackendTestPanel", LoadingScreenOptions{.IsBackdrop = true});
    else
        _backdrop.reset();
}
