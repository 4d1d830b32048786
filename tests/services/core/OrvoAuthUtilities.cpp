/*
 * Checks the sign-on helpers: the device id kept in Preferences, the answers given with and
 * without a session, the JSON body of a device sign-on, and the file that can replace the shipped
 * AuthDevSettings. Each test builds a client first and then works on the preferences, the session
 * or a content file behind it.
 */
#include "services/core/auth/OrvoAuthUtilities.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Preferences.h"
#include "services/core/auth/AuthBase.h"
#include "services/core/auth/AuthDevSettings.h"
#include "tests/support/engine/TestContent.h"
#include "tests/support/localserver/ClientWithBackend.h"

TEST(OrvoAuthUtilities, MakesADeviceIdOnceAndPrefersThatOfEarlierInstallations) {
    TestClient client;
    std::string id = OrvoAuthUtilities::GetDeviceId();
    EXPECT_EQ(id.size(), 36u);
    // The same id can come back after a reload only if the first call stored it.
    Preferences::Reload();
    EXPECT_EQ(OrvoAuthUtilities::GetDeviceId(), id);
    EXPECT_TRUE(client.HasLogged("recovered kobbin id"));

    // DeviceID wins over KobbinID, which keeps the generated id untouched.
    Preferences::SetText("DeviceID", "old");
    EXPECT_EQ(OrvoAuthUtilities::GetDeviceId(), "old");
    EXPECT_EQ(Preferences::GetText("KobbinID"), id);
}

TEST(OrvoAuthUtilities, AnswersWithoutASession) {
    ClientWithBackend client;
    EXPECT_EQ(OrvoAuthUtilities::GetLanguage(), "en");
    EXPECT_EQ(OrvoAuthUtilities::GetCountry(), "US");
    EXPECT_EQ(OrvoAuthUtilities::GetSessionToken(), "invalid_session_token");
    EXPECT_FALSE(OrvoAuthUtilities::IsFullAccount());
    auto session = client.SignOn().AuthData();
    EXPECT_FALSE(OrvoAuthUtilities::IsFullAccount());
    // The session is shared, so clearing both flags here changes what IsFullAccount sees.
    session->isAnonymousAccount = session->isLimitedAccount = false;
    EXPECT_TRUE(OrvoAuthUtilities::IsFullAccount());
}

TEST(AuthRequest, HasItsKeysInOrderAndNoneLeftOut) {
    TestClient client;
    auto devSettings = Make<AuthDevSettings>();
    devSettings->ChangelistOverride = "1";
    AuthBase::AuthOrvoDeviceIdRequest request;
    request.SetBuild(nullptr, devSettings);
    JsonValue body = JsonValue::Parse(Json::Write(request, HTTPUtils::BodyForm));
    // The keys are collected in the order of the body, so moving, renaming or dropping a field
    // changes this text.
    std::string keys;
    for (auto& [key, value] : body.Members())
        keys += key + " ";
    EXPECT_EQ(keys,
              "channel componentType majorVersion changelist fingerprint deviceId os dpi resolutionX resolutionY "
              "deltaDNAId appsFlyerId osVersion deviceName platform loginPlatform orvoKeyPlatform createAccount "
              "language ");
    EXPECT_EQ(body["channel"].AsText(), "live");
    EXPECT_EQ(body["changelist"].AsText(), "1");
    // A value that was not set is sent as an empty text, not left out.
    EXPECT_EQ(body["deltaDNAId"], JsonValue(""));
    EXPECT_EQ(body["orvoKeyPlatform"].AsText(), "Android");
}

TEST(AuthDevSettings, AreReplacedByAFileUnlessItIsBroken) {
    TestClient client;
    TestContent content;
    auto shipped = Make<AuthDevSettings>();
    shipped->DevAuthSecret = "secret";
    EXPECT_EQ(AuthDevSettings::CheckForFileOverride(shipped), shipped);

    content.Write("AuthDevSettings.json", R"({"AuthType": 6})");
    auto settings = AuthDevSettings::CheckForFileOverride(shipped);
    EXPECT_EQ(settings->AuthType, AuthType::OrvoGoogleAndroid);
    EXPECT_EQ(settings->GetOrvoPlatformId(), 4);
    // The file replaces the shipped settings as a whole: a secret it does not mention is not
    // carried over.
    EXPECT_EQ(settings->DevAuthSecret, "");
    // The last text is cut off inside a secret, which must not reach the log when parsing fails.
    for (const char* broken : {"[]", "null", "", R"({"DevAuthSecret": "hidden)"}) {
        content.Write("AuthDevSettings.json", broken);
        EXPECT_EQ(AuthDevSettings::CheckForFileOverride(shipped), shipped) << broken;
    }
    EXPECT_FALSE(client.HasLogged("hidden"));
}
