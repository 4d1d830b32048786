/*
 * Lists the described fields of one day's reward, in declaration order.
 */
#include "services/features/progress/DailyRewardDescription.h"

DESCRIBE(DailyRewardDescription, scheduleKey, preRewardedVisibility, displayKey, amount, delivered, deliveredToday);
