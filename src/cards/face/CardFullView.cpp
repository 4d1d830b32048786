/*
 * Fills and arranges a card's face. SetCardData writes a card's values into the visual elements,
 * remembers what later steps need, such as its colours, its rarity and whether power and health
 * show, and hands the picture to Art. The arrangement follows from the layout, the form and the
 * length of the rules text. An element shows when both its caller and the current layout want it.
 * Texts are measured late, in LateFrame, so a new text can still change the arrangement after
 * SetCardData has returned.
 */
#include "cards/face/CardFullView.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Text.h"
#include "cards/CardSurroundings.h"
#include "cards/effects/MasterMaterialUtils.h"
#include "cards/face/CardElementScale.h"
#include "cards/face/MechanicIconController.h"
#include "cards/face/SharedCardArt.h"
#include "cards/text/CardKeywords.h"
#include "cards/text/CardTextTags.h"
#include "engine/ui/Rectangle.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(CardPartPlace, Part, Position, Scale, Size, Alignment, Letters);
DESCRIBE(CardArrangement, Layout, Form, PictureArea, WidePictureArea, Places);
DESCRIBE(CardFullView, _prefabType, Animator, StatsAnimator, DamageNumberAnimator, HealthNumberAnimator, StatusAnimator,
         CardBaseMeshRenderer, CardBackMeshRenderer, DamageNumberText, HealthNumberText, ProphecyVisuals,
         LegendaryFrame, LegendaryFrameForBoard, UniqueGem, SupportUseCountVisual, SupportUseCount,
         MechanicKeywordIconController, ScaleController, LoadingSpinner, ShadowCasters, SubtypeIcons, SubtypeIconsBoard,
         SubtypeBanners, SubtypeBannersBoard, _colouredParts, VisualElements, _cardGlowRoot, _faceRoot, _arrangements);

namespace {

using Element = CardVisualElement;

// Both limits still count as short: four lines of rules or a name of length 19 keep the short
// field, five lines or a length of 20 take the long one.
constexpr int LongTextLinesThreshold_ = 4;
constexpr size_t LongNameThreshold_ = 19;

constexpr char UsesTextKey_[] = "card.asset.label.uses";
constexpr char OngoingTextKey_[] = "card.asset.label.ongoing";
constexpr char UnlimitedUsesTextKey_[] = "card.asset.label.unlimited";
constexpr char InvasionTextKey_[] = "card.asset.label.invasion.level";

std::string TypeLineOf(const std::vector<CardSubtype>& subtypes) {
    constexpr std::pair<CardSubtype, const char*> Kinds[] = {
        {CardSubtype::Spell, "enum.brisel.enums.CardTypes.Spell"},
        {CardSubtype::Item, "enum.brisel.enums.Subtypes.Item"},
        {CardSubtype::Support, "enum.brisel.enums.Subtypes.Asset"},
    };
    // The first creature subtype wins, and a plus sign tells that more follow: a card with two of
    // them shows the first one's name and " +".
    auto first = std::ranges::find_if(subtypes, SubtypeUtils::IsCreatureSubtype);
    if (first != subtypes.end()) {
        std::string name = CardKeywords::GetLocalizedCardSubtypeValue(*first);
        return std::any_of(first + 1, subtypes.end(), SubtypeUtils::IsCreatureSubtype) ? Format("{0} +", name) : name;
    }
    // The order of the table decides, not that of the card: one that is both an item and a support
    // is called an item. With none of the three, the line stays empty.
    for (auto [kind, key] : Kinds) {
        if (Lists::Contains(subtypes, kind))
            return Localized(key);
    }
    return {};
}

void Show(const Ref<SceneObject>& object, bool isShown) {
    // Parts that the template lacks are passed over. The comparison matters because
    // UpdateFramesAndGem comes here in each frame for some cards, mostly without a change.
    if (object && object->IsActiveSelf() != isShown)
        object->SetActive(isShown);
}

}  // namespace

// --- Its life ---

void CardFullView::Prepare() {
    // The flag is set before the work is done, because SetLayoutStyle at the end calls Prepare
    // again. Set afterwards, the two would call each other without end.
    if (std::exchange(_isPrepared, true))
        return;
    for (CardVisualElementData& element : VisualElements)
        element.CardFullView = _faceRoot;
    // Gathered once, hidden ones included, since SetCardData writes the premium switch to the
    // renderers of this list and does not search again.
    for (const Ref<Renderer>& renderer : Object().GetComponentsInChildren<Renderer>(Inactive::Include)) {
        if (renderer->SharedMaterial() && renderer->SharedMaterial()->HasProperty("_PremiumSwitch"))
            _premiumFlagRenderers.push_back(renderer);
    }
    if (auto* cost = FindCardVisualElement(Element::Cost); cost && cost->Text)
        _costFontMaterialRegular = cost->Text->Material();
    UpdateFontRenderQueue();
    // The form must stand before SetLayoutStyle below arranges the parts. It then stays, as
    // SetIsInRow leaves the form of phones alone.
    if (PlatformUtils::IsMobileLayout())
        _form = CardFaceForm::OnPhone;
    MasterMaterialUtils::SetMaterialFloat(CardBackMeshRenderer, "_OneSided", 1);
    MasterMaterialUtils::SetMaterialTexture(CardBaseMeshRenderer, "_CardImage", Texture::Black());
    SetLayoutStyle(_cameraReference, _currentLayoutType, false);
}

void CardFullView::EachFrame() {
    // The card may turn towards the camera or away at any time, so this is checked in each frame,
    // but just for cards with something to show. For the others, the call that cleared the flags
    // has hidden the parts.
    if (_isLegendary || _allowUniqueGem)
        UpdateFramesAndGem();
    if (_waitsForTextures && !SharedCardArt::Instance().IsLoading())
        UpdateCardColor();
    // The wish stays set while the animator is missing, disabled or inactive, and is met in the
    // first frame in which it can be.
    if (_rebindAnimator && IsValid(StatusAnimator))
        RebindStatusAnimator();
}

void CardFullView::LateFrame() {
    // Animations have turned the card by now.
    for (CardVisualElementData& element : VisualElements)
        element.Update();
    UpdateDescriptionTextSize(false);
}

void CardFullView::Destroyed() {
    Art.DisposeAssets();
    Art.ReleaseCardBack();
}

// Leaves the card's back alone, so that SetCardData can set the back of a hidden card and then
// empty its front.
void CardFullView::ResetAllState() {
    Prepare();
    Art.DisposeAssets();
    ToggleBackGreyscale(false);
    for (CardVisualElementData& element : VisualElements)
        element.SetTextValue("");
    if (MechanicKeywordIconController)
        MechanicKeywordIconController->Clear();
    Show(SupportUseCountVisual, false);
    SetLight(1);
    SetIsInRow(false);
    SetCoveredPart(0);
    // The flags and the rarity are cleared before UpdateFramesAndGem and ShowRarityGem, which read
    // them to decide what to hide.
    _isLegendary = _allowUniqueGem = _showSupportBanner = _waitsForTextures = false;
    _showsPower = _showsHealth = true;
    _rarity.reset();
    UpdateFramesAndGem();
    ShowRarityGem();
    PlayDefaultAnimation();
    DestroyCardGlows();
    ClearStatusStates();
    SetProphecyActive(false);
    _counters.clear();
}

// --- Layouts and elements ---

const CardVisualLayoutStyle* CardFullView::LayoutStyle() const {
    return SharedCardArt::Instance().Graphics().FindLayoutStyle(_currentLayoutType);
}

// An enlarged card is arranged like any other.
const CardArrangement* CardFullView::Arrangement() const {
    const bool isEnlarged = _currentLayoutType == CardVisualLayoutType::Inspection;
    const CardVisualLayoutType layout = isEnlarged ? CardVisualLayoutType::Default : _currentLayoutType;
    const bool isBrief = _form == CardFaceForm::Whole && _hasBriefDescription && !_showSupportBanner;
    const CardFaceForm form = isBrief ? CardFaceForm::Brief : _form;
    // The last match wins. As the arrangements of a layout stand in the order of their forms, that
    // is the highest form not above the wanted one: if a layout has Whole and InHand, Brief gets
    // Whole and OnPhone gets InHand. A layout without a match gets the very first arrangement, and
    // null comes back when there are none at all.
    const CardArrangement* best = _arrangements.empty() ? nullptr : &_arrangements.front();
    for (const CardArrangement& arrangement : _arrangements) {
        if (arrangement.Layout == layout && arrangement.Form <= form)
            best = &arrangement;
    }
    return best;
}

bool CardFullView::IsWhole() const {
    // Asks for the arrangement in use rather than for _form: a layout with nothing but a whole
    // arrangement keeps its short texts in a hand, too.
    const CardArrangement* arrangement = Arrangement();
    return !arrangement || arrangement->Form <= CardFaceForm::Brief;
}

bool CardFullView::LayoutHas(CardVisualElement element) const {
    // As long as no style is known for the layout, no element is held back.
    const CardVisualLayoutStyle* style = LayoutStyle();
    return !style || Lists::Contains(style->ValidElements, element, &ValidVisualElement::Element);
}

void CardFullView::SetLayoutStyle(const Ref<Camera>& camera, CardVisualLayoutType layout, bool itemOrSpell) {
    Prepare();
    _cameraReference = camera;
    // For a layout without a style the old one stays in force, and just the camera is taken over.
    if (!SharedCardArt::Instance().Graphics().FindLayoutStyle(layout))
        return;
    _currentLayoutType = layout;
    // All of these are asked for, and SetVisualElementActive drops what the layout lacks. Name,
    // rules, gem and frames depend on more than the layout and follow in their own methods below.
    for (Element element :
         {Element::Cost, Element::Type, Element::TypeIcons, Element::TypeIconsBoard, Element::HandShadow,
          Element::StatusEffects, Element::MechanicKeywordIcons, Element::HalfCardBottomCap})
        SetVisualElementActive(camera, element, true);
    // ShowNumbers has stored whether the card has these numbers at all, so a change of layout does
    // not bring back a number that the card lacks.
    for (Element element : {Element::Attack, Element::AttackDouble})
        SetVisualElementActive(camera, element, _showsPower && !itemOrSpell);
    for (Element element : {Element::Defense, Element::DefenseDouble})
        SetVisualElementActive(camera, element, _showsHealth && !itemOrSpell);
    Arrange();
    UpdateNameTextSize();
    ShowDescription();
    ShowRarityGem();
    UpdateFramesAndGem();
}

void CardFullView::SetIsInRow(bool isInRow) {
    Prepare();
    const CardFaceForm form = isInRow ? CardFaceForm::InHand : CardFaceForm::Whole;
    // On phones the test ends before the exchange, so the form is not overwritten. Elsewhere the
    // new form is stored, and an equal old one needs no new arrangement.
    if (_form == CardFaceForm::OnPhone || std::exchange(_form, form) == form)
        return;
    Arrange();
    UpdateNameTextSize();
    ShowDescription();
}

void CardFullView::SetCoveredPart(float part) {
    // The part is stored for a whole face as well, though nothing moves then: when SetIsInRow puts
    // the card into a row later, Arrange finds the value here.
    if (std::exchange(_coveredPart, part) != part && _form >= CardFaceForm::InHand)
        Arrange();
}

// Whether the other arrangement sets the same sizes anyway. Setting both would lay out a text anew each time.
static bool IsReplaced(const CardPartPlace& place, const CardArrangement& by) {
    // The other place must name the same part and bring a size and letters wherever this one has
    // them. If this one sets a size and the other has zero, the answer is false: Arrange then
    // applies this one first and the other on top, and the size from here remains.
    return std::ranges::any_of(by.Places, [&](const CardPartPlace& other) {
        return other.Part == place.Part && (other.Size != Vector2() || place.Size == Vector2()) &&
               (other.Letters != Vector2() || place.Letters == Vector2());
    });
}

static void Arrange(const CardPartPlace& place) {
    ::Transform& part = place.Part->Transform();
    // A place knows x and y only. The depth stays as it was, which keeps the parts in front of or
    // behind each other.
    part.SetLocalPosition(Vector3(place.Position, part.LocalPosition().z));
    part.SetLocalScale(Vector3(place.Scale, 1));
    if (place.Size == Vector2())
        return;
    Rectangle::Of(part).SetSize(place.Size);
    // A place with a size must belong to a part that has a Label, as the code relies on finding
    // one. Places without a size may be of any kind and have left above.
    Label& text = *part.Object().GetComponent<Label>();
    TextFormat format = text.Format();
    format.Alignment = place.Alignment;
    if (place.Letters != Vector2())
        std::tie(format.SmallestSize, format.LargestSize) = std::tie(place.Letters.x, place.Letters.y);
    text.SetFormat(format);
}

void CardFullView::Arrange() {
    if (_arrangements.empty())
        return;
    // Arrangement answers null just for an empty list, which is ruled out above.
    const CardArrangement &first = _arrangements.front(), &chosen = *Arrangement();
    // The first arrangement is the base and goes before the chosen one. This brings parts that the
    // chosen one does not list back to their usual places after a change of layout or form.
    for (const CardPartPlace& place : first.Places) {
        if (&chosen == &first || !IsReplaced(place, chosen))
            ::Arrange(place);
    }
    if (&chosen != &first)
        std::ranges::for_each(chosen.Places, &::Arrange);
    if (_form < CardFaceForm::InHand)
        return;
    // Must follow the places, because it narrows the fields as they stand now. A field gets back
    // the width that an earlier call took when its place sets the size anew; otherwise it could
    // not grow when less of the card is covered.
    KeepInSight(Element::NameLong);
    KeepInSight(Element::LongDescription);
}

void CardFullView::KeepInSight(CardVisualElement element) {
    constexpr float FaceWidth = 280, Margin = 10;
    const CardVisualElementData* text = FindCardVisualElement(element);
    if (_coveredPart <= 0 || !text || !text->Text)
        return;
    Rectangle& field = Rectangle::Of(*text->Text);
    const Vector3 place = field.LocalPosition();
    // On desktops, where cards are smaller, a very full hand hides the ends of lines rather than shrink their letters.
    const float most = field.Width() * (_form == CardFaceForm::OnPhone ? 1 : 0.22f);
    // How far the field's right end passes the part in sight, with x counted from the middle of
    // the face. With a quarter covered, sight ends at 280 * 0.25 - 10 = 60; a field of width 240
    // around 0 ends at 120, so 60 are covered. Phones take off all 60, desktops at most 240 * 0.22
    // = 52.8.
    const float covered = place.x + field.Width() / 2 - (FaceWidth * (0.5f - _coveredPart) - Margin);
    const float hidden = std::min(covered, most);
    if (hidden <= 0)
        return;
    // Moving by half of what is taken off keeps the left end in place: in the example for phones
    // the field goes from -120..120 to -120..60. On phones the width cannot fall below 0, as no
    // more than the whole width is hidden.
    field.SetLocalPosition(place - Vector3(hidden / 2, 0, 0));
    field.SetSize({field.Width() - hidden, field.Height()});
}

CardVisualElementData* CardFullView::FindCardVisualElement(CardVisualElement element) {
    return Lists::Find(VisualElements, element, &CardVisualElementData::Type);
}

void CardFullView::SetVisualElementActive(const Ref<Camera>& camera, CardVisualElement element, bool active) {
    // A wish that the layout refuses is passed on as false and not remembered here, so a new
    // layout has to ask again, as SetLayoutStyle does.
    if (CardVisualElementData* data = FindCardVisualElement(element))
        data->SetActive(camera, active && LayoutHas(element));
}

void CardFullView::SetVisualElementText(CardVisualElement element, const std::string& text) {
    if (CardVisualElementData* data = FindCardVisualElement(element))
        data->SetTextValue(text);
}

void CardFullView::SetVisualElementTextColor(CardVisualElement element, const Colour& colour) {
    if (CardVisualElementData* data = FindCardVisualElement(element); data && data->Text)
        data->Text->SetColour(colour);
}

void CardFullView::SetVisualElementTextFontMaterial(CardVisualElement element, const Asset<Material>& font) {
    if (CardVisualElementData* data = FindCardVisualElement(element); data && data->Text && font)
        data->Text->SetMaterial(font);
}

void CardFullView::SetVisualElementFontRenderQueue(CardVisualElement element, int order) {
    CardVisualElementData* data = FindCardVisualElement(element);
    if (!data || !data->Text || data->Text->Material()->Order() == order)
        return;
    // Other texts may share the material, so the order is changed on a copy. The check above
    // avoids a new copy when the order is right already.
    Asset<Material> font = data->Text->Material()->Copy();
    font->SetOrder(order);
    data->Text->SetMaterial(font);
}

void CardFullView::UpdateNameTextSize() {
    CardVisualElementData* name = FindCardVisualElement(Element::Name);
    if (!name || !name->Text)
        return;
    // The length is read from the short field, so ShowTexts has to fill it before it calls this.
    // Both fields hold the same name, and one of them at most is shown.
    bool isLong = !IsWhole() || Text::Length(name->Text->Text()) > LongNameThreshold_;
    SetVisualElementActive(_cameraReference, Element::Name, !isLong);
    SetVisualElementActive(_cameraReference, Element::NameLong, isLong);
}

// Measuring is dear, so it waits until a layout shows the text.
void CardFullView::UpdateDescriptionTextSize(bool force) {
    CardVisualElementData* description = FindCardVisualElement(Element::ShortDescription);
    // While the layout lacks the short description, the text stays dirty and is measured in a
    // later frame, once a layout has it. Force skips the check for a new text, but not the one for
    // the layout.
    if (!description || !(force || description->IsTextDirty()) || !LayoutHas(Element::ShortDescription))
        return;
    description->GetAndClearDirtyFlag();
    const int lines = description->GetLineCount();
    _hasLongDescription = lines > LongTextLinesThreshold_;
    _hasBriefDescription = lines <= 1;
    // Both steps read the two flags, so they come after them: one line may choose a brief
    // arrangement, two to four lines change nothing, and five bring up the long field.
    Arrange();
    ShowDescription();
}

void CardFullView::ShowDescription() {
    // The banner follows the same choice as the rules text, so the short or the long ones appear
    // together.
    const bool isLong = _hasLongDescription || !IsWhole();
    SetVisualElementActive(_cameraReference, Element::ShortDescription, !isLong);
    SetVisualElementActive(_cameraReference, Element::LongDescription, isLong);
    SetVisualElementActive(_cameraReference, Element::ShortSupportBanner, _showSupportBanner && !isLong);
    SetVisualElementActive(_cameraReference, Element::LongSupportBanner, _showSupportBanner && isLong);
    ApplyLayoutToFront();
}

void CardFullView::ShowRarityGem() {
    // The number of the rarity is the index of its gem. Without a rarity, or in a layout that has
    // no gem, it is -1.
    if (CardVisualElementData* gems = FindCardVisualElement(Element::Rarity))
        gems->SetIndexActive(_cameraReference, _rarity && LayoutHas(Element::Rarity) ? int(*_rarity) : -1);
}

void CardFullView::UpdateFramesAndGem() {
    bool isFacing = CardVisualElementData::IsFacingCamera(_cameraReference, _faceRoot);
    bool isOnBoard = _currentLayoutType == CardVisualLayoutType::Board;
    Show(LegendaryFrame, isFacing && _isLegendary && !isOnBoard);
    Show(LegendaryFrameForBoard, isFacing && _isLegendary && isOnBoard);
    Show(UniqueGem, isFacing && _allowUniqueGem);
}

// --- Filling the face ---

RoutineHandle CardFullView::SetCardData(const Ref<Camera>& camera, const Ptr<ClientCard>& card,
                                        const ClientPlayerState* ownerPlayerState,
                                        const Ref<CardSurroundings>& surroundings, LoadOptions options) {
    Prepare();
    _cameraReference = camera;
    if (options.LoadAssets)
        Art.DisposeAssets();
    // May run before the check for a missing card, because UpdateScales itself does nothing
    // without one.
    if (ScaleController)
        ScaleController->UpdateScales(card);
    // Comes before the check for a hidden card, which still shows its owner's back. The reset
    // below does not touch it.
    if (card && surroundings)
        Art.SetCardBackData(surroundings->FindOwnersCardBack(*card));
    if (!card || card->CardId == UniqueResourceId::InvalidResourceId_) {
        ResetAllState();
        return {};
    }

    std::vector<CardSubtype> subtypes = card->GetCardSubtypes();
    ShowTexts(*card, ownerPlayerState, surroundings);
    ShowSupportBanner(*card, ownerPlayerState);
    ShowNumbers(*card);
    SetVisualElementText(Element::Type, TypeLineOf(subtypes));
    // The type line above needs all subtypes, so it is made before the list is cut down to the
    // colours and moved away.
    std::erase_if(subtypes, std::not_fn(SubtypeUtils::IsColorSubtype));
    _colours = std::move(subtypes);
    UpdateCardColor();
    ShowRarity(*card);
    ShowUseCount(*card);
    ShowMechanicIcons(card, surroundings);
    ReadCounters(*card);
    for (const Ref<Renderer>& renderer : _premiumFlagRenderers)
        MasterMaterialUtils::SetMaterialFloat(renderer, "_PremiumSwitch", card->Premium);
    if (!options.LoadAssets)
        return {};
    ApplyLayoutToFront();
    // LateFrame would measure the text only after the call, so it is forced here. The empty handle
    // tells that no load is running for the caller to wait for.
    if (options.LoadSynchronously) {
        UpdateDescriptionTextSize(true);
        return {};
    }
    return Art.Load(card->BaseCard, {.IsPremium = card->Premium,
                                     .PreloadAudio = bool(surroundings),
                                     .AutoStopLoadingSpinner = options.AutoStopLoadingSpinner});
}

void CardFullView::ShowTexts(const ClientCard& card, const ClientPlayerState* ownerPlayerState,
                             const Ref<CardSurroundings>& surroundings) {
    using namespace DynamicTextUtilities;
    const Ptr<Card>& shown = card.ShownCard();
    std::string name = shown ? FixupStringTags(GetCardName(*shown)) : "";
    SetVisualElementText(Element::Name, name);
    SetVisualElementText(Element::NameLong, name);
    UpdateNameTextSize();

    // The line break at the end of the keywords lets the card's own text begin on a new line. If
    // none follows, because the card is silenced or has no text, the break is taken off again
    // below.
    std::string text = CardKeywords::GenerateKeywordStringForClientCard(card, {.TrailingNewLine = true});
    if (shown && !card.Silenced) {
        text += ParseStringDynamicTags(
            GetFixedUpCardDescription(*shown),
            {.ClientCard = &card, .PlayerState = ownerPlayerState, .Surroundings = surroundings.Get()});
    }
    if (text.ends_with('\n'))
        text.pop_back();
    // Both fields get the full text. Which of them is seen is decided in ShowDescription.
    SetVisualElementText(Element::ShortDescription, text);
    SetVisualElementText(Element::LongDescription, text);
}

void CardFullView::ShowSupportBanner(const ClientCard& card, const ClientPlayerState* ownerPlayerState) {
    int32_t uses = card.GetAttributeValue(AttributeType::TotalUsesAllowed);
    // The first case that fits wins: an ongoing card with three uses shows its uses. Shouts count
    // from one, so an action level of 2 reads as 3, and without a player state the level is 1. The
    // last branch takes the flag back.
    _showSupportBanner = true;
    if (card.HasCardSubtype(CardSubtype::Uses) && card.GetAttributeValue(AttributeType::UnlimitedUses) == 1)
        SetBannerText(Localized(UsesTextKey_, Localized(UnlimitedUsesTextKey_)));
    else if (uses > 0)
        SetBannerText(Localized(UsesTextKey_, uses));
    else if (card.HasCardSubtype(CardSubtype::Ongoing))
        SetBannerText(Localized(OngoingTextKey_));
    else if (card.HasCardSubtype(CardSubtype::Shout))
        UpdateShoutLevel(1 + (ownerPlayerState ? ownerPlayerState->GetActionLevel(card.CardId) : 0));
    else if (card.HasCardSubtype(CardSubtype::UmbrathGate))
        UpdateUmbrathGateLevel(card.GetAttributeValue(AttributeType::UmbrathGateLevel));
    else
        _showSupportBanner = false;
}

// Shows the level as given. The one that ShowSupportBanner adds to the action level must be
// included by other callers, too.
void CardFullView::UpdateShoutLevel(int32_t level) {
    SetBannerText(Format("{0} - {1}", CardKeywords::GetLocalizedCardSubtypeValue(CardSubtype::Shout),
                         Localized("shout.hanger.level.text", level)));
}

void CardFullView::UpdateUmbrathGateLevel(int32_t level) {
    SetBannerText(Localized(InvasionTextKey_, level));
}

void CardFullView::SetBannerText(const std::string& text) {
    // Changes the words alone. Whether a banner is seen depends on _showSupportBanner, which
    // ShowDescription reads.
    SetVisualElementText(Element::ShortSupportBanner, text);
    SetVisualElementText(Element::LongSupportBanner, text);
}

void CardFullView::ShowNumbers(const ClientCard& card) {
    using enum AttributeType;
    SetCostTextAndColor(card.GetBaseAttributeValue(ManaCost), card.GetAttributeValue(ManaCost), card.HasCostDebuff);

    int32_t power = card.GetAttributeValue(Attack), basePower = card.GetBaseAttributeValue(Attack);
    // Kept in a field, since SetLayoutStyle needs the answer again later without having the card.
    _showsPower = card.HasAttribute(Attack) && card.BaseCard && !card.BaseCard->HasSubtype(CardSubtype::Item);
    SetVisualElementActive(_cameraReference, Element::Attack, _showsPower);
    SetVisualElementActive(_cameraReference, Element::AttackDouble, _showsPower);
    if (_showsPower)
        SetPowerTextAndColor(basePower, power, card.HasPowerDebuff);

    bool hasHealth = card.HasAttribute(MaxHealth) && !card.HasCardSubtype(CardSubtype::Item);
    bool hasDurability = card.HasAttribute(Durability) && card.GetBaseAttributeValue(Durability) > 0;
    // Health goes before durability. An item with a base durability of 3 shows its durability, one
    // with 0 shows nothing, and with neither the limit is None and the number is hidden.
    AttributeType limit = hasHealth ? MaxHealth : hasDurability ? Durability : None;
    int32_t baseHealth = card.GetBaseAttributeValue(limit);
    _showsHealth = limit != None;
    SetVisualElementActive(_cameraReference, Element::Defense, _showsHealth);
    SetVisualElementActive(_cameraReference, Element::DefenseDouble, _showsHealth);
    SetHealthTextAndColor(baseHealth, card.GetAttributeValue(limit), card.CurrentHealth, card.HasHealthDebuff);

    // Any one reason is enough, but a number that is not shown does not count. Health is compared
    // by its current value, not its limit: with base 5, limit 7 and 5 left, it does not mark the
    // name as buffed.
    SetNameColor((_showsPower && power > basePower) || (_showsHealth && card.CurrentHealth > baseHealth) ||
                     !CardKeywords::GetKeywordList(card, GetKeywordListOption::Added).empty(),
                 card.GameZoneName);
}

void CardFullView::ShowRarity(const ClientCard& card) {
    _rarity = card.GetRarity();
    // An empty rarity equals no value, so such a card gets no legendary frame. The flags are set
    // before the two calls below read them.
    _isLegendary = _rarity == CardRarity::Legendary;
    _allowUniqueGem = card.BaseCard && card.BaseCard->Unique;
    UpdateFramesAndGem();
    ShowRarityGem();
}

void CardFullView::ShowUseCount(const ClientCard& card) {
    if (!SupportUseCountVisual || !SupportUseCount)
        return;
    // Three uses in total and one spent leave 2. When none are left, or the card is ongoing, the
    // counter is hidden and its old text stays unseen.
    const int32_t left = card.GetAttributeValue(AttributeType::TotalUsesAllowed) - card.TotalAbilityUses;
    const bool isOngoing = card.BaseCard && card.BaseCard->HasSubtype(CardSubtype::Ongoing);
    const bool isShown = left > 0 && !isOngoing;
    SupportUseCountVisual->SetActive(isShown);
    if (isShown)
        SupportUseCount->SetText(std::to_string(left));
}

void CardFullView::ShowMechanicIcons(const Ptr<ClientCard>& card, const Ref<CardSurroundings>& surroundings) {
    if (!MechanicKeywordIconController)
        return;
    // The card must not be null here, as it is used unchecked below; SetCardData has sorted that
    // out before. If no owner is found, this method sets no expertise.
    MechanicKeywordIconController->SetData(card);
    Ptr<ClientPlayerState> owner = surroundings ? surroundings->FindOwnerPlayerState(*card) : nullptr;
    if (owner)
        MechanicKeywordIconController->SetExpertiseActive(owner->IsExpertiseActive);
}
