/*
 * Runs one reusable dialog that shows either a generic message with texts, picture and buttons, or
 * a content object handed in by the caller. Both ways set the same buttons and flags and go
 * through SetActiveContentContainer, which picks the container and sizes the frame. Presses,
 * background clicks, cancel and Escape end in Hide or in a button's action. Hide starts the out
 * animation, and HandleHidden then runs the queued actions, tells WinManager and resets the flags,
 * so an action normally runs after the dialog has gone.
 */
#include "ui/windows/UIPopupWindow.h"

#include <algorithm>

#include "assets/AssetCatalog.h"
#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "engine/ui/VerticalGroup.h"
#include "ui/ExtensionMethods.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/StillHands.h"
#include "ui/windows/EngineBugBypass.h"
#include "ui/windows/MobileUiSizer.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(PopupTextColours, Heading, Text);
DESCRIBE(PopupSizerOverrideSettings, _usePopupSizerSettings, _genericPopupElementSize, _bringsFrame, _offset);
DESCRIBE(UIPopupWindow, _quorrinWindow, _stillHands, _titleText, _genericTopBodyText, _genericBodyText, _frame,
         _titleBackground, _pictureRoom, _risingPicture, _genericImage, _figuresAbove, _paper, _titleBelowPicture,
         _onWood, _onPaper, _progressContainer, _progressImage, _buttonClose, _buttonConfirm, _buttonTextConfirm,
         _buttonSubTextConfirm, _buttonCancel, _buttonTextCancel, _buttonSubTextCancel, _window, _contentContainer,
         _loadedContentContainer, _genericContentContainer, _background, _secretLabel);

namespace {

constexpr const char* OpenEventName_ = "ui_modal_open";
constexpr const char* CloseEventName_ = "ui_modal_close";

// By GenericImageType; the first two have none.
constexpr const char* PicturePaths[] = {
    "",
    "",
    "ContentPack000/Images/PopupWindow/concede-image-3",
    "ContentPack009/Images/PopupWindow/DeleteDeck",
    "ContentPack009/Images/PopupWindow/DownloadRequired",
    "ContentPack009/Images/PopupWindow/ExitGame",
    "ContentPack009/Images/PopupWindow/FinishDeck",
    "ContentPack009/Images/PopupWindow/InvalidDeck",
    "ContentPack009/Images/PopupWindow/ReplaceQuest",
    "ContentPack009/Images/PopupWindow/ResignFromArena",
    "ContentPack009/Images/PopupWindow/SomethingWentWrong",
    "ContentPack009/Images/PopupWindow/YouHaveAReward",
    "ContentPack011/Images/PopupWindow/Pelloran",
};

template <class T>
void SetActive(const Ref<T>& part, bool isActive) {
    part->Object().SetActive(isActive);
}

// The label may be missing, and the text is then dropped. An empty text hides the label and leaves
// its old words in it.
void ShowOptionalText(const Ref<Label>& label, const std::string& text) {
    if (!label)
        return;
    SetActive(label, !text.empty());
    if (!text.empty())
        label->SetText(text);
}

}  // namespace

void UIPopupWindow::Created() {
    // The scene's own sprites and title height must be read before SetImage and FollowPicture
    // overwrite them. The sprites serve later as the picture for want of another, the height as
    // the title's place when it does not stand below a picture.
    _defaultScene = {_genericImage->Sprite(), _figuresAbove->Sprite()};
    _titleAboveWindow = TitlePlace().AnchoredPosition().y;
    // Selected for each message, and for content that names no selectable of its own.
    _fallbackDefaultSelectable = _quorrinWindow->DefaultSelectable();
    _buttonClose->OnClick.Add(this, &UIPopupWindow::Hide);
    _buttonConfirm->OnClick.Add(this, &UIPopupWindow::HandleConfirmPressed);
    _buttonCancel->OnClick.Add(this, &UIPopupWindow::HandleCancelPressed);
    _background->OnClick.Add(this, &UIPopupWindow::HandleBackgroundPressed);
    _quorrinWindow->SubmitHandler = [this](UiEvent& event) { HandleSubmit(event); };
    _quorrinWindow->CancelHandler = [this](UiEvent& event) { HandleCancel(event); };
}

void UIPopupWindow::Enabled() {
    AudioPlaybackManager::PlayGenericEvent(OpenEventName_);
}

// --- Showing it ---

void UIPopupWindow::Show(const Message& message) {
    // The last Hide has left the buttons without interaction, so each opening switches them on
    // again.
    SetButtonsInteractable(true);
    AnimationUtils::PlayStandardInAnimation(Object());
    WinManager::Instance()->SetWindowAsLastSibling(Object());

    SetTitleText(message.TitleText);
    SetTopBodyText(message.TopBodyText);
    SetBodyText(message.BodyText);
    // Must come before the image is chosen: SetProgress may have left the room off, and
    // SetGenericImage switches it off again where there is no picture.
    SetPictureActive(true);
    if (message.ImageResourcePath.empty())
        SetGenericImage(message.ImageType);
    else
        RequestImage(message.ImageResourcePath, "");

    if (!message.ConfirmBtnText.empty())
        SetConfirmButtonText(message.ConfirmBtnText);
    if (!message.CancelBtnText.empty())
        SetCancelButtonText(message.CancelBtnText);
    SetActive(_buttonConfirm, !message.ConfirmBtnText.empty());
    SetActive(_buttonCancel, !message.CancelBtnText.empty());
    SetActive(_buttonClose, message.ShowCloseBtn);
    _clickingBackgroundTriggersHide = message.ClickingBackgroundTriggersHide;
    _escapeCancels = message.EscapeCancels;
    AwaitStillHands(message.AwaitsStillHands, message.AwaitsLonger);
    // What Escape may press costs nothing.
    _buttonCancel->GetComponent<StillHands>()->SetEnabled(message.AwaitsStillHands && message.CancelCallback &&
                                                          !message.EscapeCancels);
    _cancelOnlyCloses = message.CancelOnlyCloses;
    // Assigned even when empty, so that the new buttons do not keep an action of an earlier
    // message.
    _onConfirmCallback = message.ConfirmCallback;
    _onCancelCallback = message.CancelCallback;
    _onHideCallback = message.HideCallback;

    // Progress, sub texts and bottom padding are not part of a message, so what an earlier use has
    // left is undone here. A caller who wants them must set them after Show.
    _progressContainer->SetActive(false);
    SetButtonSubTexts("", "");
    RestoreBottomPadding();
    SetActiveContentContainer(nullptr);
    _quorrinWindow->SelectAsDefault(_fallbackDefaultSelectable);
}

// Sets _stillHands and, for both buttons, the length of the wait. Whether the cancel button waits
// at all is decided by the callers after this call.
void UIPopupWindow::AwaitStillHands(bool areAwaited, bool awaitsLonger) {
    _stillHands->SetEnabled(areAwaited);
    for (const Ref<Button>& button : {_buttonConfirm, _buttonCancel})
        button->GetComponent<StillHands>()->SetAwaitsLonger(awaitsLonger);
}

// Put to sleep at once; UpdateContent wakes the one object that is to be seen.
void UIPopupWindow::AddChildContent(SceneObject& childContent) {
    childContent.SetParent(&_loadedContentContainer->Object(), Placement::KeepLocal);
    childContent.SetActive(false);
}

// content.Object must be set. The callbacks are not touched here: the last closing has emptied
// them, so they hold only what has been set since.
void UIPopupWindow::Show(const Content& content) {
    AddChildContent(*content.Object);
    SetButtonsInteractable(true);
    AnimationUtils::PlayStandardInAnimation(Object());
    UpdateContent(content);
}

void UIPopupWindow::ShowFadeInOnly(const Content& content) {
    AddChildContent(*content.Object);
    SetButtonsInteractable(true);
    AnimationUtils::PlayFadeInAnimation(Object());
    UpdateContent(content);
}

void UIPopupWindow::UpdateContent(const Content& content) {
    // Content of earlier calls may still be a child here, so all but the wanted object are
    // switched off. If content.Object is not among the children, none stays active and the choice
    // of container does not change.
    for (const Ref<SceneObject>& child : _loadedContentContainer->Object().Children()) {
        child->SetActive(child == content.Object);
        if (child == content.Object)
            SetActiveContentContainer(child);
    }
    SetActive(_buttonClose, content.ShowCloseBtn);
    SetActive(_buttonConfirm, content.ShowConfirmBtn);
    SetActive(_buttonCancel, content.ShowCancelBtn);
    _clickingBackgroundTriggersHide = content.ClickingBackgroundTriggersHide;
    _escapeCancels = content.EscapeCancels;
    AwaitStillHands(content.AwaitsStillHands, content.AwaitsLonger);
    // Switches off what an earlier message may have switched on: with content, the cancel button
    // does not wait.
    _buttonCancel->GetComponent<StillHands>()->SetEnabled(false);
    _quorrinWindow->SelectAsDefault(content.DefaultSelectable ? content.DefaultSelectable : _fallbackDefaultSelectable);
}

// Null picks the generic container, an object the loaded one. Frame, offset and sizes are set anew
// on each call, so nothing of the last content's settings remains.
void UIPopupWindow::SetActiveContentContainer(const Ref<SceneObject>& visibleLoadedContent) {
    SetActive(_loadedContentContainer, static_cast<bool>(visibleLoadedContent));
    SetActive(_genericContentContainer, !visibleLoadedContent);
    // Only after the containers have been switched, since it asks whether the generic one is
    // active.
    FollowPicture();
    auto settings = visibleLoadedContent ? visibleLoadedContent->GetComponent<PopupSizerOverrideSettings>() : nullptr;
    // Content with a frame of its own has the dialog's parts turned off. Without settings they
    // stay on.
    for (const Ref<Image>& part : _frame)
        part->SetEnabled(!settings || !settings->BringsFrame());
    _offset = settings ? settings->Offset() : Vector2();

    auto frameSizer = _window->GetComponent<MobileUiSizer>();
    if (!frameSizer)
        return;
    // Also where the layout is not that of a phone: the last text may have been too long for the full size.
    frameSizer->RevertToDefaultScale();
    // Messages are always scaled anew, content only where its settings ask for it; otherwise the
    // default scale stays.
    if (!visibleLoadedContent || (settings && settings->UsePopupSizerSettings()))
        frameSizer->UpdateScale();
    // Noted after the scaling, as the upper limit for LateFrame. LateFrame may set a smaller scale
    // on the window, so the wanted one could not be read back from there.
    _frameScale = _window->LocalScale().x;

    // Zero stands for no wish: each sizer then finds its own scale. A size of 1.2 gives the
    // generic parts the scale 1.2 in width and height.
    float size = settings ? settings->GenericPopupElementsSize() : 0;
    for (const auto& sizer : _window->Object().GetComponentsInChildren<MobileUiSizer>(Inactive::Include)) {
        // The frame has been scaled above, and sizers within the loaded content are left to the
        // content.
        if (sizer == frameSizer || sizer->Object().IsOrLiesUnder(_loadedContentContainer->Object()))
            continue;
        sizer->RevertToDefaultScale();
        if (size > 0)
            sizer->Transform().SetLocalScale({size, size, 1});
        else
            sizer->UpdateScale();
    }
}

// Long texts below a picture would not fit on a phone.
void UIPopupWindow::LateFrame() {
    constexpr float Above = 84, Beside = 24;
    const Rectangle& screen = Rectangle::Of(Transform());
    // Shrinks the window until it fits with its margins, and never enlarges it beyond _frameScale.
    // On a screen 960 high, a window of 900 gets at most 960 / (900 + 168), about 0.9. One of 600
    // could have 1.25, so a _frameScale of 1 stays.
    const float scale = std::min(_frameScale, screen.Height() / (_window->Height() + 2 * Above));
    if (scale != _window->LocalScale().x)
        _window->SetLocalScale({scale, scale, 1});
    // Limits the shift to the right to the free space at the side. With a screen 1000 wide and a
    // window of 800 at scale 0.9, room is (1000 - 720) / 2 - 24 = 116, so an offset of 150 becomes
    // 116. Where there is no room the limit is 0; a negative offset passes unchanged.
    const float room = (screen.Width() - scale * _window->Width()) / 2 - Beside;
    _window->SetAnchoredPosition({std::min(_offset.x, std::max(room, 0.f)), _offset.y});
}

// --- The picture ---

void UIPopupWindow::SetGenericImage(GenericImageType type) {
    // Needed for the branches that load nothing: a picture still on its way from an earlier
    // request would replace what they set.
    _imageRequest.Stop();
    auto index = static_cast<size_t>(type);
    if (type == GenericImageType::Pelloran)
        AudioPlaybackManager::PlayFxSfxAudio("crowd_cheer", 0);
    // A type beyond the table gets the empty path, as the first two do, instead of reading past
    // the end.
    const char* path = index < std::size(PicturePaths) ? PicturePaths[index] : "";
    // The catalog may not know yet which pictures there are. The dialog then has its usual one.
    if (Ref<AssetCatalog> catalog = AssetCatalog::Instance(); catalog && catalog->Has<Sprite>(path))
        RequestImage(path, "png");
    else if (type != GenericImageType::NoImage && _defaultScene.Image)
        SetImage(_defaultScene);
    else
        SetPictureActive(false);
}

void UIPopupWindow::RequestImage(const std::string& path, const std::string& extension) {
    _imageRequest.Stop();
    // Until the picture is there, the last one must not be seen: it belongs to another question.
    SetImage({});
    // The routine is started on WinManager, not on the dialog, and is kept so that Hide or the
    // next request can stop it.
    _imageRequest = WinManager::Instance()->StartRoutine(LoadImage(path, extension));
}

// The strings are taken by value because the routine goes on after the caller's own may be gone.
// The part above is loaded first, so that a single SetImage shows both together.
Routine UIPopupWindow::LoadImage(std::string path, std::string extension) {
    const std::string above = path + "_top";
    // Else a picture without a "_top" part would appear with that of the picture before.
    _loadedAbove = nullptr;
    if (Ref<AssetCatalog> catalog = AssetCatalog::Instance(); catalog && catalog->Has(above, Sprite::StaticClass()))
        co_await UIResourceManager::RequestImageSprite(above, [this](const auto& sprite) { _loadedAbove = sprite; });
    // If the main picture does not arrive, the usual scene is shown whole, and a loaded part above
    // is not mixed into it.
    co_await UIResourceManager::RequestImageSprite(
        path, [this](const Asset<Sprite>& sprite) { SetImage(sprite ? Scene{sprite, _loadedAbove} : _defaultScene); },
        extension);
}

// A scene without an image only hides both parts; their old sprites stay in them unseen. Above
// alone may be missing, and then only the main picture is shown.
void UIPopupWindow::SetImage(const Scene& scene) {
    constexpr Vector2 BehindTheTitle = {0, -40};
    _genericImage->SetEnabled(scene.Image != nullptr);
    _figuresAbove->SetEnabled(scene.Above != nullptr);
    if (!scene.Image)
        return;
    EngineBugBypass::Image_SetSprite(*_genericImage, scene.Image);
    EngineBugBypass::Image_SetSprite(*_figuresAbove, scene.Above);
    // Each new picture slides from y = -40 to its place at zero within 0.2 seconds.
    Tween::AnchoredPosition(*_risingPicture, {}, {.From = BehindTheTitle, .Seconds = 0.2f, .Curve = Curve::EaseOut});
}

// The title, the colours and the paper depend on the picture, so the room must not be switched
// without calling FollowPicture.
void UIPopupWindow::SetPictureActive(bool isActive) {
    _pictureRoom->SetActive(isActive);
    FollowPicture();
}

Rectangle& UIPopupWindow::TitlePlace() const {
    return *_titleBackground->GetComponent<Rectangle>();
}

// Brings everything into line with the picture and the container, and can be called at any time
// after Created. The title moves below the picture only if the picture is shown and the generic
// container is active. Colours, paper and side padding depend on the picture alone: with it the
// words have 14 on each side, without it 40 and the paper behind them.
void UIPopupWindow::FollowPicture() {
    constexpr int BesideWordsOnWood = 14, BesideWordsOnPaper = 40;
    const bool isShown = _pictureRoom->IsActiveSelf();
    const bool isAboveWords = isShown && _genericContentContainer->Object().IsActiveSelf();
    TitlePlace().SetAnchoredPosition({0, isAboveWords ? _titleBelowPicture : _titleAboveWindow});
    const PopupTextColours& colours = isShown ? _onWood : _onPaper;
    _genericTopBodyText->SetColour(colours.Heading);
    _genericBodyText->SetColour(colours.Text);
    _paper->SetEnabled(!isShown);
    auto words = _paper->GetComponent<VerticalGroup>();
    // Read and written back as a whole, so that top and bottom keep their values.
    Padding around = words->Padding();
    around.Left = around.Right = isShown ? BesideWordsOnWood : BesideWordsOnPaper;
    words->SetPadding(around);
}

// --- Changing it ---

void UIPopupWindow::SetTitleText(const std::string& text) {
    // Without a title its background goes too, and the label keeps its old words unseen.
    _titleBackground->SetActive(!text.empty());
    if (!text.empty())
        _titleText->SetText(text);
}

void UIPopupWindow::SetTopBodyText(const std::string& text) {
    ShowOptionalText(_genericTopBodyText, text);
}

void UIPopupWindow::SetBodyText(const std::string& text) {
    _genericBodyText->SetText(text);
    // An empty line would still take room.
    SetActive(_genericBodyText, !text.empty());
}

void UIPopupWindow::SetConfirmButtonText(const std::string& text) {
    ExtensionMethods::SetTextParseGamepadActions(*_buttonTextConfirm, text);
}

void UIPopupWindow::SetCancelButtonText(const std::string& text) {
    ExtensionMethods::SetTextParseGamepadActions(*_buttonTextCancel, text);
}

void UIPopupWindow::SetButtonSubTexts(const std::string& confirmBtnSubText, const std::string& cancelBtnSubText) {
    ShowOptionalText(_buttonSubTextConfirm, confirmBtnSubText);
    ShowOptionalText(_buttonSubTextCancel, cancelBtnSubText);
}

void UIPopupWindow::SetSecretText(const std::string& text) {
    if (!_secretLabel)
        return;
    // Stays visible until Hide switches it off; neither Show touches it.
    SetActive(_secretLabel, true);
    _secretLabel->SetText(text);
}

void UIPopupWindow::SetConfirmButtonEnabled(bool enabled) {
    _buttonConfirm->SetEnabled(enabled);
}

void UIPopupWindow::SetConfirmBtnInteractable(bool interactable) {
    _buttonConfirm->SetInteractable(interactable);
}

// The background counts as a button here: while the dialog fades out, a click on it must not call
// Hide a second time.
void UIPopupWindow::SetButtonsInteractable(bool interactable) {
    for (const auto& button : {_buttonClose, _buttonConfirm, _buttonCancel, _background})
        button->SetInteractable(interactable);
}

// Notes the original bottom padding on its first successful call. Code that changes the padding
// must therefore get the layout from here, or the changed value would be taken for the original.
// Null if there is no window or no layout.
Ref<VerticalGroup> UIPopupWindow::FrameLayout() {
    auto layout = _window ? _window->GetComponent<VerticalGroup>() : nullptr;
    if (layout && !_defaultWindowPaddingBottom)
        _defaultWindowPaddingBottom = layout->Padding().Bottom;
    return layout;
}

void UIPopupWindow::SetWindowBottomPadding(int padding) {
    Ref<VerticalGroup> layout = FrameLayout();
    if (!layout)
        return;
    Padding all = layout->Padding();
    all.Bottom = padding;
    layout->SetPadding(all);
    Layout::RebuildNow(*_window);
}

void UIPopupWindow::RestoreBottomPadding() {
    // A layout that is not null means that the default has been noted, so the optional can be
    // read. The comparison spares a rebuild on each opening and closing where the padding has not
    // changed.
    if (Ref<VerticalGroup> layout = FrameLayout(); layout && layout->Padding().Bottom != *_defaultWindowPaddingBottom)
        SetWindowBottomPadding(*_defaultWindowPaddingBottom);
}

// --- Progress ---

void UIPopupWindow::SetProgress(float progressPercent) {
    // Takes a fraction: 0.25 fills a quarter of the bar, and 25 would be cut to 1 and fill it. The
    // picture makes way for the bar and returns with the next message.
    SetPictureActive(false);
    _progressContainer->SetActive(true);
    _progressImage->SetFillAmount(std::clamp(progressPercent, 0.0f, 1.0f));
}

void UIPopupWindow::StartProgressQuorrin(float duration, Action onEnd) {
    // Else two countdowns would write to the same bar, and both would call their action.
    StopProgressQuorrin();
    _progressCoroutine = WinManager::Instance()->StartRoutine(CountDown(duration, std::move(onEnd)));
}

Routine UIPopupWindow::CountDown(float duration, Action onEnd) {
    double start = GameTime::ExactNow();
    // The bar runs from full to empty: after 4 of 10 seconds it stands at 1 - 4 / 10 = 0.6. The
    // time is measured from the start, not summed up, so uneven frames add no error. A duration of
    // zero or less skips the loop, and with it the division, and goes straight to onEnd.
    for (double elapsed = 0; elapsed < duration; elapsed = GameTime::ExactNow() - start) {
        SetProgress(static_cast<float>(1 - elapsed / duration));
        co_await EndOfFrame();
    }
    if (onEnd)
        onEnd();
}

// --- Buttons ---

void UIPopupWindow::HandlePressed(Action action) {
    // When a press closes the dialog, its action is only queued and runs in HandleHidden, ahead of
    // the hide callback that Hide adds after it. Otherwise the action runs now and the dialog
    // stays open.
    if (_hideOnButtonPress) {
        if (action)
            _callbacksToFire.push_back(action);
        Hide();
    } else if (action) {
        action();
    }
}

void UIPopupWindow::HandleBackgroundPressed() {
    if (_clickingBackgroundTriggersHide)
        Hide();
}

void UIPopupWindow::Submit() {
    // Goes through Click, so that a submit takes the same way as a press on the button.
    if (_buttonConfirm->IsUsable() && Selection::TakesReturn(&_buttonConfirm->Object()))
        _buttonConfirm->Click();
}

void UIPopupWindow::HandleSubmit(UiEvent& event) {
    event.Use();
    Submit();
}

void UIPopupWindow::HandleCancel(UiEvent& event) {
    // Used even if nothing below applies, so that the cancel does not go on to what lies above the
    // dialog.
    event.Use();
    // The order decides: _cancelOnlyCloses closes without the cancel action even if there is a
    // cancel button. Next comes that button with its action, and a plain close is left for dialogs
    // without a usable one.
    if (_cancelOnlyCloses)
        Hide();
    else if (_buttonCancel->IsUsable())
        HandleCancelPressed();
    else if (_buttonClose->IsUsable() || (_clickingBackgroundTriggersHide && _background->IsInteractable()))
        Hide();
}

// Links only the buttons that are active now, with cancel to the left of confirm; a missing
// neighbour becomes null. Neither Show nor UpdateContent calls this, so it has to be called again
// after they have changed the buttons.
void UIPopupWindow::UpdateButtonNavigation(const Ref<Selectable>& selectUpConfirm,
                                           const Ref<Selectable>& selectUpCancel) {
    auto ifActive = [](const Ref<Button>& button) { return button->Object().IsActive() ? button : nullptr; };
    Ref<Button> confirm = ifActive(_buttonConfirm);
    Ref<Button> cancel = ifActive(_buttonCancel);
    if (cancel)
        cancel->SetNavigation({.Mode = NavigationMode::Explicit, .Up = selectUpCancel, .Right = confirm});
    if (confirm)
        confirm->SetNavigation({.Mode = NavigationMode::Explicit, .Up = selectUpConfirm, .Left = cancel});
}

Ref<Button> UIPopupWindow::GetLeftMostButton() const {
    // Cancel stands to the left of confirm, so it is asked first.
    for (const auto& button : {_buttonCancel, _buttonConfirm}) {
        if (button->Object().IsActive())
            return button;
    }
    return nullptr;
}

// --- Closing ---

bool UIPopupWindow::HasOnlyOneWayOut() const {
    // True for a message with nothing but a confirm button that does nothing except close, such as
    // the one for an unavailable service. The disconnect dialog has a confirm callback, so there
    // it is false.
    return _hideOnButtonPress && _buttonConfirm->IsUsable() && !_onConfirmCallback &&
           !_buttonCancel->Object().IsActive();
}

bool UIPopupWindow::IsNoHarmless() const {
    // Saying no is harmless if the dialog declares it so, or if the cancel button would close it
    // without running any action.
    return _escapeCancels || (_hideOnButtonPress && _buttonCancel->IsUsable() && !_onCancelCallback);
}

bool UIPopupWindow::CanBeLeft() const {
    return IsNoHarmless() || _cancelOnlyCloses || _clickingBackgroundTriggersHide || HasOnlyOneWayOut();
}

bool UIPopupWindow::HandleEscape() {
    // False tells the caller that the dialog has not taken the key.
    if (!IsCancellable() && !_cancelOnlyCloses)
        return false;
    // During the fade-out Escape still counts as taken but does nothing, so a second press does
    // not start another Hide. With _escapeCancels the cancel action runs as if its button had been
    // pressed; otherwise the dialog only closes.
    if (!IsClosing())
        _escapeCancels ? HandleCancelPressed() : Hide();
    return true;
}

bool UIPopupWindow::IsClosing() const {
    return _quorrinWindow->AnimState() == QuorrinWindow::AnimationState::FadeOut;
}

void UIPopupWindow::Hide() {
    StopProgressQuorrin();
    _imageRequest.Stop();
    AudioPlaybackManager::PlayGenericEvent(CloseEventName_);
    // Called through a copy, so that the action may replace or clear the callback while it runs.
    // It comes before _onHideCallback is read, and can still change that one too.
    if (Action action = _onBeginHideCallback)
        action();
    if (_onHideCallback)
        _callbacksToFire.push_back(_onHideCallback);
    SetButtonsInteractable(false);
    AnimationUtils::PlayStandardOutAnimation(
        Object(), {.Immediate = _hideImmediate, .CompleteCallback = [this] { HandleHidden(); }, .KeepsPointer = true});
    if (_secretLabel)
        SetActive(_secretLabel, false);
}

void UIPopupWindow::HandleHidden() {
    // Else the content would wake for a moment when the next message opens, and take the selection.
    SetActive(_loadedContentContainer, false);
    // Emptied before the actions run, so that callbacks set by one of them are not wiped. Those
    // that are due have already been copied into the queue.
    _onConfirmCallback = _onCancelCallback = _onBeginHideCallback = _onHideCallback = nullptr;
    // An action that throws is logged. Else the dialog would stay among the open ones and take every Escape.
    for (const Action& action : std::exchange(_callbacksToFire, {}))
        Guarded(Name(), action);
    // What the actions have queued meanwhile never happens.
    _callbacksToFire.clear();
    WinManager::Instance()->OnPopupClose(this);
    ResetForNextTime();
}

// Neither Show sets all of these flags, so a value chosen for one dialog would otherwise apply to
// the next. It runs after the queued actions, and so also undoes what they have set here.
void UIPopupWindow::ResetForNextTime() {
    _hideOnButtonPress = true;
    _hideImmediate = false;
    _cancelOnlyCloses = false;
    RestoreBottomPadding();
    SetButtonSubTexts("", "");
}
