#pragma once

#include <list>
#include <map>
#include <variant>
#include <vector>

#include "assets/HeldLoad.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Singleton.h"

// Loads the templates of cards, statuses and glows while the client starts, and makes objects of them afterwards.
class FXFactory : public Singleton<FXFactory> {
    DESCRIBED(FXFactory, Component)

public:
    // Ends when all templates are there.
    Routine Initialize();
    bool IsLoading() const;
    // Forgets the templates; what was made of them stays.
    void Flush();

    using FxKind = std::variant<CardVisualStatusType, CardVisualGlowType>;
    void AddLoadingFxAsset(CardPrefabType type, FxKind kind, AssetCatalog::LoadOperation load);
    // All loads of that kind, also those that go on.
    const std::list<HeldLoad>& FindFxAssets(CardPrefabType type, FxKind kind) const;

    // Makes a card; answers none while its template is not loaded.
    Ref<SceneObject> GetCardInstance(CardPrefabType type, SceneObject* parent) const;
    Asset<ObjectTemplate> FindCardPrefabAsset(CardPrefabType type) const;

    // One object for each loaded template of that kind, on the parent's layer.
    std::vector<Ref<SceneObject>> CreateStatusEffectInstances(CardPrefabType type, CardVisualStatusType status,
                                                              SceneObject& parent) const;
    std::vector<Ref<SceneObject>> GetCardGlow(CardPrefabType type, CardVisualGlowType glow, SceneObject& parent) const;
    Ref<SceneObject> CreateProphecyVisuals(SceneObject& parent) const;

private:
    void OnRegistration() override;
    void Destroyed() override;
    void LoadFxAssets(CardPrefabType type, FxKind kind, const std::vector<ListString>& paths);
    void LoadCardPrefabs(const std::vector<CardPrefabAsset>& cards);
    std::vector<Ref<SceneObject>> Instantiate(CardPrefabType type, FxKind kind, SceneObject& parent) const;

    Asset<ObjectTemplate> prophecyVisuals;

    std::map<std::pair<CardPrefabType, FxKind>, std::list<HeldLoad>> _fxAssetList;
    std::map<CardPrefabType, HeldLoad> _cardPrefabList;
};
