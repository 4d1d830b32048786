/*
 * Shows one card in a popup and lets the player make or melt copies of it through the shared
 * crafting service. Show points the service at the card, and UpdateUi then draws both buttons from
 * the service's state. A press runs from its handler, for melting by way of up to two questions,
 * to Craft, which applies the change and redraws. Changes stay pending, and can be undone, until
 * HandleHidden passes them on or Destroyed sends them. As the service may meanwhile turn to
 * something else, each step fetches it anew through CraftingOfCard.
 */
#include "collection/popups/CardInfoPopupController.h"

#include "assets/UIResourceManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "collection/popups/CollectionDialogs.h"
#include "config/GameManager.h"
#include "config/cards/CardCopies.h"
#include "config/cards/CardSet.h"
#include "engine/Bound.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/hints/MenuHints.h"
#include "menu/overlay/CurrencyWidget.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Crafting.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/StillHands.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/loading/LoadingForCallback.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(CardInfoPopupController, CardHolder, _uiDeckCard, _legendaryCardPadding, _craftingContainer, _sellButton,
         _purchaseButton, _benchAnimator, _currencyWidget, _setIcon, _sourceText, _availabilityText);

// The triggers that Craft sets on the bench.
static const AnimatorNeeds needs("collection/Bench", {}, {"Make", "Melt"});

namespace {

// Serves as label and as mark: ShowButton knows an undo face by this key.
constexpr char UndoKey[] = "cardinfo.undoButton";
constexpr float FurtherForUndo = 10;
constexpr float AsWideAsText = 0;
constexpr float WidthOfReason = 300;

// An empty key hides the whole text object, so that no text of the card shown before remains.
void ShowKey(LocalizeScrivenTelvo& text, const std::string& key) {
    text.Object().SetActive(!key.empty());
    if (!key.empty())
        text.SetKey(key);
}

Ptr<CardSet> FindSetOf(const Ptr<Card>& card) {
    for (const Ptr<CardSet>& set : GameManager::Instance().Config->CardCollection) {
        if (std::ranges::count(set->Cards, card) > 0)
            return set;
    }
    return nullptr;
}

// Two attributes and the neutral one, of which no deck could be built any more; empty while any deck still can.
std::vector<ColorSubType> CheckValidDecksPossibleAfterCraft(const InventoryCardType& sold, int32_t numSold) {
    // Works on the collection as it would be after the sale. For each attribute it adds up the
    // usable copies, then tries each pair of attributes together with the neutral cards. One pair
    // that reaches the deck size is enough to allow the sale.
    constexpr int32_t DeckSize = 50;
    std::map<ColorSubType, int32_t> totals;
    for (const auto& [hash, type] : ServicesManager::Instance()->Inventory->CardTypeLookup()) {
        int32_t owned = type->numRegular + type->numPremium;
        // Copies beyond the limit can't go into a deck. With a limit of 3, selling one of 4 copies
        // still leaves min(3, 3) = 3, while selling one of 3 leaves 2. A color whose last copy is
        // sold keeps an entry of 0 and so still takes part in the pairs.
        for (ColorSubType color : owned > 0 ? type->ColorSubTypes : std::vector<ColorSubType>())
            totals[color] += std::min(owned - (hash == sold.TypeHash ? numSold : 0), type->MaxCopies());
    }
    // Gives 0 if no neutral card is owned. The entry is then removed, so that the loops below pair
    // attributes only.
    int32_t neutral = totals[ColorSubType::Neutral];
    totals.erase(ColorSubType::Neutral);

    std::vector<std::vector<ColorSubType>> tooSmall;
    for (auto first = totals.begin(); first != totals.end(); ++first) {
        for (auto second = std::next(first); second != totals.end(); ++second) {
            // For example, 20 and 18 cards of two attributes with 12 neutral ones make exactly 50,
            // which is enough.
            if (first->second + second->second + neutral >= DeckSize)
                return {};
            tooSmall.push_back({first->first, second->first, ColorSubType::Neutral});
        }
    }
    // Picks a combination that has to do with the sold card, so that the tooltip names one of its
    // colors. A neutral card matches the first combination, as each contains Neutral. With fewer
    // than two attributes there are no combinations and the result is empty.
    for (ColorSubType color : sold.ColorSubTypes) {
        for (const std::vector<ColorSubType>& colors : tooSmall) {
            if (std::ranges::count(colors, color) > 0)
                return colors;
        }
    }
    return {};
}

// Names the decks that hold more copies of the card than `left` would cover. An inventory that is
// not ready gives an empty list, and the sale then goes on without a question.
std::vector<std::string> DecksThatLose(int32_t typeHash, CardCopies left) {
    Ref<Inventory> inventory = UIDeckUtils::ReadyInventory();
    std::vector<std::string> names;
    if (!inventory)
        return names;
    for (const Ptr<InventoryDeck>& deck : inventory->InventoryDescription()->decks) {
        auto line = std::ranges::find(deck->cards, typeHash, &InventoryDeck::DeckCard::typeHash);
        if (deck->isLocked || !deck->NeedsOwnedCards() || line == deck->cards.end())
            continue;
        // The two kinds are compared separately: if this gives 3 regular copies and only 2 are
        // left, the deck is named, however many premium copies there are.
        const CardCopies held = ReplaceMelted({line->numRegular, line->numPremium}, left);
        if (held.Regular > left.Regular || held.Premium > left.Premium)
            names.push_back(UIDeckUtils::GetUnparsedDeckName(deck->DisplayName()));
    }
    return names;
}

// The service calls a card craftable even if it can only be melted, and still after the last copy has been.
bool IsForSale(const Card& card, const InventoryCardType& type) {
    // For a card of the second sort one copy of either kind is enough, so a single premium copy
    // also opens the sale of regular ones.
    return card.CanBuy() || (card.CanBuyOncePurchased() && type.numRegular + type.numPremium > 0);
}

// The order of the tests decides which reason is shown: a full set of copies comes before the
// price, and the card's source is given only if it is not for sale at all.
const char* PurchaseTooltipKey(const Crafting& crafting, const Card& card) {
    if (crafting.CurrentCount() >= crafting.CurrentCardType()->MaxCopies())
        return "cardinfo.summon.tooltip.maxOwned";
    if (IsForSale(card, *crafting.CurrentCardType()))
        return crafting.CanPurchaseCard() ? "cardinfo.summon.tooltip.soulsummon" : "cardinfo.summon.tooltip.cantAfford";
    if (card.Source == CardSource::Exclusive)
        return "cardinfo.summon.tooltip.cannotsummonspecial";
    return card.Source == CardSource::Reward ? "cardinfo.summon.tooltip.cannotsummonreward"
                                             : "cardinfo.summon.tooltip.cannotsummonPromo";
}

}  // namespace

void CardInfoPopupController::Created() {
    // Left to themselves, the buttons would lead to the cards behind the dialog, which are nearer.
    _purchaseButton->SetNavigation({.Mode = NavigationMode::Explicit, .Down = _sellButton});
    _sellButton->SetNavigation({.Mode = NavigationMode::Explicit, .Up = _purchaseButton});
    _uiDeckCard->ToggleGlowOnHover(false);
    // Kept because ShowButton overwrites the distance each time; adding to the current value would
    // push the tooltip further away with every undo.
    _defaultButtonTooltipDistance = _sellButton->GetComponent<TooltipTrigger>()->TooltipSettings.distanceFromAnchor;
    _sellButton->OnClick.Add(this, &CardInfoPopupController::HandleOnSellBtnPressed);
    _purchaseButton->OnClick.Add(this, &CardInfoPopupController::HandleOnPurchaseBtnPressed);
}

// Show sets the service's card only if it can be crafted. Otherwise the service may still hold an
// earlier card, or the same one in the other kind, and the comparison keeps this dialog from
// changing that.
Ref<Crafting> CardInfoPopupController::CraftingOfCard() const {
    const Ref<Crafting>& crafting = ServicesManager::Instance()->Crafting;
    const Ptr<InventoryCardType>& type = crafting->CurrentCardType();
    return type && type->TypeHash == _cardTypeHash && crafting->IsPremiumMode() == _usePremium ? crafting : nullptr;
}

void CardInfoPopupController::Show(const Ptr<InventoryCardType>& cardType, bool usePremium,
                                   UIPopupWindow& popupWindow) {
    _isOpen = true;
    // Cleared on each opening, so DontSaveCraftingOnHide has to be called after Show.
    _dontSaveCraftingOnHide = false;
    _usePremium = usePremium;
    _cardTypeHash = cardType->TypeHash;
    popupWindow.SetTitleText(Localized("cardinfo.title"));
    // The start of hiding only sets the flag and plays the animation. Pending changes are handled
    // in HandleHidden, once the window is gone.
    popupWindow.SetBeginHideCallback(Bound(this, [this] {
        _isHiding = true;
        AnimationUtils::PlayQuickShrinkAnimation(CardHolder->Object());
    }));
    popupWindow.SetHideCallback(Bound(this, &CardInfoPopupController::HandleHidden));
    popupWindow.Show({.Object = &Object(),
                      .ShowCloseBtn = true,
                      .ClickingBackgroundTriggersHide = true,
                      .DefaultSelectable = &_purchaseButton->Object()});

    // Has to come before UpdateUi, which hides the crafting controls if the service is not set to
    // this card.
    if (cardType->CanCraft) {
        Crafting& crafting = *ServicesManager::Instance()->Crafting;
        crafting.SetCardType(cardType, usePremium);
        // The base for the change reported on closing: 500 gems now and 420 then are reported as
        // -80.
        _gemsAtShow = crafting.CurrentGems();
        MenuHints::Tell(MenuHints::OnSoulSummonShown);
    }
    ShowCard(GameManager::Instance().GetCard(_cardTypeHash));
    UpdateUi();
    AnimationUtils::PlayQuickGrowAnimation(CardHolder->Object());
}

void CardInfoPopupController::ShowCard(const Ptr<Card>& card) {
    CardHolder->Object().SetActive(true);
    DeckCardContextHandler::SetContext(*_uiDeckCard, card, _usePremium);
    // Makes a legendary card smaller than its holder, by 25 in width and height with the default
    // padding.
    const float padding = card->Rarity == CardRarity::Legendary ? _legendaryCardPadding : 0;
    _uiDeckCard->RectTransform().SetSize(CardHolder->Size() - Vector2(padding, padding));
    if (Ptr<CardSet> set = FindSetOf(card)) {
        // The dialog may be covered, and this object inactive, before the icon has come.
        auto resources = UIResourceManager::Instance();
        resources->StartRoutine(resources->GetSetIcon(set, Bound(_setIcon.Get(), &Image::SetSprite)));
        _setIcon->GetComponent<TooltipTrigger>()->SetLocKeys(
            {set->DisplayName.RawKey.empty() ? set->Name : set->DisplayName.RawKey});
    }
    const std::string& source = card->SourceString.RawKey;
    // A monthly card that has a source text gets a general message instead of its own. Without a
    // source text the line stays hidden for it too.
    ShowKey(*_sourceText,
            !source.empty() && card->Source == CardSource::Monthly ? "monthlies.undated.reward.message" : source);
}

void CardInfoPopupController::UpdateUi() {
    const Card& card = *GameManager::Instance().GetCard(_cardTypeHash);
    Ref<Crafting> crafting = CraftingOfCard();
    // The availability text and the crafting controls exclude each other.
    ShowKey(*_availabilityText, crafting ? "" : card.AvailabilityString.RawKey);
    _craftingContainer->SetActive(bool(crafting));
    if (!crafting) {
        // Without crafting, the amounts and the number of copies come from what the player owns
        // and not from the service's pending state.
        _currencyWidget->ShowOwnAmounts();
        if (Ptr<InventoryCardType> type = UIDeckUtils::FindCardType(_cardTypeHash))
            _uiDeckCard->SetOwnedCount(UIDeckUtils::GetCardOwnedCount(*type, _usePremium));
        return;
    }
    _uiDeckCard->SetOwnedCount(crafting->CurrentCount());
    // Only the display is capped: 100,250 gems are shown as 99,999.
    _currencyWidget->UpdateUi(0, std::min(crafting->CurrentGems(), CollectionDialogs::MaxGems_), 0);
    // UpdateSellButton may have set a fixed width for a long reason, which must not carry over to
    // the short tooltips.
    _sellButton->GetComponent<TooltipTrigger>()->TooltipSettings.fixedWidth = AsWideAsText;
    // The buttons undo crosswise: after a purchase the sell button takes it back, so it shows the
    // purchase price with a plus. In the same way the purchase button takes back a sale and shows
    // the sell price with a minus.
    if (crafting->HasPurchaseUndo())
        ShowUndo(*_sellButton, Format("+{0}", crafting->CurrentPurchasePrice()));
    else
        UpdateSellButton(*crafting, card);
    if (crafting->HasSellUndo())
        ShowUndo(*_purchaseButton, Format("-{0}", crafting->CurrentSellPrice()));
    else
        UpdatePurchaseButton(*crafting, card);
}

void CardInfoPopupController::ShowButton(Button& button, const ButtonFace& face) const {
    SceneObject& object = button.Object();
    auto label = object.FindChild("Label")->GetComponent<LocalizeScrivenTelvo>();
    // "Undo" has just become a button that makes or melts a card, so a press that comes too soon does not count.
    if (label->GetKey() != face.LabelKey && face.LabelKey != UndoKey)
        button.GetComponent<StillHands>()->Await();
    // Set only after the test above, which needs the label that the player has seen until now.
    label->SetKey(face.LabelKey);
    object.FindChild("Amount")->GetComponent<Label>()->SetText(face.Amount);
    object.FindChild("UndoFace")->SetActive(face.LabelKey == UndoKey);
    button.SetInteractable(face.IsEnabled);
    auto tooltip = button.GetComponent<TooltipTrigger>();
    tooltip->SetLocKeys({face.TooltipKey});
    tooltip->TooltipSettings.distanceFromAnchor =
        _defaultButtonTooltipDistance + (face.LabelKey == UndoKey ? FurtherForUndo : 0);
}

void CardInfoPopupController::ShowUndo(Button& button, const std::string& amount) const {
    // IsEnabled keeps its default of true, so an undo can be pressed whatever the rules for buying
    // and selling say.
    ShowButton(button, {.LabelKey = UndoKey, .Amount = amount, .TooltipKey = "cardinfo.summon.tooltip.undo"});
}

void CardInfoPopupController::UpdateSellButton(const Crafting& crafting, const Card& card) {
    const InventoryCardType& type = *crafting.CurrentCardType();
    // Some cards can be melted only above the limit: with a limit of 3, a fourth copy is spare and
    // the third is not.
    bool isSpare = card.CanSellWhenOverInventoryLimit() && crafting.CurrentCount() > type.MaxCopies();
    bool canSell = crafting.CanSellCard() && (card.CanSell() || isSpare);
    std::vector<ColorSubType> needed;
    // The collection is searched only if nothing else forbids the sale. The count covers the melts
    // already waiting and the one that this press would add.
    if (canSell)
        needed = CheckValidDecksPossibleAfterCraft(type, crafting.GetNumToSell() + 1);
    ShowButton(*_sellButton, {.LabelKey = "cardinfo.trapButton",
                              .Amount = Format("+{0}", crafting.CurrentSellPrice()),
                              .IsEnabled = canSell && needed.empty(),
                              .TooltipKey = canSell                       ? "cardinfo.summon.tooltip.soultrap"
                                            : type.Owned(_usePremium) < 1 ? "cardinfo.trap.tooltip.noneOwned"
                                                                          : "cardinfo.trap.tooltip.cantTrapSpecial"});
    // From here on the sale is refused only because no deck could be built. `needed` then has
    // exactly three entries, the two attributes and the neutral one, which fill the three places
    // of the message.
    if (needed.empty())
        return;
    auto name = [&](int i) { return Localized(UIDeckUtils::GetAttributeNameKey(needed[i])); };
    auto tooltip = _sellButton->GetComponent<TooltipTrigger>();
    // Removes the key that ShowButton has just set, as a finished text takes its place.
    tooltip->SetLocKeys({});
    tooltip->TooltipSettings.fixedWidth = WidthOfReason;
    tooltip->SetLocalizedMessages({Localized("cardinfo.trap.tooltip.novaliddecks", name(0), name(1), name(2))});
}

void CardInfoPopupController::UpdatePurchaseButton(const Crafting& crafting, const Card& card) {
    ShowButton(*_purchaseButton,
               {.LabelKey = "cardinfo.summonButton",
                .Amount = Format("-{0}", crafting.CurrentPurchasePrice()),
                .IsEnabled = IsForSale(card, *crafting.CurrentCardType()) && crafting.CanPurchaseCard(),
                .TooltipKey = PurchaseTooltipKey(crafting, card)});
}

void CardInfoPopupController::HandleOnPurchaseBtnPressed() {
    Ref<Crafting> crafting = CraftingOfCard();
    if (!crafting) {
        Log::Warning(
            "CardInfoPopupController.HandleOnPurchaseBtnPressed() called with invalid crafting CardType(0), this "
            "button "
            "should be hidden.");
        return UpdateUi();
    }
    // Follows the same test as UpdateUi, so that the press does what the button shows.
    Craft(crafting->HasSellUndo() ? &Crafting::UndoSell : &Crafting::Purchase);
}

// The player may have been signed off while a question was open.
void CardInfoPopupController::Craft(void (Crafting::*change)()) {
    Ref<Crafting> crafting = CraftingOfCard();
    if (!crafting)
        return UpdateUi();
    // Compared with the count afterwards to choose the animation. Taking back a sale raises it,
    // say from 2 to 3, and so plays "Make"; an unchanged count plays nothing.
    const int32_t before = crafting->CurrentCount();
    (*crafting.*change)();
    UpdateUi();
    if (int32_t copies = CraftingOfCard()->CurrentCount(); copies != before)
        _benchAnimator->SetTrigger(copies > before ? "Make" : "Melt");
}

void CardInfoPopupController::HandleOnSellBtnPressed() {
    Ref<Crafting> crafting = CraftingOfCard();
    if (!crafting) {
        Log::Warning(
            Format("CardInfoPopupController.HandleOnSellBtnPressed() called with invalid crafting CardType{0}, this "
                   "button should be hidden.",
                   _cardTypeHash));
        return UpdateUi();
    }
    // An undo needs no questions. A sale at the gem limit asks first, and the check of the decks
    // follows only after the player has agreed, so two questions can come one after the other.
    if (crafting->HasPurchaseUndo())
        Craft(&Crafting::UndoPurchase);
    else if (crafting->CurrentGems() >= CollectionDialogs::MaxGems_)
        CollectionDialogs::WarnOfGemOverflow(Bound(this, &CardInfoPopupController::SellUnlessDecksLose));
    else
        SellUnlessDecksLose();
}

void CardInfoPopupController::SellUnlessDecksLose() {
    Ref<Crafting> crafting = CraftingOfCard();
    if (!crafting)
        return UpdateUi();
    // The copies as they would be after the sale. With 3 regular and 1 premium, selling a regular
    // one gives {2, 1} and selling the premium one {3, 0}.
    const int32_t left = crafting->CurrentCount() - 1, ofOtherKind = crafting->CurrentCardType()->Owned(!_usePremium);
    std::vector<std::string> decks =
        DecksThatLose(_cardTypeHash, _usePremium ? CardCopies{ofOtherKind, left} : CardCopies{left, ofOtherKind});
    if (decks.empty())
        return Craft(&Crafting::Sell);
    const char* key = decks.size() == 1   ? "soulTrap.modifyDecks.message.One"
                      : decks.size() == 2 ? "soulTrap.modifyDecks.message.Two"
                                          : "soulTrap.modifyDecks.message.Many";
    // The message takes two names. For a single deck this adds an empty second one, without which
    // decks[1] would not exist; for three or more it drops the rest.
    decks.resize(2);
    CollectionDialogs::Warn("soulTrap.modifyDecks.title", Localized(key, decks[0], decks[1]),
                            Bound(this, [this] { Craft(&Crafting::Sell); }));
}

bool CardInfoPopupController::HasPendingCrafts() const {
    Ref<Crafting> crafting = CraftingOfCard();
    return crafting && (crafting->HasPurchaseUndo() || crafting->HasSellUndo());
}

void CardInfoPopupController::HandleHidden() {
    // With _isOpen cleared first, Destroyed won't send the same changes a second time.
    _isOpen = _isHiding = false;
    if (_dontSaveCraftingOnHide || !HasPendingCrafts())
        return;
    const Ref<Crafting> crafting = CraftingOfCard();
    // A handler takes over the sending completely; it gets the change of gems since the dialog was
    // shown.
    if (OnReadyToFinalizeCrafting.HasHandlers())
        return OnReadyToFinalizeCrafting(_cardTypeHash, _usePremium, crafting->CurrentGems() - _gemsAtShow);
    const LoadingForCallback loading("CardInfoPopupController", {.HasClearBg = true, .FgDelay = 0.25f});
    // The callback holds its own copy of `loading`, as the local one is gone when the answer
    // comes. It ends the loading display whether the sending has worked or not.
    crafting->FinalizeCrafting([loading](bool) { loading.End(); });
}

// When a match begins or the client starts anew, the open dialog is destroyed. Its player has seen the gems change, so
// the change is sent.
void CardInfoPopupController::Destroyed() {
    // The services may already be gone at this point, and HasPendingCrafts would reach into them,
    // so they are tested first.
    if (_isOpen && ServicesManager::Instance() && HasPendingCrafts())
        CraftingOfCard()->SendHeldBack();
}
