#include "match/hud/hangers/CardHangers.h"

#include "base/Format.h"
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
#include "engine/ui/LineGroup.h"
#include "match/hud/HudPictures.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/neighbours/Tutorial.h"

namespace {

constexpr const char* HangerTextFormat_ = "<color=#FFFFFFFF><b>{0}:</b></color> {1}";
constexpr const char* HangerTextFormatFR_ = "<color=#FFFFFFFF><b>{0} : </b></color> {1}";

constexpr float DelaySeconds_ = 0.75f;
constexpr float DistanceFromCard_ = 40;
constexpr float DistanceFromEdge = 10;
// With more boxes they are compact.
constexpr size_t MAX_MOBILE_HANGERS = 6;
constexpr size_t MAX_DESKTOP_HANGERS = 8;

Rect OnScreen(std::span<const Vector3> corners, const Camera& camera) {
    Vector2 least(camera.WorldToScreen(corners.front()));
    Vector2 most = least;
    for (const Vector3& corner : corners) {
        Vector3 point = camera.WorldToScreen(corner);
        least = {std::min(least.x, point.x), std::min(least.y, point.y)};
        most = {std::max(most.x, point.x), std::max(most.y, point.y)};
    }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

std::optional<Rect> OnScreen(const MeshRenderer& mesh) {
    Bounds bounds = mesh.WorldBounds();
    std::array<Vector3, 8> corners;
    for (size_t i = 0; i < corners.size(); i++) {
        const Vector3& e = bounds.Extents;
        corners[i] = bounds.Centre + Vector3(i & 1 ? e.x : -e.x, i & 2 ? e.y : -e.y, i & 4 ? e.z : -e.z);
    }
    // Cards change between the layers of several cameras.
    for (const Ref<Camera>& camera : Camera::All()) {
        if (!camera->Target() && camera->LayerMask() >> mesh.Object().Layer() & 1)
            return OnScreen(corners, *camera);
    }
    return std::nullopt;
}

}  // namespace

// --- One box ---

DESCRIBE(CardHangerItem) {
    FIELD(SourceCardImageContainer);
    FIELD(SourceCardImage);
    FIELD(HangerText);
    FIELD(MultiplierContainer);
    FIELD(MultiplierText);
    FIELD(_width);
    FIELD(_compactMinWidth);
    FIELD(_padding);
    FIELD(_compactPadding);
}

void CardHangerItem::Show(const HangerDisplayData& hanger, HangerDisplayMode mode) {
    Object().SetActive(true);
    bool isCompact = mode == HangerDisplayMode::Compact;
    GetComponent<LayoutElement>()->SetPreferredWidth(isCompact ? _compactMinWidth : _width);
    LayoutGroup& layout = *GetComponent<LayoutGroup>();
    Padding padding = layout.Padding();
    padding.Top = padding.Bottom = isCompact ? _compactPadding : _padding;
    layout.SetPadding(padding);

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

// Its room is kept meanwhile, so that the box has its size at once.
Routine CardHangerItem::LoadAndDisplayImage(Ptr<Card> card) {
    SourceCardImage->SetEnabled(false);
    co_await HudPictures::Load(SourceCardImage, card->Image);
    SourceCardImage->SetEnabled(true);
    HudPictures::Crop(*SourceCardImage, {card->HangerImageOffsetX, card->HangerImageOffsetY}, card->HangerImageScale);
}

void CardHangerItem::Hide() {
    Object().SetActive(false);
}

// --- The column ---

DESCRIBE(CardHangers) {
    FIELD(_hangerItems);
    FIELD(_canvasGroup);
}

void CardHangers::Created() {
    _defaultSpacing = GetComponent<LineGroup>()->Spacing();
}

void CardHangers::Disabled() {
    AnimationUtils::StopAnimations(*this);
}

void CardHangers::Show(Ref<MeshRenderer> cardMesh, const Hangers& hangers, bool instant) {
    Fill(hangers);
    auto findCard = [cardMesh] { return cardMesh ? OnScreen(*cardMesh) : std::nullopt; };
    StartRoutine(UpdatePositionAndShow(findCard, DistanceFromCard_, instant));
}

void CardHangers::Show(Ref<Rectangle> cardTrans, const Hangers& hangers, bool instant) {
    Fill(hangers);
    // In front of everything but the tutorial's text.
    Object().SetAsLastSibling();
    Ref<SceneObject> textbox = Tutorial::Get().VisibleTextbox();
    for (const Ref<SceneObject>& sibling : Object().Parent()->Children()) {
        if (textbox && textbox->IsOrLiesUnder(*sibling))
            Object().SetSiblingIndex(sibling->SiblingIndex());
    }
    Ref<Canvas> canvas = Canvas::Of(Object());
    auto findCard = [cardTrans, canvas] {
        return cardTrans ? std::optional(OnScreen(cardTrans->WorldCorners(), *canvas->Camera())) : std::nullopt;
    };
    StartRoutine(UpdatePositionAndShow(findCard, DistanceFromCard_ * canvas->ScaleFactor(), instant));
}

void CardHangers::Hide() {
    Object().SetActive(false);
}

void CardHangers::Fill(const Hangers& hangers) {
    StopAllRoutines();
    AnimationUtils::StopAnimations(*this);
    Object().SetActive(true);
    _canvasGroup->SetAlpha(0);

    bool isCompact = hangers.size() > (PlatformUtils::IsMobilePlatform() ? MAX_MOBILE_HANGERS : MAX_DESKTOP_HANGERS);
    GetComponent<LineGroup>()->SetSpacing(isCompact ? 0 : _defaultSpacing);
    while (_hangerItems.size() < hangers.size())
        _hangerItems.push_back(SceneObject::Copy(_hangerItems[0]->Object(), &Object())->GetComponent<CardHangerItem>());
    for (size_t i = 0; i < _hangerItems.size(); i++) {
        if (i < hangers.size())
            _hangerItems[i]->Show(hangers[i], isCompact ? HangerDisplayMode::Compact : HangerDisplayMode::Standard);
        else
            _hangerItems[i]->Hide();
    }
}

Routine CardHangers::UpdatePositionAndShow(FindCard findCard, float gapInPixels, bool instant) {
    co_await WaitSeconds(instant ? 0 : DelaySeconds_);
    std::optional<Rect> card = findCard();
    if (!card)
        co_return;
    Rectangle& panel = Rectangle::Of(*this);
    Layout::RebuildNow(panel);
    float pixels = Canvas::Of(Object())->ScaleFactor();
    bool goesLeft = card->Centre().x > static_cast<float>(Screen::Width()) / 2;
    float x = goesLeft ? card->x - gapInPixels : card->Max().x + gapInPixels;
    float top = std::min(card->Max().y, static_cast<float>(Screen::Height())) / pixels;
    float height = panel.Height() * AnimationUtils::GetDefaultScale(Object()).y;
    panel.SetPivot({goesLeft ? 1.0f : 0.0f, 1});
    panel.SetAnchoredPosition({x / pixels, std::max(top, height + DistanceFromEdge)});
    AnimationUtils::PlayStandardInAnimation(Object(), {.DisableInteract = false});
}
