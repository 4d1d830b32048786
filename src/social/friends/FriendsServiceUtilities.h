#pragma once

#include <functional>
#include <string>

#include "services/core/social/Friends.h"

class UIPopupWindow;

// What the player does to other players, with its dialogs.
namespace FriendsServiceUtilities {

using Action = std::function<void()>;

// Tells the player the outcome. The callback runs unless the backend has refused or failed.
void PostFriendsRequest(const std::string& ouid, Action hideUiCallback);

// Fetches the lists anew in any case. `onDone` only runs after a success; a failure is told to the player.
using Posting = void (Friends::*)(const Friends::Ouids& ouids, Friends::ActionCallback callback);
void Post(Posting posting, const std::string& ouid, Action onDone = {});

// Each asks the player first, and calls `Post` after a yes.
void AskToRemove(const std::string& ouid, const std::string& username, Action onDone = {});
void AskToBlock(const std::string& ouid, const std::string& username, Action onDone = {});
void AskToUnblock(const std::string& ouid, const std::string& username, Action onDone = {});

void RefreshLists();

// Shows a dialog without buttons; a tap beside it closes it. With `onHidden` it is a wait that the tap gives up, else
// it tells of a failure.
Ref<UIPopupWindow> ShowNotice(const std::string& titleKey, const std::string& bodyKey, Action onHidden = {});

}  // namespace FriendsServiceUtilities
