#pragma once

#include <string>
#include <vector>

#include "base/Enum.h"
#include "config/ResourceIds.h"

class CardSurroundings;
class ClientCard;
struct Card;

ENUM(HangerSourceType, int32_t, None, Attribute, MechanicEntries, CardReference, Subtype, HistoryHangers, Enchantment,
     Unique, Permanent, Shout);

// One box beside a card.
struct HangerDisplayData {
    HangerSourceType Source = HangerSourceType::None;
    std::string LocalizedTitle;
    std::string LocalizedDescription;
    // A card whose picture the box shows.
    int32_t ImageCardId = UniqueResourceId::InvalidResourceId_;
    // How many equal enchantments share the box.
    int32_t Multiplier = 1;

    bool operator==(const HangerDisplayData&) const = default;
};

// What there is to explain about a card, in the order in which it is shown.
namespace HangerTexts {

std::vector<HangerDisplayData> ForDefinition(const Card& card);
// `definition` is the card's own, or that of one of its halves. Without surroundings its items are left out.
std::vector<HangerDisplayData> ForCardInMatch(const ClientCard& card, const Card& definition,
                                              const CardSurroundings* surroundings);

}  // namespace HangerTexts
