#pragma once

#include <vector>

#include "engine/Asset.h"
#include "engine/SceneObject.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/UiInputController.h"

class Button;
class LocalizeScrivenTelvo;
class QuorrinWindow;
class Selectable;
class Sprite;
class TextField;
class UiEvent;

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
    void HandleOnInfoClick();
    void HandleOnQuorrinWinCancel(UiEvent& event);
    bool HandleEscape() override;

    void HandleSiteClicked();
    void HandleFacebookClicked();
    void HandleTwitterClicked();
    void HandleInstagramClicked();

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void ShowVersion();
    void CreateOptions(const std::vector<Option>& options);
    static bool IsOffered(Option option);
    Ref<SceneObject> CreateOption(Option option);
    const Ref<SceneObject>& OriginalOf(Option option) const;
    void LinkNavigation(const std::vector<Ref<Selectable>>& controls, bool hasSocials);
    bool IsOwnPart(const Ref<SceneObject>& child) const;

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<SceneObject> _layoutGroup;
    Ref<SceneObject> _cloneBtn;
    Ref<SceneObject> _cloneRedBtn;
    Ref<SceneObject> _clonePrimaryBtn;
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
    std::vector<Ref<SceneObject>> _socials;
    // By option.
    std::vector<Asset<Sprite>> _icons;

    bool _isInfo = false;
    std::vector<Option> _options;
};
