/*
 * Shows cards gaining keywords, either one after another or keyword by keyword on several cards at
 * once. Both ways first compare the card's present model with one built from the message, then
 * play an effect for each difference and write the keyword's value into the present model
 * afterwards. The remaining attributes are updated here only when the keywords come alone, not
 * together with a buff. Cards without an object have nothing to animate and are passed to the
 * cemetery or item board updates.
 */
#include "cards/Card3D.h"
#include "cards/text/CardKeywords.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirector.h"
#include "match/board/effects/VisualDirectorData.h"
#include "match/sequences/SequenceUtils.h"
#include "match/sequences/effects/SequenceFxUtils.h"
#include "ui/localisation/LocalizationManager.h"

using CcgRpc::HistoryCard;
using namespace SequenceFxUtils;

namespace {

// One card's gain: the keywords to show, the object that shows them and the new model that
// supplies their values. Without an object the list is empty too, so loops over it need no extra
// check.
struct KeywordAnimData {
    std::vector<AttributeType> diffKeywords;
    Ref<Card3D> affectedCard;
    Ptr<ClientCard> updateCard;
};

// `option` says which keywords of the new state count. Nothing for a card without an object.
KeywordAnimData FindGain(const BoardState& board, const HistoryCard& historyCard, GetKeywordListOption option) {
    auto card = board.FindCardByNetUid(historyCard.card_net_uid());
    if (!card || !card->ClientCard)
        return {};
    auto update = SequenceUtils::CreateClientCard(historyCard);
    auto gained = CardKeywords::GetKeywordList(*update, option);
    // The present model is read with Active whatever the option is, so a keyword the card already
    // has is never shown as new. A card with A whose new state has A and B gains B.
    for (AttributeType had : CardKeywords::GetKeywordList(*card->ClientCard, GetKeywordListOption::Active))
        std::erase(gained, had);
    return {std::move(gained), card, update};
}

Ptr<CardFxDefinition> DefaultKeywordFx() {
    return SequenceDataLookup::FindDefaultFxDefinition(CardFxAction::GainKeyword);
}

// The gain is taken by value, so the coroutine has its own copy for as long as it waits.
Routine ShowKeyword(Ref<BoardState> board, KeywordAnimData gain, AttributeType keyword,
                    Ptr<CardFxDefinition> definition, RepeatHandle repeats) {
    Ref<Card3D> card = gain.affectedCard;
    const PlayerControllerType owner = SequenceUtils::SideOf(card->OwnerNetId);
    auto aim = [&](VisualDirector& director) {
        director.SetData(board, owner, card, nullptr);
        director.SetCustomComponentData(
            VisualDirectorKeywordData{Localized(CardKeywords::GetKeywordTitleLocKey(keyword))});
    };
    co_await PlayFx(board, {.Definition = definition, .Owner = owner, .Source = card, .Repeats = repeats, .Aim = aim});
    // Written after the effect, so that the card does not show the keyword before it has been
    // played. Only this keyword is copied; other changes in the new model stay out.
    card->ClientCard->SetAttribute(keyword, gain.updateCard->GetAttributeValue(keyword));
    card->RefreshAllVisuals(board);
}

}  // namespace

Routine SequenceUtils::PlayGainKeywords(Ptr<MatchLogAnimationData> data, Ref<BoardState> board, KeywordGain kind) {
    if (!data->ActionData)
        co_return;
    const bool comesWithBuff = kind == KeywordGain::WithBuff;
    // Together with a buff the usual keyword effect is played; otherwise the message decides which
    // one.
    auto definition = comesWithBuff ? DefaultKeywordFx() : FindFxDefinition(*data);
    // One handle for the whole sequence, so that the effects of its cards and keywords count as
    // repeats of each other.
    RepeatHandle repeats = NewRepeatHandle();
    for (const HistoryCard& historyCard : data->ActionData->affected_cards_array()) {
        // Compared when the card's turn comes, after the changes made for the cards before it.
        KeywordAnimData gain = FindGain(*board, historyCard, GetKeywordListOption::Active);
        for (AttributeType keyword : gain.diffKeywords) {
            co_await ShowKeyword(board, gain, keyword, definition, repeats);
            if (!comesWithBuff)
                UpdateModifiedAttributes(*board, *data, gain.affectedCard, historyCard);
        }
        if (!gain.affectedCard && !comesWithBuff)
            TryUpdateCemeteryModifiedAttributes(*board, historyCard);
        // Items also get this update when they have an object, and with a buff too.
        if (historyCard.item_owner_net_uid() != 0)
            TryUpdateItemBoardModifiedAttributes(*board, historyCard);
    }
}

// Always with the usual effect, and without the keywords that the cards have by themselves.
Routine SequenceUtils::PlayGainKeywordsSimultaneous(Ptr<MatchLogAnimationData> data, Ref<BoardState> board,
                                                    KeywordGain kind) {
    if (!data->ActionData)
        co_return;
    const auto& historyCards = data->ActionData->affected_cards_array();
    std::vector<KeywordAnimData> gains;
    std::vector<AttributeType> keywords;
    for (const HistoryCard& historyCard : historyCards) {
        // Cards without a gain are added as well: the last loop pairs gains and history cards by
        // index.
        gains.push_back(FindGain(*board, historyCard, GetKeywordListOption::Added));
        if (!gains.back().affectedCard && kind == KeywordGain::Alone)
            TryUpdateCemeteryModifiedAttributes(*board, historyCard);
        for (AttributeType keyword : gains.back().diffKeywords) {
            // Keeps the order of first appearance. If one card gains A and B and another B and C,
            // the rounds are A, B, C, and both cards show B together.
            if (std::ranges::count(keywords, keyword) == 0)
                keywords.push_back(keyword);
        }
    }

    for (AttributeType keyword : keywords) {
        std::vector<RoutineHandle> showing;
        for (const KeywordAnimData& gain : gains) {
            // The whole round is started before anything is awaited; awaiting inside this loop
            // would play the cards one after another.
            if (std::ranges::count(gain.diffKeywords, keyword) > 0)
                showing.push_back(board->StartRoutine(ShowKeyword(board, gain, keyword, DefaultKeywordFx(), nullptr)));
        }
        // A round lasts as long as its slowest card, and the next keyword starts after that.
        for (RoutineHandle routine : showing)
            co_await routine;
    }

    if (kind == KeywordGain::WithBuff)
        co_return;
    // Waits until the rounds are over, so that the other attributes do not change while keywords
    // are still being shown.
    for (int i = 0; i < historyCards.size(); i++) {
        if (Ref<Card3D> card = gains[static_cast<size_t>(i)].affectedCard)
            UpdateModifiedAttributes(*board, *data, card, historyCards[i]);
    }
}
