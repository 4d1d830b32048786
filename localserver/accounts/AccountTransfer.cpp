/*
 * Lets a guest join an account that has a name, in up to three calls that the guest makes while
 * signed on. `Begin` checks the name and password and hands out a token, `AcceptDocument` uses
 * that token to accept legal documents for the named account, and `Finish` checks the credentials
 * again and keeps the progress of one of the two accounts. Either way it ends by opening a session
 * for the account that is kept.
 */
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

// The account with that name and password, unless it is the guest's own.
Accounts::Identity FindNamed(LocalBackend& backend, const Action& action) {
    // The guest's stored device is used here: if the named account knows it, wrong passwords don't
    // make the name wait.
    const std::string device = backend.AccountOf(action.Ouid).device;
    Accounts::Identity named = Accounts::Identify(backend, action.Body, device);
    // With the same account on both sides, `GiveName` would empty it and bring back little more
    // than its login.
    if (named.Ouid == action.Ouid)
        return {.Refusal = ResultCode::OrvoAuthInvalidLoginCredentials};
    return named;
}

JsonValue Begin(LocalBackend& backend, const Action& action) {
    const auto [named, refusal] = FindNamed(backend, action);
    if (refusal != ResultCode::Ok)
        return LocalBackend::Failure(refusal);
    // The token starts with the account's id, so that `AcceptDocument` can find the record from
    // the token alone. A further `Begin` replaces it, and the earlier token is then refused.
    std::string token = named + "." + Random::Guid();
    Account& account = backend.ChangeAccount(named);
    account.transferToken = token;

    JsonValue answer = LegalDocuments::WaitingFor(backend, named, action);
    answer.Set("ouid", named);
    answer.Set("sessionToken", token);
    answer.Set("hasZavoUserData", !account.sessions.empty());
    answer.Set("profile", Profiles::Describe(backend, named));
    answer.Set("categories", Profiles::DescribeSelection(backend, named));
    return answer;
}

JsonValue AcceptDocument(LocalBackend& backend, const Action& action) {
    std::string token = action.Body["sessionToken"].AsText();
    std::string named = token.substr(0, token.find('.'));
    // An unknown id yields an empty record, whose transferToken is empty as well. Without the
    // first check an empty token would match it.
    if (token.empty() || backend.AccountOf(named).transferToken != token)
        return LocalBackend::Failure(ResultCode::OrvoAcceptLegalDocumentsUnauthorizedAccess);
    LegalDocuments::Accept(backend, named, action.Body["legalDocumentId"].AsText());
    return JsonValue();
}

// All that signs on to one account does so to the other from now on.
void Redirect(LocalBackend& backend, const std::string& from, const std::string& to) {
    for (const Accounts::Keys keys : {&StoredState::devices, &StoredState::stores}) {
        for (const auto& [key, ouid] : backend.State().*keys) {
            // Only entries that exist already are written, so the loop meets no new keys.
            if (ouid == from)
                backend.Change(keys, key) = to;
        }
    }
}

// The guest's progress gets the name; that of the named account is given up.
void GiveName(LocalBackend& backend, const std::string& from, const std::string& to) {
    // Takes the whole record out and leaves an empty one in its place, so the sessions and the
    // transferToken of the named account are gone, too.
    const Account named = std::exchange(backend.ChangeAccount(from), {});
    Account& account = backend.ChangeAccount(to);
    // The password is stored as a hash that carries its own salt, so it stays valid when copied to
    // another account.
    for (auto field : {&Account::username, &Account::nickname, &Account::password, &Account::email, &Account::country})
        account.*field = named.*field;
    account.accepted = named.accepted;
    // These are added to the guest's own, so `Accounts::Identify` knows the devices of both from
    // now on.
    std::ranges::copy(named.knownDevices, std::back_inserter(account.knownDevices));
    Relations(backend).Rename(from, to);
    Redirect(backend, from, to);
}

JsonValue Finish(LocalBackend& backend, const Action& action) {
    const auto [named, refusal] = FindNamed(backend, action);
    std::string device = action.Body["deviceId"].AsText();
    if (refusal != ResultCode::Ok)
        return LocalBackend::Failure(refusal);
    // Any other value of "selectedUser" keeps the guest's progress.
    if (action.Body["selectedUser"].AsText() == "identified") {
        // The device signs on to the named account from now on, and no more to the guest's.
        if (backend.Find(&StoredState::devices, device) == action.Ouid)
            backend.Delete(&StoredState::devices, device);
        if (!Accounts::Link(backend, &StoredState::devices, device, named))
            return LocalBackend::Failure(ResultCode::BadParameters);
        return Sessions::Open(backend, named, device);
    }
    // Has to come before `GiveName`, which empties the sessions of the named account:
    // `PushChannel` finds the clients to tell through their sessions.
    backend.Push(named, "logged_in_elsewhere", "{}");
    // The roles are swapped here: the named account is the one emptied, and the guest's id lives
    // on under its name.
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
