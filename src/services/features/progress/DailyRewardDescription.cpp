#include "services/features/progress/DailyRewardDescription.h"

DESCRIBE(DailyRewardDescription) {
    FIELD(scheduleKey);
    FIELD(preRewardedVisibility);
    FIELD(displayKey);
    FIELD(amount);
    FIELD(delivered);
    FIELD(deliveredToday);
}
