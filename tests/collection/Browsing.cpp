/*
 * Browses the card collection as a player does, by presses, mouse moves, touches and typed
 * searches, and reads the result back from the grid, tabs, filters and previews in the scene.
 * Tests that use Library act on the grid at once; those that watch the collection load start from
 * a TestGame and press _collectionBtn themselves. Some tests place a single template or component
 * in the scene and drive it directly. Since answers and pictures can arrive later, many checks
 * first let frames pass with Step, Run or Until.
 */
#include <set>
#include <tuple>

#include "base/Lists.h"
#include "cards/Card3D.h"
#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "cards/text/CardTextTags.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/cards/CardBacks.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/ShowCardOnHover.h"
#include "collection/grid/FilterTabsController.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "tests/collection/Library.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

using Names = std::vector<std::string>;

// Going on past the end of the first tab enters the next one, and going back from there must land
// on the last page of the first tab, not on its first.
TEST(Browsing, PagesLeadAcrossTabsAndBackOntoALastPage) {
    Library game;
    game.Look("Collection");
    Names first = game.NamesOnPage(), last;
    EXPECT_EQ(Names(first.begin(), first.begin() + 3), game.ByName({"coal_scrapper", "iron_ladle", "spark_piglet"}));
    EXPECT_FALSE(game.Find("ButtonPreviousPage"));

    while (game.Tabs().CurrentTabIndex() == 0) {
        // Stored before each press, so when the tab changes this still holds the last page of tab
        // 0.
        last = game.NamesOnPage();
        ASSERT_TRUE(game.Press("ButtonNextPage"));
    }
    // The first tab needs more than one page, or else going back could not tell its last page from
    // its first.
    EXPECT_NE(last, first);
    EXPECT_TRUE(game.Find("ButtonPreviousPage"));
    // Turning by {0, 1} goes back a page; {0, -1} goes on.
    game.Turn(game.Page()[0], {0, 1});
    game.Step();
    EXPECT_EQ(game.NamesOnPage(), last);

    // Leaves a filter behind on purpose, so that the next visit has something to forget.
    game.Choose("MagicaCostFilter", "Cost2");
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Reach("MainMenu"));
    game.Enter();
    EXPECT_EQ(game.NamesOnPage(), first) << "A new visit begins on the first page, without filters.";
}

// Sorting is spread over frames, and switching the window off in the middle makes it start again.
// The number of card types serves as the measure for how many frames are too few or enough.
TEST(Browsing, CardsAreSortedOverManyFramesAndAnewAfterABreak) {
    TestGame game;
    game.Press("_collectionBtn");
    ASSERT_TRUE(game.See("CollectionPane"));
    auto collection = game.Find("CollectionPane")->GetComponent<MainMenuCardCollection>();
    const size_t cards = game.Services().Inventory->InventoryDescription()->cardTypes.size();
    size_t frames = 0;
    // Steps until the collection is ready or the given number of frames is used up, which keeps a
    // collection that does not get ready from hanging the test. The count starts at 0 in each
    // call, so afterwards it tells of the last call alone.
    auto sort = [&](size_t most) {
        for (frames = 0; !collection->IsReady() && frames < most; frames++)
            game.Step();
    };
    sort(cards / 10);
    EXPECT_FALSE(collection->IsReady());

    const Ref<SceneObject> window = &SceneObject::FindAll<CollectionDeckBuilderWindow>().at(0)->Object();
    window->SetActive(false);
    window->SetActive(true);
    sort(2 * cards);
    // Counts just the frames since the break. With 200 card types, for example, that must be at
    // least 20, which were not enough before, plus one for each of the TabCount tabs.
    EXPECT_GE(frames, cards / 10 + CollectionColorTabs::TabCount);
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    const Names page = Library::NamesOnPage();
    EXPECT_EQ(Names(page.begin(), page.begin() + 3), Library::ByName({"coal_scrapper", "iron_ladle", "spark_piglet"}));
}

TEST(Browsing, ThePurseIsInSightAlsoBesideAnOpenDeck) {
    for (const char* size : {"Desktop", "Phone"}) {
        Library game(SizeNamed(size).Options());
        game.Open(game.KettleCharge());
        // The first entry names std::pair and thereby fixes the type of the list; that is why the
        // other two can be plain braces.
        for (auto [container, amount] :
             {std::pair("_goldContainer", "1000"), {"_gemsContainer", "1200"}, {"_ticketsContainer", "3"}})
            EXPECT_EQ(game.TextOf(std::string("_currencyWidget/") + container + "/Number"), amount) << size;
    }
}

TEST(Browsing, ANewCardIsSeenForGoodOnceThePointerWasOnIt) {
    Library game;
    // Three regular copies and a premium one. The regular ones are not counted as new, so the
    // premium one and the festive card make the 2 that is expected below.
    game.Own("coal_scrapper", 3, 1);
    game.Own("festive_coal_scrapper", 1);
    // A phone shows the count on ColorTabs, a desktop on the Strength tab itself.
    const char* count = game.IsPhone() ? "ColorTabs/NewCount" : "Strength/NewCount";
    EXPECT_EQ(game.TextOf(count), "2");

    // The premium one stands before the festive one.
    const Names cards = game.NamesOnPage();
    const auto festive = std::ranges::find(cards, "festive_coal_scrapper");
    ASSERT_NE(festive, cards.end());
    // The widget just before the festive card is the premium one. This needs the festive card not
    // to be first on the page, as the index would otherwise fall below zero.
    game.MoveMouse(game.Page()[size_t(festive - cards.begin() - 1)]);
    EXPECT_EQ(game.TextOf(count), "1");
    EXPECT_EQ(game.FindAll("CardHolder/NewIndicator").size(), 1u);
    // Takes the pointer away from the cards, so that it does not mark the festive one as seen too.
    game.MoveMouse(Vector2{5, 5});
    game.Run(1);
    game.Look("NewCards");
    // What counts is the backend's account, which hears of it some time after the pointer was
    // there; hence the wait.
    EXPECT_TRUE(game.Until([&] {
        return Lists::ValueAt(game.Backend.AccountOf(game.Ouid).seenCards, game.IdOf("coal_scrapper")).premium;
    }));
}

// The mouse rests on the second place of the grid while nine pages pass beneath it. Each card that
// arrives there must glow in its own way without opening the explanations of its terms.
TEST(Browsing, ACardThatComesToLieUnderThePointerGlowsAsItsOwnKindDoes) {
    Library game;
    if (game.IsPhone())
        return;
    game.Press("SoulSightButton");
    game.MoveMouse(game.Page()[1]);
    std::set<bool> kinds;
    for (int page = 0; page < 9; page++) {
        const bool isLegendary =
            GameManager::Instance().GetCard(game.Page()[1]->GetCardId())->Rarity == CardRarity::Legendary;
        EXPECT_EQ(bool(game.Find("CardHolder/DeckCardGlowLegendary")), isLegendary);
        EXPECT_EQ(bool(game.Find("CardHolder/DeckCardGlow")), !isLegendary);
        kinds.insert(isLegendary);
        game.Turn(game.Page()[1], {0, -1});
        game.Run(1);
        // Having no CardHangers in the scene is fine as well; one that exists must not cover any
        // area yet.
        const auto terms = SceneObject::FindAll<CardHangers>();
        EXPECT_FALSE(!terms.empty() && terms[0]->CoveredArea()) << "explained before the pointer comes to it";
    }
    // Both a legendary and another card must have come by, otherwise one of the two glows was not
    // tried at all.
    EXPECT_EQ(kinds.size(), 2u);
}

TEST(Browsing, TheMenuCountsNewCardsWhenTheyCome) {
    TestGame game;
    // The counter is not found while there is nothing to count. That is read as 0, since std::stoi
    // would throw on a text without a number.
    auto count = [&] { return game.Find("_deckNewCardCount") ? std::stoi(game.TextOf("_deckNewCardCount")) : 0; };
    const int before = count();
    LocalServer::Possessions owned(game.Backend, game.Ouid);
    constexpr int New = 5;
    int given = 0;
    for (const auto& [card, type] : game.Services().Inventory->CardTypeLookup()) {
        // A card is new when the player has neither a regular nor a premium copy. At least five
        // such cards must exist, or the count expected below cannot be reached.
        if (type->numRegular + type->numPremium == 0 && given < New) {
            owned.AddCards(card, 1);
            given++;
        }
    }
    // The cards were given on the backend's side, so the client has to ask for them, and the
    // counter follows once the answer is there.
    game.Services().Inventory->Refresh();
    EXPECT_TRUE(game.Until([&] { return count() == before + New; }, 5));
}

TEST(Browsing, AChosenSetShowsItsIconAlsoWhenThatComesLate) {
    TestGame game;
    game.Press("_collectionBtn");
    // Goes on as soon as the first cards exist, without waiting for the collection to be ready, so
    // that the set is chosen early.
    ASSERT_TRUE(game.Until([] { return !SceneObject::FindAll<DeckCard>().empty(); }));
    const Ref<SceneObject> filter = game.Find("CardSetFilter"), row = filter->FindChild("_dropList/Monthlies");
    row->GetComponent<Toggle>()->SetOn(true);
    game.Run(1);
    auto icon = [](const SceneObject& object) { return object.GetComponent<Image>()->Sprite(); };
    // The button must end up with the same sprite as the row that was chosen.
    EXPECT_EQ(icon(*filter->FindChild("_visibilityButton/Icon")), icon(*row->FindChild("Icon_Set_All")));
}

TEST(Browsing, FiltersNarrowTheGrid) {
    Library game;
    game.Press("SoulSightButton");
    game.Choose("MagicaCostFilter", "Cost7");
    game.Press("RarityFilter/_visibilityButton");
    game.Press("CardSetFilter/_visibilityButton");
    EXPECT_FALSE(game.Find("RarityFilter/_dropList")) << "One list is open at a time.";
    // With a list open, Escape closes that list and the collection stays; with none open it leads
    // to the main menu, as in the first test.
    game.PressKey(Key::Escape);
    game.Press("RarityFilter/_visibilityButton");
    game.Look("Filters");
    game.Press("LegendaryButton");
    // An empty page would let the loop below pass without checking a card.
    ASSERT_FALSE(game.Page().empty());
    for (const auto& widget : game.Page()) {
        const Card& card = *GameManager::Instance().GetCard(widget->GetCardId());
        // Cost7 stands for seven and more, so this is a lower limit and not an exact cost.
        EXPECT_GE(card.GetIntegerAttribute(AttributeType::ManaCost), 7);
        EXPECT_EQ(card.Rarity, CardRarity::Legendary);
    }

    game.Press("CardSetFilter/_visibilityButton");
    EXPECT_TRUE(game.Find("CardSetFilter/Avatars"));
    game.Press("Monthlies");
    EXPECT_EQ(game.TextOf("TextNoResults"), Localized("collection.noResultsAtAll")) << "Other cards are shown already.";
    game.Look("NoResults");

    // Choosing the same cost and rarity again takes both filters off. The set filter alone is left
    // and finds champion_ox, while the three together found nothing.
    game.Choose("MagicaCostFilter", "Cost7");
    game.Press("RarityFilter/_visibilityButton");
    game.Press("LegendaryButton");
    EXPECT_EQ(game.NamesOnPage(), Names({"champion_ox"}));
    EXPECT_FALSE(game.HasTab(ColorSubType::Neutral));
    game.Press("PremiumModeButton");
    EXPECT_TRUE(game.HasTab(ColorSubType::Neutral)) << "The prize goose is always premium.";
}

TEST(Browsing, SearchFindsByAllThatIsOnACard) {
    Library game;
    // The texts in the table are English, and the search works on the words of the current
    // language.
    game.SpeakEnglish();
    // A single premium copy, which the last search below finds by "new premium".
    game.Own("prize_goose", 0, 1);
    game.Press("SoulSightButton");
    const struct {
        const char* By;
        const char* Text;
        const char* Card;
    } searches[] = {
        {"parts of the name", "COAL scr", "coal_scrapper"},
        {"second part of a double name", "pepper", "salt_and_pepper"},
        {"keyword and name", "charge ram", "kettle_ram"},
        {"icon and word of its text", "strength nobody", "champion_ox"},
        {"word that is only for the search", "gander", "prize_goose"},
        {"what the player has of it", "new premium", "prize_goose"},
    };
    for (auto [by, text, card] : searches) {
        game.Search(text);
        EXPECT_EQ(std::ranges::count(game.NamesOnPage(), card), 1) << by;
        // The card being there is not enough: a search that ignored its text would show a fuller
        // page.
        EXPECT_LE(game.Page().size(), 3u) << by;
    }

    // A German word finds nothing in English. The text then stays in the field while the language
    // changes, so the result has to be found anew without any typing.
    game.Search("preisgans");
    EXPECT_TRUE(game.Page().empty());
    LocalizationManager::SetLanguage(LocalizedLanguage::de_DE);
    EXPECT_TRUE(game.Until([&] { return game.NamesOnPage() == Names({"prize_goose"}); }));
    game.Search("TATLI");
    LocalizationManager::SetLanguage(LocalizedLanguage::tr_TR);
    EXPECT_TRUE(game.Until([&] { return game.NamesOnPage() == Names({"kind_word"}); })) << "The small I has no dot.";
}

// Card backs are listed with the chosen one first, then the others that are owned, then locked
// ones. Choosing a back moves it to the front, and whatever shows it must follow even if the
// backend answers late.
TEST(Browsing, AnOwnedCardBackMovesToTheFrontWhenItIsChosen) {
    Library game;
    // Gives the player the back that stands last. Once the client knows of it, it moves up to
    // place 1, and place 2 still holds a locked one.
    game.Owned().AddItem("cardback", CardBacks::List().back().Key);
    game.Services().RefreshService(ServiceEnum::GenericInventory);
    ASSERT_TRUE(game.Until([] { return !CardBacks::List()[1].IsLocked; }));
    game.Choose("ColorTabs", "CardBacksToggle");

    game.Press(&game.Page()[2]->Object());
    ASSERT_TRUE(game.See("_unlockText"));
    EXPECT_FALSE(game.Find("_setCardBackButton"));
    game.Reply("_buttonClose");

    // Read before the press, because the back leaves this place once it is chosen.
    std::string key = game.Page()[1]->GetCardBackItemKey();
    game.Press(&game.Page()[1]->Object());
    game.Look("CardBack");
    game.Reply("_setCardBackButton");
    EXPECT_EQ(CardBacks::Selected(), key);
    EXPECT_EQ(game.Page()[0]->GetCardBackItemKey(), key);
    game.Reply("_buttonClose");

    // Looks at it again while the next choice is on its way.
    game.Press(&game.Page()[1]->Object());
    // The answer is held back for 3 s, so there is time to close this view and open that of the
    // back which is still the chosen one.
    game.AnswerOnce("/GenericInventory/setSelected", {.Body = R"({"resultCode": 0})", .Delay = 3});
    game.Press("_setCardBackButton");
    game.Reply("_buttonClose");
    game.Press(&game.Page()[0]->Object());
    EXPECT_FALSE(game.Find("_setCardBackButton"));
    // The button is missing while this back is the chosen one and appears as soon as the late
    // answer makes another one chosen. The view must go on showing the same back although the page
    // behind it is sorted anew.
    EXPECT_TRUE(game.See("_setCardBackButton")) << "Another one is chosen now.";
    EXPECT_EQ(game.Find("_cardHolder/_uiDeckCard")->GetComponent<DeckCard>()->GetCardBackItemKey(), key);
    game.Reply("_buttonClose");
    // The back has slipped to the second place. Choosing it again puts it in front for the check
    // after the deck is opened.
    game.Press(&game.Page()[1]->Object());
    game.Reply("_setCardBackButton");
    game.Reply("_buttonClose");

    game.Open(game.KettleCharge());
    EXPECT_EQ(game.Page()[0]->GetCardBackItemKey(), key) << "The card backs stay until a tab is pressed.";
    game.Choose("ColorTabs", "Strength");
    EXPECT_EQ(game.NamesOnPage().front(), game.ByName({"coal_scrapper", "iron_ladle"}).front());
    EXPECT_FALSE(game.HasTab(ColorSubType::Willpower)) << "The deck has two other attributes.";
}

TEST(Browsing, AFilterForAllCardsLeadsFromTheCardBacksToThem) {
    Library game;
    for (const auto& [filter, all] :
         {std::pair{"RarityFilter", "AllRaritiesButton"}, {"CardSetFilter", "AllSetsButton"}}) {
        game.Choose("ColorTabs", "CardBacksToggle");
        // Card backs carry the card id 0, which tells them from cards.
        ASSERT_EQ(game.Page().at(0)->GetCardId(), 0);
        game.Choose(filter, all);
        // The filters for all rarities and all sets change nothing about which cards are let
        // through, but pressing them must still bring the cards back into the grid.
        EXPECT_NE(game.Page().at(0)->GetCardId(), 0) << filter;
    }
}

// Puts the name of each configured card into the search field and compares the measured text with
// the visible area around the label, on desktop and phone. One unit is allowed for rounding.
TEST(Browsing, TheSearchShowsTheWholeNameOfEachCard) {
    for (bool isPhone : {false, true}) {
        Library game({.IsPhone = isPhone});
        game.Press("SearchTextFilter");
        auto field = game.Find(game.IsPhone() ? "SearchInput" : "SearchTextFilter")->GetComponent<TextField>();
        Label& label = *field->Object().FindChild("Area/label")->GetComponent<Label>();
        const Rect area = label.Object().Parent()->GetComponent<Rectangle>()->Area();
        for (const Ptr<CardSet>& set : GameManager::Instance().Config->CardCollection) {
            for (const Ptr<Card>& card : set->Cards) {
                field->SetTextSilently(DynamicTextUtilities::GetCardName(*card));
                const Rect text = label.UpToDate().TextBounds();
                EXPECT_LE(text.width, area.width + 1) << field->Text();
                EXPECT_LE(text.height, area.height + 1) << field->Text();
            }
        }
        // What is longer still shows how it begins.
        field->SetText(std::string(60, 'w'));
        field->Unfocus();
        game.Step();
        // Adds the label's own offset to the top of its first letter. If the field stayed scrolled
        // to the end of the long text, the beginning would lie above the area.
        EXPECT_LE(label.Transform().LocalPosition().y + label.UpToDate().CaretAt(0).Max().y, area.Max().y + 1);
    }
}

TEST(Browsing, AnOpenListStaysOnTheScreenBesideADeck) {
    Library game(SizeNamed("SmallPhone").Options());
    game.NewDeck();
    for (const std::string filter : {"ColorTabs", "MagicaCostFilter", "CardSetFilter"}) {
        game.Press(filter + "/_visibilityButton");
        const Ref<SceneObject> list = game.Find(filter + "/_dropList");
        ASSERT_TRUE(list) << filter;
        const Rectangle& screen = Canvas::Of(*list)->Rectangle();
        // The corner is converted to the canvas's own coordinates before the left edges are
        // compared, since the two rectangles need not share a scale.
        EXPECT_GE(screen.ToLocal(list->GetComponent<Rectangle>()->WorldCorners()[0]).x, screen.Area().x) << filter;
        // A second press closes the list, so that the next filter is tried by itself.
        game.Press(filter + "/_visibilityButton");
    }
}

TEST(Browsing, OnAPhoneNoCostIsLitUntilOneIsChosen) {
    Library game({.IsPhone = true});
    const Names all = game.NamesOnPage();
    game.Press("MagicaCostFilter/_visibilityButton");
    EXPECT_FALSE(game.Find("MagicaCostFilter/Lit"));
    for (const char* cost : {"Cost2", "AnyCost"}) {
        game.Choose("MagicaCostFilter", cost);
        game.Press("MagicaCostFilter/_visibilityButton");
        EXPECT_TRUE(game.Find(std::string(cost) + "/Lit"));
        // Choosing AnyCost must bring back the page from the start, and Cost2 must not leave it as
        // it was.
        EXPECT_EQ(game.NamesOnPage() == all, cost == std::string("AnyCost"));
    }
}

TEST(Browsing, TheFriendsStayClearOfThePurseWhenThePhoneIsTurnedRound) {
    Library game({.IsPhone = true});
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    for (float notchAtLeft : {0.06f, 0.f}) {
        // The safe area is 94 % of the width in both turns: first from 6 % to the right edge, then
        // from the left edge to 94 %.
        Screen::SetSafeArea({notchAtLeft * width, 0, 0.94f * width, height});
        game.Run(0.2);
        const Ref<SceneObject> purse = game.Find("_currencyWidget/_goldContainer")->Parent();
        const Ref<SceneObject> friends = game.Find("_friendsBtn/Icon");
        EXPECT_FALSE(ScreenRects::Overlap(ScreenRects::Of(Rectangle::Of(purse->Transform())),
                                          ScreenRects::Of(Rectangle::Of(friends->Transform()))));
        game.Look(notchAtLeft > 0 ? "NotchAtLeft" : "NotchAtRight");
    }
}

TEST(Browsing, AListGivesWayToTheOneWhoseButtonAFingerHasJustMissed) {
    Library game({.IsPhone = true});
    game.Press("MagicaCostFilter/_visibilityButton");
    game.Run(0.2);
    const Vector2 next = TestClient::Place(game.Find("CardSetFilter/_visibilityButton")).Position;
    // Y grows upwards, so this lies 60 below the middle of the button. The tap must still count
    // for that button and close the list that was open.
    const Vector2 justBelow = next - Vector2(0, 60);
    game.Tap(justBelow);
    EXPECT_TRUE(game.Find("CardSetFilter/_dropList"));
    EXPECT_FALSE(game.Find("MagicaCostFilter/_dropList"));
}

TEST(Browsing, ARowThatIsInspectedShowsItsCardAtOnce) {
    Library game;
    auto row = game.Page().at(0);
    auto hover = row->Object().AddComponent<ShowCardOnHover>();
    // Calls the handler directly and lets no frame pass before the checks, so the preview has to
    // be complete when the call returns.
    auto inspect = [&](bool wantInspect) {
        hover->HandleDeckCardSmallInspectChangeRequested(game.IdOf("reed_rat"), true, Rectangle::Of(*row), wantInspect);
    };
    Ref<DeckCard> preview = CardFactory::Instance()->GetSharedHoverCard();
    inspect(true);
    EXPECT_TRUE(preview->Object().IsActive() && preview->IsPremium());
    EXPECT_EQ(preview->GetCardId(), game.IdOf("reed_rat"));
    inspect(false);
    EXPECT_FALSE(preview->Object().IsActive());
}

// Two card backs are shown one after the other on the same shared preview card. The texture that
// is there when the preview appears must still be there a second later; a change would mean that
// the earlier back was seen first.
TEST(Browsing, ThePreviewOfACardBackNeverShowsTheOneBefore) {
    Library game;
    const Ref<SceneObject> element = &game.Page().at(0)->Object();
    auto hover = element->AddComponent<ShowCardBackOnHover>();
    Ref<DeckCard> preview = CardFactory::Instance()->GetSharedHoverCard();
    auto picture = [&] {
        return preview->GetCard3D().CardUI->CardBackMeshRenderer->SharedMaterial()->Texture("_MainTex");
    };
    for (const char* back : {"cardback_tide", "cardback_moth"}) {
        hover->SetData(back);
        game.MoveMouse(element);
        ASSERT_TRUE(game.Until([&] { return preview->Object().IsActive(); }));
        const auto atFirst = picture();
        game.Run(1);
        EXPECT_EQ(picture(), atFirst) << back;
        // The preview has to go within a single step once the pointer has left.
        game.MoveMouse(Vector2(5, 5));
        game.Step();
        EXPECT_FALSE(preview->Object().IsActive());
    }
}

TEST(Browsing, ARowIsTwiceAsHighOnlyWhileItShowsADoubleCard) {
    Library game;
    const Ref<SceneObject> list = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CardRowList"), game.Canvas());
    const Ref<DeckCardSmall> row =
        CardFactory::Instance()->CloneDeckCardSmall(list->FindChild("viewport/content").Get());
    // Taken before any card is set, as the measure for a plain row.
    const float height = Rectangle::Of(*row).Height();
    // One row is used for all four cards, so it has to grow for the double card, shrink again and
    // repeat both.
    for (const char* card : {"salt_and_pepper", "reed_rat", "salt_and_pepper", "reed_rat"}) {
        row->SetData(GameManager::Instance().GetCard(game.IdOf(card)), 1);
        game.Step();
        const bool isDouble = card == std::string("salt_and_pepper");
        EXPECT_EQ(Rectangle::Of(*row).Height(), isDouble ? 2 * height : height) << card;
        EXPECT_EQ(row->GetComponent<LayoutElement>()->PreferredHeight(), isDouble ? 2 * height : -1) << card;
    }
}

TEST(Browsing, AStampWithoutACrestForItsRarityShowsTheCard) {
    Library game;
    const Ref<SceneObject> stamp = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("CardStamp"), game.Canvas());
    // A copy, because its rarity is changed below and the GameManager's card is used elsewhere.
    Card card = *GameManager::Instance().GetCard(game.IdOf("reed_rat"));
    // The rarity without a crest comes first, so the second round shows that a hidden crest
    // returns on the same stamp.
    for (const int rarity : {4, 0}) {
        card.Rarity = CardRarity(rarity);
        stamp->GetComponent<DeckCardSmall>()->SetData(Make<Card>(card), 2);
        EXPECT_EQ(stamp->FindChild("RarityCrest")->IsActive(), rarity == 0);
        EXPECT_EQ(stamp->FindChild("CountIcon/CountText")->GetComponent<Label>()->Text(), "2");
    }
}

TEST(Browsing, OnlyThePlainTabThatWasPressedLastGlows) {
    // Declared before the client, so it is destroyed after it.
    TestContent content;
    TestClient client;
    // A minimal strip with two tabs, each with a SelectedGlow. It has to be written before the
    // template is loaded by its name below.
    content.Write("templates/Strip.yaml", R"(
Strip:
  components: {FilterTabsController: {TabContainer: Tabs}}
  children:
    Tabs:
      children:
        A: {components: {Button: {}, FilterTab: {}}, children: {SelectedGlow: {}}}
        B: {components: {Button: {}, FilterTab: {}}, children: {SelectedGlow: {}}}
)");
    auto strip = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Strip"), client.Canvas());
    auto glows = [&](const char* tab) { return strip->FindChild(tab)->FindChild("SelectedGlow")->IsActive(); };
    EXPECT_FALSE(glows("Tabs/A") || glows("Tabs/B"));
    for (const char* tab : {"Tabs/A", "Tabs/B"}) {
        strip->FindChild(tab)->GetComponent<Button>()->OnClick();
        EXPECT_EQ(glows("Tabs/A"), tab == std::string("Tabs/A"));
        EXPECT_EQ(glows("Tabs/B"), tab == std::string("Tabs/B"));
    }
}

TEST(Browsing, AFingerSeesACardLargeWhileItHoldsIt) {
    Library game({.IsPhone = true});
    game.Press("MagicaCostFilter/_visibilityButton");
    game.Press("Cost1");
    EXPECT_EQ(game.NamesOnPage(), game.ByName({"coal_scrapper", "iron_ladle", "spark_piglet"}));

    Vector2 card = TestClient::Place(game.Page()[0]).Position;
    game.Touch(card, TouchPhase::Began);
    // A hold of 0.8 s still counts as a press and opens the card's window on release. Holding
    // until the large card appears, as below, must not open it.
    game.Run(0.8);
    game.Touch(card, TouchPhase::Ended);
    ASSERT_TRUE(game.IsAsked("cardinfo.title"));
    game.Press("_buttonClose");
    // The window has to be gone before the next touch, and the last check relies on the count
    // having been 0 before it.
    ASSERT_TRUE(game.Until([] { return WinManager::Instance()->PopupCount() == 0; }));

    game.Touch(card, TouchPhase::Began);
    EXPECT_TRUE(game.See("_collectionMozCard", 2));
    game.Look("HeldCard");
    game.Touch(card, TouchPhase::Ended);
    game.Step();
    EXPECT_FALSE(game.Find("_collectionMozCard"));
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 0);
}

TEST(Browsing, OnlyASwipeToTheSideTakesACardOutOfADeck) {
    Library game({.IsPhone = true});
    game.Open(game.KettleCharge());
    game.Look("Builder");
    // Moves the finger in three parts, to a quarter, half and all of the way, before lifting it.
    auto swipe = [&](Vector2 from, Vector2 by) {
        game.Touch(from, TouchPhase::Began);
        for (float part : {0.25f, 0.5f, 1.f})
            game.Touch(from + by * part, TouchPhase::Moved);
        game.Touch(from + by, TouchPhase::Ended);
    };
    // Straight to the side: the deck goes from 50 cards to 49.
    swipe(TestClient::Place(game.Row("coal_scrapper")).Position, {-900, 0});
    EXPECT_EQ(game.OpenDeck()->TotalCardsOwned(), 49);
    // Just as far to the side but also 300 up, which is too slanted; the deck stays at 49.
    swipe(TestClient::Place(game.Row("spark_piglet")).Position, {-900, 300});
    EXPECT_EQ(game.OpenDeck()->TotalCardsOwned(), 49);
}

TEST(Browsing, ATapBesideTheCostsOfADeckClosesThem) {
    // On a desktop the mouse was in use until the first tap, and may still lie there.
    enum class Device { Phone, Desktop, DesktopWithMouseThere };
    using enum Device;
    for (const Device device : {Phone, Desktop, DesktopWithMouseThere}) {
        SCOPED_TRACE(static_cast<int>(device));
        Library game({.IsPhone = device == Phone});
        game.Open(game.KettleCharge());
        if (device == DesktopWithMouseThere)
            game.MoveMouse(game.Find("_magicaCostsGraph"));
        game.Tap(TestClient::Place(game.Find("_magicaCostsGraph")).Position);
        EXPECT_TRUE(game.Find("_magicaCostsWidget"));
        // The tap on a card has to close the costs even when the mouse still rests on the graph
        // that opens them.
        game.Tap(TestClient::Place(game.Page()[0]).Position);
        EXPECT_FALSE(game.Find("_magicaCostsWidget"));
    }
}

TEST(Browsing, TheCostsOfADeckGoWithTheMouseAlsoAfterATapElsewhere) {
    Library game;
    game.Open(game.KettleCharge());
    // Opens the costs by hovering, without a tap. They have to close when the mouse leaves,
    // although a finger was used in between.
    game.MoveMouse(game.Find("_magicaCostsGraph"));
    EXPECT_TRUE(game.Find("_magicaCostsWidget"));
    game.Tap(Vector2{1, 1});
    game.MoveMouse(Vector2{1, 1});
    EXPECT_FALSE(game.Find("_magicaCostsWidget"));
}

}  // namespace
