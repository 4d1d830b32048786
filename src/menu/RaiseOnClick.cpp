/*
 * Connects clicks to events, which are captured by address and so must outlive the handlers.
 */
#include "menu/RaiseOnClick.h"

void RaiseOnClick(Component& owner, std::initializer_list<std::pair<Ref<Button>, const Event<>&>> buttons) {
    for (const auto& [button, event] : buttons) {
        if (button)
            button->OnClick.Add(&owner, [raised = &event] { (*raised)(); });
    }
}
