#include "services/core/dialogs/DefaultProgressHandler.h"

#include "base/ClassWide.h"
#include "services/core/dialogs/DefaultErrorHandler.h"
#include "services/core/dialogs/DefaultLoginHandler.h"
#include "services/core/dialogs/DefaultUserChoiceHandler.h"
#include "services/core/dialogs/DialogBox.h"

DESCRIBE(DefaultProgressHandler) {}

static ClassWide<ProgressCode> progress;

void DefaultProgressHandler::ProgressHandler(ProgressCode progressCode) {
    *progress = progressCode;
}

void DefaultProgressHandler::GuiPass() {
    // An error hides the progress until the next one is reported.
    if (DefaultErrorHandler::IsActive())
        *progress = ProgressCode::None;
    // The box would cover what the player has to answer.
    bool isAsked = DefaultUserChoiceHandler::IsActive() || DefaultLoginHandler::IsActive();
    if (*progress == ProgressCode::None || isAsked)
        return;
    DialogBox box({300, 40});
    box.Text(ToString(*progress));
}
