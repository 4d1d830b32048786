#pragma once

#include <string>

#include "assets/CardBackAssetManager.h"
#include "assets/CardImageAssetManager.h"
#include "assets/CardPremiumMaterialAssetManager.h"
#include "audio/CardAudioAssetManager.h"
#include "engine/motion/Tween.h"

class CardFullView;
struct CardBackData;

// What a card's face loads: its picture, the material of a premium card, its back, and in matches its sounds. All of it
// is shown as soon as it is there, and given back when the face gets another card.
class CardArt {
public:
    struct LoadOptions {
        bool IsPremium = false;
        bool PreloadAudio = false;
        // When false, the caller ends the spinner, to let several cards appear together.
        bool AutoStopLoadingSpinner = true;
    };

    explicit CardArt(CardFullView& face) : _face(face) {}

    // The answered routine ends when the pictures are shown.
    RoutineHandle Load(const Ptr<Card>& card, LoadOptions options);
    bool IsLoading() const { return _loadAssetRoutine.IsRunning(); }
    // It could not be loaded, or the card has none. Stays so when the picture comes later for another face.
    bool LacksPicture() const { return _lacksPicture; }
    void StopLoadRoutines() { _loadAssetRoutine.Stop(); }
    // Gives back all but the card's back, also what is still on its way.
    void DisposeAssets();
    void SetLoadingSpinnerActive(bool active);
    // A card whose picture still loads stays dark until then.
    void HandleLightChanged();

    // Of several backs that are on their way, the last one counts.
    void SetCardBackData(const Ptr<CardBackData>& data);
    void ReleaseCardBack();

private:
    Routine LoadCardAssets(Ptr<Card> card, LoadOptions options);
    void ShowPremiumMaterial(const Asset<Material>& material, const LoadOptions& options);
    void ShowPicture(const Card& card, const Asset<Sprite>& picture);

    CardFullView& _face;
    RoutineHandle _loadAssetRoutine;
    bool _lacksPicture = false;
    // The template's front; none before the first load.
    Asset<Material> _originalMaterial;
    Tween _brightnessFade;
    CardImageAssetManager::Receipt _cardAssetReceipt;
    CardPremiumMaterialAssetManager::Receipt _premiumMaterialAssetReceipt;
    CardAudioAssetManager::Receipt _audioAssetReceipt;
    CardBackAssetManager::Receipt _cardBackReceipt;
    std::string _cardBackPath;
};
