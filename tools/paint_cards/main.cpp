// paint_cards [--all] [--sheet FILE] [NAME...]: paints the pictures of the game that are not there yet, all with --all,
// or those that are named. --sheet also puts them on one picture, to look at.
// --figures FOLDER paints no cards, but what FOLDER/figures.txt lists in the same way, cut out to stand in a scene;
// more shapes are in FOLDER/shapes.txt, and the pictures go to FOLDER/content/pictures. A line that begins with a size
// is painted like those of views/.
//
// Shapes are in shapes.txt, what is on each card in pictures.txt, and what the screens show in views/. A card that is
// not listed gets a picture that follows from its types.
#include <functional>
#include <iostream>

#include "CardPainter.h"
#include "IndexedPng.h"
#include "MatPainter.h"
#include "base/Files.h"
#include "base/Format.h"
#include "config/GameConfiguration.h"

namespace {

class Studio {
public:
    explicit Studio(std::vector<std::string> words) {
        _paintsAll = std::erase(words, "--all") > 0;
        if (auto sheet = std::ranges::find(words, "--sheet"); sheet != words.end() && sheet + 1 != words.end()) {
            _sheetFile = sheet[1];
            words.erase(sheet, sheet + 2);
        }
        if (words.size() == 2 && words[0] == "--figures") {
            _figuresFolder = words[1];
            words.clear();
        }
        _names = std::move(words);
    }

    void PaintAll();

private:
    // Paints and writes the picture, if it is one of those that the arguments ask for.
    void Add(const std::string& name, const std::string& image, const std::function<Picture()>& paint);
    // A picture that is no card, and what the board and the lists of decks show of it.
    void AddOther(const ShapeBook& book, const std::string& path);
    void AddCutouts(const ShapeBook& book, const GameConfiguration& content);
    void AddMats(const ShapeBook& book);
    void PaintFigures(ShapeBook& book) const;
    // Cards don't know the shapes of views, so these go into a copy of the book.
    void PaintViews(ShapeBook book, const std::string& folder);
    // Figures look over the upper edge of the view; what stands out is a picture of its own.
    void AddRising(const CardPainter& painter, const std::string& path);
    void WriteSheet();

    bool _paintsAll = false;
    std::string _sheetFile;
    std::string _figuresFolder;
    std::vector<std::string> _names;
    std::vector<Picture> _painted;
    size_t _bytes = 0;
};

static void Write(const std::string& path, const std::string& bytes) {
    if (!Files::Write(path, bytes))
        throw std::runtime_error(path + " cannot be written");
}

// Without an extension, gradients get steps: the file is much smaller.
static std::string Encode(const Picture& picture, std::string_view extension) {
    // On what fills a screen, the dots of 256 colours would be seen.
    constexpr int WholeScreen = 2300;
    if (extension == ".jpg")
        return picture.EncodeJpeg();
    if (extension == ".png" && picture.Width >= WholeScreen)
        return picture.EncodePng();
    return EncodeIndexedPng(picture, extension == ".png" ? Gradients::Dithered : Gradients::Stepped);
}

void Studio::Add(const std::string& name, const std::string& image, const std::function<Picture()>& paint) {
    const std::string extension(Files::ExtensionOf(image));
    const std::string path = Files::Join(Files::ContentFolder(), extension.empty() ? image + ".png" : image);
    const bool isNamed = std::ranges::find(_names, name) != _names.end();
    if (!isNamed && (!_names.empty() || (!_paintsAll && Files::Exists(path))))
        return;
    _painted.push_back(paint());
    std::string file = Encode(_painted.back(), extension);
    _bytes += file.size();
    Files::MakeFolders(path.substr(0, path.rfind('/')));
    Write(path, file);
}

static Picture CutRows(const Picture& whole, int first, int count) {
    Picture strip(whole.Width, count);
    std::copy_n(whole.At(0, first), 4 * whole.Width * count, strip.At(0, 0));
    strip.IsPremultiplied = whole.IsPremultiplied;
    return strip;
}

void Studio::AddOther(const ShapeBook& book, const std::string& path) {
    const CardPainter painter(book);
    const std::string image = "Common000/" + path;
    Add(path, image, [&] { return painter.Paint(path); });
    // The board has them on coins, whose materials find pictures only in content/pictures.
    if (path.starts_with("Lanes/"))
        Add(path, "pictures/Common000/Board/" + path, [&] { return painter.Paint(path).Halved(); });
    if (path.starts_with("DeckArt/"))
        Add(path, image + "_strip", [&] { return CutRows(painter.PaintForStrip(path), 224, 192); });
}

// Whoever fights in the arenas stands there without ground: players and opponents on coins, classes on their steps.
void Studio::AddCutouts(const ShapeBook& book, const GameConfiguration& content) {
    const CardPainter painter(book);
    auto add = [&](const std::string& path, int size) {
        Add(path + "_cutout", "Common000/" + path + "_cutout", [&] { return painter.PaintCutout(path, size); });
    };
    for (const std::string& path : book.FindPaths()) {
        if (path.starts_with("Avatars/"))
            add(path, 340);
    }
    for (const Ptr<DeckArtData>& art : content.DeckArt) {
        if (art->ArenaClassId.resourceId != 0)
            add(art->LargeImagePath.substr(art->LargeImagePath.find('/') + 1), 600);
    }
}

void Studio::AddMats(const ShapeBook& book) {
    for (const MatPainter::Mat& mat : MatPainter::AllMats()) {
        const std::string folder = Format("pictures/Common000/Playmats/{0}/", mat.Name);
        Add(mat.Name, folder + "Field.jpg", [&] { return MatPainter::PaintField(mat, book); });
        for (size_t i = 0; i < mat.Props.size(); i++)
            Add(mat.Name, folder + mat.Props[i] + ".png", [&] { return MatPainter::PaintProp(mat, i, book); });
    }
}

void Studio::PaintAll() {
    const std::string folder = Files::Join(Files::ContentFolder(), "../tools/paint_cards");
    ShapeBook book;
    book.ReadShapes(Files::Join(folder, "shapes.txt"));
    if (!_figuresFolder.empty())
        return PaintFigures(book);
    PaintViews(book, Files::Join(folder, "views"));
    book.ReadPictures(Files::Join(folder, "pictures.txt"));
    CardPainter painter(book);
    GameConfiguration content;
    content.LoadSourceGameConfiguration();
    for (const Ptr<CardSet>& set : content.CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            if (card->Image.empty()) {
                std::cerr << card->ResourceId.UniqueName << " has no picture: it names no \"Image\"\n";
                continue;
            }
            Add(card->ResourceId.UniqueName, card->Image, [&] { return painter.Paint(*card); });
        }
    }
    for (const std::string& path : book.FindPaths())
        AddOther(book, path);
    AddCutouts(book, content);
    AddMats(book);
    Add("Lantern", "pictures/UI/Lantern.png",
        [&] { return painter.PaintFigure("Lantern", "bare, lantern").Image.Halved(); });
    std::cout << _painted.size() << " pictures, " << _bytes / 1024 << " KiB\n";
    if (!_sheetFile.empty())
        WriteSheet();
}

void Studio::PaintViews(ShapeBook book, const std::string& folder) {
    for (const std::string& file : Files::List(folder, "*.txt")) {
        book.ReadShapes(file);
        book.ReadPictures(file);
    }
    for (const std::string& path : book.FindPaths()) {
        const std::string description = *book.FindPicture(path);
        const CardPainter painter(book);
        if (description.find(" rising,") != std::string::npos) {
            AddRising(painter, path);
            continue;
        }
        const char* extension = description.find("Clear") == std::string::npos ? ".jpg" : ".png";
        Add(path, "pictures/" + path + (description.find(" flat,") == std::string::npos ? extension : ""),
            [&] { return painter.PaintView(path); });
    }
}

void Studio::AddRising(const CardPainter& painter, const std::string& path) {
    constexpr int Above = 100;
    const std::string image = "pictures/" + path;
    Add(path, image + ".jpg", [&] {
        const Picture view = painter.PaintView(path);
        return CutRows(view, 0, view.Height - Above);
    });
    Add(path, image + "_top.png", [&] {
        const Picture figures = painter.PaintView(path, CardPainter::ViewParts::Figures);
        return CutRows(figures, figures.Height - Above, Above);
    });
}

void Studio::PaintFigures(ShapeBook& book) const {
    const std::string folder = Files::Join(Files::ContentFolder(), "../tools/paint_cards/views");
    for (const std::string& file : Files::List(folder, "*.txt"))
        book.ReadShapes(file);
    // Shapes of the same name replace those of the views, but not in a view's layer.
    ShapeBook views = book;
    book.ReadShapes(Files::Join(_figuresFolder, "shapes.txt"));
    for (ShapeBook* each : {&views, &book})
        each->ReadPictures(Files::Join(_figuresFolder, "figures.txt"));
    const std::string target = Files::Join(_figuresFolder, "content/pictures/");
    CardPainter painter(book);
    for (const std::string& path : book.FindPaths()) {
        const std::string description = *book.FindPicture(path);
        Files::MakeFolders(target + path.substr(0, path.rfind('/')));
        // With a size it is a layer of a view, written as in views/.
        if (description.find_first_of("0123456789") == description.find_first_not_of(' ')) {
            Write(target + path + ".png", CardPainter(views).PaintView(path).EncodePng());
            continue;
        }
        const auto [image, foot] = painter.PaintFigure(path, description);
        Write(target + path + ".png", image.EncodePng());
        Write(target + path + ".yaml",
              Format("pivot: [{0}, {1}]\npixelsPerUnit: {2}\n", foot.x, foot.y, CardPainter::PixelsOfFigure));
    }
    std::cout << book.FindPaths().size() << " figures\n";
}

// Small, as players see them in their hands.
void Studio::WriteSheet() {
    std::erase_if(_painted, [](const Picture& picture) { return picture.Height != CardPainter::Size; });
    constexpr int Columns = 12;
    const int size = CardPainter::Size / 2;
    const int rows = (static_cast<int>(_painted.size()) + Columns - 1) / Columns;
    Picture sheet(Columns * size, std::max(rows, 1) * size);
    for (size_t i = 0; i < _painted.size(); i++) {
        Picture small = _painted[i].Halved();
        int left = static_cast<int>(i % Columns) * size;
        int bottom = sheet.Height - ((static_cast<int>(i / Columns) + 1) * size);
        for (int y = 0; y < size; y++)
            std::copy_n(small.At(0, y), 4 * size, sheet.At(left, bottom + y));
    }
    Write(_sheetFile, sheet.EncodePng());
}

}  // namespace

int main(int count, char** arguments) {
    try {
        Studio({arguments + 1, arguments + count}).PaintAll();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
