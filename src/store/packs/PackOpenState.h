#pragma once

#include <memory>
#include <vector>

#include "audio/FxSfxAssetManager.h"
#include "config/match/RandomIntegerGenerator.h"
#include "menu/State.h"
#include "store/packs/MassOpenPopup.h"
#include "store/packs/PackOpenWin.h"
#include "store/packs/PackVisit.h"

class Card3D;
class PackOpen3d;
class PackOpenDropTarget;

// The player opens packs on the table: one by one and card by card, or many at once.
class PackOpenState : public State {
    DESCRIBED(PackOpenState, State)

public:
    PackOpenMode Mode() const { return _mode; }

    ScreenLook Look() const override;
    Routine StartExiting(std::string newState) override;
    bool OnBack() override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    void MakeWindow();
    void ListenTo(Pack3D& pack);
    Routine Preload();
    void SetPackOpenMode(PackOpenMode mode);

    // --- The packs on the table ---
    Routine ShowPacks();
    Routine LoadPacks();
    void AddPack(const CardPackGroup& group);
    Routine TurnPage();
    void UpdateUi();
    void LayOutPage();
    void SetPackCollidersEnabled(bool areEnabled);
    void HandleOnPackagesRefresh(const std::string& type, const std::string& payload);
    void UpdateSelectableNavigation(bool select, bool includeCards);

    void HandleOnPackMouseOver(Pack3D& pack, bool isOver);
    void HideHighlights();
    void HandleOnPackDrag(Pack3D& pack);
    void HandleOnEndDrag(bool attemptOpen);
    void HandleOnPackDrop(bool isOverTarget);

    void HandleOnBuyPacks();
    void OnPurchasePickerClose();
    Routine ShowPacksAgain();
    Routine ClearTable();

    // --- One pack, in PackOpenStateReveal.cpp ---
    void OpenPack();
    CardPackGroup* FindGroup(const std::string& key);
    Routine ShowLongWait();
    void HandleDelivery(const std::string& key, const std::string& bundleKey, DeliverResponse answer);
    void ShowServerErrorPopup();
    Routine ExplodeCards();
    Routine PrepareCards();
    void FanOut();
    void HandleOnCardClick(Card3D& card);
    Routine DelayedCardFlip(Ref<Card3D> card);
    void TurnFaceDown(Card3D& card);
    void FinishCardBurst();
    bool AreCardsVisible() const;
    void LetNeighboursCheer();
    void ResetOpenedCards(bool shouldUpdateSelectableNavigation);

    // --- Many packs, in PackOpenStateMassOpening.cpp. An empty key stands for all kinds ---
    void AskToMassOpen(const std::string& bundleKey);
    int32_t CountOpenable(const std::string& bundleKey) const;
    void PutAway(const std::string& bundleKey);
    void MassOpenPacks();
    void MassOpenComplete(const MassOpenPopup::Items& items);
    void HandleOnMassOpenOk();
    void EndMassOpening();

    Asset<ObjectTemplate> _windowTemplate;
    Ref<PackOpen3d> _packOpen3d;
    Ref<SceneObject> _packsParent;
    // Keeps a pack company that is alone.
    Ref<SceneObject> _lodger;
    Ref<SceneObject> _packMouseOver;
    Ref<SceneObject> _packMouseOverLarge;
    Ref<PackOpenDropTarget> _dropTarget;
    Ref<SceneObject> _dropHint;
    Ref<SceneObject> _turnHint;
    Ref<SceneObject> _nextHint;
    Ref<SceneObject> _neighbours;
    // Darkens the room while cards lie in front of it.
    Ref<SceneObject> _roomShade;
    Ref<Director> _cardBurstDirector_6;
    Ref<Director> _cardBurstDirector_1;

    Ref<PackOpenWin> _packOpenWin;
    PackOpenMode _mode = PackOpenMode::NONE;
    // What a mode does over several frames; it ends with the mode.
    RoutineHandle _modeRoutine;
    RoutineHandle _clearing;
    std::unique_ptr<PackVisit> _visit;
    std::vector<FxSfxAssetManager::Receipt> _sounds;

    std::vector<CardPackGroup> _packGroups;
    // The owned packs have changed since the groups were made.
    bool _isDirty = false;
    std::vector<Ref<Pack3D>> _activePacks;
    std::vector<Ref<Pack3D>> _visiblePacks;
    Ref<Pack3D> _dragPack;
    std::string _massOpenBundleKey;

    Ptr<RandomIntegerGenerator> _randomIntegerGenerator;
    Ref<Director> _activeDirector;
};
