#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>

// Takes every connection at a port, calls back on a thread of its own and then hangs up: coming is the whole message.
class KnockListener {
public:
    // The name stands in the log: "Health" for "Start Health Listener on port 4002".
    KnockListener(const std::string& name, const std::string& address, int port, std::function<void()> onKnock);
    // Waits for a call that is under way, unless the listener is destroyed by it.
    ~KnockListener();

    int Port() const;
    // For good, without waiting for a call that is under way.
    void Stop();

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
    std::thread _thread;
};
