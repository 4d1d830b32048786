#pragma once

#include <vector>

#include "engine/Component.h"
#include "services/features/shop/ContentEntry.h"
#include "ui/windows/UiInputController.h"

class TargetedSaleEntry;

// Lists what a reward contains.
class RewardContentsPopup : public Component, public UiInputController::EscHandler {
    DESCRIBED(RewardContentsPopup, Component)

public:
    static void Create(std::vector<ContentEntry> contents);

    bool HandleEscape() override;

private:
    void Created() override;
    void HandleOnCloseBtn();

    std::vector<Ref<Button>> _closeBtns;
    Ref<ScrollView> _scrollRect;
    Ref<TargetedSaleEntry> _contentEntryTemplate;
};
