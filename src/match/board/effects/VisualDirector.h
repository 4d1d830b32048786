#pragma once

#include <any>
#include <array>
#include <optional>
#include <vector>

#include "base/ClassWide.h"
#include "base/Enum.h"
#include "base/Math.h"
#include "config/match/MatchIds.h"
#include "engine/Component.h"
#include "match/session/PlayerControllerType.h"

class BoardState;
class Card3D;
class CustomVisualDirectorDataController;
class FollowTransform;
class IClientGameZone;
class PlayableDirectorController;
class TimelineAudioAssetReceiptHelper;

// The places that an effect may ask for. In the static, preview, repeat and deck places, "player" and "opponent" are
// the sides of this client; in all others they are seen from the effect's owner.
ENUM(VisualDirectorPosition, int32_t, Source, Target, OwnerAvatar, OpponentAvatar, StaticTopLeft, StaticTopRight,
     StaticTopMiddle, StaticBottomLeft, StaticBottomRight, StaticBottomMiddle, StaticLeftVertical, StaticRightVertical,
     OwnerLeft, OwnerRight, OwnerMiddle, OpponentLeft, OpponentRight, OpponentMiddle, OwnerLeftVertical,
     OwnerRightVertical, OpponentLeftVertical, OpponentRightVertical, SourceLane, SourceLaneHorizontal,
     SourceLaneVertical, TargetLane, TargetLaneHorizonal, TargetLaneVertical, ProgrammaticStart, PlayerPreview,
     OpponentPreview, OwnerBattle, OpponentBattle, OpponentPreviewRight, PlayerPreviewRight, PlayerRepeatPosition0,
     PlayerRepeatPosition1, PlayerRepeatPosition2, OpponentRepeatPosition0, OpponentRepeatPosition1,
     OpponentRepeatPosition2, PlayerDeck, OpponentDeck, CountOf, Invalid = CountOf);

// One end of an effect: a card, which may be none, or a place on the board.
struct FxEnd {
    FxEnd(std::nullptr_t) {}
    FxEnd(Ref<Card3D> card) : Card(card) {}
    FxEnd(const Vector3& place) : Place(place) {}

    // Where the card's picture is, or the fixed place. None for no card.
    std::optional<Vector3> Position() const;

    Ref<Card3D> Card;
    std::optional<Vector3> Place;
};

// Plays the effect on whose root it stands: puts its anchors where things are on the board, holds the cards while its
// timelines move them, and starts the effect that is chained to it.
//
//     director->SetData(board, owner, attacker, target);
//     director->Play();
//     co_await VisualDirector::WaitForComplete(director);
class VisualDirector : public Component {
    DESCRIBED(VisualDirector, Component)

public:
    Event<VisualDirector&> OnTimelineCompleteInternal;
    // Raised when the effect's particles have gone. Whoever listens destroys the object.
    Event<VisualDirector&> OnReadyForCleanup;
    Event<VisualDirector&> OnNextVisualDirectorStart;

    // No second effect of the same definition plays at the same time.
    bool OnlySingleInstance = false;
    // Seconds between the starts of the effects of a repeatable chain.
    float RepeatableHoldTime = 0;
    bool IsPartOfRepeatableDef = false;

    static ClassWide<bool> LogDirectors;

    VisualDirector();
    ~VisualDirector() override;

    // ---- Aiming ----

    // Once, before it plays. The effects that are chained to it by then are aimed alike when they start.
    void SetData(Ref<BoardState> board, PlayerControllerType owner, FxEnd source, FxEnd target,
                 Ref<IClientGameZone> targetLane = nullptr);
    // Outside of a match, or without regard to the board. A target that was given before stays.
    void SetData(Ref<Card3D> source) { SetData(nullptr, PlayerControllerType::Count, source, _target.IfUnchanged()); }

    // Both also reach the chained effects.
    void SetPosition(VisualDirectorPosition slot, const Vector3& position);
    void SetCustomComponentData(const std::any& data);
    // Where the anchor is; the effect's own position when it has no such anchor.
    Vector3 GetPosition(VisualDirectorPosition slot) const;
    Ref<::Transform> GetPositionTransform(VisualDirectorPosition slot) const;

    // Chains another effect to this one, which owns it until it starts.
    void AddPostCompletionDirector(Ref<VisualDirector> next);

    // ---- Playing ----

    void Play();
    // Of the whole chain. An effect that was stopped counts as complete.
    bool IsTimelineComplete() const;
    bool IsOwnTimelineComplete() const;
    bool CurrentlyPlaying() const;
    // Also ends when there is no director, or when it is destroyed.
    static RoutineWait WaitForComplete(Ref<VisualDirector> director);
    // Lets its cards go and destroys its object, with all chained effects that have not started.
    void Discard();

    // ---- Cards ----

    bool HasCardControl(CardNetUid card) const;
    // Lets the card go if the effect is complete.
    bool RequestAnimationControl(CardNetUid card);
    void SetSourceActive(bool isActive);
    void SetTargetActive(bool isActive);
    void AddProgrammaticCardChild(Ref<Card3D> card);
    void ReleaseProgrammaticCardChildren();

private:
    enum class Stage { Idle, WaitingForSounds, Playing, Fading, Stopped };

    // Cards are pooled: one that has got another net uid is no longer the effect's.
    struct BoundCard {
        Ref<Card3D> Card;
        CardNetUid NetUid;

        Ref<Card3D> IfUnchanged() const;
    };

    void Created() override;
    void EachFrame() override;
    void Disabled() override;
    void Destroyed() override;

    void Bind(BoundCard& bound, Ref<Card3D> card);
    void AlignPath(const Vector3& from, const Vector3& to);
    void Parent(const BoundCard& bound, Ref<::Transform> holder) const;

    // In VisualDirectorAnchors.cpp.
    void PlaceBoardAnchors(const BoardState& board, PlayerControllerType owner, Ref<Card3D> source, Ref<Card3D> target);

    Routine StartPlay();
    Routine TrackAttackReturnHoldTime();
    Routine CleanUpAfterChain();
    bool HasPassed(float seconds) const;
    void FollowCards();

    static bool IsHeld(const BoundCard& bound, Ref<::Transform> holder);
    void Release(const BoundCard& bound, Ref<::Transform> holder) const;
    void ResetReferences();
    void HandleCardReset(Card3D& card);
    std::vector<Ref<CustomVisualDirectorDataController>> CustomDataControls() const;

    Ref<Path> SplinePath;
    Ref<::Transform> CardHolder;
    Ref<::Transform> TargetHolder;
    Ref<::Transform> ProgrammaticCardHolder;
    float BattleHeight = 14;
    float MobileBattleHeight = 14;
    bool DontParent = false;
    bool AlignSpline = true;
    // The effect counts as complete after `HoldTime`, while its timelines go on.
    bool DontWaitForComplete = false;
    float HoldTime = 0;
    float AttackReturnHoldTime = 0;
    // If set, the effect counts as complete when the tracks that move this object have ended.
    Ref<::Transform> WaitForMoveComplete;
    bool DontResetTransforms = false;
    bool MatchInitialCardRotation = false;
    bool UpdateSourceRotations = false;
    bool UpdateTargetRotations = false;
    bool ConstantSourceTransformUpdate = false;

    // The effect's children that are named like a VisualDirectorPosition.
    std::array<Ref<::Transform>, size_t(VisualDirectorPosition::CountOf)> Positions;
    BoundCard _source;
    BoundCard _target;
    Ref<::Transform> _sourceSplineAnchor;
    Ref<::Transform> _targetSplineAnchor;
    std::vector<Ref<Director>> _timelines;
    Ptr<PlayableDirectorController> _playableController;
    Ptr<TimelineAudioAssetReceiptHelper> _fxSfxHelper;
    std::vector<Ref<FollowTransform>> _followTransformControls;
    Stage _stage = Stage::Idle;
    // On the game's clock.
    double _startedAt = 0;
    bool _allowExternalAnimationControl = false;
    Ref<VisualDirector> _nextVisualDirector;
    bool _nextVisualDirectorStarted = false;
};
