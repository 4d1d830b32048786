#pragma once

#include <map>

#include "devtools/panel/GUIDropdown.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/progress/CampaignProgress.h"

namespace PanelTabs {

// The player's way through the stories, as a tree that unfolds.
class CampaignTab {
public:
    void DrawGUICampaign();

private:
    void DrawAct(int32_t campaignId, const IUserActData& act);
    void DrawChapter(int32_t campaignId, const IUserActData& act, const IUserChapterData& chapter);
    void DrawEvent(int32_t campaignId, const IUserActData& act, const IUserChapterEventData& event);

    Vector2 _campaignScrollPos;
    bool _isMastery = false;
    // Unfolded or not, by id.
    std::map<int32_t, bool> _campaignActActive;
    std::map<int32_t, bool> _campaignChapterActive;
    std::string _cinematicText = "0";
    int32_t _cinematicId = 0;
    // All chapters and events share these.
    GUIDropdownEnum<IDialogModalType> _modalChapterDropdown{IDialogModalType::Intro, "Dialog Type:"};
    GUIDropdownEnum<IDialogModalType> _modalDropdown{IDialogModalType::Intro, "Dialog Type:"};
    GUIDropdownEnum<IUserCampaignChoice> _choiceDropdown{IUserCampaignChoice::First, "Choice Type:"};
};

}  // namespace PanelTabs
