/*
 * Opens IPv4 TCP sockets on the loopback address, as plain descriptors that the caller owns and
 * closes.
 */
#include "tests/support/engine/Loopback.h"

#include <arpa/inet.h>
#include <sys/socket.h>

static sockaddr_in AddressOf(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

int Loopback::Connect(int port) {
    int server = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address = AddressOf(port);
    connect(server, reinterpret_cast<sockaddr*>(&address), sizeof address);
    return server;
}

int Loopback::Listen(int& port) {
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose a free one. Only after the bind can getsockname tell which,
    // and `port` is set from that.
    sockaddr_in address = AddressOf(0);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 10);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    return listener;
}
