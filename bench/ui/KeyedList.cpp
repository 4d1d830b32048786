/*
 * Compares refreshing a list of 500 rows by key with the bare work of giving each row its data.
 * The fixture starts an engine, fills the list once and keeps the friends from which each
 * iteration makes a fresh copy. Both benchmarks change a few ranks and copy the map while the
 * clock is paused, so the difference between them is what finding and keeping the right rows
 * costs.
 */
#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "engine/Engine.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Label.h"
#include "ui/controls/UiListEntry.h"

namespace {

struct Friend {
    std::string Name;
    int Rank = 0;
};

}  // namespace

// A row of a list of friends: two texts.
class BenchEntry : public Component, public IUiListEntry<Friend> {
    DESCRIBED(BenchEntry, Component)

public:
    void SetData(const Friend& item) override {
        _name = item.Name;
        _nameLabel->SetText(item.Name);
        _rankLabel->SetText(std::to_string(item.Rank));
    }
    // The same name is the key in `_friends` and `_places`, so a row can be matched with its
    // friend.
    std::string GetComparisonKey() const override { return _name; }

private:
    // The row template must have children named `Text` and `Detail`, each with a label. They are
    // looked up once here, so that `SetData` does not search for them.
    void Created() override {
        _nameLabel = Object().FindChild("Text")->GetComponent<Label>();
        _rankLabel = Object().FindChild("Detail")->GetComponent<Label>();
    }

    std::string _name;
    Ref<Label> _nameLabel;
    Ref<Label> _rankLabel;
};
DESCRIBE(BenchEntry) {}

namespace {

class KeyedList : public benchmark::Fixture {
public:
    static constexpr int Entries = 500, Changed = 10;

    void SetUp(benchmark::State&) override {
        Engine::Start({.IsHeadless = true});
        auto row = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("ListRow"));
        _sample = row->AddComponent<BenchEntry>();
        _list = SceneObject::Make("List");
        for (int i = 0; i < Entries; i++) {
            std::string name = "Friend of the player " + std::to_string(i);
            // Setting the same names again in a later run puts the ranks back and leaves the
            // number of friends at 500.
            _friends[name] = {name, i};
            _places[name] = i;
        }
        auto friends = _friends;
        // Makes the rows before any timing; `BareLoop` relies on finding one child for each
        // friend.
        UiListEntry::Refresh(friends, *_sample, *_list);
    }
    void TearDown(benchmark::State&) override { Engine::End(); }

protected:
    void ChangeSome() {
        int i = 0;
        // Adds 1 to every 50th friend, since 500 / 10 is 50: those at 0, 50 and so on up to 450,
        // ten in all.
        for (auto& [name, item] : _friends)
            item.Rank += i++ % (Entries / Changed) == 0;
    }

    OrderedMap<std::string, Friend> _friends;
    OrderedMap<std::string, int> _places;
    Ref<BenchEntry> _sample;
    Ref<SceneObject> _list;
};

// The least that a refresh can take: each row gets its data, and nothing is looked up.
BENCHMARK_DEFINE_F(KeyedList, BareLoop)(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        ChangeSome();
        auto friends = _friends;
        state.ResumeTiming();
        int i = 0;
        for (const auto& [name, item] : friends)
            _list->Child(i++)->GetComponent<BenchEntry>()->SetData(item);
        state.PauseTiming();
        // Empties the copy while the clock is paused, so that freeing its entries is not counted.
        friends.clear();
        state.ResumeTiming();
    }
}

BENCHMARK_DEFINE_F(KeyedList, Refresh)(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        ChangeSome();
        auto friends = _friends;
        state.ResumeTiming();
        UiListEntry::Refresh(friends, *_sample, *_list, {}, _places);
    }
}

BENCHMARK_REGISTER_F(KeyedList, BareLoop)->Unit(benchmark::kMicrosecond);
BENCHMARK_REGISTER_F(KeyedList, Refresh)->Unit(benchmark::kMicrosecond);

}  // namespace
