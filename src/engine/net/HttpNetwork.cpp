/*
 * Carries requests with curl's multi interface on one worker thread, which the first Send starts.
 * Send and Abort only queue orders and wake the thread. While it runs, it alone touches the
 * transfers: it takes the orders, lets curl move bytes, hands on results and sleeps until
 * something happens. Stop joins it, and a later Send starts a new one.
 */
#include "engine/net/HttpNetwork.h"

#include <atomic>
#include <csignal>
#include <exception>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/FrameSystem.h"
#include "engine/net/HttpTransfer.h"

// More requests to one host wait for a free connection.
static constexpr long MostConnectionsToOneHost = 32;

class HttpNetwork::Worker {
public:
    Worker() : _multi(curl_multi_init()) {
        curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, MostConnectionsToOneHost);
        _thread = std::thread([this] { Run(); });
    }

    ~Worker() {
        // The flag is set before the wakeup, so the loop sees it at once instead of after up to a
        // second of polling. Only after the join may this thread touch the transfers.
        _isEnding = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        // curl wants each easy handle taken out before it is destroyed, and the multi handle
        // cleaned up last.
        for (auto& [request, transfer] : _transfers)
            curl_multi_remove_handle(_multi, transfer->Handle());
        _transfers.clear();
        curl_multi_cleanup(_multi);
    }

    void Add(const Ptr<HttpRequest>& request, bool isAborted) {
        bool isFirst = false;
        {
            std::lock_guard lock(_access);
            // One wakeup is enough for a batch, because TakeOrders empties the whole list. It
            // isn't lost if the thread is busy: the next poll then returns at once.
            isFirst = _orders.empty();
            _orders.push_back({request, isAborted});
        }
        if (isFirst)
            curl_multi_wakeup(_multi);
    }

private:
    struct Order {
        Ptr<HttpRequest> Request;
        bool IsAborted;
    };

    void Run() {
        // Writing to a connection that was closed meanwhile would end the process.
        sigset_t brokenPipe;
        // The mask holds for this thread only; a broken connection then shows up as a write error.
        sigemptyset(&brokenPipe);
        sigaddset(&brokenPipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

        while (!_isEnding) {
            TakeOrders();
            int running = 0;
            curl_multi_perform(_multi, &running);
            FinishTransfers();
            curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
        }
    }

    void TakeOrders() {
        std::vector<Order> orders;
        {
            std::lock_guard lock(_access);
            // Swapping keeps the lock short, so Add never waits while transfers are set up. Orders
            // keep their sequence, so an abort comes after its own send.
            orders.swap(_orders);
        }
        for (const Order& order : orders) {
            if (order.IsAborted)
                Remove(*order.Request);
            else
                Begin(order.Request);
        }
    }

    void Begin(const Ptr<HttpRequest>& request) {
        try {
            auto transfer = std::make_unique<HttpTransfer>(request);
            curl_multi_add_handle(_multi, transfer->Handle());
            _transfers[request.Get()] = std::move(transfer);
        } catch (const std::exception& error) {
            Finish(request, {.Error = std::string("unknown HTTP error: ") + error.what()});
        }
    }

    void FinishTransfers() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
            if (message->msg != CURLMSG_DONE)
                continue;
            // Copied now, because the message is no longer valid once its handle is removed.
            CURLcode result = message->data.result;
            HttpTransfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            curl_multi_remove_handle(_multi, transfer->Handle());
            if (transfer->TryToGoOn(result)) {
                // A finished handle starts again only when it is removed and added anew. The
                // transfer keeps its place in the map.
                curl_multi_add_handle(_multi, transfer->Handle());
                continue;
            }
            Ptr<HttpRequest> request = transfer->Request();
            Finish(request, transfer->Finish(result));
            _transfers.erase(request.Get());
        }
    }

    void Remove(const HttpRequest& request) {
        auto found = _transfers.find(&request);
        // The transfer may have finished before the abort was taken up.
        if (found == _transfers.end())
            return;
        curl_multi_remove_handle(_multi, found->second->Handle());
        _transfers.erase(found);
    }

    CURLM* const _multi;
    std::unordered_map<const HttpRequest*, std::unique_ptr<HttpTransfer>> _transfers;
    std::atomic<bool> _isEnding = false;
    std::mutex _access;
    std::vector<Order> _orders;
    std::thread _thread;
};

static const FrameSystem stops(FrameStep::End, [] { HttpNetwork::Instance().Stop(); });

HttpNetwork& HttpNetwork::Instance() {
    static HttpNetwork network;
    return network;
}

HttpNetwork::HttpNetwork() {
    // Must come before any other curl call; it does, since workers are only made through the
    // instance.
    curl_global_init(CURL_GLOBAL_DEFAULT);
}

HttpNetwork::~HttpNetwork() = default;

void HttpNetwork::Send(const Ptr<HttpRequest>& request) {
    if (!_worker)
        _worker = std::make_unique<Worker>();
    _worker->Add(request, false);
}

void HttpNetwork::Abort(const Ptr<HttpRequest>& request) {
    // Without a worker nothing is under way, so no thread is started just to abort.
    if (_worker)
        _worker->Add(request, true);
}

void HttpNetwork::Stop() {
    // Destroying the worker blocks until its thread has ended; Finish is not called for transfers
    // still under way.
    _worker = nullptr;
}
