/*
 * Lets two real client processes meet over one backend that is stopped and started again between
 * their messages. The test program starts itself twice, and a process that finds a role plays Mia
 * or Ben instead of running the test. Mia looks for Ben, befriends him and speaks; Ben accepts and
 * answers each message with the same text and an exclamation mark. The parent holds the backend
 * and waits for the first answer to pass through before it causes the outage. No other signal goes
 * between the three, so each side polls for what it can see itself.
 */
#include <algorithm>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <thread>
#include <vector>

#include <gtest/gtest.h>

#include "services/core/PubSub.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"
#include "services/core/social/Presence.h"
#include "tests/support/localserver/ClientProcess.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/RunningBackend.h"

namespace {

// A player who has just got a name, in a client of their own.
class Player {
public:
    // Leaves the player signed on, named, online and listening. The handlers added here capture
    // this, so a Player has to stay where it was made.
    Player(const std::string& backend, const std::string& name) {
        auto settings = Make<ServicesSettings>();
        settings->LocalConfigUrl = backend + "/config.json";
        _client.Add<HTTPUtils>();
        Root = _client.Add<ServicesManager>();
        Root->Init(settings);
        Reach("sign-on", [&] { return Root->IsReady(); });

        AuthBase::UpgradeAccountRequest registration;
        registration.username = name;
        registration.emailAddress = name + "@home";
        registration.password = registration.passwordConfirmation = "Secret12";
        bool isNamed = false;
        OrvoAccountUpgrading::UpgradeAccount(registration, [&](auto) { isNamed = true; });
        Reach("name", [&] { return isNamed; });
        Root->Presence->SetPresence(Presence::UserPresence::online);
        Root->Friends->ChangeRefreshRate(Friends::RefreshRate::Foreground);
        PubSub::AddPushHandler("packages", [this](auto&&...) { HasAskedForMissedNotices = true; });
        // The event brings just the sender, so the text is taken from the end of the history with
        // them.
        Root->Chat->OnMessageReceived.Add([this](const std::string& from) {
            Heard.push_back(Root->Chat->FindChatHistory(from)->Messages.back().Text);
        });
    }

    // Runs the client until the condition holds, and asks it again on each turn, so conditions may
    // also start work. A miss fails the test but does not stop it: the caller goes on.
    void Reach(const char* what, const std::function<bool()>& isSo) {
        bool isReached = _client.RunUntil([&] {
            // Waiting for the next refresh of a list is all that takes long here.
            _client.SetClocksForward(0.003);
            return isSo();
        });
        EXPECT_TRUE(isReached) << what;
    }
    void WaitForFriend() {
        Reach("friend online", [&] { return !Root->Friends->Online().empty(); });
    }
    // Counts up before sending, so that an answer can't come first and leave the count off. The
    // receiver is the first friend in the list, so there has to be one: call WaitForFriend before.
    void Say(const std::string& text) {
        MessagesUnderWay++;
        Root->Chat->SendChatMessage({Root->Friends->List().at(0).ouid, text}, [this](auto&&) { MessagesUnderWay--; });
    }
    bool HasLogged(const std::string& text) const { return _client.HasLogged(text); }
    bool HasHeard(const std::string& text) const { return std::ranges::find(Heard, text) != Heard.end(); }

    Ref<ServicesManager> Root;
    std::vector<std::string> Heard;
    int MessagesUnderWay = 0;
    bool HasAskedForMissedNotices = false;

private:
    TestClient _client;
    TestPlayer _player;
};

void PlayMia(Player& mia) {
    Friends& friends = *mia.Root->Friends;
    // Ben may not have his name yet when Mia starts to look. An empty result therefore leads to
    // another search, but not before the last one has been answered.
    bool isSearching = false;
    mia.Reach("Ben's name", [&] {
        // Each search takes the place of the one before.
        if (!std::exchange(isSearching, true))
            friends.GetFriendsSearch("ben", [&](bool) { isSearching = false; });
        return !friends.SearchResults().empty();
    });
    friends.PostFriendsRequests({friends.SearchResults().at(0).ouid}, [](auto&&) {});
    mia.WaitForFriend();
    // Speaks on turns 0, 100, 200 and so on until the answer is there, "before!" for "before". Ben
    // may thus hear and answer the same text more than once.
    auto sayUntilAnswered = [&](const char* text) {
        int tries = 0;
        mia.Reach(text, [&] {
            // What is said while the backend is away for long is lost.
            if (tries++ % 100 == 0)
                mia.Say(text);
            return mia.HasHeard(std::string(text) + "!");
        });
    };
    sayUntilAnswered("before");
    // Without this wait "after" could still be answered by the first backend, and the outage would
    // go untested.
    mia.Reach("outage", [&] { return mia.HasLogged("Disconnected from PubSub"); });
    sayUntilAnswered("after");
    // Nobody has pushed any. After an outage the client fetches what it may have missed.
    EXPECT_TRUE(mia.HasAskedForMissedNotices);
    // Said once, as the answer to "after" has shown that the line is up again. Ben leaves on
    // hearing it, so Mia waits for her own sending to end and not for his reply.
    mia.Say("bye");
    mia.Reach("end", [&] { return mia.MessagesUnderWay == 0; });
}

void PlayBen(Player& ben) {
    Friends& friends = *ben.Root->Friends;
    ben.Reach("request", [&] {
        // Asks again on each turn, since Mia's request may come long after Ben is ready.
        friends.GetFriendsRequests();
        return !friends.Requests().empty();
    });
    friends.PostAcceptFriendsRequests({friends.Requests().at(0).requester.ouid}, [](auto&&) {});
    ben.WaitForFriend();
    // Relies on the handler from the constructor running first: that one puts the new text at the
    // end of Heard, where this one picks it up.
    ben.Root->Chat->OnMessageReceived.Add([&](auto&&) { ben.Say(ben.Heard.back() + "!"); });
    // Heard keeps all texts, so one that came early or came twice does no harm to the order of
    // waiting.
    for (const char* text : {"before", "after", "bye"})
        ben.Reach(text, [&] { return ben.HasHeard(text); });
}

void Play(const std::string& role) {
    std::string name = role.substr(0, role.find(' '));
    Player player(role.substr(name.size() + 1), name);
    name == "Mia" ? PlayMia(player) : PlayBen(player);
}

}  // namespace

TEST(TwoClients, BecomeFriendsAndChatWhileTheBackendGoesAwayAndComesBack) {
    // A child has to leave here, or it would clear the folder its parent's backend works in and
    // start children of its own.
    if (auto role = ClientProcess::Role())
        return Play(*role);
    std::string folder = Files::Join(std::filesystem::temp_directory_path().string(), "two-clients");
    std::filesystem::remove_all(folder);
    Files::MakeFolders(folder);
    // The clients start while nobody listens, or they would inherit the port.
    int port = RunningBackend(folder).Server.Port();
    std::string address = "http://127.0.0.1:" + std::to_string(port);
    ClientProcess mia("Mia " + address), ben("Ben " + address);

    auto running = std::make_unique<RunningBackend>(folder, port);
    // Atomic because the push runs on the server's side while the loop below reads it here.
    std::atomic<bool> haveTalked = false;
    running->Server.Run([&] {
        // Wraps the old push and passes the message on first, so the outage cannot begin before
        // Ben's answer has been pushed to Mia.
        running->Backend.Push = [&, push = running->Backend.Push](auto& ouid, auto& type, auto& payload) {
            push(ouid, type, payload);
            haveTalked = haveTalked || payload.find("before!") != std::string::npos;
        };
    });
    // Gives up after 600 waits of 100 ms, about a minute.
    for (int i = 0; i < 600 && !haveTalked; i++)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_TRUE(haveTalked);
    // Needed before the next line: make_unique would otherwise build the new backend while the old
    // one still held the port. Both use the same folder, which carries accounts and friendship
    // over the outage.
    running.reset();
    running = std::make_unique<RunningBackend>(folder, port);

    EXPECT_TRUE(mia.Succeeds());
    EXPECT_TRUE(ben.Succeeds());
    std::filesystem::remove_all(folder);
}
