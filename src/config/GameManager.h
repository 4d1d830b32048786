#pragma once

#include "config/GameConfiguration.h"

// Holds the live configuration and answers what the client asks of it.
class GameManager {
public:
    static GameManager& Instance();

    Ptr<Card> GetCard(int32_t id) const;
    Ptr<Card> GetCard(std::string_view name) const;

    // None until content is first loaded.
    Ptr<GameConfiguration> Config;
};
