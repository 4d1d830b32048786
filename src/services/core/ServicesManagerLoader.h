#pragma once

#include "engine/Component.h"
#include "engine/content/ObjectTemplate.h"
#include "services/core/ServicesSettings.h"

// Makes the services root once and keeps it over scene changes. Copies of the loader that later scenes bring go away.
class ServicesManagerLoader : public Component {
    DESCRIBED(ServicesManagerLoader, Component)

private:
    void EachFrame() override;
    void MakeRoot();

    Asset<::ServicesSettings> ServicesSettings;
    Asset<ObjectTemplate> ServicesManagerPrefab;

    // This one made the root.
    bool _isOrigLoader = false;
};
