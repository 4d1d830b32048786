/*
 * Checks names, mail addresses and passwords and turns a guest into a player with a name. The two
 * check calls let a client ask beforehand; Upgrade judges everything again by the same functions,
 * because a name can be taken in between. Only when Judge finds nothing wrong does Upgrade write
 * to the account, and it ends by opening a new session. The help pages tell players how a
 * forgotten name or password is recovered.
 */
#include <algorithm>

#include "base/Text.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/LegalDocuments.h"
#include "localserver/accounts/Sessions.h"

namespace LocalServer {

// Guests become players with a name.

namespace {

enum class Verdict : uint8_t { Free, Invalid, Taken };

Verdict JudgeUsername(const LocalBackend& backend, const std::string& username) {
    // The same limits as in the client's form for a new account.
    constexpr size_t FewestCharacters = 3, MostCharacters = 20;
    // Counted in characters and not in bytes: "Zoë" has four bytes in UTF-8 but three characters,
    // which is just enough.
    const std::u32string characters = Text::ToCharacters(username);
    // Everything up to the space counts as blank, so tabs, line breaks and other control
    // characters are refused as well.
    const bool hasBlank = std::ranges::any_of(characters, [](char32_t character) { return character <= U' '; });
    if (characters.size() < FewestCharacters || characters.size() > MostCharacters || hasBlank)
        return Verdict::Invalid;
    return Accounts::Find(backend, username).empty() ? Verdict::Free : Verdict::Taken;
}

Verdict JudgeEmail(const LocalBackend& backend, const std::string& email) {
    constexpr size_t LongestAddress = 254;
    size_t at = email.find('@');
    // Asks only for something on both sides of the first @: "a@b" passes, while "@b", "a@" and
    // "ab" do not.
    if (at == 0 || at == std::string::npos || at + 1 == email.size() || email.size() > LongestAddress)
        return Verdict::Invalid;
    // Guests without an address don't get in the way, because an empty one can't equal an address
    // that passed the check above.
    for (const auto& [ouid, account] : backend.State().accounts) {
        if (Text::EqualIgnoringCase(account.email, email))
            return Verdict::Taken;
    }
    return Verdict::Free;
}

// An invalid entry is neither valid nor existing and still has the status 200; only a taken one
// gets the caller's own code.
JsonValue AnswerCheck(Verdict verdict, int takenCode) {
    constexpr int Checked = 200;
    JsonValue body;
    body.Set("valid", verdict == Verdict::Free);
    body.Set("exists", verdict == Verdict::Taken);
    body.Set("status_code", verdict == Verdict::Taken ? takenCode : Checked);
    return JsonValue().Set("body", body);
}

// Answers the first thing that is wrong, in the order account, name, address, password. An account
// that has a name already is refused, so this way can't rename a player.
ResultCode Judge(const LocalBackend& backend, const Action& action) {
    constexpr size_t ShortestPassword = 8;
    if (!backend.AccountOf(action.Ouid).username.empty())
        return ResultCode::UpgradeAccountInvalidAccountType;
    Verdict username = JudgeUsername(backend, action.Body["username"].AsText());
    if (username != Verdict::Free)
        return username == Verdict::Taken ? ResultCode::UpgradeAccountUsernameTaken
                                          : ResultCode::UpgradeAccountInvalidUsername;
    Verdict email = JudgeEmail(backend, action.Body["emailAddress"].AsText());
    if (email != Verdict::Free)
        return email == Verdict::Taken ? ResultCode::UpgradeAccountEmailTaken : ResultCode::UpgradeAccountInvalidEmail;
    std::string password = action.Body["password"].AsText();
    // The length is in bytes here, unlike that of the name.
    bool isGood = password.size() >= ShortestPassword && password == action.Body["passwordConfirmation"].AsText();
    return isGood ? ResultCode::Ok : ResultCode::UpgradeAccountInvalidPassword;
}

JsonValue Upgrade(LocalBackend& backend, const Action& action) {
    // Nothing has been written yet at this point, so a refused guest stays as before and can try
    // again.
    if (ResultCode refusal = Judge(backend, action); refusal != ResultCode::Ok)
        return LocalBackend::Failure(refusal);
    Accounts::SetCredentials(backend, action.Ouid, action.Body["username"].AsText(), action.Body["password"].AsText());
    Account& account = backend.ChangeAccount(action.Ouid);
    account.email = action.Body["emailAddress"].AsText();
    // Keeps two characters at most: "USA" becomes "US", and a missing country stays empty.
    account.country = action.Body["country"].AsText().substr(0, 2);
    for (const JsonValue& id : action.Body["legalDocumentIds"].Items())
        LegalDocuments::Accept(backend, action.Ouid, std::to_string(id.AsInt()));
    // The account is no guest's any more, so the client gets a fresh description of it along with
    // new tokens.
    return Sessions::Open(backend, action.Ouid, action.Body["deviceId"].AsText());
}

// The address in the command is a placeholder that the page's handler replaces by text search, so
// it has to be spelt the same in both places. The "&lt;" is for the browser, which shows it as the
// sign that the shell needs.
constexpr auto HelpPage = R"html(<!DOCTYPE html>
<title>Name and password</title>
<p>This backend runs on your own machine and cannot send you anything. Whoever started it can help you, in the folder
that it named when it started.</p>
<p>The names of all players:</p>
<pre>sqlite3 players.db "SELECT value ->> 'username' FROM records WHERE section = 'accounts'"</pre>
<p>A new password needs this command:</p>
<pre>curl --noproxy '*' http://127.0.0.1:3000/operator/grant --data @- \
    --header @&lt;(echo "Authorization: Bearer $(cat operator-key)")</pre>
<p>It waits for a line like this one, here for Mia. Then press Enter and Ctrl+D.</p>
<pre>{"username": "Mia", "password": "the new one"}</pre>
)html";

const BackendPart registration([](LocalBackend& backend) {
    constexpr int UsernameTaken = 40910, EmailTaken = 40911;
    backend.ForEverybody(EndpointType::Account, "orvoCheckUsername", [&backend](const Action& action) {
        return AnswerCheck(JudgeUsername(backend, action.Body["username"].AsText()), UsernameTaken);
    });
    backend.ForEverybody(EndpointType::Account, "orvoCheckEmail", [&backend](const Action& action) {
        return AnswerCheck(JudgeEmail(backend, action.Body["email"].AsText()), EmailTaken);
    });
    backend.ForPlayers(EndpointType::Account, "orvoUpgradeAccount", &Upgrade);

    for (const char* page : {"/en/account-help-username", "/en/account-help-password"}) {
        backend.Handlers().Add("GET", page, [](const ServerRequest& request) {
            return ServerReply{
                .Body = Text::Replace(HelpPage, "http://127.0.0.1:3000", LocalBackend::AddressFor(request)),
                .ContentType = "text/html; charset=UTF-8"};
        });
    }
});

}  // namespace

}  // namespace LocalServer
