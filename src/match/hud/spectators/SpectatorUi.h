#pragma once

#include <vector>

#include "engine/Component.h"
#include "match/hud/spectators/SpectatorInfo.h"
#include "ui/controls/IUiListEntry.h"

class LayoutElement;

// One watcher in the menu that sends them away.
class SpectatorEntry : public Component, public IUiListEntry<SpectatorInfo> {
    DESCRIBED(SpectatorEntry, Component)

public:
    void SetData(const SpectatorInfo& info) override;
    std::string GetComparisonKey() const override { return _info.nickname; }

private:
    void Created() override;

    Ref<Label> _spectatorName;
    Ref<Button> _kickBtn;
    Ref<SceneObject> _dualSpectatorIndicator;

    SpectatorInfo _info;
};

// Tells who watches. Its button lets a player send them away, and a watcher leave.
class SpectatorUi : public Component {
    DESCRIBED(SpectatorUi, Component)

public:
    void SetSpectators(std::vector<SpectatorInfo> spectators);
    bool HasSpectators() const { return !_spectators.empty(); }
    // The control goes, too; the next list of watchers brings it back if some remain.
    void HandleOnKickPlayer(const std::string& spectator);
    void HideKickMenu();

private:
    void Created() override;
    void Refresh();
    void SetShown(bool isShown);
    void HandleButtonPressed();
    void ShowKickMenu();
    void KickAll();

    // Holds all that the player sees, and fades as a whole.
    Ref<SceneObject> _control;
    Ref<Toggle> _spectatorToggle;
    Ref<SceneObject> _spectatorCount;
    Ref<SceneObject> _spectatorIcon;
    Ref<SceneObject> _dualSpectatorIcon;
    Ref<Label> _spectatorCountLabel;
    Ref<SceneObject> _kickSpectators;
    Ref<Button> _kickAllButton;
    Ref<LayoutElement> _kickList;
    Ref<SceneObject> _kickPlayerParent;
    Ref<SpectatorEntry> _spectatorEntryTemplate;

    std::vector<SpectatorInfo> _spectators;
    // From the beginning of the fade-in to that of the fade-out.
    bool _isShown = false;
    bool _isKickMenuActive = false;
};
