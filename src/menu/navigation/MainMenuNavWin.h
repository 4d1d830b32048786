#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "menu/navigation/MainMenuNavData.h"

class LocalizeScrivenTelvo;
class MainMenuNavBar;

// The name of the place where the player is.
class MainMenuNavTitle : public Component {
    DESCRIBED(MainMenuNavTitle, Component)

public:
    void SetData(const std::string& titleLocKey, const Asset<Sprite>& sprite, bool isVisible);
    void UpdateUi();

private:
    void Enabled() override { UpdateUi(); }

    Ref<LocalizeScrivenTelvo> _titleLbl;
    // May be none.
    Ref<Image> _icon;

    bool _isDataSet = false;
    bool _isDirty = true;
    std::string _titleLocKey;
    Asset<Sprite> _sprite;
    bool _isVisible = false;
};

// Step through the tabs.
class MainMenuNavArrows : public Component {
    DESCRIBED(MainMenuNavArrows, Component)

public:
    // -1 for the left one, 1 for the right one.
    Event<int> OnArrowClicked;

    void SetData(const Ptr<MainMenuNavData::NavigableList>& navigableList, bool forceNavHidden);
    void UpdateUi();

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }

    Ref<Button> _leftBtn;
    Ref<Button> _rightBtn;

    bool _hasData = false;
    Ptr<MainMenuNavData::NavigableList> _navigableList;
    bool _forceNavHidden = false;
};

// Back button, title and tabs, as the navigation manager wants them.
class MainMenuNavWin : public Component {
    DESCRIBED(MainMenuNavWin, Component)

public:
    using NavId = MainMenuNavData::Id;

    NESTED_ENUM(MainMenuNavWinStyle, int32_t, HIDE_NONE, HIDE_BACK, HIDE_TITLE, HIDE_NAV_BARS, HIDE_BACK_AND_TITLE,
                HIDE_BACK_AND_NAV_BARS, HIDE_TITLE_AND_NAV_BARS, HIDE_ALL);
    static bool ShowsBack(MainMenuNavWinStyle style) { return WithoutBack(style) != style; }
    static MainMenuNavWinStyle WithoutBack(MainMenuNavWinStyle style);

    Event<NavId> OnMajorNavChange;
    Event<NavId> OnMinorNavChange;
    Event<int> OnArrowClicked;
    Event<> OnBack;

    struct Place {
        Ptr<MainMenuNavData::NavigableList> MajorList;
        NavId MajorId = NavId::Invalid;
        Ptr<MainMenuNavData::NavigableList> MinorList;
        NavId MinorId = NavId::Invalid;
        MainMenuNavWinStyle Style = MainMenuNavWinStyle::HIDE_NONE;
        std::vector<NavId> NonInteractableTabs;
    };
    void SetData(const Place& place);
    void UpdateUi();

    Ref<::Transform> GetMajorNavTabTransform(NavId id) const;
    Ref<::Transform> GetMinorNavTabTransform(NavId id) const;
    Ref<::Transform> GetBackBtnTransform() const;
    void SetBackBtnInteractable(bool isInteractable);

private:
    void Created() override;
    void Enabled() override { UpdateUi(); }

    Ref<Button> _backBtn;
    Ref<SceneObject> _roomOfWindowsButton;
    Ref<MainMenuNavTitle> _title;
    // Shown on the first page in place of a title.
    Ref<SceneObject> _gameName;
    // Stays empty: buttons lead to the places of the top level.
    Ref<MainMenuNavBar> _majorBar;
    Ref<MainMenuNavBar> _minorBar;
    Ref<MainMenuNavArrows> _arrows;

    bool _hasData = false;
};
