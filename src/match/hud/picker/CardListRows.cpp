/*
 * Turns a list of cards into the sorted rows that the picker shows. Each listable card either
 * starts a row or raises the count of one that looks the same, and sorting follows once the
 * folding is done. RowFor settles whether a card may be picked, and that result both keeps rows
 * apart and orders them. Nothing is kept between calls.
 */
#include "match/hud/picker/CardListRows.h"

#include "base/StableSort.h"
#include "base/Text.h"
#include "cards/ClientCard.h"
#include "cards/text/CardTextTags.h"
#include "config/cards/DoubleCards.h"
#include "ui/localisation/LocalizationManager.h"

using Row = CardListPicker::CardItemData;

namespace {

constexpr const char* ImbuedNameColour = "#FFDD77";

bool LookTheSame(const ClientCard& a, const ClientCard& b) {
    if (a.CardId != b.CardId || a.Silenced != b.Silenced || a.Premium != b.Premium)
        return false;
    // Presence is compared besides the value, so a card with an attribute at 0 and one without it
    // stay apart. A copy whose cost has changed from 5 to 4 gets a row of its own.
    for (int32_t i = 0; i < static_cast<int32_t>(AttributeType::CountOf); i++) {
        auto type = static_cast<AttributeType>(i);
        if (a.HasAttribute(type) != b.HasAttribute(type) || a.GetAttributeValue(type) != b.GetAttributeValue(type))
            return false;
    }
    return true;
}

Row RowFor(const Ptr<ClientCard>& card, const CardListPicker::Options& options) {
    Row row{.ClientCard = card};
    if (const auto& ids = options.UsableCardIds) {
        // With the ids 12, 40 and 7, the card with net uid 40 gets index 1.
        if (auto found = std::ranges::find(*ids, card->NetUid.Id); found != ids->end())
            row.OriginalIndex = static_cast<int32_t>(found - ids->begin());
    }
    // In a list that is only looked through, all rows are usable although their index stays -1.
    row.Usable = !options.IsSelectable() || row.OriginalIndex >= 0;
    return row;
}

// A double card goes by its first half.
auto SortKeyOf(const Row& row) {
    const ClientCard& card = *row.ClientCard;
    std::vector<Ptr<Card>> halves = DoubleCards::HalvesOf(*card.BaseCard);
    int32_t cost = halves.empty() ? card.GetAttributeValue(AttributeType::ManaCost)
                                  : halves[0]->GetIntegerAttribute(AttributeType::ManaCost);
    // False sorts before true, so a usable card of cost 7 stands ahead of an unusable one of cost
    // 1. The name decides only when both usability and cost are equal.
    return std::pair(std::pair(!row.Usable, cost),
                     DynamicTextUtilities::GetCardName(halves.empty() ? *card.BaseCard : *halves[0]));
}

}  // namespace

std::vector<Row> CardListRows::Build(const std::vector<Ptr<ClientCard>>& cards,
                                     const CardListPicker::Options& options) {
    std::vector<Row> rows;
    for (const Ptr<ClientCard>& card : cards) {
        // SortKeyOf dereferences BaseCard, so cards without one must be dropped here.
        if (!card || !card->BaseCard || card->HasCardSubtype(CardSubtype::Avatar))
            continue;
        Row added = RowFor(card, options);
        // A copy that may be picked must not vanish in the row of one that may not.
        auto row = std::ranges::find_if(rows, [&](const Row& known) {
            return options.Collapse && known.Usable == added.Usable && LookTheSame(*known.ClientCard, *card);
        });
        // Inserting at the end appends, and the returned iterator stays valid where the old one
        // may not after the vector grows. The colour below is written through it.
        if (row == rows.end())
            row = rows.insert(row, added);
        else
            row->Count++;
        // Also runs for a folded copy, so one imbued copy colours the whole row.
        if (card->HasCardSubtype(CardSubtype::Imbued))
            row->OverrideNameColorHex = ImbuedNameColour;
    }
    // Rows with equal keys keep the order in which their cards came.
    StableSort(rows, [language = LocalizationManager::CurrentLanguageCode()](const Row& a, const Row& b) {
        const auto [place, name] = SortKeyOf(a);
        const auto [otherPlace, otherName] = SortKeyOf(b);
        return place != otherPlace ? place < otherPlace : Text::Compare(name, otherName, language) < 0;
    });
    return rows;
}
