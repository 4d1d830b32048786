#pragma once

#include <optional>
#include <string>

#include "devtools/panel/GUIDropdown.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/matches/Matching.h"

namespace PanelTabs {

// Asks for any kind of match.
class MatchingTab {
public:
    void DrawGUIMatching();
    // The decks are listed anew the next time.
    void ClearGUIMatching() { _choices.reset(); }
    // 0 for what is no number.
    int32_t Seed() const;

private:
    struct Choices {
        GUIDropdown Deck;
        GUIDropdownEnum<MatchType> Type{MatchType::Solo, "Match Type:"};
        GUIDropdownEnum<MatchMode> Mode{MatchMode::None, "Match Sub Type:"};
        GUIDropdownEnum<IAiDifficulty> Difficulty{IAiDifficulty::None, "AiDifficulty:"};
        GUIDropdownEnum<IUserCampaignChoice> Intro{IUserCampaignChoice::None, "Intro Choice:"};
    };

    void DrawForm();
    bool ValidateMatching() const { return _choices && _choices->Deck.Selected() >= 0; }
    void StartMatching() const;

    std::optional<Choices> _choices;
    std::string _scenarioName;
    std::string _chapterEventName;
    std::string _seed;
};

}  // namespace PanelTabs
