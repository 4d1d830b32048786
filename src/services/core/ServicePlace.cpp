/*
 * Keeps a table from each service's enum value to the static object that can create its client.
 */
#include "services/core/ServicePlace.h"

static std::array<const ServicePlace*, static_cast<size_t>(ServiceEnum::Count)>& Places() {
    // Built on first use, because static places in other source files may register before the
    // statics of this one exist.
    static std::array<const ServicePlace*, static_cast<size_t>(ServiceEnum::Count)> places{};
    return places;
}

ServicePlace::ServicePlace(ServiceEnum service) {
    Places()[static_cast<size_t>(service)] = this;
}

const ServicePlace* ServicePlace::Find(ServiceEnum service) {
    return Places()[static_cast<size_t>(service)];
}
