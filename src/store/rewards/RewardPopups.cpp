/*
 * Drives the windows that show what a reward has brought: a list of cards, a new deck, or the
 * cards of one attribute. For the lists, SetData activates and fills the window, then Show plays
 * the entry animation and calls HandleShown at its end. Closing starts an animation, and the
 * completion events are raised from Disabled, when the window turns inactive. As the windows are
 * used again, SetData has to replace what the last reward left behind.
 */
#include "store/rewards/RewardPopups.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "config/GameManager.h"
#include "config/cards/DeckInfo.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "store/rewards/RewardCardGrid.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(RewardListWin, _rows, _closeBtn);

void RewardListWin::Created() {
    _closeBtn->OnClick.Add(this, &RewardListWin::HandleClose);
}

void RewardListWin::Show(float delay) {
    // The rows ignore the pointer until the entry animation has ended.
    _rows->FollowsPointer = false;
    auto shown = [this] {
        _rows->FollowsPointer = true;
        HandleShown();
    };
    AnimationUtils::PlayStandardInAnimation(Object(), {.CompleteCallback = Bound(this, shown), .Delay = delay});
}

void RewardListWin::HandleClose() {
    AnimationUtils::PlayFadeOutAnimation(Object());
}

// --- Many cards ---

DESCRIBE(CollectionRewardsWin) {}

std::vector<CardRow> CollectionRewardsWin::RowsOf(const std::vector<AcceptRewardResult::ItemType>& cardList) {
    std::vector<CardRow> rows;
    // Items A, B, A give two rows in order of first appearance: A with 2 copies and B with 1. An
    // unknown card is logged and gets no row.
    for (const auto& item : cardList) {
        Ptr<Card> card = GameManager::Instance().GetCard(item.typeId);
        if (!card)
            Log::Error(Format("Could not find card in deck with typeId: {0}. Skipping it.", item.typeId));
        else if (auto row = std::ranges::find(rows, card, &CardRow::Card); row != rows.end())
            row->Count++;
        else
            rows.push_back({card, 1, item.isPremium});
    }
    return rows;
}

void CollectionRewardsWin::SetData(const std::vector<AcceptRewardResult::ItemType>& cardList) {
    Object().SetActive(true);
    _rows->SetRows(RowsOf(cardList));
}

// --- A deck ---

DESCRIBE(NewDeckRewardsWin, _titleLbl, _descLbl, _deckCard);

void NewDeckRewardsWin::SetData(const DeckInfo& deckInfo) {
    Object().SetActive(true);
    _titleLbl->SetKey(deckInfo.DisplayNameLocKey);
    _descLbl->SetKey(deckInfo.DescriptionLocKey);
    _rows->SetRows(CardRow::OfDeck(deckInfo));
    // The size becomes an int before 1 is taken off, so an empty deck gives -1 instead of a
    // wrapped unsigned number.
    _featuredCardIndex = static_cast<int>(deckInfo.Cards.size()) - 1;
    _featuredCard = deckInfo.Cards.empty() ? nullptr : CardRow::Named(deckInfo.Cards.back().TypeName, 1).Card;
    // Hides the card of an earlier deck until HandleShown brings in the new one.
    _deckCard->ToggleDisplay(false);
}

void NewDeckRewardsWin::HandleShown() {
    if (!_featuredCard)
        return;
    auto appear = [this] {
        _deckCard->ToggleDisplay(true);
        UiSelectableUtils::LeadNowhere(*_deckCard->GetDefaultSelectable());
        DeckCardContextHandler::SetContext(*_deckCard, _featuredCard);
    };
    // The card is switched on by OnBegin, after the delay, so it stays out of sight until it
    // starts to grow from a tenth of its size.
    Tween::Scale(_deckCard->Transform(), Vector3::One,
                 {.From = Vector3::One * 0.1f,
                  .Seconds = 0.4f,
                  .Delay = 0.2f,
                  .Curve = Curve::StrongEaseOut,
                  .OnBegin = Bound(this, appear)});
}

void NewDeckRewardsWin::HandleClose() {
    // The tween goes first: if the window is closed during the delay, appear would otherwise show
    // the card again after it was hidden.
    Tween::StopAll(_deckCard->Transform());
    _deckCard->ToggleDisplay(false);
    RewardListWin::HandleClose();
}

// --- An attribute ---

DESCRIBE(TraitCardsRewardWin, _titleLbl, _bodyLbl, _traitImages, _cardParent, _continueBtn);

void TraitCardsRewardWin::Created() {
    _continueBtn->OnClick.Add(this, &TraitCardsRewardWin::HandleOnContinueClick);
    UiSelectableUtils::SetSelectableNavigation(*_continueBtn, nullptr, nullptr, nullptr, nullptr);
    if (PlatformUtils::IsGamepadAllowed())
        _continueBtn->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey("common.dialog.ok.gamepad");
}

void TraitCardsRewardWin::HandleOnContinueClick() {
    AnimationUtils::PlayStandardOutAnimation(Object());
}

void TraitCardsRewardWin::SetData(RewardContainerType type, const std::vector<Ref<Card3D>>& cardList) {
    const std::string trait = TraitOfBook(type);
    // StrengthBook gives "rewards.containers.StrengthIntro.title". The type should be a book,
    // since any other leaves the place of the trait empty.
    _titleLbl->SetKey(Format("rewards.containers.{0}Intro.title", trait));
    _bodyLbl->SetKey(Format("rewards.containers.{0}Intro.description", trait));
    for (const Ref<SceneObject>& image : _traitImages->Children())
        image->SetActive(image->Name() == "Image_" + trait);
    // The list of card views grows but never shrinks. After five cards, a call with three fills
    // the first three views and hides the other two.
    while (_deckCardList.size() < cardList.size())
        _deckCardList.push_back(CardFactory::Instance()->CloneDeckCard(_cardParent.Get()));
    for (size_t i = 0; i < _deckCardList.size(); ++i) {
        _deckCardList[i]->ToggleDisplay(i < cardList.size());
        if (i < cardList.size())
            DeckCardContextHandler::SetContext(*_deckCardList[i], cardList[i]->ClientCard->BaseCard);
    }
}
