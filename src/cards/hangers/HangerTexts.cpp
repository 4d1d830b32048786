/*
 * Gathers the boxes that explain a card, either from its definition alone or together with its
 * state in a match. Both entry points fill one Gathering step by step, and the order of those
 * steps is the order of the boxes. Gathering::Add refuses boxes without words and repeated ones,
 * so an earlier step wins over a later one that says the same; items and enchantments go by rules
 * of their own. Silence takes away what the definition mentions, but neither the lasting boxes nor
 * those of enchantments.
 */
#include "cards/hangers/HangerTexts.h"

#include "base/Format.h"
#include "cards/CardSurroundings.h"
#include "cards/text/CardKeywords.h"
#include "cards/text/CardTextTags.h"
#include "config/GameManager.h"
#include "config/cards/CardDefinition.h"
#include "ui/controls/DynamicTextUtilities.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/LocalizationManager.h"

using namespace DynamicTextUtilities;

namespace {

constexpr const char* CreatureTitleKey_ = "subtype.hanger.title";
constexpr const char* UniqueTitleKey_ = "enum.brisel.enums.Keywords.Unique";
constexpr const char* UniqueTextKey_ = "enum.brisel.enums.Keywords.Unique.Description";
constexpr const char* ShoutTitleKey_ = "shout.hanger.level.text";
constexpr const char* HangerStrengthKey_ = "d01a1232f8e029a42af5e1b77bc91e18";
constexpr const char* CreatureHangerKey_ = "c2402908e71f8b2409f32e96b0e26db7";
constexpr const char* CreatureHangerCostKey_ = "0058aeb53972a1d4b95a120b495aa6db";

// How a card that is no creature is told in one sentence.
struct Sentence {
    CardSubtype Kind;
    const char* Key;
    const char* CostKey;

    // The cost is first put into its own phrase, which then becomes the second argument of the
    // sentence.
    std::string With(const std::string& text, const std::string& cost) const {
        return Localized(Key, text, Localized(CostKey, cost));
    }
};

constexpr Sentence ItemSentence{CardSubtype::Item, "028e834aa15764142841f818c526dc6b",
                                "04a69b1189fbffc40967ac7a9a141f07"};
// Searched from the top, so a card with two of these kinds is told as the upper one: an item that
// is also a spell reads as an item.
constexpr Sentence Sentences[] = {
    ItemSentence,
    {CardSubtype::Spell, "055b31142d2f40f40a29942eebc1a11f", "8c46f81c0c6daea488e9f0c4e9b85f6d"},
    {CardSubtype::Support, "9d88a99cca00bc74cbe97a60863ad42d", "6b2c786a3714a6046ad7713e6dfe6b34"},
};

// Empty text stays empty, so that no stray gap appears and the caller can still test the joined
// text for emptiness.
std::string WithSpace(const std::string& text) {
    return text.empty() ? text : text + " ";
}

// Tells a mentioned card by its definition, without any state of a match. A creature gets its own
// sentence, the kinds in the table get theirs, and what is left gets its bare description without
// keywords or cost.
std::string DescribeReferenced(const Card& card) {
    std::string description = ParseStringDynamicTags(GetFixedUpCardDescription(card), {.Card = &card});
    std::string keywords = CardKeywords::GenerateKeywordStringForCard(card, {.TrailingComma = !description.empty()});
    std::string cost = std::to_string(card.GetIntegerAttribute(AttributeType::ManaCost));
    if (card.HasSubtype(CardSubtype::Creature)) {
        std::string text = keywords + WithSpace(description);
        std::string strength = Localized(HangerStrengthKey_, card.GetIntegerAttribute(AttributeType::Attack),
                                         card.GetIntegerAttribute(AttributeType::MaxHealth));
        // The strength ends in a delimiter only if keywords or a description follow it; otherwise
        // a space leads on to the cost.
        strength += text.empty() ? " " : Localized(CardKeywords::KeywordDelimiterKey_);
        return Localized(CreatureHangerKey_, strength, text, Localized(CreatureHangerCostKey_, cost));
    }
    for (const Sentence& sentence : Sentences) {
        if (card.HasSubtype(sentence.Kind))
            return sentence.With((sentence.Kind == CardSubtype::Support ? "" : keywords) + WithSpace(description),
                                 cost);
    }
    return description;
}

// Empty for a card that is no item.
std::string DescribeItem(const ClientCard& item) {
    if (!item.HasCardSubtype(CardSubtype::Item))
        return {};
    std::string description =
        ParseStringDynamicTags(GetFixedUpCardDescription(*item.ShownCard()), {.ClientCard = &item});
    // The keywords get a line of their own above the description. The cost argument joins the
    // subtypes of the base card with the item's current cost, so that a cost of 3 follows the
    // subtype tags as "3".
    return ItemSentence.With(
        CardKeywords::GenerateKeywordStringForClientCard(item, {.TrailingNewLine = true}) + WithSpace(description),
        Format("{0} {1}", SubtypeUtils::GetSubtypeTextTags(item.BaseCard->Subtypes),
               item.GetAttributeValue(AttributeType::ManaCost)));
}

// A set flag counts as 1 and everything else by its number, so that AddKeywords can ask the same
// question, more than 0, of both sorts.
int32_t PrintedValue(const Card& card, AttributeType attribute) {
    return card.GetBoolAttribute(attribute) ? 1 : card.GetIntegerAttribute(attribute);
}

// A keyword may also be listed as a mechanic, or come with an enchantment of the same words.
bool SayTheSame(const HangerDisplayData& a, const HangerDisplayData& b) {
    using enum HangerSourceType;
    // Puts the two sources in the order of their declaration, where Attribute precedes
    // MechanicEntries and Enchantment. One test then covers both orders of arrival.
    auto [first, second] = std::minmax(a.Source, b.Source);
    return a.LocalizedTitle == b.LocalizedTitle && a.LocalizedDescription == b.LocalizedDescription &&
           (first == second || (first == Attribute && (second == MechanicEntries || second == Enchantment)));
}

// The list for one card while it grows. Boxes are appended and never removed, but later steps may
// still change the name in the subtype box and the count of an enchantment.
struct Gathering {
    std::vector<HangerDisplayData> Hangers;

    void Add(HangerDisplayData hanger) {
        if (hanger.LocalizedTitle.empty() || hanger.LocalizedDescription.empty())
            return Log::Error(
                Format("Trying to add a hanger with null title/text keys. Source: {0}, Name: {1}, Text: {2}",
                       hanger.Source, hanger.LocalizedTitle, hanger.LocalizedDescription));
        // Pictures are not compared: of two history notes with the same words but different
        // pictures, only the first gets a box.
        if (std::ranges::none_of(Hangers, [&](const auto& known) { return SayTheSame(known, hanger); }))
            Hangers.push_back(std::move(hanger));
    }

    // Equal enchantments share a box.
    void AddEnchantment(HangerDisplayData hanger) {
        // The picture has to match as well as the words. Equal words from cards 7, 8 and 7 again
        // make two boxes, the first with a Multiplier of 2.
        auto same = std::ranges::find_if(Hangers, [&](const HangerDisplayData& known) {
            return known.LocalizedTitle == hanger.LocalizedTitle &&
                   known.LocalizedDescription == hanger.LocalizedDescription && known.ImageCardId == hanger.ImageCardId;
        });
        if (same == Hangers.end())
            Hangers.push_back(std::move(hanger));
        else
            same->Multiplier++;
    }

    // All subtypes of a creature share one box, which names the last of them.
    void AddCreatureSubtype(CardSubtype subtype) {
        if (!SubtypeUtils::IsCreatureSubtype(subtype))
            return;
        std::string name = CardKeywords::GetLocalizedCardSubtypeValue(subtype);
        // The box is found by its source and changed in place, so a subtype from an enchantment
        // renames it without moving it down the column.
        auto box = std::ranges::find(Hangers, HangerSourceType::Subtype, &HangerDisplayData::Source);
        if (box == Hangers.end())
            Add({HangerSourceType::Subtype, Localized(CreatureTitleKey_), name});
        else
            box->LocalizedDescription = name;
    }

    // The first subtype is printed on the card.
    void AddExtraSubtypes(const Card& card) {
        Ptr<CardDefinition> kind = GameManager::Instance().LookUpCardDefinition(card.ResourceId.Id);
        std::vector<CardSubtype> subtypes = kind ? kind->Subtypes : std::vector<CardSubtype>();
        // The card's own subtypes go behind those of its definition entry, so that the last one,
        // which names the box, is the card's own if it has a creature subtype.
        subtypes.insert(subtypes.end(), card.Subtypes.begin(), card.Subtypes.end());
        // Other subtypes must go before the count, or a creature subtype beside a different kind
        // would pass for two.
        std::erase_if(subtypes, std::not_fn(SubtypeUtils::IsCreatureSubtype));
        if (subtypes.size() > 1)
            AddCreatureSubtype(subtypes.back());
    }

    // What the card will do when it has been played once and twice: its text says it in [if:1=1,...] and [if:1=2,...].
    void AddShoutLevels(const Card& card) {
        const std::string text = GetFixedUpCardDescription(card);
        for (int32_t level : {1, 2}) {
            const std::string condition = Format("={0},", level);
            // In "[if:1=1,Draw 2]" the condition "=1," starts at 5 and the bracket closes at 14,
            // which leaves the 6 characters "Draw 2" from 8 on; the title gets the number 2. If
            // the condition is missing, start is npos, the second search finds nothing either, and
            // the level gets no box.
            const size_t start = text.find(condition), end = text.find(']', start);
            if (end != std::string::npos)
                Add({HangerSourceType::Shout, Localized(ShoutTitleKey_, level + 1),
                     text.substr(start + condition.size(), end - start - condition.size())});
        }
    }

    void AddMechanic(UIGameMechanicTypes mechanic) {
        Add({HangerSourceType::MechanicEntries, Localized(LocalizationKeys::GetMechanicTitle(mechanic)),
             Localized(LocalizationKeys::GetMechanicText(mechanic))});
    }

    // Mechanics come before cards. A mechanic has to ask for its box, and a reference to a card
    // that cannot be found is passed over without a log entry.
    void AddMentions(const std::vector<UIGameMechanicEntry>& mechanics,
                     const std::vector<UniqueResourceReference>& cards) {
        for (const UIGameMechanicEntry& entry : mechanics) {
            if (entry.DisplayHanger)
                AddMechanic(entry.MechanicType);
        }
        for (const UniqueResourceReference& reference : cards) {
            if (Ptr<Card> card = GameManager::Instance().GetCard(reference.resourceId))
                Add({HangerSourceType::CardReference, GetCardName(*card), DescribeReferenced(*card)});
        }
    }

    // Adds the boxes that a silenced card keeps.
    void AddLasting(const Card& card) {
        // Pairs that lack a key are skipped here, so that they do not reach Add and its error log.
        for (const auto& [title, text] : card.PermanentHangers) {
            if (!title.RawKey.empty() && !text.RawKey.empty())
                Add({HangerSourceType::Permanent, Localized(title.RawKey),
                     FixupStringTags(ParseStringDynamicTags(Localized(text.RawKey), {.Card = &card}))});
        }
        AddExtraSubtypes(card);
        if (card.HasSubtype(CardSubtype::Shout))
            AddShoutLevels(card);
        if (card.Unique)
            Add({HangerSourceType::Unique, Localized(UniqueTitleKey_), Localized(UniqueTextKey_)});
    }

    // The caller decides whether printed or current values count. The boxes follow the order of
    // the keyword table, and a value of 0 or less gives none.
    void AddKeywords(FunctionRef<int32_t(AttributeType)> valueOf) {
        for (const CardAttributeHangerData& keyword : CardKeywords::AttributeHangersData()) {
            if (valueOf(keyword.Attr) > 0)
                Add({HangerSourceType::Attribute, Localized(keyword.TitleLocKey), Localized(keyword.TextLocKey)});
        }
    }

    // Appends directly instead of through Add, so two copies of the same item get a box each.
    void AddItems(const CardSurroundings::Cards& items) {
        for (const Ptr<ClientCard>& item : items) {
            if (!item->BaseCard)
                continue;
            // DescribeItem answers with empty text for a card that is no item, so such a card ends
            // in the log and not in a box.
            const std::string title = GetCardName(*item->BaseCard), text = DescribeItem(*item);
            if (title.empty() || text.empty())
                Log::Error(Format("Missing loc text for item {0}", item->BaseCard->Name));
            else
                Hangers.push_back({HangerSourceType::Enchantment, title, text, item->CardId});
        }
    }
};

}  // namespace

// Mentions come before keywords: if a mechanic and a keyword have the same words, the mechanic's
// box stays and the keyword's is dropped.
std::vector<HangerDisplayData> HangerTexts::ForDefinition(const Card& card) {
    Gathering all;
    all.AddLasting(card);
    all.AddMentions(card.MechanicsEntries, card.CardReferences);
    all.AddKeywords([&](AttributeType keyword) { return PrintedValue(card, keyword); });
    return all.Hangers;
}

std::vector<HangerDisplayData> HangerTexts::ForCardInMatch(const ClientCard& card, const Card& definition,
                                                           const CardSurroundings* surroundings) {
    // Works without surroundings too; the owner is then unknown to the tags.
    auto resolve = [&](const std::string& key) {
        return ParseStringDynamicTags_FindPlayerStateFromBoardState(
            Localized(key), {.ClientCard = &card, .Surroundings = surroundings});
    };
    Gathering all;
    all.AddLasting(definition);
    if (!card.Silenced)
        all.AddMentions(definition.MechanicsEntries, definition.CardReferences);
    // A half has a different id from the card in the match. For card 50 shown by its half 51, the
    // keywords are those printed on 51, not the current values of 50.
    bool isHalf = definition.ResourceId.Id != card.CardId;
    all.AddKeywords([&](AttributeType keyword) {
        return isHalf ? PrintedValue(definition, keyword) : card.GetAttributeValue(keyword);
    });
    for (const ClientHangerData& note : card.HistoryHangers)
        all.Add({HangerSourceType::HistoryHangers, Localized(note.TitleLocKey), resolve(note.TextLocKey),
                 note.ImageSourceReference});
    if (surroundings)
        all.AddItems(surroundings->FindItemsOf(card));
    // The parts of an enchantment are independent: one without words of its own can still add a
    // subtype or mention mechanics and cards, even on a silenced card.
    for (const ClientEnchantment& enchantment : card.Enchantments) {
        for (CardSubtype subtype : enchantment.AdditionalCreatureSubtypes)
            all.AddCreatureSubtype(subtype);
        if (const ClientHangerData& words = enchantment.HangerData;
            !words.TitleLocKey.empty() && !words.TextLocKey.empty())
            all.AddEnchantment({HangerSourceType::Enchantment, Localized(words.TitleLocKey), resolve(words.TextLocKey),
                                enchantment.SourceCardId});
        all.AddMentions(enchantment.MechanicEntries, enchantment.CardReferences);
    }
    // Comes last, so that Add drops it if an enchantment has already mentioned the same mechanic.
    if (card.Silenced)
        all.AddMechanic(UIGameMechanicTypes::Silence);
    return all.Hangers;
}
