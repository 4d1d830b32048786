/*
 * Helpers for objects in the world that have to work with the menu's interface. Some tie an object
 * to it, by anchoring a rectangle over a point, making the object selectable or passing "cancel"
 * on. The others load and copy a template, and fade a highlight. They keep no state between calls.
 */
#include "store/OnTheTable.h"

#include "assets/AssetCatalog.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

// Both anchors get the same point, so the rectangle is not stretched. It is worked out once: when
// the camera or the point moves, call it again.
void OnTheTable::AnchorOver(Rectangle& rectangle, const Vector3& worldPoint) {
    auto point = static_cast<Vector2>(Camera::Main()->WorldToView(worldPoint));
    rectangle.SetAnchors(point, point);
}

Ref<Selectable> OnTheTable::SelectableOf(SceneObject& object) {
    Ref<Selectable> selectable = object.GetComponent<Selectable>();
    return selectable ? selectable : object.AddComponent<Selectable>();
}

void OnTheTable::PassCancelOn(const SceneObject& object, UiEvent& event) {
    Ref<QuorrinWindow> window = WinManager::Instance()->GetForegroundWindow();
    if (SettingsManager::UseGamepad() && window && window->IsGameobjectAllowedChild(object))
        window->OnCancel(event);
}

Routine OnTheTable::Load(std::string path, Ref<SceneObject> parent, Answer<Ref<SceneObject>> loaded,
                         const char* errorWhenMissing) {
    // Stays empty when the catalog isn't ready, so that case and a refused load share the answer
    // below.
    AssetCatalog::LoadOperation load;
    if (AssetCatalog::IsReady())
        load = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(path);
    if (!load) {
        Log::Warning(Format("Asset catalog load failed. Attempting to load: {0}", path));
        co_return loaded(nullptr);
    }
    co_await load;
    Asset<ObjectTemplate> original = load->GetAsset<ObjectTemplate>();
    if (!original && errorWhenMissing)
        Log::Error(Format(errorWhenMissing, path));
    // The parent may have gone during the wait. Every way through answers once, and the load is
    // released after the copy has been made.
    loaded(original && parent ? SceneObject::Copy(original, parent.Get()) : nullptr);
    AssetBundleLoadAssetOperation::Unload(load);
}

void OnTheTable::FadeHighlight(SceneObject& highlight, bool isOn, float seconds) {
    if (isOn)
        highlight.SetActive(true);
    for (const auto& mesh : highlight.GetComponentsInChildren<MeshRenderer>(Inactive::Include)) {
        TweenOptions<float> options{.Seconds = seconds, .Curve = Curve::EaseOut};
        if (isOn) {
            options.From = 0;
        } else {
            // The highlight may be destroyed before the fade ends, so the callback holds a Ref and
            // checks it.
            options.OnEnd = [faded = Ref(&highlight)] {
                if (faded)
                    faded->SetActive(false);
            };
        }
        Tween::MaterialFloat(mesh->OwnMaterial(), "_alpha", isOn ? 1 : 0, std::move(options));
    }
}
