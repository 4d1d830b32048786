/*
 * Drives matches through HudTable and checks what the player sees of the HUD: names, mana, runes,
 * clocks, the hand and the marks of a lost connection. A test starts the match with Begin and
 * brings it to a turn, mostly with PlayToTurn, before it measures, because the panels, avatars and
 * cards it looks up belong to a running match. It then sets values straight on the HUD, board or
 * avatar, or acts through presses, touches and waits. Layout tests project objects into screen
 * rectangles, in which y grows upwards from the bottom edge. Some tests also change shared
 * singletons such as the settings, the configuration and the device's platform.
 */
#include "base/Format.h"
#include "cards/ScreenRects.h"
#include "cards/face/SharedCardArt.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "match/board/BoardDecks.h"
#include "match/board/MatchIntroSettings.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MagicaRing.h"
#include "match/hud/players/PlayerInfoPanel.h"
#include "tests/match/hud/HudTable.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

using enum PlayerControllerType;

// The ring belongs to the player who does not begin. The seed gives the opponent the first turn,
// which is asserted before the ring is used, and at the end the opponent's own ring must be
// inactive.
TEST(Hud, TheSecondPlayerSpendsTheRing) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.Seed = MatchOptions::OpponentBegins, .IsOpponentHuman = true}));
    table.See("MatchIntroWin");
    table.Run(1.8);
    table.TakePicture("HudIntro");
    ASSERT_TRUE(table.PlayToTurn(1));
    ASSERT_FALSE(table.Board().IntroSettings->IsPlayerFirst);
    table.Look("HudFirstTurn");
    EXPECT_EQ(table.TextOf("_myInfoPanel/_nameLbl"), "Mia");
    EXPECT_EQ(table.TextOf("_urInfoPanel/_nameLbl"), "Ben");
    EXPECT_EQ(table.Count(table.Avatar(Player), "Rune"), 5);

    MagicaRing& ring = *table.Board().Board3DUI->MagicaRings[Player];
    // The ring adds one mana to what is available and leaves the maximum alone, so the panel reads
    // 2/1 in turn 1, 3/2 in turn 2 and 4/3 in turn 3. After this third use the ring is spent, and
    // its destroyed object must show.
    for (int turn = 1; turn <= 3; turn++) {
        ASSERT_TRUE(table.PlayToTurn(turn));
        table.PressAt(table.OnScreen(ring));
        table.UntilShown();
        EXPECT_EQ(table.TextOf("_myInfoPanel/Mana"), Format("{0}/{1}", turn + 1, turn));
        EXPECT_EQ(table.NewestItem()->LogData()->Data->type(), CcgRpc::EVENT_USE_RING);
    }
    EXPECT_TRUE(table.See("DestroyedObject"));
    EXPECT_FALSE(table.Board().Board3DUI->MagicaRings[Opponent]->Object().IsActive());
}

// CanUseRing has to follow whose turn it is: true in the player's turn, false after passing, and
// still false when the state has been restored by a reconnect in the middle of the opponent's
// turn.
TEST(Hud, TheRingRestsInTheOpponentsTurnAlsoAfterAReturn) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.Seed = MatchOptions::OpponentBegins, .IsOpponentHuman = true}) && table.PlayToTurn(1));
    EXPECT_TRUE(table.Board().Board3DUI->CanUseRing());
    // The others are paused before the pass, so that the opponent's turn is still going on when
    // the connection is cut and comes back. They must go on again before PlayToTurn(2), which
    // needs the opponent to finish.
    table.AreOthersPaused = true;
    table.Pass();
    ASSERT_TRUE(table.UntilShown());
    table.CutConnection();
    // The icon goes first, and then the display has to catch up. Asking for the ring before both
    // have happened could read the state from before the cut.
    ASSERT_TRUE(table.Until([&] { return !table.Find("ConnectionIssueIcon"); }) && table.UntilShown());
    EXPECT_FALSE(table.Board().Board3DUI->CanUseRing());
    table.AreOthersPaused = false;
    ASSERT_TRUE(table.PlayToTurn(2));
    EXPECT_TRUE(table.Board().Board3DUI->CanUseRing());
}

TEST(Hud, AFingerReadsWhatTheRingDoesWithoutSpendingIt) {
    HudTable table({.IsPhone = true, .IsTester = true});
    ASSERT_TRUE(table.Begin({.Seed = MatchOptions::OpponentBegins, .IsOpponentHuman = true}) && table.PlayToTurn(1));
    const Vector2 ring = table.OnScreen(*table.Board().Board3DUI->MagicaRings[Player]);
    table.Touch(ring, TouchPhase::Began);
    table.Run(0.8);
    EXPECT_TRUE(table.Find("UITooltip"));
    // The finger lifts after a hold that has opened the tooltip, so this release must not count as
    // a press. Mana stays at 1/1 here, while the short tap that follows brings it to 2/1.
    table.Touch(ring, TouchPhase::Ended);
    table.UntilShown();
    EXPECT_EQ(table.TextOf("_myInfoPanel/Mana"), "1/1");
    table.Tap(ring);
    table.UntilShown();
    EXPECT_EQ(table.TextOf("_myInfoPanel/Mana"), "2/1");

    // Nothing of the board answers through a window.
    table.Press("ButtonMenuOpen");
    table.Run(0.5);
    table.Touch(ring, TouchPhase::Began);
    table.Run(0.8);
    EXPECT_FALSE(table.Find("UITooltip"));
}

TEST(Hud, RunesGoAndComeBackAlsoAfterAFullState) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    PlayerInfoController& avatar = table.Avatar(Opponent);

    constexpr int32_t AtTheStart = 5, Left = 3;
    // This stands for a full state with 3 of 5 runes left. The next call reports just one rune
    // lost, so a rune has to come back: 5 - 1 = 4.
    avatar.SetRuneVisuals(AtTheStart, Left);
    avatar.UpdateRunesLost(1);
    EXPECT_EQ(table.Count(avatar, "Rune"), 4);
    // More than there are.
    avatar.UpdateRunesLost(6);
    EXPECT_EQ(table.Count(avatar, "Rune"), 4);
    // Two more runes go in one step, from 4 to 5 - 3 = 2. The former call with 6 lost exceeded the
    // 5 there are and was ignored, so the count still starts from 4.
    avatar.UpdateRunesLost(3);
    avatar.SetHealth(13, PlayerInfoController::HealFx::Show);
    table.TakeStrip("HudRunesBreak", 0.6);
    EXPECT_EQ(table.Count(avatar, "Rune"), 2);
    // A tick for each point of health, from T0 on.
    EXPECT_EQ(table.Count(avatar, "T12") - table.Count(avatar, "T13"), 1);
}

TEST(Hud, PanelsShowNamesAsTheyAreAndOnlyTheLastTitle) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    SettingsManager::Instance()->LastRetryMatchRequestData->Request.matchMode = MatchMode::VersusBattle;
    auto player = Make<MatchPlayerData>();
    // The name looks like a markup tag. A label that interpreted it would swallow the tag and draw
    // the rest in size 90, so the label's format has to be plain, which is checked below.
    player->Name = "<size=90>Ben";
    player->Title = GameManager::Instance().Config->Titles.back()->ResourceId.UniqueName;
    player->Rank = 7;
    player->DeckColorTypes = {CardSubtype::Strength, CardSubtype::Agility, CardSubtype::Endurance};
    // As if the game's configuration named other pictures.
    auto& icons = SharedCardArt::Instance().SubtypeIcons;
    std::swap(icons[CardSubtype::Strength], icons[CardSubtype::Willpower]);

    // One record serves both sides, so whatever is set on it reaches both panels. The checks then
    // read the opponent's panel.
    table.Hud().SetMatchPlayerData(player, player);
    const auto image = table.Find("_urInfoPanel/First")->GetComponent<Image>();
    const Asset<Sprite> icon = image->Sprite();
    // The first slot follows the first entry of DeckColorTypes and must show the picture that now
    // stands under Strength in the table, after the swap. The test for a set icon keeps two empty
    // sprites from passing as equal.
    EXPECT_TRUE(icon && icon == icons[CardSubtype::Strength]);
    // As if the configuration had just been loaded anew.
    Ptr<CardSharedGraphics>& graphics = GameManager::Instance().Config->CardSharedGraphics;
    // The reference makes this replace the pointer inside the configuration itself. The copy has
    // the same contents at a new address, so the panel meets a changed object and must still end
    // up with the same picture.
    graphics = Make<CardSharedGraphics>(*graphics);
    table.Hud().SetMatchPlayerData(player, player);
    EXPECT_EQ(image->Sprite(), icon);
    table.Hud().SetReconnectVisibility(Opponent, true);
    // For its sign in the picture.
    GameNetworkManager::Instance()->ForceClientDisconnect = true;
    table.Hud().SetSpectators({{"Cleo"}, {.nickname = "Dan", .isDualSpectating = true}});
    table.Press("_spectatorToggle");
    table.Look("HudRanked");
    EXPECT_TRUE(table.Find("_urInfoPanel/_nameLbl")->GetComponent<Label>()->Format().IsPlain);
    EXPECT_EQ(table.TextOf("_urInfoPanel/rankNumLbl"), "7");
    EXPECT_TRUE(table.Find("_urInfoPanel/_titleBanner"));

    // No banner may remain from the call before: a title name that the configuration does not know
    // has to hide it, not leave the last one standing.
    player->Title = "unknown";
    table.Hud().SetMatchPlayerData(player, player);
    EXPECT_FALSE(table.Find("_urInfoPanel/_titleBanner"));
}

TEST(Hud, SmallPhoneKeepsItsButtonsOffTheSupports) {
    HudTable table({.IsPhone = true, .IsTester = true, .Size = SizeNamed("SmallPhone").Size});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    for (PlayerControllerType side : BothPlayers) {
        for (int i = 0; i < 4; i++)
            table.Put("weather_glass", side);
    }
    table.Look("SmallPhone");
    for (PlayerControllerType side : BothPlayers) {
        // Without this count the loop below would pass on an empty board, having checked nothing.
        EXPECT_EQ(table.Cards(GameZoneName::SupportBoard, side).size(), 4u);
        for (const Ref<Card3D>& support : table.Cards(GameZoneName::SupportBoard, side)) {
            // The points lie at the centre and at 40 percent of the width to either side, where
            // the edge would be at 50. A control may therefore come close to the rim of a support,
            // but not over the part a finger aims at.
            for (float x : {-0.4f, 0.f, 0.4f}) {
                const Vector3 point = support->Transform().ToWorld({x * Card3D::Width, 0, 0});
                EXPECT_FALSE(Pointer::HitAt(Vector2(table.Board().InputCamera->WorldToScreen(point))).Object);
            }
        }
    }
}

TEST(Hud, PhonesShowTheClockOfAPlayerWhoIsAway) {
    HudTable table({.IsPhone = true, .IsTester = true});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    for (PlayerControllerType side : BothPlayers) {
        table.Hud().SetReconnectVisibility(side, true);
        const Ref<SceneObject> panel = table.Find(side == Player ? "_myInfoPanel" : "_urInfoPanel");
        // Looks the part up below this side's panel, since both panels have parts of the same
        // names, and returns its place on the screen.
        auto placeOf = [&](const char* part) {
            return ScreenRects::Of(Rectangle::Of(panel->FindChild(part)->Transform()));
        };
        table.Run(0.1);
        const Rect notice = placeOf("_reconnectUi"), clock = placeOf("Board/_endTurnTimer");
        // The notice has to lie wholly above the clock or wholly below it. The comparisons are
        // strict, so edges that merely touch count as covering.
        EXPECT_TRUE(notice.y > clock.Max().y || notice.Max().y < clock.y) << ToString(side);
    }
}

TEST(Hud, SmallPhoneShowsSevenCardsOfAHandSideBySide) {
    HudTable table({.IsPhone = true, .IsTester = true, .Size = SizeNamed("SmallPhone").Size});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The size of the opening hand is not assumed: cards are given until there are seven, however
    // many were dealt.
    while (table.Cards(GameZoneName::Hand).size() < 7)
        table.Give("moonbitten_smith");
    table.Run(2);
    table.Look("SmallPhoneHand");
    // Carries the right edge of the card before. Starting at 0, it makes the first card begin at
    // the left edge of the screen or further right, with the same two pixels of tolerance as
    // between neighbours: after a card that ends at 300, the next may start at 298.
    float endOfLast = 0;
    for (const Ref<Card3D>& card : table.Cards(GameZoneName::Hand)) {
        auto seen = [&](float x, float z) {
            return Vector2(table.Board().InputCamera->WorldToScreen(card->Transform().ToWorld({x, 0, z})));
        };
        // From the cost to below the name.
        EXPECT_GE(seen(-Card3D::Width / 2, 0).x, endOfLast - 2);
        EXPECT_GE(seen(0, -0.4f).y, 0);
        endOfLast = seen(Card3D::Width / 2, 0).x;
    }
    EXPECT_LE(endOfLast, Screen::Width());
}

class FullHand : public EverySize {};
// The empty prefix and the name generator give tests that end in the name of the size, such as
// /Tablet. GoogleTest needs these names to be unique within the suite.
INSTANTIATE_TEST_SUITE_P(, FullHand, testing::Values(SizeNamed("Tablet"), SizeNamed("SmallPhone"), SizeNamed("Phone")),
                         [](const auto& info) { return std::string(info.param.Name); });

TEST_P(FullHand, ShowsTheNamesOfTenCardsToAFinger) {
    HudTable table({.IsPhone = true, .IsTester = true, .Size = GetParam().Size});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    SettingsManager::Instance()->LastRetryMatchRequestData->Request.matchMode = MatchMode::VersusBattle;
    auto player = Make<MatchPlayerData>();
    player->Name = "Ember Lantern";
    player->Rank = 7;
    player->DeckColorTypes = {CardSubtype::Strength, CardSubtype::Agility, CardSubtype::Endurance};
    table.Hud().SetMatchPlayerData(player, player);
    while (table.Cards(GameZoneName::Hand).size() < 10)
        table.Give("moonbitten_smith");
    table.Run(2);
    table.Look(std::string("FullHand") + GetParam().Name);
    // The player's name plate is compared with the ring before the hand is measured. One is a
    // rectangle of the interface and the other a mesh on the board, so both are turned into screen
    // rectangles first.
    const Rect sign = ScreenRects::Of(Rectangle::Of(table.Find("_myInfoPanel/Plate")->Transform()));
    const MagicaRing& ring = *table.Board().Board3DUI->MagicaRings[Player];
    EXPECT_FALSE(
        ScreenRects::Overlap(sign, *ScreenRects::Of(*ring.Object().FindChild("Bounds")->GetComponent<MeshRenderer>())));
    float endOfLast = 0;
    for (const Ref<Card3D>& card : table.Cards(GameZoneName::Hand)) {
        auto seen = [&](const Vector3& point) { return Vector2(table.Board().InputCamera->WorldToScreen(point)); };
        // Unlike in the test with seven cards, endOfLast is the end of the name's words and not of
        // the card. Cards may overlap: if a name ends at 200 on a card that reaches to 260, the
        // next card may begin at 205.
        EXPECT_GE(seen(card->Transform().ToWorld({-Card3D::Width / 2, 0, 0})).x, endOfLast);
        Label& name = *card->CardUI->FindCardVisualElement(CardVisualElement::NameLong)->Text;
        // The bounds are those of the drawn words, not of the field around them. The label is
        // brought up to date first, because a layout from before the last change would give other
        // bounds.
        const Rect words = name.UpToDate().TextBounds();
        EXPECT_GE(seen(name.Transform().ToWorld(Vector3(words.Min()))).y, 0);
        endOfLast = seen(name.Transform().ToWorld(Vector3(words.Max()))).x;
    }
    EXPECT_LE(endOfLast, Screen::Width());
    // A card that leaves shows its whole name field again, as the last one does.
    auto widthOfName = [](const Ref<Card3D>& card) {
        return Rectangle::Of(*card->CardUI->FindCardVisualElement(CardVisualElement::NameLong)->Text).Width();
    };
    // Taken before the removals, so that 4 and 9 keep meaning the same cards while the hand
    // shrinks. Card 9 is the last and has no neighbour to its right, which makes its width the
    // measure for card 4 from the middle.
    const std::vector<Ref<Card3D>> cards = table.Cards(GameZoneName::Hand);
    for (size_t index : {4, 9})
        HudTable::Board().FindLane(GameZoneName::Hand, Player)->RemoveAndGetCard(cards[index]->NetUid().Id);
    EXPECT_EQ(widthOfName(cards[4]), widthOfName(cards[9]));
}

TEST(Hud, RulesKeepClearOfTheNextCardAndFillTheLast) {
    HudTable table;
    if (table.IsPhone())
        GTEST_SKIP() << "There the rules lie below the screen.";
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // Looks the card up anew at each call, since the hand grows between the measurements. An index
    // beyond the hand throws instead of reading past the end.
    auto widthOfRules = [&](size_t index) {
        const Ref<Card3D> card = table.Cards(GameZoneName::Hand).at(index);
        return Rectangle::Of(*card->CardUI->FindCardVisualElement(CardVisualElement::LongDescription)->Text).Width();
    };
    table.Run(0.1);
    // The width in the small opening hand is the yardstick. With seven cards the first one must be
    // narrower, because its neighbour covers part of it, while the last one, which nothing covers,
    // must have exactly this width again.
    const float whole = widthOfRules(0);
    while (table.Cards(GameZoneName::Hand).size() < 7)
        table.Give("three_candles");
    table.Run(0.1);
    EXPECT_LT(widthOfRules(0), whole);
    EXPECT_EQ(widthOfRules(6), whole);
}

TEST(Hud, HalfAScreenShowsWholeCardsBesideTheName) {
    HudTable table({.IsTester = true, .Size = std::pair(960, 1080)});
    if (table.IsPhone())
        GTEST_SKIP() << "No phone has that form.";
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    while (table.Cards(GameZoneName::Hand).size() < 10)
        table.Give("moonbitten_smith");
    table.Run(2);
    table.Look("HalfScreenHand");
    const float besideName = ScreenRects::Of(Rectangle::Of(table.Find("_myInfoPanel/Plate")->Transform())).Max().x;
    for (const Ref<Card3D>& card : table.Cards(GameZoneName::Hand)) {
        // The lower left corner of the card decides: x runs along its width and z along its
        // height. If that corner lies to the right of the plate and not below the screen, the card
        // is neither hidden by the name nor cut off at the bottom.
        const Vector3 corner = card->Transform().ToWorld({-Card3D::Width / 2, 0, -Card3D::Height / 2});
        const Vector2 seen = Vector2(table.Board().InputCamera->WorldToScreen(corner));
        EXPECT_GE(seen.x, besideName);
        EXPECT_GE(seen.y, 0);
    }
}

TEST(Hud, ANotchCoversNothing) {
    HudTable table({.IsPhone = true, .IsTester = true});
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    // Takes 5 percent from each side: on a screen 1000 wide, the safe area runs from 50 to 950. It
    // is set before Begin, so that the HUD is laid out within it from the start.
    Screen::SetSafeArea({0.05f * width, 0, 0.9f * width, height});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The attack leaves an entry in the history. Without it, there would be no GameHistoryLogItem
    // for the loop below to find.
    table.Attack(*table.Put("kettle_ram"), *table.Avatar(Opponent).PlayerAvatar);
    table.Look("HudNotch");
    for (const char* name : {"_myInfoPanel/Pile", "_urInfoPanel/Pile", "_endTurn/_button", "GameHistoryLogItem"}) {
        const Rect area = ScreenRects::Of(Rectangle::Of(table.Find(name)->Transform()));
        EXPECT_GE(area.x, Screen::SafeArea().x) << name;
        EXPECT_LE(area.Max().x, Screen::SafeArea().Max().x) << name;
    }
}

TEST(Hud, SmallPhoneIsReadableInAllLanguages) {
    HudTable table({.IsPhone = true, .IsTester = true, .Size = SizeNamed("SmallPhone").Size});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    auto player = Make<MatchPlayerData>();
    player->DeckColorTypes = {CardSubtype::Strength, CardSubtype::Agility, CardSubtype::Endurance};
    // Lets the layout settle and then compares with an empty list instead of asking whether the
    // list is empty, so that a failure prints the texts that are too small, together with the
    // language.
    auto expectReadable = [&] {
        table.Run(0.1);
        EXPECT_EQ(FindSmallTexts(), std::vector<std::string>()) << ToString(LocalizationManager::CurrentLanguage());
    };
    // The languages come from the description of the enum, so a newly added one is tested without
    // a change here.
    for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members()) {
        LocalizationManager::SetLanguage(static_cast<LocalizedLanguage>(language.Value));
        // Loading goes on after SetLanguage has returned. Measuring earlier could judge the texts
        // of the language before.
        ASSERT_TRUE(table.Until([] { return !LocalizationManager::IsLoading(); }));
        for (const auto& title : GameManager::Instance().Config->Titles) {
            player->Title = title->ResourceId.UniqueName;
            table.Hud().SetMatchPlayerData(player, player);
            expectReadable();
        }
        for (const char* person : {"brannoch", "hollin", "maredd"}) {
            player->Name = Localized(Format("opponent.{0}.name", person));
            table.Hud().SetMatchPlayerData(player, player);
            expectReadable();
        }
        table.Hud().SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Enabled);
        expectReadable();
        table.Hud().SetEndTurnButtonState(EndTurnButtonState::EndTurnButton_Disabled);
        // With the button disabled, the board is set to either side's turn while the HUD is told
        // that it is not the player's, so that the wording of both situations is measured.
        for (bool isLocalTurn : {true, false}) {
            table.Board().SetIsLocalPlayersTurn(isLocalTurn);
            table.Hud().SetIsPlayerTurn(false);
            expectReadable();
        }
    }
}

TEST(Hud, HoldingAPileTellsAFingerWhoseItIs) {
    HudTable table({.IsPhone = true, .IsTester = true});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    for (auto [pile, key] :
         {std::pair{"_myInfoPanel/Pile", "hud.ownPile"}, std::pair{"_urInfoPanel/Pile", "hud.opponentsPile"}}) {
        table.PointAt(ScreenRects::Of(Rectangle::Of(table.Find(pile)->Transform())).Centre());
        // The tooltip has to exist before its text is asked for, hence the order of the two
        // conditions. Both are tried again for up to two seconds, since the tooltip comes only
        // after a hold.
        EXPECT_TRUE(
            table.Until([&] { return table.Find("UITooltip") && table.TextOf("UITooltip") == Localized(key); }, 2))
            << pile;
        // The first tooltip needs time to go. Otherwise the second pile would be judged while the
        // text of the first is still there.
        table.PointAway();
        table.Run(0.5);
    }
}

TEST(Hud, WhoRestsOnTheDeckAsTheTurnComesReadsTheNewCounts) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    // The pointer is placed once and then left alone. A tooltip that took its counts only when the
    // pointer arrived would still show those of turn 1 when turn 2 has come.
    table.PointAt(ScreenRects::Of(Rectangle::Of(table.Find("_myInfoPanel/_deckBtn")->Transform())).Centre());
    for (int turn : {1, 2}) {
        ASSERT_TRUE(table.PlayToTurn(turn));
        table.Run(1);
        EXPECT_EQ(table.TextOf("UITooltip"), Localized("match.tooltip.playerDeckAndHand", table.Hud().DeckCount(Player),
                                                       table.Cards(GameZoneName::Hand).size()));
    }
}

TEST(Hud, TheTimerShowsTheLastSecondsOfADecision) {
    struct Case {
        float Remaining, Allowed;
        bool IsShown;
    };
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The last 30 of a turn, which has at least 60, and the last 10 of an answer.
    for (auto [remaining, allowed, isShown] :
         {Case{45, 75, false}, {29, 60, true}, {29, 59, false}, {0, 75, false}, {5, 0, true}, {9, 20, true}}) {
        // 45 of 75 is too early, and 29 of 60 lies within the last 30. With 59 allowed it counts
        // as an answer, whose limit is 10, so 29 stays hidden while 9 of 20 shows. Nothing
        // remaining shows no clock, but 5 with nothing allowed does.
        table.Hud().SetTurnTimeLength(Player, remaining, allowed);
        table.Run(0.1);
        EXPECT_EQ(static_cast<bool>(table.Find("_myInfoPanel/_endTurnTimer")), isShown) << remaining << "/" << allowed;
    }
    table.Run(2);
    table.Hud().ShowPlayerTurnWidget();
    table.Look("HudTimer");
    // Times were set for the player alone. For a side without a running clock the answer is -1,
    // which sets it apart from a clock that has reached 0.
    EXPECT_EQ(table.Hud().GetTurnTimingRemaining(Opponent), -1);

    // The last case left 9 seconds on the player's clock, and little more than two have passed
    // since, so the ticking must still be heard. The reset then has to silence it within two
    // seconds.
    auto ticks = [] { return SoundGroup::Find("PlaymatTimerQuorrin")->IsPlaying(); };
    EXPECT_TRUE(ticks());
    table.Hud().ResetTurnTimer(Player);
    EXPECT_TRUE(table.Until([&] { return !ticks(); }, 2));
}

TEST(Hud, WhatCoversTheClockShowsWhenTimeIsShort) {
    HudTable table;
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.UntilAsked());
    // Expects the warning to come within the given wait, to name the seconds, and to go again
    // within three. The assertion inside leaves only this lambda, so the test goes on after a
    // failure here.
    auto expectTold = [&](int seconds, double wait) {
        ASSERT_TRUE(table.See("_fadeOutPopupText", wait));
        EXPECT_EQ(table.TextOf("_fadeOutPopupText"), Localized("brisel.match.mulligan.warning.prompt", seconds));
        EXPECT_TRUE(table.Until([&] { return !table.Find("_fadeOutPopupText"); }, 3));
    };
    table.PressKey(Key::Escape);
    expectTold(15, 45);
    table.PressKey(Key::Escape);
    table.AreOthersPaused = false;
    ASSERT_TRUE(table.PlayToTurn(1));

    table.AreOthersPaused = true;
    table.PressKey(Key::Escape);
    // At 31 seconds the limit of 30 is one second away. For the opponent's clock nothing may be
    // said in the two seconds that follow, while the same values for the player must bring the
    // warning.
    table.Hud().SetTurnTimeLength(Opponent, 31, 75);
    EXPECT_FALSE(table.See("_fadeOutPopupText", 2));
    table.Hud().SetTurnTimeLength(Player, 31, 75);
    expectTold(30, 2);
}

TEST(Hud, BetweenPeopleTheClockRunsOut) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    table.AreOthersPaused = true;
    table.PointAt(table.OnScreen(*table.Board().Decks->DeckMeshRenderer[Player]) + Vector2(0, 45));
    table.Run(1);
    table.TakePicture("HudDeck");
    table.PointAway();

    // The clock stays hidden until the last 30 seconds, so its appearance and the remaining time
    // must agree to half a second. From there, 45 seconds are enough for the turn to end without a
    // press.
    ASSERT_TRUE(table.See("_myInfoPanel/_endTurnTimer", 50));
    EXPECT_NEAR(table.Hud().GetTurnTimingRemaining(Player), 30, 0.5);
    EXPECT_TRUE(table.Until([&] { return !table.Board().IsLocalPlayersTurn(); }, 45));
    EXPECT_FALSE(table.Find("_myInfoPanel/_endTurnTimer"));
    table.Run(1);
    EXPECT_EQ(table.TextOf("_endTurn/_button"),
              Localized(table.IsPhone() ? "hud.opponentsTurn.touch" : "hud.opponentsTurn"));
}

TEST(Hud, ALostOpponentIsMarked) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    // Paused before the pass, the opponent stays in the turn and does not hand it back while the
    // mark for the lost connection is awaited.
    table.AreOthersPaused = true;
    table.Pass();
    ASSERT_TRUE(table.UntilShown());
    table.Opponent().IsConnected = false;
    ASSERT_TRUE(table.See("_urInfoPanel/_reconnectUi"));
    EXPECT_EQ(table.TextOf("_urInfoPanel/_reconnectUi"), "Ben is reconnecting…");
    table.Run(0.5);
    table.TakePicture("HudOpponentAway");
}

TEST(Hud, TheDeckCountStepsBackFromTheCardThatIsLookedAt) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // On phones, it lies above the end of a full hand.
    while (table.IsPhone() && table.Cards(GameZoneName::Hand).size() < 10)
        table.Give("three_candles");
    table.Run(1);
    // The count is faded and not removed, so the same group can be watched throughout. Comparing
    // with exactly 0 and 1 demands that each fade reaches its end.
    CanvasGroup& count = *table.Find("_myInfoPanel/_deckBtn")->GetComponent<CanvasGroup>();
    table.PointAt(table.OnScreen(*table.Cards(GameZoneName::Hand).back()));
    EXPECT_TRUE(table.Until([&] { return count.Alpha() == 0; }, 2));
    table.Run(1.2);
    table.TakePicture("HudPreview");
    table.PointAway();
    EXPECT_TRUE(table.Until([&] { return count.Alpha() == 1; }, 2));
}

TEST(Hud, WithDoubleTapOnePressOnlyRemindsOnPhones) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The setting for double taps is on in both halves of the test. On the desktop a single press
    // must end the turn all the same; on a phone it brings just the reminder.
    Device::SetPlatform(PlatformKind::Desktop);
    SettingsManager::Instance()->DoubleTapToEndTurn().SetValue(true);
    table.Press("_endTurn/_button");
    EXPECT_TRUE(table.Until([&] { return !table.Board().IsLocalPlayersTurn(); }));
    ASSERT_TRUE(table.Until([&] { return table.Board().IsLocalPlayersTurn(); }));

    Device::SetPlatform(PlatformKind::Mobile);
    table.Press("_endTurn/_button");
    EXPECT_TRUE(table.See("_fadeOutPopupText"));
    EXPECT_TRUE(table.Board().IsLocalPlayersTurn());

    table.Press("_endTurn/_button");
    // No time is run between these two presses, so they form the double tap. The single press
    // before them left the turn with the player.
    table.PressAt(table.Find("_endTurn/_button"));
    EXPECT_TRUE(table.Until([&] { return !table.Board().IsLocalPlayersTurn(); }));
}

TEST(Hud, HurryingTheOpponentEndsNoTurnThatHasJustBegun) {
    for (double rhythm : {0.2, 0.5}) {
        HudTable table;
        ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
        const Ref<SceneObject> button = table.Find("_endTurn/_button");
        // Presses, waits for one beat and tells whether it is the player's turn by then. The loops
        // below use it both as action and as condition, so the pressing never stops while the turn
        // goes over and comes back.
        auto press = [&] {
            table.PressAt(button);
            table.Run(rhythm);
            return table.Board().IsLocalPlayersTurn();
        };
        table.Press(button);
        ASSERT_TRUE(table.Until([&] { return !press(); }));
        ASSERT_TRUE(table.Until(press));
        while (!BoardPlayer::Input().CanLocalPlayerTakeAction())
            ASSERT_TRUE(press()) << rhythm;
        // The same rhythm goes on for about a second after the player may act: four presses at 0.2
        // and one at 0.5. None of them may end the new turn.
        for (double seconds = rhythm; seconds < 1; seconds += rhythm)
            EXPECT_TRUE(press()) << rhythm;
        // Whoever stops for a moment means it.
        table.Run(0.7 - rhythm);
        // The last press has already waited for one beat, so the pause before this line adds up to
        // 0.7 seconds for either rhythm. After it, the first or the second press must end the
        // turn.
        EXPECT_FALSE(press() && press()) << rhythm;
    }
}

TEST(Hud, WithoutAConnectionTheOpeningHandsTimeGoesOnUnmarked) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true, .MatchType = MatchType::Multi}) && table.UntilAsked() &&
                table.See("MulliganWin"));
    table.Run(1);
    GameNetworkManager::Instance()->ForceClientDisconnect = true;
    EXPECT_TRUE(table.See("QuorrinValue", 90));
    // Shows that the connection is still broken at this point. The icon is therefore missing
    // because it is withheld, not because the trouble is over.
    EXPECT_TRUE(GameNetworkManager::Instance()->IsHavingConnectionIssues());
    EXPECT_FALSE(table.Find("ConnectionIssueIcon"));
    GameNetworkManager::Instance()->ForceClientDisconnect = false;
}

TEST(Hud, ABrokenConnectionIsMarkedUntilItIsBack) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    EXPECT_FALSE(table.Find("ConnectionIssueIcon"));
    // Both buttons are fetched before the cut, so the same objects are compared before, during and
    // after it. The opponent's mark must not become usable just because the player's button is
    // blocked.
    const Ref<Button> endTurn = table.Hud().EndTurnButton;
    const Ref<Button> opponentsMark = table.Find("OpponentEndTurnButton")->GetComponent<Button>();
    EXPECT_TRUE(endTurn->IsInteractable());
    table.CutConnection();
    EXPECT_TRUE(table.Find("ConnectionIssueIcon"));
    EXPECT_FALSE(endTurn->IsInteractable());
    EXPECT_FALSE(opponentsMark->IsInteractable()) << "It is still the player's turn.";
    ASSERT_TRUE(table.UntilAsked());
    EXPECT_FALSE(table.Find("ConnectionIssueIcon"));
    EXPECT_TRUE(endTurn->IsInteractable());
}

TEST(Hud, ManaOfTwoDigitsIsReadableOnPhones) {
    HudTable table({.IsPhone = true, .IsTester = true});
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // With the maximum and the current value at 10, both numbers have two digits on both sides,
    // which is the widest case this test sets.
    for (HudTable::Side side : {Player, Opponent}) {
        table.Avatar(side).SetMaxAP(10);
        table.Avatar(side).SetAP(10);
    }
    table.Look("HudMana");
}
