/*
 * Keeps the end of the one-day personal offer in the player's account.
 */
#include "localserver/shop/PersonalSale.h"

#include "base/DateTime.h"
#include "services/core/OnboardingProgress.h"

namespace LocalServer {

static constexpr int64_t SecondsPerDay = 86'400;

void PersonalSale::Begin(LocalBackend& backend, const std::string& ouid) {
    const Account& account = backend.AccountOf(ouid);
    // An end that is set stays, so later calls do not prolong the offer.
    if (!account.sale.end && account.onboardingProgressFlags & BitOf(OnboardingProgressType::HasUnlockedMenu))
        backend.ChangeAccount(ouid).sale.end = DateTime::UtcNow().ToUnixSeconds() + SecondsPerDay;
}

int64_t PersonalSale::SecondsLeft(const LocalBackend& backend, const std::string& ouid) {
    const Sale& sale = backend.AccountOf(ouid).sale;
    if (sale.isBought)
        return 0;
    // Negative once the end has passed, and a full day while none is set.
    return sale.end ? *sale.end - DateTime::UtcNow().ToUnixSeconds() : SecondsPerDay;
}

}  // namespace LocalServer
