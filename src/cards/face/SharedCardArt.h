#pragma once

#include <map>

#include "config/cards/Keywords.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Routine.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

// The pictures and templates that all cards share, loaded once for each content. What has not arrived is none.
class SharedCardArt final : public Record {
public:
    // The first call begins the loads.
    static SharedCardArt& Instance();

    bool IsLoading() const { return _pendingLoads > 0; }
    const CardSharedGraphics& Graphics() const { return *_graphics; }

    // The first mask is for cards of one colour, the second for two, and so on.
    std::vector<Asset<Texture>> ShaderMasks;
    std::map<CardSubtype, Asset<Texture>> SubtypeTextures;
    // Kept when the configuration is loaded anew: a panel would stay white until its next refresh.
    std::map<CardSubtype, Asset<Sprite>> SubtypeIcons;
    Asset<Material> CostFontMaterialModified;
    Asset<ObjectTemplate> MechanicVisualPrefab;
    // The "more" icon stands under `Additional`.
    std::map<UIGameMechanicTypes, Asset<Texture>> MechanicTextures;

private:
    void LoadAll();
    template <class T>
    void Load(Asset<T>& asset, const std::string& path, const char* extension = nullptr);

    Ptr<CardSharedGraphics> _graphics;
    int _pendingLoads = 0;
};
