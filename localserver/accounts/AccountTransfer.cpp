#include <utility>

#include "base/Random.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/LegalDocuments.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/progress/Profiles.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// Links a guest's device to an account with a name.

namespace {

// Empty unless name and password are right.
std::string FindNamed(const LocalBackend& backend, const Action& action) {
    std::string ouid = Accounts::Find(backend, action.Body["username"].AsText());
    bool isTheirs = !ouid.empty() && Accounts::HasPassword(backend, ouid, action.Body["password"].AsText());
    return isTheirs && ouid != action.Ouid ? ouid : "";
}

JsonValue Begin(LocalBackend& backend, const Action& action) {
    std::string named = FindNamed(backend, action);
    if (named.empty())
        return LocalBackend::Failure(ResultCode::OrvoAuthInvalidLoginCredentials);
    std::string token = named + "." + Random::Guid();
    JsonValue& account = backend.ChangeState("accounts", named);
    account.Set("transferToken", token);

    JsonValue answer = LegalDocuments::WaitingFor(backend, named, action);
    answer.Set("ouid", named);
    answer.Set("sessionToken", token);
    answer.Set("hasZavoUserData", account["sessions"].Size() > 0);
    answer.Set("profile", Profiles::Describe(backend, named));
    answer.Set("categories", Profiles::DescribeSelection(backend, named));
    return answer;
}

JsonValue AcceptDocument(LocalBackend& backend, const Action& action) {
    std::string token = action.Body["sessionToken"].AsText();
    std::string named = token.substr(0, token.find('.'));
    if (token.empty() || backend.State("accounts")[named]["transferToken"].AsText() != token)
        return LocalBackend::Failure(ResultCode::OrvoAcceptLegalDocumentsUnauthorizedAccess);
    LegalDocuments::Accept(backend, named, action.Body["legalDocumentId"].AsText());
    return JsonValue();
}

// All that signs on to one account does so to the other from now on.
void Redirect(LocalBackend& backend, const std::string& from, const std::string& to) {
    for (const char* keys : {"devices", "stores"}) {
        JsonValue::Object before = backend.State(keys).Members();
        for (auto& [key, ouid] : before) {
            if (ouid.AsText() == from)
                backend.ChangeState(keys, key) = to;
        }
    }
}

// The guest's progress gets the name; that of the named account is given up.
void GiveName(LocalBackend& backend, const std::string& from, const std::string& to) {
    const JsonValue named = std::exchange(backend.ChangeState("accounts", from), JsonValue::Object());
    JsonValue& account = backend.ChangeState("accounts", to);
    for (const char* field : {"username", "nickname", "password", "email", "country", "accepted"})
        account.Set(field, named[field]);
    Relations(backend).Rename(from, to);
    Redirect(backend, from, to);
}

JsonValue Finish(LocalBackend& backend, const Action& action) {
    std::string named = FindNamed(backend, action);
    std::string device = action.Body["deviceId"].AsText();
    if (named.empty())
        return LocalBackend::Failure(ResultCode::OrvoAuthInvalidLoginCredentials);
    if (action.Body["selectedUser"].AsText() == "identified") {
        // The guest gives the device up.
        if (backend.State("devices")[device].AsText() == action.Ouid)
            backend.ChangeState("devices", device) = "";
        if (!Accounts::Link(backend, "devices", device, named))
            return LocalBackend::Failure(ResultCode::BadParameters);
        return Sessions::Open(backend, named, device);
    }
    backend.Push(named, "logged_in_elsewhere", "{}");
    GiveName(backend, named, action.Ouid);
    return Sessions::Open(backend, action.Ouid, device);
}

const BackendPart transfer([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Account, "orvoTransfer_Phase0", &Begin);
    backend.ForPlayers(EndpointType::Account, "orvoTransfer_AcceptLegalDocument", &AcceptDocument);
    backend.ForPlayers(EndpointType::Account, "orvoTransfer_Phase1", &Finish);
});

}  // namespace

}  // namespace LocalServer
