/*
 * Fills an image with a sprite that is loaded by path in a routine.
 */
#include "social/LatestPicture.h"

#include "assets/UIResourceManager.h"
#include "engine/CoroutineHandler.h"
#include "engine/ui/Image.h"

void LatestPicture::Show(const Ref<Image>& image, const std::string& path) {
    // Comes before the check, so that a call without an image still ends the load under way.
    Stop();
    if (!image)
        return;
    // An image without a sprite is a white area.
    if (!image->Sprite())
        image->SetEnabled(false);
    _load = CoroutineHandler::Start(UIResourceManager::RequestImageSprite(path, [image](Asset<Sprite> sprite) {
        if (!image || !sprite)
            return;
        image->SetSprite(std::move(sprite));
        image->SetEnabled(true);
    }));
}
