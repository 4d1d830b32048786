#pragma once

#include <array>
#include <map>
#include <vector>

#include "cards/CardLooks.h"
#include "cards/ClientCard.h"
#include "cards/face/CardArt.h"
#include "cards/face/CardVisualElementData.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/motion/Animator.h"

class CardElementScaleController;
class CardSurroundings;
class ClientPlayerState;
class MechanicIconController;

// Where a part of a card's face stands.
struct CardPartPlace {
    DESCRIBED(CardPartPlace)

    Ref<SceneObject> Part;
    Vector2 Position;
    Vector2 Scale{1, 1};
    // The size of a text's field; 0 = its own, and alignment and letters stay, too.
    Vector2 Size;
    TextAlignment Alignment = TextAlignment::Centre;
    // The smallest and the largest letters; 0 = its own.
    Vector2 Letters;
};

// What a face must be good for: to be read whole, or also while the next card of a hand covers its right side. A whole
// one is brief when its text has a single line, which leaves more room to the picture.
ENUM(CardFaceForm, int32_t, Whole, Brief, InHand, OnPhone);

// How one layout arranges a card's face.
struct CardArrangement {
    DESCRIBED(CardArrangement)

    CardVisualLayoutType Layout = CardVisualLayoutType::Default;
    CardFaceForm Form = CardFaceForm::Whole;
    // The picture's place on the front, in texture points: the middle's x and y, the width and the height.
    Vector4 PictureArea{0.5f, 0.5f, 1, 1};
    // The picture's area on a card without numbers beside it; zero = the same.
    Vector4 WidePictureArea;
    // Parts that are not listed stand as in the first arrangement.
    std::vector<CardPartPlace> Places;
};

// The face of a card: texts, numbers, colours, picture, statuses and glows. Whatever its template lacks is left out.
class CardFullView : public Component {
    DESCRIBED(CardFullView, Component)

public:
    using CardVisualStatusSuffix = ::CardVisualStatusSuffix;

    struct LoadOptions {
        // When false, the picture stays.
        bool LoadAssets = true;
        bool AutoStopLoadingSpinner = true;
        // Everything is done inside the call, but without picture, premium material and sounds.
        bool LoadSynchronously = false;
    };

    Ref<::Animator> Animator;
    Ref<MeshRenderer> CardBaseMeshRenderer;
    Ref<MeshRenderer> CardBackMeshRenderer;
    Ref<SpriteRenderer> LoadingSpinner;
    Ref<MechanicIconController> MechanicKeywordIconController;
    Ref<CardElementScaleController> ScaleController;
    CardArt Art{*this};

    // --- Texts and layout: CardFullView.cpp ---

    // Builds the whole face anew. A card that is none or hidden empties it. The handle names the load of the picture.
    RoutineHandle SetCardData(const Ref<Camera>& camera, const Ptr<ClientCard>& card,
                              const ClientPlayerState* ownerPlayerState, const Ref<CardSurroundings>& surroundings,
                              LoadOptions options);
    // An item or a spell has no power and no health.
    void SetLayoutStyle(const Ref<Camera>& camera, CardVisualLayoutType layout, bool itemOrSpell);
    // Changes nothing on phones, where all faces have one form.
    void SetIsInRow(bool isInRow);
    // The part of the width that lies below the next card of the hand. Name and rules keep clear of it.
    void SetCoveredPart(float part);
    CardVisualLayoutType GetLayoutStyle() const { return _currentLayoutType; }
    CardPrefabType PrefabType() const { return _prefabType; }
    CardVisualElementData* FindCardVisualElement(CardVisualElement element);
    const Ref<SceneObject>& GetUniqueGem() const { return UniqueGem; }
    // An element shows only in layouts that have it.
    void SetVisualElementActive(const Ref<Camera>& camera, CardVisualElement element, bool active);
    void SetVisualElementText(CardVisualElement element, const std::string& text);
    void SetVisualElementTextColor(CardVisualElement element, const Colour& colour);
    void SetVisualElementTextFontMaterial(CardVisualElement element, const Asset<Material>& font);
    void SetVisualElementFontRenderQueue(CardVisualElement element, int order);
    void UpdateShoutLevel(int32_t level);
    void UpdateUmbrathGateLevel(int32_t level);
    void ResetAllState();

    // --- Numbers and colours: CardFullViewColours.cpp ---

    void SetCostTextAndColor(int32_t baseValue, int32_t newValue, bool isDebuffed);
    void SetPowerTextAndColor(int32_t baseValue, int32_t newValue, bool isDebuffed);
    void SetHealthTextAndColor(int32_t baseValue, int32_t maxValue, int32_t newValue, bool isDebuffed);
    void SetNameColor(bool isBuffed, GameZoneName zoneName);
    void ToggleFrontGreyscale(bool isGrey);
    void ToggleBackGreyscale(bool isGrey);
    void ToggleVisualElementGreyscale(CardVisualElement element, bool isGrey);
    // 1 = in full light.
    float Light() const { return _light; }
    void SetLight(float light);
    // Another material has come onto the front, which knows nothing of the card.
    void HandleFrontReplaced();
    void ShowDamageNumber(int32_t value);
    void ShowHealthNumber(int32_t value);
    void BounceHealthText();
    void BounceAttackText();

    // --- Statuses, glows and poses: CardFullViewStatuses.cpp ---

    void UpdateStatusState(const Ptr<ClientCard>& card, CardVisualStatusType type, CardVisualStatusSuffix suffix);
    // True from the moment when a status begins to appear until it begins to go.
    bool IsStatusShown(CardVisualStatusType type) const;
    void ClearStatusStates();
    // Turns off all other glows.
    void UpdateGlowState(CardGlowState state, const Ptr<ClientCard>& card);
    void ToggleGlowType(CardVisualGlowType type, bool isOn);
    bool IsGlowOn(CardVisualGlowType type) const;
    void ClearGlowStates();
    void SetProphecyActive(bool active);
    void SetCardFloatingState(bool isFloating);
    void PlayDefaultAnimation();
    void SetShadowCastingActive(bool casts);

private:
    // A number that a status shows.
    struct Counter {
        Ref<Label> Text;
        int32_t Value = 0;

        void Show() const;
    };

    void Created() override { Prepare(); }
    void EachFrame() override;
    void LateFrame() override;
    void Destroyed() override;

    // Cards are filled before they were ever active.
    void Prepare();
    // Present, enabled and active.
    static bool IsValid(const Ref<::Animator>& animator) { return animator && animator->IsActiveAndEnabled(); }
    const CardVisualLayoutStyle* LayoutStyle() const;
    const CardArrangement* Arrangement() const;
    // False for an arrangement for the hand or for phones, which has places for the long texts only.
    bool IsWhole() const;
    bool LayoutHas(CardVisualElement element) const;
    void ShowTexts(const ClientCard& card, const ClientPlayerState* ownerPlayerState,
                   const Ref<CardSurroundings>& surroundings);
    void ShowSupportBanner(const ClientCard& card, const ClientPlayerState* ownerPlayerState);
    void SetBannerText(const std::string& text);
    void ShowNumbers(const ClientCard& card);
    void ShowRarity(const ClientCard& card);
    void ShowUseCount(const ClientCard& card);
    void ShowMechanicIcons(const Ptr<ClientCard>& card, const Ref<CardSurroundings>& surroundings);
    void Arrange();
    // Narrows the text's field where the next card lies over it.
    void KeepInSight(CardVisualElement element);
    void UpdateNameTextSize();
    void ShowDescription();
    void ShowRarityGem();
    void UpdateDescriptionTextSize(bool force);
    void UpdateFramesAndGem();

    void ApplyLayoutToFront();
    void UpdateCardColor();
    void TintColouredParts();
    void ShowColourIcon(size_t slot, const Asset<Texture>& icon);
    void UpdateFontRenderQueue();

    bool CheckStatusStateSpecialElementVisibility(CardVisualStatusType type);
    void CreateStatusEffects(const Ptr<ClientCard>& card, CardVisualStatusType type);
    void RebindStatusAnimator();
    void DestroyCardGlows();
    void ReadCounters(const ClientCard& card);

    CardPrefabType _prefabType = CardPrefabType::Default;
    Ref<::Animator> StatsAnimator;
    Ref<::Animator> DamageNumberAnimator;
    Ref<::Animator> HealthNumberAnimator;
    Ref<::Animator> StatusAnimator;
    Ref<Label> DamageNumberText;
    Ref<Label> HealthNumberText;
    Ref<SceneObject> ProphecyVisuals;
    Ref<SceneObject> LegendaryFrame;
    Ref<SceneObject> LegendaryFrameForBoard;
    Ref<SceneObject> UniqueGem;
    Ref<SceneObject> SupportUseCountVisual;
    Ref<Label> SupportUseCount;
    std::vector<Ref<MeshRenderer>> ShadowCasters;
    // Icon i shows colour i; banner i holds i + 1 icons.
    std::vector<Ref<MeshRenderer>> SubtypeIcons;
    std::vector<Ref<MeshRenderer>> SubtypeIconsBoard;
    std::vector<Ref<SceneObject>> SubtypeBanners;
    std::vector<Ref<SceneObject>> SubtypeBannersBoard;
    // The first of these parts takes the card's first colour, and so on.
    std::vector<Ref<SpriteRenderer>> _colouredParts;
    std::vector<CardVisualElementData> VisualElements;
    Ref<SceneObject> _cardGlowRoot;
    // Its y axis points where the front of the card looks.
    Ref<SceneObject> _faceRoot;
    // The first arrangement is for layouts that have none of their own. Those of one layout stand in the order of their
    // forms.
    std::vector<CardArrangement> _arrangements;

    bool _isPrepared = false;
    CardVisualLayoutType _currentLayoutType = CardVisualLayoutType::Default;
    CardFaceForm _form = CardFaceForm::Whole;
    float _coveredPart = 0;
    Ref<Camera> _cameraReference;
    bool _showSupportBanner = false;
    bool _showsPower = true;
    bool _showsHealth = true;
    bool _hasLongDescription = false;
    bool _hasBriefDescription = false;
    bool _isLegendary = false;
    bool _allowUniqueGem = false;
    std::optional<CardRarity> _rarity;
    bool _isFrontGreyscale = false;
    float _light = 1;
    std::vector<CardSubtype> _colours;
    // A mask or an icon of these colours is still on its way.
    bool _waitsForTextures = false;
    Asset<Material> _costFontMaterialRegular;
    std::vector<Ref<Renderer>> _premiumFlagRenderers;

    // For each status that was ever shown, the object that holds its looks.
    std::map<CardVisualStatusType, Ref<SceneObject>> _statusFxInstances;
    std::map<CardVisualStatusType, Counter> _counters;
    std::array<Ref<SceneObject>, size_t(CardVisualGlowType::CountOf)> _cardGlows;
    bool _rebindAnimator = false;
};
