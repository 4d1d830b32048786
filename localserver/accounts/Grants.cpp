/*
 * Gives accounts tester rights or a finished first run, either at once or at a later sign-on. The
 * operator's call ends in Give when it names an account; otherwise Await puts the grant into the
 * stored waiting list. GiveWaiting, which a sign-on calls, takes the first fitting grant from that
 * list and hands it to the same Give.
 */
#include "localserver/accounts/Grants.h"

#include <algorithm>

#include "localserver/accounts/Accounts.h"
#include "localserver/progress/Profiles.h"
#include "localserver/progress/StoryProgress.h"

namespace LocalServer {

namespace {

// A grant without a word on testers keeps the account's present right, and one without "unlocked"
// takes no progress back.
void Give(LocalBackend& backend, const std::string& ouid, const Grant& grant) {
    Account& account = backend.ChangeAccount(ouid);
    account.allowTP = grant.tester.value_or(account.allowTP);
    if (!grant.unlocked)
        return;
    // Sets all flags of a new player's progress.
    using enum OnboardingProgressType;
    // One single bit less a lower one leaves the bits from the lower to just below the higher: 32
    // - 2 = 30 is bits 1 to 4.
    Profiles::AddOnboardingFlags(backend, ouid, BitOf(Count) - BitOf(HasSeenIntroVideo));
    StoryProgress(backend, ouid, false).PassFirstRun();
}

void Await(LocalBackend& backend, const Grant& grant) {
    auto& waiting = backend.Change(&StoredState::waitingGrants);
    // An earlier grant for this device may still wait, because its client was started without signing on.
    if (!grant.deviceId.empty())
        std::erase_if(waiting, [&](const Grant& other) { return other.deviceId == grant.deviceId; });
    waiting.push_back(grant);
}

const BackendPart grants([](LocalBackend& backend) {
    backend.ForOperator("grant", [&backend](const JsonValue& body) -> std::optional<JsonValue> {
        const bool isForNamed = body.Has("username");
        const std::string ouid =
            isForNamed ? Accounts::Find(backend, body["username"].AsText()) : body["ouid"].AsText();
        const std::string username = backend.AccountOf(ouid).username;
        // A password needs a name, which guests don't have.
        if ((isForNamed || body.Has("password")) && username.empty())
            return std::nullopt;
        // An empty id passes, since it means that the grant shall wait. An unknown one stops here,
        // before Give could change an account for it.
        if (!ouid.empty() && !backend.State().accounts.contains(ouid))
            return std::nullopt;
        Grant grant{.deviceId = body["deviceId"].AsText(), .unlocked = body["unlocked"].AsBool()};
        if (body.Has("tester"))
            grant.tester = body["tester"].AsBool();
        if (ouid.empty())
            Await(backend, grant);
        else
            Give(backend, ouid, grant);
        if (const std::string password = body["password"].AsText(); !password.empty())
            Accounts::SetCredentials(backend, ouid, username, password);
        return JsonValue(JsonValue::Object());
    });
});

}  // namespace

void Grants::GiveWaiting(LocalBackend& backend, const std::string& ouid, const std::string& deviceId) {
    const auto isFor = [&](const Grant& grant) { return grant.deviceId.empty() || grant.deviceId == deviceId; };
    if (std::ranges::none_of(backend.State().waitingGrants, isFor))
        return;
    auto& waiting = backend.Change(&StoredState::waitingGrants);
    // Grants lie in the order of their posting, so the oldest fitting one goes first, and one
    // sign-on uses up one grant. The check above makes sure that there is one to dereference.
    const auto grant = std::ranges::find_if(waiting, isFor);
    Give(backend, ouid, *grant);
    waiting.erase(grant);
}

}  // namespace LocalServer
