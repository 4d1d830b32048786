/*
 * Keeps a list of running effects, so that a single-instance effect isn't started twice and others
 * can ask for a card that an effect holds. Dead entries are dropped only when an effect is added,
 * which is why the other methods test IsAlive themselves.
 */
#include "match/board/effects/MatchFxTracker.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "cards/effects/SequenceDataLookup.h"
#include "match/board/effects/VisualDirector.h"

// A single instance makes room as soon as it is complete, while its particles still fade.
bool MatchFxTracker::MatchFxEntry::IsAlive() const {
    return VisualsRef && VisualsRef->IsActiveAndEnabled() &&
           !(VisualsRef->OnlySingleInstance && VisualsRef->IsOwnTimelineComplete());
}

bool MatchFxTracker::AddTrackingReference(const std::string& definitionName, Ref<VisualDirector> director,
                                          bool singleInstance) {
    // Must come before the count, or a finished effect would still block the next one of its name.
    std::erase_if(_instances, [](const MatchFxEntry& entry) { return !entry.IsAlive(); });
    bool isPlaying = std::ranges::count(_instances, definitionName, &MatchFxEntry::DefinitionName) > 0;
    if (!director || (singleInstance && isPlaying))
        return false;
    _instances.push_back({definitionName, director});
    return true;
}

bool MatchFxTracker::RequestCardAnimationControl(CardNetUid card) {
    for (const MatchFxEntry& entry : _instances) {
        if (entry.IsAlive() && entry.VisualsRef->HasCardControl(card))
            return entry.VisualsRef->RequestAnimationControl(card);
    }
    return true;
}

bool MatchFxTracker::WaitingForVisuals() const {
    return std::ranges::any_of(_instances, &MatchFxEntry::IsAlive);
}

void MatchFxTracker::UpdateRepeatableFxInstances(RepeatableFxInstanceHandle& handle,
                                                 const Ptr<CardFxDefinition>& definition) {
    if (!handle.IsValid()) {
        if (definition && !definition->RepeatableNext.empty())
            handle.Definition = definition;
        return;
    }
    // Copied, because the handle moves on before the name is logged. Example: if A leads to B and
    // B to nothing, calls that begin with an empty handle and A give A, B, A.
    std::string next = handle.Definition->RepeatableNext;
    handle.Definition = next.empty() ? definition : SequenceDataLookup::FindFxDefinitionByName(next);
    if (!next.empty() && !handle.IsValid())
        Log::Error(Format("Repeatable fx definition not found. {0}", next));
}
