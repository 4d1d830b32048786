#pragma once

#include <functional>
#include <string>

#include "services/core/social/Friends.h"

class UIPopupWindow;

// What the player does to other players, with its dialogs.
namespace FriendsServiceUtilities {

using Action = std::function<void()>;

// Tells the player the outcome, and then calls back.
void PostFriendsRequest(const std::string& ouid, Action hideUiCallback = {});

// Fetches the lists anew in any case, and tells the player of a failure.
using Posting = void (Friends::*)(const Friends::Ouids& ouids, Friends::ActionCallback callback);
void Post(Posting posting, const std::string& ouid, std::function<void(bool isDone)> onAnswer);

// Each asks the player first, and calls `Post` after a yes. `onAnswer` runs also after a failure.
void AskToRemove(const std::string& ouid, const std::string& username, Action onAnswer = {});
void AskToBlock(const std::string& ouid, const std::string& username, Action onAnswer = {});
void AskToUnblock(const std::string& ouid, const std::string& username, Action onAnswer = {});

void RefreshLists();

// Shows a dialog without buttons; a tap beside it closes it. With `onHidden` it is a wait that the tap gives up, else
// it tells of a failure.
Ref<UIPopupWindow> ShowNotice(const std::string& titleKey, const std::string& bodyKey, Action onHidden = {});

}  // namespace FriendsServiceUtilities
