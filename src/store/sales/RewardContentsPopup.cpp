#include "store/sales/RewardContentsPopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "store/sales/TargetedSaleEntry.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(RewardContentsPopup, _closeBtns, _scrollRect, _contentEntryTemplate);

static constexpr const char* WindowName = "RewardContentsPopup";

void RewardContentsPopup::Create(std::vector<ContentEntry> contents) {
    WinManager::Instance()->PreloadWin(WindowName, [contents = std::move(contents)](SceneObject& object) {
        WinManager::Instance()->BringToFront(object);
        AnimationUtils::PlayStandardInAnimation(object);
        auto popup = object.GetComponent<RewardContentsPopup>();
        popup->_contentEntryTemplate->Fill(*popup->_scrollRect, contents);
    });
}

void RewardContentsPopup::Created() {
    for (const Ref<Button>& button : _closeBtns)
        button->OnClick.Add(this, &RewardContentsPopup::HandleOnCloseBtn);
}

bool RewardContentsPopup::HandleEscape() {
    HandleOnCloseBtn();
    return true;
}

void RewardContentsPopup::HandleOnCloseBtn() {
    WinManager::Instance()->HideAndDestroyWindow(WindowName, {.HasUsualMovement = true});
}
