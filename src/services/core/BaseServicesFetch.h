#pragma once

#include "base/Log.h"
#include "services/core/PolledService.h"

// The client of a service that holds one document, which is fetched on demand: one request at a time, and every 3
// seconds as long as the service lacks its data. After more than 4 failures in a row the player is asked to reconnect.
//
//     class Quests : public BaseServicesFetch<QuestsResponse> {
//         DESCRIBED(Quests, PolledService)
//
template <class TResponse>
class BaseServicesFetch : public PolledService {
protected:
    // The newest good answer; empty until it is there.
    TResponse _document;
    // `_document` is a new one.
    virtual void OnDocument() {}
    // Takes any answer, good or bad. Calls `completed` on every path: until then no further fetch starts. Services that
    // keep something else than the answer do so here.
    virtual void OnResponse(const TResponse& answer, Completed completed) {
        if (answer.resultCode == ResultCode::Ok) {
            _document = answer;
            OnDocument();
        }
        completed();
    }
    void ForgetDocument() override {
        PolledService::ForgetDocument();
        _document = {};
    }

    using AnswerCallback = std::function<void(const TResponse& answer)>;
    virtual Ptr<HttpRequest> SendHttpRequest(const std::string& path, AnswerCallback callback) {
        return Get(path, std::move(callback));
    }

private:
    Ptr<HttpRequest> SendFetch(Answered answered) final {
        return SendHttpRequest(GetUrlPath(), [this, answered](const TResponse& answer) {
            Completed completed = answered(answer.resultCode);
            if (!completed)
                return;
            try {
                OnResponse(answer, completed);
            } catch (...) {
                Log::CurrentException(Name());
                completed();
            }
        });
    }
};
