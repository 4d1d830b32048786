#pragma once

// What phones and stores offer. None of it exists where this client runs, and callers go another way.
namespace PlatformServices {

constexpr bool CanSignIn() {
    return false;
}
constexpr bool CanAskForRating() {
    return false;
}
constexpr bool CanShowWebView() {
    return false;
}
constexpr bool CanMoveToBackground() {
    return false;
}

}  // namespace PlatformServices
