/*
 * Turns a tree of nodes into places, first all widths and then all heights. For each axis,
 * Measuring climbs from the children to their groups and leaves their needs in Room; Placing then
 * goes down and hands out the length there is. Heights depend on the widths found before, since
 * texts wrap and pictures shrink, so the order of the axes matters. Finish then notes what is
 * visible. Scroll views keep Content and View in their memory, which links one axis to the other
 * and one run to the next.
 */
#include "engine/gui/GuiLayout.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int Across = 0, Down = 1;
constexpr float Spacing = 3;
// What is left of a text that has to give way, and of a list.
constexpr float LeastText = 24, LeastList = 80;
// A list within a list must not push everything else out of sight.
constexpr float MostInnerList = 240;

float& Start(Rect& place, int axis) {
    return axis == Across ? place.x : place.y;
}
float& Length(Rect& place, int axis) {
    return axis == Across ? place.width : place.height;
}
float& Along(Vector2& vector, int axis) {
    return axis == Across ? vector.x : vector.y;
}
// Padding holds left, bottom, right and top as x, y, z and w. Places count downwards, so the top
// comes before the content.
float PaddingBefore(const GuiStyle& style, int axis) {
    return axis == Across ? style.Padding.x : style.Padding.w;
}
float PaddingOf(const GuiStyle& style, int axis) {
    return axis == Across ? style.Padding.x + style.Padding.z : style.Padding.y + style.Padding.w;
}

// Whether the children of a group follow one another along this axis.
bool RunsAlong(const GuiNode& group, int axis) {
    return (group.Kind == GuiKind::Row) == (axis == Across);
}

// Across, the bar for going down counts as it was in the last pass: its need is found only afterwards.
float RoomForBar(const GuiNode& scroll, int axis) {
    // Going down, the widths compared here are already those of this run. In a view of 200, a
    // content of 200.4 needs no bar, but one of 201 does.
    GuiMemory& memory = *scroll.Memory;
    int other = axis == Across ? Down : Across;
    return Along(memory.Content, other) > Along(memory.View, other) + GuiLayout::Tolerance ? GuiLayout::BarWidth : 0;
}

bool IsInsideScroll(const GuiNode& node) {
    for (const GuiNode* above = node.Parent; above; above = above->Parent) {
        if (above->Kind == GuiKind::Scroll)
            return true;
    }
    return false;
}

class Measuring {
public:
    explicit Measuring(int axis) : _axis(axis) {}

    void Measure(GuiNode& node) const {
        GuiRoom& room = node.Room[_axis];
        room = node.IsGroup() ? OfGroup(node) : OfControl(node);
        if (node.Kind == GuiKind::Scroll)
            LimitScroll(node, room);
        // With a MinHeight, Least rises to Wanted, so the node no longer gives way: one that wants
        // 30 with a MinHeight of 50 gets 50 for both.
        if (_axis == Across)
            room.Grows &= node.ExpandsWidth;
        else if (node.MinHeight > 0)
            room.Least = room.Wanted = std::max(room.Wanted, node.MinHeight);
        // A fixed size comes last because it overrides all limits above; the node then neither
        // shrinks nor grows.
        if (float fixed = Along(node.FixedSize, _axis); fixed > 0)
            room = {fixed, fixed, false};
    }

private:
    GuiRoom OfGroup(GuiNode& group) const {
        GuiRoom room;
        GuiRoom largest;
        int count = 0;
        for (auto& child : group.Children) {
            if (child->FixedPlace)
                continue;
            Measure(*child);
            const GuiRoom& one = child->Room[_axis];
            room.Least += one.Least;
            room.Wanted += one.Wanted;
            largest.Least = std::max(largest.Least, one.Least);
            largest.Wanted = std::max(largest.Wanted, one.Wanted);
            room.Grows |= one.Grows;
            count++;
        }
        // Along its direction a group needs the sum of its children, otherwise the largest of
        // them. Three children of 20 in a column need 60 + 2 * 3 = 66 down, but 20 across.
        if (!RunsAlong(group, _axis)) {
            room.Least = largest.Least;
            room.Wanted = largest.Wanted;
        } else if (count > 0) {
            room.Least += Spacing * static_cast<float>(count - 1);
            room.Wanted += Spacing * static_cast<float>(count - 1);
        }
        if (group.IsEven)
            MakeEven(group, largest);
        float padding = PaddingOf(group.Style, _axis);
        return {room.Least + padding, room.Wanted + padding, room.Grows};
    }

    void MakeEven(GuiNode& group, const GuiRoom& largest) const {
        for (auto& child : group.Children)
            child->Room[_axis] = {largest.Least, largest.Wanted, child->Room[_axis].Grows};
    }

    void LimitScroll(const GuiNode& scroll, GuiRoom& room) const {
        // Across, the content counts with its least width, so a list scrolls sideways only when
        // its children cannot shrink enough. Down, its full height counts.
        Along(scroll.Memory->Content, _axis) =
            (_axis == Across ? room.Least : room.Wanted) - PaddingOf(scroll.Style, _axis);
        room.Wanted += RoomForBar(scroll, _axis);
        if (_axis == Across) {
            room.Least = std::min(room.Wanted, LeastList);
            return;
        }
        // Measure then raises the height to MinHeight, so an inner list with a MinHeight of 100
        // asks for 100, whether its content needs 40 or 900.
        if (IsInsideScroll(scroll))
            room.Wanted = std::min(room.Wanted, scroll.MinHeight > 0 ? scroll.MinHeight : MostInnerList);
        room.Least = std::min(room.Wanted, LeastList);
    }

    GuiRoom OfControl(GuiNode& node) const {
        if (node.Kind == GuiKind::Space || node.Kind == GuiKind::FlexibleSpace) {
            float length = RunsAlong(*node.Parent, _axis) ? node.Length : 0;
            return {length, length, node.Kind == GuiKind::FlexibleSpace && RunsAlong(*node.Parent, _axis)};
        }
        float padding = PaddingOf(node.Style, _axis);
        float wanted = std::ceil(node.Picture ? OfPicture(node) : OfText(node)) + padding;
        if (_axis == Down)
            return {wanted, wanted, false};
        // A text 100 wide with a padding of 8 wants 108 but can shrink to 32. Measure may take the
        // growth away again through ExpandsWidth.
        return {std::min(wanted, LeastText + padding), wanted, true};
    }

    float OfPicture(const GuiNode& node) const {
        Vector2 size = node.Picture->Size();
        // Down, the width is already placed: a picture of 200 x 100 in a room 50 wide is 25 high.
        // The test also avoids a division by a width of zero.
        if (_axis == Across || size.x <= 0)
            return size.x;
        return size.y * std::min(1.f, GuiLayout::Inside(node.Place, node.Style).width / size.x);
    }

    float OfText(const GuiNode& node) const {
        TextLayout& text = node.Memory->Text;
        if (_axis == Across)
            return node.Kind == GuiKind::Field ? 4 * LeastText : text.PreferredWidth();
        // The box keeps its height, so that nothing changes for a text that rests.
        text.SetBox({0, 0, GuiLayout::Inside(node.Place, node.Style).width, text.Box().height});
        return text.PreferredHeight();
    }

    int _axis;
};

class Placing {
public:
    explicit Placing(int axis) : _axis(axis) {}

    void Place(GuiNode& node, float start, float length) const {
        // The start must be written before PlaceFixed, which reads it back as the surface when the
        // node is an area.
        Start(node.Place, _axis) = start;
        Length(node.Place, _axis) = length;
        if (!node.IsGroup())
            return;
        PlaceFixed(node);
        float inner = std::max(0.f, length - PaddingOf(node.Style, _axis));
        start += PaddingBefore(node.Style, _axis);
        if (node.Kind == GuiKind::Scroll)
            PlaceContent(node, start, inner);
        else
            PlaceChildren(node, start, inner);
    }

private:
    void PlaceFixed(GuiNode& group) const {
        Rect surface = group.Surface().Place;
        for (auto& child : group.Children) {
            if (!child->FixedPlace)
                continue;
            // The length comes from the fixed place; measuring is needed for the children below,
            // which OfGroup left out together with this node.
            Measuring(_axis).Measure(*child);
            Rect place = *child->FixedPlace;
            Place(*child, Start(surface, _axis) + Start(place, _axis), Length(place, _axis));
        }
    }

    void PlaceContent(GuiNode& scroll, float start, float view) const {
        view = std::max(0.f, view - RoomForBar(scroll, _axis));
        float& content = Along(scroll.Memory->Content, _axis);
        // Content is at least as long as the view, so a short list can fill it and the range for
        // clamp is valid. With a content of 500 in a view of 200, an offset of 350 becomes 300.
        content = std::max(view, content);
        Along(scroll.Memory->View, _axis) = view;
        float& offset = Along(scroll.Offset, _axis);
        offset = std::clamp(offset, 0.f, content - view);
        PlaceChildren(scroll, start - offset, content);
    }

    void PlaceChildren(GuiNode& group, float start, float room) const {
        if (RunsAlong(group, _axis))
            return PlaceInSequence(group, start, room);
        for (auto& child : group.Children) {
            const GuiRoom& one = child->Room[_axis];
            if (!child->FixedPlace)
                Place(*child, start, one.Grows ? room : std::min(room, one.Wanted));
        }
    }

    void PlaceInSequence(GuiNode& group, float start, float room) const {
        std::vector<GuiNode*> children;
        for (auto& child : group.Children) {
            if (!child->FixedPlace)
                children.push_back(child.get());
        }
        // With no children, size() - 1 would wrap round to a huge number.
        if (children.empty())
            return;
        room -= Spacing * static_cast<float>(children.size() - 1);

        float least = 0, wanted = 0;
        int growing = 0, flexible = 0;
        for (const GuiNode* child : children) {
            least += child->Room[_axis].Least;
            wanted += child->Room[_axis].Wanted;
            growing += child->Room[_axis].Grows;
            flexible += child->Kind == GuiKind::FlexibleSpace;
        }
        // Flexible spaces take all that is left over; without one, the growing children share it.
        // If the children want 100 of 140, two growing ones get 20 more each. The divisor of 1
        // prevents a division by zero.
        float more = std::max(0.f, room - wanted) / static_cast<float>(std::max(1, flexible ? flexible : growing));
        // When room is short, each child loses the same share of what it can spare. Two want 100
        // each, with a Least of 20 and 60, and have 140: giveWay is 60 / 120 = 0.5, so they get 60
        // and 80. Below the sum of Least it stays at 1, and the children run past the end.
        float giveWay = wanted > least ? std::clamp((wanted - room) / (wanted - least), 0.f, 1.f) : 0;
        for (GuiNode* child : children) {
            const GuiRoom& one = child->Room[_axis];
            bool takesMore = flexible ? child->Kind == GuiKind::FlexibleSpace : one.Grows;
            float length = one.Wanted - (one.Wanted - one.Least) * giveWay + (takesMore ? more : 0);
            Place(*child, start, length);
            start += length + Spacing;
        }
    }

    int _axis;
};

Rect Common(const Rect& a, const Rect& b) {
    Vector2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
    Vector2 high{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
    return {low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y)};
}

// Notes what is seen of the node, and what the next pass may ask for.
void Finish(GuiNode& node, const Rect& visible) {
    node.Visible = Common(node.Place, visible);
    Vector2 corner = node.Parent ? node.Parent->Surface().Place.Min() : Vector2();
    node.Memory->Place = {node.Place.x - corner.x, node.Place.y - corner.y, node.Place.width, node.Place.height};
    Rect inner = GuiLayout::Inside(node.Place, node.Style);
    if (!node.IsGroup())
        node.Memory->Text.SetBox({0, 0, inner.width, inner.height});
    // The bars lie beyond View, so the children of a list are cut off before they reach them.
    if (node.Kind == GuiKind::Scroll)
        inner = {inner.x, inner.y, node.Memory->View.x, node.Memory->View.y};
    // Columns and rows hold what they were given; only areas and lists cut it off.
    bool cuts = node.Kind == GuiKind::Area || node.Kind == GuiKind::Scroll;
    for (auto& child : node.Children)
        Finish(*child, cuts ? Common(node.Kind == GuiKind::Scroll ? inner : node.Place, visible) : visible);
}

}  // namespace

Rect GuiLayout::Inside(const Rect& place, const GuiStyle& style) {
    const Vector4& padding = style.Padding;
    return {place.x + padding.x, place.y + padding.w, std::max(0.f, place.width - padding.x - padding.z),
            std::max(0.f, place.height - padding.y - padding.w)};
}

void GuiLayout::Arrange(GuiNode& screen) {
    // The screen must have a FixedPlace, as it is read without a test.
    Rect place = *screen.FixedPlace;
    for (int axis : {Across, Down}) {
        Measuring(axis).Measure(screen);
        Placing(axis).Place(screen, Start(place, axis), Length(place, axis));
    }
    Finish(screen, place);
}
