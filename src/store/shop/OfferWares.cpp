/*
 * Keeps one child visible at a time. FindHeap picks it by the offer's tags and key, Show swaps it
 * in with the offer's sprite, and Fit scales the whole object to the room. Show and SetRoom both
 * end in Fit, so they may come in either order.
 */
#include "store/shop/OfferWares.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(OfferWares, _room);

void OfferWares::Show(const CatalogItem& item, const Asset<Sprite>& picture) {
    // Hidden before the next one is shown, since both offers may share the same child.
    if (_shown)
        _shown->SetActive(false);
    _shown = FindHeap(item);
    _picture = picture;
    for (const Ref<Image>& image : _shown->GetComponentsInChildren<Image>(Inactive::Include)) {
        if (picture && image->Name() == "Picture")
            image->SetSprite(picture);
    }
    _shown->SetActive(true);
    Object().SetActive(true);
    Fit();
}

void OfferWares::SetRoom(Vector2 room) {
    _room = room;
    Fit();
}

void OfferWares::SlideIn(bool isFromRight, float delay) {
    constexpr float Way = 120, Seconds = 0.2f;
    auto& rectangle = static_cast<Rectangle&>(Transform());
    const Vector2 start(isFromRight ? Way : -Way, 0);
    // Set at once, so the wares don't stand in their final place during the delay.
    rectangle.SetAnchoredPosition(start);
    Tween::AnchoredPosition(rectangle, {},
                            {.From = start, .Seconds = Seconds, .Delay = delay, .Curve = Curve::EaseOut});
}

void OfferWares::Fit() {
    if (!_shown)
        return;
    const auto& size = *_shown->GetComponent<LayoutElement>();
    // The smaller ratio keeps both sides inside: wares of 880 by 250 in a room of 440 by 250 get
    // 0.5, not 1.
    const float scale = std::min(_room.x / size.PreferredWidth(), _room.y / size.PreferredHeight());
    Transform().SetLocalScale({scale, scale, 1});
}

Ref<SceneObject> OfferWares::FindHeap(const CatalogItem& item) const {
    if (item.HasTag("Story") || item.HasTag("Puzzle"))
        return Object().FindChild("Story");
    const std::vector<std::string> words = Text::Split(item.itemKey, '_');
    // The index below is 1 for several words and 0 for one, so "gems" also looks for "gems_gems",
    // harmlessly.
    const std::string& kind = words.front();
    // From the offer itself to all of its kind: "packs_core_1", "packs_core", "packs_1", "packs". A key may be one
    // word.
    for (const std::string& name :
         {item.itemKey, kind + "_" + words[words.size() > 1], kind + "_" + words.back(), kind}) {
        if (Ref<SceneObject> heap = Object().FindChild(name))
            return heap;
    }
    return Object().FindChild("Plain");
}
