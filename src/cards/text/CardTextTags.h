#pragma once

#include <string>

#include "cards/ClientCard.h"
#include "engine/Ref.h"
#include "ui/controls/DynamicTextUtilities.h"

class CardSurroundings;
class ClientPlayerState;

// What the tags of a text can ask about. Each may be none; the definition counts only without a client card.
struct CardTextContext {
    const ::ClientCard* ClientCard = nullptr;
    const ::Card* Card = nullptr;
    // The state of the card's owner.
    const ClientPlayerState* PlayerState = nullptr;
    const CardSurroundings* Surroundings = nullptr;
};

// Tags in square brackets: [var:1,power], [add:1,2], [invade:1], [if:1>0,then,else], [wax:text], [wane:text], [a.key].
// What is malformed is logged and stays as it was written.
namespace DynamicTextUtilities {

std::string ParseStringDynamicTags(const std::string& text, const CardTextContext& context);
std::string ParseStringDynamicTags_FindPlayerStateFromBoardState(const std::string& text, CardTextContext context);
// The card's rules text in the player's language, with the tags still in it.
std::string GetFixedUpCardDescription(const Card& card);
// The card's name in the player's language.
std::string GetCardName(const Card& card);

}  // namespace DynamicTextUtilities
