#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <thread>
#include <vector>

// A server on loopback that breaks the rules: says one text to everybody, whatever they ask.
class RawServer {
public:
    enum class Then : uint8_t { Close, BeSilent, RepeatForEver };
    explicit RawServer(std::string text, Then then = Then::Close);
    ~RawServer();

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }

    // Sends bytes to a server and reads what it answers until it closes the connection.
    static std::string Ask(int port, const std::string& bytes);

private:
    void Serve();
    void Answer(int client) const;

    const std::string _text;
    const Then _then;
    int _listener = -1;
    int _port = 0;
    std::atomic<bool> _isEnding = false;
    std::vector<int> _silent;
    std::thread _thread;
};
