/*
 * Stateless helpers that fade objects of a window in and out, bring in list rows one by one and
 * put a loaded sprite on an image.
 */
#include "story/StoryWidgets.h"

#include "assets/UIResourceManager.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "ui/animation/AnimationUtils.h"

void StoryWidgets::FadeIn(SceneObject& object) {
    AnimationUtils::PlayFadeInAnimation(object, {.Immediate = object.IsActiveSelf()});
}

void StoryWidgets::FadeOut(SceneObject& object) {
    if (object.IsActiveSelf())
        AnimationUtils::PlayFadeOutAnimation(object);
}

void StoryWidgets::HideAtOnce(SceneObject& object) {
    AnimationUtils::PlayFadeOutAnimation(object, {.Immediate = true});
}

void StoryWidgets::WriteOneByOne(const std::vector<Ref<SceneObject>>& rows) {
    constexpr float SecondsEach = 0.18f;
    for (size_t i = 0; i < rows.size(); i++) {
        CanvasGroup& row = *rows[i]->GetComponent<CanvasGroup>();
        Tween::StopAll(row);
        row.SetAlpha(0);
        // The delay grows by one fade length per row, so a row starts as the one above it is full:
        // row 0 at 0.3 s, row 1 at 0.48 s, row 2 at 0.66 s.
        Tween::Alpha(row, 1, {.Seconds = SecondsEach, .Delay = 0.3f + SecondsEach * static_cast<float>(i)});
    }
}

Routine StoryWidgets::LoadPicture(Ref<Image> image, std::string path) {
    if (path.empty())
        co_return;
    co_await UIResourceManager::RequestImageSprite(path, [image](const Asset<Sprite>& sprite) {
        // Tested when the load answers, because the image can be gone by then; without a sprite
        // the old picture and its ratio both stay.
        if (!image || !sprite)
            return;
        image->SetSprite(sprite);
        if (Ref<AspectFitter> fitter = image->GetComponent<AspectFitter>())
            fitter->SetRatio(sprite->Size().x / sprite->Size().y);
    });
}
