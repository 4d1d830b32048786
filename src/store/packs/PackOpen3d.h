#pragma once

#include <map>
#include <vector>

#include "base/Lists.h"
#include "engine/Component.h"
#include "ui/input/QuorrinEvents.h"

class BoxCollider;
class Card3D;
class Pack3D;

// The table on which packs are opened: their models, and the cards that come out of them.
class PackOpen3d : public Component, public IPageLeftHandler, public IPageRightHandler {
    DESCRIBED(PackOpen3d, Component)

public:
    Event<UiEvent&> HandleOnPageLeft;
    Event<UiEvent&> HandleOnPageRight;
    // Raised once for each model and each card.
    Event<Pack3D&> OnPackMade;
    Event<Card3D&> OnCardMade;

    Ref<SceneObject> packAttachment;
    // These places lie upside down, so that an unrotated card shows its back.
    std::vector<Ref<SceneObject>> CardNodes;
    std::vector<Ref<Card3D>> Cards;

    Routine EnsureLoaded();
    // Models stay for later visits. Each is loaded once, however often it is asked for.
    RoutineHandle LoadPack(const std::string& key);
    // None until it is loaded, and for one that cannot be.
    Ref<Pack3D> FindPack(const std::string& key) const { return Lists::ValueAt(Packs, key); }

    void OnPageLeft(UiEvent& event) override { HandleOnPageLeft(event); }
    void OnPageRight(UiEvent& event) override { HandleOnPageRight(event); }

private:
    Routine MakePack(std::string key);

    std::map<std::string, Ref<Pack3D>> Packs;
    std::map<std::string, RoutineHandle> _loads;
};

// Where a pack is put to open it.
class PackOpenDropTarget : public Component {
    DESCRIBED(PackOpenDropTarget, Component)

public:
    // Tells whether the pack is to be opened.
    Event<bool> OnPackDrop;
    // Raised when a pack has come near enough.
    Event<> OnPackOver;

    BoxCollider& GetCollider() const { return *_collider; }
    void SetDragPack(const Ref<Pack3D>& pack);
    void OnDragComplete(bool attemptOpen);
    void StartExplodeAnimation();

private:
    void Disabled() override { SetTargetActive(false); }

    void SetTargetActive(bool isActive);
    void StartRunePulse();
    void EndExplodeAnimation();

    Ref<MeshRenderer> _renderer;
    Ref<MeshRenderer> _runeRenderer;
    Ref<MeshRenderer> _explodeRuneRenderer;
    Ref<BoxCollider> _collider;

    bool _isTargetActive = false;
};
