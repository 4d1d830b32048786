/*
 * Wraps TCP sockets so that each handle has one owner and failures become exceptions. Connect
 * tries the addresses of a host in turn, while a listener polls its door and then accepts; both
 * pass the new connection through SetUp. Reading and writing loop until all bytes are through,
 * except for ReadArrived and HasOtherEndLeft, which look without waiting. Fail takes its text from
 * errno and therefore has to follow the failed call before another one changes it.
 */
#include "match/protocol/Socket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <cerrno>
#include <memory>
#include <system_error>

#include "base/Log.h"

namespace {

constexpr int SendBufferSize = 65536;
constexpr timeval MostTimeWithoutWriting = {.tv_sec = 20, .tv_usec = 0};
// A player's connection ends when what it sends is not acknowledged for so long: a device that has changed its network
// comes back at once.
constexpr unsigned MostMsWithoutReceipt = 10000;
// The host gives up on machines that sleep or have left. Those of players who only listen acknowledge what it sends.
constexpr unsigned MostMsWithoutReceiptAtHost = 15000;
// An idle connection has nothing that could go unacknowledged, so probes are sent: the first after
// 15 seconds of silence, more at intervals of 5.
constexpr int SecondsBeforeProbing = 15;
constexpr int SecondsBetweenProbes = 5;

using Addresses = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

[[noreturn]] void Fail() {
    throw SocketError(std::generic_category().message(errno));
}

template <class T>
void SetOption(int handle, int level, int option, const T& value) {
    // The system checks the size, so the value needs the type that the option expects, such as int
    // or timeval. A refused option is ignored and the connection goes on with the default.
    setsockopt(handle, level, option, &value, sizeof(value));
}

Addresses Resolve(const std::string& host, int port, int flags) {
    addrinfo wanted = {};
    wanted.ai_flags = flags | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    // Reports failure by its result and not reliably by errno, hence no Fail here.
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        throw SocketError("Failed to lookup host: " + host);
    return Addresses(found, freeaddrinfo);
}

std::string NumericName(const addrinfo& address) {
    // Stays empty when the address can't be written out.
    char name[NI_MAXHOST] = "";
    getnameinfo(address.ai_addr, address.ai_addrlen, name, sizeof(name), nullptr, 0, NI_NUMERICHOST);
    return name;
}

int Open(const addrinfo& address, int flags) {
    // SOCK_CLOEXEC keeps the handle from programs that this process starts.
    return socket(address.ai_family, address.ai_socktype | SOCK_CLOEXEC | flags, address.ai_protocol);
}

bool WouldWait() {
    return errno == EAGAIN || errno == EWOULDBLOCK;
}

}  // namespace

// Takes the result of a system call directly: a negative one throws with the errno of that call.
Socket::Socket(int handle) : _handle(handle) {
    if (_handle < 0)
        Fail();
}

Socket::~Socket() {
    if (_handle >= 0)
        close(_handle);
}

Socket Socket::Connect(const std::string& host, int port, std::chrono::milliseconds timeLimit) {
    Log::Info("Resolving host: " + host);
    auto addresses = Resolve(host, port, 0);
    if (NumericName(*addresses) != host)
        Log::Info("Resolved ip: " + NumericName(*addresses) + ":" + std::to_string(port));
    // A socket that fails to connect is closed at the end of its round, before the next address is
    // tried.
    for (const addrinfo* address = addresses.get(); address; address = address->ai_next) {
        int handle = Open(*address, 0);
        if (handle < 0)
            continue;
        Socket socket(handle);
        Log::Info("Connecting to " + NumericName(*address) + ":" + std::to_string(port));
        // The limit for sending holds for connecting, too.
        SetOption(handle, SOL_SOCKET, SO_SNDTIMEO, timeval{timeLimit.count() / 1000, timeLimit.count() % 1000 * 1000});
        if (connect(socket._handle, address->ai_addr, address->ai_addrlen) == 0) {
            SetOption(socket._handle, SOL_SOCKET, SO_SNDBUF, SendBufferSize);
            SetOption(socket._handle, IPPROTO_TCP, TCP_USER_TIMEOUT, MostMsWithoutReceipt);
            // Also replaces the time limit for connecting by the one for writing.
            socket.SetUp();
            return socket;
        }
    }
    // What the system answers when the time limit for connecting has passed.
    if (errno == EINPROGRESS)
        errno = ETIMEDOUT;
    Fail();
}

void Socket::SetUp() const {
    // Small messages go out at once instead of waiting to be joined with later ones.
    SetOption(_handle, IPPROTO_TCP, TCP_NODELAY, 1);
    SetOption(_handle, SOL_SOCKET, SO_KEEPALIVE, 1);
    SetOption(_handle, IPPROTO_TCP, TCP_KEEPIDLE, SecondsBeforeProbing);
    SetOption(_handle, IPPROTO_TCP, TCP_KEEPINTVL, SecondsBetweenProbes);
    SetOption(_handle, SOL_SOCKET, SO_SNDTIMEO, MostTimeWithoutWriting);
}

void Socket::Read(std::span<uint8_t> bytes) const {
    while (!bytes.empty()) {
        // Even with MSG_WAITALL a signal can cut the call short, hence the loop. 0 means the end
        // of the stream, since the span is not empty here; StopReading on this side leads to the
        // same exception.
        ssize_t count = recv(_handle, bytes.data(), bytes.size(), MSG_WAITALL);
        if (count == 0)
            throw OtherEndLeft("closed from other side");
        if (count < 0 && errno != EINTR)
            Fail();
        if (count > 0)
            bytes = bytes.subspan(count);
    }
}

void Socket::Write(std::span<const uint8_t> bytes) const {
    while (!bytes.empty()) {
        // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE, which by
        // default ends the process. When the send limit passes with nothing taken, the call fails
        // with EAGAIN and Fail throws.
        ssize_t count = send(_handle, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count < 0 && errno != EINTR)
            Fail();
        if (count > 0)
            bytes = bytes.subspan(count);
    }
}

std::optional<size_t> Socket::ReadArrived(std::span<uint8_t> bytes) const {
    // The span must have room: for an empty one the result would be 0, which reads as the other
    // end having left.
    ssize_t count = recv(_handle, bytes.data(), bytes.size(), MSG_DONTWAIT);
    if (count >= 0)
        return count;
    if (WouldWait())
        return std::nullopt;
    Fail();
}

bool Socket::HasOtherEndLeft() const {
    uint8_t next;
    // Peeking leaves the byte for the next read. As long as unread bytes are waiting, the answer
    // is false, even if the other end has closed behind them.
    ssize_t count = recv(_handle, &next, 1, MSG_DONTWAIT | MSG_PEEK);
    return count == 0 || (count < 0 && !WouldWait());
}

void Socket::StopReading() const {
    shutdown(_handle, SHUT_RD);
}

void Socket::StopWriting() const {
    // The other end still gets what was written and then sees the end of the stream; reading here
    // goes on.
    shutdown(_handle, SHUT_WR);
}

SocketListener::SocketListener(const std::string& address, int port) {
    auto addresses = Resolve(address, port, AI_NUMERICHOST);
    // Non-blocking, because a visitor may leave between poll and accept, and accept would then
    // wait for the next one regardless of the time limit.
    _door = Socket(Open(*addresses, SOCK_NONBLOCK));
    // Has to precede bind. It lets a restarted process take its port again while old connections
    // are still winding down.
    SetOption(_door._handle, SOL_SOCKET, SO_REUSEADDR, 1);
    if (bind(_door._handle, addresses->ai_addr, addresses->ai_addrlen) != 0 || listen(_door._handle, SOMAXCONN) != 0)
        Fail();
}

int SocketListener::Port() const {
    sockaddr_storage name = {};
    socklen_t size = sizeof(name);
    // The system knows the port that it chose when 0 was asked for.
    getsockname(_door._handle, reinterpret_cast<sockaddr*>(&name), &size);
    // The port has the same place in both kinds of addresses.
    return ntohs(reinterpret_cast<sockaddr_in*>(&name)->sin_port);
}

std::optional<Socket> SocketListener::Accept(std::optional<std::chrono::milliseconds> timeLimit) const {
    pollfd door = {.fd = _door._handle, .events = POLLIN, .revents = 0};
    // -1 waits without limit and 0 only looks. A wait that a signal interrupts also ends with
    // none, so callers without a limit need a loop.
    if (poll(&door, 1, timeLimit ? static_cast<int>(timeLimit->count()) : -1) <= 0)
        return std::nullopt;
    int handle = accept4(_door._handle, nullptr, nullptr, SOCK_CLOEXEC);
    if (handle < 0 && WouldWait())
        return std::nullopt;
    // Throws for a negative handle, which is how a stopped door shows. An accepted socket does not
    // inherit the non-blocking mode of the door, so Read can wait on it.
    Socket socket(handle);
    SetOption(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, MostMsWithoutReceiptAtHost);
    socket.SetUp();
    return socket;
}
