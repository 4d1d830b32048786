#pragma once

#include <functional>
#include <map>

#include "engine/Component.h"
#include "services/features/progress/StoryPlace.h"

class EpisodeSelectPanel;

// The choice of a chapter in a story with maps, in front of the story's own skin if it has one.
class EpisodeSelectWin : public Component {
    DESCRIBED(EpisodeSelectWin, Component)

public:
    // By this name the window manager finds the one for the current layout.
    static constexpr const char* WindowName = "CampaignEpisodeSelectWin";
    EpisodeSelectPanel& Panel() const { return *_episodeSelectPanel; }

    bool NeedsToLoadCampaignSkin(const Campaign& campaignContent) const;
    // For the caller to run. A skin stays as long as the window.
    Routine LoadCustomSkin(Ptr<Campaign> campaignContent);

    void Show(int32_t campaignId, bool isMastery);
    // To be called after the player's progress has changed.
    void UpdateEpisodePanelUi(int32_t campaignId, bool isMastery);
    // For the caller to run; ends when the window is off.
    Routine Hide();
    // Covers the window, at once or within half a second.
    void ForegroundFadeIn(const std::function<void()>& onComplete = {}, bool instant = false);
    // Uncovers it, at once or within a second.
    void ForegroundFadeOut(bool instant = false);

private:
    void Disabled() override { _showInProgress = false; }

    Routine ShowWithCustomSkin(Ref<SceneObject> skin, bool isMastery);
    void ShowPanel(bool isMastery);
    static Routine PlaySkinAnimation(Ref<SceneObject> skin, bool isEntering);

    Ref<EpisodeSelectPanel> _episodeSelectPanel;
    Ref<CanvasGroup> _foregroundFader;
    Ref<SceneObject> _skinContainer;

    // By campaign.
    std::map<int32_t, Ref<SceneObject>> _customSkins;
    int32_t _campaignId = 0;
    bool _showInProgress = false;
};
