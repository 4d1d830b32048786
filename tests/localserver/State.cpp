/*
 * Tests how a backend keeps its state in players.db: what it saves, when it saves, and what it
 * does if the file is locked, damaged, replaced or of another build. Most tests change something
 * through the backend, save, and then look at the file by other means, either with StateIn or by
 * starting a second backend on the folder. A Caretaker plays the other program that works on the
 * same database and holds its lock with BEGIN IMMEDIATE until it commits or rolls back. Tests that
 * lock the file save once before, so the later save has one small change to write.
 */
#include <atomic>
#include <chrono>
#include <thread>

#include <gmock/gmock.h>

#include "base/DateTime.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/social/Relations.h"
#include "tests/localserver/Caretaker.h"
#include "tests/localserver/LocalTown.h"
#include "tests/support/Eventually.h"

using LocalServer::Currency;
using LocalServer::Database;
using LocalServer::LocalBackend;
using LocalServer::Possessions;
using LocalServer::Relations;
using namespace std::chrono_literals;

namespace {

// Opens the file on its own, so it shows what has reached the disk and nothing that a running
// backend still has in memory.
std::string StateIn(const std::string& folder) {
    return Database(Files::Join(folder, "players.db")).Read().Write();
}

// Reads as a restarted program would, with a new backend on the same folder. If the records can't
// be read, its constructor throws, and one test below relies on that.
int64_t SavedGold(const std::string& folder, const std::string& ouid) {
    HttpHandlers handlers;
    LocalBackend backend(handlers, folder);
    return Possessions(backend, ouid).Amount(Currency::gold);
}

// Into a new folder, whose path it answers.
std::string CopyFiles(const std::string& folder, const std::vector<std::string>& names) {
    // The copy lies inside the folder it is taken from, so a second copy of the same folder would
    // overwrite the first.
    const std::string copy = Files::Join(folder, "copy");
    Files::MakeFolders(copy);
    for (const std::string& name : names)
        EXPECT_TRUE(Files::Write(Files::Join(copy, name), Files::Read(Files::Join(folder, name)).value()));
    return copy;
}

}  // namespace

TEST(BackendState, IsSavedWhateverClientsSend) {
    LocalTown town;
    const int64_t deckId =
        town.Call(town.Mia, EndpointType::Inventory, "createDeck", JsonValue().Set("displayName", "A"))["deckId"]
            .AsInt();
    // Nearly as deep as any JSON may be.
    JsonValue nested = "name";
    // Each turn wraps the value in one more list, so the text ends up 196 lists deep, and the body
    // of the request adds a level around it.
    for (int depth = 0; depth < 196; depth++)
        nested = JsonValue::List{nested};
    JsonValue manyLines{JsonValue::List()};
    // A thousand lines for one and the same card, far more than a deck needs.
    for (int line = 0; line < 1000; line++)
        manyLines.Append(JsonValue().Set("typeHash", UniqueResourceId::FromName("kettle_ram").Id));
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
    // Saved and measured after each call, so the name of the action tells which one let too much
    // through. A text of 100,000 characters kept whole would already exceed the limit of 20,000.
    for (const auto& [service, action, body] : calls) {
        town.Call(town.Mia, service, action, body);
        EXPECT_TRUE(town.Backend.SaveChanges());
        EXPECT_LT(StateIn(town.Folder).size(), 20'000) << action;
    }
    // Another player's change must reach the disk after all this. A record that couldn't be
    // written or read again would show here.
    Possessions(town.Backend, town.Ben).Spend(Currency::gold, 1);
    EXPECT_TRUE(town.Backend.SaveChanges());
    EXPECT_EQ(SavedGold(town.Folder, town.Ben), LocalTown::StartingGold - 1);
}

TEST(BackendState, KnowsARepeatedCallAfterARestart) {
    LocalTown town;
    const JsonValue session = LocalServer::Sessions::Open(town.Backend, town.Mia, "device")["data"];
    // The order of the headers matters below: index 0 is the id of the call and index 1 the login.
    ServerRequest request{.Method = "POST",
                          .Path = "/Inventory/createDeck",
                          .Headers = {{"callid", "1"}, {"authorization", "Bearer " + session["token"].AsText()}},
                          .Body = R"({"displayName": "A"})"};
    const std::string answer = town.Handlers.Answer(request).Body;
    // The same id gets the first answer again instead of a second deck.
    EXPECT_EQ(town.Handlers.Answer(request).Body, answer);
    EXPECT_TRUE(town.Backend.SaveChanges());

    HttpHandlers handlers;
    LocalBackend later(handlers, town.Folder);
    // This backend has not served the call itself, so it can know the answer from the folder
    // alone.
    EXPECT_EQ(handlers.Answer(request).Body, answer);
    // A new id makes it a new call, whose answer differs.
    request.Headers[0].Value = "2";
    EXPECT_NE(handlers.Answer(request).Body, answer);
    // Whoever has only the id learns nothing.
    request.Headers[1].Value += "x";
    EXPECT_EQ(handlers.Answer(request).Status, 401);
}

TEST(BackendState, IsSavedAsSoonAsThatWorksAgain) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    Caretaker caretaker(town.Folder);
    // Takes the write lock of SQLite, so saving fails until the rollback.
    caretaker.Run("BEGIN IMMEDIATE");
    Possessions(town.Backend, town.Mia).Spend(Currency::gold, 1);
    EXPECT_FALSE(town.Backend.SaveChanges());
    Possessions(town.Backend, town.Mia).Spend(Currency::gold, 1);
    EXPECT_FALSE(town.Backend.SaveChanges());
    // Two saves have failed, but the trouble is reported once.
    EXPECT_EQ(town.Client.TakeErrors().size(), 1u);

    caretaker.Run("ROLLBACK");
    EXPECT_TRUE(town.Backend.SaveChanges());
    // Both coins are gone from the file: a change whose save failed stays pending and is written
    // with the next save that works.
    EXPECT_EQ(SavedGold(town.Folder, town.Mia), LocalTown::StartingGold - 2);
}

TEST(BackendState, PlayersAreWarnedWhileTheDiskTakesNothing) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    int pushes = 0;
    // Adds 1 for a push of this type and 0 for others.
    town.Backend.Push = [&](auto&, const std::string& type, auto&) { pushes += type == "servermessage"; };
    // Update comes first because the passing of time takes effect there; the fetch then shows what
    // a player would read.
    auto warnings = [&] {
        town.Backend.Update();
        return town.Call(town.Mia, EndpointType::ServerMessages, "fetch", {})["messages"].Size();
    };
    Caretaker caretaker(town.Folder);
    caretaker.Run("BEGIN IMMEDIATE");
    Possessions(town.Backend, town.Mia).Spend(Currency::gold, 1);
    EXPECT_FALSE(town.Backend.SaveChanges());
    EXPECT_EQ(town.Client.TakeErrors().size(), 1u);
    // One failed save is no reason to alarm anybody yet. Ten seconds later the warning is there.
    EXPECT_EQ(warnings(), 0u);
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(10));
    EXPECT_EQ(warnings(), 1u);
    // Asking again must neither add a second warning nor push it once more.
    EXPECT_EQ(warnings(), 1u);
    EXPECT_EQ(pushes, 1);

    caretaker.Run("ROLLBACK");
    EXPECT_TRUE(town.Backend.SaveChanges());
    EXPECT_EQ(warnings(), 0u);
}

TEST(BackendState, NoticesAreForgottenAfterAMonth) {
    LocalTown town;
    BackendCalls::AsOperator(town.Backend, "message", JsonValue().Set("message", "Tea at five."));
    // Seen after 20 days with 1 message and after 40 days with none.
    for (size_t messages : {1, 0}) {
        DateTime::AdvanceForTest(TimeSpan::FromDays(20));
        EXPECT_EQ(town.Call(town.Mia, EndpointType::ServerMessages, "fetch", {})["messages"].Size(), messages);
    }
}

TEST(BackendStateDeathTest, EndsAfterAProgramForWhichItWaitedHasChangedTheFile) {
    // In this style the child process starts the test program anew instead of going on from a
    // fork, which is unreliable once threads are running.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto wait = [](bool isInVain) {
        // Runs in the child process, as all of this lambda does, so the tests after it are not
        // affected.
        Database::EndWhenReplaced();
        LocalTown town;
        EXPECT_TRUE(town.Backend.SaveChanges());
        Caretaker caretaker(town.Folder);
        // The deletion is not committed yet, so the other program holds the lock and the file
        // still looks unchanged.
        caretaker.Run("BEGIN IMMEDIATE; DELETE FROM records");
        Possessions(town.Backend, town.Mia).Spend(Currency::gold, 1);
        // In the first case one save has already given up waiting before the file changes; in the
        // second the change comes during the very first wait.
        if (isInVain)
            EXPECT_FALSE(town.Backend.SaveChanges());
        // Lets the lock go while the save below is waiting for it. Declared after the caretaker,
        // so it would be joined before the caretaker is gone.
        const std::jthread other([&] {
            std::this_thread::sleep_for(100ms);
            caretaker.Run("COMMIT");
        });
        // Gets the lock once the records have been deleted. The process must end here with a
        // failure rather than write its single change into a file that is no longer its own.
        town.Backend.SaveChanges();
    };
    for (const bool isInVain : {true, false})
        EXPECT_EXIT(wait(isInVain), testing::ExitedWithCode(EXIT_FAILURE), "") << isInVain;
}

TEST(BackendState, IsReadWhileAnotherProgramReadsIt) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    Caretaker caretaker(town.Folder);
    // The open transaction keeps its read lock after the SELECT. Readers don't exclude each other,
    // so opening the file must not ask for more than reading needs.
    caretaker.Run("BEGIN; SELECT * FROM records");
    EXPECT_NE(StateIn(town.Folder).find(town.Mia), std::string::npos);
}

TEST(BackendState, AnswersWaitForTheDiskAndMatchesDoNot) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    Caretaker caretaker(town.Folder);
    caretaker.Run("BEGIN IMMEDIATE");
    // Creates an account, which can't be written while the caretaker holds the lock. The answer
    // exists already but must not go out before the account is on the disk.
    const ServerReply reply = town.Handlers.Answer({.Method = "POST",
                                                    .Path = "/Account/orvoDeviceIdLogin",
                                                    .Body = R"({"deviceId": "phone", "createAccount": true})"});
    // Atomic because the waiting answer may be released on another thread than the one that looks
    // at it.
    std::atomic<bool> isSent = false;
    reply.Postpone([&] { isSent = true; });
    // Returns although the disk is blocked; if it waited for the lock, the test would not get to
    // the rollback.
    town.Backend.Update();
    EXPECT_FALSE(isSent);
    caretaker.Run("ROLLBACK");
    EXPECT_TRUE(Eventually([&] { return isSent.load(); }));
    // Once the answer is out, the device must be found in the file.
    EXPECT_NE(StateIn(town.Folder).find("phone"), std::string::npos);
}

TEST(BackendState, OfAnEarlierBuildIsTakenOverOnce) {
    TestClient client;
    const std::string folder = Files::PersistentFolder();
    const std::string earlier = Files::Join(folder, "state.json");
    // The second card of the deck is none that the content has.
    Files::Write(earlier, R"({
        "accounts": {
            "mia": {
                "username": "Mia",
                "owned": {"gold": 70},
                "decks": [{"id": 7, "displayName": "Old", "cards": [
                    {"typeHash": -724377659, "numRegular": 3, "numPremium": 0},
                    {"typeHash": 12345, "numRegular": 2, "numPremium": 0}]}]
            },
            "ben": {"username": "Ben"}
        },
        "devices": {"phone": "mia"},
        "relations": [{"kind": 0, "from": "mia", "to": "ben", "since": "2026-01-02T03:04:05Z"}],
        "lastReward": 5
    })");
    {
        HttpHandlers handlers;
        LocalBackend backend(handlers, folder);
        EXPECT_EQ(backend.Find(&LocalServer::StoredState::devices, "phone"), "mia");
        EXPECT_EQ(backend.State().lastReward, 5);
        EXPECT_TRUE(Relations(backend).Has(Relations::Kind::Friend, "mia", "ben"));

        // Its players don't see the unknown card, so it must not keep them from saving.
        JsonValue deck = LocalServer::PlayerDecks(backend, "mia").Describe()[0];
        // Two cards are stored and one is shown. The client sends back what it was shown, and that
        // must be accepted.
        EXPECT_EQ(deck["cards"].Size(), 1u);
        const JsonValue answer =
            BackendCalls::As(backend, "mia", EndpointType::Inventory, "saveDeck_v2", deck.Set("displayName", "New"));
        EXPECT_TRUE(answer["success"].AsBool());
        EXPECT_EQ(backend.AccountOf("mia").decks->at(0).cards.size(), 1u);
        // Makes the new state differ from the old file, 69 against 70, so the second start shows
        // which of them it has read.
        Possessions(backend, "mia").Spend(Currency::gold, 1);
        EXPECT_TRUE(backend.SaveChanges());
    }
    EXPECT_TRUE(Files::Exists(earlier + ".taken-over"));
    // Puts the old file back under its first name, beside a database that is already there. It
    // must not be read again: that would bring back 70 gold and the name Old.
    Files::Move(earlier + ".taken-over", earlier);
    HttpHandlers handlers;
    LocalBackend backend(handlers, folder);
    EXPECT_EQ(Possessions(backend, "mia").Amount(Currency::gold), 69);
    EXPECT_EQ(backend.AccountOf("mia").decks->at(0).displayName, "New");
    EXPECT_TRUE(Relations(backend).Has(Relations::Kind::Friend, "mia", "ben"));
}

TEST(BackendState, NamesTheOnlyRecordThatCannotBeRead) {
    LocalTown town;
    // A device that leads to Mia, so that the login at the end comes upon a player whose record is
    // gone.
    town.Backend.Change(&LocalServer::StoredState::devices, "phone") = town.Mia;
    EXPECT_TRUE(town.Backend.SaveChanges());
    Caretaker caretaker(town.Folder);
    // Cuts her record down to an opening brace, which is no JSON, and leaves the others as they
    // are.
    caretaker.Run("UPDATE records SET value = '{' WHERE section = 'accounts' AND value LIKE '%Mia%'");
    std::string advice;
    try {
        SavedGold(town.Folder, town.Ben);
    } catch (const std::exception& error) {
        advice = error.what();
    }
    EXPECT_THAT(advice, testing::HasSubstr(town.Mia));
    // The advice contains the statement that helps, and it ends before the next apostrophe. The
    // test runs exactly what a reader would copy from the message.
    const size_t remedy = advice.find("DELETE"), end = advice.find('\'', remedy);
    ASSERT_NE(remedy, std::string::npos) << advice;
    caretaker.Run(advice.substr(remedy, end - remedy).c_str());
    HttpHandlers handlers;
    LocalBackend backend(handlers, town.Folder);
    // The removal has cost Ben nothing.
    EXPECT_EQ(Possessions(backend, town.Ben).Amount(Currency::gold), LocalTown::StartingGold);
    // Her player begins anew.
    const std::string answer = handlers
                                   .Answer({.Method = "POST",
                                            .Path = "/Account/orvoDeviceIdLogin",
                                            .Body = R"({"deviceId": "phone", "createAccount": true})"})
                                   .Body;
    // The phone still pointed to the deleted player. The login must yield a usable one with the
    // starting gold instead of failing.
    const std::string ouid = JsonValue::Parse(answer)["data"]["ouid"].AsText();
    EXPECT_EQ(Possessions(backend, ouid).Amount(Currency::gold), LocalTown::StartingGold);
}

TEST(BackendState, IsWholeInACopyOfTheFileAlone) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    // Copied while the town still has the database open, so a saved state may not depend on a
    // second file beside it.
    EXPECT_EQ(SavedGold(CopyFiles(town.Folder, {"players.db"}), town.Mia), LocalTown::StartingGold);
}

TEST(BackendState, OfAnEarlierBuildIsReadWithItsLog) {
    LocalTown town;
    EXPECT_TRUE(town.Backend.SaveChanges());
    // What such a build leaves when it is killed.
    Caretaker earlier(town.Folder);
    // With a write-ahead log SQLite puts committed changes into players.db-wal first, so the 70
    // gold is not yet in the main file.
    earlier.Run(
        "PRAGMA journal_mode = WAL; UPDATE records SET value = json_set(value, '$.owned.gold', 70)"
        " WHERE section = 'accounts'");
    // Copied while the caretaker is open, because SQLite merges and removes the log when the last
    // connection closes.
    const std::string copy = CopyFiles(town.Folder, {"players.db", "players.db-wal"});
    EXPECT_EQ(SavedGold(copy, town.Mia), 70);
    // After the read the log has been merged, and players.db stands alone again.
    EXPECT_EQ(Files::List(copy, "players.db*").size(), 1u);
}

TEST(BackendState, ThatCannotBeUsedIsToldOfAndStays) {
    TestClient client;
    std::string newer, halved;
    {
        LocalTown town;
        EXPECT_TRUE(town.Backend.SaveChanges());
        // Read before the version is raised, so this copy has one thing wrong with it, its missing
        // half.
        halved = Files::Read(Files::Join(town.Folder, "players.db")).value();
        halved.resize(halved.size() / 2);
        Caretaker(town.Folder).Run("PRAGMA user_version = 1000");
        newer = Files::Read(Files::Join(town.Folder, "players.db")).value();
    }
    const struct {
        const char* File;
        std::string Content;
        const char* Sentence;
    } cases[] = {
        {"players.db", newer, "newer build"},
        {"players.db", halved, "is damaged"},
        {"players.db", "no database, but long enough to be taken for one", "is damaged"},
        {"state.json", R"({"accounts": {"mia": )", "is damaged"},
    };
    // The number goes up as the folder is named, so the first case lies in folder 0 and is called
    // 1 in messages.
    for (int number = 0; const auto& [file, content, sentence] : cases) {
        const std::string folder = Files::Join(Files::PersistentFolder(), std::to_string(number++));
        Files::MakeFolders(folder);
        Files::Write(Files::Join(folder, file), content);
        // Each time, so that nobody begins anew without having chosen to.
        for (int start = 0; start < 2; start++) {
            HttpHandlers handlers;
            try {
                LocalBackend backend(handlers, folder);
                ADD_FAILURE() << "It begins anew with case " << number;
            } catch (const std::exception& error) {
                EXPECT_THAT(error.what(), testing::HasSubstr(sentence)) << number;
            }
        }
        // Comparing outside the macro keeps a failure from printing whole database files.
        EXPECT_TRUE(Files::Read(Files::Join(folder, file)) == content) << number;
    }
}
