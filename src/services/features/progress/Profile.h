#pragma once

#include <functional>
#include <optional>
#include <string>

#include "services/core/BaseServicesFetch.h"
#include "services/core/OnboardingProgress.h"
#include "services/core/ProfileRecords.h"
#include "services/core/ServiceAction.h"

struct FetchProfileResponse : HTTPUtils::BaseResult {
    DESCRIBED(FetchProfileResponse, HTTPUtils::BaseResult)

    ProfileStruct profile;
};

// Who the player is to others and to the game: name, level, purse, ranks, and how far the first steps are.
class Profile : public BaseServicesFetch<FetchProfileResponse> {
    DESCRIBED(Profile, PolledService)

public:
    using OnboardingProgressType = ::OnboardingProgressType;

    // Empty until the service is ready.
    const ProfileStruct& ProfileDescription() const { return _document.profile; }
    // Crafting tells the new balance before the next fetch does.
    void SetGems(int32_t gems) {
        NoteChange();
        _document.profile.gems = gems;
    }
    bool HasOnboardingProgress(OnboardingProgressType progressType) const;
    // Some players try the game without choosing an avatar first.
    static bool ShouldSkipAvatarOnboarding();

    // --- Actions ---

    // While the same call is under way, SetSeen, DoSeasonRollover and DoE3Reset send no other, and answer Ok at once.
    using Answered = std::function<void(const HTTPUtils::BaseResult& answer)>;
    // When the backend has not heard it, the service goes on telling it after the callback.
    void SetOnboardingProgress(OnboardingProgressType progressType, Answered callback);
    // The player has been shown the newest ranks.
    void SetSeen(Answered callback);
    // Ends the season for this player. The callback runs once the profile and the rewards show it.
    void DoSeasonRollover(Answered callback);

    // None when that failed, or while another one is on its way.
    using OtherProfile = std::function<void(const std::optional<ProfileForOuidResponse>& answer)>;
    void GetProfile(const std::string& ouid, OtherProfile callback);

    struct MatchStartLogData {
        DESCRIBED(MatchStartLogData)

        std::string ouid;
        std::string username;
        std::string matchId;
        // The player's setting.
        bool allowSpectators = false;
        // What the player's friends are told.
        bool disallowSpectators = false;
        bool doNotDisturb = false;
    };
    void LogMatchStart(const MatchStartLogData& logData);

    // For show floors: begins anew with the account, and with the application.
    void DoE3Reset(Answered callback);
    // The player wants personal data to be erased, or allows its use again. None while the same is asked already. An
    // opt-in during an erasure waits for it, and is sent if that is refused. Otherwise it gets none, because the answer
    // to the erasure tells what has become of the data.
    using OptionalAnswer = std::function<void(const std::optional<HTTPUtils::BaseResult>& answer)>;
    void RequestOptOut(OptionalAnswer callback);
    void RequestOptIn(OptionalAnswer callback);

    bool ShouldAutoRefresh() const override;
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "fetch"; }
    void OnDocument() override;
    Routine TellAgain(OnboardingProgressType progressType, int account);
    void PostOption(ServiceAction& action, const std::string& path, OptionalAnswer callback);

    ServiceAction _setSeenRequest;
    ServiceAction _doSeasonRolloverRequest;
    ServiceAction _getProfileForOuidRequest;
    ServiceAction _setOnboardingProgressRequest;
    ServiceAction _doE3ResetRequest;
    ServiceAction _requestOptOutRequest;
    ServiceAction _requestOptInRequest;
    // Waits for the answer to the erasure.
    OptionalAnswer _nextOptIn;
};
