/*
 * Builds a tinted picture behind an image, as a light around it. Create makes the object and
 * stores the settings by SetData. The glow's own picture stays off until FirstFrame has started
 * Prepare, which waits for start-up and for a sprite, loads the material and perhaps a shape, and
 * calls Show. Those waits can outlast the component, so it is checked again after them. Loaded
 * shapes are shared by all glows through shapeLoads.
 */
#include "ui/controls/SpriteOutlineGlow.h"

#include <map>

#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/CoroutineHandler.h"
#include "engine/content/AssetCache.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "services/core/neighbours/StartUp.h"
#include "ui/windows/WindowUtils.h"

DESCRIBE(SpriteOutlineGlow) {}

static constexpr char MaterialPath_[] = "Common000/Materials/FX/UI/FX_UI_TargetedSales_Glow";
// The value of the TextureType is the index, so both must keep the same order: Circle is 2 and
// takes the third path. Prepare never asks for the path of Default.
static constexpr const char* TexturePaths_[] = {
    "",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Button",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Circle",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Diamond",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Rect",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Square",
    "Common000/Textures/UI/UI_Button_State_Mask_01_Square_Frame",
};

// Each shape is loaded once for all lights, and kept.
static ClassWide<std::map<SpriteOutlineGlow::TextureType, Ptr<AssetLoad>>> shapeLoads;

Ref<SceneObject> SpriteOutlineGlow::Create(const Ref<Image>& image, const Colour& color, Vector2 inflateAmount,
                                           TextureType textureType, bool createInactive) {
    if (!image) {
        Log::Error("Null image passed into SpriteOutlineGlow.Create");
        return nullptr;
    }
    Ref<SceneObject> parent = image->Object().Parent();
    auto glow = SceneObject::Make(image->Name() + "_Glow", parent.Get());
    glow->SetActive(!createInactive);
    glow->SetLayer(image->Object().Layer());
    glow->AddComponent<Rectangle>();
    // Must be there before SpriteOutlineGlow is added, whose Created and SetData look it up.
    glow->AddComponent<Image>();
    // A layout group would otherwise give the glow a place of its own and shift the image.
    if (parent && parent->GetComponent<LayoutGroup>())
        glow->AddComponent<LayoutElement>()->SetIgnoresLayout(true);
    // Takes the image's place and moves the image one further, so that the glow is drawn first,
    // behind it.
    glow->SetSiblingIndex(image->Object().SiblingIndex());
    glow->AddComponent<SpriteOutlineGlow>()->SetData(image, color, inflateAmount, textureType);
    return glow;
}

Ref<SceneObject> SpriteOutlineGlow::Create(const Ref<Image>& image, const Colour& color, int width) {
    auto inflate = static_cast<float>(width);
    return Create(image, color, {inflate, inflate}, TextureType::Default, false);
}

void SpriteOutlineGlow::SetData(const Ref<Image>& image, const Colour& color, Vector2 inflateAmount,
                                TextureType textureType) {
    _image = image;
    _color = color;
    _inflateAmount = inflateAmount;
    _textureType = textureType;
    _glowImage = GetComponent<Image>();
    // The glow must not catch the pointer in place of the image.
    _glowImage->SetPointerTarget(false);
}

// The glow shows once it has its material.
void SpriteOutlineGlow::Created() {
    GetComponent<Image>()->SetEnabled(false);
}

// Runs outside of this component's own routines, which would end for good if the glow were hidden before its pictures
// are there.
void SpriteOutlineGlow::FirstFrame() {
    CoroutineHandler::Start(Prepare());
}

Routine SpriteOutlineGlow::Prepare() {
    // This routine can outlive the component, so the captured Ref is asked before members are
    // touched after a wait.
    auto isGone = [self = Ref(this)] { return !self || !self->_image; };
    auto hasSprite = [isGone, this] { return !isGone() && _image->Sprite(); };
    co_await WaitUntil([] { return !StartUp::Get().IsIniting(); });
    co_await EndOfFrame();
    co_await WaitUntil([=] { return isGone() || hasSprite(); });
    if (isGone())
        co_return;

    if (!AssetCache::Has<Material>(MaterialPath_))
        co_return Log::Error(Format(
            "SpriteOutlineGlow.Start() material load operation failed with path \"{0}\" aborting.", MaterialPath_));
    auto lookLoad = AssetCache::Begin<Material>(MaterialPath_);
    co_await lookLoad;
    const auto look = lookLoad->Get<Material>();
    if (!look)
        co_return Log::Error(
            Format("SpriteOutlineGlow.Start() failed to get Material asset from load operation with path "
                   "\"{0}\" aborting.",
                   MaterialPath_));
    if (isGone())
        co_return;
    const TextureType type = _textureType;
    if (type != TextureType::Default)
        co_await LoadShape(type);
    // For Default this adds an empty entry, and Show then gets no shape and uses the sprite's
    // texture.
    const Ptr<AssetLoad> shapeLoad = (*shapeLoads)[type];
    // The sprite may have been taken away during the loading; then the glow stays off.
    if (hasSprite())
        Show(look, shapeLoad ? shapeLoad->Get<Texture>() : nullptr);
}

Routine SpriteOutlineGlow::LoadShape(TextureType type) {
    const char* path = TexturePaths_[static_cast<size_t>(type)];
    auto tell = [=](const char* fault) {
        Log::Error(Format("SpriteOutlineGlow.Start() {0}, textureType:{1}, path:\"{2}\"", fault, type, path));
    };
    const bool isFirst = !shapeLoads->contains(type);
    // The entry is made before the wait, so a second glow of the same shape finds it and waits for
    // the same load. An empty entry stays as well: later glows report the missing shape and don't
    // try again.
    if (isFirst)
        (*shapeLoads)[type] = AssetCache::Has<Texture>(path) ? AssetCache::Begin<Texture>(path) : nullptr;
    const Ptr<AssetLoad> load = (*shapeLoads)[type];
    if (!isFirst && (!load || load->IsDone())) {
        if (!load || !load->Get<Texture>())
            tell("data exists, operation is done, but LoadedTexture is null");
        co_return;
    }
    if (!load)
        co_return tell("failed to get LoadOperation");
    co_await load;
    // Only the glow that began the load reports its failure here, so several waiting ones give one
    // error.
    if (isFirst && !load->Get<Texture>())
        tell("failed to get Texture2D from load operation");
}

void SpriteOutlineGlow::Show(const Asset<Material>& look, const Asset<Texture>& shape) {
    // Each glow changes its own copy, since the loaded material is shared.
    const Asset<Material> material = look->Copy();
    // A sprite without height would make the ratio in FitAroundImage divide by zero.
    if (const Vector2 size = _image->Sprite()->Size(); size.x > 0 && size.y > 0) {
        FitAroundImage();
        material->SetTexture("_Texture_Mask", shape ? shape : _image->Sprite()->Texture());
        material->SetColour("_TintColor", _color);
        // The image covers its own shape but for a narrow rim, which is only seen in a strong light.
        if (!shape)
            material->SetFloat("_alpha", 4);
    }
    _glowImage->SetMaterial(material);
    _glowImage->SetEnabled(true);
}

void SpriteOutlineGlow::FitAroundImage() {
    if (auto fitter = _image->GetComponent<AspectFitter>()) {
        _image->SetPreservesAspect(false);
        fitter->SetEnabled(true);
        fitter->SetMode(AspectMode::FitInParent);
        fitter->SetRatio(_image->Sprite()->Size().x / _image->Sprite()->Size().y);
        // The next layout would come too late for the glow, which takes the size that the image has now.
        fitter->Arrange(Axis::Horizontal);
    }
    // Matching comes first, as it would undo the growth.
    WindowUtils::MatchRectTransform(&_image->Object(), &Object());
    WindowUtils::InflateRectTransform(&Object(), _inflateAmount);
}
