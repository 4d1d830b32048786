/*
 * Fits the menu's backdrop to the camera, shifts its layers with the pointer and shows the chosen
 * picture or the animated town. The chosen picture is looked up on enabling and after each saved
 * choice, and it may arrive later through a loading routine.
 */
#include "menu/world/MenuBackdrops.h"

#include <algorithm>

#include "assets/UIResourceManager.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/Transform.h"
#include "engine/draw/Camera.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/input/Mouse.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "menu/world/GenericInventoryStub.h"
#include "ui/PlatformUtils.h"

DESCRIBE(MenuBackdrop, _size);

void MenuBackdrop::LateFrame() {
    Ref<Camera> camera = Camera::Main();
    if (!camera)
        return;
    const float depth = camera->WorldToView(Transform().Position()).z;
    // The height of the view at the depth of this object, measured between its lower and upper
    // edge.
    const float height = Distance(camera->ViewToWorld({0, 0, depth}), camera->ViewToWorld({0, 1, depth}));
    const float width = height * camera->Aspect();
    // As large as the canvas draws its controls, or larger where the drawing would end inside the view.
    constexpr Vector2 Canvas(19.2f, 10.8f);
    const float unit = std::min(width / Canvas.x, height / Canvas.y);
    // A view of 24 x 10.8 has a unit of 1. A drawing of 19.2 x 10.8 then needs 24 / 19.2 = 1.25 to
    // reach the sides, while one of 30 x 12 stays at 1.
    const float scale = std::max({unit, width / _size.x, height / _size.y});
    if (std::abs(scale - Transform().LocalScale().x) > 0.001f)
        Transform().SetLocalScale({scale, scale, scale});
}

DESCRIBE(PointerShift, _reach);

void PointerShift::LateFrame() {
    const Vector2 pointer = Mouse::Position();
    auto offset = [this](float fromEdge, int screenSize) {
        // With a reach of 0.1 this runs from 0.05 at one edge to -0.05 at the other, against the
        // pointer. The clamp holds it there when the pointer leaves the window.
        return _reach * (0.5f - std::clamp(fromEdge / static_cast<float>(screenSize), 0.f, 1.f));
    };
    const Vector3 goal = _rest + Vector3(offset(pointer.x, Screen::Width()), offset(pointer.y, Screen::Height()), 0);
    const Vector3 current = Transform().LocalPosition();
    // Covers a share of the remaining way in each frame. The cap at 1 prevents overshooting when a
    // frame takes longer than a quarter of a second.
    if (Distance(current, goal) > 0.0005f)
        Transform().SetLocalPosition(Lerp(current, goal, std::min(1.f, 4 * GameTime::Delta())));
}

DESCRIBE(ChosenMenuBackground, _picture, _lampTown);

static const std::string Refresh = "generic_inventory_refresh";

void ChosenMenuBackground::Created() {
    _handlerId = GenericInventoryStub::AddBgChangedHandler(Refresh, Bound(this, &ChosenMenuBackground::ShowChosen));
}

void ChosenMenuBackground::Destroyed() {
    GenericInventoryStub::RemoveBgHandler(Refresh, _handlerId);
}

void ChosenMenuBackground::ShowChosen() {
    const Ptr<GameConfiguration>& content = GameManager::Instance().Config;
    // A choice made while this is inactive is not lost, since Enabled looks it up again.
    if (!IsActiveAndEnabled() || !content)
        return;
    // An older picture that is still loading must not replace the newer choice.
    _loading.Stop();
    const auto& all = content->MenuBackgrounds;
    auto chosen = FindById(all, UniqueResourceId::FromName(GenericInventoryStub::GetMenuBackgroundItemKey()).Id);
    // An unknown key and the first entry both lead to the town.
    if (!chosen || chosen == all.front())
        return Show(nullptr);
    _loading = StartRoutine(
        UIResourceManager::RequestImageSprite(chosen->ImagePath, Bound(this, &ChosenMenuBackground::Show)));
}

void ChosenMenuBackground::Show(const Asset<Sprite>& picture) {
    _picture->SetSprite(picture);
    _picture->Object().SetActive(picture != nullptr);
    _lampTown->Object().SetActive(picture == nullptr);
    // On a phone without a graphics processor, turning beams would mean painting the whole sky in each frame.
    if (!picture && PlatformUtils::HasLargeControls() && GraphicsDevice::Current().IsSoftware)
        _lampTown->SetTrigger("RestBeams");
}

DESCRIBE(MenuBackgroundHandler, _alternateBackgrounds);

void MenuBackgroundHandler::FirstFrame() {
    _originalBackground = GetComponent<Image>()->Sprite();
}

void MenuBackgroundHandler::HandleMenuBackgroundImageCheat(bool) {
    // With two alternatives the steps are 0, 1, -1 and 0 again; with none it stays at the
    // original.
    if (++_currentBackground >= std::ssize(_alternateBackgrounds))
        _currentBackground = -1;
    GetComponent<Image>()->SetSprite(
        _currentBackground < 0 ? _originalBackground : _alternateBackgrounds[static_cast<size_t>(_currentBackground)]);
}
