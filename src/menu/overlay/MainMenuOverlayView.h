#pragma once

#include <vector>

#include "engine/Component.h"

class CurrencyWidget;
class MainMenuCornerButton;
class MenuNewsWidget;
class QuestDock;
class RectTransformPositionSwapper;

// The bars around all menus: what the player owns, and the ways to collection, quests, news, profile, friends and
// options.
class MainMenuOverlayView : public Component {
    DESCRIBED(MainMenuOverlayView, Component)

public:
    NESTED_ENUM(MainMenuOverlayStyle, int32_t, FULL, MINIMAL, NONE, MINIMAL_NO_BARS, CARDS_COLLECTION,
                CARDS_DECK_EDITOR, ARENA_DRAFT, STORE, STORE_TUTORIAL, PACK_OPEN_TUTORIAL);

    Event<const PointerEvent&> OnBackground;
    Event<> OnFriends;
    Event<> OnOptions;
    Event<> OnPackOpen;
    Event<> OnCollection;
    Event<> OnNews;
    Event<> OnQuests;
    Event<> OnProfile;
    Event<> OnTickets;
    Event<> OnHelp;

    void UpdateUi(MainMenuOverlayStyle style);
    void UpdateMainMenuStyleUi(MainMenuOverlayStyle style);
    void PutBarsBehindScreen(bool isBehind);
    void UpdatePackCountText();
    void SetBtnsInteractable(bool interactable);
    void SetCurrencyBtnsInteractable(bool interactable);
    // Whether the profile is the current screen. Raises OnProfile when that lights its button.
    void SetProfileToggleValue(bool isOn);

    // --- News and quests, which pop out of their buttons ---

    void SetNewsWidgetVisibility(bool isVisible);
    void SetQuestListVisibility(bool isVisible);
    void SetBackgroundVisibility(bool isVisible);
    void HideAllWidgetUi();
    // Closes news and quests after a press on the background. The press also reaches the bars behind it.
    void CloseWidgetsBy(const PointerEvent& press);
    bool IsWidgetAnimating() const { return _isWidgetAnimating; }
    bool IsNewsWidgetVisible() const;
    bool IsQuestListVisible() const;
    // Visible, and not fading out.
    bool IsQuestListOpen() const;
    bool IsNewsBtnVisible() const;
    bool IsQuestBtnVisible() const;
    QuestDock& Quests() const { return *_questList; }
    void MoveWidgetsTo(SceneObject& root);
    // What is seen of open news and quests: the background behind them, which goes first when they close.
    Ref<SceneObject> FaceOfWidgets() const;

    Ref<::Transform> GetOpenPacksBtnTransform() const;
    Ref<::Transform> GetTicketsBtnTransform() const;
    Ref<::Transform> GetDailyQuestTransform() const;

private:
    void Created() override;
    void EachFrame() override;
    void LateFrame() override;
    void MakeRoomForWideDeck();
    void ShowButtons(bool isFullSet);
    void UpdateNewCardCount();
    void SetWidgetVisibility(SceneObject& widget, Toggle& button, bool isVisible);
    Ref<SceneObject> FindOnBars(const PointerEvent& press) const;
    void HandleWidgetToggled(Toggle& button, const Event<>& event);

    Ref<MenuNewsWidget> _newsWidget;
    Ref<QuestDock> _questList;
    Ref<Button> _widgetsBackgroundBtn;
    Ref<CurrencyWidget> _currencyWidget;
    Ref<SceneObject> _packsContainer;
    Ref<SceneObject> _soulstoneContainer;
    Ref<SceneObject> _goldContainer;
    Ref<SceneObject> _ticketsContainer;
    Ref<Button> _packOpenBtn;
    Ref<Label> _packOpenCountLbl;
    Ref<Button> _ticketsBtn;
    Ref<Button> _optionsBtn;
    Ref<Button> _friendsBtn;
    Ref<Button> _helpBtn;
    Ref<Button> _collectionBtn;
    Ref<SceneObject> _deckNewCardCount;
    Ref<Toggle> _newsBtn;
    Ref<Toggle> _questsBtn;
    Ref<Toggle> _profileBtn;
    Ref<SceneObject> _topBarBg;
    Ref<SceneObject> _bottomBarBg;
    Ref<SceneObject> _barsBehindScreen;
    std::vector<Ref<RectTransformPositionSwapper>> _rightSidePositionSwappers;
    std::vector<Ref<MainMenuCornerButton>> _cornerBtns;

    bool _isBesideWideDeck = false;
    bool _isInProfile = false;
    bool _isWidgetAnimating = false;
};
