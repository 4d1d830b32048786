/*
 * Runs the screen on which the player picks, drags and opens packs, as a set of modes entered
 * through SetPackOpenMode(). Enabled() begins a visit and Preload() leads to INTRO_ANIMATION,
 * where ShowPacks() loads and lays out the packs before PACK_SELECT_IDLE lets them be touched. A
 * drag leads to DRAGGING, and a drop on the target to WAIT_FOR_CONTENTS. _packGroups holds what
 * the player owns, _activePacks the models for it and _visiblePacks those on the current page.
 * ClearTable() empties the table for the shop or for leaving, and Disabled() ends the visit.
 */
#include "store/packs/PackOpenState.h"

#include <algorithm>

#include "audio/AudioAssetManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Random.h"
#include "cards/Card3D.h"
#include "cards/CardMomentum.h"
#include "collection/cards/CardFactory.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Director.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "menu/StateMachine.h"
#include "menu/hints/MenuHints.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "store/OnTheTable.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpen3d.h"
#include "store/packs/PackOpenCardButton.h"
#include "store/shop/PurchaseController.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

using enum PackOpenMode;

DESCRIBE(PackVisit) {}
DESCRIBE(PackOpenState, _windowTemplate, _packOpen3d, _packsParent, _lodger, _packMouseOver, _packMouseOverLarge,
         _dropTarget, _dropHint, _turnHint, _nextHint, _neighbours, _roomShade, _cardBurstDirector_6,
         _cardBurstDirector_1);

namespace {

constexpr const char* MouseOverSfxName_ = "Pack_mouseoverpackloopV2";
constexpr const char* PackPickupSound_ = "cardpack_place_card_on_mat";
// Loops are among them because one that is stopped while it loads would play on.
constexpr const char* PreloadedSounds[] = {"Pack_cardsflyaway",
                                           PackPickupSound_,
                                           "Pack_revealcommoncard",
                                           "Pack_revealuncommoncard",
                                           "Pack_reveallegendarycard",
                                           "Pack_revealrarecard",
                                           "card_drop_1",
                                           "Pack_mouseoverpackloop",
                                           "ui_button_1",
                                           "Pack_openpack",
                                           "Pack_mouseovercommoncard",
                                           "arena_node_flyingaway",
                                           MouseOverSfxName_,
                                           "Legendary_Hover_Lp"};
constexpr float SecondsBetweenExits = 0.2f;

const std::vector<PackageDescription>& OwnedPackages() {
    return ServicesManager::Instance()->Packages->PackageDescriptions();
}

// None when the player has chosen no card back.
Ptr<CardBackData> SelectedCardBack() {
    std::string key = ServicesManager::Instance()->GenericInventory->GetSelected("cardback");
    return key.empty() ? nullptr : GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(key);
}

// Lets the arrow keys lead from the table to the button, which lies below and to the right of everything.
void LeadToBuyButton(const std::vector<Ref<Selectable>>& selectables, const Ref<Button>& button) {
    // Becomes the selectable that the button leads back to: the first with nothing below it,
    // replaced by a later one that has nothing to its right either. In a bottom row of A and B, A
    // is taken first and then gives way to B.
    Ref<Selectable> nearest;
    for (const Ref<Selectable>& selectable : selectables) {
        // A copy of the ways as they were, so the button is offered only in directions that had no
        // neighbour yet.
        Navigation ways = selectable->Navigation();
        if (!ways.Down && (!ways.Right || !nearest))
            nearest = selectable;
        UiSelectableUtils::UpdateSelectableNavigation(*selectable, nullptr, ways.Down ? nullptr : button, nullptr,
                                                      ways.Right ? nullptr : button);
    }
    if (nearest)
        UiSelectableUtils::SetSelectableNavigation(*button, nearest, nullptr, nearest, nullptr);
    else
        UiSelectableUtils::LeadNowhere(*button);
}

}  // namespace

void PackOpenState::Created() {
    State::Created();
    _randomIntegerGenerator = Make<RandomIntegerGenerator>(Random::Below(10000));
    // The window must exist before the page handlers below are tied to it.
    MakeWindow();
    _dropTarget->OnPackDrop.Add(this, &PackOpenState::HandleOnPackDrop);
    _dropTarget->OnPackOver.Add(this, &PackOpenState::LetNeighboursCheer);
    _packOpen3d->HandleOnPageLeft.Add(_packOpenWin.Get(), &PackOpenWin::OnPageLeft);
    _packOpen3d->HandleOnPageRight.Add(_packOpenWin.Get(), &PackOpenWin::OnPageRight);
    // Both events come once for each object, so these handlers must be in place before Preload()
    // asks for the cards. The card's button is already there when OnCardMade is raised.
    _packOpen3d->OnPackMade.Add(this, &PackOpenState::ListenTo);
    _packOpen3d->OnCardMade.Add(this, [this](Card3D& card) {
        card.GetComponent<PackOpenCardButton>()->onClick.Add(this, [this, &card] { HandleOnCardClick(card); });
    });
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "packages_refresh", Bound(this, &PackOpenState::HandleOnPackagesRefresh));
}

void PackOpenState::MakeWindow() {
    Ref<SceneObject> window = SceneObject::Copy(_windowTemplate, WinManager::Instance()->GetDynamicUiRoot().Get());
    window->SetAsFirstSibling();
    _packOpenWin = window->GetComponent<PackOpenWin>();
    _packOpenWin->OnBuyPacks.Add(this, &PackOpenState::HandleOnBuyPacks);
    _packOpenWin->OnPageChange.Add(this, [this] { SetPackOpenMode(TURNING_PAGE); });
    _packOpenWin->OnPageEmpty.Add(this, [this] { SetPackOpenMode(INTRO_ANIMATION); });
    _packOpenWin->OnOpenAllClicked.Add(this, [this] { AskToMassOpen(""); });
    _packOpenWin->OnMassOpenIndividualClicked.Add(this, &PackOpenState::AskToMassOpen);
    _packOpenWin->MassOpen().OnMassOpenOkClicked.Add(this, &PackOpenState::HandleOnMassOpenOk);
    // The packs and cards are not children of the window, yet UpdateSelectableNavigation() puts
    // the window's selection on them.
    _packOpenWin->QuorrinWin().AddAllowedSelectableParent(&_packOpen3d->Object());
}

void PackOpenState::ListenTo(Pack3D& pack) {
    pack.OnPackDrag.Add(this, &PackOpenState::HandleOnPackDrag);
    pack.OnEndDrag.Add(this, &PackOpenState::HandleOnEndDrag);
    pack.OnPackMouseOver.Add(this, &PackOpenState::HandleOnPackMouseOver);
}

ScreenLook PackOpenState::Look() const {
    ScreenLook look = State::Look();
    // While cards lie face down, the player cannot leave through the tabs.
    if (SubState == ToString(CARD_SELECT_IDLE))
        look.Navigation = MainMenuNavWin::MainMenuNavWinStyle::HIDE_ALL;
    return look;
}

void PackOpenState::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::PackOpenState);
    _packOpen3d->Object().SetActive(true);
    // Else the lights of the cards on the right lie below the shade over the room.
    Camera::Main()->SetSortsByViewDepth(true);
    // EachFrame() and the pointer handlers read the visit without a check, so it is made before
    // the routines start. Disabled() drops it again.
    _visit = std::make_unique<PackVisit>();
    HideHighlights();
    MenuHints::Tell(MenuHints::OnEnterPackOpenState);
    _visiblePacks.clear();
    StartRoutine(Preload());
}

Routine PackOpenState::Preload() {
    // All loads are started before the first wait, so the sounds load side by side. The receipts
    // stay in _sounds until Disabled() gives them back.
    Ref<FxSfxAssetManager> sounds = AudioAssetManager::Instance()->FxSfxManager;
    for (const char* name : PreloadedSounds)
        _sounds.push_back(sounds->LoadFxSfx(name, 0));
    for (const auto& receipt : _sounds)
        co_await WaitUntil([=] { return sounds->IsFinishedLoading(receipt); });
    co_await _packOpen3d->EnsureLoaded();
    co_await CardFactory::LoadPackOpenRevealFx();
    Ptr<CardBackData> back = SelectedCardBack();
    // The cards are kept between visits, and may still show what an earlier visit left. A newly
    // chosen back is therefore set each time; without one, a card keeps the back it has.
    for (const Ref<Card3D>& card : _packOpen3d->Cards) {
        card->Object().SetActive(false);
        if (back)
            card->SetCardBackData(back);
    }
    SetPackOpenMode(INTRO_ANIMATION);
}

void PackOpenState::EachFrame() {
    const bool isChoosing = _mode == PACK_SELECT_IDLE || _mode == DRAGGING;
    _dropHint->SetActive(isChoosing && !AreCardsVisible());
    _turnHint->SetActive(_mode == CARD_SELECT_IDLE);
    _nextHint->SetActive(isChoosing && AreCardsVisible());
    _roomShade->SetActive(AreCardsVisible());
    // A change in the packs is acted on only while the table is at rest. In other modes the flag
    // stays set and is taken up when the player is choosing again.
    if (!_isDirty || _visit->IsLeaving)
        return;
    if (_mode == PACK_SELECT_IDLE)
        SetPackOpenMode(INTRO_ANIMATION);
    // When the table was empty, the mode is still that of the introduction.
    else if (_mode == INTRO_ANIMATION && !_modeRoutine.IsRunning())
        _modeRoutine = StartRoutine(ShowPacks());
}

void PackOpenState::SetPackOpenMode(PackOpenMode mode) {
    // Entering the present mode again does nothing, which is why EachFrame() starts ShowPacks()
    // itself when the mode is already INTRO_ANIMATION.
    if (std::exchange(_mode, mode) == mode)
        return;
    // ShowPacks() and TurnPage() change the mode from within this very routine, so they must not
    // wait for anything after the change.
    _modeRoutine.Stop();
    SetPackCollidersEnabled(mode == PACK_SELECT_IDLE || mode == DRAGGING);
    switch (mode) {
        case INTRO_ANIMATION:
            _modeRoutine = StartRoutine(ShowPacks());
            break;
        case PACK_SELECT_IDLE:
            UpdateUi();
            break;
        case TURNING_PAGE:
            _modeRoutine = StartRoutine(TurnPage());
            break;
        case DRAGGING:
            _dropTarget->GetCollider().SetEnabled(true);
            MenuHints::Tell(MenuHints::OnUnopenedPackGrabbed, &_dropTarget->Transform());
            // Cards from the pack before may lie on the table until the next pack is picked up.
            ResetOpenedCards(true);
            UpdateUi();
            break;
        case WAIT_FOR_CONTENTS:
            // Started before OpenPack(), so that if opening changes the mode at once, the line
            // above the switch finds this routine and stops it.
            _modeRoutine = StartRoutine(ShowLongWait());
            OpenPack();
            break;
        case ANIMATING_CARDS:
            // Not kept in _modeRoutine, so the change to the next mode does not cut the effect
            // short.
            StartRoutine(ExplodeCards());
            UpdateUi();
            MenuHints::Tell(MenuHints::OnPackOpened);
            break;
        case CARD_SELECT_IDLE:
            for (const Ref<Card3D>& card : _packOpen3d->Cards)
                card->GetCollider()->SetEnabled(true);
            break;
        case WAIT_FOR_MULTIPLE_CONTENTS:
        case WAIT_FOR_INDIVIDUAL_MASS_CONTENTS:
            MassOpenPacks();
            break;
        case NONE:
        // Nothing is started here: those who choose this mode start ClearTable() themselves and
        // keep it in _clearing, where others can wait for it.
        case OUTRO_ANIMATION:
            break;
    }
}

// --- The packs on the table ---

Routine PackOpenState::ShowPacks() {
    // LayOutPage() asks the window for its page, so the window is told the groups first, without
    // any packs. UpdateUi() then hands it the packs that lie on that page.
    co_await LoadPacks();
    _packOpenWin->SetData(_packGroups, {}, _mode);
    UpdateUi();
    // The mode stays INTRO_ANIMATION on an empty table. OnBack() lets the player leave in that
    // case, and EachFrame() watches for new packs.
    if (_packGroups.empty()) {
        _packOpenWin->SetInteractive(true);
        // The cards of the last pack may still lie there.
        co_return UpdateSelectableNavigation(false, true);
    }

    _packOpenWin->SetInteractive(false);
    for (const Ref<Pack3D>& pack : _visiblePacks)
        pack->Object().SetActive(false);
    // Goes through a copy, because LayOutPage() rebuilds _visiblePacks and this loop waits between
    // packs. Three packs take 3 * 0.3 + 0.367 = 1.267 seconds until they can be picked.
    for (Ref<Pack3D> pack : std::vector(_visiblePacks)) {
        pack->Object().SetActive(true);
        co_await WaitSeconds(0.3f);
    }
    co_await WaitSeconds(0.367f);
    SetPackOpenMode(PACK_SELECT_IDLE);
    _packOpenWin->SetInteractive(true);
    // Comes last because it links only the buttons that the window reports as interactable.
    UpdateSelectableNavigation(true, true);
}

Routine PackOpenState::LoadPacks() {
    for (const PackageDescription& package : OwnedPackages()) {
        if (!PackAssetData::Find(package.bundleKey))
            Log::Warning(Format("Could not find an appropriate pack for the bundle {0}. Using default instead.",
                                package.bundleKey));
    }
    _packGroups = PackAssetData::GetCardPackGroups(OwnedPackages());
    // Cleared as soon as the list is read and before the long wait for models, so a refresh that
    // arrives meanwhile sets it again and is not lost.
    _isDirty = false;
    _dragPack = nullptr;
    for (const Ref<Pack3D>& pack : std::exchange(_activePacks, {}))
        pack->Object().SetActive(false);

    // The models are loaded side by side, and lie on the table in the order in which they come.
    std::vector<std::pair<CardPackGroup, RoutineHandle>> awaited;
    for (const CardPackGroup& group : _packGroups)
        awaited.emplace_back(group, _packOpen3d->LoadPack(group.Key));
    // A model loaded earlier has no running routine and is taken at once. One that failed also
    // counts as arrived; AddPack() then finds no model, logs it and leaves the pack out.
    while (!awaited.empty()) {
        auto arrived = std::ranges::find_if(awaited, [](const auto& pack) { return !pack.second.IsRunning(); });
        if (arrived == awaited.end()) {
            co_await NextFrame();
            continue;
        }
        AddPack(arrived->first);
        awaited.erase(arrived);
    }
}

void PackOpenState::AddPack(const CardPackGroup& group) {
    Ref<Pack3D> pack = _packOpen3d->FindPack(group.Key);
    if (!pack)
        return Log::Error(Format("Could not find an appropriate model for the bundle key : {0}", group.Key));
    // A mismatch is only logged, and the model is used all the same.
    if (pack->BundleKey != group.Key)
        Log::Error(Format("Wrong pack was loaded for the bundle key : {0}", group.Key));
    pack->SetData(group, SelectedCardBack());
    // Stays off until SetPackOpenMode() enters PACK_SELECT_IDLE, so a pack cannot be grabbed while
    // the others are still appearing.
    pack->GetCollider().SetEnabled(false);
    _activePacks.push_back(pack);
}

Routine PackOpenState::TurnPage() {
    _packOpenWin->SetInteractive(false);
    HideHighlights();
    // The packs leave one after another, three of them at 0, 0.2 and 0.4 seconds. The new page is
    // laid out only when the last has finished moving.
    for (int slot = 0; slot < std::ssize(_visiblePacks); ++slot) {
        _visiblePacks[slot]->PlayExitAnimation();
        _packOpenWin->FadeLabels(false, slot);
        co_await WaitSeconds(SecondsBetweenExits);
    }
    co_await WaitUntil(
        [this] { return std::ranges::none_of(_visiblePacks, [](auto& pack) { return pack->IsAnimating; }); });
    SetPackOpenMode(INTRO_ANIMATION);
}

void PackOpenState::UpdateUi() {
    // No layout in the other modes, since it would pull a dragged pack back to its place.
    if (_mode == INTRO_ANIMATION || _mode == PACK_SELECT_IDLE)
        LayOutPage();
    for (const Ref<Pack3D>& pack : _activePacks) {
        // While a single pack is being opened, only that one stays on the table. Opening several
        // at once hides them all.
        bool makesRoom = (_mode == WAIT_FOR_CONTENTS || _mode == ANIMATING_CARDS) && pack != _dragPack;
        if (makesRoom || _mode == WAIT_FOR_MULTIPLE_CONTENTS)
            pack->Object().SetActive(false);
    }
    if (_mode != PACK_SELECT_IDLE && _mode != DRAGGING)
        HideHighlights();
    _packOpenWin->SetData(_packGroups, _visiblePacks, _mode);
}

// The packs lie in one column, from the top of the screen down.
void PackOpenState::LayOutPage() {
    constexpr Vector3 Onward{0, 0, -1};
    Vector3 start;
    float along = 0;
    _visiblePacks.clear();
    for (size_t i = 0; i < _activePacks.size(); ++i) {
        const Ref<Pack3D>& pack = _activePacks[i];
        // A glide or a pull left over from a drag would carry the pack away from the place given
        // below.
        Tween::StopAll(pack->Transform());
        pack->Momentum().ClearTarget();
        // Whole division gives the page: if a page held four packs, index 3 would be on page 0 and
        // index 5 on page 1.
        if (int(i) / PackOpenWin::PacksPerPage_ != _packOpenWin->GetPage()) {
            pack->Object().SetActive(false);
            continue;
        }
        _visiblePacks.push_back(pack);
        float depth = 0.7f * pack->GetSize().z;
        // Each pack moves the parent back by half its depth plus 1, while the next pack lies a
        // full depth plus 1 further on. Two packs with a depth of 2 lie at z 0 and -3, and the
        // parent goes to z 4.
        start -= Onward * (depth * 0.5f + 1);
        pack->Transform().SetLocalPosition(Onward * along);
        along += depth + 1;
    }
    _packsParent->Transform().SetLocalPosition(start);
    _lodger->SetActive(_visiblePacks.size() == 1);
    MenuHints::Tell(MenuHints::OnUnopenedPackShown,
                    _visiblePacks.empty() ? nullptr : &_visiblePacks.front()->Transform());
}

void PackOpenState::SetPackCollidersEnabled(bool areEnabled) {
    for (const Ref<Pack3D>& pack : _activePacks) {
        if (pack)
            pack->GetCollider().SetEnabled(areEnabled);
    }
}

void PackOpenState::HandleOnPackagesRefresh(const std::string& type, const std::string& payload) {
    Log::Info("Packopen dirty: " + type + ", " + payload);
    // A change of the lock alone does not lay out the table anew.
    auto isSame = [](const CardPackGroup& a, const CardPackGroup& b) { return a.Key == b.Key && a.Count == b.Count; };
    // Assigned and not only set, so a second refresh that brings back the shown counts clears the
    // flag. A count going from 2 to 3, a new kind or a vanished one sets it.
    _isDirty = !std::ranges::equal(_packGroups, PackAssetData::GetCardPackGroups(OwnedPackages()), isSame);
}

void PackOpenState::UpdateSelectableNavigation(bool select, bool includeCards) {
    std::vector<Ref<Selectable>> selectables;
    for (const Ref<Pack3D>& pack : _visiblePacks) {
        if (pack->Object().IsActive())
            selectables.push_back(pack->GetSelectable());
    }
    // Only as many places are linked as cards were delivered; the other entries of Cards are not
    // in use.
    for (size_t i = 0; includeCards && AreCardsVisible() && i < _visit->DeliveredCards.size(); ++i)
        selectables.push_back(_packOpen3d->Cards[i]->GetComponent<PackOpenCardButton>()->GetSelectable());
    // The links among packs and cards come first, because LeadToBuyButton() fills only the
    // directions they leave open.
    for (const Ref<Selectable>& selectable : selectables)
        UiSelectableUtils::Determine3dSelectableNavigation(selectable, selectables);

    if (Ref<Button> buy = _packOpenWin->GetInteractableBuyPacksBtn())
        LeadToBuyButton(selectables, buy);
    // Done after the buy button, so that the way to the right of a pack leads to its own button
    // where it has one.
    for (size_t slot = 0; slot < _visiblePacks.size(); ++slot) {
        if (Ref<Button> open = _packOpenWin->GetInteractableMassOpenButton(slot)) {
            UiSelectableUtils::UpdateSelectableNavigationRight(*_visiblePacks[slot]->GetSelectable(), open);
            UiSelectableUtils::UpdateSelectableNavigationLeft(*open, _visiblePacks[slot]->GetSelectable());
        }
    }
    // Packs were added before cards, so the first pack is chosen, and a card only when no pack is
    // shown.
    if (select && !selectables.empty())
        _packOpenWin->QuorrinWin().SetSelectedGameObject(&selectables.front()->Object());
}

// --- Pointing and dragging ---

void PackOpenState::HandleOnPackMouseOver(Pack3D& pack, bool isOver) {
    if ((_mode != INTRO_ANIMATION && _mode != PACK_SELECT_IDLE) || _visit->IsLeaving)
        return;
    bool isLarge =
        pack.BundleKey.find("legendary") != std::string::npos || pack.BundleKey.find("premium") != std::string::npos;
    SceneObject& highlight = isLarge ? *_packMouseOverLarge : *_packMouseOver;
    if (isOver) {
        // Clears both lights, since the pack pointed at before may have used the one of the other
        // size.
        HideHighlights();
        highlight.Transform().SetPosition(pack.Transform().Position() + Vector3::Up);
        AudioPlaybackManager::PlayFxSfxAudio(MouseOverSfxName_, 0);
    } else {
        AudioPlaybackManager::StopEvent(MouseOverSfxName_);
    }
    OnTheTable::FadeHighlight(highlight, isOver, 0.5f);
}

void PackOpenState::HideHighlights() {
    _packMouseOver->SetActive(false);
    _packMouseOverLarge->SetActive(false);
    AudioPlaybackManager::StopEvent(MouseOverSfxName_);
}

void PackOpenState::HandleOnPackDrag(Pack3D& pack) {
    if (_mode != PACK_SELECT_IDLE && _mode != DRAGGING)
        return;
    _dragPack = &pack;
    // The event repeats while the pack is moved. The first one picks the pack up, and the later
    // ones only check whether it is over the target.
    if (_mode == DRAGGING)
        return _dropTarget->SetDragPack(_dragPack);
    // A pack caught while gliding back would otherwise be moved by the glide and the hand at once.
    Tween::StopAll(pack.Transform());
    AudioPlaybackManager::StopEvent(MouseOverSfxName_);
    AudioPlaybackManager::PlayFxSfxAudio(PackPickupSound_, 0);
    SetPackOpenMode(DRAGGING);
}

void PackOpenState::HandleOnEndDrag(bool attemptOpen) {
    if (_mode == DRAGGING)
        _dropTarget->OnDragComplete(attemptOpen);
}

void PackOpenState::HandleOnPackDrop(bool isOverTarget) {
    if (_mode != DRAGGING)
        return;
    // _dragPack is kept here, because UpdateUi() needs it to tell the pack being opened from those
    // to hide.
    if (isOverTarget)
        return SetPackOpenMode(WAIT_FOR_CONTENTS);
    Ref<Pack3D> pack = std::exchange(_dragPack, nullptr);
    ::Transform& place = pack->Transform();
    // Read before the mode changes, because entering PACK_SELECT_IDLE runs LayOutPage(), which
    // moves the pack. The glide is started after that, since the layout also stops all tweens.
    Vector3 dropped = place.LocalPosition();
    // Lays the pack back in its place. It then glides there from where it was dropped.
    SetPackOpenMode(PACK_SELECT_IDLE);
    Tween::LocalPosition(place, place.LocalPosition(), {.From = dropped, .Seconds = 0.25f, .Curve = Curve::EaseOut});
    // Its light marked the empty place. A pointer that left the pack on the way was not heard.
    if (!pack->IsMouseOver)
        HandleOnPackMouseOver(*pack, false);
}

// --- Buying more, and leaving ---

void PackOpenState::HandleOnBuyPacks() {
    PurchaseController& purchases = *PurchaseController::Instance();
    // Removing first keeps a single handler, however often the shop is opened from here. The
    // handler also removes itself when it is called.
    purchases.OnPurchaseCancel.RemoveAll(this);
    purchases.OnPurchaseCancel.Add(this, [this] {
        PurchaseController::Instance()->OnPurchaseCancel.RemoveAll(this);
        OnPurchasePickerClose();
    });
    SetPackOpenMode(OUTRO_ANIMATION);
    _clearing = StartRoutine(ClearTable());
    purchases.OpenPurchasePicker(StoreOpenRequest::GetPacksRequest());
}

void PackOpenState::OnPurchasePickerClose() {
    // The player may have gone to another screen by the time the shop closes; the packs are then
    // not laid out again.
    if (IsCurrent()) {
        StartRoutine(ShowPacksAgain());
        return;
    }
    const Ref<SceneObject> current = StateMachine()->CurrentState();
    Log::Info(
        Format("PackOpenState.OnPurchasePickerClose() currentState:{0}, IsExiting:{1}, not re-showing PackOpenWin",
               current ? current->Name() : "", IsExiting));
}

Routine PackOpenState::ShowPacksAgain() {
    // ClearTable() hides the packs at its end, so showing them earlier would let it hide them
    // again. The player may start to leave during the wait, hence the check after it.
    co_await _clearing;
    if (!IsExiting)
        SetPackOpenMode(INTRO_ANIMATION);
}

bool PackOpenState::OnBack() {
    // Leaving is possible only with the packs at rest or with none on the table. The result is the
    // reverse: true holds the player here, also when the exit has already begun.
    bool mayLeave = _mode == PACK_SELECT_IDLE || (_mode == INTRO_ANIMATION && _visiblePacks.empty());
    return IsExiting || !mayLeave;
}

Routine PackOpenState::StartExiting(std::string) {
    // Set first, so that EachFrame() does not lay out packs again and pointing at a pack has no
    // effect while the table is cleared.
    _visit->IsLeaving = true;
    // If the shop was just opened, the table is already being cleared, and that routine is waited
    // for. Otherwise the other routines are stopped before the clearing starts, because stopping
    // them later would end it too.
    if (!_clearing.IsRunning()) {
        StopAllRoutines();
        SetPackOpenMode(OUTRO_ANIMATION);
        _clearing = StartRoutine(ClearTable());
    }
    co_await _clearing;
}

Routine PackOpenState::ClearTable() {
    HideHighlights();
    _packOpenWin->SetInteractive(false);
    ResetOpenedCards(false);
    for (const Ref<Pack3D>& pack : _visiblePacks) {
        pack->PlayExitAnimation();
        co_await WaitSeconds(SecondsBetweenExits);
    }
    co_await WaitSeconds(0.3f);
    // A card animation still playing is allowed to finish before the packs are switched off.
    co_await WaitUntil([this] { return !_activeDirector || !_activeDirector->IsPlaying(); });
    for (const Ref<Pack3D>& pack : _visiblePacks)
        pack->Object().SetActive(false);
}

void PackOpenState::Disabled() {
    _visit.reset();
    // Set directly, without starting or stopping anything. If INTRO_ANIMATION were left here, the
    // next visit would ask for the mode it already had, and no packs would appear.
    _mode = OUTRO_ANIMATION;
    SetIsLocked(false);
    // The table, camera, window and services may be gone already when the game shuts down, so each
    // is checked before use.
    if (_packOpen3d)
        _packOpen3d->Object().SetActive(false);
    if (Ref<Camera> camera = Camera::Main())
        camera->SetSortsByViewDepth(false);
    if (_packOpenWin)
        _packOpenWin->SetInteractive(false);
    if (auto services = ServicesManager::Instance(); services && services->Packages) {
        services->Packages->StopMassPackOpening();
        // Stopping gives up an answer that would have updated the list of packs, so the list is fetched anew.
        if (services->Packages->IsSinglePackOpening())
            services->Packages->Refresh();
        services->Packages->StopDeliverPackage();
    }
    // Taking the list away leaves it empty for the next Preload(), so each receipt is given back
    // once.
    for (auto& receipt : std::exchange(_sounds, {})) {
        if (auto audio = AudioAssetManager::Instance(); audio && audio->FxSfxManager)
            audio->FxSfxManager->UnloadAsset(receipt);
    }
}
