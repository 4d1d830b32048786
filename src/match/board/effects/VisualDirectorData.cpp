/*
 * Fills the parts of an effect that depend on the match: card backs, copies of cards and keyword
 * text. The controllers get their input in one of two ways, either as the board and cards in
 * OnDirectorSetData or as a free-form value in SetData, and each overrides just the one it needs.
 * Showing and hiding cards works the other way round, with flags that are polled every frame and
 * passed on to the director.
 */
#include "match/board/effects/VisualDirectorData.h"

#include "assets/CardAssetManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "cards/Card3D.h"
#include "cards/effects/FXFactory.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/ui/Label.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/session/GameNetworkManager.h"

DESCRIBE(CustomVisualDirectorDataController) {}

// Reached by controllers that don't override it, such as those for card backs and card copies,
// when custom data is sent to them.
void CustomVisualDirectorDataController::SetData(const std::any&) {
    Log::Warning("Unassigned SetData method in CustomVisualirectorDataController");
}

// --- Card backs ---

DESCRIBE(CardBackVisualDataController, UseTargetOwner, _meshRenderers, _particleRenderers);

// The target's owner wins if UseTargetOwner is set and there is a target; otherwise the given
// owner counts, and the source card's owner only stands in for Count. If no card back is found,
// the previous one stays loaded and shown.
void CardBackVisualDataController::OnDirectorSetData(const VisualDirectorReferenceData& data) {
    if (!data.BoardState)
        return;
    PlayerControllerType owner = data.OwnerPlayertype;
    if (UseTargetOwner && data.TargetCard)
        owner = GameNetworkManager::Instance()->GetPlayerControllerType(data.TargetCard->OwnerNetId);
    else if (owner == PlayerControllerType::Count && data.SourceCard)
        owner = GameNetworkManager::Instance()->GetPlayerControllerType(data.SourceCard->OwnerNetId);
    auto player = owner == PlayerControllerType::Count ? nullptr : data.BoardState->FindMatchPlayerData(owner);
    if (!player || !player->CardBackData)
        return;

    // The old receipt has to be given back before it is overwritten. Loads may finish late, so
    // each carries a number: if request 1 arrives after request 2 was made, _newestRequest is 2
    // and the older material is dropped.
    ReleaseCardBack();
    _receipt = CardAssetManager::Instance()->CardBackManager->LoadCardback(
        player->CardBackData->VisualAsset, [self = Ref(this), request = ++_newestRequest](auto, auto material) {
            if (self && material && request == self->_newestRequest)
                self->SetMaterials(material);
        });
}

void CardBackVisualDataController::SetMaterials(const Asset<Material>& material) {
    for (const auto* renderers : {&_particleRenderers, &_meshRenderers}) {
        for (const auto& renderer : *renderers)
            renderer->SetSharedMaterial(material);
    }
}

// Also runs from Destroyed, when the managers may already be gone, hence both checks.
void CardBackVisualDataController::ReleaseCardBack() {
    if (auto assets = CardAssetManager::Instance(); assets && assets->CardBackManager)
        assets->CardBackManager->UnloadAsset(_receipt);
}

// --- Copies of cards ---

DESCRIBE(CopyCardVisualDataController, _copySourceCard, _copyTargetCard, _sourceRoot, _targetRoot);

// From the template: a copy of the living object would have statuses and glows that its components do not know.
static void CreateCardCopy(const Card3D& card, Ref<BoardState> board, Transform& parent, const char* context) {
    auto type = card.CardUI ? card.CardUI->PrefabType() : CardPrefabType::Default;
    auto object = FXFactory::Instance()->GetCardInstance(type, &parent.Object());
    if (!object)
        return;
    // With the context "Source", an object called "Card(Clone)" becomes "Source_CopyCard_Card".
    object->SetName(Format("{0}_CopyCard_{1}", context, Text::Replace(object->Name(), "(Clone)", "")));
    auto copy = object->GetComponent<Card3D>();
    // A card that lies face down shows its back here, too.
    copy->Transform().SetLocalRotation(card.Transform().LocalRotation());
    copy->Transform().SetLocalScale(card.Transform().LocalScale());
    copy->SetFacingCamera(card.GetFacingCamera());
    copy->UpdateCardDragSettings({.UseCollider = false});
    // In a match, phones show the numbers as large as the card's zone needs them.
    copy->SetGameboardScalingActive(static_cast<bool>(board));
    if (card.CardUI)
        copy->SetLayoutStyle(card.CardUI->GetLayoutStyle());
    copy->SetCardAndRefreshVisuals(card.ClientCard, board);
}

void CopyCardVisualDataController::OnDirectorSetData(const VisualDirectorReferenceData& data) {
    // MainRoot must be set whenever a wanted copy has no root of its own, as it is dereferenced
    // unchecked. Every call adds new copies and removes none.
    if (_copySourceCard && data.SourceCard)
        CreateCardCopy(*data.SourceCard, data.BoardState, *(_sourceRoot ? _sourceRoot : data.MainRoot), "Source");
    if (_copyTargetCard && data.TargetCard)
        CreateCardCopy(*data.TargetCard, data.BoardState, *(_targetRoot ? _targetRoot : data.MainRoot), "Target");
}

// --- Keywords ---

DESCRIBE(KeywordVisualDataController, _textField);

// The cast matches the exact type only, so a plain std::string is ignored without a message, like
// data meant for another controller.
void KeywordVisualDataController::SetData(const std::any& data) {
    const auto* keyword = std::any_cast<VisualDirectorKeywordData>(&data);
    if (!keyword)
        return;
    if (_textField)
        _textField->SetText(keyword->finalText);
    else
        Log::Error("KeywordVisualDataController missing _textField reference");
}

// --- Showing and hiding ---

DESCRIBE(VisualDirectorCardEnable, VisualDirector, TriggerSourceEnabled, TriggerTargetEnabled, TriggerSourceDisabled,
         TriggerTargetDisabled);

void VisualDirectorCardEnable::EachFrame() {
    if (!VisualDirector)
        return;
    // Each trigger is cleared as it is read, so it acts once. Hiding goes first: if both source
    // triggers are set, the card is hidden in this frame and shown in the next, because the
    // enabling one is left untouched until then.
    if (std::exchange(TriggerSourceDisabled, false))
        VisualDirector->SetSourceActive(false);
    else if (std::exchange(TriggerSourceEnabled, false))
        VisualDirector->SetSourceActive(true);
    if (std::exchange(TriggerTargetDisabled, false))
        VisualDirector->SetTargetActive(false);
    else if (std::exchange(TriggerTargetEnabled, false))
        VisualDirector->SetTargetActive(true);
}

DESCRIBE(TrailRenderFix) {}

void TrailRenderFix::Enabled() {
    // Without this, the trail could still hold points from where the object was before it was
    // hidden.
    if (auto trail = GetComponent<TrailRenderer>())
        trail->Clear();
}
