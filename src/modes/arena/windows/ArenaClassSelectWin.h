#pragma once

#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "services/features/matches/ArenaType.h"

class Button;
class DeckArtImage;
class Image;
class Label;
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
        int32_t classTypeHash = 0;
    };

    // The window stays until it is hidden.
    Event<ArenaType, int32_t> OnClassSelected;

    void Show(ArenaType arenaType, std::vector<int32_t> availableClasses);
    void Hide();

private:
    void Created() override;
    void Disabled() override { _isConfirmingClassSelection = false; }
    static void Fill(ClassEntry& entry, int32_t classTypeHash);
    Routine Confirm(int32_t classTypeHash);

    std::vector<ClassEntry> _classEntries;

    ArenaType _arenaType = ArenaType::Unknown;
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

// The name of a class, for a place in the world.
class ArenaClassButton : public Component {
    DESCRIBED(ArenaClassButton, Component)

public:
    void UpdateUI(int32_t arenaClassTypeHash);

private:
    Ref<Label> _mainClassNameText;
};
