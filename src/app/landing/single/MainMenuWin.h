/*
 * Declares a window that reports what the player pressed through public events, so that its owner
 * decides where each leads. The owner subscribes to the events, sets style and button offsets, and
 * can ask for the transforms of single buttons to point at them. Visibility of level and quests is
 * handled privately and depends on the style, the screen's shape and an optional toggle.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "modes/landing/PromoPanelWidget.h"

// Names are enough for the references below; the source file includes the full definitions where
// it calls them.
class CurrencyWidget;
class MenuEventsWidget;
class ProfileProgressWidget;
class QuestList;

// Landing page, overlay and back button in one window, for a scene that wants no more. It leads nowhere itself.
class MainMenuWin : public Component {
    DESCRIBED(MainMenuWin, Component)

public:
    // FULL is the one value that this class tests for: only then does it follow changes of the
    // screen's shape.
    NESTED_ENUM(MainMenuStyle, int32_t, FULL, MINIMAL_NO_BACK, MINIMAL_YES_BACK, NONE, MINIMAL_NO_BARS,
                MINIMAL_NO_BARS_NO_BACK, CARDS_COLLECTION, CARDS_DECK_EDITOR, STORE, STORE_TUTORIAL,
                PACK_OPEN_TUTORIAL);

    Event<> OnBack, OnFriends, OnOptions, OnHelp, OnAlerts, OnPackOpen, OnProfile, OnDeck, OnDeals, OnCommunity, OnPlay,
        OnStory, OnStore, OnArena, OnSoloArena, OnQuests, OnTickets, OnEventPressed, OnQuellinFeature,
        OnPromoPanelPacks;
    // Carries the key of the clicked offer. It comes as a reference, so a subscriber that needs it
    // later should copy it.
    Event<const std::string&> OnSpecialOffers;

    // Each of these three hides the window.
    void UpdateUi() { Object().SetActive(false); }
    void SetMainMenuStyle(MainMenuStyle style);
    void SetMainMenuStyleWithRightBtnsOffset(MainMenuStyle style, float offset);

    // True moves the options and help buttons in from the right edge by the stored offset, false
    // puts them back at the edge.
    void SetRightSideButtonsStyle(bool isOffset);
    void SetRightSideButtonsStyleWithOffset(bool isOffset, float offset);
    void SetBackButtonActive(bool isActive) { _backBtn->Object().SetActive(isActive); }
    bool IsBackButtonVisible() const { return _backBtn->Object().IsActive(); }
    void SetCurrencyBtnsInteractable(bool interactable);
    void ToggleCommunityPanelVisibility(bool isVisible);
    // False also when there is no panel at all.
    bool IsCommunityPanelVisible() const { return _communityPanel && _communityPanel->IsActive(); }

    // --- For the tutorial ---

    Ref<::Transform> GetProfileBtnTransform() const { return &_profileBtn->Transform(); }
    Ref<::Transform> GetBackBtnTransform() const { return &_backBtn->Transform(); }
    Ref<::Transform> GetOpenPacksBtnTransform() const { return &_packOpenBtn->Transform(); }
    Ref<::Transform> GetStoreBtnTransform() const { return &_storeBtn->Transform(); }
    Ref<::Transform> GetMenuPlayBtnTransform() const { return &_playBtn->Transform(); }
    // Unlike the buttons above, this target changes with the layout, so ask again after the list
    // has been folded or unfolded.
    Ref<::Transform> GetDailyQuestsTransform() const;

private:
    void Created() override;
    void EachFrame() override;
    void ListenToButtons();
    void HideProgressOnSquareScreens();
    void AddGamepadComponents();
    // Both texts are only logged; the reaction is the same for every notice.
    void HandleOnPackagesRefresh(const std::string& type, const std::string& data);

    void UpdateSquareAspectSpecificUi();
    void HandleOnProfileProgressToggle();
    void UpdateQuestList();
    void HandleOnPromoPanelClick(PromoPanelWidget::PromoType promoType, const std::string& itemKey);

    Ref<Button> _backBtn, _friendsBtn, _optionsBtn, _helpBtn, _alertBtn, _packOpenBtn, _profileBtn, _deckBtn, _playBtn,
        _storeBtn, _ticketsBtn;
    Ref<CurrencyWidget> _currencyWidget;
    Ref<ProfileProgressWidget> _profileProgressWidget;
    Ref<QuestList> _questList;
    Ref<SceneObject> _background;
    Ref<SceneObject> _promoPanelParent;
    Ref<TargetedSaleWidget> _targetedSaleWidget;
    std::vector<Ref<SceneObject>> _targetedSaleObjectsToHide;
    Ref<MenuEventsWidget> _eventsWidget;
    // All of these may be none.
    Ref<Button> _questsBtn, _communityBtnShow, _communityBtnHide;
    Ref<SceneObject> _backgroundLowEnd;
    Ref<SceneObject> _communityPanel;
    Ref<Toggle> _profileProgressToggle;

    MainMenuStyle _mainMenuStyle = MainMenuStyle::FULL;
    // 0 stands for "not given" and selects the usual offset, so an offset of exactly 0 can't be
    // requested.
    float _rightSideBtnsOffset = 0;
    // Starts unfolded, which suits wide screens; Created sets it to false on a square screen with
    // a toggle.
    bool _profileProgressActive = true;
};
