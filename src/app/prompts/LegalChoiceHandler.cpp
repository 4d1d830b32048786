/*
 * Opens the legal window in front of the others and passes the player's decision on, where a
 * window that is missing counts as a refusal.
 */
#include "app/prompts/LegalChoiceHandler.h"

#include "app/information/LegalWin.h"
#include "ui/windows/WinManager.h"

DESCRIBE(LegalChoiceHandler) {}

void LegalChoiceHandler::OnLegalChoice(const std::string& name, const std::string& url,
                                       std::function<void(bool)> callback) {
    // Captures copies, since the window may come after this call has returned.
    auto ask = [=](SceneObject& window) { window.GetComponent<LegalWin>()->ShowForFirstTimeUser(name, url, callback); };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.ShowWindow("LegalWin", ask, {.IsFront = true}), [callback] { callback(false); });
}
