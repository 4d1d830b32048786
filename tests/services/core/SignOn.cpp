#include <gtest/gtest.h>

#include "localserver/Accounts.h"
#include "tests/support/localserver/TestBackend.h"

using Texts = std::vector<std::string>;

TEST(SignOn, NewPlayerAcceptsTheLicenceOnceAndIsKnownFromThenOn) {
    TestBackend client;
    std::string ouid = client.SignOn().AuthData()->ouid;
    EXPECT_EQ(client.Player.Seen, (Texts{"choice login.question", "document legalDocs.EULA.name"}));
    EXPECT_TRUE(client.SignOn().AuthData()->isAnonymousAccount);

    client.Player.Seen.clear();
    ServicesManager::Instance()->OnRebootApplication();
    EXPECT_EQ(client.SignOn().AuthData()->ouid, ouid);
    EXPECT_EQ(client.Player.Seen, Texts{});
}
