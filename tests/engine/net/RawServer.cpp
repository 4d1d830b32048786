/*
 * Accepts one connection after another on a thread of its own, reads once, sends its text and then
 * closes, keeps or floods the connection. Ask is the opposite end, a client that sends raw bytes.
 */
#include "tests/engine/net/RawServer.h"

#include <sys/socket.h>
#include <unistd.h>

#include <utility>

#include "tests/support/engine/Loopback.h"

RawServer::RawServer(std::string text, Then then) : _text(std::move(text)), _then(then) {
    // Listens before the thread starts, so Url has its port once the constructor is through.
    _listener = Loopback::Listen(_port);
    _thread = std::thread([this] { Serve(); });
}

RawServer::~RawServer() {
    // The flag ends endless sending, the shutdown wakes accept. Only after the join may the
    // descriptors be closed, as the thread uses them.
    _isEnding = true;
    shutdown(_listener, SHUT_RDWR);
    _thread.join();
    close(_listener);
    for (int client : _silent)
        close(client);
}

void RawServer::Serve() {
    for (;;) {
        int client = accept(_listener, nullptr, nullptr);
        if (client < 0)
            return;
        Answer(client);
        if (_then == Then::BeSilent)
            _silent.push_back(client);
        else
            close(client);
    }
}

void RawServer::Answer(int client) const {
    char request[4096];
    recv(client, request, sizeof request, 0);
    do {
        // Without MSG_NOSIGNAL, a client that has gone would end the process by SIGPIPE.
        if (send(client, _text.data(), _text.size(), MSG_NOSIGNAL) < 0)
            return;
    } while (_then == Then::RepeatForEver && !_isEnding);
}

std::string RawServer::Ask(int port, const std::string& bytes) {
    int server = Loopback::Connect(port);
    send(server, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    std::string answer;
    char part[4096];
    for (ssize_t count; (count = recv(server, part, sizeof part, 0)) > 0;)
        answer.append(part, static_cast<size_t>(count));
    close(server);
    return answer;
}
