#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestWin.h"

class QuestEntry;

// The quests that the player is on. An entry that is pressed or pointed at for a while is shown larger.
class QuestList : public Component {
    DESCRIBED(QuestList, Component)

public:
    using QuestDisplayMode = QuestWin::QuestDisplayMode;
    NESTED_ENUM(QuestFilterType, int32_t, All, OnlyNPEQuests, OnlyNonNPEQuests);
    NESTED_ENUM(ExpandedQuestInputSourceType, int32_t, None, Click, PointerEnter, GamepadFocus);

    Event<> OnQuestSkipped;
    Event<QuestEntry&> OnQuestClicked;
    Event<> OnGamepadCancel;
    Event<> OnGamepadSubmit;

    // Completed quests are shown, and shall stay until the player goes on.
    bool IsWaitingForInput = false;

    static bool IsListed(const QuestDescription& quest, QuestDisplayMode mode,
                         QuestFilterType filter = QuestFilterType::All);

    // The list must be active.
    void UpdateUi(const std::vector<Ptr<QuestDescription>>& quests, QuestDisplayMode questDisplayMode,
                  QuestFilterType questFilterType = QuestFilterType::All);
    const std::vector<Ref<QuestEntry>>& GetVisibleQuestEntries() const { return _visibleQuestEntries; }
    // Marks a quest as new for the next update.
    void AddNewQuestHash(int32_t questHash) { _newQuestHashes.push_back(questHash); }

    void SetAllowQuestSkip(bool allows) { _allowQuestSkip = allows; }
    void SetShowNewQuestsExpanded(bool expands) { _showNewQuestsExpanded = expands; }
    void SetAllowQuestClickCallback(bool allows) { _allowQuestClickCallback = allows; }
    void ToggleContainerTopPadding(bool usePadding);

    // What a click does when nobody takes `OnQuestClicked`.
    void ProcessQuestEntryClick(QuestEntry& questEntry);
    // True while the tap that closes the larger entry lasts, which does nothing else.
    bool IsProcessingClickAnywhere() const { return _isProcessingClickAnywhere; }
    // What has opened the larger entry.
    ExpandedQuestInputSourceType ExpandedSourceType() const { return _expandedSourceType; }

private:
    using Source = ExpandedQuestInputSourceType;

    void Created() override;
    void Disabled() override;

    Ref<QuestEntry> TakeEntry(bool isExpanded, bool takesPointer);
    Ref<QuestEntry> MakeEntry(bool isExpanded);
    void ListenTo(QuestEntry& entry);
    void CloseGapOfProgress();
    void UpdateScale(QuestDisplayMode mode);

    void TryExpandQuestEntry(QuestEntry& entry, Source source);
    Routine ExpandAfterHovering(Ref<QuestEntry> entry);
    Routine WatchForClosingClick();
    void ExpandQuestEntry(QuestEntry& entry);
    Vector3 PlaceExpandedEntry(const QuestEntry& entry);
    void HideExpandedEntry();
    void StopExpandedActions();
    void CloseExpandedEntry();

    Asset<ObjectTemplate> _questEntryTemplate;
    Asset<ObjectTemplate> _questEntryExpandedTemplate;
    Ref<SceneObject> _questEntryContainer;
    // May be missing.
    Ref<SceneObject> _noQuestsNotice;
    float _mobileScaleCompleteMode = 1.8f;
    float _mobileScaleNewMode = 2;
    float _mobileScaleExpanded = 1.8f;
    // A list that would be higher on the screen is shown smaller; 0 = any height.
    float _greatestHeight = 0;
    bool _allowQuestSkip = false;
    bool _showNewQuestsExpanded = false;
    bool _allowQuestClickCallback = true;
    float _expandHoverDelay = 0.75f;
    float _delayBetweenNewQuestAnimations = 0.5f;

    std::vector<Ref<QuestEntry>> _questEntryPool;
    std::vector<Ref<QuestEntry>> _expandedQuestEntryPool;
    std::vector<Ref<QuestEntry>> _visibleQuestEntries;
    int _questEntrySiblingIndexStart = 0;
    std::vector<int32_t> _newQuestHashes;

    Ref<QuestEntry> _expandedQuestEntry;
    Ptr<QuestDescription> _expandedQuestDescription;
    Source _expandedSourceType = Source::None;
    // The delay of a hover, or the watch for the closing click.
    RoutineHandle _expandedAction;
    bool _isProcessingClickAnywhere = false;
};
