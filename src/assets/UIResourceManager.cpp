/*
 * Finds small pictures for the menus, either in tables that are filled beforehand or by loading
 * them from a path. The lookups in tables return at once and fall back to invalidImageSprite. The
 * routines wait for a load and hand its sprite to a callback. Textures of attributes are loaded
 * together at the first request and kept in _subtypeTextures, which the loading routines fill and
 * the waiting ones watch.
 */
#include "assets/UIResourceManager.h"

#include <algorithm>
#include <set>

#include "assets/LoadingUtilities.h"
#include "config/GameManager.h"

using RewardVisibility = DailyRewardDescription::PreRewardedVisibiliyType;

DESCRIBE(UIResourceManager::CardAttributeIconData, CardSubType, Size, Sprite);
DESCRIBE(UIResourceManager::CardAttributeGradientData, CardSubType, Size, Sprite);
DESCRIBE(UIResourceManager::CardRarityIconData, CardRarity, Sprite);
DESCRIBE(UIResourceManager::MatchHistoryIconData, MatchHistoryType, Sprite);
DESCRIBE(UIResourceManager::RewardIconData, DisplayKey, LargeSpritePath, SmallSpritePath);
DESCRIBE(UIResourceManager::DailyRewardMysteryIconData, VisibilityType, LargeSpritePath, SmallSpritePath);
DESCRIBE(UIResourceManager::TitleBannerData, Rarity, Sprite);
// Neither invalidImageSprite nor _subtypeTextures is described here, as both are made at run time.
DESCRIBE(UIResourceManager, CardAttributeIcons, CardAttributeGradients, CardRarityIcons, MatchHistoryIcons, RewardIcons,
         DailyRewardMysteryIcons, ArenaRankIcons, ArenaRankIconsLg, TitleBanners);

void UIResourceManager::OnRegistration() {
    Object().KeepOverSceneChanges();
    // One black pixel. It has to be made before the first lookup, since each of them may fall back
    // to it.
    invalidImageSprite = Make<Sprite>(Texture::Black(), Rect{0, 0, 1, 1}, Vector2{0, 0});
}

// --- There at once ---

template <class Table, class Fits>
const Asset<Sprite>& UIResourceManager::Find(const Table& table, Fits fits) const {
    // The first entry that fits wins. The reference that is returned points into the table or to
    // the placeholder, so it must not outlive this object, nor a change of the table.
    auto entry = std::ranges::find_if(table, fits);
    return entry == table.end() ? invalidImageSprite : entry->Sprite;
}

const Asset<Sprite>& UIResourceManager::GetAttributeIcon(CardSubtype subtype, AttributeIconSize size) const {
    return Find(CardAttributeIcons, [&](const auto& icon) { return icon.CardSubType == subtype && icon.Size == size; });
}

const Asset<Sprite>& UIResourceManager::GetAttributeIcon(ColorSubType subtype, AttributeIconSize size) const {
    // The two enumerations are matched by the names of their members, not by their numbers. None
    // is sorted out beforehand, and a name that CardSubtype lacks gives the placeholder too.
    auto named = subtype == ColorSubType::None ? std::nullopt : ParseEnum<CardSubtype>(ToString(subtype));
    return named ? GetAttributeIcon(*named, size) : invalidImageSprite;
}

const Asset<Sprite>& UIResourceManager::GetAttributeGradient(CardSubtype subtype, AttributeGradientSize size) const {
    return Find(CardAttributeGradients,
                [&](const auto& gradient) { return gradient.CardSubType == subtype && gradient.Size == size; });
}

const Asset<Sprite>& UIResourceManager::GetMatchHistoryIcon(MatchHistoryIconType type) const {
    return Find(MatchHistoryIcons, [&](const auto& icon) { return icon.MatchHistoryType == type; });
}

const Asset<Sprite>& UIResourceManager::GetRarityIcon(CardRarity rarity) const {
    return Find(CardRarityIcons, [&](const auto& icon) { return icon.CardRarity == rarity; });
}

const Asset<Sprite>& UIResourceManager::GetTitleBannerSprite(CardRarity titleRarity) const {
    return Find(TitleBanners, [&](const auto& banner) { return banner.Rarity == titleRarity; });
}

const Asset<Sprite>& UIResourceManager::GetArenaRankIcon(int32_t rank) const {
    return FindRank(ArenaRankIcons, rank);
}

const Asset<Sprite>& UIResourceManager::GetLargeArenaRankIcon(int32_t rank) const {
    return FindRank(ArenaRankIconsLg, rank);
}

const Asset<Sprite>& UIResourceManager::FindRank(const std::vector<Asset<Sprite>>& icons, int32_t rank) const {
    // Rank 1 is icons[0]. With 10 icons, ranks 0 and 11 both give the placeholder.
    return rank >= 1 && rank <= std::ssize(icons) ? icons[rank - 1] : invalidImageSprite;
}

// --- Loaded by path ---

Routine UIResourceManager::RequestImageSprite(std::string spritePath, SpriteCallback callback, std::string extension) {
    AssetCatalog::LoadOperation load;
    if (Ref<AssetCatalog> catalog = AssetCatalog::Instance())
        load = extension.empty() ? catalog->LoadAssetFromPathAsync<Sprite>(spritePath)
                                 : catalog->LoadAssetFromPathAsync(spritePath, Sprite::StaticClass(), extension);
    // Without a catalog or a load there is nothing to wait for, but the callback still runs and
    // gets no sprite.
    if (load)
        co_await load;
    // The bundle stays open: menus ask for the same pictures again and again.
    callback(load ? load->GetAsset<Sprite>() : nullptr);
}

Routine UIResourceManager::RequestCardImageSprite(Ptr<Card> card, SpriteCallback callback) {
    AssetCatalog::LoadOperation load = LoadingUtilities::LoadCardImageAsync<Sprite>(card->Image);
    // Differs from RequestImageSprite, which calls back in this case as well.
    if (!load)
        co_return;
    co_await load;
    callback(load->GetAsset<Sprite>());
}

Routine UIResourceManager::GetSetIcon(Ptr<CardSet> set, SpriteCallback callback) {
    if (set->DisplayIcon.empty())
        callback(invalidImageSprite);
    else
        co_await RequestImageSprite(set->DisplayIcon, callback);
}

// Empty without an entry.
template <class Table, class Fits>
static std::string FindPath(const Table& table, bool wantLarge, Fits fits) {
    auto entry = std::ranges::find_if(table, fits);
    if (entry == table.end())
        return {};
    return wantLarge ? entry->LargeSpritePath : entry->SmallSpritePath;
}

void UIResourceManager::GetRewardIcon(std::string iconName, bool wantLarge, SpriteCallback callback) {
    // The routine is started on this object, so the caller has nothing to run or wait for. The
    // arguments are moved along because the routine goes on after this call has returned.
    StartRoutine(GetRewardIconInternal(std::move(iconName), wantLarge, std::move(callback)));
}

Routine UIResourceManager::GetRewardIconInternal(std::string iconName, bool wantLarge, SpriteCallback callback) {
    std::string path = FindPath(RewardIcons, wantLarge, [&](const auto& icon) { return icon.DisplayKey == iconName; });
    // An unknown name gives no sprite, unlike for daily rewards, which have the placeholder.
    co_await RequestImageSprite(path, callback);
}

Routine UIResourceManager::GetDailyRewardIcon(DailyRewardDescription reward, bool wantLarge, SpriteCallback callback) {
    std::string path = FindDailyRewardPath(reward, wantLarge);
    if (path.empty())
        callback(invalidImageSprite);
    else
        co_await RequestImageSprite(path, callback);
}

std::string UIResourceManager::FindDailyRewardPath(const DailyRewardDescription& reward, bool wantLarge) const {
    auto findMystery = [&](RewardVisibility visibility) {
        return FindPath(DailyRewardMysteryIcons, wantLarge,
                        [&](const auto& icon) { return icon.VisibilityType == visibility; });
    };
    std::string path;
    // A delivered reward is no longer hidden, and a visible one never was, so both skip this step
    // and show their own icon.
    if (!reward.delivered && reward.preRewardedVisibility != RewardVisibility::Visible)
        path = findMystery(reward.preRewardedVisibility);
    // Also reached when a hidden reward has no entry for its kind of visibility: then its real
    // icon is looked up.
    if (path.empty())
        path = FindPath(RewardIcons, wantLarge, [&](const auto& icon) { return icon.DisplayKey == reward.displayKey; });
    // The general mystery icon is the last resort. Without that one the path is empty, and
    // GetDailyRewardIcon shows the placeholder.
    return path.empty() ? findMystery(RewardVisibility::Mystery) : path;
}

// --- Textures of attributes ---

void UIResourceManager::RequestAttributeTexture(CardSubtype subtype, std::function<void(Asset<Texture>)> callback) {
    // What came to nothing is asked for again.
    auto hasFailed = [&] { return _subtypeTextures->contains(subtype) && !_subtypeTextures->at(subtype); };
    // One failed subtype starts the loads of all of them again, as the whole map is replaced. A
    // subtype with no entry yet does not count as failed, so further requests during a load only
    // wait.
    if (!_subtypeTextures || hasFailed())
        LoadSubtypeTextures();
    if (auto found = _subtypeTextures->find(subtype); found != _subtypeTextures->end())
        callback(found->second);
    else
        StartRoutine(WaitForSubtypeTexture(subtype, std::move(callback)));
}

void UIResourceManager::LoadSubtypeTextures() {
    // Both throw until they are there. No textures count as asked for then, so that the next request tries again.
    const auto& styles = GameManager::Instance().Config->CardSharedGraphics->SubtypeColorStyles;
    AssetCatalog& catalog = *AssetCatalog::Instance();
    // Has to stand before the first StartRoutine, since the routines put their results into this
    // map.
    _subtypeTextures.emplace();
    std::set<CardSubtype> begun;
    for (const SubtypeColorStyle& style : styles) {
        // The first style of a subtype counts.
        if (style.ImageIcon.empty() || begun.contains(style.Type))
            continue;
        if (auto load = catalog.LoadAssetFromPathAsync<Texture>(style.ImageIcon)) {
            // Noted only once a load has begun. If the catalog gives none for the first style, a
            // later style of the same subtype gets its turn.
            begun.insert(style.Type);
            StartRoutine(LoadSubtypeTexture(style.Type, load));
        }
    }
}

Routine UIResourceManager::LoadSubtypeTexture(CardSubtype subtype, AssetCatalog::LoadOperation load) {
    co_await load;
    // An empty result is stored as well: it ends the waiting, and by it RequestAttributeTexture
    // knows that the load failed. An entry that is already there stays as it is.
    _subtypeTextures->emplace(subtype, load->GetAsset<Texture>());
}

Routine UIResourceManager::WaitForSubtypeTexture(CardSubtype subtype, std::function<void(Asset<Texture>)> callback) {
    // The map is looked up anew at each check, so the wait also survives its replacement by a
    // second round of loading.
    co_await WaitUntil([this, subtype] { return _subtypeTextures->contains(subtype); });
    // The texture may be empty here, if the load came to nothing.
    callback(_subtypeTextures->at(subtype));
}
