#include "engine/device/Browser.h"

#include <algorithm>

#include <SDL.h>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Engine.h"

static ClassWide<std::string> lastAddress;

static bool IsWebAddress(const std::string& address) {
    std::string start = Text::ToLower(std::string_view(address).substr(0, 8));
    bool isPlain =
        std::all_of(address.begin(), address.end(), [](char letter) { return letter > ' ' && letter != 0x7F; });
    return isPlain && (start.starts_with("http://") || start.starts_with("https://"));
}

bool Browser::Open(const std::string& address) {
    if (!IsWebAddress(address)) {
        Log::Error("This is no web address and is not opened: " + address);
        return false;
    }
    *lastAddress = address;
    // No shell is involved.
    if (Engine::Options().IsHeadless || SDL_OpenURL(address.c_str()) == 0)
        return true;
    Log::Error("No browser could open " + address + ": " + SDL_GetError());
    return false;
}

const std::string& Browser::LastAddress() {
    return *lastAddress;
}
