#pragma once

#include <optional>

#include "Canvas.h"
#include "Scenery.h"
#include "config/cards/Card.h"
#include "engine/draw/Picture.h"

// Colours the picture of a card: a place of its attribute, and in front of it what the book of pictures says.
class CardPainter {
public:
    static constexpr int Size = 512;

    explicit CardPainter(const ShapeBook& book) : _book(book) {}

    Picture Paint(const Card& card) const;
    // One that the book lists by its path. Its description begins with the attributes of the place.
    Picture Paint(const std::string& path) const;
    // The same for lists of decks, which show a strip: the face is clear of the deck's attributes and name.
    Picture PaintForStrip(const std::string& path) const;
    // The subject of such a picture, cut out to stand anywhere. Its feet are about in the middle of the lower edge.
    Picture PaintCutout(const std::string& path, int size) const;
    // A backdrop or a tile of any size, from layers of shapes: Views.cpp.
    enum class ViewParts { All, Figures };
    Picture PaintView(const std::string& path, ViewParts shown = ViewParts::All) const;
    // Shapes alone, cut out to stand in a scene: 100 of their units are `PixelsOfFigure` pixels.
    struct Figure {
        Picture Image;
        // Where their zero lies, as a fraction of the picture.
        Vector2 Foot;
    };
    static constexpr int PixelsOfFigure = 400;
    // "bare" as the first word leaves out the edge of paper.
    Figure PaintFigure(const std::string& name, const std::string& description) const;
    // What shapes are painted with, where no attribute has a say.
    static Colours ColoursOf(const std::string& name);

private:
    static Colours MixColours(const Scenery::Palette& palette, Chance& chance);
    static void PutOnStage(Canvas& stage, Canvas& figure, double unit);

    // What a picture follows from, besides the book.
    struct Order {
        std::string Name;
        std::string Description;
        std::string Kind;
        std::vector<CardSubtype> Attributes;
        // Of a strip: the point of the subject that it shows, and the subject's size.
        std::vector<double> Focus;
    };
    Order OrderOf(const std::string& path) const;

    struct Frame {
        double X, Y, Scale;
    };
    Picture Paint(const Order& order, std::optional<Frame> ownFrame = {}) const;
    Frame FindFrame(const std::string& description, const Colours& colours, bool isInTheMiddle) const;
    void KeepHeadInSight(Frame& frame, const std::string& description) const;
    std::string Describe(const Card& card) const;
    std::optional<std::string> FindPaws(const std::string& description) const;
    void PaintOnStage(Canvas& stage, const Order& order, const Colours& colours, const Frame& frame) const;
    void PaintSubject(Canvas& canvas, const std::string& description, const Colours& colours) const;

    const ShapeBook& _book;
};
