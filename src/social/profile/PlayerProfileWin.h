#pragma once

#include "social/profile/PlayerProfileExtrasWin.h"
#include "ui/windows/EscapableWindow.h"

class CollectionProgress;
class MatchList;
class ProfileCard;
class ProfileRanks;
class QuestList;

// The player's whole profile on one screen, with the quests and the choice of the menus' background. It lies over all
// else.
class PlayerProfileWin : public EscapableWindow {
    DESCRIBED(PlayerProfileWin, EscapableWindow)

public:
    static void Open();
    static void Close();
    bool HandleEscape() override;

    void UpdateUi();
    void ShowProfileExtrasWin(PlayerProfileExtrasWin::ProfileExtrasTab activeTab);
    // For hints to point at.
    Ref<::Transform> GetTitleStatsBtnTransform() const;

private:
    void Created() override;
    void Enabled() override;
    void FirstFrame() override;

    void TryUpdateQuestsUi();
    void HandleOnCustomizationToggle(bool isOn);
    static void HandleExportCollectionOnClick();

    Ref<ProfileCard> _profileCard;
    Ref<ProfileRanks> _ranks;
    Ref<CollectionProgress> _collectionProgress;
    Ref<QuestList> _questList;
    Ref<MatchList> _matchList;
    Ref<Button> _closeButton;
    Ref<Button> _avatarBtn;
    Ref<Button> _playerTitleBtn;
    Ref<Button> _matchHistoryBtn;
    Ref<Button> _viewGeneralStatsBtn;
    Ref<Button> _exportCollectionBtn;
    Ref<Toggle> _customizationToggle;
    // Visible while it is off.
    Ref<SceneObject> _customizationToggleIcon;
    Ref<SceneObject> _customizationPanel;
};

// Put on a button, it makes that open the window.
class PlayerProfileOpener : public Component {
    DESCRIBED(PlayerProfileOpener, Component)

private:
    void Created() override;
};
