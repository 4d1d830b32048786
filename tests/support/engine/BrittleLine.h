#pragma once

#include <atomic>
#include <cstddef>
#include <list>
#include <random>
#include <string>
#include <thread>

// Stands between clients and a server on loopback. While it is bad, each connection breaks at a random byte, of either
// side.
class BrittleLine {
public:
    BrittleLine(int serverPort, unsigned seed);
    ~BrittleLine();

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
    void SetBad(bool isBad) { _isBad = isBad; }
    int Cuts() const { return _cuts; }

private:
    struct Connection {
        int Client;
        int Server;
        size_t BytesLeft;
    };

    void Run();
    void Accept();
    // False when it has ended.
    bool Forward(Connection& connection, int from, int to);
    size_t ChooseLength();

    const int _serverPort;
    int _port = 0;
    int _listener = -1;
    std::mt19937 _chance;
    std::list<Connection> _connections;
    std::atomic<bool> _isBad = false;
    std::atomic<int> _cuts = 0;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};
