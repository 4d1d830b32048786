#include "engine/net/HttpTransfer.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "base/Text.h"
#include "engine/net/DownloadFile.h"
#include "engine/net/HttpTransport.h"

namespace {

constexpr int HttpPartOfFile = 206;
constexpr int HttpNoSuchPart = 416;
constexpr int MostRedirects = 10;
constexpr size_t MostHeaderBytes = 256 << 10;
constexpr int64_t MostBytesInMemory = int64_t{64} << 20;
constexpr int64_t MostBytesInFile = int64_t{4} << 30;
constexpr long SecondsToConnect = 30;
constexpr long SecondsOfSilence = 60;

bool IsSuccess(int status) {
    return status >= 200 && status < 300;
}

bool IsThisMachine(const std::string& host) {
    return host == "localhost" || host == "[::1]" || host.starts_with("127.");
}

// A weak one also stands for files that are not the same byte for byte.
std::string VersionIn(const HttpAnswer& answer) {
    std::string version = FindHeader(answer.Headers, "etag");
    return version.starts_with('"') ? version : "";
}

}  // namespace

HttpTransfer::HttpTransfer(Ptr<HttpRequest> request)
    : _request(std::move(request)),
      _call(_request->Call()),
      _handle(curl_easy_init(), &curl_easy_cleanup),
      _headers(nullptr, &curl_slist_free_all),
      _method(_call.Method),
      _sendsBody(!_call.Body.empty()),
      _url(Url::Parse(Url::ToBackend(_call.Url))) {
    if (!_url)
        throw std::invalid_argument("this is no address");
    if (!_call.File.empty())
        _file = std::make_unique<DownloadFile>(_call.File, _call.IsResumed);
    Prepare();
}

HttpTransfer::~HttpTransfer() = default;

void HttpTransfer::Prepare() {
    curl_easy_reset(_handle.get());
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_URL, _url->Text.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // A proxy would look for the server on a machine of its own.
    if (IsThisMachine(_url->Host))
        Set(CURLOPT_NOPROXY, "*");
    // All kinds of compression that the library knows. Parts of a file are only counted without any.
    if (!_call.IsResumed)
        Set(CURLOPT_ACCEPT_ENCODING, "");
    // Signals belong to the whole process.
    Set(CURLOPT_NOSIGNAL, 1L);
    // A name that is slow to be found must not hold up the other requests when this one is given up.
    Set(CURLOPT_QUICK_EXIT, 1L);
    if (const char* certificates = std::getenv("SSL_CERT_FILE"); certificates && *certificates)
        Set(CURLOPT_CAINFO, certificates);
    _isFileBegun = false;
    _bodyBytes = 0;
    _bytesBefore = _call.IsResumed && _file ? _file->Length() : 0;
    PrepareBody();
    PrepareHeaders();
    PrepareLimits();
    PrepareAnswer();
    PrepareSendingOnce();
}

// When a connection breaks that was in use before, the library sends the request again on a new one. The server may
// have done the first already, and would do it twice.
void HttpTransfer::PrepareSendingOnce() {
    if (_method == "GET" || _method == "HEAD")
        return;
    _isSent = false;
    using Allow = int (*)(HttpTransfer*, char*, char*, int, int);
    Set(CURLOPT_PREREQDATA, this);
    Set(CURLOPT_PREREQFUNCTION, Allow([](HttpTransfer* transfer, auto...) {
            if (!std::exchange(transfer->_isSent, true))
                return CURL_PREREQFUNC_OK;
            transfer->_fault = "the connection broke before the answer";
            return CURL_PREREQFUNC_ABORT;
        }));
}

void HttpTransfer::PrepareBody() {
    if (_method == "HEAD")
        return Set(CURLOPT_NOBODY, 1L);
    if (_method == "POST" || _sendsBody) {
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_call.Body.size()));
        Set(CURLOPT_POSTFIELDS, _call.Body.data());
    }
    Set(CURLOPT_CUSTOMREQUEST, _method.c_str());
}

void HttpTransfer::PrepareHeaders() {
    _headers.reset();
    auto add = [this](const std::string& line) { _headers.reset(curl_slist_append(_headers.release(), line.c_str())); };
    for (const auto& [name, value] : _call.Headers) {
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
            throw std::invalid_argument("a header has a line break");
        if (!_hasLeftHost || Text::EqualIgnoringCase(name, "content-type"))
            add(value.empty() ? name + ";" : name + ": " + value);
    }
    // Without these lines the library would add headers of its own to bodies: a wrong type, and a question to the
    // server that costs a second where nobody answers it.
    if (FindHeader(_call.Headers, "content-type").empty())
        add("content-type:");
    add("expect:");
    if (_bytesBefore > 0) {
        add("range: bytes=" + std::to_string(_bytesBefore) + "-");
        add("if-range: " + _file->Version());
    }
    Set(CURLOPT_HTTPHEADER, _headers.get());
}

void HttpTransfer::PrepareLimits() {
    const auto longestSilence = static_cast<long>(_request->LongestSilence());
    Set(CURLOPT_CONNECTTIMEOUT, longestSilence > 0 ? longestSilence : SecondsToConnect);
    // Nothing is lost by giving up a silent connection early when the next one goes on from there.
    if (_call.Timeout <= 0 || _call.IsResumed || longestSilence > 0) {
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, longestSilence > 0 ? longestSilence : SecondsOfSilence);
    }
    if (_call.Timeout <= 0)
        return;
    std::chrono::duration<double> passed = std::chrono::steady_clock::now() - _begun;
    Set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>((_request->SecondsLeft() - passed.count()) * 1000)));
}

void HttpTransfer::PrepareAnswer() {
    using Take = size_t (*)(char*, size_t, size_t, HttpTransfer*);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_HEADERFUNCTION, Take([](char* line, size_t, size_t size, HttpTransfer* transfer) {
            return transfer->TakeHeader({line, size}) ? size : 0;
        }));
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_WRITEFUNCTION, Take([](char* bytes, size_t, size_t size, HttpTransfer* transfer) {
            return transfer->TakeBody({bytes, size}) ? size : 0;
        }));

    using Report = int (*)(HttpTransfer*, curl_off_t, curl_off_t, curl_off_t, curl_off_t);
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFODATA, this);
    Set(CURLOPT_XFERINFOFUNCTION,
        Report([](HttpTransfer* transfer, curl_off_t expected, curl_off_t received, auto, auto) {
            int64_t before = transfer->_bytesBefore;
            HttpTransport::ReportProgress(*transfer->_request, before + received, expected > 0 ? before + expected : 0);
            return 0;
        }));
}

int HttpTransfer::Status() const {
    long status = 0;
    curl_easy_getinfo(_handle.get(), CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

bool HttpTransfer::TakeHeader(std::string_view line) {
    // The server had only asked for patience, and its real answer begins here.
    if (line.starts_with("HTTP/"))
        _answer.Headers.clear();
    _headerBytes += line.size();
    if (_headerBytes > MostHeaderBytes) {
        _fault = "the headers are too long";
        return false;
    }
    size_t colon = line.find(':');
    if (colon != std::string_view::npos)
        _answer.Headers.emplace_back(std::string(line.substr(0, colon)),
                                     std::string(Text::Trim(line.substr(colon + 1))));
    return true;
}

bool HttpTransfer::TakeBody(std::string_view bytes) {
    bool isForFile = _file && IsSuccess(Status());
    if (isForFile && !_isFileBegun && !BeginFile())
        return false;
    int64_t most = _call.MostBytes > 0 ? _call.MostBytes : isForFile ? MostBytesInFile : MostBytesInMemory;
    _bodyBytes += static_cast<int64_t>(bytes.size());
    if (_bodyBytes > most) {
        _fault = "the answer is too long";
        return false;
    }
    if (!isForFile) {
        _answer.Body += bytes;
        return true;
    }
    if (!_file->Write(bytes))
        _fault = HttpRequest::NotWritten;
    return !_fault;
}

bool HttpTransfer::BeginFile() {
    _isFileBegun = true;
    if (_bytesBefore == 0 || Status() != HttpPartOfFile) {
        _bytesBefore = 0;
        _file->Begin(VersionIn(_answer));
        return true;
    }
    if (!FindHeader(_answer.Headers, "content-range").starts_with("bytes " + std::to_string(_bytesBefore) + "-")) {
        _fault = "the answer has another part of the file";
        return false;
    }
    _bodyBytes = _bytesBefore;
    _file->Continue();
    return true;
}

bool HttpTransfer::TryToGoOn(CURLcode result) {
    bool goesOn = result == CURLE_OK ? TryFromStart() || FollowRedirect() : TryToResume(result);
    if (!goesOn)
        return false;
    _answer = {};
    Prepare();
    return true;
}

// When the server has nothing that follows the bytes in the file, they are of no use, and the download begins anew.
bool HttpTransfer::TryFromStart() {
    if (Status() != HttpNoSuchPart || _bytesBefore == 0)
        return false;
    _file->Begin("");
    return true;
}

bool HttpTransfer::FollowRedirect() {
    char* target = nullptr;
    curl_easy_getinfo(_handle.get(), CURLINFO_REDIRECT_URL, &target);
    auto url = target ? Url::Parse(target) : std::nullopt;
    if (!url || ++_redirects > MostRedirects)
        return false;

    _hasLeftHost |= url->Origin() != _url->Origin();
    _url = std::move(url);
    int status = Status();
    if (status == 303 || (status < 303 && _method == "POST")) {
        _method = "GET";
        _sendsBody = false;
    }
    return true;
}

// Tries again only when the file got farther than ever before. Otherwise a server that always begins anew and breaks
// off would be asked for ever.
bool HttpTransfer::TryToResume(CURLcode result) {
    if (!_call.IsResumed || !_isFileBegun || _fault || result == CURLE_OPERATION_TIMEDOUT)
        return false;
    int64_t length = _file->Length();
    if (length <= _mostBytesReached)
        return false;
    _mostBytesReached = length;
    return true;
}

HttpAnswer HttpTransfer::Finish(CURLcode result) {
    if (result == CURLE_OK && _file && IsSuccess(Status())) {
        if ((!_isFileBegun && !BeginFile()) || !_file->Finish()) {
            _fault = HttpRequest::NotWritten;
            result = CURLE_WRITE_ERROR;
        }
    }
    if (result != CURLE_OK)
        return {.Error = DescribeFailure(result)};
    _answer.Status = Status();
    return std::move(_answer);
}

std::string HttpTransfer::DescribeFailure(CURLcode result) const {
    if (result == CURLE_OPERATION_TIMEDOUT)
        return "Timeout";
    const std::string reason = _fault ? _fault : curl_easy_strerror(result);
    return reason == HttpRequest::NotWritten ? reason : "unknown HTTP error: " + reason;
}
