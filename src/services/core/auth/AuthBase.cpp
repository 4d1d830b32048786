#include "services/core/auth/AuthBase.h"

#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "services/core/ServicesSettings.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/auth/AuthDevSettings.h"

DESCRIBE(AuthBase) {}

DESCRIBE(AuthBase::AuthRequest) {
    FIELDS(channel, componentType, majorVersion, changelist, fingerprint, deviceId, os, dpi, resolutionX, resolutionY,
           deltaDNAId, appsFlyerId, osVersion, deviceName, platform);
}

DESCRIBE(AuthBase::AuthUsernameAndPasswordRequest) {
    FIELDS(username, password, loginPlatform, orvoKeyPlatform);
}

DESCRIBE(AuthBase::AuthOrvoLoginTokenRequest) {
    FIELDS(ouid, loginPlatform, orvoKeyPlatform);
}

DESCRIBE(AuthBase::AuthOrvoDeviceIdRequest) {
    FIELDS(loginPlatform, orvoKeyPlatform, createAccount, language);
}

DESCRIBE(AuthBase::AuthOrvoSteamRequest) {
    FIELDS(loginPlatform, orvoKeyPlatform, createAccount, language, steamId, encryptedAppTicket);
}

DESCRIBE(AuthBase::AuthOrvoGamecodeRequest) {
    FIELDS(loginPlatform, orvoKeyPlatform, gamecode);
}

DESCRIBE(AuthBase::AuthOrvoGoogleAndroidRequest) {
    FIELDS(loginPlatform, orvoKeyPlatform, createAccount, language, serverAuthCode);
}

DESCRIBE(AuthBase::AuthDevRequest) {
    FIELDS(secretDevKey, nickname, accountId, group);
}

DESCRIBE(AuthBase::AuthResult) {
    FIELDS(data, errorCode, errorMessage, validChangelists);
}

DESCRIBE(AuthBase::RefreshSessionRequest) {
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::RefreshSessionResponse) {
    FIELDS(timeToRefresh, sessionToken);
}

DESCRIBE(AuthBase::DeviceIdMapRequest) {
    FIELDS(deviceId, fingerprint);
}

DESCRIBE(AuthBase::SessionLinkBase) {
    FIELDS(loginPlatform, orvoKeyPlatform, language);
}

DESCRIBE(AuthBase::SteamSessionLinkRequest) {
    FIELDS(steamId, encryptedAppTicket);
}

DESCRIBE(AuthBase::AndroidSessionLinkRequest) {
    FIELD(serverAuthCode);
}

DESCRIBE(AuthBase::GetLegalDocumentsForUserRequest) {
    FIELDS(platform, fingerprint, orvoKeyPlatform);
}

DESCRIBE(AuthBase::GetAllLegalDocumentsRequest) {
    FIELDS(platform, country, orvoKeyPlatform);
}

DESCRIBE(AuthBase::AcceptLegalDocumentRequest) {
    FIELDS(legalDocumentId, fingerprint, orvoKeyPlatform);
}

DESCRIBE(AuthBase::UpgradeAccountRequest) {
    FIELDS(platformName, loginPlatform, orvoKeyPlatform, username, emailAddress, password, passwordConfirmation,
           newsOffersOptIn, country, language, secret1Question, secret1Answer, legalDocumentIds);
}

DESCRIBE(AuthBase::CheckUsernameRequest) {
    FIELDS(fingerprint, username, orvoKeyPlatform);
}

DESCRIBE(AuthBase::CheckEmailRequest) {
    FIELDS(fingerprint, email, orvoKeyPlatform);
}

DESCRIBE(AuthBase::TransferRequest_Phase0) {
    FIELDS(loginPlatform, orvoKeyPlatform, legalDocsPlatform, fingerprint, username, password);
}

DESCRIBE(AuthBase::TransferResponse_Phase0) {
    FIELDS(ouid, sessionToken, hasZavoUserData, profile, categories);
}

DESCRIBE(AuthBase::TransferRequest_Phase1) {
    FIELDS(loginPlatform, orvoKeyPlatform, username, password, selectedUser);
}

DESCRIBE(AuthBase::TransferResponse_Phase1) {}

DESCRIBE(AuthBase::Transfer_AcceptLegalDocumentRequest) {
    FIELDS(fingerprint, sessionToken, legalDocumentId, orvoKeyPlatform);
}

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
