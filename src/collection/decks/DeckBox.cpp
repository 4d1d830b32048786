/*
 * Swaps a shut and an open picture as the toggle of the deck's tile changes, with a short movement
 * on opening.
 */
#include "collection/decks/DeckBox.h"

#include <algorithm>

#include "collection/decks/DeckTile.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"

DESCRIBE(DeckBox::Look, Attribute, Shut, Open);
DESCRIBE(DeckBox, _shut, _open, _looks);

void DeckBox::Created() {
    // Asks the toggle itself: the last chosen one is switched on again while it tells that it is off.
    Toggle& toggle = *GetComponent<DeckTile>()->DeckTileToggle;
    toggle.OnValueChanged.Add(this, [this, &toggle](bool) { HandleChosen(toggle.IsOn()); });
}

void DeckBox::Show(CardSubtype attribute, bool isLocked) {
    constexpr Colour InTheDark{0.45f, 0.42f, 0.4f};
    auto look = std::ranges::find(_looks, attribute, &Look::Attribute);
    // An attribute without a look takes the last entry, so _looks needs at least one.
    if (look == _looks.end())
        --look;
    _shut->SetSprite(look->Shut);
    _open->SetSprite(look->Open);
    _shut->SetColour(isLocked ? InTheDark : Colour(1, 1, 1, 1));
}

void DeckBox::HandleChosen(bool isChosen) {
    constexpr float SecondsToComeForward = 0.1f, Nearer = 1.04f;
    const float scale = isChosen ? Nearer : 1;
    Tween::Scale(Transform(), {scale, scale, 1}, {.Seconds = SecondsToComeForward});
    // Without this, a box shut within the first 0.1 s would still be opened by the routine that
    // waits.
    _opening.Stop();
    // A box that isn't active swaps its pictures at once instead.
    if (isChosen && IsActiveAndEnabled()) {
        _opening = StartRoutine(Open());
        return;
    }
    _open->Object().SetActive(isChosen);
    _shut->Object().SetActive(!isChosen);
}

Routine DeckBox::Open() {
    constexpr float SecondsShut = 0.1f, SecondsToOpen = 0.15f, HeightAtFirst = 0.75f;
    co_await WaitSeconds(SecondsShut);
    _shut->Object().SetActive(false);
    _open->Object().SetActive(true);
    // The open picture starts at three quarters of its height and stretches to the full one.
    _open->Transform().SetLocalScale({1, HeightAtFirst, 1});
    Tween::Scale(_open->Transform(), {1, 1, 1}, {.Seconds = SecondsToOpen, .Curve = Curve::EaseOut});
}
