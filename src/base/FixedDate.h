#pragma once

#include "base/DateTime.h"

// For tests that must repeat on any day: while it lives, the clock of the day starts at this date, and only
// `DateTime::AdvanceForTest` moves it. Defined beside the clock, in DateTime.cpp.
class FixedDate {
public:
    explicit FixedDate(DateTime date);
    FixedDate(const FixedDate&) = delete;
    ~FixedDate();

private:
    int64_t _setForwardBefore;
};
