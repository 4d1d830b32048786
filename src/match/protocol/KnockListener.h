#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>

// Takes every connection at a port, calls back on a thread of its own and hangs up: coming is the whole message.
class KnockListener {
public:
    // The name stands in the log: "Health" for "Start Health Listener on port 4002".
    KnockListener(const std::string& name, const std::string& address, int port, std::function<void()> onKnock);
    ~KnockListener() { Stop(); }

    int Port() const;
    // For good. Waits for a call that is under way, unless that is what stops it.
    void Stop();

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
    std::thread _thread;
};
