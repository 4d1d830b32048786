#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

class QuorrinWindow;
class StillHands;

// The colours of a dialog's texts.
struct PopupTextColours {
    DESCRIBED(PopupTextColours)
    Colour Heading;
    Colour Text;
};

// On content of a dialog: where the dialog stands, and how large it and its own things are, while it is shown.
class PopupSizerOverrideSettings : public Component {
    DESCRIBED(PopupSizerOverrideSettings, Component)

public:
    // The dialog's frame grows on phones as usual.
    bool UsePopupSizerSettings() const { return _usePopupSizerSettings; }
    // The scale of buttons and titles; 0 = as usual.
    float GenericPopupElementsSize() const { return _genericPopupElementSize; }
    // The content covers the dialog's frame with one of its own.
    bool BringsFrame() const { return _bringsFrame; }
    // From the middle of the screen, as far as there is room.
    const Vector2& Offset() const { return _offset; }

private:
    bool _usePopupSizerSettings = false;
    float _genericPopupElementSize = 0;
    bool _bringsFrame = false;
    Vector2 _offset;
};

// The one dialog that asks, warns and tells; everybody gets it from WinManager::Popup. It shows texts with a picture,
// or content of the caller. What the player chose happens when the dialog has closed.
class UIPopupWindow : public Component {
    DESCRIBED(UIPopupWindow, Component)

public:
    using Action = std::function<void()>;

    NESTED_ENUM(GenericImageType, int32_t, NoImage, Default, Concede, DeleteDeck, DownloadRequired, ExitGame,
                FinishDeck, InvalidDeck, ReplaceQuest, ResignFromArena, SomethingWentWrong, RewardAvailable, Pelloran);

    // --- Showing it ---

    // Buttons without text are left out.
    struct Message {
        std::string TitleText = {};
        std::string TopBodyText = {};
        std::string BodyText = {};
        GenericImageType ImageType = GenericImageType::Default;
        // A picture of the caller, in place of the image type.
        std::string ImageResourcePath = {};
        std::string ConfirmBtnText = {};
        std::string CancelBtnText = {};
        // Escape and a gamepad's Cancel leave without an answer, because the second button does more than decline.
        bool CancelOnlyCloses = false;
        bool ShowCloseBtn = false;
        // Escape closes the dialog, too.
        bool ClickingBackgroundTriggersHide = false;
        // The second button only declines, so where Escape closes the dialog, it does the same.
        bool EscapeCancels = false;
        // For what must not be answered by a click that was meant for something else.
        bool AwaitsStillHands = false;
        // For what comes by itself, or destroys what nobody can bring back.
        bool AwaitsLonger = false;
        Action ConfirmCallback = {};
        Action CancelCallback = {};
        Action HideCallback = {};
    };
    void Show(const Message& message);

    // Content moves into the dialog, and stays for the next time. Title, button texts and actions have setters.
    struct Content {
        Ref<SceneObject> Object = {};
        bool ShowCloseBtn = false;
        bool ShowConfirmBtn = false;
        bool ShowCancelBtn = false;
        bool ClickingBackgroundTriggersHide = false;
        bool EscapeCancels = false;
        bool AwaitsStillHands = false;
        // For what comes by itself, or destroys what nobody can bring back.
        bool AwaitsLonger = false;
        Ref<SceneObject> DefaultSelectable = {};
    };
    void Show(const Content& content);
    void ShowFadeInOnly(const Content& content);
    // Puts hidden content into the dialog, which may show it later.
    void AddChildContent(SceneObject& childContent);
    // Changes the content of a dialog that is open.
    void UpdateContent(const Content& content);

    void Hide();
    // What Return does: presses the confirm button, if there is one.
    void Submit();

    // --- Changing it ---

    void SetTitleText(const std::string& text);
    void SetTopBodyText(const std::string& text);
    void SetBodyText(const std::string& text);
    void SetConfirmButtonText(const std::string& text);
    void SetCancelButtonText(const std::string& text);
    void SetButtonSubTexts(const std::string& confirmBtnSubText, const std::string& cancelBtnSubText);
    // A small text that is of use only to the support, such as the number of an error.
    void SetSecretText(const std::string& text);
    void SetGenericImage(GenericImageType type);

    void SetConfirmCallback(Action action) { _onConfirmCallback = std::move(action); }
    void SetCancelCallback(Action action) { _onCancelCallback = std::move(action); }
    void SetBeginHideCallback(Action action) { _onBeginHideCallback = std::move(action); }
    void SetHideCallback(Action action) { _onHideCallback = std::move(action); }
    bool IsConfirmCallbackNull() const { return !_onConfirmCallback; }

    // With false, a press of confirm or cancel acts at once and leaves the dialog open. Counts until it closes.
    void SetHideOnButtonPress(bool hides) { _hideOnButtonPress = hides; }
    void SetHideImmediate(bool isImmediate) { _hideImmediate = isImmediate; }
    // A disabled button looks as before.
    void SetConfirmButtonEnabled(bool enabled);
    void SetConfirmBtnInteractable(bool interactable);
    void SetWindowBottomPadding(int padding);

    // A bar in place of the picture, 0 to 1.
    void SetProgress(float progressPercent);
    // Runs down in so many seconds, also while other dialogs lie in front, and acts at the end.
    void StartProgressQuorrin(float duration, Action onEnd);
    void StopProgressQuorrin() { _progressCoroutine.Stop(); }

    // Where the keys lead from its buttons.
    void UpdateButtonNavigation(const Ref<Selectable>& selectUpConfirm, const Ref<Selectable>& selectUpCancel);
    Ref<Button> GetLeftMostButton() const;

    // --- For the window manager ---

    bool IsCancellable() const { return _clickingBackgroundTriggersHide; }
    // False for one that stays.
    bool HandleEscape();
    // False when the player has to decide something.
    bool CanBeLeft() const;
    bool IsClosing() const;
    void ToggleVisuals(bool isActive) { Object().SetActive(isActive); }

private:
    void AwaitStillHands(bool areAwaited, bool awaitsLonger);
    void Created() override;
    void Enabled() override;
    void LateFrame() override;

    // A notice whose only answer does nothing but close it.
    bool HasOnlyOneWayOut() const;
    bool IsNoHarmless() const;
    void SetButtonsInteractable(bool interactable);
    void ResetForNextTime();
    void RequestImage(const std::string& path, const std::string& extension);
    Routine LoadImage(std::string path, std::string extension);
    struct Scene {
        Asset<Sprite> Image;
        // Figures of the picture that look over the dialog's frame.
        Asset<Sprite> Above;
    };
    void SetImage(const Scene& scene);
    void SetPictureActive(bool isActive);
    // The title lies on the picture's lower edge. Without a picture, the words stand on paper.
    void FollowPicture();
    Rectangle& TitlePlace() const;
    Routine CountDown(float duration, Action onEnd);

    // Shows the caller's content; with none, the texts and the picture.
    void SetActiveContentContainer(const Ref<SceneObject>& visibleLoadedContent);
    // None when the frame arranges nothing.
    Ref<VerticalGroup> FrameLayout();
    void RestoreBottomPadding();

    void HandleConfirmPressed() { HandlePressed(_onConfirmCallback); }
    void HandleCancelPressed() { HandlePressed(_onCancelCallback); }
    // Takes a copy: the action may set another one.
    void HandlePressed(Action action);
    void HandleBackgroundPressed();
    void HandleSubmit(UiEvent& event);
    void HandleCancel(UiEvent& event);
    void HandleHidden();

    Ref<QuorrinWindow> _quorrinWindow;
    Ref<StillHands> _stillHands;
    Ref<Label> _titleText;
    Ref<Label> _genericTopBodyText;
    Ref<Label> _genericBodyText;
    std::vector<Ref<Image>> _frame;
    Ref<SceneObject> _titleBackground;
    Ref<SceneObject> _pictureRoom;
    Ref<Rectangle> _risingPicture;
    Ref<Image> _genericImage;
    Ref<Image> _figuresAbove;
    Ref<Image> _paper;
    Ref<SceneObject> _progressContainer;
    Ref<Image> _progressImage;
    Ref<Button> _buttonClose;
    Ref<Button> _buttonConfirm;
    Ref<Label> _buttonTextConfirm;
    Ref<Label> _buttonSubTextConfirm;
    Ref<Button> _buttonCancel;
    Ref<Label> _buttonTextCancel;
    Ref<Label> _buttonSubTextCancel;
    Ref<Rectangle> _window;
    Ref<Rectangle> _contentContainer;
    Ref<Rectangle> _loadedContentContainer;
    Ref<Rectangle> _genericContentContainer;
    Ref<Button> _background;
    Ref<Label> _secretLabel;

    bool _clickingBackgroundTriggersHide = false;
    bool _escapeCancels = false;
    bool _cancelOnlyCloses = false;
    bool _hideOnButtonPress = true;
    bool _hideImmediate = false;
    // What the frame has unless it is too high for the screen.
    float _frameScale = 1;
    Vector2 _offset;
    float _titleBelowPicture = 0;
    float _titleAboveWindow = 0;
    PopupTextColours _onWood;
    PopupTextColours _onPaper;
    Scene _defaultScene;
    Asset<Sprite> _loadedAbove;
    // The bottom padding of the frame, as authored.
    std::optional<int> _defaultWindowPaddingBottom;
    Ref<SceneObject> _fallbackDefaultSelectable;

    Action _onConfirmCallback;
    Action _onCancelCallback;
    Action _onBeginHideCallback;
    Action _onHideCallback;
    // What runs when the dialog has closed.
    std::vector<Action> _callbacksToFire;

    // Both run on the window manager, because a dialog is switched off while another one covers it.
    RoutineHandle _progressCoroutine;
    RoutineHandle _imageRequest;
};
