/*
 * Checks particle effects by picture and by state: on a table of cards, inside a canvas, and as
 * part of a timeline that sends a bolt from one card to another. Table sets up the camera and
 * places cards and copies of effect templates, and TestScreen moves time on and takes the
 * pictures. Pictures depend on how long each effect has run, so the order of placing and running
 * matters.
 */
#include <gtest/gtest.h>

#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Path.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "tests/support/engine/TestScreen.h"

namespace {

// Cards on a dark table, seen by the player.
class Table {
public:
    explicit Table(TestScreen& screen) : _screen(screen) {
        auto camera = screen.Add<Camera>();
        camera->SetBackground({0.16f, 0.11f, 0.08f});
        camera->SetFieldOfView(21);
        camera->Transform().SetPosition({0, 2.2f, -9});
        camera->Transform().LookAt({0, 0.9f, 0});
    }

    void PutCard(float x) {
        auto card = _screen.Add<MeshRenderer>();
        card->SetMesh(Mesh::RoundedRectangle({1.4f, 2}, 0.1f));
        card->SetColour({0.35f, 0.27f, 0.2f});
        card->Transform().SetPosition({x, 1, 0.1f});
    }

    // Looks the same each time.
    static Ref<SceneObject> PutEffect(const std::string& name, float x) {
        auto original = AssetCache::Load<ObjectTemplate>("effects/" + name);
        uint32_t seed = 1;
        // Gives each system its own fixed seed, counting 1, 2, 3 through the tree, inactive ones
        // included. It is done before the copy is made, so that the copy starts with these seeds
        // and its random particles can be compared with a stored picture.
        for (const auto& system : original->Root().GetComponentsInChildren<ParticleSystem>(Inactive::Include))
            system->Effect()->Seed = seed++;
        return SceneObject::CopyAt(original, {x, 0.9f, 0});
    }

private:
    TestScreen& _screen;
};

TEST(Effects, LookGood) {
    TestScreen screen(900, 315);
    Table table(screen);
    for (float x : {-3.f, 0.f, 3.f})
        table.PutCard(x);
    table.PutEffect("Smoke", 0);
    // The smoke gets a head start: it is 0.5 seconds old in the picture, the sparks and the burst
    // 0.15.
    screen.Run(0.35);
    table.PutEffect("Sparks", -3);
    table.PutEffect("GlowBurst", 3);
    screen.Run(0.15);
    screen.ExpectLooksLike("Effects");
}

TEST(Effects, KeepTheirPlaceInTheTreeOfTheirCanvas) {
    TestScreen screen(400, 100);
    auto canvas = SceneObject::Make("CanvasRoot")->AddComponent<Canvas>();
    canvas->SetCamera(screen.Add<Camera>());
    auto panel = SceneObject::Make("panel", &canvas->Object())->AddComponent<Image>();
    panel->Rectangle().Fill();
    panel->SetColour(Colour::Black);
    auto light = SceneObject::Make("light", &panel->Object())->AddComponent<ParticleSystem>();
    // The screen is 400 wide, so 150 right of the centre is pixel 350. The particle is 40 wide and
    // has no speed, so it still covers that pixel when the picture is taken.
    light->Transform().SetLocalPosition({150, 0, 0});
    auto effect = Make<ParticleEffect>();
    effect->Bursts = {{0, 1}};
    effect->Speed = {0, 0};
    effect->Size = {40, 40};
    light->SetEffect(effect);
    light->Play();
    screen.Step();
    EXPECT_EQ(screen.TakePicture().At(350, 50)[0], 255);

    // A later sibling of the panel is drawn over the panel and everything below it, particles
    // included, so the light is covered.
    auto popup = SceneObject::Make("popup", &canvas->Object())->AddComponent<Image>();
    popup->Rectangle().Fill();
    popup->SetColour(Colour::Black);
    EXPECT_EQ(screen.TakePicture().At(350, 50)[0], 0);

    // With the popup gone the light would show again, so the black pixel now comes from the
    // panel's alpha, which reaches particles beneath it.
    popup->Object().SetActive(false);
    panel->Object().AddComponent<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(screen.TakePicture().At(350, 50)[0], 0);
}

TEST(Effects, ATimelineMovesPlaysParticlesAndEnds) {
    TestScreen screen(900, 315);
    Table table(screen);
    for (float x : {-3.f, 3.f})
        table.PutCard(x);
    auto bolt = table.PutEffect("Bolt", -3);
    auto director = bolt->GetComponent<Director>();
    auto flying = bolt->FindChild("Head")->GetComponent<ParticleSystem>();
    auto impact = bolt->FindChild("Impact/Burst")->GetComponent<ParticleSystem>();
    // The end of the path and the impact are separate objects. Both go to the right card, or the
    // burst would appear away from where the head arrives.
    bolt->GetComponent<Path>()->Anchors().back()->Transform().SetPosition({3, 0.9f, 0});
    bolt->FindChild("Impact")->Transform().SetPosition({3, 0.9f, 0});

    director->Play();
    screen.Run(0.45);
    EXPECT_TRUE(flying->IsEmitting() && !impact->IsAlive());
    screen.ExpectLooksLike("BoltFlies");
    // At 0.75 seconds the head has arrived exactly at the last anchor and sends out nothing more,
    // while the burst has begun.
    screen.Run(0.3);
    EXPECT_TRUE(!flying->IsEmitting() && impact->IsAlive());
    EXPECT_EQ(bolt->FindChild("Head")->Transform().Position(), Vector3(3, 0.9f, 0));
    screen.ExpectLooksLike("BoltHits");
    screen.Run(0.5);
    EXPECT_FALSE(director->IsPlaying());
    // The director is done at 1.25 seconds. Particles live on after it, so they get two more
    // seconds to die out.
    screen.Run(2);
    EXPECT_FALSE(impact->IsAlive() || flying->IsAlive());
}

}  // namespace
