#pragma once

#include <functional>
#include <string>

#include "services/core/ServiceHandlers.h"
#include "ui/windows/EscapableWindow.h"

class AccountLinkingConflictWinChoiceWidget;
class TabGroup;

// There is progress on this device and in the account that it is linked to: the player says which one stays.
class AccountLinkingConflictWin : public EscapableWindow {
    DESCRIBED(AccountLinkingConflictWin, EscapableWindow)

public:
    using SelectionCallback = std::function<void(UserChoice choice)>;
    // Called by the services. The first profile is that of this device.
    static void ProfileChoiceHandler(const std::string& titleText, const std::string& descriptionText,
                                     const ProfileForOuidResponse& profile1, const ProfileForOuidResponse& profile2,
                                     SelectionCallback selectionCallback);

    void Show(const ProfileForOuidResponse& profile1, const ProfileForOuidResponse& profile2,
              SelectionCallback selectionCallback);

private:
    void Created() override;
    void EachFrame() override;
    void HandleConfirm();
    void HandleCancel() { Answer(UserChoice::Cancel); }
    void Answer(UserChoice choice);

    Ref<Button> _closeBtn;
    Ref<TabGroup> _tabGroup;
    Ref<AccountLinkingConflictWinChoiceWidget> _choice1_Widget;
    Ref<AccountLinkingConflictWinChoiceWidget> _choice2_Widget;
    Ref<Button> _confirmBtn;
    Ref<Button> _cancelBtn;

    SelectionCallback _selectionCallback;
};
