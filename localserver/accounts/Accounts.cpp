#include "localserver/accounts/Accounts.h"

#include <sodium.h>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "base/Random.h"
#include "base/Text.h"
#include "config/modes/PlayerNameUtilities.h"
#include "localserver/Content.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/GenericInventory.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/MatchStats.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

namespace {

// Clients know this key, and show its text in the player's language.
constexpr auto WrongCredentials = "Error.Accounts.InvalidLoginOrPassword";

std::string HashOf(const std::string& password) {
    std::string hash(crypto_pwhash_STRBYTES, '\0');
    if (crypto_pwhash_str(hash.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_MIN,
                          crypto_pwhash_MEMLIMIT_MIN) != 0)
        throw std::runtime_error("no memory to hash a password");
    return hash.c_str();
}

std::string Text(const Action& action, std::string_view name) {
    return action.Body[name].AsText();
}

JsonValue AnswerLink(bool isLinked) {
    return isLinked ? JsonValue() : LocalBackend::Failure(ResultCode::BadParameters);
}

// Answers `unknown` when the key has no account and the client wants no new one.
JsonValue SignOnBy(LocalBackend& backend, const Action& action, Accounts::Keys keys, const std::string& key,
                   ResultCode unknown) {
    // Clients that send no key would all share one account.
    if (key.empty())
        return LocalBackend::Failure(ResultCode::BadParameters);
    std::string ouid = backend.Find(keys, key);
    // An account that was damaged may have been deleted by hand. Its device then gets a new one.
    if (!backend.State().accounts.Find(ouid))
        ouid.clear();
    if (ouid.empty() && !action.Body["createAccount"].AsBool())
        return LocalBackend::Failure(unknown);
    if (ouid.empty()) {
        ouid = Accounts::Add(backend);
        backend.Change(keys, key) = ouid;
    }
    return Sessions::Open(backend, ouid, Text(action, "deviceId"));
}

JsonValue SignOnByName(LocalBackend& backend, const Action& action) {
    const std::string device = Text(action, "deviceId");
    const Accounts::Identity player = Accounts::Identify(backend, action.Body, device);
    if (player.Refusal == ResultCode::OrvoAuthInvalidLoginCredentials)
        return LocalBackend::Failure(player.Refusal).Set("errorMessage", WrongCredentials);
    if (player.Refusal != ResultCode::Ok)
        return LocalBackend::Failure(player.Refusal);
    return Sessions::Open(backend, player.Ouid, device);
}

// A store that players sign on with: its two calls, and the field with what it calls the player.
struct Store {
    std::string_view Login;
    std::string_view Link;
    std::string_view Identity;
};
constexpr Store Stores[] = {{"orvoGoogleAndroidLogin", "orvoGoogleAndroidLinkToSession", "serverAuthCode"},
                            {"orvoSteamLogin", "orvoSteamLinkToSession", "steamId"}};

void ConnectStore(LocalBackend& backend, const Store& store) {
    auto keyOf = [store](const Action& action) {
        const std::string identity = Text(action, store.Identity);
        return identity.empty() ? "" : std::string(store.Identity) + ":" + identity;
    };
    backend.ForEverybody(EndpointType::Account, store.Login, [&backend, keyOf](const Action& action) {
        return SignOnBy(backend, action, &StoredState::stores, keyOf(action), ResultCode::OrvoAuthUnknownAccount);
    });
    backend.ForPlayers(EndpointType::Account, store.Link, [&backend, keyOf](const Action& action) {
        return AnswerLink(Accounts::Link(backend, &StoredState::stores, keyOf(action), action.Ouid));
    });
}

const BackendPart accounts([](LocalBackend& backend) {
    backend.ForEverybody(EndpointType::Account, "orvoDeviceIdLogin", [&backend](const Action& action) {
        return SignOnBy(backend, action, &StoredState::devices, Text(action, "deviceId"), ResultCode::DeviceIdNotFound);
    });
    backend.ForEverybody(EndpointType::Account, "orvoUsernameAndPasswordLogin", &SignOnByName);
    for (const Store& store : Stores)
        ConnectStore(backend, store);

    backend.ForPlayers(EndpointType::Account, "orvoRefreshSession", [&backend](const Action& action) {
        // The token stays the same: calls of the social services may be under way with it.
        std::string token = Sessions::Find(backend, action.Request).SocialToken;
        return JsonValue().Set("timeToRefresh", Sessions::SecondsToRefresh).Set("sessionToken", token);
    });
    backend.ForPlayers(EndpointType::Account, "orvoDeviceIdMap", [&backend](const Action& action) {
        return AnswerLink(Accounts::Link(backend, &StoredState::devices, Text(action, "deviceId"), action.Ouid));
    });
    // Clients log out with this call.
    backend.ForPlayers(EndpointType::Account, "deleteDeviceIdMap", [&backend](const Action& action) {
        // When the call is repeated, the device may have signed on again. That session must not end.
        if (!Sessions::End(backend, action.Request))
            return JsonValue();
        if (backend.Find(&StoredState::devices, Text(action, "deviceId")) != action.Ouid)
            return LocalBackend::Failure(ResultCode::DeviceIdNotFound);
        backend.Delete(&StoredState::devices, Text(action, "deviceId"));
        return JsonValue();
    });
});

}  // namespace

static void BeginAsGuest(LocalBackend& backend, const std::string& ouid, Account account) {
    account.nickname = "Guest " + std::to_string(1000 + Random::Below(9000));
    // A new account doesn't get the notices that were posted before.
    account.messageBefore = backend.State().lastMessage;
    backend.ChangeAccount(ouid) = std::move(account);
    Possessions(backend, ouid).GiveStart();
    PlayerDecks(backend, ouid).GiveStart();
}

std::string Accounts::Add(LocalBackend& backend, const std::string& username, const std::string& password) {
    std::string ouid = Random::Guid();
    BeginAsGuest(backend, ouid, {});
    if (!username.empty())
        SetCredentials(backend, ouid, username, password);
    return ouid;
}

void Accounts::Erase(LocalBackend& backend, const std::string& ouid) {
    const Account before = backend.AccountOf(ouid);
    BeginAsGuest(backend, ouid, {.device = before.device, .sessions = before.sessions});
    if (!before.username.empty())
        MatchStats::RenameOpponent(backend, ShownName(before), ShownName(backend.AccountOf(ouid)));
    Relations(backend).Forget(ouid);
    backend.Presences.erase(ouid);
    backend.Delete(&StoredState::answers, ouid);
}

std::string Accounts::ShownName(const Account& account) {
    if (!account.username.empty())
        return account.nickname;
    const AvatarCollection& avatars = *Content().AvatarCollection;
    const std::string avatar = GenericInventory::SelectedBy(account)["avatar"];
    return PlayerNameUtilities::FindGuestUsernameLocKey(avatars, avatars.FindAvatar(avatar).Get());
}

void Accounts::SetCredentials(LocalBackend& backend, const std::string& ouid, const std::string& username,
                              const std::string& password) {
    Account& account = backend.ChangeAccount(ouid);
    account.username = account.nickname = username;
    account.password = HashOf(password);
}

bool Accounts::Link(LocalBackend& backend, Keys keys, const std::string& key, const std::string& ouid) {
    const std::string& owner = backend.Find(keys, key);
    if (key.empty() || (!owner.empty() && owner != ouid))
        return false;
    backend.Change(keys, key) = ouid;
    return true;
}

std::string Accounts::Find(const LocalBackend& backend, const std::string& username) {
    for (const auto& [ouid, account] : backend.State().accounts) {
        if (!username.empty() && Text::EqualIgnoringCase(account.username, username))
            return ouid;
    }
    return {};
}

bool Accounts::HasPassword(const LocalBackend& backend, const std::string& ouid, const std::string& password) {
    const std::string& hash = backend.AccountOf(ouid).password;
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

// Names are copied with a blank, and Turkish has capitals of its own: "ışık" is Işık.
static std::string FindAsTyped(const LocalBackend& backend, std::string_view typed) {
    const std::string name(Text::Trim(typed));
    for (const std::string& exact : {std::string(typed), name}) {
        if (std::string ouid = Accounts::Find(backend, exact); !ouid.empty())
            return ouid;
    }
    const std::string lower = Text::ToLower(name, "tr");
    std::string found;
    for (const auto& [ouid, account] : backend.State().accounts) {
        if (account.username.empty() || Text::ToLower(account.username, "tr") != lower)
            continue;
        // Names that differ only by the kind of their i have to be written as they are.
        if (!found.empty())
            return {};
        found = ouid;
    }
    return found;
}

Accounts::Identity Accounts::Identify(LocalBackend& backend, const JsonValue& credentials,
                                      const std::string& deviceId) {
    constexpr int64_t MostWrong = 5;
    constexpr int64_t SecondsToWait = 10;
    const std::string ouid = FindAsTyped(backend, credentials["username"].AsText());
    if (ouid.empty())
        return {.Refusal = ResultCode::OrvoAuthInvalidLoginCredentials};
    const Account& account = backend.AccountOf(ouid);
    // Wrong passwords from elsewhere make the name wait, but not on devices that the owner has used before.
    const bool isKnown = Lists::Contains(account.knownDevices, deviceId);
    const int64_t now = DateTime::UtcNow().ToUnixSeconds();
    // If the clock was set back, the last wrong password seems to lie in the future.
    const bool isSoon = now >= account.wrongPasswordTime && now < account.wrongPasswordTime + SecondsToWait;
    if (!isKnown && account.wrongPasswords >= MostWrong && isSoon)
        return {.Refusal = ResultCode::OrvoAuthFailed};
    if (HasPassword(backend, ouid, credentials["password"].AsText())) {
        if (account.wrongPasswords > 0)
            backend.ChangeAccount(ouid).wrongPasswords = 0;
        return {.Ouid = ouid};
    }
    if (!isKnown) {
        backend.ChangeAccount(ouid).wrongPasswords++;
        backend.ChangeAccount(ouid).wrongPasswordTime = now;
    }
    return {.Refusal = ResultCode::OrvoAuthInvalidLoginCredentials};
}

}  // namespace LocalServer
