/*
 * Builds the options menu as a sign with boards hanging from it, and reports the player's choice
 * through events instead of acting on it. Both the list given by the caller and the information
 * page go through CreateOptions, which throws the old boards away, copies new ones from templates,
 * links them for keyboard and gamepad, fits the sign to the screen and lets it swing. The caller's
 * list is kept while the information page shows, so that turning back can rebuild it. The flag for
 * the current page has to be set before CreateOptions runs, since the icons, the tooltip and the
 * version text follow it.
 */
#include "ui/options/OptionsWin.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/TextField.h"
#include "engine/ui/VerticalGroup.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/neighbours/RunningMatch.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(OptionsWin, _quorrinWindow, _layoutGroup, _cloneBtn, _cloneRedBtn, _cloneDivider, _cloneEmptyDivider,
         _cloneLanguageDropdown, _closeBtn, _closeBgBtn, _infoBtn, _linkBtn, _leftMostSocialBtn, _twitterBtn,
         _instagramBtn, _infoIcon, _backIcon, _versionLbl, _foot, _sign, _post, _cloneRow, _lowHeight, _gap, _lowGap,
         _pairsLongLists, _title, _largeTitle, _lowTitle, _socials, _icons);

// The boards of a longer list are lower and hang closer together.
static constexpr int MostLargeBoards = 6;

// The whole id signs this device on without a password.
static std::string ShortDeviceId() {
    // An id of fewer than eight characters is shown whole, since substr stops at the end of the
    // string.
    constexpr size_t ShownCharacters = 8;
    return OrvoAuthUtilities::GetDeviceId().substr(0, ShownCharacters);
}

// Replaces the whole navigation of the control, so directions other than up and down lead nowhere.
static void Link(const Ref<Selectable>& control, Ref<Selectable> up, Ref<Selectable> down) {
    control->SetNavigation({.Mode = NavigationMode::Explicit, .Up = up, .Down = down});
}

// Some options are for players at home, though not all legal texts, and some lead to pages that may not exist.
static bool IsOffered(OptionsData::Option option) {
    using enum OptionsData::Option;
    const bool isAtHome = !SettingsManager::Instance()->DemoMode();
    switch (option) {
        case Forum:
            return isAtHome && !WebPages::Get().Forum.empty();
        case Eula:
        case Privacy:
            return isAtHome;
        case ShortPrivacy:
            return !WebPages::Get().ShortPrivacy.empty();
        case Socials:
            return !WebPages::Get().Site.empty();
        default:
            return true;
    }
}

// Tells what counts towards the length of a list. The language dropdown counts as a board although
// it is no button; dividers and the social links do not.
static bool IsBoard(OptionsData::Option option) {
    using enum OptionsData::Option;
    return IsOffered(option) && option != Socials && option != Divider && option != EmptyDivider;
}

void OptionsWin::Created() {
    _closeBtn->OnClick.Add(this, &OptionsWin::HandleOnCloseClick);
    _closeBgBtn->OnClick.Add(this, &OptionsWin::HandleOnCloseClick);
    _infoBtn->OnClick.Add(this, &OptionsWin::HandleOnInfoClick);
    _linkBtn->OnClick.Add(this, &OptionsWin::HandleSiteClicked);
    _leftMostSocialBtn->OnClick.Add(this, &OptionsWin::HandleFacebookClicked);
    _twitterBtn->OnClick.Add(this, &OptionsWin::HandleTwitterClicked);
    _instagramBtn->OnClick.Add(this, &OptionsWin::HandleInstagramClicked);
    // A link without an address is hidden. LinkNavigation later reads from the first of these
    // buttons whether it can lead there.
    _leftMostSocialBtn->Object().SetActive(!WebPages::Get().Facebook.empty());
    _twitterBtn->Object().SetActive(!WebPages::Get().Twitter.empty());
    _instagramBtn->Object().SetActive(!WebPages::Get().Instagram.empty());
    _quorrinWindow->CancelHandler = [this](UiEvent& event) { HandleOnQuorrinWinCancel(event); };
    WinManager::Instance()->OnResize.Add(this, &OptionsWin::FitOnScreen);
    ShowVersion();
}

void OptionsWin::ShowVersion() {
    std::string version = SettingsManager::Instance()->GetVersionString();
    std::string gameserver = RunningMatch::Get().CurrentGameserverVersion();
    if (ServicesManager::AllowTP() && !gameserver.empty())
        version = Format("{0}\nGameserver: {1}", version, gameserver);
    auto services = ServicesManager::Instance();
    std::string ouid = services && services->AuthData() ? services->AuthData()->ouid : "";
    _versionLbl->SetText(Format("{0}\nOUID:{1}\nDID:{2}", version, ouid, ShortDeviceId()));
    // Stays hidden until MarkPage shows it on the information page.
    _versionLbl->Object().SetActive(false);
}

// --- The list ---

void OptionsWin::SetOptions(std::vector<Option> options) {
    // A new list always opens on the first page, even if the information page was showing.
    _isInfo = false;
    _options = std::move(options);
    CreateOptions(_options);
}

void OptionsWin::MarkPage() {
    _infoBtn->Object().SetActive(true);
    _infoIcon->SetActive(!_isInfo);
    _backIcon->SetActive(_isInfo);
    _infoBtn->GetComponent<TooltipTrigger>()->SetLocKeys({_isInfo ? "options.title" : "options.info.about"});
    _versionLbl->Object().SetActive(_isInfo);
}

void OptionsWin::CreateOptions(const std::vector<Option>& options) {
    MarkPage();
    // The list of boards is emptied before the new ones are made: RowForNextBoard looks at its
    // last entry and would otherwise fill a row that is being destroyed.
    for (const Ref<SceneObject>& board : std::exchange(_boards, {}))
        SceneObject::Destroy(board);

    // Only what is really offered counts. Settings, Forum, Glossary, Language, Exit and Logout
    // make six boards, which still hang large; a seventh, such as the resignation from an arena,
    // makes the list long. A long list is either paired or low, never both.
    const bool isLong = std::ranges::count_if(options, IsBoard) > MostLargeBoards;
    const bool isPaired = isLong && _pairsLongLists, isLow = isLong && !isPaired;
    std::vector<Ref<Selectable>> controls;
    for (Option option : options) {
        if (!IsOffered(option) || option == Option::Socials)
            continue;
        Ref<SceneObject> created = CreateOption(option, isPaired ? RowForNextBoard() : _layoutGroup);
        // Dividers keep their own height; only boards are lowered.
        if (isLow && IsBoard(option))
            created->GetComponent<LayoutElement>()->SetPreferredHeight(_lowHeight);
        // Controls are gathered in the order in which they are shown, which LinkNavigation relies
        // on. What holds no Selectable is skipped there.
        if (auto control = created->GetComponentInChildren<Selectable>())
            controls.push_back(control);
    }
    // The spacing has to be set before HangTitle, which reads it back to place the list.
    _layoutGroup->GetComponent<VerticalGroup>()->SetSpacing(isLow ? _lowGap : _gap);
    HangTitle(isLow ? _lowTitle : _largeTitle);
    bool hasSocials = IsOffered(Option::Socials) && std::ranges::find(options, Option::Socials) != options.end();
    // The new boards were added behind the social links and the foot, so these are moved to the
    // end again: first the links in their order, then the foot below them.
    for (const Ref<SceneObject>& social : _socials) {
        social->SetAsLastSibling();
        social->SetActive(hasSocials);
    }
    _foot->SetAsLastSibling();

    LinkNavigation(controls, hasSocials);
    Ref<Selectable> first = controls.empty() ? _closeBtn : controls.front();
    _quorrinWindow->SelectAsDefault(&first->Object());
    AnimationUtils::PlayFadeInAnimation(*_layoutGroup);
    FitOnScreen();
    SwingIn();
}

// On a phone, the boards of a long list hang in pairs.
Ref<SceneObject> OptionsWin::RowForNextBoard() {
    // A row is full once it has two children, so five boards give rows of two, two and one. The
    // rows themselves are kept as boards, and they swing and are destroyed with what they hold.
    if (_boards.empty() || _boards.back()->ChildCount() > 1) {
        _boards.push_back(SceneObject::Copy(*_cloneRow, _layoutGroup.Get()));
        _boards.back()->SetActive(true);
    }
    return _boards.back();
}

// The list hangs from the title.
void OptionsWin::HangTitle(float height) {
    _title->SetSize(Axis::Vertical, height);
    const float gap = _layoutGroup->GetComponent<VerticalGroup>()->Spacing();
    // Vertical positions go down into the negative. With the title at 0, a height of 128 and a gap
    // of 30, the list starts at -158; with 96 and 14 it starts at -110.
    _layoutGroup->GetComponent<Rectangle>()->SetAnchoredPosition({0, _title->AnchoredPosition().y - height - gap});
}

void OptionsWin::FitOnScreen() {
    constexpr float Margin = 16;
    auto list = _layoutGroup->GetComponent<Rectangle>();
    // Without this the size below would still be that of the list before its boards changed.
    Layout::RebuildNow(*list);
    // The position of the list is negative, so subtracting it adds the space that the title takes.
    // A list 826 high at -158 needs 826 + 158 + 16 = 1000; on a screen 800 high the scale is 0.8.
    // The sign is never enlarged, as the scale stops at 1.
    const float height = list->Size().y - list->AnchoredPosition().y + Margin;
    const float room = GetComponent<Rectangle>()->Size().y;
    const float scale = std::min(1.f, room / height);
    _sign->SetLocalScale({scale, scale, 1});
    // It stands on the lower edge of the screen, which hides a part of its foot.
    constexpr float HiddenFoot = 200;
    // Dividing by the scale makes up for the shrinking of the sign: 800 / 0.8 is 1000, which
    // covers the full 800 again once scaled.
    _post->SetSize(Axis::Vertical, room / scale + HiddenFoot);
}

// Boards hang from each other, so each swings a little later and farther than the one above.
void OptionsWin::SwingIn() {
    constexpr float Seconds = 0.7f, Later = 0.06f;
    auto swing = [this](float time) {
        float angle = 0;
        for (size_t i = 0; i < _boards.size(); i++) {
            // The first board starts after 0.06 seconds, the third after 0.18; until then each
            // holds its starting angle.
            const float own = std::max(0.f, time - Later * static_cast<float>(i + 1));
            // The angle adds up down the list: at time 0 the boards are turned by 1.4, 2.8, 4.2
            // degrees and so on. Each share dies away as it swings, and from 0.7 seconds on it is
            // exactly 0, so that all boards end up straight.
            angle += time < Seconds ? -1.4f * std::exp(-5 * own) * std::cos(13 * own) : 0;
            _boards[i]->Transform().SetLocalRotation(Quaternion::Euler({0, 0, -angle}));
        }
    };
    // Sets the starting angles at once, so the boards need not wait for the tween to be turned.
    // The earlier tween is stopped because it would turn the same boards.
    swing(0);
    _swinging.Stop();
    _swinging = Tween::Value(*this, Seconds, swing, {.Seconds = Seconds});
}

Ref<SceneObject> OptionsWin::CreateOption(Option option, const Ref<SceneObject>& parent) {
    auto copy = [&](const Ref<SceneObject>& original) {
        Ref<SceneObject> created = SceneObject::Copy(*original, parent.Get());
        created->SetActive(true);
        // A board inside a row is not recorded, since its row already is; recording both would
        // destroy and turn it twice.
        if (parent == _layoutGroup)
            _boards.push_back(created);
        return created;
    };
    if (option == Option::Divider)
        return copy(_cloneDivider);
    if (option == Option::EmptyDivider)
        return copy(_cloneEmptyDivider);
    if (option == Option::Language)
        return copy(_cloneLanguageDropdown);

    Ref<SceneObject> created = copy(OriginalOf(option));
    created->SetName(ToString(option));
    created->GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)->SetKey(OptionsData::KeyOf(option));
    // The icons are indexed by the number of the option, so each option that becomes a button
    // needs its entry there.
    created->FindChild("Medal/Icon")->GetComponent<Image>()->SetSprite(_icons[static_cast<size_t>(option)]);
    created->GetComponent<Button>()->OnClick.Add(this, [this, option] { OnOption(option); });
    return created;
}

const Ref<SceneObject>& OptionsWin::OriginalOf(Option option) const {
    return option == Option::Retry ? _cloneRedBtn : _cloneBtn;
}

// Makes one chain from top to bottom: close button, controls, site link if shown, other social
// links if shown, info button. An empty list is bridged by letting the close button lead straight
// to what follows. A single control has the close button above it and the link or info button
// below.
void OptionsWin::LinkNavigation(const std::vector<Ref<Selectable>>& controls, bool hasSocials) {
    Ref<Selectable> afterControls = hasSocials ? _linkBtn : _infoBtn;
    Ref<Selectable> first = controls.empty() ? afterControls : controls.front();
    Ref<Selectable> last = controls.empty() ? Ref<Selectable>(_closeBtn) : controls.back();
    _closeBtn->SetNavigation({.Mode = NavigationMode::Explicit, .Down = first, .Left = first});
    for (size_t i = 0; i < controls.size(); i++)
        Link(controls[i], i == 0 ? Ref<Selectable>(_closeBtn) : controls[i - 1],
             i + 1 == controls.size() ? afterControls : controls[i + 1]);
    if (!hasSocials) {
        Link(_infoBtn, last, {});
        return;
    }
    bool hasMore = _leftMostSocialBtn->Object().IsActive();
    Link(_linkBtn, last, hasMore ? _leftMostSocialBtn : _infoBtn);
    Link(_infoBtn, hasMore ? _leftMostSocialBtn : _linkBtn, {});
}

// --- Its pages ---

void OptionsWin::HandleOnInfoClick() {
    _isInfo = !_isInfo;
    // Goes past SetOptions on purpose, which would overwrite the caller's list and reset the page.
    CreateOptions(_isInfo ? OptionsData::InfoOptions() : _options);
}

void OptionsWin::HandleOnQuorrinWinCancel(UiEvent& event) {
    // The event is used up only if Escape did something here; otherwise it is left for others.
    if (HandleEscape())
        event.Use();
}

// On the information page Escape only turns back, so a second press is needed to ask for closing.
// Without a listener for that request nothing happens, and the result says so.
bool OptionsWin::HandleEscape() {
    if (_isInfo) {
        HandleOnInfoClick();
        return true;
    }
    if (!OnRequestClose.HasHandlers())
        return false;
    OnRequestClose();
    return true;
}
