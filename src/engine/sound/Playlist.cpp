#include "engine/sound/Playlist.h"

#include <algorithm>

#include "base/Text.h"

DESCRIBE(Playlist) {
    PROPERTIES(_name, _clips, _crossFadeTime);
}

static std::vector<const Playlist*>& Loaded() {
    static std::vector<const Playlist*> loaded;
    return loaded;
}

int Playlist::Content::Find(std::string_view clip) const {
    // What comes from bundles has lost its capitals.
    auto found = std::find_if(Clips.begin(), Clips.end(),
                              [&](const auto& one) { return Text::EqualIgnoringCase(one->Name(), clip); });
    return found == Clips.end() ? -1 : static_cast<int>(found - Clips.begin());
}

const Playlist::Content* Playlist::Find(std::string_view name) {
    auto found = std::find_if(Loaded().rbegin(), Loaded().rend(), [&](const Playlist* one) {
        return one->_content.Name == name && !one->_content.Clips.empty();
    });
    return found == Loaded().rend() ? nullptr : &(*found)->_content;
}

void Playlist::Created() {
    _content = {_name, _clips, _crossFadeTime};
    std::erase(_content.Clips, nullptr);
    Loaded().push_back(this);
}

void Playlist::Destroyed() {
    std::erase(Loaded(), this);
}
