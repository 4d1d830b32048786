/*
 * Shows a deck of the player or a preset on a tile, and loads the art for it. Both forms of
 * SetData set the id, name, attributes, marks, art and tooltip anew, so a tile can be filled again
 * without keeping anything of its former deck. Presses, toggles and submits are passed on as
 * events with the id or the tile itself. The art is requested by path and appears later, which is
 * why the image component keeps track of the path and of whether its loading is done.
 */
#include "collection/decks/DeckTile.h"

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckBox.h"
#include "collection/decks/DeckLooks.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "ui/controls/QuorrinButton.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(DeckArtImage) {}
DESCRIBE(DeckTile, BackgroundImage, UnlockTooltipTrigger, InvalidIcon, LockedIcon, DeckNameText, DeckTileButton,
         DeckTileToggle, AttributeImages);

static void ShowArt(Image& image, const Asset<Sprite>& art) {
    image.SetSprite(art ? art : UIResourceManager::Instance()->invalidImageSprite);
    image.SetEnabled(true);
}

void DeckArtImage::Show(const std::string& path) {
    // The same picture is not requested twice, whether it is shown already or still on its way.
    if (path == _path && !path.empty())
        return;
    _path = path;
    // An empty path needs no loading, so the call of Load at the end does nothing for it.
    _isLoaded = path.empty();
    // Ends the request for the former path, whose picture could otherwise arrive late and replace
    // the new one.
    StopAllRoutines();
    if (path.empty())
        ShowArt(*GetComponent<Image>(), nullptr);
    // An image without a sprite is a white area.
    if (!GetComponent<Image>()->Sprite())
        GetComponent<Image>()->SetEnabled(false);
    Load();
}

// Called both by Show and when the object is enabled. A path that was set on an inactive object
// waits here until the object becomes active.
void DeckArtImage::Load() {
    if (_isLoaded || !Object().IsActive())
        return;
    // A failed request counts as loaded too, so enabling the object again does not repeat it; only
    // another call of Show does.
    StartRoutine(UIResourceManager::RequestImageSprite(_path, [this](const Asset<Sprite>& sprite) {
        _isLoaded = true;
        // Forgets the path, so that the next showing tries to load the picture again.
        if (!sprite)
            _path.clear();
        ShowArt(*GetComponent<Image>(), sprite);
    }));
}

// The preset's attributes, in the order in which its cards bring them; neutral only where there is no other.
static std::vector<CardSubtype> ColorsOf(const DeckInfo& preset) {
    const GameManager& game = GameManager::Instance();
    std::vector<CardSubtype> colors;
    for (const DeckInfo::CardInfo& line : preset.Cards) {
        // A line of the preset names its card by id, or by type name where the id is 0.
        Ptr<Card> card = line.Id != 0 ? game.GetCard(line.Id) : game.GetCard(line.TypeName);
        if (!card) {
            Log::Warning(
                Format("DeckTile.SetData() deckInfo:{0}, cardInfo:({1}/{2}) failed to find card from game config",
                       preset.TypeNameHash, line.Id, line.TypeName));
            continue;
        }
        // A card may have several attributes. They are added in the order of this list, and each
        // colour only once.
        for (ColorSubType attribute : UIDeckUtils::AllAttributes) {
            CardSubtype color = UIDeckUtils::GetQUVRAColorSubtypeFromInventorySubtype(attribute);
            if (card->HasSubtype(color) && std::ranges::count(colors, color) == 0)
                colors.push_back(color);
        }
    }
    // Neutral beside one other colour leaves just that colour, while neutral alone stays.
    if (colors.size() > 1)
        std::erase(colors, CardSubtype::Neutral);
    return colors;
}

void DeckTile::Created() {
    // Reads the id at the time of the press, so the listener need not be renewed when the tile
    // gets another deck.
    DeckTileButton->OnClick.Add(this, [this] { OnDeckTileButtonPressedCallback(_deckId); });
    DeckTileToggle->OnValueChanged.Add(this, [this](bool isOn) { OnDeckToggleChanged(*this, isOn); });
    DeckTileToggle->GetComponent<SelectEventTrigger>()->Handler = [this](UiEvent& event) {
        // A press selects the toggle and then clicks it, which would switch it off again.
        if (!Selection::IsByKeyboard())
            return;
        event.Use();
        SetToggleIsOn(true);
    };
    DeckTileToggle->GetComponent<SubmitEventTrigger>()->Handler = [this](UiEvent& event) {
        event.Use();
        OnDeckTileSubmitTriggerd();
    };
}

void DeckTile::SetData(InventoryDeck& deck, bool disableInvalid) {
    _deckId = deck.id;
    SetDeckName(deck.DisplayName());
    const std::vector<ColorSubType> colors = UIDeckUtils::ColorsOf(deck);
    UIDeckUtils::UpdateDeckAttributeImages(colors, AttributeImages, false);
    // At most one mark is shown: a locked deck is not marked as invalid as well.
    ShowMarks(deck.isLocked, !deck.isLocked && !deck.isValid);
    // A tile without both icons takes presses for any deck. With them, a locked deck takes none,
    // and an invalid one only if disableInvalid is false. RemoveMarks therefore has to come before
    // SetData to have this effect.
    bool hasMarks = InvalidIcon && LockedIcon;
    SetInteractable(!hasMarks || (!deck.isLocked && (deck.isValid || !disableInvalid)));
    UpdateDeckArt(deck.artTypeHash);
    if (auto box = GetComponent<DeckBox>())
        box->Show(colors.empty() ? CardSubtype::Neutral
                                 : UIDeckUtils::GetQUVRAColorSubtypeFromInventorySubtype(colors.front()),
                  deck.isLocked);
    // Only a locked deck has a tooltip here, which tells how to unlock it. For others the empty
    // key removes what an earlier deck may have left.
    Ptr<DeckInfo> preset = deck.isLocked ? UIDeckUtils::FindDeckInfo(deck.deckTypeHash) : nullptr;
    UpdateTooltipTrigger(preset ? preset->UnlockLocKey : "");
}

void DeckTile::SetData(const DeckInfo& preset) {
    _deckId = preset.TypeNameHash;
    SetDeckName(Localized(preset.DisplayNameLocKey.empty() ? preset.DisplayName : preset.DisplayNameLocKey));
    const std::vector<CardSubtype> colors = ColorsOf(preset);
    SetAttributeColors(colors);
    // Boxes have the colour of the deck's first attribute in the usual order, as on the shelf of the player's own
    // decks.
    if (auto box = GetComponent<DeckBox>())
        box->Show(colors.empty() ? CardSubtype::Neutral : std::ranges::min(colors), false);
    ShowMarks(false, false);
    SetInteractable(true);
    UpdateDeckArt(preset.ArtTypeHash);
    UpdateTooltipTrigger(preset.DescriptionLocKey);
}

void DeckTile::SetAttributeColors(const std::vector<CardSubtype>& colors) {
    if (AttributeImages.size() < 3)
        return Log::Error("There should be at least 3 attribute images in the DeckTile");
    // With two colours and three images the third image is hidden. Colours beyond the number of
    // images are not shown.
    for (size_t i = 0; i < AttributeImages.size(); i++) {
        AttributeImages[i]->Object().SetActive(i < colors.size());
        if (i < colors.size()) {
            AttributeImages[i]->SetSprite(UIResourceManager::Instance()->GetAttributeIcon(
                colors[i], UIResourceManager::AttributeIconSize::Small));
        }
    }
}

void DeckTile::ShowMarks(bool isLocked, bool isInvalid) {
    if (!InvalidIcon || !LockedIcon)
        return;
    LockedIcon->SetActive(isLocked);
    InvalidIcon->SetActive(isInvalid);
}

void DeckTile::RemoveMarks() {
    SceneObject::Destroy(InvalidIcon);
    SceneObject::Destroy(LockedIcon);
}

void DeckTile::UpdateDeckArt(int32_t artTypeHash) {
    Ptr<DeckArtData> art = UIDeckUtils::FindDeckArt(artTypeHash);
    if (!art)
        Log::Warning(Format("DeckTile failed to find DeckArtData from deck artTypeHash: {0}", artTypeHash));
    SetDeckImage(art ? art->CroppedImagePath : "");
}

void DeckTile::UpdateTooltipTrigger(const std::string& key) {
    // No key gives an empty list, not a list with an empty key in it.
    UnlockTooltipTrigger->SetLocKeys(key.empty() ? std::vector<std::string>() : std::vector{key});
}

void DeckTile::SetInteractable(bool isInteractable) {
    // Only one of the two controls may be visible, but both are kept in the same state, so it does
    // not matter which one the tile uses.
    for (Selectable* control : std::initializer_list<Selectable*>{DeckTileButton.Get(), DeckTileToggle.Get()}) {
        control->SetInteractable(isInteractable);
        control->GetComponent<QuorrinButton>()->SetEnabled(isInteractable);
    }
}

// Works through a canvas group, which is added at the first call, and leaves the interactable
// state that SetData sets as it is.
void DeckTile::SetPressable(bool isPressable) {
    for (SceneObject* control : {&DeckTileButton->Object(), &DeckTileToggle->Object()}) {
        Ref<CanvasGroup> group = control->GetComponent<CanvasGroup>();
        if (!group)
            group = control->AddComponent<CanvasGroup>();
        group->SetPausing(!isPressable);
        group->SetBlocksPointer(isPressable);
    }
}

void DeckTile::AddDeckToggleChangedCallback(std::function<void(DeckTile&, bool)> callback) {
    OnDeckToggleChanged.Add(std::move(callback));
    // The button and the toggle take turns on the same tile. Nothing here turns it back into a
    // button.
    DeckTileButton->Object().SetActive(false);
    DeckTileToggle->Object().SetActive(true);
}
