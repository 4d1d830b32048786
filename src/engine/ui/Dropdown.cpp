/*
 * Keeps one choice out of several options and opens a temporary list to change it. Open puts a
 * backdrop and a copy of the template on the canvas and fills the copy with rows; a chosen row
 * calls Close and then SetValue. Close removes the backdrop at once, while the list stays until
 * its fade is over. So _list alone means a list that is closing, and both together mean one that
 * can still be used.
 */
#include "engine/ui/Dropdown.h"

#include <algorithm>

#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/DropdownRow.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selection.h"

DESCRIBE(Dropdown::Option) {
    PROPERTIES(Text, Picture);
}

DESCRIBE(Dropdown) {
    PROPERTIES(_options, _value, _caption, _captionPicture, _template);
}

void Dropdown::Created() {
    if (_template)
        _template->Object().SetActive(false);
    RefreshShownValue();
}

void Dropdown::Disabled() {
    Selectable::Disabled();
    // Both hang on the canvas and not below this object, so they would stay on the screen without
    // it.
    SceneObject::Destroy(_list);
    SceneObject::Destroy(_backdrop);
}

// Escape is for the open list, also when something beside its rows was pressed.
void Dropdown::LateFrame() {
    Selectable::LateFrame();
    // When the focus is on nothing that handles a cancel, the dropdown takes it back, so that the
    // key arrives at its own OnCancel.
    if (_backdrop && !UiEvents::FindHandler<CancelHandler>(Selection::Current()))
        Select();
}

// --- The choice ---

void Dropdown::ClearOptions() {
    _options.clear();
}

void Dropdown::AddOptions(const std::vector<Option>& options) {
    _options.insert(_options.end(), options.begin(), options.end());
    RefreshShownValue();
}

void Dropdown::AddOptions(const std::vector<std::string>& texts) {
    for (const std::string& text : texts)
        _options.push_back({text, nullptr});
    RefreshShownValue();
}

void Dropdown::RefreshShownValue() {
    Option shown;
    // An index outside the options, as after ClearOptions, shows an empty text and no picture.
    if (_value >= 0 && _value < static_cast<int>(_options.size()))
        shown = _options[static_cast<size_t>(_value)];
    if (_caption)
        _caption->SetText(shown.Text);
    if (!_captionPicture)
        return;
    _captionPicture->SetSprite(shown.Picture);
    _captionPicture->SetEnabled(static_cast<bool>(shown.Picture));
}

void Dropdown::Change(int index, bool tells) {
    // With three options, 5 becomes 2. The inner max keeps the upper bound at 0 when there are no
    // options, since clamp needs bounds in order.
    index = std::clamp(index, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
    if (index == _value)
        return;
    // Stored and shown before anyone is told, so that handlers find the new value in place.
    _value = index;
    RefreshShownValue();
    if (tells)
        OnValueChanged(_value);
}

// --- The list ---

void Dropdown::OnPointerClick(PointerEvent& event) {
    if (Takes(event))
        Open();
}

void Dropdown::OnSubmit(UiEvent&) {
    if (IsInteractable())
        Open();
}

void Dropdown::OnCancel(UiEvent& event) {
    // With no list the cancel is meant for something above. The search starts at the parent, so
    // that it doesn't come back here.
    if (!_list) {
        UiEvents::SendUp(Object().Parent(), &CancelHandler::OnCancel, event);
        return;
    }
    event.Use();
    Close();
}

void Dropdown::Open() {
    Ref<Canvas> canvas = Canvas::Of(Object());
    if (!_template || !canvas || !IsActiveAndEnabled())
        return;
    // A list that is still fading out may be left from the last time.
    SceneObject::Destroy(_list);
    SceneObject::Destroy(_backdrop);

    // Made before the list joins the canvas, so it lies behind the list and in front of the rest.
    _backdrop = SceneObject::Make("Backdrop", &canvas->Object());
    _backdrop->SetLayer(Object().Layer());
    _backdrop->AddComponent<Graphic>()->Rectangle().Fill();
    _backdrop->AddComponent<EventTrigger>()->Add(EventTriggerType::Down,
                                                 Bound(this, [this](PointerEvent&) { Close(); }));

    // The list is copied to where it was authored, to get its size from there. Then it goes in front of all.
    _list = SceneObject::Copy(_template->Object(), _template->Object().Parent().Get());
    auto& list = dynamic_cast<::Rectangle&>(_list->Transform());
    Vector2 size = list.Size();
    Vector3 place = list.Position();
    _list->SetParent(&canvas->Object(), Placement::KeepWorld);
    // Changing parent and anchors can alter size and place, so both were read before and are set
    // again. With the anchors in one point the size no longer depends on the canvas.
    list.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    list.SetSize(size);
    list.SetPosition(place);
    _list->SetActive(true);
    auto rows = MakeRows(*_list);
    FitToRows(list);
    if (_value < static_cast<int>(rows.size()))
        rows[static_cast<size_t>(_value)]->Select();
    // Comes last, because the height is only final once the rows are fitted.
    KeepInside(canvas->Rectangle(), list);
}

std::vector<Ref<DropdownRow>> Dropdown::MakeRows(const SceneObject& list) {
    std::vector<Ref<DropdownRow>> rows;
    Ref<DropdownRow> sample = list.GetComponentInChildren<DropdownRow>(Inactive::Include);
    if (!sample)
        return rows;
    for (int i = 0; i < static_cast<int>(_options.size()); i++) {
        // Copied to the parent of the sample, where the layout of the list arranges the rows.
        Ref<SceneObject> copy = SceneObject::Copy(sample->Object(), sample->Object().Parent().Get());
        copy->SetActive(true);
        rows.push_back(copy->GetComponent<DropdownRow>());
        rows.back()->Show(*this, i);
    }
    // Goes only after the last copy, as it is the source of them all.
    SceneObject::Destroy(&sample->Object());
    // A second pass, because a row needs the one after it to exist. Up and down stop at the ends,
    // so these keys don't lead out of the list.
    for (size_t i = 0; i < rows.size(); i++)
        rows[i]->SetNavigation({.Mode = NavigationMode::Explicit,
                                .Up = i > 0 ? rows[i - 1] : nullptr,
                                .Down = i + 1 < rows.size() ? rows[i + 1] : nullptr});
    return rows;
}

// A short list leaves no empty room below it.
void Dropdown::FitToRows(::Rectangle& list) {
    // The heights are read right below, so the layout can't wait for its usual time.
    Layout::RebuildNow(list);
    if (auto view = list.GetComponent<ScrollView>(); view && view->Content()) {
        // A viewport of 300 with a content of 120 makes the list 180 shorter. With a content of
        // 500 the difference is negative, and the list keeps its height and scrolls.
        float spare = view->Viewport().Height() - view->Content()->Height();
        list.SetSize(Axis::Vertical, list.Height() - std::max(spare, 0.f));
    }
}

// A list that would reach below the screen opens upwards.
void Dropdown::KeepInside(const ::Rectangle& canvas, ::Rectangle& list) const {
    auto heightOf = [&](const Vector3& point) { return canvas.ToLocal(point).y; };
    float bottom = heightOf(list.WorldCorners()[0]), top = heightOf(list.WorldCorners()[1]);
    Rect room = canvas.Area();
    if (bottom >= room.y)
        return;
    float ownTop = heightOf(Rectangle().WorldCorners()[1]);
    // Say the canvas reaches from -540 to 540, the list from -600 to -300, and the dropdown's top
    // is at -250. The list would then end at 50, which fits, so it moves up by 350 and stands on
    // that top. Without room above, it moves up by 60, just to the lower edge.
    float up = ownTop + (top - bottom) <= room.Max().y ? ownTop - bottom : room.y - bottom;
    list.SetAnchoredPosition(list.AnchoredPosition() + Vector2{0, up});
}

void Dropdown::Close() {
    // While the list fades the backdrop is already gone, so a second call doesn't start a second
    // fade.
    if (!_list || !_backdrop)
        return;
    // The focus returns to the dropdown only if it was in the list; a selection made elsewhere
    // stays.
    bool hadFocus = Selection::Current() && Selection::Current()->IsOrLiesUnder(*_list);
    SceneObject::Destroy(_backdrop);
    if (hadFocus)
        Select();
    StartRoutine(FadeOut());
}

Routine Dropdown::FadeOut() {
    constexpr float Seconds = 0.1f;
    // Keeps hold of its own list, because Open may put another into _list before the fade ends.
    Ref<SceneObject> list = _list;
    Ref<CanvasGroup> group = list->AddComponent<CanvasGroup>();
    group->SetBlocksPointer(false);
    group->SetInteractable(false);
    while (group && group->Alpha() > 0) {
        // Unscaled time lets the list vanish even when the game stands still. A frame of 0.02
        // seconds takes away 0.2, so the fade lasts about five such frames.
        group->SetAlpha(group->Alpha() - GameTime::UnscaledDelta() / Seconds);
        co_await NextFrame();
    }
    SceneObject::Destroy(list);
}
