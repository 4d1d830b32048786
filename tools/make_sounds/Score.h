#pragma once

#include <map>
#include <string>
#include <vector>

// A note of an instrument; times are in beats.
struct ScoreNote {
    double Start = 0;
    double Length = 0;
    int Pitch = 0;
    double Loudness = 1;
};

struct Instrument {
    std::string Name;
    // Of General MIDI; drums have none.
    double Program = 0;
    double Volume = 100;
    double Pan = 0;
    double Octave = 4;
    // Between the notes of a chord, in seconds.
    double Strum = 0;
    // Long notes come and go, as with a bow or breath.
    double Breathes = 0;
    double Drums = 0;
    std::vector<ScoreNote> Notes;
};

// A piece of music from a text file:
//
//     tempo 84 level=-17
//     instrument harp program=46 octave=4
//     form Verse Verse2
//     section Verse
//       chords Dm | Bb | F | C
//       harp   1 3 4 5 6 5 4 3
//     section Verse2 like Verse loud=1.1
//       flute  d5 - f5 . | e5 - - -
//
// What stands between two bars shares that time evenly. "-" goes on, "." is silent; a number is that note of the
// chord, 0 its bass, "c" all of it. Short lines are repeated to the end of the section.
class Score {
public:
    // Throws std::runtime_error with the line that it does not understand.
    static Score Read(const std::string& path);

    // As the players of MIDI files take it.
    std::string ToMidi() const;
    // In LUFS.
    double Level = -17;

private:
    struct Section {
        std::vector<std::string> Chords;
        std::map<std::string, std::vector<std::string>> Lines;
        double Loud = 1;
        double Tempo = 0;
        // How much of the tempo is left at the end.
        double Slows = 1;
    };

    void ReadLine(const std::string& line);
    void Play(const Section& section);
    void PlayBar(Instrument& instrument, const std::string& bar, const std::string& chords, double loud);

    std::vector<Instrument> _instruments;
    std::map<std::string, Section> _sections;
    std::string _current;
    std::vector<std::string> _form;
    double _tempo = 90;
    double _beats = 4;

    // By beat.
    std::vector<double> _tempos;
};
