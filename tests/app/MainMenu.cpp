/*
 * Tests the main menu from the first greeting to the ways into the other screens and back. Most
 * tests start a whole game with its own local backend, prepare the account before the client signs
 * on, press controls by name and wait for a state or a window. Waiting matters throughout: pages
 * overlap while they change, and windows that are still coming take no press. The tests near the
 * end look at single parts, such as the news reader, the notch and the purse, some of them without
 * a game.
 */
#include <gtest/gtest.h>

#include "app/prompts/AccountRegistrationWin.h"
#include "base/Format.h"
#include "base/JsonValue.h"
#include "base/MurmurHash3.h"
#include "base/Preferences.h"
#include "cards/ScreenRects.h"
#include "engine/Answer.h"
#include "engine/SceneObject.h"
#include "engine/device/Browser.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Screen.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"
#include "engine/ui/Toggle.h"
#include "localserver/progress/PendingRewards.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayerQuests.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/news/NewsPage.h"
#include "menu/overlay/CurrencyWidget.h"
#include "menu/world/GenericInventoryStub.h"
#include "menu/world/MenuWorld.h"
#include "modes/landing/MainMenuLandingWin.h"
#include "modes/play/PlayRoutes.h"
#include "services/core/LocalizedLanguage.h"
#include "services/core/PubSub.h"
#include "services/core/auth/AuthData.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "social/quests/QuestEntry.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/options/OptionsWin.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

namespace {

using Journey::Escape;
using NavId = MainMenuNavData::Id;

MainMenuNavManager& Tabs() {
    return *MainMenuNavManager::Instance();
}

// With exactly one landing page, which takes presses.
bool IsOnFirstPage(TestGame& game) {
    // While pages change there can be none or two landing pages, so the wait is for exactly one
    // whose button takes presses. The tab is looked at once after that, so it has to be right by
    // then.
    return game.Reach("MainMenu") && game.Until([&] {
        auto buttons = game.FindAll(MainMenuLandingWin::GetLandingWinName() + "/_playBtn");
        return buttons.size() == 1 && buttons[0]->GetComponent<Button>()->IsInteractable();
    }) && Tabs().MajorNavId() == NavId::Main;
}

// Changes the account in the running client only, after it has signed on.
void BeGuest(TestGame& game) {
    game.Services().AuthData()->isLimitedAccount = true;
}

// While the quests or the news lie over the page.
void PressThroughWidget(TestGame& game, const char* button) {
    // The half second lets the widget come to rest. The press then goes to the place of the
    // button, whatever lies above it. A failed wait returns from this helper only.
    ASSERT_TRUE(game.See("_widgetsBackgroundBtn"));
    game.Run(0.5);
    game.PressAt(game.Find(button));
}

}  // namespace

TEST(MainMenu, ComesAliveAfterAServerMessage) {
    TestGame game({.Prepare = [](TestGame& early) {
        early.Operator("message", JsonValue().Set("title", "Hello").Set("message", "The servers restart at noon."));
    }});
    ASSERT_TRUE(game.See("_buttonConfirm"));
    // The page must not be open to presses behind the message.
    EXPECT_FALSE(game.Find("_playBtn"));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(IsOnFirstPage(game));
}

TEST(MainMenu, ShowsWhatThePlayerOwnsAndMayDoNext) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    EXPECT_EQ(game.TextOf("_goldContainer/Number"), std::to_string(game.Services().Profile->ProfileDescription().gold));
    EXPECT_EQ(game.TextOf("_packsContainer/Number"),
              std::to_string(game.Services().Packages->TotalPackagesRemaining()));
    EXPECT_EQ(game.TextOf("_quickPlayLbl"), Localized("landing.quickplay.continueVersusCasual"));
    EXPECT_EQ(game.FindAll("_promoPanelParent/Caption").size(), 2u);
    game.Look("Landing");
}

class WaysToPlay : public EverySize {};

TEST_P(WaysToPlay, FitTheScreenFromTheMenuOn) {
    TestGame game(GetParam().Options());
    auto look = [&](const char* name) { game.Look(std::string(name) + GetParam().Name); };
    ASSERT_TRUE(IsOnFirstPage(game));
    // Makes a story campaign the last mode played, so that the button offers to go on with it. The
    // page is then told to update itself, as it is already open.
    SettingsManager::Instance()->SetQuickplayData(SettingsData::PlayMode::Campaign, {}, {}, {},
                                                  UniqueResourceId::FromName("ZVQ").Id, 0);
    SceneObject::FindAll<MainMenuLandingWin>().front()->UpdateUi();
    EXPECT_EQ(game.TextOf("_quickPlayLbl"),
              Localized("landing.quickplay.continueGeneric", Localized("story.corvell.name")));
    look("Landing");
    // The story is opened and left again first, so the pictures below are taken by a client that
    // has already come back once.
    Journey::PressAll(game, {"_soloBtn", "_modeSelectContainer/Story"});
    Escape(game);
    ASSERT_TRUE(IsOnFirstPage(game) && game.Press("_soloBtn") && game.See("_modeSelectContainer/Practice"));
    look("Solo");
    game.Press("_modeSelectContainer/Practice");
    look("Practice");
    Escape(game);
    ASSERT_TRUE(IsOnFirstPage(game) && game.Press("_versusBtn") && game.Reach("VersusLandingState"));
    look("Versus");
}
ON_EVERY_SIZE(WaysToPlay);

TEST(MainMenu, SaysNothingOfARewardThatItCannotTakeByItself) {
    TestGame game;
    // The reward is there, but the handler set below answers its acceptance with result code 5.
    // Leaving for the solo page and coming back makes the menu try to take it.
    LocalServer::PendingRewards::AddDelivered(
        game.Backend, game.Ouid,
        {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 1, RewardContainerType::None)});
    game.Http.Answer("POST", "/Rewards/acceptReward", {.Body = R"({"resultCode": 5})"});
    game.Run(1);
    StateMachine::GoTo({"SoloLandingState"});
    ASSERT_TRUE(game.Reach("SoloLandingState"));
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(IsOnFirstPage(game));
    // Gives a dialog time to appear. That the request was made has to be checked too, or the test
    // would also pass if nothing had been tried.
    game.Run(2);
    EXPECT_FALSE(game.Http.RequestsTo("/Rewards/acceptReward").empty());
    EXPECT_FALSE(Journey::HasDialog());
}

TEST(MainMenu, ShowsWhatItHasTakenAlsoWhenTheAnswerWasLost) {
    TestGame game;
    LocalServer::PendingRewards::Add(
        game.Backend, game.Ouid, RewardSource::Game,
        {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 1, RewardContainerType::None)});
    // A copy from before the new handler is added. Calling the current handlers from within it
    // would lead back to the same handler.
    const HttpHandlers usual = game.Http.Handlers;
    game.Http.Handlers.Add("POST", "/Rewards/acceptReward", [usual](const ServerRequest& request) {
        // The server books the gold and only then is the answer lost, so the client has to learn
        // of it in another way than from this call.
        usual.Answer(request);
        return ServerReply{.Status = 500};
    });
    const auto gold = [] { return TestGame::Services().Profile->ProfileDescription().gold; };
    const auto before = gold();
    game.Run(1);
    StateMachine::GoTo({"SoloLandingState"});
    ASSERT_TRUE(game.Reach("SoloLandingState"));
    StateMachine::GoTo({"MainMenu"});
    EXPECT_TRUE(game.Until([&] { return gold() == before + 1; }));
}

// Goes through the greeting in its fixed order: reward, news of the arena, daily reward, sale,
// choice of a quest, quests. Windows are waited for by name, so a change of the order breaks the
// test.
TEST(MainMenu, GreetsWindowByWindowAndOnlyOnce) {
    TestGame game({.HasQuests = true, .IsGreeted = true, .Prepare = [](TestGame& early) {
                       using namespace LocalServer;
                       PendingRewards::Add(early.Backend, early.Ouid, PendingRewards::Source::Game,
                                           {PendingRewards::Money(Currency::gold, 70)});
                       // Clears one bit and leaves the others: for bit 3 the mask is everything
                       // but 8. The shifted 1 has 64 bits, so that higher flags work as well.
                       // Without the flag the client still has this message to show.
                       early.Backend.ChangeAccount(early.Ouid).onboardingProgressFlags &=
                           ~(int64_t{1} << int(Profile::OnboardingProgressType::HasSeenVersusArenaUnlockMsg));
                   }});
    game.Press("_buttonConfirm");
    Journey::TakeRewards(game);
    ASSERT_TRUE(game.Until(&Journey::HasDialog));
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("feature.unlockReward.description.versusArena"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.Until([] { return Journey::CanPress("_claimButton"); }));
    // Escape must not skip the daily reward, since its button is pressed right after.
    Escape(game);
    game.Press("_claimButton");
    ASSERT_TRUE(Journey::IsGone(game, "DailyRewardsWin"));
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry", 1));
    Escape(game);
    game.Press("QuestChooseWin/Second");
    ASSERT_TRUE(game.See("QuestWin/QuestEntryExpanded"));
    EXPECT_FALSE(Journey::CanPress("_controls/_playBtn"));
    // The quests at the end of the greeting do not close on Escape either; their hint has to be
    // pressed.
    Escape(game);
    game.Run(1);
    ASSERT_TRUE(game.Find("QuestWin/QuestEntryExpanded"));
    EXPECT_FALSE(Journey::HasDialog());
    game.PressAt(game.Find("QuestWin/_hint"));
    ASSERT_TRUE(IsOnFirstPage(game));
    // 1000 at the start, 70 from the reward and 25 for the first day make 1095, so nothing was
    // booked twice or lost.
    constexpr int Start = 1000, Reward = 70, FirstDay = 25;
    EXPECT_EQ(game.TextOf("_goldContainer/Number"), std::to_string(Start + Reward + FirstDay));

    // Entering the menu a second time must bring none of the greeting back.
    game.Press("_controls/_storeBtn");
    ASSERT_TRUE(game.Reach("StoreState"));
    Escape(game);
    EXPECT_TRUE(IsOnFirstPage(game));
}

TEST(MainMenu, APressMeantForThePageDecidesNothingInAGreetingThatHasJustCoveredIt) {
    TestGame game({.HasQuests = true, .IsGreeted = true});
    game.Press("_claimButton");
    for (const char* decision : {"TargetedSaleWin/_goldBtn", "QuestChooseWin/First"}) {
        ASSERT_TRUE(game.See(decision));
        // The press comes 0.95 seconds after the window is seen and must be swallowed. After
        // another 1.5 the window is still there, so nothing was bought or chosen late.
        game.Run(0.95);
        game.PressAt(game.Find(decision));
        game.Run(1.5);
        EXPECT_TRUE(game.Find(decision)) << decision;
        // Declines this window, which lets the next one of the greeting come.
        Escape(game);
    }
}

class PriceOfTheOffer : public EverySize {};

TEST_P(PriceOfTheOffer, CoversNothingThatIsPressedInTheMenu) {
    TestGame game(GetParam().Options());
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/_goldBtn"));
    game.Run(1);
    // Taken while the offer is open, as the button is gone afterwards and only its place on the
    // screen matters.
    const Rect price = ScreenRects::Of(Rectangle::Of(game.Find("TargetedSaleWin/_goldBtn")->Transform()));
    Escape(game);
    ASSERT_TRUE(Journey::IsGone(game, "TargetedSaleWin") && IsOnFirstPage(game));
    // A grid of 15 points from edge to edge. On a button 200 wide they lie at 0, 50, 100, 150 and
    // 200, so a small control under a corner or in the middle is found.
    for (float x : {0.f, 0.25f, 0.5f, 0.75f, 1.f}) {
        for (float y : {0.f, 0.5f, 1.f}) {
            const Vector2 point = price.Min() + Vector2(x * price.width, y * price.height);
            const Ref<SceneObject> taker = Pointer::TakerOf(Pointer::HitByPress(point, game.IsPhone()));
            // The name is read only if the expectation fails, and then there is a taker, so an
            // empty one is not followed.
            EXPECT_FALSE(taker) << taker->Name();
        }
    }
}
ON_EVERY_SIZE(PriceOfTheOffer);

TEST(MainMenu, AGreetingThatEndsElsewhereGoesOnAtTheNextEntry) {
    TestGame game({.IsGreeted = true});
    ASSERT_TRUE(game.See("_claimButton"));
    // Changes the state directly while the daily reward lies over the menu, where no button behind
    // it could be pressed.
    SceneObject::FindAll<StateMachine>().front()->ChangeState("StoreState", "");
    ASSERT_TRUE(game.Reach("StoreState"));
    game.Press("_claimButton");
    ASSERT_TRUE(Journey::IsGone(game, "DailyRewardsWin"));
    // The sale must not open over the store. It is still due and comes when the menu is entered
    // again.
    EXPECT_FALSE(game.See("TargetedSaleWin", 1));
    Escape(game);
    EXPECT_TRUE(game.See("TargetedSaleWin/Entry"));
}

TEST(MainMenu, TheQuestForANewDeckOpensOne) {
    constexpr const char *QuestForACard = "quest_of_the_drowned_moor_near_the_dreaming_whey",
                         *QuestForADeck = "quest_of_the_dusty_harbour_between_the_high_bell";
    // The one leads to the other.
    TestGame game({.Prepare = [](TestGame& early) {
        // Marked as done before the client signs on, so that the quest for the deck is the one on
        // offer.
        early.Backend.ChangeAccount(early.Ouid).quests.done[QuestForACard] = true;
    }});
    game.Press("_questsBtn");
    ASSERT_TRUE(game.See("_questList/QuestEntry"));
    const auto entries = game.FindAll("_questList/QuestEntry");
    EXPECT_EQ(entries.back()->GetComponent<CanvasGroup>()->Alpha(), 0) << "A new one shows before its turn.";
    // Entries carry the hash of the quest's name and not the name itself, so the name is hashed in
    // the same way to find the right one.
    const auto entry = std::ranges::find(entries, MurmurHash3::Hash(QuestForADeck), [](const Ref<SceneObject>& each) {
        return each->GetComponent<QuestEntry>()->TypeNameHash();
    });
    ASSERT_NE(entry, entries.end());
    game.Press(*entry);
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    // An empty new deck, not one that the player already had.
    EXPECT_EQ(game.TextOf("_cardCountText"), "00/50");
}

TEST(MainMenu, TheQuestForACasualMatchLeadsThereAlsoPastRewards) {
    TestGame game;
    game.Press("_controls/_storeBtn");
    ASSERT_TRUE(game.Reach("StoreState"));
    using namespace LocalServer;
    // Put into the backend while the client is running, which learns of it only through the
    // refresh below. Without waiting for that answer the quest could lead on before the reward is
    // known.
    PendingRewards::Add(game.Backend, game.Ouid, PendingRewards::Source::Game,
                        {PendingRewards::Money(Currency::gold, 70)});
    Answer<> refreshed;
    game.Services().Rewards->Refresh(refreshed);
    ASSERT_TRUE(game.Until([&] { return refreshed.IsGiven(); }));

    PlayRoutes::HandleOnOverlayQuestListEntry(NewPlayerQuests::PlayWithNewDeck, [](bool) {});
    // The reward comes first, and the way to the match has to go on by itself once it has been
    // taken.
    game.Press("_buttonConfirm");
    Journey::TakeRewards(game);
    EXPECT_TRUE(game.See("PlayFlowWin"));
}

TEST(MainMenu, WithoutPacksTheirButtonOffersSomeAndAPromotionIsBought) {
    // Without packs the button has nothing to open and leads to an offer; after the purchase the
    // same button opens packs.
    TestGame game({.Prepare = [](TestGame& early) { early.Backend.ChangeAccount(early.Ouid).owned.packages.clear(); }});
    game.Press("_packsContainer");
    ASSERT_TRUE(game.See("Offer") && Journey::IsGone(game, "_controls/_playBtn"));
    Escape(game);
    ASSERT_TRUE(IsOnFirstPage(game));

    Journey::PressAll(game, {"_promoPanelParent/Bundle", "_goldBtn"});
    // Ten packs from the promotion, on top of none.
    EXPECT_TRUE(game.Until([&] { return game.TextOf("_packsContainer/Number") == "10"; }));
    game.Press("_packsContainer");
    EXPECT_TRUE(game.Reach("PackOpenState"));
}

TEST(MainMenu, PhoneOnACarrierNetworkIsAskedForTheRestOfTheContent) {
    TestGame game({.IsPhone = true, .Prepare = [](TestGame&) {
                       Device::SetNetwork(NetworkKind::Carrier);
                       Preferences::SetInt("MinimumAssetsInstalled", 1);
                   }});
    ASSERT_TRUE(IsOnFirstPage(game)) << "all was downloaded with the first start";
    // Set after the start, which has just been shown to ask for nothing. The question then comes
    // when the menu is entered again, hence the way through the store.
    SettingsManager::Instance()->SetMinimumAssetsInstalled(true);
    game.Press("_storeBtn");
    ASSERT_TRUE(game.Reach("StoreState"));
    Escape(game);
    ASSERT_TRUE(game.See("_buttonConfirm"));
    EXPECT_EQ(game.TextOf("_titleBackground"), Localized("carrierData.download.title"));
    EXPECT_FALSE(game.Find("_buttonCancel"));
    // Fetched before the press, since the reference turns empty when the object is destroyed. That
    // shows that the menu has really been left and not just covered.
    Ref<SceneObject> menu = game.Find("Menus");
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Until([&] { return !menu; }));
}

TEST(MainMenu, SingleWindowShowsTwoPromotionsUntilPacksArrive) {
    TestGame game;
    WinManager::Instance()->ShowWindow("MainMenuWin");
    ASSERT_TRUE(game.See("MainMenuWin/Bundle"));
    EXPECT_FALSE(game.Find("MainMenuWin/Arena"));
    game.Run(0.5);
    game.TakePicture("SingleWindow");
    // Called directly, so the window has to be gone at once, without a frame in between.
    PubSub::CallHandlers("packages_refresh", "");
    EXPECT_FALSE(game.Find("MainMenuWin"));
}

TEST(MainMenu, TabsGoRoundAndBackLeadsHomeStepByStep) {
    TestGame game;
    game.Press("_eventsWidget/_rewardBtn");
    ASSERT_TRUE(game.Reach("EventsState"));
    EXPECT_EQ(Tabs().MinorNavId(), NavId::Events_WinRewards);
    Tabs().ShowInactiveTabs(NavId::Events_WinRewards);
    EXPECT_TRUE(game.See("Events_LeaderboardTab"));
    // The right arrow goes from the rewards to the ranks, to the leaderboard and round to the
    // overview. The slide keeps its direction also at that last step.
    for (NavId next : {NavId::Events_RankRewards, NavId::Events_Leaderboard, NavId::Events_Overview}) {
        game.Press("_arrows/_rightBtn");
        EXPECT_EQ(Tabs().MinorNavId(), next);
        EXPECT_EQ(Tabs().MinorSlideDirection(), SlideDirection::LEFT);
    }

    game.Press("Dock/_profileBtn");
    ASSERT_TRUE(game.Reach("PlayerProfileState"));
    game.Press("Profile_TitlesTab");
    EXPECT_EQ(Tabs().MinorNavId(), NavId::Profile_Titles);
    game.Look("Tabs");
    // Goes back by screens and not by tabs: from the titles to the events, though the profile was
    // opened on another tab.
    game.Press("_backBtn");
    ASSERT_TRUE(game.Reach("EventsState"));
    game.Press("_backBtn");
    EXPECT_TRUE(IsOnFirstPage(game));
}

TEST(MainMenu, EscapeOpensTheOptionsAndClosesThem) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    Escape(game);
    auto areOptionsUp = [] { return !SceneObject::FindAll<OptionsWin>().empty(); };
    ASSERT_TRUE(game.Until(areOptionsUp));
    Escape(game);
    // The second Escape must close the options that the first has opened, not open them again.
    EXPECT_TRUE(game.Until([&] { return !areOptionsUp(); }));
}

TEST(MainMenu, EveryWayOutHasAWayBack) {
    TestGame game;
    const std::pair<const char*, const char*> ways[] = {
        {"_controls/_soloBtn", "SoloLandingState"}, {"_controls/_versusBtn", "VersusLandingState"},
        {"_controls/_storeBtn", "StoreState"},      {"_controls/_eventsBtn", "EventsState"},
        {"Dock/_collectionBtn", "DeckEditorState"},
    };
    for (const auto& [button, state] : ways) {
        SCOPED_TRACE(state);
        game.Press(button);
        ASSERT_TRUE(game.Reach(state));
        // The settings keep the state as well, and other code can read it there, so both have to
        // agree on each way.
        EXPECT_EQ(SettingsManager::Instance()->CurrentState, state);
        Escape(game);
        ASSERT_TRUE(IsOnFirstPage(game));
    }
}

TEST(MainMenu, TheNameOfTheGameMakesRoomForTheBackButton) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game) && game.Find("_gameName"));
    game.Press("_controls/_playBtn");
    ASSERT_TRUE(game.See("BarBack"));
    EXPECT_FALSE(game.Find("_gameName"));
    // A window that still comes takes no press.
    game.Run(0.5);
    game.Press("BarBack");
    EXPECT_TRUE(IsOnFirstPage(game) && game.See("_gameName"));
}

TEST(MainMenu, ATitleStandsBesideTheLandingPagesOwnBackButton) {
    TestGame game;
    for (const char* page : {"_controls/_soloBtn", "_controls/_versusBtn"}) {
        ASSERT_TRUE(IsOnFirstPage(game));
        game.Press(page);
        ASSERT_TRUE(game.See("BarBack") && game.See("_title/_titleLbl"));
        // Both are measured on the screen, as they belong to different parents and their local
        // positions cannot be compared.
        EXPECT_FALSE(ScreenRects::Overlap(ScreenRects::Of(Rectangle::Of(game.Find("BarBack")->Transform())),
                                          ScreenRects::Of(Rectangle::Of(game.Find("_titleLbl")->Transform()))));
        game.Run(0.5);
        game.Press("BarBack");
    }
}

TEST(MainMenu, TogglesOfTheDockClickOnce) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    game.Press("Dock/_questsBtn");
    // One voice means one click. A sound for the press and another for the change of the toggle
    // would give two.
    EXPECT_EQ(SoundGroup::Find("MouseClickBtn")->ActiveVoices(), 1);
    Escape(game);
    ASSERT_TRUE(Journey::IsGone(game, "_questList"));
    // The button pressed last must not take the key as another press and open the quests again.
    game.PressKey(Key::Return);
    EXPECT_FALSE(game.See("_questList", 1)) << "Return is for the chat.";
}

TEST(MainMenu, AnEscapeWhileTheQuestsCloseReachesNothingBehindThem) {
    TestGame game;
    game.Press("Dock/_questsBtn");
    Escape(game);
    // The quests are still closing at this moment. A second Escape must neither open the options
    // behind them nor keep the quests from going.
    game.Run(0.1);
    game.PressKey(Key::Escape);
    EXPECT_FALSE(game.See("OptionsWin", 1));
    EXPECT_TRUE(Journey::IsGone(game, "_questList"));
}

// With a widget open, one press on a bar does two things: it closes the widget and carries out
// what the button stands for. The button of the open widget itself only closes it.
TEST(MainMenu, OnePressOnTheBarsClosesTheQuestsAndLeadsOn) {
    TestGame game;
    game.Press("Dock/_questsBtn");
    PressThroughWidget(game, "Dock/_newsBtn");
    EXPECT_TRUE(game.See("_newsWidget") && Journey::IsGone(game, "_questList"));
    PressThroughWidget(game, "Dock/_newsBtn");
    EXPECT_TRUE(Journey::IsGone(game, "_newsWidget"));
    game.Press("Dock/_questsBtn");
    PressThroughWidget(game, "Dock/_profileBtn");
    ASSERT_TRUE(game.Reach("PlayerProfileState") && Journey::IsGone(game, "_questList"));

    // Back is one step: the page behind stays.
    game.Press("Dock/_questsBtn");
    PressThroughWidget(game, "_backBtn");
    EXPECT_TRUE(Journey::IsGone(game, "_questList"));
    // Waits a second for the menu and must not see it.
    EXPECT_FALSE(game.Reach("MainMenu", 1));
}

TEST(MainMenu, TheDockLightsTheProfileUntilItIsLeft) {
    TestGame game;
    game.Press("Dock/_profileBtn");
    ASSERT_TRUE(game.Reach("PlayerProfileState"));
    // Joins the names of the lit buttons in the order of the dock, so "_newsBtn_profileBtn" means
    // that both are lit and no other is.
    auto lit = [&] {
        std::string names;
        for (const Ref<Toggle>& button : game.Find("Dock")->GetComponentsInChildren<Toggle>())
            names += button->IsOn() ? button->Name() : "";
        return names;
    };
    game.Press("Dock/_newsBtn");
    EXPECT_EQ(lit(), "_newsBtn_profileBtn");
    PressThroughWidget(game, "Dock/_newsBtn");
    EXPECT_EQ(lit(), "_profileBtn");
    EXPECT_TRUE(Journey::IsGone(game, "_newsWidget"));

    // Pressing a lit toggle would normally put it out, but the profile is still the open screen,
    // so its light must stay.
    game.Press("Dock/_profileBtn");
    EXPECT_EQ(lit(), "_profileBtn") << "It is still open.";
    game.Press("Dock/_collectionBtn");
    EXPECT_TRUE(game.Until([&] { return lit().empty(); }));
}

TEST(MainMenu, GamepadReachesEveryTileOfThePage) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    TestGamepad gamepad(game);
    // Selects the play button without pressing it; the steps to either side are counted from
    // there.
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    auto selected = [] { return Selection::Current() ? Selection::Current()->Name() : ""; };
    EXPECT_EQ(selected(), "_playBtn") << "The first press only wakes the gamepad.";
    const std::pair<SDL_GameControllerButton, const char*> steps[] = {
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "_soloBtn"},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_playBtn"},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_versusBtn"},
    };
    for (const auto& [button, expected] : steps) {
        gamepad.Press(button);
        EXPECT_EQ(selected(), expected);
    }
}

TEST(MainMenu, AnHourAwayPutsOutTheLampAndTheNextPressOnlyWakesTheScreen) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    {
        // Twice 3000 seconds go by with a press in between. That is more than an hour in all, but
        // less than an hour since the last press, so no dialog may come.
        TestGamepad gamepad(game);
        gamepad.Press(SDL_CONTROLLER_BUTTON_A);
        game.SetClocksForward(3000);
        gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
        game.SetClocksForward(3000);
        game.Run(1);
        EXPECT_FALSE(Journey::HasDialog()) << "Who plays with a gamepad is there";
    }
    // Together with the 3000 seconds since the last press this makes the full hour of 3600.
    game.SetClocksForward(600);
    ASSERT_TRUE(game.Until(&Journey::HasDialog));
    game.Run(5);
    // Phones offer nothing else than to go on.
    const char* first = game.IsPhone() ? "_buttonConfirm" : "_buttonCancel";
    // The first click after the long wait must do nothing but light the screen, whichever button
    // it hits; on a desktop this one would end the game.
    game.Click(game.Find(first));
    EXPECT_TRUE(Journey::HasDialog());
    EXPECT_FALSE(game.HasLogged("QuitApplication"));

    // After this pause a click counts again, and the dialog can be answered.
    game.Run(1.5);
    game.Click(game.Find("_buttonConfirm"));
    EXPECT_TRUE(game.Until([] { return !Journey::HasDialog(); }) && game.Reach("MainMenu"));
}

TEST(MainMenu, NavigationFollowsStatesThatChangeWithoutIt) {
    TestGame game;
    game.Press("_controls/_soloBtn");
    ASSERT_TRUE(game.Reach("SoloLandingState"));
    // Goes past the navigation, which still has to notice that the solo page was left. If it did
    // not, the second press on the same button could be taken for a page that is already open.
    SceneObject::FindAll<StateMachine>().front()->ChangeState("MainMenu", "");
    ASSERT_TRUE(IsOnFirstPage(game));
    game.Press("_controls/_soloBtn");
    EXPECT_TRUE(game.Reach("SoloLandingState"));
}

TEST(MainMenu, QuickReturnKeepsOnePageThatLeavesAgain) {
    TestGame game;
    game.Press("_controls/_eventsBtn");
    // Waits for the state alone and not for the whole screen, so that the way back begins while
    // the first change may still be under way.
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "EventsState"; }));
    Tabs().HandleOnBackClicked();
    ASSERT_TRUE(IsOnFirstPage(game));
    game.Press("Dock/_collectionBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    // A second landing page left over from the quick return would stay behind here, which the
    // count in the first check also guards against.
    EXPECT_TRUE(game.Until([] { return !WinManager::Instance()->GetWindow(MainMenuLandingWin::GetLandingWinName()); }));
}

TEST(MainMenu, DemonstrationKeepsThePage) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    // Switched on after the page has opened, so the refusal has to be decided at the press.
    SettingsManager::Instance()->SetDemoMode(true);
    game.Press("_controls/_storeBtn");
    EXPECT_TRUE(game.See("_disabledForE3"));
    EXPECT_TRUE(IsOnFirstPage(game));

    // The editor is refused over the choice of a deck, a new deck only once that has closed.
    PlayRoutes::HandleOnPracticeDifficultySelected(SettingsData::PracticeMode::Adept);
    game.Press("_editDeckBtn");
    game.Press("_newDeckBtn");
    EXPECT_TRUE(IsOnFirstPage(game));
}

TEST(MainMenu, GuestReachesTheStoreHoweverTheRegistrationEnds) {
    TestGame game;
    BeGuest(game);
    game.Press("_friendsBtn");
    game.Press("_incentivesSignUpLaterButton");
    ASSERT_TRUE(IsOnFirstPage(game));

    // Allows the warning to be shown again, whatever the first part of the test has left there.
    SettingsManager::Instance()->DontShowRegistrationWarningPromptNonPersistent = false;
    game.Press("_controls/_storeBtn");
    ASSERT_TRUE(game.See("_warningSignUpNowButton"));
    // Opens the options above the warning instead of closing it; the warning is still there to be
    // pressed afterwards.
    Escape(game);
    ASSERT_TRUE(game.See("OptionsWin"));
    Escape(game);
    ASSERT_TRUE(Journey::IsGone(game, "OptionsWin"));
    game.Run(0.5);
    game.Press("_warningSignUpNowButton");
    ASSERT_TRUE(game.See("AccountRegistrationWin"));
    game.Look("Registration");
    // Only its own button asks whether to close it.
    Escape(game);
    ASSERT_TRUE(game.See("OptionsWin"));
    Escape(game);
    ASSERT_TRUE(Journey::IsGone(game, "OptionsWin"));
    // Closes the window without the question that its button would ask. The way to the store has
    // to go on although nobody has registered.
    game.Find("AccountRegistrationWin")->GetComponent<AccountRegistrationWin>()->HideAndDestroy();
    ASSERT_TRUE(game.Reach("StoreState"));
    EXPECT_EQ(game.Services().Presence->GetState().Status, Presence::UserPresence::instore);
}

TEST(MainMenu, NewsAreTriedAgainAfterAFailureAndOpenTheirPages) {
    TestGame game;
    // Holds for the address of the current language only. The change to Polish below asks at
    // another address, where the usual answer is given.
    game.Http.Answer("GET", "/" + LocalizationManager::CurrentLanguageCode() + "/news", {.Status = 500});
    game.Press("_newsBtn");
    ASSERT_TRUE(game.See("_unavailableUi"));
    game.Look("NewsUnavailable");
    Escape(game);
    // The widget has to be gone first, as the same button would otherwise close it instead of
    // opening it anew.
    ASSERT_TRUE(game.Until([&] { return !game.Find("_newsWidget"); }));

    LocalizationManager::SetLanguage(LocalizedLanguage::pl_PL);
    ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
    game.Press("_newsBtn");
    ASSERT_TRUE(game.See("_newsWidget/Fourth"));
    EXPECT_EQ(game.TextOf("First/Title"), Localized("news.welcome.title"));
    game.Look("News");
    game.Press("_newsWidget/Second");
    EXPECT_EQ(Browser::LastAddress(), "http://127.0.0.1:3000/pl/news/event");
}

TEST(MainMenu, CatAnswersAClickUntilATouchElsewhereOrEscape) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    auto click = [&] {
        // The cat stands in the world and not on a canvas, so its place is projected through the
        // camera anew for each click.
        game.PressAt(static_cast<Vector2>(Camera::Main()->WorldToScreen(game.Find("Cat")->Transform().Position())));
        return game.See("Cat/Sparks");
    };
    EXPECT_TRUE(click());
    // The touch lies in a corner, away from the cat, and its beginning alone has to end the
    // sparks. It is lifted later so that no finger stays down for the second half.
    game.Touch(Vector2{5, 5}, TouchPhase::Began);
    game.Run(0.6);
    EXPECT_FALSE(game.Find("Cat/Sparks"));
    game.Touch(Vector2{5, 5}, TouchPhase::Ended);

    EXPECT_TRUE(click());
    Escape(game);
    EXPECT_FALSE(game.Find("Cat/Sparks"));
}

// The same four pairs as for the loading screen, but decided here by the looks of the states and
// not by their names. Both tables have to change together.
TEST(MainMenu, ScreensAreDarkenedBetweenFlatOnesAndTheWorld) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    const StateMachine& menus = *StateMachine::Instance();
    struct {
        const char *From, *To;
        bool GoesDark;
    } cases[] = {{"MainMenu", "StoreState", true},
                 {"StoreState", "PackOpenState", false},
                 {"MainMenu", "DeckEditorState", true},
                 {"MainMenu", "EventsState", false}};
    for (const auto& [from, to, goesDark] : cases)
        EXPECT_EQ(StateMachine::ShouldBlackout(menus.LookOf(from), menus.LookOf(to)), goesDark) << from << " " << to;
}

TEST(MainMenu, GlossaryOpensFromItsButtonWithLightOnItsCard) {
    TestGame game;
    ASSERT_TRUE(IsOnFirstPage(game));
    // The light belongs to the cards of the glossary and must be out before it opens and again
    // after it has closed.
    auto isLit = [&] { return game.Find("_directionalLight")->GetComponent<Light>()->IsEnabled(); };
    EXPECT_FALSE(isLit());
    game.Press("_helpBtn");
    ASSERT_TRUE(game.See("GlossaryWin"));
    EXPECT_TRUE(isLit());
    game.Look("GlossaryFromTheMenu");
    Escape(game);
    EXPECT_TRUE(game.Until([&] { return !isLit(); }));
}

TEST(MainMenu, ShowsTheBackgroundThatThePlayerChose) {
    TestGame game;
    EXPECT_TRUE(game.Find("_spaceBgWithNoScroll/_lampTown"));
    GenericInventoryStub::SaveMenuBackground("MenuBg_reed_marsh");
    // The choice is stored at once under this key, so it outlives the client.
    EXPECT_EQ(Preferences::GetText("GenericInventoryStub_MenuBg", ""), "MenuBg_reed_marsh");
    EXPECT_TRUE(game.See("_spaceBgWithNoScroll/_picture"));
    EXPECT_FALSE(game.Find("_spaceBgWithNoScroll/_lampTown"));
    game.Look("ChosenBackground");
    GenericInventoryStub::SaveMenuBackground("MenuBg_default");
    EXPECT_TRUE(game.Find("_spaceBgWithNoScroll/_lampTown"));

    constexpr bool HasLights = true;
    // The other kind of background, switched by hand and checked by the picture alone.
    MenuWorld::Instance()->SetBackgroundAndLighting(BackgroundType::Scroll_Background, HasLights);
    game.Look("Table");
}

TEST(MainMenu, ThePlayerChoosesItsBackgroundInTheProfile) {
    TestGame game;
    const std::string before = GenericInventoryStub::GetMenuBackgroundItemKey();
    Journey::PressAll(game, {"_profileBtn", "_landingWin/_customMenuBgDropdown"});
    game.Look("BackgroundList");
    // The third row. It has to differ from the background in use, or the key would not change;
    // with fewer than three rows, at throws.
    game.Press(game.FindAll("Row").at(2));
    EXPECT_NE(GenericInventoryStub::GetMenuBackgroundItemKey(), before);
    game.Look("ProfileWithBackground");
}

TEST(NewsPage, ShowsOnlyEntriesThatAreWholeAndStayOnTheSite) {
    struct Case {
        const char* Link;
        const char* Date;
        const char* Culture;
        bool IsShown;
    };
    // The date must be readable in the culture of the page and must exist, so the last day of
    // February plus three is refused. A link has to be a path of the site: one that is empty,
    // begins with two slashes or with an @ could lead to another host when joined to the site's
    // address.
    const Case cases[] = {
        {"/a", "May 4, 2031", "en-US", true},
        {"/a", "4. Mai 2031", "de-DE", true},
        {"/a", "04.05.2031", "ru-RU", true},
        {"/a", "4 мая 2031 г.", "ru-RU", true},
        {"/a", "soon", "en-US", false},
        {"/a", "February 31, 2031", "en-US", false},
        {"", "May 4, 2031", "en-US", false},
        {"@other.host", "May 4, 2031", "en-US", false},
        {"//other.host", "May 4, 2031", "en-US", false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(Format("{0} {1}", each.Link, each.Date));
        // The markup is broken on purpose, with tags left open and an entry without a title. Two
        // entries are asked for and one is there, so the second must stay empty.
        auto entries = NewsPage::Read(Format("<div id=news-feeds><div><p>No entry</p><div><div></div><div><div>"
                                             "<h1><a href='{0}'>Tea &amp; Bells</a></h1><div>{1}</div><p>Text",
                                             each.Link, each.Date),
                                      each.Culture, 2);
        EXPECT_FALSE(entries[1]);
        // Has to end the test for a wrong result, as the lines below read from the entry.
        ASSERT_EQ(entries[0].has_value(), each.IsShown);
        if (each.IsShown)
            EXPECT_EQ(Format("{0} {1}.{2}.", entries[0]->Title, entries[0]->Day, entries[0]->Month),
                      "Tea & Bells 4.5.");
    }
}

TEST(NewsPage, IsEmptyWhenItIsNestedWithoutEnd) {
    std::string deep;
    // A reader that goes one call deeper for each element would run out of stack at this depth.
    for (int i = 0; i < 200000; i++)
        deep += "<div>";
    EXPECT_FALSE(NewsPage::Read(deep, "en-US", 1)[0]);
}

TEST(Notch, CoversNothingThatCanBePressed) {
    TestGame game({.IsPhone = true});
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    // Cuts a twentieth off each side: a screen 2000 wide keeps 1800, from 100 to 1900.
    Screen::SetSafeArea({0.05f * width, 0, 0.9f * width, height});
    game.Look("NotchLanding");
    for (const std::string way :
         {"_playBtn", "_soloBtn", "_versusBtn", "_storeBtn", "_eventsBtn", "_packsContainer", "_collectionBtn",
          "_profileBtn", "_optionsBtn", "_questsBtn", "_friendsBtn", "_newsBtn"}) {
        SCOPED_TRACE(way);
        ASSERT_TRUE(IsOnFirstPage(game) && game.Press(way));
        game.Run(1);
        game.Look("Notch" + way);
        Escape(game);
        // One Escape is enough for some screens; up to three more are tried, with 2 seconds to
        // arrive before each. If the menu is still not reached, the check at the next button
        // fails.
        for (int step = 0; step < 3 && !game.Reach("MainMenu", 2); step++)
            Escape(game);
    }
}

TEST(CurrencyWidget, WarnsNearTheCap) {
    TestClient client;
    auto purse = client.Open<CurrencyWidget>();
    // The gold is one below the limit and the gems are right at it, so the warning begins with
    // 95,000 itself and is decided for each purse alone.
    constexpr int32_t Near = 95'000, Tickets = 3;
    purse->UpdateUi(Near - 1, Near, Tickets);
    EXPECT_FALSE(TestGame::Find("_goldContainer/Warning"));
    EXPECT_TRUE(TestGame::Find("_gemsContainer/Warning"));
}
