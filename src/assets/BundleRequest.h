#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/content/ContentBundle.h"
#include "engine/content/ContentHash.h"
#include "engine/net/HttpRequest.h"

// One bundle from a web server, through the cache of downloaded bundles. What is there already is not fetched again.
class BundleRequest {
public:
    struct Order {
        std::string BundleName;
        std::string Url;
        // A bundle without a hash is neither looked for in the cache nor kept there.
        ContentHash Hash = {};
        int TimeoutInSeconds = 0;
        // What a whole download is like; a checksum of 0 is not checked.
        uint32_t Checksum = 0;
        int64_t FileSize = 0;
    };

    explicit BundleRequest(Order order);
    BundleRequest(const BundleRequest&) = delete;
    // Gives it up.
    ~BundleRequest();

    // Takes the next step when it is due. Called once a frame, until it answers true.
    bool Advance();

    // Once it is done: a bundle, or an error.
    const Ptr<ContentBundle>& Bundle() const { return _bundle; }
    const std::string& Error() const { return _error; }
    // 0 for one that was in the cache.
    int64_t BytesDownloaded() const { return _bytesDownloaded; }

private:
    struct Check;

    void Download();
    void TakeDownload();
    void TakeCheck();
    void TakeOpened();
    void Open();
    void End(std::string error);

    const Order _order;
    // Where the download goes until it is known to be good.
    const std::string _file;

    Ptr<BundleOpening> _openingCached;
    Ptr<HttpRequest> _request;
    std::shared_ptr<Check> _check;
    Ptr<BundleOpening> _opening;

    bool _isDone = false;
    Ptr<ContentBundle> _bundle;
    std::string _error;
    int64_t _bytesDownloaded = 0;
};

// CRC-32 of a file's content, as the list of versions has it.
uint32_t ChecksumOfBundle(std::string_view bytes);
