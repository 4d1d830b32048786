#pragma once

#include <string>
#include <vector>

#include "config/looks/CardFxDefinition.h"
#include "config/match/MatchIds.h"
#include "engine/Ref.h"

class VisualDirector;

// The effects that are alive on a board.
class MatchFxTracker : public Record {
public:
    // Where a chain of `RepeatableNext` stands while one action plays an effect on card after card.
    struct RepeatableFxInstanceHandle : Record {
        Ptr<CardFxDefinition> Definition;

        bool IsValid() const { return Definition != nullptr; }
        void Clear() { Definition = nullptr; }
    };

    // False when the effect must not play.
    bool AddTrackingReference(const std::string& definitionName, Ref<VisualDirector> director, bool singleInstance);
    // An effect that holds the card lets it go as soon as it is complete. True when the card is free.
    bool RequestCardAnimationControl(CardNetUid card);
    bool WaitingForVisuals() const;

    // One step along the chain, which begins with `definition`, and begins again after its end.
    static void UpdateRepeatableFxInstances(RepeatableFxInstanceHandle& handle,
                                            const Ptr<CardFxDefinition>& definition);

private:
    struct MatchFxEntry {
        std::string DefinitionName;
        Ref<VisualDirector> VisualsRef;

        bool IsAlive() const;
    };

    std::vector<MatchFxEntry> _instances;
};
