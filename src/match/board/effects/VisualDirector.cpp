/*
 * Runs one visual effect: SetData aims it and puts cards into its holders, Play waits for the
 * sounds and starts the timelines, and EachFrame keeps the anchors on moving cards. _stage says
 * how far it has come. Cards are only borrowed: they go back when play completes, when they are
 * reset, on request, or when the effect is disabled or discarded. Effects can form a chain in
 * which one starts the next. AddPostCompletionDirector must come before SetData, and SetData
 * before Play.
 */
#include "match/board/effects/VisualDirector.h"

#include "audio/AudioPlaybackManager.h"
#include "audio/TimelineAudioAssetReceiptHelper.h"
#include "audio/timeline/PlayableDirectorController.h"
#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "engine/GameTime.h"
#include "engine/motion/Director.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Path.h"
#include "match/board/BoardState.h"
#include "match/board/effects/VisualDirectorData.h"
#include "ui/display/FollowTransform.h"

using enum VisualDirectorPosition;

ClassWide<bool> VisualDirector::LogDirectors;

DESCRIBE(VisualDirector, SplinePath, CardHolder, TargetHolder, ProgrammaticCardHolder, BattleHeight, MobileBattleHeight,
         OnlySingleInstance, DontParent, AlignSpline, DontWaitForComplete, HoldTime, RepeatableHoldTime,
         AttackReturnHoldTime, WaitForMoveComplete, DontResetTransforms, MatchInitialCardRotation,
         UpdateSourceRotations, UpdateTargetRotations, ConstantSourceTransformUpdate);

// In seconds. Sounds that aren't ready by then no longer hold the effect back.
static constexpr float LongestWaitForSounds = 8;

static Transform& VisualsOf(const Card3D& card) {
    return card.VisualsHolder ? card.VisualsHolder->Transform() : card.Transform();
}

// Only a direct child counts. A card that something else has taken over since then no longer lies
// in the holder.
static bool LiesIn(const Card3D& card, Ref<Transform> holder) {
    return holder && card.Object().Parent().Get() == &holder->Object();
}

// The card's position wins when both are given. SetData still doesn't bind that card, because a
// place rules out binding.
std::optional<Vector3> FxEnd::Position() const {
    return Card ? VisualsOf(*Card).Position() : Place;
}

// A card object can take on another identity while the effect runs. The id noted by Bind shows
// this, and such a card is treated as none.
Ref<Card3D> VisualDirector::BoundCard::IfUnchanged() const {
    return Card && Card->NetUid() == NetUid ? Card : nullptr;
}

VisualDirector::VisualDirector() = default;
VisualDirector::~VisualDirector() = default;

void VisualDirector::Created() {
    for (const auto& child : Object().Children()) {
        // Children whose names are values of the slot enum become the anchors of those slots. A
        // name that fits no slot is ignored.
        auto slot = DescribeEnum(Source).Find(child->Name());
        if (slot && size_t(*slot) < Positions.size())
            Positions[size_t(*slot)] = &child->Transform();
    }
    if (auto anchors = SplinePath ? SplinePath->Anchors() : std::vector<Ref<PathAnchor>>(); !anchors.empty()) {
        _sourceSplineAnchor = &anchors.front()->Transform();
        _targetSplineAnchor = &anchors.back()->Transform();
    }
    _followTransformControls = Object().GetComponentsInChildren<FollowTransform>(Inactive::Include);

    // The timelines alone start the particles, which would burst at the origin while the effect waits to be played.
    auto particles = Object().GetComponentsInChildren<ParticleSystem>(Inactive::Include);
    for (const auto& system : particles)
        system->SetPlaysWhenActivated(false);

    _timelines = Object().GetComponentsInChildren<Director>();
    _fxSfxHelper =
        AudioPlaybackManager::LoadPlayableDirectorsAudio(Object().GetComponentsInChildren<Director>(Inactive::Include));
    _playableController = Make<PlayableDirectorController>(_timelines, particles, WaitForMoveComplete);
    // The cards go back as soon as play completes, so they don't have to wait for the cleanup.
    _playableController->OnPlayComplete.Add(this, [this](auto&) {
        _stage = Stage::Fading;
        ResetReferences();
    });
    _playableController->OnReadyForCleanup.Add(this, [this](auto&) { StartRoutine(CleanUpAfterChain()); });
}

void VisualDirector::Disabled() {
    // With the routines stopped, what they would have undone later is undone here: the control
    // flag directly, and the attack mark in ResetReferences.
    StopAllRoutines();
    _playableController->Stop();
    _stage = Stage::Stopped;
    _allowExternalAnimationControl = true;
    ResetReferences();
    // A next effect that hasn't begun would never start, because EachFrame of this one starts it.
    // One that has begun is left to play on.
    if (_nextVisualDirector && !_nextVisualDirectorStarted)
        _nextVisualDirector->Discard();
}

void VisualDirector::Destroyed() {
    _fxSfxHelper->Unload();
}

void VisualDirector::Discard() {
    // Gives the cards back first, because they would be destroyed along with their holders.
    ResetReferences();
    ReleaseProgrammaticCardChildren();
    SceneObject::Destroy(&Object());
}

// --- Aiming ---

void VisualDirector::SetData(Ref<BoardState> board, PlayerControllerType owner, FxEnd source, FxEnd target,
                             Ref<IClientGameZone> targetLane) {
    if (!source.Place)
        Bind(_source, source.Card);
    if (!target.Place)
        Bind(_target, target.Card);
    // Read before the cards are parented, because Parent may move them onto their holders.
    const std::optional<Vector3> from = source.Position(), to = target.Position();
    // The path is moved before the anchors are placed, since anchors that lie beneath it would be
    // carried along.
    if (from && to)
        AlignPath(*from, *to);
    if (to)
        SetPosition(Target, *to);
    if (from)
        SetPosition(Source, *from);
    if (targetLane)
        SetPosition(TargetLane, targetLane->Transform().Position());
    // An effect that starts from a place and not from a card carries no cards.
    if (!source.Place) {
        Parent(_source, CardHolder);
        Parent(_target, TargetHolder);
    }
    // A card that the effect doesn't carry is moved by its zone, which leaves animating cards alone.
    if (source.Card && targetLane && !IsHeld(_source, CardHolder))
        source.Card->SetAnimating(false);
    if (board)
        PlaceBoardAnchors(*board, owner, source.Card, target.Card);

    if (_nextVisualDirector) {
        // ResetReferences may have emptied _source and _target by the time the next effect starts,
        // so the handler keeps copies. A card that has changed its identity by then is passed on
        // as none, while a fixed place is passed on as it was given.
        OnNextVisualDirectorStart.Add([=, first = _source, second = _target](VisualDirector& next) {
            next.SetData(board, owner, source.Place ? source : FxEnd(first.IfUnchanged()),
                         target.Place ? target : FxEnd(second.IfUnchanged()), targetLane);
        });
    }
    for (const auto& control : CustomDataControls())
        control->OnDirectorSetData({board, _source.Card, _target.Card, &Transform(), owner});
}

void VisualDirector::Bind(BoundCard& bound, Ref<Card3D> card) {
    // Another card takes the binding only after the old one has been given back. The same card
    // stays in its holder and just has its id read again.
    if (bound.Card != card)
        Release(bound, &bound == &_source ? CardHolder : TargetHolder);
    bound = {card, card ? card->NetUid() : CardNetUid::GetInvalid()};
    if (card)
        card->OnReset.Add(this, &VisualDirector::HandleCardReset);
}

void VisualDirector::AlignPath(const Vector3& from, const Vector3& to) {
    if (SplinePath) {
        SplinePath->Transform().SetPosition(from);
        if (AlignSpline)
            SplinePath->Transform().LookAt(to);
    }
    if (_nextVisualDirector && !_nextVisualDirectorStarted)
        _nextVisualDirector->AlignPath(from, to);
}

void VisualDirector::Parent(const BoundCard& bound, Ref<::Transform> holder) const {
    Ref<Card3D> card = bound.IfUnchanged();
    if (DontParent || !card || !holder)
        return;
    // MatchInitialCardRotation turns the holder like the card and takes precedence. Otherwise the
    // card turns like the holder, unless DontResetTransforms is set.
    if (MatchInitialCardRotation)
        holder->SetRotation(card->Transform().Rotation());
    else if (!DontResetTransforms)
        card->Transform().SetRotation(holder->Rotation());
    card->Object().SetParent(&holder->Object(), Placement::KeepWorld);
    // The card has kept its place in the world so far, and this brings it to the holder's origin.
    // With DontResetTransforms alone it stays where it was.
    if (MatchInitialCardRotation || !DontResetTransforms)
        card->Transform().SetLocalPosition(Vector3::Zero);
}

void VisualDirector::SetPosition(VisualDirectorPosition slot, const Vector3& position) {
    if (auto anchor = GetPositionTransform(slot)) {
        anchor->SetPosition(position);
        if (auto end = slot == Source ? _sourceSplineAnchor : slot == Target ? _targetSplineAnchor : nullptr)
            end->SetPosition(position);
    }
    for (const auto& follow : _followTransformControls) {
        if (follow)
            follow->UpdateFollowers();
    }
    // Passed down the whole chain, so that later effects have their anchors in place before their
    // turn.
    if (_nextVisualDirector)
        _nextVisualDirector->SetPosition(slot, position);
}

// A slot without an anchor answers with the effect's own position.
Vector3 VisualDirector::GetPosition(VisualDirectorPosition slot) const {
    auto anchor = GetPositionTransform(slot);
    return (anchor ? *anchor : Transform()).Position();
}

Ref<Transform> VisualDirector::GetPositionTransform(VisualDirectorPosition slot) const {
    return size_t(slot) < Positions.size() ? Positions[size_t(slot)] : nullptr;
}

void VisualDirector::SetCustomComponentData(const std::any& data) {
    if (!data.has_value())
        return;
    for (const auto& control : CustomDataControls())
        control->SetData(data);
    if (_nextVisualDirector)
        _nextVisualDirector->SetCustomComponentData(data);
}

std::vector<Ref<CustomVisualDirectorDataController>> VisualDirector::CustomDataControls() const {
    return Object().GetComponentsInChildren<CustomVisualDirectorDataController>(Inactive::Include);
}

// SetData adds the handler that passes the data on only if the next effect is known by then.
void VisualDirector::AddPostCompletionDirector(Ref<VisualDirector> next) {
    _nextVisualDirector = next;
    _nextVisualDirectorStarted = false;
}

// --- Playing ---

void VisualDirector::Play() {
    if (!IsActiveAndEnabled())
        return;
    if (*LogDirectors)
        Log::Info(Format("{0} VisualDirector {1}", GameTime::FrameNumber(), Name()));
    StartRoutine(StartPlay());
    // From here until the effect's own timeline is complete, RequestAnimationControl refuses to
    // let a card go.
    _allowExternalAnimationControl = false;
    // Only a card that lies in its holder is marked as animating. Others are still moved by their
    // zones.
    if (IsHeld(_source, CardHolder))
        _source.Card->SetAnimating(true);
    if (IsHeld(_target, TargetHolder))
        _target.Card->SetAnimating(true);
}

Routine VisualDirector::StartPlay() {
    _stage = Stage::WaitingForSounds;
    _startedAt = GameTime::ExactNow();
    // The cards are shown from now on, and must wait in their first pose.
    for (const auto& timeline : _timelines)
        timeline->Evaluate();
    co_await WaitUntil([this] { return _fxSfxHelper->AreSoundsReady() || HasPassed(LongestWaitForSounds); });

    _stage = Stage::Playing;
    // The clock starts again, so the hold times count from the start of play and leave out the
    // wait for sounds.
    _startedAt = GameTime::ExactNow();
    if (AttackReturnHoldTime > 0)
        StartRoutine(TrackAttackReturnHoldTime());
    for (const auto& control : CustomDataControls())
        control->OnDirectorPlay({nullptr, _source.Card, _target.Card, &Transform()});
    _playableController->Play();

    co_await WaitUntil([this] { return IsOwnTimelineComplete(); });
    _allowExternalAnimationControl = true;
    OnTimelineCompleteInternal(*this);
}

Routine VisualDirector::TrackAttackReturnHoldTime() {
    if (_source.Card)
        _source.Card->ReturningFromAttack = true;
    // If the effect completes or is disabled earlier, ResetReferences clears the mark instead.
    co_await WaitUntil([this] { return HasPassed(AttackReturnHoldTime); });
    if (auto card = _source.IfUnchanged())
        card->ReturningFromAttack = false;
}

// Callers know only the first effect of a chain, so it stays to answer for the others.
Routine VisualDirector::CleanUpAfterChain() {
    co_await WaitForComplete(this);
    OnReadyForCleanup(*this);
}

bool VisualDirector::HasPassed(float seconds) const {
    return GameTime::ExactNow() - _startedAt >= seconds;
}

// Before play the answer is false, and after it true. During play HoldTime can cut the wait short:
// with DontWaitForComplete and a HoldTime of 0.5, timelines of 2 seconds count as complete after
// half a second. WaitForMoveComplete rules this out.
bool VisualDirector::IsOwnTimelineComplete() const {
    if (_stage != Stage::Playing)
        return _stage > Stage::Playing;
    return (DontWaitForComplete && !WaitForMoveComplete && HasPassed(HoldTime)) ||
           _playableController->IsTimelineComplete();
}

// Asks down the chain, so the first effect counts as complete only when the last one does.
bool VisualDirector::IsTimelineComplete() const {
    return IsOwnTimelineComplete() && (!_nextVisualDirector || _nextVisualDirector->IsTimelineComplete());
}

// An effect that hasn't been created yet counts as playing, and so does one that waits for its
// sounds.
bool VisualDirector::CurrentlyPlaying() const {
    return !_playableController || _stage == Stage::WaitingForSounds || _playableController->TimelinesArePlaying();
}

RoutineWait VisualDirector::WaitForComplete(Ref<VisualDirector> director) {
    return WaitUntil([director] { return !director || director->IsTimelineComplete(); });
}

void VisualDirector::EachFrame() {
    if (_stage == Stage::Playing)
        FollowCards();
    if (_nextVisualDirector && !_nextVisualDirectorStarted && IsOwnTimelineComplete()) {
        // Set first, so that the next effect is started only once. Its data must arrive before
        // Play, which marks only cards that already lie in a holder.
        _nextVisualDirectorStarted = true;
        OnNextVisualDirectorStart(*_nextVisualDirector);
        _nextVisualDirector->Play();
    }
}

void VisualDirector::FollowCards() {
    // The visuals of a card are rolled by half a turn.
    auto turnLike = [this](VisualDirectorPosition slot, const Card3D& card) {
        if (auto anchor = GetPositionTransform(slot))
            anchor->SetRotation(VisualsOf(card).Rotation() * Quaternion::AngleAxis(180, Vector3::Forward));
    };
    // A card in its holder is left out, because there it moves with the effect. The position of a
    // free target is followed in any case, that of a free source only with
    // ConstantSourceTransformUpdate.
    if (auto target = _target.IfUnchanged(); target && !LiesIn(*target, TargetHolder)) {
        SetPosition(Target, VisualsOf(*target).Position());
        if (UpdateTargetRotations)
            turnLike(Target, *target);
    }
    if (auto source = _source.IfUnchanged(); source && !LiesIn(*source, CardHolder)) {
        if (ConstantSourceTransformUpdate)
            SetPosition(Source, VisualsOf(*source).Position());
        if (UpdateSourceRotations)
            turnLike(Source, *source);
    }
}

// --- Cards ---

bool VisualDirector::IsHeld(const BoundCard& bound, Ref<::Transform> holder) {
    return bound.IfUnchanged() && LiesIn(*bound.Card, holder);
}

void VisualDirector::Release(const BoundCard& bound, Ref<::Transform> holder) const {
    // A card with another parent is left alone, so the next effect in a chain keeps a card that it
    // has already taken over.
    if (!bound.Card || !LiesIn(*bound.Card, holder))
        return;
    if (bound.IfUnchanged())
        bound.Card->SetAnimating(false);
    // A card that is used for something else by now is set free as well: it must not end with the effect.
    bound.Card->Object().SetParent(nullptr, Placement::KeepWorld);
}

void VisualDirector::ResetReferences() {
    // The cards are released before the bindings are emptied, because Release needs both the card
    // and its id. A second call finds nothing bound and changes nothing.
    Release(_source, CardHolder);
    Release(_target, TargetHolder);
    if (auto source = _source.IfUnchanged(); source && AttackReturnHoldTime > 0)
        source->ReturningFromAttack = false;
    for (BoundCard* bound : {&_source, &_target}) {
        if (bound->Card)
            bound->Card->OnReset.RemoveAll(this);
        *bound = {};
    }
}

void VisualDirector::HandleCardReset(Card3D& card) {
    // The binding is emptied before Release runs, so nothing that the release sets off finds the
    // card still bound. Both ends are checked, since one card may be source and target at once.
    if (_source.Card.Get() == &card)
        Release(std::exchange(_source, {}), CardHolder);
    if (_target.Card.Get() == &card)
        Release(std::exchange(_target, {}), TargetHolder);
}

bool VisualDirector::HasCardControl(CardNetUid card) const {
    return (_source.Card && _source.Card->NetUid() == card) || (_target.Card && _target.Card->NetUid() == card);
}

bool VisualDirector::RequestAnimationControl(CardNetUid card) {
    if (!_allowExternalAnimationControl || !HasCardControl(card))
        return false;
    // The binding outlasts the release, so a repeated request is granted again. Release then finds
    // the card outside the holder and does nothing.
    if (_source.NetUid == card)
        Release(_source, CardHolder);
    if (_target.NetUid == card)
        Release(_target, TargetHolder);
    return true;
}

void VisualDirector::SetSourceActive(bool isActive) {
    if (auto card = _source.IfUnchanged())
        card->Object().SetActive(isActive);
}

void VisualDirector::SetTargetActive(bool isActive) {
    if (auto card = _target.IfUnchanged())
        card->Object().SetActive(isActive);
}

void VisualDirector::AddProgrammaticCardChild(Ref<Card3D> card) {
    // Unlike a bound card, this one keeps its local pose, so its place in the world now depends on
    // the holder.
    if (card && ProgrammaticCardHolder)
        card->Object().SetParent(&ProgrammaticCardHolder->Object(), Placement::KeepLocal);
}

void VisualDirector::ReleaseProgrammaticCardChildren() {
    if (!ProgrammaticCardHolder)
        return;
    for (const auto& child : ProgrammaticCardHolder->Object().Children())
        child->SetParent(nullptr, Placement::KeepWorld);
}
