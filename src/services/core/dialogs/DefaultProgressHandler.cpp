#include "services/core/dialogs/DefaultProgressHandler.h"

#include "base/ClassWide.h"
#include "services/core/dialogs/DefaultErrorHandler.h"
#include "services/core/dialogs/DialogGui.h"

DESCRIBE(DefaultProgressHandler) {}

static ClassWide<ProgressCode> progress;

void DefaultProgressHandler::ProgressHandler(ProgressCode progressCode) {
    *progress = progressCode;
}

void DefaultProgressHandler::GuiPass() {
    if (DefaultErrorHandler::IsActive())
        *progress = ProgressCode::None;
    DialogGui* gui = DialogGui::Current;
    if (!gui || *progress == ProgressCode::None)
        return;
    gui->BeginBox({300, 40});
    gui->Text(ToString(*progress));
    gui->EndBox();
}
