/*
 * Puts a card's frame together by switching scene objects on and off and colouring meshes.
 * `UpdateFrameState` hides the former frame first, then shows the parts for the layout, the rarity
 * and a unique card. The colours take two paths from there: `Tint` writes them to the meshes in
 * the card's order, while `FindColourIndex` sorts them to choose one child of the outer frame.
 * Parts that are not set are passed over.
 */
#include "cards/CardFrameController.h"

#include "base/Log.h"
#include "base/Text.h"
#include "engine/SceneObject.h"

DESCRIBE(CardFrameController, ShortTextInnerFrame, ShortTextOuterFrame, TallTextInnerFrame, TallTextOuterFrame,
         RarityIconHolder, UniqueIconHolder, ColorMeshes);

namespace {

// Counts from 0 at Strength; the tables below rely on the order of the enum.
int NumberOf(CardSubtype colour) {
    return int(colour) - int(CardSubtype::Strength);
}

Colour ColourOf(CardSubtype colour) {
    constexpr Vector3 Colours[] = {{171, 45, 24}, {16, 154, 238}, {175, 135, 1},
                                   {8, 117, 48},  {128, 72, 193}, {127, 127, 127}};
    Vector3 parts = Colours[NumberOf(colour)] / 255;
    return {parts.x, parts.y, parts.z};
}

// Counts the pairs in order, a single colour being a pair with itself. -1 without a colour.
int FindColourIndex(std::vector<CardSubtype> colours) {
    // Entry n is the number of pairs whose lower colour comes before n. Colours 1 and 3 give 5 + 3
    // - 1 = 7, and colour 4 alone gives 14, the last index.
    constexpr int PairsBefore[] = {0, 5, 9, 12, 14};
    // Sorting makes both orders of a pair equal and puts the lower colour in front. The vector is
    // a copy, so the caller's order survives.
    std::ranges::sort(colours);
    if (colours.size() > 2) {
        Log::Warning("Need new card frames for 2+ colored cards");
        colours.resize(2);
    }
    if (colours.empty() || colours.back() == CardSubtype::Neutral)
        return -1;
    return PairsBefore[NumberOf(colours.front())] + NumberOf(colours.back()) - NumberOf(colours.front());
}

void Show(const Ref<SceneObject>& object, bool isShown = true) {
    if (object)
        object->SetActive(isShown);
}

}  // namespace

void CardFrameController::UpdateFrameState(FrameLayout layout, std::span<const CardSubtype> subTypes, CardRarity rarity,
                                           bool unique) {
    // Needed because the code below only switches parts on, apart from the unique icon; the last
    // card's frame and rarity would stay beside the new ones.
    ResetFrameState();
    bool isTall = layout == FrameLayout::Tall;
    Show(isTall ? TallTextInnerFrame : ShortTextInnerFrame);
    Show(UniqueIconHolder, unique);
    Show(RarityIconHolder);
    if (RarityIconHolder)
        Show(RarityIconHolder->FindChild(Text::ToLower(ToString(rarity))));

    std::vector<CardSubtype> colours;
    std::ranges::copy_if(subTypes, std::back_inserter(colours), SubtypeUtils::IsColorSubtype);
    // The tint keeps the card's order of colours. A frame stands for both orders of a pair.
    Tint(colours);
    // The + 1 turns -1 into child 0, the frame without colour, and pair 7 into child 8.
    int child = FindColourIndex(colours) + 1;
    const Ref<SceneObject>& outer = isTall ? TallTextOuterFrame : ShortTextOuterFrame;
    Show(outer);
    if (outer && child < outer->ChildCount())
        Show(outer->Child(child));
}

// Switches off the children as well as their holder, or an old child would reappear with the
// holder. The tint of the meshes stays.
void CardFrameController::ResetFrameState() {
    for (const Ref<SceneObject>& holder : {ShortTextOuterFrame, TallTextOuterFrame, RarityIconHolder}) {
        if (!holder)
            continue;
        holder->SetActive(false);
        for (const Ref<SceneObject>& child : holder->Children())
            child->SetActive(false);
    }
    for (const Ref<SceneObject>& part : {ShortTextInnerFrame, TallTextInnerFrame, UniqueIconHolder})
        Show(part, false);
}

void CardFrameController::Tint(const std::vector<CardSubtype>& colours) const {
    for (const Ref<MeshRenderer>& mesh : ColorMeshes) {
        if (!mesh)
            continue;
        // Starts from the properties the mesh has, so that those not set here are kept.
        PropertyBlock block = mesh->Properties();
        block.SetFloat("_TwoColorSwitch", colours.size() >= 2);
        block.SetColour("_PrimaryColor", ColourOf(colours.empty() ? CardSubtype::Neutral : colours[0]));
        if (colours.size() >= 2)
            block.SetColour("_SecondaryColor", ColourOf(colours[1]));
        mesh->SetProperties(std::move(block));
    }
}
