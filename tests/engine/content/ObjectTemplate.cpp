#include "engine/content/ObjectTemplate.h"

#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/engine/TestContent.h"

namespace {

class Words : public Component {
    DESCRIBED(Words, Component)

public:
    std::string Key;
    int Size = 12;
};
DESCRIBE(Words) {
    FIELD(Key);
    FIELD(Size);
}

class Press : public Component {
    DESCRIBED(Press, Component)
};
DESCRIBE(Press) {}

struct Margins {
    DESCRIBED(Margins)

    int Left = 1;
    int Right = 1;
};
DESCRIBE(Margins) {
    FIELD(Left);
    FIELD(Right);
}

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
DESCRIBE(Shop) {
    FIELD(_title);
    FIELD(_closeButton);
    FIELD(_content);
    FIELD(_tabs);
    FIELD(_row);
    FIELD(_margins);
    FIELD(_prices);
}

class TemplateTest : public testing::Test {
protected:
    Ref<SceneObject> Copy(std::string_view name) { return SceneObject::Copy(AssetCache::Load<ObjectTemplate>(name)); }

    TestContent content;
    TestClient client;
};

TEST_F(TemplateTest, ObjectsAreBoundToReferencesByNameAndPath) {
    content.Write("templates/Shop.yaml", R"(
Shop:
  tag: window
  layer: 5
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
    EXPECT_EQ(shop->_closeButton->Name(), "Picture");
    EXPECT_EQ(shop->_content, object->FindChild("Pages/First page"));
    EXPECT_FALSE(shop->_content->IsActive());
    EXPECT_EQ(shop->_content->Layer(), 5);
    ASSERT_EQ(shop->_tabs.size(), 2u);
    EXPECT_EQ(shop->_tabs[1]->Size, 9);
}

}  // namespace
