#pragma once

#include <string>

#include "ui/windows/UIPopupWindow.h"

// Dialogs in the usual words: OK, or Yes and No, unless the message has others.
namespace Notices {

using Message = UIPopupWindow::Message;

// A notice that closes in every way.
void Tell(Message notice);
void Tell(const std::string& titleKey, const std::string& body,
          UIPopupWindow::GenericImageType image = UIPopupWindow::GenericImageType::Default);
// Only its button closes it, and what the message allows.
void Insist(Message notice);
void Insist(const std::string& titleKey, const std::string& body);

// Tell and Insist for what the backend did not do.
void TellOfFailure(Message notice);
void TellOfFailure(const std::string& titleKey, const std::string& body);
void InsistOnFailure(Message notice);
void InsistOnFailure(const std::string& titleKey, const std::string& body);

void Ask(Message question);
// The player may also leave without an answer.
void Offer(Message question);

}  // namespace Notices
