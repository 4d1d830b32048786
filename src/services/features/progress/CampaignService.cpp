/*
 * Answers what a player has reached, seen and may play next by looking up the ids of content in
 * the progress list. Questions of progress go down from campaign to act, chapter and event, and a
 * missing record at one level ends the search. Gates build on that: a film or scenario opens when
 * its required outcomes are found in the event records, and the first open one in content order
 * wins. Reports of what the player did go to the Campaign service, whose next fetch changes the
 * later answers.
 */
#include "services/features/progress/CampaignService.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/StoryPlace.h"

namespace {

// The id for "nothing found", both in EventPlace and in what the searches below return.
constexpr int32_t None = UniqueResourceId::InvalidResourceId_;

// --- Content ---

const std::vector<Ptr<Campaign>>& Campaigns() {
    // An empty list that lives on, so that a reference can be returned before there is a
    // configuration. Loops over it do nothing and searches find nothing.
    static const std::vector<Ptr<Campaign>> none;
    const Ptr<GameConfiguration>& config = GameManager::Instance().Config;
    return config ? config->Campaigns : none;
}

struct EventPlace {
    UniqueResourceId Campaign;
    int32_t ActId = None;
    int32_t ChapterId = None;
};

// Walks all content until a chapter holds the event, so the first place wins if an event is listed
// twice. The three ids are filled together or not at all.
EventPlace FindEvent(int32_t chapterEventId) {
    for (const Ptr<Campaign>& campaign : Campaigns()) {
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                if (FindById(chapter->ChapterEvents, chapterEventId))
                    return {campaign->ResourceId, act->ResourceId.Id, chapter->ResourceId.Id};
            }
        }
    }
    return {};
}

// The reference points into the chapter, so callers hold on to the chapter while they walk the
// films. A modal type of None gives an empty list.
const std::vector<GatedCinematic>& FilmsOf(const Chapter& chapter, DialogueModalType modalType) {
    static const std::vector<GatedCinematic> none;
    switch (modalType) {
        case DialogueModalType::Intro:
            return chapter.GatedIntroCinematics;
        case DialogueModalType::Ending:
            return chapter.GatedEndingCinematics;
        case DialogueModalType::None:
            break;
    }
    return none;
}

// --- Progress ---

const UserCampaigns& UserData() {
    // Stands in while the services or the Campaign service don't exist, so that questions of
    // progress get "not reached" as their answer.
    static const UserCampaigns none;
    Ref<ServicesManager> root = ServicesManager::Instance();
    return root && root->Campaign ? root->Campaign->CampaignDatas() : none;
}

// Stored answers count from 1, those of content from 0.
int32_t IndexOfChoice(const IUserChapterEventData& event, DialogueModalType modalType) {
    // None becomes -1, First 0 and Third 2. Any type but Ending reads the intro answer, so callers
    // sort out DialogueModalType::None before they come here.
    return static_cast<int32_t>(modalType == DialogueModalType::Ending ? event.endingChoice : event.introChoice) - 1;
}

// --- Gates ---

bool AreOutcomeRequirementsFulfilled(const ChapterEventOutcome& outcome, bool isMastery,
                                     const IUserCampaignData* campaign) {
    // The campaign id is left out because FindUserEvent searches only in the record it is given.
    // The outcome is looked for in the same version of the act as asked about: an answer given in
    // the normal act doesn't open a gate in mastery.
    const StoryPlace place{
        .ActId = outcome.Act.resourceId, .ChapterId = outcome.Chapter.resourceId, .IsMastery = isMastery};
    const IUserChapterEventData* event =
        CampaignService::FindUserEvent(campaign, place, outcome.ChapterEvent.resourceId);
    if (!event)
        return false;
    // An outcome without a modal asks for no answer, only that the event is complete.
    if (outcome.ModalType == DialogueModalType::None)
        return event->isComplete;
    int32_t choice = IndexOfChoice(*event, outcome.ModalType);
    // An unanswered modal has index -1. Without the first test it would match an outcome whose
    // ModalChoiceIndex is -1 too.
    return choice >= 0 && choice == outcome.ModalChoiceIndex;
}

// Compares the place as well as the answer. The pending test in AreAllOutcomeRequirementsFulfilled
// is looser: it matches event and modal type first, and then judges the answer.
bool IsSameOutcome(const ChapterEventOutcome& a, const ChapterEventOutcome& b) {
    return a.Act == b.Act && a.Chapter == b.Chapter && a.ChapterEvent == b.ChapterEvent && a.ModalType == b.ModalType &&
           a.ModalChoiceIndex == b.ModalChoiceIndex;
}

}  // namespace

// --- Content ---

Ptr<Campaign> CampaignService::FindCampaign(int32_t campaignId) {
    return FindById(Campaigns(), campaignId);
}

UniqueResourceId CampaignService::GetCampaignId(int32_t chapterEventId) {
    return FindEvent(chapterEventId).Campaign;
}

MatchCampaignDesc CampaignService::GetMatchCampaignDesc(int32_t chapterEventId, bool isMastery) {
    EventPlace place = FindEvent(chapterEventId);
    // One id is enough to test, as FindEvent never fills just some of them.
    if (place.ChapterId == None)
        return {};
    return {place.Campaign.Id, place.ActId, place.ChapterId, chapterEventId, isMastery};
}

void CampaignService::GetCampaignNameInfo(const StoryPlace& place, std::string& campaignName, std::string& actName,
                                          std::string& chapterName) {
    if (Ptr<Campaign> campaign = place.FindCampaign())
        campaignName = campaign->ResourceId.UniqueName;
    if (Ptr<Act> act = place.FindAct())
        actName = act->ResourceId.UniqueName;
    if (Ptr<Chapter> chapter = place.FindChapter())
        chapterName = chapter->ResourceId.UniqueName;
}

bool CampaignService::DoesChapterHaveIntroModal(const StoryPlace& place) {
    Ptr<Chapter> chapter = place.FindChapter();
    if (!chapter) {
        Log::Error("Invalid data");
        return false;
    }
    // A modal without dialogue events counts as no modal. Unlike an unknown chapter, that is a
    // normal case and isn't logged.
    return chapter->IntroModal && !chapter->IntroModal->DialogueDataEvents.empty();
}

// --- Progress ---

Ptr<IUserCampaignData> CampaignService::GetUserCampaignData(int32_t campaignId) {
    return Lists::Find(UserData(), campaignId, &IUserCampaignData::campaignId);
}

// An act can have two records with the same id, one normal and one mastery, so the search has to
// compare both fields. With the id alone, the first record in the list would answer for both
// versions.
const IUserActData* CampaignService::FindUserAct(const IUserCampaignData* campaign, int32_t actId, bool isMastery) {
    if (!campaign)
        return nullptr;
    for (const IUserActData& act : campaign->actData) {
        if (act.actId == actId && act.isMastery == isMastery)
            return &act;
    }
    return nullptr;
}

// Uses only the act, chapter and mastery of the place. Its CampaignId isn't compared with the
// record, so the caller has to pass the campaign that the place belongs to.
const IUserChapterData* CampaignService::FindUserChapter(const IUserCampaignData* campaign, const StoryPlace& place) {
    const IUserActData* act = FindUserAct(campaign, place.ActId, place.IsMastery);
    return act ? Lists::Find(act->chapterData, place.ChapterId, &IUserChapterData::chapterId) : nullptr;
}

// The event is searched for only inside its chapter's record. A null campaign, act or chapter
// comes out as a null event, so callers need a single test.
const IUserChapterEventData* CampaignService::FindUserEvent(const IUserCampaignData* campaign, const StoryPlace& place,
                                                            int32_t chapterEventId) {
    const IUserChapterData* chapter = FindUserChapter(campaign, place);
    return chapter ? Lists::Find(chapter->chapterEventData, chapterEventId, &IUserChapterEventData::chapterEventId)
                   : nullptr;
}

bool CampaignService::IsChapterComplete(const StoryPlace& place) {
    return IsChapterComplete(place, UserData());
}

bool CampaignService::IsChapterComplete(const StoryPlace& place, const UserCampaigns& userData) {
    Ptr<Chapter> chapter = place.FindChapter();
    return chapter && IsChapterComplete(*chapter, place, userData);
}

// Decides by the events that content asks for, not by the record's own `isComplete`. If content
// needs events 4 and 5 and the player has completed 4 but has no record of 5, the chapter isn't
// complete. The chapter passed in sets the chapter id, whatever the place says.
bool CampaignService::IsChapterComplete(const Chapter& chapter, const StoryPlace& place,
                                        const UserCampaigns& userData) {
    Ptr<IUserCampaignData> campaign = Lists::Find(userData, place.CampaignId, &IUserCampaignData::campaignId);
    const IUserChapterData* reached = FindUserChapter(campaign.Get(), place.At(place.ActId, chapter.ResourceId.Id));
    // The record is tested first because all_of is true for an empty list: a chapter that needs no
    // events is complete once it is unlocked, not before.
    return reached && std::ranges::all_of(chapter.ChapterEventsToComplete, [&](const UniqueResourceReference& needed) {
               const auto* event =
                   Lists::Find(reached->chapterEventData, needed.resourceId, &IUserChapterEventData::chapterEventId);
               return event && event->isComplete;
           });
}

bool CampaignService::IsCampaignComplete(int32_t campaignId, bool isMastery) {
    Ptr<Campaign> campaign = FindCampaign(campaignId);
    // Calling back() on an empty list is undefined, so these tests must come first. A campaign
    // without acts, or with no chapters in its last act, never counts as complete.
    if (!campaign || campaign->Acts.empty() || campaign->Acts.back()->Chapters.empty())
        return false;
    const Act& act = *campaign->Acts.back();
    return IsChapterComplete({campaignId, act.ResourceId.Id, act.Chapters.back()->ResourceId.Id, isMastery});
}

bool CampaignService::IsActMasterDifficultyUnlocked(int32_t campaignId, int32_t actId) {
    const IUserActData* act = FindUserAct(GetUserCampaignData(campaignId).Get(), actId, true);
    // A mastery record alone isn't enough here: it must hold at least one chapter.
    return act && !act->chapterData.empty();
}

bool CampaignService::IsUserAllowedToPlayMasteryAct(int32_t campaignId, int32_t actId) {
    Ptr<IUserCampaignData> campaign = GetUserCampaignData(campaignId);
    const IUserActData* normal = FindUserAct(campaign.Get(), actId, false);
    Ptr<Act> act = StoryPlace{campaignId, actId}.FindAct();
    // Here the mastery record may still be empty, but the normal act must be finished. With 5
    // chapters in content and 4 in the record the answer is no at once; the loop below would come
    // to the same, since a chapter without a record is never complete.
    if (!FindUserAct(campaign.Get(), actId, true) || !normal || !act ||
        normal->chapterData.size() < act->Chapters.size())
        return false;
    return std::ranges::all_of(act->Chapters, [&](const Ptr<Chapter>& chapter) {
        return IsChapterComplete({campaignId, actId, chapter->ResourceId.Id});
    });
}

// Follows the order of content and stops at the first act without unlocked chapters, so an act
// behind a gap doesn't count. With acts 1, 2 and 3 in content and progress in 1 and 3, the answer
// is act 1.
StoryPlace CampaignService::GetHighestUnlockedActAndChapterId(const Campaign& campaignContent,
                                                              const IUserCampaignData& userCampaignData,
                                                              bool isMastery) {
    StoryPlace highest{campaignContent.ResourceId.Id, None, None, isMastery};
    for (const Ptr<Act>& act : campaignContent.Acts) {
        const IUserActData* reached = FindUserAct(&userCampaignData, act->ResourceId.Id, isMastery);
        if (!reached || reached->chapterData.empty())
            break;
        highest.ActId = act->ResourceId.Id;
    }
    // GetHighestUnlockedChapterId logs an error for an act that isn't unlocked, and a player who
    // has unlocked nothing is no error. The chapter can still be None beside a valid act, when the
    // act's first chapter has no record.
    if (highest.ActId != None)
        highest.ChapterId = GetHighestUnlockedChapterId(campaignContent, userCampaignData, highest.ActId, isMastery);
    return highest;
}

int32_t CampaignService::GetHighestUnlockedChapterId(const Campaign& campaignContent,
                                                     const IUserCampaignData& userCampaignData, int32_t actId,
                                                     bool isMastery) {
    // Callers pass an act that is unlocked and content and progress of the same campaign. An act
    // missing on either side is therefore logged instead of passed over in silence.
    const IUserActData* reached = FindUserAct(&userCampaignData, actId, isMastery);
    if (!reached || reached->chapterData.empty()) {
        Log::Error("GetHighestUnlockedChapterId(), invalid act id. campaignId:" +
                   std::to_string(userCampaignData.campaignId) + ", actId:" + std::to_string(actId));
        return None;
    }
    Ptr<Act> act = FindById(campaignContent.Acts, actId);
    if (!act) {
        Log::Error("GetHighestUnlockedChapterId(), failed to find act content given campaignId:" +
                   std::to_string(campaignContent.ResourceId.Id) + ", actId:" + std::to_string(actId));
        return None;
    }
    int32_t highest = None;
    // Stops at the first gap, like the search for acts: with chapters 10, 11 and 12 in content and
    // records of 10 and 12, the result is 10.
    for (const Ptr<Chapter>& chapter : act->Chapters) {
        if (!Lists::Find(reached->chapterData, chapter->ResourceId.Id, &IUserChapterData::chapterId))
            break;
        highest = chapter->ResourceId.Id;
    }
    return highest;
}

bool CampaignService::HasChapterIntroBeenShown(const StoryPlace& place) {
    const IUserChapterData* chapter = place.UserChapter();
    return chapter && chapter->hasIntroBeenShown;
}

bool CampaignService::HasAnyChapterEndingBeenShown(const StoryPlace& place) {
    const IUserChapterData* chapter = place.UserChapter();
    return chapter && chapter->hasEndingBeenShown;
}

// Needs both the flag of the chapter and the film among those seen. A film that isn't one of the
// chapter's ending films never counts, as GetSeenChapterCinematics leaves it out.
bool CampaignService::HasChapterEndingBeenShown(const StoryPlace& place, int32_t cinematicId) {
    return HasAnyChapterEndingBeenShown(place) &&
           Lists::Contains(GetSeenChapterCinematics(place, DialogueModalType::Ending), cinematicId);
}

// The record keeps seen films of both kinds in one list, so content decides which belong to the
// modal type asked for. With 7 and 9 seen and ending films 9 and 8, the endings seen are just 9.
// The result follows the order of content, not that in which the player saw them.
std::vector<int32_t> CampaignService::GetSeenChapterCinematics(const StoryPlace& place, DialogueModalType modalType) {
    const IUserChapterData* reached = place.UserChapter();
    Ptr<Chapter> chapter = place.FindChapter();
    if (!reached || !chapter)
        return {};
    const std::vector<GatedCinematic>& films = FilmsOf(*chapter, modalType);
    std::vector<int32_t> seen;
    for (const GatedCinematic& film : films) {
        if (Lists::Contains(reached->chapterSeenCinematicTypeHashes, film.Cinematic.resourceId))
            seen.push_back(film.Cinematic.resourceId);
    }
    // An intro may have been marked as shown without saying which.
    if (modalType == DialogueModalType::Intro && seen.empty() && reached->hasIntroBeenShown && !films.empty())
        seen.push_back(films.front().Cinematic.resourceId);
    return seen;
}

bool CampaignService::ChapterHasNewEndingCinematicToShow(const StoryPlace& place) {
    constexpr auto Ending = DialogueModalType::Ending;
    // The film to launch depends on the outcomes reached so far, so a chapter whose ending was
    // shown before has a new one when other answers now open another film.
    return !Lists::Contains(GetSeenChapterCinematics(place, Ending), GetChapterCinematicIdToLaunch(place, Ending));
}

bool CampaignService::HasChapterEventModalChoiceBeenMade(const StoryPlace& place, int32_t chapterEventId,
                                                         DialogueModalType modalType, int32_t newChoiceIndex) {
    const IUserChapterEventData* event = FindUserEvent(place.UserCampaign().Get(), place, chapterEventId);
    if (!event || modalType == DialogueModalType::None)
        return false;
    int32_t choice = IndexOfChoice(*event, modalType);
    // With Second stored the index is 1, so 1 and AnyChoice give true and 0 gives false. The test
    // for `choice >= 0` keeps an unanswered modal out: its index -1 is also the value of
    // AnyChoice.
    return choice >= 0 && (newChoiceIndex == AnyChoice || choice == newChoiceIndex);
}

// --- What the player does ---

static void TellOfFilm(const StoryPlace& place, int32_t cinematicId, IDialogModalType modalType,
                       CampaignService::Success success, CampaignService::Failure failure) {
    // Needs the ServicesManager and its Campaign to exist, while the questions above make do
    // without. `seen` isn't named and so keeps its default, true.
    ServicesManager::Instance()->Campaign->SetChapterDialogStatus({.campaignId = place.CampaignId,
                                                                   .actId = place.ActId,
                                                                   .chapterId = place.ChapterId,
                                                                   .cinematicId = cinematicId,
                                                                   .isMastery = place.IsMastery,
                                                                   .modalType = modalType},
                                                                  std::move(success), std::move(failure));
}

void CampaignService::OnChapterIntroShown(const StoryPlace& place, int32_t cinematicId, Success success,
                                          Failure failure) {
    TellOfFilm(place, cinematicId, IDialogModalType::Intro, std::move(success), std::move(failure));
}

void CampaignService::OnChapterEndingShown(const StoryPlace& place, int32_t cinematicId, Success success,
                                           Failure failure) {
    TellOfFilm(place, cinematicId, IDialogModalType::Ending, std::move(success), std::move(failure));
}

void CampaignService::OnChapterEventModalOptionChosen(const StoryPlace& place, int32_t chapterEventResourceId,
                                                      DialogueModalType modalType, int32_t choiceIndex, Success success,
                                                      Failure failure) {
    // Turns a content index back into a stored answer, the reverse of IndexOfChoice: 0 is First, 1
    // Second and 2 Third. An index outside that range is sent as First.
    auto choice = choiceIndex == 1   ? IUserCampaignChoice::Second
                  : choiceIndex == 2 ? IUserCampaignChoice::Third
                                     : IUserCampaignChoice::First;
    // The cast of the modal type holds only while both enums keep the same numbers, so a change to
    // one has to be made in the other.
    ServicesManager::Instance()->Campaign->SetChapterEventChoice({.campaignId = place.CampaignId,
                                                                  .actId = place.ActId,
                                                                  .chapterId = place.ChapterId,
                                                                  .chapterEventId = chapterEventResourceId,
                                                                  .isMastery = place.IsMastery,
                                                                  .modalType = static_cast<IDialogModalType>(modalType),
                                                                  .choiceType = choice},
                                                                 std::move(success), std::move(failure));
}

// --- Gates ---

bool CampaignService::AreAllOutcomeRequirementsFulfilled(const std::vector<ChapterEventOutcome>& outcomes,
                                                         bool isMastery, const Ptr<IUserCampaignData>& userCampaignData,
                                                         const ChapterEventOutcome* pendingModalChoiceOutcome) {
    // An empty list of outcomes is fulfilled, even without a campaign record. In the searches
    // below, an entry without requirements therefore ends the search, and those after it are never
    // tried.
    return std::ranges::all_of(outcomes, [&](const ChapterEventOutcome& outcome) {
        const ChapterEventOutcome* pending = pendingModalChoiceOutcome;
        // The pending answer replaces the stored one for its event and modal type. With 0 stored
        // and 1 pending, an outcome that asks for 1 passes and one that asks for 0 fails. Outcomes
        // of other events are still judged by the record.
        if (pending && outcome.ChapterEvent == pending->ChapterEvent && outcome.ModalType == pending->ModalType)
            return outcome.ModalChoiceIndex == pending->ModalChoiceIndex;
        return AreOutcomeRequirementsFulfilled(outcome, isMastery, userCampaignData.Get());
    });
}

int32_t CampaignService::GetScenarioIdToLaunch(int32_t campaignId, bool isMastery, const ChapterEvent& chapterEvent,
                                               const ChapterEventOutcome* pendingModalChoiceOutcome) {
    Ptr<IUserCampaignData> campaign = GetUserCampaignData(campaignId);
    for (const GatedScenario& gated : chapterEvent.GatedScenarios) {
        if (!AreAllOutcomeRequirementsFulfilled(gated.RequiredOutcomes, isMastery, campaign, pendingModalChoiceOutcome))
            continue;
        // Not every entry has a scenario for mastery. Where it is missing, mastery plays the
        // normal one instead of moving on to the next entry.
        bool hasMaster = gated.MasterScenario.resourceId != None;
        return (isMastery && hasMaster ? gated.MasterScenario : gated.Scenario).resourceId;
    }
    return None;
}

// Judges by stored answers only. An answer just given changes the film once the backend has taken
// it and the new list is here.
int32_t CampaignService::GetChapterCinematicIdToLaunch(const StoryPlace& place, DialogueModalType modalType) {
    Ptr<Chapter> chapter = place.FindChapter();
    if (!chapter)
        return None;
    Ptr<IUserCampaignData> campaign = place.UserCampaign();
    for (const GatedCinematic& film : FilmsOf(*chapter, modalType)) {
        if (AreAllOutcomeRequirementsFulfilled(film.RequiredOutcomes, place.IsMastery, campaign))
            return film.Cinematic.resourceId;
    }
    return None;
}

int32_t CampaignService::GetPostRewardChoiceCinematicIdToPlay(int32_t campaignId, bool isMastery,
                                                              const Chapter& chapterContent,
                                                              const ChapterEventOutcome& pendingModalChoiceOutcome) {
    Ptr<IUserCampaignData> campaign = GetUserCampaignData(campaignId);
    // Stops here because a film without requirements would otherwise be chosen for a player who
    // has no record of the campaign.
    if (!campaign)
        return None;
    for (const GatedCinematic& film : chapterContent.PostRewardChoiceCinematics) {
        // A film that names the answer plays whatever else it asks for.
        auto isPending = [&](const auto& outcome) { return IsSameOutcome(outcome, pendingModalChoiceOutcome); };
        // Either test is enough. If a film asks for answer 1 of one event and for a second event
        // that isn't complete, the first test fails, but a pending answer 1 still picks the film.
        // The order of content decides between films, so an earlier one whose requirements are met
        // goes before a later one that names the answer.
        if (AreAllOutcomeRequirementsFulfilled(film.RequiredOutcomes, isMastery, campaign,
                                               &pendingModalChoiceOutcome) ||
            std::ranges::any_of(film.RequiredOutcomes, isPending))
            return film.Cinematic.resourceId;
    }
    return None;
}
