/*
 * Fetches a service's document again and again until an answer succeeds, the time is up, or the
 * service or session is gone. The callback runs in each of these cases, so it must check the state
 * itself.
 */
#include "services/core/LostAnswer.h"

#include "engine/Answer.h"
#include "engine/CoroutineHandler.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"

static Routine FetchUntilItComes(Ref<PolledService> witness, std::function<void()> callback) {
    constexpr double Patience = 10;
    constexpr float BetweenTries = 1;
    const double end = GameTime::RealSinceStart() + Patience;
    const ExpectedAnswer::Ticket connection = ServicesManager::Connection();
    while (witness && connection) {
        Answer<> fetched;
        witness->Refresh(fetched);
        co_await WaitUntil([fetched, connection] { return fetched.IsGiven() || !connection; });
        // The time limit is checked only after an answer: one that comes after 12 seconds still
        // counts, but no further try follows.
        if (!witness || witness->Status() == PolledService::StatusType::FetchSuccessful ||
            GameTime::RealSinceStart() >= end)
            break;
        co_await WaitRealSeconds(BetweenTries);
    }
    callback();
}

void LostAnswer::AskAgain(PolledService& witness, std::function<void()> callback) {
    CoroutineHandler::Start(FetchUntilItComes(&witness, std::move(callback)));
}
