/*
 * Keeps the list of unopened packages and opens them, singly or in batches. A new list is stored
 * first, then the services that show the account are refreshed, and only when Rewards and Shop are
 * through is the list announced as ready. A delivery that succeeds and the end of a mass opening
 * both ask for a new list. Tickets from ExpectedAnswer tell a late answer whether anyone still
 * waits for it.
 */
#include "services/features/shop/Packages.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "services/core/PubSub.h"
#include "services/core/ServiceAction.h"
#include "services/core/ServicePlace.h"
#include "services/core/neighbours/StartUp.h"

static const ServicePlaceOf<Packages> packagesPlace(ServiceEnum::Packages, &ServicesManager::Packages);

using ItemDesc = MassPackOpeningResponse::ItemDesc;

namespace {

struct DeliverRequest {
    DESCRIBED(DeliverRequest)

    int64_t packageId = 0;
    std::string bundleTypeName;
};

struct MassPackOpeningRequest {
    DESCRIBED(MassPackOpeningRequest)

    int32_t maxTimeInSeconds = 1;
    std::string bundleKey;
};

DESCRIBE(DeliverRequest, packageId, bundleTypeName);
DESCRIBE(MassPackOpeningRequest, maxTimeInSeconds, bundleKey);

}  // namespace

DESCRIBE(PackageDescription, packageId, bundleKey, numRemaining, deliveryMode);
DESCRIBE(ListPackagesResponse, massOpenMinCount, packageInfos);
DESCRIBE(DeliveredContents::DeliveredItem, type, typeHash, isPremium);
DESCRIBE(DeliveredContents, xp, softCurrency, items);
DESCRIBE(DeliverResponse, delivered);
DESCRIBE(MassPackOpeningResponse::ItemDesc, typeHash, numRegular, numPremium);
DESCRIBE(MassPackOpeningResponse, remaining, delivered);
DESCRIBE(Packages) {}

// --- The list ---

void Packages::Init() {
    // Whatever the push carries is ignored; the whole list is fetched again.
    PubSub::AddPushHandler("packages", this, [this](auto&&...) { Refresh(); });
}

// Asks the base class's IsReady and not the override, which stays false until the dependent
// services are through as well.
bool Packages::ShouldAutoRefresh() const {
    return StartUp::Get().IsIniting() && !PolledService::IsReady();
}

// A failed answer leaves the old list, counts and readiness as they were, but completed still
// runs, so that nobody is left waiting.
void Packages::OnResponse(const ListPackagesResponse& answer, Completed completed) {
    if (answer.resultCode != ResultCode::Ok)
        return completed();
    _packageDescriptions = answer.packageInfos;
    _massOpenMinCount = answer.massOpenMinCount;
    _totalPackagesRemaining = 0;
    // Counts all entries, also those that CanBeOpened rejects.
    for (const PackageDescription& package : _packageDescriptions)
        _totalPackagesRemaining += package.numRemaining;
    CountByBundleKey();
    RefreshAccount(std::move(completed));
}

void Packages::CountByBundleKey() {
    _bundleKeyCountLookup.clear();
    // Several entries may share a key, so they add up: 2 and 3 remaining give 5.
    for (const PackageDescription& package : _packageDescriptions)
        _bundleKeyCountLookup[package.bundleKey] += package.numRemaining;
}

void Packages::RefreshAccount(Completed completed) {
    auto services = ServicesManager::Instance();
    // Nothing waits for these five. Only Rewards and then Shop are chained below, and the callback
    // of Shop makes the announcement.
    for (ServiceEnum service : {ServiceEnum::Inventory, ServiceEnum::Campaign, ServiceEnum::Quests,
                                ServiceEnum::Profile, ServiceEnum::GenericInventory})
        services->RefreshService(service);

    // Who waits for a fetch keeps waiting over a log-out, but this list is gone then.
    auto announce = [this, completed, ticket = _accountRefresh.Expect()] {
        if (!ticket)
            return completed();
        PubSub::CreatePushNotification("packages_refresh");
        _isReady = true;
        completed();
    };
    services->RefreshService(ServiceEnum::Rewards,
                             [announce] { ServicesManager::Instance()->RefreshService(ServiceEnum::Shop, announce); });
}

void Packages::OnRebootApplication() {
    PolledService::OnRebootApplication();
    // Otherwise a refresh begun before the reboot could set _isReady again for the list that is
    // cleared here.
    _accountRefresh.GiveUp();
    _isReady = false;
    _packageDescriptions.clear();
    _totalPackagesRemaining = 0;
    _bundleKeyCountLookup.clear();
    _lastDeliverResponse = {};
    _massOpening.GiveUp();
    _lastMassPackOpeningResponse = {};
    _massOpenMinCount = -1;
}

// --- One package ---

void Packages::DeliverPackageByBundleKey(const std::string& bundleKey, Delivered callback) {
    auto package = std::ranges::find_if(_packageDescriptions, [&](const PackageDescription& candidate) {
        return candidate.bundleKey == bundleKey && candidate.CanBeOpened();
    });
    // An id of 0, the field's default, counts as not found. The callback then gets a failed answer
    // at once, without a call to the backend.
    if (package == _packageDescriptions.end() || package->packageId == 0)
        return callback(HTTPUtils::Failed<DeliverResponse>());
    DeliverPackage(package->packageId, std::move(callback));
}

void Packages::DeliverPackage(int64_t packageId, Delivered callback) {
    auto package = std::ranges::find_if(_packageDescriptions, [&](const PackageDescription& candidate) {
        return candidate.packageId == packageId && candidate.CanBeOpened();
    });
    if (package == _packageDescriptions.end())
        return callback(HTTPUtils::Failed<DeliverResponse>());

    // Several may be under way; one stop ends the waiting for all of them.
    if (_singlePacksOpening++ == 0)
        _singleOpeningsTicket = _singleOpenings.Expect();
    // Two openings at once raise the count from 0 to 1 to 2, and only the first takes a new
    // ticket. After a stop the count is 0, so the next opening gets a ticket of its own, while
    // older answers still hold the one given up and return before they touch the list.
    auto answered = [=, this, ticket = _singleOpeningsTicket](const DeliverResponse& answer) {
        if (!ticket)
            return;
        TakeDelivery(packageId, answer);
        callback(answer);
        // Asked again because the callback may have called StopDeliverPackage, which sets the
        // count to 0. Lowering it then would give -1, and the next opening would not take a new
        // ticket.
        if (ticket)
            _singlePacksOpening--;
    };
    Post("deliver", DeliverRequest{packageId, package->bundleKey}, answered);
}

void Packages::StopDeliverPackage() {
    _singleOpenings.GiveUp();
    _singlePacksOpening = 0;
}

void Packages::TakeDelivery(int64_t packageId, const DeliverResponse& answer) {
    if (answer.resultCode != ResultCode::Ok) {
        ServiceAction::ReportFailure(*this);
        _lastDeliverResponse = {};
        return;
    }
    NoteChange();
    // Searched anew by id, since the list may have been replaced while the call was under way.
    auto package = std::ranges::find(_packageDescriptions, packageId, &PackageDescription::packageId);
    // The test for more than 0 comes before the decrement, so the number cannot become negative.
    // An entry with 3 left stays with 2; one with 1 left reaches 0 and leaves the list.
    if (package != _packageDescriptions.end() && package->numRemaining > 0 && --package->numRemaining == 0) {
        _packageDescriptions.erase(package);
        CountByBundleKey();
    }
    _lastDeliverResponse = answer;
    ServicesManager::Instance()->RefreshService(ServiceEnum::Inventory);
    Refresh();
}

// --- All of a kind ---

struct Packages::MassOpening {
    MassPackOpeningRequest Request;
    int32_t Total = 0;
    // As of the last answer with cards. Before the first it is the number of entries in the list.
    int32_t Remaining = 0;
    // How many packages the backend had left at its last answer, also when that answer brought no cards.
    int32_t LeftAtBackend = INT32_MAX;
    // One entry for each typeHash, summed over all batches.
    std::vector<ItemDesc> Items = {};
    OpeningProgress Progress = {};
    OpeningCompletion Completion = {};
    ExpectedAnswer::Ticket IsWanted = {};

    void Add(const MassPackOpeningResponse& batch);
};

void Packages::StartMassPackOpening(int32_t maxTimeSecondsForEachCall, const std::string& bundleKey,
                                    int32_t origPackCount, OpeningProgress progressCallback,
                                    OpeningCompletion completionCallback) {
    if (IsMassPackOpening())
        return completionCallback({});
    _lastMassPackOpeningResponse = {};
    // The answer handlers share this state, which keeps it alive from one batch to the next.
    OpenNextBatch(
        std::make_shared<MassOpening>(MassOpening{.Request = {maxTimeSecondsForEachCall, bundleKey},
                                                  .Total = origPackCount,
                                                  .Remaining = static_cast<int32_t>(_packageDescriptions.size()),
                                                  .Progress = std::move(progressCallback),
                                                  .Completion = std::move(completionCallback),
                                                  .IsWanted = _massOpening.Expect()}));
}

void Packages::OpenNextBatch(const std::shared_ptr<MassOpening>& opening) {
    auto answered = [this, opening](const MassPackOpeningResponse& batch) {
        // Keeps the loop from asking forever. With 40 left after one answer, a second one that
        // also says 40 and brings no cards has not advanced, and the opening ends. The exchange
        // stands left of the ||, so LeftAtBackend is updated even when cards came.
        const bool hasAdvanced =
            batch.remaining < std::exchange(opening->LeftAtBackend, batch.remaining) || !batch.delivered.empty();
        if (!batch.delivered.empty()) {
            opening->Add(batch);
            // With a total of 10 and 7 remaining this reports 3 of 10.
            opening->Progress(opening->Total - opening->Remaining, opening->Total);
        }
        // A stop takes effect only here, so the cards of the call under way are still added and
        // reported.
        if (batch.resultCode == ResultCode::Ok && batch.remaining > 0 && hasAdvanced && opening->IsWanted)
            return OpenNextBatch(opening);
        EndMassOpening(*opening);
    };
    Post("massPackOpening", opening->Request, answered);
}

// Merges a batch into Items: 2 regular copies of a card, then 1 regular and 1 premium, become one
// entry with 3 and 1. If no total was given, a first batch with 5 kinds and 20 remaining sets it
// to 25.
void Packages::MassOpening::Add(const MassPackOpeningResponse& batch) {
    for (const ItemDesc& item : batch.delivered) {
        auto known = std::ranges::find(Items, item.typeHash, &ItemDesc::typeHash);
        if (known == Items.end())
            known = Items.insert(known, {.typeHash = item.typeHash});
        known->numRegular += item.numRegular;
        known->numPremium += item.numPremium;
    }
    Remaining = batch.remaining;
    // No answer tells how many packages were opened, so the kinds of cards in it stand for them.
    if (Total <= 0)
        Total = static_cast<int32_t>(batch.delivered.size()) + batch.remaining;
}

void Packages::EndMassOpening(const MassOpening& opening) {
    // After a stop a newer opening may already be using _massOpening, and the old one must not end
    // it.
    if (opening.IsWanted)
        _massOpening.GiveUp();
    _lastMassPackOpeningResponse.remaining = opening.Remaining;
    _lastMassPackOpeningResponse.delivered = opening.Items;
    NoteChange();
    Refresh();
    // Runs after a stop or a failure, too, with the cards gathered so far. It comes last, so that
    // the callback can start another opening without its state being overwritten here.
    opening.Completion(opening.Items);
}
