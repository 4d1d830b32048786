#include "localserver/shop/Bundles.h"

#include <algorithm>

#include "base/MurmurHash3.h"

namespace LocalServer {

namespace {

struct Bundle {
    std::string_view Key;
    int64_t Gold = 0;
    std::string_view Pack = {};
};
constexpr Bundle Known[] = {{"quest_gold_50", 50}, {"quest_pack_1", 0, "cardpack_core"}};

JsonValue Item(const char* type, std::string_view key, int64_t count) {
    return JsonValue().Set("type", type).Set("typeId", MurmurHash3::Hash(key)).Set("count", count);
}

}  // namespace

Bundles::Summary Bundles::Summarize(std::string_view key) {
    if (key.starts_with("title_"))
        return {.Title = std::string(key)};
    if (key.starts_with("cardpack_"))
        return {.Packs = 1, .PackType = std::string(key)};
    auto bundle = std::ranges::find(Known, key, &Bundle::Key);
    if (bundle == std::end(Known))
        return {};
    return {.Gold = bundle->Gold, .Packs = !bundle->Pack.empty(), .PackType = std::string(bundle->Pack)};
}

JsonValue Bundles::Deliver(Possessions& owned, std::string_view key, int64_t count) {
    Summary content = Summarize(key);
    JsonValue items{JsonValue::List()};
    owned.Add("gold", content.Gold * count);
    if (content.Packs > 0) {
        owned.AddPackages(content.PackType, content.Packs * count);
        items.Append(Item("bundle", content.PackType, content.Packs * count));
    }
    if (!content.Title.empty()) {
        owned.AddItem("title", content.Title);
        items.Append(Item("inventory", content.Title, 1));
    }
    return items;
}

}  // namespace LocalServer
