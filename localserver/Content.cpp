/*
 * A static local holds the configuration, so that it is loaded once even when several threads call
 * at the same time.
 */
#include "localserver/Content.h"

namespace LocalServer {

const GameConfiguration& Content() {
    static const Ptr<GameConfiguration> content = [] {
        auto config = Make<GameConfiguration>();
        config->LoadSourceGameConfiguration();
        return config;
    }();
    return *content;
}

}  // namespace LocalServer
