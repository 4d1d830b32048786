#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "config/cards/Card.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"

// The colours behind a tile's name, one image for each attribute.
struct CardColorGradient {
    DESCRIBED(CardColorGradient)

    Ref<SceneObject> Root;
    std::vector<Ref<Image>> Images;

    void ToggleVisibility(bool isVisible) const { Root->SetActive(isVisible); }
};

struct CardTileLook {
    bool IsPremium = false;
    // Shown, but not owned.
    bool IsGhosted = false;
    // One half of a double card.
    bool IsDouble = false;
    // "#RRGGBB", or empty.
    std::string OverrideNameColorHex;
};

// A card as one line of a list: cost, name, colours and a strip of its picture. Its template is `CardTile`.
class CardTileComponentVisuals : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(CardTileComponentVisuals, Component)

public:
    Ref<Rectangle> CostContainer;

    void UpdateUi(const Ptr<Card>& card, const CardTileLook& look = {});
    void UpdateNameText(const Card& card, const std::string& overrideNameColorHex = {});
    void UpdateCostText(int32_t costValue);
    void UpdateUsableUi(bool isUsable);
    // Keeps the picture clear of what its row shows at the right end.
    void SetRoomAtEnd(bool hasRoom);
    // Only for a tile that was filled while it was inactive: others have loaded their picture.
    void LoadArt(const Ptr<Card>& card);
    void SetCallbacks(std::function<void(int32_t cardId)> onPointerEnter, std::function<void()> onPointerExit);

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

private:
    void Disabled() override { StopAllRoutines(); }
    void ShowGhosted(bool isGhosted);
    void ShowGradient(const Card& card);
    void SetNameSizes(float smallest, float largest);
    Routine ShrinkNameIfTooHigh();
    Routine LoadAndDisplayImage(Ptr<Card> card);

    Ref<Rectangle> Art;
    Ref<Rectangle> End;
    std::vector<Ref<Image>> EndColours;
    Ref<Image> CardImage;
    Ref<Label> CostText;
    Ref<Label> CardNameText;
    // How far to the right the name of a half begins: halves are too low for a name below the cost.
    float _nameIndentOfHalves = 0;
    CardColorGradient SingleColorGradient;
    CardColorGradient DoubleColorGradient;
    CardColorGradient TripleColorGradient;
    Ref<SceneObject> UniqueGem;
    Ref<SceneObject> PremiumLeft;
    Ref<SceneObject> PremiumRightSingle;
    Ref<SceneObject> PremiumRightDouble;
    Ref<Image> ManaCostBackgroundImage;
    Ref<Image> ManaCostBackgroundImageGhosted;
    std::vector<Ref<Graphic>> UsableUiElements;
    float NameFontSizeDesktopMin = 14;
    float NameFontSizeDesktopMax = 16;
    float NameFontSizeMobileMin = 24;
    float NameFontSizeMobileMax = 25;

    // The strip as the template lays it out.
    struct Strip {
        Vector2 SizeDelta, Position;
        float Width;
    };
    std::optional<Strip> _defaultStrip;
    RoutineHandle _loadingArt;
    int32_t _cardId = 0;
    std::function<void(int32_t)> _onPointerEnterCallback;
    std::function<void()> _onPointerExitCallback;
};
