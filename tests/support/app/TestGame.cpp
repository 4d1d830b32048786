/*
 * Runs the game client and its backend together in one test, frame by frame. The constructor
 * prepares the backend, the device and the account first and then loads the menu scene, because
 * the client reads them as it starts. From then on a hook in the input step of each frame delivers
 * pushes and moves the backend on, reaching the current test through a static pointer. Waiting
 * means stepping frames until a condition holds, and presses, looks and matches are all built on
 * that. Objects are found by name or path among the active ones, and are pressed only once they
 * stand still and the pointer would really hit them.
 */
#include "tests/support/app/TestGame.h"

#include <cstdlib>

#include <gtest/gtest.h>

#include "app/InitializationState.h"
#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Preferences.h"
#include "base/Text.h"
#include "engine/GameTime.h"
#include "engine/Lifecycle.h"
#include "engine/Scenes.h"
#include "engine/device/Device.h"
#include "engine/draw/Drawing.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "localserver/ContentDownloads.h"
#include "localserver/Today.h"
#include "localserver/accounts/Accounts.h"
#include "match/session/GameNetworkManager.h"
#include "menu/StateMachine.h"
#include "services/core/LocalizedLanguage.h"
#include "services/core/PubSub.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Matching.h"
#include "tests/support/app/LayoutFaults.h"
#include "tests/support/localserver/BackendCalls.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/FrameRateCounter.h"
#include "ui/settings/SettingsManager.h"

// What the test asks for, and what is asked for from outside.
struct TestGame::Settings {
    // Words in LOOK, separated by commas, win over the options: "phone,1334x750" gives a phone of
    // that size whatever the test asked for. The word "phone" can only switch the phone on, never
    // off. Any other word that is not a size has to be the name of a language.
    explicit Settings(const GameOptions& options) : IsPhone(options.IsPhone) {
        const char* look = std::getenv("LOOK");
        std::optional<std::pair<int, int>> size = options.Size;
        for (const std::string& word : Text::Split(look ? look : "", ',')) {
            // A pair of its own, so that a word of which only the first number can be read does
            // not spoil the size.
            std::pair<int, int> numbers;
            if (word == "phone")
                IsPhone = true;
            else if (std::sscanf(word.c_str(), "%dx%d", &numbers.first, &numbers.second) == 2)
                size = numbers;
            else if (!word.empty())
                Language = ParseEnum<LocalizedLanguage>(word).value();
        }
        // Stands after the loop because the default size depends on whether a word has made this a
        // phone.
        std::tie(Engine.Width, Engine.Height) = size.value_or(IsPhone ? std::pair(2340, 1080) : std::pair(1280, 720));
        // PICTURES only needs to be set; its value is not looked at.
        Engine.DrawsInMemory = options.Draws || std::getenv("PICTURES");
        Engine.DrawsOnlyScreenshots = true;
        if (IsPhone)
            PictureSuffix += "-phone";
        if (Language != LocalizedLanguage::en_US)
            PictureSuffix += "-" + ToString(Language);
    }

    bool IsPhone;
    LocalizedLanguage Language = LocalizedLanguage::en_US;
    EngineOptions Engine;
    std::string PictureSuffix;
};

// The frame hook is static and has no object to work on, so it goes through this pointer. There
// can be only one running game at a time, and between tests the hook does nothing.
TestGame* TestGame::_running = nullptr;
// Before the engine's own: what other threads have brought counts in this frame.
[[gnu::init_priority(1000)]] const FrameSystem TestGame::_beforeFrame(FrameStep::Input, &TestGame::BeforeFrame);

// The settings have to be complete before the base class is built, since that takes the engine
// options from them.
TestGame::TestGame(const GameOptions& options) : TestGame(options, Settings(options)) {}

TestGame::TestGame(const GameOptions& options, const Settings& settings)
    : TestClient(settings.Engine),
      Backend(Http.Handlers, Files::PersistentFolder()),
      _isPhone(settings.IsPhone && !options.HasMouse),
      _pictureSuffix(settings.PictureSuffix) {
    // Set before the first frame is stepped further down, or the backend would stand still while
    // the client starts.
    _running = this;
    // The backend's steps fall into the same frames, whenever the test begins.
    _backendTime = GameTime::RealSinceStart();
    // Goes by the settings and not by _isPhone: with HasMouse a phone keeps its platform and size,
    // and only the presses come from a mouse.
    Device::SetPlatform(settings.IsPhone ? PlatformKind::Mobile : PlatformKind::Desktop);
    Device::SetNetwork(NetworkKind::LocalArea);
    Preferences::SetInt("CurrentLanguage", static_cast<int>(settings.Language));
    LocalServer::ServeContent(Http.Handlers, 0);
    // Pushes are only queued here. RunBackend hands them to the client in a later frame.
    Backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
        _pushes.push_back({ouid, type, payload});
    };

    // Before the account is made, so that the day brings no greeting.
    DateTime::AdvanceForTest(options.Begin - DateTime::UtcNow());
    // Binds this device to the new account on the backend. A new player gets neither, and Ouid is
    // not set here.
    if (!options.IsNew) {
        Ouid = AddPlayer("Mia");
        Backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) = Ouid;
    }
    // Marks today's reward as delivered and the sale as seen.
    if (!options.IsNew && !options.IsGreeted) {
        LocalServer::Account& account = Backend.ChangeAccount(Ouid);
        account.dailyRewards = {.lastDay = LocalServer::Today(), .delivered = 1};
        account.sale.isSeen = true;
    }
    if (options.IsTester)
        Operator("grant", JsonValue().Set("ouid", Ouid).Set("tester", true));
    const bool showsQuests = options.IsNew || options.HasQuests;
    if (!options.IsNew)
        Backend.ChangeAccount(Ouid).quests = {.day = showsQuests ? "" : LocalServer::Today()};
    // Comes last before the scene loads, so that a test can still change the finished account
    // before the client sees it.
    if (options.Prepare)
        options.Prepare(*this);

    Scenes::Load("MainMenu");
    // The settings manager only appears some frames after the scene is asked for, hence the wait.
    // If it never comes, the flag stays as it is and the check below reports the failed start.
    if (!showsQuests && Until([] { return static_cast<bool>(SettingsManager::Instance()); }))
        SettingsManager::Instance()->HasShownQuests = true;
    constexpr double LongestStart = 120;
    EXPECT_TRUE(options.IsNew ? See("_firstTimeSignOnWin") : Reach("MainMenu", LongestStart));
    HideTesterTools();
}

TestGame::~TestGame() {
    // The client says good-bye to its backend.
    Engine::End();
    _running = nullptr;
}

void TestGame::BeforeFrame() {
    if (_running)
        _running->WorkBesideClient();
}

// Waits for the other threads on both sides of the backend's work: before, so that what they were
// doing has arrived, and after, so that what the backend set off is done before the client's frame
// goes on. Otherwise the outcome would depend on how fast the threads run.
void TestGame::WorkBesideClient() {
    _otherThreads.WaitUntilIdle();
    RunBackend();
    _otherThreads.WaitUntilIdle();
}

void TestGame::RunBackend() {
    // Those of the last frame, so that none overtakes the answer of the call that caused it.
    for (const Push& push : std::exchange(_pushes, {})) {
        // The queue was emptied before the loop, so a push that a handler causes waits for the
        // next frame. A push without an ouid goes to whoever is logged in. One for another player,
        // or one that comes before the services are ready, is dropped and not kept.
        auto services = ServicesManager::Instance();
        if (services && services->IsReady() && (push.Ouid.empty() || push.Ouid == services->AuthData()->ouid))
            PubSub::CallHandlers(push.Type, push.Payload);
    }
    // Fixed steps, however long a frame is. With the backend at 1.00 and the clock at 1.05 it
    // takes three steps and stands at 1.06; a next frame at 1.07 then adds just one.
    constexpr double SecondsPerStep = 0.02;
    for (; _backendTime < GameTime::RealSinceStart(); _backendTime += SecondsPerStep)
        Backend.Update();
}

// --- Waiting ---

bool TestGame::Until(const std::function<bool()>& isSo, double seconds) {
    // Asks before the first step, so a condition that already holds costs no frame. The seconds
    // are counted in frames, not by the wall clock.
    for (double waited = 0; !isSo(); waited += FrameTime) {
        if (waited > seconds)
            return false;
        Step();
    }
    return true;
}

std::string TestGame::CurrentState() {
    for (const Ref<StateMachine>& machine : SceneObject::FindAll<StateMachine>()) {
        if (machine->CurrentState())
            return machine->CurrentState()->Name();
    }
    return {};
}

// Within the menu scene the name is compared with the state, elsewhere with the scene. Being there
// also means that the splash, the loading screen and its blackout are gone, since they would cover
// what the test wants to press.
bool TestGame::Reach(std::string_view stateOrScene, double seconds) {
    // Holds the function and not its result, so that each frame asks for the instance anew.
    auto screen = &LoadingScreenManager::Instance;
    auto isThere = [&] {
        bool isMenus = Scenes::Active() == "MainMenu";
        return (isMenus ? CurrentState() : Scenes::Active()) == stateOrScene && !Find("SplashWin") && screen() &&
               !screen()->LoadingWin()->Object().IsActive() && !screen()->Object().FindChild("_blackout")->IsActive();
    };
    if (Until(isThere, seconds))
        return true;
    std::cout << "Not " << stateOrScene << ", but the scene " << Scenes::Active() << " and the state '"
              << CurrentState()
              << "'. The loading screen is wanted by: " << (screen() ? Text::Join(screen()->Requesters(), ", ") : "")
              << '\n';
    return false;
}

bool TestGame::See(std::string_view name, double seconds) {
    return Until([&] { return static_cast<bool>(Find(name)); }, seconds);
}

// --- Objects ---

static bool Fits(const SceneObject& object, std::string_view path) {
    // Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path is the wanted
    // name.
    size_t slash = path.rfind('/');
    const std::string_view wanted = path.substr(slash + 1);
    // Most are others, and each frame asks all.
    if (!object.Name().starts_with(wanted))
        return false;
    // A copy goes by the name of its template, and a form for one kind of device by that of the window.
    std::string_view name = std::string_view(object.Name()).substr(0, object.Name().find("(Clone)"));
    // The length has to match exactly, so that a test can still ask for "Shop_Mobile" by its full
    // name, while "Shop" finds it too.
    for (std::string_view form : {"_Mobile", "_Desktop", "Mobile"}) {
        if (name.size() == wanted.size() + form.size() && name.ends_with(form))
            name.remove_suffix(form.size());
    }
    if (name != wanted)
        return false;
    if (slash == std::string_view::npos)
        return true;
    // The rest of the path may fit any ancestor, not just the parent. "Shop/Buy" finds
    // "Buy(Clone)" in "Panel" in "Shop_Mobile": "Panel" does not fit, the next one up does.
    for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) {
        if (Fits(*above, path.substr(0, slash)))
            return true;
    }
    return false;
}

// An inactive object hides everything below it. Parents come before their children, which decides
// what Find returns when several fit.
static void Collect(SceneObject& object, std::string_view path, std::vector<Ref<SceneObject>>& found) {
    if (!object.IsActive())
        return;
    if (Fits(object, path))
        found.push_back(&object);
    for (int i = 0; i < object.ChildCount(); i++)
        Collect(*object.Child(i), path, found);
}

std::vector<Ref<SceneObject>> TestGame::FindAll(std::string_view name) {
    std::vector<Ref<SceneObject>> found;
    for (const auto* roots : {&Lifecycle::SceneRoots(), &Lifecycle::KeptRoots()}) {
        for (SceneObject* root : *roots)
            Collect(*root, name, found);
    }
    return found;
}

Ref<SceneObject> TestGame::Find(std::string_view name) {
    auto found = FindAll(name);
    return found.empty() ? nullptr : found.front();
}

// Waits for the object to appear, but not for its text. Without a label it records a failure and
// returns an empty text, so the test goes on.
std::string TestGame::TextOf(std::string_view name) {
    Ref<Label> label = See(name) ? Find(name)->GetComponentInChildren<Label>() : nullptr;
    if (!label)
        ADD_FAILURE() << "No text " << name << " is to be seen";
    return label ? label->Text() : "";
}

// Empty when nothing keeps a press from it.
static std::string ObstacleTo(const Ref<SceneObject>& object) {
    if (auto control = object->GetComponent<Selectable>(); control && !control->IsInteractable())
        return "it is switched off";
    const Vector2 place = TestClient::Place(object).Position;
    // For the mouse, and for a finger.
    if (!Pointer::AcceptsPressAt(place) || !Pointer::AcceptsPressAt(place, 0))
        return "a press would come too soon";
    Ref<SceneObject> hit = Pointer::HitAt(place).Object;
    // A hit on a child counts, such as the label on a button.
    if (hit && hit->IsOrLiesUnder(*object))
        return "";
    if (hit)
        return "the pointer hits " + PathOf(*hit);
    // Only objects on a canvas must be hit by the pointer; for others it is enough that nothing
    // else is in the way.
    return Canvas::Of(*object) ? "the pointer hits nothing there" : "";
}

bool TestGame::Press(std::string_view name) {
    return PressWhenReachable([&] { return FindAll(name); }, name);
}

bool TestGame::Press(const Ref<SceneObject>& object) {
    // An inactive object gives an empty list, so the press waits for it to be shown instead of
    // failing at once.
    auto find = [&] { return object && object->IsActive() ? std::vector{object} : std::vector<Ref<SceneObject>>(); };
    return PressWhenReachable(find, object ? object->Name() : "an object");
}

bool TestGame::PressWhenReachable(const std::function<std::vector<Ref<SceneObject>>()>& find, std::string_view name) {
    std::string obstacle;
    std::optional<Vector2> place;
    auto standsFree = [&] {
        // Needs two frames in a row with a free object at nearly the same place. Seen at (100, 50)
        // and then at (100, 80), it is still moving; at (100, 80) once more, it is pressed.
        // Emptying the place each time makes a blocked frame start the count again.
        std::optional<Vector2> before = std::exchange(place, std::nullopt);
        obstacle = "it is not to be seen";
        for (const Ref<SceneObject>& object : find()) {
            obstacle = ObstacleTo(object);
            if (obstacle.empty()) {
                // Set in advance, as the message in case the time runs out while the object is
                // free but not at rest.
                obstacle = "it keeps moving";
                place = Place(object).Position;
                break;
            }
        }
        return place && before && Distance(Vector3(*place), Vector3(*before)) < 1;
    };
    if (!Until(standsFree)) {
        ADD_FAILURE() << name << " cannot be pressed: " << obstacle;
        TakePicture("CannotPress");
        return false;
    }
    PressAt(*place);
    return true;
}

void TestGame::SpeakEnglish() {
    LocalizationManager::SetLanguage(LocalizedLanguage::en_US);
    EXPECT_TRUE(Until([] { return !LocalizationManager::IsLoading(); }));
}

void TestGame::PressAt(const Place& place) {
    if (_isPhone)
        return Tap(place);
    MoveMouse(place);
    PressMouse(place);
    ReleaseMouse(place);
}

void TestGame::HideTesterTools(bool isHidden) {
    Services().SetHideDebugUi(isHidden);
    *FrameRateCounter::IsHidden = isHidden;
}

// --- Looking ---

void TestGame::Look(const std::string& name) {
    // Lets movements end first, as faults are looked for in the layout as it stands.
    constexpr double SecondsToRest = 0.7;
    Run(SecondsToRest);
    TakePicture(name);
    for (const auto& faults : {FindLayoutFaults(), FindCoveredControls(), FindSmallTexts()}) {
        for (const std::string& fault : faults)
            ADD_FAILURE() << name << ": " << fault;
    }
}

// The suffix keeps the pictures of phones and of other languages apart: "Shop" on a phone in
// English becomes build/pictures/Shop-phone.png.
std::string TestGame::PictureFile(const std::string& name) const {
    Files::MakeFolders("build/pictures");
    return "build/pictures/" + name + _pictureSuffix + ".png";
}

void TestGame::TakePicture(const std::string& name) {
    if (!Engine::Options().DrawsInMemory)
        return;
    // Letters become sharp once they have been drawn at the same size before.
    Drawing::Screenshot();
    Drawing::Screenshot();
    EXPECT_TRUE(Files::Write(PictureFile(name), Drawing::Screenshot().EncodePng()));
}

void TestGame::TakeStrip(const std::string& name, double seconds) {
    constexpr int Columns = 3, Rows = 2;
    Picture strip;
    for (int i = 0; i < Columns * Rows; i++) {
        // Time passes even when nothing is drawn, so that a test runs the same with and without
        // pictures.
        Run(seconds / (Columns * Rows));
        if (!Engine::Options().DrawsInMemory)
            continue;
        Picture frame = Drawing::Screenshot().Halved();
        if (strip.IsEmpty())
            strip = Picture(frame.Width * Columns, frame.Height * Rows);
        // Copies row by row, four bytes to a pixel. Frames of 640x360 make a strip of 1920x720;
        // the first goes to column 0 from row 360, the fifth (i = 4) to column 1 from row 0.
        for (int y = 0; y < frame.Height; y++)
            std::copy_n(frame.At(0, y), frame.Width * 4,
                        strip.At(i % Columns * frame.Width, (Rows - 1 - i / Columns) * frame.Height + y));
    }
    if (!strip.IsEmpty())
        EXPECT_TRUE(Files::Write(PictureFile(name), strip.EncodePng()));
}

// --- The backend ---

JsonValue TestGame::Operator(const std::string& call, const JsonValue& body) {
    return BackendCalls::AsOperator(Backend, call, body);
}

// Works on the backend directly, without the client, so it can be used before the client has
// started.
std::string TestGame::AddPlayer(const std::string& name) {
    std::string ouid = BackendCalls::AddPlayer(Backend, name);
    Operator("grant", JsonValue().Set("ouid", ouid).Set("unlocked", true));
    return ouid;
}

JsonValue TestGame::CallAs(const std::string& ouid, EndpointType service, const std::string& action,
                           const JsonValue& body) {
    return BackendCalls::As(Backend, ouid, service, action, body);
}

void TestGame::AnswerOnce(const std::string& path, ServerReply reply) {
    BackendCalls::AnswerOnce(Http.Handlers, path, std::move(reply));
}

bool TestGame::StartMatch(int32_t seed, IAiDifficulty difficulty) {
    // Only a tester chooses the shuffle.
    Operator("grant", JsonValue().Set("ouid", Ouid).Set("tester", true));
    constexpr int64_t FirstDeck = 1;
    // The answer to the request is ignored; whether it worked shows in the match scene being
    // reached.
    Services().Matching->MatchRequestAdd(
        {.deckId = FirstDeck, .matchMode = MatchMode::PracticeBattle, .aiDifficulty = difficulty, .matchSeed = seed},
        [](auto&&) {});
    return Reach(GameNetworkManager::MatchScene);
}
