#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/ClassWide.h"
#include "base/DateTime.h"
#include "base/Math.h"
#include "base/Stopwatch.h"
#include "engine/Singleton.h"
#include "engine/net/ExpectedAnswer.h"
#include "services/core/AvailabilityManager.h"
#include "services/core/Endpoints.h"
#include "services/core/LanguageCode.h"
#include "services/core/ServiceHandlers.h"
#include "services/core/ServicesSettings.h"
#include "services/core/auth/AuthData.h"
#include "services/core/auth/AuthDevSettings.h"

class BackendService;
class Steam;

class PubSub;
class Inventory;
class Packages;
class Matching;
class Shop;
class Rewards;
class Profile;
class Stats;
class Quests;
class Crafting;
class DailyRewards;
class Arena;
class Events;
class GenericInventory;
class ServerMessages;
class Friends;
class Presence;
class Chat;
class ErrorReporting;
class Analytics;
// Content has a Campaign, too.
namespace VantorServices {
class Campaign;
}

// The root of all that talks to the backend. From frame to frame it sees to it that the client has its configuration,
// that the player is signed on and that the session stays alive, and hands the session to all services.
class ServicesManager : public Singleton<ServicesManager> {
    DESCRIBED(ServicesManager, Component)

public:
    ::AvailabilityManager AvailabilityManager;

    // None where the program does without that service. `ServicePlace` puts them here.
    Ref<::PubSub> PubSub;
    Ref<::Inventory> Inventory;
    Ref<::Packages> Packages;
    Ref<::Matching> Matching;
    Ref<::Shop> Shop;
    Ref<VantorServices::Campaign> Campaign;
    Ref<::Rewards> Rewards;
    Ref<::Profile> Profile;
    Ref<::Stats> Stats;
    Ref<::Quests> Quests;
    Ref<::Crafting> Crafting;
    Ref<::DailyRewards> DailyRewards;
    Ref<::Arena> Arena;
    Ref<::Events> Events;
    Ref<::GenericInventory> GenericInventory;
    Ref<::ServerMessages> ServerMessages;
    Ref<::Friends> Friends;
    Ref<::Presence> Presence;
    Ref<::Chat> Chat;
    Ref<::ErrorReporting> ErrorReporting;
    Ref<::Analytics> Analytics;

    // The loader calls it once.
    void Init(const Ptr<::ServicesSettings>& settings);

    // --- How to reach the player ---

    static ClassWide<ServiceHandlers> Handlers;
    static void SetHandlers(ServiceHandlers handlers) { *Handlers = std::move(handlers); }

    // --- The session ---

    // Signed on.
    bool IsReady() const { return _authData != nullptr; }
    const Ptr<::AuthData>& AuthData() const { return _authData; }
    // Hands the session to every service.
    void SetAuthData(const Ptr<::AuthData>& authData);
    void ClearAuthData() { _authData = nullptr; }
    // None until the configuration is here.
    const std::optional<::Endpoints>& Endpoints() const { return _endpoints; }
    // Empty until the configuration is here.
    std::string Endpoint(EndpointType type) const { return _endpoints ? _endpoints->Get(type) : ""; }
    const Ptr<::ServicesSettings>& ServicesSettings() const { return _servicesSettings; }
    // None unless developers sign on.
    const Ptr<::AuthDevSettings>& AuthDevSettings() const { return _authDevSettings; }
    bool IsProductionEnvironment() const { return _servicesSettings && _servicesSettings->IsProductionEnvironment(); }
    // The ticket is void after the next disconnect; see WhileConnected.
    static ExpectedAnswer::Ticket Connection();
    // Counted from the first sign-on.
    int64_t SessionElapsedTimeMs() const { return _sinceSignOn.ElapsedMilliseconds(); }

    // --- Testers ---

    // The player may use what only testers may.
    static bool AllowTP();
    bool HideDebugUi() const { return _hideDebugUi || !AllowTP(); }
    void SetHideDebugUi(bool hide);
    Event<> HideDebugUiChangedEvent;

    // --- Language ---

    LanguageCode CurrentLanguage() const { return _currentLanguage; }
    // Such as "en_US".
    const std::string& LocalizedLanguage() const { return _localizedLanguage; }
    // A new language refreshes the shop and the inventory.
    void SetCurrentLanguage(LanguageCode code, const std::string& localizedLanguage);

    // Stands in for pictures of the shop until they are loaded.
    const Asset<Texture>& PlaceholderShopImage();

    // --- Ways out ---

    // Off from a disconnect until the client starts anew. The root does nothing by itself meanwhile.
    bool AllowReconnect() const { return _allowReconnect; }
    void SetAllowReconnect(bool allow) { _allowReconnect = allow; }
    // Starts the application anew, from the sign-on.
    static void RebootApplication();
    // `RebootApplication` loads the scene that calls this.
    void OnRebootApplication();
    void DisconnectAllServices();
    // The account has signed on elsewhere.
    void HandleDuplicateLogin();
    // Forgets the device's account and reboots. Without an answer of the backend the player stays signed on.
    static void LogOutOfApplication();
    void HandleApplicationQuit();
    // An hour without input disconnects.
    void ResetIdleTimer();

    // A component that is already there is used again, without its running routines.
    template <class T>
    Ref<T> FindOrAdd() {
        Ref<T> component = GetComponent<T>();
        if (component)
            component->StopAllRoutines();
        return component ? component : Object().template AddComponent<T>();
    }
    // None where the program does without it.
    Ref<BackendService> Service(ServiceEnum service) const { return _services[static_cast<size_t>(service)]; }
    // The callback runs at once where the program does without the service.
    void RefreshService(ServiceEnum service, std::function<void()> callback = {});

private:
    void OnRegistration() override;
    void FirstFrame() override;
    void EachFrame() override;
    void LoadAuthDevSettings();

    void NoteInput();
    void FetchConfiguration();
    void SignOn();
    std::vector<Ptr<HttpRequest>> SendHeldBack();
    Routine LogOut();
    void RefreshSessionWhenDue();
    void HandleRefresh(ResultCode code, double secondsToNext, const std::string& sessionToken);
    void HandleAuthResult(const Ptr<::AuthData>& authData);

    std::array<Ref<BackendService>, static_cast<size_t>(ServiceEnum::Count)> _services;
    Ref<::Steam> _steam;
    Ptr<::ServicesSettings> _servicesSettings;
    Ptr<::AuthDevSettings> _authDevSettings;
    Asset<Texture> _placeholderShopImage;

    LanguageCode _currentLanguage = LanguageCode::en;
    std::string _localizedLanguage = "en_US";
    bool _hideDebugUi = false;

    std::optional<::Endpoints> _endpoints;
    Ptr<::AuthData> _authData;
    bool _allowReconnect = false;
    // A configuration fetch or a sign-on is under way.
    bool _connecting = false;
    // Gives out the ticket of each connection, which voids the one before.
    ExpectedAnswer _connections;
    ExpectedAnswer::Ticket _connection;

    Stopwatch _sinceSignOn;
    ExpectedAnswer _sessionRefresh;
    DateTime _nextRefreshAsUtcTime;
    int32_t _refreshFailureCount = 0;
    int32_t _maxRefreshFailures = 0;
    float _secondsBetweenRefreshFailures = 0;

    // In seconds, also those that the device sleeps; 0: not set.
    double _idleStartTime = 0;
    Vector2 _lastIdleMousePos;
};

// Only after a check of `Instance` where there may be none.
inline ServicesManager& Services() {
    return *ServicesManager::Instance();
}
