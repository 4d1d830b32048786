#pragma once

#include "config/ResourceIds.h"

// The story: a campaign holds acts, an act chapters, a chapter events, and each event leads to a match. Gated things
// are offered only when the player's earlier choices and completions match all their outcomes.

ENUM(DialogueModalType, int32_t, None, Intro, Ending);

// One condition on the player's progress: the event is complete, or a dialogue of it was answered in one way.
struct ChapterEventOutcome {
    DESCRIBED(ChapterEventOutcome)

    std::string DisplayName;
    UniqueResourceReference Act;
    UniqueResourceReference Chapter;
    UniqueResourceReference ChapterEvent;
    DialogueModalType ModalType = DialogueModalType::None;
    // From 0.
    int32_t ModalChoiceIndex = 0;
};

struct GatedScenario {
    DESCRIBED(GatedScenario)

    UniqueResourceReference Scenario;
    UniqueResourceReference MasterScenario;
    std::vector<ChapterEventOutcome> RequiredOutcomes;
    UniqueResourceReference TitleAwarded;
    UniqueResourceReference MasterTitleAwarded;
};

struct GatedCinematic {
    DESCRIBED(GatedCinematic)

    UniqueResourceReference Cinematic;
    UniqueResourceReference TitleAwarded;
    std::vector<ChapterEventOutcome> RequiredOutcomes;
};

struct GatedStoryDialogueOption : Record {
    DESCRIBED(GatedStoryDialogueOption, Record)

    LocalizedStringKey ButtonTextKey;
    LocalizedStringKey ButtonDescriptionKey;
    // Replaces the description in the mastery version, unless it is empty.
    LocalizedStringKey ButtonDescriptionKeyMaster;
    UniqueResourceReference CardChoice;
    int32_t GoldChoice = 0;
    std::vector<ChapterEventOutcome> RequiredOutcomes;
};

// One line of a dialogue. Options that are not authored are none.
struct StoryDialogueData : Record {
    DESCRIBED(StoryDialogueData, Record)

    std::string CoinImage;
    LocalizedStringKey DialogueTextKey;
    std::string DialogueAudio;
    uint32_t ContentPackIndex = 0;
    // The dialogue ends here with the answer chosen so far.
    bool EndConversationBranch = false;
    Ptr<GatedStoryDialogueOption> Option1;
    Ptr<GatedStoryDialogueOption> Option2;
    Ptr<GatedStoryDialogueOption> Option3;
};

// Without lines there is no dialogue.
struct StoryDialogueModal : Record {
    DESCRIBED(StoryDialogueModal, Record)

    LocalizedStringKey PopupTitleKey;
    std::vector<Ptr<StoryDialogueData>> DialogueDataEvents;
};

struct MapPosition {
    DESCRIBED(MapPosition)

    float x = 0;
    float y = 0;
};

struct ChapterEvent : Record {
    DESCRIBED(ChapterEvent, Record)

    UniqueResourceId ResourceId;
    bool Production = false;
    // The first that is open is the match to launch.
    std::vector<GatedScenario> GatedScenarios;
    MapPosition Position;
    Ptr<StoryDialogueModal> IntroModal = Make<StoryDialogueModal>();
    Ptr<StoryDialogueModal> EndingModal = Make<StoryDialogueModal>();
    std::string CoinImage;
    std::string RewardsBundleKey;
    std::string MasterRewardsBundleKey;
    int32_t NormalCardRewardUiCount = 0;
    int32_t MasterCardRewardUiCount = 0;
    std::string IntroFirstChoiceRewardsBundleKey;
    std::string IntroFirstChoiceMasterRewardsBundleKey;
    std::string IntroSecondChoiceRewardsBundleKey;
    std::string IntroSecondChoiceMasterRewardsBundleKey;
    bool IsHiddenFromMap = false;
    std::vector<ChapterEventOutcome> RequiredOutcomes;
    std::vector<ChapterEventOutcome> AltRequiredOutcomes;
};

struct Chapter : Record {
    DESCRIBED(Chapter, Record)

    UniqueResourceId ResourceId;
    bool Production = false;
    LocalizedStringKey DisplayNameLockedKey;
    LocalizedStringKey DisplayNameUnlockedKey;
    LocalizedStringKey DisplayNameCompletedKey;
    LocalizedStringKey DisplaySubTitleKey;
    LocalizedStringKey DisplayChapterNumber;
    LocalizedStringKey DisplayRulesDescriptionKey;
    std::vector<LocalizedStringKey> SkillsTaughtKeys;
    bool HasRewardCards = false;
    bool HasRewardGold = false;
    bool HasRewardGems = false;
    bool HasRewardDecks = false;
    bool HasRewardPacks = false;
    bool HasRewardEventTicket = false;
    std::string DisplayIcon;
    std::string MapImage;
    bool UseTreasureLockedIcon = false;
    std::string DisplayDescription;
    std::string NewAllyImage;
    LocalizedStringKey NewAllyLocKey;
    std::vector<GatedCinematic> GatedIntroCinematics;
    std::vector<GatedCinematic> GatedEndingCinematics;
    std::vector<GatedCinematic> PostRewardChoiceCinematics;
    Ptr<StoryDialogueModal> IntroModal = Make<StoryDialogueModal>();
    Ptr<StoryDialogueModal> EndingModal = Make<StoryDialogueModal>();
    std::vector<Ptr<ChapterEvent>> ChapterEvents;
    std::vector<ChapterEventOutcome> RequiredOutcomes;
    // Filled when content is prepared: the events whose completion completes the chapter.
    std::vector<UniqueResourceReference> ChapterEventsToComplete;
};

struct Act : Record {
    DESCRIBED(Act, Record)

    UniqueResourceId ResourceId;
    bool Production = false;
    LocalizedStringKey DisplayNameKey;
    LocalizedStringKey DisplayDescriptionOwnedKey;
    LocalizedStringKey DisplayDescriptionUnownedKey;
    std::string DisplayDescription;
    std::string DisplayIcon;
    std::vector<Ptr<Chapter>> Chapters;
};

struct Campaign : Record {
    DESCRIBED(Campaign, Record)

    UniqueResourceId ResourceId;
    // Released. Everything below follows when content is prepared.
    bool Production = false;
    LocalizedStringKey DisplayNameKey;
    LocalizedStringKey DisplayDescriptionKey;
    uint32_t ContentPackIndex = 0;
    std::string DisplayIcon;
    std::string DisplayBanner;
    // Played chapter by chapter instead of on a map.
    bool IsLinear = false;
    bool IsPuzzle = false;
    std::string EpisodeSelectSkin;
    std::vector<Ptr<Act>> Acts;
};
