#pragma once

#include <cstdint>
#include <string>

#include "engine/net/ExpectedAnswer.h"
#include "services/core/HTTPUtils.h"

// Asks the account service whether a user name and an e-mail address are acceptable and free. A form sets what the
// player has typed and asks for the state in every frame.
class AccountChecks {
public:
    NESTED_ENUM(CheckStatus, int32_t, Unchecked, Valid, Invalid, Taken);
    struct State {
        CheckStatus Username;
        CheckStatus Email;
    };

    AccountChecks() = default;
    AccountChecks(const AccountChecks&) = delete;
    ~AccountChecks() { AbortChecks(); }

    // A new value is not checked yet.
    void CheckUsername(const std::string& username) { _usernameCheck.SetValue(username); }
    void CheckEmail(const std::string& email) { _emailCheck.SetValue(email); }
    // Asks for what is not checked yet.
    State RefreshChecks();
    void AbortChecks();

    struct CheckUsernameResponse;
    struct CheckEmailResponse;

private:
    struct OrvoCheck {
        CheckStatus Status = CheckStatus::Unchecked;
        std::string Value;
        ExpectedAnswer Answer;
        // In real seconds since the start.
        double NextTry = 0;

        void SetValue(const std::string& value);
        bool NeedsRequest() const;
        void Abort();
    };
    template <class Response, class Request>
    static void Send(OrvoCheck& check, const Request& request, const std::string& path);

    OrvoCheck _usernameCheck;
    OrvoCheck _emailCheck;
};
