/*
 * Plays a long session of the game and measures its sound without needing a sound card. Ear
 * renders through a loopback device into memory and hands the samples to a loudness meter.
 * HeardGame lets four such ears listen while the client runs, each to its own choice of the
 * playing sounds, and Visit notes how loud one stretch of the session was. SoundOfAJourney walks
 * from the menu through films, a match and rewards, then reports loudness, peaks, silence and the
 * jumps between neighbouring places.
 */
#include <cstdlib>
#include <optional>

#include <AL/alc.h>
#include <AL/alext.h>
#include <benchmark/benchmark.h>
#include <sndfile.h>

#include "engine/sound/LoudnessMeter.h"
#include "engine/sound/PlayingSound.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/Sounds.h"
#include "localserver/collection/Possessions.h"
#include "match/hud/speech/UserEmoteData.h"
#include "match/protocol/CheatService.pb.h"
#include "match/sequences/BoardConductor.h"
#include "match/session/GameNetworkManager.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/Journey.h"

namespace {

// Measures what a loudspeaker would play.
class Ear {
public:
    // A loopback device renders only when alcRenderSamplesSOFT asks for samples, so the sound
    // advances with the steps of the game and not with the clock.
    Ear() : _device(Function<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr)) {
        // Pairs of key and value, ended by 0. Hear relies on this format: a frame of stereo floats
        // fills two elements of _samples, and the meter expects the same rate.
        constexpr int Attributes[] = {ALC_FREQUENCY,
                                      LoudnessMeter::Rate,
                                      ALC_FORMAT_CHANNELS_SOFT,
                                      ALC_STEREO_SOFT,
                                      ALC_FORMAT_TYPE_SOFT,
                                      ALC_FLOAT_SOFT,
                                      0};
        _mixer.emplace(_device, Attributes);
        // Taken right after the mixer is made, so that Hear and the destructor can come back to
        // the context that was current then.
        _context = alcGetCurrentContext();
    }
    Ear(const Ear&) = delete;
    // This body runs before the members are destroyed, so the mixer goes while the context of its
    // own ear is current and not that of another one.
    ~Ear() { alcMakeContextCurrent(_context); }

    // Renders the next frames of these sounds, meters them and returns them. The reference leads
    // to this ear's own buffer, which its next call overwrites.
    const std::vector<float>& Hear(const std::vector<HeardSound>& sounds, int frames) {
        // The ears take turns, and OpenAL calls go to whichever context is current.
        alcMakeContextCurrent(_context);
        _mixer->Follow(sounds);
        _mixer->Feed();
        // Left and right alternate: 800 frames need 1,600 floats.
        _samples.resize(static_cast<size_t>(2 * frames));
        Function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(_device, _samples.data(), frames);
        for (size_t i = 0; i < _samples.size(); i += 2)
            Meter.Add(_samples[i], _samples[i + 1]);
        return _samples;
    }

    LoudnessMeter Meter;

private:
    // Extension functions are looked up by name at run time. T must be the type that belongs to
    // the name, since the cast checks nothing.
    template <class T>
    static T Function(const char* name) {
        return reinterpret_cast<T>(alcGetProcAddress(nullptr, name));
    }

    ALCdevice* _device;
    std::optional<SoundMixer> _mixer;
    ALCcontext* _context = nullptr;
    std::vector<float> _samples;
};

// A game with ears. RECORDING=FILE.wav keeps what they heard.
class HeardGame : public TestGame {
public:
    explicit HeardGame(const GameOptions& options) : TestGame(options) {
        _isListening = true;
        SF_INFO format{.samplerate = LoudnessMeter::Rate, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
        // Without the variable, or if the file cannot be opened, _recording stays null and Listen
        // skips the writing.
        if (const char* path = std::getenv("RECORDING"))
            _recording = sf_open(path, SFM_WRITE, &format);
    }
    ~HeardGame() override { sf_close(_recording); }

    // Stays there for a while.
    void Visit(const std::string& place, double seconds) {
        // The number of blocks so far marks the start, so that earlier places do not count towards
        // this one.
        const size_t first = Whole.Meter.Blocks().size();
        Run(seconds);
        Places.push_back({place, Whole.Meter.Loudness(first)});
    }

    struct Place {
        std::string Name;
        double Loudness;
    };
    std::vector<Place> Places;
    // All four get the same number of frames in a step, so block i covers the same moment in each.
    // SpeechOverMusic depends on that.
    Ear Whole, Loudest, Speech, Music;

protected:
    void WorkBesideClient() override {
        TestGame::WorkBesideClient();
        if (_isListening)
            Listen();
    }

private:
    void Listen() {
        const int FramesAStep = static_cast<int>(LoudnessMeter::Rate * FrameTime);
        // Asked for once, so that all ears hear the same moment.
        const std::vector<HeardSound> all = PlayingSound::All();
        const std::vector<float>& samples = Whole.Hear(all, FramesAStep);
        // sf_writef_float counts frames, not single samples, so the number is the same as for
        // rendering.
        if (_recording)
            sf_writef_float(_recording, samples.data(), FramesAStep);
        Speech.Hear(Of(SoundKind::Speech, all), FramesAStep);
        Music.Hear(Of(SoundKind::Music, all), FramesAStep);
        Loudest.Hear(WithFullSliders(all), FramesAStep);
    }

    // The list comes by value: erasing from it leaves the caller's list whole for the other ears.
    static std::vector<HeardSound> Of(SoundKind kind, std::vector<HeardSound> sounds) {
        std::erase_if(sounds, [kind](const HeardSound& sound) { return sound.Kind != kind; });
        return sounds;
    }

    static std::vector<HeardSound> WithFullSliders(std::vector<HeardSound> sounds) {
        // Divides the player's setting out again: a volume of 0.3 under a gain of 0.5 becomes 0.6.
        // The gains must not be zero.
        for (HeardSound& sound : sounds)
            sound.Volume /= sound.Kind == SoundKind::Music ? Sounds::MusicGain() : Sounds::MasterGain();
        return sounds;
    }

    bool _isListening = false;
    SNDFILE* _recording = nullptr;
};

// How much louder lines are than the music below them.
double SpeechOverMusic(const HeardGame& game) {
    constexpr double Faintest = 1e-6;
    const std::vector<double>&speech = game.Speech.Meter.Blocks(), &music = game.Music.Meter.Blocks();
    double spoken = 0, played = 0;
    // Only blocks in which both can be heard count; otherwise pauses between lines or a stretch
    // without music would shift the result.
    for (size_t i = 0; i < speech.size(); i++) {
        if (speech[i] > Faintest && music[i] > Faintest) {
            spoken += speech[i];
            played += music[i];
        }
    }
    // Both sums cover the same number of blocks, so no division by it is needed: loudness is
    // logarithmic, and ten times the power gives 10 LU.
    return LoudnessMeter::ToLoudness(spoken) - LoudnessMeter::ToLoudness(played);
}

double LongestSilence(const LoudnessMeter& meter) {
    constexpr double Faintest = 1e-6;
    int longest = 0, silent = 0;
    for (double power : meter.Blocks()) {
        // A louder block sets the count back to 0. Loud, silent, silent, loud, silent counts 0, 1,
        // 2, 0, 1, so the longest is 2 blocks.
        silent = power > Faintest ? 0 : silent + 1;
        longest = std::max(longest, silent);
    }
    return longest * LoudnessMeter::BlockSeconds;
}

void PlayMatch(HeardGame& game) {
    game.StartMatch();
    BoardPlayer player(game);
    const size_t first = game.Whole.Meter.Blocks().size();
    // After 100 real seconds the callback answers false, and the forced win below ends the match.
    const double end = GameTime::RealSinceStart() + 100;
    int moves = 0;
    player.PlayToEnd([&] {
        // Nobody decides at once, and now and then somebody says something.
        game.Run(1.5);
        if (++moves % 4 == 0)
            BoardPlayer::Input().Conductor().ShowUserEmote({.EmoteType = UserEmoteType::NicePlay});
        return GameTime::RealSinceStart() < end;
    });
    // Noted before the cheat, so that the sounds of winning do not count as those of the match.
    game.Places.push_back({"match", game.Whole.Meter.Loudness(first)});
    CcgCheat::CheatRequest cheat;
    cheat.set_type(CcgCheat::FORCE_WIN);
    cheat.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(cheat);
    game.Reach("EndGameState", 60);
}

}  // namespace

// Five minutes through menu, films, match and rewards.
static void SoundOfAJourney(benchmark::State& state) {
    for (auto _ : state) {
        HeardGame game({.IsTester = true, .Prepare = [](TestGame& game) {
                            game.Backend.ChangeAccount(game.Ouid).story = {};
                            // The next match brings a level, and that a reward.
                            LocalServer::Possessions(game.Backend, game.Ouid).Add(LocalServer::Currency::xp, 20);
                        }});
        game.Visit("menu", 35);
        for (const char* button : {"Dock/_collectionBtn", "_controls/_storeBtn"}) {
            game.Press(button);
            game.Visit(button, 20);
            game.PressKey(Key::Escape);
            Journey::IsHome(game);
        }
        Journey::PressAll(game, {"_soloBtn", "_modeSelectContainer/Story"});
        game.See("_storyPanelsContainer");
        game.Press(game.Find("_storyPanelsContainer")->Child(0));
        game.Visit("films", 60);
        // Escape leads back from the films, but how many presses that takes is left open: stop
        // once the play button can be pressed, or after five.
        for (int step = 0; step < 5 && !Journey::CanPress("_controls/_playBtn"); step++) {
            game.PressKey(Key::Escape);
            game.Run(2);
        }

        PlayMatch(game);
        game.Visit("victory", 12);
        // Clicks the end of the match away, with at most 30 tries a second of game time apart.
        for (int step = 0; step < 30 && game.CurrentState() != "RewardsState"; step++) {
            if (TestGame::Find("_clickAnywhereLbl"))
                game.Click(TestGame::Find("_clickAnywhereBtn"));
            game.Run(1);
        }
        game.Visit("rewards", 12);
        Journey::TakeRewards(game);
        Journey::PressOnUntil(game, "_controls/_playBtn");
        game.Visit("menu again", 15);

        double farthest = 0;
        // Places are in the order of the visits, so neighbours are screens that follow each other:
        // -20, -23 and -21 LUFS give 3 LU.
        for (size_t i = 1; i < game.Places.size(); i++)
            farthest = std::max(farthest, std::abs(game.Places[i].Loudness - game.Places[i - 1].Loudness));
        // The name is part of the counter's key. Two places of the same name would overwrite each
        // other, hence "menu" and "menu again".
        for (const HeardGame::Place& place : game.Places)
            state.counters["of " + place.Name + ", LUFS"] = place.Loudness;
        state.counters["the whole, LUFS"] = game.Whole.Meter.Loudness();
        state.counters["true peak, dBTP"] = game.Whole.Meter.TruePeak();
        state.counters["true peak with full sliders, dBTP"] = game.Loudest.Meter.TruePeak();
        state.counters["speech over music, LU"] = SpeechOverMusic(game);
        state.counters["from one screen to the next, LU"] = farthest;
        state.counters["longest silence, s"] = LongestSilence(game.Whole.Meter);
        // Minutes of rendered sound, not of the time the benchmark took.
        state.counters["minutes"] =
            static_cast<double>(game.Whole.Meter.Blocks().size()) * LoudnessMeter::BlockSeconds / 60;
    }
}
BENCHMARK(SoundOfAJourney)->Iterations(1)->Unit(benchmark::kSecond);
