#include "ui/PubSubHandlerLifecycleHandler.h"

DESCRIBE(PubSubHandlerLifecycleHandler) {}

Ref<PubSubHandlerLifecycleHandler> PubSubHandlerLifecycleHandler::GetOrCreateComponent(SceneObject& object) {
    auto present = object.GetComponent<PubSubHandlerLifecycleHandler>();
    return present ? present : object.AddComponent<PubSubHandlerLifecycleHandler>();
}

void PubSubHandlerLifecycleHandler::RegisterHandler(const std::string& type, PubSub::PushCallback callback) {
    _registeredHandlers.push_back({type, PubSub::AddPushHandler(type, std::move(callback))});
}

void PubSubHandlerLifecycleHandler::Destroyed() {
    for (const PubSubHandlerData& handler : _registeredHandlers)
        PubSub::RemoveHandler(handler.Type, handler.Id);
}
