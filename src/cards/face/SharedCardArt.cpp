/*
 * Fills one shared record with assets that load in the background. Instance compares the graphics
 * of the configuration with those the record was built from, and starts a new record when they
 * differ. Each load that begins is counted until it ends, which is how IsLoading knows when
 * everything has been tried.
 */
#include "cards/face/SharedCardArt.h"

#include "assets/HeldLoad.h"
#include "base/ClassWide.h"
#include "config/GameManager.h"
#include "engine/CoroutineHandler.h"

static ClassWide<Ptr<SharedCardArt>> instance;

static Routine Await(AssetCatalog::LoadOperation load, std::function<void()> onDone) {
    HeldLoad held(load);
    co_await load;
    onDone();
}

SharedCardArt& SharedCardArt::Instance() {
    const Ptr<CardSharedGraphics>& graphics = GameManager::Instance().Config->CardSharedGraphics;
    if (!*instance || (*instance)->_graphics != graphics) {
        auto icons = *instance ? (*instance)->SubtypeIcons : decltype(SubtypeIcons)();
        *instance = Make<SharedCardArt>();
        (*instance)->SubtypeIcons = std::move(icons);
        (*instance)->_graphics = graphics;
        (*instance)->LoadAll();
    }
    return **instance;
}

void SharedCardArt::LoadAll() {
    const auto& masks = _graphics->CardShaderMaskTextures;
    // Sized before the first load, because each load keeps a reference to its element and a later
    // resize could move it.
    ShaderMasks.resize(std::ranges::find(masks, "") - masks.begin());
    for (size_t i = 0; i < ShaderMasks.size(); i++)
        Load(ShaderMasks[i], masks[i], "tga");
    for (const SubtypeColorStyle& style : _graphics->SubtypeColorStyles) {
        Load(SubtypeTextures[style.Type], style.ImageIcon, "png");
        // An icon carried over from the record before is not loaded again.
        if (!SubtypeIcons[style.Type])
            Load(SubtypeIcons[style.Type], style.IconUILarge);
    }
    for (const CardMechanicKeywordStyle& style : _graphics->MechanicKeywordStyles)
        Load(MechanicTextures[style.IsMoreIcon ? UIGameMechanicTypes::Additional : style.Type], style.IconAsset, "tga");
    Load(CostFontMaterialModified, _graphics->DefaultCardStyle.CostFontMaterialModified);
    Load(MechanicVisualPrefab, _graphics->MechanicVisualPrefab);
}

template <class T>
void SharedCardArt::Load(Asset<T>& asset, const std::string& path, const char* extension) {
    Ref<AssetCatalog> catalog = AssetCatalog::Instance();
    if (path.empty() || !catalog)
        return;
    auto load = extension ? catalog->LoadAssetFromPathAsync(path, T::StaticClass(), extension)
                          : catalog->LoadAssetFromPathAsync<T>(path);
    if (!load)
        return;
    // Counted before the start, so a load that ends at once cannot take the count below zero.
    _pendingLoads++;
    // `self` keeps the record alive until the load ends, even if Instance has replaced it by then;
    // `asset` refers into that record.
    CoroutineHandler::Start(Await(load, [self = Ptr<SharedCardArt>(this), &asset, load] {
        asset = load->template GetAsset<T>();
        self->_pendingLoads--;
    }));
}
