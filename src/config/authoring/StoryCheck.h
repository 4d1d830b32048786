#pragma once

#include <string>
#include <vector>

#include "config/modes/Campaign.h"

namespace StoryCheck {

// What loads well but would leave a player stuck, or never be seen. One line for each, with the name of its chapter.
std::vector<std::string> FindDeadEnds(const std::vector<Ptr<Campaign>>& campaigns);

// The dialogues of the chapter itself, and those of its events.
std::vector<Ptr<StoryDialogueModal>> DialoguesOf(const Chapter& chapter);

}  // namespace StoryCheck
