/*
 * Presents rewards page by page and tells the caller when the player closes the window. Show
 * flattens the rewards into _entries, and ShowPage maps a stretch of these onto the fixed card
 * slots. Gold and gems appear just when there are no entries. _onHiddenCallback doubles as the
 * mark that the window is shown, so it is never left empty while open, and Dismiss clears it.
 */
#include "story/map/ChapterEventRewardsWin.h"

#include <algorithm>

#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "config/GameManager.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(ChapterEventRewardsWin, _background, _gemRewardContainer, _gemRewardAmt, _goldRewardContainer, _goldRewardAmt,
         _okButton, _nextBtn, _prevBtn, _cardRewardsUi);

void ChapterEventRewardsWin::Created() {
    _background->OnClick.Add(this, &ChapterEventRewardsWin::Hide);
    _okButton->OnClick.Add(this, &ChapterEventRewardsWin::Hide);
    _nextBtn->OnClick.Add(this, [this] { ShowPage(_paginationIndex + 1); });
    // The index is unsigned and would wrap below 0; ShowPage hides this button on page 0.
    _prevBtn->OnClick.Add(this, [this] { ShowPage(_paginationIndex - 1); });
    for (const Ref<DeckCard>& slot : _cardRewardsUi)
        slot->ToggleGlowOnHover(false);
}

auto ChapterEventRewardsWin::ListEntries(const std::vector<AcceptRewardResult>& rewards) -> std::vector<Entry> {
    const CardSharedGraphics& looks = *GameManager::Instance().Config->CardSharedGraphics;
    std::vector<Entry> entries;
    for (const AcceptRewardResult& reward : rewards) {
        for (const AcceptRewardResult::ItemType& item : reward.items) {
            // A card is entered once per copy: typeId 7 with a count of 2 gives 7, 7. A negative
            // count is raised to 0, because insert would take it as a huge size.
            if (item.type == "card")
                entries.insert(entries.end(), std::max(item.count, 0), item.typeId);
            // Unknown backs come out null and are dropped, as are those of the default type.
            Ptr<CardBackData> back = item.type == "inventory" ? looks.FindCardBackData(item.typeId) : nullptr;
            if (back && back->Type != CardBackType::Default)
                entries.emplace_back(back);
        }
    }
    // Sorts by the variant's alternative, cards (0) before backs (1). Being stable, it keeps the
    // order of the rewards within both groups.
    std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return entry.index(); });
    return entries;
}

void ChapterEventRewardsWin::Show(const std::vector<AcceptRewardResult>& rewards,
                                  std::function<void()> onHideCallback) {
    // IsShown and Dismiss take an empty callback to mean a hidden window, so a caller without one
    // gets a function that does nothing.
    if (!onHideCallback)
        onHideCallback = [] {};
    _entries = ListEntries(rewards);
    int32_t gold = 0, gems = 0;
    for (const AcceptRewardResult& reward : rewards) {
        gold += reward.gold;
        gems += reward.gems;
    }
    if (_entries.empty() && gold <= 0 && gems <= 0)
        return onHideCallback();

    _onHiddenCallback = std::move(onHideCallback);
    AnimationUtils::PlayStandardInAnimation(Object());
    _goldRewardContainer->SetActive(_entries.empty() && gold > 0);
    _goldRewardAmt->SetText(std::to_string(gold));
    _gemRewardContainer->SetActive(_entries.empty() && gems > 0);
    _gemRewardAmt->SetText(std::to_string(gems));
    ShowPage(0);
}

bool ChapterEventRewardsWin::Fill(DeckCard& slot, const Entry& entry) {
    const auto* back = std::get_if<Ptr<CardBackData>>(&entry);
    // Slots are reused from page to page, so a card has to clear the name that a back may have
    // left here.
    slot.Object().FindChild("Name")->GetComponent<Label>()->SetText(back ? Localized((*back)->NameTextKey.RawKey) : "");
    if (back) {
        slot.ToggleDisplay(true);
        slot.ShowRewardCardBack(*back);
        return true;
    }
    Ptr<Card> card = GameManager::Instance().GetCard(std::get<int32_t>(entry));
    // An id without a known card leaves the slot to ShowPage, which hides it.
    if (!card)
        return false;
    slot.ToggleDisplay(true);
    slot.ShowCardFront();
    DeckCardContextHandler::SetContext(slot, card);
    return true;
}

void ChapterEventRewardsWin::ShowPage(size_t page) {
    _paginationIndex = page;
    // With 3 slots and 7 entries, page 2 starts at entry 6. After the loop next is 9, not below 7,
    // so the next button goes off.
    size_t next = page * _cardRewardsUi.size();
    std::vector<Ref<Selectable>> shown;
    for (const Ref<DeckCard>& slot : _cardRewardsUi) {
        if (next < _entries.size() && Fill(*slot, _entries[next]))
            shown.push_back(slot->GetDefaultSelectable());
        else
            slot->ToggleDisplay(false);
        // Advances for unfilled slots too, so that page boundaries depend on the slot count alone.
        next++;
    }
    UiSelectableUtils::NavigateInRow(shown, {.Down = _okButton});
    UiSelectableUtils::SetSelectableNavigation(*_okButton, shown.empty() ? nullptr : shown.front(), {}, {}, {});
    _prevBtn->Object().SetActive(page > 0);
    _nextBtn->Object().SetActive(next < _entries.size());
}

void ChapterEventRewardsWin::OnPageLeft(UiEvent& event) {
    event.Use();
    // At the first page the button is hidden and the input does nothing, though the event is used
    // up either way.
    if (_prevBtn->IsUsable())
        _prevBtn->OnClick();
}

void ChapterEventRewardsWin::OnPageRight(UiEvent& event) {
    event.Use();
    if (_nextBtn->IsUsable())
        _nextBtn->OnClick();
}

bool ChapterEventRewardsWin::HandleEscape() {
    Hide();
    return true;
}

void ChapterEventRewardsWin::Hide() {
    // Dismiss empties the member, so a copy is kept. Calling it last means the callback finds the
    // window marked as hidden and may call Show again.
    auto tell = _onHiddenCallback;
    Dismiss();
    if (tell)
        tell();
}

void ChapterEventRewardsWin::Dismiss() {
    // The exchange makes a repeated call harmless: the second finds no callback and plays no
    // animation.
    if (std::exchange(_onHiddenCallback, {}))
        AnimationUtils::PlayStandardOutAnimation(Object(), {.CompleteCallback = &DeckCard::HideHangers});
}
