#pragma once

#include "engine/SceneObject.h"
#include "services/features/collection/InventoryDeck.h"

class DeckMagicaCostsWidget;
class TextField;
class UIPopupWindow;

// A deck's name, picture, attributes and costs in a dialog. Only tells what the player chose there. In reserve.
class DeckInfoPopupController : public Component {
    DESCRIBED(DeckInfoPopupController, Component)

public:
    void Show(InventoryDeck& deck, UIPopupWindow& popupWindow);

    void AddDeleteDeckPressedCallback(std::function<void(int64_t deckId)> callback) {
        _onDeleteDeckPressedCallback.Add(std::move(callback));
    }
    // Both are told when the player confirms.
    void AddDeckNameChangedCallback(std::function<void(int64_t deckId, const std::string& name)> callback) {
        _onDeckNameChangedCallback.Add(std::move(callback));
    }
    void AddDeckImageChangedCallback(std::function<void(int64_t deckId, int32_t imageId)> callback) {
        _onDeckImageChangedCallback.Add(std::move(callback));
    }

private:
    void Created() override;
    void StepImage(int32_t step);
    void HandleConfirmed();

    Ref<Button> ButtonDeleteDeck;
    Ref<Button> ButtonNextImage;
    Ref<Button> ButtonPrevImage;
    Ref<TextField> DeckNameInput;
    Ref<Image> DeckIconImage;
    Ref<DeckMagicaCostsWidget> MagicaCostsWidget;
    std::vector<Ref<Image>> DeckAttributeImages;

    int64_t _deckId = 0;
    // The id of the card whose picture the deck gets.
    int32_t _pendingDeckImageId = 0;
    Event<int64_t> _onDeleteDeckPressedCallback;
    Event<int64_t, const std::string&> _onDeckNameChangedCallback;
    Event<int64_t, int32_t> _onDeckImageChangedCallback;
};
