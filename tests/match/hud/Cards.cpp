/*
 * Tests what the HUD and menus tell about cards: the explaining boxes beside them, the tooltips of
 * lanes, the card list, and how cards in play follow what happens to them. Text and row order are
 * checked on client cards built straight from the configuration, without a match. Placement,
 * drawing order and timing are checked at a running table, where a test begins a match, plays to a
 * turn, puts cards down, points at one and waits until the boxes are fully visible. Pointer and
 * boxes keep their state between steps, so several tests move the pointer away before they aim it
 * again.
 */
#include <gmock/gmock.h>

#include "base/Format.h"
#include "base/Lists.h"
#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "cards/hangers/MenuCardHangersManager.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "match/hud/picker/CardListRows.h"
#include "tests/match/hud/HudTable.h"
#include "tests/support/app/ScreenSizes.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/DrawOrder.h"

using enum PlayerControllerType;

namespace {

// Looks the definition up in the loaded configuration, so a TestGame or HudTable has to exist
// first. The uid matters where a test tells equal cards apart; otherwise 0 will do.
Ptr<ClientCard> CardNamed(const std::string& name, int32_t uid = 0) {
    auto card = Make<ClientCard>(GameManager::Instance().Config->FindCardByUniqueName(name));
    card->NetUid = CardNetUid(uid);
    return card;
}

// Joins the titles in the order of the boxes, each ended by "; ", so that one comparison covers
// which boxes there are, their order and their merging. Two equal ones read "Whetstone X2; ". The
// titles are localised, so tests that compare them with English words switch the language first.
std::string TitlesOf(const ClientCard& card) {
    std::string titles;
    for (const HangerDisplayData& hanger : HangerTexts::ForCardInMatch(card, *card.BaseCard, nullptr))
        titles += hanger.LocalizedTitle + (hanger.Multiplier > 1 ? Format(" X{0}; ", hanger.Multiplier) : "; ");
    return titles;
}

std::string TextOn(const Card3D& card, CardVisualElement element) {
    return card.CardUI->FindCardVisualElement(element)->Text->Text();
}

// Judges by the first set of boxes found, and asks for an alpha of exactly 1, so boxes that are
// still fading in do not count. Tests pass it to Until as the condition to wait for.
bool HangersShow() {
    std::vector<Ref<CardHangers>> open = SceneObject::FindAll<CardHangers>();
    return !open.empty() && open[0]->GetComponent<CanvasGroup>()->Alpha() == 1;
}

}  // namespace

TEST(Hangers, EachThingIsExplainedOnce) {
    TestGame game;
    game.SpeakEnglish();
    Ptr<ClientCard> ram = CardNamed("kettle_ram");
    ram->SetAttribute(AttributeType::Ward, 1);
    ram->SetAttribute(AttributeType::Breakthrough, 1);
    ClientEnchantment gift{.HangerData = {"card.whetstone.name", "card.withering.text"}};
    gift.AdditionalCreatureSubtypes = {CardSubtype::Dragon, CardSubtype::Spirit};
    // The ram has Ward as an attribute already. The enchantment brings it a second time, yet one
    // box has to do for both.
    gift.MechanicEntries.emplace_back().MechanicType = UIGameMechanicTypes::Ward;
    gift.MechanicEntries[0].DisplayHanger = true;
    // The same enchantment twice: its own title is counted as X2, while Ward and the creature type
    // it adds still appear once. Charge is not set here and comes from the card's definition.
    ram->Enchantments = {gift, gift};
    EXPECT_EQ(TitlesOf(*ram), "Charge; Breakthrough; Ward; Creature Type; Whetstone X2; ");
}

TEST(Hangers, AShoutTellsItsNextLevels) {
    TestGame game;
    game.SpeakEnglish();
    Ptr<ClientCard> shout = CardNamed("storm_call");
    EXPECT_EQ(TitlesOf(*shout), "Level 2; Level 3; Shout; ");
    // The boxes of the higher levels stand first, so place 0 tells of level 2 and place 1 of level
    // 3.
    std::vector<HangerDisplayData> levels = HangerTexts::ForDefinition(*shout->BaseCard);
    EXPECT_EQ(levels.at(0).LocalizedDescription, "Deal 4 damage to a creature.");
    EXPECT_EQ(levels.at(1).LocalizedDescription, "Deal 5 damage to a creature.");
}

TEST(Hangers, ASilencedCreatureTellsNothingOfItsText) {
    TestGame game;
    game.SpeakEnglish();
    Ptr<ClientCard> smith = CardNamed("moonbitten_smith");
    // Makes sure that the title is there before silence takes it away; otherwise the comparison
    // below would prove less.
    EXPECT_NE(TitlesOf(*smith).find("Iron Wolf"), std::string::npos);
    smith->Silenced = true;
    // The creature type outlasts the silence, and a box for the silence itself joins it.
    EXPECT_EQ(TitlesOf(*smith), "Creature Type; Silence; ");
}

TEST(Hangers, EveryCardHasItsWords) {
    TestGame game;
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        for (const HangerDisplayData& hanger : HangerTexts::ForDefinition(*card)) {
            const std::string& words = hanger.LocalizedDescription;
            // A bracket or brace left in the words means that a placeholder was not filled in, and
            // a break at the end would leave an empty line in the box.
            EXPECT_TRUE(words.find_first_of("[{") == std::string::npos && !words.ends_with("<br>")) << words;
        }
    }
}

TEST(Hangers, TheMenusShowThemBesideACard) {
    TestGame game;
    // An empty object under the screen serves as the card's place, because the manager needs just
    // a card id and a rectangle to stand beside.
    Ref<SceneObject> beside = SceneObject::Make("Card", game.Find("Screen").Get());
    MenuCardHangersManager::Instance()->ShowCardHangers(CardNamed("lamp_song")->CardId,
                                                        Rectangle::Of(beside->Transform()), {.IsInstant = true});
    EXPECT_TRUE(game.Until(HangersShow, 0.5));
    game.Look("HangersInMenu");
    const Rect card = ScreenRects::Of(Rectangle::Of(beside->Transform()));
    const Rect boxes = *SceneObject::FindAll<CardHangers>()[0]->CoveredArea();
    // The boxes line up with the card at the edge with the larger y, give or take 1.
    EXPECT_NEAR(boxes.Max().y, card.Max().y, 1);
}

TEST(Hangers, ACardWithoutTermsHasNone) {
    TestGame game;
    const auto& cards = GameManager::Instance().GetCollectionCardList();
    // The iterator points into `cards`, so that list has to live until the card has been made from
    // it. Any card whose definition yields no boxes will do.
    const auto plain =
        std::ranges::find_if(cards, [](const auto& card) { return HangerTexts::ForDefinition(*card).empty(); });
    // Has to stop the test here, since the end iterator must not be dereferenced below.
    ASSERT_NE(plain, cards.end());
    Rectangle& screen = Rectangle::Of(game.Find("Screen")->Transform());
    MenuCardHangersManager::Instance()->ShowCardHangers(Make<ClientCard>(*plain)->CardId, screen, {.IsInstant = true});
    game.Run(0.5);
    // The component exists even with nothing to tell, so place 0 can be read; it is the covered
    // area that is empty.
    EXPECT_FALSE(SceneObject::FindAll<CardHangers>()[0]->CoveredArea());
}

TEST(Hangers, TellWhatHasChangedACreature) {
    HudTable table;
    table.SpeakEnglish();
    ASSERT_TRUE(table.Begin({.Scenario = "kettle_games"}) && table.PlayToTurn(1));
    // Beside another one, Tug of War counts twice.
    table.Put("moss_pup");
    // The first pup is there for company. All changes are aimed at this second one, and its boxes
    // are the ones compared.
    const Ref<Card3D> pup = table.Put("moss_pup");
    for (const char* change : {"topsy_turvy", "made_ordinary", "kindle", "tug_of_war"})
        table.Play(change, pup);
    EXPECT_EQ(TitlesOf(*pup->ClientCard), "Topsy-Turvy; Made Ordinary; Battlefield; Kindle; Tug of War X2; ");
}

TEST(Hangers, TellWhatAPlayerWasPromised) {
    HudTable table;
    table.SpeakEnglish();
    ASSERT_TRUE(table.Begin({.Scenario = "kettle_games"}) && table.PlayToTurn(1));
    table.Play("bell_founder");
    table.Play("bell_founder");
    // What a player was promised hangs on the card of the portrait, so it is read in the same way
    // as a creature's boxes. Two bell founders make one box with X2.
    const Ref<Card3D> portrait = table.Board().FindAvatar(Player);
    EXPECT_EQ(TitlesOf(*portrait->ClientCard), "Bell Founder X2; ");
    table.UntilAsked();
    table.PointAt(table.OnScreen(*portrait));
    EXPECT_TRUE(table.Until(HangersShow));
    table.Look("HangersOfAPlayer");
}

TEST(Hangers, NameTheCreatureThatABirdCatcherHolds) {
    HudTable table;
    table.SpeakEnglish();
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone"}) && table.PlayToTurn(1));
    // The catcher is played through BoardPlayer directly, which skips the mana that HudTable::Play
    // would provide.
    table.SetAttribute(Player, AttributeType::Mana, 12);
    const Ref<Card3D> pup = table.Put("moss_pup", Opponent);
    BoardPlayer player(table);
    player.Play(table.Give("bird_catcher"));
    // The creature is chosen after the card has been played, not by aiming the card at it.
    player.Pick(pup);
    player.UntilAsked();
    // The pup lies on the opponent's side, so the first creature here is the catcher.
    const Ref<Card3D> catcher = table.Cards(GameZoneName::CreatureBoard).at(0);
    const auto words = HangerTexts::ForCardInMatch(*catcher->ClientCard, *catcher->ClientCard->BaseCard, nullptr);
    // The box about the held creature comes last.
    EXPECT_THAT(words.back().LocalizedDescription, testing::HasSubstr("Moss Pup"));
    table.PointAway();
    table.Run(0.1);
    table.PointAt(table.OnScreen(*catcher));
    EXPECT_TRUE(table.Until(HangersShow));
    table.Look("HangersOfCatcher");
    table.PointAway();

    // He triggers what frees the creature.
    table.Play("barrow_king");
    // Once the creature is free, the box that named it has to go as well.
    EXPECT_EQ(TitlesOf(*catcher->ClientCard).find("Bird Catcher"), std::string::npos);
}

TEST(Hangers, ManyLongOnesFitASmallPhone) {
    HudTable table({.IsPhone = true, .IsTester = true, .Size = SizeNamed("SmallPhone").Size});
    LocalizationManager::SetLanguage(LocalizedLanguage::fr_FR);
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    Ref<Card3D> smith = table.Put("moonbitten_smith", Player, 1);
    table.Play("militia_spear", smith);
    table.UntilAsked();
    table.PointAt(table.OnScreen(*smith));
    ASSERT_TRUE(table.Until(HangersShow));
    table.Look("HangersOnSmallPhone");
    const Ref<CardHangers> column = SceneObject::FindAll<CardHangers>()[0];
    // The boxes are the column's children in order, so a place is a child index. The area is
    // worked out anew at each call.
    auto box = [&](int place) { return ScreenRects::Of(Rectangle::Of(column->Object().Child(place)->Transform())); };
    // Without a gap, the lower y of the first box meets the upper y of the second.
    EXPECT_NEAR(box(0).y, box(1).Max().y, 1) << "More than six stand close together.";
    // The area around all boxes together is what has to fit, so one box that sticks out is enough
    // to fail.
    const Rect boxes = *column->CoveredArea();
    EXPECT_GE(boxes.y, 0);
    EXPECT_LE(boxes.Max().y, Screen::Height());
    EXPECT_LE(boxes.Max().x, Screen::Width());
}

TEST(Hangers, TheyStandOnTheFarSideOfACreature) {
    HudTable table;
    if (table.IsPhone())
        GTEST_SKIP() << "There only the other side has room for them.";
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The creature stands in a different lane each time, so that a fixed side for the boxes could
    // not pass both rounds.
    for (int lane : {0, 1}) {
        Ref<Card3D> smith = table.Put("moonbitten_smith", Player, lane);
        table.Play("militia_spear", smith);
        table.UntilAsked();
        // The pointer rests on what it has aimed at, which is not enlarged before it moves.
        table.PointAway();
        table.Run(0.1);
        table.PointAt(table.OnScreen(*smith));
        // Half a second is too short for the boxes: they wait while the pointer rests, so they
        // must not show yet, but have to come soon after.
        table.Run(0.5);
        EXPECT_FALSE(HangersShow());
        ASSERT_TRUE(table.Until(HangersShow));
        table.Look("HudHangers" + std::to_string(lane));
        EXPECT_TRUE(table.Find("SourceCardImageContainer"));
        const float boxes = SceneObject::FindAll<CardHangers>()[0]->CoveredArea()->Centre().x;
        const float enlarged = table.OnScreen(*table.Board().InspectionCard->GetComponent<Card3D>()).x;
        const float creature = table.OnScreen(*smith).x;
        // Both comparisons must agree, so the enlarged card stands between creature and boxes.
        // With the creature at 300 and the card at 600, boxes at 900 pass; with the creature at
        // 900, they have to lie below 600.
        EXPECT_EQ(boxes > enlarged, enlarged > creature) << lane;
        table.PointAway();
        // The next round begins by expecting no boxes, so those of this lane have to be gone
        // first.
        EXPECT_TRUE(table.Until(std::not_fn(HangersShow)));
    }
}

TEST(Hangers, TheyDoNotCoverWhoseTurnItIs) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    table.PointAt(table.OnScreen(*table.Put("moonbitten_smith")));
    ASSERT_TRUE(table.Until(HangersShow));
    // The banner comes after the boxes are up, so it has to pass in front of something already
    // shown.
    HudTable::Hud().ShowPlayerTurnWidget();
    // A smaller place is drawn earlier and so lies further back.
    EXPECT_LT(DrawOrder::PlaceOf(SceneObject::FindAll<CardHangers>()[0]->Object(), nullptr),
              DrawOrder::PlaceOf(*table.Find("TurnBanner"), nullptr));
}

TEST(Lanes, TellTheirRulesAtTheirSigns) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // The sign stands in the world of the board, so its position goes through the board's camera
    // to become a point on the screen.
    table.PointAt(Vector2(HudTable::Board().InputCamera->WorldToScreen(
        HudTable::Board().LaneTypes.GetLaneIconPosition(ClientGameZonePosition::Right, IconPositionType::Default))));
    table.Run(1.2);
    table.Look("HudLane");
    EXPECT_NE(table.TextOf("laneTooltip/_description"), "");
}

TEST(Lanes, ShowTheirNewPictureThoughTheOldOneWasStillLoading) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    const Vector2 sign(HudTable::Board().InputCamera->WorldToScreen(
        HudTable::Board().LaneTypes.GetLaneIconPosition(ClientGameZonePosition::Right, IconPositionType::Default)));
    table.PointAt(sign);
    // Goes on as soon as the tooltip exists, without waiting for its picture, so that the lane can
    // change while that one may still be loading.
    ASSERT_TRUE(table.Until([&] { return static_cast<bool>(table.Find("laneTooltip")); }));
    HudTable::Board().LaneTypes.SetCardLaneTypeIcon(CardLaneType::Library, CardLaneType::None,
                                                    ClientGameZonePosition::Right, WeatherStart::AtOnce);
    // The lane was changed on the board alone, so the HUD is told to take its tooltips from it
    // again.
    HudTable::Hud().SetCardLaneTooltips();
    table.Run(1);
    // Leaves the sign and comes back, so that the tooltip is opened afresh. Had the old picture
    // arrived late and won, the name below would differ.
    table.PointAway();
    table.PointAt(sign);
    table.Run(1);
    EXPECT_EQ(table.Find("laneTooltip/_icon")->GetComponent<Image>()->Sprite()->Name(), "library");
}

TEST(CardList, OnlyEqualCardsShareARowAndUsableOnesComeFirst) {
    TestGame game;
    std::vector cards{CardNamed("ridge_boar", 1), CardNamed("kettle_ram", 2), CardNamed("kettle_ram", 3),
                      CardNamed("kettle_ram", 4), CardNamed("coal_scrapper", 5)};
    // Card 4 now differs from the rams 2 and 3, so it needs a row of its own.
    cards[3]->SetAttribute(AttributeType::Attack, 9);
    auto rowsOf = [&](CardListPicker::Options options) {
        std::string rows;
        // Writes count, "x", the uid of the card that stands for the row, and "-" if it cannot be
        // used: "2x2" is two cards led by card 2.
        for (const auto& row : CardListRows::Build(cards, options))
            rows += Format("{0}x{1}{2} ", row.Count, row.ClientCard->NetUid.Id, row.Usable ? "" : "-");
        return rows;
    };
    EXPECT_EQ(rowsOf({}), "1x5 2x2 1x4 1x1 ");
    // Card 3 may be used but its equal, card 2, may not, so the shared row splits. Usable rows
    // come first, and within both groups the order from above is kept.
    EXPECT_EQ(rowsOf({.UsableCardIds = std::vector{1, 3}}), "1x3 1x1 1x5- 1x2- 1x4- ");
}

TEST(CardList, NamesStandAsReadersOfTheLanguageExpect) {
    TestGame game;
    LocalizationManager::SetLanguage(LocalizedLanguage::fr_FR);
    // The language loads in the background, and rows sorted before it is there would follow other
    // names.
    ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
    std::vector<std::string> names;
    // Handed over in the opposite order to the expected one, so a list left unsorted fails.
    for (const auto& row : CardListRows::Build({CardNamed("three_candles"), CardNamed("marsh_lightning")}, {}))
        names.push_back(row.ClientCard->BaseCard->ResourceId.UniqueName);
    EXPECT_EQ(names, (std::vector<std::string>{"marsh_lightning", "three_candles"}));
}

TEST(CardList, ThePileGrowsWhileItIsOpenAndACardIsPickedFromIt) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // Opened while nothing has died yet, so the text for an empty pile shows. The list stays open
    // while the cards below die.
    table.Press("_myInfoPanel/Pile");
    EXPECT_TRUE(table.See("_emptyText"));
    for (const char* name : {"kettle_ram", "kettle_ram", "forge_song"})
        table.Kill(table.Put(name));
    // Three cards have died, but the two rams are equal and share a row.
    ASSERT_EQ(table.Find("CardListPicker/content")->ChildCount(), 2);
    EXPECT_EQ(table.TextOf("_countContainer"), "2");
    table.PointAt(table.Find("CardListPicker/First"));
    // Looked up anew at each call, because the preview card appears only some time after the
    // pointer has come to rest.
    auto preview = [&] { return table.Find("_previewCardRoot")->GetComponentInChildren<Card3D>(); };
    ASSERT_TRUE(table.Until([&] { return static_cast<bool>(preview()); }));
    EXPECT_FALSE(preview()->CardUI->Art.IsLoading()) << "its picture loads while the pointer rests";
    ASSERT_TRUE(table.Until(HangersShow));
    table.Look("HudPile");
    table.PointAway();
    // Closed before the next card is played, since the choice it offers opens under the same name
    // and could not be told from this list.
    table.Press("CardListPicker/_closeButton");

    table.Play("dig_up");
    ASSERT_TRUE(table.See("CardListPicker"));
    table.Run(0.1);
    // Nothing is chosen yet, so there is nothing to confirm; the button comes with the press on a
    // row.
    EXPECT_FALSE(table.Find("CardListPicker/_confirmButton"));
    table.Press(table.Find("CardListPicker/content")->Child(0));
    table.Look("HudPick");
    table.Press("CardListPicker/_confirmButton");
    ASSERT_TRUE(table.UntilShown());
    EXPECT_FALSE(table.Find("CardListPicker"));
    // The chosen card joins the hand at its end.
    EXPECT_EQ(table.Cards(GameZoneName::Hand).back()->ClientCard->BaseCard->ResourceId.UniqueName, "kettle_ram");
}

TEST(CardList, TheBoxesAboutItsCardsLieInFrontAndGoBackWithIt) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    HudTable::Hud().SetCardListPickerData({CardNamed("moonbitten_smith")}, CardListPickerType::MyGraveyard);
    HudTable::Hud().SetCardListPickerActive(true);
    ASSERT_TRUE(table.See("CardListPicker/First"));
    table.PointAt(table.Find("CardListPicker/First"));
    ASSERT_TRUE(table.Until(HangersShow));
    // The counterpart of the check against the turn banner: a larger place is drawn later and so
    // lies in front.
    auto areBoxesInFrontOf = [&](const char* name) {
        return DrawOrder::PlaceOf(SceneObject::FindAll<CardHangers>()[0]->Object(), nullptr) >
               DrawOrder::PlaceOf(*table.Find(name), nullptr);
    };
    EXPECT_TRUE(areBoxesInFrontOf("CardListPicker"));
    // The boxes were raised for the list. Closing it has to put them back, or they would cover the
    // turn banner in the second half of the test.
    HudTable::Hud().HideAndCleanupCardListPicker();
    table.PointAt(table.OnScreen(*table.Put("moonbitten_smith", Opponent, 1)));
    ASSERT_TRUE(table.Until(HangersShow));
    HudTable::Hud().ShowPlayerTurnWidget();
    EXPECT_FALSE(areBoxesInFrontOf("TurnBanner"));
}

TEST(CardList, TheBoxesBesideItsCardLeaveItFreeOnASmallPhone) {
    HudTable table(SizeNamed("SmallPhone").Options());
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    HudTable::Hud().SetCardListPickerData({CardNamed("moonbitten_smith")}, CardListPickerType::MyGraveyard);
    HudTable::Hud().SetCardListPickerActive(true);
    ASSERT_TRUE(table.See("CardListPicker/First"));
    table.PointAt(table.Find("CardListPicker/First"));
    ASSERT_TRUE(table.Until(HangersShow));
    // Compares left edges: the boxes have to begin further right than the preview card does.
    EXPECT_GT(SceneObject::FindAll<CardHangers>()[0]->CoveredArea()->x,
              ScreenRects::Of(Rectangle::Of(table.Find("_previewCardRectTransform")->Transform())).x);
}

TEST(CardList, EachPileBeginsWithItsFirstRow) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // A whole set of cards makes a pile long enough to scroll.
    std::vector<Ptr<ClientCard>> pile;
    for (const Ptr<Card>& card : GameManager::Instance().Config->CardCollection.front()->Cards)
        pile.push_back(Make<ClientCard>(card));
    for (auto type : {CardListPickerType::MyGraveyard, CardListPickerType::OtherGraveyard}) {
        table.Hud().SetCardListPickerData(pile, type);
        table.Hud().SetCardListPickerActive(true);
        table.Run(0.5);
        auto rows = table.Find("CardListPicker")->GetComponentInChildren<ScrollView>();
        // A vertical position of 1 is the top of the list.
        EXPECT_EQ(rows->VerticalPosition(), 1);
        // Leaves the list scrolled down, so that the second pile would open at 0.2 if the position
        // were carried over.
        rows->SetVerticalPosition(0.2f);
        table.Hud().SetCardListPickerActive(false);
    }
}

TEST(CardsInPlay, AShoutRaisesItsCopyInTheHand) {
    HudTable table;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    // Play gives itself another storm_call, so this one stays in the hand and can be watched.
    Ref<Card3D> copy = table.Give("storm_call");
    Ref<Card3D> oak = table.Put("iron_oak", PlayerControllerType::Opponent);
    const std::string firstText = TextOn(*copy, CardVisualElement::ShortDescription);

    table.Play("storm_call", oak);
    EXPECT_TRUE(TextOn(*copy, CardVisualElement::ShortSupportBanner).ends_with("2"));
    EXPECT_NE(TextOn(*copy, CardVisualElement::ShortDescription), firstText);
}

TEST(CardsInPlay, TheTargetOfAnActionIsEnlargedWithWhatBecameOfIt) {
    HudTable table;
    // A finger leaves the card when it has aimed.
    if (table.IsPhone())
        return;
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}) && table.PlayToTurn(1));
    Ref<Card3D> oak = table.Put("iron_oak", PlayerControllerType::Opponent);
    // Noted before the shout is played, because the client card changes with the damage.
    const int32_t health = oak->ClientCard->CurrentHealth;
    table.Play("storm_call", oak);
    // Nothing points at the oak again: the mouse still rests where the shout was aimed.
    auto isEnlarged = [&] { return table.Board().InspectionCard->IsActive(); };
    ASSERT_TRUE(table.Until(isEnlarged));
    // The enlarged card has to show the health after the 3 damage of the first level, not the one
    // it had when it was aimed at.
    EXPECT_EQ(TextOn(*table.Board().InspectionCard->GetComponent<Card3D>(), CardVisualElement::Defense),
              std::to_string(health - 3));
}

TEST(CardsInPlay, TheBoxesBesideACardOrPlayerFollowWhatBecomesOfThem) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    // A creature that has boxes of its own, and a portrait that starts with none.
    for (const Ref<Card3D>& card : {table.Put("moonbitten_smith"), table.Board().FindAvatar(Player)}) {
        table.PointAway();
        table.Run(0.1);
        table.PointAt(table.OnScreen(*card));
        ASSERT_TRUE(table.Until(HangersShow));
        // Changes the client's card directly, without the server. The refresh below is what
        // carries the change to the boxes, while the pointer stays where it is.
        card->ClientCard->Enchantments.push_back({.HangerData = {"card.whetstone.name", "card.withering.text"}});
        card->RefreshAllVisuals(&table.Board());
        const auto& shown = SceneObject::FindAll<CardHangers>()[0]->Shown();
        ASSERT_FALSE(shown.empty());
        EXPECT_EQ(shown.back().LocalizedTitle, Localized("card.whetstone.name"));
        // Whoever had no box yet gets the first one after a moment.
        EXPECT_TRUE(table.Until(HangersShow, 1.5));
    }
}

TEST(CardsInPlay, TheBoxesBesideACreatureDropAnItemThatIsStolen) {
    HudTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    const Ref<Card3D> thief = table.Put("cat_burglar"), toad = table.Put("ferry_toad");
    table.Play("lantern_shield", toad);
    table.PointAway();
    table.Run(0.1);
    table.PointAt(table.OnScreen(*toad));
    ASSERT_TRUE(table.Until(HangersShow));
    const Ref<CardHangers> boxes = SceneObject::FindAll<CardHangers>()[0];
    // Looks among the boxes on display for one with the item's name, so the same question can be
    // asked before and after the theft.
    auto tellOfItem = [&] {
        return Lists::Find(boxes->Shown(), Localized("card.lantern_shield.name"), &HangerDisplayData::LocalizedTitle) !=
               nullptr;
    };
    ASSERT_TRUE(tellOfItem());

    // The theft is told as a server would tell it: an event opens, the action names the item and
    // its new bearer, and a footer closes the event.
    CcgRpc::HistoryQueue theft;
    theft.add_queue()->set_type(CcgRpc::EVENT_REPOSITION);
    CcgRpc::HistoryItem& gain = *theft.add_queue();
    gain.set_type(CcgRpc::ACTION_GAIN_ITEMS);
    gain.set_asset_hash(-1);
    CcgRpc::HistoryCard& shield = *gain.add_affected_cards_array();
    // The affected card is the shield itself; the thief appears only as its new owner.
    shield.set_card_net_uid(table.Board().Piles.ItemBoard.at(0)->NetUid.Id);
    shield.set_item_owner_net_uid(thief->NetUid().Id);
    theft.add_queue()->set_type(CcgRpc::EVENT_FOOTER);
    table.Tell(theft);
    ASSERT_TRUE(table.UntilShown());
    // First the board has to know the new bearer, then the boxes beside the old one have to
    // follow, though the pointer has not moved.
    EXPECT_EQ(table.Board().Piles.ItemBoard.at(0)->ItemTarget, thief->NetUid());
    EXPECT_FALSE(tellOfItem());
}
