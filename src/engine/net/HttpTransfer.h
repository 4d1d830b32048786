#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include <curl/curl.h>

#include "engine/net/HttpRequest.h"
#include "engine/net/Url.h"

class DownloadFile;

// One request under way, on the network's thread.
class HttpTransfer {
public:
    // Throws the reason when the call cannot be sent.
    explicit HttpTransfer(Ptr<HttpRequest> request);
    HttpTransfer(const HttpTransfer&) = delete;
    ~HttpTransfer();

    const Ptr<HttpRequest>& Request() const { return _request; }
    CURL* Handle() const { return _handle.get(); }

    // After the handle was sent: prepares what there is still to do, when the answer only names another address or the
    // connection broke in the middle of a file. The handle must be sent again then. False when this is the end.
    bool TryToGoOn(CURLcode result);
    HttpAnswer Finish(CURLcode result);

private:
    bool TryFromStart();
    bool TryToResume(CURLcode result);
    bool FollowRedirect();
    void Prepare();
    void PrepareBody();
    void PrepareHeaders();
    void PrepareLimits();
    void PrepareAnswer();
    void PrepareSendingOnce();
    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(_handle.get(), option, value);
    }
    int Status() const;
    bool TakeHeader(std::string_view line);
    bool TakeBody(std::string_view bytes);
    bool BeginFile();
    std::string DescribeFailure(CURLcode result) const;

    const Ptr<HttpRequest> _request;
    const HttpCall& _call;
    const std::chrono::steady_clock::time_point _begun = std::chrono::steady_clock::now();
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> _handle;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> _headers;

    // These change with redirects.
    std::string _method;
    bool _sendsBody;
    std::optional<Url> _url;
    bool _isSent = false;
    bool _hasLeftHost = false;
    int _redirects = 0;

    HttpAnswer _answer;
    size_t _headerBytes = 0;
    int64_t _bodyBytes = 0;
    // How much of the file was there when the connection was opened.
    int64_t _bytesBefore = 0;
    // The most that any connection has reached.
    int64_t _mostBytesReached = 0;
    std::unique_ptr<DownloadFile> _file;
    bool _isFileBegun = false;
    const char* _fault = nullptr;
};
