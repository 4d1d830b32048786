#pragma once

#include <optional>
#include <unordered_map>

#include "collection/grid/CollectionFilters.h"
#include "services/core/LocalizedLanguage.h"

// Finds cards by their name, text, keywords and types, and by a few reserved words. Each word that is typed may hit
// several things; a card passes with as many hits as there are words.
class CollectionFilterSearchText : public CollectionFilter {
    DESCRIBED(CollectionFilterSearchText, CollectionFilter)

public:
    bool IsCardVisibleInFilter(const FilterCandidate& candidate) override;
    void SetToDefault() override;

    // Reads a card's texts ahead, so that the first letter need not wait for all of them.
    void Prepare(const Card& card) { LocDataOf(card); }

private:
    // As `TextSearch::ToTyped` leaves them.
    struct CardLocData {
        std::string Name;
        std::string DescriptionText;
        // Attributes whose icons the text shows, keywords, types, and extra words.
        std::vector<std::string> Terms;
    };
    struct ReservedWords {
        std::string Premium, Unique, New, Double;
    };

    void Created() override;
    void HandleTextChanged(const std::string& text);
    void Cancel();
    void HandleVisibilityToggled(bool isOn);
    void ReadWords();
    void FollowLanguage();
    const CardLocData& LocDataOf(const Card& card);
    int CountHits(const std::string& word, const FilterCandidate& candidate, const CardLocData& texts) const;

    Ref<TextField> SearchInput;
    // Templates may leave out the next three.
    Ref<Button> CancelButton;
    Ref<Toggle> VisibilityToggle;
    // The button that the open search field covers.
    Ref<Button> _coveredButton;

    std::vector<std::string> _words;
    std::optional<LocalizedLanguage> _lastLocalizedLanguage;
    ReservedWords _reserved;
    std::unordered_map<int32_t, CardLocData> _cardLocDataLookup;
};
