/*
 * Shows the balance change window with made-up entries and checks its pages, the lit parts of the
 * cards and how it gets along with windows over it and after it. Open creates the window, hands it
 * the entries and lets one frame pass; the other helpers then read from the scene what a player
 * would see. Entries have to be set after the window exists, so Open waits before it calls
 * SetData.
 */
#include "app/information/BalanceChangeWin.h"

#include <gtest/gtest.h>

#include "app/information/BalanceChangeWinCardHighlights.h"
#include "collection/cards/DeckCard.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "tests/support/app/TestGame.h"
#include "ui/windows/WinManager.h"

namespace {

using Change = ServerMessages::BalanceChangeEntry;

class BalanceChangeTest : public testing::Test {
protected:
    TestGame client;

    static WinManager& Manager() { return *WinManager::Instance(); }
    // The card is named by the hash of its name. Without areas nothing is asked to be lit, which
    // suits the tests about pages.
    static Change Changed(const char* card, std::vector<std::string> areas = {}) {
        return {.cardTypeHash = UniqueResourceId::FromName(card).Id, .balanceAreas = std::move(areas)};
    }
    void Open(std::vector<Change> changes) {
        BalanceChangeWin::CreateWindow([](SceneObject&) {});
        client.Run(0.5);
        Window()->SetData({std::move(changes)});
        client.Step();
    }
    // Empty when the window is closed. Part relies on it being open.
    static Ref<BalanceChangeWin> Window() {
        auto window = Manager().GetWindow(BalanceChangeWin::WIN_NAME);
        return window ? window->GetComponent<BalanceChangeWin>() : nullptr;
    }
    static Ref<SceneObject> Part(std::string_view path) { return Window()->Object().FindChild(path); }
    // A page button may be hidden or just disabled, and either one means that it can't be pressed.
    static bool CanPress(std::string_view button) {
        return Part(button)->IsActive() && Part(button)->GetComponent<::Button>()->IsInteractable();
    }
    // The cards on the page: "Coal Scrapper;Iron Wolf;".
    std::string Shown() {
        std::string names;
        // Places that the page doesn't use are inactive and left out. With four cards the second
        // page gives one name, though other places may still be there.
        for (int i = 0; i < Part("_cardParent")->ChildCount(); i++) {
            Ref<SceneObject> card = Part("_cardParent")->Child(i);
            if (card->IsActive())
                names += GameManager::Instance().GetCard(card->GetComponent<DeckCard>()->GetCardId())->Name + ";";
        }
        return names;
    }
};

}  // namespace

TEST_F(BalanceChangeTest, PlayerTurnsPagesOfThreeCards) {
    // Three cards fit on a page, and a started page counts: 3 cards need 1 page, 4 need 2 and 7
    // need 3.
    struct {
        size_t Cards;
        int Pages;
    } cases[] = {{1, 1}, {3, 1}, {4, 2}, {7, 3}};
    for (const auto& [cards, pages] : cases) {
        Open(std::vector(cards, Changed("coal_scrapper")));
        EXPECT_EQ(Part("_pageRightBtn")->IsActive(), pages > 1) << cards;
        EXPECT_FALSE(CanPress("_pageLeftBtn"));
        int page = 1;
        // The limit of 9 ends the loop even if the button stays enabled on the last page. The
        // count is then wrong and the check below reports it.
        for (; page < 9 && CanPress("_pageRightBtn"); page++)
            client.Click(Part("_pageRightBtn"));
        EXPECT_EQ(page, pages) << cards;
        EXPECT_EQ(CanPress("_pageLeftBtn"), pages > 1) << cards;
        // The next case needs a new window that starts on its first page, so this one is destroyed
        // and a frame passes.
        Manager().DestroyWindow(BalanceChangeWin::WIN_NAME);
        client.Step();
    }
    Open({Changed("coal_scrapper"), Changed("iron_wolf"), Changed("night_lynx"), Changed("ridge_boar")});
    EXPECT_EQ(Shown(), "Coal Scrapper;Iron Wolf;Night Lynx;");
    client.Click(Part("_pageRightBtn"));
    EXPECT_EQ(Shown(), "Ridge Boar;");
    client.Click(Part("_pageLeftBtn"));
    EXPECT_EQ(Shown(), "Coal Scrapper;Iron Wolf;Night Lynx;");
}

TEST_F(BalanceChangeTest, ChangedPartsAreLit) {
    // Names of areas count in their exact case: "cost" and "description" light something, while
    // "COST" and "Name" give one error each and light nothing.
    Open({Changed("coal_scrapper", {"cost", "COST", "Name", "description"})});
    EXPECT_EQ(client.TakeErrors(), (std::vector<std::string>{"Could not find highlight area named COST",
                                                             "Could not find highlight area named Name"}));
    auto lights = Part("_cardParent")->GetComponentInChildren<BalanceChangeWinCardHighlights>();
    // Lists the lights in the order of the children and not of the areas given, so the description
    // comes before the cost.
    auto lit = [&] {
        std::string names;
        for (int i = 0; i < lights->Object().ChildCount(); i++)
            names += lights->Object().Child(i)->IsActive() ? lights->Object().Child(i)->Name() + " " : "";
        return names;
    };
    // The cards of phones have one place for all texts.
    const std::string usual = client.IsPhone() ? "LongDescription Cost " : "ShortDescription Cost ";
    EXPECT_EQ(lit(), usual);
    client.Look("BalanceChange");
    // Switched to the long text by hand, against what the card asks for. The next frame has to set
    // it back, except on phones, where the long one is right anyway.
    lights->TryToggleActiveDescriptionHighlight(true);
    EXPECT_EQ(lit(), "LongDescription Cost ");
    // Each frame asks the card, whose text is short.
    client.Step();
    EXPECT_EQ(lit(), usual);
}

TEST_F(BalanceChangeTest, CardsAndTheirLightsHideBehindTheCredits) {
    Open({Changed("coal_scrapper", {"cost"})});
    // Both are fetched while they are visible and kept, so that the same objects can be checked
    // when hidden and again afterwards.
    auto card = Part("_cardParent")->Child(0)->FindChild("_cardHolder");
    auto lights = Part("_cardParent")->GetComponentInChildren<BalanceChangeWinCardHighlights>();
    Manager().ShowWindow("CreditsWin", {}, {.IsFront = true});
    client.Run(1);
    EXPECT_FALSE(card->IsActive() || lights->Object().IsActive());
    client.PressKey(Key::Escape);
    client.Run(1);
    EXPECT_TRUE(card->IsActive() && lights->Object().IsActive());
    client.Look("BalanceChangeAgain");
}

TEST_F(BalanceChangeTest, NextMessageMayFollowAtOnce) {
    Open({Changed("coal_scrapper")});
    // Without a gamepad, a press on a card is for looking at it.
    client.Click(Part("_cardParent")->Child(0));
    client.Run(0.5);
    ASSERT_TRUE(Window());
    // The next window is asked for while the first one is still finishing, and both have the same
    // name. Closing the first must not take the second along.
    Window()->OnFinished.Add([] {
        BalanceChangeWin::CreateWindow(
            [](SceneObject& window) { window.GetComponent<BalanceChangeWin>()->SetData({{Changed("iron_wolf")}}); });
    });
    // Only its button closes it: the options open over it, and go again.
    for (int i = 0; i < 2; i++) {
        client.PressKey(Key::Escape);
        client.Run(1);
        EXPECT_EQ(Shown(), "Coal Scrapper;");
    }
    client.Click(Part("_continueBtn"));
    client.Run(1);
    ASSERT_TRUE(Window());
    EXPECT_EQ(Shown(), "Iron Wolf;");
}
