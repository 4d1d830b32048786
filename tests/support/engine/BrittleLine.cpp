/*
 * A proxy that runs on a thread of its own and copies bytes both ways between each client and a
 * server connection opened for it. Run polls the sockets, Forward moves what has arrived, and
 * Accept adds new pairs. Only the atomics are shared with the test's thread while it runs.
 */
#include "tests/support/engine/BrittleLine.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "tests/support/engine/Loopback.h"

BrittleLine::BrittleLine(int serverPort, unsigned seed) : _serverPort(serverPort), _chance(seed) {
    _listener = Loopback::Listen(_port);
    _thread = std::thread([this] { Run(); });
}

BrittleLine::~BrittleLine() {
    // Run sees this within about 10 ms, its poll timeout. The sockets are closed only after the
    // join, as the thread uses them until then.
    _isEnding = true;
    _thread.join();
    close(_listener);
    for (const Connection& connection : _connections) {
        close(connection.Client);
        close(connection.Server);
    }
}

void BrittleLine::Run() {
    while (!_isEnding) {
        std::vector<pollfd> sockets{{_listener, POLLIN, 0}};
        for (const Connection& connection : _connections) {
            sockets.push_back({connection.Client, POLLIN, 0});
            sockets.push_back({connection.Server, POLLIN, 0});
        }
        poll(sockets.data(), sockets.size(), 10);
        // Behind the listener.
        size_t next = 1;
        // Walks the connections in the order in which their sockets were added, two for each.
        // Accept has to wait until after this, since a new connection has no entries in `sockets`
        // yet.
        std::erase_if(_connections, [&](Connection& connection) {
            const bool hasAsked = sockets[next++].revents != 0, hasAnswered = sockets[next++].revents != 0;
            if ((!hasAsked || Forward(connection, connection.Client, connection.Server)) &&
                (!hasAnswered || Forward(connection, connection.Server, connection.Client)))
                return false;
            close(connection.Client);
            close(connection.Server);
            return true;
        });
        if (sockets[0].revents != 0)
            Accept();
    }
}

void BrittleLine::Accept() {
    int client = accept(_listener, nullptr, nullptr);
    if (client >= 0)
        _connections.push_back({client, Loopback::Connect(_serverPort), ChooseLength()});
}

// Small calls break as often as large ones.
size_t BrittleLine::ChooseLength() {
    constexpr double Longest = 300'000;
    // Evenly spread logarithms: half of the lengths are below about 550, the root of 300,000.
    return static_cast<size_t>(std::exp(std::uniform_real_distribution(0.0, std::log(Longest))(_chance)));
}

bool BrittleLine::Forward(Connection& connection, int from, int to) {
    char bytes[16'384];
    const ssize_t received = recv(from, bytes, sizeof bytes, 0);
    if (received <= 0)
        return false;
    auto count = static_cast<size_t>(received);
    // BytesLeft counts both directions together, and only while the line is bad. With 100 left and
    // 250 received, 100 or none are passed on and the connection ends.
    const bool isCut = _isBad && count >= connection.BytesLeft;
    if (_isBad) {
        count = std::min(count, connection.BytesLeft);
        connection.BytesLeft -= count;
    }
    // Often what was on its way is lost, too.
    if (isCut && _chance() % 2 == 0)
        count = 0;
    _cuts += isCut;
    return send(to, bytes, count, MSG_NOSIGNAL) >= 0 && !isCut;
}
