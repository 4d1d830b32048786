/*
 * Decides which cards the grid shows by cost, rarity, set and ownership, with one filter for each.
 * The first three keep their choice in a group of toggles; a choice updates the dropdown and
 * raises OnFilterChanged when it differs from the last. Their UpdateEventVisibility limits the
 * toggles on offer to what an event's deck rules allow, and offers all of them without an event.
 * Soul sight instead steps between three states with its buttons, and also lets through cards that
 * an event lends. The filters share no state with each other.
 */
#include "collection/grid/CollectionFilters.h"

#include <set>

#include "assets/UIResourceManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/MurmurHash3.h"
#include "collection/UIDeckUtils.h"
#include "collection/grid/SimpleDropdown.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "menu/hints/MenuHints.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(CollectionFilter) {}
DESCRIBE(CollectionFilterMagicaCost, MagicaFilterGroup, MagicaDropdown, MagicaDropdownSelectedIconBg);
DESCRIBE(CollectionFilterRarity, RarityDropdown, _allRaritiesSprite, AllRaritiesButton, CommonButton, RareButton,
         EpicButton, LegendaryButton);
DESCRIBE(CollectionFilterCardSet, CardSetDropdown, _allSetsSprite, AllSetsButton);
DESCRIBE(CollectionFilterSoulSight, SoulSightButton, SoulTrapButton, PremiumModeButton);

namespace {

constexpr int MagicaCostToInfinityAndBeyond_ = 7;

// Costs from 7 up share the last choice: a card that costs 12 gives 7, one that costs 3 gives 3.
int CostChoiceOf(const Card& card) {
    return std::min(card.GetIntegerAttribute(AttributeType::ManaCost), MagicaCostToInfinityAndBeyond_);
}

bool IsCollectible(const Card& card) {
    return card.AlwaysVisibleInCollection() || card.VisibleInCollectionWhenOwned();
}

// An event allows these cards whatever its other rules say.
std::vector<Ptr<Card>> WhitelistedCards(const EventDescriptionStruct* event) {
    std::vector<Ptr<Card>> cards;
    // Without an event the list is empty. Ids for which no card is found are left out, so callers
    // may use each pointer unchecked.
    for (int32_t id : event ? event->deckRulesCardTypeWhitelists : std::vector<int32_t>()) {
        if (Ptr<Card> card = GameManager::Instance().GetCard(id))
            cards.push_back(card);
    }
    return cards;
}

// Pressed while it is on already, it still tells of a change: that leads from the card backs to the cards.
void TellWhenPressedAgain(Toggle& forAll, CollectionFilter& filter) {
    forAll.OnValueChanged.Add(&filter, [&filter](bool isOn) {
        if (!isOn)
            filter.OnFilterChanged();
    });
}

void SetLit(const Button& button, bool isLit) {
    constexpr Colour Yellow{1, 0.92f, 0.016f};
    // The button's template must have children named "Icon" and "Lit", as neither is checked for.
    button.Object().FindChild("Icon")->GetComponent<Image>()->SetColour(isLit ? Yellow : Colour::White);
    button.Object().FindChild("Lit")->SetActive(isLit);
}

}  // namespace

// --- Cost ---

void CollectionFilterMagicaCost::Created() {
    // Hidden toggles have to be included: a toggle's cost follows from its position, and leaving
    // one out would shift those after it.
    for (const Ref<Toggle>& toggle : MagicaFilterGroup->GetComponentsInChildren<Toggle>(Inactive::Include))
        _toggles.Add(toggle);
    _toggles.OnChosen.Add(this, [this](bool) { HandleChosen(); });
}

void CollectionFilterMagicaCost::HandleChosen() {
    // The distance from the toggle for cost 0 is the cost. A result below MagicaCostNone_ is
    // raised to it, so it also counts as no choice.
    const int cost = std::max(_toggles.Chosen() - ToggleOf(0), MagicaCostNone_);
    // Compares costs and ignores the flag that OnChosen passes. The dropdown below is refreshed
    // either way.
    const bool hasChanged = std::exchange(_currentFilterMagicaCost, cost) != cost;
    // The dropdown may be missing, but with it the icon background must be set too.
    if (MagicaDropdown) {
        bool isAny = cost == MagicaCostNone_;
        MagicaDropdown->UpdateSelectedNonLocalizedText(
            isAny ? "" : std::to_string(cost) + (cost == MagicaCostToInfinityAndBeyond_ ? "+" : ""));
        MagicaDropdown->ToggleSelectedImageVisibility(isAny);
        MagicaDropdownSelectedIconBg->SetActive(!isAny);
    }
    if (hasChanged)
        OnFilterChanged();
}

bool CollectionFilterMagicaCost::IsCardVisibleInFilter(const FilterCandidate& candidate) {
    return _currentFilterMagicaCost == MagicaCostNone_ || _currentFilterMagicaCost == CostChoiceOf(candidate.Card);
}

void CollectionFilterMagicaCost::UpdateEventVisibility(const EventDescriptionStruct* event) {
    std::set<int> offered;
    // Runs beyond 7 when the event's limit is higher, so that the last choice is offered if one of
    // its costs is allowed: with a limit of 9 and only 7 disallowed, 8 still adds choice 7.
    for (int cost = 0; cost <= std::max(MagicaCostToInfinityAndBeyond_, event ? event->maxManaCost : 0); cost++) {
        if (!event || std::ranges::count(event->deckRulesDisallowedCosts, cost) == 0)
            offered.insert(std::min(cost, MagicaCostToInfinityAndBeyond_));
    }
    for (const Ptr<Card>& card : WhitelistedCards(event)) {
        offered.insert(CostChoiceOf(*card));
        // A card made of two halves can be looked for by the cost of either half as well as its
        // own.
        for (const Ptr<Card>& half : UIDeckUtils::HalvesOf(*card))
            offered.insert(CostChoiceOf(*half));
    }
    // Sets every toggle, offered or not, so that nothing is left over from an earlier event.
    for (int cost = 0; cost <= MagicaCostToInfinityAndBeyond_; cost++)
        _toggles.SetOffered(ToggleOf(cost), offered.contains(cost));
}

// --- Rarity ---

void CollectionFilterRarity::Created() {
    _rarity.SetToggleForNone(AllRaritiesButton);
    // The order must be that of CardRarity, since a toggle's index is cast to a rarity everywhere
    // below.
    for (const Ref<Toggle>& toggle : {CommonButton, RareButton, EpicButton, LegendaryButton})
        _rarity.Add(toggle);
    _rarity.OnChosen.Add(this, &CollectionFilterRarity::HandleChosen);
    TellWhenPressedAgain(*AllRaritiesButton, *this);
}

void CollectionFilterRarity::HandleChosen(bool hasChanged) {
    RarityDropdown->UpdateSelectedUi(_rarity.Chosen() == ToggleChoice::None
                                         ? _allRaritiesSprite
                                         : UIResourceManager::Instance()->GetRarityIcon(CardRarity(_rarity.Chosen())));
    if (hasChanged)
        OnFilterChanged();
}

bool CollectionFilterRarity::IsCardVisibleInFilter(const FilterCandidate& candidate) {
    return _rarity.Chosen() == ToggleChoice::None || CardRarity(_rarity.Chosen()) == candidate.Card.Rarity;
}

void CollectionFilterRarity::UpdateEventVisibility(const EventDescriptionStruct* event) {
    std::vector<std::string> allowed = event ? event->deckRulesAllowedRarities : std::vector<std::string>();
    // Must be read before the whitelisted cards add their rarities. An empty list allows
    // everything, but with one such card added it would allow that card's rarity alone.
    bool allowsAll = allowed.empty();
    for (const Ptr<Card>& card : WhitelistedCards(event))
        allowed.emplace_back(ToString(card->Rarity));
    for (int i = 0; i < _rarity.Count(); i++)
        _rarity.SetOffered(i, allowsAll || std::ranges::count(allowed, ToString(CardRarity(i))) > 0);
}

// --- Set ---

void CollectionFilterCardSet::Created() {
    for (const Ptr<CardSet>& set : GameManager::Instance().Config->CardCollection) {
        // The reference is good until the next call of RowFor, which may move the rows as the
        // vector grows. Several sets can share a row, which then collects all their hashes and
        // cards.
        Row& row = RowFor(set);
        row.SetNameHashes.push_back(MurmurHash3::Hash(set->Name));
        for (const Ptr<Card>& card : set->Cards)
            row.CardIds.insert(card->ResourceId.Id);
    }
    _row.SetToggleForNone(AllSetsButton);
    _row.OnChosen.Add(this, &CollectionFilterCardSet::HandleChosen);
    TellWhenPressedAgain(*AllSetsButton, *this);
}

// Finds the row for a set or makes one by copying the button for all sets. All promo sets go by
// one name and so end up in one row.
CollectionFilterCardSet::Row& CollectionFilterCardSet::RowFor(const Ptr<CardSet>& set) {
    std::string name = set->DisplayAsPromo ? UIDeckUtils::SetNamePromo_ : set->Name;
    if (auto row = std::ranges::find(_rows, name, &Row::Name); row != _rows.end())
        return *row;

    Ref<SceneObject> copy = SceneObject::Copy(AllSetsButton->Object(), AllSetsButton->Object().Parent().Get());
    copy->SetName(name);
    const std::string& key = set->DisplayName.RawKey;
    // A set without a key for its display name uses its plain name as the key.
    copy->GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)->SetKey(key.empty() ? set->Name : key);
    // The toggle and the entry in _rows are added in the same call, so an index means the same row
    // in both.
    _row.Add(copy->GetComponent<Toggle>());

    // The child keeps the name it has in the button that was copied.
    Ref<Image> icon = copy->FindChild("Icon_Set_All")->GetComponent<Image>();
    auto resources = UIResourceManager::Instance();
    resources->StartRoutine(resources->GetSetIcon(set, Bound(icon.Get(), &Image::SetSprite)));
    // A shared row keeps the set it was made for, so its icon is that of the first promo set.
    return _rows.emplace_back(Row{.Name = name, .Set = set, .Icon = icon});
}

void CollectionFilterCardSet::HandleChosen(bool hasChanged) {
    // Ends the load for the previous choice first, or its icon could arrive late and replace that
    // of the new one.
    _iconLoad.Stop();
    bool isAll = _row.Chosen() == ToggleChoice::None;
    // Shows at once what the row has; the load below then brings the icon to the dropdown itself.
    CardSetDropdown->UpdateSelectedUi(isAll ? _allSetsSprite : _rows[_row.Chosen()].Icon->Sprite());
    if (!isAll) {
        // The row itself may still lack its icon, or could not fetch it.
        auto resources = UIResourceManager::Instance();
        auto show = Bound(CardSetDropdown.Get(), &SimpleDropdown::SetSelectedSprite);
        _iconLoad = resources->StartRoutine(resources->GetSetIcon(_rows[_row.Chosen()].Set, show));
    }
    if (hasChanged)
        OnFilterChanged();
}

bool CollectionFilterCardSet::IsCardVisibleInFilter(const FilterCandidate& candidate) {
    return _row.Chosen() == ToggleChoice::None || _rows[_row.Chosen()].CardIds.contains(candidate.Card.ResourceId.Id);
}

void CollectionFilterCardSet::UpdateEventVisibility(const EventDescriptionStruct* event) {
    auto isOffered = [event](const Row& row) {
        // An event without a list of sets allows all of them.
        if (!event || event->deckRulesAllowedCollections.empty())
            return true;
        auto isInRow = [&](int32_t id) { return row.CardIds.contains(id); };
        // One match is enough: a whitelisted card in the row, or the hash of one of its sets among
        // those allowed. For the promo row, a single allowed set offers the whole row.
        return std::ranges::any_of(event->deckRulesCardTypeWhitelists, isInRow) ||
               std::ranges::find_first_of(row.SetNameHashes, event->deckRulesAllowedCollections) !=
                   row.SetNameHashes.end();
    };
    for (int i = 0; i < _row.Count(); i++)
        _row.SetOffered(i, isOffered(_rows[i]));
}

// --- Soul sight ---

void CollectionFilterSoulSight::Created() {
    SoulSightButton->OnClick.Add(this, &CollectionFilterSoulSight::HandleSoulSightPressed);
    PremiumModeButton->OnClick.Add(this, &CollectionFilterSoulSight::HandlePremiumModePressed);
    SoulTrapButton->OnClick.Add(this, [this] { OnSoulTrapPressed(); });
}

void CollectionFilterSoulSight::HandleSoulSightPressed() {
    // From the premium state this also leads back to Owned, so the next press starts at Unowned
    // again.
    SetSight(_sight == Sight::Owned ? Sight::Unowned : Sight::Owned);
    OnFilterChanged();
    // Comes after SetSight, which has switched on the button that the hint points at.
    if (_sight != Sight::Owned)
        MenuHints::Tell(MenuHints::OnSoulSightViewShown, &SoulTrapButton->Transform());
}

void CollectionFilterSoulSight::HandlePremiumModePressed() {
    constexpr char PremiumFilterOnSound_[] = "Db_filteron";
    constexpr char PremiumFilterOffSound_[] = "Db_filteroff";
    // Read before SetSight changes the state, as both the sound and the next state depend on it.
    bool wasOn = _sight == Sight::UnownedPremium;
    AudioPlaybackManager::PlayFxSfxAudio(wasOn ? PremiumFilterOffSound_ : PremiumFilterOnSound_, 0);
    SetSight(wasOn ? Sight::Unowned : Sight::UnownedPremium);
    OnFilterChanged();
}

// Brings the buttons in line with the state but does not raise OnFilterChanged; both callers do
// that afterwards.
void CollectionFilterSoulSight::SetSight(Sight sight) {
    _sight = sight;
    SetLit(*SoulSightButton, sight != Sight::Owned);
    SetLit(*PremiumModeButton, sight == Sight::UnownedPremium);
    PremiumModeButton->Object().SetActive(sight != Sight::Owned);
    SoulTrapButton->Object().SetActive(sight != Sight::Owned);
    if (sight != Sight::Owned)
        UpdateSoulTrapExtrasInteractability();
}

// Without the crafting service the button is shown but cannot be pressed.
void CollectionFilterSoulSight::UpdateSoulTrapExtrasInteractability() {
    const Ref<Crafting>& crafting = ServicesManager::Instance()->Crafting;
    SoulTrapButton->SetInteractable(crafting && crafting->CanSoulTrapAny());
}

bool CollectionFilterSoulSight::IsCardVisibleInFilter(const FilterCandidate& candidate) {
    bool isAlternate = candidate.CardType.AlternateOfCardTypeHash != 0;
    // Cards that an event lends are shown whether the player owns them or not.
    if (candidate.AllowDeckUnownedCards && !candidate.IsPremium)
        return IsCollectible(candidate.Card) && !isAlternate;
    // The premium version of a lent card passes here only if the card has no other version. Other
    // premium versions go on to the test of ownership.
    if (candidate.AllowDeckUnownedCards && !isAlternate && candidate.Card.IsPremiumOnly)
        return true;
    // Unowned adds missing cards in their plain version, UnownedPremium in both. A premium card
    // with 0 owned is thus hidden in the first and shown in the second, provided it is always
    // visible; cards that are visible only when owned stay hidden in both.
    bool showsUnowned = _sight == Sight::UnownedPremium || (_sight == Sight::Unowned && !candidate.IsPremium);
    return candidate.CardType.Owned(candidate.IsPremium) > 0 ||
           (showsUnowned && candidate.Card.AlwaysVisibleInCollection());
}
