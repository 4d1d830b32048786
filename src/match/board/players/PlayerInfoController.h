#pragma once

#include <vector>

#include "assets/AssetBundleObject.h"
#include "cards/ClientPlayerState.h"
#include "match/board/zones/IClientGameZone.h"

class PlayableDirectorController;

// A player on the board: the portrait with health and runes around it. As a zone it holds one card, the avatar, and
// never lets go of it.
class PlayerInfoController : public IClientGameZone {
    DESCRIBED(PlayerInfoController, IClientGameZone)

public:
    Ref<Card3D> PlayerAvatar;
    // The HUD's controls for the player's mana. The HUD puts them here.
    Ref<Label> APText;
    Ref<Slider> APCounter;
    Ref<SceneObject> ApFx;

    // --- What it shows ---
    enum class HealFx { Show, Hide };
    void SetWithClientCard(BoardState& board, const Ptr<ClientCard>& clientCard, HealFx healFx);
    // As the player was at a moment of the match's log. The state may be none.
    void SetForHistoryLog(BoardState& board, const Ptr<ClientCard>& clientCard,
                          const Ptr<ClientPlayerState>& playerState);
    // With none, the frame is dark.
    void SetPortrait(const Asset<Texture>& portrait);
    void SetHealth(int32_t value, HealFx healFx);
    // Without effects.
    void SetRuneVisuals(int32_t numStartingRunes, int32_t numRunes);
    // Runes go from the last one down, and may come back.
    void UpdateRunesLost(int32_t value);
    void ToggleCurrentTurn(bool isCurrent);
    void ToggleHealthAboveMax(bool isAbove);
    // -1 until the host has told the player's mana.
    int32_t GetAP() const { return _apCurrent; }
    void SetAP(int32_t value);
    void SetMaxAP(int32_t value);

    // --- What it keeps for others ---
    const Ptr<ClientPlayerState>& GetPlayerState() const { return _playerState; }
    int32_t GetActionLevel(int32_t cardId) const { return _playerState->GetActionLevel(cardId); }
    void SetActionLevel(int32_t cardId, int32_t level) { _playerState->ActionLevels[cardId] = level; }
    int32_t GetRareAttribute(RareAttributeType type) const { return _playerState->GetRareAttribute(type); }
    void SetRareAttribute(RareAttributeType type, int32_t value) { _playerState->RareAttributes[type] = value; }
    bool GetExpertiseValue() const { return _playerState->IsExpertiseActive; }
    // The signs on the player's cards follow.
    void UpdateExpertiseValue(BoardState& board, bool expertiseActive);
    // How many watch the player. The HUD has a list of its own.
    int32_t GetSpectators() const { return _numSpectators; }
    void SetSpectators(int32_t count) { _numSpectators = count; }

    // --- As a zone ---
    Vector3 FindCardPositionAtIndex(int positionIndex) const override;
    int FindIndexAtPosition(const Vector3& point) const override;
    Ref<Card3D> AddCard(BoardState&, const Ptr<ClientCard>&, int) override { return nullptr; }
    Vector3 AddCard(const Ref<Card3D>&, int) override { return FindCardPositionAtIndex(0); }
    void SetAllCards(BoardState& board, const ClientCards& clientCards, Refill refill) override;
    void ClearAllCards(BoardState&, Refill) override {}

private:
    using Effects = std::vector<Ptr<PlayableDirectorController>>;

    Ref<Card3D> TakeCardAt(int, Leaving) override { return nullptr; }
    void FieldsWritten() override { _cards = {PlayerAvatar}; }
    void FirstFrame() override;
    Routine LoadEffects();
    void Play(const Effects& effects, size_t index) const;
    void ShowMana() const;

    Ref<MeshRenderer> PlayerAvatarMeshRenderer;
    Ref<Label> HealthText;
    Ptr<AssetBundleObject> RuneFxPrefab;
    Ptr<AssetBundleObject> HealthTickFxPrefab;
    Ref<SceneObject> OverMaxHealthFx;
    Ref<SceneObject> CurrentTurnIndicator;
    Ref<MeshRenderer> HealthCover;
    Ref<Animator> RuneAnimator;
    std::vector<Ref<SceneObject>> RuneHolders;
    std::vector<Ref<SceneObject>> RuneObjects;
    std::vector<Ref<SceneObject>> HealthTicks;
    // Where the cover stands, for each five points of health.
    std::vector<float> HealthCoverPoints;

    Ptr<ClientPlayerState> _playerState = Make<ClientPlayerState>();
    // Empty until they are loaded.
    Effects RuneFx;
    Effects HealthFx;
    std::optional<int32_t> _shownHealth;
    int32_t _runeLostCount = 0;
    int32_t _numStartingRunes = 0;
    int32_t _numSpectators = 0;
    int32_t _apCurrent = -1;
    int32_t _apMax = -1;
};
