#pragma once

#include <string>

#include "services/features/progress/StoryPlace.h"
#include "tests/support/app/TestGame.h"

// A player of the stories, who may win matches by a cheat. Content is named by its unique names.
class StoryGame : public TestGame {
public:
    // In the order of the picker.
    enum class Story : uint8_t { First, Supper, Tower };

    // Owns these acts besides the first story.
    explicit StoryGame(const std::vector<std::string>& acts = {});

    static int32_t Id(const std::string& name) { return UniqueResourceId::FromName(name).Id; }
    static StoryPlace PlaceOf(const std::string& event, bool isMastery = false);
    static bool IsComplete(const std::string& event, bool isMastery = false);

    // --- At the backend, as if it had been played earlier ---

    void RefreshProgress();
    void Forget();
    void Complete(std::initializer_list<std::string> events);
    int64_t Gold();
    int64_t Copies(const std::string& card);
    size_t PendingRewards() const;

    // --- On the screen ---

    bool Enter(Story story);
    // Waits for the film.
    bool Plays(const std::string& film);
    // Waits for it, too.
    bool Skip(const std::string& film);
    bool PressCoin(const std::string& event);
    bool Answer(const std::string& option = "First");
    // From the play window or on the way to the board, and back to the story.
    bool WinMatch() { return FinishMatch(true); }
    bool LoseMatch() { return FinishMatch(false); }
    bool FinishMatch(bool wins);
    bool ComeBack();
    static std::string LastScenario();
};
