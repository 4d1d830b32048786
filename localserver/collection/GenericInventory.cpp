/*
 * Tells players which avatars, titles and card backs they can use and which are locked, and stores
 * their choice. The catalog is built from the game content on first use and shared by all
 * accounts; what a player owns comes from Possessions, and the choice from a map in the account.
 * The name of a category is the key in the catalog, in calls and in that map, so renaming one cuts
 * accounts off from their stored choices.
 */
#include "localserver/collection/GenericInventory.h"

#include "base/Lists.h"
#include "localserver/Content.h"
#include "localserver/Texts.h"
#include "localserver/collection/Possessions.h"

namespace LocalServer {

// Everybody has some of these items; the rest is granted by other services.

namespace {

struct Item {
    std::string Key;
    bool IsFree = false;
    // Left out of the locked ones, too: players hear of it only when they own it.
    bool IsHidden = false;
};

// `Usual` stands in as the selected item until the player has chosen one.
struct Category {
    std::string Name;
    std::vector<Item> Items;
    std::string Usual;
};

std::vector<Category> MakeCategories() {
    const GameConfiguration& content = Content();
    Category avatars{"avatar", {}, {}};
    for (const Ptr<AvatarData>& avatar : content.AvatarCollection->Avatars) {
        avatars.Items.push_back({avatar->ResourceId.UniqueName, true});
        // The content names the fallback by its id, while items go by their unique names, so the
        // name is picked up in passing.
        if (avatar->ResourceId.Id == content.AvatarCollection->FallbackAvatar.resourceId)
            avatars.Usual = avatar->ResourceId.UniqueName;
    }
    Category titles{"title", {}, "title_newcomer"};
    for (const Ptr<TitleData>& title : content.Titles) {
        const std::string& key = title->ResourceId.UniqueName;
        titles.Items.push_back({key, key == titles.Usual, title->Hidden});
    }
    // `Usual` is the bare name of the type here, whereas the items below carry keys from ItemKey.
    // SelectedBy converts it before clients see it.
    Category backs{"cardback", {}, ToString(CardBackType::Default)};
    for (const Ptr<CardBackData>& back : content.CardSharedGraphics->CardBackDataList)
        backs.Items.push_back(
            {Possessions::ItemKey(backs.Name, ToString(back->Type)), back->Type == CardBackType::Default});
    return {avatars, titles, backs};
}

const std::vector<Category>& Categories() {
    // Built once and never changed, so pointers to categories and items, as SetSelected takes
    // them, stay good.
    static const std::vector<Category> categories = MakeCategories();
    return categories;
}

bool IsAvailable(const Category& category, const Item& item, const Possessions& owned) {
    return item.IsFree || owned.HasItem(category.Name, item.Key);
}

JsonValue Describe(const Category& category, const Possessions& owned, const std::string& selected,
                   const std::string& language) {
    JsonValue available{JsonValue::List()};
    // One text for each item of `available`; an empty one leaves the usual text.
    JsonValue descriptions{JsonValue::List()};
    JsonValue locked{JsonValue::List()};
    for (const Item& item : category.Items) {
        if (IsAvailable(category, item, owned)) {
            available.Append(item.Key);
            descriptions.Append(owned.IsBought(category.Name, item.Key) ? Texts::Get(language, "titles.bought") : "");
        } else if (!item.IsHidden) {
            locked.Append(item.Key);
        }
    }
    return JsonValue()
        .Set("category", category.Name)
        .Set("selected", selected)
        .Set("available", available)
        .Set("descriptions", descriptions)
        .Set("locked", locked);
}

JsonValue Fetch(LocalBackend& backend, const Action& action) {
    JsonValue described{JsonValue::List()};
    auto selected = GenericInventory::SelectedBy(backend.AccountOf(action.Ouid));
    const std::string language = action.Request.Parameter("lang");
    // The account remembers the language of the latest fetch, and is changed only when that
    // differs.
    if (backend.AccountOf(action.Ouid).language != language)
        backend.ChangeAccount(action.Ouid).language = language;
    for (const Category& category : Categories())
        described.Append(Describe(category, {backend, action.Ouid}, selected[category.Name], language));
    return JsonValue().Set("categories", described);
}

JsonValue SetSelected(LocalBackend& backend, const Action& action) {
    const std::string key = action.Body["itemKey"].AsText();
    const Category* category = Lists::Find(Categories(), action.Body["category"].AsText(), &Category::Name);
    // An unknown category gives no item either, so the check below needs to test only the item
    // before it uses both pointers.
    const Item* item = category ? Lists::Find(category->Items, key, &Item::Key) : nullptr;
    // Keys outside the catalog and items that are still locked are refused, so no choice is stored
    // that the player could not use at that time.
    if (!item || !IsAvailable(*category, *item, {backend, action.Ouid}))
        return LocalBackend::Failure(ResultCode::BadParameters);
    backend.ChangeAccount(action.Ouid).selected[category->Name] = key;
    return JsonValue();
}

const BackendPart genericInventory([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::GenericInventory, "fetch", &Fetch);
    backend.ForPlayers(EndpointType::GenericInventory, "setSelected", &SetSelected);
});

}  // namespace

OrderedMap<std::string, std::string> GenericInventory::SelectedBy(const Account& account) {
    OrderedMap<std::string, std::string> selected;
    // Each category gets an entry, chosen or not, so Fetch finds one for whatever it describes.
    for (const Category& category : Categories()) {
        const std::string* chosen = account.selected.Find(category.Name);
        // A stored choice is already the key of an item, but the usual card back is not; both take
        // the same way through ItemKey.
        selected[category.Name] = Possessions::ItemKey(category.Name, chosen ? *chosen : category.Usual);
    }
    return selected;
}

}  // namespace LocalServer
