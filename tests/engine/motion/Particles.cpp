/*
 * Checks how particle systems emit, age, stop and follow their objects, mostly by counting
 * particles after known times. Add builds an effect, lets the test change it and starts a system
 * with it, optionally beneath another, and the client then steps time. Long lives, fixed lives or
 * single bursts keep the counts predictable.
 */
#include <gtest/gtest.h>

#include "engine/motion/ParticleSystem.h"
#include "tests/support/engine/TestClient.h"

namespace {

class ParticlesTest : public testing::Test {
protected:
    // Takes a plain function pointer, so the lambdas passed in cannot capture anything. The effect
    // is complete before it is set and played.
    Ref<ParticleSystem> Add(void (*change)(ParticleEffect&), SceneObject* parent = nullptr) {
        auto effect = Make<ParticleEffect>();
        change(*effect);
        auto system = client.Add<ParticleSystem>("particles", parent);
        system->SetEffect(effect);
        system->Play();
        return system;
    }

    static void Glow(ParticleEffect& effect) {
        effect.Rate = 60;
        // Equal bounds give every particle the same life, so the last one is gone half a second
        // after emission stops.
        effect.Life = {0.5f, 0.5f};
    }

    TestClient client;
};

TEST_F(ParticlesTest, ComeByRateAndInBursts) {
    auto steady = Add([](ParticleEffect& effect) {
        effect.Rate = 20;
        effect.Life = {10, 10};
    });
    auto bursts = Add([](ParticleEffect& effect) {
        effect.Bursts = {{0, 5}, {0.5f, 7}};
        effect.Life = {10, 10};
        effect.Most = 20;
    });
    bursts->SetLoops(true);
    client.Step(0.25);
    EXPECT_NEAR(steady->ParticleCount(), 5, 1);
    EXPECT_EQ(bursts->ParticleCount(), 5);
    client.Run(0.5);
    EXPECT_NEAR(steady->ParticleCount(), 15, 1);
    EXPECT_EQ(bursts->ParticleCount(), 12);

    // Without a loop the time stays at the duration.
    client.Run(1);
    EXPECT_NEAR(steady->ParticleCount(), 20, 1);
    EXPECT_EQ(steady->Time(), steady->Duration());
    EXPECT_FALSE(steady->IsEmitting());
    EXPECT_EQ(bursts->ParticleCount(), 20);
    EXPECT_NEAR(bursts->Time(), 0.75, 0.01);
}

TEST_F(ParticlesTest, LiveOnWhenNoMoreCome) {
    auto outer = Add(Glow);
    auto inner = Add(Glow, &outer->Object());
    outer->SetLoops(true);
    inner->SetLoops(true);
    client.Run(2);
    EXPECT_TRUE(outer->IsAlive(ParticleSystem::Alone) && inner->IsAlive(ParticleSystem::Alone));
    // Reaches the system below too: inner loops and would otherwise keep outer alive. At 0.4
    // seconds the last particles still live, at 0.6 they do not.
    outer->StopEmitting();
    client.Run(0.4);
    EXPECT_TRUE(outer->IsAlive());
    client.Run(0.2);
    EXPECT_FALSE(outer->IsAlive());
}

TEST_F(ParticlesTest, CountForTheSystemAboveThem) {
    auto outer = Add(Glow);
    // Stopped before its first step, outer has no particles of its own. It counts as alive through
    // inner, and Clear empties inner as well.
    outer->StopEmitting();
    auto inner = Add(Glow, &outer->Object());
    client.Run(0.2);
    EXPECT_TRUE(outer->IsAlive() && !outer->IsAlive(ParticleSystem::Alone));
    outer->Clear();
    EXPECT_EQ(inner->ParticleCount(), 0);
}

TEST_F(ParticlesTest, StandStillWithoutSpeed) {
    auto system = Add(Glow);
    client.Run(0.2);
    system->SetSimulationSpeed(0);
    const int count = system->ParticleCount();
    EXPECT_GT(count, 0);
    // Longer than the life of half a second, so an equal count shows that particles neither age
    // nor come.
    client.Run(2);
    EXPECT_EQ(system->ParticleCount(), count);
}

TEST_F(ParticlesTest, StartWithTheirObject) {
    auto system = Add([](ParticleEffect& effect) { effect.Bursts = {{0, 3}}; });
    client.Step();
    system->Object().SetActive(false);
    EXPECT_FALSE(system->IsAlive(ParticleSystem::Alone));
    client.Step();
    // Switching off dropped the particles, and switching on starts the system from its beginning
    // without a call to Play. The count is 3 and not 6.
    system->Object().SetActive(true);
    client.Step();
    EXPECT_EQ(system->ParticleCount(), 3);
}

TEST_F(ParticlesTest, StayBehindOrMoveAlong) {
    auto dust = [](ParticleEffect& effect) {
        effect.Bursts = {{0, 1}};
        effect.Speed = {0, 0};
        effect.Size = {2, 2};
        effect.Gravity = {0, -2, 0};
    };
    auto behind = Add(dust);
    auto along = Add([](ParticleEffect& effect) {
        effect.Bursts = {{0, 1}};
        effect.Speed = {0, 0};
        effect.Size = {2, 2};
        effect.IsInWorld = false;
    });
    // The burst must come out at the origin before the objects move, or both would simply start at
    // 5.
    client.Step();
    for (const auto& system : {behind, along})
        system->Transform().SetPosition({5, 0, 0});
    client.Run(0.5);
    EXPECT_NEAR(behind->WorldBounds().Centre.x, 0, 0.001);
    // Falls by half of 2 × 0.5², which is 0.25. The tolerance allows for the fall being summed up
    // in steps.
    EXPECT_NEAR(behind->WorldBounds().Centre.y, -0.25, 0.02);
    EXPECT_NEAR(along->WorldBounds().Centre.x, 5, 0.001);
    EXPECT_NEAR(along->WorldBounds().Extents.y, 1, 0.001);
}

}  // namespace
