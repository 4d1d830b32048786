/*
 * Shows and hides a dialog through its canvas group and appends lines that are copied from a
 * template.
 */
#include "social/friends/ChatDialog.h"

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

DESCRIBE(ChatDialog, _closeButton, _lines, _entryTemplate, _inputField);

void ChatDialog::Created() {
    _closeButton->OnClick.Add(this, &ChatDialog::Hide);
}

void ChatDialog::FirstFrame() {
    _inputField->Focus();
}

// The object stays active while it is hidden, so lines can still be added. Without the last two
// calls the unseen dialog would go on taking presses.
void ChatDialog::SetShown(bool isShown) {
    Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    group->SetAlpha(isShown ? 1 : 0);
    group->SetInteractable(isShown);
    group->SetBlocksPointer(isShown);
}

void ChatDialog::AddTextEntry(const std::string& text) {
    Ref<SceneObject> line = SceneObject::Copy(_entryTemplate->Object(), &_lines->Content()->Object());
    line->GetComponent<Label>()->SetText(text);
    line->SetActive(true);
    // Lets the list glide down to the new line.
    _lines->SetVelocity({0, 1000});
}
