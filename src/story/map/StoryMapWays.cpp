#include "story/map/StoryMapWays.h"

#include <cmath>
#include <numbers>

#include "engine/SceneObject.h"
#include "engine/draw/SpriteRenderer.h"

DESCRIBE(StoryMapWays, _step, _walkedColour, _futureColour);

// Collects the events from which ways lead to this one. For a required event that is not on the map, its own
// requirements count.
static void FindBeginnings(const std::vector<Ptr<ChapterEvent>>& events, const ChapterEvent& event,
                           std::vector<size_t>& found) {
    for (const ChapterEventOutcome& outcome : event.RequiredOutcomes) {
        for (size_t i = 0; i < events.size(); i++) {
            if (events[i].Get() == &event || events[i]->ResourceId.Id != outcome.ChapterEvent.resourceId)
                continue;
            if (events[i]->IsHiddenFromMap)
                FindBeginnings(events, *events[i], found);
            else
                found.push_back(i);
        }
    }
}

void StoryMapWays::Show(const StoryPlace& chapter, const std::vector<Vector2>& positions) {
    const auto& events = chapter.FindChapter()->ChapterEvents;
    _usedSteps = 0;
    for (size_t i = 0; i < events.size(); i++) {
        std::vector<size_t> beginnings;
        if (!events[i]->IsHiddenFromMap)
            FindBeginnings(events, *events[i], beginnings);
        for (size_t from : beginnings)
            Lay(positions[from], positions[i], chapter.UserEvent(*events[i]) ? _walkedColour : _futureColour);
    }
    for (size_t i = 0; i < _steps.size(); i++)
        _steps[i]->Object().SetActive(i < _usedSteps);
}

void StoryMapWays::Lay(Vector2 from, Vector2 to, const Colour& colour) {
    // Between two steps, and from the middle of an event to the first one.
    constexpr float StepLength = 0.36f, EventRadius = 1.65f, Bend = 0.1f;
    const Vector2 way = to - from;
    const float length = way.Length();
    const auto count = static_cast<int>((length - 2 * EventRadius) / StepLength);
    for (int i = 0; i <= count; i++) {
        const float share = (EventRadius + (static_cast<float>(i) + 0.5f) * StepLength) / length;
        if (share * length > length - EventRadius)
            break;
        // The way bends around the middle of the map, where things lie.
        const float aside = std::copysign(Bend, (from.y + to.y) * way.x) * std::sin(share * std::numbers::pi_v<float>);
        const Vector2 position = from + way * share + Vector2{-way.y, way.x} * aside;
        if (_usedSteps == _steps.size())
            _steps.push_back(SceneObject::Copy(_step->Object(), &Object())->GetComponent<SpriteRenderer>());
        SpriteRenderer& step = *_steps[_usedSteps++];
        step.Transform().SetLocalPosition({position.x, position.y, 0});
        step.SetColour(colour);
    }
}
