/*
 * Draws two pages, one that opens card packages and one that turns cards into gems and back. The
 * packages page shows the last delivery, offers packages by key and by id, and follows a mass
 * opening through callbacks that write progress and a results flag into the tab. On the crafting
 * page, the list on the right sets the current card in the crafting service, and the left side
 * reads it back from there, so the service is the only link between the two. Crafting needs a
 * fetched inventory first.
 */
#include "devtools/panel/tabs/CardTabs.h"

#include "services/features/collection/ClientCardDataLookupProvider.h"
#include "services/features/collection/Crafting.h"
#include "services/features/collection/Inventory.h"
#include "services/features/shop/Packages.h"

namespace PanelTabs {

// Falls back to the number itself when the lookup has no such card, so a row still says what it is
// about.
static std::string NameOfCard(int32_t typeHash) {
    Ptr<ClientCardData> card = Services().Inventory->ClientCardDataLookup().GetCard(typeHash);
    return card ? card->Name : std::to_string(typeHash);
}

// There are two ways to have nothing: no response yet, which leaves just the title, and a response
// without a delivery, which still shows its result code.
static void DrawDelivery(const std::optional<DeliverResponse>& delivery) {
    Gui::Column place;
    Gui::Label("***Recent Delivery Result***");
    if (!delivery)
        return;
    Line("ResultCode: {0}", delivery->resultCode);
    if (!delivery->delivered)
        return;
    Line("XP: {0}", delivery->delivered->xp);
    Line("Soft Currency: {0}", delivery->delivered->softCurrency);
    Gui::Label("Items");
    for (const auto& item : delivery->delivered->items) {
        // Only for cards is the hash looked up as a name; other types show the bare number.
        if (item.type == "card")
            Line("{0}: {1} {2}", item.type, NameOfCard(item.typeHash), item.isPremium ? "Premium" : "");
        else
            Line("{0}: {1}", item.type, item.typeHash);
    }
}

static void DrawFacts(const Crafting& crafting) {
    Gui::Column place;
    // The lines below read through the current card type, so they must not be reached without one.
    if (!crafting.CurrentCardType())
        return Gui::Label("None Selected");
    Line("Available Gems: {0}", crafting.CurrentGems());
    Line("Type: {0} {1}", crafting.CurrentCardType()->TypeName, crafting.IsPremiumMode() ? "Premium" : "");
    Line("NumOwned: {0}", crafting.CurrentCount());
    Line("IsInDeck: {0}", crafting.IsInDeck());
    Line("Decks With Cardtype: {0}", Joined(crafting.DecksContainingCardType()));
    Line("Purchase Price: {0} gems", crafting.CurrentPurchasePrice());
    Line("Sell     Price: {0} gems", crafting.CurrentSellPrice());
}

static void DrawChosenCard(Crafting& crafting) {
    Gui::Column box(Boxed);
    Gui::Label("Selected CardType");
    Gui::Space(10);
    DrawFacts(crafting);

    // Where a purchase can be undone, that button takes the place of the sale, and the other way round.
    bool undoesPurchase = crafting.HasPurchaseUndo(), undoesSale = crafting.HasSellUndo();
    // The label, the enabling and the call all hang on the same flag. With a purchase to undo,
    // this button reads "Undo Last Action", can be pressed even if the card can't be sold, and
    // calls UndoPurchase. Without one it sells, provided CanSellCard agrees.
    if (ButtonIf(undoesPurchase || crafting.CanSellCard(), undoesPurchase ? "Undo Last Action" : "Sell", 200))
        undoesPurchase ? crafting.UndoPurchase() : crafting.Sell();
    // Both flags were read before the first button, so a press there doesn't change what this one
    // means within the same pass.
    if (ButtonIf(undoesSale || crafting.CanPurchaseCard(), undoesSale ? "Undo Last Action" : "Purchase", 200))
        undoesSale ? crafting.UndoSell() : crafting.Purchase();
    Gui::Space(5);
    if (Gui::Button("Finalize", Wide(300)))
        crafting.FinalizeCrafting(Ignored);
}

// --- Packages ---

void CardTabs::DrawGUIPackages() {
    DrawDelivery(Services().Packages->LastDeliverResponse());
    Gui::Label("***Unopened Packages***");
    RefreshButton("Refresh Packages", Services().Packages);
    DrawUnopened();
    DrawMassOpening();
}

void CardTabs::DrawUnopened() {
    Packages& packages = *Services().Packages;
    Gui::Column place;
    if (!packages.IsReady())
        return;
    Gui::Label("***By BundleType***");
    // Walks over a copy, because a press inside the loop calls the service, which may change its
    // own lookup while the loop still runs.
    for (const auto& [bundleKey, count] : std::map(packages.GetBundleKeyCountLookup())) {
        Gui::Row row;
        // Neither kind of delivery by key can be started here while a mass opening runs.
        if (ButtonIf(!packages.IsMassPackOpening(), "Deliver", 100))
            packages.DeliverPackageByBundleKey(bundleKey, Ignored);
        if (ButtonIf(!packages.IsMassPackOpening(), "Mass Deliver", 200))
            StartMassOpening(bundleKey);
        // The columns are those of the list by id. Here the key is the id, too.
        Cell(100, "{0}", bundleKey);
        Cell(100, "Remaining: {0}", count);
        Gui::Label(bundleKey);
    }
    Gui::Label("***By Package Id***");
    Gui::Scroll scroll(_packagesScrollPos, {.Height = 80});
    // A copy again, for the same reason as the map above.
    for (const PackageDescription& package : std::vector(packages.PackageDescriptions())) {
        Gui::Row row;
        if (Gui::Button("Deliver", Wide(100)))
            packages.DeliverPackage(package.packageId, Ignored);
        Cell(100, "{0}", package.packageId);
        Cell(100, "Remaining: {0}", package.numRemaining);
        Gui::Label(package.bundleKey);
    }
}

void CardTabs::DrawMassOpening() {
    Packages& packages = *Services().Packages;
    Gui::Label("***Mass Pack Opening");
    // One button for both directions. Started from here, the opening isn't bound to a key; the
    // buttons in the list above pass theirs.
    if (Gui::Button(packages.IsMassPackOpening() ? "Stop Opening" : "Start Opening", Wide(200)))
        packages.IsMassPackOpening() ? packages.StopMassPackOpening() : StartMassOpening("");
    // Shows 0 / 1 until the first progress call, then the numbers of the latest one, which also
    // remain after the end.
    Line("Progress: {0} / {1}", _massPackOpeningProgress, _massPackOpeningProgressTotal);
    if (!_showMassPackOpeningResults)
        return;
    // Only hides the list. The response stays with the service, and this pass still draws it once
    // more.
    _showMassPackOpeningResults = !Gui::Button("Clear Results");
    Gui::Scroll scroll(_massOpeningScrollPos);
    for (const auto& item : packages.LastMassPackOpeningResponse().delivered)
        Line("{0}: {1} regular, {2} premium", NameOfCard(item.typeHash), item.numRegular, item.numPremium);
}

void CardTabs::StartMassOpening(const std::string& bundleKey) {
    constexpr int32_t SecondsForEachCall = 1;
    // Captures the tab, as the calls come after this method has returned. Progress overwrites both
    // numbers together, so they belong to the same report.
    auto note = [this](int32_t opened, int32_t total) {
        _massPackOpeningProgress = opened;
        _massPackOpeningProgressTotal = total;
    };
    // The first callback runs for progress, the second for the outcome, and only the second makes
    // the results visible.
    Services().Packages->StartMassPackOpening(SecondsForEachCall, bundleKey, 0, Answered(note),
                                              Answered([this](auto&&) { _showMassPackOpeningResults = true; }));
}

// --- Crafting ---

void CardTabs::DrawGUICrafting() {
    // The whole page waits for the inventory; until then no crafting call can be made from it.
    if (!Services().Inventory->InventoryDescription())
        return Gui::Label("*** Must Fetch Inventory First ***");
    Gui::Space(30);
    Gui::Row columns;
    {
        // The scope ends the scrolling part before the list is drawn, so the list stands beside it
        // and doesn't scroll with it.
        Gui::Scroll column(_craftingScrollPos);
        DrawChosenCard(*Services().Crafting);
        DrawExtras();
    }
    DrawCraftableCards();
}

void CardTabs::DrawExtras() {
    Crafting& crafting = *Services().Crafting;
    Gui::Column box(Boxed);
    Gui::Label("Soul Trap Extras Report");
    Gui::Space(10);
    // Fills the report that the lines further down read on each pass. It only counts; the next
    // button is the one that traps.
    if (Gui::Button("Generate", Wide(160)))
        crafting.GenerateSoulTrapExtrasReport(Crafting::SoulTrapPriority::TrapAll);
    if (Gui::Button("Soul Trap Extras", Wide(160)))
        crafting.SoulTrapExtras(Crafting::SoulTrapPriority::TrapAll,
                                Answered([this](uint32_t gems) { _trappedGemsAmount = gems; }));
    // Keeps the gems of the last answer, or 0 before there was one; generating a report doesn't
    // touch it.
    Line("Trapped Gems Result: {0}", _trappedGemsAmount);
    Gui::Space(5);
    const auto& report = crafting.SoulTrapExtrasReport();
    Line("numCommon: {0}", report.numCommon);
    Line("numRare: {0}", report.numRare);
    Line("numEpic: {0}", report.numEpic);
    Line("numLegendary: {0}", report.numLegendary);
    Line("numCommonGems: {0}", report.numCommonGems);
    Line("numRareGems: {0}", report.numRareGems);
    Line("numEpicGems: {0}", report.numEpicGems);
    Line("numLegendaryGems: {0}", report.numLegendaryGems);
    Line("numTotalGems: {0}", report.numTotalGems());
}

void CardTabs::DrawCraftableCards() {
    // Asked for anew instead of being passed in, so it is tested here again before use.
    Ptr<Inventory::InventoryDesc> inventory = Services().Inventory->InventoryDescription();
    if (!inventory)
        return;
    Gui::Column box({.Width = 400, .Style = "box"});
    Gui::Label("All Cards");
    {
        Gui::Row row;
        Cell(75, "Filter");
        _craftingCardFilterString = Gui::TextField(_craftingCardFilterString, Wide(200));
    }
    // Looks for the filter anywhere in the name and minds upper and lower case: "wolf" doesn't
    // find "Dire Wolf". An empty filter is found at position 0 of each name and lists everything.
    auto isListed = [this](const auto& type) {
        return type->TypeName.find(_craftingCardFilterString) != std::string::npos;
    };
    _craftable.Draw(inventory->cardTypes, isListed, [](const Ptr<InventoryCardType>& type) {
        Gui::Row row;
        // Each card type gets two buttons, regular first. A press makes that type and kind the
        // current card, which the left side shows and acts on.
        for (bool isPremium : {false, true}) {
            if (ButtonIf(type->CanCraft, isPremium ? "Premium" : "Regular", 75))
                Services().Crafting->SetCardType(type, isPremium);
        }
        Gui::Label(type->TypeName);
        return true;
    });
}

}  // namespace PanelTabs
