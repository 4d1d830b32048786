/*
 * Draws how many cards a deck has at each cost, and fills a popup with the counts by kind and by
 * colour. UpdateGraph gets its numbers from CountByCost, which corrects the deck's own histogram
 * for double cards, and lets the bars glide to their new heights. The graph's pointer handlers
 * only raise events: a mouse does so by entering and leaving, a finger by a click. Showing the
 * widget is up to those who listen.
 */
#include "collection/decks/DeckMagicaCosts.h"

#include <cmath>
#include <numeric>
#include <utility>

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "config/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(DeckMagicaCostsGraph, MagicaCostBars, MagicaCostCounts);
DESCRIBE(DeckMagicaCostsWidget::ColorAttributeSummary, parent, icon, countText);
DESCRIBE(DeckMagicaCostsWidget, MagicaCostsGraph, CreatureCountText, ActionCountText, ItemCountText, SupportCountText,
         ProphecyCountText, BkdButton, ColorAttributeSummaries);

static bool IsTouchDevice() {
    return PlatformUtils::IsMobilePlatform() || SettingsManager::Instance()->UseTouchInput();
}

// A double card counts under the costs of its halves, if they add up to its own. Empty for all other cards.
static std::vector<int32_t> CostsOfHalves(const InventoryCardType& type) {
    Ptr<Card> card = GameManager::Instance().GetCard(type.TypeHash);
    if (!card || !type.ClientCardData)
        return {};
    std::vector<int32_t> costs;
    for (const Ptr<Card>& half : UIDeckUtils::HalvesOf(*card))
        costs.push_back(half->GetIntegerAttribute(AttributeType::ManaCost));
    // Halves of 2 and 3 fit a card of 5 and are returned; for a card of 4 they don't add up, and
    // it stays under its own cost.
    return std::reduce(costs.begin(), costs.end()) == type.ClientCardData->ManaCost ? costs : std::vector<int32_t>();
}

static std::vector<int32_t> CountByCost(const InventoryDeck& deck, int32_t highestCost) {
    std::vector<int32_t> counts(highestCost + 1);
    // The last bar takes all higher costs: with 7 as the highest, a card of 9 counts under 7.
    auto add = [&](int32_t cost, int32_t copies) { counts[std::clamp(cost, 0, highestCost)] += copies; };
    for (int32_t cost = 0; cost < std::ssize(deck.magicaHistogram); cost++)
        add(cost, deck.magicaHistogram[cost]);

    for (const InventoryDeck::DeckCard& line : deck.cards) {
        Ptr<InventoryCardType> type = UIDeckUtils::FindCardType(line.typeHash);
        const std::vector<int32_t> costs = type ? CostsOfHalves(*type) : std::vector<int32_t>();
        if (costs.empty())
            continue;
        const int32_t copies =
            std::min(line.numRegular, type->numRegular) + std::min(line.numPremium, type->numPremium);
        // The histogram has the card under its full cost, so that is taken back first. Two owned
        // copies of a 5 with halves of 2 and 3 lower the 5 by two and raise the 2 and the 3 by two
        // each, so the bars add up to more than the number of cards.
        add(type->ClientCardData->ManaCost, -copies);
        for (int32_t cost : costs)
            add(cost, copies);
    }
    return counts;
}

void DeckMagicaCostsGraph::UpdateGraph(const InventoryDeck& deck) {
    constexpr int32_t MinBarMax_ = 5;
    // The number of bars sets the range of costs, so there has to be at least one.
    std::vector<int32_t> counts = CountByCost(deck, int32_t(MagicaCostBars.size()) - 1);
    // The scale is at least 5, so that a few cards don't fill the graph: a highest count of 2
    // reaches 0.4, one of 10 reaches 1.
    float scale = std::max(MinBarMax_, std::ranges::max(counts));
    std::vector<float> heights;
    for (size_t i = 0; i < counts.size(); i++) {
        heights.push_back(static_cast<float>(counts[i]) / scale);
        if (i < MagicaCostCounts.size())
            MagicaCostCounts[i]->SetText(std::to_string(counts[i]));
    }
    _heights.resize(heights.size());
    // Starts from a copy of the heights as they are now, even halfway through an earlier run, so
    // the bars don't jump. On the first call they are all 0.
    auto grow = [this, from = _heights, heights](float part) {
        for (size_t i = 0; i < heights.size(); i++) {
            _heights[i] = std::lerp(from[i], heights[i], part);
            MagicaCostBars[i]->SetFillAmount(_heights[i]);
        }
    };
    _growing.Stop();
    _growing = Tween::Value(*this, 1, grow, {.Seconds = 0.25f, .Curve = Curve::EaseOut});
}

void DeckMagicaCostsGraph::OnPointerEnter(PointerEvent&) {
    if (IsTouchDevice())
        return;
    // Set only here, so that OnExited is raised only after an OnEntered, and once for each.
    _isEntered = true;
    OnEntered();
}

// The player may have taken up a finger while the mouse still lay here.
void DeckMagicaCostsGraph::OnPointerExit(PointerEvent&) {
    if (std::exchange(_isEntered, false))
        OnExited();
}

void DeckMagicaCostsGraph::OnPointerClick(PointerEvent& event) {
    if (!IsTouchDevice())
        return;
    // What the mouse has opened offers a finger no way to close it, so it opens anew.
    OnPointerExit(event);
    OnClicked();
}

void DeckMagicaCostsWidget::Created() {
    if (BkdButton)
        BkdButton->OnClick.Add(this, [this] { ToggleVisibility(false); });
}

void DeckMagicaCostsWidget::Enabled() {
    // A finger needs this button to close the widget, while a mouse only has to leave the graph.
    if (BkdButton)
        BkdButton->Object().SetActive(IsTouchDevice());
}

void DeckMagicaCostsWidget::UpdateUI(const InventoryDeck& deck) {
    using enum ClientCardData::TrackedSubType;
    MagicaCostsGraph->UpdateGraph(deck);
    UpdateColorCounts(deck);
    const std::pair<Ref<Label>, ClientCardData::TrackedSubType> kinds[] = {
        {CreatureCountText, Creature}, {ActionCountText, Spell},      {ItemCountText, Item},
        {SupportCountText, Support},   {ProphecyCountText, Prophecy},
    };
    for (const auto& [label, kind] : kinds) {
        if (label)
            label->SetText(std::to_string(deck.trackedSubTypeHistogram[size_t(kind)]));
    }
}

void DeckMagicaCostsWidget::UpdateColorCounts(const InventoryDeck& deck) {
    std::vector<ColorSubType> colors = UIDeckUtils::ColorsOf(deck);
    if (colors.size() > ColorAttributeSummaries.size())
        Log::Warning(Format("UI needs to support decks with {0} colors", ColorAttributeSummaries.size()));
    // Summaries without a colour are hidden, and colours beyond the last summary are left out.
    // With three summaries and two colours, the third one goes.
    for (size_t i = 0; i < ColorAttributeSummaries.size(); i++) {
        const ColorAttributeSummary& summary = ColorAttributeSummaries[i];
        summary.parent->SetActive(i < colors.size());
        if (i >= colors.size())
            continue;
        summary.icon->SetSprite(
            UIResourceManager::Instance()->GetAttributeIcon(colors[i], UIResourceManager::AttributeIconSize::Small));
        summary.countText->SetText(std::to_string(deck.GetColorCount(colors[i])));
    }
}
