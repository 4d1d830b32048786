/*
 * Switches the objects of one face element on and off from three remembered things: whether it
 * should show, which single index may show, and whether the front faces the camera. Show stores
 * all three and applies them at once, while Update checks only the facing again and touches the
 * objects just when that changes. New text raises a flag that stays up until it is taken with
 * GetAndClearDirtyFlag.
 */
#include "cards/face/CardVisualElementData.h"

#include "cards/effects/MasterMaterialUtils.h"
#include "engine/draw/Renderer.h"

DESCRIBE(CardVisualElementData, Type, Text, SceneObjects);

bool CardVisualElementData::IsFacingCamera(const Ref<Camera>& camera, const Ref<SceneObject>& face) {
    if (!camera || !face)
        return true;
    // A flat view sees everything from the same direction, wherever the camera stands.
    Vector3 toCamera = camera->IsOrthographic() ? -camera->Transform().Forward()
                                                : camera->Transform().Position() - face->Transform().Position();
    // The front looks along the face's own up axis. Seen exactly edge-on the product is 0, which
    // still counts as facing.
    return Dot(face->Transform().WorldMatrix().TransformDirection(Vector3::Up), toCamera) >= 0;
}

void CardVisualElementData::SetTextValue(std::string text) {
    if (!Text)
        return;
    Text->SetText(std::move(text));
    MarkTextDirty();
}

bool CardVisualElementData::Is3DElement() const {
    using enum CardVisualElement;
    constexpr CardVisualElement FrontOnly[] = {
        Cost,         Rarity,       Attack, Defense, MechanicKeywordIcons, LongSupportBanner, ShortSupportBanner,
        AttackDouble, DefenseDouble};
    return std::ranges::find(FrontOnly, this->Type) != std::end(FrontOnly);
}

void CardVisualElementData::Show(const Ref<Camera>& camera, bool active, int onlyIndex) {
    _shouldBeActive = active;
    _onlyActiveIndex = onlyIndex;
    _facingCamera = camera;
    // Flat elements count as facing here, so SwitchObjects needs no case of its own for them.
    _lastWasFacing = !Is3DElement() || IsFacingCamera(camera, CardFullView);
    SwitchObjects();
}

void CardVisualElementData::Update() {
    if (!_shouldBeActive || !Is3DElement())
        return;
    bool isFacing = IsFacingCamera(_facingCamera, CardFullView);
    if (std::exchange(_lastWasFacing, isFacing) != isFacing)
        SwitchObjects();
}

void CardVisualElementData::SwitchObjects() const {
    for (int i = 0; i < std::ssize(SceneObjects); i++) {
        if (SceneObjects[i])
            SceneObjects[i]->SetActive(_shouldBeActive && _lastWasFacing &&
                                       (_onlyActiveIndex < 0 || _onlyActiveIndex == i));
    }
}

void CardVisualElementData::SetGreyscale(bool isGrey) const {
    for (const Ref<SceneObject>& object : SceneObjects) {
        if (!object)
            continue;
        // Inactive children are included, so that a part hidden now has the right look when it is
        // shown later.
        for (const Ref<Renderer>& renderer : object->GetComponentsInChildren<Renderer>(Inactive::Include))
            MasterMaterialUtils::SetMaterialFloat(renderer, "_Desaturation", isGrey);
    }
}
