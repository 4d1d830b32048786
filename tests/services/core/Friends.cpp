/*
 * Checks the lists of friends, requests, blocked players and search results that Mia's client
 * keeps, against a local backend in which Ben is the second player. Do performs one action on Ben
 * and waits for its answer; Refresh reads friends, requests and blocked players anew and gives
 * them time to arrive. Where the backend would not give the needed reply, scripted pages from
 * PageOf take its place, to try broken, endless or late ones. The last tests deal with timing and
 * with the change of account.
 */
#include "services/core/social/Friends.h"

#include <array>

#include <gtest/gtest.h>

#include "localserver/social/Relations.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/TwoPlayers.h"

namespace {

using Status = Presence::UserPresence;

constexpr auto FriendsPath = "/Beam/social/v3/friends";

struct Player : TwoPlayers {
    Player() : Own(*Root->Friends) {}

    size_t QueriesTo(const std::string& path) const { return Http.RequestsTo(FriendsPath + path).size(); }
    // Answers whether the action worked.
    bool Do(void (Friends::*action)(const Friends::Ouids&, Friends::ActionCallback)) {
        std::optional<ActionResponse> answer;
        (Own.*action)({Ben}, [&](const auto& response) { answer = response; });
        Run(0.1);
        // An action fails here both when no answer came and when the answer has a code other than
        // 0 for Ben.
        return answer && answer->response_list.at(0).code == 0;
    }
    void Refresh() {
        Own.GetFriends();
        Own.GetFriendsRequests();
        Own.GetBlocked();
        Run(6);
    }

    Friends& Own;
};

// A page of friends with these names, all online.
std::string PageOf(const std::vector<std::string>& names, const std::string& nextStartKeys = {}) {
    JsonValue friends{JsonValue::List()};
    for (const std::string& name : names) {
        JsonValue info;
        info.Set("product_id", "ZAVO").Set("custom_data", R"({"Status": 1})");
        JsonValue presence;
        presence.Set("status_info", JsonValue::List{info});
        friends.Append(JsonValue().Set("ouid", name).Set("username", name).Set("presence", presence));
    }
    // Keys left empty mark the last page; with others the client asks for a further page.
    return JsonValue()
        .Set("response", JsonValue().Set("friend_list", friends).Set("next_start_keys", nextStartKeys))
        .Write();
}

}  // namespace

TEST(Friends, AreFoundByTheLatestSearch) {
    Player player;
    Friends& friends = player.Own;
    friends.GetFriendsSearch("be n&", [](bool) {});
    player.Run(0.1);
    EXPECT_TRUE(friends.SearchResults().empty());
    EXPECT_EQ(player.Http.Requests.back().Query, "search_term=be%20n%26&size=10");
    std::string found;
    // Two searches before either is answered: only the callback of the later one runs, so found is
    // "be" and not "miabe".
    for (const char* name : {"mia", "be"})
        friends.GetFriendsSearch(name, [&found, name](bool) { found += name; });
    player.Run(0.1);
    EXPECT_EQ(found, "be");
    EXPECT_EQ(friends.SearchResults().at(0).ouid, player.Ben);
}

TEST(Friends, ARequestCanBeTakenBack) {
    Player player;
    Friends& friends = player.Own;
    EXPECT_TRUE(player.Do(&Friends::PostFriendsRequests));
    friends.GetSentFriendsRequests([] {});
    player.Run(0.1);
    EXPECT_EQ(friends.SentRequests().at(0).receiver.username, "Ben");
    EXPECT_TRUE(player.Do(&Friends::PostCancelFriendsRequests));
    friends.GetSentFriendsRequests([] {});
    player.Run(0.1);
    EXPECT_TRUE(friends.SentRequests().empty());
    EXPECT_FALSE(player.Do(&Friends::PostAcceptFriendsRequests)) << "It was never for Mia to accept.";
}

TEST(Friends, WhoWasRejectedMayAskAgain) {
    Player player;
    Friends& friends = player.Own;
    auto askedByBen = [&] {
        JsonValue body;
        body.Set("ouids", JsonValue::List{player.Mia});
        player.CallAs(player.Ben, EndpointType::Beam, "social/v3/friends/requests", body);
        player.Refresh();
        return friends.Requests().size();
    };
    EXPECT_EQ(askedByBen(), 1u);
    EXPECT_EQ(friends.Requests_PeekNotifications()->requester.username, "Ben");
    // Removes only the news; the request itself stays in the list and is rejected next.
    friends.Requests_RemoveNotifiction(player.Ben);
    EXPECT_FALSE(friends.Requests_PeekNotifications());
    EXPECT_TRUE(player.Do(&Friends::PostRejectFriendsRequests));
    player.Refresh();
    EXPECT_EQ(friends.Requests().size(), 0u);
    EXPECT_EQ(askedByBen(), 1u);
    EXPECT_TRUE(player.Do(&Friends::PostAcceptFriendsRequests));
    player.Refresh();
    EXPECT_EQ(friends.Requests().size(), 0u);
    EXPECT_EQ(friends.Find(player.Ben)->username, "Ben");
}

TEST(Friends, StayInTheListWhenBlocked) {
    Player player;
    Friends& friends = player.Own;
    player.BecomeFriends();
    EXPECT_TRUE(player.Do(&Friends::PostBlock));
    player.Refresh();
    EXPECT_EQ(friends.Blocked().at(0).username, "Ben");
    // Blocking does not end the friendship: Ben is in both lists, and only PostUnfriend takes him
    // out of this one.
    EXPECT_TRUE(friends.Find(player.Ben)->blocked);
    EXPECT_TRUE(player.Do(&Friends::PostUnblock));
    player.Refresh();
    EXPECT_TRUE(friends.Blocked().empty());
    EXPECT_FALSE(friends.Find(player.Ben)->blocked);
    EXPECT_TRUE(player.Do(&Friends::PostUnfriend));
    player.Refresh();
    EXPECT_TRUE(friends.List().empty());
}

TEST(Friends, AreFoundByTheirExactNameFirst) {
    Player player;
    for (const char* name : {"Joanna", "Hannah", "Annabel", "Ann"})
        BackendCalls::AddPlayer(player.Backend, name);
    // The four names contain "ann" if capitals are ignored. The exact name comes first, then the
    // one that begins with it.
    player.Own.GetFriendsSearch("ann", [](bool) {});
    player.Run(0.1);
    ASSERT_EQ(player.Own.SearchResults().size(), 4u);
    EXPECT_EQ(player.Own.SearchResults()[0].username, "Ann");
    EXPECT_EQ(player.Own.SearchResults()[1].username, "Annabel");
}

TEST(Friends, AreFoundWithAndWithoutAccents) {
    Player player;
    for (const char* name : {"Jose", "José", "Łukasz", "İrem"})
        BackendCalls::AddPlayer(player.Backend, name);
    // Capitals and accents do not matter for what is found, only for which comes first: "jose" and
    // "JOSÉ" both find 2. The space after "lukasz" is ignored.
    const struct {
        const char *Typed, *First;
        size_t Count;
    } cases[] = {{"jose", "Jose", 2}, {"JOSÉ", "José", 2}, {"lukasz ", "Łukasz", 1}, {"irem", "İrem", 1}};
    for (const auto& [typed, first, count] : cases) {
        player.Own.GetFriendsSearch(typed, [](bool) {});
        player.Run(0.1);
        ASSERT_EQ(player.Own.SearchResults().size(), count) << typed;
        EXPECT_EQ(player.Own.SearchResults()[0].username, first);
    }
    // Nothing is left of it without the space, and an empty search finds nobody rather than
    // everybody.
    player.Own.GetFriendsSearch(" ", [](bool) {});
    player.Run(0.1);
    EXPECT_TRUE(player.Own.SearchResults().empty());
}

TEST(Friends, ComingOnlineIsNewsAfterTheFirstLoad) {
    Player player;
    Friends& friends = player.Own;
    player.BecomeFriends();
    player.SetPresenceOfBen(Status::online);
    player.Refresh();
    EXPECT_EQ(friends.Online().size(), 1u);
    friends.RemoveAllNotifications();

    // Going offline is no news, but coming back is, and a match counts as being online.
    player.SetPresenceOfBen(Status::offline);
    player.Refresh();
    EXPECT_EQ(friends.Online().size(), 0u);
    EXPECT_FALSE(friends.List_PeekNotifications());
    player.SetPresenceOfBen(Status::vsmatch);
    player.Refresh();
    EXPECT_EQ(friends.List_PeekNotifications()->username, "Ben");
    friends.List_RemoveNotifiction(player.Ben);
    EXPECT_FALSE(friends.List_PeekNotifications());

    // Ben's client is gone without a word.
    player.Run(61);
    player.Refresh();
    EXPECT_EQ(friends.Online().size(), 0u);
}

TEST(Friends, AreReadPageByPage) {
    Player player;
    // After a page that cannot be read, all of them are asked for again at once.
    const ServerReply first{.Body = PageOf({"a", "b"}, "k1")}, second{.Body = PageOf({"c"}, "k2")};
    player.Http.Answer("GET", FriendsPath, {first, {.Body = "<html>"}, first, second, {.Body = PageOf({"d"})}});
    // The first page and the broken one belong to an attempt that is given up, so the second
    // attempt starts two requests later, at index "before", and takes three: k1 and k2 lead to the
    // pages with "c" and "d".
    size_t before = player.QueriesTo("") + 2;
    player.Refresh();
    auto requests = player.Http.RequestsTo(FriendsPath);
    ASSERT_EQ(requests.size(), before + 3);
    EXPECT_EQ(requests[before].Query, "product_id=ZAVO&size=50&language=en&detail=full");
    EXPECT_EQ(requests[before].Headers.size(), 4u);
    EXPECT_EQ(requests[before + 1].Query, "start_keys=k1");
    EXPECT_EQ(requests[before + 2].Query, "start_keys=k2");
    EXPECT_EQ(player.Own.List().size(), 4u);
}

TEST(Friends, AreReadOnlySoFarWhenTheirPagesHaveNoEnd) {
    Player player;
    // The first load brings no news, so it has to be over before the endless pages are served.
    player.Refresh();
    int page = 0;
    player.Http.Handlers.Add("GET", FriendsPath, [&](const ServerRequest&) {
        std::string number = std::to_string(page++);
        return ServerReply{.Body = PageOf({number + "a", number + "b", number + "c"}, "more")};
    });
    player.Refresh();
    // Reading stops after 20 pages, 0 to 19, though "more" promises another. Of their 20 * 3 = 60
    // friends the oldest ten news are dropped, 0a to 3a, which leaves 3b as the next to be shown.
    EXPECT_EQ(page, 20);
    // Of the news of 60 friends, only the newest 50 are kept.
    EXPECT_EQ(player.Own.List_PeekNotifications()->ouid, "3b");
}

TEST(Friends, AreOfflineUnlessTheirOwnClientTellsMore) {
    const struct {
        const char *Product, *Data;
        Status Seen;
    } rows[] = {{"zavo", R"({"Status": 4})", Status::inmatch},
                {"OTHER", R"({"Status": 4})", Status::offline},
                {"ZAVO", "", Status::offline},
                {"ZAVO", "{", Status::offline}};
    // The product "zavo" in small letters is accepted, another product isn't, and status text that
    // is empty or broken gives offline instead of an error.
    for (const auto& row : rows) {
        Friends::FriendItem item;
        auto& info = item.presence.status_info.emplace_back();
        info.product_id = row.Product;
        info.custom_data = row.Data;
        EXPECT_EQ(Friends::FindUserPresenceState(item).Status, row.Seen) << row.Product << row.Data;
    }
}

TEST(Friends, HaveNamesOfASaneLength) {
    Player player;
    player.Http.Answer("GET", FriendsPath, {.Body = PageOf({std::string(20'000, 'x')})});
    player.Refresh();
    EXPECT_EQ(player.Own.List().at(0).username, std::string(50, 'x'));
}

TEST(Friends, StayAsTheyAreAfterAFailure) {
    Player player;
    player.BecomeFriends();
    player.Refresh();
    int32_t id = player.Own.ListDataId();
    for (ServerReply reply : {ServerReply{.Status = 500}, ServerReply{.Status = 0}, ServerReply{.Body = "[]"},
                              ServerReply{.Body = R"({"code": 7})"}}) {
        // Each bad reply comes once in place of the first page and once after a good one. In the
        // second case "a" was already read, but the list is replaced only when it is complete.
        for (const auto& pages : {std::vector{reply}, std::vector{ServerReply{.Body = PageOf({"a"}, "k1")}, reply}}) {
            player.Http.Answer("GET", FriendsPath, pages);
            player.Refresh();
            EXPECT_EQ(player.Own.List().size(), 1u);
            EXPECT_EQ(player.Own.ListDataId(), id);
        }
    }
}

TEST(Friends, AreReadMoreOftenWhileSomebodyLooks) {
    Player player;
    player.Run(1);
    // For friends, requests and blocked players.
    auto queriesWithin = [&](double seconds) {
        size_t before[] = {player.QueriesTo(""), player.QueriesTo("/requests"), player.QueriesTo("/block")};
        player.Run(seconds);
        return std::vector{player.QueriesTo("") - before[0], player.QueriesTo("/requests") - before[1],
                           player.QueriesTo("/block") - before[2]};
    };
    // In the background friends are read 3 times in 241 seconds, in the foreground 12 times in 61;
    // blocked players are not read at all in the first span.
    EXPECT_EQ(queriesWithin(241), (std::vector<size_t>{3, 1, 0}));
    player.Own.ChangeRefreshRate(Friends::RefreshRate::Foreground);
    EXPECT_EQ(queriesWithin(61), (std::vector<size_t>{12, 1, 1}));

    player.Own.GetFriends();
    player.Run(0.1);
    player.Own.GetFriends();
    // A call that closely follows another is not sent at once but put off, here by more than 0.1
    // and less than about 1.1 seconds.
    EXPECT_EQ(queriesWithin(0.1)[0], 0u);
    EXPECT_EQ(queriesWithin(1)[0], 1u);
}

TEST(Friends, WhatIsPressedWhileAnotherActionIsUnderWayCounts) {
    Player player;
    player.Http.Answer("POST", std::string(FriendsPath) + "/unfriend", {.Body = "{}", .Delay = 1});
    std::string answers;
    auto hear = [&](const char* action) {
        return [&answers, action](const auto& response) { answers += response ? action : "failure"; };
    };
    player.Own.PostUnfriend({player.Ben}, hear("unfriend "));
    // The unfriending takes a second, so the block is pressed while it runs. It has to be kept and
    // answered too, with both callbacks in order.
    player.Own.PostBlock({player.Ben}, hear("block "));
    player.Run(2);
    EXPECT_EQ(answers, "unfriend block ");
}

TEST(Friends, AreReadAtOnceWhenTheyAreWantedWhileAnAnswerIsOnItsWay) {
    Player player;
    player.Run(5);
    // The first answer is empty and takes 3 seconds. At 2 seconds friends are wanted again, and by
    // 4 Ada must be there: the second read may not wait for the usual interval, and the change to
    // Background must not put it off.
    player.Http.Answer("GET", FriendsPath, {{.Body = PageOf({}), .Delay = 3}, {.Body = PageOf({"Ada"})}});
    player.Own.GetFriends();
    player.Run(2);
    player.Own.GetFriends();
    player.Own.ChangeRefreshRate(Friends::RefreshRate::Background);
    player.Run(2);
    EXPECT_EQ(player.Own.List().size(), 1u);
}

TEST(Friends, BelongToOneAccount) {
    using Counts = std::array<size_t, 5>;
    using Kind = LocalServer::Relations::Kind;
    Player player;
    Friends& friends = player.Own;
    player.BecomeFriends();
    const std::string zoe = BackendCalls::AddPlayer(player.Backend, "Zoe");
    LocalServer::Relations relations(player.Backend);
    // The first id is the one who asks or blocks, the second the one it is aimed at, so Mia has
    // one request received, one sent and one player blocked.
    relations.Add(Kind::Request, zoe, player.Mia);
    relations.Add(Kind::Request, player.Mia, zoe);
    relations.Add(Kind::Blocked, player.Mia, zoe);
    player.Refresh();
    friends.GetSentFriendsRequests([] {});
    friends.GetFriendsSearch("zoe", [](bool) {});
    player.Run(0.1);
    auto counts = [&] {
        return Counts{friends.List().size(), friends.Requests().size(), friends.Blocked().size(),
                      friends.SentRequests().size(), friends.SearchResults().size()};
    };
    EXPECT_EQ(counts(), (Counts{1, 1, 1, 1, 1}));
    // Signing on as the same player keeps the lists, even the sent requests and the search
    // results.
    player.SwitchTo(player.Mia);
    EXPECT_EQ(counts(), (Counts{1, 1, 1, 1, 1}));

    // Ben is a friend of Mia, so a working backend would fill his list. With errors from it,
    // whatever is left after the switch could only be Mia's.
    for (const char* list : {"", "/requests", "/block"})
        player.Http.Answer("GET", std::string(FriendsPath) + list, {.Status = 500});
    player.SwitchTo(player.Ben);
    EXPECT_EQ(counts(), Counts{});
    EXPECT_EQ(player.Own.ListDataId(), 0);
}
