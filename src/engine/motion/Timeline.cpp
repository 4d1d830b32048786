/*
 * Loads timelines from YAML files and works out how long they last from the ends of their clips.
 */
#include "engine/motion/Timeline.h"

#include <algorithm>

#include "engine/motion/MotionText.h"

DESCRIBE(TimelineClip) {
    PROPERTIES(Start, Length);
}

DESCRIBE(TimelineTrack) {
    PROPERTIES(_name, _object);
}

DESCRIBE(Timeline) {
    PROPERTIES(_length, _tracks);
}

static const AssetLoader loadsTimelines(Timeline::StaticClass, "timelines", {".yaml"}, [](AssetFile& file) {
    return MotionText::Decode<Timeline>(file, &Timeline::Finish);
});

Ptr<LoadedAsset> Timeline::Finish(Ptr<Timeline> timeline, const std::string&) {
    // Null entries must go first: the loop, and later End() and Length(), dereference what the
    // lists hold without looking.
    std::erase(timeline->_tracks, nullptr);
    for (const auto& track : timeline->_tracks)
        track->DropMissingClips();
    return timeline;
}

float TimelineTrack::End() const {
    float end = 0;
    for (size_t i = 0; i < ClipCount(); i++)
        end = std::max(end, Clip(i).End());
    return end;
}

float Timeline::Length() const {
    // A length of 5 with a track that ends at 7 gives 7.
    float length = _length;
    for (const auto& track : _tracks)
        length = std::max(length, track->End());
    return length;
}
