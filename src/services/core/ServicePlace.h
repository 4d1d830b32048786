#pragma once

#include "services/core/BackendService.h"
#include "services/core/ServicesManager.h"

// Puts the client of a backend service into its place at the services root, so that services of later floors get there
// too. Stands as a static object in the service's `.cpp` file:
//
//     static const ServicePlaceOf<Shop> shopPlace(ServiceEnum::Shop, &ServicesManager::Shop);
//
class ServicePlace {
public:
    // None for a service that this program does without.
    static const ServicePlace* Find(ServiceEnum service);

    // Takes the client that the root's object already has, or adds one.
    virtual Ref<BackendService> Fill(ServicesManager& root) const = 0;

protected:
    explicit ServicePlace(ServiceEnum service);
    ~ServicePlace() = default;
};

template <class Service>
class ServicePlaceOf final : public ServicePlace {
public:
    ServicePlaceOf(ServiceEnum service, Ref<Service> ServicesManager::* place) : ServicePlace(service), _place(place) {}

    Ref<BackendService> Fill(ServicesManager& root) const override { return root.*_place = root.FindOrAdd<Service>(); }

private:
    Ref<Service> ServicesManager::* _place;
};
