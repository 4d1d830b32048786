/*
 * Passes over a loaded configuration that renew ids and hashes, give out export codes, spread the
 * release state, find the events that end a chapter and remove what is unreleased. RefreshEveryId
 * and FindVisualEffects reach nested objects through the field descriptions, by way of VisitObject
 * and VisitObjects, which call each other; the other passes loop over the lists they know. All but
 * FindVisualEffects change the configuration in place. Renew the ids before
 * PopulateCampaignChapterEventsToComplete, because it compares ids and stores copies of them.
 */
#include "config/authoring/ContentPreparation.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "config/cards/ExportCode.h"

namespace {

// Renews the id of a record even when its name is empty, unlike RefreshEveryId. The list must not
// hold null pointers.
template <class T>
void RefreshIds(const std::vector<Ptr<T>>& records) {
    for (const Ptr<T>& record : records)
        record->ResourceId.RefreshId();
}

using Visitor = FunctionRef<void(const ClassInfo& info, void* object)>;

void VisitObject(const ClassInfo& info, void* object, Visitor visit);

// Descends by the kind of the field. A record inside the object is visited with its declared
// class, but one behind a pointer with the class it really has, so that the fields of derived
// classes are reached too. Null pointers and plain values end the descent.
void VisitObjects(const FieldType& type, void* value, Visitor visit) {
    switch (type.Kind) {
        case FieldKind::Record:
            return VisitObject(type.Class(), value, visit);
        case FieldKind::Pointer:
            if (Record* record = type.Pointer->Get(value))
                VisitObject(record->GetClass(), record, visit);
            return;
        case FieldKind::List:
            // List elements lie side by side, so with elements of 24 bytes the third one starts 48
            // bytes into the data.
            for (size_t i = 0; i < type.List->Size(value); i++)
                VisitObjects(*type.Element, static_cast<char*>(type.List->Data(value)) + i * type.Element->Size, visit);
            return;
        case FieldKind::Map:
            // Only the values are visited, never the keys. ForEach hands the values out as const,
            // and the cast lets the visitor change them where they are.
            return type.Map->ForEach(value, [&](const void*, const void* entry) {
                VisitObjects(*type.Element, const_cast<void*>(entry), visit);
            });
        default:
            return;
    }
}

// The visitor sees an object before anything inside it. Nothing remembers what was visited: an
// object behind two pointers is visited twice, so a visitor must bear repetition, and pointers
// must not form a circle.
void VisitObject(const ClassInfo& info, void* object, Visitor visit) {
    visit(info, object);
    for (const Field& field : info.Fields())
        VisitObjects(*field.Type, field.In(object), visit);
}

// Gives null for an object of another class, so that a visitor can try one class after the other.
// The cast from void* does not move the address, so T has to lie at the very start of the object.
template <class T>
T* As(const ClassInfo& info, void* object) {
    return info.Is(T::StaticClass()) ? static_cast<T*>(object) : nullptr;
}

// An effect is found by its own name, unless several keys shall lead to it.
template <class T>
const std::string& NameOfVisual(const T& action) {
    return action.NameForHashing.empty() ? action.CardFxDefinition : action.NameForHashing;
}

// Accepts null, so the result of As can be passed on directly. An action without any name gets the
// invalid hash, not the hash of an empty text.
template <class T>
void RefreshVisual(T* action) {
    if (!action)
        return;
    const std::string& name = NameOfVisual(*action);
    action->HashId = name.empty() ? CardFxRelationData::InvalidAssetHash_ : MurmurHash3::Hash(name);
}

// Hashes the same name as RefreshVisual, or the HashId of an action would not lead to its effect.
// An action with the definition "Fire" and the hashing name "BigFire" adds the hash of "BigFire"
// as the key and "Fire" as the value. Without a definition there is nothing to lead to, and
// nothing is added.
template <class T>
void AddVisual(const T* action, OrderedMap<int32_t, std::string>& effects) {
    if (action && !action->CardFxDefinition.empty())
        effects[MurmurHash3::Hash(NameOfVisual(*action))] = action->CardFxDefinition;
}

template <class T>
void RemoveUnreleased(std::vector<Ptr<T>>& records) {
    std::erase_if(records, [](const Ptr<T>& record) { return !record->Production; });
}

// Finds the events whose completion completes a chapter.
class FinalEvents {
public:
    FinalEvents(const Act& act, const Chapter& chapter) : _act(act), _chapter(chapter) {}

    // Keeps the order in which the next chapter asks, names each event once, and leaves out
    // outcomes of other chapters and ids that this chapter does not have.
    std::vector<UniqueResourceReference> AskedForBy(const Chapter& next) const {
        std::vector<UniqueResourceReference> events;
        for (const ChapterEventOutcome& outcome : next.RequiredOutcomes) {
            bool isNew = std::ranges::find(events, outcome.ChapterEvent) == events.end();
            if (isNew && IsOfThisChapter(outcome) && FindById(_chapter.ChapterEvents, outcome.ChapterEvent.resourceId))
                events.push_back(outcome.ChapterEvent);
        }
        return events;
    }

    // Collects the events that others in the chapter require, as a main or an alternative
    // condition, and returns the rest. If events 2 and 3 both require event 1, the result is 2 and
    // 3.
    std::vector<UniqueResourceReference> WithoutSuccessor() const {
        std::set<int32_t> builtUpon;
        auto collect = [&](const std::vector<ChapterEventOutcome>& outcomes) {
            for (const ChapterEventOutcome& outcome : outcomes) {
                if (IsOfThisChapter(outcome))
                    builtUpon.insert(outcome.ChapterEvent.resourceId);
            }
        };
        for (const Ptr<ChapterEvent>& event : _chapter.ChapterEvents) {
            collect(event->RequiredOutcomes);
            collect(event->AltRequiredOutcomes);
        }

        std::vector<UniqueResourceReference> events;
        for (const Ptr<ChapterEvent>& event : _chapter.ChapterEvents) {
            // An id that stands here twice counts once.
            if (builtUpon.insert(event->ResourceId.Id).second)
                events.push_back({event->ResourceId.Id});
        }
        return events;
    }

private:
    bool IsOfThisChapter(const ChapterEventOutcome& outcome) const {
        return outcome.Act.resourceId == _act.ResourceId.Id && outcome.Chapter.resourceId == _chapter.ResourceId.Id;
    }

    // Both must outlive this object, which keeps only references.
    const Act& _act;
    const Chapter& _chapter;
};

// Behind the last chapter of an act comes the first one of the following act: with two chapters in
// act 0, chapter 1 leads to chapter 0 of act 1. Only the act directly after is looked at.
const Chapter* FindNextChapter(const Campaign& campaign, size_t act, size_t chapter) {
    if (chapter + 1 < campaign.Acts[act]->Chapters.size())
        return campaign.Acts[act]->Chapters[chapter + 1].Get();
    if (act + 1 < campaign.Acts.size() && !campaign.Acts[act + 1]->Chapters.empty())
        return campaign.Acts[act + 1]->Chapters.front().Get();
    return nullptr;
}

void WarnOfSeveralEvents(const Campaign& campaign, const Chapter& chapter) {
    Log::Warning("PopulateCampaignChapterEventsToComplete() campaign:" + campaign.ResourceId.UniqueName + ", " +
                 (campaign.IsPuzzle ? "isPuzzle" : "isLastChapter") + ":" + chapter.ResourceId.UniqueName +
                 ", found multiple potential ChapterEvents to complete. Is this correct?");
    for (const UniqueResourceReference& event : chapter.ChapterEventsToComplete)
        Log::Warning("   chapterEventToComplete:" + std::to_string(event.resourceId));
}

}  // namespace

void ContentPreparation::RefreshScenarioLookupHashes(GameConfiguration& config) {
    RefreshIds(config.Scenarios);
}

void ContentPreparation::RefreshDoinkerLookupHashes(GameConfiguration& config) {
    RefreshIds(config.Doinkers);
}

void ContentPreparation::RefreshAiOpponentLookupHashes(GameConfiguration& config) {
    RefreshIds(config.AiOpponents);
}

void ContentPreparation::RefreshCampaignLookupHashes(GameConfiguration& config) {
    RefreshIds(config.Campaigns);
    for (const Ptr<Campaign>& campaign : config.Campaigns) {
        RefreshIds(campaign->Acts);
        for (const Ptr<Act>& act : campaign->Acts) {
            RefreshIds(act->Chapters);
            for (const Ptr<Chapter>& chapter : act->Chapters)
                RefreshIds(chapter->ChapterEvents);
        }
    }
}

void ContentPreparation::RefreshEveryId(const FieldType& type, void* value) {
    VisitObjects(type, value, [](const ClassInfo& info, void* object) {
        if (auto* id = As<UniqueResourceId>(info, object); id && !id->UniqueName.empty())
            id->RefreshId();
        // The three kinds of hash treat a missing name differently: this one is always taken anew,
        // that of a CardFxRelationData stays as it was, and an action's becomes invalid.
        if (auto* deck = As<InfoBase>(info, object))
            deck->TypeNameHash = MurmurHash3::Hash(deck->TypeName);
        if (auto* relation = As<CardFxRelationData>(info, object); relation && !relation->CardFxDefinition.empty())
            relation->AssetHash = MurmurHash3::Hash(relation->CardFxDefinition);
        RefreshVisual(As<CardEffectAction>(info, object));
        RefreshVisual(As<PlayerEffectAction>(info, object));
    });
}

OrderedMap<int32_t, std::string> ContentPreparation::FindVisualEffects(const GameConfiguration& config) {
    OrderedMap<int32_t, std::string> effects;
    // The definitions enter under their own names first; the actions then add their keys, and a
    // later entry replaces an earlier one with the same key.
    for (const Ptr<CardFxDefinition>& definition : config.CardFxDefinitions)
        effects[MurmurHash3::Hash(definition->Name)] = definition->Name;
    // The const_cast only serves the visitor's signature, as AddVisual just reads.
    VisitObject(config.GetClass(), const_cast<GameConfiguration*>(&config), [&](const ClassInfo& info, void* object) {
        AddVisual(As<CardEffectAction>(info, object), effects);
        AddVisual(As<PlayerEffectAction>(info, object), effects);
    });
    return effects;
}

void ContentPreparation::GiveExportCodes(GameConfiguration& config) {
    std::set<std::string> taken = {""};
    std::vector<Ptr<Card>> newCards;
    // All present codes are gathered before any new one is given, or a new code could equal that
    // of a card further on.
    for (const Ptr<CardSet>& set : config.CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // Authors make cards by copying others, codes included. The first card of a code keeps it.
            const bool isNew = !taken.insert(card->ExportCode).second;
            // A card that players never see in their collection keeps what it has, even a code
            // that another card has too.
            if (isNew && (card->AlwaysVisibleInCollection() || card->VisibleInCollectionWhenOwned()))
                newCards.push_back(card);
        }
    }
    int32_t index = 0;
    for (const Ptr<Card>& card : newCards) {
        // The index runs on from card to card, so no number is tried twice. If the codes of 0 and
        // 1 are taken, the first new card gets that of 2 and the next one starts at 3. An empty
        // code ends the search as well.
        do
            card->ExportCode = ExportCodeOf(index++);
        while (!card->ExportCode.empty() && !taken.insert(card->ExportCode).second);
    }
}

// Overwrites the flags below in both directions, so whatever an act, chapter or event had of its
// own is lost.
void ContentPreparation::UpdateCampaignProductionChildren(GameConfiguration& config) {
    for (const Ptr<Campaign>& campaign : config.Campaigns) {
        for (const Ptr<Act>& act : campaign->Acts) {
            act->Production = campaign->Production;
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                chapter->Production = campaign->Production;
                for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents)
                    event->Production = campaign->Production;
            }
        }
    }
}

void ContentPreparation::PopulateCampaignChapterEventsToComplete(GameConfiguration& config) {
    for (const Ptr<Campaign>& campaign : config.Campaigns) {
        for (size_t a = 0; a < campaign->Acts.size(); a++) {
            const Act& act = *campaign->Acts[a];
            for (size_t c = 0; c < act.Chapters.size(); c++) {
                Chapter& chapter = *act.Chapters[c];
                // The chapters of a puzzle do not lead to one another, so each is treated like a
                // last one.
                const Chapter* next = campaign->IsPuzzle ? nullptr : FindNextChapter(*campaign, a, c);
                FinalEvents events(act, chapter);
                // When a next chapter exists but asks for nothing from this one, the list stays
                // empty; there is no falling back on the events without a successor.
                chapter.ChapterEventsToComplete = next ? events.AskedForBy(*next) : events.WithoutSuccessor();
                // This only warns. All the events found stay in the list.
                if (!next && chapter.ChapterEventsToComplete.size() > 1)
                    WarnOfSeveralEvents(*campaign, chapter);
            }
        }
    }
}

void ContentPreparation::GenerateProductionConfiguration(GameConfiguration& config) {
    for (const Ptr<CardSet>& set : config.CardCollection)
        RemoveUnreleased(set->Cards);
    // Has to follow the removal of cards, because a set may become empty only through it.
    std::erase_if(config.CardCollection, [](const Ptr<CardSet>& set) { return set->Cards.empty(); });
    RemoveUnreleased(config.Quests);
    // Only the campaign's own flag decides here; the flags of its acts, chapters and events are
    // not looked at.
    RemoveUnreleased(config.Campaigns);
    RemoveUnreleased(config.MatchDialogues);
    std::erase_if(config.ContentPackData,
                  [](const ContentPack& pack) { return pack.state != ContentPack::State::Production; });
    // Comes last, so that the index is made from the cards that remain.
    config.IndexCards();
}
