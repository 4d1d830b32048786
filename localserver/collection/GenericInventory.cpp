#include <algorithm>

#include "localserver/Content.h"
#include "localserver/Texts.h"
#include "localserver/collection/Possessions.h"

namespace LocalServer {

// What players dress up with. Some of it everybody has; the rest is granted by other services.

namespace {

struct Item {
    std::string Key;
    bool IsFree = false;
    // Nobody knows of it before it is owned.
    bool IsHidden = false;
};

struct Category {
    const char* Name;
    std::vector<Item> Items;
    std::string Usual;
};

std::vector<Category> Categories() {
    const GameConfiguration& content = Content();
    Category avatars{"avatar", {}, {}};
    for (const Ptr<AvatarData>& avatar : content.AvatarCollection->Avatars) {
        avatars.Items.push_back({avatar->ResourceId.UniqueName, true});
        if (avatar->ResourceId.Id == content.AvatarCollection->FallbackAvatar.resourceId)
            avatars.Usual = avatar->ResourceId.UniqueName;
    }
    Category titles{"title", {}, "title_newcomer"};
    for (const Ptr<TitleData>& title : content.Titles) {
        const std::string& key = title->ResourceId.UniqueName;
        titles.Items.push_back({key, key == titles.Usual, title->Hidden});
    }
    Category backs{"cardback", {}, ToString(CardBackType::Default)};
    for (const Ptr<CardBackData>& back : content.CardSharedGraphics->CardBackDataList)
        backs.Items.push_back(
            {Possessions::ItemKey(backs.Name, ToString(back->Type)), back->Type == CardBackType::Default});
    return {avatars, titles, backs};
}

JsonValue Describe(const Category& category, const Possessions& owned, const JsonValue& selected,
                   const std::string& language = {}) {
    JsonValue available{JsonValue::List()};
    // By the places in `available`; an empty one leaves the usual text.
    JsonValue descriptions{JsonValue::List()};
    JsonValue locked{JsonValue::List()};
    for (const Item& item : category.Items) {
        if (item.IsFree || owned.HasItem(category.Name, item.Key)) {
            available.Append(item.Key);
            descriptions.Append(owned.IsBought(category.Name, item.Key) ? Texts::Get(language, "titles.bought") : "");
        } else if (!item.IsHidden) {
            locked.Append(item.Key);
        }
    }
    return JsonValue()
        .Set("category", category.Name)
        .Set("selected", Possessions::ItemKey(category.Name, selected[category.Name].AsText(category.Usual)))
        .Set("available", available)
        .Set("descriptions", descriptions)
        .Set("locked", locked);
}

JsonValue Fetch(LocalBackend& backend, const Action& action) {
    JsonValue described{JsonValue::List()};
    // Others see the choice in the player's profile, also the first one that nobody made.
    JsonValue& selected = backend.ChangeState("accounts", action.Ouid).Member("selected");
    for (const Category& category : Categories()) {
        JsonValue description = Describe(category, {backend, action.Ouid}, selected, action.Request.Parameter("lang"));
        selected.Set(category.Name, description["selected"]);
        described.Append(description);
    }
    return JsonValue().Set("categories", described);
}

JsonValue SetSelected(LocalBackend& backend, const Action& action) {
    const std::string key = action.Body["itemKey"].AsText();
    for (const Category& category : Categories()) {
        if (category.Name != action.Body["category"].AsText())
            continue;
        JsonValue available = Describe(category, {backend, action.Ouid}, {})["available"];
        if (std::ranges::find(available.Items(), JsonValue(key)) == available.Items().end())
            break;
        backend.ChangeState("accounts", action.Ouid).Member("selected").Set(category.Name, key);
        return JsonValue();
    }
    return LocalBackend::Failure(ResultCode::BadParameters);
}

const BackendPart genericInventory([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::GenericInventory, "fetch", &Fetch);
    backend.ForPlayers(EndpointType::GenericInventory, "setSelected", &SetSelected);
});

}  // namespace

}  // namespace LocalServer
