#pragma once

#include "config/cards/CardSubtype.h"
#include "config/cards/DeckInfo.h"
#include "engine/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "services/features/collection/InventoryDeck.h"

class TooltipTrigger;

// Shows a picture by its path in the image on its object, as soon as that is active and the picture is loaded.
class DeckArtImage : public Component {
    DESCRIBED(DeckArtImage, Component)

public:
    // An empty path shows the picture for what is missing.
    void Show(const std::string& path);

private:
    void Enabled() override { Load(); }
    void Load();

    std::string _path;
    bool _isLoaded = true;
};

// One deck: its art, name and attributes. It is pressed as a button, or chosen as a toggle. Its template, `UIDeckTile`,
// takes any size.
class DeckTile : public Component {
    DESCRIBED(DeckTile, Component)

public:
    Ref<Button> DeckTileButton;
    Ref<Toggle> DeckTileToggle;

    // With `disableInvalid` a deck that may not be played takes no press.
    void SetData(InventoryDeck& deck, bool disableInvalid = false);
    void SetData(const DeckInfo& preset);
    // A preset has the hash of its name.
    int64_t GetDeckId() const { return _deckId; }

    void SetDeckName(const std::string& name) { DeckNameText->SetText(name); }
    void SetDeckImage(const std::string& imageName) { BackgroundImage->Show(imageName); }
    void SetAttributeColors(const std::vector<CardSubtype>& colors);
    // For good: the tile never says that its deck is invalid or locked.
    void RemoveMarks();
    // A tile that only shows its deck takes no press, but is as bright as others.
    void SetPressable(bool isPressable);
    void SetToggleIsOn(bool isOn) { DeckTileToggle->SetOn(isOn); }
    void SetToggleGroup(Ref<ToggleGroup> group) { DeckTileToggle->SetGroup(group); }

    void AddDeckButtonPressedCallback(std::function<void(int64_t deckId)> callback) {
        OnDeckTileButtonPressedCallback.Add(std::move(callback));
    }
    // Makes the tile a toggle.
    void AddDeckToggleChangedCallback(std::function<void(DeckTile& tile, bool isOn)> callback);
    void AddDeckSubmitTriggeredCallback(std::function<void()> callback) {
        OnDeckTileSubmitTriggerd.Add(std::move(callback));
    }

private:
    void Created() override;
    void SetInteractable(bool isInteractable);
    void ShowMarks(bool isLocked, bool isInvalid);
    void UpdateDeckArt(int32_t artTypeHash);
    void UpdateTooltipTrigger(const std::string& key);

    Ref<DeckArtImage> BackgroundImage;
    Ref<TooltipTrigger> UnlockTooltipTrigger;
    Ref<SceneObject> InvalidIcon;
    Ref<SceneObject> LockedIcon;
    Ref<Label> DeckNameText;
    std::vector<Ref<Image>> AttributeImages;

    int64_t _deckId = 0;
    Event<int64_t> OnDeckTileButtonPressedCallback;
    Event<DeckTile&, bool> OnDeckToggleChanged;
    Event<> OnDeckTileSubmitTriggerd;
};
