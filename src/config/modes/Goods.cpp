#include "config/modes/Goods.h"

#include "base/Text.h"

static constexpr const char* UsualFolder = "AppBase/UI/Prefabs/3DUI/Rewards/Contents/";

// clang-format off
static constexpr CardSetGoods Sets[] = {
    {"Wicks and Weather", 1, "Core", UsualFolder},
    {"The Bell Tower", 2, "Brennach"},
    {"Clockwork Fair", 3, "Varden", UsualFolder},
    {"The Drowned Library", 4, "Corvell"},
    {"Reed and Lantern", 5, "Tolmere", UsualFolder, ".legendary.pack.offer.scroll.title", ".legendary.premium.pack.offer.scroll.title"},
    {"The Long Supper", 6, "Quellin"},
    {"Moth Season", 7, "Sorvane", UsualFolder},
    {"Salt and Thunder", 8, "Karsith", "ContentPack008/Prefabs/Rewards/Contents/"},
    {"Beyond the Cold Door", 9, "Umbrath", "ContentPack011/Prefabs/Rewards/Contents/"},
};
// clang-format on

std::string CardSetGoods::NameKey() const {
    return "set." + std::to_string(Number) + ".name";
}

std::string CardSetGoods::PackNameKey(PackTier tier) const {
    const char* ends[] = {".booster", LegendaryEnd, PremiumEnd};
    return "product.set" + std::to_string(Number) + ends[static_cast<size_t>(tier)];
}

std::string CardSetGoods::PackKey(PackTier tier) const {
    constexpr const char* Starts[] = {"cardpack_", "cardpack_legendary_", "cardpack_premium_legendary_"};
    return Starts[static_cast<size_t>(tier)] + Text::ToLower(Filter);
}

std::span<const CardSetGoods> CardSetGoods::All() {
    return Sets;
}
