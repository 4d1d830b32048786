#pragma once

#include <vector>

#include "config/cards/CardSubtype.h"
#include "engine/Asset.h"
#include "engine/Component.h"

// The box of a deck on a shelf, in the colour of its first attribute. It opens while the deck is chosen.
class DeckBox : public Component {
    DESCRIBED(DeckBox, Component)

public:
    void Show(CardSubtype attribute, bool isLocked);
    // Shuts the box, as the deck is taken along into a match.
    void Shut() { HandleChosen(false); }

    struct Look {
        DESCRIBED(Look)
        CardSubtype Attribute = CardSubtype::Neutral;
        Asset<::Sprite> Shut;
        Asset<::Sprite> Open;
    };

private:
    void Created() override;
    void HandleChosen(bool isChosen);
    Routine Open();

    Ref<Image> _shut;
    Ref<Image> _open;
    // The looks of the boxes, by attribute. The last one stands for all others.
    std::vector<Look> _looks;
    RoutineHandle _opening;
};
