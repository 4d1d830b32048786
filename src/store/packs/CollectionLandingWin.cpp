/*
 * Shows the player's packs by kind, with totals for regular and legendary ones, and passes the
 * clicks on two buttons on as events. CollectionLandingWin::UpdateUi reads the package list from
 * the services and hands the grouped and counted packs to the summary, which rebuilds its items
 * from a template. The icons come later, through coroutines.
 */
#include "store/packs/CollectionLandingWin.h"

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/CoroutineHandler.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"

DESCRIBE(PackSummaryItem, PackIcon, CountText);
DESCRIBE(CollectionLandingPackSummary, _itemContainer, _regularCountText, _legendaryCountText);

void CollectionLandingPackSummary::UpdateUi(const std::vector<CardPackGroup>& cardPackGroups,
                                            PackAssetData::Counts counts) {
    constexpr const char* CountTextFormat_ = "x{0}";
    // The template stays in the container, hidden, and is the one child spared below, so the next
    // update can copy it again.
    Ref<SceneObject> itemTemplate = _itemContainer->Child(0);
    itemTemplate->SetActive(false);
    for (const Ref<SceneObject>& child : _itemContainer->Children()) {
        if (child != itemTemplate)
            SceneObject::Destroy(child);
    }
    _regularCountText->SetText(Format(CountTextFormat_, counts.Regular));
    _legendaryCountText->SetText(Format(CountTextFormat_, counts.Legendary));
    for (const CardPackGroup& group : cardPackGroups) {
        auto item = SceneObject::Copy(*itemTemplate, _itemContainer.Get())->GetComponent<PackSummaryItem>();
        // The copy is made from an inactive object, so it has to be switched on.
        item->Object().SetActive(true);
        item->CountText->SetText(std::to_string(group.Count));
        auto show = [item](const Asset<Sprite>& icon) {
            // The icon may arrive after a further update has destroyed the item, or may not arrive
            // at all.
            if (item && icon)
                item->PackIcon->SetSprite(icon);
        };
        CoroutineHandler::Start(
            UIResourceManager::RequestImageSprite(PackAssetData::GetPackSmallIconPath(group.Key), show, "png"));
    }
}

DESCRIBE(CollectionLandingWin, _cardCollectionBtn, _packOpenBtn, _packSummary);

void CollectionLandingWin::Created() {
    _cardCollectionBtn->OnClick.Add(this, [this] { OnCardCollection(); });
    _packOpenBtn->OnClick.Add(this, [this] { OnPackOpen(); });
}

void CollectionLandingWin::UpdateUi() {
    auto services = ServicesManager::Instance();
    // Until the packages are ready, the summary keeps what it showed before.
    if (!services || !services->Packages->IsReady())
        return Log::Warning("CollectionLandingWin.UpdateUi() Packages services isn't ready, doing nothing");
    const std::vector<PackageDescription>& packages = services->Packages->PackageDescriptions();
    _packSummary->UpdateUi(PackAssetData::GetCardPackGroups(packages), PackAssetData::GetCardPackCounts(packages));
}
