/*
 * Checks lists and tables that fill themselves from data, and a grid whose columns stack on their
 * own. The friend list copies its entries from a hidden sample and is refreshed several times, to
 * see which entries are kept, ordered and selected. The table and the grid get their content
 * directly and are rebuilt with other sizes, so what is left from an earlier round matters in the
 * later ones.
 */
#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"
#include "ui/controls/FlexGridLayoutGroup.h"
#include "ui/controls/UiListEntry.h"
#include "ui/controls/UiTable.h"

struct Friend {
    std::string Name;
    std::string Status;
};

// An entry that keeps the item it was given, so the tests can read from the children what the list
// shows.
class FriendEntry : public Component, public IUiListEntry<Friend> {
    DESCRIBED(FriendEntry, Component)

public:
    Friend Shown;
    void SetData(const Friend& item) override { Shown = item; }
    // The name is also the key in the maps of the keyed test, so an entry and its item can be
    // matched.
    std::string GetComparisonKey() const override { return Shown.Name; }
};
DESCRIBE(FriendEntry) {}

// Gives the group template a type of its own that can be added as a component.
class FriendListGroup : public UiListGroup<FriendEntry> {
    DESCRIBED(FriendListGroup, ToggleGroup)
};
DESCRIBE(FriendListGroup) {}

namespace {

class FriendList : public testing::Test {
protected:
    FriendList() {
        sample = client.Add<FriendEntry>("Sample");
        sample->Object().AddComponent<Toggle>();
        // The sample is only there to be copied, and stays outside the list so that it is not
        // counted among the entries.
        sample->Object().SetActive(false);
        group = client.Add<FriendListGroup>("List");
        group->OnUiEntrySelected.Add([this](FriendEntry& entry) { selected.push_back(entry.Shown.Name); });
    }

    // Joins the children in their order, as in "Ada:off Bo:off ". Every child must carry a
    // FriendEntry.
    std::string Shown() const {
        std::string all;
        for (const auto& child : group->Object().Children()) {
            const Friend& shown = child->GetComponent<FriendEntry>()->Shown;
            all += shown.Name + ":" + shown.Status + " ";
        }
        return all;
    }

    // Declared first and so destroyed last, after the references to its objects.
    TestClient client;
    Ref<FriendEntry> sample;
    Ref<FriendListGroup> group;
    std::vector<std::string> selected;
};

TEST_F(FriendList, KeyedRefreshKeepsEntriesAndOrdersThem) {
    OrderedMap<std::string, Friend> friends;
    for (const char* name : {"Ada", "Bo", "Cy", "Di"})
        friends[name] = {name, "off"};
    UiListEntry::Refresh(friends, *sample, group->Object());
    EXPECT_EQ(Shown(), "Ada:off Bo:off Cy:off Di:off ");
    // Kept to prove later that Bo's entry is the same object, moved and refilled rather than made
    // anew.
    auto bo = group->Object().Child(1);

    OrderedMap<std::string, Friend> later;
    for (const char* name : {"Eve", "Di", "Cy", "Bo"})
        later[name] = {name, "on"};
    // Whoever has no place of their own gives way to the others.
    OrderedMap<std::string, int> places;
    // Eve, Di and Bo take the places 0, 1 and 3, which leaves 2 for Cy.
    places["Eve"] = 0;
    places["Di"] = 1;
    places["Bo"] = 3;
    UiListEntry::Refresh(later, *sample, group->Object(), {}, places);
    EXPECT_EQ(Shown(), "Eve:on Di:on Cy:on Bo:on ");
    EXPECT_EQ(group->Object().Child(3), bo);
    // The refresh takes out of the map each item that already had an entry. Di, Cy and Bo had one,
    // Eve had not.
    ASSERT_EQ(later.size(), 1u) << "Only new ones are left.";
    EXPECT_TRUE(later.contains("Eve"));
}

TEST_F(FriendList, SelectsTheLastFittingEntryAndReportsEachChoiceOnce) {
    std::vector<Friend> friends{{"Ada", "on"}, {"Bo", "on"}, {"Cy", "off"}};
    for (int i = 0; i < 3; i++) {
        UiListEntry::Refresh(
            friends, *sample, group->Object(),
            UiListEntry::Selection<FriendEntry>([](const FriendEntry& entry) { return entry.Shown.Status == "on"; }));
    }
    // Ada and Bo both fit and the later one wins. Each of the three refreshes reports it once,
    // without a word about Ada.
    EXPECT_EQ(selected, (std::vector<std::string>{"Bo", "Bo", "Bo"}));
    selected.clear();
    group->Object().Child(2)->GetComponent<Toggle>()->SetOn(true);
    EXPECT_EQ(selected, std::vector<std::string>{"Cy"});
    // Choosing Cy must have switched Bo off.
    EXPECT_EQ(group->TogglesOn().size(), 1u);
}

TEST(UiTable, ReusesItsRowsAndReportsClicks) {
    TestClient client;
    TestContent content;
    // The template names its row and the parent of its rows by their object names, which have to
    // match the children below.
    content.Write("templates/Ranks.yaml", R"(
Ranks:
  components: {UiTable: {_rowEntryTemplate: Row, _rowEntryRoot: Rows}}
  children:
    Rows: {}
    Row: {children: {Name: {components: [Label, Button]}, Rank: {components: [Label]}}})");
    auto table = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Ranks"), client.Canvas())->GetComponent<UiTable>();
    Ref<SceneObject> rows = table->Object().FindChild("Rows");

    // Fills a table of two columns in which each cell shows its name and row number, as in
    // "Rank0". Without onClicked the rows are made for nobody who wants clicks.
    auto show = [&](int count, std::function<void(int, int)> onClicked = {}) {
        auto fill = [](SceneObject& cell, int row) {
            cell.GetComponent<Label>()->SetText(cell.Name() + std::to_string(row));
        };
        table->SetData(std::vector(static_cast<size_t>(count), std::vector<UiTable::FillCell>{fill, fill}), onClicked);
    };
    show(4);
    EXPECT_EQ(client.TextOf(table, "Rank"), "Rank0");
    // The row that the shorter table has no use for. It must be hidden, not destroyed, and come
    // back when the table grows again.
    auto last = rows->Child(3);
    show(3);
    EXPECT_FALSE(last->IsActive());

    // Only rows that were made for somebody who minds clicks report them.
    std::vector<std::pair<int, int>> clicked;
    show(5, [&](int row, int column) { clicked.emplace_back(row, column); });
    EXPECT_EQ(rows->ChildCount(), 5);
    EXPECT_TRUE(last->IsActive());
    for (const Ref<SceneObject>& row : rows->Children())
        row->Child(0)->GetComponent<Button>()->Click();
    // Rows 0 to 3 date from the first call, which had no handler. Only row 4 is new, and its
    // button is in column 0.
    EXPECT_EQ(clicked, (std::vector{std::pair(4, 0)}));
}

TEST(FlexGridLayoutGroup, EachColumnStacksItsOwnCells) {
    constexpr struct {
        GridCorner Corner;
        // Distance of each child's upper edge from that of the grid.
        float Tops[6];
    } rows[] = {
        {GridCorner::UpperLeft, {0, 0, 0, 160, 110, 110}},
        {GridCorner::LowerLeft, {110, 160, 160, 0, 50, 50}},
    };
    TestClient client;
    auto grid = client.Add<FlexGridLayoutGroup>("Grid", client.Canvas());
    grid->SetSpacing({0, 10});
    grid->SetConstraint(GridConstraint::FixedRowCount);
    grid->SetConstraintCount(3);
    auto& rectangle = Rectangle::Of(*grid);
    Layout::RebuildNow(rectangle);
    // An empty grid with fixed rows asks for no width, while with fixed columns it still asks for
    // a height of 100.
    EXPECT_EQ(grid->SizeAlong(Axis::Horizontal).Preferred, 0);
    grid->SetConstraint(GridConstraint::FixedColumnCount);
    Layout::RebuildNow(rectangle);
    EXPECT_EQ(grid->SizeAlong(Axis::Vertical).Preferred, 100);

    for (int i = 0; i < 6; i++)
        Rectangle::Of(*client.Add<LayoutElement>("Cell", &grid->Object()));
    // Makes the first column 150 + 10 + 100 = 260 high and leaves the others at 210. From the top,
    // cell 3 starts at 160 but cells 4 and 5 at 110. From the bottom, cell 0 has its upper edge at
    // 260 - 150 = 110, and cell 4 at 260 - 210 = 50.
    grid->Object().Child(0)->GetComponent<LayoutElement>()->SetPreferredHeight(150);
    for (const auto& row : rows) {
        grid->SetStartCorner(row.Corner);
        Layout::RebuildNow(rectangle);
        EXPECT_EQ(grid->SizeAlong(Axis::Vertical).Preferred, 260);
        // Gives the grid just the height it asked for, so that the tallest column fills it and the
        // distances come out as in the table.
        rectangle.SetSize({300, 260});
        Layout::RebuildNow(rectangle);
        for (int i = 0; i < 6; i++) {
            auto& cell = *grid->Object().Child(i)->GetComponent<Rectangle>();
            EXPECT_EQ(cell.WorldCorners()[1].y, rectangle.WorldCorners()[1].y - row.Tops[i]) << i;
            // Three columns share a width of 300. Starting from the lower corner turns only the
            // vertical order round, not the columns.
            EXPECT_EQ(cell.WorldCorners()[1].x, rectangle.WorldCorners()[1].x + static_cast<float>(i % 3) * 100) << i;
            EXPECT_EQ(cell.Height(), i == 0 ? 150 : 100) << i;
        }
    }
}

}  // namespace
