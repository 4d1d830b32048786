#pragma once

#include <string>

#include "ui/windows/UIPopupWindow.h"

// Dialogs that only tell something, with OK alone. They take the key of a title, and a finished text.
namespace Notices {

// It closes in every way.
void Tell(const std::string& titleKey, const std::string& body,
          UIPopupWindow::GenericImageType image = UIPopupWindow::GenericImageType::Default);
// Only OK closes it.
void Insist(const std::string& titleKey, const std::string& body);

// The same two, of what the backend did not do.
void TellOfFailure(const std::string& titleKey, const std::string& body);
void InsistOnFailure(const std::string& titleKey, const std::string& body);

}  // namespace Notices
