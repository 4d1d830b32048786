#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "base/DateTime.h"
#include "localserver/LocalBackend.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/MatchRecords.h"
#include "tests/support/app/OtherThreads.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"

struct GameOptions {
    // Has never played. The game is at its first question then; else in the menu, with the first run behind the player.
    bool IsNew = false;
    bool IsPhone = false;
    // Uses the mouse, also where a phone's layout was asked for from outside.
    bool HasMouse = false;
    // May cheat.
    bool IsTester = false;
    // Has daily quests, and is greeted with them.
    bool HasQuests = false;
    // The calendar and the personal offer open at the start; else the player has seen both today.
    bool IsGreeted = false;
    // Of the screen in pixels; that of the usual device unless given.
    std::optional<std::pair<int, int>> Size = {};
    // Can draw, also when no pictures were asked for.
    bool Draws = false;
    // When it begins: always the same noon, so that no day, week or season ends in the middle of a test.
    DateTime Begin = DateTime::FromDate(2026, 12, 26, 12);
    // Puts things into the backend before the client starts.
    std::function<void(class TestGame& game)> Prepare = {};
};

// The whole client with its real content and the local backend, in the hands of a player:
//
//     TestGame game;
//     game.Press("_storeBtn");
//     EXPECT_TRUE(game.Reach("StoreState"));
//     game.Look("Store");
//
// Game time runs as fast as the machine can, and nothing is drawn but for a picture. From outside, PICTURES=1 writes
// what tests look at to build/pictures/, and LOOK=phone,ru_RU or LOOK=1920x1080 chooses layout, language and size.
class TestGame : public TestClient {
public:
    explicit TestGame(const GameOptions& options = {});
    virtual ~TestGame();

    FakeHttp Http;
    LocalServer::LocalBackend Backend;
    // The player's account, named Mia. Empty for a new player.
    std::string Ouid;
    static ServicesManager& Services() { return *ServicesManager::Instance(); }
    bool IsPhone() const { return _isPhone; }

    // --- Waiting: false when it is not so within that much game time ---

    static constexpr double Patience = 30;
    bool Until(const std::function<bool()>& isSo, double seconds = Patience);
    // A state of the menus, or a scene, with no loading screen over it.
    bool Reach(std::string_view stateOrScene, double seconds = Patience);
    bool See(std::string_view name, double seconds = Patience);
    static std::string CurrentState();

    // --- Objects: active ones by name, at any depth. "Shop/_buy" is a "_buy" anywhere below a "Shop" ---

    static Ref<SceneObject> Find(std::string_view name);
    static std::vector<Ref<SceneObject>> FindAll(std::string_view name);
    // Of its label, or the first one below it.
    std::string TextOf(std::string_view name);

    // Waits until it stands still and the pointer would hit it, then clicks, or taps on a phone. Else the test fails,
    // and tells what is in the way.
    bool Press(std::string_view name);
    bool Press(const Ref<SceneObject>& object);
    // For a test whose words or order of cards are English.
    void SpeakEnglish();
    // With a finger on a phone.
    void PressAt(const Place& place);
    // Who cheats is a tester, but pictures show what players see.
    static void HideTesterTools(bool isHidden = true);

    // --- Looking ---

    // Lets things come to rest, fails on a text that runs out of its box or a control outside the screen, and takes a
    // picture.
    void Look(const std::string& name);
    void TakePicture(const std::string& name);
    // Six pictures in one, spread over the time that follows.
    void TakeStrip(const std::string& name, double seconds);

    // --- The backend ---

    // A call of whoever runs it, such as "grant".
    JsonValue Operator(const std::string& call, const JsonValue& body);
    // A full account that has agreed to all documents and has the first run behind it. Answers its id.
    std::string AddPlayer(const std::string& name);
    // From another player's device.
    JsonValue CallAs(const std::string& ouid, EndpointType service, const std::string& action, const JsonValue& body);
    // One call goes wrong, or otherwise; then the backend answers as ever.
    void AnswerOnce(const std::string& path, ServerReply reply);

    // A practice match with the player's first deck, past the screens that lead there. True once the board shows.
    bool StartMatch(int32_t seed = 7, IAiDifficulty difficulty = IAiDifficulty::Novice);

protected:
    // In each frame: what is no work of the client.
    virtual void WorkBesideClient();

private:
    struct Settings;
    TestGame(const GameOptions& options, const Settings& settings);

    static void BeforeFrame();
    void RunBackend();
    bool PressWhenReachable(const std::function<std::vector<Ref<SceneObject>>()>& find, std::string_view name);
    std::string PictureFile(const std::string& name) const;

    static TestGame* _running;
    static const FrameSystem _beforeFrame;

    struct Push {
        std::string Ouid;
        std::string Type;
        std::string Payload;
    };
    std::deque<Push> _pushes;
    double _backendTime = 0;
    OtherThreads _otherThreads;
    bool _isPhone;
    std::string _pictureSuffix;
};
