/*
 * Turns a score written as text into the bytes of a MIDI file. Reading fills instruments, sections
 * and the form line by line; only then are the sections played in the order of the form, which
 * gives the instruments their notes and the piece a tempo for each beat. The number of tempos is
 * also how far the piece has come, so notes are placed by it before new tempos are added. Writing
 * puts small human deviations on the notes and sorts everything into a single track.
 */
#include "Score.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "base/Files.h"
#include "base/StableSort.h"
#include "base/Text.h"

namespace {

constexpr int TicksPerBeat = 480;
// What an event of MIDI does, besides its channel, and what its controllers set.
constexpr int NoteOff = 0x80, NoteOn = 0x90, SetController = 0xB0, SetProgram = 0xC0;
constexpr int Volume = 7, Pan = 10, Expression = 11, Reverb = 91;

double ToNumber(std::string_view word) {
    auto number = Text::ToDouble(word);
    if (!number)
        throw std::runtime_error("\"" + std::string(word) + "\" is no number");
    return *number;
}

// "c4", "f#5", "bb3": takes the name off and leaves what follows. C is 0.
int TakeNoteName(std::string_view& text) {
    // Each name stands at its semitone.
    constexpr std::string_view Names = "c d ef g a b";
    // The index in Names is the semitone: "f" is found at 5. Empty text is refused first, because
    // it would be found at 0 and pass for C.
    size_t semitone = text.empty() ? std::string_view::npos : Names.find(Text::ToLower(text.substr(0, 1)));
    if (semitone == std::string_view::npos)
        throw std::runtime_error("\"" + std::string(text) + "\" is no note");
    text.remove_prefix(1);
    int pitch = static_cast<int>(semitone);
    // After the name a "b" is a flat, so "bb" is 11 - 1 = 10. The result may leave the octave:
    // "cb" is -1, which chords fold back, and "cb4" becomes 59, just below c4.
    for (; text.starts_with('#') || text.starts_with('b'); text.remove_prefix(1))
        pitch += text[0] == '#' ? 1 : -1;
    return pitch;
}

// A root, a kind, and after a slash the bass: "Dm7/A" gives Root 2, Steps 0 3 7 10 and Bass 9.
// Without a slash the bass is the root.
struct Chord {
    int Root = 0;
    int Bass = 0;
    std::vector<int> Steps;

    explicit Chord(std::string_view text) {
        static const std::map<std::string_view, std::vector<int>> Kinds = {
            {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},     {"m7", {0, 3, 7, 10}},
            {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}},      {"sus2", {0, 2, 7}},      {"5", {0, 7}},
            {"add9", {0, 4, 7, 14}}, {"madd9", {0, 3, 7, 14}}, {"dim", {0, 3, 6}},       {"6", {0, 4, 7, 9}},
            {"m6", {0, 3, 7, 9}},    {"m7b5", {0, 3, 6, 10}},  {"7sus4", {0, 5, 7, 10}}, {"aug", {0, 4, 8}}};
        // This shortens the text to the kind and what follows. No kind may begin with "#" or "b",
        // which would be taken as part of the root.
        Root = Bass = TakeNoteName(text);
        size_t slash = text.find('/');
        auto kind = Kinds.find(text.substr(0, slash));
        if (kind == Kinds.end())
            throw std::runtime_error("there is no chord \"" + std::string(text) + "\"");
        Steps = kind->second;
        if (slash != std::string_view::npos) {
            text.remove_prefix(slash + 1);
            Bass = TakeNoteName(text);
        }
    }

    // The first is the root, in the octave that begins at `lowest`.
    int Tone(int number, int lowest) const {
        // Numbers beyond the chord go on an octave higher. For Dm with `lowest` 60 the root is 62;
        // number 5 has index 4, so step 4 % 3 adds 3 and 4 / 3 adds an octave: 77. `number` must
        // be at least 1.
        int count = static_cast<int>(Steps.size()), index = number - 1;
        int root = lowest + (Root % 12 + 12) % 12;
        return root + Steps[static_cast<size_t>(index % count)] + 12 * (index / count);
    }
    // Close together, so that the notes of one chord lead to those of the next.
    std::vector<int> All(int lowest) const {
        std::vector<int> tones;
        // Each tone is folded into the octave from `lowest` on: from 60, Dm gives 62 65 69 and Bb
        // gives 62 65 70. Sorted, because strumming follows the order of the notes.
        for (int step : Steps)
            tones.push_back(lowest + ((Root + step) % 12 + 12) % 12);
        std::ranges::sort(tones);
        return tones;
    }
};

const std::map<std::string, int, std::less<>> Drums = {
    {"kick", 36},  {"side", 37}, {"snare", 38}, {"low", 41},    {"hat", 42},   {"mid", 45},     {"high", 48},
    {"crash", 49}, {"ride", 51}, {"tamb", 54},  {"shaker", 70}, {"block", 76}, {"triangle", 81}};

// The parts of a token are joined by "+", as in "0+c". A lone "c" is asked for before the note
// names, since it means the whole chord; the note needs its octave, as "c4".
std::vector<int> FindPitches(const std::string& token, const Instrument& instrument, const Chord& chord) {
    int lowest = 12 * static_cast<int>(instrument.Octave + 1);
    std::vector<int> pitches;
    for (const std::string& word : Text::Split(token, '+')) {
        if (instrument.Drums > 0) {
            auto drum = Drums.find(word);
            if (drum == Drums.end())
                throw std::runtime_error("there is no drum \"" + word + "\"");
            pitches.push_back(drum->second);
        } else if (word == "c") {
            std::ranges::copy(chord.All(lowest), std::back_inserter(pitches));
        } else if (auto number = Text::ToInt(word)) {
            pitches.push_back(*number > 0 ? chord.Tone(*number, lowest) : lowest + (chord.Bass % 12 + 12) % 12);
        } else {
            std::string_view rest = word;
            int name = TakeNoteName(rest);
            pitches.push_back(name + 12 * static_cast<int>(ToNumber(rest) + 1));
        }
    }
    return pitches;
}

std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

// Reads words such as "pan=0.2" from the given place on.
void ReadOptions(const std::vector<std::string>& words, size_t from,
                 const std::map<std::string_view, double*>& options) {
    for (size_t i = from; i < words.size(); i++) {
        size_t equals = words[i].find('=');
        auto option = options.find(std::string_view(words[i]).substr(0, equals));
        if (equals == std::string::npos || option == options.end())
            throw std::runtime_error("\"" + words[i] + "\" means nothing here");
        *option->second = ToNumber(std::string_view(words[i]).substr(equals + 1));
    }
}

// The events of a MIDI file, written in order of time.
class MidiTrack {
public:
    // A note played a little early could lie before the beginning, which a MIDI file cannot
    // express, so it is moved to 0.
    void Add(double beats, std::string bytes) {
        _events.emplace_back(std::lround(std::max(0., beats) * TicksPerBeat), std::move(bytes));
    }
    void Add(double beats, int first, int second, int third) {
        Add(beats, {static_cast<char>(first), static_cast<char>(second), static_cast<char>(third)});
    }

    std::string Write() {
        // Events of the same tick must keep the order in which they were added: an instrument's
        // program and volume come before its first note, and a swell sets the expression before
        // its note sounds.
        StableSort(_events, [](const auto& a, const auto& b) { return a.first < b.first; });
        std::string track;
        long last = 0;
        for (const auto& [tick, bytes] : _events) {
            AppendDelay(track, tick - std::exchange(last, tick));
            track += bytes;
        }
        return "MThd" + Number(6, 4) + Number(0, 2) + Number(1, 2) + Number(TicksPerBeat, 2) + "MTrk" +
               Number(std::ssize(track), 4) + track;
    }

    // Highest byte first: 480 in two bytes is 0x01 0xE0. Higher bits are dropped, so the three
    // bytes of a tempo reach down to about 3.6 beats a minute.
    static std::string Number(long value, int bytes) {
        std::string text;
        for (int i = bytes - 1; i >= 0; i--)
            text += static_cast<char>(value >> (8 * i) & 0xFF);
        return text;
    }

private:
    // Seven bits to a byte, highest first; a set top bit says that more follow. 480 becomes 0x83
    // 0x60. Empty leading groups are left out, but a delay of 0 still needs its one byte.
    static void AppendDelay(std::string& track, long ticks) {
        for (int shift = 21; shift > 0; shift -= 7) {
            if (ticks >> shift)
                track += static_cast<char>((ticks >> shift & 0x7F) | 0x80);
        }
        track += static_cast<char>(ticks & 0x7F);
    }

    std::vector<std::pair<long, std::string>> _events;
};

// Lets the expression swell from 84 to about 124 and back. The power of 0.8 puts the peak at 42
// percent of the note, before its middle. The last step falls where the note is released, and the
// channel stays at 84 until the next swell.
void Breathe(MidiTrack& track, int channel, const ScoreNote& note) {
    constexpr int Steps = 12;
    for (int i = 0; i <= Steps; i++) {
        double share = static_cast<double>(i) / Steps;
        int expression = static_cast<int>(84 + 40 * std::sin(std::numbers::pi * std::pow(share, 0.8)));
        track.Add(note.Start + note.Length * share * 0.98, SetController + channel, Expression, expression);
    }
}

}  // namespace

// --- Reading ---

Score Score::Read(const std::string& path) {
    Score score;
    for (const std::string& line : Text::Split(Files::Read(path).value_or(""), '\n')) {
        if (Text::Trim(line).empty() || Text::Trim(line).starts_with('#'))
            continue;
        try {
            score.ReadLine(line);
        } catch (const std::exception& error) {
            throw std::runtime_error(path + ", \"" + line + "\": " + error.what());
        }
    }
    // Played only now, so that the form may name sections that come later in the file. A name that
    // stands there twice is played twice.
    for (const std::string& name : score._form)
        score.Play(score._sections.at(name));
    return score;
}

void Score::ReadLine(const std::string& line) {
    std::vector<std::string> words = Words(line);
    if (line.starts_with(' ')) {
        std::string rest = line.substr(line.find(words[0]) + words[0].size());
        (words[0] == "chords" ? _sections[_current].Chords : _sections[_current].Lines[words[0]]) =
            Text::Split(rest, '|');
    } else if (words[0] == "tempo") {
        _tempo = ToNumber(words.at(1));
        ReadOptions(words, 2, {{"level", &Level}, {"beats", &_beats}});
    } else if (words[0] == "form") {
        _form.assign(words.begin() + 1, words.end());
    } else if (words[0] == "instrument") {
        Instrument& one = _instruments.emplace_back();
        one.Name = words.at(1);
        ReadOptions(words, 2,
                    {{"program", &one.Program},
                     {"volume", &one.Volume},
                     {"pan", &one.Pan},
                     {"octave", &one.Octave},
                     {"strum", &one.Strum},
                     {"breathes", &one.Breathes},
                     {"drums", &one.Drums}});
    } else if (words[0] == "section") {
        _current = words.at(1);
        bool isLikeAnother = words.size() > 3 && words[2] == "like";
        // The copy is taken at once, so the other section must already be complete above. Options
        // and lines that follow replace what was copied.
        Section& section = _sections[_current] = isLikeAnother ? _sections.at(words[3]) : Section();
        ReadOptions(words, isLikeAnother ? 4 : 2,
                    {{"loud", &section.Loud}, {"tempo", &section.Tempo}, {"slows", &section.Slows}});
    } else {
        throw std::runtime_error("nothing begins like that");
    }
}

void Score::Play(const Section& section) {
    double tempo = section.Tempo > 0 ? section.Tempo : _tempo;
    for (Instrument& instrument : _instruments) {
        auto line = section.Lines.find(instrument.Name);
        for (size_t bar = 0; bar < section.Chords.size(); bar++) {
            // The tempos of this section are added after all instruments have played, so their
            // count is still the beat at which it begins.
            double start = static_cast<double>(_tempos.size()) + static_cast<double>(bar) * _beats;
            size_t before = instrument.Notes.size();
            if (line != section.Lines.end())
                PlayBar(instrument, line->second[bar % line->second.size()], section.Chords[bar], section.Loud);
            for (size_t i = before; i < instrument.Notes.size(); i++)
                instrument.Notes[i].Start += start;
        }
    }
    double beats = static_cast<double>(section.Chords.size()) * _beats;
    // Slowing by the square is felt mostly near the end: at tempo 100 with slows=0.8, beat 8 of 16
    // still has 95 and beat 15 about 82.
    for (double beat = 0; beat < beats; beat++)
        _tempos.push_back(tempo * std::lerp(1, section.Slows, std::pow(beat / beats, 2)));
}

void Score::PlayBar(Instrument& instrument, const std::string& bar, const std::string& chords, double loud) {
    std::vector<std::string> tokens = Words(bar), names = Words(chords);
    double step = _beats / static_cast<double>(std::max<size_t>(1, tokens.size()));
    size_t first = instrument.Notes.size();
    // Where the notes of the last token begin, so that "-" lengthens a whole chord. A "." moves it
    // too: in "d5 . -" the silence goes on, not the d5.
    size_t latest = first;
    for (size_t i = 0; i < tokens.size(); i++) {
        if (tokens[i] == "-") {
            // A bar that begins so goes on with the last notes of the one before.
            size_t from = latest;
            if (instrument.Notes.size() == first) {
                // Notes struck together have exactly the same start, so going back while it is
                // equal finds the whole chord.
                double last = first > 0 ? instrument.Notes.back().Start : 0;
                while (from > 0 && instrument.Notes[from - 1].Start == last)
                    from--;
            }
            for (size_t note = from; note < instrument.Notes.size(); note++)
                instrument.Notes[note].Length += step;
            continue;
        }
        latest = instrument.Notes.size();
        if (tokens[i] == ".")
            continue;
        // Chords share the tokens evenly: of 8 tokens under 2 chords, 0 to 3 take the first and 4
        // to 7 the second. A bar without a chord throws as soon as something is to sound, even a
        // drum.
        Chord chord(names.at(i * names.size() / tokens.size()));
        double start = static_cast<double>(i) * step;
        double stress = start == 0 ? 1.06 : std::fmod(start, 1) == 0 ? 1 : 0.9;
        for (int pitch : FindPitches(tokens[i], instrument, chord))
            instrument.Notes.push_back({start, step, pitch, loud * stress});
    }
}

// --- Writing ---

std::string Score::ToMidi() const {
    MidiTrack track;
    // Nobody plays like a clock. The seed is fixed, so that a score always makes the same music.
    std::mt19937 chance(11);
    // Every note draws twice, instrument after instrument, so a note added early changes the
    // deviations of those after it.
    std::normal_distribution<double> human(0, 1);
    // A tempo is written as the microseconds of a beat.
    for (size_t beat = 0; beat < _tempos.size(); beat++)
        track.Add(static_cast<double>(beat), "\xFF\x51\x03" + MidiTrack::Number(std::lround(60e6 / _tempos[beat]), 3));

    int channel = 0;
    for (const Instrument& instrument : _instruments) {
        constexpr int DrumChannel = 9;
        int used = instrument.Drums > 0 ? DrumChannel : channel;
        // Drums share channel 9 and the others step over it, from 8 to 10. MIDI has 16 channels,
        // which leaves 15 for instruments without drums.
        if (instrument.Drums <= 0)
            channel += channel + 1 == DrumChannel ? 2 : 1;
        track.Add(0, {static_cast<char>(SetProgram + used), static_cast<char>(instrument.Program)});
        track.Add(0, SetController + used, Volume, static_cast<int>(instrument.Volume));
        track.Add(0, SetController + used, Pan, static_cast<int>(64 + 63 * instrument.Pan));
        track.Add(0, SetController + used, Reverb, 70);
        int inChord = 0;
        double last = -1;
        for (const ScoreNote& note : instrument.Notes) {
            inChord = note.Start == last ? inChord + 1 : 0;
            last = note.Start;
            // Expression holds for the whole channel, so one swell serves all notes of a chord.
            if (instrument.Breathes > 0 && inChord == 0 && note.Length >= 1)
                Breathe(track, used, note);
            double tempo = _tempos[static_cast<size_t>(note.Start)];
            // From seconds to beats: with strum=0.02 at tempo 90 the third note of a chord is put
            // off by 0.04 * 90 / 60 = 0.06.
            double late = (0.006 * human(chance) + instrument.Strum * inChord) * tempo / 60;
            // In MIDI a velocity of 0 would end the note, and 127 is the highest there is.
            int velocity = std::clamp(static_cast<int>(84 * note.Loudness + 3 * human(chance)), 20, 127);
            track.Add(note.Start + late, NoteOn + used, note.Pitch, velocity);
            // A late note also ends later, while an early one keeps its end. The 0.98 leaves a gap
            // in which a repeated pitch can be let go.
            track.Add(note.Start + std::max(late, 0.) + note.Length * 0.98, NoteOff + used, note.Pitch, 0);
        }
    }
    // The track ends late enough for the last notes to ring out.
    track.Add(static_cast<double>(_tempos.size()) + 6 * _tempos.back() / 60, {"\xFF\x2F\0", 3});
    return track.Write();
}
