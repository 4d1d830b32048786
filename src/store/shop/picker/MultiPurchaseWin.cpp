/*
 * Lets the player choose how many of one catalog item to buy with gold. SetData must come first,
 * because drawing, counting and the gold button all read _item. The plus and minus buttons, the up
 * and down keys and typed digits lead to SetPackPurchaseCount, which bounds the number by the
 * purse and has UpdateUi redraw prices and wrappers. The picture arrives later from a routine, so
 * a pack's wrappers stay hidden until it is there. Confirming raises an event with the item's key
 * and the count; the purchase itself is not made here.
 */
#include "store/shop/picker/MultiPurchaseWin.h"

#include <algorithm>
#include <charconv>

#include "assets/UIResourceManager.h"
#include "base/Text.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "engine/ui/TextField.h"
#include "store/packs/PackAssetData.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/display/UiTickerTextAnimation.h"
#include "ui/input/EventTriggers.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(MultiPurchaseWin, _quorrinWindow, _titleLbl, _descriptionLbl, _goldButton, _closeButton, _goldFeeText,
         _packCountText, _totalCostText, _moreButton, _lessButton, _countText, _wrappers, _wares);

static int32_t ParseCount(const std::string& text) {
    int32_t count = 0;
    // from_chars leaves count untouched when the text has no leading number or the number does not
    // fit, so both cases answer 0. SetPackPurchaseCount raises that to 1.
    std::from_chars(text.data(), text.data() + text.size(), count);
    return count;
}

// The catalog names a single pack after its set: "packs_core_1", "packs_core_legendary" or "packs_core_premium".
static const PackAssetData::Kind* FindPack(const std::string& itemKey) {
    const std::vector<std::string> words = Text::Split(itemKey, '_');
    // Keys that do not split into exactly three words are not treated as packs; SetData then shows
    // them as other wares.
    const auto* pack = words.size() == 3 && words[0] == "packs" ? PackAssetData::Find("cardpack_" + words[1]) : nullptr;
    if (!pack)
        return nullptr;
    using enum PackTier;
    // The first lookup only leads to the set; the tier picks the kind within it.
    // "packs_core_premium" finds "cardpack_core" and then asks that set for its Premium key. A
    // last word other than "legendary" or "premium", such as "1", means Regular.
    return PackAssetData::Find(pack->Set.PackKey(words[2] == "legendary" ? Legendary
                                                 : words[2] == "premium" ? Premium
                                                                         : Regular));
}

::Transform& MultiPurchaseWin::GetGoldButtonTransform() const {
    return _goldButton->Transform();
}

void MultiPurchaseWin::Created() {
    // Item and count are read at the moment of the click, so the event carries what the window
    // shows then.
    _goldButton->OnClick.Add(this, [this] { OnPurchaseConfirm(_item->itemKey, _purchaseCount, CurrencyType::Gold); });
    _closeButton->OnClick.Add(this, [this] { AnimationUtils::PlayStandardOutAnimation(Object()); });
    // Neither button checks a limit, since SetPackPurchaseCount bounds what they ask for.
    _moreButton->OnClick.Add(this, [this] { SetPackPurchaseCount(_purchaseCount + 1); });
    _lessButton->OnClick.Add(this, [this] { SetPackPurchaseCount(_purchaseCount - 1); });

    _countText->SetFilter(
        [](const std::string&, int, char32_t typed) { return typed >= U'0' && typed <= U'9' ? typed : 0; });
    _countText->OnValueChanged.Add(this, &MultiPurchaseWin::UpdatePackPurchaseText);
    // Leaving the field empty brings the number back: its text parses as 0, which differs from the
    // count of 1, so "1" is written and the gold button works again.
    _countText->OnEndEdit.Add(this, [this](const std::string&) { SetPackPurchaseCount(_purchaseCount); });
    // A click selects the old number. A digit typed beside it would order ten times as many.
    _countText->Object().AddComponent<EventTrigger>()->Add(
        EventTriggerType::Click, [this](const PointerEvent&) { _countText->SelectAllText(); });

    if (PlatformUtils::IsGamepadAllowed())
        _goldButton->Object()
            .GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
            ->SetKey("store.purchaseButton.gamepad");
    ListenToKeys();
}

void MultiPurchaseWin::ListenToKeys() {
    _quorrinWindow->SubmitHandler = Bound(this, [this](UiEvent& event) {
        event.Use();
        if (Selection::TakesReturn(&_goldButton->Object()))
            _goldButton->Click();
    });
    Object().AddComponent<MoveEventTrigger>()->Handler = Bound(this, &MultiPurchaseWin::HandleMove);
}

// Keys go through the buttons' own click handlers, so they share the limits. Left and right do
// nothing here.
void MultiPurchaseWin::HandleMove(MoveEvent& event) {
    if (event.Direction == MoveDirection::Up)
        _moreButton->Click();
    else if (event.Direction == MoveDirection::Down)
        _lessButton->Click();
}

void MultiPurchaseWin::SetData(const Ptr<CatalogItem>& item) {
    _item = item;
    _titleLbl->SetText(item->detailsTitle);
    _titleLbl->GetComponent<UiTickerTextAnimation>()->StartTicker(_titleLbl);
    _descriptionLbl->SetText(item->detailsDescription);
    // The earlier load has to stop before its results are cleared, or it could still deliver the
    // previous item's picture into this one.
    _pictureLoad.Stop();
    // A null wrapper also tells users of Wrapper() that the item is not a pack, or that its
    // picture has yet to come.
    _wrapper = nullptr;
    _wares->Object().SetActive(false);
    if (const PackAssetData::Kind* pack = FindPack(item->itemKey)) {
        auto show = [this](const Asset<Sprite>& wrapper) {
            _wrapper = wrapper;
            ShowWrappers();
        };
        _pictureLoad = StartRoutine(UIResourceManager::RequestImageSprite(pack->IconPath, show));
    } else {
        auto show = [this](const Asset<Sprite>& picture) { _wares->Show(*_item, picture); };
        _pictureLoad = StartRoutine(StoreImageUtils::LoadStoreImageRoutine(StoreImageUtils::SourceOf(*item), show));
    }
    SetPackPurchaseCount(1);
}

// Bounds the wish by what the gold pays for: with 350 gold and a price of 100, a wish for 5
// becomes 3 and a wish for 0 becomes 1. The field is written silently so that the change does not
// come back through UpdatePackPurchaseText.
void MultiPurchaseWin::SetPackPurchaseCount(int32_t value) {
    // What is free, also since the window is open, is handed out one at a time.
    const int32_t affordable = _item->priceGold > 0 ? ShopAccess::Gold().value_or(0) / _item->priceGold : 1;
    // The lower bound is applied last. It wins when the purse is unknown or too small and
    // affordable is 0, so the count never falls below 1.
    _purchaseCount = std::max(1, std::min(value, affordable));
    // Whoever is typing a number that can be had keeps it as it is.
    if (!_countText->HasFocus() || ParseCount(_countText->Text()) != _purchaseCount)
        _countText->SetTextSilently(std::to_string(_purchaseCount));
    UpdateUi();
}

void MultiPurchaseWin::UpdatePackPurchaseText(const std::string& text) {
    if (!text.empty())
        return SetPackPurchaseCount(ParseCount(text));
    // An empty field counts as one, but stays empty until the player types or leaves it.
    _purchaseCount = 1;
    // SetPackPurchaseCount would write "1" into the field here and disturb the typing, so only the
    // rest is redrawn.
    UpdateUi();
}

void MultiPurchaseWin::UpdateUi() {
    _goldFeeText->SetText(std::to_string(_item->priceGold));
    _packCountText->SetText(std::to_string(_purchaseCount));
    _totalCostText->SetText(std::to_string(_item->priceGold * _purchaseCount));
    // While the field is empty the count of 1 is not visible in it, so buying waits for a number.
    _goldButton->SetInteractable(!_countText->Text().empty());
    ShowWrappers();
}

void MultiPurchaseWin::ShowWrappers() {
    constexpr float Height = 90, SecondsToFall = 0.15f;
    for (size_t i = 0; i < _wrappers.size(); i++) {
        SceneObject& wrapper = *_wrappers[i];
        // A count of 3 shows wrappers 0 to 2. Counts beyond the number of wrappers show them all.
        const bool isShown = _wrapper && static_cast<int32_t>(i) < _purchaseCount;
        // Only a wrapper that was hidden gets the sprite and falls into place; those already
        // standing are left alone. A redraw while _wrapper is null hides them all, so they take
        // the new picture when they reappear.
        if (isShown && !wrapper.IsActiveSelf()) {
            auto& rectangle = static_cast<Rectangle&>(wrapper.Transform());
            // After quick presses the wrapper may still be falling. Its place of rest is needed below.
            Tween::FinishAll(rectangle);
            wrapper.FindChild("Picture")->GetComponent<Image>()->SetSprite(_wrapper);
            const Vector2 rest = rectangle.AnchoredPosition();
            Tween::AnchoredPosition(
                rectangle, rest, {.From = rest + Vector2(0, Height), .Seconds = SecondsToFall, .Curve = Curve::EaseIn});
        }
        wrapper.SetActive(isShown);
    }
}
