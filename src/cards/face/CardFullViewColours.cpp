// The numbers and colours of a card's face.
#include "base/Format.h"
#include "base/Log.h"
#include "cards/effects/MasterMaterialUtils.h"
#include "cards/face/CardFullView.h"
#include "cards/face/SharedCardArt.h"
#include "ui/ExtensionMethods.h"

namespace {

using Element = CardVisualElement;
using namespace MasterMaterialUtils;
using ExtensionMethods::ToColor;

// Used for a card without colours and for the coloured parts of a face that is grey.
constexpr Colour Colourless{0.5f, 0.5f, 0.5f};

// These are the states that BounceHealthText and BounceAttackText play by name, so a renamed state
// must be changed in both places.
const AnimatorNeeds statsNeed("cards/Stats", {"CardHealthChanged", "CardAttackChanged"});
// "Damage" and "Health" are the triggers that ShowDamageNumber and ShowHealthNumber set.
const AnimatorNeeds numbersNeed("cards/Number", {"Default"}, {"Damage", "Health"});

const CardStyle& Style() {
    return SharedCardArt::Instance().Graphics().DefaultCardStyle;
}

// Writes the same number and colour to all the given elements, so that the single and the double
// form of a number agree whichever of them the layout uses.
void ShowNumber(CardFullView& face, std::initializer_list<Element> elements, int32_t value,
                const GenericColor& colour) {
    for (Element element : elements) {
        face.SetVisualElementText(element, std::to_string(value));
        face.SetVisualElementTextColor(element, ToColor(colour));
    }
}

// The mask tells which part of the front has which colour.
void ShowColourMask(const Ref<MeshRenderer>& front, const std::vector<Asset<Texture>>& masks, size_t colourCount) {
    SetMaterialKeyword(front, "MULTICOLOR_CARD_ON", colourCount > 1);
    // Must come before the clamp, whose upper bound would otherwise be 0 and lie below its lower
    // bound of 1.
    if (masks.empty())
        return;
    // Masks are ordered by the number of colours, beginning with one. With three masks, two
    // colours take slot 1; no colour takes slot 0, and five colours take the last slot, 2.
    const size_t slot = std::clamp<size_t>(colourCount, 1, masks.size()) - 1;
    if (masks[slot])
        SetMaterialTexture(front, "_ColorMask", masks[slot]);
    else
        Log::Warning(Format("No _shaderMask loaded for card maskTextureIndex:{0}", slot));
}

// An index outside the list hides all of them; UpdateCardColor passes -1 for a card without a
// styled colour.
void ShowOnly(const std::vector<Ref<SceneObject>>& objects, int index) {
    for (int i = 0; i < std::ssize(objects); i++)
        objects[i]->SetActive(i == index);
}

}  // namespace

// For a cost, higher is worse: with a base of 3, a cost of 5 is shown as damaged and a cost of 2
// as buffed. The debuff flag is tested first, so a debuffed 2 is shown as damaged too.
void CardFullView::SetCostTextAndColor(int32_t baseValue, int32_t newValue, bool isDebuffed) {
    ShowNumber(*this, {Element::Cost}, newValue,
               newValue > baseValue || isDebuffed ? Style().AttributeDamaged
               : newValue < baseValue             ? Style().AttributeBuffed
                                                  : Style().AttributeCostBaseColor);
    // The flag alone is enough for the modified font, even where the number equals its base.
    bool isChanged = newValue != baseValue || isDebuffed;
    SetVisualElementTextFontMaterial(
        Element::Cost, isChanged ? SharedCardArt::Instance().CostFontMaterialModified : _costFontMaterialRegular);
}

// Here lower is worse, the reverse of the cost. With a base of 3, a power of 4 is buffed, but a
// debuffed 4 takes the debuffed colour because that test comes first.
void CardFullView::SetPowerTextAndColor(int32_t baseValue, int32_t newValue, bool isDebuffed) {
    ShowNumber(*this, {Element::Attack, Element::AttackDouble}, newValue,
               newValue < baseValue || isDebuffed ? Style().AttributeDebuffed
               : newValue > baseValue             ? Style().AttributeBuffed
                                                  : Style().AttributeRegular);
}

// Damage outranks the other colours, and it is measured against the maximum, not the base. With a
// base of 2 and a maximum of 5, a health of 4 is damaged although it is above the base; at 5 it is
// debuffed if the flag is set and buffed otherwise.
void CardFullView::SetHealthTextAndColor(int32_t baseValue, int32_t maxValue, int32_t newValue, bool isDebuffed) {
    ShowNumber(*this, {Element::Defense, Element::DefenseDouble}, newValue,
               newValue < maxValue    ? Style().AttributeDamaged
               : isDebuffed           ? Style().AttributeDebuffed
               : newValue > baseValue ? Style().AttributeBuffed
                                      : Style().AttributeRegular);
}

// A buff colours the name just in the deck, the hand and the cemetery; in other zones the name
// keeps its regular colour.
void CardFullView::SetNameColor(bool isBuffed, GameZoneName zoneName) {
    bool isOutOfPlay =
        zoneName == GameZoneName::Deck || zoneName == GameZoneName::Hand || zoneName == GameZoneName::Cemetery;
    Colour colour = ToColor(isBuffed && isOutOfPlay ? Style().AttributeBuffed : Style().AttributeRegular);
    SetVisualElementTextColor(Element::Name, colour);
    SetVisualElementTextColor(Element::NameLong, colour);
}

void CardFullView::ApplyLayoutToFront() {
    Asset<Material> front = GetMaterialReference(CardBaseMeshRenderer);
    if (!front)
        return;
    const CardVisualLayoutStyle* style = LayoutStyle();
    front->SetKeyword("INNER_BORDER_ON", style && style->ShowInnerBorder);
    front->SetKeyword("LONG_DESCRIPTION_ON", _hasLongDescription && LayoutHas(Element::LongDescription));
    front->SetFloat("_Desaturation", _isFrontGreyscale);
    if (const CardArrangement* arrangement = Arrangement()) {
        const bool isWide = !_showsPower && arrangement->WidePictureArea != Vector4();
        front->SetVector("_CardImageArea", isWide ? arrangement->WidePictureArea : arrangement->PictureArea);
    }
}

// A new material brings its own values, so the layout's settings and the card's colours have to be
// written to it again.
void CardFullView::HandleFrontReplaced() {
    ApplyLayoutToFront();
    UpdateCardColor();
}

// Brings all that depends on _colours up to date: icons, mask, material colours, banners and
// tinted parts. It starts from a neutral state, so it can be called again after the colours or the
// front have changed.
void CardFullView::UpdateCardColor() {
    SharedCardArt& art = SharedCardArt::Instance();
    // Notes whether the shared textures were still loading at this point, when icons and masks may
    // be missing.
    _waitsForTextures = art.IsLoading();
    // Hides the icons of slots that this card has no colour for. The two icon lists can differ in
    // length, so the loop runs to the longer one and ShowColourIcon skips slots that a list lacks.
    for (size_t slot = _colours.size(); slot < std::max(SubtypeIcons.size(), SubtypeIconsBoard.size()); slot++)
        ShowColourIcon(slot, nullptr);

    ShowColourMask(CardBaseMeshRenderer, art.ShaderMasks, _colours.size());
    // A card without a colour must not keep that of the card before it.
    SetMaterialColor(CardBaseMeshRenderer, "_CardColor", Colourless);

    int styled = 0;
    for (size_t slot = 0; slot < _colours.size(); slot++) {
        const SubtypeColorStyle* style = art.Graphics().FindSubtypeColorStyle(_colours[slot]);
        const Asset<Texture>& icon = art.SubtypeTextures[_colours[slot]];
        ShowColourIcon(slot, icon);
        // A colour without a style is left out of the count as well, but its icon has already been
        // shown.
        if (!style) {
            Log::Warning(Format("No card subtype style defined for {0}", _colours[slot]));
            continue;
        }
        styled++;
        // The first colour has no number in its property name and the second is _CardColor2, hence
        // the slot plus one.
        SetMaterialColor(CardBaseMeshRenderer, slot == 0 ? "_CardColor" : Format("_CardColor{0}", slot + 1),
                         ToColor(style->MainColor));
        if (!icon)
            Log::Warning(Format("No subtype texture loaded for card subtype {0}", _colours[slot]));
    }
    // Banners are picked by how many styled colours there are: one gives index 0, two give index
    // 1, and none gives -1, which hides them all. Two colours of which one has no style count as
    // one.
    ShowOnly(SubtypeBanners, styled - 1);
    ShowOnly(SubtypeBannersBoard, styled - 1);
    TintColouredParts();
}

void CardFullView::TintColouredParts() {
    const CardSharedGraphics& graphics = SharedCardArt::Instance().Graphics();
    for (size_t i = 0; i < _colouredParts.size(); i++) {
        // An empty colour list has to count as grey, because the size minus one below would wrap
        // round to a huge number.
        bool isGrey = _isFrontGreyscale || _colours.empty();
        // Parts beyond the last colour repeat it: with two colours, four parts take colours 0, 1,
        // 1 and 1.
        const auto* style =
            isGrey ? nullptr : graphics.FindSubtypeColorStyle(_colours[std::min(i, _colours.size() - 1)]);
        _colouredParts[i]->SetColour(style ? ToColor(style->MainColor) : Colourless);
    }
}

// None hides it.
void CardFullView::ShowColourIcon(size_t slot, const Asset<Texture>& icon) {
    for (const auto* icons : {&SubtypeIcons, &SubtypeIconsBoard}) {
        if (slot >= icons->size())
            continue;
        (*icons)[slot]->Object().SetActive(icon != nullptr);
        if (icon)
            SetMaterialTexture((*icons)[slot], "_Diffuse", icon);
    }
}

void CardFullView::ToggleFrontGreyscale(bool isGrey) {
    // The flag is stored before anything else, because both ApplyLayoutToFront and
    // TintColouredParts read it. A call that changes nothing ends here; a front exchanged later
    // gets its greyscale through ApplyLayoutToFront.
    if (std::exchange(_isFrontGreyscale, isGrey) == isGrey)
        return;
    ApplyLayoutToFront();
    TintColouredParts();
    using enum CardVisualElement;
    for (Element element : {Cost, Type, Attack, AttackDouble, Defense, DefenseDouble, LongSupportBanner,
                            ShortSupportBanner, HalfCardBottomCap, TypeIcons})
        ToggleVisualElementGreyscale(element, isGrey);
    // Only what the icons lie on turns grey.
    for (const Ref<MeshRenderer>& icon : SubtypeIcons)
        SetMaterialFloat(icon, "_Desaturation", 0);
}

// An element that cannot be found is passed over, so callers can name elements without first
// asking whether the layout has them.
void CardFullView::ToggleVisualElementGreyscale(CardVisualElement element, bool isGrey) {
    if (CardVisualElementData* data = FindCardVisualElement(element))
        data->SetGreyscale(isGrey);
}

void CardFullView::ToggleBackGreyscale(bool isGrey) {
    SetMaterialFloat(CardBackMeshRenderer, "_Desaturation", isGrey);
}

void CardFullView::SetLight(float light) {
    // The new light is stored even where there is no stats animator, and EndFades uses it later
    // for the original material.
    if (std::exchange(_light, light) == light || !StatsAnimator)
        return;
    // At full light the block stays empty and so carries no brightness to the parts; at 0.5 it
    // carries 0.5.
    PropertyBlock dimmed;
    if (light < 1)
        dimmed.SetFloat("_Brightness", light);
    // Inactive parts are included, so that one that is switched on later already has the right
    // light.
    for (const Ref<Renderer>& part : StatsAnimator->Object().GetComponentsInChildren<Renderer>(Inactive::Include))
        part->SetProperties(dimmed);
    Art.HandleLightChanged();
}

void CardFullView::ShowDamageNumber(int32_t value) {
    if (DamageNumberText)
        DamageNumberText->SetText(std::to_string(value));
    if (IsValid(DamageNumberAnimator))
        DamageNumberAnimator->SetTrigger("Damage");
}

void CardFullView::ShowHealthNumber(int32_t value) {
    // The plus sign is put before the value, so a healing of 3 reads +3; the damage number is
    // written just as it is given.
    if (HealthNumberText)
        HealthNumberText->SetText(Format("+{0}", value));
    if (IsValid(HealthNumberAnimator))
        HealthNumberAnimator->SetTrigger("Health");
}

void CardFullView::BounceHealthText() {
    if (IsValid(StatsAnimator))
        StatsAnimator->Play("CardHealthChanged");
}

void CardFullView::BounceAttackText() {
    if (IsValid(StatsAnimator))
        StatsAnimator->Play("CardAttackChanged");
}

// Texts are drawn after their plates, and numbers after everything opaque.
void CardFullView::UpdateFontRenderQueue() {
    auto setOrder = [this](std::initializer_list<Element> elements, int order) {
        for (Element element : elements)
            SetVisualElementFontRenderQueue(element, order);
    };
    using enum CardVisualElement;
    // Cost is in neither list, so its order is not changed here.
    setOrder({Name, NameLong, Type, LongDescription, ShortDescription, ShortSupportBanner, LongSupportBanner}, 2001);
    setOrder({Attack, AttackDouble, Defense, DefenseDouble}, Material::LastOpaqueOrder + 1);
}
