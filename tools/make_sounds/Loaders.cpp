/*
 * Writes small YAML templates for the spoken lines in the game's content, each naming the
 * recordings to play. The public WriteLoaders loads the source content and walks through its
 * lists; the WriteLoader overloads make the text, and WriteIfMissing chooses the path and writes.
 * Existing templates stay as they are, so it can run again after new lines are added.
 */
#include "Loaders.h"

#include <filesystem>

#include "base/Files.h"
#include "base/Format.h"
#include "config/GameConfiguration.h"
#include "config/authoring/StoryCheck.h"

static void WriteIfMissing(const std::string& folder, const std::string& name, const std::string& language,
                           const std::string& text) {
    // For the folder Audio/UserEmote and the name Hello this is
    // templates/Common000/Audio/UserEmote/Prefabs/en_US/Hello Audio Loader [en_US].yaml below the
    // content folder.
    std::string path =
        Files::Join(Files::ContentFolder(),
                    Format("templates/Common000/{0}/Prefabs/{2}/{1} Audio Loader [{2}].yaml", folder, name, language));
    // Keeps changes made by hand, and lets a line used twice in a folder be written once.
    if (Files::Exists(path))
        return;
    if (!Files::MakeFolders(std::filesystem::path(path).parent_path()) || !Files::Write(path, text))
        throw std::runtime_error(path + " cannot be written");
}

// An event can have several lines, so its template gets a child for each and is named after the
// event, not after a recording.
static void WriteLoader(const ArenaVOData& entry) {
    std::string text = "Lines:\n  children:\n";
    for (const ArenaWeightedVOAudio& line : entry.WeightedAudio)
        text += Format(
            "    {0}: {{components: {{SoundGroupLoader: {{speech: true, clip: Common000/Audio/ArenaVO/{0}}}}}}}\n",
            line.AudioName);
    WriteIfMissing("Audio/ArenaVO", entry.ResourceId.UniqueName, "en_US", text);
}

// Of a spoken line; not all have a voice. The recording lies in `folder` too, unless it has one of its own.
static void WriteLoader(const std::string& folder, const std::string& line, const std::string& recordings = {}) {
    if (!line.empty())
        WriteIfMissing(
            folder, line, "en_US",
            Format("{1}: {{components: {{SoundGroupLoader: {{speech: true, name: {1}, clip: Common000/{0}/{1}}}}}}}\n",
                   recordings.empty() ? folder : recordings, line));
}

static void WriteLoaders(const Chapter& chapter) {
    for (const Ptr<StoryDialogueModal>& dialogue : StoryCheck::DialoguesOf(chapter)) {
        for (const Ptr<StoryDialogueData>& line : dialogue->DialogueDataEvents)
            WriteLoader("Audio/StoryDialogue", line->DialogueAudio);
    }
}

void WriteLoaders() {
    GameConfiguration content;
    content.LoadSourceGameConfiguration();
    for (const Ptr<ArenaVOData>& entry : content.SoloArenaData->VOData)
        WriteLoader(*entry);
    for (const Ptr<AvatarEmotePackage>& package : content.AvatarCollection->EmotePackages) {
        for (const AvatarEmoteData& emote : package->EmoteData)
            WriteLoader("Audio/UserEmote", emote.EmoteAudio);
    }
    for (const Ptr<MatchDialogueData>& dialogue : content.MatchDialogues)
        WriteLoader("Audio/ScenarioEmote", dialogue->DialogueAudio);
    // The template lies below Videos/Audio, but the recording it names is in
    // Common000/Audio/Narration.
    for (const Ptr<CinematicData>& film : content.Cinematics)
        WriteLoader("Videos/Audio", film->AudioFile, "Audio/Narration");
    for (const Ptr<Campaign>& campaign : content.Campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters)
                WriteLoaders(*chapter);
        }
    }
    for (const Ptr<DoinkerData>& hint : content.Doinkers)
        WriteLoader("Audio/TutorialVO", hint->AudioReference);
}
