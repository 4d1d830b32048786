#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/ui/Selectable.h"
#include "services/features/progress/Rewards.h"

class Button3d;
class DynamicTextTexture;
struct TitleData;

// None when the item is no title.
Ptr<TitleData> FindTitle(const AcceptRewardResult::ItemType& item);

// A bag, book, box or scroll on the table: one part of a reward, until the player opens it.
class RewardContainer : public Component {
    DESCRIBED(RewardContainer, Component)

public:
    // Raised once. Without a listener the container stays closed.
    Event<RewardContainer&> onClick;
    // Raised when the animation of opening has ended.
    Event<RewardContainer&> onOpened;

    void SetData(const RewardPassDescription& pass, int64_t rewardId, RewardSource source);
    RewardContainerType GetContainerType() const { return _rewardPassDescription.rewardContainerType; }
    int32_t GetPassIndex() const { return _rewardPassDescription.rewardPassIndex; }
    const std::string& GetBundleKey() const { return _rewardPassDescription.bundleKey; }
    void SetBundleKey(const std::string& key) { _rewardPassDescription.bundleKey = key; }
    RewardSource GetSource() const { return _source; }
    RewardId GetRewardId() const;
    bool IsOpened() const { return _isOpened; }

    void RandomizeRotation();
    // The container grows upwards from where it stands.
    void Enlarge(float scale);
    // In degrees about the up axis.
    float GetRandomizedRotation() const { return _randomRot; }
    void PlayOpenAnimation() { StartRoutine(WaitForPlayFinish()); }
    // Whether the container disappears when it is open. Boxes and scrolls stay.
    bool ShouldHideContainer() const;
    void SetContents(const AcceptRewardResult& result);
    void SetFocusVisualsActive(bool isActive);

    const Ref<Button3d>& GetButton3d() const { return _button3d; }
    // Controls of the cards from left to right, or of the pack, or else of the closed container. Never empty.
    std::vector<Ref<Selectable>> GetAllSelectables() const;
    Ref<Selectable> GetFirstSelectable() const { return GetAllSelectables().front(); }
    Ref<Selectable> GetLastSelectable() const { return GetAllSelectables().back(); }
    Ref<Selectable> GetMiddleSelectable() const;
    // Lets the arrow keys lead through the controls, and from the outer ones to these neighbours.
    void UpdateInternalSelectableNavigation(const Navigation& around) const;

private:
    void Created() override;
    void HandleClick();
    Routine WaitForPlayFinish();
    void PrintTitle(const AcceptRewardResult& result);

    // The model, with the animator.
    Ref<SceneObject> _rewardContainer;
    Ref<SceneObject> _mouseOver;
    Ref<Button3d> _button3d;
    // Only scrolls have them.
    Ref<DynamicTextTexture> _textTexture;
    Ref<MeshRenderer> _printedSheet;

    RewardPassDescription _rewardPassDescription;
    int64_t _rewardId = 0;
    RewardSource _source = RewardSource::Unknown;
    float _randomRot = 0;
    bool _isOpened = false;
};
