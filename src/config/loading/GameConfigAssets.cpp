#include "config/loading/GameConfigAssets.h"

#include <utility>

namespace {

GameConfigAssets* instance = nullptr;

}  // namespace

GameConfigAssets::GameConfigAssets() : _before(std::exchange(instance, this)) {}

GameConfigAssets::~GameConfigAssets() {
    instance = _before;
}

GameConfigAssets* GameConfigAssets::Instance() {
    return instance;
}
