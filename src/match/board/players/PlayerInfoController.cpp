/*
 * Keeps a player's portrait, health, runes and mana in step with the values that the match
 * reports. The setters compare a new value with what is shown, and use the difference to choose
 * effects, sounds and heal numbers. Effects are loaded in the background after the first frame;
 * until then the same changes are shown without them. For the match log the same object is filled
 * once from a card and a player state, with no heal number and no moving runes.
 */
#include "match/board/players/PlayerInfoController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "audio/AudioPlaybackManager.h"
#include "audio/timeline/PlayableDirectorController.h"
#include "base/Format.h"
#include "cards/Card3D.h"
#include "cards/face/MechanicIconController.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "match/board/BoardState.h"
#include "match/board/mat/BoardCameraFit.h"
#include "match/board/players/MatchPlayerData.h"
#include "match/session/GameNetworkManager.h"

namespace {

constexpr const char* HealthMatProperty_ = "_Position";
constexpr const char* RuneLossAudio_ = "Playmat_RuneLoss";
constexpr const char* APChangeAudio_ = "playmat_magica_elixirFX";
constexpr int32_t HealthPerCoverPoint = 5;

// Moves a large effect towards the middle of the board, where it neither reaches over the edge of the screen nor lies
// on the number that the avatar shows. Its `Way` leads to the deck, and its `Dusk` lies over the HUD.
void PlaceLargeEffect(SceneObject& effect, const Vector3& avatar, const Vector3& deck) {
    constexpr float BesideNumber = 5.2f, DegreesPerRadian = 180 / std::numbers::pi_v<float>;
    Vector3 middle = effect.Transform().Position();
    // The shift goes towards z = 0 from either side: an avatar at z = -8 puts the effect at -2.8,
    // and one at 8 puts it at 2.8. The place's own x and y are kept.
    middle.z = avatar.z - std::copysign(BesideNumber, avatar.z);
    effect.Transform().SetPosition(middle);
    Transform& dusk = effect.FindChild("Dusk")->Transform();
    // The HUD is seen by another camera, so the dusk needs the matching point and scale there to
    // lie over the same spot.
    dusk.SetPosition(BoardCameraFit::OrthoPoint(middle));
    dusk.SetLocalScale(dusk.LocalScale() * BoardCameraFit::OrthoScale());
    const Vector3 toDeck = deck - middle;
    // The angle is measured in the board's x-z plane: a deck straight along x gives 0 degrees, and
    // one straight along z gives 90.
    const float direction = std::atan2(toDeck.z, toDeck.x) * DegreesPerRadian;
    effect.FindChild("Way")->Transform().SetLocalEulerAngles({0, 0, direction});
}

// Makes one effect for each of the places, which stays and is played again.
std::vector<Ptr<PlayableDirectorController>> CreateEffects(AssetBundleObject& prefab,
                                                           const std::vector<Ref<SceneObject>>& places,
                                                           const Vector3& avatar, const Vector3& deck) {
    std::vector<Ptr<PlayableDirectorController>> effects;
    Asset<ObjectTemplate> original = prefab.GetAsset<ObjectTemplate>();
    // Without the prefab the list stays empty, which Play takes as nothing to show.
    if (!original)
        return effects;
    for (const Ref<SceneObject>& place : places) {
        // The effect stands beside its place, because that is hidden when the effect plays.
        Ref<SceneObject> effect = SceneObject::Copy(original, place->Parent().Get());
        effect->Transform().SetPosition(place->Transform().Position());
        // Only large effects have a `Way`; the others stay exactly at their place.
        if (effect->FindChild("Way"))
            PlaceLargeEffect(*effect, avatar, deck);
        effects.push_back(
            Make<PlayableDirectorController>(effect->GetComponentsInChildren<Director>(Inactive::Include),
                                             effect->GetComponentsInChildren<ParticleSystem>(Inactive::Include)));
    }
    return effects;
}

}  // namespace

DESCRIBE(PlayerInfoController, PlayerAvatar, PlayerAvatarMeshRenderer, HealthText, RuneFxPrefab, HealthTickFxPrefab,
         OverMaxHealthFx, CurrentTurnIndicator, HealthCover, RuneAnimator, RuneHolders, RuneObjects, HealthTicks,
         HealthCoverPoints);

// The effects load outside of this zone's own routines, which end when the intro hides the zone for a while.
void PlayerInfoController::FirstFrame() {
    // An avatar in the match log never plays effects, so the mark must be set before the first
    // frame to spare the loading.
    if (!PlayerAvatar->IsMatchLogCard)
        CoroutineHandler::Start(LoadEffects());
}

Routine PlayerInfoController::LoadEffects() {
    // The routine can outlive this object, so it holds a reference that can be tested after the
    // wait, before any member is touched.
    const Ref<PlayerInfoController> self = this;
    std::vector prefabs{RuneFxPrefab, HealthTickFxPrefab};
    co_await AssetBundleObject::Load(prefabs);
    // The match may have been left meanwhile.
    if (!self)
        co_return;
    // The places are worked out once, here. Effects don't follow if the avatar or the deck moves
    // later.
    const Vector3 deck = Board() ? Board()->FindLocatorPosition(GameZoneName::Deck, PlayerControllerType()) : Vector3();
    const Vector3 avatar = PlayerAvatar->Transform().Position();
    RuneFx = CreateEffects(*RuneFxPrefab, RuneObjects, avatar, deck);
    HealthFx = CreateEffects(*HealthTickFxPrefab, HealthTicks, avatar, deck);
}

// The index is that of the rune or health tick. The bounds check also covers the time before
// loading has finished, when the list is empty, and a hidden zone plays nothing.
void PlayerInfoController::Play(const Effects& effects, size_t index) const {
    if (index < effects.size() && Object().IsActive())
        effects[index]->Play();
}

// --- The avatar ---

void PlayerInfoController::SetWithClientCard(BoardState& board, const Ptr<ClientCard>& clientCard, HealFx healFx) {
    if (!clientCard)
        return;
    if (Ptr<MatchPlayerData> player = board.FindMatchPlayerData(PlayerControllerType()))
        SetPortrait(player->Tex);
    PlayerAvatar->Object().SetActive(true);
    PlayerAvatar->SetCardAndRefreshVisuals(clientCard, &board);
    PlayerAvatar->SetAvatarCollider();
    SetHealth(clientCard->CurrentHealth, healFx);
}

void PlayerInfoController::SetPortrait(const Asset<Texture>& portrait) {
    PlayerAvatarMeshRenderer->Object().SetActive(true);
    // Without a picture, the face of whoever sat here before must go.
    PlayerAvatarMeshRenderer->OwnMaterial()->SetTexture("_MainTex", portrait ? portrait : Texture::Black());
}

void PlayerInfoController::SetForHistoryLog(BoardState& board, const Ptr<ClientCard>& clientCard,
                                            const Ptr<ClientPlayerState>& playerState) {
    PlayerAvatar->IsMatchLogCard = true;
    // The side is set first, because the portrait is looked up by it.
    SetPlayerControllerType(GameNetworkManager::Instance()->GetPlayerControllerType(clientCard->OwnerNetId));
    SetWithClientCard(board, clientCard, HealFx::Hide);
    // The runes stand still at their full size in the log, wherever the animation had left them.
    RuneAnimator->SetEnabled(false);
    RuneAnimator->Transform().SetLocalScale({1, 1, 1});
    if (!playerState)
        return;
    int32_t runes = playerState->GetAttribute(AttributeType::NumStartingRunes);
    // Three starting runes with one lost leave two; more losses than runes count as none left.
    SetRuneVisuals(runes, std::max(0, runes - playerState->GetAttribute(AttributeType::NumRunesLost)));
}

void PlayerInfoController::ToggleCurrentTurn(bool isCurrent) {
    CurrentTurnIndicator->SetActive(isCurrent);
}

void PlayerInfoController::UpdateExpertiseValue(BoardState& board, bool expertiseActive) {
    // Without a change there is no need to walk through all the cards on the board.
    if (GetExpertiseValue() == expertiseActive)
        return;
    _playerState->IsExpertiseActive = expertiseActive;
    for (const Ref<Card3D>& card : board.GatherAllCards()) {
        // Cards are matched by their owner, and those without mechanic icons have nothing to
        // update.
        if (card->OwnerNetId == PlayerAvatar->OwnerNetId && card->CardUI && card->CardUI->MechanicKeywordIconController)
            card->CardUI->MechanicKeywordIconController->SetExpertiseActive(expertiseActive);
    }
}

// --- Health and runes ---

void PlayerInfoController::SetHealth(int32_t value, HealFx healFx) {
    int32_t lastPoint = static_cast<int32_t>(HealthCoverPoints.size()) - 1;
    // Health of 1 to 5 gives the first point, 6 to 10 the second, and so on. Taking 1 off first
    // keeps 5 in the first step; 0 and less also end there, and health beyond the list stays at
    // the last point, so the list needs at least one entry.
    auto point = static_cast<size_t>(std::clamp((value - 1) / HealthPerCoverPoint, 0, lastPoint));
    HealthCover->OwnMaterial()->SetFloat(HealthMatProperty_, HealthCoverPoints[point]);

    // The first known value has nothing to be compared with, so it shows no heal. Going from 12 to
    // 15 shows 3.
    if (healFx == HealFx::Show && _shownHealth && value > *_shownHealth)
        PlayerAvatar->ShowHealth(value - *_shownHealth);
    HealthText->SetText(std::to_string(value));

    for (size_t i = 0; i < HealthTicks.size(); i++) {
        bool isLeft = static_cast<int32_t>(i) < value;
        // Only a tick that was still lit plays its effect, so a blow of 3 sets off three and a
        // repeated value none. The tick's own flag is asked, which doesn't depend on whether its
        // parents are shown.
        if (!isLeft && HealthTicks[i]->IsActiveSelf())
            Play(HealthFx, i);
        HealthTicks[i]->SetActive(isLeft);
    }
    // Health that is set before the avatar has its card is a mere default. Measured against it, the real one would look
    // like a heal.
    if (PlayerAvatar->ClientCard)
        _shownHealth = value;
}

void PlayerInfoController::ToggleHealthAboveMax(bool isAbove) {
    OverMaxHealthFx->SetActive(isAbove);
}

// Sets the base that UpdateRunesLost counts from, so it has to come first. With 3 and 2, three
// holders appear, two of them filled, and one rune counts as lost. Each holder needs a rune at the
// same index.
void PlayerInfoController::SetRuneVisuals(int32_t numStartingRunes, int32_t numRunes) {
    _numStartingRunes = numStartingRunes;
    _runeLostCount = std::max(0, numStartingRunes - numRunes);
    for (size_t i = 0; i < RuneHolders.size(); i++) {
        RuneHolders[i]->SetActive(static_cast<int32_t>(i) < numStartingRunes);
        RuneObjects[i]->SetActive(static_cast<int32_t>(i) < numRunes);
    }
}

void PlayerInfoController::UpdateRunesLost(int32_t value) {
    // Until the starting number is known it is 0, and any loss is ignored.
    if (value < 0 || value > _numStartingRunes || value == _runeLostCount)
        return;
    _runeLostCount = value;
    for (size_t i = 0; i < RuneObjects.size(); i++) {
        bool isWhole = static_cast<int32_t>(i) < _numStartingRunes - value;
        // Runes without a visible holder don't exist for this player, and those already in the
        // right state must not flare again. Of three runes with one lost, only the last changes.
        if (!RuneHolders[i]->IsActiveSelf() || RuneObjects[i]->IsActiveSelf() == isWhole)
            continue;
        RuneObjects[i]->SetActive(isWhole);
        // A rune that comes back flares up and is heard like one that breaks.
        if (!RuneFx.empty())
            AudioPlaybackManager::PlayFxSfxAudio(RuneLossAudio_, 0);
        Play(RuneFx, i);
    }
}

// --- Mana ---

void PlayerInfoController::SetAP(int32_t value) {
    if (std::exchange(_apCurrent, value) == value)
        return;
    // The maximum may not have been told yet. Raising it from -1 to 0 keeps a negative number off
    // the HUD; SetMaxAP does the same for the current mana.
    _apMax = std::max(_apMax, 0);
    ShowMana();
    if (APText)
        AudioPlaybackManager::PlayFxSfxAudio(APChangeAudio_, 0);
}

void PlayerInfoController::SetMaxAP(int32_t value) {
    if (std::exchange(_apMax, value) == value)
        return;
    _apCurrent = std::max(_apCurrent, 0);
    ShowMana();
}

void PlayerInfoController::ShowMana() const {
    // The HUD may not have handed over its controls, and the log has none; the values are kept all
    // the same.
    if (!APText)
        return;
    ApFx->SetActive(true);
    APText->SetText(Format("{0}/{1}", _apCurrent, _apMax));
    // Mana can exceed its maximum, as with 5/3; the slider then reaches to 5 instead of cutting
    // the value off.
    APCounter->SetLimits(0, static_cast<float>(std::max(_apMax, _apCurrent)));
    APCounter->SetValue(static_cast<float>(_apCurrent));
}

// --- As a zone ---

Vector3 PlayerInfoController::FindCardPositionAtIndex(int positionIndex) const {
    return positionIndex == 0 ? PlayerAvatar->Transform().Position() : Vector3();
}

int PlayerInfoController::FindIndexAtPosition(const Vector3& point) const {
    // The tolerance absorbs rounding in a position that came from FindCardPositionAtIndex; any
    // other point gives -1.
    return (point - FindCardPositionAtIndex(0)).Length() < 0.00001f ? 0 : -1;
}

void PlayerInfoController::SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) {
    // Only the first card counts, and an empty list leaves the avatar in place. A full update may
    // differ from what was shown for many reasons, so a rise in health isn't presented as a heal.
    if (!clientCards.empty())
        SetWithClientCard(board, clientCards.front(), refill.IsFullStateUpdate ? HealFx::Hide : HealFx::Show);
}
