#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "localserver/records/Belongings.h"
#include "localserver/records/StoredRecord.h"

namespace LocalServer {

// All that is kept for one player. Days are texts such as "2031-05-24T00:00:00Z", moments are Unix seconds, and cards,
// quests and the like go by the ids of their content.

// A client that is signed on, by the tokens that it names itself with.
struct OpenSession : StoredRecord {
    STORED_RECORD(OpenSession, StoredRecord)

    // Empty once the player has logged out.
    STORED(token, std::string);
    STORED(socialToken, std::string);
    STORED(device, std::string);
};

// --- The collection ---

// Which kinds of a card the player has looked at.
struct SeenKinds : StoredRecord {
    STORED_RECORD(SeenKinds, StoredRecord)

    STORED(regular, bool);
    STORED(premium, bool);
};

struct DeckLine : StoredRecord {
    STORED_RECORD(DeckLine, StoredRecord)

    STORED(typeHash, int32_t);
    STORED(numRegular, int64_t);
    STORED(numPremium, int64_t);
};

struct StoredDeck : StoredRecord {
    STORED_RECORD(StoredDeck, StoredRecord)

    STORED(id, int64_t);
    // Only of one that was built for an event.
    STORED(eventId, std::optional<int64_t>);
    // What the player typed, or a key of the texts.
    STORED(displayName, std::string);
    STORED(renameFromUser, bool);
    STORED(artTypeHash, int32_t);
    // The preset that it comes from.
    STORED(deckTypeHash, int32_t);
    STORED(cards, std::vector<DeckLine>);
    STORED(modified, int64_t);
};

// --- Matches ---

// As clients list it.
struct PlayedGame : StoredRecord {
    STORED_RECORD(PlayedGame, StoredRecord)

    // "win", "loss" or "draw".
    STORED(result, std::string);
    STORED(matchType, std::string);
    STORED(matchMode, std::string);
    STORED(aiDifficulty, std::string);
    STORED(opponentNickname, std::string);
    // Attributes, with commas between them.
    STORED(deckColors, std::string);
    STORED(opponentDeckColors, std::string);
};

struct LadderStanding : StoredRecord {
    STORED_RECORD(LadderStanding, StoredRecord)

    STORED(rank, int64_t);
    STORED(rankStars, int64_t);
    // What the player was last shown.
    STORED(rankSeen, int64_t);
    STORED(rankStarsSeen, int64_t);
    STORED(bestRank, int64_t);
    STORED(wins, int64_t);
    STORED(losses, int64_t);
    // Wins in a row.
    STORED(streak, int64_t);
    // The player has had no match since the season began.
    STORED(isResting, bool);
};

struct ArenaRank : StoredRecord {
    STORED_RECORD(ArenaRank, StoredRecord)

    STORED(rank, int64_t);
    STORED(rankSeen, int64_t);
};

// One match of a run: against whom, and how it went.
struct ArenaMatch : StoredRecord {
    STORED_RECORD(ArenaMatch, StoredRecord)

    STORED(orderIndex, int64_t);
    STORED(avatarTypeHash, int32_t);
    STORED(deckTypeHash, int32_t);
    STORED(scenarioTypeHash, int32_t);
    STORED(featuredMatchTypeHash, int32_t);
    STORED(laneTypeHash1, int32_t);
    STORED(laneTypeHash2, int32_t);
    STORED(wins, int64_t);
    STORED(losses, int64_t);
    STORED(completed, bool);
};

struct ArenaRun : StoredRecord {
    STORED_RECORD(ArenaRun, StoredRecord)

    STORED(selectedClassTypeHash, int32_t);
    // On offer now.
    STORED(potentialClassTypeHashes, std::vector<int32_t>);
    STORED(cardSelectionTypeHashes, std::vector<int32_t>);
    // The deck so far, with a mark for each premium card.
    STORED(cardTypeHashes, std::vector<int32_t>);
    STORED(premiums, std::vector<uint8_t>);
    STORED(matches, std::vector<ArenaMatch>);
    STORED(isCompleted, bool);
};

struct EventRun : StoredRecord {
    STORED_RECORD(EventRun, StoredRecord)

    STORED(runIndex, int64_t);
    STORED(createTime, int64_t);
    // 0 until the player has taken its reward.
    STORED(completedTime, int64_t);
    STORED(wins, int64_t);
    STORED(losses, int64_t);
    STORED(readyToFinalize, bool);
};

// What the player has done in one event.
struct EventRecord : StoredRecord {
    STORED_RECORD(EventRecord, StoredRecord)

    STORED(eventId, int64_t);
    STORED(runs, std::vector<EventRun>);
    // Chosen from those on offer, or built by the player for the event.
    STORED(deck, int32_t);
    STORED(builtDeckId, int64_t);
};

// --- Progress ---

struct QuestProgress : StoredRecord {
    STORED_RECORD(QuestProgress, StoredRecord)

    STORED(achieved, int64_t);
    // What the player was last shown; none before.
    STORED(seen, std::optional<int64_t>);
    // When the player got it.
    STORED(since, int64_t);
};

struct QuestRecord : StoredRecord {
    STORED_RECORD(QuestRecord, StoredRecord)

    STORED(daily, std::vector<int32_t>);
    // One of them becomes another daily quest.
    STORED(choice, std::vector<int32_t>);
    STORED(progress, std::map<int32_t, QuestProgress>);
    // By name. Daily quests come again.
    STORED(done, std::map<std::string, bool>);
    // When the choice was last offered, and a quest skipped; the latter is empty again once that day is over.
    STORED(day, std::string);
    STORED(skipped, std::string);
};

struct DailyRewardRecord : StoredRecord {
    STORED_RECORD(DailyRewardRecord, StoredRecord)

    STORED(lastDay, std::string);
    // The number of the last reward in the schedule, from 1. A new month begins anew.
    STORED(delivered, int64_t);
    // The gold that was given in place of a reward that the player had already, by the reward's number.
    STORED(inGold, std::map<int64_t, int64_t>);
};

struct StoryEventRecord : StoredRecord {
    STORED_RECORD(StoryEventRecord, StoredRecord)

    STORED(isComplete, bool);
    // Both choices count from 1; 0 before the player has answered.
    STORED(introChoice, int64_t);
    STORED(endingChoice, int64_t);
};

struct StoryChapterRecord : StoredRecord {
    STORED_RECORD(StoryChapterRecord, StoredRecord)

    STORED(hasIntroBeenShown, bool);
    STORED(hasEndingBeenShown, bool);
    // The ids of the films that the player has seen.
    STORED(chapterSeenCinematicTypeHashes, std::vector<int32_t>);
};

// By the id of the event or chapter, with " mastery" behind it for the harder version.
struct StoryRecord : StoredRecord {
    STORED_RECORD(StoryRecord, StoredRecord)

    STORED(events, std::map<std::string, StoryEventRecord>);
    STORED(chapters, std::map<std::string, StoryChapterRecord>);
};

// The personal offer in the shop.
struct Sale : StoredRecord {
    STORED_RECORD(Sale, StoredRecord)

    // None until the player has unlocked the menu.
    STORED(end, std::optional<int64_t>);
    STORED(isBought, bool);
    STORED(isSeen, bool);
};

// --- The whole ---

struct Account : StoredRecord {
    STORED_RECORD(Account, StoredRecord)

    // --- Who it is ---

    // Empty for a guest.
    STORED(username, std::string);
    STORED(nickname, std::string);
    // As a hash.
    STORED(password, std::string);
    STORED(email, std::string);
    STORED(country, std::string);
    // The table of texts that the player reads, such as "es_MX".
    STORED(language, std::string);
    // A tester, who may cheat.
    STORED(allowTP, bool);
    // Where the player was last signed on; empty after the log-out.
    STORED(device, std::string);
    // Where the player has ever signed on, the last one at the end. The oldest are forgotten.
    STORED(knownDevices, std::vector<std::string>);
    // Wrong passwords from unknown devices since the last right one, and when the last of them came.
    STORED(wrongPasswords, int64_t);
    STORED(wrongPasswordTime, int64_t);
    STORED(sessions, std::vector<OpenSession>);
    // While a guest links a device to this account.
    STORED(transferToken, std::string);

    // --- What the player has read ---

    // Legal documents, by their ids.
    STORED(accepted, std::map<std::string, bool>);
    // The last message to all players that was posted before the account began.
    STORED(messageBefore, int64_t);
    STORED(seenMessages, std::map<int64_t, bool>);

    // --- What the player has ---

    STORED(owned, Belongings);
    // Keys by category: "avatar", "title" and "cardback".
    STORED(selected, OrderedMap<std::string, std::string>);
    STORED(seenCards, std::map<int32_t, SeenKinds>);
    // None until the account has got its first ones.
    STORED(decks, std::optional<std::vector<StoredDeck>>);
    // The highest id of one that is gone. No other deck gets it: a call for the old one may still be on its way.
    STORED(lastDeletedDeck, int64_t);
    STORED(rewards, std::vector<PendingReward>);
    STORED(sale, Sale);

    // --- What the player has done ---

    // A bit for each `OnboardingProgressType`.
    STORED(onboardingProgressFlags, int64_t);
    STORED(quests, QuestRecord);
    STORED(story, StoryRecord);
    STORED(dailyRewards, DailyRewardRecord);
    // Gold from victories, by day. Only the last day is kept.
    STORED(dailyGold, std::map<std::string, int64_t>);
    // By the categories of `MatchStats`.
    STORED(stats, std::map<std::string, int64_t>);
    // The newest first.
    STORED(matchHistory, std::vector<PlayedGame>);

    // --- Matches ---

    STORED(isLastMatchDecided, bool);
    STORED(lastMatchResult, std::string);
    // The device from which the player came in; empty for matches of earlier builds.
    STORED(lastMatchDevice, std::string);
    // The last match ended while the player was away, who has not been told yet.
    STORED(missedEnd, bool);
    // The last match was lost without a move.
    STORED(satOutLast, bool);
    // By ladder.
    STORED(ranks, std::map<std::string, LadderStanding>);
    // A month such as "2031-05": the one in which the player takes part. Empty before its first match on a ladder.
    STORED(season, std::string);
    STORED(casualWins, int64_t);
    // By "solo" and "versus".
    STORED(arenas, std::map<std::string, ArenaRun>);
    STORED(arenaRanks, std::map<std::string, ArenaRank>);
    // The one that the player is in, and the one before.
    STORED(event, EventRecord);
    STORED(lastEvent, EventRecord);
};

}  // namespace LocalServer
