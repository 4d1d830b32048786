// make_sounds [--all] [NAME...]: makes the sounds, the music and the spoken lines of the game that are not there yet,
// all with --all, or those that are named. What it made is measured and listed.
//
// Sounds are described in sounds.txt, music in music/, and lines.txt has what is spoken. Music needs Debian's packages
// fluidsynth and musescore-general-soundfont, speech festival and festvox-us-slt-hts.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <stdexcept>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Loaders.h"
#include "Recording.h"
#include "Score.h"
#include "SoundRecipe.h"
#include "base/Files.h"
#include "base/Text.h"

namespace {

// Starts the program that the first word names and waits until it ends. No shell reads the words,
// so a path with spaces stays one argument. Throws, naming the program, if it cannot be started or
// ends with a status other than 0.
void Run(std::vector<std::string> command) {
    std::vector<char*> words;
    for (std::string& word : command)
        words.push_back(word.data());
    // The argument list must end with a null pointer. `words` points into the strings of
    // `command`, which therefore must not change or go before the program has started.
    words.push_back(nullptr);
    pid_t process = 0;
    int status = 0;
    // `waitpid` is reached only if a process was started. A program that a signal stops leaves a
    // status other than 0, too.
    if (posix_spawnp(&process, words[0], nullptr, nullptr, words.data(), environ) != 0 ||
        waitpid(process, &status, 0) < 0 || status != 0)
        throw std::runtime_error(command[0] + " did not work");
}

// Owns the scratch folder from constructor to destructor. Copying is forbidden, since the first
// copy to go would delete the folder under the other.
class Studio {
public:
    explicit Studio(std::vector<std::string> words) {
        // What is left once "--all" is taken out counts as names. `_scratch` has its value by now,
        // because members are initialised before this body runs.
        _makesAll = std::erase(words, "--all") > 0;
        _names = std::move(words);
        Files::MakeFolders(_scratch);
    }
    Studio(const Studio&) = delete;
    ~Studio() { Files::DeleteFolder(_scratch); }

    void MakeSounds();
    void MakeMusic();
    void MakeSpeech();

private:
    bool IsWanted(const std::string& path) const;
    void Save(const Recording& recording, const std::string& path, bool isStereo, double quality) const;
    Recording Play(const Score& score) const;
    Recording Speak(const std::string& text) const;

    const std::string _sources = Files::Join(Files::ContentFolder(), "../tools/make_sounds");
    // The process id keeps two runs at the same time out of each other's files.
    const std::string _scratch =
        Files::Join(std::filesystem::temp_directory_path().string(), "make_sounds." + std::to_string(getpid()));
    bool _makesAll = false;
    std::vector<std::string> _names;
};

std::string PathOf(const std::string& sound) {
    return Files::Join(Files::ContentFolder(), "sounds/" + sound + ".ogg");
}

// Names win over "--all". They are compared with the last part of the path, and a named sound is
// made again even if its file is there.
bool Studio::IsWanted(const std::string& path) const {
    if (!_names.empty())
        return std::ranges::find(_names, Files::NameOf(path)) != _names.end();
    return _makesAll || !Files::Exists(PathOf(path));
}

void Studio::Save(const Recording& recording, const std::string& path, bool isStereo, double quality) const {
    Files::MakeFolders(std::filesystem::path(PathOf(path)).parent_path());
    recording.Write(PathOf(path), isStereo, quality);
    std::printf("%-58s %6.2f s  %6.1f LUFS  peak %5.1f dB\n", path.c_str(), recording.Seconds(), recording.Loudness(),
                recording.Peak());
}

void Studio::MakeSounds() {
    for (const SoundRecipe& recipe : ReadRecipes(Files::Join(_sources, "sounds.txt"))) {
        if (IsWanted(recipe.Path))
            Save(MakeSound(recipe), recipe.Path, false, 0.4);
    }
}

void Studio::MakeMusic() {
    for (const std::string& file : Files::List(Files::Join(_sources, "music"))) {
        std::string path = "AppBase/Audio/Music/" + Files::WithoutExtension(Files::NameOf(file));
        if (!IsWanted(path))
            continue;
        Score score = Score::Read(file);
        Recording piece = Play(score);
        piece.CutBelow(30);
        // The next piece begins while the last notes ring out.
        piece.TrimSilence(38);
        piece.FadeOut(0.5);
        piece.Even(0.7);
        // What is turned down makes the whole quieter, so the second time is closer.
        for (int time = 0; time < 2; time++) {
            // `Level` is the loudness to reach: if it is -18, a piece measured at -24 is raised by
            // 6. The second round measures anew what the limit has left.
            piece.Amplify(score.Level - piece.Loudness());
            piece.Limit(-1.5);
        }
        Save(piece, path, true, 0.25);
    }
}

Recording Studio::Play(const Score& score) const {
    const std::string notes = Files::Join(_scratch, "notes.mid"), sound = Files::Join(_scratch, "sound.wav");
    if (!Files::Write(notes, score.ToMidi()))
        throw std::runtime_error(notes + " cannot be written");
    // `-i` keeps fluidsynth from opening its own shell, which would leave `Run` waiting. The notes
    // are rendered at the rate of a `Recording`.
    Run({"fluidsynth", "-niq", "-r", std::to_string(Recording::Rate), "-g", "0.4", "-O", "float", "-o",
         "synth.reverb.room-size=0.75", "-o", "synth.reverb.level=0.7", "-o", "synth.reverb.damp=0.3", "-F", sound,
         "/usr/share/sounds/sf3/MuseScore_General.sf3", notes});
    return Recording::Read(sound);
}

void Studio::MakeSpeech() {
    // A line such as "[Guide]" sets the folder for the lines below it, until the next heading.
    std::string folder;
    for (const std::string& line : Text::Split(Files::Read(Files::Join(_sources, "lines.txt")).value_or(""), '\n')) {
        size_t colon = line.find(": ");
        if (line.starts_with('['))
            folder = line.substr(1, line.size() - 2);
        std::string path = "Common000/Audio/" + folder + "/" + line.substr(0, colon);
        // Lines without ": ", such as blank ones, end here. This must come before the text behind
        // the colon is cut out, which needs a valid position.
        if (line.starts_with('#') || colon == std::string::npos || !IsWanted(path))
            continue;
        Recording speech = Speak(line.substr(colon + 2));
        speech.TrimSilence();
        speech.CutBelow(90);
        speech.AddRoom(0.14, 0.9);
        // The room is added after the first trimming, so the silence is looked for once more.
        speech.TrimSilence();
        speech.FadeOut(0.05);
        // A line measured at -25 is raised by 6. This comes after the room and the trimming, as
        // both can change the loudness.
        speech.Amplify(-19 - speech.Loudness());
        speech.Limit(-3);
        Save(speech, path, false, 0.3);
    }
}

Recording Studio::Speak(const std::string& text) const {
    const std::string words = Files::Join(_scratch, "words.txt"), sound = Files::Join(_scratch, "speech.wav");
    if (!Files::Write(words, text))
        throw std::runtime_error(words + " cannot be written");
    Run({"text2wave", "-eval", "(voice_cmu_us_slt_arctic_hts)", words, "-o", sound});
    return Recording::Read(sound);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // If a step throws, the studio is destroyed before the handler runs, so the scratch folder
        // goes then, too. The later steps are skipped, the loaders among them.
        Studio studio({arguments + 1, arguments + count});
        studio.MakeSounds();
        studio.MakeMusic();
        studio.MakeSpeech();
        WriteLoaders();
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
