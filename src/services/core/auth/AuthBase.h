#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "services/core/HTTPUtils.h"
#include "services/core/ProfileRecords.h"
#include "services/core/auth/AuthData.h"
#include "services/core/auth/AuthType.h"
#include "services/core/auth/LegalDocumentsResponse.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/core/auth/SignOnPlatform.h"

class AuthDevSettings;
class ServicesSettings;

// What the client and the account service send each other. The order of the fields is that of the JSON text. Platforms,
// device id and fingerprint are those of this client from the start.
class AuthBase : public Component {
    DESCRIBED(AuthBase, Component)

public:
    using AuthType = ::AuthType;
    static constexpr std::string_view ComponentType = "android";
    static constexpr std::string_view LoginPlatform = OwnSignOnPlatform.Name;

    // --- Sign-on ---

    // Base of all sign-ons. A new one describes this device, and makes an id for a device that has none yet.
    struct AuthRequest {
        DESCRIBED(AuthRequest)

        std::string channel;
        std::string componentType;
        std::string majorVersion;
        std::string changelist;
        std::string fingerprint;
        std::string deviceId;
        std::string os;
        int32_t dpi = 0;
        int32_t resolutionX = 0;
        int32_t resolutionY = 0;
        std::string deltaDNAId;
        std::string appsFlyerId;
        std::string osVersion;
        std::string deviceName;
        std::string platform;

        AuthRequest();
        // Tells which build asks. Both settings may be none.
        void SetBuild(const Ptr<ServicesSettings>& settings, const Ptr<AuthDevSettings>& devSettings);
    };

    struct AuthUsernameAndPasswordRequest : AuthRequest {
        DESCRIBED(AuthUsernameAndPasswordRequest, AuthRequest)

        std::string username;
        std::string password;
        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct AuthOrvoLoginTokenRequest : AuthRequest {
        DESCRIBED(AuthOrvoLoginTokenRequest, AuthRequest)

        std::string ouid;
        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
    };

    // Signs on players without a name, by what the device or a store knows of them. There may be no account yet.
    struct GuestRequest : AuthRequest {
        DESCRIBED(GuestRequest, AuthRequest)

        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        bool createAccount = false;
        std::string language;
    };

    // The device's id goes along with every sign-on.
    using AuthOrvoDeviceIdRequest = GuestRequest;

    struct AuthOrvoSteamRequest : GuestRequest {
        DESCRIBED(AuthOrvoSteamRequest, GuestRequest)

        std::string steamId;
        std::string encryptedAppTicket;
    };

    struct AuthOrvoGamecodeRequest : AuthRequest {
        DESCRIBED(AuthOrvoGamecodeRequest, AuthRequest)

        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        std::string gamecode;
    };

    // Sent by clients for another platform.
    struct AuthOrvoiOSGameCenterRequest : GuestRequest {
        DESCRIBED(AuthOrvoiOSGameCenterRequest, GuestRequest)

        std::string bundleId;
        std::string playerId;
        std::string publicKeyUrl;
        std::string signature;
        std::string salt;
        std::string teamPlayerId;
        std::string gamePlayerId;
        uint64_t timestamp = 0;
    };

    struct AuthOrvoGoogleAndroidRequest : GuestRequest {
        DESCRIBED(AuthOrvoGoogleAndroidRequest, GuestRequest)

        std::string serverAuthCode;
    };

    struct AuthDevRequest : AuthRequest {
        DESCRIBED(AuthDevRequest, AuthRequest)

        std::string secretDevKey;
        std::string nickname;
        std::string accountId;
        std::string group;
    };

    // The answer to every sign-on, session link, device-id map and account upgrade.
    struct AuthResult : HTTPUtils::BaseResult {
        DESCRIBED(AuthResult, HTTPUtils::BaseResult)

        // Only after a success.
        Ptr<AuthData> data;
        uint32_t errorCode = 0;
        // Shown to the player after a failed sign-on by name and password.
        std::string errorMessage;
        // What the backend accepts, after InvalidBuildComponent.
        std::vector<std::string> validChangelists;
    };

    using ResultCallback = std::function<void(const AuthResult& result)>;
    // For sign-ons: a success without a session counts as unreadable.
    static ResultCallback WithSession(ResultCallback callback);

    // --- The session ---

    struct RefreshSessionRequest {
        DESCRIBED(RefreshSessionRequest)

        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct RefreshSessionResponse : HTTPUtils::BaseResult {
        DESCRIBED(RefreshSessionResponse, HTTPUtils::BaseResult)

        // In seconds.
        int32_t timeToRefresh = 0;
        std::string sessionToken;
    };

    struct DeviceIdMapRequest {
        DESCRIBED(DeviceIdMapRequest)

        std::string deviceId = OrvoAuthUtilities::GetDeviceId();
        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
    };

    // Ties an account of another platform to the session.
    struct SessionLinkBase : AuthRequest {
        DESCRIBED(SessionLinkBase, AuthRequest)

        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        std::string language;
    };

    struct SteamSessionLinkRequest : SessionLinkBase {
        DESCRIBED(SteamSessionLinkRequest, SessionLinkBase)

        std::string steamId;
        std::string encryptedAppTicket;
    };

    struct AndroidSessionLinkRequest : SessionLinkBase {
        DESCRIBED(AndroidSessionLinkRequest, SessionLinkBase)

        std::string serverAuthCode;
    };

    // Sent by clients for another platform.
    struct iOSSessionLinkRequest : SessionLinkBase {
        DESCRIBED(iOSSessionLinkRequest, SessionLinkBase)

        std::string bundleId;
        std::string playerId;
        std::string publicKeyUrl;
        std::string signature;
        std::string salt;
        std::string teamPlayerId;
        std::string gamePlayerId;
        uint64_t timestamp = 0;
    };

    // --- Legal documents ---

    struct GetLegalDocumentsForUserRequest {
        DESCRIBED(GetLegalDocumentsForUserRequest)

        std::string platform{LoginPlatform};
        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct GetAllLegalDocumentsRequest {
        DESCRIBED(GetAllLegalDocumentsRequest)

        std::string platform{LoginPlatform};
        // Two letters, or empty.
        std::string country;
        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct AcceptLegalDocumentRequest {
        DESCRIBED(AcceptLegalDocumentRequest)

        std::string legalDocumentId;
        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string orvoKeyPlatform{LoginPlatform};
    };

    // --- Accounts ---

    struct UpgradeAccountRequest : AuthRequest {
        DESCRIBED(UpgradeAccountRequest, AuthRequest)

        std::string platformName{LoginPlatform};
        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        std::string username;
        std::string emailAddress;
        std::string password;
        std::string passwordConfirmation;
        bool newsOffersOptIn = false;
        std::string country;
        std::string language;
        int32_t secret1Question = 0;
        std::string secret1Answer;
        std::vector<int32_t> legalDocumentIds;
    };

    struct CheckUsernameRequest {
        DESCRIBED(CheckUsernameRequest)

        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string username;
        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct CheckEmailRequest {
        DESCRIBED(CheckEmailRequest)

        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string email;
        std::string orvoKeyPlatform{LoginPlatform};
    };

    struct TransferRequest_Phase0 {
        DESCRIBED(TransferRequest_Phase0)

        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        std::string legalDocsPlatform{LoginPlatform};
        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string username;
        std::string password;
    };

    // The documents are those that the account to move to has still to accept.
    struct TransferResponse_Phase0 : LegalDocumentsResponse {
        DESCRIBED(TransferResponse_Phase0, LegalDocumentsResponse)

        std::string ouid;
        std::string sessionToken;
        // The account to move to holds progress of its own.
        bool hasZavoUserData = false;
        ProfileStruct profile;
        std::vector<SelectedItem> categories;
    };

    struct TransferRequest_Phase1 : AuthRequest {
        DESCRIBED(TransferRequest_Phase1, AuthRequest)

        std::string loginPlatform{LoginPlatform};
        std::string orvoKeyPlatform{LoginPlatform};
        std::string username;
        std::string password;
        // Whose progress stays: "identified" or "anonymous".
        std::string selectedUser;
    };

    struct TransferResponse_Phase1 : AuthResult {
        DESCRIBED(TransferResponse_Phase1, AuthResult)
    };

    struct Transfer_AcceptLegalDocumentRequest {
        DESCRIBED(Transfer_AcceptLegalDocumentRequest)

        std::string fingerprint = OrvoAuthUtilities::GetSourceFingerprint();
        std::string sessionToken;
        std::string legalDocumentId;
        std::string orvoKeyPlatform{LoginPlatform};
    };
};
