#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/core/ServiceHandlers.h"

// Answers all dialogs of the services, one frame after they appear, and remembers them.
class TestPlayer {
public:
    TestPlayer();

    // All dialogs but progress, in order: "error DownForMaintenance", "choice login.question", "document ...", "login",
    // "unavailable Shop", "disconnect ServicesDown".
    std::vector<std::string> Seen;
    std::vector<ProgressCode> Progress;

    // One answer after another; the last one stays.
    std::vector<UserChoice> Choices{UserChoice::Option_2};
    std::vector<bool> AcceptsDocuments{true};
    std::vector<UsernameAndPassword> Credentials{{}};
    std::string Language = "en";
    // Off: error dialogs stay open.
    bool PressesButtons = true;

private:
    void Answer(std::string dialog, std::function<void()> answer);
};
