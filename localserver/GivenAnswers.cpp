/*
 * Keeps answers by a hash of their call, so that a repeated call can be answered without its
 * handler. The backend makes a Call, asks Find before the handler runs, and passes the new answer
 * to Keep. Find looks in both places where Keep may have put it: the saved state and a list in
 * memory that ends with the program.
 */
#include "localserver/GivenAnswers.h"

#include <array>

#include <sodium.h>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Clients give a call up after half of this time.
static constexpr int64_t SecondsToKeep = 60;
static constexpr size_t MostAnswers = 64;

static std::string FingerprintOf(const std::string& text) {
    std::array<unsigned char, 16> hash{};
    // Two digits for each of the 16 bytes and the zero at the end: 33 characters.
    std::array<char, 2 * hash.size() + 1> digits{};
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                       nullptr, 0);
    return sodium_bin2hex(digits.data(), digits.size(), hash.data(), hash.size());
}

GivenAnswers::Call::Call(const ServerRequest& request, std::string ouid)
    : Ouid(std::move(ouid)), IsReading(request.Method == "GET") {
    // Calls for everybody share one list, so path and tokens are hashed with the id: the same id
    // from another session finds nothing.
    if (const std::string id = request.Header("callid"); !id.empty())
        Fingerprint = FingerprintOf(id + "\n" + request.Path + "\n" + request.Header("authorization") + "\n" +
                                    request.Header("x-session-token"));
}

std::optional<std::string> GivenAnswers::Find(const Call& call) const {
    if (call.Fingerprint.empty())
        return std::nullopt;
    for (const auto* all : {&_backend.State().answers, &_passing}) {
        const std::vector<GivenAnswer>* answers = all->Find(call.Ouid);
        const GivenAnswer* given = answers ? Lists::Find(*answers, call.Fingerprint, &GivenAnswer::call) : nullptr;
        if (given)
            return given->answer;
    }
    return std::nullopt;
}

void GivenAnswers::Keep(const Call& call, const std::string& answer, bool hasChangedState) {
    // Longer answers are documents, which a client can simply read again.
    constexpr size_t Longest = 64 << 10, LongestInPassing = 4 << 10;
    // A GET goes to the list in memory even when it has changed something, with the smaller limit
    // of 4 KiB.
    const bool isSaved = hasChangedState && !call.IsReading;
    if (call.Fingerprint.empty() || answer.size() > (isSaved ? Longest : LongestInPassing))
        return;
    const int64_t now = DateTime::UtcNow().ToUnixSeconds();
    auto& answers = isSaved ? _backend.Change(&StoredState::answers, call.Ouid) : _passing[call.Ouid];
    std::erase_if(answers, [now](const GivenAnswer& each) { return each.time < now - SecondsToKeep; });
    // New answers go to the end, so the first is the oldest.
    if (answers.size() >= MostAnswers)
        answers.erase(answers.begin());
    answers.push_back({.call = call.Fingerprint, .time = now, .answer = answer});
}

}  // namespace LocalServer
