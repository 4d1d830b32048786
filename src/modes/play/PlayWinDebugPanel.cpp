/*
 * Lets a tester choose a scenario and an opponent's deck, and start a solo match with them.
 * UpdateUi fills both lists from the configuration and the player's decks, so these must be loaded
 * first. The choices aren't handed to the match directly: they are stored in GameNetworkManager
 * and GameManager. The opponent's deck is also remembered in the preferences, by its text, and
 * looked up again at the next update.
 */
#include "modes/play/PlayWinDebugPanel.h"

#include "base/Format.h"
#include "base/Preferences.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Toggle.h"
#include "match/session/GameNetworkManager.h"
#include "ui/input/DebugCheatManager.h"

namespace {

constexpr const char* LastOpponentDeckKey = "lastOpponentDeck";
constexpr const char* DefaultOpponentDeck = "AI^kettle_charge^Normal";
constexpr int NoDeck = -1;

GameConfiguration& Config() {
    return *GameManager::Instance().Config;
}

const std::vector<Ptr<InventoryDeck>>& OwnDecks() {
    return UIDeckUtils::ReadyInventory()->InventoryDescription()->decks;
}

// With the name "kettle_charge" and the difficulty Normal this gives "AI^kettle_charge^Normal",
// the form of DefaultOpponentDeck. ListOpponentDecks and BuildOpponentDeck must both use it, since
// decks are found by comparing these texts.
std::string OptionOf(const CustomDeck& deck, const PresetDeck& preset) {
    return Format("AI^{0}^{1}", deck.ResourceId.UniqueName, preset.Difficulty);
}

// A search without a result arrives here as the number of options: with three options, chosen is 3
// and no value is set. The silent setter doesn't report a change, so the caller has to apply the
// choice itself.
void Fill(Dropdown& dropdown, const std::vector<std::string>& options, std::ptrdiff_t chosen) {
    dropdown.ClearOptions();
    dropdown.AddOptions(options);
    if (chosen < std::ssize(options))
        dropdown.SetValueSilently(static_cast<int>(chosen));
    dropdown.RefreshShownValue();
}

}  // namespace

DESCRIBE(PlayWinDebugPanel, _controls, AiDebugDeckSelect, DebugScenarioSelect, DebugPlaySoloButton,
         DebugCreateMatchButton, DebugDisableAi, DebugShowAll);

void PlayWinDebugPanel::Created() {
    AiDebugDeckSelect->OnValueChanged.Add(this, &PlayWinDebugPanel::HandleOnOpponentDeck);
    DebugScenarioSelect->OnValueChanged.Add(this, [](int index) {
        // The index is a position in Config().Scenarios, in the order in which ListScenarios added
        // the names. A negative one means no choice and would make at() throw.
        if (index >= 0)
            GameNetworkManager::Instance()->SetDebugScenarioId(Config().Scenarios.at(index)->ResourceId.Id);
    });
    DebugPlaySoloButton->OnClick.Add(this, &PlayWinDebugPanel::HandleOnPlaySolo);
    DebugCreateMatchButton->OnClick.Add(this, [this] { OnCreateMatch(); });
    _cheatHandle = DebugCheatManager::Instance()->AddCheatCommand(
        {.swipeDirection = DebugCheatManager::SwipeDirection::RIGHT,
         .KeyCodes = {Key::LeftControl, Key::Q},
         .OnCheatChange = Bound(this, [this](bool isShown) { _controls->SetActive(isShown); })});
}

void PlayWinDebugPanel::Destroyed() {
    // The manager may be gone before this panel when the game shuts down.
    if (auto cheats = DebugCheatManager::Instance())
        cheats->RemoveCheatCommand(_cheatHandle);
}

void PlayWinDebugPanel::UpdateUi() {
    ListScenarios();
    ListOpponentDecks();
}

void PlayWinDebugPanel::ListScenarios() {
    const auto& scenarios = Config().Scenarios;
    std::vector<std::string> names;
    for (const auto& scenario : scenarios)
        names.push_back(scenario->ResourceId.UniqueName);
    auto chosen = std::ranges::find(scenarios, FindById(scenarios, GameNetworkManager::Instance()->DebugScenarioId()));
    Fill(*DebugScenarioSelect, names, chosen - scenarios.begin());
}

void PlayWinDebugPanel::ListOpponentDecks() {
    _aiDeckOptions.clear();
    // The player's decks must come first, because BuildOpponentDeck takes any index below their
    // number as one of them.
    for (const auto& deck : OwnDecks())
        _aiDeckOptions.push_back(deck->DisplayName());
    for (const auto& deck : Config().CustomDecks) {
        for (const PresetDeck& preset : deck->Decks)
            _aiDeckOptions.push_back(OptionOf(*deck, preset));
    }
    const std::string last = Preferences::GetText(LastOpponentDeckKey, DefaultOpponentDeck);
    const std::ptrdiff_t chosen = std::ranges::find(_aiDeckOptions, last) - _aiDeckOptions.begin();
    Fill(*AiDebugDeckSelect, _aiDeckOptions, chosen);
    // Builds the deck again, as GameManager may not hold it yet. A remembered text that is no
    // longer listed, for instance after a deck was renamed, is forgotten and the opponent's deck
    // cleared.
    if (chosen < std::ssize(_aiDeckOptions))
        BuildOpponentDeck(static_cast<int>(chosen));
    else if (!last.empty())
        HandleOnOpponentDeck(NoDeck);
}

void PlayWinDebugPanel::HandleOnOpponentDeck(int index) {
    Preferences::SetText(LastOpponentDeckKey, index == NoDeck ? "" : _aiDeckOptions.at(index));
    if (index == NoDeck)
        GameManager::Instance().AiOpponentSelectedDeck = nullptr;
    else
        BuildOpponentDeck(index);
}

void PlayWinDebugPanel::BuildOpponentDeck(int index) {
    // A reference to the field in GameManager, so assigning to it sets the opponent's deck.
    Ptr<Deck>& chosen = GameManager::Instance().AiOpponentSelectedDeck;
    // With two decks of the player, the indexes 0 and 1 are theirs, and 2 is the first preset.
    // Presets are found by text; if none matches, the previous deck stays.
    if (index < std::ssize(OwnDecks())) {
        chosen = UIDeckUtils::CreateGameConfigDeckFromInventoryDeck(*OwnDecks().at(index));
        return;
    }
    for (const auto& deck : Config().CustomDecks) {
        for (const PresetDeck& preset : deck->Decks) {
            if (OptionOf(*deck, preset) == _aiDeckOptions.at(index))
                chosen = UIDeckUtils::CreateGameConfigDeckFromCustomDeck(preset, deck->ResourceId.UniqueName);
        }
    }
}

void PlayWinDebugPanel::HandleOnPlaySolo() {
    // Comes first because BuildOpponentDeck searches the custom decks of the configuration.
    Config().EnsureFullConfigurationLoad();
    BuildOpponentDeck(AiDebugDeckSelect->Value());
    GameNetworkManager::Instance()->StartSinglePlayerMatch(
        {.DisableAi = DebugDisableAi->IsOn(), .ShowAll = DebugShowAll->IsOn()});
}
