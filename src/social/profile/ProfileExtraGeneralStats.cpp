#include "social/profile/ProfileExtraGeneralStats.h"

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Answer.h"
#include "engine/GameTime.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Stats.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(ProfileExtraGeneralStats) {
    FIELD(_statItemLeft);
    FIELD(_statItemRight);
    FIELD(_noStatsNotification);
}

// "games_won" has the key part "GamesWon". One without a text shows as it is.
static std::string DisplayName(const std::string& statistic) {
    std::string part;
    for (const std::string& word : Text::Split(statistic, '_')) {
        const std::string_view first = Text::First(word, 1);
        part += Text::ToUpper(first) + word.substr(first.size());
    }
    std::string name;
    const std::string key = Format("com.gorsefendigital.brisel.data.achievements.stats.{0}Stat.Name", part);
    return LocalizationManager::TryGetText(key, name) ? name : statistic;
}

void ProfileExtraGeneralStats::Enabled() {
    if (!_isFilled)
        StartRoutine(Fill());
}

Routine ProfileExtraGeneralStats::Fill() {
    constexpr double LongestWait = 5;
    Ref<Stats> stats = ServicesManager::Instance()->Stats;
    Answer<> fetched;
    stats->Refresh(fetched);
    for (const double end = GameTime::Now() + LongestWait; !fetched.IsGiven() && GameTime::Now() < end;)
        co_await NextFrame();

    const auto& lookup = stats->StatsLookup();
    _isFilled = !lookup.empty();
    _noStatsNotification->SetActive(lookup.empty());
    for (size_t number = 0; const auto& [statistic, value] : lookup) {
        const SceneObject& original = number++ <= lookup.size() / 2 ? *_statItemLeft : *_statItemRight;
        Ref<SceneObject> item = SceneObject::Copy(original, original.Parent().Get());
        item->SetActive(true);
        const auto labels = item->GetComponentsInChildren<Label>();
        labels.at(0)->SetText(DisplayName(statistic));
        labels.at(1)->SetText(std::to_string(value));
    }
}
