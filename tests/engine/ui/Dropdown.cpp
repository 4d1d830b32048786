/*
 * Opens a dropdown by mouse and by keys and checks the choice, the caption, the reports and when
 * the list closes. The fixture writes a template with a caption and a list, copies it onto the
 * canvas, adds five options and collects the reported values. Closing after a choice takes time,
 * so tests run the client for 0.2 seconds before they expect the list to be gone.
 */
#include "engine/ui/Dropdown.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Selection.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

struct DropdownTest : testing::Test {
    DropdownTest() {
        // The upper edge of the list hangs on the lower edge of the dropdown. It is 100 high while
        // five rows of 30 need 150, so not all of them show at once.
        content.Write("templates/Dropdown.yaml", R"(
Dropdown:
  rect: {size: [200, 40]}
  components: {Dropdown: {}, Image: {}}
  children:
    caption: {components: {Label: {}}}
    template:
      rect: {anchorMin: [0, 0], anchorMax: [1, 0], pivot: [0.5, 1], size: [0, 100]}
      components: {ScrollView: {}, Graphic: {}}
      children:
        content:
          rect: {anchorMin: [0, 1], anchorMax: [1, 1], pivot: [0.5, 1], size: [0, 0]}
          components: {VerticalGroup: {spreadsWidth: true}, ContentFitter: {vertical: Preferred}}
          children:
            Row:
              rect: {size: [0, 30]}
              components: {DropdownRow: {}, Graphic: {}}
              children:
                text: {components: {Label: {}}}
)");
        dropdown =
            SceneObject::Copy(AssetCache::Load<ObjectTemplate>("Dropdown"), client.Canvas())->GetComponent<Dropdown>();
        dropdown->AddOptions({"Low", "Medium", "High", "Very high", "Best"});
        dropdown->OnValueChanged.Add([this](int value) { reported.push_back(value); });
    }

    // Rows lie below the dropdown, 30 high each.
    Vector2 Row(int index) { return {640, 340 - 15 - 30.f * static_cast<float>(index)}; }

    // Declared before the client and therefore destroyed after it.
    TestContent content;
    TestClient client;
    Ref<Dropdown> dropdown;
    std::vector<int> reported;
};

TEST_F(DropdownTest, ShowsAndReportsTheChoice) {
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "Low");
    client.Click(dropdown);
    EXPECT_TRUE(dropdown->IsOpen());
    // The middle of the second row, at 340 - 15 - 30 = 295.
    client.Click(Row(1));
    EXPECT_EQ(reported, (std::vector{1}));
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "Medium");
    client.Run(0.2);
    EXPECT_FALSE(dropdown->IsOpen());

    // Already chosen by the click, so nothing is reported. The 99 is then cut to the last index,
    // 4, and reported as that.
    dropdown->SetValue(1);
    dropdown->SetValue(99);
    EXPECT_EQ(reported, (std::vector{1, 4}));
}

TEST_F(DropdownTest, ClearingKeepsTheIndexAndTellsNobody) {
    dropdown->SetValue(2);
    reported.clear();
    // The caption keeps the old text until there are options again. Index 2 then means "c",
    // without a report.
    dropdown->ClearOptions();
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "High");
    dropdown->AddOptions({"a", "b", "c"});
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "c");
    EXPECT_TRUE(reported.empty());
}

TEST_F(DropdownTest, KeysWalkThroughTheList) {
    dropdown->Select();
    client.PressKey(Key::Return);
    // More presses than there are rows; Return then takes the last option, index 4.
    for (int i = 0; i < 9; i++)
        client.PressKey(Key::Down);
    client.PressKey(Key::Return);
    EXPECT_EQ(reported, (std::vector{4}));
    // The selection is back on the dropdown at once, before the list has finished closing, so that
    // the next Return opens it again.
    EXPECT_EQ(Selection::Current(), &dropdown->Object());

    client.Run(0.2);
    client.PressKey(Key::Return);
    client.PressKey(Key::Escape);
    EXPECT_TRUE(dropdown->IsOpen()) << "who hears of the key next must still know";
    client.Run(0.2);
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(reported, (std::vector{4}));

    // Also when something beside the rows was pressed, such as the scrollbar.
    client.PressKey(Key::Return);
    // With nothing selected, Escape must still reach the open list.
    Selection::Clear();
    client.Step();
    client.PressKey(Key::Escape);
    client.Run(0.2);
    EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(DropdownTest, APressElsewhereClosesIt) {
    client.Click(dropdown);
    EXPECT_TRUE(dropdown->IsOpen());
    client.Click(Vector2{100, 100});
    client.Run(0.2);
    EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(DropdownTest, ClosesWhenItIsHidden) {
    client.Click(dropdown);
    EXPECT_TRUE(dropdown->IsOpen());
    // Hiding closes it on the spot, so no time is run before the check.
    dropdown->Object().SetActive(false);
    EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(DropdownTest, OpensUpwardsAtTheLowerEdge) {
    // The dropdown now reaches from 20 to 60, which leaves no room for 100 below. The list stands
    // from 60 to 160 instead, with its first row still on top, at 145, and the second at 115.
    Rectangle::Of(*dropdown).SetPosition({640, 40, 0});
    client.Click(dropdown);
    client.Click(Vector2{640, 60 + 100 - 15});
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "Low");
    client.Click(dropdown);
    client.Click(Vector2{640, 60 + 100 - 45});
    EXPECT_EQ(client.TextOf(dropdown, "caption"), "Medium");
}

}  // namespace
