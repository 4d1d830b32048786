#include "social/profile/ProfileExtraGeneralStats.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Stats.h"
#include "social/profile/StatJar.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(ProfileExtraGeneralStats, _statItemLeft, _statItemRight, _noStatsNotification);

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
    if (_items.empty())
        ServicesManager::Instance()->Stats->Refresh();
    // In time for this frame's picture.
    EachFrame();
}

void ProfileExtraGeneralStats::EachFrame() {
    const Stats& stats = *ServicesManager::Instance()->Stats;
    // After a restart nothing is known at first.
    if (stats.IsReady() && std::exchange(_shownDataId, stats.DataId()) != stats.DataId())
        UpdateUi();
}

void ProfileExtraGeneralStats::UpdateUi() {
    for (const Ref<SceneObject>& item : std::exchange(_items, {}))
        SceneObject::Destroy(item.Get());
    const auto& lookup = ServicesManager::Instance()->Stats->StatsLookup();
    _noStatsNotification->SetActive(lookup.empty());
    int32_t most = 0;
    for (const auto& [statistic, value] : lookup)
        most = std::max(most, value);
    for (size_t number = 0; const auto& [statistic, value] : lookup) {
        // The left column is the longer one: of ten it has six.
        const SceneObject& original = number <= lookup.size() / 2 ? *_statItemLeft : *_statItemRight;
        Ref<SceneObject> item = SceneObject::Copy(original, original.Parent().Get());
        _items.push_back(item);
        item->SetActive(true);
        const auto labels = item->GetComponentsInChildren<Label>(Inactive::Include);
        const std::string name = DisplayName(statistic);
        labels.at(0)->SetText(name);
        labels.at(1)->SetText(std::to_string(value));
        if (Ref<StatJar> jar = item->GetComponent<StatJar>()) {
            // Jars stand close together, so a long name takes two lines.
            labels.at(0)->SetText(Text::Replace(name, ": ", ":\n"));
            jar->Show(statistic, value, most, static_cast<int>(number));
        }
        number++;
    }
}
