#pragma once

#include <memory>

#include "engine/net/HttpTransport.h"

// Sends requests to real servers. One thread carries them all and keeps the connections open for the next ones.
class HttpNetwork final : public HttpTransport {
public:
    static HttpNetwork& Instance();

    void Send(const Ptr<HttpRequest>& request) override;
    void Abort(const Ptr<HttpRequest>& request) override;
    // Gives up all requests.
    void Stop();

private:
    class Worker;

    HttpNetwork();
    ~HttpNetwork() override;

    std::unique_ptr<Worker> _worker;
};
