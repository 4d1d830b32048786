/*
 * Checks who may call the local server and as whom: which hosts, origins and keys it accepts, how
 * long sessions and device logins last, and how accounts are found, guarded and erased. Each test
 * builds its own LocalTown with the players Mia and Ben, so nothing carries over in its accounts.
 * Some tests send whole requests through Handlers.Answer and look at the HTTP status, because
 * tokens and headers matter there. Others use ResultOf or Call in the name of a player, or change
 * the Backend directly to set the scene. Waiting times are passed by moving the clock on.
 */
#include <map>

#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/MatchStats.h"
#include "localserver/social/Relations.h"
#include "tests/localserver/LocalTown.h"

using LocalServer::Sessions::Open;

TEST(BackendAccess, IsForThisMachineAndOperatorCallsNeedTheKey) {
    LocalTown town;
    const std::string key = "Bearer " + town.Backend.OperatorKey();
    // Config is the status of a plain read, which needs no key, and Operator that of a call which
    // does. A wrong host or origin gives 403 even with the right key, while a missing key gives
    // 401. The near misses count most: another port on the same machine, the origin "null", and a
    // host that merely starts with 127.0.0.1.
    const struct {
        const char* Host;
        const char* Origin;
        std::string Authorization;
        int Config;
        int Operator;
    } cases[] = {
        {"127.0.0.1:3000", "", key, 200, 200},
        {"localhost:3000", "http://localhost:3000", key, 200, 200},
        {"[::1]:3000", "", key, 200, 200},
        {"", "", key, 200, 200},
        {"127.0.0.1:3000", "", "", 200, 401},
        {"127.0.0.1:3000", "", "Bearer ", 200, 401},
        {"127.0.0.1:3000", "https://cards.example", key, 403, 403},
        {"127.0.0.1:3000", "http://127.0.0.1:8080", key, 403, 403},
        {"127.0.0.1:3000", "null", key, 403, 403},
        {"cards.example:3000", "", key, 403, 403},
        {"127.0.0.1.cards.example", "", key, 403, 403},
    };
    for (const auto& [host, origin, authorization, config, asOperator] : cases) {
        ServerRequest request{.Method = "GET", .Path = "/config.json", .Headers = {{"host", host}}};
        // An empty origin stands for a request without that header.
        if (*origin)
            request.Headers.push_back({"origin", origin});
        EXPECT_EQ(town.Handlers.Answer(request).Status, config) << host << " " << origin;
        // The same request goes on as the operator call, so host and origin are the same for both
        // answers.
        request.Headers.push_back({"authorization", authorization});
        request.Method = "POST";
        request.Path = "/operator/grant";
        request.Body = R"({"tester": true})";
        EXPECT_EQ(town.Handlers.Answer(request).Status, asOperator) << host << " " << origin << " " << authorization;
    }
}

TEST(BackendAccess, ALogOutEndsTheSessionAfterOneLastWord) {
    LocalTown town;
    // One session carries two tokens: "token" for the game's own calls and "sessionToken" for the
    // social ones. The log out has to deal with both.
    const JsonValue session = Open(town.Backend, town.Mia, "device")["data"];
    auto statusOf = [&](const char* path, const char* header, const std::string& token, const char* body = "") {
        ServerRequest request{.Method = "POST", .Path = path, .Headers = {{header, token}}, .Body = body};
        return town.Handlers.Answer(request).Status;
    };
    const std::string token = "Bearer " + session["token"].AsText();
    const std::string socialToken = session["sessionToken"].AsText();
    constexpr const char* Presence = "/Beam/presence/v1/presence";
    EXPECT_EQ(statusOf("/Profile/fetch", "authorization", token), 200);
    EXPECT_EQ(statusOf("/Account/deleteDeviceIdMap", "authorization", token), 200);
    EXPECT_EQ(statusOf("/Profile/fetch", "authorization", token), 401);
    // Logging out also forgets the device, so naming Mia's id together with it no longer leads
    // into her account.
    const JsonValue back = JsonValue().Set("ouid", town.Mia).Set("deviceId", "device");
    EXPECT_EQ(town.ResultOf(town.Ben, EndpointType::Account, "orvoLoginTokenLogin", back),
              ResultCode::LoginTokenNotFound);
    // The social token outlives the log out by exactly one presence message. The second, equal in
    // every respect, is refused.
    EXPECT_EQ(statusOf(Presence, "x-session-token", socialToken, R"({"custom_data": "{}"})"), 200);
    EXPECT_EQ(statusOf(Presence, "x-session-token", socialToken, R"({"custom_data": "{}"})"), 401);
}

TEST(BackendAccess, ALateLogOutLeavesTheNextSessionOfTheDevice) {
    LocalTown town;
    // Ties the phone to Mia without a login, so that the last check can tell whether the late log
    // out removed it.
    town.Backend.Change(&LocalServer::StoredState::devices, "phone") = town.Mia;
    const JsonValue first = Open(town.Backend, town.Mia, "phone")["data"];
    const JsonValue second = Open(town.Backend, town.Mia, "phone")["data"];
    auto statusOf = [&](const char* path, const JsonValue& session) {
        const ServerRequest request{.Method = "POST",
                                    .Path = path,
                                    .Headers = {{"authorization", "Bearer " + session["token"].AsText()}},
                                    .Body = R"({"deviceId": "phone"})"};
        return town.Handlers.Answer(request).Status;
    };
    // The log out names the phone, but it comes with the token of the replaced session. It may end
    // that one only: taking the phone's entry or the second session away would throw out a player
    // who has just come back.
    EXPECT_EQ(statusOf("/Account/deleteDeviceIdMap", first), 200);
    EXPECT_EQ(statusOf("/Profile/fetch", first), 401);
    EXPECT_EQ(statusOf("/Profile/fetch", second), 200);
    EXPECT_EQ(town.Backend.Find(&LocalServer::StoredState::devices, "phone"), town.Mia);
}

TEST(BackendAccess, WhoNamesNoDeviceOrStoreSharesNoAccount) {
    LocalTown town;
    auto resultOf = [&](const char* action, const JsonValue& body) {
        return town.ResultOf(town.Mia, EndpointType::Account, action, body);
    };
    // An empty device id, and no id of a store at all. If these were taken as keys, all who send
    // nothing would end up in the same account.
    const JsonValue newcomer = JsonValue().Set("createAccount", true).Set("deviceId", "");
    for (const char* action : {"orvoDeviceIdLogin", "orvoSteamLogin", "orvoGoogleAndroidLogin", "orvoDeviceIdMap",
                               "orvoSteamLinkToSession", "orvoGoogleAndroidLinkToSession"})
        EXPECT_EQ(resultOf(action, newcomer), ResultCode::BadParameters) << action;
    // Ben's account knows no device yet.
    EXPECT_EQ(resultOf("orvoLoginTokenLogin", JsonValue().Set("ouid", town.Ben).Set("deviceId", "")),
              ResultCode::LoginTokenNotFound);
    // With an id of the store the empty device id does no harm, as the account is found by the
    // former.
    EXPECT_EQ(resultOf("orvoSteamLogin", JsonValue(newcomer).Set("steamId", "5")), ResultCode::Ok);
}

TEST(BackendAccess, TheSocialTokenOpensOnlyTheSocialServices) {
    LocalTown town;
    const std::string token = Open(town.Backend, town.Mia, "device")["data"]["sessionToken"].AsText();
    // The same token is tried on three paths, so the two refusals can't come from a token that is
    // invalid altogether.
    for (auto [path, status] :
         {std::pair("/Beam/presence/v1/presence", 200), {"/PubsubAuth/", 401}, {"/Profile/fetch", 401}}) {
        const ServerRequest request{.Method = "GET", .Path = path, .Headers = {{"x-session-token", token}}};
        EXPECT_EQ(town.Handlers.Answer(request).Status, status) << path;
    }
}

TEST(BackendAccess, WhoseDataIsErasedBeginsAnew) {
    LocalTown town;
    LocalServer::Relations relations(town.Backend);
    // Leaves traces of Mia in several places: a friendship, a presence, a changed amount of gold
    // and her name in Ben's match history. The erasure has to reach them all, including the one in
    // somebody else's account.
    relations.Add(LocalServer::Relations::Kind::Friend, town.Mia, town.Ben);
    town.Call(town.Mia, EndpointType::Beam, "presence/v1/presence",
              JsonValue().Set("product_id", "Mia").Set("custom_data", "{}"));
    LocalServer::Possessions(town.Backend, town.Mia).Spend(LocalServer::Currency::gold, 1);
    LocalServer::MatchStats::Add(town.Backend, town.Ben, {.opponentNickname = "Mia"}, {});
    // Taken before the erasure and then changed by hand into what is expected after it. Comparing
    // the whole written text also shows that nothing else of Ben's was touched.
    JsonValue ben = LocalServer::StoredForm::ToJson(town.Backend.AccountOf(town.Ben));
    // All that changes for Ben is the name of his opponent.
    JsonValue match = ben["matchHistory"][size_t{0}];
    ben.Set("matchHistory", JsonValue::List{match.Set("opponentNickname", "race.westfolk.guest")});
    // Brings the name to the disk first. Without this the search of the file at the end would
    // prove little, since the name might never have been written.
    EXPECT_TRUE(town.Backend.SaveChanges());

    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Profile, "requestOptOut", {}), ResultCode::Ok);
    EXPECT_TRUE(relations.From(LocalServer::Relations::Kind::Friend, town.Ben).empty());
    EXPECT_EQ(LocalServer::StoredForm::ToJson(town.Backend.AccountOf(town.Ben)).Write(), ben.Write());
    const JsonValue profile = town.Call(town.Mia, EndpointType::Profile, "fetch", {})["profile"];
    EXPECT_EQ(profile["gold"].AsInt(), LocalTown::StartingGold);
    EXPECT_TRUE(LocalServer::Accounts::Find(town.Backend, "Mia").empty());

    EXPECT_TRUE(town.Backend.SaveChanges());
    // With its quotes, which no hash or key has.
    EXPECT_EQ(Files::Read(Files::Join(town.Folder, "players.db")).value().find("\"Mia\""), std::string::npos)
        << "The name is still on the disk.";
}

TEST(BackendAccess, EachNewcomerTakesOneGrant) {
    LocalTown town;
    // Two grants that name nobody, for three players. Zoe is added before the loop body first
    // runs, yet Mia and Ben get the grants because they open their sessions earlier, and none is
    // left for her.
    for (int i = 0; i < 2; i++)
        BackendCalls::AsOperator(town.Backend, "grant", JsonValue().Set("tester", true));
    for (const std::string& ouid : {town.Mia, town.Ben, BackendCalls::AddPlayer(town.Backend, "Zoe")}) {
        const JsonValue session = Open(town.Backend, ouid, "device of " + ouid)["data"];
        EXPECT_EQ(session["allowTP"].AsBool(), town.Backend.AccountOf(ouid).username != "Zoe");
    }
}

TEST(BackendAccess, AGrantForADeviceWaitsForIt) {
    LocalTown town;
    // The same device is granted twice on purpose. Both count as one, otherwise Ben would get the
    // second when he opens a session on Mia's device.
    for (int i = 0; i < 2; i++)
        BackendCalls::AsOperator(town.Backend, "grant", JsonValue().Set("tester", true).Set("deviceId", "Mia's"));
    const auto isTester = [&](const std::string& ouid, const char* device) {
        return Open(town.Backend, ouid, device)["data"]["allowTP"].AsBool();
    };
    EXPECT_FALSE(isTester(town.Ben, "Ben's"));
    EXPECT_TRUE(isTester(town.Mia, "Mia's"));
    EXPECT_FALSE(isTester(town.Ben, "Mia's"));
}

TEST(BackendAccess, ForgottenPasswordIsGivenAnew) {
    LocalTown town;
    // Gives the password by the key chosen and returns whether Mia has it now. Each call needs a
    // new password, or the one before would make the check pass.
    const auto give = [&](const char* key, const std::string& player, const char* password) {
        BackendCalls::AsOperator(town.Backend, "grant", JsonValue().Set(key, player).Set("password", password));
        return LocalServer::Accounts::HasPassword(town.Backend, town.Mia, password);
    };
    EXPECT_TRUE(give("username", "mia", "Secret21"));
    EXPECT_TRUE(give("ouid", town.Mia, "Secret22"));
    // The grant found her by "mia", but that spelling must not replace her own.
    EXPECT_EQ(town.Backend.AccountOf(town.Mia).username, "Mia");
}

TEST(BackendAccess, WhoGuessesPasswordsWaitsAndKeepsNobodyOut) {
    LocalTown town;
    LocalServer::Accounts::SetCredentials(town.Backend, town.Mia, "Mia", "Secret21");
    // Makes this device known to Mia's account, which is what later lets her in while others wait.
    Open(town.Backend, town.Mia, "Mia's");
    auto resultOf = [&](const char* device, const char* password, const char* call = "orvoUsernameAndPasswordLogin") {
        return town.ResultOf(town.Ben, EndpointType::Account, call,
                             JsonValue().Set("username", "mia").Set("password", password).Set("deviceId", device));
    };
    // From the fifth on, each makes the name wait for ten seconds.
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(resultOf("Ben's", "Secret20"), ResultCode::OrvoAuthInvalidLoginCredentials);
    // The right password is refused too, and with another code than a wrong one, so a guesser
    // learns nothing during the wait. The other call that takes a password shares the wait, so it
    // is no way round.
    EXPECT_EQ(resultOf("Ben's", "Secret21"), ResultCode::OrvoAuthFailed);
    EXPECT_EQ(resultOf("", "Secret21", "orvoTransfer_Phase0"), ResultCode::OrvoAuthFailed);
    // On the known device the password is still looked at, as the code for wrong credentials
    // shows.
    EXPECT_EQ(resultOf("Mia's", "Secret20"), ResultCode::OrvoAuthInvalidLoginCredentials);
    // Eleven seconds pass the wait of ten. The next wrong guess is answered again but starts a new
    // wait at once, without another five tries.
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(11));
    EXPECT_EQ(resultOf("Ben's", "Secret20"), ResultCode::OrvoAuthInvalidLoginCredentials);
    EXPECT_EQ(resultOf("Ben's", "Secret21"), ResultCode::OrvoAuthFailed);
    // The order matters: the login from the known device lifts the wait, so that a device never
    // seen before gets in right after it.
    EXPECT_EQ(resultOf("Mia's", "Secret21"), ResultCode::Ok);
    EXPECT_EQ(resultOf("Mia's new one", "Secret21"), ResultCode::Ok);
}

TEST(BackendAccess, NamesAreUnderstoodAsTheyAreTypedButNeverForAnother) {
    LocalTown town;
    std::map<std::string, std::string> players;
    for (const char* name : {"Işık", "İrem", "Isı", "ısI"})
        players[BackendCalls::AddPlayer(town.Backend, name)] = name;
    players[town.Mia] = "Mia";
    for (const auto& [ouid, name] : players)
        LocalServer::Accounts::SetCredentials(town.Backend, ouid, name, "Secret21");
    const std::pair<const char*, const char*> cases[] = {{"mia", "Mia"},    {" Mia\u00A0", "Mia"}, {"ışık", "Işık"},
                                                         {"IŞIK ", "Işık"}, {"irem", "İrem"},      {"isı", "Isı"},
                                                         {"ısı", ""},       {"Işıl", ""},          {" ", ""}};
    for (const auto& [typed, name] : cases) {
        const auto found = LocalServer::Accounts::Identify(
            town.Backend, JsonValue().Set("username", typed).Set("password", "Secret21"), "device");
        // An id that isn't in the map gives an empty name here, which is what the cases without a
        // match expect.
        EXPECT_EQ(players[found.Ouid], name) << typed;
    }
}

TEST(BackendAccess, DevicesOfOthersStayTheirs) {
    LocalTown town;
    const JsonValue device = JsonValue().Set("deviceId", "phone");
    EXPECT_EQ(town.ResultOf(town.Ben, EndpointType::Account, "orvoDeviceIdMap", device), ResultCode::Ok);
    // A device that belongs to somebody can't be taken over. It has to be released by its owner
    // first, after which the same call succeeds.
    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Account, "orvoDeviceIdMap", device), ResultCode::BadParameters);
    EXPECT_EQ(town.Backend.Find(&LocalServer::StoredState::devices, "phone"), town.Ben);
    EXPECT_EQ(town.ResultOf(town.Ben, EndpointType::Account, "deleteDeviceIdMap", device), ResultCode::Ok);
    EXPECT_EQ(town.ResultOf(town.Mia, EndpointType::Account, "orvoDeviceIdMap", device), ResultCode::Ok);
}

TEST(BackendAccess, NamesAreAsLongAsTheFormTakesThem) {
    LocalTown town;
    // From 3 to 20 letters. The umlauts are 20 letters but 40 bytes in UTF-8, so counting bytes
    // would refuse them, while the alphabet up to u has 21. "Zoe Zoe" is short enough and fails
    // for its space.
    for (auto [name, isValid] : {std::pair("Zoe", true),
                                 {"Zo", false},
                                 {"äöüäöüäöüäöüäöüäöüäö", true},
                                 {"abcdefghijklmnopqrstu", false},
                                 {"Zoe Zoe", false}}) {
        const JsonValue answer =
            town.Call(town.Mia, EndpointType::Account, "orvoCheckUsername", JsonValue().Set("username", name));
        EXPECT_EQ(answer["body"]["valid"].AsBool(), isValid) << name;
    }
}
