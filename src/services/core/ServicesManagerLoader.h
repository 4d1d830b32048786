#pragma once

#include "engine/Component.h"
#include "engine/content/ObjectTemplate.h"
#include "services/core/ServicesSettings.h"

// Makes the services root and keeps it, and itself, over scene changes. Each later scene brings another loader, which
// goes away when it sees that there is a root.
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
