#pragma once

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/UiEvents.h"
#include "services/features/collection/InventoryDeck.h"

// A deck's copies by their cost, as bars; the last bar also holds all higher costs. Its template is `CostGraph`.
class DeckMagicaCostsGraph : public Component,
                             public PointerEnterHandler,
                             public PointerExitHandler,
                             public PointerClickHandler {
    DESCRIBED(DeckMagicaCostsGraph, Component)

public:
    // A mouse enters and leaves; a finger clicks.
    Event<> OnEntered;
    Event<> OnExited;
    Event<> OnClicked;

    void UpdateGraph(const InventoryDeck& deck);

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void Disabled() override { _isEntered = false; }

    // Images with a fill amount.
    std::vector<Ref<Image>> MagicaCostBars;
    // There may be fewer numbers than bars.
    std::vector<Ref<Label>> MagicaCostCounts;

    std::vector<float> _heights;
    Tween _growing;
    bool _isEntered = false;
};

// The graph with a deck's counts of attributes and kinds of cards. Its template is `CostsWidget`.
class DeckMagicaCostsWidget : public Component {
    DESCRIBED(DeckMagicaCostsWidget, Component)

public:
    struct ColorAttributeSummary {
        DESCRIBED(ColorAttributeSummary)

        Ref<SceneObject> parent;
        Ref<Image> icon;
        Ref<Label> countText;
    };

    void UpdateUI(const InventoryDeck& deck);
    void ToggleVisibility(bool isVisible) { Object().SetActive(isVisible); }

private:
    void Created() override;
    void Enabled() override;
    void UpdateColorCounts(const InventoryDeck& deck);

    Ref<DeckMagicaCostsGraph> MagicaCostsGraph;
    Ref<Label> CreatureCountText;
    Ref<Label> ActionCountText;
    Ref<Label> ItemCountText;
    Ref<Label> SupportCountText;
    // Templates may leave out the next two. The button lies behind the widget, for a finger to close it.
    Ref<Label> ProphecyCountText;
    Ref<Button> BkdButton;
    std::vector<ColorAttributeSummary> ColorAttributeSummaries;
};
