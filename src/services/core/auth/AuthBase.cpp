#include "services/core/auth/AuthBase.h"

#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "services/core/ServicesSettings.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/auth/AuthDevSettings.h"

DESCRIBE(AuthBase) {}

DESCRIBE(AuthBase::AuthRequest) {
    FIELD(channel);
    FIELD(componentType);
    FIELD(majorVersion);
    FIELD(changelist);
    FIELD(fingerprint);
    FIELD(deviceId);
    FIELD(os);
    FIELD(dpi);
    FIELD(resolutionX);
    FIELD(resolutionY);
    FIELD(deltaDNAId);
    FIELD(appsFlyerId);
    FIELD(osVersion);
    FIELD(deviceName);
    FIELD(platform);
}

DESCRIBE(AuthBase::AuthUsernameAndPasswordRequest) {
    FIELD(username);
    FIELD(password);
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::AuthOrvoLoginTokenRequest) {
    FIELD(ouid);
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::AuthOrvoDeviceIdRequest) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(createAccount);
    FIELD(language);
}

DESCRIBE(AuthBase::AuthOrvoSteamRequest) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(createAccount);
    FIELD(language);
    FIELD(steamId);
    FIELD(encryptedAppTicket);
}

DESCRIBE(AuthBase::AuthOrvoGamecodeRequest) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(gamecode);
}

DESCRIBE(AuthBase::AuthOrvoGoogleAndroidRequest) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(createAccount);
    FIELD(language);
    FIELD(serverAuthCode);
}

DESCRIBE(AuthBase::AuthDevRequest) {
    FIELD(secretDevKey);
    FIELD(nickname);
    FIELD(accountId);
    FIELD(group);
}

DESCRIBE(AuthBase::AuthResult) {
    FIELD(data);
    FIELD(errorCode);
    FIELD(errorMessage);
    FIELD(validChangelists);
}

DESCRIBE(AuthBase::RefreshSessionRequest) {
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::RefreshSessionResponse) {
    FIELD(timeToRefresh);
    FIELD(sessionToken);
}

DESCRIBE(AuthBase::DeviceIdMapRequest) {
    FIELD(deviceId);
    FIELD(fingerprint);
}

DESCRIBE(AuthBase::SessionLinkBase) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(language);
}

DESCRIBE(AuthBase::SteamSessionLinkRequest) {
    FIELD(steamId);
    FIELD(encryptedAppTicket);
}

DESCRIBE(AuthBase::AndroidSessionLinkRequest) {
    FIELD(serverAuthCode);
}

DESCRIBE(AuthBase::GetLegalDocumentsForUserRequest) {
    FIELD(platform);
    FIELD(fingerprint);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::GetAllLegalDocumentsRequest) {
    FIELD(platform);
    FIELD(country);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::AcceptLegalDocumentRequest) {
    FIELD(legalDocumentId);
    FIELD(fingerprint);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::UpgradeAccountRequest) {
    FIELD(platformName);
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(username);
    FIELD(emailAddress);
    FIELD(password);
    FIELD(passwordConfirmation);
    FIELD(newsOffersOptIn);
    FIELD(country);
    FIELD(language);
    FIELD(secret1Question);
    FIELD(secret1Answer);
    FIELD(legalDocumentIds);
}

DESCRIBE(AuthBase::CheckUsernameRequest) {
    FIELD(fingerprint);
    FIELD(username);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::CheckEmailRequest) {
    FIELD(fingerprint);
    FIELD(email);
    FIELD(orvoKeyPlatform);
}

DESCRIBE(AuthBase::TransferRequest_Phase0) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(legalDocsPlatform);
    FIELD(fingerprint);
    FIELD(username);
    FIELD(password);
}

DESCRIBE(AuthBase::TransferResponse_Phase0) {
    FIELD(ouid);
    FIELD(sessionToken);
    FIELD(hasZavoUserData);
    FIELD(profile);
    FIELD(categories);
}

DESCRIBE(AuthBase::TransferRequest_Phase1) {
    FIELD(loginPlatform);
    FIELD(orvoKeyPlatform);
    FIELD(username);
    FIELD(password);
    FIELD(selectedUser);
}

DESCRIBE(AuthBase::TransferResponse_Phase1) {}

DESCRIBE(AuthBase::Transfer_AcceptLegalDocumentRequest) {
    FIELD(fingerprint);
    FIELD(sessionToken);
    FIELD(legalDocumentId);
    FIELD(orvoKeyPlatform);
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
