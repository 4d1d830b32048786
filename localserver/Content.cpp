#include "localserver/Content.h"

const GameConfiguration& Content() {
    static const Ptr<GameConfiguration> content = [] {
        auto config = Make<GameConfiguration>();
        config->LoadSourceGameConfiguration();
        return config;
    }();
    return *content;
}
