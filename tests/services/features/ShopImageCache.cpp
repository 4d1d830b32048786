/*
 * Checks how pictures of shop offers get from the network to a file and from there into memory,
 * and what is shown when that fails. Stall serves four pictures and counts their downloads, so a
 * test can tell a picture read from its file from one fetched again. Offers must be added to the
 * cache before their images are asked for by key. The tests then free textures, spoil files or ask
 * for more pictures than there is room for.
 */
#include "services/features/shop/ShopImageCache.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/MurmurHash3.h"
#include "tests/support/localserver/ClientWithBackend.h"

namespace {

// A shop with four pictures, of which two have room in memory at a time.
class Stall : public ClientWithBackend {
public:
    Stall() {
        SignOn();
        Cache = Add<ShopImageCache>();
        for (const char* key : {"a", "b", "c", "d"})
            Http.Answer("GET", std::string("/") + key, {.Body = Picture(1000, 1000).EncodePng()});
    }

    // The key also makes up the address, so an offer with another key than a to d has no picture
    // to fetch unless the test provides one.
    Ptr<CatalogItem> AddOffer(const std::string& key, std::vector<std::string> tags = {}) {
        auto item = Make<CatalogItem>();
        item->itemKey = key;
        item->imageUrl = "http://shop/" + key;
        item->tags = std::move(tags);
        Cache->AddShopItem(item);
        return item;
    }
    // The callback must come within a second for unknown keys and failed downloads too, since it
    // tells that the work is over and not that it went well.
    void Ensure(const std::vector<std::string>& keys) {
        bool isDone = false;
        Cache->EnsureImages(keys, [&] { isDone = true; });
        Run(1);
        EXPECT_TRUE(isDone);
    }
    // With the version of such files at its end.
    static std::string FileOf(const std::string& key) {
        // The name is made from the hash of the whole address, not of the key.
        return Files::Join(Files::PersistentFolder(),
                           "ShopImageCache/img_" + std::to_string(MurmurHash3::Hash("http://shop/" + key)) + "_2.png");
    }
    // An item without a texture doesn't count, even if there were no placeholder to compare with.
    bool ShowsPlaceholder(const Ptr<CatalogItem>& item) const {
        return item->texture && item->texture == ServicesManager::Instance()->PlaceholderShopImage();
    }
    size_t Downloads(const std::string& key) const { return Http.RequestsTo("/" + key).size(); }

    Ref<ShopImageCache> Cache;
};

}  // namespace

TEST(ShopImageCache, DownloadsEachPictureOnce) {
    Stall stall;
    Ptr<CatalogItem> a = stall.AddOffer("a");
    stall.Run(1);
    // Adding an offer fetches nothing; the download waits until somebody asks for the picture.
    EXPECT_EQ(stall.Downloads("a"), 0u);

    stall.Ensure({"a", "unknown"});
    ASSERT_TRUE(a->texture);
    EXPECT_EQ(a->texture->Width(), 1000);
    EXPECT_TRUE(Files::Exists(Stall::FileOf("a")));

    // Abort drops the textures and the offers, so the item has to be added again. The count of
    // downloads stays at 1, which shows that the second picture came from the file.
    stall.Cache->Abort();
    EXPECT_FALSE(a->texture);
    stall.Cache->AddShopItem(a);
    stall.Ensure({"a"});
    EXPECT_TRUE(a->texture);
    EXPECT_EQ(stall.Downloads("a"), 1u);

    // A damaged file is replaced.
    stall.Cache->FreeResidentTextures();
    Files::Write(Stall::FileOf("a"), "no picture");
    stall.Ensure({"a"});
    EXPECT_EQ(a->texture->Width(), 1000);
    EXPECT_EQ(stall.Downloads("a"), 2u);
}

TEST(ShopImageCache, PlaceholdersStandInForWhatCannotBeHad) {
    Stall stall;
    stall.Http.Answer("GET", "/broken", {.Body = "no picture"});
    Ptr<CatalogItem> missing = stall.AddOffer("missing");
    Ptr<CatalogItem> broken = stall.AddOffer("broken");
    Ptr<CatalogItem> personal = stall.AddOffer("a", {"TargetedSale"});
    stall.Ensure({"missing", "broken", "a"});
    // Asked for twice, but a picture that failed isn't tried again: one download for the missing
    // one. The personal offer isn't fetched at all, although a picture lies ready under its key.
    stall.Ensure({"missing", "broken", "a"});
    EXPECT_TRUE(stall.ShowsPlaceholder(missing));
    EXPECT_TRUE(stall.ShowsPlaceholder(broken));
    EXPECT_TRUE(stall.ShowsPlaceholder(personal));
    EXPECT_EQ(stall.Downloads("missing"), 1u);
    EXPECT_EQ(stall.Downloads("a"), 0u);
    EXPECT_EQ(stall.TakeErrors().size(), 1u);
}

TEST(ShopImageCache, APictureThatCannotBeKeptIsFetchedTwiceAtMost) {
    Stall stall;
    Ptr<CatalogItem> a = stall.AddOffer("a");
    // A folder lies where its file belongs.
    Files::MakeFolders(Stall::FileOf("a"));
    stall.Ensure({"a"});
    EXPECT_TRUE(stall.ShowsPlaceholder(a));
    // The picture arrives but can't be written, so it is fetched once more and then given up for
    // the placeholder. Without that limit the download would repeat for as long as the folder is
    // there.
    EXPECT_EQ(stall.Downloads("a"), 2u);
    stall.TakeErrors();
}

TEST(ShopImageCache, MakesRoomForThePicturesAskedForLast) {
    Stall stall;
    Ptr<CatalogItem> a = stall.AddOffer("a"), b = stall.AddOffer("b"), c = stall.AddOffer("c");
    Ptr<CatalogItem> d = stall.AddOffer("d");
    stall.Ensure({"a"});
    stall.Ensure({"b"});
    stall.Ensure({"c"});
    EXPECT_FALSE(a->texture);
    EXPECT_TRUE(b->texture && c->texture);

    // A picture that is asked for alone takes no other's room at first, but is the first to go later.
    b->KeepTextureResident = true;
    bool isThere = false;
    stall.Cache->EnsureSingleImage("d", [&](bool answer) { isThere = answer; });
    stall.Run(1);
    EXPECT_TRUE(isThere);
    EXPECT_TRUE(b->texture && c->texture && d->texture);
    // Now room is made again. The picture d goes although it was loaded last, because it was asked
    // for alone; b stays because it is marked to be kept, and c because it is wanted now.
    stall.Ensure({"c"});
    EXPECT_FALSE(d->texture);
    EXPECT_TRUE(b->texture && c->texture);

    // What one request asks for must be there together, even if it is more than there is room for.
    // The picture a had been dropped and comes back from its file, still with one download.
    stall.Ensure({"a", "b", "c", "d"});
    EXPECT_TRUE(a->texture && b->texture && c->texture && d->texture);
    EXPECT_EQ(stall.Downloads("a"), 1u);
    // isThere is still true from before, so false shows that the callback has run, and without a
    // Run, at once.
    stall.Cache->EnsureSingleImage("unknown", [&](bool answer) { isThere = answer; });
    EXPECT_FALSE(isThere);
}
