/*
 * Turns reward data into prefab names and objects: a container's type and rarity become the name
 * of its model, an accepted result becomes the path of what lies inside, and card entries become
 * card models. Container models load in a routine that hands its result over through an Answer,
 * while the other functions return at once. Nothing is kept here between calls, so they can be
 * made in any order.
 */
#include "store/rewards/Rewards3dFactory.h"

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "collection/cards/CardFactory.h"
#include "config/GameManager.h"
#include "engine/SceneObject.h"
#include "store/OnTheTable.h"
#include "store/packs/PackAssetData.h"
#include "store/rewards/RewardCardGrid.h"
#include "store/rewards/RewardContainer.h"
#include "ui/animation/AnimationUtils.h"

namespace {

constexpr const char* ContainersPath = "AppBase/UI/Prefabs/3DUI/Rewards/Containers/";
constexpr const char* ContentsPath = "AppBase/UI/Prefabs/3DUI/Rewards/Contents/";
constexpr const char* PlainBook = "Book_Rarity_1";

// Rarities below Epic share the first model of books and scrolls. A bag has only two models, so a
// legendary one looks like an epic one.
std::string ModelOf(RewardContainerType type, RewardRarity rarity) {
    std::string suffix = rarity < RewardRarity::Epic         ? "_Rarity_1"
                         : rarity == RewardRarity::Epic      ? "_Rarity_2"
                         : rarity == RewardRarity::Legendary ? "_Rarity_3"
                                                             : "";
    switch (type) {
        using enum RewardContainerType;
        case Bag:
            return rarity < RewardRarity::Epic ? "Bag_Rarity_1" : "Bag_Rarity_2";
        case EventEntry:
            return "Bag_Rarity_2";
        case Book:
            return "Book" + suffix;
        case Scroll:
            return "Scroll" + suffix;
        case UpgradeBook:
            return "Book_Upgrade";
        case ZVQBook:
            return "Book_ZVQ";
        case BrennachBook:
            return "Book_Brennach";
        case QuellinBook:
            return "Book_Quellin";
        case Box:
        case StoryScroll:
            return ToString(type);
        default:
            // A type without a trait ends at the plain book whatever its rarity.
            // GetRewardContainer leans on this when it asks for None as its second choice.
            return TraitOfBook(type).empty() ? PlainBook : "Book_Trait_" + TraitOfBook(type);
    }
}

// The hash of the result itself is tried first, then the type id of its item, but only if that
// item is a bundle and the sole one. A hash of zero ends the search before the items are looked
// at.
const PackAssetData::Kind* FindPack(const AcceptRewardResult& result) {
    if (result.bundleTypeHash == 0)
        return nullptr;
    if (const PackAssetData::Kind* kind = PackAssetData::Find(result.bundleTypeHash))
        return kind;
    bool isOneBundle = result.items.size() == 1 && result.items[0].type == "bundle";
    return isOneBundle ? PackAssetData::Find(result.items[0].typeId) : nullptr;
}

}  // namespace

std::string Rewards3dFactory::GetContainerName(RewardContainerType type, RewardRarity rarity) {
    return "RewardContainer_" + ModelOf(type, rarity);
}

std::string Rewards3dFactory::GetRewardPrefabPath(const AcceptRewardResult& result) {
    // Rows are tried from top to bottom and the first match wins, so a larger threshold must stand
    // above a smaller one for the same amount. 12 gold give Generic_Coin_02, 10 give
    // Generic_Coin_01, and 3 tickets give Generic_Tickets_02.
    constexpr struct {
        int32_t AcceptRewardResult::* Amount;
        int32_t Least;
        const char* Name;
    } Heaps[] = {{&AcceptRewardResult::gold, 11, "Generic_Coin_02"},
                 {&AcceptRewardResult::gold, 1, "Generic_Coin_01"},
                 {&AcceptRewardResult::gems, 1, "Soulgem_01"},
                 {&AcceptRewardResult::tickets, 7, "Generic_Tickets_03"},
                 {&AcceptRewardResult::tickets, 2, "Generic_Tickets_02"},
                 {&AcceptRewardResult::tickets, 1, "Generic_Tickets_01"}};
    if (const PackAssetData::Kind* pack = FindPack(result))
        return pack->TemplatePath;
    for (const auto& heap : Heaps) {
        if (result.*heap.Amount >= heap.Least)
            return std::string(ContentsPath) + heap.Name;
    }
    return {};
}

std::vector<AcceptRewardResult::ItemType> Rewards3dFactory::CardItemsOf(const AcceptRewardResult& result) {
    std::vector<AcceptRewardResult::ItemType> items = result.items;
    std::erase_if(items, [](const auto& item) { return item.type != "card"; });
    return items;
}

Routine Rewards3dFactory::GetRewardContainer(RewardContainerType type, RewardRarity rarity, Ref<SceneObject> parent,
                                             Answer<Ref<RewardContainer>> loaded) {
    const std::string names[] = {GetContainerName(type, rarity), GetContainerName(RewardContainerType::None, rarity)};
    for (const std::string& name : names) {
        Answer<Ref<SceneObject>> model;
        co_await OnTheTable::Load(ContainersPath + name, parent, model);
        // A model without the component counts as a failure just like one that didn't load. It is
        // destroyed before the next name is tried, so that it doesn't stay behind under the
        // parent.
        if (auto container = model.Value() ? model.Value()->GetComponent<RewardContainer>() : nullptr)
            co_return loaded(container);
        SceneObject::Destroy(model.Value());
    }
    // Answered on failure too, since a caller that awaits the answer would otherwise wait for
    // good.
    loaded(nullptr);
}

std::vector<Ref<Card3D>> Rewards3dFactory::CloneCards(const std::vector<AcceptRewardResult::ItemType>& items) {
    std::vector<Ref<Card3D>> cards;
    for (const auto& item : items) {
        Ptr<Card> definition = GameManager::Instance().GetCard(item.typeId);
        // An entry with a count of 3 gives three models, one with a count of 0 none. Copies of an
        // unknown card are logged and left out, so the result can be shorter than the sum of the
        // counts.
        for (int32_t copy = 0; copy < item.count; ++copy) {
            if (!definition) {
                Log::Error(Format("Could not find the card with the typeId = {0}.", item.typeId));
                continue;
            }
            auto clientCard = Make<ClientCard>(definition);
            clientCard->Premium = item.isPremium;
            Ref<Card3D> card = cards.emplace_back(CardFactory::Instance()->CloneCard());
            card->Object().SetActive(true);
            card->SetLayoutStyle(CardVisualLayoutType::Default);
            card->SetCardAndRefreshVisuals(clientCard, nullptr);
            card->HideMechanicKeywordIcons();
            AnimationUtils::SetLayerRecursive(card->Object(), "3DUI");
        }
    }
    return cards;
}
