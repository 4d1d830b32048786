/*
 * Makes sound effects out of recipes in a text file. A line at the margin begins a recipe and the
 * indented ones below it add its parts. To make the sound, each part is computed in mono by the
 * method that fits its kind and mixed into one stereo recording, which is then filtered, given a
 * room, looped or trimmed, and brought to its peak. One source of chance runs through all parts in
 * turn, so changing a part can also change the noise of those after it.
 */
#include "SoundRecipe.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

#include "base/Files.h"
#include "base/Text.h"

namespace {

constexpr double Turn = 2 * std::numbers::pi;

// Pitch and length are those of the whole thing, times these.
struct Partial {
    double Pitch, Loudness, Length;
};

// The names are kinds that a part can ask for, and they are looked up before the other kinds.
// Glass at 1000 Hz for 0.5 seconds has its second partial at 2320 Hz, with a length of 0.3.
const std::map<std::string, std::vector<Partial>> Materials = {
    {"wood", {{1, 1, 1}, {2.11, 0.55, 0.68}, {3.65, 0.3, 0.44}, {6.03, 0.14, 0.28}}},
    {"brass", {{1, 0.5, 1}, {1.5, 0.32, 0.81}, {2.52, 0.2, 0.57}, {4, 0.07, 0.33}}},
    {"bell",
     {{0.5, 0.3, 1},
      {1, 0.6, 0.8},
      {1.19, 0.3, 0.6},
      {1.5, 0.2, 0.5},
      {2, 0.45, 0.5},
      {2.74, 0.15, 0.25},
      {3.76, 0.1, 0.15}}},
    {"glass", {{1, 0.7, 1}, {2.32, 0.3, 0.6}, {4.25, 0.16, 0.35}, {6.63, 0.07, 0.2}}},
    {"iron",
     {{1, 0.5, 1},
      {1.47, 0.35, 0.8},
      {2.09, 0.4, 0.9},
      {2.76, 0.3, 0.6},
      {3.9, 0.25, 0.5},
      {5.4, 0.2, 0.35},
      {7.2, 0.12, 0.2}}},
    {"skin", {{1, 1, 1}, {1.59, 0.5, 0.6}, {2.14, 0.3, 0.45}, {2.65, 0.2, 0.35}, {3.16, 0.12, 0.25}}},
};

void Add(Recording& sound, const SoundPart& part, const std::vector<double>& samples) {
    auto start = static_cast<size_t>(part.Start * Recording::Rate);
    // The squares of both sides add up to the same everywhere, so a sound keeps its strength when
    // it is moved: 1 and 1 in the middle, 0 and 1.41 at the right. Pan must lie between -1 and 1.
    auto left = static_cast<float>(part.Loudness * std::sqrt((1 - part.Pan) / 2) * std::numbers::sqrt2);
    auto right = static_cast<float>(part.Loudness * std::sqrt((1 + part.Pan) / 2) * std::numbers::sqrt2);
    if (sound.Left.size() < start + samples.size())
        sound.SetSeconds(static_cast<double>(start + samples.size()) / Recording::Rate);
    for (size_t i = 0; i < samples.size(); i++) {
        sound.Left[start + i] += left * static_cast<float>(samples[i]);
        sound.Right[start + i] += right * static_cast<float>(samples[i]);
    }
}

// Comes within `swell` seconds, then dies away within the rest.
double Envelope(double seconds, double swell, double length) {
    double rise = swell > 0 ? std::min(1., seconds / swell) : 1;
    double fall = std::max(0., seconds - swell) / std::max(0.001, length - swell);
    // The rise is rounded at both ends. The fall alone would stop at exp(-5), which could click,
    // so its last eighth is also led down to 0. With length 1 and swell 0.2, second 0.6 is half
    // the fall: exp(-2.5), about 0.08.
    return rise * rise * (3 - 2 * rise) * std::exp(-5 * fall) * std::min(1., 8 * (1 - std::min(1., fall)));
}

// Pitches are heard as ratios.
double Glide(const SoundPart& part, double seconds) {
    // Halfway from 200 to 800 is 400, not 500. After the part's length the pitch stays at To. Both
    // pitches must be above 0.
    return part.From * std::pow(part.To / part.From, std::min(1., seconds / part.Seconds));
}

std::vector<double> Strike(const SoundPart& part, const std::vector<Partial>& partials, std::mt19937& noise) {
    // At the given length the longest partial is still at exp(-5); the extra 30 percent lets it
    // fall to about 0.0015 before it is cut off.
    std::vector<double> samples(static_cast<size_t>(part.Seconds * 1.3 * Recording::Rate));
    double phase = 0, dull = 0;
    std::uniform_real_distribution<double> chance(-1, 1);
    for (size_t i = 0; i < samples.size(); i++) {
        double t = static_cast<double>(i) / Recording::Rate;
        // The phase is summed up sample by sample, so that the wave stays unbroken while the pitch
        // glides.
        phase += Glide(part, t) / Recording::Rate;
        for (const Partial& partial : partials) {
            // Partials too high for the sample rate would come back as false tones. Judged by the
            // pitch at the start, so that none breaks off during a glide.
            if (partial.Pitch * part.From < 18000)
                samples[i] += partial.Loudness * std::exp(-5 * t / (part.Seconds * partial.Length)) *
                              std::sin(Turn * phase * partial.Pitch);
        }
        // The first touch.
        dull += 0.2 * (chance(noise) - dull);
        // The tone needs at least 1.2 milliseconds to come in; the noise of the touch is there at
        // once and fades within a few.
        samples[i] = samples[i] * std::min(1., t / std::max(0.0012, part.Swell)) + 0.8 * dull * std::exp(-t / 0.003);
    }
    return samples;
}

// Wind, breath, cloth: noise around a pitch.
std::vector<double> Blow(const SoundPart& part, std::mt19937& noise) {
    std::vector<double> samples(static_cast<size_t>(part.Seconds * Recording::Rate));
    std::uniform_real_distribution<double> chance(-1, 1);
    double low = 0, band = 0;
    for (size_t i = 0; i < samples.size(); i++) {
        double t = static_cast<double>(i) / Recording::Rate;
        // This filter becomes unstable when tuned too high for the sample rate, hence the limit of
        // 7000. `low` must be updated before `band`, which uses its new value.
        double tuning = 2 * std::sin(std::numbers::pi * std::min(Glide(part, t), 7000.) / Recording::Rate);
        low += tuning * band;
        band += tuning * (chance(noise) - low - 0.7 * band);
        samples[i] = band * Envelope(t, part.Swell > 0 ? part.Swell : part.Seconds * 0.3, part.Seconds);
    }
    return samples;
}

// Throats and horns: many overtones, of which a mouth lets some through.
std::vector<double> Sing(const SoundPart& part, std::mt19937& noise) {
    constexpr double MouthPitch = 700;
    std::vector<double> samples(static_cast<size_t>(part.Seconds * Recording::Rate));
    std::uniform_real_distribution<double> chance(-1, 1);
    double phase = 0, drift = 0;
    for (size_t i = 0; i < samples.size(); i++) {
        double t = static_cast<double>(i) / Recording::Rate;
        drift += 0.002 * (chance(noise) - drift);
        double pitch = Glide(part, t) * (1 + 0.012 * std::sin(Turn * 5.5 * t) + part.Rough * drift * 3);
        phase += pitch / Recording::Rate;
        double sum = 0;
        for (int overtone = 1; overtone <= 16 && overtone * pitch < 9000; overtone++) {
            // Overtones near the mouth's pitch pass best: one octave away the weight is down to
            // exp(-1), about 0.37. The share of 0.5 / overtone keeps the low ones audible for any
            // pitch.
            double octavesAway = std::log2(overtone * pitch / MouthPitch);
            sum += std::sin(Turn * phase * overtone) * (std::exp(-octavesAway * octavesAway) + 0.5 / overtone) / 2;
        }
        // Swings between 1 - Rough and 1, 27 times a second; without Rough it stays at 1.
        double purr = 1 - part.Rough * (0.5 + 0.5 * std::sin(Turn * 27 * t + 3 * drift));
        samples[i] = sum * purr * Envelope(t, part.Swell > 0 ? part.Swell : 0.03, part.Seconds);
    }
    return samples;
}

// A plucked string: noise that goes round and gets softer.
std::vector<double> Pluck(const SoundPart& part, std::mt19937& noise) {
    std::vector<double> samples(static_cast<size_t>(part.Seconds * Recording::Rate));
    // One round of the string is one period, so its length sets the pitch, rounded to whole
    // samples. To is not used: a string does not glide.
    std::vector<double> string(std::max<size_t>(2, static_cast<size_t>(Recording::Rate / part.From)));
    std::uniform_real_distribution<double> chance(-1, 1);
    double soft = 0;
    for (double& sample : string)
        sample = soft += 0.5 * (chance(noise) - soft);
    // The loss of one round, chosen so that all rounds within the part's length multiply to 0.001.
    // A string of 100 Hz for 2 seconds goes round 200 times and keeps about 0.966 each time. The
    // averaging below softens high overtones faster.
    double loss = std::pow(0.001, static_cast<double>(string.size()) / Recording::Rate / part.Seconds);
    for (size_t i = 0; i < samples.size(); i++) {
        double& here = string[i % string.size()];
        samples[i] = here;
        here = loss * (here + string[(i + 1) % string.size()]) / 2;
    }
    return samples;
}

std::vector<double> Play(const SoundPart& part, std::mt19937& noise) {
    if (auto material = Materials.find(part.Kind); material != Materials.end())
        return Strike(part, material->second, noise);
    if (part.Kind == "air")
        return Blow(part, noise);
    if (part.Kind == "voice")
        return Sing(part, noise);
    if (part.Kind == "string")
        return Pluck(part, noise);
    throw std::runtime_error("nothing sounds like \"" + part.Kind + "\"");
}

// One of many repetitions: somewhere within `Over` seconds and up to half an octave higher or
// lower. Both pitches move alike, which keeps the glide. The square makes most of them soft, half
// below a quarter of the loudness. The part's own Pan is replaced.
SoundPart Vary(SoundPart part, std::mt19937& chance) {
    std::uniform_real_distribution<double> share(0, 1);
    double pitch = std::exp2(share(chance) - 0.5);
    part.Start += part.Over * share(chance);
    part.From *= pitch;
    part.To *= pitch;
    part.Loudness *= std::pow(share(chance), 2);
    part.Pan = share(chance) - 0.5;
    return part;
}

double ToNumber(std::string_view word) {
    auto number = Text::ToDouble(word);
    if (!number)
        throw std::runtime_error("\"" + std::string(word) + "\" is no number");
    return *number;
}

// Reads words such as "room=0.2" into the number of that name.
void ReadOption(const std::string& word, const std::map<std::string_view, double*>& options) {
    size_t equals = word.find('=');
    auto option = options.find(std::string_view(word).substr(0, equals));
    if (equals == std::string::npos || option == options.end())
        throw std::runtime_error("\"" + word + "\" means nothing here");
    *option->second = ToNumber(std::string_view(word).substr(equals + 1));
}

SoundRecipe ReadHead(std::istringstream words) {
    SoundRecipe recipe;
    words >> recipe.Path;
    for (std::string word; words >> word;)
        ReadOption(word, {{"peak", &recipe.Peak}, {"room", &recipe.Room}, {"loop", &recipe.LoopSeconds}});
    return recipe;
}

SoundPart ReadPart(std::istringstream words) {
    SoundPart part;
    std::string start, pitch, seconds, loudness;
    words >> start >> part.Kind >> pitch >> seconds >> loudness;
    part.Start = ToNumber(start);
    // "880>440" glides from the first pitch to the second; a single number stays where it is.
    size_t glide = pitch.find('>');
    part.From = ToNumber(pitch.substr(0, glide));
    part.To = glide == std::string::npos ? part.From : ToNumber(pitch.substr(glide + 1));
    part.Seconds = ToNumber(seconds);
    part.Loudness = ToNumber(loudness);
    for (std::string word; words >> word;)
        ReadOption(word, {{"swell", &part.Swell},
                          {"pan", &part.Pan},
                          {"rough", &part.Rough},
                          {"times", &part.Times},
                          {"over", &part.Over}});
    return part;
}

}  // namespace

std::vector<SoundRecipe> ReadRecipes(const std::string& path) {
    std::vector<SoundRecipe> recipes;
    for (const std::string& line : Text::Split(Files::Read(path).value_or(""), '\n')) {
        if (Text::Trim(line).empty() || line.starts_with('#'))
            continue;
        try {
            // Without a recipe above, the index wraps round to a huge one and at() throws, so the
            // line is reported like any other mistake.
            if (line.starts_with(' '))
                recipes.at(recipes.size() - 1).Parts.push_back(ReadPart(std::istringstream(line)));
            else
                recipes.push_back(ReadHead(std::istringstream(line)));
        } catch (const std::exception& error) {
            throw std::runtime_error(path + ", \"" + line + "\": " + error.what());
        }
    }
    return recipes;
}

Recording MakeSound(const SoundRecipe& recipe) {
    Recording sound;
    // The seed is fixed, so that a recipe always makes the same sound.
    std::mt19937 noise(7);
    for (const SoundPart& part : recipe.Parts) {
        // Only repeated parts are varied; a single one sounds exactly as written.
        for (double time = 0; time < part.Times; time++) {
            SoundPart one = part.Times > 1 ? Vary(part, noise) : part;
            Add(sound, one, Play(one, noise));
        }
    }
    sound.CutBelow(35);
    sound.AddRoom(recipe.Room, 1.1);
    // A loop must keep its exact length and have no fade, which would be heard as a seam. Both
    // ways come after the room, so that its echo is wrapped to the start or trimmed where it dies
    // away.
    if (recipe.LoopSeconds > 0) {
        sound.Wrap(recipe.LoopSeconds);
    } else {
        sound.TrimSilence();
        sound.FadeOut(std::min(0.03, sound.Seconds() / 4));
    }
    // Comes last, because the steps before it change the peak.
    sound.Amplify(recipe.Peak - sound.Peak());
    return sound;
}
