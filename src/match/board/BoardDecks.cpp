/*
 * Loads the card back for each side's deck and puts it on the deck's mesh. `LoadCardBackVisual`
 * swaps the receipt and starts `ShowDeckBack`, which polls that receipt once a frame and then
 * shows the deck. `Destroyed` gives the receipts back.
 */
#include "match/board/BoardDecks.h"

#include "assets/CardAssetManager.h"
#include "engine/SceneObject.h"
#include "engine/draw/MeshRenderer.h"

DESCRIBE(BoardDecks, DeckMeshRenderer);

void BoardDecks::LoadCardBackVisual(const std::string& asset, PlayerControllerType side) {
    if (!DeckMeshRenderer[side])
        return;
    Ref<CardBackAssetManager> backs = CardAssetManager::Instance()->CardBackManager;
    // The earlier routine has to stop first: it looks the receipt up by side, so it would go on
    // with the new one.
    _deckBacks[side].Loading.Stop();
    backs->UnloadAsset(_deckBacks[side].Receipt);
    _deckBacks[side].Receipt = backs->LoadCardback(asset, nullptr);
    _deckBacks[side].Loading = StartRoutine(ShowDeckBack(backs, side));
}

Routine BoardDecks::ShowDeckBack(Ref<CardBackAssetManager> backs, PlayerControllerType side) {
    while (!backs->IsFinishedLoading(_deckBacks[side].Receipt))
        co_await NextFrame();
    Ptr<CardBackMaterial> back = backs->FindLoadedAsset(_deckBacks[side].Receipt);
    if (Asset<Material> material = back && back->Material ? back->Material->GetAsset<Material>() : nullptr)
        DeckMeshRenderer[side]->SetSharedMaterial(material);
    // Runs even if no material was found, so a failed load still shows the deck, with the material
    // it had.
    DeckMeshRenderer[side]->Object().Parent()->SetActive(true);
}

void BoardDecks::Destroyed() {
    auto assets = CardAssetManager::Instance();
    if (!assets || !assets->CardBackManager)
        return;
    for (DeckBack& back : _deckBacks)
        assets->CardBackManager->UnloadAsset(back.Receipt);
}

void BoardDecks::SetDecksEnabled(bool isEnabled) {
    for (const Ref<MeshRenderer>& deck : DeckMeshRenderer) {
        if (deck && deck->Object().Parent())
            deck->Object().Parent()->SetActive(isEnabled);
    }
}
