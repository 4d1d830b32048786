#pragma once

#include "engine/SceneObject.h"
#include "services/core/PubSub.h"

// Ties handlers of push messages to the life of an object:
//
//     PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler("matchready", ...);
//
class PubSubHandlerLifecycleHandler : public Component {
    DESCRIBED(PubSubHandlerLifecycleHandler, Component)

public:
    static Ref<PubSubHandlerLifecycleHandler> GetOrCreateComponent(SceneObject& object);

    // Called twice for one type, it makes two handlers.
    void RegisterHandler(const PushType& type, PubSub::PushCallback callback);
};
