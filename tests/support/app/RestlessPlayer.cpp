/*
 * Plays the game at random, to find out what haphazard input does to it. Move is the hurried way:
 * it draws a weighted kind of move and a pause, and looks for the way home when it has been in one
 * place for too long. Stroll, IsLedOn and IsHomeWithin let the game come to rest between presses
 * and prefer what has been pressed least. Both ways find their controls through EnabledControls
 * and IsReachable. Press and Carry first refuse what would end the visit, then note the move, so
 * that a failure can be told with the moves that led to it.
 */
#include "tests/support/app/RestlessPlayer.h"

#include <cstdlib>
#include <regex>
#include <set>

#include <gtest/gtest.h>

#include "base/Format.h"
#include "base/Text.h"
#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "engine/Scenes.h"
#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selectable.h"
#include "match/board/BoardState.h"
#include "match/session/GameNetworkManager.h"
#include "menu/navigation/MainMenuNavWin.h"
#include "menu/overlay/MainMenuOverlayView.h"
#include "social/quests/QuestChooseWin.h"
#include "store/rewards/RewardContainer.h"
#include "tests/support/app/LayoutFaults.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/WinManager.h"

namespace {

// The main menu is one scene with many states, so there the state counts as the place; elsewhere
// the scene does.
std::string Whereabouts() {
    return Scenes::Active() == "MainMenu" ? TestGame::CurrentState() : Scenes::Active();
}

// Compares with the text in the current language, so it holds after a change of language, too.
bool HasCaption(const SceneObject& control, const char* key) {
    const Ref<Label> caption = control.GetComponentInChildren<Label>();
    return caption && caption->Text() == Localized(key);
}

bool WouldEndTheVisit(Vector2 point) {
    // A finger also presses what it misses by a hair.
    const Vector2 meant = point + Pointer::WayToControl(point);
    const Ref<SceneObject> control = UiEvents::FindHandler<PointerClickHandler>(Pointer::HitAt(meant).Object);
    if (!control)
        return false;
    // The options' signs may swing below the pointer after this look, so the question that follows counts, too.
    const Ref<SceneObject> question = TestGame::Find("_genericBodyText");
    // The same confirm button serves other questions, which may be answered. Only the one about
    // logging out is refused.
    if (control->Name() == "_buttonConfirm" && question && HasCaption(*question, "logout.confirm.message"))
        return true;
    using enum OptionsData::Option;
    // Whoever has erased their data begins anew, and is home only after the first lessons.
    const char* keys[] = {OptionsData::KeyOf(Exit), OptionsData::KeyOf(Logout), OptionsData::KeyOf(GDPRErasure),
                          "options.buttons.exit"};
    return std::ranges::any_of(keys, [&](const char* key) { return HasCaption(*control, key); });
}

std::string Describe(Vector2 point) {
    const Ref<SceneObject> hit = Pointer::HitAt(point).Object;
    return Format("{0},{1} {2}", static_cast<int>(point.x), static_cast<int>(point.y), hit ? PathOf(*hit) : "");
}

}  // namespace

RestlessPlayer::RestlessPlayer(TestGame& game, unsigned seed) : _game(game), _chance(seed) {
    Log::SetConsole(std::getenv("TRACE"));
}

// --- Playing ---

void RestlessPlayer::Move() {
    // A value that is listed twice comes up twice as often: no pause at all has 2 chances in 12.
    constexpr double Pauses[] = {0, 0, 0.05, 0.1, 0.2, 0.3, 0.4, 0.5, 0.5, 0.7, 1, 2};
    constexpr int MovesOnAScreen = 70, MovesInAMatch = 400;
    // A failed ASSERT returns from this method only, so a caller that loops has to check for the
    // failure itself.
    ASSERT_FALSE(Engine::HasEnded()) << LastMoves();
    const bool hasStayed = std::exchange(_place, Whereabouts()) == Whereabouts();
    // The first move in a new place counts as 0. In menus the 72nd in a row makes it 71, which is
    // over 70 and starts the search for the way home.
    _movesHere = hasStayed ? _movesHere + 1 : 0;
    if (_movesHere > (_place == GameNetworkManager::MatchScene ? MovesInAMatch : MovesOnAScreen)) {
        _movesHere = 0;
        ASSERT_TRUE(FindWayHome()) << LastMoves();
    }
    // Asked anew, as the way home may have ended in another place.
    _visits[Whereabouts()]++;
    MakeMove();
    _game.Run(Pauses[Below(std::size(Pauses))]);
}

void RestlessPlayer::MakeMove() {
    // Each column of percentages adds up to 100. With less, some rolls would make no move at all;
    // with more, the last rows would come up less often than they say.
    static constexpr struct {
        void (RestlessPlayer::*Make)();
        size_t PercentInMenus, PercentInMatches;
    } Moves[] = {
        {&RestlessPlayer::PressControl, 46, 14},
        {&RestlessPlayer::PressInARow, 14, 4},
        {&RestlessPlayer::PressAnywhere, 10, 16},
        {&RestlessPlayer::Drag, 7, 50},
        {&RestlessPlayer::Hold, 6, 5},
        {&RestlessPlayer::LookCloser, 3, 4},
        {&RestlessPlayer::Scroll, 3, 1},
        {&RestlessPlayer::PressKey, 4, 3},
        {&RestlessPlayer::PressEscape, 5, 2},
        {&RestlessPlayer::Type, 2, 1},
    };
    const bool isInMatch = Scenes::Active() == GameNetworkManager::MatchScene;
    size_t roll = Below(100);
    // Takes each share off the roll until it fits into one. A roll of 50 in menus passes the 46 of
    // PressControl and leaves 4, which is below 14: PressInARow. In a match 50 shrinks to 36, 32
    // and 16, which is below 50: Drag.
    for (const auto& move : Moves) {
        const size_t percent = isInMatch ? move.PercentInMatches : move.PercentInMenus;
        if (roll < percent)
            return (this->*move.Make)();
        roll -= percent;
    }
}

// The less often pressed of a few, or he would never get far from the first screens.
void RestlessPlayer::PressControl() {
    constexpr int Candidates = 4;
    std::vector<Control> controls = EnabledControls();
    std::optional<Control> chosen = TakeAnyReachable(controls);
    if (!chosen)
        return PressAnywhere();
    // Each candidate is taken out of the list, so none is compared with itself. When the list runs
    // out, fewer than four are compared.
    for (int i = 1; i < Candidates; i++) {
        const std::optional<Control> other = TakeAnyReachable(controls);
        // Counted by path and not by object, so a control that is built again with its screen
        // keeps its count. On a tie the earlier one stays.
        if (other && _presses[PathOf(*other->Object)] < _presses[PathOf(*chosen->Object)])
            chosen = other;
    }
    _presses[PathOf(*chosen->Object)]++;
    Press(chosen->Point);
}

// A double click, or one press more, as quick as people are.
void RestlessPlayer::PressInARow() {
    constexpr double Pauses[] = {0, 0.05, 0.1, 0.15, 0.2, 0.25, 0.35, 0.45};
    // The point is chosen once and kept, even if the first press has put something else there.
    // Press checks it again each time.
    const Vector2 point = PointOfInterest();
    Press(point);
    // One or two more, so two or three presses in all.
    for (size_t more = 1 + Below(2); more > 0; more--) {
        _game.Run(Pauses[Below(std::size(Pauses))]);
        Press(point);
    }
}

void RestlessPlayer::PressAnywhere() {
    Press(Below(2) ? AnyPoint() : PointOfInterest());
}

void RestlessPlayer::Drag() {
    const Vector2 from = PointOfInterest();
    // Ends at any point or at something of interest, with even chances, and is not held before it
    // moves.
    Carry(from, Below(2) ? AnyPoint() : PointOfInterest(), 0);
}

// From a slow press to one that reads what the place is for.
void RestlessPlayer::Hold() {
    constexpr double Seconds[] = {0.3, 0.5, 1, 1, 2};
    const Vector2 point = PointOfInterest();
    // A drag that ends where it began: pressed, held for the drawn time and let go.
    Carry(point, point, Seconds[Below(std::size(Seconds))]);
}

void RestlessPlayer::LookCloser() {
    // A finger has no right button, so a long press takes its place.
    if (_game.IsPhone())
        return Hold();
    const Vector2 point = PointOfInterest();
    Note("right click " + Describe(point));
    _game.MoveMouse(point);
    _game.Click(point, MouseButton::Right);
}

void RestlessPlayer::Scroll() {
    if (_game.IsPhone())
        return Drag();
    const Vector2 point = PointOfInterest();
    Note("wheel " + Describe(point));
    // Down in two cases out of three, so that over time he gets further into a list.
    _game.Turn(point, {0, Below(3) ? -4.f : 4.f});
}

void RestlessPlayer::PressKey() {
    using enum Key;
    constexpr Key Keys[] = {Return, Return, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, PageDown, E};
    const Key key = Keys[Below(std::size(Keys))];
    Note("key " + ToString(key));
    _game.PressKey(key);
}

void RestlessPlayer::PressEscape() {
    Note("Escape");
    _game.PressKey(Key::Escape);
}

void RestlessPlayer::Type() {
    // Besides plain words there are letters beyond ASCII, an unclosed markup tag, format
    // placeholders, a lone space and a large negative number.
    constexpr const char* Texts[] = {"a", "Tom", "Zoë Ёж", "<b><size=900>", "{0} %s \\\"", " ", "-99999999999"};
    const char* text = Texts[Below(std::size(Texts))];
    Note(std::string("type ") + text);
    _game.Type(text);
}

// --- In no hurry ---

static constexpr double UsualRest = 0.8;

void RestlessPlayer::ComeToRest() {
    constexpr double LongestWait = 60;
    // Time for a press to call up the loading screen. Asked at once, the wait below could end
    // before the loading has begun.
    _game.Run(UsualRest);
    _game.Until(
        [] {
            // Without a manager the game does not count as at rest. If the minute runs out, play
            // simply goes on.
            const auto screen = LoadingScreenManager::Instance();
            return screen && screen->Requesters().empty();
        },
        LongestWait);
}

void RestlessPlayer::Stroll() {
    constexpr size_t PercentEscape = 15;
    _visits[Whereabouts()]++;
    std::vector<Control> controls = ReachableControls();
    // The search below takes the first of equals, so without shuffling the same control would win
    // each tie.
    std::ranges::shuffle(controls, _chance);
    const auto untried = std::ranges::min_element(
        controls, {}, [this](const Control& control) { return _presses[PathOf(*control.Object)]; });
    // The check for an empty list comes first, as there is nothing to press then. Otherwise Escape
    // is pressed in 15 of 100 cases.
    if (untried == controls.end() || Below(100) < PercentEscape) {
        PressEscape();
    } else {
        _presses[PathOf(*untried->Object)]++;
        Press(untried->Point);
    }
    _game.Run(UsualRest);
}

bool RestlessPlayer::SeesAnyControl() {
    constexpr int LongestWait = 60;
    // The tabs of some pages are all that there is to press on them.
    auto isOfScreen = [](const Control& control) {
        // The overlay never counts. The navigation counts except in the state "MainMenu", which
        // has controls of its own to wait for.
        return !control.Object->GetComponentInParents<MainMenuOverlayView>() &&
               (Whereabouts() != "MainMenu" || !control.Object->GetComponentInParents<MainMenuNavWin>());
    };
    // Looks once for each second of game time, and gives up after 60.
    for (int seconds = 0; seconds < LongestWait; seconds++, _game.Run(1)) {
        if (std::ranges::any_of(ReachableControls(), isOfScreen))
            return true;
    }
    return false;
}

bool RestlessPlayer::IsLedOn(const std::function<bool()>& isThere) {
    constexpr int MostPresses = 200;
    // All dialogs have the same buttons, so each view counts for itself.
    std::map<std::string, std::map<const SceneObject*, int>> tried;
    for (int presses = 0; presses < MostPresses; presses++) {
        if (isThere())
            return true;
        // What lies over the screen closes first, unless it wants an answer.
        const bool isInOptions = TestGame::Find("OptionsWin") && WinManager::Instance()->PopupCount() == 0;
        // Remembers how often each control was pressed in this view. A view that is met for the
        // first time gets Escape, and only if it comes up again are its controls tried.
        const auto [view, isNew] = tried.try_emplace(View());
        const bool wantsToClose = isNew || isInOptions;
        // An empty list makes PressLeastTried press Escape.
        std::vector<Control> controls = wantsToClose ? std::vector<Control>() : ReachableControls();
        // From left to right, so that Play comes after the chapter that it plays.
        std::ranges::stable_sort(controls, {}, [](const Control& control) { return control.Point.x; });
        // The first of the least tried is taken, so after the sorting that is the leftmost.
        PressLeastTried(controls, view->second);
        ComeToRest();
    }
    _game.TakePicture("NoWayOn");
    return false;
}

void RestlessPlayer::PressLeastTried(const std::vector<Control>& controls, std::map<const SceneObject*, int>& tried) {
    if (controls.empty())
        return PressEscape();
    // A control that was never pressed gets its entry here with a count of 0, and so goes before
    // those that were.
    const Control& next =
        *std::ranges::min_element(controls, {}, [&](const Control& each) { return tried[each.Object.Get()]; });
    tried[next.Object.Get()]++;
    Press(next.Point);
}

bool RestlessPlayer::IsHomeWithin(int presses) {
    constexpr std::string_view Shows[] = {"InitializationState", "RewardsState", "PackOpenState", "EndGameState",
                                          "SeasonRolloverState"};
    // Shows do not use up the caller's presses, but have a limit of their own, so that one that
    // never ends cannot keep the loop going.
    constexpr int MostInShows = 150;
    std::set<std::string> seen;
    std::map<const SceneObject*, int> tried;
    for (int inShows = 0; inShows < MostInShows;) {
        if (IsHome())
            return true;
        const bool isShow = Scenes::Active() != "MainMenu" || std::ranges::count(Shows, Whereabouts()) > 0;
        // With 2 presses allowed, the first two rounds outside shows find 2 and 1 and go on; the
        // third finds 0 and ends the search.
        if (!isShow && presses-- == 0)
            break;
        inShows += isShow;
        // There is none while the game starts anew in another language.
        const auto windows = WinManager::Instance();
        const bool isAsked = windows && windows->PopupCount() > 0 && !TestGame::Find("OptionsWin");
        // Escape has led nowhere from here.
        const bool isBackHere = !seen.insert(View()).second;
        // A question or a known view is left by its own buttons; anything else gets Escape first.
        // Escape is also what remains if there is no way out to press.
        PressLeastTried(isAsked || isBackHere ? WaysOut() : std::vector<Control>(), tried);
        ComeToRest();
    }
    _game.TakePicture("NoWayHome");
    return false;
}

// Enough to tell whether a press has changed anything.
std::string RestlessPlayer::View() {
    // Takes in the names of all selectable controls, whether they can be reached or not. A window
    // that opens or closes thus changes the view, while a new text on a label does not.
    std::string view = Whereabouts();
    for (const Ref<Selectable>& control : SceneObject::FindAll<Selectable>())
        view += control->Name();
    return view;
}

// --- The way home ---

bool RestlessPlayer::FindWayHome() {
    // Enough for some calls that are never answered, one after another.
    constexpr int MostAttempts = 300;
    // Some windows want an answer first, such as the choice of a quest.
    constexpr int AttemptsBeforeGuessing = 12;
    std::string place;
    int attemptsHere = 0;
    for (int attempt = 0; attempt < MostAttempts && !Engine::HasEnded(); attempt++) {
        _game.Run(1.2);
        if (IsHome())
            return true;
        // Counts stays as Move does: 0 on arrival, then one more for each attempt in the same
        // place.
        const bool hasStayed = std::exchange(place, Whereabouts()) == Whereabouts();
        attemptsHere = hasStayed ? attemptsHere + 1 : 0;
        // Escape in one case out of three, else a way out. If there is none, Escape again, and
        // after more than 12 attempts in the same place a press anywhere.
        if (Below(3) == 0)
            PressEscape();
        else if (!PressWayOut())
            attemptsHere > AttemptsBeforeGuessing ? PressAnywhere() : PressEscape();
    }
    const auto screen = LoadingScreenManager::Instance();
    // Names whoever still holds the loading screen, often the reason why nothing can be pressed.
    Note("lost; the loading screen is wanted by: " + (screen ? Text::Join(screen->Requesters(), ", ") : ""));
    _game.TakePicture("Lost");
    return false;
}

bool RestlessPlayer::PressWayOut() {
    const std::vector<Control> ways = WaysOut();
    // Drawn at random, so that one button that leads nowhere cannot block the others. The result
    // tells whether there was a way out, not whether it has worked.
    if (!ways.empty())
        Press(ways[Below(ways.size())].Point);
    return !ways.empty();
}

std::vector<RestlessPlayer::Control> RestlessPlayer::WaysOut() {
    // Matched against the names of objects, not their captions. "back" has to stand at the end,
    // alone or with "btn" or "button": "_backBtn" is a way out, "_background" is not.
    static const std::regex WayOut(
        "back(btn|button)?$|okbtn|close|cancel|confirm|continue|done|skip|anywhere|claim|rollover|later",
        std::regex::icase);
    std::vector<Control> controls = ReachableControls();
    const auto concede = std::ranges::find_if(
        controls, [](const Control& control) { return HasCaption(*control.Object, "options.buttons.concede"); });
    // Where conceding is offered it is the only way returned, so that no other button closes the
    // options again.
    if (concede != controls.end())
        return {*concede};
    // Quests go with a press beside them.
    if (const Ref<SceneObject> hint = TestGame::Find("QuestWin/_hint")) {
        // The background takes the press, but at the place of the hint, where the quest itself
        // should not be in the way.
        const Control board{TestGame::Find("QuestWin/_background"), TestClient::Place(hint).Position};
        if (IsReachable(board))
            return {board};
    }
    // Rewards must be opened, the cards of a pack turned, and a quest be chosen, before their screen leads on.
    std::erase_if(controls, [](const Control& control) {
        return !std::regex_search(control.Object->Name(), WayOut) &&
               !control.Object->GetComponentInParents<RewardContainer>() &&
               !control.Object->GetComponentInParents<QuestChooseWin>() &&
               !control.Object->GetComponentInParents<Card3D>();
    });
    return controls;
}

bool RestlessPlayer::IsHome() {
    auto canPlay = [] {
        const Ref<SceneObject> play = TestGame::Find("_controls/_playBtn");
        // The play button must really be reachable: a window over it means that he is not home
        // yet. If it is not found, no control equals it.
        return Whereabouts() == "MainMenu" && LoadingScreenManager::Instance()->Requesters().empty() &&
               std::ranges::any_of(ReachableControls(), [&](const Control& control) { return control.Object == play; });
    };
    if (!canPlay())
        return false;
    // Late answers may still open something.
    _game.Run(2);
    return canPlay();
}

// --- Hands and eyes ---

std::vector<RestlessPlayer::Control> RestlessPlayer::EnabledControls() {
    std::vector<Control> controls;
    for (const Ref<Component>& component : SceneObject::FindAll<Component>()) {
        // Colliders lie in the world behind the canvas and need another test in IsReachable.
        const bool isInWorld = dynamic_cast<Collider*>(component.Get());
        if (!isInWorld && !dynamic_cast<PointerClickHandler*>(component.Get()) &&
            !dynamic_cast<PointerDownHandler*>(component.Get()))
            continue;
        const Ref<SceneObject> object = &component->Object();
        const Ref<Selectable> selectable = object->GetComponent<Selectable>();
        // An object with several fitting components is listed once, by comparing it with the last
        // entry. One without a Selectable cannot be disabled and always counts.
        if ((!selectable || selectable->IsInteractable()) && (controls.empty() || controls.back().Object != object))
            controls.push_back({object, TestClient::Place(object).Position, isInWorld});
    }
    return controls;
}

bool RestlessPlayer::IsReachable(const Control& control) {
    const Ref<SceneObject> hit = Pointer::HitAt(control.Point).Object;
    // Something in the world can be pressed if nothing of the interface lies over it, and only in
    // the main menu. A control of the interface must be hit itself or through one of its children.
    return control.IsInWorld ? !hit && Scenes::Active() == "MainMenu" : hit && hit->IsOrLiesUnder(*control.Object);
}

std::vector<RestlessPlayer::Control> RestlessPlayer::ReachableControls() {
    std::vector<Control> controls = EnabledControls();
    std::erase_if(controls, [](const Control& control) { return !IsReachable(control); });
    return controls;
}

// Looks for one at a time: to check all controls would take a third of a visit.
std::optional<RestlessPlayer::Control> RestlessPlayer::TakeAnyReachable(std::vector<Control>& controls) {
    while (!controls.empty()) {
        // Swapping with the last entry makes removal cheap, at the price of the order. Unreachable
        // ones are dropped as well, so a second call on the same list does not check them again.
        std::swap(controls[Below(controls.size())], controls.back());
        const Control control = controls.back();
        controls.pop_back();
        if (IsReachable(control))
            return control;
    }
    return {};
}

Vector2 RestlessPlayer::AnyPoint() {
    const EngineOptions& screen = Engine::Options();
    // Whole pixels from 0 up to one less than the width, so the point stays on the screen.
    const auto x = static_cast<float>(Below(screen.Width));
    return {x, static_cast<float>(Below(screen.Height))};
}

// A card of the board, else a control.
Vector2 RestlessPlayer::PointOfInterest() {
    std::vector<Vector2> points;
    for (const Ref<BoardState>& board : SceneObject::FindAll<BoardState>()) {
        for (const Ref<Card3D>& card : board->GatherAllCards())
            points.push_back(Vector2(board->InputCamera->WorldToScreen(card->Transform().Position())));
    }
    // As long as the board has cards, controls are not looked at; PressControl finds those in a
    // match.
    if (!points.empty())
        return points[Below(points.size())];
    std::vector<Control> controls = EnabledControls();
    const std::optional<Control> control = TakeAnyReachable(controls);
    return control ? control->Point : AnyPoint();
}

void RestlessPlayer::Press(Vector2 point) {
    if (WouldEndTheVisit(point))
        return;
    // Noted before the press, so that the move is on record even if the press brings the game
    // down.
    Note("press " + Describe(point));
    _game.PressAt(point);
}

void RestlessPlayer::Carry(Vector2 from, Vector2 to, double secondsHeld) {
    constexpr int Steps = 4;
    if (WouldEndTheVisit(from))
        return;
    Note("drag " + Describe(from) + " to " + Describe(to));
    const bool isFinger = _game.IsPhone();
    // The mouse has to be over the place before its button goes down; a finger just lands there.
    if (!isFinger)
        _game.MoveMouse(from);
    isFinger ? _game.Touch(from, TouchPhase::Began) : _game.PressMouse(from);
    _game.Run(secondsHeld);
    // Four even steps, at 25, 50, 75 and 100 percent of the way, so the last one lies on the goal.
    for (int i = 1; i <= Steps; i++) {
        const Vector2 point = Lerp(from, to, static_cast<float>(i) / Steps);
        isFinger ? _game.Touch(point, TouchPhase::Moved) : _game.MoveMouse(point);
    }
    // One drag in twenty is disturbed by Escape while the pointer is still down. The release
    // follows in any case, or the next move would begin with a pressed button.
    if (Below(20) == 0)
        PressEscape();
    isFinger ? _game.Touch(to, TouchPhase::Ended) : _game.ReleaseMouse(to);
}

void RestlessPlayer::Note(const std::string& move) {
    constexpr size_t Remembered = 12;
    _lastMoves.push_back(Format("frame {0} in {1}: {2}", GameTime::FrameNumber(), Whereabouts(), move));
    // The variable only has to exist; its value does not matter. Flushing each line keeps the
    // trace complete up to a crash.
    if (std::getenv("TRACE"))
        std::cout << _lastMoves.back() << std::endl;
    // Keeps the latest twelve moves and drops the oldest.
    if (_lastMoves.size() > Remembered)
        _lastMoves.pop_front();
}

std::string RestlessPlayer::LastMoves() const {
    return Text::Join(std::vector(_lastMoves.begin(), _lastMoves.end()), "\n");
}
