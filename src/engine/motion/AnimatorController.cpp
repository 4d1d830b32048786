/*
 * Loads controllers and turns the names in their files into places in lists. The loader decodes a
 * ControllerFile and passes it to Finish; Make then fills triggers, floats and clips before the
 * layers, because states look these up. FindCovers needs all layers to be there, and CheckNeeds
 * compares the result with what AnimatorNeeds objects ask for. Names that are not found are logged
 * and left out, and the controller is still made.
 */
#include "engine/motion/AnimatorController.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "engine/motion/MotionText.h"

DESCRIBE(AnimatorController) {}
DESCRIBE(StateBehaviour) {}

namespace {

// A file below content/animators/.
struct StateFile {
    DESCRIBED(StateFile)

    std::string clip;
    // Several clips in place of one, each by the value of the float `by` at which it is shown alone.
    std::map<float, std::string> poses;
    std::string by;
    // Has no effect when `next` names a state of the layer.
    bool loop = false;
    std::string next;
    // Seconds that the change from this state to another takes; 0 changes at once.
    float blend = 0;
    // From the name of a trigger to that of a state in the same layer. Their order counts: the
    // first that is set is followed.
    OrderedMap<std::string, std::string> triggers;
    std::vector<Ptr<StateBehaviour>> behaviours;
};

struct LayerFile {
    DESCRIBED(LayerFile)

    std::string name;
    // Empty or unknown, it gives the first state.
    std::string entry;
    // Followed from whatever state the layer is in, unless that state has a transition of its own
    // for a trigger that is set.
    OrderedMap<std::string, std::string> triggers;
    OrderedMap<std::string, StateFile> states;
};

DESCRIBE(StateFile, clip, poses, by, loop, next, blend, triggers, behaviours);
DESCRIBE(LayerFile, name, entry, triggers, states);

}  // namespace

// Turns the names in a controller's file into places in the controller's lists.
class ControllerFile : public Record {
    DESCRIBED(ControllerFile, Record)

public:
    static Ptr<LoadedAsset> Finish(Ptr<ControllerFile> file, const std::string& path);

private:
    using Names = OrderedMap<std::string, std::string>;

    Ptr<AnimatorController> Make();
    void MakeLayer(const LayerFile& file);
    void MakeState(const LayerFile& layer, const std::string& name, const StateFile& file);
    // False when any of them changes with time.
    bool AddPoses(AnimatorController::State& state, const StateFile& file);
    std::vector<AnimatorController::Transition> TransitionsOf(const Names& triggers, const LayerFile& layer);
    void FindCovers();
    void CheckNeeds();

    // An empty name is none.
    int Find(int index, std::string_view name, std::string_view what);
    int FindState(const LayerFile& layer, const std::string& name);
    void Fail(const std::string& what) { Log::Error("animators/" + _path + ": " + _reading + what); }

    std::vector<std::string> triggers;
    OrderedMap<std::string, float> floats;
    std::vector<LayerFile> layers;
    OrderedMap<std::string, Ptr<AnimationClip>> clips;

    std::string _path;
    // The layer or state that is being read, for error lines.
    std::string _reading;
    Ptr<AnimatorController> _made;
};

DESCRIBE(ControllerFile, triggers, floats, layers, clips);

static const AssetLoader loadsControllers(AnimatorController::StaticClass, "animators", {".yaml"}, [](AssetFile& file) {
    return MotionText::Decode<ControllerFile>(file, &ControllerFile::Finish);
});

Ptr<LoadedAsset> ControllerFile::Finish(Ptr<ControllerFile> file, const std::string& path) {
    // Set before anything else, as each error line names the file.
    file->_path = path;
    auto made = file->Make();
    file->CheckNeeds();
    return made;
}

Ptr<AnimatorController> ControllerFile::Make() {
    // The `::` is needed, since the method of the same name hides the function.
    _made = ::Make<AnimatorController>();
    _made->_triggers = triggers;
    for (const auto& [name, value] : floats)
        _made->_floats.push_back({name, value});
    for (const auto& [name, clip] : clips) {
        // A clip that could not be read is empty.
        _made->_clips.push_back(clip ? clip : ::Make<AnimationClip>());
        // FindClip goes by this name, so it has to be there before the layers are made.
        _made->_clips.back()->Name = name;
    }
    for (const LayerFile& layer : layers)
        MakeLayer(layer);
    FindCovers();
    return _made;
}

int ControllerFile::Find(int index, std::string_view name, std::string_view what) {
    // Names that may be left out, such as `next` or `by`, give -1 without an error line.
    if (index < 0 && !name.empty())
        Fail("there is no " + std::string(what) + " " + std::string(name));
    return index;
}

// Gives the place in the file, so a state can lead to one that has not been made yet. This holds
// because MakeLayer adds one state for each entry, in the same order; leaving one out would shift
// all that follow.
int ControllerFile::FindState(const LayerFile& layer, const std::string& name) {
    return Find(Lists::IndexOf(layer.states, name, &std::pair<std::string, StateFile>::first), name, "state");
}

void ControllerFile::MakeLayer(const LayerFile& file) {
    _reading = file.name + ": ";
    auto& layer = _made->_layers.emplace_back();
    layer.Name = file.name;
    layer.EntryState = std::max(0, FindState(file, file.entry));
    layer.Transitions = TransitionsOf(file.triggers, file);
    for (const auto& [name, state] : file.states)
        MakeState(file, name, state);
    _reading.clear();
}

std::vector<AnimatorController::Transition> ControllerFile::TransitionsOf(const Names& named, const LayerFile& layer) {
    std::vector<AnimatorController::Transition> transitions;
    for (const auto& [trigger, state] : named) {
        int index = Find(_made->FindTrigger(trigger), trigger, "trigger");
        int to = FindState(layer, state);
        // A transition without its trigger or its state is dropped, so that Animator can use both
        // as places without checking them.
        if (index >= 0 && to >= 0)
            transitions.push_back({index, to});
    }
    return transitions;
}

void ControllerFile::MakeState(const LayerFile& layer, const std::string& name, const StateFile& file) {
    _reading = layer.name + "." + name + ": ";
    AnimatorController::State state{};
    state.Name = name;
    state.FullName = layer.name + "." + name;
    // Made from the full name, so Play by hash needs the hash of "Layer.State", not of the short
    // name.
    state.Hash = MurmurHash3::Hash(state.FullName);
    state.Blend = file.blend;
    state.NextState = FindState(layer, file.next);
    // A state that leads to another plays once, and its end moves the layer on.
    state.Loops = file.loop && state.NextState < 0;
    state.Transitions = TransitionsOf(file.triggers, layer);
    state.Behaviours = file.behaviours;
    // Animator calls behaviours without checking for null.
    std::erase(state.Behaviours, nullptr);
    state.ChoosingFloat = Find(_made->FindFloat(file.by), file.by, "float");
    bool isStill = AddPoses(state, file);
    // Tells Animator that the layer may sleep once the state has been shown to its end. A loop
    // qualifies only if nothing in its clips changes; a next state or a behaviour needs each
    // frame.
    state.ComesToRest = state.NextState < 0 && state.Behaviours.empty() && (!state.Loops || isStill);
    _made->_layers.back().States.push_back(std::move(state));
}

// A `clip` replaces all `poses`. The state is as long as its longest clip, and one without any
// clip has length 0 and counts as still.
bool ControllerFile::AddPoses(AnimatorController::State& state, const StateFile& file) {
    auto poses = file.poses;
    if (!file.clip.empty())
        poses = {{0, file.clip}};
    if (poses.size() > 1 && state.ChoosingFloat < 0)
        Fail("several poses need a float to choose between them, named by `by`");
    bool isStill = true;
    for (const auto& [at, clip] : poses) {
        int index = Find(_made->FindClip(clip), clip, "clip");
        if (index < 0)
            continue;
        state.Poses.push_back({at, index});
        state.Length = std::max(state.Length, _made->_clips[index]->Length);
        isStill &= _made->_clips[index]->IsStill();
    }
    return isStill;
}

void ControllerFile::FindCovers() {
    std::set<std::string> below;
    for (auto& layer : _made->_layers) {
        std::set<std::string> own;
        for (const auto& state : layer.States) {
            for (const auto& pose : state.Poses) {
                // Only the part before the dot counts: "position.x" in one layer and "position.y"
                // in another are both "position" and so overlap.
                for (const AnimationCurve& curve : _made->_clips[pose.Clip]->Curves)
                    own.insert(curve.Path + '|' + curve.Component + '|' + curve.Field.substr(0, curve.Field.find('.')));
            }
        }
        // Compared before its own values are added, so a layer covers only what those before it
        // move; the first one covers nothing.
        layer.Covers = std::ranges::any_of(own, [&](const std::string& value) { return below.contains(value); });
        below.merge(own);
    }
}

// Only logs what is missing. A state may be in any layer and is looked for by its short name.
void ControllerFile::CheckNeeds() {
    for (const AnimatorNeeds* needs : AnimatorNeeds::All()) {
        if (needs->Controller != _path)
            continue;
        for (const std::string& state : needs->States) {
            bool isThere = std::ranges::any_of(_made->_layers, [&](const auto& layer) {
                return Lists::IndexOf(layer.States, state, &AnimatorController::State::Name) >= 0;
            });
            if (!isThere)
                Fail("lacks the state " + state + ", which the game waits for");
        }
        for (const std::string& trigger : needs->Triggers) {
            if (_made->FindTrigger(trigger) < 0)
                Fail("lacks the trigger " + trigger + ", which the game sets");
        }
    }
}

double AnimatorController::State::InClip(double seconds) const {
    // After 5 seconds, a loop of 2 seconds is at 1. Without a loop the seconds may go past the
    // end, and a length of 0 is kept from `fmod`, which would give no number.
    return Loops && Length > 0 ? std::fmod(seconds, Length) : seconds;
}

int AnimatorController::FindLayer(std::string_view name) const {
    return Lists::IndexOf(_layers, name, &Layer::Name);
}
int AnimatorController::FindTrigger(std::string_view name) const {
    return Lists::IndexOf(_triggers, name);
}
int AnimatorController::FindFloat(std::string_view name) const {
    return Lists::IndexOf(_floats, name, &NamedFloat::Name);
}
int AnimatorController::FindClip(std::string_view name) const {
    return Lists::IndexOf(_clips, name, &AnimationClip::Name);
}

// The list is made at the first call, so AnimatorNeeds objects that are static in other files can
// register whatever the order in which they are built.
static std::vector<const AnimatorNeeds*>& AllNeeds() {
    static std::vector<const AnimatorNeeds*> all;
    return all;
}

AnimatorNeeds::AnimatorNeeds(std::string controller, std::initializer_list<std::string> states,
                             std::initializer_list<std::string> triggers)
    : Controller(std::move(controller)), States(states), Triggers(triggers) {
    // The address is kept and not removed again, so the object has to live as long as controllers
    // are loaded.
    AllNeeds().push_back(this);
}

const std::vector<const AnimatorNeeds*>& AnimatorNeeds::All() {
    return AllNeeds();
}
