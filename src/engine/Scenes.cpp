#include "engine/Scenes.h"

#include <ranges>

#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Lifecycle.h"

namespace {

std::vector<SceneSource*>& Sources() {
    static std::vector<SceneSource*> sources;
    return sources;
}

struct State {
    std::string Active;
    std::string Next;
    SceneSource* Source = nullptr;
    Ptr<AsyncOperation> Preparation;
};
ClassWide<State> state;

}  // namespace

ClassWide<Event<>> Scenes::OnActiveSceneChanged;

SceneSource::SceneSource() {
    Sources().push_back(this);
}

SceneSource::~SceneSource() {
    std::erase(Sources(), this);
}

void Scenes::Load(std::string_view name) {
    // Who comes later may stand in for the usual one.
    auto source = Lists::FindIf(Sources() | std::views::reverse, [&](SceneSource* one) { return one->Has(name); });
    if (!source) {
        Log::Error("There is no scene \"" + std::string(name) + "\"; the current one stays.");
        return;
    }
    state->Next = name;
    state->Source = source;
    state->Preparation = source->Prepare(name);
}

const std::string& Scenes::Active() {
    return state->Active;
}

void Scenes::ChangeWhenDue() {
    if (!state->Source || (state->Preparation && !state->Preparation->IsDone()))
        return;
    SceneSource& source = *std::exchange(state->Source, nullptr);
    state->Active = std::exchange(state->Next, {});
    Ptr<AsyncOperation> preparation = std::exchange(state->Preparation, nullptr);

    Lifecycle::DestroyScene();
    Lifecycle::Enter(source.Build(state->Active));
    (*OnActiveSceneChanged)();
}
