#pragma once

#include <functional>
#include <string>

#include "engine/Ref.h"

class UIPopupWindow;

// What the player does to other players, with its dialogs.
namespace FriendsServiceUtilities {

using Action = std::function<void()>;

// Tells the outcome. After a failure the callback is not called.
void PostFriendsRequest(const std::string& ouid, Action hideUiCallback);

// Each asks first. Whatever the service answers, the lists are fetched anew and `onAnswered` runs.
void AskToRemove(const std::string& ouid, const std::string& username, Action onAnswered = {});
void AskToBlock(const std::string& ouid, const std::string& username, Action onAnswered = {});
void AskToUnblock(const std::string& ouid, const std::string& username);

void RefreshLists();

// Without buttons; a tap beside it closes it.
Ref<UIPopupWindow> ShowNotice(const std::string& titleKey, const std::string& bodyKey, Action onHidden = {});

}  // namespace FriendsServiceUtilities
