/*
 * Runs the client's connection to the backend as steps that EachFrame drives: fetch the
 * configuration, sign on, then refresh the session when it is due. The fields _endpoints,
 * _authData and _connecting decide which step is next, so clearing one of the first two makes its
 * step run again once reconnecting is allowed. OnRegistration creates the service clients, and
 * SetAuthData hands them their endpoints and the session. Init has to come before the first step,
 * because the steps use its settings. Answers to a session refresh or a log-out are tied to
 * tickets that a disconnect voids.
 */
#include "services/core/ServicesManager.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/GameTime.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/draw/Texture.h"
#include "engine/input/Gamepad.h"
#include "engine/input/InputEvents.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"
#include "services/core/AccountWide.h"
#include "services/core/Analytics.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/FetchConfig.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/core/SourceControlVersion.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/AuthBase.h"
#include "services/core/auth/DevAuth.h"
#include "services/core/auth/GooglePlayAuthUtilities.h"
#include "services/core/auth/OrvoAuth.h"
#include "services/core/auth/OrvoDeviceIdAuth.h"
#include "services/core/auth/OrvoPlatformAuthInstance.h"
#include "services/core/auth/Steam.h"
#include "services/core/dialogs/DefaultLoginHandler.h"
#include "services/core/dialogs/DefaultUserChoiceHandler.h"
#include "services/core/dialogs/PlainDialogs.h"
#include "services/core/neighbours/ClientTexts.h"
#include "services/core/neighbours/StartUp.h"

// Under way while the client waits for the backend to forget the device.
static ClassWide<ExpectedAnswer> logOut;

namespace {

// Two services may share an endpoint, as Friends and Presence do, but each service has one row.
struct SessionRow {
    ServiceEnum Service;
    EndpointType Endpoint;
};
// In the order in which the services get the session and lose it.
constexpr SessionRow SessionOrder[] = {
    {ServiceEnum::PubSub, EndpointType::PubsubAuth},
    {ServiceEnum::Inventory, EndpointType::Inventory},
    {ServiceEnum::Packages, EndpointType::Packages},
    {ServiceEnum::Matching, EndpointType::Matching},
    {ServiceEnum::Shop, EndpointType::Shop},
    {ServiceEnum::Campaign, EndpointType::Campaigns},
    {ServiceEnum::Rewards, EndpointType::Rewards},
    {ServiceEnum::Profile, EndpointType::Profile},
    {ServiceEnum::Stats, EndpointType::Stats},
    {ServiceEnum::Quests, EndpointType::Quests},
    {ServiceEnum::Crafting, EndpointType::Crafting},
    {ServiceEnum::DailyRewards, EndpointType::DailyRewards},
    {ServiceEnum::Arena, EndpointType::Arena},
    {ServiceEnum::Events, EndpointType::Events},
    {ServiceEnum::GenericInventory, EndpointType::GenericInventory},
    {ServiceEnum::ServerMessages, EndpointType::ServerMessages},
    {ServiceEnum::Friends, EndpointType::Beam},
    {ServiceEnum::Presence, EndpointType::Beam},
    // The profile service passes chat messages on.
    {ServiceEnum::Chat, EndpointType::Profile},
    {ServiceEnum::ErrorReporting, EndpointType::ErrorReporting},
    {ServiceEnum::Analytics, EndpointType::Analytics},
};
// A new enum value without a row stops the build here. Otherwise its service would never get the
// session.
static_assert(std::size(SessionOrder) == static_cast<size_t>(ServiceEnum::Count) - 2, "all but General and Auth");
// The others follow in the order of the session.
constexpr ServiceEnum CreatedFirst[] = {ServiceEnum::PubSub, ServiceEnum::Packages, ServiceEnum::Rewards,
                                        ServiceEnum::Matching, ServiceEnum::Chat};

// Time asleep counts too, so a device that has slept for over an hour is past the idle limit when
// it wakes.
double SecondsWithSleep() {
    return std::chrono::duration<double>(MonotonicClock::NowWithSleep()).count();
}

}  // namespace

DESCRIBE(ServicesManager) {}

ClassWide<ServiceHandlers> ServicesManager::Handlers{&PlainDialogs};

// --- Start ---

void ServicesManager::OnRegistration() {
    // The other plain dialogs come with the template of this object.
    FindOrAdd<DefaultUserChoiceHandler>();
    FindOrAdd<DefaultLoginHandler>();
    // Passes over a service without a registered place, whose slot stays empty, and one whose slot
    // is filled already. The second check lets the two lists below overlap.
    auto create = [this](ServiceEnum service) {
        auto& component = _services[static_cast<size_t>(service)];
        const ServicePlace* place = ServicePlace::Find(service);
        if (component || !place)
            return;
        // The client is in its slot and has its enum value before Init runs, so Init can rely on
        // both.
        component = place->Fill(*this);
        component->SetServiceEnum(service);
        component->Init();
    };
    std::ranges::for_each(CreatedFirst, create);
    // The services of CreatedFirst come up again here and are skipped.
    std::ranges::for_each(SessionOrder, create, &SessionRow::Service);
    _steam = FindOrAdd<::Steam>();
    // Nothing waits for these calls, so the returned list is dropped, unlike in LogOut.
    Engine::OnBeforeQuit->Add(this, [this] { SendHeldBack(); });
}

void ServicesManager::Init(const Ptr<::ServicesSettings>& settings) {
    _connection = _connections.Expect();
    _servicesSettings = settings;
    _currentLanguage = ClientTexts::Get().GetCurrentLanguageForServices();
    // Stays off until the settings are stored, because EachFrame starts with FetchConfiguration,
    // which reads them unchecked.
    _allowReconnect = true;
}

void ServicesManager::FirstFrame() {
    // In production _authDevSettings stays null, so SignOn takes the way through OrvoAuth.
    if (!IsProductionEnvironment())
        LoadAuthDevSettings();
    Log::Info(Format("Client Version: {0}.{1} {2}", SourceControlVersion::MajorVersion,
                     SourceControlVersion::BuildCounter, SourceControlVersion::GetVersionString()));
}

void ServicesManager::LoadAuthDevSettings() {
    _authDevSettings = AssetCache::Load<::AuthDevSettings>("AuthDevSettings");
    bool allowsFile = _servicesSettings && _servicesSettings->AllowDevAuthSettingsFileOverride;
    Log::Info(Format("AllowDevAuthSettingsFileOverride: {0}", allowsFile));
    if (!allowsFile)
        return;
    // The result may be null, and SignOn then goes on as if there were no developer settings.
    _authDevSettings = ::AuthDevSettings::CheckForFileOverride(_authDevSettings);
    if (const auto& settings = _authDevSettings)
        Log::Info(Format("AuthDevSettings: {0}, {1}, {2}, {3}, {4}, {5}", settings->AuthType, settings->AccountId,
                         settings->Nickname, settings->ChangelistOverride, settings->Channel, settings->Group));
    else
        Log::Info("AuthDevSettings: null");
}

ExpectedAnswer::Ticket ServicesManager::Connection() {
    auto root = Instance();
    return root ? root->_connection : ExpectedAnswer::Ticket();
}

// --- Each frame ---

void ServicesManager::EachFrame() {
    // Neither the steps nor the idle check run while reconnecting is off.
    if (!_allowReconnect || !StartUp::Get().LocalResourcesAvailable())
        return;
    // The idle time is checked before the input, or the key press that wakes a sleeping device would reset it.
    constexpr double LongestIdleTime = 3600;
    // A start time of 0 means not set yet, so the first frame never counts as away. With a start
    // at 1000, the clock must pass 4600 before the player counts as idle.
    const bool wasAway = _idleStartTime != 0 && SecondsWithSleep() > _idleStartTime + LongestIdleTime;
    NoteInput();
    if (wasAway && Handlers->Disconnect) {
        // Comes before the handler, because it turns reconnecting off and would overrule a handler
        // that has just allowed it.
        DisconnectAllServices();
        Handlers->Disconnect(ServiceEnum::General, DisconnectReason::IdleDisconnect, 0);
    } else if (_connecting) {
        // The answer to the running step clears _connecting. Until then, each frame would
        // otherwise start the same step again.
        return;
    } else if (!_endpoints) {
        FetchConfiguration();
    } else if (!_authData) {
        SignOn();
    } else {
        // Clears the progress display, but not during a log-out, whose Connecting message would
        // vanish after one frame.
        if (!logOut->IsExpecting())
            Handlers->Progress(ProgressCode::None);
        RefreshSessionWhenDue();
    }
}

void ServicesManager::NoteInput() {
    Vector2 pointer = Mouse::Position();
    // Input counts only with the focus, so typing into another program does not keep the session
    // alive.
    bool isUsed = InputEvents::HasFocus() &&
                  (Keyboard::IsAnyHeld() || Gamepad::IsInUse() || Touches::Count() > 0 || pointer != _lastIdleMousePos);
    // The pointer is stored only along with the time. A move made without the focus therefore
    // counts as use once the focus is back.
    if (_idleStartTime == 0 || isUsed) {
        ResetIdleTimer();
        _lastIdleMousePos = pointer;
    }
}

void ServicesManager::ResetIdleTimer() {
    _idleStartTime = SecondsWithSleep();
}

void ServicesManager::FetchConfiguration() {
    // Set before the process starts. If the answer came at once, setting it afterwards would leave
    // EachFrame waiting for good.
    _connecting = true;
    // A production build asks no server on this machine, because any user of the machine may run one and would receive
    // passwords.
    bool attemptsLocal = _servicesSettings->AttemptLocalConnect && !IsProductionEnvironment();
    // FindOrAdd also stops the routines of a fetch that a disconnect has cut off, so that two do
    // not run side by side.
    FindOrAdd<FetchConfig>()->StartProcess(_servicesSettings->LocalConfigUrl, _servicesSettings->ConfigUrl(),
                                           attemptsLocal, [this](const ::Endpoints& endpoints) {
                                               _connecting = false;
                                               // From the next frame on, EachFrame goes on to
                                               // SignOn.
                                               _endpoints = endpoints;
                                               Analytics->SendEvent(::Analytics::EventType::ConfigDownloaded);
                                           });
}

void ServicesManager::SignOn() {
    // SetAuthData clears it when the sign-on is complete, and a disconnect clears it when it is
    // not.
    _connecting = true;
    auto completed = [this](const Ptr<::AuthData>& authData) { HandleAuthResult(authData); };
    // Developer settings of another type do not end up here. They go along with the request to
    // OrvoAuth below.
    if (_authDevSettings && _authDevSettings->AuthType == AuthType::Dev)
        return FindOrAdd<DevAuth>()->StartProcess(_authDevSettings, _servicesSettings, Endpoint(EndpointType::AuthDev),
                                                  completed);
    OrvoAuthRequest request{.PlatformAuthInstance = FindOrAdd<OrvoPlatformAuthInstance>(),
                            .AuthDevSettings = _authDevSettings,
                            .ServicesSettings = _servicesSettings,
                            .AccountEndPoint = Endpoint(EndpointType::Account),
                            .Steam = _steam,
                            .SteamAppId = _servicesSettings->SteamAppId,
                            .LanguageCode = ToString(_currentLanguage)};
    OrvoAuth::StartProcess(request, completed);
}

void ServicesManager::HandleAuthResult(const Ptr<::AuthData>& authData) {
    // Comes before the event, so that the analytics service has its endpoint and session when it
    // sends.
    SetAuthData(authData);
    Analytics->SendEvent(::Analytics::EventType::AuthCompleted);
}

// Needs a session that is not null, as its fields are read unchecked. ClearAuthData is there to
// drop one.
void ServicesManager::SetAuthData(const Ptr<::AuthData>& authData) {
    _connecting = false;
    // An answer still on its way belongs to the earlier session, and HandleRefresh would write its
    // token into the new one.
    _sessionRefresh.GiveUp();
    _sinceSignOn.Start();
    _authData = authData;
    AccountNotes::Open(authData->ouid);
    // Testers open their tools with a swipe of several fingers.
    Touches::AllowSeveral(authData->allowTP);
    for (const SessionRow& row : SessionOrder) {
        if (const auto& service = Service(row.Service))
            service->SetEndpoints(Endpoint(row.Endpoint), authData);
    }

    constexpr int32_t UsualMostFailures = 3;
    constexpr float UsualPause = 1;
    // The time is in seconds: with 600, the first refresh is due ten minutes from now.
    _nextRefreshAsUtcTime = DateTime::SteadyUtcNow() + TimeSpan::FromSeconds(authData->timeToRefresh);
    // HandleRefresh raises its count before comparing, so it would never meet a limit of 0. With 0
    // for both values, the limit becomes 3 and the pause one second, so the third refusal reboots
    // two seconds or more after the first.
    _maxRefreshFailures = authData->maxRefreshFailures < 1 ? UsualMostFailures : authData->maxRefreshFailures;
    _secondsBetweenRefreshFailures =
        authData->secondsBetweenRefreshFailures <= 0 ? UsualPause : authData->secondsBetweenRefreshFailures;
}

// --- The session's refresh ---

void ServicesManager::RefreshSessionWhenDue() {
    if (DateTime::SteadyUtcNow() <= _nextRefreshAsUtcTime)
        return;
    // In seconds. A refresh without an answer is repeated after that.
    constexpr double LongestAnswer = 120;
    // Moved on before the call leaves, or every frame until the answer would send another.
    _nextRefreshAsUtcTime = DateTime::SteadyUtcNow() + TimeSpan::FromSeconds(LongestAnswer);
    HTTPUtils::Post(AuthBase::RefreshSessionRequest(), Endpoint(EndpointType::Account), "orvoRefreshSession",
                    _authData->token,
                    [this, ticket = _sessionRefresh.Expect()](const AuthBase::RefreshSessionResponse& answer) {
                        // A repeated refresh has taken a new ticket, which voids the earlier one,
                        // so a late answer to the first call is dropped.
                        if (ticket)
                            HandleRefresh(answer.resultCode, answer.timeToRefresh, answer.sessionToken);
                    });
}

void ServicesManager::HandleRefresh(ResultCode code, double secondsToNext, const std::string& sessionToken) {
    // An answer without a token would end the session and ask again at once, without end.
    if (code == ResultCode::Ok && !sessionToken.empty() && secondsToNext > 0) {
        _authData->sessionToken = sessionToken;
        // Only a success starts the count anew. Lost answers in between leave it as it is.
        _refreshFailureCount = 0;
    } else {
        Log::Info("orvoRefreshSession response error: " + ToString(code));
        // A lost answer says nothing about the session, so being offline alone never reboots. With
        // a limit of 3, the third refusal since the last success does.
        if (!HTTPUtils::IsAnswerLost(code) && ++_refreshFailureCount == _maxRefreshFailures)
            return RebootApplication();
        secondsToNext = _secondsBetweenRefreshFailures;
    }
    // Replaces the time that RefreshSessionWhenDue has set in case no answer came.
    _nextRefreshAsUtcTime = DateTime::SteadyUtcNow() + TimeSpan::FromSeconds(secondsToNext);
}

// --- Ways out ---

std::vector<Ptr<HttpRequest>> ServicesManager::SendHeldBack() {
    // Gathers the requests so that LogOut can wait for them. Services without a token are left
    // out.
    std::vector<Ptr<HttpRequest>> calls;
    for (const SessionRow& row : SessionOrder) {
        if (const auto& service = Service(row.Service); service && !service->AuthToken().empty())
            std::ranges::move(service->SendHeldBack(), std::back_inserter(calls));
    }
    return calls;
}

void ServicesManager::RebootApplication() {
    Scenes::Load("RebootScene");
}

void ServicesManager::OnRebootApplication() {
    // Has to come first, because it turns reconnecting off and the lines below turn it on again.
    DisconnectAllServices();
    // A player who was disconnected for being idle would otherwise be so again at once.
    ResetIdleTimer();
    _allowReconnect = true;
    // With the endpoints gone as well, EachFrame begins again with the configuration and then
    // signs on.
    _authData = nullptr;
}

// Leaves _authData in place, so IsReady stays true until OnRebootApplication or ClearAuthData
// drops the session.
void ServicesManager::DisconnectAllServices() {
    _endpoints.reset();
    _allowReconnect = false;
    // LogOut returns without giving this up when the connection has changed. Left expecting, it
    // would keep EachFrame from clearing the progress display in the next session.
    logOut->GiveUp();
    Handlers->Progress(ProgressCode::None);
    _refreshFailureCount = 0;
    // The fetch or sign-on that was under way may never answer, and EachFrame would wait for it
    // after the restart.
    _connecting = false;
    _sessionRefresh.GiveUp();
    for (const SessionRow& row : SessionOrder) {
        if (const auto& service = Service(row.Service))
            service->OnRebootApplication();
    }
    // What they have just sent still belongs to the old session.
    _connection = _connections.Expect();
}

void ServicesManager::HandleDuplicateLogin() {
    // Without a handler to tell the player, the session is left as it is.
    if (!Handlers->Disconnect)
        return;
    DisconnectAllServices();
    Handlers->Disconnect(ServiceEnum::General, DisconnectReason::LoggedInElsewhere, 0);
}

void ServicesManager::LogOutOfApplication() {
    // Comes before the check, so it also happens when there is no session to end.
    GooglePlayAuthUtilities::SignOut();
    auto root = Instance();
    if (!root || !root->_authData)
        return;
    // Marks the log-out as under way, which keeps EachFrame from wiping the message of the next
    // line.
    logOut->Expect();
    Handlers->Progress(ProgressCode::Connecting);
    root->StartRoutine(root->LogOut());
}

// Sends what the services have held back, waits for it briefly, and then asks the backend to
// forget the device. Only the answer to that decides whether the application reboots.
Routine ServicesManager::LogOut() {
    // In seconds. Without a line, the log-out fails anyway.
    constexpr double LongestWait = 2;
    // A copy, because a disconnect replaces _connection. The copy becomes void then, which the
    // check after the wait notices.
    const ExpectedAnswer::Ticket connection = _connection;
    // Once the backend has forgotten the device, it takes nothing more from this session.
    co_await WaitUntil([calls = SendHeldBack(), end = GameTime::RealSinceStart() + LongestWait] {
        // An empty entry counts as done, and with no calls at all the wait is over at the first
        // check.
        return std::ranges::all_of(calls, [](const auto& call) { return !call || call->IsDone(); }) ||
               GameTime::RealSinceStart() > end;
    });
    // A disconnect came during the wait. By now _authData may be null or belong to a new sign-on,
    // whose device must not be forgotten.
    if (!connection)
        co_return;
    auto answered = [](const HTTPUtils::BaseResult& result) {
        // Ends the log-out in either case. After a failure the session simply goes on, and
        // EachFrame clears the progress display again.
        logOut->GiveUp();
        Handlers->Progress(ProgressCode::None);
        // If the backend still knew the device, the next sign-on would bring the same account back.
        if (result.resultCode == ResultCode::Ok || result.resultCode == ResultCode::DeviceIdNotFound)
            RebootApplication();
        else
            ShowError(result.resultCode, result.endpoint);
    };
    // Tied to the present connection, so that an answer arriving after a disconnect does not
    // reboot the next session.
    OrvoDeviceIdAuth::DeleteDeviceIdMap(Endpoint(EndpointType::Account), _authData, WhileConnected(answered));
}

void ServicesManager::HandleApplicationQuit() {
    if (PubSub)
        PubSub->Abort();
    if (_steam)
        _steam->HandleApplicationQuit();
}

void ServicesManager::RefreshService(ServiceEnum service, std::function<void()> callback) {
    // Without a client nobody else would run the callback, and a caller that waits for it would
    // never go on.
    if (Service(service))
        Service(service)->Refresh(std::move(callback));
    else if (callback)
        callback();
}

// --- Testers, language, pictures ---

bool ServicesManager::AllowTP() {
    auto root = Instance();
    // False without a root or a session, so HideDebugUi stays true until a tester has signed on.
    return root && root->_authData && root->_authData->allowTP;
}

void ServicesManager::SetHideDebugUi(bool hide) {
    _hideDebugUi = hide;
    // Raised on every call, even if the value is the same, so listeners must bear repeats.
    HideDebugUiChangedEvent();
}

void ServicesManager::SetCurrentLanguage(LanguageCode code, const std::string& localizedLanguage) {
    // Both are compared, because a change from "en_US" to "en_GB" may leave the code at en and
    // still needs new texts.
    if (code == _currentLanguage && localizedLanguage == _localizedLanguage)
        return;
    // Stored before the refreshes, so that these can already go by the new language.
    _currentLanguage = code;
    _localizedLanguage = localizedLanguage;
    RefreshService(ServiceEnum::Shop);
    RefreshService(ServiceEnum::Inventory);
}

const Asset<Texture>& ServicesManager::PlaceholderShopImage() {
    // Loaded on first use. If that gives nothing, the next call tries again.
    if (!_placeholderShopImage)
        _placeholderShopImage = AssetCache::Load<Texture>("Placeholder/PlaceholderShopImage");
    return _placeholderShopImage;
}
