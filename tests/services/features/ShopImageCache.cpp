#include "services/features/shop/ShopImageCache.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/MurmurHash3.h"
#include "tests/support/localserver/TestBackend.h"

namespace {

class Window : public TestBackend {
public:
    Window() {
        SignOn();
        Cache = Add<ShopImageCache>();
        for (const char* key : {"a", "b", "c", "d"})
            Http.Answer("GET", std::string("/") + key, {.Body = Picture(1000, 1000).EncodePng()});
    }

    Ptr<CatalogItem> AddOffer(const std::string& key, std::vector<std::string> tags = {}) {
        auto item = Make<CatalogItem>();
        item->itemKey = key;
        item->imageUrl = "http://shop/" + key;
        item->tags = std::move(tags);
        Cache->AddShopItem(item);
        return item;
    }
    void Ensure(const std::vector<std::string>& keys) {
        bool isDone = false;
        Cache->EnsureImages(keys, [&] { isDone = true; });
        Run(1);
        EXPECT_TRUE(isDone);
    }
    static std::string FileOf(const std::string& key) {
        return Files::Join(Files::PersistentFolder(),
                           "ShopImageCache/img_" + std::to_string(MurmurHash3::Hash("http://shop/" + key)) + "_2.png");
    }
    bool ShowsPlaceholder(const Ptr<CatalogItem>& item) const {
        return item->texture && item->texture == ServicesManager::Instance()->PlaceholderShopImage();
    }
    size_t Downloads(const std::string& key) const { return Http.RequestsTo("/" + key).size(); }

    Ref<ShopImageCache> Cache;
};

}  // namespace

TEST(ShopImageCache, DownloadsEachPictureOnce) {
    Window window;
    Ptr<CatalogItem> a = window.AddOffer("a");
    window.Run(1);
    EXPECT_EQ(window.Downloads("a"), 0u);

    window.Ensure({"a", "unknown"});
    ASSERT_TRUE(a->texture);
    EXPECT_EQ(a->texture->Width(), 1000);
    EXPECT_TRUE(Files::Exists(Window::FileOf("a")));

    window.Cache->Abort();
    EXPECT_FALSE(a->texture);
    window.Cache->AddShopItem(a);
    window.Ensure({"a"});
    EXPECT_TRUE(a->texture);
    EXPECT_EQ(window.Downloads("a"), 1u);

    // A damaged file is replaced.
    window.Cache->FreeResidentTextures();
    Files::Write(Window::FileOf("a"), "no picture");
    window.Ensure({"a"});
    EXPECT_EQ(a->texture->Width(), 1000);
    EXPECT_EQ(window.Downloads("a"), 2u);
}

TEST(ShopImageCache, PlaceholdersStandInForWhatCannotBeHad) {
    Window window;
    window.Http.Answer("GET", "/broken", {.Body = "no picture"});
    Ptr<CatalogItem> missing = window.AddOffer("missing");
    Ptr<CatalogItem> broken = window.AddOffer("broken");
    Ptr<CatalogItem> personal = window.AddOffer("a", {"TargetedSale"});
    window.Ensure({"missing", "broken", "a"});
    window.Ensure({"missing", "broken", "a"});
    EXPECT_TRUE(window.ShowsPlaceholder(missing));
    EXPECT_TRUE(window.ShowsPlaceholder(broken));
    EXPECT_TRUE(window.ShowsPlaceholder(personal));
    EXPECT_EQ(window.Downloads("missing"), 1u);
    EXPECT_EQ(window.Downloads("a"), 0u);
    EXPECT_EQ(window.TakeErrors().size(), 1u);
}

TEST(ShopImageCache, MakesRoomForThePicturesAskedForLast) {
    Window window;
    Ptr<CatalogItem> a = window.AddOffer("a"), b = window.AddOffer("b"), c = window.AddOffer("c");
    Ptr<CatalogItem> d = window.AddOffer("d");
    window.Ensure({"a"});
    window.Ensure({"b"});
    window.Ensure({"c"});
    EXPECT_FALSE(a->texture);
    EXPECT_TRUE(b->texture && c->texture);

    // A single picture stays for now, and goes first later.
    b->KeepTextureResident = true;
    bool isThere = false;
    window.Cache->EnsureSingleImage("d", [&](bool answer) { isThere = answer; });
    window.Run(1);
    EXPECT_TRUE(isThere);
    EXPECT_TRUE(b->texture && c->texture && d->texture);
    window.Ensure({"c"});
    EXPECT_FALSE(d->texture);
    EXPECT_TRUE(b->texture && c->texture);

    window.Ensure({"a", "b", "c", "d"});
    EXPECT_TRUE(a->texture && b->texture && c->texture && d->texture);
    EXPECT_EQ(window.Downloads("a"), 1u);
    window.Cache->EnsureSingleImage("unknown", [&](bool answer) { isThere = answer; });
    EXPECT_FALSE(isThere);
}
