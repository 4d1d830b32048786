/*
 * Makes a child object with a pointer area of its own and sends press, release and click from
 * there to the button's object. Created builds the child once, and Enabled sets its scale, place
 * and size anew.
 */
#include "ui/display/ButtonHitBoxOverride.h"

#include "engine/ui/EventTrigger.h"
#include "engine/ui/Graphic.h"

DESCRIBE(ButtonHitBoxOverride, _width, _height);

void ButtonHitBoxOverride::Created() {
    auto hitBox = SceneObject::Make("ButtonHitBoxOverride", &Object());
    hitBox->SetLayer(Object().Layer());
    // Shows nothing and catches the pointer.
    _hitBox = &hitBox->AddComponent<Graphic>()->Rectangle();
    auto trigger = hitBox->AddComponent<EventTrigger>();
    auto passOn = [&](EventTriggerType what, auto handle) {
        // Holds the button and the handler by value, because this function outlives Created, whose
        // locals passOn captures by reference.
        trigger->Add(what, [button = Ref<SceneObject>(&Object()), handle](PointerEvent& event) {
            UiEvents::Send(button, handle, event);
        });
    };
    passOn(EventTriggerType::Down, &PointerDownHandler::OnPointerDown);
    passOn(EventTriggerType::Up, &PointerUpHandler::OnPointerUp);
    passOn(EventTriggerType::Click, &PointerClickHandler::OnPointerClick);
}

void ButtonHitBoxOverride::Enabled() {
    _hitBox->SetLocalScale(Vector3::One);
    _hitBox->SetLocalPosition({});
    _hitBox->SetSize({_width, _height});
    _hitBox->SetAnchoredPosition({});
}
