/*
 * Owns the boxes of the tutorial layer and decides when the layer can be seen and pressed. The
 * confirm box is made once and brings up the background; boxes of the other styles come from a
 * pool and switch on the click detector. While a box is up, the alpha of the layer is set each
 * frame from what covers it and from the loading screen. Presses and confirmations go out as
 * events.
 */
#include "menu/hints/TutorialTextBoxManager.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

using Style = TutorialTextBoxStyle;

constexpr const char* PopupSoundName_ = "ui_tutorialalert";

DESCRIBE(TutorialTextBoxManager, _textBoxTemplates, _background);

void TutorialTextBoxManager::OnRegistration() {
    _clickDetector = GetComponent<TutorialTextBoxClickDetector>();
    // Stays off until a pooled box is shown; `HidePooledBoxes` switches it off again after the
    // last one.
    _clickDetector->SetEnabled(false);
    _clickDetector->OnClickDetected.Add(this, &TutorialTextBoxManager::HandleClickDetected);
    _background->SetActive(false);
    _confirmTextBox = MakeTextBox(Style::Confirm);
    _confirmTextBox->OnBtnPressed.Add(this, [this] { OnConfirm(); });
}

void TutorialTextBoxManager::HandleClickDetected() {
    // While the layer is covered, a press belongs to the window above and must not count as an
    // answer to a hint the player cannot see.
    if (!IsCovered())
        OnClickDetected();
}

void TutorialTextBoxManager::EachFrame() {
    // A loading screen at opacity 0.3 leaves the layer at 0.7, and a covered layer goes to 0. With
    // no box up, the alpha is left as it was.
    if (IsAnyTextboxVisible() || IsConfirmTextboxVisible())
        SetAlpha(IsCovered() ? 0 : 1 - LoadingScreenManager::Opacity());
}

bool TutorialTextBoxManager::IsCovered() const {
    // The friends' panel lies behind this layer, so the check for covered controls does not find it.
    return SettingsManager::Instance()->IsFriendsWinOpen || UiInputController::IsCovered(Object());
}

Ref<TutorialTextBox> TutorialTextBoxManager::ShowTextBox(TutorialTextBoxStyle style, Vector2 position,
                                                         const std::string& textKey) {
    // Checked before anything is switched on, and before the style serves as an index into
    // `_textBoxTemplates`. Callers get null for a bad style or an empty text.
    if (style < Style::Basic || style > Style::Glow || textKey.empty()) {
        Log::Error(
            Format("TutorialTextBoxManager.ShowTextBox() failed to find a valid text box to show. style:{0}", style));
        return nullptr;
    }
    if (style == Style::Confirm)
        _background->SetActive(true);
    else
        _clickDetector->SetEnabled(true);
    AudioPlaybackManager::PlayGenericEvent(PopupSoundName_);

    Ref<TutorialTextBox> box = style == Style::Confirm ? _confirmTextBox : GetTextBox(style);
    // On a layer of 1920 by 1080, the position (0.5, -0.5) becomes (480, -270), measured from the
    // middle.
    const Vector2 half = Rectangle::Of(*this).Size() / 2;
    box->Show(textKey, {position.x * half.x, position.y * half.y});
    WinManager::Instance()->SetWindowAsLastSibling(Object());
    return box;
}

Ref<TutorialTextBox> TutorialTextBoxManager::MakeTextBox(TutorialTextBoxStyle style) {
    return SceneObject::Copy(_textBoxTemplates[size_t(style)], &Object())->GetComponent<TutorialTextBox>();
}

// Reuses a box of the style whose object is inactive, or adds a new one to the pool. `IsVisible`
// would be the wrong test, because it is already false while a box fades out and is still in use.
Ref<TutorialTextBox> TutorialTextBoxManager::GetTextBox(TutorialTextBoxStyle style) {
    for (const Ref<TutorialTextBox>& box : _pool) {
        if (box->Style() == style && !box->Object().IsActiveSelf())
            return box;
    }
    return _pool.emplace_back(MakeTextBox(style));
}

void TutorialTextBoxManager::HideTextBoxByType(TutorialTextBoxStyle style) {
    if (style == Style::Confirm) {
        _background->SetActive(false);
        _confirmTextBox->Hide();
    }
    // Finds nothing for `Confirm`, as `ShowTextBox` never asks the pool for that style. The call
    // still brings the click detector up to date.
    HidePooledBoxes([style](const TutorialTextBox& box) { return box.Style() == style; });
}

void TutorialTextBoxManager::HideTextBoxByInstanceId(int32_t instanceId) {
    HidePooledBoxes([instanceId](const TutorialTextBox& box) { return box.Object().Id() == instanceId; });
}

void TutorialTextBoxManager::HideAllTextBoxes() {
    for (TutorialTextBoxStyle style : {Style::Basic, Style::Negative, Style::Confirm, Style::Glow})
        HideTextBoxByType(style);
}

void TutorialTextBoxManager::HidePooledBoxes(FunctionRef<bool(const TutorialTextBox&)> isMeant) {
    for (const Ref<TutorialTextBox>& box : _pool) {
        if (isMeant(*box))
            box->Hide();
    }
    // Several boxes can be up at once, so the detector stays on as long as one pooled box is
    // visible.
    _clickDetector->SetEnabled(IsAnyTextboxVisible());
}

void TutorialTextBoxManager::SetAlpha(float alpha) {
    Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    group->SetAlpha(alpha);
    // What cannot be seen must not keep the pointer from the dialog that hides it.
    group->SetBlocksPointer(alpha > 0);
}

bool TutorialTextBoxManager::HandleEscape() {
    // A dialog that hides the whole layer takes Escape itself.
    if (GetComponent<CanvasGroup>()->Alpha() == 0)
        return false;
    WinManager::Instance()->GetUiInputController()->OnOptions();
    return true;
}
