#pragma once

#include <gtest/gtest.h>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "localserver/collection/Possessions.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "tests/support/app/TestGame.h"
#include "ui/localisation/LocalizationManager.h"

// A player at the stall, with 1000 gold.
class Shopper : public TestGame {
public:
    using TestGame::TestGame;

    LocalServer::Possessions Owned() { return {Backend, Ouid}; }
    bool HasGold(int32_t gold) {
        return Until([=] { return ShopAccess::Gold() == gold; });
    }
    bool Lose(std::string_view name) {
        return Until([=] { return !Find(name); });
    }
    bool Read(std::string_view name, const std::string& text) {
        return Until([&] { return Find(name) && TextOf(name) == text; });
    }

    // Presses a tile of the store's window, and waits for the first page.
    bool Browse(std::string_view section) {
        return Press("_storeBtn") && Reach("StoreState") && Press(section) && See("Offer") && Reach("StoreState");
    }
    static const CatalogItem& BundleOfTheWeek() {
        return **std::ranges::find_if(ShopAccess::Items(), [](const auto& item) { return item->HasTag("Featured"); });
    }
    // Its tile on the page that is shown.
    static Ref<SceneObject> Offer(std::string_view key) {
        for (const Ptr<CatalogItem>& item : ShopAccess::Items()) {
            for (const Ref<SceneObject>& tile : item->itemKey == key ? FindAll("Offer") : Tiles()) {
                if (tile->FindChild("Board/Caption")->GetComponent<Label>()->Text() == item->summaryTitle)
                    return tile;
            }
        }
        return nullptr;
    }
    // The last page fades out, and the next one in.
    bool ReachPage() {
        Run(0.1);
        return Until([] {
                   auto page = Find("_panelPurchases");
                   return page && page->GetComponent<CanvasGroup>()->Alpha() == 1;
               }) &&
               Reach("StoreState");
    }
    // Pages on until it is there.
    Ref<SceneObject> PageTo(std::string_view key) {
        constexpr int MostPages = 10;
        for (int page = 0; page < MostPages && !Offer(key); page++) {
            Press("_pageRightBtn");
            ReachPage();
        }
        return Offer(key);
    }

private:
    using Tiles = std::vector<Ref<SceneObject>>;
};
