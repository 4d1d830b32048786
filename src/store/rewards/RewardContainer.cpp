/*
 * Takes one container from closed to opened. The button feeds in focus and clicks; the first click
 * that has a listener marks the container as opened and raises onClick. PlayOpenAnimation then
 * runs WaitForPlayFinish, which raises onOpened at the end, and SetContents readies the object to
 * carry what was inside. The selectables are looked up afresh on each call, so the answer changes
 * once cards or a pack hang below the container.
 */
#include "store/rewards/RewardContainer.h"

#include "base/Random.h"
#include "config/GameManager.h"
#include "config/modes/TitleData.h"
#include "engine/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/motion/Animator.h"
#include "store/OnTheTable.h"
#include "store/packs/Pack3D.h"
#include "store/packs/PackOpenCardButton.h"
#include "store/rewards/DynamicTextTexture.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/display/Button3d.h"

DESCRIBE(RewardContainer, _rewardContainer, _mouseOver, _button3d, _textTexture, _printedSheet);

static const AnimatorNeeds needs[] = {{"store/Bag", {"Open"}, {"OnClick"}},
                                      {"store/Book", {"Open"}, {"OnClick"}},
                                      {"store/Box", {"Open"}, {"OnClick"}},
                                      {"store/Scroll", {"Open"}, {"OnClick"}}};

Ptr<TitleData> FindTitle(const AcceptRewardResult::ItemType& item) {
    return item.type == "inventory" ? FindById(GameManager::Instance().Config->Titles, item.typeId) : nullptr;
}

void RewardContainer::Created() {
    _button3d->onClick.Add(this, &RewardContainer::HandleClick);
    _button3d->onGamepadSubmit.Add(this, &RewardContainer::HandleClick);
    // Entering is ignored once the container is open, but leaving is not, so a highlight lit
    // before the click can still fade.
    _button3d->onMouseEnter.Add(this, [this] {
        if (!_isOpened)
            SetFocusVisualsActive(true);
    });
    _button3d->onMouseExit.Add(this, [this] { SetFocusVisualsActive(false); });
    _button3d->onSelectionChange.Add(this, &RewardContainer::SetFocusVisualsActive);
}

void RewardContainer::SetData(const RewardPassDescription& pass, int64_t rewardId, RewardSource source) {
    _rewardPassDescription = pass;
    _rewardId = rewardId;
    _source = source;
}

RewardId RewardContainer::GetRewardId() const {
    return {.rewardId = _rewardId, .passIndex = GetPassIndex()};
}

void RewardContainer::RandomizeRotation() {
    // The angle is kept because Rewards3d turns a loaded model by the same amount.
    _randomRot = Random::Between(-15, 15);
    _rewardContainer->Transform().RotateAboutOwnAxis(Vector3::Up, _randomRot);
    _mouseOver->Transform().RotateAboutWorldAxis(Vector3::Up, _randomRot);
}

void RewardContainer::Enlarge(float scale) {
    // A scale of 1.7 moves both parts by 0.7 * 1.4 = 0.98 along z, and the model by another 0.42
    // along y. Each call starts from the present position and scale, so repeated calls add up.
    constexpr float HalfHeight = 1.4f;
    for (const Ref<SceneObject>& object : {_rewardContainer, _mouseOver}) {
        ::Transform& part = object->Transform();
        part.SetLocalPosition(part.LocalPosition() + Vector3(0, 0, (scale - 1) * HalfHeight));
        part.SetLocalScale(part.LocalScale() * scale);
    }
    // Turned, a large one would dip into the ground.
    ::Transform& model = _rewardContainer->Transform();
    model.SetLocalPosition(model.LocalPosition() + Vector3(0, (scale - 1) * 0.6f, 0));
}

void RewardContainer::SetFocusVisualsActive(bool isActive) {
    OnTheTable::FadeHighlight(*_mouseOver, isActive, 0.3f);
}

void RewardContainer::HandleClick() {
    // The listener is tested first, so a click without one leaves the flag alone. The flag is set
    // before the event goes out: listeners already see IsOpened as true, and a second click does
    // nothing.
    if (onClick.HasHandlers() && !std::exchange(_isOpened, true))
        onClick(*this);
}

Routine RewardContainer::WaitForPlayFinish() {
    Ref<Animator> animator = _rewardContainer->GetComponent<Animator>();
    animator->SetTrigger("OnClick");
    // Entering the state is awaited first; otherwise the wait for its end could be over before the
    // trigger has taken effect.
    co_await animator->WaitUntilIn("Base.Open");
    co_await animator->WaitWhileIn("Base.Open");
    _mouseOver->SetActive(false);
    onOpened(*this);
}

bool RewardContainer::ShouldHideContainer() const {
    // StoryScroll is a type of its own and not excepted here, so it counts as hidden.
    return GetContainerType() != RewardContainerType::Box && GetContainerType() != RewardContainerType::Scroll;
}

void RewardContainer::SetContents(const AcceptRewardResult& result) {
    // Comes before the early return because scrolls, which carry the print, stay on the table.
    PrintTitle(result);
    if (!ShouldHideContainer())
        return;
    // The contents are shown in its place, in their own size.
    GetComponent<Collider>()->SetEnabled(false);
    if (!result.items.empty())
        Transform().SetRotation(Quaternion::Identity);
    // The highlight takes over the scale of the whole object before that is reset to one, and so
    // keeps its size. In the other order the factor would be lost.
    _mouseOver->Transform().SetLocalScale(_mouseOver->Transform().LocalScale().ScaledBy(Transform().LocalScale()));
    Transform().SetLocalScale(Vector3::One);
}

void RewardContainer::PrintTitle(const AcceptRewardResult& result) {
    if (!_textTexture || !_printedSheet)
        return;
    for (const auto& item : result.items) {
        if (Ptr<TitleData> title = FindTitle(item)) {
            // The first title found is the one printed. The material gets the texture at once,
            // while the text is drawn into it at the end of the frame.
            _textTexture->SetText(title->Title.RawKey);
            return _printedSheet->OwnMaterial()->SetTexture("_TextTexture", _textTexture->Texture());
        }
    }
}

std::vector<Ref<Selectable>> RewardContainer::GetAllSelectables() const {
    std::vector<Ref<Selectable>> selectables;
    for (const auto& card : Object().GetComponentsInChildren<PackOpenCardButton>())
        selectables.push_back(card->GetSelectable());
    if (auto pack = Object().GetComponentInChildren<Pack3D>())
        selectables.push_back(pack->GetSelectable());
    if (selectables.empty())
        selectables.push_back(_button3d->GetSelectable());
    return selectables;
}

Ref<Selectable> RewardContainer::GetMiddleSelectable() const {
    std::vector<Ref<Selectable>> selectables = GetAllSelectables();
    // Of four controls this takes index 2, the right one of the middle pair.
    return selectables[selectables.size() / 2];
}

void RewardContainer::UpdateInternalSelectableNavigation(const Navigation& around) const {
    UiSelectableUtils::NavigateInRow(GetAllSelectables(), around);
}
