/*
 * Works out a volume from the real clock whenever it is asked, so nothing has to advance it in
 * each frame.
 */
#pragma once

#include "base/Math.h"
#include "engine/GameTime.h"

// A volume on its way to another.
class VolumeFade {
public:
    float Value() const {
        float passed = static_cast<float>(GameTime::RealSinceStart() - _since);
        // With 0 seconds the comparison fails at once, so Set never divides by zero.
        return passed < _seconds ? Lerp(_from, _to, passed / _seconds) : _to;
    }
    float Goal() const { return _to; }
    void Set(float volume) { Begin(volume, 0); }
    void Begin(float volume, float seconds) {
        // Read before the other fields change, so a fade begun halfway through another starts at
        // the volume reached by then.
        _from = Value();
        _to = volume;
        _seconds = seconds;
        _since = GameTime::RealSinceStart();
    }
    bool IsOver() const { return GameTime::RealSinceStart() - _since >= _seconds; }

private:
    float _from = 1;
    float _to = 1;
    float _seconds = 0;
    double _since = 0;
};
