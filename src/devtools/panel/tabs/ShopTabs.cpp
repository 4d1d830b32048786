/*
 * Draws the shop catalog and the two arenas, and sends purchases and arena moves to the services
 * when a button is clicked. The shop page hands the catalog to the long list, which draws through
 * DrawItem, where the player's gold is checked before a purchase is offered. The arena page looks
 * for a run of each type: with one it draws the picks, matches and deck, without one the purchase
 * buttons. Only shop purchases wait for an answer, which unlocks the buttons; the other requests
 * ignore theirs.
 */
#include "devtools/panel/tabs/ShopTabs.h"

#include <algorithm>

#include "base/DateTime.h"
#include "engine/draw/Texture.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Shop.h"

namespace PanelTabs {

namespace {

// Zero stands for no time and gives an empty text, not a date in 1970.
std::string LocalTime(int64_t unixSeconds) {
    return unixSeconds == 0 ? "" : DateTime::FromUnixSeconds(static_cast<double>(unixSeconds)).ToLocal().ToIsoText();
}

void DrawSale(const TargetedSale& sale) {
    Line("itemKey: {0}", sale.itemKey);
    Line("title: {0}", sale.title);
    Line("description: {0}", sale.description);
    Line("isSeen: {0}", sale.isSeen);
    Line("showPopupOnSeen: {0}", sale.showPopupOnSeen);
    Line("secondsRemaining: {0}", sale.CurrentSecondsRemaining());
    // Marks it as seen, whatever the button says.
    if (Gui::Button("Set Sent", Wide(200)))
        Services().Shop->SetTargetedSaleSeen(Ignored);
}

// Both arena types show the same two prices, since the costs belong to the shared data and not to
// a run; the type only tells the service which arena is bought.
void DrawArenaPurchase(const std::string& arenaType, const ArenaClientDataStruct& prices) {
    using Currency = Arena::ArenaPurchaseCurrencyType;
    Gui::Row row;
    Cell(100, "Purchase: ");
    if (Gui::Button(Format("{0} Gold", prices.costGold), Wide(100)))
        Services().Arena->Purchase(arenaType, Currency::Gold, Ignored);
    if (Gui::Button(Format("{0} Tickets", prices.costTickets), Wide(100)))
        Services().Arena->Purchase(arenaType, Currency::Tickets, Ignored);
}

void DrawArenaMatch(const ArenaClientInstance& run, const ArenaClientMatch& match) {
    {
        Gui::Row row;
        Gui::Space(30);
        // Any type other than versus counts as solo, both for the match type and for the mode.
        bool isVersus = run.arenaType == "versus";
        if (ButtonIf(match.canSelect, Format("orderIndex: {0}", match.orderIndex), 200)) {
            Services().Matching->MatchRequestAdd({.matchType = isVersus ? MatchType::Multi : MatchType::Solo,
                                                  .matchMode = isVersus ? MatchMode::VersusArena : MatchMode::SoloArena,
                                                  .arenaMatchOrderIndex = match.orderIndex},
                                                 Ignored);
        }
    }
    const std::pair<const char*, FormatArgument> facts[] = {
        {"scenarioModifierTypeHash", match.scenarioModifierTypeHash},
        {"scenarioTypeHash", match.scenarioTypeHash},
        {"avatarTypeHash", match.avatarTypeHash},
        {"featuredMatchTypeHash", match.featuredMatchTypeHash},
        {"deckTypeHash", match.deckTypeHash},
        {"laneTypeHash1", match.laneTypeHash1},
        {"laneTypeHash2", match.laneTypeHash2},
        {"wins", match.wins},
        {"losses", match.losses},
        {"completed", match.completed},
    };
    for (const auto& [name, value] : facts)
        Line("        {0}: {1}", name, value);
}

void DrawArenaPicks(const ArenaClientInstance& run) {
    {
        Gui::Row row;
        Cell(200, "  PotentialClassTypeHashes:");
        for (int32_t hash : run.potentialClassTypeHashes) {
            // Classes that the run still lists are drawn in every phase, but the condition holds
            // only during ClassSelection.
            if (ButtonIf(run.phase == ArenaPhase::ClassSelection, std::to_string(hash), 100))
                Services().Arena->SelectClass(run.arenaType, hash, Ignored);
        }
    }
    // A hash of 0 means that no class is chosen.
    Line("  SelectedClassTypeHash: {0}",
         run.selectedClassTypeHash ? std::to_string(run.selectedClassTypeHash) : "NONE");
    Gui::Row row;
    Cell(200, "  CardSelectionTypeHashes:");
    if (run.cardSelectionTypeHashes.empty())
        Cell(100, "NONE");
    for (int32_t hash : run.cardSelectionTypeHashes) {
        if (Gui::Button(std::to_string(hash), Wide(100)))
            Services().Arena->SelectCard(run.arenaType, hash, Ignored);
    }
}

void DrawArenaRun(const ArenaClientInstance& run) {
    if (Gui::Button("Resign", Wide(100)))
        Services().Arena->Resign(run.arenaType, Ignored);
    Gui::Row columns;
    {
        // The braces close this column before the deck box opens; both then stand side by side in
        // the row, which lasts to the end of the function.
        Gui::Column column(Wide(540));
        Line("  IsCompleted: {0}", run.isCompleted);
        Line("  HasRewards: {0}", run.hasRewards);
        Line("  Phase: {0}", run.phase);
        DrawArenaPicks(run);
        Gui::Label("  Matches:");
        for (const ArenaClientMatch& match : run.matches)
            DrawArenaMatch(run, match);
    }
    Gui::Space(2);
    Gui::Column box({.Width = 200, .Style = "box"});
    Gui::Label("*** Deck ***");
    for (int32_t hash : run.cardTypeHashes)
        Line("{0}", hash);
}

}  // namespace

void ShopTabs::DrawGUIShop() {
    Gui::Space(20);
    RefreshButton("Refresh Catalog", Services().Shop, 300);
    // Holding the pointer keeps this catalog alive for the whole pass, even if the service
    // replaces its own.
    Ptr<ShopCatalog> catalog = Services().Shop->ChannelCatalog();
    if (!catalog)
        return;
    Line("***Catalog (platform: {0}, currencyCode: {1})***", catalog->platform, catalog->currencyCode);
    Gui::Column box(Boxed);
    // The first callback is true for items without the unavailable tag, the second draws one item,
    // and the third adds the targeted sale when there is one.
    _catalog.Draw(
        catalog->items, [](const Ptr<CatalogItem>& item) { return !item->HasTag("unavailable"); },
        [this](const Ptr<CatalogItem>& item) {
            DrawItem(*item);
            return true;
        },
        [&] {
            if (catalog->activeTargetedSale)
                DrawSale(*catalog->activeTargetedSale);
        });
}

void ShopTabs::DrawItem(const CatalogItem& item) {
    const Profile& profile = *Services().Profile;
    // IsReady is tested before the gold is read. A normal item for 100 can be bought with 100 gold
    // or more; with a price of 0 it can't be bought here.
    bool canBuy = _enablePurchaseButtons && item.priceGold > 0 && item.itemState == IChannelCatalogItemState::Normal &&
                  profile.IsReady() && profile.ProfileDescription().gold >= item.priceGold;
    Gui::Row row;
    if (ButtonIf(canBuy, Format("{0} G", item.priceGold), 75)) {
        // Cleared before the request, because an answer given at once would set it to true, and
        // clearing it afterwards would leave the buttons locked. One flag serves all items, so a
        // pending purchase blocks the others too.
        _enablePurchaseButtons = false;
        Services().Shop->PurchaseItem(item.itemKey, "", true, Answered([this] { _enablePurchaseButtons = true; }));
    }
    // An item without an end still gets a label of this width, which keeps the later columns in
    // line.
    Gui::Label(item.HasExpirationTime() ? Format("{0} s left", item.GetRemainingSeconds()) : "", Wide(100));
    Gui::Label(item.itemKey, Wide(150));
    Gui::Label(item.texture, {.Width = 100, .Height = 100});
    const std::pair<FormatArgument, float> texts[] = {
        {Joined(item.tags, ","), 75},   {item.itemState, 75},     {item.summaryTitle, 150},
        {item.summaryDescription, 200}, {item.detailsTitle, 150}, {item.detailsDescription, 200},
        {item.lockedText, 100},
    };
    for (const auto& [text, width] : texts)
        Cell(width, "{0}", text);
    Gui::TextField(item.imageUrl, Wide(200));
    Gui::Space(20);
    for (const FormatArgument& price : std::initializer_list<FormatArgument>{item.priceDisplay, item.priceDecimalCents,
                                                                             item.priceCents, item.priceGold})
        Cell(50, "{0}", price);
    Gui::Label(LocalTime(item.startTimeUnixUTC), Wide(160));
    Gui::Label(LocalTime(item.endTimeUnixUTC), Wide(160));
}

void ShopTabs::DrawGUIArena() {
    Gui::Space(30);
    if (Gui::Button("Refresh Arena", Wide(250))) {
        Services().Arena->Refresh();
        // The page also shows gold and tickets, which come from the profile.
        Services().Profile->Refresh();
    }
    Ptr<ArenaClientDataStruct> arenas = Services().Arena->ArenaClientData();
    if (!arenas || !Services().Profile->IsReady())
        return Gui::Label("Not yet loaded...");
    Line("Available Gold: {0}", Services().Profile->ProfileDescription().gold);
    Line("Available Tickets: {0}", Services().Profile->ProfileDescription().tickets);
    Gui::Scroll scroll(_arenaScrollPos);
    for (std::string arenaType : {"solo", "versus"}) {
        Gui::Column arena;
        Line("***{0}***", arenaType);
        // Takes the first run of this type. If the list holds only a solo run, the search for
        // versus reaches end() and the purchase buttons are drawn.
        auto run =
            std::ranges::find_if(arenas->instances, [&](const auto& run) { return run->arenaType == arenaType; });
        if (run == arenas->instances.end())
            DrawArenaPurchase(arenaType, *arenas);
        else
            DrawArenaRun(**run);
        Gui::Space(10);
    }
}

}  // namespace PanelTabs
