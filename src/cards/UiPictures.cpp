/*
 * Loads pictures into UI images and places a square detail of them inside their parent frame.
 */
#include "cards/UiPictures.h"

#include "assets/HeldLoad.h"
#include "assets/LoadingUtilities.h"
#include "engine/SceneObject.h"
#include "engine/ui/Image.h"

Routine UiPictures::Load(Ref<Image> image, std::string path) {
    if (path.empty())
        co_return;
    HeldLoad load(LoadingUtilities::LoadCardImageAsync<Sprite>(path));
    if (!load.Operation)
        co_return;
    co_await load.Operation;
    // The image is tested after the wait, as it may be gone by then.
    if (Asset<Sprite> sprite = load.Operation->GetAsset<Sprite>(); sprite && image) {
        image->SetSprite(sprite);
        image->SetPreservesAspect(true);
    }
}

void UiPictures::Crop(Image& image, Vector2 offset, float scale) {
    float width = Rectangle::Of(image.Object().Parent()->Transform()).Width();
    Rectangle& picture = image.Rectangle();
    picture.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // In a frame 200 wide, an offset of 0.1 moves the picture by 20, and a scale of 1.5 makes it
    // 300 square.
    picture.SetAnchoredPosition(offset * width);
    picture.SetSize({scale * width, scale * width});
}
