#include <gtest/gtest.h>

#include "localserver/collection/Possessions.h"
#include "tests/localserver/LocalTown.h"

using LocalServer::LocalBackend;
using LocalServer::Possessions;

namespace {

int64_t SavedGold(const std::string& stateFile, const std::string& ouid) {
    HttpHandlers handlers;
    LocalBackend backend(handlers, stateFile);
    return Possessions(backend, ouid).Amount("gold");
}

}  // namespace

TEST(BackendState, IsSavedWhateverClientsSend) {
    LocalTown town;
    const int64_t deckId =
        town.Call(town.Mia, EndpointType::Inventory, "createDeck", JsonValue().Set("displayName", "A"))["deckId"]
            .AsInt();
    JsonValue nested = "name";
    for (int depth = 0; depth < 196; depth++)
        nested = JsonValue::List{nested};
    JsonValue manyLines{JsonValue::List()};
    for (int line = 0; line < 1000; line++)
        manyLines.Append(JsonValue().Set("typeHash", -724377659));
    const std::string longText(100'000, 'x');

    const struct {
        EndpointType Service;
        const char* Action;
        JsonValue Body;
    } calls[] = {
        {EndpointType::Inventory, "saveDeck_v2", JsonValue().Set("id", deckId).Set("displayName", nested)},
        {EndpointType::Inventory, "saveDeck_v2", JsonValue().Set("id", deckId).Set("displayName", longText)},
        {EndpointType::Inventory, "saveDeck_v2", JsonValue().Set("id", deckId).Set("cards", manyLines)},
        {EndpointType::Inventory, "createDeck", JsonValue().Set("displayName", longText)},
        {EndpointType::Beam, "presence/v1/presence", JsonValue().Set("custom_data", longText)},
        {EndpointType::Beam, "presence/v1/presence",
         JsonValue().Set("custom_data", JsonValue().Set("MatchId", longText).Write()).Set("product_id", longText)},
        {EndpointType::Account, "orvoAcceptLegalDocument", JsonValue().Set("legalDocumentId", longText)},
    };
    for (const auto& [service, action, body] : calls) {
        town.Call(town.Mia, service, action, body);
        EXPECT_LT(Files::Length(town.StateFile).value(), 30'000) << action;
    }
    Possessions(town.Backend, town.Ben).Spend("gold", 1);
    EXPECT_TRUE(town.Backend.SaveChanges());
    EXPECT_EQ(SavedGold(town.StateFile, town.Ben), 999);
}

TEST(BackendState, IsSavedAsSoonAsThatWorksAgain) {
    LocalTown town;
    Files::DeleteFolder(town.Folder);
    EXPECT_FALSE(town.Backend.SaveChanges());
    town.Backend.Update();
    EXPECT_EQ(town.Client.TakeErrors().size(), 1u);

    Files::MakeFolders(town.Folder);
    town.Client.SetClocksForward(1);
    town.Backend.Update();
    EXPECT_EQ(SavedGold(town.StateFile, town.Mia), 1000);
}
