/*
 * Puts rewards on the local server's account and plays the screen that hands them out: containers
 * drop page by page, are opened by a press, and leave the account's list as they are claimed.
 * RewardTable gives the common path, which is Give, Arrive, UntilDropped, Open and then
 * _clickAnywhereBtn to the next page or the menu. It builds on PackTable because a pack among the
 * rewards leads on to the table of packs. The tests compare the windows with the account, through
 * Pending and the amounts owned.
 */
#include <gtest/gtest.h>

#include "base/MurmurHash3.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/input/Mouse.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/Label.h"
#include "localserver/progress/PendingRewards.h"
#include "match/board/effects/VisualDirector.h"
#include "menu/StateMachine.h"
#include "services/core/OnboardingProgress.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "store/packs/PackOpenCardButton.h"
#include "store/rewards/RewardContainer.h"
#include "store/rewards/Rewards3dFactory.h"
#include "store/rewards/RewardsState.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/PackTable.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

namespace {

using LocalServer::Currency;
using LocalServer::PendingRewards::Goods;
using LocalServer::PendingRewards::Money;
using Source = LocalServer::PendingRewards::Source;
using enum RewardContainerType;

class RewardTable : public PackTable {
public:
    // Starts without packs, so those on the table later can only come from rewards.
    explicit RewardTable(GameOptions options = {}) : PackTable({}, std::move(options)) {}

    // Writes to the server's list only. The game learns of it when it next asks, which is what
    // Arrive brings about.
    void Give(Source source, const std::vector<LocalServer::RewardPart>& parts) {
        LocalServer::PendingRewards::Add(Backend, Ouid, source, parts);
    }
    // Counts on the server's side, so a container that was opened but whose claim failed is still
    // included.
    size_t Pending() const { return Backend.AccountOf(Ouid).rewards.size(); }

    // The menu looks for rewards whenever the player arrives.
    bool Arrive() {
        // Goes by way of the collection because the menu must be entered anew, even when the
        // player is there already. The confirmation then leads from the menu's notice to the
        // rewards.
        Run(1);
        for (const char* state : {"CollectionLandingState", "MainMenu"}) {
            SceneObject::FindAll<StateMachine>()[0]->ChangeState(state, "");
            Until([state] { return CurrentState() == state; }, 2);
        }
        return Press("_buttonConfirm") && Reach("RewardsState");
    }

    // Yields an empty list while the holder does not exist, so it can be polled before the screen
    // has come. Being static, it also serves tests that start a plain TestGame.
    static std::vector<Ref<RewardContainer>> Containers() {
        return Find("_rewards3d") ? Find("_rewards3d")->GetComponentsInChildren<RewardContainer>()
                                  : std::vector<Ref<RewardContainer>>();
    }
    // The first container must still be closed, which tells a new page from the opened one before
    // it when both hold the same number. The count has to be at least 1, since that first
    // container is looked at.
    bool UntilDropped(size_t count) {
        return Until([count] { return Containers().size() == count && !Containers()[0]->IsOpened(); });
    }
    // Listens before it presses, so that the event cannot be missed. The lambda holds a copy of
    // the answer that shares its state with the local one, on which the wait relies. An index
    // beyond the page throws at once.
    void Open(size_t index) {
        Answer<> opened;
        Containers().at(index)->onOpened.Add([opened](auto&) { opened(); });
        PressAt(Containers()[index]);
        EXPECT_TRUE(Until([&] { return opened.IsGiven(); })) << index;
    }
};

TEST(RewardsScreen, HandsOutEveryKindPageByPage) {
    RewardTable game;
    const int64_t gold = game.Owned().Amount(Currency::gold);
    // The eight parts come on three pages: a story scroll alone, then six containers, then the box
    // with the deck. Within the second page the order is by container and not by the order of
    // giving.
    game.Give(Source::Campaign, {Goods("deck_preset_night_market", Box), Goods("story_brennach_act_2", StoryScroll)});
    // The rarity is set by hand so that two bags of different rarity share a page.
    LocalServer::RewardPart epic = Money(Currency::gems, 40);
    epic.rarity = RewardRarity::Epic;
    game.Give(Source::Game, {Money(Currency::gold, 100), epic, Goods("collection_marsh", ZVQBook)});
    game.Give(Source::LevelUp, {Goods("cards_any", Book), Goods("cards_Agility", AgilityBook)});
    game.Give(Source::Quest, {Goods("title_weather_wise", Scroll)});
    ASSERT_TRUE(game.Arrive());

    ASSERT_TRUE(game.UntilDropped(1));
    game.Look("StoryScroll");
    game.Open(0);
    ASSERT_TRUE(game.See("_clonedWinHolder/Act"));
    EXPECT_NE(game.TextOf("_clonedWinHolder/Act").find('2'), std::string::npos);
    game.Run(0.4);
    game.Look("StoryReward");
    game.Press("_clickAnywhereBtn");

    ASSERT_TRUE(game.UntilDropped(6));
    game.Look("RewardsClosed");
    std::vector<RewardContainerType> order;
    for (const auto& container : game.Containers())
        order.push_back(container->GetContainerType());
    EXPECT_EQ(order, (std::vector{Scroll, Book, AgilityBook, Bag, Bag, ZVQBook}));
    // The scroll and the two bags show their contents in place. The books and the collection are
    // opened one by one below, since they bring cards or windows of their own.
    for (size_t i : {0, 3, 4})
        game.Open(i);
    game.PressAt(game.Containers()[1]);
    game.TakeStrip("BookOpens", 1.5);
    game.Open(2);
    ASSERT_TRUE(game.See("Image_Agility"));
    game.Look("TraitCards");
    game.Run(1);
    game.PressKey(Key::Escape);
    game.Run(1);
    ASSERT_TRUE(game.Find("Image_Agility")) << "Escape does nothing here";
    game.Press("_continueBtn");
    // The next container can be pressed only when the window over it has gone.
    game.Until([&] { return !game.Find("Image_Agility"); });
    game.Open(5);
    ASSERT_TRUE(game.See("CollectionRewardsWin"));
    game.Run(1);
    game.Look("ManyCardsReward");
    // The way on stays closed until the window of the last container has been closed too.
    EXPECT_FALSE(game.Find("_clickAnywhereBtn"));
    game.Press("_closeBtn");
    ASSERT_TRUE(game.See("_clickAnywhereBtn"));
    game.Look("RewardsOpened");
    // A scroll may be turned by 15 degrees.
    const Transform& sheet = game.Find("_printedSheet")->Transform();
    // 0.262 is 15 degrees in radians. Turned that far, one end of a sheet lies sin(15°) times half
    // its width below the middle: about 0.52 for a width of 4.
    EXPECT_GT(sheet.Position().y - std::sin(0.262f) * sheet.WorldScale().x / 2,
              game.Find("Square")->Transform().Position().y)
        << "an end of the title would lie below the ground";
    auto fan = game.Containers()[1]->Object().GetComponentsInChildren<PackOpenCardButton>();
    ASSERT_EQ(fan.size(), 3u);
    game.MoveMouse(fan.back());
    EXPECT_TRUE(game.See("_previewCard"));
    game.Look("RewardPreview");
    game.Press("_clickAnywhereBtn");

    ASSERT_TRUE(game.UntilDropped(1));
    game.Run(0.7);
    game.PressAt(game.Containers()[0]);
    game.TakeStrip("BoxOpens", 1.5);
    ASSERT_TRUE(game.See("NewDeckRewardsWin/_deckCard"));
    game.Look("DeckReward");
    game.Press("_closeBtn");
    game.Press("_clickAnywhereBtn");
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Pending(), 0u);
    // Of everything handed out, only the one bag adds gold; the gems are booked apart.
    EXPECT_EQ(game.Owned().Amount(Currency::gold), gold + 100);
}

TEST(RewardsScreen, TheConsoleTestShowsNoTagOfAGamepadsButton) {
    RewardTable game;
    SettingsManager::Instance()->SetIsSwitchPrototypeTest(true);
    // The expected caption is written out below, so the language has to be fixed.
    game.SpeakEnglish();
    game.Give(Source::LevelUp, {Goods("cards_Agility", AgilityBook)});
    ASSERT_TRUE(game.Arrive());
    ASSERT_TRUE(game.UntilDropped(1));
    game.Open(0);
    ASSERT_TRUE(game.See("Image_Agility"));
    EXPECT_EQ(game.TextOf("_continueBtn"), " OK");
}

TEST(RewardsScreen, LeadsOnFromSeveralStoryScrollsAloneAsFromTheLastGift) {
    RewardTable game;
    game.Give(Source::Campaign,
              {Goods("story_brennach_act_1", StoryScroll), Goods("story_brennach_act_2", StoryScroll)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
    // Holds back the new list of rewards that follows the opening, so that the moment before its
    // arrival can be checked.
    game.AnswerOnce("/Rewards/list", {.Body = "{}", .Delay = 10});
    game.Open(0);
    game.Run(1);
    EXPECT_FALSE(game.Find("_clickAnywhereBtn")) << "The list of rewards is not new yet.";
    game.Press("_clickAnywhereBtn");
    // The second scroll was not on the first page, so a single closed container now is that one.
    EXPECT_TRUE(game.UntilDropped(1));
}

TEST(RewardsScreen, AScrollIsHeardToOpenOnce) {
    RewardTable game;
    game.Give(Source::Campaign, {Goods("story_brennach_act_2", StoryScroll)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
    game.Run(1);
    game.PressAt(game.Containers()[0]);
    // Short enough that the sound is still playing, so a second voice of the same group would be
    // counted.
    game.Run(0.2);
    EXPECT_EQ(
        std::ranges::count(SoundGroup::PlayingVoices(), std::string("Onboarding_Scroll_Touch"), &SoundVoice::GroupName),
        1);
}

TEST(RewardsScreen, WhatThePlayerHasAlreadyComesAsGold) {
    RewardTable game;
    game.Owned().AddItem("title", "title_weather_wise");
    game.Owned().AddItem("cardback", "cardback_hearth");
    game.Give(Source::Quest, {Goods("title_weather_wise", Scroll)});
    game.Give(Source::Campaign, {Goods("cardback_hearth", Book)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(2));
    for (size_t i : {0, 1})
        game.Open(i);
    EXPECT_TRUE(game.Until([&] { return game.FindAll("_clonedWinHolder/Plate").size() == 2; }));
    game.Run(1);
    game.Look("RewardsInGold");
    // The first 1000, then 100 for the title and 500 for the card back, neither of which is given
    // twice.
    EXPECT_EQ(game.Owned().Amount(Currency::gold), 1000 + 100 + 500);
}

TEST(RewardsScreen, AllCardsOfARewardAreRevealedAtOnceAndLeaveWithThePlayer) {
    RewardTable game;
    game.Give(Source::LevelUp, {Goods("SingleCardLegendary", Book, 2), Goods("SingleCardLegendary", Book, 2)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(2));
    game.Open(0);
    // Each reward holds two legendary cards, and each of these has its own effect. Two directors
    // at once mean that one press revealed both cards.
    ASSERT_TRUE(game.Until([] { return SceneObject::FindAll<VisualDirector>().size() == 2; }));
    game.MoveMouse(SceneObject::FindAll<PackOpenCardButton>()[0]);
    game.Run(0.6);
    game.Look("LegendaryReward");
    game.Run(1);
    EXPECT_FALSE(game.Find("_previewCard")) << "It has appeared below the pointer.";

    game.Open(1);
    ASSERT_TRUE(game.Until([] { return SceneObject::FindAll<VisualDirector>().size() == 2; }));
    // Pressed while the effects are still there, so leaving has to remove them along with the
    // cards, or they would go on over the menu.
    game.Press("_clickAnywhereBtn");
    ASSERT_TRUE(game.Reach("MainMenu"));
    EXPECT_TRUE(SceneObject::FindAll<VisualDirector>().empty());
    EXPECT_TRUE(SceneObject::FindAll<PackOpenCardButton>().empty());
}

TEST(RewardsScreen, APackLeadsToItsTableAndBackToTheGiftsThatAreLeft) {
    RewardTable game;
    game.Give(Source::Game, {Goods("cardpack_sorvane", Box, 2), Goods("cardback_moon", Book),
                             Money(Currency::tickets, 3), Money(Currency::gold, 5)});
    ASSERT_TRUE(game.Arrive());
    ASSERT_TRUE(game.UntilDropped(4));
    auto depth = [&](size_t i) { return game.Containers()[i]->Transform().Position().z; };
    // Equal depth means the same row. The fourth container starts another one, at a smaller z.
    EXPECT_EQ(depth(2), depth(0)) << "Three stand in a row.";
    EXPECT_LT(depth(3), depth(0));
    for (size_t i : {0, 1, 2})
        game.Open(i);
    game.Run(1);
    game.Look("PackReward");
    auto labels = game.Find("_clonedWinHolder")->GetComponentsInChildren<Label>();
    EXPECT_EQ(std::ranges::count(labels, Localized("campaign.scenario.rewards.ArenaTicketsReward", 3), &Label::Text),
              1);
    // Pressing the pack that came out of the box leaves for the table of packs while one container
    // is still closed. On the way back only that one may drop again.
    game.PressAt(game.PackOf("cardpack_sorvane"));
    ASSERT_TRUE(game.ReachMode(PackOpenMode::PACK_SELECT_IDLE));
    game.Press("_backBtn");
    ASSERT_TRUE(game.Reach("RewardsState"));
    EXPECT_TRUE(game.UntilDropped(1));
}

TEST(RewardsScreen, OnlyAnnouncesANewQuestAfterThePacksWhenAllWasOpen) {
    for (bool hasNewQuest : {false, true}) {
        RewardTable game;
        game.Give(Source::Game, {Goods("cardpack_sorvane", Box, 2)});
        ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
        game.Open(0);
        game.Run(1);
        game.PressAt(game.PackOf("cardpack_sorvane"));
        ASSERT_TRUE(game.ReachMode(PackOpenMode::PACK_SELECT_IDLE));
        if (hasNewQuest) {
            LocalServer::Account& account = game.Backend.ChangeAccount(game.Ouid);
            // Clears this one flag and leaves the others. With the quest before it marked as done,
            // the new quest is open and not yet announced.
            account.onboardingProgressFlags &= ~BitOf(OnboardingProgressType::HasSeenQuest_CompleteKVLAct2);
            account.quests.done["quest_of_the_tall_wax_past_the_lost_ruin"] = true;
            // The account was changed behind the game's back, so both services have to ask again
            // before the player goes back.
            game.Services().Profile->Refresh();
            game.Services().Quests->Refresh();
            game.Run(1);
        }
        game.Press("_backBtn");
        // Ends at whichever of the three comes first. The rewards are among them only so that
        // their wrongful return is seen at once and not after a long wait.
        ASSERT_TRUE(game.Until(
            [&] { return game.Find("RewardsWin") || game.Find("QuestWin") || game.CurrentState() == "MainMenu"; }));
        EXPECT_FALSE(game.Find("RewardsWin"));
        EXPECT_EQ(game.Find("QuestWin") != nullptr, hasNewQuest);
    }
}

TEST(RewardsScreen, AFailedClaimLetsThePlayerGoOn) {
    RewardTable game;
    game.Give(Source::Game, {Money(Currency::gold, 5)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
    game.AnswerOnce("/Rewards/acceptReward", {.Status = 500});
    game.Open(0);
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Press("_clickAnywhereBtn"));
    // The failed claim must not lose the reward: it stays on the account while the player can go
    // on.
    EXPECT_EQ(game.Pending(), 1u);
}

TEST(RewardsScreen, AfterABalanceChangeItShowsTheRefundAlone) {
    // Runs before the game starts, so both rewards and the notice of the change are waiting when
    // the player arrives. The ordinary reward is added first, and the refund must still be the one
    // that is shown.
    auto announce = [](TestGame& game) {
        LocalServer::PendingRewards::Add(game.Backend, game.Ouid, Source::Game, {Goods("cards_any", Book)});
        LocalServer::PendingRewards::Add(game.Backend, game.Ouid, Source::Refund, {Money(Currency::gems, 100)});
        JsonValue change =
            JsonValue().Set("cardTypeHash", MurmurHash3::Hash("coal_scrapper")).Set("balanceType", "Nerf");
        game.Operator("message", JsonValue()
                                     .Set("messageType", "Popup")
                                     .Set("messageUrgency", "Poll")
                                     .Set("subType", "Balance")
                                     .Set("balanceChange", JsonValue().Set("changes", JsonValue::List{change})));
    };
    TestGame game({.Prepare = announce});
    game.Press("_continueBtn");
    ASSERT_TRUE(game.Reach("RewardsState"));
    ASSERT_TRUE(game.Until([] { return !RewardTable::Containers().empty(); }));
    EXPECT_EQ(RewardTable::Containers()[0]->GetSource(), RewardSource::Refund);
}

TEST(RewardsScreen, LeadsOnAlsoBehindADialog) {
    RewardTable game;
    game.Give(Source::Game, {Money(Currency::gold, 5)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
    game.Open(0);
    ASSERT_TRUE(game.Press("_clickAnywhereBtn"));
    // Opened right after the press, so the dialog lies on top while the screen is being left. It
    // must neither stop the change to the menu nor be closed by it.
    Notices::Tell("error.generic.title", "");
    EXPECT_TRUE(game.Until([&] { return game.CurrentState() == "MainMenu"; }));
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 1);
}

TEST(RewardsScreen, BackBeforeItsWindowHasComeLeavesNothingBehind) {
    RewardTable game;
    SceneObject::FindAll<StateMachine>()[0]->ChangeState("RewardsState", "");
    // The wait ends as soon as the state is current, before its window has been opened. A window
    // that came after going back would stay over the menu, which the last check rules out.
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "RewardsState"; }));
    SceneObject::FindAll<RewardsState>()[0]->OnBack();
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_FALSE(WinManager::Instance()->GetWindow("RewardsWin"));
}

TEST(RewardsScreen, AllThatATesterIsGivenHasAModel) {
    RewardTable game({.IsTester = true});
    game.HideTesterTools(false);
    game.Services().Rewards->DebugGiveTestRewards(Rewards::DebugTestRewardsType::ALL);
    ASSERT_TRUE(game.Arrive());
    std::set<RewardContainerType> types;
    // The name of a model depends on both type and rarity, so it is built for every pass the
    // tester is given and looked up in the catalog.
    for (const RewardDescription& reward : game.Services().Rewards->RewardDescriptions()) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            types.insert(pass.rewardContainerType);
            std::string name = Rewards3dFactory::GetContainerName(pass.rewardContainerType, pass.rarity);
            EXPECT_TRUE(
                AssetCatalog::Instance()->Has<ObjectTemplate>("AppBase/UI/Prefabs/3DUI/Rewards/Containers/" + name))
                << name;
        }
    }
    // Guards the loop above: if the test gift covered fewer types, their models would go unchecked
    // without notice.
    EXPECT_EQ(types.size(), 15u);
    for (const PackAssetData::Kind& kind : PackAssetData::Kinds())
        EXPECT_TRUE(AssetCatalog::Instance()->Has<ObjectTemplate>(kind.TemplatePath)) << kind.Key;
    // All that is left.
    ASSERT_TRUE(game.UntilDropped(1));
    game.Open(0);
    game.Press("_cheatAllBtn");
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Pending(), 0u);
}

TEST(RewardsScreen, TakesAlsoWhatCameMeanwhileOnceAllIsOpen) {
    RewardTable game({.IsTester = true});
    game.HideTesterTools(false);
    game.Give(Source::Game, {Money(Currency::gold, 100)});
    ASSERT_TRUE(game.Arrive() && game.UntilDropped(1));
    // Given when the page has already dropped, so the game's list does not contain it yet. The
    // button must fetch and accept it too, or one reward would stay pending.
    game.Give(Source::LevelUp, {Money(Currency::gems, 40)});
    game.Open(0);
    ASSERT_TRUE(game.See("_clickAnywhereBtn"));
    game.Press("_cheatAllBtn");
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_EQ(game.Pending(), 0u);
}

TEST(RewardsScreen, IsEnteredOnlyForContainersThatItShows) {
    using Mode = RewardsState::RewardDisplayMode;
    RewardTable game;
    // Lets a second pass before it asks, so that the game can take in what was just given.
    auto wouldEnter = [&](Mode mode) {
        game.Run(1);
        return RewardsState::ShouldEnterRewardsState(game.Services().Rewards, mode);
    };
    // The window of quests hands out their gold.
    game.Give(Source::Quest, {Money(Currency::gold, 50), Money(Currency::tickets, 1, None)});
    EXPECT_FALSE(wouldEnter(Mode::All));
    game.Give(Source::Refund, {Money(Currency::gems, 50)});
    // A refund belongs to the display after a balance change and does not open the standard one.
    EXPECT_FALSE(wouldEnter(Mode::Standard));
    EXPECT_TRUE(wouldEnter(Mode::BalanceChange));

    // A new level brings a book.
    game.Give(Source::Game, {Money(Currency::xp, 5000, None)});
    game.Run(1);
    // Experience has no container, so it is accepted without the screen. The level it brings then
    // adds a book, and that is a reason to enter.
    game.Services().Rewards->AcceptAllNoneContainerRewards([] {});
    EXPECT_TRUE(wouldEnter(Mode::Standard));
}

}  // namespace
