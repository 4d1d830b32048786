/*
 * Answers from a fixed table which quests stand behind a marked button, and picks the marker place
 * for a campaign.
 */
#include "menu/hints/BreadCrumbData.h"

#include <map>

#include "config/modes/Campaign.h"
#include "menu/hints/NewPlayer.h"
#include "menu/hints/NewPlayerQuests.h"

using enum BreadCrumbData::Location;

const std::vector<int32_t>& BreadCrumbData::QuestsOf(Location location) {
    using namespace NewPlayerQuests;
    // The lists are static because a reference to one of them is returned and has to outlive the
    // call.
    static const std::vector<int32_t> none;
    static const std::vector<int32_t> story = {CompleteAct1, CompleteAct2, CompleteAct3};
    static const std::vector<int32_t> solo = {CompleteAct1, CompleteAct2, CompleteAct3, SoloArena};
    static const std::vector<int32_t> versus = {PlayMode, PlayWithNewDeck};
    // The order within a row is a ranking, as BreadCrumbWidget::FindQuest takes the first quest
    // that the player has. With both NewDeck and PlayMode, PLAY_FLOW_CASUAL settles on NewDeck,
    // while NAV_MINOR_CASUAL settles on PlayMode.
    static const std::map<Location, std::vector<int32_t>> Mappings = {
        {MAIN_MENU_PLAY, {CompleteAct1, CompleteAct2, CompleteAct3, PlayWithNewDeck, SoloArena, PlayMode}},
        {PLAY_FLOW_STORY, story},
        {PLAY_FLOW_SOLO_ARENA, {SoloArena}},
        {PLAY_FLOW_STORY_KVL, story},
        {MAIN_MENU_COLLECTION, {NewDeck, SoulSummon}},
        {COLLECTION_SOUL_SIGHT, {SoulSummon}},
        {COLLECTION_SOUL_SUMMON, {SoulSummon}},
        {COLLECTION_NEW_DECK, {NewDeck}},
        {DECK_TILE_NEW_DECK, {NewDeck}},
        {PLAY_FLOW_CASUAL, {NewDeck, PlayMode, PlayWithNewDeck}},
        {MAIN_MENU_QUEST_TOGGLE, {std::begin(All), std::end(All)}},
        {CHAPTER_SELECT_PLAY_BUTTON, story},
        {PLAY_FLOW_RANKED, {NewDeck, PlayMode, PlayWithNewDeck}},
        {NAV_MAJOR_SOLO, solo},
        {NAV_MAJOR_VERSUS, versus},
        {NAV_MINOR_STORY, story},
        {NAV_MINOR_SOLO_ARENA, {SoloArena}},
        {NAV_MINOR_CASUAL, versus},
        {NAV_MINOR_RANKED, versus},
        {PLAY_FLOW_SOLO, solo},
        {PLAY_FOLO_VERSUS, versus},
    };
    auto quests = Mappings.find(location);
    // A place without a row, such as COLLECTION_SOUL_TRAP, gets the empty list, so no quest is
    // found for it.
    return quests == Mappings.end() ? none : quests->second;
}

BreadCrumbData::Location BreadCrumbData::GetLocationFromCampaign(const Campaign& campaign) {
    // All other campaigns get the invalid place, which has no row in the table and so no marker.
    const bool isFirstStory = campaign.ResourceId.Id == NewPlayer::GetOnboardingCampaignId();
    return isFirstStory ? PLAY_FLOW_STORY_KVL : BREAD_CRUMB_LOCATION_INVALID;
}
