#pragma once

#include <span>
#include <vector>

#include "base/Math.h"
#include "config/cards/CardSubtype.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/ui/UiEvents.h"

class DeckArtImage;
class LocalizeScrivenTelvo;
class TooltipTrigger;

// The classes that a new run may follow, side by side. A press asks whether it shall be that one.
class ArenaClassSelectWin : public Component {
    DESCRIBED(ArenaClassSelectWin, Component)

public:
    struct ClassEntry {
        DESCRIBED(ClassEntry)

        Ref<Button> button;
        Ref<DeckArtImage> avatarImage;
        Ref<LocalizeScrivenTelvo> classNameText;
        std::vector<Ref<Image>> attribIcons;
        // The stripes of the banner, from the left. The first lies in front.
        std::vector<Ref<Image>> stripes;
        int32_t classTypeHash = 0;
    };

    // The window stays open until somebody calls `Hide`.
    Event<int32_t> OnClassSelected;

    // Sorts the list as it is shown.
    void Show(std::vector<int32_t>& availableClasses);
    void Hide();

private:
    void Created() override;
    void Disabled() override { _isConfirmingClassSelection = false; }
    void Fill(ClassEntry& entry, int32_t classTypeHash) const;
    void ColourBanner(ClassEntry& entry, std::span<const CardSubtype> attributes) const;
    void Confirm(int32_t classTypeHash);
    // The sheet tells about the class.
    void Ask(SceneObject& sheet, int32_t classTypeHash);

    std::vector<ClassEntry> _classEntries;
    // One for each attribute, from Strength on.
    std::vector<Colour> _attributeColours;

    bool _isConfirmingClassSelection = false;
};

// What the question shows of a class: its picture, and what each of its attributes is like.
class ArenaClassSelectModalController : public Component {
    DESCRIBED(ArenaClassSelectModalController, Component)

public:
    struct AttributeSummary {
        DESCRIBED(AttributeSummary)

        Ref<SceneObject> Container;
        Ref<Image> Icon;
        // May be left out.
        Ref<LocalizeScrivenTelvo> SummaryText;
    };

    void UpdateUI(int32_t arenaClassTypeHash);

private:
    Ref<LocalizeScrivenTelvo> _mainClassNameText;
    Ref<DeckArtImage> _mainClassImage;
    Ref<TooltipTrigger> _mainClassTooltipTrigger;
    std::vector<AttributeSummary> _mainAttribs;
    std::vector<AttributeSummary> _attribSummaries;
};

// Hops once when the pointer comes.
class ArenaHero : public Component, public PointerEnterHandler {
    DESCRIBED(ArenaHero, Component)

public:
    void OnPointerEnter(PointerEvent& event) override;

private:
    Ref<SceneObject> _figure;
};

// The name of a class as a label in the world, not in a window.
class ArenaClassButton : public Component {
    DESCRIBED(ArenaClassButton, Component)

public:
    void UpdateUI(int32_t arenaClassTypeHash);

private:
    Ref<Label> _mainClassNameText;
};
