#pragma once

// What only phones and stores offer. Here each answers that it is not available.
namespace PlatformServices {

bool CanSignIn();
bool CanAskForRating();
bool CanShowWebView();
bool MoveToBackground();

}  // namespace PlatformServices
