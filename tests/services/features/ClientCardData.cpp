/*
 * Tests the two sources of ClientCardData. One converts the cards of the global configuration and
 * has to notice when that configuration is replaced; the other parses JSON card files from a
 * folder found relative to the content folder. Both are asked by card id, give null where they
 * have no card, and reduce a card's subtypes and attributes to a short list of tracked kinds.
 * Content problems are reported as errors, which the tests take from the client.
 */
#include "services/features/collection/ClientCardData.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/GameManager.h"
#include "services/features/collection/ClientCardDataLookupProviderGameImpl.h"
#include "services/features/collection/ClientCardDataLookupProviderMockImpl.h"
#include "tests/support/engine/TestClient.h"

using enum ClientCardData::TrackedSubType;
using Kinds = std::vector<ClientCardData::TrackedSubType>;

TEST(ClientCardData, ComesFromTheLoadedConfiguration) {
    TestClient client;
    auto lookup = client.Add<ClientCardDataLookupProviderGameImpl>();
    // Neither a missing configuration nor one that is still loading is ready. The flag initialized
    // is set further down, after the cards are in.
    GameManager::Instance().Config = nullptr;
    EXPECT_FALSE(lookup->IsReady());
    auto config = GameManager::Instance().Config = Make<GameConfiguration>();
    EXPECT_FALSE(lookup->IsReady());

    auto card = Make<Card>();
    card->ResourceId.Id = 5;
    card->Name = "Wolf";
    // Wolf is not a tracked kind and drops out, while Prophecy comes from an attribute. The
    // resulting order is not that of the card.
    card->Subtypes = {CardSubtype::HasAbility, CardSubtype::Creature, CardSubtype::Wolf};
    card->SetBoolAttribute(AttributeType::Prophecy, true);
    card->SetIntegerAttribute(AttributeType::ManaCost, 4);
    // The copy keeps id 5. The first card with an id wins, and the second is reported once,
    // however many lookups follow.
    auto twin = Make<Card>(*card);
    twin->Name = "Twin";
    config->CardCollection = {Make<CardSet>()};
    auto pair = Make<Card>();
    pair->ResourceId.Id = 7;
    pair->Subtypes = {CardSubtype::Double};
    // A double card gets the kinds of the cards it refers to. Both halves are the wolf here, and
    // its kinds must not appear twice.
    pair->DoubleCardReferences = {{.resourceId = 5}, {.resourceId = 5}};
    config->CardCollection[0]->Cards = {card, twin, pair};
    config->initialized = true;
    EXPECT_TRUE(lookup->IsReady());
    Ptr<ClientCardData> data = lookup->GetCard(5);
    EXPECT_EQ(data->Name, "Wolf");
    EXPECT_EQ(data->ManaCost, 4);
    EXPECT_EQ(data->TrackedSubTypes, (Kinds{Creature, HasAbility, Prophecy}));
    EXPECT_EQ(lookup->GetCard(7)->TrackedSubTypes, data->TrackedSubTypes);
    EXPECT_FALSE(lookup->GetCard(6));
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"Duplicate Card Found: ID:5, NAME:Twin"});

    // The client has started anew, with other content.
    auto newer = GameManager::Instance().Config = Make<GameConfiguration>();
    // Cards converted from the old configuration must not be served any longer, so id 5 is now the
    // twin.
    newer->CardCollection = {Make<CardSet>()};
    newer->CardCollection[0]->Cards = {twin};
    EXPECT_EQ(lookup->GetCard(5)->Name, "Twin");
}

TEST(ClientCardData, ComesFromSourceFilesForDevelopers) {
    TestClient client;
    const std::string before = Files::ContentFolder();
    // The cards lie beside the folder four levels up.
    Files::SetContentFolder(Files::Join(Files::PersistentFolder(), "a/b/c/d"));
    Files::MakeFolders(Files::ContentFolder());
    // Depends on the content folder, so it has to be asked after that was moved.
    const std::string folder = ClientCardDataLookupProviderMockImpl::CardFolder();
    Files::MakeFolders(Files::Join(folder, "old"));
    Files::Write(Files::Join(folder, "core.json"),
                 R"({"Name": "Core", "Cards": [{"ResourceId": {"Id": 5}, "Name": "Wolf",
        "Subtypes": ["Wolf", "Creature"], "Attributes": [{"Name": "ManaCost", "Value": "4"}]}]})");
    // Lies in a subfolder to show that those are read too. It must not cost the player the cards
    // of the intact file.
    Files::Write(Files::Join(folder, "old/broken.json"), "{");

    auto lookup = client.Add<ClientCardDataLookupProviderMockImpl>();
    EXPECT_FALSE(lookup->GetCard(5)) << "The first call reads the files, and one of them is broken.";
    Ptr<ClientCardData> data = lookup->GetCard(5);
    // The content folder is global, so it is put back once the files have been read.
    Files::SetContentFolder(before);
    EXPECT_EQ(data->ManaCost, 4);
    EXPECT_EQ(data->TrackedSubTypes, Kinds{Creature});
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}
