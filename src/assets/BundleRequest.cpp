/*
 * Takes one bundle from the cache or the web to an open bundle, a step at a time. The constructor
 * starts either a cached opening or a download. Advance() then polls whichever stage is under way:
 * download, check on a worker, opening. Each stage's pointer is emptied when its result is taken,
 * so a result is taken once. All outcomes but a good cache hit go through End().
 */
#include "assets/BundleRequest.h"

#include <array>
#include <fstream>
#include <set>
#include <utility>

#include <zlib.h>

#include "base/Files.h"
#include "base/Format.h"
#include "engine/content/BundleCache.h"
#include "engine/content/Workers.h"

// Shared with the worker, so that its result still has a place to go when the request is destroyed
// during the check.
struct BundleRequest::Check {
    std::atomic<bool> IsDone = false;
    std::atomic<bool> IsGood = false;
};

// Never freed, because requests may outlive it otherwise.
static std::set<std::string>& FilesInUse() {
    // Has no lock: requests must be made and destroyed on one thread.
    static auto& files = *new std::set<std::string>;
    return files;
}

// Each try gets the same file, so that it goes on with what an earlier one has left, also after a crash.
static std::string ChooseFile(const std::string& url) {
    std::string usual = Files::Join(BundleCache::UnfinishedFolder(), ContentHash::Of(url).ToText());
    std::string file = usual;
    // insert() refuses a name that a living request holds. A second request for the same address
    // gets the ending "-2", a third "-3", so that no two write to one file.
    for (int i = 2; !FilesInUse().insert(file).second; i++)
        file = usual + "-" + std::to_string(i);
    return file;
}

static uint32_t ChecksumGoingOn(uint32_t before, std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(before, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

static bool IsWhole(const std::string& file, const BundleRequest::Order& order) {
    if (Files::Length(file) != order.FileSize)
        return false;
    // Piece by piece: a phone may not have the memory for the largest at once.
    std::ifstream stream(file, std::ios::binary);
    std::array<char, 1 << 16> piece;
    uint32_t checksum = 0;
    // The last read() fails when it comes up short, but gcount() still tells what arrived; without
    // it the tail would be missed. Of 100000 bytes the loop takes 65536, then 34464, then stops at
    // 0.
    while (stream.read(piece.data(), piece.size()) || stream.gcount() > 0)
        checksum = ChecksumGoingOn(checksum, {piece.data(), static_cast<size_t>(stream.gcount())});
    return checksum == order.Checksum;
}

uint32_t ChecksumOfBundle(std::string_view bytes) {
    return ChecksumGoingOn(0, bytes);
}

// _order is declared before _file and therefore filled first, which ChooseFile() relies on for the
// address.
BundleRequest::BundleRequest(Order order) : _order(std::move(order)), _file(ChooseFile(_order.Url)) {
    auto cached = _order.Hash.IsNone() ? std::nullopt : BundleCache::Find(_order.BundleName, _order.Hash);
    if (cached)
        _openingCached = ContentBundle::Open(*cached);
    else
        Download();
}

BundleRequest::~BundleRequest() {
    if (_request)
        _request->Abort();
    FilesInUse().erase(_file);
}

void BundleRequest::Download() {
    _request = HttpRequest::Send(
        {.Url = _order.Url, .Timeout = static_cast<double>(_order.TimeoutInSeconds), .File = _file, .IsResumed = true});
}

bool BundleRequest::Advance() {
    if (_openingCached && _openingCached->IsDone()) {
        _bundle = std::exchange(_openingCached, nullptr)->Bundle();
        _isDone = _bundle != nullptr;
        if (!_isDone) {
            // A cached copy that does not open is removed and fetched anew, so it costs a download
            // instead of ending in an error.
            BundleCache::Remove(BundleCache::NameOf(_order.BundleName), _order.Hash);
            Download();
        }
    }
    // These tests follow the order of the stages, so one call can pass through several that are
    // already done.
    if (_request && _request->IsDone())
        TakeDownload();
    if (_check && _check->IsDone)
        TakeCheck();
    if (_opening && _opening->IsDone())
        TakeOpened();
    return _isDone;
}

void BundleRequest::TakeDownload() {
    Ptr<HttpRequest> request = std::exchange(_request, nullptr);
    if (!request->IsSuccess())
        return End(request->Error());
    _bytesDownloaded = request->BytesReceived();
    // Without a checksum the file size is not compared either, as both tests are in IsWhole().
    if (_order.Checksum == 0)
        return Open();
    _check = std::make_shared<Check>();
    // Everything is captured by copy, because the request may be gone before the worker is
    // through.
    Workers::Run([check = _check, file = _file, order = _order] {
        // Declared before the check, so it is destroyed after IsGood has its value. Advance()
        // reads IsGood only once IsDone is set.
        const EndOfWork end(check->IsDone);
        check->IsGood = IsWhole(file, order);
    });
}

void BundleRequest::TakeCheck() {
    if (std::exchange(_check, nullptr)->IsGood)
        return Open();
    // A failed download leaves its file for the next try to go on with. A damaged one must go, or
    // that try would build on bad bytes.
    Files::Delete(_file);
    End(Format("{0} arrived damaged.", _order.BundleName));
}

void BundleRequest::Open() {
    _opening =
        _order.Hash.IsNone() ? ContentBundle::Open(_file) : BundleCache::Keep(_order.BundleName, _order.Hash, _file);
}

void BundleRequest::TakeOpened() {
    _bundle = std::exchange(_opening, nullptr)->Bundle();
    // An open bundle stays readable.
    Files::Delete(_file);
    End(_bundle ? "" : Format("{0} is not a valid asset bundle.", _order.BundleName));
}

void BundleRequest::End(std::string error) {
    _error = std::move(error);
    _isDone = true;
}
