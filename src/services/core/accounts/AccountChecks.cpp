#include "services/core/accounts/AccountChecks.h"

#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthBase.h"

using CheckStatus = AccountChecks::CheckStatus;

struct AccountChecks::CheckUsernameResponse : HTTPUtils::BaseResult {
    DESCRIBED(CheckUsernameResponse, HTTPUtils::BaseResult)

    struct Body {
        DESCRIBED(Body)

        bool valid = false;
        bool exists = false;
        int32_t status_code = 0;
    };
    Body body;
};

struct AccountChecks::CheckEmailResponse : HTTPUtils::BaseResult {
    DESCRIBED(CheckEmailResponse, HTTPUtils::BaseResult)

    struct Body {
        DESCRIBED(Body)

        bool valid = false;
        int32_t status_code = 0;
    };
    Body body;
};

DESCRIBE(AccountChecks::CheckUsernameResponse::Body, valid, exists, status_code);
DESCRIBE(AccountChecks::CheckUsernameResponse, body);
DESCRIBE(AccountChecks::CheckEmailResponse::Body, valid, status_code);
DESCRIBE(AccountChecks::CheckEmailResponse, body);

namespace {

constexpr double SecondsBetweenTries = 3;
constexpr int32_t Checked = 200;
constexpr int32_t UsernameTaken = 40910;
constexpr int32_t EmailTaken = 40911;

CheckStatus StatusOf(const AccountChecks::CheckUsernameResponse::Body& body) {
    if (body.exists || body.status_code == UsernameTaken)
        return CheckStatus::Taken;
    return body.status_code == Checked && body.valid ? CheckStatus::Valid : CheckStatus::Invalid;
}

CheckStatus StatusOf(const AccountChecks::CheckEmailResponse::Body& body) {
    if (body.status_code == EmailTaken)
        return CheckStatus::Taken;
    return body.status_code == Checked && body.valid ? CheckStatus::Valid : CheckStatus::Invalid;
}

}  // namespace

AccountChecks::State AccountChecks::RefreshChecks() {
    if (_usernameCheck.NeedsRequest())
        Send<CheckUsernameResponse>(_usernameCheck, AuthBase::CheckUsernameRequest{.username = _usernameCheck.Value},
                                    "orvoCheckUsername");
    if (_emailCheck.NeedsRequest())
        Send<CheckEmailResponse>(_emailCheck, AuthBase::CheckEmailRequest{.email = _emailCheck.Value},
                                 "orvoCheckEmail");
    return {_usernameCheck.Status, _emailCheck.Status};
}

void AccountChecks::AbortChecks() {
    _usernameCheck.Abort();
    _emailCheck.Abort();
}

template <class Response, class Request>
void AccountChecks::Send(OrvoCheck& check, const Request& request, const std::string& path) {
    auto answered = [&check, value = check.Value, ticket = check.Answer.Expect()](const Response& response) {
        if (!ticket)
            return;
        check.Answer.GiveUp();
        if (value != check.Value)
            return;
        // Nothing was heard: the value may be good, and is asked for again.
        if (HTTPUtils::IsAnswerLost(response.resultCode))
            check.NextTry = GameTime::RealSinceStart() + SecondsBetweenTries;
        else
            check.Status = response.resultCode == ResultCode::Ok ? StatusOf(response.body) : CheckStatus::Invalid;
    };
    check.Answer.Keep(HTTPUtils::Post(request, ServicesManager::Instance()->Endpoint(EndpointType::Account), path,
                                      std::nullopt, answered));
}

void AccountChecks::OrvoCheck::SetValue(const std::string& value) {
    if (value == Value)
        return;
    Status = CheckStatus::Unchecked;
    Value = value;
    NextTry = 0;
}

bool AccountChecks::OrvoCheck::NeedsRequest() const {
    return !Answer.IsExpecting() && Status == CheckStatus::Unchecked && !Value.empty() &&
           GameTime::RealSinceStart() >= NextTry;
}

void AccountChecks::OrvoCheck::Abort() {
    Answer.GiveUp();
    SetValue("");
    Status = CheckStatus::Unchecked;
}
