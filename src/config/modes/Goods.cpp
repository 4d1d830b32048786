/*
 * Keeps the fixed table of card sets and builds from an entry the text keys, backend keys,
 * template names and picture paths of its packs or story. No pack name is stored: each is put
 * together on demand from `Number` or `Filter` and a part picked by tier. The tier serves directly
 * as an array index, so the arrays in these methods must keep the order of `PackTier`.
 */
#include "config/modes/Goods.h"

#include "base/Lists.h"
#include "base/Text.h"

static constexpr const char* UsualFolder = "AppBase/UI/Prefabs/3DUI/Rewards/Contents/";

// An entry has either a pack folder or story data, not both; `HasPacks` looks at the folder alone.
static constexpr CardSetGoods Sets[] = {
    {"Wicks and Weather", 1, "Core", {}, UsualFolder},
    {"The Bell Tower", 2, "Brennach", {"Brennach", "brennach", "profile.set.2.name"}},
    {"Clockwork Fair", 3, "Varden", {}, UsualFolder},
    {"The Drowned Library", 4, "Corvell", {"ZVQ", "corvell", "corvell.short.title"}},
    {"Reed and Lantern", 5, "Tolmere", {}, UsualFolder},
    {"The Long Supper", 6, "Quellin", {"Quellin", "ostrevane", "profile.set.6.name"}},
    {"Moth Season", 7, "Sorvane", {}, UsualFolder},
    {"Salt and Thunder", 8, "Karsith", {}, "ContentPack008/Prefabs/Rewards/Contents/"},
    {"Beyond the Cold Door", 9, "Umbrath", {}, "ContentPack011/Prefabs/Rewards/Contents/"},
};

std::string CardSetGoods::NameKey() const {
    return "set." + std::to_string(Number) + ".name";
}

std::string CardSetGoods::PackNameKey(PackTier tier) const {
    constexpr const char* Ends[] = {".booster", ".legendary.booster", ".legendary.premium.pack.offer.detail.title"};
    // The texts of one set are named otherwise.
    constexpr int SetWithScrolls = 5;
    constexpr const char* ScrollEnds[] = {".booster", ".legendary.pack.offer.scroll.title",
                                          ".legendary.premium.pack.offer.scroll.title"};
    // The legendary tier of set 5 gives "product.set5.legendary.pack.offer.scroll.title", that of
    // set 1 "product.set1.legendary.booster".
    const auto& ends = Number == SetWithScrolls ? ScrollEnds : Ends;
    return "product.set" + std::to_string(Number) + ends[static_cast<size_t>(tier)];
}

std::string CardSetGoods::PackKey(PackTier tier) const {
    constexpr const char* Starts[] = {"cardpack_", "cardpack_legendary_", "cardpack_premium_legendary_"};
    // The premium tier of "Varden" gives "cardpack_premium_legendary_varden", spelled like the
    // member of `ContentEntryType`.
    return Starts[static_cast<size_t>(tier)] + Text::ToLower(Filter);
}

std::string CardSetGoods::PackName(PackTier tier) const {
    constexpr const char* Ends[] = {"Pack", "LegendaryPack", "PremiumPack"};
    return std::string(Filter) + Ends[static_cast<size_t>(tier)];
}

std::string CardSetGoods::PackPicture(PackTier tier) const {
    return "Common000/Packs/" + PackName(tier);
}

std::string CardSetGoods::RewardIcon() const {
    // Stories go by `Campaign` and not by `Filter`, as the two can differ: set 4 gives "StoryZVQ",
    // not "StoryCorvell".
    return HasPacks() ? std::string(Filter) + "CardPack" : std::string("Story") + Story.Campaign;
}

std::span<const CardSetGoods> CardSetGoods::All() {
    return Sets;
}

const CardSetGoods* CardSetGoods::FindStory(std::string_view actKey) {
    // A key with "ostrevane" in it finds set 6. Sets with packs must be ruled out, because their
    // `Word` is empty and an empty string is found in every key.
    return Lists::FindIf(
        Sets, [&](const CardSetGoods& set) { return !set.HasPacks() && actKey.find(set.Story.Word) != actKey.npos; });
}
