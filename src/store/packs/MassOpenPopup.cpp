/*
 * Shows the progress of a mass opening and then its cards, sorted and split into pages. The calls
 * run from BeginMassOpen over UpdateMassOpenProgress to ReceiveMassOpenData, which fills
 * _massOpenData and shows the first page; HideMassOpenWin ends it. ShowPage is the centre: it cuts
 * the page out of _massOpenData, hands it to _rows, mends the selection, and starts one routine
 * that lets the stamps land and another that links them for navigation. The light and the pause
 * for the best card look only at the last entry, so they rest on the sort order.
 */
#include "store/packs/MassOpenPopup.h"

#include <algorithm>
#include <tuple>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "collection/cards/DeckCardSmall.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/input/Mouse.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/StillHands.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(MassOpenPopup, _rows, _results, _massOpenPageLeftBtn, _massOpenPageRightBtn, _moreCardsFx, _massOpenOkBtn,
         _massOpenProgress, _massOpenPagination, _loadingSpinner, _loadingCompleteFx, _bestLight, _placeOfLoneBest,
         _massOpenLoadingLoopFx, _loopSound, _rewardSound);

// What the log tells of a card that is not in the configuration, and of a double card's half that is not.
struct MissingTexts {
    const char* Card = "Card is null";
    const char* Half = "Component card in {0}:{1} is null.";
};

// A double card is sorted by its first half.
static Ptr<Card> FirstComponent(Ptr<Card> card, const MissingTexts& texts = {}) {
    if (!card)
        Log::Warning(texts.Card);
    // A half can be a double card itself, so this goes on until there is no further half. A
    // missing half makes the card null, which ends the loop and is returned; callers must cope
    // with it.
    while (card && card->HasSubtype(CardSubtype::Double) && !card->DoubleCardReferences.empty()) {
        Ptr<Card> half = GameManager::Instance().GetCard(card->DoubleCardReferences.front().resourceId);
        if (!half)
            Log::Error(Format(texts.Half, card->Name, card->ResourceId.Id));
        card = half;
    }
    return card;
}

static CardRarity GetCardRarity(const Ptr<Card>& card) {
    const Ptr<Card> face =
        FirstComponent(card, {"Card is null. Returning default CardRarity", "Component card in {0}:{1} is null"});
    return face ? face->Rarity : CardRarity::Common;
}

static std::vector<CardSubtype> GetCardColorSubtypes(const Ptr<Card>& card) {
    const Ptr<Card> face =
        FirstComponent(card, {"Card is null. Returning empty CardSubtype list",
                              "Component card in {0}:{1} is null. Returning empty CardSubtype list."});
    if (!face)
        return {};
    const Ptr<CardDefinition> definition = GameManager::Instance().LookUpCardDefinition(face);
    if (!definition) {
        Log::Error(Format("CardDefinition for {0}:{1} is null. Returning empty CardSubtype list.", face->Name,
                          face->ResourceId.Id));
        return {};
    }
    std::vector<CardSubtype> colours = definition->Subtypes;
    colours.insert(colours.end(), face->Subtypes.begin(), face->Subtypes.end());
    // The definition and the face both add subtypes. Only those from Strength to Neutral count as
    // colours, so this check relies on the order of the enum.
    std::erase_if(colours,
                  [](CardSubtype type) { return type < CardSubtype::Strength || type > CardSubtype::Neutral; });
    return colours;
}

// Ranks no colour as 0, a single colour by its distance from Strength, several colours as 5 and
// Neutral alone as 6. A card without colours thus shares its rank with a Strength card, and cost
// and name decide between them.
static int DetermineColorSortOrder(const std::vector<CardSubtype>& colours) {
    constexpr int SeveralColours = 5, Neutral = 6;
    if (colours.size() != 1)
        return colours.empty() ? 0 : SeveralColours;
    return colours[0] == CardSubtype::Neutral ? Neutral : int(colours[0]) - int(CardSubtype::Strength);
}

static int32_t GetCardManaCost(const Ptr<Card>& card) {
    const Ptr<Card> face = FirstComponent(card);
    return face ? face->GetIntegerAttribute(AttributeType::ManaCost) : 0;
}

static std::string GetCardName(const Ptr<Card>& card) {
    const Ptr<Card> face = FirstComponent(card);
    if (!face)
        return {};
    if (!face->NameKey.RawKey.empty())
        return Localized(face->NameKey.RawKey);
    Log::Warning(Format("Card localized name key is empty. {0}:{1}", face->Name, face->ResourceId.Id));
    return face->Name;
}

// Enlarged, a long name can be read on one line, which leaves the face free.
static void LayOutName(const DeckCardSmall& stamp, bool isLarge) {
    constexpr float SmallestEnlarged = 20;
    for (const Ref<Label>& label : stamp.Object().GetComponentsInChildren<Label>(Inactive::Include)) {
        if (label->Name() != "CardNameText")
            continue;
        TextFormat format = label->Format();
        format.Wraps = !isLarge;
        if (isLarge)
            format.SmallestSize = SmallestEnlarged;
        label->SetFormat(format);
    }
}

std::vector<CardRow> MassOpenPopup::SortMassOpenData(const Items& items) {
    std::vector<CardRow> rows;
    for (const auto& item : items) {
        const Ptr<Card> card = GameManager::Instance().GetCard(item.typeHash);
        // An item with 3 regular and 2 premium copies becomes two rows, one with 3 and one with 2;
        // a count of zero gives no row.
        for (const CardRow& row : {CardRow{card, item.numRegular, false}, CardRow{card, item.numPremium, true}}) {
            if (row.Count > 0)
                rows.push_back(row);
        }
    }
    if (rows.size() < 2)
        return rows;

    // The keys are worked out once for each row, because they need card lookups and translation
    // and may write to the log, which should not be repeated for each comparison.
    struct Entry {
        std::tuple<CardRarity, int, int32_t> Order;
        std::string Name;
        CardRow Row;
    };
    std::vector<Entry> entries;
    for (const CardRow& row : rows)
        entries.push_back({{GetCardRarity(row.Card), DetermineColorSortOrder(GetCardColorSubtypes(row.Card)),
                            GetCardManaCost(row.Card)},
                           GetCardName(row.Card),
                           row});
    // The name counts only when rarity, colour and cost are all equal, and is compared by the
    // rules of the current language. Premium comes last, as the two rows of one card are equal in
    // all else.
    StableSort(entries, [language = LocalizationManager::CurrentCultureName()](const Entry& a, const Entry& b) {
        if (a.Order != b.Order)
            return a.Order < b.Order;
        int byName = Text::Compare(a.Name, b.Name, language);
        return byName != 0 ? byName < 0 : a.Row.IsPremium < b.Row.IsPremium;
    });
    std::ranges::transform(entries, rows.begin(), &Entry::Row);
    return rows;
}

void MassOpenPopup::Created() {
    _stamps = _placeOfLoneBest->Parent()->FindChild("_deckTileParent");
    _usualPlace = _stamps->Transform().LocalPosition();
    _massOpenOkBtn->OnClick.Add(this, [this] { OnMassOpenOkClicked(); });
    _massOpenPageLeftBtn->OnClick.Add(this, [this] { ShowPage(_massOpenCurrentPage - 1); });
    _massOpenPageRightBtn->OnClick.Add(this, [this] { ShowPage(_massOpenCurrentPage + 1); });
    UiSelectableUtils::DisableNavigation(*_massOpenPageLeftBtn);
    UiSelectableUtils::DisableNavigation(*_massOpenPageRightBtn);
    _rows->OnRowPressed.Add(this, [this] {
        if (SettingsManager::UseGamepad())
            PressOk();
    });
    // Only systems that loop by themselves are kept. SetLoopingParticlesLoop switches looping on
    // again for the next opening, and would otherwise turn single bursts into endless ones.
    _massOpenLoopingParticles =
        _massOpenLoadingLoopFx->Object().GetComponentsInChildren<ParticleSystem>(Inactive::Include);
    std::erase_if(_massOpenLoopingParticles, [](const auto& system) { return !system->Loops(); });
}

// Nothing leads back from here but "OK".
static void SetWayBackOpen(bool isOpen) {
    if (auto navigation = MainMenuNavManager::Instance())
        navigation->SetBackBtnInteractable(isOpen);
}

void MassOpenPopup::Enabled() {
    SetWayBackOpen(false);
}

void MassOpenPopup::Disabled() {
    SetWayBackOpen(true);
    AudioPlaybackManager::StopEvent(_loopSound);
    RemoveCards();
}

void MassOpenPopup::EachFrame() {
    if (!_results->IsActiveSelf() || UiInputController::IsCovered(Object()))
        return;
    // Scrolling up turns back a page, scrolling down goes on. This clicks the buttons instead of
    // calling ShowPage, so a button that cannot be used stops it.
    const float wheel = Mouse::Wheel().y;
    if (wheel > 0)
        PressPageButton(-1);
    else if (wheel < 0)
        PressPageButton(1);
}

Ref<QuorrinWindow> MassOpenPopup::Window() const {
    return Object().GetComponentInParents<QuorrinWindow>(Inactive::Include);
}

void MassOpenPopup::SetLoopingParticlesLoop(bool loops) {
    for (const Ref<ParticleSystem>& system : _massOpenLoopingParticles)
        system->SetLoops(loops);
    loops ? _massOpenLoadingLoopFx->Play() : _massOpenLoadingLoopFx->StopEmitting();
    loops ? AudioPlaybackManager::PlayGenericEvent(_loopSound) : AudioPlaybackManager::StopEvent(_loopSound);
}

void MassOpenPopup::SetControlsActive(bool areActive) {
    for (SceneObject* control : {&_massOpenPageLeftBtn->Object(), &_massOpenPageRightBtn->Object(),
                                 &_massOpenPagination->Object(), &_massOpenOkBtn->Object()})
        control->SetActive(areActive);
}

void MassOpenPopup::RemoveCards() {
    _landing.Stop();
    _massOpenData.clear();
    if (_rows)
        _rows->Clear();
}

void MassOpenPopup::BeginMassOpen() {
    _results->SetActive(false);
    _loadingCompleteFx->SetActive(false);
    _massOpenProgress->Object().SetActive(false);
    _loadingSpinner->SetActive(true);
    AnimationUtils::PlayFadeInAnimation(Object(), {.DisableInteract = false});
    Window()->SelectAsDefault(&_massOpenOkBtn->Object());
    SetLoopingParticlesLoop(true);
}

void MassOpenPopup::UpdateMassOpenProgress(int32_t current, int32_t total) {
    _massOpenProgress->SetText(Localized("commerce.packs.openAllPacks.progress.text", current, total));
    _massOpenProgress->Object().SetActive(true);
}

void MassOpenPopup::ReceiveMassOpenData(const Items& items) {
    // The data must be in place before ShowPage, which counts the pages from it. The controls are
    // switched on below because HideMassOpenWin switches them off.
    _massOpenData = SortMassOpenData(items);
    _massOpenProgress->Object().SetActive(false);
    _loadingSpinner->SetActive(false);
    _loadingCompleteFx->SetActive(true);
    SetLoopingParticlesLoop(false);
    SetControlsActive(true);
    AnimationUtils::PlayStandardInAnimation(*_results, {.DisableInteract = false});
    ShowPage(0);
    AudioPlaybackManager::PlayGenericEvent(_rewardSound);
}

void MassOpenPopup::HideMassOpenWin() {
    // The window around it is hidden already, and must not bring it back the next time.
    if (!Object().IsActive())
        return Object().SetActive(false);
    SetLoopingParticlesLoop(false);
    _loadingSpinner->SetActive(false);
    _loadingCompleteFx->SetActive(false);
    _massOpenProgress->Object().SetActive(false);
    // Only the album fades.
    SetControlsActive(false);
    _bestLight->SetActive(false);
    RemoveCards();
    AnimationUtils::PlayFadeOutAnimation(Object(), {.DisableInteract = false});
}

void MassOpenPopup::PressPageButton(int step) {
    if (Ref<Button> button = step < 0 ? _massOpenPageLeftBtn : _massOpenPageRightBtn; button->Object().IsActive())
        button->Click();
}

void MassOpenPopup::PressOk() {
    if (_massOpenOkBtn->GetComponent<StillHands>()->HasBeenSeen())
        _massOpenOkBtn->Click();
}

int MassOpenPopup::PageCount() const {
    // Rounds up: 20 cards give (20 + 19) / 20 = 1 page, 21 give 2. No cards still make one page,
    // so that the clamp in ShowPage has a valid range.
    return std::max(1, (int(_massOpenData.size()) + _massOpenMaxItemsPerPage - 1) / _massOpenMaxItemsPerPage);
}

void MassOpenPopup::ShowPage(int page) {
    // Has to be read before SetRows fills the rows. If there are none yet, the selection starts at
    // the first stamp.
    bool isFirstUpdate = _rows->ShownRows().empty();
    _massOpenCurrentPage = page = std::clamp(page, 0, PageCount() - 1);
    _massOpenPageLeftBtn->SetInteractable(page > 0);
    _massOpenPageRightBtn->SetInteractable(page + 1 < PageCount());
    _moreCardsFx->SetActive(page + 1 < PageCount());
    _massOpenPagination->SetText(Format("{0}/{1}", page + 1, PageCount()));
    // With 45 cards, page 2 starts at index 40 and takes min(20, 5) = 5 rows.
    auto first = _massOpenData.begin() + page * _massOpenMaxItemsPerPage;
    std::vector<CardRow> rows(first,
                              first + std::min<ptrdiff_t>(_massOpenMaxItemsPerPage, _massOpenData.end() - first));
    // Unknown cards are dropped only after the page is cut, so a page can show fewer stamps than
    // it has entries, while the page numbers still count them.
    std::erase_if(rows, [](const CardRow& row) { return !row.Card; });
    _rows->SetRows(rows);
    SelectStamp(isFirstUpdate);
    _landing.Stop();
    _landing = StartRoutine(LandStamps());
    StartRoutine(UpdateMassOpenCardNavigation());
}

// At once: in the next frame the window would select "OK" in place of a stamp that is hidden now.
void MassOpenPopup::SelectStamp(bool selectsFirst) {
    const std::vector<Ref<DeckCardSmall>> stamps = _rows->ShownRows();
    const Ref<SceneObject> selected = Selection::Current();
    // After a page is turned, the selection stays if its object is still active. Otherwise it goes
    // to the last stamp, for instance when the new page has fewer cards.
    if (!stamps.empty() && (selectsFirst || !selected || !selected->IsActive()))
        Window()->SetSelectedGameObject(&(selectsFirst ? stamps.front() : stamps.back())->Object());
}

// The stamp must come from ShownRows, as it does in LandStamps, since back() needs at least one
// row. An unknown card counts as common and so gets no light.
bool MassOpenPopup::IsBest(const DeckCardSmall& stamp) const {
    return _massOpenCurrentPage + 1 == PageCount() && _rows->ShownRows().back().Get() == &stamp &&
           GetCardRarity(_massOpenData.back().Card) == CardRarity::Legendary;
}

// The cards land one after another, the last and best one after a pause.
Routine MassOpenPopup::LandStamps() {
    constexpr float Between = 0.03f, Fall = 0.14f, Suspense = 0.4f;
    _bestLight->SetActive(false);
    _stamps->Transform().SetLocalPosition(_usualPlace);
    const std::vector<Ref<DeckCardSmall>> stamps = _rows->ShownRows();
    // A tween left from an earlier landing would overwrite the scale set here, so it is stopped
    // first. The zero scale hides the stamps until their turn.
    for (const Ref<DeckCardSmall>& stamp : stamps) {
        Tween::StopAll(stamp->Transform());
        stamp->Transform().SetLocalScale(Vector3::Zero);
        stamp->Transform().SetLocalEulerAngles({});
    }
    // The landing times add up from a common start and not from each landing. After a frame of 0.1
    // seconds, the cards due at 0.03, 0.06 and 0.09 land together, and the next waits for 0.12.
    double due = GameTime::ExactNow();
    const bool isAlone = stamps.size() == 1;
    for (const Ref<DeckCardSmall>& stamp : stamps) {
        const bool isBest = IsBest(*stamp);
        LayOutName(*stamp, isBest && isAlone);
        if (isBest) {
            // The sound swells while the card is awaited.
            AudioPlaybackManager::PlayFxSfxAudio("Pack_reveallegendarycard", 0);
            co_await WaitSeconds(Suspense);
            due = GameTime::ExactNow();
            stamp->Transform().SetLocalEulerAngles({0, 0, 3});
            // Moves the parent by the gap between the two places, which brings the stamp onto
            // _placeOfLoneBest. With the stamp at x = 2 and the place at x = 5, the parent moves
            // by 3. The light is placed after this, or it would shine on the old spot.
            if (isAlone)
                _stamps->Transform().Translate(_placeOfLoneBest->Transform().Position() -
                                               stamp->Transform().Position());
            _bestLight->Transform().SetPosition(stamp->Transform().Position());
            _bestLight->SetActive(true);
        }
        // A stamp shrinks from 1.6 times its final size: an ordinary one from 1.6 to 1, a lone
        // best one from 2.88 to 1.8.
        const Vector3 size = Vector3::One * (!isBest ? 1 : isAlone ? 1.8f : 1.17f);
        auto land = [isBest] {
            if (!isBest)
                AudioPlaybackManager::PlayFxSfxAudio("album_stamp", 0);
        };
        Tween::Scale(stamp->Transform(), size,
                     {.From = size * 1.6f, .Seconds = Fall, .Curve = Curve::EaseIn, .OnEnd = land});
        // Several land at once where a frame is longer than the pause between them.
        due += Between;
        co_await WaitUntil([due] { return GameTime::ExactNow() >= due; });
    }
}

Routine MassOpenPopup::UpdateMassOpenCardNavigation() {
    // The grid places its rows at the end of the frame.
    co_await NextFrame();
    std::vector<Ref<Button>> slots;
    for (const Ref<DeckCardSmall>& row : _rows->ShownRows()) {
        Ref<Button> slot = row->GetComponent<Button>(), up, left;
        Vector2 place = Rectangle::Of(*slot).AnchoredPosition();
        // Stamps with the same x form a column, those with the same y a row. The last match wins,
        // which is the nearest one as long as the stamps come in grid order. With four columns,
        // the sixth stamp finds the second above it and the fifth to its left.
        for (const Ref<Button>& earlier : slots) {
            Vector2 other = Rectangle::Of(*earlier).AnchoredPosition();
            up = other.x == place.x ? earlier : up;
            left = other.y == place.y ? earlier : left;
        }
        UiSelectableUtils::SetSelectableNavigation(*slot, up, nullptr, left, nullptr);
        // The links back are set on the neighbours, since a stamp's lower and right neighbours are
        // not known yet when it is visited itself.
        if (up)
            UiSelectableUtils::UpdateSelectableNavigationDown(*up, slot);
        if (left)
            UiSelectableUtils::UpdateSelectableNavigationRight(*left, slot);
        slots.push_back(slot);
    }
    if (!slots.empty())
        UiSelectableUtils::SetSelectableNavigation(*_massOpenOkBtn, slots.back(), nullptr, nullptr, nullptr);
}
