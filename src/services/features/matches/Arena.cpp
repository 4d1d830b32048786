/*
 * Keeps the record of the player's arena runs and sends the actions that change them. Each action
 * checks CanAct, then posts through Act, which hands the record of a good answer to Take before
 * the caller is told. Fetched answers go through Take as well, so the runs in the record have
 * their arena type set. After a failure, all actions but Resign go through OrFindOut, which
 * fetches the runs again and judges by them whether the action took effect.
 */
#include "services/features/matches/Arena.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "services/core/ServicePlace.h"

static const ServicePlaceOf<Arena> arenaPlace(ServiceEnum::Arena, &ServicesManager::Arena);

namespace {

struct PurchaseArenaRequest {
    DESCRIBED(PurchaseArenaRequest)

    std::string arenaType;
    // "gold" or "tickets", as Purchase fills it in.
    std::string currencyType;
};

struct ResignArenaRequest {
    DESCRIBED(ResignArenaRequest)

    std::string arenaType;
};

struct SelectCardRequest {
    DESCRIBED(SelectCardRequest)

    std::string arenaType;
    int32_t cardTypeHash = 0;
};

struct SelectClassRequest {
    DESCRIBED(SelectClassRequest)

    std::string arenaType;
    int32_t classTypeHash = 0;
};

DESCRIBE(PurchaseArenaRequest, arenaType, currencyType);
DESCRIBE(ResignArenaRequest, arenaType);
DESCRIBE(SelectCardRequest, arenaType, cardTypeHash);
DESCRIBE(SelectClassRequest, arenaType, classTypeHash);

// The text must match exactly. An unknown one is logged and does not throw, so such a run stays in
// the list, where a search for Solo or Versus passes it by.
ArenaType TypeOf(const std::string& name) {
    if (name == "solo")
        return ArenaType::Solo;
    if (name == "versus")
        return ArenaType::Versus;
    Log::Error("received unknown arena type string: " + name);
    return ArenaType::Unknown;
}

// What has failed may be done all the same: by this call, whose answer was lost, or by an earlier one. The list of runs
// tells, as soon as it comes. By then another player may have signed on, who has other runs and was refused nothing.
Arena::Completion OrFindOut(const Ref<Arena>& arena, std::function<bool()> isDone, Arena::Completion completed) {
    // The connection is noted when the action starts, not when its answer comes, so that the test
    // below is about the player who acted.
    return [=, session = ServicesManager::Connection()](bool succeeded) {
        // A success needs no second look. Without the service there is nothing to ask, so the
        // failure is passed on as it is.
        if (succeeded || !arena)
            return completed(succeeded);
        arena->Refresh([=] {
            // The session is tested first, so that isDone never judges by the runs of another
            // player. If the session is gone, the caller gets false and no failure is reported.
            const bool wasDone = session && isDone();
            if (session && !wasDone)
                ServiceAction::ReportFailure(*arena);
            completed(wasDone);
        });
    };
}

}  // namespace

DESCRIBE(ArenaClientMatch, orderIndex, avatarTypeHash, scenarioModifierTypeHash, scenarioTypeHash, laneTypeHash1,
         laneTypeHash2, featuredMatchTypeHash, deckTypeHash, losses, wins, completed, canSelect);
DESCRIBE(ArenaClientInstance, phase, arenaType, arenaTypeEnum, isCompleted, hasRewards, selectedClassTypeHash,
         potentialClassTypeHashes, cardSelectionTypeHashes, cardTypeHashes, premiums, matches);
DESCRIBE(ArenaClientDataStruct, costGold, costTickets, instances);
DESCRIBE(FetchArenaIntancesResult, clientData);
DESCRIBE(Arena) {}

// --- The runs ---

void Arena::Take(const Ptr<ArenaClientDataStruct>& clientData) {
    // The answer to a resignation has no data.
    if (!clientData)
        return;
    // The types are set before the record is put in place, because FindRun searches by them and
    // not by the text.
    for (const Ptr<ArenaClientInstance>& run : clientData->instances)
        run->arenaTypeEnum = TypeOf(run->arenaType);
    _arenaClientData = clientData;
}

// Dropping the record also makes ShouldAutoRefresh true again, so the runs count as not loaded.
void Arena::Abort() {
    PolledService::Abort();
    _postRequest.Abort();
    _arenaClientData = nullptr;
}

// --- Actions ---

void Arena::Purchase(const std::string& arenaType, ArenaPurchaseCurrencyType currencyType, Completion completed) {
    // A refused action calls completed before it returns, here and in the other actions.
    if (!CanAct())
        return completed(false);
    using enum ArenaPurchaseCurrencyType;
    if (currencyType != Gold && currencyType != Tickets) {
        Log::Error(Format("Calling Purchase arena with unhandled currency: {0}", currencyType));
        return completed(false);
    }
    // A run in that arena is the proof of payment, whichever call has paid for it.
    auto isPaid = [=, this] { return FindRun(TypeOf(arenaType)) != nullptr; };
    // The purchase has cost gold or tickets, so the profile is fetched again. This also happens
    // when the call failed but the list of runs shows that it went through.
    auto ended = [=](bool succeeded) {
        if (succeeded)
            ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
        completed(succeeded);
    };
    Act("purchaseArena", PurchaseArenaRequest{arenaType, currencyType == Gold ? "gold" : "tickets"},
        OrFindOut(this, isPaid, ended));
}

void Arena::Resign(const std::string& arenaType, Completion completed) {
    if (!CanAct())
        return completed(false);
    // A failure is reported straight away here, without a look at the list of runs.
    Act("resignArena", ResignArenaRequest{arenaType}, [this, completed](bool succeeded) {
        if (!succeeded)
            ServiceAction::ReportFailure(*this);
        completed(succeeded);
    });
}

void Arena::SelectCard(const std::string& arenaType, int32_t cardTypeHash, Completion completed) {
    if (!CanAct())
        return completed(false);
    // The number of drafted cards is the proof, since the same card may have been drafted before.
    // It is taken once before the post and again after the refresh: with 12 before, 13 means that
    // the pick has arrived, and 12 that it has failed. Without a run it is 0, which never counts
    // as done.
    auto count = [=, this] {
        const Ptr<ArenaClientInstance> run = FindRun(TypeOf(arenaType));
        return run ? run->cardTypeHashes.size() : 0;
    };
    Act("selectCard", SelectCardRequest{arenaType, cardTypeHash},
        OrFindOut(this, [=, before = count()] { return count() > before; }, std::move(completed)));
}

void Arena::SelectClass(const std::string& arenaType, int32_t classTypeHash, Completion completed) {
    if (!CanAct())
        return completed(false);
    // Only the class asked for counts. If the run has another one, the action has failed.
    auto isSelected = [=, this] {
        const Ptr<ArenaClientInstance> run = FindRun(TypeOf(arenaType));
        return run && run->selectedClassTypeHash == classTypeHash;
    };
    Act("selectClassType", SelectClassRequest{arenaType, classTypeHash},
        OrFindOut(this, isSelected, std::move(completed)));
}

// Without a token nobody is signed on to act for. The second test keeps a new action from starting
// while the answer to the last one is still due.
bool Arena::CanAct() const {
    return !AuthToken().empty() && !_postRequest.IsInFlight();
}

template <class Body>
void Arena::Act(const std::string& path, const Body& body, Completion completed) {
    _postRequest.Post(*this, path, body, [this, completed](const FetchArenaIntancesResult& answer) {
        bool succeeded = answer.resultCode == ResultCode::Ok;
        // The new record is in place before completed runs, so a caller can read the changed runs
        // from its callback. A failed answer leaves the old record as it was.
        if (succeeded) {
            NoteChange();
            Take(answer.clientData);
        }
        completed(succeeded);
    });
}

// The reverse of TypeOf for the two arenas that can be played.
std::string Arena::TextOf(ArenaType type) {
    return type == ArenaType::Solo ? "solo" : type == ArenaType::Versus ? "versus" : "unknown";
}

Ptr<ArenaClientInstance> Arena::FindRun(ArenaType type) const {
    return _arenaClientData ? Lists::Find(_arenaClientData->instances, type, &ArenaClientInstance::arenaTypeEnum)
                            : nullptr;
}
