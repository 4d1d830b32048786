/*
 * Plays a guest who turns the account into a named one or links the device to an existing account,
 * against a local backend. Guest signs on first and then clears what was recorded, so Player.Seen
 * and refreshes hold what came after. Upgrade and Transfer start the request, let 20 seconds pass
 * and return the answer that the callback left. The tests compare this answer with the session,
 * the dialogs the player saw and the calls that were made, also when answers get lost or steps
 * fail.
 */
#include "localserver/accounts/Accounts.h"

#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "services/core/ServicePlace.h"
#include "services/core/accounts/OrvoAccountTransfer.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientWithBackend.h"

using OrvoAccountTransfer::TransferResult;
using OrvoAccountUpgrading::AccountUpgradeResult;
using Texts = std::vector<std::string>;

namespace {

// Names of the services in the order they were refreshed. It outlives a test, so Guest empties it.
Texts refreshes;

}  // namespace

// Stand in for services of a later floor.
class RefreshedService : public BackendService {
    DESCRIBED(RefreshedService, BackendService)

public:
    void SetEndpoints(const std::string&, const Ptr<AuthData>&) override {}
    void OnRebootApplication() override {}
    void Refresh(std::function<void()> callback) override {
        refreshes.push_back(GetClass().Name());
        if (callback)
            callback();
    }
};
DESCRIBE(RefreshedService) {}

class Profile : public RefreshedService {
    DESCRIBED(Profile, RefreshedService)
};
DESCRIBE(Profile) {}

class Packages : public RefreshedService {
    DESCRIBED(Packages, RefreshedService)
};
DESCRIBE(Packages) {}

namespace {

const ServicePlaceOf<Profile> profile(ServiceEnum::Profile, &ServicesManager::Profile);
const ServicePlaceOf<Packages> packages(ServiceEnum::Packages, &ServicesManager::Packages);

// Whose progress the account keeps when the player links this device to it.
constexpr auto OfThisDevice = UserChoice::Option_1, OfTheAccount = UserChoice::Option_2;

// A guest is signed on.
struct Guest : ClientWithBackend {
    // Root is declared before Ouid and so is set first. Ouid is a copy and stays the guest's id
    // whatever happens to the session later.
    Guest() : Root(SignOn()), Ouid(Root.AuthData()->ouid) {
        Player.Seen.clear();
        refreshes.clear();
    }
    AccountUpgradeResult Upgrade(const std::string& username) {
        AuthBase::UpgradeAccountRequest registration;
        registration.username = username;
        registration.emailAddress = username + "@home";
        registration.password = registration.passwordConfirmation = "Secret12";
        registration.country = "SE";
        registration.legalDocumentIds = {1, 2};
        std::optional<AccountUpgradeResult> result;
        OrvoAccountUpgrading::UpgradeAccount(registration, [&](auto answer) { result = answer; });
        Run(20);
        // Throws if the callback has not come within the 20 seconds, which ends the test instead
        // of comparing an empty answer.
        return result.value();
    }
    TransferResult Transfer(const std::string& password = "Secret12") {
        std::optional<TransferResult> result;
        OrvoAccountTransfer::Transfer({"Mia", password}, [&](auto answer) { result = answer; });
        Run(20);
        return result.value();
    }
    std::string AddMia(bool hasPlayed = true) {
        std::string mia = LocalServer::Accounts::Add(Backend, "Mia", "Secret12");
        LocalServer::Account& account = Backend.ChangeAccount(mia);
        account.accepted = {{"1", true}, {"2", true}};
        // An earlier session is what makes the account count as played. Only then is the player
        // asked whose progress to keep.
        if (hasPlayed)
            account.sessions.push_back({.token = "earlier"});
        return mia;
    }

    ServicesManager& Root;
    const std::string Ouid;
};

// The backend does what is asked, unless it doesn't even hear it.
void LoseAnswers(Guest& client, const std::string& path, bool isHeard = true) {
    // A copy of the handlers as they are before the next line replaces the one for this path.
    // Without it, the new handler would find only itself and call itself without end.
    auto usual = std::make_shared<const HttpHandlers>(client.Http.Handlers);
    client.Http.Handlers.Add("POST", path, [=](const ServerRequest& request) {
        if (isHeard)
            usual->Answer(request);
        // Status 0 means that no answer came, which the tests below see as HTTPError.
        return ServerReply{.Status = 0};
    });
}

}  // namespace

TEST(Accounts, GuestGetsANameAndKeepsTheAccount) {
    Guest client;
    std::string guestToken = client.Root.AuthData()->token;
    EXPECT_EQ(client.Upgrade("Ben"), AccountUpgradeResult::Success);
    EXPECT_EQ(client.Player.Seen, (Texts{"document legalDocs.PP.name", "document legalDocs.COC.name"}));
    EXPECT_EQ(refreshes, (Texts{"Profile", "Packages"}));
    EXPECT_EQ(client.Calls(EndpointType::Account, "orvoUsernameAndPasswordLogin").size(), 1u);

    auto session = client.Root.AuthData();
    EXPECT_EQ(session->ouid, client.Ouid);
    EXPECT_EQ(session->nickname, "Ben");
    EXPECT_EQ(session->orvoCountry, "SE");
    EXPECT_FALSE(session->isAnonymousAccount);
    EXPECT_NE(session->token, guestToken);

    client.Root.OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->nickname, "Ben");
}

TEST(Accounts, ARefusedNameChangesNothing) {
    Guest client;
    client.AddMia();
    auto session = client.Root.AuthData();
    // The name on the backend is "Mia": names that differ only in capitals count as the same.
    EXPECT_EQ(client.Upgrade("mia"), AccountUpgradeResult::Failure);
    EXPECT_EQ(client.Player.Seen, Texts{"error UpgradeAccountUsernameTaken"});
    EXPECT_EQ(client.Root.AuthData(), session);
    EXPECT_EQ(refreshes, Texts{});
}

TEST(Accounts, ALostAnswerDoesNotHideTheNewName) {
    for (bool isNamed : {true, false}) {
        Guest client;
        LoseAnswers(client, "/Account/orvoUpgradeAccount", isNamed);
        // With isNamed the backend has renamed the account and only the answer is missing, so the
        // client has to find out and report Success. Without it the request was not heard, the
        // guest stays anonymous and sees the error.
        EXPECT_EQ(client.Upgrade("Ben"), isNamed ? AccountUpgradeResult::Success : AccountUpgradeResult::Failure);
        EXPECT_EQ(client.Root.AuthData()->ouid, client.Ouid);
        EXPECT_EQ(client.Root.AuthData()->isAnonymousAccount, !isNamed);
        if (!isNamed)
            EXPECT_EQ(client.Player.Seen, Texts{"error HTTPError"});
    }
}

TEST(Accounts, AFailedSecondSignOnDoesNotUndoTheUpgrade) {
    Guest client;
    client.AnswerOnce("/Account/orvoUsernameAndPasswordLogin", {.Status = 500});
    EXPECT_EQ(client.Upgrade("Ben"), AccountUpgradeResult::Success);
    // The error of the sign-on is shown, yet the name counts, because the backend had already
    // given it.
    EXPECT_EQ(client.Player.Seen.back(), "error ClientHttpErrorUnknown");
    EXPECT_EQ(client.Root.AuthData()->nickname, "Ben");
}

TEST(Accounts, DeviceIsLinkedAndKeepsItsProgress) {
    for (bool hasPlayed : {false, true}) {
        Guest client;
        const std::string mia = client.AddMia(hasPlayed);
        Texts thrownOut;
        client.Backend.Push = [&](const std::string& ouid, auto&&...) { thrownOut.push_back(ouid); };
        client.Player.Choices = {OfThisDevice};
        EXPECT_EQ(client.Transfer(), TransferResult::Success);
        Texts seen{"document legalDocs.PP.name", "document legalDocs.COC.name"};
        // The choice comes before the documents. An account that was never played has no progress
        // to choose, so the question is left out.
        if (hasPlayed)
            seen.insert(seen.begin(), "profiles account.transfer.profilechoice.title");
        EXPECT_EQ(client.Player.Seen, seen);
        EXPECT_EQ(refreshes, (Texts{"Profile", "Packages"}));
        EXPECT_EQ(thrownOut, Texts{mia}) << "She may be playing on another device.";
        EXPECT_EQ(client.Root.AuthData()->ouid, client.Ouid);
        EXPECT_EQ(client.Root.AuthData()->nickname, "Mia");
        EXPECT_FALSE(client.Root.AuthData()->isAnonymousAccount);
    }
}

TEST(Accounts, DeviceIsLinkedAndTakesTheOtherProgress) {
    Guest client;
    std::string mia = client.AddMia();
    client.Player.Choices = {OfTheAccount};
    // Taking the other progress changes the id, so the client has to start anew; the sign-on after
    // the reboot brings Mia's id.
    EXPECT_EQ(client.Transfer(), TransferResult::SuccessWithReboot);
    EXPECT_EQ(Scenes::Active(), "RebootScene");
    client.Root.OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->ouid, mia);
}

TEST(Accounts, ANewSignOnShowsWhatATransferWithoutAnAnswerHasDone) {
    Guest client;
    const std::string mia = client.AddMia();
    client.Player.Choices = {OfTheAccount};
    LoseAnswers(client, "/Account/orvoTransfer_Phase1");
    // The client cannot know whether the link was made. It reboots, and the next sign-on shows
    // what the backend has done.
    EXPECT_EQ(client.Transfer(), TransferResult::SuccessWithReboot);
    EXPECT_EQ(client.Player.Seen.back(), "error HTTPError");
    client.Root.OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->ouid, mia);
}

TEST(Accounts, AStoppedTransferLeavesTheGuest) {
    // FailsAt names the call that the backend refuses, or is empty. Accepted counts the calls that
    // record a document, even if the call itself was refused.
    struct Case {
        const char* What;
        const char* Password;
        UserChoice Choice;
        std::vector<bool> Accepts;
        const char* FailsAt;
        Texts Seen;
        size_t Accepted;
    };
    constexpr auto Profiles = "profiles account.transfer.profilechoice.title";
    constexpr auto Privacy = "document legalDocs.PP.name";
    constexpr auto Conduct = "document legalDocs.COC.name";
    // With {true, false} the second document is declined, so one call records the first. With
    // {true} alone both are accepted, as the two calls of the last row show.
    const Case cases[] = {
        {"wrong password", "no", OfThisDevice, {true}, "", {"error OrvoAuthInvalidLoginCredentials"}, 0},
        {"no choice", "Secret12", UserChoice::Cancel, {true}, "", {Profiles}, 0},
        {"declined document",
         "Secret12",
         OfTheAccount,
         {true, false},
         "",
         {Profiles, Privacy, Conduct, "error ClientUserRejectedDocError"},
         1},
        {"unrecorded document",
         "Secret12",
         OfTheAccount,
         {true},
         "orvoTransfer_AcceptLegalDocument",
         {Profiles, Privacy, "error InternalError", "error OrvoAcceptLegalDocumentsUnknownFailure"},
         1},
        {"refused link",
         "Secret12",
         OfThisDevice,
         {true},
         "orvoTransfer_Phase1",
         {Profiles, Privacy, Conduct, "error InternalError"},
         2},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.What);
        Guest client;
        client.AddMia();
        client.Player.Choices = {row.Choice};
        client.Player.AcceptsDocuments = row.Accepts;
        // A result code in an otherwise good reply, not a failed connection; the player sees it as
        // InternalError.
        if (*row.FailsAt)
            client.AnswerOnce(std::string("/Account/") + row.FailsAt, {.Body = R"({"resultCode": 3})"});
        auto session = client.Root.AuthData();
        EXPECT_EQ(client.Transfer(row.Password), TransferResult::Failure);
        EXPECT_EQ(client.Player.Seen, row.Seen);
        EXPECT_EQ(client.Calls(EndpointType::Account, "orvoTransfer_AcceptLegalDocument").size(), row.Accepted);
        EXPECT_EQ(client.Root.AuthData(), session);
    }
}
