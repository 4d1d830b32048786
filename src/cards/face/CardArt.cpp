/*
 * Fills the front and back of a card face with loaded pictures and materials, and darkens the
 * front under a spinner while they load. Load starts a routine that requests the assets, waits for
 * them, and then puts on the premium material and the picture. DisposeAssets takes all that off
 * the front again and gives the receipts back to their managers. The back has its own path,
 * through a callback instead of a routine. Routine and callback can both outlast the face, so they
 * test it before they touch members.
 */
#include "cards/face/CardArt.h"

#include "assets/CardAssetManager.h"
#include "audio/AudioAssetManager.h"
#include "cards/effects/MasterMaterialUtils.h"
#include "cards/face/CardFullView.h"
#include "engine/CoroutineHandler.h"

namespace {

using namespace MasterMaterialUtils;

constexpr char BrightnessParameter_[] = "_Brightness";

// The new one takes over these values from the one before it.
void ReplaceMaterial(const Ref<MeshRenderer>& mesh, const Asset<Material>& material,
                     std::initializer_list<const char*> kept) {
    // Fetched before the change, since afterwards the renderer answers with the new material. The
    // mesh must already have one, as its values are read without a test.
    const Asset<Material> before = GetMaterialReference(mesh);
    SetMaterialReference(mesh, material);
    for (const char* value : kept)
        SetMaterialFloat(mesh, value, before->Float(value));
}

}  // namespace

// --- The front ---

RoutineHandle CardArt::Load(const Ptr<Card>& card, LoadOptions options) {
    // Remembered on the first load, before a premium material can replace it; DisposeAssets puts
    // it back for the next card.
    if (!_originalMaterial)
        _originalMaterial = GetMaterialReference(_face.CardBaseMeshRenderer);
    // Cards are filled while they are inactive, where their own routines do not run.
    _loadAssetRoutine = CoroutineHandler::Start(LoadCardAssets(card, options));
    return _loadAssetRoutine;
}

Routine CardArt::LoadCardAssets(Ptr<Card> card, LoadOptions options) {
    // A face that was never active is destroyed without stopping its load.
    const Ref<CardFullView> face = &_face;
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    if (card && assets) {
        _cardAssetReceipt = assets->CardImageManager->LoadCardAssets(*card);
        if (options.IsPremium)
            _premiumMaterialAssetReceipt = assets->CardPremiumMaterialManager->LoadCardAssets(*card);
        if (options.PreloadAudio)
            _audioAssetReceipt = AudioAssetManager::Instance()->CardAudioManager->LoadAudio(card);
        // The face and the manager are tested first, because the receipts are members and must not
        // be read once the face is gone. Audio is not waited for.
        auto isLoaded = [&] {
            return !face || !assets ||
                   (assets->CardImageManager->IsFinishedLoading(_cardAssetReceipt) &&
                    assets->CardPremiumMaterialManager->IsFinishedLoading(_premiumMaterialAssetReceipt));
        };
        // Assets that are there at once skip the spinner, so such a card does not go dark for a
        // moment.
        if (!isLoaded())
            SetLoadingSpinnerActive(true);
        while (!isLoaded())
            co_await NextFrame();
        if (!face || !assets)
            co_return;
        // Has to come before the picture, which is written to whatever material the front has at
        // that time and would be lost with a later replacement.
        ShowPremiumMaterial(assets->CardPremiumMaterialManager->GetCardPremiumMaterial(_premiumMaterialAssetReceipt),
                            options);
        ShowPicture(*card, assets->CardImageManager->GetCardSprite(_cardAssetReceipt));
    }
    // Also reached without a card or a manager, so a spinner from before does not go on turning.
    if (options.AutoStopLoadingSpinner)
        SetLoadingSpinnerActive(false);
}

// The frame stays that of the template, so that one premium material serves cards of all shapes.
void CardArt::ShowPremiumMaterial(const Asset<Material>& material, const LoadOptions& options) {
    if (!material || !_originalMaterial)
        return;
    ReplaceMaterial(_face.CardBaseMeshRenderer, material, {BrightnessParameter_, "_OneSided"});
    Asset<Material> front = GetMaterialReference(_face.CardBaseMeshRenderer);
    front->SetOrder(_originalMaterial->Order());
    for (const char* texture : {"_MainTex", "_MaskTexture"})
        front->SetTexture(texture, _originalMaterial->Texture(texture));
    // Until the caller ends the spinner, only cards without such a material stay dark.
    if (!options.AutoStopLoadingSpinner)
        front->SetFloat(BrightnessParameter_, _face.Light());
    _face.HandleFrontReplaced();
}

void CardArt::ShowPicture(const Card& card, const Asset<Sprite>& picture) {
    _lacksPicture = !picture;
    const Ref<MeshRenderer>& front = _face.CardBaseMeshRenderer;
    // Black takes the place of a missing picture, so that the one of an earlier card does not stay
    // visible.
    SetMaterialTexture(front, "_CardImage", picture ? picture->Texture() : Texture::Black());
    SetMaterialFloat(front, "_CardImageScale", card.ImageScale);
    SetMaterialFloat(front, "_CardImageAdjustHorizontally", card.ImageOffsetX);
    SetMaterialFloat(front, "_CardImageAdjustVertical", card.ImageOffsetY);
}

void CardArt::DisposeAssets() {
    // Comes first, so that a load still under way cannot put its material or picture on the face
    // after the clean-up.
    StopLoadRoutines();
    _lacksPicture = false;
    _brightnessFade.Stop();
    if (const Ref<SpriteRenderer>& spinner = _face.LoadingSpinner) {
        Tween::StopAll(*spinner);
        // Left transparent, so that the next fade-in starts from nothing.
        spinner->SetColour(Colour::White.WithAlpha(0));
        spinner->Object().SetActive(false);
    }
    if (_originalMaterial && _face.CardBaseMeshRenderer) {
        SetMaterialReference(_face.CardBaseMeshRenderer, _originalMaterial);
        // The original material may have carried this card's picture itself, when no premium
        // material replaced it.
        _originalMaterial->SetTexture("_CardImage", Texture::Black());
        _originalMaterial->SetFloat(BrightnessParameter_, _face.Light());
    }
    if (Ref<CardAssetManager> assets = CardAssetManager::Instance()) {
        assets->CardImageManager->UnloadAsset(_cardAssetReceipt);
        assets->CardPremiumMaterialManager->UnloadAsset(_premiumMaterialAssetReceipt);
    }
    // The class's own Instance would make one.
    if (Ref<AudioAssetManager> sounds = Singleton<AudioAssetManager>::Instance())
        sounds->CardAudioManager->UnloadAsset(_audioAssetReceipt);
}

// Darkens the front at once but brightens it gradually. Both directions stop the running tweens
// first, so quick changes do not work against each other.
void CardArt::SetLoadingSpinnerActive(bool active) {
    constexpr float FadeSeconds = 0.2f, SecondsBeforeSpinner = 0.1f;
    _brightnessFade.Stop();
    Asset<Material> front = GetMaterialReference(_face.CardBaseMeshRenderer);
    if (front && active)
        front->SetFloat(BrightnessParameter_, 0);
    else if (front && front->Float(BrightnessParameter_) < _face.Light())
        _brightnessFade = Tween::MaterialFloat(front, BrightnessParameter_, _face.Light(),
                                               {.Seconds = FadeSeconds, .Curve = Curve::EaseOut});
    const Ref<SpriteRenderer>& spinner = _face.LoadingSpinner;
    if (!spinner)
        return;
    Tween::StopAll(*spinner);
    // Captures by value, as the tween calls it after this function has returned.
    auto switchSpinner = [spinner, active] { spinner->Object().SetActive(active); };
    if (active) {
        // The delay spares short loads the spinner: one that ends after 0.05 s stops this tween
        // before its 0.1 s have passed.
        Tween::Colour(
            *spinner, Colour::White,
            {.Seconds = FadeSeconds, .Delay = SecondsBeforeSpinner, .Curve = Curve::EaseIn, .OnBegin = switchSpinner});
    } else if (spinner->Object().IsActiveSelf()) {
        // The object is switched off at the end of the fade, not before, or the fade would not be
        // seen.
        Tween::Colour(*spinner, Colour::White.WithAlpha(0),
                      {.Seconds = FadeSeconds, .Curve = Curve::EaseOut, .OnEnd = switchSpinner});
    }
}

// During a load the front is meant to stay dark. The new light is not lost, because the end of the
// spinner fades to the light of that moment.
void CardArt::HandleLightChanged() {
    if (IsLoading())
        return;
    _brightnessFade.Stop();
    SetMaterialFloat(_face.CardBaseMeshRenderer, BrightnessParameter_, _face.Light());
}

// --- The back ---

void CardArt::SetCardBackData(const Ptr<CardBackData>& data) {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    // Asking again for the back already shown or under way does nothing.
    if (!data || !_face.CardBackMeshRenderer || !assets || data->VisualAsset == _cardBackPath)
        return;
    ReleaseCardBack();
    // Set before the load begins, because the callback compares its own path with this one.
    _cardBackPath = data->VisualAsset;
    _cardBackReceipt = assets->CardBackManager->LoadCardback(
        data->VisualAsset, [this, face = Ref(&_face), path = _cardBackPath](auto, const Asset<Material>& back) {
            // A later request may have changed the path meanwhile, and then this back is out of
            // date. The face is tested first, since the path is a member.
            if (!face || path != _cardBackPath)
                return;
            if (back)
                ReplaceMaterial(face->CardBackMeshRenderer, back, {"_OneSided", "_Desaturation"});
            else
                // The face's next card asks for it again.
                _cardBackPath.clear();
        });
}

void CardArt::ReleaseCardBack() {
    if (Ref<CardAssetManager> assets = CardAssetManager::Instance())
        assets->CardBackManager->UnloadAsset(_cardBackReceipt);
}
