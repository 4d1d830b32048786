/*
 * Times single steps of a frame: animators on sixty cards, a thousand tweens and 2,000 particles,
 * and also the drawing of those particles. Measure moves the game clock on and runs just the one
 * step it is given. Board writes an animator controller to a temporary folder, loads it for all
 * its cards and clears everything away afterwards. The motions are looped or extremely long, so
 * that the load stays the same however many rounds run.
 */
#include <filesystem>
#include <string>

#include <benchmark/benchmark.h>

#include "base/Files.h"
#include "base/Random.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/content/AssetCache.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawView.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"

namespace {

constexpr double FrameTime = 1 / 60.0;

// The time of one step of a frame alone.
void Measure(benchmark::State& state, FrameStep step) {
    for (auto _ : state) {
        // Moving the clock is no part of the step and is left out of the time.
        state.PauseTiming();
        GameTime::BeginFrame(FrameTime);
        state.ResumeTiming();
        FrameSystem::Run(step);
    }
}

// As on the face of a card: one layer floats, and 55 wait for something to happen.
std::string CardController() {
    std::string layers, clips;
    for (int i = 0; i < 55; i++) {
        std::string name = "Status" + std::to_string(i);
        // Each of these layers starts in Off, returns there from On, and has its own two clips.
        // The path in a clip names a child object, so AddCard must make children with the same
        // names.
        layers += "  - {name: " + name + ", triggers: {Reset: Off}, states: {Off: {clip: " + name +
                  "Off}, On: {clip: " + name + "On, next: Off}}}\n";
        clips += "  " + name + "Off: {curves: [{path: " + name + ", field: scale, keys: [[0, [0, 0, 0]]]}]}\n";
        clips += "  " + name + "On: {curves: [{path: " + name +
                 ", field: scale, keys: [[0, [0, 0, 0]], [1, [1, 1, 1]]]}]}\n";
    }
    // The Base layer's curves have no path and so move the card itself. Float goes up and down
    // again within two seconds and repeats.
    return "triggers: [Reset]\nlayers:\n"
           "  - {name: Base, states: {Still: {clip: Rest}, Float: {clip: Float, loop: true}}}\n" +
           layers + "clips:\n  Rest: {curves: [{field: position.y, keys: [[0, 0]]}]}\n" +
           "  Float: {curves: [{field: position.y, keys: [[0, 0], [1, 1], [2, 0]]}]}\n" + clips;
}

class Board : public benchmark::Fixture {
public:
    static constexpr int Cards = 60;

    void SetUp(benchmark::State&) override {
        // The file has to be written and the folder set before the controller is loaded by its
        // name, Card.
        Files::MakeFolders(_folder + "/animators");
        Files::Write(_folder + "/animators/Card.yaml", CardController());
        Files::SetContentFolder(_folder);
        Engine::Start({.IsHeadless = true});
        Controller = AssetCache::Load<AnimatorController>("Card");
        for (int i = 0; i < Cards; i++)
            Animators.push_back(AddCard());
        // Lets the new animators get past their first frames, so that the benchmarks begin with
        // settled ones.
        for (int i = 0; i < 10; i++)
            Engine::Step(FrameTime);
    }
    void TearDown(benchmark::State&) override {
        // The references to animators and controller are given up while the engine still runs; the
        // folder goes last.
        Animators.clear();
        Controller = nullptr;
        Engine::End();
        Files::DeleteFolder(_folder);
    }

    Ref<Animator> AddCard() const {
        auto card = SceneObject::Make("card");
        for (int i = 0; i < 55; i++)
            SceneObject::Make("Status" + std::to_string(i), card.Get());
        auto animator = card->AddComponent<Animator>();
        animator->SetController(Controller);
        return animator;
    }

    std::vector<Ref<Animator>> Animators;
    Asset<AnimatorController> Controller;

private:
    // The random part keeps benchmarks that run at the same time out of each other's folders.
    std::string _folder = std::filesystem::temp_directory_path() / ("bench-" + Random::Guid());
};

BENCHMARK_DEFINE_F(Board, AllLayersRest)(benchmark::State& state) {
    Measure(state, FrameStep::Animators);
}
BENCHMARK_REGISTER_F(Board, AllLayersRest)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(Board, EachCardFloats)(benchmark::State& state) {
    // Started before the measurement, so only the running motion is timed: 60 floating layers
    // beside 60 * 55 = 3300 at rest.
    for (const auto& animator : Animators)
        animator->Play("Float");
    Measure(state, FrameStep::Animators);
}
BENCHMARK_REGISTER_F(Board, EachCardFloats)->Unit(benchmark::kMicrosecond);

// All layers show their first pose.
BENCHMARK_DEFINE_F(Board, OneCardAppears)(benchmark::State& state) {
    for (auto _ : state) {
        // Switching off and on is part of the time. So is the step for the other 59 cards, which
        // rest; AllLayersRest shows how much that is.
        Animators[0]->Object().SetActive(false);
        Animators[0]->Object().SetActive(true);
        FrameSystem::Run(FrameStep::Animators);
    }
}
BENCHMARK_REGISTER_F(Board, OneCardAppears)->Unit(benchmark::kMicrosecond);

void ThousandTweens(benchmark::State& state) {
    Engine::Start({.IsHeadless = true});
    for (int i = 0; i < 1000; i++) {
        Transform& target = SceneObject::Make("target")->Transform();
        // A million seconds are 60 million frames, so no tween ends while it is measured.
        Tween::LocalPosition(target, {100, 0, 0}, {.Seconds = 1e6f, .Curve = Curve::EaseInOut});
    }
    Measure(state, FrameStep::Tweens);
    Engine::End();
}
BENCHMARK(ThousandTweens)->Unit(benchmark::kMicrosecond);

Ref<ParticleSystem> AddParticles() {
    auto effect = Make<ParticleEffect>();
    // All 2,000 particles come in one burst at the start, and their long life keeps the number
    // constant. The curves for size and colour give each particle more to do than move.
    effect->Bursts = {{0, 2000}};
    effect->Most = 2000;
    effect->Life = {1e6f, 1e6f};
    effect->SizeOverLife = {{0, 1}, {1, 0}};
    effect->ColourOverLife = {{0, Colour::White}, {1, Colour::Clear}};
    auto system = SceneObject::Make("particles")->AddComponent<ParticleSystem>();
    system->SetEffect(effect);
    system->Play();
    // The burst needs a frame to happen; without this step the first round would find no
    // particles.
    Engine::Step(FrameTime);
    return system;
}

void MoveParticles(benchmark::State& state) {
    Engine::Start({.IsHeadless = true});
    AddParticles();
    Measure(state, FrameStep::Particles);
    Engine::End();
}
BENCHMARK(MoveParticles)->Unit(benchmark::kMicrosecond);

// Up to what the graphics device gets.
void DrawParticles(benchmark::State& state) {
    Engine::Start({.IsHeadless = true});
    auto system = AddParticles();
    DrawView view = DrawView::Of(*SceneObject::Make("camera")->AddComponent<Camera>());
    // No frame passes in this loop, so each round draws the same particles in the same state.
    for (auto _ : state) {
        DrawList list(view);
        system->Draw(list);
    }
    Engine::End();
}
BENCHMARK(DrawParticles)->Unit(benchmark::kMicrosecond);

}  // namespace
