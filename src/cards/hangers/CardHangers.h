#pragma once

#include <functional>
#include <optional>

#include "base/Math.h"
#include "cards/hangers/HangerTexts.h"
#include "engine/Component.h"

ENUM(HangerDisplayMode, int32_t, Standard, Compact);

// One box: a term and what it means, perhaps with the picture of the card that it comes from.
class CardHangerItem : public Component {
    DESCRIBED(CardHangerItem, Component)

public:
    void Show(const HangerDisplayData& hanger, HangerDisplayMode mode);
    void Hide();

private:
    Routine LoadAndDisplayImage(Ptr<Card> card);

    Ref<SceneObject> SourceCardImageContainer;
    Ref<Image> SourceCardImage;
    Ref<Label> HangerText;
    Ref<SceneObject> MultiplierContainer;
    Ref<Label> MultiplierText;
    // Compact boxes are wider, so that they need fewer lines.
    float _width = 420;
    float _compactMinWidth = 600;
    // Above and below the text; compact boxes have none.
    int _padding = 0;
};

// The column of boxes that stands beside a card, on its side towards the middle of the screen. Its parent fills the
// screen.
class CardHangers : public Component {
    DESCRIBED(CardHangers, Component)

public:
    using Hangers = std::vector<HangerDisplayData>;

    struct Options {
        // When false, the boxes come after a moment.
        bool IsInstant = false;
    };

    // Beside a card on the board: what is announced there stays in front of the boxes.
    void Show(Ref<MeshRenderer> cardMesh, const Hangers& hangers, Options options);
    // Beside a card in a window, in front of that.
    void Show(Ref<Rectangle> cardTrans, const Hangers& hangers, Options options);
    void Hide();
    // Of all beside it, but not of what a lesson says.
    void ComeToFront();
    // The sibling is drawn over the boxes from now on.
    void StandBehind(const SceneObject& sibling);
    const Hangers& Shown() const { return _shown; }
    // The part of the screen behind the boxes; none while no box is seen.
    std::optional<Rect> CoveredArea() const;

private:
    struct CardOnScreen {
        Rect Area;
        // Decides the side of the boxes. For a rectangle it is that of its pivot.
        float X = 0;
    };
    // Answers none when the card is gone.
    using FindCard = std::function<std::optional<CardOnScreen>()>;

    void Created() override;
    void Disabled() override;
    void LeaveLessonInFront();
    void Fill(const Hangers& hangers);
    void WidenToFit(Vector2 room);
    void SetWidthOfBoxes(float width);
    void PlaceBeside(const CardOnScreen& place, float gapInPixels);
    Routine UpdatePositionAndShow(FindCard findCard, float gapInPixels, Options options);

    // The first box is the model for more.
    std::vector<Ref<CardHangerItem>> _hangerItems;
    Ref<CanvasGroup> _canvasGroup;

    Hangers _shown;
    float _defaultSpacing = 0;
};
