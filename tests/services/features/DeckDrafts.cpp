/*
 * Tests that changes to a deck outlive a client that is cut off before the backend has them. A
 * draft is written to a file in the persistent folder; the next sign-on for the same account picks
 * it up, shows it, sends it to the backend and then removes the file. Most tests follow that path
 * with ChangeName, CutOff and SignOn, and compare the deck names at the local backend afterwards.
 * Others disturb it with changes from elsewhere, lost requests, damaged files or a folder that
 * cannot be made.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "config/GameManager.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"
#include "tests/support/localserver/ClientWithBackend.h"

namespace {

constexpr int64_t DeckId = 1;

// Somebody who gives a deck the name "Mine", and is cut off before that is saved.
class DeckDraftsTest : public testing::Test {
protected:
    DeckDraftsTest() {
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        SignOn();
    }

    // Called again after each CutOff and fetches the inventory anew, as the old reference belongs
    // to the session that ended. It is a method of its own also because ASSERT_TRUE returns from
    // its function, which does not work in a constructor.
    void SignOn() {
        inventory = client.SignOn().Inventory;
        inventory->Refresh();
        client.Run(1);
        ASSERT_TRUE(inventory->IsReady());
    }
    // One step is enough for the change to become a draft, but the save is not waited for. Running
    // longer here would let it reach the backend and leave nothing to recover.
    void ChangeName() {
        inventory->OpenDeck(DeckId);
        inventory->RenameDeck(DeckId, "Mine");
        client.Step();
    }
    static void CutOff() { ServicesManager::Instance()->OnRebootApplication(); }

    static std::string Ouid() { return ServicesManager::Instance()->AuthData()->ouid; }
    LocalServer::PlayerDecks DecksAtBackend() { return {client.Backend, Ouid()}; }
    std::vector<std::string> NamesAtBackend() {
        std::vector<std::string> names;
        const JsonValue decks = DecksAtBackend().Describe();
        for (const JsonValue& deck : decks.Items())
            names.push_back(deck["displayName"].AsText());
        return names;
    }
    void RenameElsewhere(const std::string& name) {
        const JsonValue decks = DecksAtBackend().Describe();
        // Relies on the backend listing its decks in the order of their ids, from 1 on, so deck 1
        // is item 0.
        JsonValue deck = decks.Items().at(DeckId - 1);
        EXPECT_TRUE(DecksAtBackend().Save(deck.Set("displayName", name)));
    }

    ClientWithBackend client;
    Ref<Inventory> inventory;
};

}  // namespace

TEST_F(DeckDraftsTest, OutliveTheClientWithoutAWordOfFarewell) {
    ChangeName();
    const std::string account = Ouid();
    // Reads the same folder as the running client, as a client started later would. The file may
    // take a while to appear, hence the wait.
    DeckDrafts nextClient;
    ASSERT_TRUE(client.RunUntil([&] { return !nextClient.Open(account).empty(); }));
    EXPECT_EQ(nextClient.Open(account)[0].Content.displayName, "Mine");
    EXPECT_TRUE(nextClient.Open("another account").empty());
    const std::string file = Files::List(Files::PersistentFolder(), "1.json").at(0);
    // A copy that a sync tool might leave beside the draft. Its name does not count as that of a
    // draft, so there is still one.
    Files::Write(Files::WithoutExtension(file) + ".sync-conflict.json", *Files::Read(file));
    EXPECT_EQ(nextClient.Open(account).size(), 1u);

    CutOff();
    SignOn();
    EXPECT_EQ(inventory->InventoryDescription()->FindDeck(DeckId)->displayName, "Mine");
    client.Run(1);
    EXPECT_EQ(NamesAtBackend()[0], "Mine");
    // The draft goes only after the backend has the deck.
    EXPECT_TRUE(client.RunUntil([&] { return nextClient.Open(account).empty(); }));
}

TEST_F(DeckDraftsTest, LeaveInPlaceWhatAnotherDeviceHasChanged) {
    const std::vector<std::string> first = NamesAtBackend();
    struct Case {
        const char* Meanwhile;
        std::function<void()> Do;
        std::vector<std::string> Names;
    };
    // If the backend already has the same content, nothing is added. If the deck was changed or
    // deleted there, the draft becomes a deck of its own: "Theirs" stays and "Mine" joins it,
    // which makes four.
    const Case cases[] = {
        {"the lost save had arrived", [this] { RenameElsewhere("Mine"); }, {"Mine", first[1], first[2]}},
        {"renamed", [this] { RenameElsewhere("Theirs"); }, {"Mine", "Theirs", first[1], first[2]}},
        {"deleted", [this] { DecksAtBackend().Remove(DeckId); }, {"Mine", first[1], first[2]}},
    };
    const auto before = client.Backend.AccountOf(Ouid()).decks;
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Meanwhile);
        // Each row starts from the same decks, and the client has to hear of them before it
        // changes one.
        client.Backend.ChangeAccount(Ouid()).decks = before;
        inventory->Refresh();
        client.Run(1);
        ChangeName();
        each.Do();
        CutOff();
        SignOn();
        client.Run(3);
        EXPECT_EQ(NamesAtBackend(), each.Names);
    }
}

// The card has a second picture, which clients would refuse without it.
TEST_F(DeckDraftsTest, StayWithTheirDeckWhenACardIsWithdrawn) {
    const std::vector<std::string> first = NamesAtBackend();
    const Ptr<Card> card = LocalServer::Content().FindCardById(UniqueResourceId::FromName("coal_scrapper").Id);
    ASSERT_TRUE(DecksAtBackend().Hold(card->ResourceId.Id));
    ChangeName();
    // Withdrawn only after the draft was made, so the draft holds a card that is gone at the next
    // sign-on. The content is shared, so the flag is set back before the comparison.
    card->Production = false;
    CutOff();
    SignOn();
    client.Run(3);
    card->Production = true;
    EXPECT_EQ(NamesAtBackend(), (std::vector<std::string>{"Mine", first[1], first[2]}));
}

TEST_F(DeckDraftsTest, ArriveInTheirOrderWhenTheFirstIsLost) {
    inventory->OpenDeck(DeckId);
    // The save of "First" gets no answer. "Second" is saved while that is still open, and a late
    // retry of the first must not overwrite it.
    client.AnswerOnce("/Inventory/saveDeck_v2", {.Status = 0});
    int saved = 0;
    for (const char* name : {"First", "Second"}) {
        inventory->RenameDeck(DeckId, name);
        inventory->SaveDeck(inventory->GetActiveDeck(), [&](bool isSaved) { saved += isSaved; });
        client.Run(0.1);
    }
    client.Run(3);
    EXPECT_EQ(saved, 2);
    EXPECT_EQ(NamesAtBackend()[0], "Second");
}

TEST_F(DeckDraftsTest, GoWithAllElseThatIsErased) {
    ChangeName();
    std::optional<HTTPUtils::BaseResult> answer;
    ServicesManager::Instance()->Profile->RequestOptOut([&](const auto& given) { answer = given; });
    // The erasure must have been answered before the cut, or the draft could rightly still be
    // there.
    ASSERT_TRUE(client.RunUntil([&] { return answer.has_value(); }));
    CutOff();
    SignOn();
    client.Run(1);
    EXPECT_NE(NamesAtBackend()[0], "Mine");
}

TEST_F(DeckDraftsTest, AreLeftOutWhenTheirFileIsDamaged) {
    ChangeName();
    CutOff();
    const std::string file = Files::List(Files::PersistentFolder(), "1.json").at(0);
    // Keeps the first 20 characters, which leaves JSON that breaks off. The sign-on has to go on
    // without the draft, and the file is set aside under another name instead of being deleted.
    Files::Write(file, Files::Read(file)->substr(0, 20));
    SignOn();
    EXPECT_NE(inventory->InventoryDescription()->FindDeck(DeckId)->displayName, "Mine");
    EXPECT_TRUE(client.HasLogged("cannot be read and are left out"));
    EXPECT_TRUE(Files::Exists(file + ".damaged"));
}

TEST_F(DeckDraftsTest, GoToTheBackendAtOnceWhenTheDeviceIsFull) {
    // Where the folder would be.
    Files::Write(Files::Join(Files::PersistentFolder(), "changed-decks"), "");
    ChangeName();
    // There is no cut and no new sign-on here: without a draft on disk, the running client itself
    // has to bring the name to the backend. The failed write is reported once.
    EXPECT_TRUE(client.RunUntil([this] { return NamesAtBackend()[0] == "Mine"; }));
    EXPECT_EQ(client.TakeErrors().size(), 1u);
}
