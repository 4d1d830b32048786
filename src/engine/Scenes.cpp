/*
 * Changes scenes in two steps: a request picks a source and starts its preparation, and
 * ChangeWhenDue makes the switch in a later call, once that preparation is done. The request waits
 * in one shared state, so a second one with a known name replaces the first before the switch.
 */
#include "engine/Scenes.h"

#include <ranges>

#include "base/Lists.h"
#include "base/Log.h"
#include "engine/Lifecycle.h"

namespace {

// Built on first use, so a source that is a static object of another file can enter itself
// whatever the order of construction.
std::vector<SceneSource*>& Sources() {
    static std::vector<SceneSource*> sources;
    return sources;
}

struct SceneState {
    std::string Active;
    std::string Next;
    bool IsAdded = false;
    SceneSource* Source = nullptr;
    Ptr<AsyncOperation> Preparation;
};
ClassWide<SceneState> scenes;

}  // namespace

ClassWide<Event<>> Scenes::OnActiveSceneChanged;

SceneSource::SceneSource() {
    Sources().push_back(this);
}

SceneSource::~SceneSource() {
    std::erase(Sources(), this);
}

static void Prepare(std::string_view name, bool isAdded) {
    // Sources that were added later come first, and may replace a scene of an earlier one.
    auto source = Lists::FindIf(Sources() | std::views::reverse, [&](SceneSource* one) { return one->Has(name); });
    if (!source) {
        Log::Error("There is no scene \"" + std::string(name) + "\"; the current one stays.");
        return;
    }
    scenes->Next = name;
    scenes->IsAdded = isAdded;
    scenes->Source = source;
    scenes->Preparation = source->Prepare(name);
}

void Scenes::Load(std::string_view name) {
    Prepare(name, false);
}

void Scenes::Add(std::string_view name) {
    Prepare(name, true);
}

bool Scenes::IsLoading() {
    return scenes->Source != nullptr;
}

const std::string& Scenes::Active() {
    return scenes->Active;
}

void Scenes::ChangeWhenDue() {
    if (!scenes->Source || (scenes->Preparation && !scenes->Preparation->IsDone()))
        return;
    // Taken out of the state before any object wakes or is destroyed, so a Load or Add called from
    // there stands as a new request and is not wiped afterwards.
    SceneSource& source = *std::exchange(scenes->Source, nullptr);
    Ptr<AsyncOperation> preparation = std::exchange(scenes->Preparation, nullptr);
    if (scenes->IsAdded)
        return Lifecycle::Enter(source.Build(scenes->Next));

    scenes->Active = std::exchange(scenes->Next, {});
    Lifecycle::DestroyScene();
    Lifecycle::Enter(source.Build(scenes->Active));
    (*OnActiveSceneChanged)();
}
