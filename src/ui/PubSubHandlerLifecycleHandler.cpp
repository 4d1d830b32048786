/*
 * Gives each object at most one component through this way of access, and registers push handlers
 * with that component as their owner.
 */
#include "ui/PubSubHandlerLifecycleHandler.h"

DESCRIBE(PubSubHandlerLifecycleHandler) {}

Ref<PubSubHandlerLifecycleHandler> PubSubHandlerLifecycleHandler::GetOrCreateComponent(SceneObject& object) {
    auto present = object.GetComponent<PubSubHandlerLifecycleHandler>();
    return present ? present : object.AddComponent<PubSubHandlerLifecycleHandler>();
}

void PubSubHandlerLifecycleHandler::RegisterHandler(const PushType& type, PubSub::PushCallback callback) {
    PubSub::AddPushHandler(type, this, std::move(callback));
}
