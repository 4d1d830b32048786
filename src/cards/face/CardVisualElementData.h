#pragma once

#include <string>
#include <vector>

#include "config/looks/CardVisuals.h"
#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Label.h"

// One element of a card's face, such as its name or cost: the objects that it is made of, and whether they show.
struct CardVisualElementData {
    DESCRIBED(CardVisualElementData)

    CardVisualElement Type = CardVisualElement::Name;
    // May be none.
    Ref<Label> Text;
    std::vector<Ref<SceneObject>> SceneObjects;
    // The root of the face, which tells where the front looks.
    Ref<SceneObject> CardFullView;

    // True without a camera or a face.
    static bool IsFacingCamera(const Ref<Camera>& camera, const Ref<SceneObject>& face);

    void SetTextValue(std::string text);
    void MarkTextDirty() { _textDirty = true; }
    bool IsTextDirty() const { return _textDirty; }
    bool GetAndClearDirtyFlag() { return std::exchange(_textDirty, false); }
    int GetLineCount() const { return Text ? Text->LineCount() : 0; }

    // Stands out of the card, and so shows only while the front faces the camera.
    bool Is3DElement() const;
    void SetActive(const Ref<Camera>& camera, bool active) { Show(camera, active, -1); }
    // Shows one of the objects; -1 hides all.
    void SetIndexActive(const Ref<Camera>& camera, int activeIndex) { Show(camera, activeIndex >= 0, activeIndex); }
    // To be called once a frame: the card may have turned.
    void Update();
    void SetGreyscale(bool isGrey) const;

    bool HasSceneObjects() const { return !SceneObjects.empty(); }
    const Ref<SceneObject>& GetSceneObject(size_t index) const { return SceneObjects.at(index); }
    Transform& GetSceneObjectTransform(size_t index) const { return GetSceneObject(index)->Transform(); }

private:
    void Show(const Ref<Camera>& camera, bool active, int onlyIndex);
    void SwitchObjects() const;

    Ref<Camera> _facingCamera;
    bool _textDirty = false;
    bool _lastWasFacing = false;
    bool _shouldBeActive = false;
    // -1 = all.
    int _onlyActiveIndex = -1;
};
