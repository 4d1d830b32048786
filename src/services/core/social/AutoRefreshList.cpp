/*
 * Works out when a list may be read again, from two times that must both have passed: the refresh
 * time and the rate limit.
 */
#include "services/core/social/AutoRefreshList.h"

void RefreshSchedule::ChangeRefreshRate(const RefreshPeriods& periods, Rate rate) {
    _secondsBetweenRefreshes = rate == Rate::Foreground ? periods.Foreground : periods.Background;
    const DateTime now = DateTime::SteadyUtcNow();
    // A refresh that is already due stays due. An idle list, whose time is Never, starts to count
    // here.
    if (_refreshTime > now)
        _refreshTime = now + TimeSpan::FromSeconds(_secondsBetweenRefreshes);
}

bool RefreshSchedule::IsDue() const {
    DateTime now = DateTime::SteadyUtcNow();
    return now >= _refreshTime && now >= _rateLimitTime;
}

void RefreshSchedule::Begin(const RefreshPeriods& periods) {
    DateTime now = DateTime::SteadyUtcNow();
    _refreshTime = now + TimeSpan::FromSeconds(_secondsBetweenRefreshes);
    _rateLimitTime = now + TimeSpan::FromSeconds(periods.RateLimit);
}
