/*
 * Paints the pictures of cards, places and figures from descriptions such as "knight,
 * sword@right". A name seeds the `Chance` from which colours and scenery are drawn, and
 * `PaintSubject` puts the described shapes onto a canvas. Subjects without a given frame are first
 * painted on a canvas without pixels to learn their size. The final figure gets a canvas of its
 * own, because `PutOnStage` needs its bare outline for the pale edge and the shadow.
 */
#include "CardPainter.h"

#include <array>
#include <cmath>
#include <numbers>

#include "base/Text.h"
#include "engine/draw/CairoPicture.h"

// The result has at least one entry, on which `Paint` relies when it takes the first and the last.
static std::vector<CardSubtype> AttributesOf(const Card& card) {
    std::vector<CardSubtype> attributes;
    for (CardSubtype subtype : card.Subtypes) {
        if (SubtypeUtils::IsColorSubtype(subtype))
            attributes.push_back(subtype);
    }
    return attributes.empty() ? std::vector{CardSubtype::Neutral} : attributes;
}

// The picks take from `chance` in a fixed order, and the scenery goes on with the same one. Adding
// or moving a pick therefore changes what comes after it in a picture.
Colours CardPainter::MixColours(const Scenery::Palette& palette, Chance& chance) {
    Colours colours = {
        {"ink", Hex(0x2A1A16)},    {"wood", Hex(0x8A5833)},    {"darkwood", Hex(0x593721)}, {"brass", Hex(0xD9A441)},
        {"iron", Hex(0x7C8794)},   {"steel", Hex(0xB9C4CC)},   {"bone", Hex(0xEFE3C2)},     {"paper", Hex(0xF3E2B8)},
        {"stone", Hex(0x9A948A)},  {"leaf", Hex(0x6F9A4B)},    {"moss", Hex(0x5E7A42)},     {"bark", Hex(0x6E5240)},
        {"flame", Hex(0xFFB638)},  {"ember", Hex(0xF0642D)},   {"light", Hex(0xFFF4CC)},    {"water", Hex(0x4FA3B8)},
        {"ice", Hex(0xBFE6EE)},    {"night", Hex(0x2B2340)},   {"ghost", Hex(0xCDE3E0)},    {"dark", Hex(0x3A2A33)},
        {"white", Hex(0xFBF6E6)},  {"rose", Hex(0xE28C86)},    {"honey", Hex(0xE7A93C)},    {"toad", Hex(0x87934A)},
        {"grey", Hex(0x8E8890)},   {"red", Hex(0xC4452F)},     {"blue", Hex(0x3E7CA6)},     {"green", Hex(0x4B8A55)},
        {"violet", Hex(0x7F5A9B)}, {"gold", Hex(0xF2C14E)},    {"fox", Hex(0xD9783A)},      {"brown", Hex(0x8B6042)},
        {"cream", Hex(0xEBD3A6)},  {"accent", palette.Accent},
    };
    auto pick = [&](std::initializer_list<uint32_t> choices) {
        return Hex(choices.begin()[chance.Below(static_cast<int>(choices.size()))]);
    };
    colours["skin"] = pick({0xF0C39A, 0xD9A074, 0xB57A50, 0x8F5B3C, 0xF3D0AE});
    colours["hair"] = pick({0x3C2A22, 0x7A4526, 0xB5652B, 0xD8B26A, 0xCFC8BE, 0x5B5560});
    colours["cloth"] = pick({0xA8503C, 0x4F7A8C, 0x7C6B3F, 0x6A7F4E, 0x8A5A78, 0xB98445, 0x59607F});
    colours["coat"] = Mix(palette.Accent, Hex(0x5C3B2A), chance.Between(0.12, 0.38));
    colours["fur"] = pick({0x9C6B43, 0x7D6A5C, 0xC08A55, 0x6B5346, 0xAFA08C});
    return colours;
}

// Where a thing on its own carries what: "hammer@right". A person has it in the hand, if it is "right", "left" or "up",
// and in both if it is "front".
struct Place {
    std::string_view Name;
    // The angle is in degrees. The defaults leave a shape where it was drawn, which suits the
    // figure itself, as it has no place.
    double X = 0, Y = 0, Scale = 1, Angle = 0;
    // The point of the shape that lies there.
    double GripX = 0, GripY = 0;
};
static constexpr Place Places[] = {
    {"right", 27, 30, 0.62, -14},  {"left", -27, 30, 0.62, 14}, {"up", 29, 38, 0.7, -16},
    {"head", 0, 88, 0.5, 0},       {"back", -16, 48, 0.8, 24},  {"front", 0, 16, 0.62, 0},
    {"ground", 34, 2, 0.5, 0},     {"aside", -36, 2, 0.5, 0},   {"above", 0, 72, 0.5, 0},
    {"shoulder", 25, 62, 0.36, 0}, {"small", 0, 18, 0.6, 0},    {"twin", 22, -4, 0.8, 0},
    {"other", -22, 4, 0.8, 0},     {"over", 0, 60, 0.5, 0},     {"above_ram", -4, 60, 0.44, 0},
};

// Moves a thing from where it would float into the hand. One that says no point to hold hides the hand, as shields do.
static void PutInHand(Place& place, const Canvas::Hand& hand, const ShapePart* hold) {
    place.X = hand.X;
    place.Y = hand.Y;
    // The point to hold comes from the shape's "hold" part. Without one, a point in the middle of
    // a shield-sized shape is laid on the hand.
    place.GripX = hold ? hold->Numbers.at(0) : -8;
    place.GripY = hold ? hold->Numbers.at(1) : 58;
    // On the left the point is mirrored, so a grip at -8 becomes 8.
    if (hand.X < 0)
        place.GripX *= -1;
    // What is held by its upper end hangs.
    if (hold && place.GripY > 50)
        place.Angle = 0;
}

static Canvas::Arms PoseArms(const std::string& description) {
    using enum Canvas::Pose;
    auto has = [&](const char* place) { return description.find(place) != std::string::npos; };
    // With "@right" and "@front" together, the right arm is stretched out and the left one comes
    // to the front. This is read from the whole description beforehand, because the body is
    // painted before the things it carries.
    const Canvas::Pose otherwise = has("@front") ? HoldsInFront : Hangs;
    return {{has("@left") ? HoldsOut : otherwise, {}}, {has("@right") || has("@up") ? HoldsOut : otherwise, {}}};
}

// Bodies come before their heads, so their hands have to know.
std::optional<std::string> CardPainter::FindPaws(const std::string& description) const {
    for (const std::string& word : Text::Split(description, ',')) {
        const std::string shape(Text::Trim(word));
        // Colour changes and things with a place are passed over; the paws belong to the figure
        // itself.
        if (shape.find_first_of("=@") != shape.npos)
            continue;
        const std::vector<ShapePart>& parts = _book.FindShape(shape);
        if (auto paws = std::ranges::find(parts, "paws", &ShapePart::Kind); paws != parts.end())
            return paws->Name;
    }
    return {};
}

void CardPainter::PaintSubject(Canvas& canvas, const std::string& description, const Colours& colours) const {
    // The entries are painted from left to right, later ones over earlier ones. A figure has to
    // stand before what it carries, since its hands are known only once its arms have been
    // painted. Until then a thing lies at the fixed point from `Places`.
    Colours own = colours;
    const std::optional<std::string> paws = FindPaws(description);
    Canvas::Arms arms = PoseArms(description);
    // The last step applies first: the grip moves to the origin, then the shape is scaled, turned
    // and moved to its place. With a grip at (0, 20), a scale of 0.5 and a place at (30, 40), the
    // point (0, 30) lands on (30, 45) if nothing is turned.
    auto put = [&](const std::string& shape, const Place& place, const Colours& its) {
        cairo_save(canvas.Cairo());
        cairo_translate(canvas.Cairo(), place.X, place.Y);
        cairo_rotate(canvas.Cairo(), place.Angle * std::numbers::pi / 180);
        cairo_scale(canvas.Cairo(), place.Scale, place.Scale);
        cairo_translate(canvas.Cairo(), -place.GripX, -place.GripY);
        canvas.Paint(_book, shape, its);
        cairo_restore(canvas.Cairo());
    };
    // Paints fingers over the thing that was just put there, in the skin of that hand. At a radius
    // of 5 the "grip" shape keeps its own size.
    auto close = [&](const Canvas::Hand& hand) {
        Colours ofHand = own;
        ofHand["skin"] = hand.Skin;
        put("grip", {"", hand.X, hand.Y, hand.Radius / 5}, ofHand);
    };
    for (const std::string& entry : Text::Split(description, ',')) {
        std::string word(Text::Trim(entry));
        // "coat=red" changes a colour from here on.
        if (size_t equals = word.find('='); equals != std::string::npos) {
            // The new colour is looked up among the colours at the start, not those changed so
            // far, so "skin=hair, hair=skin" swaps the two. An unknown name throws
            // `std::out_of_range`.
            own[word.substr(0, equals)] = colours.at(word.substr(equals + 1));
            continue;
        }
        // Set anew for each shape, so that paws follow a change of the fur's colour made further
        // left.
        if (paws)
            own["skin"] = own.at(*paws);
        std::string shape = word;
        Place place;
        if (size_t at = word.find('@'); at != std::string::npos) {
            shape = word.substr(0, at);
            const std::string name = word.substr(at + 1);
            // A misspelt place must stop the work here, or the thing would lie unnoticed at the
            // origin.
            auto found = std::ranges::find(Places, name, &Place::Name);
            if (found == std::end(Places))
                throw std::runtime_error("There is no place \"" + name + "\" for " + shape);
            place = *found;
        }
        // Stays empty if the thing has no place in a hand, or if that arm has not been painted.
        std::optional<Canvas::Hand> hand;
        if (place.Name == "left")
            hand = arms.Left.End;
        else if (place.Name == "right" || place.Name == "up")
            hand = arms.Right.End;
        const std::vector<ShapePart>& parts = _book.FindShape(shape);
        auto hold = std::ranges::find(parts, "hold", &ShapePart::Kind);
        // Fingers close round a thing that says where to hold it. Another one still moves to the
        // hand, but covers it.
        const bool isGripped = hand && hold != parts.end();
        if (hand)
            PutInHand(place, *hand, isGripped ? &*hold : nullptr);

        // A toy in a hand has arms, too.
        canvas.SetArms(place.Name.empty() ? &arms : nullptr);
        put(shape, place, own);
        if (isGripped)
            close(*hand);
        // A thing in front is held by both hands, so both are painted over it, except those that
        // are stretched out.
        for (const Canvas::Arm& arm : {arms.Left, arms.Right}) {
            if (place.Name == "front" && arm.End && arm.Pose == Canvas::Pose::HoldsInFront)
                close(*arm.End);
        }
    }
    // `arms` lives only in this call, so the canvas must not keep pointing at it.
    canvas.SetArms(nullptr);
}

// Like a figure of a paper theatre: a pale edge, and a shadow on what stands behind it. `unit` is in pixels.
void CardPainter::PutOnStage(Canvas& stage, Canvas& figure, double unit) {
    cairo_t* cairo = stage.Cairo();
    // Uses the figure's alpha as a stencil, which gives its outline in a single colour. The
    // offsets are in hundredths and become pixels through `unit`.
    auto print = [&](double x, double y, Colour colour, double alpha) {
        cairo_set_source_rgba(cairo, colour.r, colour.g, colour.b, alpha);
        cairo_mask_surface(cairo, figure.Surface(), x * unit, y * unit);
    };
    cairo_save(cairo);
    // From here on, places are in pixels and y goes down, so the positive offsets of the shadow
    // lead to the lower right.
    cairo_identity_matrix(cairo);
    // Three faint prints make a soft shadow: each darkens by 0.2, and where they all overlap about
    // 0.49 is reached.
    for (double distance : {1.6, 2.4, 3.2})
        print(distance, distance * 1.2, Hex(0x1A0D16), 0.2);
    // Sixteen prints in a circle, 22.5 degrees apart, widen the outline evenly. The figure comes
    // last and leaves just the rim of them in sight.
    for (int step = 0; step < 16; step++) {
        double angle = step * std::numbers::pi / 8;
        print(0.85 * std::cos(angle), 0.85 * std::sin(angle), Hex(0xFFF1CF), 1);
    }
    cairo_set_source_surface(cairo, figure.Surface(), 0, 0);
    cairo_paint(cairo);
    cairo_restore(cairo);
}

// Fills the picture. Creatures stand on the ground, things lie in the middle.
CardPainter::Frame CardPainter::FindFrame(const std::string& description, const Colours& colours,
                                          bool isInTheMiddle) const {
    constexpr double Width = 88, Height = 86, Ground = 6;
    Canvas measure;
    // Lights would make the subject seem larger than it is, so they are not measured.
    measure.SetLayer(Canvas::Layer::Figure);
    PaintSubject(measure, description, colours);
    const Canvas::Extent extent = measure.FindExtent();
    // The tightest limit wins: a subject 110 wide and 100 high gets 0.8 from its width, not 0.86
    // from its height. The last limit keeps small subjects from being blown up.
    const double scale = std::min({Width / extent.Width, Height / extent.Height, isInTheMiddle ? 0.92 : 1.15});
    const double bottom = isInTheMiddle ? 50 - (extent.Height * scale / 2) : Ground;
    // A point p of the subject lands at the frame's place plus p times the scale. With a left edge
    // at 10, a width of 60 and a scale of 1, x becomes 10, so the subject reaches from 20 to 80,
    // round the middle.
    return {50 - ((extent.Left + (extent.Width / 2)) * scale), bottom - (extent.Bottom * scale), scale};
}

// A creature in a lane shows only the middle of its picture, and most animals look to the right. In the hand, the rules
// cover the lower part.
void CardPainter::KeepHeadInSight(Frame& frame, const std::string& description) const {
    constexpr double LaneEnd = 82, Smaller = 0.9, Ground = 6;
    for (const std::string& word : Text::Split(description, ',')) {
        const std::string shape(Text::Trim(word));
        if (shape.find_first_of("=@") != shape.npos)
            continue;
        const std::vector<ShapePart>& parts = _book.FindShape(shape);
        auto head = std::ranges::find(parts, "head", &ShapePart::Kind);
        if (head == parts.end())
            continue;
        // The second number is optional. It raises or lowers the picture and is in the shape's own
        // measure.
        if (head->Numbers.size() > 1)
            frame.Y += head->Numbers[1] * frame.Scale;
        if (frame.X + (head->Numbers.at(0) * frame.Scale) <= LaneEnd)
            continue;
        // Shrinks towards the ground, so what stood on it still does. The scale must change before
        // x is worked out: a head at 50 with a scale of 1 and a frame at 40 lies at 90; afterwards
        // the scale is 0.9, the frame is at 37 and the head at 82.
        frame.Y = Ground + ((frame.Y - Ground) * Smaller);
        frame.Scale *= Smaller;
        frame.X = LaneEnd - (head->Numbers.at(0) * frame.Scale);
    }
}

// Goes from the particular to the general: the card's own picture, then the first of its subtypes
// that has one, then its kind, and at last a scroll.
std::string CardPainter::Describe(const Card& card) const {
    if (auto picture = _book.FindPicture(card.ResourceId.UniqueName))
        return *picture;
    for (CardSubtype subtype : card.Subtypes) {
        if (auto picture = _book.FindPicture(ToString(subtype)))
            return *picture;
    }
    return _book.FindPicture(card.Definition).value_or("scroll");
}

Picture CardPainter::Paint(const Card& card) const {
    return Paint(Order{card.ResourceId.UniqueName, Describe(card), card.Definition, AttributesOf(card), {}});
}

CardPainter::Order CardPainter::OrderOf(const std::string& path) const {
    // Before the first comma stand attributes and, if wanted, the focus; behind it stands the
    // subject. "Willpower 0 70 0.5, knight" gives one attribute, three numbers and " knight". A
    // path without a picture throws `std::bad_optional_access`.
    std::string description = _book.FindPicture(path).value();
    size_t comma = description.find(',');
    Order order{path, comma == std::string::npos ? "" : description.substr(comma + 1), "Place", {}, {}};
    for (const std::string& word : Text::Split(description.substr(0, comma), ' ')) {
        if (auto attribute = ParseEnum<CardSubtype>(word))
            order.Attributes.push_back(*attribute);
        else
            order.Focus.push_back(std::stod(word));
    }
    if (order.Attributes.empty() || order.Description.empty())
        throw std::runtime_error(path + " needs an attribute and a subject");
    return order;
}

Picture CardPainter::Paint(const std::string& path) const {
    return Paint(OrderOf(path));
}

Picture CardPainter::PaintForStrip(const std::string& path) const {
    constexpr double X = 69, Y = 69;
    const Order order = OrderOf(path);
    // People have their faces at the same height.
    const std::vector<double> focus = order.Focus.empty() ? std::vector{0.0, 73.0, 0.54} : order.Focus;
    const double scale = focus.at(2);
    // Moves the focus to (69, 69). By default the point (0, 73) is scaled by 0.54, so the frame
    // lies at 69 and 69 - 39.42 = 29.58.
    return Paint(order, Frame{X - (focus[0] * scale), Y - (focus[1] * scale), scale});
}

Picture CardPainter::PaintCutout(const std::string& path, int size) const {
    constexpr double Margin = 2, PersonHeight = 80, Aside = 6;
    const Order order = OrderOf(path);
    Chance chance(order.Name);
    const Colours colours = MixColours(Scenery::PaletteOf(order.Attributes.back()), chance);
    Canvas measure;
    measure.SetLayer(Canvas::Layer::Figure);
    PaintSubject(measure, order.Description, colours);
    const Canvas::Extent extent = measure.FindExtent();

    // People keep their size, whatever they carry. For something wide they step aside a little.
    const double left = -extent.Left;
    const double right = extent.Left + extent.Width;
    // Takes the smallest of the usual size, what fits on the longer side after stepping aside, and
    // what fits between the margins. A subject reaching 90 to the left and 30 to the right, no
    // higher than 100, gets 54 / 90 = 0.6.
    const double scale = std::min({PersonHeight / 100, (50 + Aside - Margin) / std::max(left, right),
                                   (100 - 2 * Margin) / std::max(extent.Width, extent.Height)});
    // Stays at 50 unless one side would pass the margin. In the example, the left side needs 2 +
    // 54, so the middle moves to 56.
    const double middle = std::max(Margin + (left * scale), std::min(50.0, 100 - Margin - (right * scale)));
    Canvas stage(size);
    Canvas figure(size);
    figure.SetLayer(Canvas::Layer::Figure);
    cairo_translate(figure.Cairo(), middle, Margin - extent.Bottom * scale);
    cairo_scale(figure.Cairo(), scale, scale);
    PaintSubject(figure, order.Description, colours);
    // The factor makes the edge and the shadow narrower than on a card.
    PutOnStage(stage, figure, size / 100.0 * 0.7);
    return PictureOf(stage.Surface(), ColumnsAPixel::One);
}

void CardPainter::PaintOnStage(Canvas& stage, const Order& order, const Colours& colours, const Frame& frame) const {
    // Must be as large as the stage, because the figure is printed onto it pixel by pixel from the
    // same corner.
    Canvas figure(cairo_image_surface_get_width(stage.Surface()));
    // The subject is painted twice with the same frame: its lights straight onto the stage, and
    // the rest onto the clear canvas. The lights thus lie behind the figure and get no paper edge.
    for (auto [canvas, layer] : {std::pair(&stage, Canvas::Layer::Lights), {&figure, Canvas::Layer::Figure}}) {
        cairo_save(canvas->Cairo());
        cairo_translate(canvas->Cairo(), frame.X, frame.Y);
        cairo_scale(canvas->Cairo(), frame.Scale, frame.Scale);
        canvas->SetLayer(layer);
        PaintSubject(*canvas, order.Description, colours);
        cairo_restore(canvas->Cairo());
    }
    PutOnStage(stage, figure, cairo_image_surface_get_width(stage.Surface()) / 100.0);
}

Picture CardPainter::Paint(const Order& order, std::optional<Frame> ownFrame) const {
    Chance chance(order.Name);
    const Scenery::Palette& first = Scenery::PaletteOf(order.Attributes.front());
    const Scenery::Palette& last = Scenery::PaletteOf(order.Attributes.back());
    // The colours are mixed before the scenery is painted, as both draw from the same `chance`.
    const Colours colours = MixColours(last, chance);

    // Painted larger, for smooth edges.
    Canvas stage(Size * 2);
    // Things lie on a table and actions get a burst. Everything else, places included, stands in a
    // landscape.
    const bool isThing = order.Kind == "Item" || order.Kind == "Support";
    const bool isDeed = order.Kind == "Action";
    if (isThing)
        Scenery::PaintTable(stage, last, chance);
    else if (isDeed)
        Scenery::PaintBurst(stage, first, last, chance);
    else
        Scenery::PaintLandscape(stage, _book, first, last, colours, chance);

    // A frame that the caller brings, as for the strip, is used without measuring.
    Frame frame = ownFrame ? *ownFrame : FindFrame(order.Description, colours, isThing || isDeed);
    if (order.Kind == "Creature")
        KeepHeadInSight(frame, order.Description);
    PaintOnStage(stage, order, colours, frame);
    // Comes after the figure, so that it covers the figure and the scenery alike.
    Scenery::PaintVignette(stage);
    return PictureOf(stage.Surface(), ColumnsAPixel::One).Halved();
}

Colours CardPainter::ColoursOf(const std::string& name) {
    // The palette is fixed here, so the name alone makes the difference between two figures.
    Chance chance(name);
    return MixColours(Scenery::PaletteOf(CardSubtype::Willpower), chance);
}

CardPainter::Figure CardPainter::PaintFigure(const std::string& name, const std::string& description) const {
    constexpr double Unit = PixelsOfFigure / 100.0, Margin = 5;
    // A leading "bare," asks for the figure without pale edge and shadow. It is no shape and has
    // to be cut off before painting.
    const bool isBare = description.starts_with("bare,");
    const std::string shapes = isBare ? description.substr(description.find(',') + 1) : description;
    const Colours colours = ColoursOf(name);

    Canvas measure;
    measure.SetLayer(Canvas::Layer::Figure);
    PaintSubject(measure, shapes, colours);
    const Canvas::Extent extent = measure.FindExtent();
    // The picture is square, with the margin on both sides of the longer extent: 60 by 80 gives a
    // side of 90. Its size in pixels grows with it, so figures keep their sizes relative to each
    // other.
    const double side = std::max(extent.Width, extent.Height) + (2 * Margin);
    const int size = static_cast<int>(std::ceil(side * Unit));

    Canvas figure(size);
    figure.SetLayer(Canvas::Layer::Figure);
    cairo_scale(figure.Cairo(), 100 / side, 100 / side);
    cairo_translate(figure.Cairo(), Margin - extent.Left, Margin - extent.Bottom);
    PaintSubject(figure, shapes, colours);
    // Where the origin of the shapes lies, as a part of the side, from the lower left. With a left
    // edge at -30, a bottom at 0 and a side of 90, this is 35 / 90 and 5 / 90, about 0.39 and
    // 0.06.
    const Vector2 foot{static_cast<float>((Margin - extent.Left) / side),
                       static_cast<float>((Margin - extent.Bottom) / side)};
    if (isBare)
        return {PictureOf(figure.Surface(), ColumnsAPixel::One), foot};
    Canvas stage(size);
    // The unit does not depend on the side, so large and small figures get an edge of the same
    // width.
    PutOnStage(stage, figure, Unit);
    return {PictureOf(stage.Surface(), ColumnsAPixel::One), foot};
}
