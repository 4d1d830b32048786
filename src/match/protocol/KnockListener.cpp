/*
 * Waits for visitors on its own thread, runs the callback if there is one and hangs up when the
 * visitor goes out of scope. Door, callback and stop flag lie in a state that the thread owns too,
 * so they last when the callback destroys the listener.
 */
#include "match/protocol/KnockListener.h"

#include <atomic>

#include "base/Log.h"
#include "match/protocol/Socket.h"

struct KnockListener::Shared {
    void Listen();

    std::string Name;
    SocketListener Door;
    std::function<void()> OnKnock;
    std::atomic<bool> IsStopped = false;
};

KnockListener::KnockListener(const std::string& name, const std::string& address, int port,
                             std::function<void()> onKnock)
    : _shared(new Shared{name, SocketListener(address, port), std::move(onKnock)}) {
    // Asks the door rather than the parameter, which may be 0 for a free port.
    Log::Info("Start " + name + " Listener on port " + std::to_string(Port()));
    _thread = std::thread([shared = _shared] { shared->Listen(); });
}

KnockListener::~KnockListener() {
    Stop();
    // True when the callback destroys the listener: a thread can't join itself.
    if (_thread.get_id() == std::this_thread::get_id())
        _thread.detach();
    else
        _thread.join();
}

int KnockListener::Port() const {
    return _shared->Door.Port();
}

void KnockListener::Stop() {
    // Set before the door wakes the thread, so that Listen takes the failing accept for the end
    // and does not log it.
    _shared->IsStopped = true;
    _shared->Door.Stop();
}

void KnockListener::Shared::Listen() {
    while (!IsStopped) {
        std::optional<Socket> visitor;
        try {
            visitor = Door.Accept();
            if (visitor && OnKnock)
                OnKnock();
        } catch (const std::exception& error) {
            if (IsStopped && !visitor)
                return;
            Log::Error(Name + "Server error: " + error.what());
            // Whoever could not be let in still stands at the door.
            if (!visitor)
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    }
}
