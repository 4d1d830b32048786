/*
 * Shows a column of explanatory boxes beside a card. Both forms of Show fill the boxes while the
 * column is transparent, then start a routine that waits, asks where the card is by then, lays the
 * column out, places it and plays it in. They differ in how they find the card and in whether the
 * column comes to the front. Each new Show stops the routine of the one before, so only the latest
 * request appears.
 */
#include "cards/hangers/CardHangers.h"

#include "base/Format.h"
#include "cards/ScreenRects.h"
#include "cards/UiPictures.h"
#include "config/GameManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/VerticalGroup.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/Tutorial.h"

namespace {

constexpr const char* HangerTextFormat_ = "<color=#FFFFFFFF><b>{0}:</b></color> {1}";
constexpr const char* HangerTextFormatFR_ = "<color=#FFFFFFFF><b>{0} : </b></color> {1}";

constexpr float DelaySeconds_ = 0.75f;
// In screen pixels for a mesh, but in canvas units for a Rectangle: at a scale factor of 2 the
// latter gives a gap of 80 pixels.
constexpr float DistanceFromCard_ = 40;
constexpr float DistanceFromEdge = 10;
// When there are more boxes than these, they are compact.
constexpr size_t MAX_MOBILE_HANGERS = 6;
constexpr size_t MAX_DESKTOP_HANGERS = 8;

}  // namespace

// --- One box ---

DESCRIBE(CardHangerItem, SourceCardImageContainer, SourceCardImage, HangerText, MultiplierContainer, MultiplierText,
         _width, _compactMinWidth, _padding);

void CardHangerItem::Show(const HangerDisplayData& hanger, HangerDisplayMode mode) {
    Object().SetActive(true);
    const bool isCompact = mode == HangerDisplayMode::Compact;
    GetComponent<LayoutElement>()->SetPreferredWidth(isCompact ? _compactMinWidth : _width);
    LayoutGroup& layout = *GetComponent<LayoutGroup>();
    Padding padding = layout.Padding();
    // Only top and bottom change; the sides keep what was read from the layout.
    padding.Top = padding.Bottom = isCompact ? 0 : _padding;
    layout.SetPadding(padding);

    // Boxes are reused, and a picture still loading for the previous content would otherwise end
    // up in this one.
    StopAllRoutines();
    Ptr<Card> source = GameManager::Instance().GetCard(hanger.ImageCardId);
    SourceCardImageContainer->SetActive(source && !source->Image.empty());
    if (source)
        StartRoutine(LoadAndDisplayImage(source));

    bool isFrench = LocalizationManager::CurrentLanguage() == LocalizedLanguage::fr_FR;
    HangerText->SetText(
        Format(isFrench ? HangerTextFormatFR_ : HangerTextFormat_, hanger.LocalizedTitle, hanger.LocalizedDescription));
    MultiplierContainer->SetActive(hanger.Multiplier > 1);
    MultiplierText->SetText(Format("X{0}", hanger.Multiplier));
}

// While the picture loads, only its room is kept, so that the box has its size at once.
Routine CardHangerItem::LoadAndDisplayImage(Ptr<Card> card) {
    const Ref<CanvasGroup> area = SourceCardImageContainer->GetComponent<CanvasGroup>();
    area->SetAlpha(0);
    // Emptied first, so that the test after the load speaks of this picture and not of the one
    // before.
    SourceCardImage->SetSprite(nullptr);
    co_await UiPictures::Load(SourceCardImage, card->Image);
    if (!SourceCardImage->Sprite())
        co_return SourceCardImageContainer->SetActive(false);
    // Cropped while the area is still transparent, so the uncropped picture is never seen.
    UiPictures::Crop(*SourceCardImage, {card->HangerImageOffsetX, card->HangerImageOffsetY}, card->HangerImageScale);
    area->SetAlpha(1);
}

void CardHangerItem::Hide() {
    Object().SetActive(false);
}

// --- The column ---

DESCRIBE(CardHangers, _hangerItems, _canvasGroup);

void CardHangers::Created() {
    // Fill sets the spacing to 0 for compact columns and needs this value to bring it back.
    _defaultSpacing = GetComponent<VerticalGroup>()->Spacing();
}

void CardHangers::Disabled() {
    AnimationUtils::StopAnimations(*this);
}

void CardHangers::Show(Ref<MeshRenderer> cardMesh, const Hangers& hangers, Options options) {
    LeaveLessonInFront();
    Fill(hangers);
    // Called only after the delay, so it reports where the card is then. No area means that the
    // column does not appear.
    auto findCard = [cardMesh]() -> std::optional<CardOnScreen> {
        const std::optional<Rect> area = cardMesh ? ScreenRects::Of(*cardMesh) : std::nullopt;
        return area ? std::optional(CardOnScreen{*area, area->Centre().x}) : std::nullopt;
    };
    StartRoutine(UpdatePositionAndShow(findCard, DistanceFromCard_, options));
}

void CardHangers::Show(Ref<Rectangle> cardTrans, const Hangers& hangers, Options options) {
    ComeToFront();
    Fill(hangers);
    auto findCard = [cardTrans]() -> std::optional<CardOnScreen> {
        if (!cardTrans)
            return std::nullopt;
        // The side is chosen by the card's own position here, not by the centre of its area as for
        // a mesh.
        const Vector3 place = Canvas::Of(cardTrans->Object())->Camera()->WorldToScreen(cardTrans->Position());
        return CardOnScreen{ScreenRects::Of(*cardTrans), place.x};
    };
    StartRoutine(UpdatePositionAndShow(findCard, DistanceFromCard_ * Canvas::Of(Object())->ScaleFactor(), options));
}

void CardHangers::Hide() {
    Object().SetActive(false);
}

void CardHangers::ComeToFront() {
    Object().SetAsLastSibling();
    LeaveLessonInFront();
}

// In a match, what a lesson says lies over all of the HUD.
void CardHangers::LeaveLessonInFront() {
    const Ref<SceneObject> lesson = Tutorial::Get().VisibleTextbox();
    // Sibling indices can be compared only under the same parent. The lower index is further back.
    if (lesson && lesson->Parent() == Object().Parent() && lesson->SiblingIndex() < Object().SiblingIndex())
        StandBehind(*lesson);
}

void CardHangers::StandBehind(const SceneObject& sibling) {
    // From the front its index leads right behind the sibling; from further back it would lead past it.
    Object().SetAsLastSibling();
    // With A, lesson, column, B the first step gives A, lesson, B, column, and index 1 then gives
    // A, column, lesson, B. Moved straight from index 0 to 1, the column would land in front of
    // the lesson, which slides down to 0.
    Object().SetSiblingIndex(sibling.SiblingIndex());
}

std::optional<Rect> CardHangers::CoveredArea() const {
    // A card without keywords has an empty column.
    auto isShown = [](const Ref<CardHangerItem>& item) { return item->Object().IsActiveSelf(); };
    // During the delay the column is active but has an alpha of 0, and so covers nothing.
    const bool isSeen = Object().IsActive() && _canvasGroup->Alpha() > 0 && std::ranges::any_of(_hangerItems, isShown);
    return isSeen ? std::optional(ScreenRects::Of(Rectangle::Of(*this))) : std::nullopt;
}

void CardHangers::Fill(const Hangers& hangers) {
    _shown = hangers;
    // Ends the wait of an earlier Show, which would otherwise place and reveal the column with the
    // new boxes in it.
    StopAllRoutines();
    AnimationUtils::StopAnimations(*this);
    Object().SetActive(true);
    _canvasGroup->SetAlpha(0);

    using enum HangerDisplayMode;
    // On a desktop eight boxes are still standard; a ninth makes all of them compact.
    const bool isCompact =
        hangers.size() > (PlatformUtils::IsMobilePlatform() ? MAX_MOBILE_HANGERS : MAX_DESKTOP_HANGERS);
    const HangerDisplayMode mode = isCompact ? Compact : Standard;
    GetComponent<VerticalGroup>()->SetSpacing(isCompact ? 0 : _defaultSpacing);
    // The first box serves as the template, so the list must hold at least one. Surplus boxes are
    // hidden below and kept for later.
    while (_hangerItems.size() < hangers.size())
        _hangerItems.push_back(SceneObject::Copy(_hangerItems[0]->Object(), &Object())->GetComponent<CardHangerItem>());
    for (size_t i = 0; i < _hangerItems.size(); i++) {
        if (i < hangers.size())
            _hangerItems[i]->Show(hangers[i], mode);
        else
            _hangerItems[i]->Hide();
    }
}

// Wider boxes need fewer lines.
void CardHangers::WidenToFit(Vector2 room) {
    // A column 300 wide with room for 400 tries 340 and then 380, and ends there because 420 is
    // beyond the limit of 390. It ends sooner once the height fits.
    constexpr float Step = 40;
    Rectangle& panel = Rectangle::Of(*this);
    const auto isTooHigh = [&] { return panel.Height() > room.y - (2 * DistanceFromEdge); };
    // The loop counts by itself, because a column without boxes never widens.
    for (float width = panel.Width() + Step; width < room.x - DistanceFromEdge && isTooHigh(); width += Step)
        SetWidthOfBoxes(width);
}

void CardHangers::SetWidthOfBoxes(float width) {
    for (const Ref<CardHangerItem>& item : _hangerItems)
        item->GetComponent<LayoutElement>()->SetPreferredWidth(width);
    // The height is read again right after each step, so the layout cannot wait for its usual
    // turn.
    Layout::RebuildNow(Rectangle::Of(*this));
}

void CardHangers::PlaceBeside(const CardOnScreen& place, float gapInPixels) {
    const Rect& card = place.Area;
    Rectangle& panel = Rectangle::Of(*this);
    // The card's area and the gap come in pixels; dividing by this gives canvas units, in which
    // the column is placed.
    const float pixels = Canvas::Of(Object())->ScaleFactor();
    const float scale = AnimationUtils::GetDefaultScale(Object()).y;
    const Vector2 screen = Vector2{float(Screen::Width()), float(Screen::Height())} / pixels;
    // On a screen 1920 pixels wide at a scale factor of 2, the middle is at 960 / 2 = 480. A card
    // at pixel 1200 stands at 600, so the column goes to its left.
    const bool goesLeft = place.X / pixels > screen.x / 2;
    const float x = (goesLeft ? card.x - gapInPixels : card.Max().x + gapInPixels) / pixels;
    const float top = std::min(card.Max().y / pixels, screen.y);
    // Dividing by the scale turns the room into the panel's own units. This must precede the
    // placing below, since widening changes the height.
    WidenToFit(Vector2{goesLeft ? x : screen.x - x, screen.y} / scale);
    // The pivot is the top corner nearest the card, so the column grows away from the card and
    // downwards.
    panel.SetPivot({goesLeft ? 1.0f : 0.0f, 1});
    // Lifts a column that would reach too low: 500 high at scale 1 beside a card whose top is at
    // 300, it gets its top at 510, which leaves 10 below it.
    panel.SetAnchoredPosition({x, std::max(top, panel.Height() * scale + DistanceFromEdge)});
}

Routine CardHangers::UpdatePositionAndShow(FindCard findCard, float gapInPixels, Options options) {
    co_await WaitSeconds(options.IsInstant ? 0 : DelaySeconds_);
    const std::optional<CardOnScreen> card = findCard();
    // If the card has gone during the delay, the column stays transparent, as Fill left it.
    if (!card)
        co_return;
    // The boxes have new contents since the last layout, and PlaceBeside needs their true size.
    Layout::RebuildNow(Rectangle::Of(*this));
    PlaceBeside(*card, gapInPixels);
    AnimationUtils::PlayStandardInAnimation(Object(), {.DisableInteract = false});
}
