/*
 * Checks how a form learns whether a username and an email can still be used. CheckUsername and
 * CheckEmail take the text, RefreshChecks sends what is due and returns the state known so far,
 * and client.Run lets time pass so that answers come in. A result therefore takes two calls of
 * RefreshChecks with a run between them.
 */
#include "services/core/accounts/AccountChecks.h"

#include <memory>

#include <gtest/gtest.h>

#include "localserver/accounts/Accounts.h"
#include "tests/support/localserver/ClientWithBackend.h"

using Status = AccountChecks::CheckStatus;

TEST(AccountChecks, TellsWhatIsFree) {
    ClientWithBackend client;
    LocalServer::Accounts::Add(client.Backend, "Mia", "Secret12");
    client.SignOn();
    AccountChecks checks;
    auto check = [&](const std::string& username, const std::string& email) {
        checks.CheckUsername(username);
        checks.CheckEmail(email);
        checks.RefreshChecks();
        client.Run(0.1);
        auto state = checks.RefreshChecks();
        return std::pair(state.Username, state.Email);
    };
    EXPECT_EQ(check("", ""), std::pair(Status::Unchecked, Status::Unchecked));
    // The account is named Mia, so a different case does not make the name free.
    EXPECT_EQ(check("mia", "nonsense"), std::pair(Status::Taken, Status::Invalid));
    EXPECT_EQ(check("Ben", "ben@home"), std::pair(Status::Valid, Status::Valid));
    // Three names were checked but two were sent: the empty one stays Unchecked without a request.
    EXPECT_EQ(client.Calls(EndpointType::Account, "orvoCheckUsername").size(), 2u);
}

TEST(AccountChecks, ReadsEveryAnswer) {
    struct Case {
        const char* Answer;
        Status Username;
        Status Email;
    };
    // Both checks get the same answer but read it in their own way. The first row's exists makes
    // the username Taken and leaves the email Valid; 40910 means Taken for the username alone, and
    // 40911 for the email alone. A resultCode of 3 outweighs a body that looks good.
    const Case cases[] = {
        {R"({"body": {"valid": true, "exists": true, "status_code": 200}})", Status::Taken, Status::Valid},
        {R"({"body": {"valid": true, "status_code": 40910}})", Status::Taken, Status::Invalid},
        {R"({"body": {"valid": true, "status_code": 40911}})", Status::Invalid, Status::Taken},
        {R"({"body": {"valid": true, "status_code": 40900}})", Status::Invalid, Status::Invalid},
        {R"({"resultCode": 3, "body": {"valid": true, "status_code": 200}})", Status::Invalid, Status::Invalid},
        {"{}", Status::Invalid, Status::Invalid},
        // The login page of a hotel's network says nothing about them.
        {"<html>", Status::Unchecked, Status::Unchecked},
    };
    ClientWithBackend client;
    client.SignOn();
    for (const Case& row : cases) {
        client.Http.Answer("POST", "/Account/orvoCheckUsername", {.Body = row.Answer});
        client.Http.Answer("POST", "/Account/orvoCheckEmail", {.Body = row.Answer});
        // A new object for each row, so that no status is left over from the row before.
        AccountChecks checks;
        checks.CheckUsername("Ben");
        checks.CheckEmail("ben@home");
        checks.RefreshChecks();
        client.Run(0.1);
        EXPECT_EQ(checks.RefreshChecks().Username, row.Username) << row.Answer;
        EXPECT_EQ(checks.RefreshChecks().Email, row.Email) << row.Answer;
    }
}

TEST(AccountChecks, DropsAnswersForWhatHasChanged) {
    ClientWithBackend client;
    client.SignOn();
    client.Http.Answer("POST", "/Account/orvoCheckUsername",
                       {{.Body = R"({"body": {"valid": true, "status_code": 200}})", .Delay = 1}, {.Body = "{}"}});
    AccountChecks checks;
    checks.CheckUsername("Ben");
    checks.RefreshChecks();
    checks.CheckUsername("Ben2");
    client.Run(0.5);
    EXPECT_EQ(checks.RefreshChecks().Username, Status::Unchecked);
    // While the first request is on its way, the changed name waits and is not sent beside it.
    EXPECT_EQ(client.Calls(EndpointType::Account, "orvoCheckUsername").size(), 1u);
    client.Run(0.6);
    // After 1.1 seconds the answer for Ben is in and is dropped, as the name is Ben2 by now. This
    // call sends the request for the new name.
    EXPECT_EQ(checks.RefreshChecks().Username, Status::Unchecked);
    client.Run(0.1);
    EXPECT_EQ(checks.RefreshChecks().Username, Status::Invalid);
}

TEST(AccountChecks, TheFormMayCloseWhileAnAnswerIsOnItsWay) {
    ClientWithBackend client;
    client.SignOn();
    auto checks = std::make_unique<AccountChecks>();
    checks->CheckUsername("Ben");
    checks->RefreshChecks();
    // The request is still open here, and its answer arrives during the run below, when the object
    // is gone. Nothing is compared; the test passes by getting to its end.
    checks.reset();
    client.Run(1);
}
