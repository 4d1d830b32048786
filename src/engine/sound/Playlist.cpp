/*
 * Lists the living playlists in the order of their creation and finds them by name. Created copies
 * the properties into the content that both searches read.
 */
#include "engine/sound/Playlist.h"

#include <algorithm>
#include <ranges>

#include "base/Lists.h"
#include "base/Text.h"

DESCRIBE(Playlist) {
    PROPERTIES(_name, _clips, _crossFadeTime);
}

static std::vector<const Playlist*> loaded;

int Playlist::Content::Find(std::string_view clip) const {
    // What comes from bundles has lost its capitals.
    auto found = std::find_if(Clips.begin(), Clips.end(),
                              [&](const auto& one) { return Text::EqualIgnoringCase(one->Name(), clip); });
    return found == Clips.end() ? -1 : static_cast<int>(found - Clips.begin());
}

// An empty playlist doesn't hide an older one of the same name. The result belongs to the
// component and ends with it, so it is copied when needed for longer.
const Playlist::Content* Playlist::Find(std::string_view name) {
    const Playlist* youngest = Lists::FindIf(loaded | std::views::reverse, [&](const Playlist* one) {
        return one->_content.Name == name && !one->_content.Clips.empty();
    });
    return youngest ? &youngest->_content : nullptr;
}

void Playlist::Created() {
    _content = {_name, _clips, _crossFadeTime};
    // Content::Find reads the name of each clip, so none may be null.
    std::erase(_content.Clips, nullptr);
    loaded.push_back(this);
}

void Playlist::Destroyed() {
    std::erase(loaded, this);
}
