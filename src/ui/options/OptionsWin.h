#pragma once

#include <vector>

#include "engine/Asset.h"
#include "engine/SceneObject.h"
#include "engine/device/Browser.h"
#include "engine/motion/Tween.h"
#include "ui/WebPages.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/UiInputController.h"

class QuorrinWindow;

// The menu in the game: a list of options that the caller chooses, and a page with legal and other information.
class OptionsWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(OptionsWin, Component)

public:
    using Option = OptionsData::Option;

    Event<Option> OnOption;
    Event<> OnClose;
    // The player pressed Escape; the window may stay.
    Event<> OnRequestClose;

    void SetOptions(std::vector<Option> options);
    const std::vector<Option>& GetOptions() const { return _options; }

    void HandleOnCloseClick() { OnClose(); }
    // Turns to the page with legal and other information, and back.
    void HandleOnInfoClick();
    void HandleOnQuorrinWinCancel(UiEvent& event);
    bool HandleEscape() override;

    void HandleSiteClicked() { Browser::Open(WebPages::Get().Site); }
    void HandleFacebookClicked() { Browser::Open(WebPages::Get().Facebook); }
    void HandleTwitterClicked() { Browser::Open(WebPages::Get().Twitter); }
    void HandleInstagramClicked() { Browser::Open(WebPages::Get().Instagram); }

private:
    void Created() override;

    void ShowVersion();
    void MarkPage();
    void CreateOptions(const std::vector<Option>& options);
    Ref<SceneObject> CreateOption(Option option, const Ref<SceneObject>& parent);
    const Ref<SceneObject>& OriginalOf(Option option) const;
    void LinkNavigation(const std::vector<Ref<Selectable>>& controls, bool hasSocials);
    Ref<SceneObject> RowForNextBoard();
    void HangTitle(float height);
    void FitOnScreen();
    void SwingIn();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _layoutGroup;
    Ref<SceneObject> _cloneBtn;
    Ref<SceneObject> _cloneRedBtn;
    Ref<SceneObject> _cloneDivider;
    Ref<SceneObject> _cloneEmptyDivider;
    Ref<SceneObject> _cloneLanguageDropdown;
    Ref<Button> _closeBtn;
    Ref<Button> _closeBgBtn;
    Ref<Button> _infoBtn;
    Ref<Button> _linkBtn;
    Ref<Button> _leftMostSocialBtn;
    Ref<Button> _twitterBtn;
    Ref<Button> _instagramBtn;
    Ref<SceneObject> _infoIcon;
    Ref<SceneObject> _backIcon;
    Ref<TextField> _versionLbl;
    // Below the list: the way to the other page.
    Ref<SceneObject> _foot;
    Ref<::Transform> _sign;
    Ref<Rectangle> _post;
    Ref<SceneObject> _cloneRow;
    float _lowHeight = 66;
    float _gap = 30;
    float _lowGap = 14;
    bool _pairsLongLists = false;
    Ref<Rectangle> _title;
    float _largeTitle = 128;
    float _lowTitle = 96;
    std::vector<Ref<SceneObject>> _socials;
    // By option.
    std::vector<Asset<Sprite>> _icons;

    bool _isInfo = false;
    std::vector<Option> _options;
    // What hangs from the sign now.
    std::vector<Ref<SceneObject>> _boards;
    Tween _swinging;
};
