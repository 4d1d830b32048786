/*
 * Declares a component that puts the result of a deck copy into a caller's popup window; one Show
 * call brings all the data it needs.
 */
#pragma once

#include "collection/decks/DeckTile.h"

class LocalizeScrivenTelvo;
class UIPopupWindow;

// Tells what came of copying a deck.
class CopyDeckPopupController : public Component {
    DESCRIBED(CopyDeckPopupController, Component)

public:
    void Show(bool copySuccess, const Ptr<InventoryDeck>& copiedDeck, const std::string& newDeckName,
              UIPopupWindow& popupWindow);

private:
    Ref<DeckTile> _copiedDeckTile;
    Ref<LocalizeScrivenTelvo> _resultMsg;
    Ref<Label> _newDeckName;
};
