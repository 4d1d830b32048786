#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"

class PlayerProfileTitles;
class UIPopupWindow;

// Titles, statistics and matches, behind tabs in a dialog.
class PlayerProfileExtrasWin : public Component {
    DESCRIBED(PlayerProfileExtrasWin, Component)

public:
    NESTED_ENUM(ProfileExtrasTab, int32_t, Titles, GeneralStats, MatchHistory);

    // Called when the backend has answered the player's choice of a title.
    std::function<void()> OnTitleChanged;

    void Show(UIPopupWindow& popupWindowRoot, ProfileExtrasTab activeTab);

private:
    void Created() override;
    void SelectFirstOfPage();

    // By tab; each shows its panel.
    std::vector<Ref<Toggle>> _tabToggles;
    Ref<PlayerProfileTitles> _titlesPanel;
};
