/*
 * Gives a control its look and its place in keyboard navigation. Pointer and selection handlers
 * set flags; State() weighs them against interactability, and LateFrame starts a change of looks
 * once the result differs from what is shown. Enabled controls stand in one shared list, which
 * Nearest searches when automatic navigation has no named neighbour. A subclass that overrides
 * Enabled, Disabled or LateFrame must call these as well, or the list and the looks go stale.
 */
#include "engine/ui/Selectable.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"

DESCRIBE(ColourSet) {
    PROPERTIES(Normal, Highlighted, Pressed, Disabled, Multiplier, FadeSeconds);
}

DESCRIBE(SpriteSet) {
    PROPERTIES(Highlighted, Pressed, Disabled);
}

DESCRIBE(Navigation) {
    PROPERTIES(Mode, Up, Down, Left, Right);
}

DESCRIBE(Selectable) {
    FIELD_AS("interactable", _isInteractable);
    PROPERTIES(_navigation, _targetGraphic, _colours, _sprites, _captions, _focusMark);
}

// Plain pointers that own nothing: Enabled adds a control and Disabled takes it out, so an entry
// must not outlive its control's enabled time.
static std::vector<Selectable*> active;

bool Selectable::IsInteractable() const {
    return _isInteractable && CanvasGroup::Over(Object()).IsInteractable;
}

void Selectable::SetInteractable(bool interactable) {
    _isInteractable = interactable;
}

bool Selectable::Takes(const PointerEvent& event) const {
    return event.Button == MouseButton::Left && IsUsable();
}

// --- Selection and navigation ---

void Selectable::Select() {
    Selection::Set(&Object());
}

Ref<Selectable> Selectable::Neighbour(MoveDirection direction) const {
    struct Way {
        Ref<Selectable>(::Navigation::* Neighbour);
        Vector3 Direction;
    };
    // Indexed by MoveDirection, so the rows must keep the order of that enum. None has no row and
    // is turned away before the lookup.
    static const Way ways[] = {{&::Navigation::Left, {-1, 0}},
                               {&::Navigation::Up, {0, 1}},
                               {&::Navigation::Right, {1, 0}},
                               {&::Navigation::Down, {0, -1}}};
    if (_navigation.Mode == NavigationMode::None || direction == MoveDirection::None)
        return nullptr;
    const Way& way = ways[static_cast<size_t>(direction)];
    const Ref<Selectable>& named = _navigation.*way.Neighbour;
    // In explicit mode an empty neighbour is an answer, too: the selection stays where it is. Only
    // automatic mode goes on to search.
    return named || _navigation.Mode == NavigationMode::Explicit ? named : Nearest(way.Direction);
}

// What lies over one end of a wide control is not beside it. What lies on it is, such as the buttons of a row.
static bool IsBeside(const ::Rectangle& control, const Vector3& place, const Vector3& direction) {
    const Rect area = control.Area();
    const Vector3 local = control.ToLocal(place);
    // The middle of the side that faces the direction. For a control 200 wide and the direction
    // (1, 0) it lies 100 right of the centre; a place above the control and 60 to the right gives
    // 60 - 100 = -40 and is not beside it.
    const Vector3 edge = Vector3(area.Centre()) + Vector3(control.Size() / 2).ScaledBy(direction);
    return area.Contains(static_cast<Vector2>(local)) || Dot(local - edge, direction) > 0;
}

// Among those in this direction: near ones and straight ones first.
Ref<Selectable> Selectable::Nearest(const Vector3& ownDirection) const {
    auto middleOf = [](const Selectable& one) {
        auto* rectangle = dynamic_cast<const ::Rectangle*>(&one.Transform());
        return rectangle ? rectangle->ToWorld(Vector3(rectangle->Area().Centre())) : one.Transform().Position();
    };
    // World direction for comparing controls with each other, so "right" turns with a rotated
    // control. IsBeside works in the control's own space and gets the unrotated one.
    const Vector3 direction = Transform().Rotation() * ownDirection;
    auto* own = dynamic_cast<const ::Rectangle*>(&Transform());
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : active) {
        // Being in the list is not enough: a control also has to take part in navigation, answer
        // to input and lie within the limit that Selection holds.
        if (other == this || other->IsDestroyed() || other->_navigation.Mode == NavigationMode::None ||
            !other->IsInteractable() || !Selection::IsWithinLimit(other->Object()))
            continue;
        Vector3 way = middleOf(*other) - middleOf(*this);
        // The score is the cosine of the angle divided by the distance. A control 100 straight
        // ahead gets 100 / 10000 = 0.01, one at 100 ahead and 100 aside only 100 / 20000 = 0.005.
        // For two at the same place this is 0 / 0, which the test of `along` keeps out.
        float along = Dot(way, direction), score = along / Dot(way, way);
        if (along > 0 && score > bestScore && (!own || IsBeside(*own, middleOf(*other), ownDirection))) {
            best = other;
            bestScore = score;
        }
    }
    return best;
}

void Selectable::OnMove(MoveEvent& event) {
    if (Ref<Selectable> neighbour = Neighbour(event.Direction))
        neighbour->Select();
}

void Selectable::OnSelect(UiEvent&) {
    _isSelected = true;
}

void Selectable::OnDeselect(UiEvent&) {
    _isSelected = false;
}

// --- Pointer ---

void Selectable::OnPointerEnter(PointerEvent&) {
    _isPointerInside = true;
}

void Selectable::OnPointerExit(PointerEvent&) {
    _isPointerInside = false;
}

void Selectable::OnPointerDown(PointerEvent& event) {
    if (!Takes(event))
        return;
    _isPressed = true;
    // A control outside navigation can still be pressed, but leaves the selection as it was.
    if (_navigation.Mode != NavigationMode::None)
        Select();
}

void Selectable::OnPointerUp(PointerEvent& event) {
    // Does not ask Takes as the press does: a control that stopped answering while held down must
    // still let go.
    if (event.Button == MouseButton::Left)
        _isPressed = false;
}

// --- Looks ---

ControlState Selectable::State() const {
    // The order decides which state wins: disabled over pressed, pressed over highlighted. It asks
    // the groups for LooksInteractable, not for IsInteractable, so looks and behaviour can be set
    // apart.
    if (!_isInteractable || !CanvasGroup::Over(Object()).LooksInteractable)
        return ControlState::Disabled;
    // What is being scrolled away will not be clicked.
    if (_isPressed && Pointer::MayClick(Object()))
        return ControlState::Pressed;
    // A selection made by mouse or touch does not highlight; only the keyboard's does.
    bool isChosen = _isSelected && Selection::IsByKeyboard();
    return _isPointerInside || isChosen ? ControlState::Highlighted : ControlState::Normal;
}

Ref<Graphic> Selectable::TargetGraphic() const {
    return _targetGraphic ? _targetGraphic : GetComponent<Graphic>();
}

void Selectable::SetColours(const ColourSet& colours) {
    _colours = colours;
    ShowState(true);
}

void Selectable::Enabled() {
    active.push_back(this);
    // The selection may have changed while the control was off, so the flag is read afresh before
    // the state is shown.
    _isSelected = Selection::Current() == &Object();
    ShowState(true);
}

void Selectable::Disabled() {
    std::erase(active, this);
    // Otherwise a control switched off under the pointer would come back highlighted or pressed.
    _isPointerInside = _isPressed = false;
}

void Selectable::LateFrame() {
    if (_focusMark)
        _focusMark->SetActive(_isSelected && Selection::IsByKeyboard());
    // Compared with the last shown state, so that a fade is started once for each change and not
    // anew in every frame.
    if (State() != _shownState)
        ShowState(false);
}

void Selectable::ShowState(bool immediately) {
    static constexpr Colour ColourSet::* colours[] = {&ColourSet::Normal, &ColourSet::Highlighted, &ColourSet::Pressed,
                                                      &ColourSet::Disabled};
    // ShowCaptions and ShowSprite read `_shownState`, so it has to be replaced before they run;
    // the old state is kept for the sprite.
    ControlState before = std::exchange(_shownState, State());
    float seconds = immediately || _shownState == ControlState::Pressed ? 0 : _colours.FadeSeconds;
    // Comes before the search for a graphic, as captions go pale even on a control that has none.
    ShowCaptions(seconds);
    Ref<Graphic> graphic = TargetGraphic();
    if (!graphic)
        return;
    const Colour& colour = _colours.*colours[static_cast<size_t>(_shownState)];
    float strength = _colours.Multiplier;
    // The multiplier brightens or darkens only; the alpha is passed on as it is.
    graphic->CrossFadeColour({colour.r * strength, colour.g * strength, colour.b * strength, colour.a}, seconds);
    if (auto image = graphic.As<Image>())
        ShowSprite(*image, before);
}

void Selectable::ShowSprite(Image& image, ControlState before) {
    static constexpr Asset<Sprite> SpriteSet::* sprites[] = {nullptr, &SpriteSet::Highlighted, &SpriteSet::Pressed,
                                                             &SpriteSet::Disabled};
    // With no pictures at all the image is left alone, and whatever sprite others give it stays.
    if (!_sprites.Highlighted && !_sprites.Pressed && !_sprites.Disabled)
        return;
    // Only in the normal state does the image carry its own sprite; in another it may be one of
    // the set. `_shownState` starts as Normal, so the first call here stores it as well.
    if (before == ControlState::Normal)
        _ownSprite = image.Sprite();
    auto sprite = sprites[static_cast<size_t>(_shownState)];
    // The normal state has no member in the table, and a picture may be missing for another state;
    // both fall back to the own sprite.
    image.SetSprite(sprite && _sprites.*sprite ? _sprites.*sprite : _ownSprite);
}

void Selectable::ShowCaptions(float seconds) const {
    constexpr float Pale = 0.45f;
    for (const Ref<Graphic>& caption : _captions) {
        if (caption)
            caption->CrossFadeAlpha(_shownState == ControlState::Disabled ? Pale : 1, seconds);
    }
}
