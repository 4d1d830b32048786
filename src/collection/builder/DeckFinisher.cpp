/*
 * Completes a deck with randomly picked cards that fit its colors and its rules. `FinishDeck` runs
 * the loop: it lets a `Finisher` take one step, reports the count, waits a frame and fetches the
 * deck again. The finisher moves through its phases in one direction only, and each phase searches
 * the inventory through `FindCandidates`, differing in the kind and cost it asks for. `CanFinish`
 * is a separate estimate, which the loop itself does not consult.
 */
#include "collection/builder/DeckFinisher.h"

#include "base/Format.h"
#include "base/Log.h"
#include "base/Random.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"

namespace DeckFinisher {
namespace {

using Kind = ClientCardData::TrackedSubType;

constexpr int32_t HighestCostSought = 9;
constexpr int32_t AnyCost = -1;

// A rough count of how large the deck could become.
int32_t CountReachable(const Ptr<InventoryDeck>& deck, const Colors& colors) {
    bool allowsUnowned = UIDeckUtils::AllowDeckUnownedCards(deck);
    int32_t total = UIDeckUtils::GetDeckPlayableCardCount(deck);
    for (const Ptr<InventoryCardType>& type : UIDeckUtils::ReadyInventory()->InventoryDescription()->cardTypes) {
        if (CardContainsInvalidColorForDeck(colors, *type) || !deck->IsValidAddition(*type))
            continue;
        int32_t most = type->MaxCopiesForDeckEdit();
        // With at most 3 copies, 2 regular ones owned of which 1 is used, and 1 unused premium,
        // this gives 1 + 1 = 2, or 2 + 1 = 3 if unowned cards are allowed. A card with two
        // attributes then adds twice that. The max with 0 keeps a deck that uses more than is
        // owned from lowering the total.
        int32_t available = std::max(0, (allowsUnowned ? most : type->numRegular) - type->numRegularUsedInDeck) +
                            std::max(0, type->numPremium - type->numPremiumUsedInDeck);
        // A card counts for each of its attributes.
        total += std::min(available, most) * int32_t(type->ColorSubTypes.size());
    }
    return total;
}

bool IsOfKind(const InventoryCardType& cardType, Kind kind) {
    // `Unknown` serves as the wildcard: it matches each card, whatever its kinds.
    return kind == Kind::Unknown || std::ranges::count(cardType.ClientCardData->TrackedSubTypes, kind) > 0;
}

bool HasColorOf(const Colors& colors, const InventoryCardType& cardType) {
    // False for a card without any color, which `CardContainsInvalidColorForDeck` alone would let
    // through.
    return std::ranges::any_of(cardType.ColorSubTypes, [&](ColorSubType color) { return colors.contains(color); });
}

bool IsFull(const Ptr<InventoryDeck>& deck) {
    return UIDeckUtils::GetDeckPlayableCardCount(deck) >= deck->MinimumRequiredCards();
}

struct PotentialCardAddData {
    Ptr<InventoryCardType> cardType;
    bool isPremium;
};

// Fills one deck, a card with each step.
class Finisher {
public:
    Finisher(const Ptr<InventoryDeck>& deck, Colors colors);

    // False when nothing more can be added.
    bool Step(const Ptr<InventoryDeck>& deck);

private:
    enum class Phase { Creatures, OtherKinds, Anything };
    struct OtherKind {
        Kind What;
        int32_t Count = 0;
    };

    // The log names the attempt.
    std::vector<PotentialCardAddData> FindCandidates(Kind kind, int32_t cost, std::string_view attempt) const;
    std::optional<bool> ChooseFinish(const InventoryCardType& cardType, bool allowsUnowned) const;
    void Add(const PotentialCardAddData& candidate) const;
    bool TryAddCardNewCard(Kind kind, int32_t cost) const;
    void TryAddNewTriColorCard() const;
    int32_t CountLines(Kind kind) const;
    void AddCreature();
    void AddOtherKind();

    // Replaced at the start of each step, since the record may have changed between frames.
    Ptr<InventoryDeck> _deck;
    Colors _colors;
    Phase _phase = Phase::Creatures;

    int32_t _requiredCreatureCount = 0;
    // How many creatures are added at one cost before the next cost is tried.
    int32_t _magicaCostGroupSize = 0;
    int32_t _currentMagicaCost = 1;
    int32_t _creaturesAddedWithCurrentMagicaCost = 0;
    int32_t _otherKindAttemptsLeft = 0;
    // Kinds of which there are cards left, in the order in which ties are decided.
    std::vector<OtherKind> _otherKinds;
};

Finisher::Finisher(const Ptr<InventoryDeck>& deck, Colors colors) : _deck(deck), _colors(std::move(colors)) {
    // Computed in float, because 50 times 0.08 has to give exactly 4.
    auto size = float(deck->MinimumRequiredCards());
    // For a minimum of 50 this gives 36 creatures, groups of 4, and 50 - 36 + 1 = 15 attempts for
    // the other kinds.
    auto targetCreatureCount = int32_t(size * 0.72f);
    _magicaCostGroupSize = int32_t(size * 0.08f);
    // One more than there are places for them.
    _otherKindAttemptsLeft = deck->MinimumRequiredCards() - targetCreatureCount + 1;

    // A deck of more than two colors that has no tri-color card gets one first, before the kinds
    // are counted.
    if (UIDeckUtils::NonNeutralColorCount(*deck) > 2 && deck->triColorCount < 1)
        TryAddNewTriColorCard();
    // With a target of 36 and 10 different creatures in the deck, 26 are still sought. Zero or
    // less skips the creature phase.
    _requiredCreatureCount = targetCreatureCount - CountLines(Kind::Creature);
    for (Kind kind : {Kind::Spell, Kind::Item, Kind::Support})
        _otherKinds.push_back({kind, CountLines(kind)});
    if (_requiredCreatureCount <= 0)
        _phase = Phase::OtherKinds;
}

// Each card counts once, however many copies of it the deck has.
int32_t Finisher::CountLines(Kind kind) const {
    return int32_t(std::ranges::count_if(_deck->cards, [kind](const InventoryDeck::DeckCard& line) {
        Ptr<InventoryCardType> type = UIDeckUtils::FindCardType(line.typeHash);
        // `IsOfKind` reads the client data without a check, so cards lacking it have to be ruled
        // out first.
        return type && type->ClientCardData && IsOfKind(*type, kind);
    }));
}

bool Finisher::Step(const Ptr<InventoryDeck>& deck) {
    _deck = deck;
    if (_phase == Phase::Anything)
        return TryAddCardNewCard(Kind::Unknown, AnyCost);
    if (_phase == Phase::Creatures)
        AddCreature();
    else
        AddOtherKind();
    // True even if this step added no card, as it may only have moved on to another cost, kind or
    // phase. Only the last phase can report that nothing is left.
    return true;
}

void Finisher::AddCreature() {
    bool isAdded = TryAddCardNewCard(Kind::Creature, _currentMagicaCost);
    _requiredCreatureCount -= isAdded;
    // With groups of 4, four creatures of cost 1 are added, then four of cost 2, and so on. A cost
    // that yields nothing is left at once, and its shortfall is carried on to higher costs.
    if (!isAdded || ++_creaturesAddedWithCurrentMagicaCost == _magicaCostGroupSize) {
        _currentMagicaCost++;
        _creaturesAddedWithCurrentMagicaCost = 0;
    }
    // Running out of costs ends the phase only after a failed search. A miss at 9 ends it, but
    // after a full group at 9 a search at 10 still takes place.
    if (_requiredCreatureCount <= 0 || (!isAdded && _currentMagicaCost > HighestCostSought))
        _phase = Phase::OtherKinds;
}

void Finisher::AddOtherKind() {
    // Compared before it is decremented: starting from 15, fifteen calls search for a card and the
    // sixteenth changes the phase.
    if (_otherKindAttemptsLeft-- == 0) {
        _phase = Phase::Anything;
        return;
    }
    // There is at least one kind here, because the phase ends as soon as the list is empty. On a
    // tie `min_element` takes the first.
    auto rarest = std::ranges::min_element(_otherKinds, {}, &OtherKind::Count);
    if (TryAddCardNewCard(rarest->What, AnyCost))
        rarest->Count++;
    else
        _otherKinds.erase(rarest);
    if (_otherKinds.empty())
        _phase = Phase::Anything;
}

// True for a premium copy, false for a regular one, none when no copy can be added.
std::optional<bool> Finisher::ChooseFinish(const InventoryCardType& cardType, bool allowsUnowned) const {
    // Premium copies are preferred, and never as ghosted ones. A regular copy may be ghosted only
    // if the deck allows unowned cards.
    if (_deck->IsValidAddition(cardType, {.isPremium = true, .noGhosting = true}))
        return true;
    if (_deck->IsValidAddition(cardType, {.noGhosting = !allowsUnowned}))
        return false;
    return {};
}

std::vector<PotentialCardAddData> Finisher::FindCandidates(Kind kind, int32_t cost, std::string_view attempt) const {
    bool allowsUnowned = UIDeckUtils::AllowDeckUnownedCards(_deck);
    std::vector<PotentialCardAddData> candidates;
    for (const Ptr<InventoryCardType>& type : UIDeckUtils::ReadyInventory()->InventoryDescription()->cardTypes) {
        if (!type->ClientCardData) {
            Log::Info(Format("DeckFinisher.{0}() found null clientCardData:{1}", attempt, type->TypeName));
            continue;
        }
        // Both color tests are needed: one rejects a card with any foreign color, the other asks
        // for at least one color in common.
        if ((cost != AnyCost && type->ClientCardData->ManaCost != cost) || !IsOfKind(*type, kind) ||
            CardContainsInvalidColorForDeck(_colors, *type) || !HasColorOf(_colors, *type))
            continue;
        Ptr<Card> card = GameManager::Instance().GetCard(type->TypeHash);
        if (!card || !(card->AlwaysVisibleInCollection() || card->VisibleInCollectionWhenOwned()))
            continue;
        if (std::optional<bool> isPremium = ChooseFinish(*type, allowsUnowned))
            candidates.push_back({type, *isPremium});
    }
    return candidates;
}

void Finisher::Add(const PotentialCardAddData& candidate) const {
    UIDeckUtils::ReadyInventory()->AddCardToDeck(_deck->id, *candidate.cardType, {.isPremium = candidate.isPremium});
}

bool Finisher::TryAddCardNewCard(Kind kind, int32_t cost) const {
    std::vector<PotentialCardAddData> candidates = FindCandidates(kind, cost, "TryAddCardNewCard");
    // Each card type has the same chance, however many copies are owned. The check for empty keeps
    // the random range above zero.
    if (!candidates.empty())
        Add(candidates[Random::Below(int(candidates.size()))]);
    return !candidates.empty();
}

void Finisher::TryAddNewTriColorCard() const {
    // Costs rise from 0, so the cheapest suitable card wins; within one cost it is the first in
    // the inventory's order, not a random one.
    for (int32_t cost = 0; cost <= HighestCostSought; cost++) {
        for (const PotentialCardAddData& candidate : FindCandidates(Kind::Unknown, cost, "TryAddNewTriColorCard")) {
            if (candidate.cardType->ColorSubTypes.size() >= 3)
                return Add(candidate);
        }
    }
}

}  // namespace

bool CardContainsInvalidColorForDeck(const Colors& colorTypesToBuildWith, const InventoryCardType& cardType) {
    return std::ranges::any_of(cardType.ColorSubTypes, [&](ColorSubType color) {
        return color != ColorSubType::Neutral && !colorTypesToBuildWith.contains(color);
    });
}

Colors ColorsToBuildWith(const InventoryDeck& deck) {
    // Neutral is put in even if the deck has no such card, because `HasColorOf` would otherwise
    // turn neutral cards away.
    Colors colors{ColorSubType::Neutral};
    for (ColorSubType color : UIDeckUtils::ColorsOf(deck))
        colors.insert(color);
    return colors;
}

bool CanFinish(const Ptr<InventoryDeck>& deck, const Colors& colorTypesToBuildWith) {
    return CountReachable(deck, colorTypesToBuildWith) >= deck->MinimumRequiredCards();
}

// The parameters are taken by value because the routine lives on across frames, after the caller's
// own variables may be gone.
Routine FinishDeck(std::function<Ptr<InventoryDeck>()> findDeck, Colors colorTypesToBuildWith,
                   std::function<void(int32_t)> onUpdateCallback, std::function<void(bool)> onFinishedCallback) {
    Ptr<InventoryDeck> deck = findDeck();
    Finisher finisher(deck, std::move(colorTypesToBuildWith));
    // The order matters: a missing deck ends the loop before it is read, and a full one before
    // another card is added.
    while (deck && !IsFull(deck) && finisher.Step(deck)) {
        onUpdateCallback(UIDeckUtils::GetDeckPlayableCardCount(deck));
        co_await NextFrame();
        deck = findDeck();
    }
    // Reports false if the deck disappeared or the cards ran out. Cards added until then stay in
    // the deck.
    onFinishedCallback(deck && IsFull(deck));
}

}  // namespace DeckFinisher
