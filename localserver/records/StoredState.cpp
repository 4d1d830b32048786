#include "localserver/records/StoredState.h"

namespace LocalServer {

DESCRIBE_STORED(Purse);
DESCRIBE_STORED(OwnedCopies);
DESCRIBE_STORED(Belongings);
DESCRIBE_STORED(RewardItem);
DESCRIBE_STORED(RewardPart);
DESCRIBE_STORED(PendingReward);

DESCRIBE_STORED(OpenSession);
DESCRIBE_STORED(SeenKinds);
DESCRIBE_STORED(DeckLine);
DESCRIBE_STORED(StoredDeck);
DESCRIBE_STORED(PlayedGame);
DESCRIBE_STORED(LadderStanding);
DESCRIBE_STORED(ArenaRank);
DESCRIBE_STORED(ArenaMatch);
DESCRIBE_STORED(ArenaRun);
DESCRIBE_STORED(EventRun);
DESCRIBE_STORED(EventRecord);
DESCRIBE_STORED(QuestProgress);
DESCRIBE_STORED(QuestRecord);
DESCRIBE_STORED(DailyRewardRecord);
DESCRIBE_STORED(StoryEventRecord);
DESCRIBE_STORED(StoryChapterRecord);
DESCRIBE_STORED(StoryRecord);
DESCRIBE_STORED(Sale);
DESCRIBE_STORED(Account);

DESCRIBE_STORED(StoredRelation);
DESCRIBE_STORED(GivenAnswer);
DESCRIBE_STORED(PostedMessage);
DESCRIBE_STORED(Grant);
DESCRIBE_STORED(StoredState);

int64_t& Purse::Of(Currency currency) {
    switch (currency) {
        case Currency::gold:
            return gold;
        case Currency::gems:
            return gems;
        case Currency::tickets:
            // Covers xp, and leaves no path without a reference to return.
            return tickets;
        default:
            return xp;
    }
}

}  // namespace LocalServer
