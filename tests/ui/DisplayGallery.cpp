/*
 * Loads a prepared scene with the widgets for long texts, pages, tickers and 3D grids, sets them
 * going together, and compares the screen after two seconds with a stored picture.
 */
#include <gtest/gtest.h>

#include "engine/Scenes.h"
#include "engine/content/ContentSource.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "tests/support/engine/TestScreen.h"
#include "ui/display/GridLayout3d.h"
#include "ui/display/LongScroll.h"
#include "ui/display/ScrollSnap.h"
#include "ui/display/UiTickerTextAnimation.h"

namespace {

// Makes 400 numbered paragraphs, about 50,000 characters, to give the scroll a really long text.
std::string Terms() {
    std::string terms = "TERMS OF USE\n";
    for (int i = 1; i <= 400; i++) {
        terms += "\n" + std::to_string(i) +
                 ". The player may keep, trade and play every card that the player has found, "
                 "and nobody else may do so in the player's name.";
    }
    return terms;
}

TEST(DisplayGallery, LooksAsPainted) {
    TestScreen screen(1280, 720);
    ContentSource::AlsoLookIn("tests/gallery");
    Scenes::Load("Display");
    screen.Step();
    auto canvas = SceneObject::Find("CanvasRoot");

    auto terms = canvas->FindChild("Terms")->GetComponent<LongScroll>();
    // SetText gives back a routine, which has to be started and then needs frames to do its work.
    terms->StartRoutine(terms->SetText(Terms()));
    canvas->FindChild("Pages")->GetComponent<ScrollSnap>()->GoToIndex(1);
    canvas->FindChild("News/Line/Ticker")
        ->GetComponent<UiTickerTextAnimation>()
        ->StartTicker(canvas->FindChild("News/Line/Text")->GetComponent<Label>());
    auto grid = SceneObject::Find("Rewards")->GetComponent<GridLayout3d>();
    for (const char* picture : {"A", "B", "C", "D", "A"}) {
        auto reward = screen.Add<SpriteRenderer>(picture);
        reward->SetSprite(AssetCache::Load<Sprite>(std::string("gallery/") + picture));
        reward->Transform().SetLocalEulerAngles({90, 0, 0});
        reward->Transform().SetLocalScale({0.36f, 0.36f, 1});
        grid->AddObject(reward->Object());
    }
    // The ticker is still moving, so the picture depends on this exact time; another duration
    // needs another picture.
    screen.Run(2);
    screen.ExpectLooksLike("Display");
    // The extra folder is static state and would outlive this test.
    ContentSource::AlsoLookIn("");
}

}  // namespace
