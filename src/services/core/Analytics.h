#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"

struct AnalyticsFetchResponse : HTTPUtils::BaseResult {
    DESCRIBED(AnalyticsFetchResponse, HTTPUtils::BaseResult)

    bool enableReporting = false;
};

// Reports a few usage events to the backend, in batches, and knows the player's A/B test groups.
class Analytics : public BaseServicesFetch<AnalyticsFetchResponse> {
    DESCRIBED(Analytics, PolledService)

public:
    NESTED_ENUM(EventType, int32_t, None, ConfigDownloaded, AuthCompleted, FirstTimeSignOnChoiceShown,
                FirstTimeSignOnChoiceOption1, FirstTimeSignOnChoiceOption2, InitializeAssetCatalog,
                AssetCatalogPreloadChoice, AssetDownloadWarning, AssetStartDownload, AssetFinishDownload,
                GameManagerSetup, CheckForMatchRejoin, InitializationStateComplete, EulaShow, EulaAgree, EulaCancel,
                AvatarPrompt, AvatarChosen, TutorialTextBoxShow, TutorialTextBoxHide, WindowEnable, WindowDisable,
                VideoStart, VideoPause, VideoUnpause, VideoSkip, VideoReplay, VideoStop, VideoPrepareTimeout, Count);

    // Goes along with every backend call; new for each run of the client.
    static const std::string& ClientSessionId();

    bool IsReady() const override { return true; }
    // Does nothing while the backend wants no reports.
    void SendEvent(EventType eventType, const std::string& data = {});
    // The same for callers that also run without the services, or while the client starts anew. Nothing is sent then.
    static void Report(EventType eventType, const std::string& data = {});
    // None when the player takes no part in that test.
    std::optional<std::string> GetABTestingGroup(const std::string& setName) const;

    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;

    struct SendEventRequest {
        DESCRIBED(SendEventRequest)

        struct EventPayload {
            DESCRIBED(EventPayload)

            EventType eventType = EventType::None;
            std::string data;
        };

        int32_t platformId = 0;
        uint32_t clientVersion = 0;
        std::string eventData;
        std::vector<EventPayload> events;
    };
    struct SendEventResult : HTTPUtils::BaseResult {
        DESCRIBED(SendEventResult, HTTPUtils::BaseResult)

        bool disable = false;
    };

private:
    std::string GetUrlPath() const override { return "reportingConfig"; }
    void OnResponse(const AnalyticsFetchResponse& answer, Completed completed) override;
    void SendBatch();
    // Where reports go, also before the sign-on. Empty until the configuration is here.
    std::string Address() const;

    bool _enableReporting = true;
    ExpectedAnswer _report;
    std::vector<SendEventRequest::EventPayload> _batchedEvents;
    std::map<std::string, std::string> _abTestingLookup;
};
