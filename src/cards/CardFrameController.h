#pragma once

#include <span>
#include <vector>

#include "config/cards/CardRarity.h"
#include "config/cards/CardSubtype.h"
#include "engine/draw/MeshRenderer.h"

// A frame that is put together from parts, for a card's colours, rarity and the length of its text.
class CardFrameController : public Component {
    DESCRIBED(CardFrameController, Component)
    NESTED_ENUM(FrameLayout, int32_t, Short, Tall);

public:
    void UpdateFrameState(FrameLayout layout, std::span<const CardSubtype> subTypes, CardRarity rarity, bool unique);
    // Hides all of it.
    void ResetFrameState();

private:
    void Tint(const std::vector<CardSubtype>& colours) const;

    // The children of an outer frame: one without colour, then one for each pair of colours.
    Ref<SceneObject> ShortTextInnerFrame;
    Ref<SceneObject> ShortTextOuterFrame;
    Ref<SceneObject> TallTextInnerFrame;
    Ref<SceneObject> TallTextOuterFrame;
    // Its children are named like the rarities, in lower case.
    Ref<SceneObject> RarityIconHolder;
    Ref<SceneObject> UniqueIconHolder;
    std::vector<Ref<MeshRenderer>> ColorMeshes;
};
