#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "social/profile/PlayerProfileExtrasWin.h"

class Button;
class CollectionProgress;
class MatchList;
class ProfileCard;
class ProfileRanks;
class QuestList;

// The player's whole profile on one screen, with the quests and the choice of the menus' background. No menu leads
// here; whoever shows it calls UpdateUi.
class PlayerProfileWin : public Component {
    DESCRIBED(PlayerProfileWin, Component)

public:
    Event<> OnAvatarClick;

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
    Ref<Button> _avatarBtn;
    Ref<Button> _playerTitleBtn;
    Ref<Button> _matchHistoryBtn;
    Ref<Button> _viewGeneralStatsBtn;
    Ref<Button> _exportCollectionBtn;
    Ref<Toggle> _customizationToggle;
    Ref<SceneObject> _customizationPanel;
};
