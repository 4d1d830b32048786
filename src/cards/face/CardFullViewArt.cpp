// The picture, the premium finish and the back of a card's face.
#include "assets/CardAssetManager.h"
#include "audio/AudioAssetManager.h"
#include "cards/effects/MasterMaterialUtils.h"
#include "cards/face/CardFullView.h"

namespace {

using namespace MasterMaterialUtils;

// SetLight in CardFullViewColours.cpp writes the same property on the parts under the stats
// animator; EndFades puts _light into it on the original material.
constexpr char BrightnessParameter_[] = "_Brightness";
// Goes from 0, where the picture is hidden, to 1, where it is fully shown. SetLoadingSpinnerActive
// moves it.
constexpr char PictureShown[] = "_CardImageShown";

}  // namespace

// Callers ask for the material when they need it and do not keep it, because ShowPremiumMaterial
// exchanges it. The result can be empty, so it is checked before use.
Asset<Material> CardFullView::FrontMaterial() const {
    return GetMaterialReference(CardBaseMeshRenderer);
}

// What every material that comes onto the front must know.
void CardFullView::ApplyLayoutToFront() {
    Asset<Material> front = FrontMaterial();
    if (!front)
        return;
    const CardVisualLayoutStyle* style = LayoutStyle();
    front->SetKeyword("INNER_BORDER_ON", style && style->ShowInnerBorder);
    front->SetKeyword("LONG_DESCRIPTION_ON", _hasLongDescription && LayoutHas(CardVisualElement::LongDescription));
    front->SetFloat("_Desaturation", _isFrontGreyscale);
    if (const CardArrangement* arrangement = Arrangement()) {
        // The wide area is meant for cards that show no power, and a default Vector4 marks an
        // arrangement that has none. Without an arrangement the area in the material stays as it
        // was.
        const bool isWide = !_showsPower && arrangement->WidePictureArea != Vector4();
        front->SetVector("_CardImageArea", isWide ? arrangement->WidePictureArea : arrangement->PictureArea);
    }
}

// Runs over several frames: it sets the layout, asks the managers for the assets, waits until they
// are there and then puts them on the front. The receipts are kept in members because
// DisposeAssets hands them back later. With LoadSynchronously, or without a card or a manager,
// nothing is requested and only the layout, the spinner and the text size are dealt with.
Routine CardFullView::LoadCardAssets(Ptr<Card> card, bool isPremium, bool preloadAudio, LoadOptions options) {
    ApplyLayoutToFront();
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    if (card && assets && !options.LoadSynchronously) {
        _cardAssetReceipt = assets->CardImageManager->LoadCardAssets(*card);
        if (isPremium)
            _premiumMaterialAssetReceipt = assets->CardPremiumMaterialManager->LoadCardAssets(*card);
        if (preloadAudio)
            _audioAssetReceipt = AudioAssetManager::Instance()->CardAudioManager->LoadAudio(card);
        // The manager can go away while this waits. That counts as loaded, so that the loop below
        // ends, and the check after the loop then leaves before the manager is used.
        auto isLoaded = [&] {
            return !assets || (assets->CardImageManager->IsFinishedLoading(_cardAssetReceipt) &&
                               assets->CardPremiumMaterialManager->IsFinishedLoading(_premiumMaterialAssetReceipt));
        };
        // Turning the spinner on also hides the picture, so it is done just when there is
        // something to wait for. Assets that are ready at once appear without a flicker.
        if (!isLoaded())
            SetLoadingSpinnerActive(true);
        while (!isLoaded())
            co_await NextFrame();
        if (!assets)
            co_return;
        // The premium material has to come first: it replaces the front, and of the textures just
        // _MainTex and _MaskTexture are carried over. A picture set before that would be lost with
        // the old material.
        ShowPremiumMaterial(assets->CardPremiumMaterialManager->GetCardPremiumMaterial(_premiumMaterialAssetReceipt));
        ShowPicture(*card, assets->CardImageManager->GetCardSprite(_cardAssetReceipt));
    }
    // Without this option the caller must stop the spinner, and a picture hidden during the wait
    // stays hidden until then.
    if (options.AutoStopLoadingSpinner)
        SetLoadingSpinnerActive(false);
    if (options.LoadSynchronously)
        UpdateDescriptionTextSize(true);
}

// The frame stays that of the template, so that one premium material serves cards of all shapes.
void CardFullView::ShowPremiumMaterial(const Asset<Material>& material) {
    if (!material || !_originalMaterial)
        return;
    SetMaterialReference(CardBaseMeshRenderer, material);
    // Fetched after the exchange, so that the values below go to the new material and not to the
    // one it replaced.
    Asset<Material> front = FrontMaterial();
    front->SetOrder(_originalMaterial->Order());
    for (const char* texture : {"_MainTex", "_MaskTexture"})
        front->SetTexture(texture, _originalMaterial->Texture(texture));
    // If loading has set the picture's visibility to 0 on the original, the premium material
    // starts at 0 too and is faded in when the spinner stops.
    for (const char* value : {BrightnessParameter_, PictureShown, "_OneSided"})
        front->SetFloat(value, _originalMaterial->Float(value));
    // The new material has neither the keywords, the greyscale and the picture area of this layout
    // nor the card's colours, so both are written again.
    ApplyLayoutToFront();
    UpdateCardColor();
}

void CardFullView::ShowPicture(const Card& card, const Asset<Sprite>& picture) {
    // Black stands in for a missing picture, so that the picture of the card before does not
    // remain.
    SetMaterialTexture(CardBaseMeshRenderer, "_CardImage", picture ? picture->Texture() : Texture::Black());
    SetMaterialFloat(CardBaseMeshRenderer, "_CardImageScale", card.ImageScale);
    SetMaterialFloat(CardBaseMeshRenderer, "_CardImageAdjustHorizontally", card.ImageOffsetX);
    SetMaterialFloat(CardBaseMeshRenderer, "_CardImageAdjustVertical", card.ImageOffsetY);
}

// The order matters: the fades are stopped while their material is still in use, then the renderer
// gets its original material back, and after that the assets are unloaded. Unloading first would
// leave the renderer with a premium material that has already been given up.
void CardFullView::DisposeAssets() {
    EndFades();
    if (_originalMaterial && CardBaseMeshRenderer)
        CardBaseMeshRenderer->SetOwnMaterial(_originalMaterial);
    if (Ref<CardAssetManager> assets = CardAssetManager::Instance()) {
        assets->CardImageManager->UnloadAsset(_cardAssetReceipt);
        assets->CardPremiumMaterialManager->UnloadAsset(_premiumMaterialAssetReceipt);
    }
    if (Ref<AudioAssetManager> sounds = Singleton<AudioAssetManager>::Instance())
        sounds->CardAudioManager->UnloadAsset(_audioAssetReceipt);
}

// --- While it loads ---

void CardFullView::SetLoadingSpinnerActive(bool active) {
    constexpr float PictureSeconds = 0.15f, SpinnerSeconds = 0.2f, Patience = 1;
    // A fade still running would go on raising the value that is set to 0 below.
    _pictureFade.Stop();
    Asset<Material> front = FrontMaterial();
    if (front && active)
        front->SetFloat(PictureShown, 0);
    else if (front && front->HasProperty(PictureShown) && front->Float(PictureShown) < 1)
        _pictureFade =
            Tween::MaterialFloat(front, PictureShown, 1, {.Seconds = PictureSeconds, .Curve = Curve::EaseOut});
    if (!LoadingSpinner)
        return;
    // This also cancels a start that is still in its delay; otherwise the spinner could appear
    // after loading has ended.
    Tween::StopAll(*LoadingSpinner);
    // Captured by value, because the tween calls it after this method has returned.
    auto turn = [spinner = LoadingSpinner, active] { spinner->Object().SetActive(active); };
    // The spinner's object is switched on when the tween begins, after the delay of 1 second, and
    // is fully white 0.2 seconds later. Loading that takes 0.6 seconds therefore shows no spinner,
    // and the branch below finds it inactive and has nothing to fade.
    if (active) {
        Tween::Colour(*LoadingSpinner, Colour::White,
                      {.Seconds = SpinnerSeconds, .Delay = Patience, .Curve = Curve::EaseIn, .OnBegin = turn});
    } else if (LoadingSpinner->Object().IsActiveSelf()) {
        Tween::Colour(*LoadingSpinner, Colour::White.WithAlpha(0),
                      {.Seconds = SpinnerSeconds, .Curve = Curve::EaseOut, .OnEnd = turn});
    }
}

// Jumps to the end of all fades without playing them. The values go to the original material and
// not to the current front, since that is the one DisposeAssets puts back.
void CardFullView::EndFades() {
    _pictureFade.Stop();
    if (_originalMaterial) {
        _originalMaterial->SetFloat(BrightnessParameter_, _light);
        _originalMaterial->SetFloat(PictureShown, 1);
    }
    if (!LoadingSpinner)
        return;
    Tween::StopAll(*LoadingSpinner);
    // Transparent as well as inactive, so that the next start fades in from nothing.
    LoadingSpinner->SetColour(Colour::White.WithAlpha(0));
    LoadingSpinner->Object().SetActive(false);
}

// --- The back ---

void CardFullView::SetCardBackData(const Ptr<CardBackData>& data) {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    // Asking again for the back that was requested last does nothing, so repeated calls do not
    // load it anew.
    if (!data || !CardBackMeshRenderer || !assets || data->VisualAsset == _cardBackPath)
        return;
    // The old receipt must be handed back before the load below overwrites it.
    ReleaseCardBack();
    _cardBackPath = data->VisualAsset;
    _cardBackReceipt = assets->CardBackManager->LoadCardback(
        _cardBackPath, [face = Ref(this), path = _cardBackPath](auto, const Asset<Material>& back) {
            // The answer can come late. If back A is requested and then back B, the answer for A
            // finds the path of B and is dropped; so is one that comes after the face is gone or
            // that brings no material.
            if (!face || face->_cardBackPath != path || !back)
                return;
            SetMaterialReference(face->CardBackMeshRenderer, back);
            // These values belong to the material, so they can be set only after the new one is on
            // the renderer.
            SetMaterialFloat(face->CardBackMeshRenderer, "_OneSided", 1);
            face->ToggleBackGreyscale(face->_isCardbackGreyscale);
        });
}

void CardFullView::ReleaseCardBack() {
    if (Ref<CardAssetManager> assets = CardAssetManager::Instance())
        assets->CardBackManager->UnloadAsset(_cardBackReceipt);
}
