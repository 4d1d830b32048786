/*
 * Draws a sprite, a mesh and a line inside a canvas and looks at single pixels of the picture.
 * Each has to behave like an image there: in front of its parent, behind later siblings, cut off
 * by a mask and faded by a group. All are brought to the same size, so one set of checks serves
 * for the three.
 */
#include <gtest/gtest.h>

#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Mask.h"
#include "tests/support/engine/TestScreen.h"

namespace {

Ref<Image> Cover(Ref<SceneObject> parent) {
    auto image = SceneObject::Make("cover", parent.Get())->AddComponent<Image>();
    image->Rectangle().Fill();
    image->SetColour(Colour::Black);
    return image;
}

// Each is a white square of 100 pixels.
void AddSprite(SceneObject& object) {
    auto sprite = object.AddComponent<SpriteRenderer>();
    sprite->SetSprite(Make<Sprite>(Texture::White()));
    // Extents are half sizes, hence 50. They have to be read before the scale is set: with 2 the
    // scale becomes 25.
    object.Transform().SetLocalScale(Vector3::One * (50 / sprite->WorldBounds().Extents.x));
}
void AddMesh(SceneObject& object) {
    object.AddComponent<MeshRenderer>()->SetMesh(Mesh::RoundedRectangle({100, 100}, 0));
}
void AddLine(SceneObject& object) {
    auto line = object.AddComponent<LineRenderer>();
    // The points are in world space, so the object must be in its place already.
    line->SetPoints({object.Transform().ToWorld({-50, 0, 0}), object.Transform().ToWorld({50, 0, 0})});
    line->SetWidth(100, 100);
}

TEST(RenderersOnACanvas, KeepTheirPlaceInItsTreeWithMasksAndGroups) {
    TestScreen screen(400, 200);
    // One unit is one pixel.
    auto camera = screen.Add<Camera>();
    camera->SetOrthographic(true);
    // Half the height of the view. The part lies around x = 200, from 150 to 250.
    camera->SetOrthographicSize(100);
    auto canvas = SceneObject::Make("CanvasRoot")->AddComponent<Canvas>();
    canvas->SetCamera(camera);
    auto isWhite = [&](int x) { return screen.TakePicture().At(x, 100)[0] > 200; };

    for (auto [name, add] : {std::pair("sprite", &AddSprite), {"mesh", &AddMesh}, {"line", &AddLine}}) {
        SCOPED_TRACE(name);
        auto window = Cover(&canvas->Object());
        auto part = SceneObject::Make("part", &window->Object());
        add(*part);
        EXPECT_TRUE(isWhite(160) && isWhite(240) && !isWhite(260));

        auto popup = Cover(&canvas->Object());
        EXPECT_FALSE(isWhite(160));
        SceneObject::DestroyNow(&popup->Object());

        Vector3 place = part->Transform().Position();
        // The window ends at x = 200 now. That shifts its child, which is put back so that the
        // mask has something to cut off.
        window->Rectangle().SetAnchorMax({0.5f, 1});
        part->Transform().SetPosition(place);
        window->Object().AddComponent<Mask>();
        EXPECT_TRUE(isWhite(160) && !isWhite(240));

        // Half of white over black stays below the 200 that count as white.
        window->Object().AddComponent<CanvasGroup>()->SetAlpha(0.5f);
        EXPECT_FALSE(isWhite(160));
        SceneObject::DestroyNow(&window->Object());
    }
}

}  // namespace
