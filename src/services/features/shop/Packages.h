#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"

// Unopened packages of one kind, such as card packs.
struct PackageDescription {
    DESCRIBED(PackageDescription)

    int64_t packageId = 0;
    std::string bundleKey;
    int32_t numRemaining = 0;
    std::string deliveryMode;

    bool CanBeOpened() const { return deliveryMode == "manual"; }
    // The player sees them, and has to wait.
    bool IsLocked() const { return deliveryMode == "manual_locked"; }
};

struct ListPackagesResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListPackagesResponse, HTTPUtils::BaseResult)

    int32_t massOpenMinCount = 0;
    std::vector<PackageDescription> packageInfos;
};

// What was in a package.
struct DeliveredContents {
    DESCRIBED(DeliveredContents)

    struct DeliveredItem {
        DESCRIBED(DeliveredItem)

        std::string type;
        int32_t typeHash = 0;
        bool isPremium = false;
    };

    uint32_t xp = 0;
    uint32_t softCurrency = 0;
    std::vector<DeliveredItem> items;
};

struct DeliverResponse : HTTPUtils::BaseResult {
    DESCRIBED(DeliverResponse, HTTPUtils::BaseResult)

    std::optional<DeliveredContents> delivered;
};

struct MassPackOpeningResponse : HTTPUtils::BaseResult {
    DESCRIBED(MassPackOpeningResponse, HTTPUtils::BaseResult)

    // All copies of one card.
    struct ItemDesc {
        DESCRIBED(ItemDesc)

        int32_t typeHash = 0;
        int32_t numRegular = 0;
        int32_t numPremium = 0;
    };

    int32_t remaining = 0;
    std::vector<ItemDesc> delivered;
};

// The player's unopened packages. A new list also tells that the account has changed: everything that shows it is
// fetched anew then, and "packages_refresh" tells when that is done.
class Packages : public BaseServicesFetch<ListPackagesResponse> {
    DESCRIBED(Packages, PolledService)

public:
    // A list is here, and what depends on it.
    bool IsReady() const override { return _isReady; }
    const std::vector<PackageDescription>& PackageDescriptions() const { return _packageDescriptions; }
    int32_t TotalPackagesRemaining() const { return _totalPackagesRemaining; }
    const std::map<std::string, int32_t>& GetBundleKeyCountLookup() const { return _bundleKeyCountLookup; }

    // --- One package ---

    using Delivered = std::function<void(const DeliverResponse& answer)>;
    void DeliverPackage(int64_t packageId, Delivered callback);
    // The first of that kind that may be opened.
    void DeliverPackageByBundleKey(const std::string& bundleKey, Delivered callback);
    bool IsSinglePackOpening() const { return _singlePacksOpening > 0; }
    // The callbacks are not called any more.
    void StopDeliverPackage();
    // What the last package held. None before the first delivery, and after one that failed.
    const std::optional<DeliverResponse>& LastDeliverResponse() const { return _lastDeliverResponse; }

    // --- All of a kind ---

    // From this number of packages on, screens offer to open all at once.
    int32_t MassOpenMinCount() const { return _massOpenMinCount; }
    using OpeningProgress = std::function<void(int32_t opened, int32_t total)>;
    using OpeningCompletion = std::function<void(const std::vector<MassPackOpeningResponse::ItemDesc>& items)>;
    // Opens the packages in several calls, each of which takes the backend at most this long. Without a key it opens
    // all kinds; a count of 0 is taken from the first answer. While another one runs, it answers with no cards.
    void StartMassPackOpening(int32_t maxTimeSecondsForEachCall, const std::string& bundleKey, int32_t origPackCount,
                              OpeningProgress progressCallback, OpeningCompletion completionCallback);
    bool IsMassPackOpening() const { return _massOpening.IsExpecting(); }
    // Ends the opening of many packages with the call that is under way.
    void StopMassPackOpening() { _massOpening.GiveUp(); }
    const MassPackOpeningResponse& LastMassPackOpeningResponse() const { return _lastMassPackOpeningResponse; }

    void Init() override;
    bool ShouldAutoRefresh() const override;
    void OnRebootApplication() override;

private:
    struct MassOpening;

    std::string GetUrlPath() const override { return "list"; }
    void OnResponse(const ListPackagesResponse& answer, Completed completed) override;
    void RefreshAccount(Completed completed);
    void CountByBundleKey();
    void TakeDelivery(int64_t packageId, const DeliverResponse& answer);
    void OpenNextBatch(const std::shared_ptr<MassOpening>& opening);
    void EndMassOpening(const MassOpening& opening);

    std::vector<PackageDescription> _packageDescriptions;
    bool _isReady = false;
    ExpectedAnswer _accountRefresh;
    int32_t _totalPackagesRemaining = 0;
    std::map<std::string, int32_t> _bundleKeyCountLookup;

    // One ticket for all packages that are being opened one by one.
    ExpectedAnswer _singleOpenings;
    ExpectedAnswer::Ticket _singleOpeningsTicket;
    int32_t _singlePacksOpening = 0;
    std::optional<DeliverResponse> _lastDeliverResponse;

    int32_t _massOpenMinCount = 0;
    ExpectedAnswer _massOpening;
    MassPackOpeningResponse _lastMassPackOpeningResponse;
};
