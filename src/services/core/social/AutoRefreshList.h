#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/DateTime.h"
#include "services/core/social/PagedQuery.h"

// In seconds.
struct RefreshPeriods {
    const char* Name;
    int32_t Foreground;
    int32_t Background;
    // Two queries are at least this far apart.
    int32_t RateLimit;
};

// When a list is due to be read again. It lies idle until somebody wants it.
class RefreshSchedule {
public:
    enum class Rate : uint8_t { Background, Foreground };

    // The next refresh is a full new period away, unless one is wanted at once.
    void ChangeRefreshRate(const RefreshPeriods& periods, Rate rate);
    void RefreshImmediately() { _refreshTime = DateTime::SteadyUtcNow(); }
    // It may still have to wait for the rate limit.
    bool IsWanted() const { return DateTime::SteadyUtcNow() >= _refreshTime; }
    bool IsDue() const;
    // The next refresh is a period away.
    void Begin(const RefreshPeriods& periods);

private:
    static constexpr DateTime Never{INT64_MAX};

    DateTime _refreshTime = Never;
    DateTime _rateLimitTime;
    int32_t _secondsBetweenRefreshes = 60;
};

// A list of the friends service that the client keeps up to date.
template <class TResponse>
class AutoRefreshList {
public:
    using Item = typename TResponse::Item;
    using Items = std::vector<Item>;
    // Is this item of the new list news?
    using IsNotification = bool (*)(const Item& item, const Items& oldList);

    AutoRefreshList(const RefreshPeriods& periods, IsNotification isNotification)
        : _periods(periods), _isNotification(isNotification) {}

    Items List;
    // Oldest first.
    Items Notifications;
    // Another one after each refresh; 0: never loaded.
    int32_t DataId = 0;

    void ChangeRefreshRate(RefreshSchedule::Rate rate) { _schedule.ChangeRefreshRate(_periods, rate); }
    void RefreshImmediately() { _schedule.RefreshImmediately(); }

    // On a slow line, what is asked for waits until the last answer is here.
    bool IsDue() const { return _schedule.IsDue() && !_query.IsRunning(); }
    bool IsComing() const { return _schedule.IsWanted() || _query.IsRunning(); }
    void Refresh(const std::string& url, const std::string& queryString) {
        _schedule.Begin(_periods);
        Log::Info(std::string("Refresh: ") + _periods.Name);
        auto answered = [this, ticket = _answer.Expect()](const PagedQuery::Pages& pages) {
            if (!ticket)
                return;
            auto items = DecodeQueryResults<TResponse>(pages);
            // A failed refresh is repeated at once, but only the first time; after that the list waits for its period.
            if (!items && !_hasFailed)
                _schedule.RefreshImmediately();
            _hasFailed = !items;
            if (items)
                TakeOver(std::move(*items));
        };
        _query.IssueQuery(PagedQuery::MaximumQueryPageCount_, url, queryString, answered);
    }

    void Abort() {
        _answer.GiveUp();
        _query.Abort();
        _hasUpdatedAtLeastOnce = false;
        Notifications.clear();
    }
    // Forgets everything, as for another account.
    void Clear() {
        Abort();
        List.clear();
        DataId = 0;
        _schedule = {};
    }

private:
    static constexpr size_t MaxNotifications_ = 50;

    void TakeOver(Items items) {
        DataId++;
        if (_hasUpdatedAtLeastOnce)
            GatherNotifications(items);
        _hasUpdatedAtLeastOnce = true;
        List = std::move(items);
    }

    void GatherNotifications(const Items& items) {
        for (const Item& item : items) {
            if (_isNotification(item, List))
                Notifications.push_back(item);
        }
        if (Notifications.size() > MaxNotifications_)
            Notifications.erase(Notifications.begin(), Notifications.end() - MaxNotifications_);
    }

    const RefreshPeriods& _periods;
    const IsNotification _isNotification;
    RefreshSchedule _schedule;
    PagedQuery _query;
    ExpectedAnswer _answer;
    bool _hasFailed = false;
    bool _hasUpdatedAtLeastOnce = false;
};
