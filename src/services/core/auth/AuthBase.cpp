#include "services/core/auth/AuthBase.h"

#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "services/core/ServicesSettings.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/auth/AuthDevSettings.h"

DESCRIBE(AuthBase) {}
DESCRIBE(AuthBase::AuthRequest, channel, componentType, majorVersion, changelist, fingerprint, deviceId, os, dpi,
         resolutionX, resolutionY, deltaDNAId, appsFlyerId, osVersion, deviceName, platform);
DESCRIBE(AuthBase::AuthUsernameAndPasswordRequest, username, password, loginPlatform, orvoKeyPlatform);
DESCRIBE(AuthBase::AuthOrvoLoginTokenRequest, ouid, loginPlatform, orvoKeyPlatform);
DESCRIBE(AuthBase::GuestRequest, loginPlatform, orvoKeyPlatform, createAccount, language);
DESCRIBE(AuthBase::AuthOrvoSteamRequest, steamId, encryptedAppTicket);
DESCRIBE(AuthBase::AuthOrvoGamecodeRequest, loginPlatform, orvoKeyPlatform, gamecode);
DESCRIBE(AuthBase::AuthOrvoiOSGameCenterRequest, bundleId, playerId, publicKeyUrl, signature, salt, teamPlayerId,
         gamePlayerId, timestamp);
DESCRIBE(AuthBase::AuthOrvoGoogleAndroidRequest, serverAuthCode);
DESCRIBE(AuthBase::AuthDevRequest, secretDevKey, nickname, accountId, group);
DESCRIBE(AuthBase::AuthResult, data, errorCode, errorMessage, validChangelists);
DESCRIBE(AuthBase::RefreshSessionRequest, orvoKeyPlatform);
DESCRIBE(AuthBase::RefreshSessionResponse, timeToRefresh, sessionToken);
DESCRIBE(AuthBase::DeviceIdMapRequest, deviceId, fingerprint);
DESCRIBE(AuthBase::SessionLinkBase, loginPlatform, orvoKeyPlatform, language);
DESCRIBE(AuthBase::SteamSessionLinkRequest, steamId, encryptedAppTicket);
DESCRIBE(AuthBase::AndroidSessionLinkRequest, serverAuthCode);
DESCRIBE(AuthBase::iOSSessionLinkRequest, bundleId, playerId, publicKeyUrl, signature, salt, teamPlayerId, gamePlayerId,
         timestamp);
DESCRIBE(AuthBase::GetLegalDocumentsForUserRequest, platform, fingerprint, orvoKeyPlatform);
DESCRIBE(AuthBase::GetAllLegalDocumentsRequest, platform, country, orvoKeyPlatform);
DESCRIBE(AuthBase::AcceptLegalDocumentRequest, legalDocumentId, fingerprint, orvoKeyPlatform);
DESCRIBE(AuthBase::UpgradeAccountRequest, platformName, loginPlatform, orvoKeyPlatform, username, emailAddress,
         password, passwordConfirmation, newsOffersOptIn, country, language, secret1Question, secret1Answer,
         legalDocumentIds);
DESCRIBE(AuthBase::CheckUsernameRequest, fingerprint, username, orvoKeyPlatform);
DESCRIBE(AuthBase::CheckEmailRequest, fingerprint, email, orvoKeyPlatform);
DESCRIBE(AuthBase::TransferRequest_Phase0, loginPlatform, orvoKeyPlatform, legalDocsPlatform, fingerprint, username,
         password);
DESCRIBE(AuthBase::TransferResponse_Phase0, ouid, sessionToken, hasZavoUserData, profile, categories);
DESCRIBE(AuthBase::TransferRequest_Phase1, loginPlatform, orvoKeyPlatform, username, password, selectedUser);
DESCRIBE(AuthBase::TransferResponse_Phase1) {}
DESCRIBE(AuthBase::Transfer_AcceptLegalDocumentRequest, fingerprint, sessionToken, legalDocumentId, orvoKeyPlatform);

AuthBase::AuthRequest::AuthRequest()
    : fingerprint(OrvoAuthUtilities::GetSourceFingerprint()),
      deviceId(OrvoAuthUtilities::GetDeviceId()),
      os(Device::OperatingSystem()),
      dpi(static_cast<int32_t>(Screen::DotsPerInch())),
      resolutionX(Screen::Width()),
      resolutionY(Screen::Height()),
      osVersion(Device::OperatingSystemVersion()),
      deviceName(Device::Name()),
      platform(ToString(Device::Platform())) {}

void AuthBase::AuthRequest::SetBuild(const Ptr<ServicesSettings>& settings, const Ptr<AuthDevSettings>& devSettings) {
    channel = settings ? settings->ChannelName() : "live";
    componentType = ComponentType;
    majorVersion = SourceControlVersion::MajorVersion;
    changelist = devSettings && !devSettings->ChangelistOverride.empty()
                     ? devSettings->ChangelistOverride
                     : std::to_string(SourceControlVersion::GetChangelist());
}

AuthBase::ResultCallback AuthBase::WithSession(ResultCallback callback) {
    return [callback = std::move(callback)](const AuthResult& result) {
        AuthResult checked = result;
        if (result.resultCode == ResultCode::Ok && !result.data)
            checked.resultCode = ResultCode::ClientHttpErrorExceptionDecodingResponse;
        callback(checked);
    };
}
