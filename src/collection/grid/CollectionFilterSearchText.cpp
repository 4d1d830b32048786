/*
 * Matches typed words against the localized texts of cards. Typing splits the field's text into
 * words and raises OnFilterChanged; IsCardVisibleInFilter then adds up the hits of all words on
 * one card. The texts of a card are gathered once by LocDataOf and kept by card id, since building
 * them takes many lookups. Words, card texts and reserved words all go through ToTyped for the
 * current language, so FollowLanguage renews all three when the language changes.
 */
#include "collection/grid/CollectionFilterSearchText.h"

#include <set>

#include "base/Format.h"
#include "base/Text.h"
#include "base/TextSearch.h"
#include "cards/text/CardKeywords.h"
#include "cards/text/CardTextTags.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "config/cards/CardDefinition.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "ui/controls/TooltipManager.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(CollectionFilterSearchText, SearchInput, CancelButton, VisibilityToggle, _coveredButton);

namespace {

using Terms = std::set<std::string>;

// Both sides of a comparison must have gone through this, or equal words may fail to match.
std::string ToTyped(std::string_view text) {
    return TextSearch::ToTyped(text, LocalizationManager::CurrentLanguageCode());
}

bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

// A text that is missing matches nothing.
bool Overlap(std::string_view text, std::string_view word) {
    // Works in both directions: for a text "unique", both "uni" and "uniques" match. Without the
    // test for an empty text, every word would match, since each string contains the empty one.
    return !text.empty() && (Contains(text, word) || Contains(word, text));
}

std::string WithoutMarkup(std::string_view text) {
    std::string plain;
    // A "<" with no ">" after it ends the loop and stays in the text: "a <b>big</b> cat" becomes
    // "a big cat", while "1 < 2" is left alone.
    for (size_t open; (open = text.find('<')) != text.npos && text.find('>', open) != text.npos;) {
        plain += text.substr(0, open);
        text.remove_prefix(text.find('>', open) + 1);
    }
    return plain.append(text);
}

// Needs the description with its markup, because the icons exist only as sprite tags.
Terms AttributeIconsIn(std::string_view description) {
    constexpr std::string_view Tag = "sprite name=";
    Terms names;
    for (size_t at; (at = description.find(Tag)) != description.npos;) {
        // Cutting off what was read lets the next search find the next tag, and ends the loop
        // after the last one.
        description.remove_prefix(at + Tag.size());
        if (description.starts_with('"') || description.starts_with('\''))
            description.remove_prefix(1);
        // The name ends at a quote, ">" or "=", and without any of these it runs to the end of the
        // text. From sprite name="abc"> this takes abc.
        std::string_view sprite = description.substr(0, description.find_first_of("\"'>="));
        for (ColorSubType color : UIDeckUtils::AllAttributes) {
            if (sprite == Format("icon{0}", color))
                names.insert(Localized(UIDeckUtils::GetAttributeNameKey(color)));
        }
    }
    return names;
}

Terms KeywordsOf(const Card& card) {
    Terms titles;
    for (const Ptr<Attribute>& attribute : card.EntityAttributes) {
        // An attribute that is present with the value 0 does not count as a keyword of the card.
        if (!attribute || attribute->AsNumber() == 0)
            continue;
        if (std::string key = CardKeywords::GetKeywordTitleLocKey(attribute->Name); !key.empty())
            titles.insert(Localized(key));
    }
    return titles;
}

std::string NameOf(CardSubtype subtype) {
    // The text key uses the member's name without underscores and with a capital first letter:
    // "dark_elf" would be looked up as "Darkelf".
    std::string member = Text::Replace(std::string(ToString(subtype)), "_", ""), name;
    member[0] = char(std::toupper(member[0]));
    if (LocalizationManager::TryGetText("enum.brisel.enums.Subtypes." + member, name))
        return name;
    // These two subtypes can borrow the name of a card type when they have no text of their own.
    if (subtype == CardSubtype::Support)
        LocalizationManager::TryGetText("enum.brisel.enums.CardTypes.Enchantment", name);
    else if (subtype == CardSubtype::Spell)
        LocalizationManager::TryGetText("enum.brisel.enums.CardTypes.Spell", name);
    return name;
}

Terms SubtypesOf(const Card& card) {
    // A copy, as the subtypes of the definition are added to it. Subtypes found in both places
    // merge in the set below.
    std::vector<CardSubtype> subtypes = card.Subtypes;
    if (Ptr<CardDefinition> definition = GameManager::Instance().LookUpCardDefinition(card.ResourceId.Id))
        subtypes.insert(subtypes.end(), definition->Subtypes.begin(), definition->Subtypes.end());
    Terms names;
    for (CardSubtype subtype : subtypes) {
        // Leaves out attributes, and the marks of cards with an action or an ability.
        if (subtype < CardSubtype::HasAction || subtype > CardSubtype::Neutral)
            names.insert(NameOf(subtype));
    }
    // Drops the entry left by subtypes that came back without a name.
    names.erase("");
    return names;
}

std::vector<std::string> ExtraWordsOf(const Card& card) {
    const std::string& key = card.AdditionalSearchTokensKey.RawKey;
    return key.empty() ? std::vector<std::string>() : Text::Split(Localized(key), ',');
}

}  // namespace

void CollectionFilterSearchText::Created() {
    SearchInput->OnValueChanged.Add(this, &CollectionFilterSearchText::HandleTextChanged);
    if (CancelButton)
        CancelButton->OnClick.Add(this, &CollectionFilterSearchText::Cancel);
    if (VisibilityToggle)
        VisibilityToggle->OnValueChanged.Add(this, &CollectionFilterSearchText::HandleVisibilityToggled);
}

void CollectionFilterSearchText::SetToDefault() {
    SearchInput->SetText("");
    if (VisibilityToggle)
        VisibilityToggle->SetOn(false);
}

void CollectionFilterSearchText::HandleTextChanged(const std::string& text) {
    ReadWords();
    if (CancelButton)
        CancelButton->Object().SetActive(!text.empty());
    OnFilterChanged();
}

// Tells of a change also when there was no text: that leads from the card backs to the cards.
void CollectionFilterSearchText::Cancel() {
    SearchInput->SetText("");
    OnFilterChanged();
}

// The field and the button it covers take turns. Closing the field goes through Cancel, so no
// unseen text keeps filtering the grid.
void CollectionFilterSearchText::HandleVisibilityToggled(bool isOn) {
    SearchInput->Object().SetActive(isOn);
    if (_coveredButton)
        _coveredButton->Object().SetActive(!isOn);
    TooltipManager::Instance()->HideTooltip();
    if (isOn)
        SearchInput->Focus();
    else
        Cancel();
}

void CollectionFilterSearchText::ReadWords() {
    const std::string& text = SearchInput->Text();
    // Empty text must give no words at all, which IsCardVisibleInFilter takes as no filter.
    _words = text.empty() ? std::vector<std::string>() : Text::Split(ToTyped(text), ' ');
}

void CollectionFilterSearchText::FollowLanguage() {
    // While texts are loading the language is not noted, so a later call tries again. Card texts
    // read in the meantime are then thrown away with the rest.
    if (_lastLocalizedLanguage == LocalizationManager::CurrentLanguage() || LocalizationManager::IsLoading())
        return;
    _lastLocalizedLanguage = LocalizationManager::CurrentLanguage();
    _cardLocDataLookup.clear();
    auto read = [](const char* key) { return ToTyped(Localized(key)); };
    _reserved = {read("restrictedSearchTermPremium"), read("gameterm.Unique"), read("restrictedSearchTermNew"),
                 read("Glossary.Double.Name")};
    // Each language has small letters of its own.
    ReadWords();
}

const CollectionFilterSearchText::CardLocData& CollectionFilterSearchText::LocDataOf(const Card& card) {
    FollowLanguage();
    // One call both looks up the card and makes its entry. The reference stays good while other
    // cards are added, until FollowLanguage clears the map.
    auto [entry, isNew] = _cardLocDataLookup.try_emplace(card.ResourceId.Id);
    CardLocData& texts = entry->second;
    if (!isNew)
        return texts;
    std::string description = DynamicTextUtilities::GetFixedUpCardDescription(card);
    texts.Name = ToTyped(DynamicTextUtilities::GetCardName(card));
    texts.DescriptionText = ToTyped(WithoutMarkup(description));
    // Each set is free of duplicates, but a term that comes from two of them is stored twice and
    // then counts as two hits.
    for (const Terms& terms : {AttributeIconsIn(description), KeywordsOf(card), SubtypesOf(card)})
        std::ranges::transform(terms, std::back_inserter(texts.Terms), ToTyped);
    std::ranges::transform(ExtraWordsOf(card), std::back_inserter(texts.Terms), ToTyped);
    return texts;
}

int CollectionFilterSearchText::CountHits(const std::string& word, const FilterCandidate& candidate,
                                          const CardLocData& texts) const {
    // A part of the word for premium cards hits nothing, unlike parts of the other three.
    bool isReserved =
        (candidate.IsPremium && !_reserved.Premium.empty() && Contains(word, _reserved.Premium)) ||
        (candidate.Card.Unique && Overlap(_reserved.Unique, word)) ||
        (UIDeckUtils::IsCardTypeOwnedAndNew(candidate.CardType, candidate.IsPremium) && Overlap(_reserved.New, word)) ||
        (!candidate.Card.DoubleCardReferences.empty() && Overlap(_reserved.Double, word));
    // However many of these match, the word scores 1 and the terms are not counted.
    if (isReserved || Overlap(texts.Name, word) ||
        (!texts.DescriptionText.empty() && Contains(texts.DescriptionText, word)))
        return 1;
    // Here one word can score more: if it is part of three terms, it gives 3.
    return int(std::ranges::count_if(texts.Terms, [&](const std::string& term) { return Contains(term, word); }));
}

bool CollectionFilterSearchText::IsCardVisibleInFilter(const FilterCandidate& candidate) {
    if (_words.empty())
        return true;
    // Has to come before the loop, because a change of language makes it replace _words.
    const CardLocData& texts = LocDataOf(candidate.Card);
    int hits = 0;
    for (const std::string& word : _words)
        hits += CountHits(word, candidate, texts);
    // The sum decides, not each word: of two words, one that is part of two terms and one that
    // hits nothing give 2 hits, and the card passes.
    return hits >= std::ssize(_words);
}
