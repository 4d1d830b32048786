/*
 * Keeps a stack of asset sources linked through `_before`; destroy them in reverse order of
 * construction.
 */
#include "config/loading/GameConfigAssets.h"

#include <utility>

static GameConfigAssets* instance = nullptr;

GameConfigAssets::GameConfigAssets() : _before(std::exchange(instance, this)) {}

GameConfigAssets::~GameConfigAssets() {
    instance = _before;
}

GameConfigAssets* GameConfigAssets::Instance() {
    return instance;
}
