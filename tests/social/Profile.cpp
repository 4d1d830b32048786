/*
 * Plays through the player's profile in a simulated game: objects are pressed by name, labels are
 * read back, and what was chosen is looked up again in the backend. GiveAPast fills the backend
 * before a Town starts, OpenPages waits until that past is on screen, and GoTo then changes the
 * page, so tests that use them need this order. Tests of the single window start with
 * OpenSingleWindow instead and are skipped on phones, where the own name opens the pages. Sorting,
 * searching and rounding are checked at the end by direct calls, without a town.
 */
#include <gtest/gtest.h>

#include "base/MurmurHash3.h"
#include "config/GameManager.h"
#include "config/modes/Goods.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "localserver/Today.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/MatchStats.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/world/GenericInventoryStub.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthData.h"
#include "services/features/progress/Profile.h"
#include "social/AvatarImage.h"
#include "social/profile/CollectionProgress.h"
#include "social/profile/PlayerProfileTitles.h"
#include "social/profile/Titles.h"
#include "tests/support/app/Town.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/PlayerProfileUtilities.h"
#include "ui/neighbours/FriendsPanel.h"

namespace {

// Must run before the client starts, which is why tests pass it as Prepare. The numbers are tied
// to expectations elsewhere: 1000 xp reads as level 10 with the bar at "55 / 180", arena rank 4
// stands on the medal, and the one added title is the one tests select and find under the owned
// and rare filters.
void GiveAPast(TestGame& game) {
    LocalServer::Possessions owned(game.Backend, game.Ouid);
    owned.Add(LocalServer::Currency::xp, 1000);
    owned.AddItem("title", "title_lamp_bearer");
    game.Backend.ChangeAccount(game.Ouid).arenaRanks["versus"].rank = 4;
    auto& quests = game.Backend.ChangeAccount(game.Ouid).quests;
    quests.day = LocalServer::Today();
    quests.daily = {MurmurHash3::Hash("heal")};
    // Oldest first, while the page lists the newest first: "<b>Ben" is added last and expected in
    // the top row, and the SoloArena match ends up at the bottom. New rows change the count of 10
    // that is checked, and which opponents stand first and last. The computer is stored as a
    // localisation key, so its name can follow the language, while people are stored by nickname.
    const char* matches[][5] = {{"SoloArena", "Solo", "Novice", "profile.match.computer", "win"},
                                {"EventBattle", "Multi", "", "Dorrit Wick", "win"},
                                {"Campaign", "Solo", "Novice", "profile.match.computer", "win"},
                                {"VersusArena", "Multi", "", "Ember Lantern", "loss"},
                                {"VersusBattle", "Multi", "", "Gilda Thimble", "win"},
                                {"PracticeBattle", "Solo", "Novice", "profile.match.computer", "win"},
                                {"VersusBattle", "Multi", "", "Old Hob", "loss"},
                                {"PracticeBattle", "Multi", "", "Bram Thimble", "win"},
                                {"VersusBattle", "Multi", "", "Ottilie", "draw"},
                                {"Challenge", "Challenge", "", "<b>Ben", "loss"}};
    for (auto [mode, type, difficulty, opponent, result] : matches) {
        LocalServer::MatchStats::Add(game.Backend, game.Ouid,
                                     {.result = result,
                                      .matchType = type,
                                      .matchMode = mode,
                                      .aiDifficulty = difficulty,
                                      .opponentNickname = opponent},
                                     {{CardSubtype::Strength, CardSubtype::Willpower}, {CardSubtype::Agility}});
    }
}

// ASSERT_TRUE needs a function that returns nothing, and its failure leaves this helper alone: the
// calling test goes on with its next line.
void GoTo(Town& game, MainMenuNavData::Id page) {
    // Looked up again at each call, because the tab can still be missing right after the pages
    // open.
    auto tab = [page] { return MainMenuNavManager::Instance()->GetMinorNavTabTransform(page); };
    ASSERT_TRUE(game.Until([&] { return tab() != nullptr; }));
    game.Press(Ref(&tab()->Object()));
    // Callers read the new page straight away with Find, FindAll or TextOf, so this half second is
    // the time it has to fill.
    game.Run(0.5);
}

// Of a player with a past.
bool OpenPages(Town& game) {
    // The order matters: the level is read last, so a true result means the profile's numbers have
    // arrived and not just the empty page. A player without the 1000 xp of GiveAPast fails here.
    return game.Press("_profileBtn") && game.Reach("PlayerProfileState") && game.See("_avatarBtn") &&
           game.Reads("_currentLevelText", "10");
}

// Why phones go without the tests of the single window.
constexpr const char* InPages = "There the own name leads to the pages.";

bool OpenSingleWindow(Town& game) {
    return game.OpenPanel() && game.Press("OwnProfile") && game.See("PlayerProfileWin");
}

// Sets the rarity alone. The name shown is passed beside the data, in the item's or the list
// entry's own field.
Ptr<TitleData> TitleOf(CardRarity rarity) {
    auto title = Make<TitleData>();
    title->Rarity = rarity;
    return title;
}

// Asks the backend as a newly added player, so the result shows what was really stored and not
// what the own client believes. The reply is returned as raw JSON, in which callers look for an id
// as plain text.
std::string ReadByOthers(Town& game) {
    const JsonValue request = JsonValue().Set("ouid", game.Ouid);
    return game.CallAs(game.AddPlayer("Ben"), EndpointType::Profile, "getProfileForOuid", request).Write();
}

}  // namespace

TEST(ProfilePages, NameFollowsAGuestWhoCreatesAnAccount) {
    Town game;
    AuthData& account = *game.Services().AuthData();
    account.isAnonymousAccount = true;
    game.Press("_profileBtn");
    ASSERT_TRUE(game.Reads("_playerNameText", PlayerProfileUtilities::FindGuestUsername("")));
    // Nothing but the flag changes while the page stays open, so the name has to follow the
    // account without the page being opened again.
    account.isAnonymousAccount = false;
    EXPECT_TRUE(game.Reads("_playerNameText", game.Services().Profile->ProfileDescription().nickname));
}

TEST(ProfilePages, ShowLevelMatchesNumbersCollectionAndCalendar) {
    using enum MainMenuNavData::Id;
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    EXPECT_TRUE(game.Reads("_profileProgressWidget/Bar", "55 / 180"));
    EXPECT_EQ(game.TextOf("_versusArenaRankItem/Medal/RankValueText"), "4");
    game.Look("Profile");

    GoTo(game, Profile_MatchHistory);
    ASSERT_EQ(game.FindAll("_opponentName").size(), 10u);
    // The newest match comes first, and its opponent's name must keep the "<b>" as ordinary text.
    EXPECT_EQ(game.TextOf("_opponentName"), "<b>Ben");
    game.Look("ProfileMatches");
    GoTo(game, Profile_Stats);
    EXPECT_EQ(game.FindAll("Value").size(), 15u);
    game.Look("ProfileStats");
    GoTo(game, Profile_Collection);
    EXPECT_NE(game.TextOf("Common/PercentText"), "0%");
    game.Look("ProfileCollection");
    game.Press("Set2");
    EXPECT_EQ(game.TextOf("_collectionTypeLbl"), Localized("profile.set.2.name"));
    GoTo(game, Profile_DailyLogIhn);
    game.Look("ProfileCalendar");
    EXPECT_EQ(game.TextOf("_claimStatusText"), Localized("loginReward.todaysReward"));
    // Today's reward is still to be claimed, so the first day may not be marked yet.
    EXPECT_FALSE(game.Find("Day1/_claimedIndicator"));
}

TEST(ProfilePages, NobodyReadsThatTheyHaveNotPlayedBeforeThatIsKnown) {
    for (bool hasPlayed : {true, false}) {
        SCOPED_TRACE(hasPlayed);
        Town game({.Prepare = hasPlayed ? &GiveAPast : nullptr});
        // Has to be set before the profile is opened. The failed answer leaves it unknown whether
        // there are matches, both for the player who has some and for the one who has none.
        game.AnswerOnce("/Stats/fetch", {.Status = 500});
        ASSERT_TRUE(game.Press("_profileBtn") && game.Reach("PlayerProfileState"));
        GoTo(game, MainMenuNavData::Id::Profile_MatchHistory);
        // Find looks at this moment, while See waits. For the player without matches the same
        // notice must be absent here and present on the next line, once a later answer has come.
        EXPECT_FALSE(game.Find("_noMatchesNotification"));
        EXPECT_TRUE(game.See(hasPlayed ? "_opponentName" : "_noMatchesNotification"));
    }
}

TEST(ProfilePages, MatchesOfTheLastSessionAreNotTakenForNone) {
    Town game({.Prepare = [](TestGame& game) {
        LocalServer::MatchStats::Add(game.Backend, game.Ouid, {.result = "win", .opponentNickname = "Old Hob"}, {});
    }});
    auto seeMatches = [&] {
        // EXPECT and not ASSERT, since the lambda returns a value and ASSERT would need a plain
        // return.
        EXPECT_TRUE(game.Press("_profileBtn") && game.Reach("PlayerProfileState"));
        GoTo(game, MainMenuNavData::Id::Profile_MatchHistory);
        EXPECT_FALSE(game.Find("_noMatchesNotification"));
        return game.See("_opponentName");
    };
    ASSERT_TRUE(seeMatches());
    // The client starts over while the backend keeps the match. The failure is set up only after
    // the main menu is back, so that the second visit begins without fresh statistics and still
    // may not claim that there are no matches.
    ServicesManager::RebootApplication();
    ASSERT_TRUE(game.Reach("InitializationState") && game.Reach("MainMenu") && game.Press("QuestWin/_background"));
    game.AnswerOnce("/Stats/fetch", {.Status = 500});
    EXPECT_TRUE(seeMatches());
}

TEST(ProfilePages, TheBestRankStandsWithAllWins) {
    Town game({.Prepare = [](TestGame& game) {
        GiveAPast(game);
        auto& ladder = game.Backend.ChangeAccount(game.Ouid).ranks["rankedPvP"];
        // The best rank is the lower number: 3 is better than the current 7. The two must differ,
        // or the toggle would show nothing.
        ladder.rank = ladder.rankSeen = 7;
        ladder.bestRank = 3;
        ladder.wins = 1208;
    }});
    ASSERT_TRUE(OpenPages(game));
    EXPECT_EQ(game.TextOf("_rankedPlayWidget/rankNumLbl"), "7");
    EXPECT_FALSE(game.Find("totalWinsLbl"));
    game.Press("_bestRankToggle");
    EXPECT_EQ(game.TextOf("_rankedPlayWidget/rankNumLbl"), "3");
    EXPECT_EQ(game.TextOf("_rankedPlayWidget/totalWinsLbl"), Localized("profile.ranked.totalwins", 1208));
    game.Look("ProfileBestRanks");

    // Written straight to the backend, so the client learns of it only through Refresh. The toggle
    // stands on the best rank meanwhile, and turning it back must show 5 and not the 7 from
    // before: 7, then 3, then 5.
    game.Backend.ChangeAccount(game.Ouid).ranks["rankedPvP"].rank = 5;
    bool isRefreshed = false;
    game.Services().Profile->Refresh([&] { isRefreshed = true; });
    ASSERT_TRUE(game.Until([&] { return isRefreshed; }));
    game.Press("_bestRankToggle");
    EXPECT_EQ(game.TextOf("_rankedPlayWidget/rankNumLbl"), "5") << "The profile has changed since.";
}

TEST(ProfilePages, FollowTheLanguage) {
    using enum MainMenuNavData::Id;
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    auto speak = [&](LocalizedLanguage language) {
        LocalizationManager::SetLanguage(language);
        // Texts are loaded after the language is set, so reading a label before loading ends could
        // still find the old ones.
        EXPECT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
    };
    GoTo(game, Profile_Collection);
    bool hasTitle = false;
    // A title has to be worn first, otherwise the overview would have no title to translate. The
    // callback tells when the choice is through.
    Titles::Select("title_lamp_bearer", [&] { hasTitle = true; });
    ASSERT_TRUE(game.Until([&] { return hasTitle; }));
    GoTo(game, Profile_Overview);
    ASSERT_TRUE(game.Reads("_playerTitleText", "title.lamp_bearer"));
    // Each page gets a language different from the one before, and gets it while it is open, so
    // what is already drawn has to be redrawn.
    speak(LocalizedLanguage::it_IT);
    EXPECT_TRUE(game.Reads("_playerTitleText", "title.lamp_bearer"));
    GoTo(game, Profile_MatchHistory);
    speak(LocalizedLanguage::fr_FR);
    // The last row is the oldest match, against the computer.
    EXPECT_TRUE(game.Until([&] {
        // Localized is called inside the wait, so the row is compared with the text of the
        // language that is current at that moment.
        return game.FindAll("_opponentName").back()->GetComponent<Label>()->Text() ==
               Localized("profile.match.computer");
    }));
    GoTo(game, Profile_DailyLogIhn);
    speak(LocalizedLanguage::de_DE);
    EXPECT_TRUE(game.Reads("_claimStatusText", "loginReward.todaysReward"));
}

TEST(ProfilePages, ATitleIsFoundAndWornForAllToSee) {
    using enum MainMenuNavData::Id;
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    GoTo(game, Profile_Titles);
    game.Look("ProfileTitles");
    // Exactly one of the two must hold for each item: it can be pressed, or it shows the lock.
    for (const auto& title : SceneObject::FindAll<PlayerProfileTitleItem>())
        EXPECT_NE(title->TitleToggle->IsInteractable(), title->Object().FindChild("Body/LockIcon")->IsActive())
            << "A locked title can be pressed.";
    const std::string item = game.IsPhone() ? "PlayerProfileTitleItem_Mobile" : "PlayerProfileTitleItem";
    game.Press("_ownedToggle");
    game.Press("_rareToggle");
    // Owned and rare together leave just the title from GiveAPast. Waiting for a single item
    // matters, because the next lines take the first text and press by a name that all items
    // share.
    ASSERT_TRUE(game.Until([&] { return game.FindAll(item).size() == 1; }));
    const std::string title = game.TextOf("TitleText");
    game.Press(item);
    GoTo(game, Profile_Overview);
    EXPECT_EQ(game.TextOf("_playerTitleText"), title);
    EXPECT_NE(ReadByOthers(game).find("title_lamp_bearer"), std::string::npos);
}

TEST(ProfilePages, ATitleOfARarityWithoutAPictureIsReadable) {
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    GoTo(game, MainMenuNavData::Id::Profile_Titles);
    ASSERT_TRUE(game.See("TitleText"));
    // Overwrites an item that is already on screen. The rarity is made by a cast because no named
    // value is meant, and the name must still appear.
    SceneObject::FindAll<PlayerProfileTitleItem>().at(0)->SetData(
        {.Data = TitleOf(CardRarity(4)), .Name = "Bellfounder"});
    EXPECT_EQ(game.TextOf("TitleText"), "Bellfounder");
}

TEST(ProfilePages, OfTwoTitlesOnlyTheLastOneIsShownAsChosen) {
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    std::string answered;
    // The second call comes before the first is answered and replaces it, even for the same title.
    // The first callback is then dropped, so the string ends as "second " and not as "first second
    // ".
    Titles::Select("title_lamp_bearer", [&] { answered += "first "; });
    Titles::Select("title_lamp_bearer", [&] { answered += "second "; });
    EXPECT_TRUE(game.Until([&] { return answered.find("second") != std::string::npos; }));
    EXPECT_EQ(answered, "second ");
}

TEST(ProfilePages, EscapeLeadsBackFromTheRankAndFromTheAvatars) {
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    game.Press("_rankedPlayWidget");
    ASSERT_TRUE(game.See("RankedResultWin"));
    game.Run(1);
    // The first Escape has to close the rank window, or the avatar button could not be used. The
    // second one, below, leads from the avatar picker back to the profile.
    game.PressKey(Key::Escape);
    game.Press("_avatarBtn");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/First"));
    game.Run(1);
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Reach("PlayerProfileState") && game.See("_avatarBtn"));
}

TEST(ProfilePages, TheChosenAvatarIsSeenByOthers) {
    Town game({.Prepare = GiveAPast});
    ASSERT_TRUE(OpenPages(game));
    game.Press("_avatarBtn");
    game.Press("Slots/First");
    game.Press("_doneBtn");
    ASSERT_TRUE(game.Reach("PlayerProfileState") && game.See("_avatarBtn"));
    EXPECT_NE(ReadByOthers(game).find("westfolk_scholar"), std::string::npos);
}

TEST(ProfilePages, AnAvatarCountsAndShowsThoughTheBackendTakesItLate) {
    Town game({.Prepare = GiveAPast});
    // A guest's card is drawn anew with the name, which follows the avatar.
    game.Services().AuthData()->isAnonymousAccount = game.Services().AuthData()->isLimitedAccount = false;
    ASSERT_TRUE(OpenPages(game));
    game.Press("_avatarBtn");
    ASSERT_TRUE(game.Reach("AvatarPickerState") && game.See("Slots/First"));
    // Applies to one call, so it holds up the first choice while the later ones are made.
    game.AnswerOnce("/GenericInventory/setSelected", {.Body = R"({"resultCode": 0})", .Delay = 8});
    // The second slot is confirmed, then the first slot, without waiting in between. The last
    // choice must win although the answer to the earlier one is still outstanding.
    for (const char* name : {"Slots/Second", "_doneBtn", "Slots/First", "_doneBtn"})
        ASSERT_TRUE(game.Press(name));
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Reach("PlayerProfileState") && game.See("_avatarBtn"));
    EXPECT_TRUE(game.Until([&] {
        // There may be no sprite yet while the picture loads, hence the check before its name is
        // read.
        const auto& picture = game.Find("_avatarImage")->GetComponent<Image>()->Sprite();
        return picture && picture->Name() == "westfolk_scholar";
    }));
    EXPECT_NE(ReadByOthers(game).find("westfolk_scholar"), std::string::npos);
}

TEST(ProfilePages, TheSingleWindowPagesThroughTheCollection) {
    Town game({.Prepare = GiveAPast});
    // The town has to exist before it can be asked whether it is a phone, so the skip comes after
    // it is made.
    if (game.IsPhone())
        GTEST_SKIP() << InPages;
    ASSERT_TRUE(OpenSingleWindow(game));
    game.Press("_collectionPrevBtn");
    EXPECT_EQ(game.TextOf("_collectionTypeLbl"), Localized("profile.set.8.name"));
    // Until the quests are pinned up.
    game.Run(2);
    game.Look("SingleProfile");
}

TEST(ProfilePages, TheSingleWindowChangesTheBackground) {
    Town game;
    if (game.IsPhone())
        GTEST_SKIP() << InPages;
    ASSERT_TRUE(OpenSingleWindow(game));
    const std::string background = GenericInventoryStub::GetMenuBackgroundItemKey();
    game.Press("_customizationToggle");
    Ref<Dropdown> backgrounds = game.Find("_customMenuBgDropdown")->GetComponent<Dropdown>();
    // Picks an entry that differs from the current one: 0 becomes 1, and anything else becomes 0.
    // The new key is read on the next line without a wait, so the change has to take effect at
    // once.
    backgrounds->SetValue(backgrounds->Value() == 0 ? 1 : 0);
    EXPECT_NE(GenericInventoryStub::GetMenuBackgroundItemKey(), background);
}

TEST(ProfilePages, TheSingleWindowListsTitlesToPickFrom) {
    Town game({.Prepare = GiveAPast});
    if (game.IsPhone())
        GTEST_SKIP() << InPages;
    ASSERT_TRUE(OpenSingleWindow(game));
    game.Press("_playerTitleBanner");
    ASSERT_TRUE(game.See("PlayerProfileTitleItem"));
    game.Run(2);
    game.Look("ProfileExtras");
    // The owned title is expected in second place; .at(1) throws if the list is shorter.
    game.Press(game.FindAll("PlayerProfileTitleItem").at(1));
    EXPECT_TRUE(game.Reads("_playerTitleText", Localized("title.lamp_bearer")));
    // Two steps back: the first Escape is for the list of titles, the second for the window
    // beneath it.
    game.PressKey(Key::Escape);
    game.Run(1);
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Until([&] { return !game.Find("PlayerProfileWin"); }));
}

TEST(ProfilePages, ArrowsLeadRoundTheTabsOfTheListOfTitlesAndDownToTheirPages) {
    Town game({.Prepare = GiveAPast});
    if (game.IsPhone())
        GTEST_SKIP() << InPages;
    ASSERT_TRUE(OpenSingleWindow(game) && game.Press("_playerTitleBanner") && game.See("PlayerProfileTitleItem"));
    game.Run(1);
    // Each row names a tab, the tab that Left leads to, and what Down selects. Left runs in a
    // circle: Titles, Matches, Stats and Titles again. Spelling out std::tuple in the first row
    // gives the type for the braces that follow.
    for (auto [tab, next, control] : {std::tuple("Tabs/Titles", "Tabs/Matches", "PlayerProfileTitleItem"),
                                      {"Tabs/Matches", "Tabs/Stats", "Matches/verticalScrollbar"},
                                      {"Tabs/Stats", "Tabs/Titles", "Stats/verticalScrollbar"}}) {
        // The tab's page must be open before Down is pressed, since its target lies on that page.
        game.Find(tab)->GetComponent<Toggle>()->SetOn(true);
        game.Run(0.5);
        Selection::Set(game.Find(tab));
        game.PressKey(Key::Down);
        EXPECT_EQ(Selection::Current(), game.Find(control)) << control;
        // Down has moved the selection away, so it goes back to the tab before Left is tried.
        Selection::Set(game.Find(tab));
        game.PressKey(Key::Left);
        EXPECT_EQ(Selection::Current(), game.Find(next));
    }
}

TEST(ProfilePages, TheListOfTitlesStaysBehindTheNoticeOfAnHourAway) {
    Town game;
    if (game.IsPhone())
        GTEST_SKIP() << InPages;
    ASSERT_TRUE(game.OpenPanel() && game.Press("OwnProfile") && game.Press("_playerTitleBanner"));
    ASSERT_TRUE(game.See("PlayerProfileTitleItem"));
    // One second more than an hour. The list of titles is still open at this point, and the
    // notice's button has to be reachable in front of it.
    game.SetClocksForward(3601);
    game.MoveMouse(Vector2(1, 1));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.See("SplashWin"));
}

TEST(ProfilePages, OnAPhoneTheOwnNameLeadsToThePages) {
    // Forces the phone layout, so this test runs whatever device the others use.
    Town game({.IsPhone = true});
    ASSERT_TRUE(game.OpenPanel() && game.Press("OwnProfile") && game.Reach("PlayerProfileState"));
    EXPECT_TRUE(game.Until([&] { return !game.Find("_friendsPanel"); }));
}

TEST(ProfilePages, TheHighestLevelOfAnotherPlayerIsAFullBar) {
    Town game;
    ProfileForOuidResponse answer;
    answer.profile.xp = 30'000;
    answer.profile.level = 50;
    // Shows a made-up answer directly, without asking the backend.
    FriendsPanel::Get().ShowProfile(answer);
    ASSERT_TRUE(game.Reads("_nextLevelValueText", "50"));
    // At level 50 there is nothing further to count towards: the next level reads 50 as well, and
    // the bar carries no text of the "55 / 180" kind.
    EXPECT_FALSE(game.Find("_profileProgressWidget/Bar/Text") || game.Find("_friendProfileWin"));
}

TEST(ProfilePages, OfTwoNumbersForARarityTheLastCountsAndForAnotherPlayerTheFirst) {
    Town game;
    ProfileForOuidResponse answer;
    const std::string set(CardSetGoods::All().front().Name);
    // The same set and rarity appear twice on purpose: 1 of 4 is 25% and 3 of 4 is 75%, so the
    // percentage shown tells which entry was used.
    answer.profile.collectionStats = {{set, "Common", 1, 4}, {set, "Common", 3, 4}};
    FriendsPanel::Get().ShowProfile(answer);
    ASSERT_TRUE(game.Reads("Common/PercentText", "25%"));

    game.AnswerOnce("/Profile/fetch", {.Body = Json::Write(answer)});
    bool isRefreshed = false;
    game.Services().Profile->Refresh([&] { isRefreshed = true; });
    ASSERT_TRUE(game.Until([&] { return isRefreshed; }));
    // The very widget that showed the other player is switched to the own profile, which by now
    // holds the same two entries. This must follow the refresh, since ShowOwn takes no numbers of
    // its own.
    game.Find("Common/PercentText")->GetComponentInParents<CollectionProgress>()->ShowOwn("A page");
    EXPECT_EQ(game.TextOf("Common/PercentText"), "75%");
}

TEST(ProfilePages, AnAvatarSwitchedOffBeforeItAppearsStaysUnseen) {
    TestGame game;
    auto image = SceneObject::Make("Picture")->AddComponent<Image>();
    auto avatar = image->Object().AddComponent<AvatarImage>();
    avatar->SetData(GameManager::Instance().Config->AvatarCollection->Avatars.front()->ResourceId.UniqueName);
    // Off and on again before a frame has run, then off once more after a tenth of a second, when
    // showing the picture may be under way. Whatever was started must not bring it into view
    // during the following second, and switching it on must still lead to full opacity.
    avatar->SetEnabled(false);
    avatar->SetEnabled(true);
    game.Run(0.1);
    avatar->SetEnabled(false);
    game.Run(1);
    EXPECT_EQ(image->Colour().a, 0);
    avatar->SetEnabled(true);
    EXPECT_TRUE(game.Until([&] { return image->Sprite() && image->Colour().a == 1; }));
}

TEST(ProfilePages, HalvesGoToTheEvenPercentage) {
    // 1 of 8 is 12.5 and goes down to 12, 3 of 8 is 37.5 and goes up to 38: halves go to the even
    // neighbour. 7 of 12 is 58.33 and rounds as usual. With nothing to own the result is 0,
    // without a division by zero.
    const int rows[][3] = {{1, 8, 12}, {3, 8, 38}, {7, 12, 58}, {0, 0, 0}};
    for (auto [owned, all, percentage] : rows)
        EXPECT_EQ(CollectionProgressItem::Percentage(owned, all), percentage) << owned << " of " << all;
}

TEST(ProfilePages, TitlesAreSorted) {
    using enum CardRarity;
    using enum Titles::Order;
    TestClient client;
    auto owned = [](const char* name, CardRarity rarity) { return Titles::Listed{TitleOf(rarity), name}; };
    auto locked = [](const char* name, CardRarity rarity, int32_t achieved, int32_t required) {
        return Titles::Listed{TitleOf(rarity), name, "", true, achieved, required};
    };
    // Owned entries keep the defaults for lock and progress. C and E share a rarity, as do D and
    // these two, so the default order has to separate them by more than rarity.
    std::vector<Titles::Listed> titles = {owned("A", Epic), locked("B", Rare, 9, 10), locked("C", Common, 1, 10),
                                          owned("D", Common), locked("E", Common, 0, 1)};
    // By default owned titles come first, then locked ones, each group from common upwards: D, A,
    // then C, E, B. By progress the locked ones run E with 0 of 1, C with 1 of 10, B with 9 of 10.
    // Owned titles stand before them when ascending and after them when descending, with D ahead
    // of A both times, so the two orders are no mirror images.
    for (auto [order, expected] : {std::pair(Default, "DACEB"),
                                   {NameAscending, "ABCDE"},
                                   {NameDescending, "EDCBA"},
                                   {ProgressAscending, "DAECB"},
                                   {ProgressDescending, "BCEDA"}}) {
        // The same list is sorted again each time, starting from the previous order, so a result
        // must not depend on how the list came in.
        Titles::Sort(titles, order);
        std::string names;
        for (const Titles::Listed& listed : titles)
            names += listed.Name;
        EXPECT_EQ(names, expected);
    }
}

TEST(ProfilePages, TitlesAreSearched) {
    TestClient client;
    const Titles::Listed owl{TitleOf(CardRarity::Rare), "Owl", "Light ten lamps", true};
    const Titles::Listed zmij{TitleOf(CardRarity::Rare), "Żmij"};
    // Case and the double space do not matter, and the words may be found in the name or in the
    // description. "owlet" counts although the name is just "Owl", so a longer word can match too.
    // Every word has to match: "moth" makes the next search fail in spite of "lamp".
    EXPECT_TRUE(Titles::Passes(owl, {.Search = "LAMP  owlet"}));
    EXPECT_FALSE(Titles::Passes(owl, {.Search = "lamp moth"}));
    // The first letter takes more than one byte in UTF-8, and ignoring case must not break it.
    EXPECT_TRUE(Titles::Passes(zmij, {.Search = "ŻMIJ"}));
    EXPECT_TRUE(Titles::Passes(owl, {.OnlyLocked = true}));
    EXPECT_FALSE(Titles::Passes(zmij, {.OnlyLocked = true}));
    // With both filters set, owned wins: the unlocked title passes and the locked one does not.
    EXPECT_TRUE(Titles::Passes(zmij, {.OnlyOwned = true, .OnlyLocked = true}));
    EXPECT_FALSE(Titles::Passes(owl, {.OnlyOwned = true, .OnlyLocked = true}));
}
