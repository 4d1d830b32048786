#include "localserver/accounts/Grants.h"

#include "localserver/accounts/Accounts.h"
#include "localserver/progress/Profiles.h"
#include "localserver/progress/StoryProgress.h"

namespace LocalServer {

namespace {

void Give(LocalBackend& backend, const std::string& ouid, const JsonValue& grant) {
    JsonValue& account = backend.ChangeState("accounts", ouid);
    if (grant.Has("tester"))
        account.Set("allowTP", grant["tester"].AsBool());
    if (const std::string password = grant["password"].AsText(); !password.empty())
        Accounts::SetCredentials(backend, ouid, account["username"].AsText(), password);
    if (!grant["unlocked"].AsBool())
        return;
    // All of them.
    using enum OnboardingProgressType;
    Profiles::AddOnboardingFlags(backend, ouid, BitOf(Count) - BitOf(HasSeenIntroVideo));
    StoryProgress(backend, ouid, false).PassFirstRun();
}

const BackendPart grants([](LocalBackend& backend) {
    backend.ForOperator("grant", [&backend](const JsonValue& grant) -> std::optional<JsonValue> {
        const bool isForNamed = grant.Has("username");
        const std::string ouid =
            isForNamed ? Accounts::Find(backend, grant["username"].AsText()) : grant["ouid"].AsText();
        const std::string username = backend.State("accounts")[ouid]["username"].AsText();
        // Guests have no name to go with a password.
        if ((isForNamed || grant.Has("password")) && username.empty())
            return std::nullopt;
        if (ouid.empty())
            backend.ChangeState("waitingGrants").Append(grant);
        else if (backend.State("accounts").Has(ouid))
            Give(backend, ouid, grant);
        else
            return std::nullopt;
        return JsonValue(JsonValue::Object());
    });
});

}  // namespace

void Grants::GiveWaiting(LocalBackend& backend, const std::string& ouid) {
    JsonValue::List waiting = backend.State("waitingGrants").Items();
    if (waiting.empty())
        return;
    Give(backend, ouid, waiting.front());
    waiting.erase(waiting.begin());
    backend.ChangeState("waitingGrants") = waiting;
}

}  // namespace LocalServer
