// paint_interface [--sheet FILE]: paints the pictures that controls and windows are made of, below
// content/pictures/UI/, and those of glows, attributes, mechanics and card backs, below the folders of their
// content packs.
// --cards paints only the parts of cards, --part NAME only that part of the windows.
// --sheet also puts them on one picture, to look at.
// paint_interface --board [MAT]: paints only the board: its parts, and the table of one mat or of all.
// paint_interface --collection: paints the parts of the collection.
// paint_interface --rooms [FILE]: paints what the rooms of the town are furnished with, or one such picture.
// paint_interface --packs: paints packs and rewards, from the scenes of paint_cards.
// paint_interface --stories: paints books and what else the stories lie on.
// paint_interface --tutorial: paints what hints point with, and the scroll of the intro.
#include <cstdio>
#include <cstdlib>
#include <string>

#include "BoardPictures.h"
#include "CardParts.h"
#include "CollectionPictures.h"
#include "Emblems.h"
#include "GamepadGlyphs.h"
#include "Glows.h"
#include "HudPictures.h"
#include "Icons.h"
#include "Materials.h"
#include "MenuPictures.h"
#include "PackPictures.h"
#include "PaintedFile.h"
#include "Parts.h"
#include "RoomPictures.h"
#include "StoryPictures.h"
#include "TutorialPictures.h"
#include "base/Files.h"
#include "base/Format.h"

namespace {

// Collects pictures in rows from left to right, each row as high as its tallest picture. The order
// of the calls to Add is the order on the sheet. What doesn't fit is cut off, without an error.
class Sheet {
public:
    void Add(const Picture& picture) {
        constexpr int Gap = 12;
        // The gap counts as well: at 2000, a picture 400 wide needs 2412 and starts a new row.
        if (_x + picture.Width + Gap > _sheet.Width) {
            _x = 0;
            _y += _rowHeight + Gap;
            _rowHeight = 0;
        }
        for (int y = 0; y < picture.Height; y++) {
            for (int x = 0; x < picture.Width; x++) {
                // Both pictures are read from their last row downwards, so each keeps its
                // orientation while the sheet fills from its last row to its first.
                int toX = _x + x, toY = _sheet.Height - 1 - _y - y;
                if (toX >= _sheet.Width || toY < 0)
                    continue;
                const uint8_t* from = picture.At(x, picture.Height - 1 - y);
                uint8_t* to = _sheet.At(toX, toY);
                // Lays the picture over a grey of 92, taking its colours as already multiplied by
                // alpha. A clear pixel becomes 92; a white one of alpha 128 becomes 128 + 45 =
                // 173.
                for (int c = 0; c < 3; c++)
                    to[c] = static_cast<uint8_t>(from[c] + 92 * (255 - from[3]) / 255);
                to[3] = 255;
            }
        }
        _x += picture.Width + Gap;
        _rowHeight = std::max(_rowHeight, picture.Height);
    }
    const Picture& Get() const { return _sheet; }

private:
    Picture _sheet{2400, 5400};
    int _x = 0, _y = 0, _rowHeight = 0;
};

// Makes the folders up to the last slash first, so a new path needs no preparation. A failed write
// throws, which ends the whole run in main.
void WriteBelowContent(const std::string& path, const std::string& bytes) {
    std::string file = Files::Join(Files::ContentFolder(), path);
    Files::MakeFolders(file.substr(0, file.rfind('/')));
    if (!Files::Write(file, bytes))
        throw std::runtime_error(file + " cannot be written");
}

void Write(const std::string& path, const std::string& bytes) {
    WriteBelowContent("pictures/UI/" + path, bytes);
}

// Writes the picture and its settings side by side under one name. Borders are given in units but
// written in pixels: at 2 pixels per unit, 38 becomes 76, and pixelsPerUnit 200. The picture is
// returned so that the sheet needn't paint it again.
Picture WritePart(const Part& part) {
    Picture picture = part.Paint();
    Write(std::string(part.Name) + ".png", picture.EncodePng());
    auto pixels = [](float units) { return units * Relief::PixelsPerUnit; };
    Write(std::string(part.Name) + ".yaml",
          Format("border: [{0}, {1}, {2}, {3}]\npixelsPerUnit: {4}\n", pixels(part.Border.x), pixels(part.Border.y),
                 pixels(part.Border.z), pixels(part.Border.w), 100 * Relief::PixelsPerUnit));
    return picture;
}

void WriteCardParts() {
    for (const Part& part : CardTileParts())
        WritePart(part);
    // These parts lie outside pictures/UI/ and bring their own scale, without borders, so
    // WritePart doesn't suit them.
    for (const CardPart& part : AllCardParts()) {
        std::string path = "pictures/Common000/Cards/Parts/" + part.Name;
        WriteBelowContent(path + ".png", part.Paint().EncodePng());
        WriteBelowContent(path + ".yaml", Format("pixelsPerUnit: {0}\n", part.PixelsPerUnit));
    }
}

}  // namespace

// Options that paint a single group are tried first, and each returns when its files are written.
// Those compared with an exact count fall through when arguments are missing or too many, and are
// then refused below. Only a run without options, --cards and --sheet FILE get past that check.
int main(int count, char** arguments) {
    try {
        if (count > 1 && std::string_view(arguments[1]) == "--board") {
            // Both lists are painted in full before the first file is written.
            for (const auto& files : {PaintBoardParts(), PaintTables(count > 2 ? arguments[2] : "")}) {
                for (const PaintedFile& file : files)
                    WriteBelowContent(file.Path, Encode(file));
            }
            return 0;
        }
        if (count == 2 && std::string_view(arguments[1]) == "--collection") {
            for (const PaintedFile& file : PaintCollectionPictures())
                WriteBelowContent(file.Path, Encode(file));
            for (const auto& [path, settings] : CollectionPictureSettings())
                WriteBelowContent(path, settings);
            return 0;
        }
        if (count == 2 && std::string_view(arguments[1]) == "--packs") {
            for (const PaintedFile& file : PaintPackPictures())
                WriteBelowContent(file.Path, Encode(file));
            return 0;
        }
        if (count > 1 && std::string_view(arguments[1]) == "--rooms") {
            for (const PaintedFile& file : PaintRoomPictures(count > 2 ? arguments[2] : ""))
                WriteBelowContent(file.Path, Encode(file));
            return 0;
        }
        if (count == 2 && std::string_view(arguments[1]) == "--stories") {
            // Stories are made of parts, which need their settings beside them, while painted
            // files bring a whole path and are only encoded.
            for (const Part& part : StoryParts())
                WritePart(part);
            return 0;
        }
        if (count == 2 && std::string_view(arguments[1]) == "--tutorial") {
            for (const PaintedFile& file : PaintTutorialPictures())
                WriteBelowContent(file.Path, Encode(file));
            return 0;
        }
        if (count == 3 && std::string_view(arguments[1]) == "--part") {
            for (const Part& part : AllParts()) {
                if (std::string_view(part.Name) == arguments[2])
                    WritePart(part);
            }
            return 0;
        }
        const std::string_view option = count > 1 ? arguments[1] : "";
        // Has to come before anything is painted, so that a mistyped option writes no files. It
        // also makes sure that --sheet has its file in arguments[2].
        if (count > 1 && !(count == 2 && option == "--cards") && !(count == 3 && option == "--sheet"))
            throw std::runtime_error(Format("{0} is no option, or lacks its value", option));
        WriteCardParts();
        if (option == "--cards")
            return 0;
        // Filled in every full run, but only written at the end if --sheet asks for it. Card parts
        // are not on it.
        Sheet sheet;
        for (const Part& part : AllParts())
            sheet.Add(WritePart(part));
        // For pictures below pictures/UI/ that need no settings. Those that belong elsewhere are
        // written and added in two steps, as further down.
        auto write = [&](const std::string& path, const Picture& picture) {
            Write(path, picture.EncodePng());
            sheet.Add(picture);
        };
        for (const Icon& icon : AllIcons())
            write(Format("Icons/{0}.png", icon.Name), PaintIcon(icon));
        for (const GamepadGlyph& glyph : AllGamepadGlyphs())
            write(Format("Gamepad/{0}.png", glyph.Name), PaintGamepadGlyph(glyph));
        write("OpenHand.png", PaintOpenHand());
        write("ClosedHand.png", PaintClosedHand());
        const Picture noPicture = PaintIconOnVelvet(FindIcon("Diamond"));
        WriteBelowContent("pictures/Placeholder/PlaceholderShopImage.png", noPicture.EncodePng());
        sheet.Add(noPicture);
        for (const Glow& glow : AllGlows()) {
            Picture picture = PaintGlow(glow);
            WriteBelowContent(Format("pictures/Common000/Textures/UI/UI_Button_State_Mask_01_{0}.png", glow.Name),
                              picture.EncodePng());
            sheet.Add(picture);
        }
        // The sheet takes the picture itself, not the encoded file, so the format it is written in
        // makes no difference there.
        for (const auto& files : {PaintEmblems(), PaintHudPictures(), PaintMenuPictures()}) {
            for (const PaintedFile& file : files) {
                WriteBelowContent(file.Path, Encode(file));
                sheet.Add(file.Picture);
            }
        }
        WriteBelowContent("pictures/Common000/MenuBackgrounds/default.jpg", PaintBackground().EncodeJpeg());
        // The path is used as it was given, not below the content folder.
        if (option == "--sheet" && !Files::Write(arguments[2], sheet.Get().EncodePng()))
            throw std::runtime_error(Format("{0} cannot be written", arguments[2]));
        return 0;
    } catch (const std::exception& error) {
        // Reports any failure from above in one line. Files that were written before it stay where
        // they are.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
