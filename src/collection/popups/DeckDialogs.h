#pragma once

#include "ui/windows/UIPopupWindow.h"

// The dialogs that several parts of the collection show. All take keys, and finished texts only as `body`.
namespace DeckDialogs {

inline constexpr int32_t MaxGems_ = 99'999;

// With OK alone; it closes in every way.
void Tell(const std::string& titleKey, const std::string& body,
          UIPopupWindow::GenericImageType image = UIPopupWindow::GenericImageType::Default);
// With OK alone, and no other way to close it.
void Insist(const std::string& titleKey, const std::string& body);
// The same, of what the backend did not do.
void TellOfFailure(const std::string& titleKey, const std::string& bodyKey);
void TellSaveFailed();

// Over another dialog; `onConfirmed` runs when that one is back.
void Warn(const std::string& titleKey, const std::string& body, std::function<void()> onConfirmed);
void WarnOfGemOverflow(std::function<void()> onConfirmed);

}  // namespace DeckDialogs
