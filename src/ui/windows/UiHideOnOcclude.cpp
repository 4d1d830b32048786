/*
 * Occluders tell the window manager when they go on or off; a hider registers there in its first
 * frame and looks again at what lies in front whenever OnOccluderChange is called. It unregisters
 * when destroyed, not when disabled, because it has to be reached while its object is off.
 */
#include "ui/windows/UiHideOnOcclude.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/ui/Canvas.h"
#include "ui/windows/WinManager.h"

DESCRIBE(UiOccluder) {}
DESCRIBE(UiHideOnOcclude) {}

void UiOccluder::Enabled() {
    if (auto manager = WinManager::Instance())
        manager->OnOccluderChange(UiHideOnOcclude::OccluderChangeType::OccluderBecameActive);
}

void UiOccluder::Disabled() {
    if (auto manager = WinManager::Instance())
        manager->OnOccluderChange(UiHideOnOcclude::OccluderChangeType::OccluderBecameInactive);
}

void UiHideOnOcclude::Destroyed() {
    if (auto manager = WinManager::Instance())
        manager->UnRegisterHideOnOcclude(this);
}

void UiHideOnOcclude::FirstFrame() {
    if (auto manager = WinManager::Instance())
        manager->RegisterHideOnOcclude(this);
    _parentRoot = &Object();
    // Without a canvas above, the climb ends at null, and OnOccluderChange then does nothing.
    while (_parentRoot && !(_parentRoot->Parent() && _parentRoot->Parent()->GetComponent<Canvas>()))
        _parentRoot = _parentRoot->Parent();
    if (!_parentRoot)
        Log::Error("Was not able to find the topmost parent for a UiHideOnOcclude game object.", Name());
    // An occluder may already be in front; this kind of change is checked whether the object is
    // shown or hidden.
    OnOccluderChange(OccluderChangeType::WindowOrderChanged);
}

void UiHideOnOcclude::OnOccluderChange(OccluderChangeType change) {
    const bool isHidden = !Object().IsActiveSelf();
    // Switched off by somebody else: marking it as occluded now would let a leaving occluder show
    // it against their will.
    const bool isHiddenByOthers = isHidden && !_isOccluded;
    // A window that comes covers only what is seen, and one that goes uncovers only what is hidden.
    const auto withoutEffect =
        isHidden ? OccluderChangeType::OccluderBecameActive : OccluderChangeType::OccluderBecameInactive;
    if (!_parentRoot || isHiddenByOthers || change == withoutEffect || IsOccluded() == _isOccluded)
        return;
    _isOccluded = !_isOccluded;
    Object().SetActive(!_isOccluded);
}

bool UiHideOnOcclude::IsOccluded() const {
    auto covers = [](const Ref<SceneObject>& object) {
        return object->IsActiveSelf() && object->GetComponent<UiOccluder>();
    };
    Ref<SceneObject> dynamicRoot = WinManager::Instance()->GetDynamicUiRoot();
    std::vector<Ref<SceneObject>> siblings = _parentRoot->Parent()->Children();
    // Later siblings lie in front: with the root at index 2 of 5, only 3 and 4 are looked at.
    return std::any_of(siblings.begin() + _parentRoot->SiblingIndex() + 1, siblings.end(), [&](const auto& sibling) {
        if (sibling != dynamicRoot)
            return covers(sibling);
        return sibling->IsActiveSelf() && std::ranges::any_of(sibling->Children(), covers);
    });
}
