// make_films [--sheet FILE] [NAME...]: plays the scenes of tools/make_films/content/scenes/ without a window and writes
// each as a film into content/Common000/Videos/. --sheet writes no film, but a contact sheet: a picture with a moment
// of every second.
//
// A scene has a FilmSheet, which tells the length and the sounds. Its figures are painted first: see tools/make-films.
#include <algorithm>
#include <iostream>
#include <stdexcept>

#include "FilmFile.h"
#include "FilmSheet.h"
#include "base/Files.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/content/ContentSource.h"
#include "engine/draw/Drawing.h"

namespace {

constexpr int Width = 1280, Height = 720, PicturesASecond = 30;

// Steps without letting time pass until the scene is active, so that the film starts at its first
// moment. The limit of 1000 steps turns a name that never becomes active into an error. The sheet
// is part of the scene, so use the reference only while that stays loaded.
FilmSheet& Begin(const std::string& name) {
    Scenes::Load(name);
    for (int frame = 0; frame < 1000 && Scenes::Active() != name; frame++)
        Engine::Step(0);
    auto sheets = SceneObject::FindAll<FilmSheet>();
    if (Scenes::Active() != name || sheets.size() != 1)
        throw std::runtime_error(name + " is no scene with a FilmSheet");
    return *sheets[0];
}

void MakeFilm(const std::string& name) {
    const FilmSheet& sheet = Begin(name);
    const std::string path = Files::Join(Files::ContentFolder(), "Common000/Videos/" + name + ".mp4");
    Files::MakeFolders(path.substr(0, path.rfind('/')));
    FilmFile film(path, Width, Height, PicturesASecond);
    for (int i = 0; i < static_cast<int>(sheet.Seconds() * PicturesASecond); i++) {
        // Time passes before the picture is taken, so the first one shows the scene one step in. A
        // scene of 40 s in a film of 20 s has a pace of 2 and moves 1/15 s with each picture.
        Engine::Step(sheet.Pace() / PicturesASecond);
        film.Add(Drawing::Screenshot());
    }
    film.Finish(sheet.MixSounds(FilmFile::SoundRate));
    std::cout << path << ": " << sheet.Seconds() << " s, " << Files::Length(path).value_or(0) / 1024 << " KiB\n";
}

void MakeContactSheet(const std::string& name, const std::string& path) {
    constexpr int Columns = 5;
    const FilmSheet& sheet = Begin(name);
    const int seconds = static_cast<int>(sheet.Seconds());
    const int width = Width / 4, height = Height / 4;
    // Rounds up to full rows: 20 seconds need 4 rows, 21 need 5.
    Picture all(Columns * width, (seconds + Columns - 1) / Columns * height);
    for (int second = 0; second < seconds; second++) {
        // Goes on in tenths instead of one leap of a second; each tile shows the end of its
        // second.
        for (int step = 0; step < 10; step++)
            Engine::Step(0.1 * sheet.Pace());
        const Picture seen = Drawing::Screenshot().Halved().Halved();
        // Rows of a picture count from the bottom, but the first seconds belong at the top. Of 20
        // seconds, second 7 goes to column 2 of the second row: left is 640 and bottom is 720 -
        // 360 = 360.
        const int left = second % Columns * width, bottom = all.Height - (second / Columns + 1) * height;
        for (int y = 0; y < height; y++)
            std::copy_n(seen.At(0, y), 4 * width, all.At(left, bottom + y));
    }
    if (!Files::Write(path, all.EncodePng()))
        throw std::runtime_error(path + " cannot be written");
}

// The name of a scene is that of its file without the extension, and MakeFilm names the film after
// it too.
std::vector<std::string> FindFilms(const std::string& content) {
    std::vector<std::string> names;
    for (const std::string& file : Files::List(Files::Join(content, "scenes"), "*.yaml"))
        names.push_back(Files::WithoutExtension(Files::NameOf(file)));
    return names;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> names(arguments + 1, arguments + count);
    std::string contactSheet;
    // Takes the option and its file out of the list, so that the names of scenes remain.
    if (auto option = std::ranges::find(names, "--sheet"); option != names.end() && option + 1 != names.end()) {
        contactSheet = option[1];
        names.erase(option, option + 2);
    }
    const std::string content = Files::Join(Files::ContentFolder(), "../tools/make_films/content");
    ContentSource::AlsoLookIn(content);
    Engine::Start({.IsHeadless = true, .DrawsInMemory = true, .Width = Width, .Height = Height});
    try {
        for (const std::string& name : names.empty() ? FindFilms(content) : names) {
            if (contactSheet.empty())
                MakeFilm(name);
            else
                MakeContactSheet(name, contactSheet);
        }
        Engine::End();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
