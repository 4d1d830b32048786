#include "services/features/progress/DailyRewardDescription.h"

DESCRIBE(DailyRewardDescription) {
    FIELDS(scheduleKey, preRewardedVisibility, displayKey, amount, delivered, deliveredToday);
}
