#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "services/core/AvailabilityManager.h"
#include "services/core/HTTPUtils.h"
#include "services/core/auth/AuthData.h"

// The client of one backend service, as the services root sees it.
class BackendService : public Component {
    DESCRIBED(BackendService, Component)

public:
    // The root calls both once, right after it has added the service.
    void SetServiceEnum(ServiceEnum service) { _service = service; }
    virtual void Init() {}
    ServiceEnum GetServiceEnum() const { return _service; }
    // The player has signed on.
    virtual void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData);
    // The player leaves: sends all that was done and the service has held back until now.
    virtual std::vector<Ptr<HttpRequest>> SendHeldBack() { return {}; }
    // Forgets the session and gives up all requests. What is held back and would be lost with the session leaves
    // before.
    virtual void OnRebootApplication() = 0;
    // Fetches the service's document anew. The callback runs once that is done, whether it worked or not.
    virtual void Refresh(std::function<void()> callback = {});

    // Both are empty while nobody is signed on.
    const std::string& EndPoint() const { return _endPoint; }
    const std::string& AuthToken() const { return _authToken; }

    // Calls the service in the player's session, as HTTPUtils does. The client doesn't end before the answer; see
    // `Engine::Quit`. What may be under way only once is a ServiceAction.
    template <class Body, class Answered>
    Ptr<HttpRequest> Post(const std::string& path, const Body& body, Answered answered) const {
        return PostInTurn({}, path, body, std::move(answered));
    }
    // For what sets something that another call may set, too, such as "deck 7": the last one holds, even when an
    // earlier one is lost and repeated. What buys, claims or sends something is no such call.
    template <class Body, class Answered>
    Ptr<HttpRequest> PostInTurn(const std::string& what, const std::string& path, const Body& body,
                                Answered answered) const {
        if (!CanCall()) {
            answered(HTTPUtils::Failed<HTTPUtils::AnswerTo<Answered>>());
            return nullptr;
        }
        Ptr<HttpRequest> request = HTTPUtils::Post(body, _endPoint, path, _authToken, std::move(answered), what);
        Engine::WaitBeforeEnd(request);
        return request;
    }
    template <class Answered>
    Ptr<HttpRequest> Get(const std::string& path, Answered answered) const {
        return HTTPUtils::Get(_endPoint, path, _authToken, std::move(answered));
    }

protected:
    void ForgetSession();

private:
    // Asked before all that players do at the service.
    bool CanCall() const;

    ServiceEnum _service = ServiceEnum::General;
    std::string _endPoint;
    std::string _authToken;
};
