/*
 * Checks how templates written in YAML become scene objects with their components, fields and
 * references. The tests write templates, load them through the AssetCache and mostly look at a
 * copy made from one. They go from binding references by name, through templates that use others
 * and set their parameters, to values from a theme. The last test feeds in one mistake at a time
 * and compares the error lines.
 */
#include "engine/content/ObjectTemplate.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/draw/Layers.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

class Words : public Component {
    DESCRIBED(Words, Component)

public:
    std::string Key;
    int Size = 12;
};
DESCRIBE(Words, Key, Size);

// Has no fields, so the tests only look at whether it is there and on which object.
class Press : public Component {
    DESCRIBED(Press, Component)
};
DESCRIBE(Press) {}

struct Margins {
    DESCRIBED(Margins)

    int Left = 1;
    int Right = 1;
};
DESCRIBE(Margins, Left, Right);

class Shop : public Component {
    DESCRIBED(Shop, Component)

public:
    Ref<Words> _title;
    Ref<Press> _closeButton;
    Ref<SceneObject> _content;
    std::vector<Ref<Words>> _tabs;
    Asset<ObjectTemplate> _row;
    Margins _margins;
    std::vector<int> _prices;
    int TimesCreated = 0;

private:
    void Created() override { TimesCreated++; }
};
DESCRIBE(Shop, _title, _closeButton, _content, _tabs, _row, _margins, _prices);

class TemplateTest : public testing::Test {
protected:
    Ref<SceneObject> Copy(std::string_view name) { return SceneObject::Copy(AssetCache::Load<ObjectTemplate>(name)); }

    TestContent content;
    TestClient client;
};

TEST_F(TemplateTest, ObjectsAreBoundToReferencesByNameAndPath) {
    // No component sets _title or _closeButton; they are bound to the objects of those names, at
    // whatever depth. _content and _tabs name their objects by path instead.
    content.Write("templates/Shop.yaml", R"(
Shop:
  tag: window
  layer: UI
  position: [1, 2, 3]
  components: {Shop: {_content: Pages/First page, _tabs: [Tabs/A, Tabs/B]}}
  children:
    _title: {components: {Words: {Key: shop.title}}}
    Frame:
      children:
        _closeButton: {children: {Picture: {components: [Press]}}}
    Pages: {active: false, children: {First page: {}}}
    Tabs:
      children:
        - A: {components: [Words]}
        - B: {components: {Words: {Size: 9}}}
)");
    auto object = Copy("Shop");
    EXPECT_EQ(object->Name(), "Shop(Clone)");
    EXPECT_EQ(object->Tag(), "window");
    EXPECT_EQ(object->Transform().Position(), Vector3(1, 2, 3));

    auto shop = object->GetComponent<Shop>();
    EXPECT_EQ(shop->_title->Key, "shop.title");
    // The field wants a Press. The object _closeButton has none itself, so the one on its child is
    // taken.
    EXPECT_EQ(shop->_closeButton->Name(), "Picture");
    EXPECT_EQ(shop->_content, object->FindChild("Pages/First page"));
    // The page itself is not switched off, but Pages above it is.
    EXPECT_FALSE(shop->_content->IsActive());
    // The layer is given at the root only and reaches the objects below it.
    EXPECT_EQ(shop->_content->Layer(), Layers::UI);
    ASSERT_EQ(shop->_tabs.size(), 2u);
    EXPECT_EQ(shop->_tabs[1]->Size, 9);
}

// Each parameter is a short name for a place inside: text is the Key and size the Size of the
// Words on Label. margin leads to a single field within _margins, on a Shop that Heading does not
// list.
constexpr const char* Heading = R"(
Heading:
  parameters: {text: Label/Words.Key, size: Label/Words.Size, margin: Shop._margins.Left}
  components: [Press]
  children: {Label: {components: {Words: {Size: 20}}}}
)";

TEST_F(TemplateTest, UsedTemplatesMergeWithWhatStandsHere) {
    content.Write("templates/Heading.yaml", Heading);
    // The parameter title leads to text of the Heading used below, so a parameter can pass a value
    // on to another one.
    content.Write("templates/Frame.yaml", R"(
Frame:
  parameters: {title: _title/text}
  components: {Shop: {_margins: {Left: 5}, _prices: [1, 2]}}
  children:
    _title: {use: Heading, size: 30, margin: 8}
    Rows:
      children:
        - Row: {components: {Words: {Key: one}}}
        - Row: {components: {Words: {Key: two}}}
    Old: {}
)");
    // What stands here is laid over Frame: {} leaves an object as it was, null removes one, and a
    // new name adds one.
    content.Write("templates/Shop.yaml", R"(
Shop:
  use: Frame
  title: shop.title
  components: {Shop: {_margins: {Right: 7}, _prices: [3]}}
  children:
    _title: {components: {Press: null}}
    Rows:
      children:
        - Row: {}
        - Row: {components: {Words: {Size: 2}}}
        - Row: {}
    Old: null
    New: {}
)");
    auto object = Copy("Shop");
    auto shop = object->GetComponent<Shop>();
    // Fields in {} merge one by one, so Left stays 5 beside the new Right. A list is replaced
    // whole, so [1, 2] becomes [3].
    EXPECT_EQ(shop->_margins.Left, 5);
    EXPECT_EQ(shop->_margins.Right, 7);
    EXPECT_EQ(shop->_prices, std::vector{3});
    // The value went from title of Frame to text of Heading and on to the Key on Label, where the
    // reference _title finds its Words.
    EXPECT_EQ(shop->_title->Key, "shop.title");
    // The size set by Frame wins over the 20 that Heading has.
    EXPECT_EQ(shop->_title->Size, 30);
    // Heading has no Shop component, so setting margin has added one.
    EXPECT_EQ(object->FindChild("_title")->GetComponent<Shop>()->_margins.Left, 8);
    EXPECT_FALSE(object->FindChild("_title")->GetComponent<Press>());
    EXPECT_FALSE(object->FindChild("Old"));
    EXPECT_TRUE(object->FindChild("New"));
    auto rows = object->FindChild("Rows")->Children();
    // Rows of the same name are matched by their place in the list. The second keeps its Key and
    // gets a Size, and the third is new.
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[1]->GetComponent<Words>()->Key, "two");
    EXPECT_EQ(rows[1]->GetComponent<Words>()->Size, 2);
}

TEST_F(TemplateTest, TheThemeGivesValuesToAll) {
    content.Write("theme.yaml", "{title: Shop, dear: [100, 200], large: 40}");
    content.Write("templates/Heading.yaml", Heading);
    content.Write("templates/Shop.yaml", R"(
Shop:
  components: {Shop: {_prices: $dear}}
  children:
    _title: {use: Heading, text: $title, size: $large}
    Price: {components: {Words: {Key: "$title"}}}
)");
    auto object = Copy("Shop");
    auto shop = object->GetComponent<Shop>();
    EXPECT_EQ(shop->_prices, (std::vector{100, 200}));
    EXPECT_EQ(shop->_title->Key, "Shop");
    EXPECT_EQ(shop->_title->Size, 40);
    // In quotes it is plain text, and the theme is not asked.
    EXPECT_EQ(object->FindChild("Price")->GetComponent<Words>()->Key, "$title");

    content.Write("theme.yaml", "{title: Market, dear: [], large: 1}");
    // No handle to the template is left, so it is dropped, and the next copy is built with the new
    // theme.
    AssetCache::UnloadUnused();
    EXPECT_EQ(Copy("Shop")->GetComponent<Shop>()->_title->Key, "Market");
}

TEST_F(TemplateTest, EachMistakeIsOneLineAndTheRestLoads) {
    content.Write("templates/Heading.yaml", Heading);
    // This mistake lies in a template that Test uses, so its error names this file and not the one
    // of the case.
    content.Write("templates/Circle.yaml", "Circle: {use: Circle}");
    struct Case {
        // Goes into the braces of Test; Error is what the line must end with.
        const char* Mistake;
        const char* Error;
    };
    const Case cases[] = {
        {"colour: red", "Test: an object has no key or parameter colour"},
        {"active: 1", "Test.active: expected true or false, found \"1\""},
        {"use: Nowhere", "Test: there is no template Nowhere"},
        {"use: Circle", "templates/Circle.yaml:1: Circle: the template Circle uses itself"},
        {"components: {Sop: {}}", "Test: there is no component Sop"},
        {"components: {Shop: {_titel: 1}}", "Test/Shop._titel: Shop has no such field"},
        {"components: {Shop: {_content: A/B}}", "Test/Shop._content: there is no object A/B"},
        {"components: {Shop: {_row: Rows/None}}", "Test/Shop._row: there is no ObjectTemplate Rows/None"},
        {"components: {Shop: }", "Test/Shop: expected fields in {}, or null to remove the component"},
        {"children: {Gone: null}", "Test: there is no Gone to remove"},
        {"children: {Child: }", "Test/Child: expected an object; an empty one is written {}, and null removes one"},
        {"{components: [Shop], children: {_title: {}}}", "Test/_title: has nothing in it that Shop._title can name"},
        {"components: {Shop: {_prices: $gone}}", "_prices: the theme has no value $gone"},
        {"{parameters: {a: b, b: a}, a: 1}", "Test: the parameter a sets itself"},
        {"{parameters: {a: Gone/Words.Key}, a: 1}", "Test: the parameter a sets Gone/Words.Key, which is not there"},
    };
    int number = 0;
    for (const Case& one : cases) {
        // Each case needs a name of its own, or the cache could answer with the template of an
        // earlier case.
        std::string name = "Test" + std::to_string(number++);
        std::string body = one.Mistake;
        // Turns colour: red into {colour: red}. Cases that bring their own braces are left as they
        // are.
        if (!body.starts_with('{'))
            body = "{" + body + "}";
        content.Write("templates/" + name + ".yaml", "Test: " + body);
        auto made = AssetCache::Load<ObjectTemplate>(name);
        // A mistake costs only its own part: there is still a template.
        EXPECT_TRUE(made) << one.Mistake;
        auto errors = client.TakeErrors();
        // Exactly one, so a mistake may not cause further errors. This has to stop the test, as
        // errors[0] is read next.
        ASSERT_EQ(errors.size(), 1u) << one.Mistake;
        // Only the two ends are compared, the path at the start and the message at the end; what
        // stands between them is left open.
        EXPECT_TRUE(errors[0].ends_with(one.Error)) << errors[0];
        EXPECT_TRUE(errors[0].starts_with("templates/")) << errors[0];
    }
}

}  // namespace
