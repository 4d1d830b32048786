#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>

class SocketError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class OtherEndLeft : public SocketError {
public:
    using SocketError::SocketError;
};

// A TCP connection, closed with its last owner. One thread may read while another writes. Failures throw SocketError.
class Socket {
public:
    Socket() = default;
    explicit Socket(int handle);
    Socket(Socket&& other) noexcept : _handle(std::exchange(other._handle, -1)) {}
    Socket& operator=(Socket&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Socket();

    // The time limit holds for each address of the host.
    static Socket Connect(const std::string& host, int port,
                          std::chrono::milliseconds timeLimit = std::chrono::seconds(4));

    explicit operator bool() const { return _handle >= 0; }
    // Waits until all bytes are there.
    void Read(std::span<uint8_t> bytes) const;
    // Gives up on another end that takes nothing for a while.
    void Write(std::span<const uint8_t> bytes) const;
    // Does not wait: none when nothing has arrived yet, 0 when the other end has left.
    std::optional<size_t> ReadArrived(std::span<uint8_t> bytes) const;
    bool HasOtherEndLeft() const;
    // Wakes whoever reads; what is written still goes out.
    void StopReading() const;
    void StopWriting() const;

private:
    friend class SocketListener;
    void SetUp() const;

    int _handle = -1;
};

// Listens at one address of this device.
class SocketListener {
public:
    // Port 0 takes a free one.
    SocketListener(const std::string& address, int port);

    int Port() const;
    // None when nobody came in that time. Without a limit, only Stop ends the wait for somebody.
    std::optional<Socket> Accept(std::optional<std::chrono::milliseconds> timeLimit = {}) const;
    // Wakes whoever waits for somebody.
    void Stop() const { _door.StopReading(); }

private:
    Socket _door;
};
