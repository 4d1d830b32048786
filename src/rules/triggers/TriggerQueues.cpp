/*
 * Orders waiting effects: first by SortOrder, then area effects after the others, then by owner.
 */
#include "rules/triggers/TriggerQueues.h"

#include "config/effects/TriggeredEffect.h"
#include "rules/state/ServerCard.h"

int32_t TriggerContext::SortComparison(const TriggerContext& lhs, const TriggerContext& rhs) {
    const ::TriggeredEffect& left = *lhs.TriggeredEffect;
    const ::TriggeredEffect& right = *rhs.TriggeredEffect;
    if (left.SortOrder != right.SortOrder)
        return left.SortOrder < right.SortOrder ? -1 : 1;
    if (left.AreaEffect != right.AreaEffect)
        return left.AreaEffect ? 1 : -1;
    // Two effects without an owner also count as having the same one, so the owner is dereferenced
    // below only when both exist.
    if (lhs.EffectOwner == rhs.EffectOwner) {
        bool haveIndices = lhs.EffectIndex >= 0 && rhs.EffectIndex >= 0 && lhs.EffectIndex != rhs.EffectIndex;
        // Indices 0 and 2 give -2, so the first runs earlier. If one index is -1 or both are
        // equal, the queue counters decide instead.
        return haveIndices ? lhs.EffectIndex - rhs.EffectIndex : lhs.QueueAddCounter - rhs.QueueAddCounter;
    }
    if (lhs.EffectOwner && rhs.EffectOwner)
        return lhs.EffectOwner->DetermineSortOrder(*rhs.EffectOwner);
    return lhs.EffectOwner ? -1 : 1;
}
