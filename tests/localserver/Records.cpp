/*
 * Checks that players' records survive a change of program. JSON goes into a database folder, a
 * backend is started on that folder, and what it holds or writes back is compared with what went
 * in. AddFacts turns a JSON tree into a set of lines with path and value, so two states can be
 * compared whatever their order and their empty fields. A backend reads its folder while it is
 * constructed, so Fill has to come first. The last test takes a whole LocalTown and compares its
 * state around requests.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/DateTime.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/PlayerDecks.h"
#include "tests/localserver/LocalTown.h"

using LocalServer::Database;
using LocalServer::LocalBackend;

namespace {

// "/accounts/mia/owned/gold = 5", for all that is more than 0, empty or none.
void AddFacts(std::set<std::string>& facts, const JsonValue& value, const std::string& place = {}) {
    // Members add their name to the path and items their index, so mia's second deck gives lines
    // that begin with /accounts/mia/decks/1. A plain value passes both loops and becomes a line
    // itself.
    for (const auto& [name, member] : value.Members())
        AddFacts(facts, member, place + "/" + name);
    for (size_t i = 0; i < value.Items().size(); i++)
        AddFacts(facts, value[i], place + "/" + std::to_string(i));
    // Marks and the origin of items have become numbers.
    const std::string text = value == JsonValue(true) ? "1" : value == JsonValue("bought") ? "2" : value.Write();
    // Write gives JSON, so an empty text arrives here as two quotation marks. A field at 0 gives
    // no line, just like a missing one, so fields that are new and still at 0 make no difference.
    if (!value.IsObject() && !value.IsList() && !value.IsNull() && text != "0" && text != "false" && text != "\"\"")
        facts.insert(place + " = " + text);
}

void Fill(const std::string& folder, const JsonValue& state) {
    Files::MakeFolders(folder);
    Database database(Files::Join(folder, "players.db"));
    database.Write(Database::RowsOf(state));
    EXPECT_TRUE(database.Finish());
}

}  // namespace

// earlier_players.json holds what a build wrote before its records were described.
TEST(Records, OfAnEarlierBuildAreReadInFull) {
    TestClient client;
    const std::string folder = Files::Join(Files::PersistentFolder(), "server");
    JsonValue earlier = JsonValue::Parse(Files::Read("tests/localserver/earlier_players.json").value());
    // The backend gets the presence to read as well; it is taken away from the expected side
    // alone, further down.
    Fill(folder, earlier);
    // What players did then is forgotten.
    earlier.Set("presence", {});
    HttpHandlers handlers;
    LocalBackend backend(handlers, folder);
    std::set<std::string> before, after;
    AddFacts(before, earlier);
    AddFacts(after, LocalServer::StoredForm::ToJson(backend.State()));
    EXPECT_EQ(after, before);
    // Equal facts don't show whether a field was understood or merely carried along under its old
    // name, so nothing may be left in Others.
    for (const auto& [ouid, account] : backend.State().accounts)
        EXPECT_TRUE(account.Others.empty()) << account.Others[0].first;

    const std::string mia = LocalServer::Accounts::Find(backend, "mia");
    EXPECT_TRUE(LocalServer::Accounts::HasPassword(backend, mia, "Secret12"));
}

TEST(Records, KeepWhatOtherBuildsKnowAndLoseOnlyDamagedFields) {
    TestClient client;
    const std::string folder = Files::Join(Files::PersistentFolder(), "server");
    Fill(folder, JsonValue::Parse(R"({"accounts": {"mia": {
        "username": "Mia",
        "owned": {"gold": "much", "gems": 7, "lamps": 3},
        "decks": [{"id": 1, "displayName": ["?"], "cards": 5}, "no deck", {"id": 2, "colour": null}],
        "seenCards": {"the first": {"regular": true}, "12": {"regular": 1}},
        "garden": {"beds": [1.5, true, null, "leeks"]}
    }}})"));
    {
        // The block ends this backend before the file is opened again below.
        HttpHandlers handlers;
        LocalBackend backend(handlers, folder);
        const LocalServer::Account& mia = backend.AccountOf("mia");
        for (const char* damaged : {"owned / gold", "decks / an entry / displayName", "seenCards / the first"})
            EXPECT_TRUE(client.HasLogged(damaged)) << damaged;
        EXPECT_EQ(mia.username, "Mia");
        EXPECT_EQ(mia.owned.gems, 7);
        // Three entries were written. The bare text is dropped, while the deck with the damaged
        // name stays, which leaves 2.
        EXPECT_EQ(mia.decks->size(), 2u);
        EXPECT_TRUE(mia.seenCards.at(12).regular);
        // Puts a good value where the damaged one was; gems 7 and the unknown lamps 3 must be
        // written beside it.
        backend.ChangeAccount("mia").owned.gold = 5;
        EXPECT_TRUE(backend.SaveChanges());
    }
    const JsonValue written = Database(Files::Join(folder, "players.db")).Read()["accounts"]["mia"];
    EXPECT_EQ(written["owned"].Write(), R"({"gold":5,"gems":7,"lamps":3})");
    EXPECT_EQ(written["garden"].Write(), R"({"beds":[1.5,true,null,"leeks"]})");
}

TEST(Records, DoNotChangeWhileClientsOnlyRead) {
    LocalTown town;
    BackendCalls::AsOperator(town.Backend, "grant", JsonValue().Set("ouid", town.Mia).Set("unlocked", true));
    // Opened before the snapshot, so that nothing the login stores counts as a change.
    const JsonValue session = LocalServer::Sessions::Open(town.Backend, town.Mia, "device")["data"];
    auto state = [&] { return LocalServer::StoredForm::ToJson(town.Backend.State()); };
    const JsonValue before = state();
    // The second round asks on the next day, still without an Update, so a request that began the
    // new day by itself would be noticed.
    for (int day = 0; day < 2; day++) {
        for (const char* path :
             {"/Profile/fetch", "/Inventory/list_v2", "/GenericInventory/fetch", "/Packages/list", "/Shop/fetchCatalog",
              "/Quests/fetch", "/Rewards/list", "/Stats/fetch", "/DailyRewards/list", "/Campaigns/list",
              "/Arena/fetchActiveArenaInstances", "/Events/fetch", "/ServerMessages/fetch"}) {
            const ServerRequest request{
                .Method = "POST", .Path = path, .Headers = {{"authorization", "Bearer " + session["token"].AsText()}}};
            EXPECT_EQ(town.Handlers.Answer(request).Status, 200) << path;
            EXPECT_EQ(state(), before) << path;
        }
        DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    }
    // The new day's quests come by themselves.
    town.Backend.Update();
    EXPECT_NE(state(), before);
}
